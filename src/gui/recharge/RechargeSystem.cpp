// The window that sells for money.
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/BaseWindow.h"
#include "ctrl/events/RechargeController.h"

// Sets up the tabs of the recharge window by giving BaseWindow a page name for each tab number and
// a test of which tabs are offered. Red points are copied from RechargeController at the start and
// on each red tip event.
class RechargeSystem final : public BaseWindow {
public:
    explicit RechargeSystem(const Args& args) : BaseWindow(303, args, isOffered) {
        navList = pages();
        showRed();
        on(EVENT_MAINUI_RED_TIPS, &RechargeSystem::showRed);
    }

private:
    static constexpr int kAfterOpening = 6;  // its tab is there as long as the event
    static std::map<int, std::string> pages() {
        return {{1, "recharge.RechargeItemList"}, {2, "recharge.Invest"}, {3, "recharge.MonthCard"}, {4, "recharge.Vip"},
            {kAfterOpening, "openserver.OpenServerTotalRecharge"}};
    }
    static bool isOffered(int tab) {
        return tab != kAfterOpening || Hooks::openActivityTimeLeft(GameConfig::openServerID::totalRecharge) > 0;
    }

    void showRed() {
        const auto& due = RechargeController::getInstance()._redPoint;
        // The index in _redPoint is the tab number, so entry 0 belongs to no tab and is skipped.
        for (size_t tab = 1; tab < due.size(); ++tab) setRedPointVisible(static_cast<int>(tab), due[tab]);
    }
};

WINDOW("recharge.RechargeSystem", RechargeSystem)
