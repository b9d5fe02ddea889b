// The window that sells for money.
#include "core/pop/BaseWindow.h"
#include "ctrl/RechargeController.h"

class RechargeSystem final : public BaseWindow {
public:
    explicit RechargeSystem(const Args& args) : BaseWindow(303, args, isOffered) {
        navList = pages();
        showRed();
        on(EVENT_MAINUI_RED_TIPS, &RechargeSystem::showRed);
    }

private:
    static std::map<int, std::string> pages() {
        return {{1, "recharge.RechargeItemList"}, {2, "recharge.Invest"}, {3, "recharge.MonthCard"}, {4, "recharge.Vip"}, {6, "openserver.OpenServerTotalRecharge"}};
    }
    static bool isOffered(int tab) { return UIer::isDefined(pages()[tab]); }

    void showRed() {
        const auto& due = RechargeController::getInstance()._redPoint;
        for (size_t tab = 1; tab < due.size(); ++tab) setRedPointVisible(static_cast<int>(tab), due[tab]);
    }
};

WINDOW("recharge.RechargeSystem", RechargeSystem)
