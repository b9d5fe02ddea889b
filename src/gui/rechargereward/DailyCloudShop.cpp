// The cloud shop of the day, and who won the last prize.
#include "ctrl/events/FestivalCloudShop.h"
#include "gui/activity/CloudShopWindow.h"

// Two thin windows hand the festival's shop state and their numbers to the shared cloud shop
// classes; the shop is also given the winners' number, the same constant with which the winners'
// window is built.
constexpr int kWindow = 506, kWinners = 505;

struct DailyCloudShop final : CloudShopWindow {
    DailyCloudShop()
        : CloudShopWindow("XianShiHuoDong.XianShiYunGou", FestivalCloudShop::getInstance().cloudShop,
              {.uiId = kWindow, .winners = kWinners, .rule = 48218, .dot = 163}) {}
};
struct DailyCloudShopResult final : CloudShopWinners {
    explicit DailyCloudShopResult(const Args& args) : CloudShopWinners(args, kWinners) {}
};

WINDOW("rechargereward.DailyCloudShop", DailyCloudShop)
WINDOW("rechargereward.DailyCloudShopResult", DailyCloudShopResult)
