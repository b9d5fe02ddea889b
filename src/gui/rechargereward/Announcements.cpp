// The pages of the hub that only announce what goes on elsewhere.
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/DoubleDrops.h"
#include "ctrl/events/DoubleDungeons.h"
#include "ctrl/events/DoubleExp.h"
#include "ctrl/events/LanternRiddles.h"
#include "ctrl/start/SetController.h"
#include "gui/activity/Announcement.h"

using namespace GameConfig;

// Defines small pages that give Announcement a layout and an activity id, and in four cases a
// function that opens a window. Those with changing content take it from a shared controller, and
// a handler registered in the constructor redraws them when a server message comes. The double
// experience page works out its phase from the clock, while the riddle page is told its phase by
// the server.
struct ActCallBoss final : Announcement {
    ActCallBoss() : Announcement("XianShiHuoDong.XianShiHuoDong14", ActivityIconId::callBoss, "word_xianshihuo_zhaohuan") {}
};

// Only at certain hours of the day.
class ActDoubleExp final : public Announcement {
public:
    ActDoubleExp() : Announcement("XianShiHuoDong.XianShiHuoDong8", ActivityIconId::doubleExp, "word_xianshihuo_jingyan") {
        on([this](const msg::s12511&) { show(); });
        show();
    }

private:
    void show() {
        DoubleExp& doubled = DoubleExp::getInstance();
        // Done before the check, so the red point is refreshed even while the hours are unknown.
        doubled.doubleExpRedpoint();
        if (!doubled._doubleExp) return;
        const msg::s12511& hours = *doubled._doubleExp;
        // multi() counts what comes on top of the normal amount: 1 is shown as 2倍.
        tell(fmt::format("{}倍", hours.multi() + 1));
        const int64_t now = GM::getCurServerTime();
        // Despite their names both hours are compared with the server time itself. With a start of
        // 1000 and a close of 2000, 999 is Coming, 1000 is Open and 2000 is Over. The callback
        // runs show() again, which picks the phase afresh.
        if (now < hours.start_hour()) showPhase(Coming, hours.start_hour(), [this] { show(); });
        else if (now < hours.close_hour()) showPhase(Open, hours.close_hour(), [this] { show(); });
        else showPhase(Over, 0);
    }
};

struct DailyDropDouble final : Announcement {
    DailyDropDouble()
        : Announcement("XianShiHuoDong.EWaiDiaoLuo", ActivityIconId::dailyDropDouble, "word_xianshihuo_diaoluo",
              [] { UIManager::loadUILayer(316); }) {
        SetController::getInstance().c10920(1, DailyRedIds::DailyDropDouble);
        DoubleDrops::getInstance().checkDropDoubleRed();
    }
};

class DailyDungDouble final : public Announcement {
public:
    DailyDungDouble()
        : Announcement("XianShiHuoDong.FuBenShuangBei", ActivityIconId::dailyDungDouble, "word_xianshihuo_fuben",
              [] { UIManager::loadUILayer(516); }) {
        SetController::getInstance().c10920(1, DailyRedIds::DailyDungDouble);
        DoubleDungeons& doubled = DoubleDungeons::getInstance();
        doubled.checkDungDoubleRed();
        // doubled refers to the shared instance, so the handler can use it long after the
        // constructor has ended.
        on([this, &doubled](const msg::s13652&) { tellDungeons(doubled.dailyDungDouble); });
        tellDungeons(doubled.dailyDungDouble);
    }
};

// The riddles have a window of their own, which opens while there are some.
class DailyLanternRiddleUI final : public Announcement {
public:
    DailyLanternRiddleUI()
        : Announcement("XianShiHuoDong.XianShiHuoDong18", ActivityIconId::dailyLanternRiddleShow, "word_xianshihuo_caidengmi",
              [] { UIManager::loadUILayer(513); }) {
        // Stays closed until the server reports Open.
        setGoOpen(false);
        // Registered before the request is sent, so that the answer finds a handler.
        on(EVENT_DAILY_LANTERN_RIDDLE_STATUS, &DailyLanternRiddleUI::show);
        on(EVENT_ROLE_INIT, [] { LanternRiddles::getInstance().c13641(); });  // they may have begun while the connection was lost
        LanternRiddles::getInstance().c13641();
        SetController::getInstance().c10920(1, DailyRedIds::DailyLanternRiddle);
        LanternRiddles::getInstance().checkLanternRiddleRed();
    }

private:
    void show(const msg::s13641& d) {
        // Checked before the cast, so that a status outside Coming to Over never becomes a Phase;
        // this relies on the order of those values.
        if (d.status() < Coming || d.status() > Over) return;
        showPhase(static_cast<Phase>(d.status()), d.end_ts());
        // Set after showPhase(), so that this text has the last word.
        if (d.status() == Over) setText("Text_KaiQiDaoJiShi", Language::get("chat", 16));
        else setGoOpen(d.status() == Open);
    }
};

struct DailyCloudShopUI final : Announcement {
    DailyCloudShopUI()
        : Announcement("XianShiHuoDong.XianShiHuoDong16", ActivityIconId::dailycloudShop, "word_xinchun_yungou",
              [] { UIManager::loadUILayer(506); }) {}
};

WINDOW("rechargereward.ActCallBoss", ActCallBoss)
WINDOW("rechargereward.ActDoubleExp", ActDoubleExp)
WINDOW("rechargereward.DailyDropDouble", DailyDropDouble)
WINDOW("rechargereward.DailyDungDouble", DailyDungDouble)
WINDOW("rechargereward.DailyLanternRiddleUI", DailyLanternRiddleUI)
WINDOW("rechargereward.DailyCloudShopUI", DailyCloudShopUI)
