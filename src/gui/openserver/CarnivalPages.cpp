// Pages of the carnival that are of the kinds that all activities have.
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/start/SetController.h"
#include "gui/activity/Announcement.h"
#include "gui/activity/CouplesPage.h"
#include "gui/activity/GiftPage.h"
#include "gui/activity/LoginPage.h"

using namespace GameConfig;

namespace {

// Builds carnival pages as thin subclasses of shared activity pages: each constructor passes a
// layout and its texts or data to the base, then hands showDays() a callback that asks
// OpenServerController for the days left. That controller holds the state the pages show. Some
// pages also subscribe to server messages, request data, or set or recheck red points while they
// are being built.
constexpr int kDungeons = 516;
OpenServerController& opening() { return OpenServerController::getInstance(); }

}  // namespace

struct OpenServerMarry final : CouplesPage {
    OpenServerMarry() : CouplesPage("KaiFuKuangHuan.WanMeiQingRen", 0, GetConfig("open")["misc"]["marryOpenTitle"].toInt()) {
        showDays([] { return opening().daysLeft(openServerID::marryRank); });
        // Subscribed before c13070() is called, so that an event raised by that call finds its
        // handler.
        on(EVENT_OPEN_SERVER_MARRY_RANK, [this](const msg::s13070& d) { showCouples(d.list()); });
        opening().c13070();
        opening().setRedPoint(3, false);
    }
};

struct OpenServerDoubleDungeon final : Announcement {
    OpenServerDoubleDungeon()
        : Announcement("XianShiHuoDong.FuBenShuangBei", 0, "word_xianshihuo_fuben", [] { UIManager::loadUILayer(kDungeons); }) {
        showDays([] { return opening().daysLeft(openServerID::doubleDungeon); },
            [] { return opening().getOpenActivityTime(openServerID::doubleDungeon); });
        // The message is only a signal: its content is ignored and the text is made from the
        // controller's _doubleDungeon. The direct call below fills the page at once with what the
        // controller already holds.
        on([this](const msg::s13653&) { tellDungeons(opening()._doubleDungeon); });
        tellDungeons(opening()._doubleDungeon);
        opening().setRedPoint(6, false);
    }
};

struct OpenServerDungShrine final : Announcement {
    OpenServerDungShrine() : Announcement("KaiFuKuangHuan.HuangJinBoss", 0, "word_kaifu_huangjinboss", go) {
        showDays([] { return opening().daysLeft(openServerID::dungShrine); });
        SetController::getInstance().c10920(1, DailyRedIds::OpenServerDungShrine);
        opening().checkDungShrine();
    }
    // Static, because it is handed to the base constructor before this object is complete. If the
    // function is not open, the player gets a message and no layer is loaded.
    static void go() {
        constexpr int kShrine = 243;
        if (Hooks::isFunctionOpenById(kShrine)) UIManager::loadUILayer(kDungeons, Tag{1, 4});
        else Message::showMsg(Language::get("common", 4));
    }
};

struct OpenServerRechargeReward final : GiftPage {
    OpenServerRechargeReward() : GiftPage("KaiFuKuangHuan.ZuiXiaoChongZhi", 0, opening().gift) {
        showDays([] { return opening().daysLeft(openServerID::minRecharge); });
        // Zero days left still counts as running; only a negative number brings this message. The
        // test runs once, while the page is being built, not at each touch.
        if (opening().daysLeft(openServerID::minRecharge) < 0)
            setControlTouch("Button_LingQu", [] { Message::showMsg(Language::get("openServer", 7)); });
    }
};

struct OpenServerSeriesLogin final : LoginPage {
    // The 1 asks for the moment at which the activity's first day begins.
    OpenServerSeriesLogin()
        : LoginPage("KaiFuKuangHuan.LianXuDengLu", 0, "", opening().seriesLogin,
              opening().days.calcActivityOpenTime(openServerID::seriesLogin, 1), GetConfig("open")["openLogin"]) {
        showDays([] { return opening().daysLeft(openServerID::seriesLogin); });
    }
};

WINDOW("openserver.OpenServerMarry", OpenServerMarry)
WINDOW("openserver.OpenServerDoubleDungeon", OpenServerDoubleDungeon)
WINDOW("openserver.OpenServerDungShrine", OpenServerDungShrine)
WINDOW("openserver.OpenServerRechargeReward", OpenServerRechargeReward)
WINDOW("openserver.OpenServerSeriesLogin", OpenServerSeriesLogin)
