// The pets: what they give, their growth and their skills.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/growth/PetController.h"

// The window joins three pet pages and puts red dots on the tabs of the first two, each gathered
// from two flags of PetController; the third gets none.
class PetBaseUI final : public BaseWindow {
public:
    explicit PetBaseUI(const Args& args) : BaseWindow(366, args) {
        navList = {{1, "pet.PetAttrUI"}, {2, "pet.PetGrow"}, {3, "pet.PetSkill"}};
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == PetController::kRed) showRed();
        });
    }
    void ready() override {
        BaseWindow::ready();
        showRed();
    }

private:
    // The numbers are the keys in navList. One flag of the two is enough to light a tab.
    void showRed() {
        const auto& red = PetController::getInstance()._redPoint;
        setRedPointVisible(1, red[PetController::Swallow] || red[PetController::Soul]);
        setRedPointVisible(2, red[PetController::StageUp] || red[PetController::Unlock]);
    }
};

WINDOW("pet.PetBaseUI", PetBaseUI)
