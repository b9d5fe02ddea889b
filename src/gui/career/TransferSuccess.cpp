// Celebrates a turn, until the player taps. The career window then goes on to the next one.
#include "core/pop/BaseWindow.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "engine/node/Action.h"
#include "gui/career/CareerLook.h"

// Shows the turn that career_sub holds when the window is created, with its description, a seal
// and the gains fading in. The number is kept in turn_, so what is shown and what is announced at
// the end agree even if the role changes meanwhile.
class TransferSuccess final : public UIer {
public:
    TransferSuccess() : UIer("ZhuanZhiXiTong.ChengGong") {
        setLayerType(LT_DIALOG);
        addAlertBackground();
        after(0, [this] { addAlertBackground(.88f); });  // darker than behind other windows
        setControlTouch("alertBackground", &TransferSuccess::close);
        showCareer(*this, turn_);
        setText("Text_GongXi", TransferController::getTransferDataBTurn(turn_)["desc"].text());
        getControl("Text_TianFu").setVisible(turn_ == TransferController::kMeridianTurn);
        TransferController::playSealAction(getControl("Image_Word"), 3, .25);
        Node& gains = getControl("Column_You");
        // Hidden at once, or the gains would be seen during the delay before they fade in.
        gains.setOpacity(0);
        gains.run(Act::sequence(Act::delay(.3), Act::fadeIn(.4)));
    }
    void removeUI(bool sound) override {
        // Carries the page to go on to: after turn 2 the index is 3.
        EventManager::dispatch(EVENT_UI_CALLBACK, {.index = turn_ + 1, .ui = kCareerWindow});
        UIer::removeUI(sound);
    }

private:
    const int turn_ = RoleController::getInstance().roleBaseVo.career_sub;
};

WINDOW("career.TransferSuccess", TransferSuccess)
