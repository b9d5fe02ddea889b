// The welfare window.
#include "core/config/GameConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "ctrl/events/WelfareController.h"

// Offers up to five tabs and keeps red dots on the first three in step with the controller. The
// base window takes the tab list and asks isOffered about a tab. The dots are set once on opening
// and again for each red-tip event with the welfare id, and a change of tab is announced by an
// event once the base has handled it.
class WelfareUI final : public BaseWindow {
public:
    explicit WelfareUI(const Args& args) : BaseWindow(46, args, isOffered) {
        navList = {{1, "welfare.WelfareDailySign"}, {2, "welfare.WelfareLevUp"}, {3, "welfare.WelfarePray"}, {4, "welfare.WelfareExchange"},
            {5, "welfare.DailyWechatGift"}};
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == WelfareController::kWelfareRed) showRed();
        });
        showRed();
    }

private:
    static bool isOffered(int tab) {
        constexpr int kRunning = 3;
        if (const int openId = WelfareController::openIdOf(tab)) return Hooks::isFunctionOpenById(openId);
        // Reached only by tabs without an open id: of these, tab 5 alone also needs its activity
        // to be in state 3.
        return tab != 5 || Hooks::activityState(GameConfig::ActivityIconId::dailyWechatGift) == kRunning;
    }
    void showRed() {
        using enum WelfareController::Page;
        for (const auto page : {SignIn, LevelGifts, Prayers})
            setRedPointVisible(page, WelfareController::getInstance().redPointInfo(page) > 0);
    }
    void onTabChange(int tab) override {
        BaseWindow::onTabChange(tab);
        EventManager::dispatch(EVENT_WELFARE_ONTAB_CHANGE);
    }
};

WINDOW("welfare.WelfareUI", WelfareUI)
