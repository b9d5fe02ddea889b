// The rewards for recharging today, by its sum, and for recharging on several days.
#include "controls/Goals.h"
#include "controls/RewardIcons.h"
#include "core/figure/FrameAnimator.h"
#include "core/message/Message.h"
#include "core/pop/EventIcon.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

// Two kinds of claims share this window: tiers by the gold recharged today, of which one is chosen
// at a time, and rows by the number of days. The tiers are read once on opening, while sums and
// claims already made are read from the controller at each redraw. Choosing a tier redraws its
// icons and the shared button. The state event redraws the button, the red points and the day
// rows; the sum event chooses a tier anew. bindTiers() has to run before focusOnDue() and
// showState(), which work on tiers_.
class DailyFirstRecharge final : public UIer {
public:
    DailyFirstRecharge() : UIer("ChongZhiXiTong.MeiRiChongZhi"), day_(takeRow("ImageCell")) {
        setControlTouch("ButtonChongZhi", &DailyFirstRecharge::claimOrRecharge);
        EventIcon::calm("BtnMeiRiShouChong", {"Effect", "BubbleTxt"});
        showModel();
        bindTiers();
        focusOnDue();
        showState();
        on(EVENT_RECHARGE_DAILY_STATE, &DailyFirstRecharge::showState);
        on(EVENT_RECHARGE_DAILY_SUM_GET, &DailyFirstRecharge::focusOnDue);
    }

private:
    static constexpr int kWindow = 440, kRecharge = 303;
    static constexpr int kOfQuality = 9002;  // an effect
    // Goes out as the first argument of c12515 and tells how to read the second: a sum of gold or
    // a number of days. The order of the names therefore matters.
    enum Kind { ByGold, ByDays };  // of claims
    struct Tier {
        int gold;
        std::vector<Reward> rewards;
        // Stays empty for a tier beyond the bars of the layout, so choose() tests it before
        // setting a picture.
        Weak<Image> bar = {};
    };

    void showModel() {
        const int career = RoleController::getInstance().roleBaseVo.career;
        auto* model = getControl("ImageGuang").make<FrameAnimator>(GetConfig("shopExt")["chargeDailyShowRes"][career].toInt());
        model->bind({.shift = {0, career == 1 ? 100.f : 110.f}});
        model->play();
    }

    // --- Today's gold

    void bindTiers() {
        for (const auto& [gold, rewards] : acts_.getSumTiers()) tiers_.push_back({gold, Reward::list(rewards)});
        getControl("PanelReward").setVisible(!tiers_.empty());
        // The layout decides how many bars there are: the loop ends at the first name not found.
        // With 5 bars and 3 tiers, Image_4 and Image_5 are hidden and get no touch handler.
        for (size_t i = 0; auto* bar = find<Image>(fmt::format("Image_{}", i + 1)); ++i) {
            bar->setVisible(i < tiers_.size());
            if (i >= tiers_.size()) continue;
            tiers_[i].bar = bar;
            setText(*bar, "Text", fill(Language::get("rechargeAct", 7), tiers_[i].gold));
            setControlTouch(*bar, [this, i] { choose(i); });
        }
    }

    // The tier's gold is both the sum to reach and the key under which a claim is recorded in
    // _sumList.
    GoalState stateOf(const Tier& tier) const { return goalState(acts_._daySum >= tier.gold, acts_._sumList.contains(tier.gold)); }

    // The first one to be claimed, else the highest.
    void focusOnDue() {
        if (tiers_.empty()) return;
        // With tiers of 10, 50 and 100, a sum of 60 and the 10 already claimed, this finds the 50,
        // index 1. Once that is claimed too, nothing is due and the choice falls on index 2.
        const auto due = std::ranges::find(tiers_, GoalState::Due, [this](const Tier& tier) { return stateOf(tier); });
        choose(due == tiers_.end() ? tiers_.size() - 1 : static_cast<size_t>(due - tiers_.begin()));
    }

    // Needs at least one tier and an index within tiers_, since the rewards are read without a
    // check. Callers see to both: focusOnDue() returns early on an empty list, and only bars with
    // a tier are given a handler.
    void choose(size_t chosen) {
        chosen_ = chosen;
        for (size_t i = 0; i < tiers_.size(); ++i)
            if (tiers_[i].bar)
                tiers_[i].bar->setPicture(i == chosen ? "UIImages/meirishouchong_bar_huang.png" : "UIImages/meirishouchong_bar_hong.png");
        const auto icons = RewardIcons::in(*this, "ImageItem{}", tiers_[chosen].rewards, kWindow);
        if (!icons.empty()) decorate(*icons.front());
        showTier();
    }
    static void decorate(ItemIcon& icon) {
        icon.setQualityEffect(kOfQuality);
        icon.addFlashEffect();
    }

    void showTier() {
        // showState() comes here even when there are no tiers, and chosen_ is then 0, which would
        // be out of range.
        if (tiers_.empty()) return;
        const Tier& tier = tiers_[chosen_];
        const GoalState state = stateOf(tier);
        auto& button = getControl<Button>("ButtonChongZhi");
        setText("Text_24", Language::get("rechargeAct", state == GoalState::Done ? 3 : state == GoalState::Due ? 2 : 1));
        // The sum is capped at the goal, so 80 gold against a tier of 50 reads as 50 of 50. The
        // comparison is made in 64 bits to fit the sum.
        setText("TextJinDu", fill(Language::get("rechargeAct", 9), std::min<int64_t>(tier.gold, acts_._daySum), tier.gold));
        button.setEnabled(state != GoalState::Done);
        GM::updateRedPoint(&button, state == GoalState::Due);
        GM::setbtnGetEffect(&button, state == GoalState::Early, 4111);
        if (Node* glow = button.child("btnEffect")) glow->setScale({1.15f, 0.9f}), glow->bind({.shift = {0, 5}});
    }

    // A tier that is already claimed needs no case here, because showTier() disables the button
    // for it. What remains is to claim a tier that is reached or to open the recharge window for
    // one that is not.
    void claimOrRecharge() {
        if (tiers_.empty()) return;
        if (acts_._daySum >= tiers_[chosen_].gold) acts_.c12515(ByGold, tiers_[chosen_].gold);
        else UIManager::loadUILayer(kRecharge, Tag{1});
    }

    // --- Days

    void showDays() {
        const auto days = acts_.getDayRows();
        getControl<ListView>("ListView_1").fill(*day_, days, [&](Node& row, const Value& day) {
            const int num = day["num"].toInt();
            setText(row, "TextDes", std::to_string(num));
            setText(row, "TextDes2", std::to_string(day["sum"].toInt()));
            setText(row, "TextDes3", fill(Language::get("rechargeAct", 9), std::min(num, acts_._dayNum), num));
            if (const auto rewards = Reward::list(day["item"]); !rewards.empty()) {
                ItemIcon& icon = RewardIcons::in(getControl(row, "ImageItem"), rewards.front(), kWindow);
                // Only the row with the last number of days is decorated, as the first icon of a
                // tier is above.
                if (num == days.back()["num"].toInt()) decorate(icon);
            }
            const bool isTaken = acts_._dayList.contains(num);
            auto& button = getControl<Button>(row, "Button");
            setText(button, "Text", Language::get("rechargeAct", isTaken ? 3 : 11));
            button.setEnabled(!isTaken);
            GM::updateRedPoint(&button, !isTaken && acts_._dayNum >= num);
            // num is copied into the handler, which runs on a later touch, when the row's data and
            // the local list are gone. With 3 days needed and 1 reached, the message names the 2
            // still missing.
            setControlTouch(button, [this, num] {
                if (acts_._dayNum >= num) acts_.c12515(ByDays, num);
                else Message::showMsg(fill(Language::get("rechargeAct", 13), num - acts_._dayNum));
            });
        });
    }

    void showState() {
        // Every tier gets its red point here, not just the chosen one, so that a due reward shows
        // while another tier is open.
        for (const Tier& tier : tiers_) GM::updateRedPoint(tier.bar.get(), stateOf(tier) == GoalState::Due);
        showTier();
        showDays();
    }

    RechargeActController& acts_ = RechargeActController::getInstance();
    // The row taken out of the layout is kept for the window's whole life, as showDays() fills the
    // list from it again at each state event.
    const std::unique_ptr<Node> day_;
    std::vector<Tier> tiers_;  // the lowest first
    size_t chosen_ = 0;
};

WINDOW("rechargereward.DailyFirstRecharge", DailyFirstRecharge)
