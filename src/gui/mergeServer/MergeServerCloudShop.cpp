// The cloud shop after a merge, who won the last prize, and the page that leads there.
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/MergeServerController.h"
#include "gui/activity/Announcement.h"
#include "gui/activity/CloudShopWindow.h"

constexpr int kWindow = 579, kWinners = 580;

struct MergeServerCloudShop final : CloudShopWindow {
    MergeServerCloudShop() : CloudShopWindow("HeFuHuoDong.XianShiYunGou", MergeServerController::getInstance().cloudShop, {.uiId = kWindow, .winners = kWinners, .rule = 57901, .dot = 197}) {}
};
struct MergeServerCloudShopResult final : CloudShopWinners {
    explicit MergeServerCloudShopResult(const Args& args) : CloudShopWinners(args, kWinners) {}
};

struct MergeServerCloudShopUI final : Announcement {
    MergeServerCloudShopUI()
        : Announcement("XianShiHuoDong.XianShiHuoDong16", 0, "word_xinchun_yungou", [] {
              const bool isOn = MergeServerController::getInstance().getMergeActivityTime(GameConfig::MergeServerID::cloudShop) > 0;
              isOn ? void(UIManager::loadUILayer(kWindow)) : Message::showMsg(Language::get("openServer", 7));
          }) {
        showDays(MergeServerController::getInstance().daysLeft(GameConfig::MergeServerID::cloudShop));
    }
};

WINDOW("mergeServer.MergeServerCloudShopUI", MergeServerCloudShopUI)
WINDOW("mergeServer.MergeServerCloudShop", MergeServerCloudShop)
WINDOW("mergeServer.MergeServerCloudShopResult", MergeServerCloudShopResult)
