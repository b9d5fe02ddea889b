// The mounts: their training, and their looks. After its Tag it takes the look that is shown first.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/RideController.h"

class RideLayer final : public BaseWindow {
public:
    explicit RideLayer(const Args& args) : BaseWindow(58, args) {
        navList = {{1, "ride.RideBase"}, {2, "ride.RideStarUp"}};
        showDots();
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& red) {
            if (red.id == 108) showDots();
        });
    }

private:
    void showDots() {
        RideController& ride = RideController::getInstance();
        setRedPointVisible(1, ride.checkTrainStatus() || AttrMediController::getInstance().isRedByType(AttrMediController::Mount));
        setRedPointVisible(2, ride.redPointInfo[1] > 0);
    }
};

WINDOW("ride.RideLayer", RideLayer)
