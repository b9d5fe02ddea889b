// The marriage, and what the couple shares.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/social/MarryController.h"

// Frames the marriage pages: navList pairs each tab with the window name of its page, and the red
// points are set once on opening and again whenever the marriage red tip is reported.
class MarryBaseUI final : public BaseWindow {
public:
    explicit MarryBaseUI(const Args& args) : BaseWindow(243, args) {
        navList = {{MarryController::Steps, "marry.MarrySteps"}, {MarryController::HeartLock, "marry.MarryHeartLock"},
            {MarryController::Dungeon, "marry.MarryDungeon"}, {MarryController::Babies, "marry.MarryBaby"},
            {MarryController::Titles, "marry.MarryTitle"}, {MarryController::LoveBox, "marry.MarryBox"}};
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == MarryController::kRedTip) updateRed();
        });
        updateRed();
    }

private:
    void updateRed() {
        // The keys of navList are cast back to MarryController::Tab, so a new entry must be keyed
        // by that enum too.
        for (const auto& [tab, page] : navList)
            setRedPointVisible(tab, MarryController::getInstance().hasRed(static_cast<MarryController::Tab>(tab)));
    }
};

WINDOW("marry.MarryBaseUI", MarryBaseUI)
