// Fireworks: each that is lit brings one of the prizes.
#include "chat.pb.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "ctrl/events/Fireworks.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

// Shows the prizes and the price of one or ten fireworks, and sends the purchase. Both buttons
// send c12514 through ask_ and differ in the id alone; either s12514 or s11000 ends the wait. New
// state arrives with s12513, which runs show().
class ActFireWork final : public ActivityPage {
public:
    ActFireWork() : ActivityPage("XianShiHuoDong.XianShiHuoDong9", ActivityIconId::fireWork, "word_xianshihuo_qingdian") {
        for (const auto& [button, id] :
            {std::pair("Button_GouMai", ActivityIconId::fireWork), {"Button_ChongZhi", Fireworks::kTenFireWorks}})
            setControlTouch(button, [this, id] { ask_([this, id] { fireworks_.c12514(id); }); });
        on([this](const msg::s12513&) { show(); });
        on([this](const msg::s12514&) { ask_.answered(); });
        on([this](const msg::s11000&) { ask_.answered(); });  // why not
        show();
    }

private:
    void show() {
        // Comes before the check so that the red point is brought up to date even without a state
        // to draw.
        fireworks_.fireworkRedPoint();
        if (!fireworks_._fireWorkInfo) return;
        const msg::s12513& state = *fireworks_._fireWorkInfo;
        setText("Text_JiaGe", std::to_string(state.cost_gold()));
        // At 20 gold for one, ten cost 200, with no discount.
        setText("Text_JiaGe_0", std::to_string(state.cost_gold() * 10));
        const auto icons = RewardIcons::in(*this, "Panel_ZhanShi{}", Reward::list(state.roll()), 0);
        for (size_t i = 0; i < icons.size(); ++i) icons[i]->setQualityEffect(state.roll(static_cast<int>(i)).effect_id());
    }

    Fireworks& fireworks_ = Fireworks::getInstance();
    const AskOnce ask_{*this};
};

WINDOW("rechargereward.ActFireWork", ActFireWork)
