// A draw for points: a light runs around the treasures and stops at the one that is won.
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "ctrl/events/LuckyTreasure.h"
#include "gui/activity/ActivityPage.h"

// Runs a draw for points: the button asks for it, the result starts run(), and step() moves the
// highlight on a timer until it rests on the won treasure. When new state comes, show() ends a
// light still running and rebuilds icons_, into which place_ points. After a run the points and
// the button are brought up to date only when the light has stopped.
class ActLuckyTreasure final : public ActivityPage {
public:
    ActLuckyTreasure() : ActivityPage("XianShiHuoDong.BaoZang", GameConfig::ActivityIconId::luckyTreasure, "word_xianshihuo_baozang") {
        setControlTouch("Button_ChouQu", [this] { ask_([&] { treasure_.c13672(GameConfig::ActivityIconId::luckyTreasure); }); });
        on([this](const msg::s13671&) { show(); });
        on(EVENT_LUCKY_TREASURE_UPDATE, &ActLuckyTreasure::run);
        on(EVENT_LUCKY_TREASURE_FAIL, [this] {
            ask_.answered();
            Message::showMsg("抽取失败，请稍后再试");
            showPoints();
        });
        show();
    }

private:
    void show() {
        if (!treasure_._luckyTreasure) return;
        TimerTool::remove(light_);  // it ran around the former treasures
        icons_ = RewardIcons::in(*this, "Slot_BaoWu{}", Reward::list(treasure_._luckyTreasure->items()), kHub);
        showPoints();
    }
    void showPoints() {
        const msg::s13671& state = *treasure_._luckyTreasure;
        setText("Text_JiFen", fmt::format("{}/{}", state.point_curr(), state.point_cost()));
        getControl<Button>("Button_ChouQu").setEnabled(state.point_curr() >= state.point_cost());
    }

    void run(const msg::s13672& won) {
        // The wait ends here although the light has yet to run; during the run the disabled button
        // holds off the next draw.
        ask_.answered();
        constexpr double kStep = 0.06;
        constexpr int kRounds = 2;
        const auto at = std::ranges::find(icons_, won.item_bid(), &ItemIcon::bid);
        // Without the won item among the icons there is nowhere to stop. This also covers an empty
        // icons_, for which size() - 1 and the modulo in step() would fail.
        if (at == icons_.end()) return showPoints();
        // With 12 icons and the prize at index 3 that is 24 + 3 + 1 = 28 steps. Starting from the
        // last place, 11, the first step lights 0 and the 28th lights 3.
        left_ = kRounds * static_cast<int>(icons_.size()) + static_cast<int>(at - icons_.begin()) + 1;
        place_ = icons_.size() - 1;
        TimerTool::remove(light_);
        getControl<Button>("Button_ChouQu").setEnabled(false);  // until the light has stopped
        light_ = every(kStep, [this](double) { step(); });
    }
    void step() {
        icons_[place_]->setHL(false);
        place_ = (place_ + 1) % icons_.size();
        icons_[place_]->setHL(true);
        if (--left_ > 0) return;
        TimerTool::remove(light_);
        if (const auto* item = ItemConfig::getItemByBid(icons_[place_]->bid())) Message::showMsg(fmt::format("恭喜获得{}", item->name));
        showPoints();
    }

    LuckyTreasure& treasure_ = LuckyTreasure::getInstance();
    std::vector<ItemIcon*> icons_;  // in the order in which the light passes them
    const AskOnce ask_{*this};
    Timer light_;
    size_t place_ = 0;
    int left_ = 0;  // steps of the light
};

WINDOW("rechargereward.ActLuckyTreasure", ActLuckyTreasure)
