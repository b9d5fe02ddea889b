// The activities of limited time.
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "gui/activity/ActivityHub.h"
#include "gui/activity/ActivityPage.h"

// Gives the shared hub its window number and two lookups: whether an activity has a time above 0,
// and whether a tab has a red point, read from redPointInfo.
class DailyRechargeActBaseUI final : public ActivityHub {
public:
    explicit DailyRechargeActBaseUI(const Args& args)
        : ActivityHub(
              ActivityPage::kHub, args, [](int activity) { return ActivityController::getInstance().getActivityTime(activity) > 0; },
              [](int tab) { return RechargeActController::getInstance().redPointInfo[tab]; }) {}
};

WINDOW("rechargereward.DailyRechargeActBaseUI", DailyRechargeActBaseUI)
