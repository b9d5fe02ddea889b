// Rewards at goals: the gold recharged today, the points of an activity, what all players have done together. A page tells each goal
// with its state, again after every change, and shows them as rows of a list or as boxes on a bar.
//
//     GoalRows goals_{*this, {.uiId = kHub, .claim = [](int gold) { ...c12587(gold, kId); }, .early = "充  值", .go = [] { ... }}};
//     GoalBar boxes_{getControl("Bar_JiangLi"), {.uiId = kHub, .claim = ...}, GoalBar::ByValue};
//     ...
//     goals_.show({{.num = 100, .state = goalState(sum >= 100, taken.contains(100)), .rewards = Reward::list(row.items()), .text = "累计充值100元宝"}, ...});
//     boxes_.show(points, goals);
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/item/Reward.h"
#include "core/pop/UIer.h"

class ItemIcon;

enum class GoalState { Early, Due, Done };  // not reached yet, to be claimed, claimed
inline GoalState goalState(bool isReached, bool isClaimed) {
    return isClaimed ? GoalState::Done : isReached ? GoalState::Due : GoalState::Early;
}

struct Goal {
    int num = 0;  // what is to be reached; the claim names it
    GoalState state = GoalState::Early;
    std::vector<Reward> rewards = {};
    std::string text = {};  // rich text; of a box: what a tap on it tells, else that is its rewards
    std::string picture = {};  // of a box, grey until it is reached; else that is its first reward
    std::string caption = {};  // below a box; else that is `num`
    std::function<void()> go = {};  // instead of the one of all
    int effect = 0;  // that plays on the reward of a box
    bool flashes = false;  // that reward, every now and then
};

struct GoalUse {
    int uiId = 0;  // of the window
    std::function<void(int num)> look = {};  // a tap on a box also marks it, and tells the page
    std::function<void(int num)> claim = {};  // none: there is nothing to claim, rows have no button
    std::string early = "未达成";  // on the button before the goal,
    std::function<void()> go = {};  // and what it does then; nothing: it is grey
    std::function<void(const Goal& goal, const std::vector<ItemIcon*>& icons)> decorate = {};  // the rewards of a row
};

// "领取" with a red dot, "已领取" in grey, or what it says before the goal.
void showClaimButton(Button& button, const Goal& goal, const GoalUse& use);

// In the layout: the list "ListView_LieBiao", and a row that includes CommonUI.JiangLiHang. What comes by mail has no button: then
// the row says `"rewardsRight": 16`.
class GoalRows {
public:
    GoalRows(UIer& page, GoalUse use);
    void show(const std::vector<Goal>& goals);
    // What can be claimed stands first, and what was claimed last. They keep their places while the page is open, so that no other
    // comes under the finger.
    void showDueFirst(std::vector<Goal> goals);

private:
    ListView& list_;
    const std::unique_ptr<Node> row_;
    const GoalUse use_;
    std::vector<int> order_;  // goals by their `num`
};

// In the layout: an Include of CommonUI.JiangLiTiao. The boxes stand at equal steps, or each where the bar reaches its goal.
class GoalBar {
public:
    enum Places { BySteps, ByValue };
    GoalBar(Node& part, GoalUse use, Places places);
    void show(int64_t count, const std::vector<Goal>& goals);

private:
    void fill(Node& box, const Goal& goal, bool isReached);
    void tell(Node& box, const std::string& text);
    void mark(int num);
    Node &part_, &boxes_;
    const std::unique_ptr<Node> box_;
    const GoalUse use_;
    const Places places_;
    std::map<int, Weak<ItemIcon>> icons_;  // by the goals' `num`
    Weak<Node> tip_;
};
