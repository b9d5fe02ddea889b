/*
 * Shows goals and their rewards as rows of a list or as boxes along a bar, and passes taps on due
 * ones to the page's claim. A claim changes nothing here: the new state appears when the page
 * calls show again with all its goals. Both classes wrap the claim against double taps once, when
 * they are built. A goal is known by its `num`, in claims, in the kept order of rows and among the
 * icons to be marked, so it has to be unique within a page's goals.
 */
#include "controls/Goals.h"

#include <algorithm>

#include "controls/RewardIcons.h"
#include "core/config/ItemConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "engine/base/Clock.h"
#include "engine/node/Stage.h"
#include "engine/ui/Control.h"

// A double tap claims once: the second one would only be told that there is nothing left.
static GoalUse claimingOnce(GoalUse use) {
    constexpr double kDoubleTap = 0.4;
    struct Tap {
        int num = 0;
        double time = 0;
    };
    // The last tap is shared, so that all copies of this function compare with the same one. If
    // goal 100 is tapped at 10.0, 10.3 and 10.5, the second tap is dropped and the third goes
    // through, since a dropped tap does not renew the time. Another goal's tap at 10.3 goes
    // through as well.
    if (use.claim)
        use.claim = [claim = use.claim, last = std::make_shared<Tap>()](int num) {
            const Tap tap{num, Clock::now()};
            if (num == last->num && tap.time - last->time < kDoubleTap) return;
            *last = tap;
            claim(num);
        };
    return use;
}

void showClaimButton(Button& button, const Goal& goal, const GoalUse& use) {
    const bool isDue = goal.state == GoalState::Due, isEarly = goal.state == GoalState::Early;
    button.setTitle(isEarly ? use.early : Language::get("rechargeAct", isDue ? 11 : 3));
    const auto go = goal.go ? goal.go : use.go;
    // The handler below calls `claim` or `go` without asking whether they are set. An early goal
    // without a `go` is therefore disabled, and for a due one the caller has to provide `claim`,
    // as GoalRows does.
    button.setEnabled(isDue || (isEarly && go));
    GM::updateRedPoint(&button, isDue);
    button.onTap([=, num = goal.num, claim = use.claim] { isDue ? claim(num) : go(); });
}

// --- Rows

GoalRows::GoalRows(UIer& page, GoalUse use)
    : list_(page.getControl<ListView>("ListView_LieBiao")), row_(page.takeRow("Panel_Hang")), use_(claimingOnce(std::move(use))) {}

void GoalRows::show(const std::vector<Goal>& goals) {
    list_.fill(
        *row_, goals,
        [this](Node& row, const Goal& goal) {
            control<RichText>(row, "Text_MuBiao").setText(goal.text);
            const auto icons = RewardIcons::in(control(row, "List_JiangLi"), goal.rewards, use_.uiId);
            if (use_.decorate) use_.decorate(goal, icons);
            auto& button = control<Button>(row, "Button_LingQu");
            button.setVisible(static_cast<bool>(use_.claim));
            if (use_.claim) showClaimButton(button, goal, use_);
        },
        &Goal::num);
}

void GoalRows::showDueFirst(std::vector<Goal> goals) {
    // The order is made at the first call, and anew when the number of goals changes. Goals 1
    // done, 2 early and 3 due stand as 3, 2, 1; once 3 is claimed, it still stands first. Later
    // calls sort by the place in `order_`, and a `num` that is not found there goes last. Both
    // sorts are stable, so equals stay as the page gave them.
    if (order_.size() != goals.size()) {
        std::ranges::stable_sort(goals, {}, [](const Goal& goal) {
            return goal.state == GoalState::Due ? 0 : goal.state == GoalState::Early ? 1 : 2;
        });
        order_.clear();
        for (const Goal& goal : goals) order_.push_back(goal.num);
    } else std::ranges::stable_sort(goals, {}, [this](const Goal& goal) { return std::ranges::find(order_, goal.num); });
    show(goals);
}

// --- The bar

GoalBar::GoalBar(Node& part, GoalUse use, Places places)
    : part_(part),
      boxes_(control(part, "Node_JiangLi")),
      box_(control(part, "Panel_JiangLi").detach()),
      use_(claimingOnce(std::move(use))),
      places_(places) {
    // This box stays out of the layout as the pattern; only clones of it are shown.
    box_->setVisible(true);
}

void GoalBar::show(int64_t count, const std::vector<Goal>& goals) {
    const auto steps = static_cast<float>(std::max<size_t>(goals.size(), 1));
    // The last goal stands for the full bar, so goals have to come in ascending order. At least 1,
    // to keep the divisions below defined.
    const auto last = static_cast<float>(goals.empty() ? 1 : std::max(goals.back().num, 1));
    const bool isEmpty = goals.empty() || goals.back().num <= 0;
    const auto reached = static_cast<float>(std::ranges::count_if(goals, [count](const Goal& goal) { return goal.num <= count; }));
    // With goals at 10, 50 and 100 and a count of 50, BySteps fills two thirds and ByValue one
    // half.
    control<ProgressBar>(part_, "LoadingBar_JinDu")
        .setPercent(isEmpty ? 0 : std::min(100.f, 100 * (places_ == BySteps ? reached / steps : static_cast<float>(count) / last)));

    while (boxes_.children().size() > goals.size()) boxes_.children().back()->removeFromParent();
    while (boxes_.children().size() < goals.size()) boxes_.add(box_->clone());
    for (size_t i = 0; i < goals.size(); ++i) {
        Node& box = *boxes_.children()[i];
        // On the same scale as the filling: goals at 10, 50 and 100 stand at 1/3, 2/3 and 1 of the
        // width by steps, and at 0.1, 0.5 and 1 by value.
        const float way = places_ == BySteps ? static_cast<float>(i + 1) / steps : static_cast<float>(goals[i].num) / last;
        box.setPosition(boxes_.size().width * way, boxes_.size().height / 2);
        fill(box, goals[i], goals[i].num <= count);
    }
}

void GoalBar::fill(Node& box, const Goal& goal, bool isReached) {
    constexpr int kGlow = 9030;
    constexpr double kFlashesEvery = 2;
    const bool isDue = goal.state == GoalState::Due;
    control<Label>(box, "Text_1").setText(goal.caption.empty() ? std::to_string(goal.num) : goal.caption);
    control(box, "Image_LingQu").setVisible(goal.state == GoalState::Done);
    GM::setbtnGetEffect(&box, isDue, kGlow);

    std::string text = goal.text;
    // Several rewards are listed one below the other. A single one leaves the text empty, so that
    // the item's own tips can answer the tap.
    if (text.empty() && goal.rewards.size() > 1)
        for (const Reward& reward : goal.rewards)
            if (const auto* item = ItemConfig::getItemByBid(reward.bid))
                text += fmt::format("{}{} ×{}", text.empty() ? "" : "<br/>", item->name, reward.num);
    auto& picture = control<Image>(box, "Image_Item");
    // Holds the state as it is now, so the box has to be filled again once the goal is due or
    // claimed.
    const auto tapped = [this, &box, isDue, text, num = goal.num] { isDue ? use_.claim(num) : tell(box, text); };
    picture.setVisible(!goal.picture.empty());
    if (!goal.picture.empty()) {
        picture.setPicture("UIImages/" + goal.picture + ".png");
        picture.setGrey(!isReached);
        // A goal with a picture ends here: it gets no item icon, and its tap marks nothing.
        return picture.onTap(tapped);
    }
    if (goal.rewards.empty()) return;
    ItemIcon& icon = RewardIcons::in(control(box, "Image_2"), goal.rewards.front(), use_.uiId);
    const bool isTold = !isDue && text.empty();  // the item's own tips tell all
    if (!isTold) icon.disableItemTips();
    if (goal.effect) icon.setQualityEffect(goal.effect);
    icon.addFlashEffect(goal.flashes ? kFlashesEvery : 0);
    icons_[goal.num] = &icon;
    icon.setCallBack([this, isTold, tapped, num = goal.num] {
        // Marks at each tap on the icon, also when the item's own tips answer it.
        if (use_.look) mark(num);
        if (!isTold) tapped();
    });
}

// Calls `use_.look` without asking, so it may only be called where that is set. Icons from earlier
// calls of show stay in the map, and those that are gone are skipped.
void GoalBar::mark(int num) {
    for (auto& [other, icon] : icons_)
        if (icon) icon->setHL(other == num);
    use_.look(num);
}

// The former tip goes first, so there is one at most; an empty text only closes it.
void GoalBar::tell(Node& box, const std::string& text) {
    if (tip_) tip_->removeFromParent();
    if (text.empty()) return;
    auto tip = UIer::create("common.SimpleTips", Args(text));
    // On a width of 300, a box 60 wide at 280 and a tip of 200 give 20 - 70 = -50, so the tip
    // moves 50 to the left. A positive room moves nothing.
    const float room = boxes_.size().width - box.position().x + (box.size().width - tip->size().width) / 2;  // to the last box's end
    tip->bind({.bottom = box.size().height + 6, .shift = {std::min(room, 0.f), 0}});
    tip_ = box.add(std::move(tip), 1);
    // The next touch that begins closes the tip, which may be gone by then.
    Stage::watchTouches(*tip_, [this](const Touch& touch) {
        if (touch.phase == Touch::Begin && tip_) tip_->removeFromParent();
    });
}
