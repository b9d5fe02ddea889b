// The next level gift, beside the skills.
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/events/WelfareController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

// Offers the next level gift on a button whose sparkle and text depend on the role's level. The
// constructor and three events lead to show, which reads gift and level afresh, so no copy of
// either is kept.
class LevGiftButton final : public UIer {
public:
    LevGiftButton() : UIer("FuLiXiTong.DengJiAnNiu"), sparkle_(getControl("Button_LiBao").make<FrameAnimator>(9170)) {
        sparkle_->bind({});
        sparkle_->play();
        // Fetched at the press, so the window gets the gift that is next at that moment.
        setControlTouch("Button_LiBao", [] { UIManager::loadUILayer(502, WelfareController::getInstance().nextLevGift()); });
        on(EVENT_ROLE_LEVEL_UP, &LevGiftButton::show);
        on([this](const msg::s12502&) { show(); });
        on(EVENT_WELFARE_GET_LEVREWARD, &LevGiftButton::show);
        show();
    }

private:
    void show() {
        const Value& gift = WelfareController::getInstance().nextLevGift();
        // At level 37 a gift for level 40 gives 3, which the text names; at 0 or below the sparkle
        // appears instead.
        const int missing = gift["lv"].toInt() - RoleController::getInstance().roleBaseVo.lev;
        getControl("Button_LiBao").setVisible(static_cast<bool>(gift));
        sparkle_->setVisible(missing <= 0);
        const std::string text = missing > 0 ? fill(Language::get("welfare", 18), missing) : Language::get("welfare", 22);
        getControl<RichText>("textTips").setText(fmt::format("<outline color='#4C301E' size='2'>{}</outline>", text));
    }
    FrameAnimator* sparkle_;
};

WINDOW("welfare.LevGiftButton", LevGiftButton)
