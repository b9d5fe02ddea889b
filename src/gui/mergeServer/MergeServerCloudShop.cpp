// The cloud shop after a merge, and who won the last prize.
#include "ctrl/MergeServerController.h"
#include "gui/activity/CloudShopWindow.h"

constexpr int kWindow = 579, kWinners = 580;

struct MergeServerCloudShop final : CloudShopWindow {
    MergeServerCloudShop() : CloudShopWindow("HeFuHuoDong.XianShiYunGou", MergeServerController::getInstance().cloudShop, {.uiId = kWindow, .winners = kWinners, .rule = 57901, .dot = 197}) {}
};
struct MergeServerCloudShopResult final : CloudShopWinners {
    explicit MergeServerCloudShopResult(const Args& args) : CloudShopWinners(args, kWinners) {}
};

WINDOW("mergeServer.MergeServerCloudShop", MergeServerCloudShop)
WINDOW("mergeServer.MergeServerCloudShopResult", MergeServerCloudShopResult)
