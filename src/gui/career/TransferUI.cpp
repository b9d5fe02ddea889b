// The career window: a page for each turn. It opens on the one that the role works on.
#include "core/config/CareerConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "gui/career/CareerLook.h"

// Names the four turn pages and adds the career's name to each tab. The pages do their own
// drawing; this window keeps just the red dot of the meridian page up to date and picks the page
// to start with.
class TransferUI final : public BaseWindow {
public:
    explicit TransferUI(const Args& args) : BaseWindow(kCareerWindow, args) {
        navList = {{1, "career.TransferOne"}, {2, "career.TransferTwo"}, {3, "career.TransferThree"}, {4, "career.TransferFour"}};
        for (size_t i = 0; i < tabBtns.size(); ++i) {
            auto& caption = getControl<Label>(*tabBtns[i], "tabText");
            caption.setText(caption.text() + " " + CareerConfig::getCareerName(0, static_cast<int>(i) + 1));
        }
        on(EVENT_MAINUI_RED_TIPS, &TransferUI::showDot);
        showDot();
        // A tag in the arguments has already chosen a page. Otherwise it is the turn after the
        // last finished one: career_sub 1 opens page 2, and 4 stays on page 4.
        if (!args.find<Tag>())
            focusOn(std::min(RoleController::getInstance().roleBaseVo.career_sub + 1, TransferController::kMeridianTurn));
    }

private:
    void showDot() { setRedPointVisible(TransferController::kMeridianTurn, TransferController::getInstance().meridianRed); }
};

WINDOW("career.TransferUI", TransferUI)
