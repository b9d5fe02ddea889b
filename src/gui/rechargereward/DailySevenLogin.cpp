// A reward for each day of the activity on which the player logs in.
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/FestivalLogin.h"
#include "gui/activity/LoginPage.h"

using GameConfig::ActivityIconId::dailySeven;

struct DailySevenLogin final : LoginPage {
    DailySevenLogin()
        : LoginPage("XianShiHuoDong.XianShiHuoDong2", dailySeven, "word_xianshihuo_denglu", FestivalLogin::getInstance().dailySeven,
              ActivityController::getInstance().getActivityBeginTime(dailySeven)) {}
};

WINDOW("rechargereward.DailySevenLogin", DailySevenLogin)
