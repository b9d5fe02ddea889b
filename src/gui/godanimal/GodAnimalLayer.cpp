// The god animals: their help in fight, and the strengthening of what they wear.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/growth/GodAnimalController.h"

// Holds the two tabs and their red points. The tabs are made by name from navList, and ready()
// picks the first one.
class GodAnimalLayer final : public BaseWindow {
    enum { HelpFight = 1, Strengthen };

public:
    explicit GodAnimalLayer(const Args& args) : BaseWindow(445, args), wanted_(args.find<Tag>() ? args.tag().first() : 0) {
        navList = {{HelpFight, "godanimal.GodAnimalHelpFight"}, {Strengthen, "godanimal.GodAnimalStrengthen"}};
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == GodAnimalController::kRed) updateRed();
        });
        updateRed();
    }
    void ready() override {
        const auto& reds = animals_.redPointInfo;
        // A tab asked for by the tag wins. Otherwise Strengthen opens only if it has a red point
        // and no animal could be sent to help; with both flags set, HelpFight comes first.
        focusOn(wanted_ ? wanted_ : !reds.canHelp && reds.strengthen ? Strengthen : HelpFight);
    }

protected:
    void onTabChange(int tab) override {
        BaseWindow::onTabChange(tab);
        if (tab != Strengthen) return;
        animals_.setShowStrengthenRed(false);  // it was seen
        // Cleared before the event goes out, since updateRed() and other listeners may read the
        // flag while handling it.
        animals_.redPointInfo.strengthen = false;
        animals_.dispatchRedEvent();
    }

private:
    void updateRed() {
        // Two reasons share one red point, so it goes out only when both are gone.
        setRedPointVisible(HelpFight, animals_.redPointInfo.canHelp || animals_.redPointInfo.better);
        setRedPointVisible(Strengthen, animals_.redPointInfo.strengthen);
    }

    GodAnimalController& animals_ = GodAnimalController::getInstance();
    const int wanted_;  // 0: where there is something to do
};

WINDOW("godanimal.GodAnimalLayer", GodAnimalLayer)
