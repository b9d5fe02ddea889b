// What there is to do each day: loadUILayer(322, Tag{1}, 2) points at the activity 2.
#include "core/pop/BaseWindow.h"
#include "ctrl/events/DailyController.h"

// Ties three tabs to the windows they show and puts a red dot on each tab for which
// DailyController reports one. The dots are set when the window is made, after the tabs, and again
// whenever EVENT_MAINUI_RED_TIPS arrives.
class DailySystemUI final : public BaseWindow {
public:
    explicit DailySystemUI(const Args& args) : BaseWindow(322, args) {
        navList = {{DailyController::Need, "daily.DailyNeed"}, {DailyController::Time, "daily.DailyTime"},
            {DailyController::Back, "daily.DailyBack"}};
        on(EVENT_MAINUI_RED_TIPS, &DailySystemUI::showDots);
        showDots();
    }

private:
    void showDots() {
        for (const auto tab : {DailyController::Need, DailyController::Time, DailyController::Back})
            setRedPointVisible(tab, DailyController::getInstance().hasRedPoint(tab));
    }
};

WINDOW("daily.DailySystemUI", DailySystemUI)
