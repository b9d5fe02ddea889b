// The wings: their level, and their looks. After its Tag it takes the look that is shown first.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/growth/WingController.h"

class WingLayer final : public BaseWindow {
public:
    explicit WingLayer(const Args& args) : BaseWindow(434, args) {
        navList = {{1, "wing.WingLevUp"}, {2, "wing.WingStarUp"}};
        showDots();
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& red) {
            if (red.id == 136) showDots();
        });
    }

private:
    void showDots() {
        auto& red = WingController::getInstance().redPointInfo;
        setRedPointVisible(1, red[WingController::LevUp] > 0 || red[WingController::Feathers] > 0);
        setRedPointVisible(2, red[WingController::StarUp] > 0);
    }
};

WINDOW("wing.WingLayer", WingLayer)
