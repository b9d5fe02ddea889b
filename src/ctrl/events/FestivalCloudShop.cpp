/*
 * Shows the main screen's button for the daily cloud shop and lights its dot 163. The rounds
 * themselves are run by the CloudShop member, whose status and info events bring the button up to
 * date.
 */
#include "ctrl/events/FestivalCloudShop.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/pop/EventIcon.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/Language.h"
#include "ctrl/events/ActivityController.h"

using GameConfig::ActivityIconId::dailycloudShop;

FestivalCloudShop::FestivalCloudShop() {
    for (const auto event : {EVNET_ACTIVITY_ICON, EVENT_FUNCTION_OPEN_INIT, cloudShop.events.status, cloudShop.events.info})
        on(event, &FestivalCloudShop::showIcon);
    on(EVNET_ACTIVITY_ICON, [](const std::vector<ActivityIcon>& changed) {  // new shares light its dot, the window puts it out
        constexpr int kRed = 163;
        const bool isOpen = Hooks::activityTimeLeft(dailycloudShop) > 0;
        // Once the shop is closed the dot goes out. While it is open, only a change of its own
        // icon lights the dot; other icons' changes leave it as the window set it.
        if (!isOpen || std::ranges::find(changed, dailycloudShop, &ActivityIcon::id) != changed.end())
            EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, isOpen});
    });
}

void FestivalCloudShop::showIcon() {
    EventIcon{.button = "BtnXingYunYunGou",
        .isShown = Hooks::activityTimeLeft(dailycloudShop) > 0,
        .end = cloudShop.end(),
        .over = cloudShop.end() ? "" : Language::get("rechargeAct", 32)}
        .show();
}

CONTROLLER(FestivalCloudShop)
ACTIVITY(ActivityIconId::dailycloudShop, FestivalCloudShop, c13695)
