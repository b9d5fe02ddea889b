// The cloud shop after a merge: the page that leads there, the shop, and who won the last prize.
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/events/MergeServerController.h"
#include "gui/activity/Announcement.h"
#include "gui/activity/CloudShopWindow.h"

// Joins the entry page, the shop and the list of winners to the shared cloud shop classes. The
// entry page leads to the shop by kWindow, and the shop is given kWinners, the same id that the
// winners' window passes to its base. All three take their layout and behaviour from those bases.
constexpr int kWindow = 579, kWinners = 580;

struct MergeServerCloudShopUI final : Announcement {
    // go is static, so it can be handed to the base before this object is complete.
    MergeServerCloudShopUI() : Announcement("HeFuHuoDong.HeFuYunGouRuKou", 0, "word_xinchun_yungou", go) {
        showDays([] { return MergeServerController::getInstance().daysLeft(kEvent); });
    }
    static void go() {
        // Checked at the tap, since the event may end while the page is open; at zero or below
        // only a message appears.
        if (MergeServerController::getInstance().getMergeActivityTime(kEvent) > 0) UIManager::loadUILayer(kWindow);
        else Message::showMsg(Language::get("openServer", 7));
    }
    static constexpr int kEvent = GameConfig::MergeServerID::cloudShop;
};

struct MergeServerCloudShop final : CloudShopWindow {
    MergeServerCloudShop()
        : CloudShopWindow("HeFuHuoDong.XianShiYunGou", MergeServerController::getInstance().cloudShop,
              {.uiId = kWindow, .winners = kWinners, .rule = 57901, .dot = 197}) {}
};
struct MergeServerCloudShopResult final : CloudShopWinners {
    explicit MergeServerCloudShopResult(const Args& args) : CloudShopWinners(args, kWinners) {}
};

WINDOW("mergeServer.MergeServerCloudShopUI", MergeServerCloudShopUI)
WINDOW("mergeServer.MergeServerCloudShop", MergeServerCloudShop)
WINDOW("mergeServer.MergeServerCloudShopResult", MergeServerCloudShopResult)
