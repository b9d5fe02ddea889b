/*
 * Fills what the contest windows share: the dan with its score bar, the chests for fights, the
 * exploit rewards and the season's goals. The tables come from the ContestConfig that the caller
 * hands in, and how far each goal has come from a map of goal to state. Both joinGoals and
 * ExploitPage pass that map through stateOf, so a chest and a list row judge a state alike.
 * SeasonGoalPage is filled once, in its constructor, while ExploitPage can be shown again with new
 * points and states.
 */
#include "gui/arena/ContestPages.h"

#include <algorithm>

#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "engine/base/Format.h"

namespace {

constexpr int kFightsForGoal = 20;
const std::map<int, const char*> kFirst = {{1, "第一场"}, {5, "第五场"}, {10, "第十场"}};

std::string word(int number) { return Language::get("arena", number); }

// A goal that is not in the map counts as Early, neither due nor claimed, so callers need not fill
// in goals that nobody has reached yet.
GoalState stateOf(const std::map<int, int>& states, int goal) {
    const auto found = states.find(goal);
    const int state = found == states.end() ? ContestConfig::Early : found->second;
    return goalState(state == ContestConfig::Due, state == ContestConfig::Claimed);
}

}  // namespace

void showDan(UIer& page, const ContestConfig& contest, Image& picture, int danId, int64_t scores) {
    const Value &dan = contest.dan(danId), &next = contest.dan(danId + 1);
    if (const std::string& icon = dan["icon"].text(); !icon.empty()) picture.setPicture(fmt::format("UIImages/{}.png", icon));
    // The bar stops at 100 percent, and the divisor is at least 1, so a dan without scoreMax
    // causes no division by zero. With scoreMax 200, a score of 150 gives 75 percent and one of
    // 250 gives 100.
    page.getControl<ProgressBar>("Bar_exp").setPercent(
        std::min(100.F, 100 * static_cast<float>(scores) / static_cast<float>(std::max(dan["scoreMax"].toInt(), 1))));
    // The highest dan has no row after it, so the score then stands alone.
    page.setText("Text_exp", next ? fmt::format("{}/{}", scores, next["scoreMin"].toInt64()) : std::to_string(scores));
}

std::vector<Goal> joinGoals(const ContestConfig& contest, const std::map<int, int>& states) {
    std::vector<Goal> goals;
    // The chests follow the keys of the map, in rising order, and not the config: a number of
    // fights that is missing from states gets no chest.
    for (const auto& [fights, state] : states) {
        std::string text;
        for (const Value& row : contest.joinReward(fights, Hooks::runeTowerFloor())["rw"].items()) {
            const Reward reward = Reward::of(row);
            const auto* item = ItemConfig::getItemByBid(reward.bid);
            // An item that the config doesn't know is skipped. If none is known, text stays empty
            // and the heading is left out too.
            if (item)
                text += fmt::format(
                    "<br/><font color='#{}'>{} * {}</font>", GameConfig::ColorMap::itemEx(item->quality), item->name, reward.num);
        }
        goals.push_back({.num = fights,
            .state = stateOf(states, fights),
            .text = text.empty() ? "" : fill(word(14), fights) + text,
            .picture = "huodong_baoxiang",
            .caption = kFirst.contains(fights) ? kFirst.at(fights) : ""});
    }
    return goals;
}

ExploitPage::ExploitPage(const ContestConfig& contest, int uiId, std::string reach, std::function<void(int)> claim)
    : UIer("DianFengJingJi.GongXunJiangLi"),
      contest_(contest),
      reach_(std::move(reach)),
      goals_(*this, {.uiId = uiId, .claim = std::move(claim)}) {}

void ExploitPage::show(int64_t points, const std::map<int, int>& states) {
    setText("Text_gongxunzhi_0", std::to_string(points));
    std::vector<Goal> goals;
    for (const Value& row : contest_.rows("exploitRwData").items()) {
        const int exploit = row["exploit"].toInt();
        goals.push_back(
            {.num = exploit, .state = stateOf(states, exploit), .rewards = Reward::list(row["rw"]), .text = reach_ + std::to_string(exploit)});
    }
    // Due goals come first, then early ones, then the claimed, each group by rising points. With
    // 100 claimed, 200 due, 300 early and 400 due, the order is 200, 400, 300, 100.
    std::ranges::stable_sort(goals, {}, [](const Goal& goal) {
        return std::pair(goal.state == GoalState::Due ? 0 : goal.state == GoalState::Early ? 1 : 2, goal.num);
    });
    goals_.show(goals);
}

SeasonGoalPage::SeasonGoalPage(const ContestConfig& contest, int uiId, int fights, int violets) : UIer("DianFengJingJi.SaiJiMuBiao") {
    const auto [month, day] = contest.seasonEnd();
    // The count is capped at the goal: 23 fights are shown as 20/20.
    setText("Text_changci", fmt::format("（{}/{}）", std::min(fights, kFightsForGoal), kFightsForGoal));
    setText("Text_shijian", fill(word(28), month, day));

    // A copy, because the dan rows are appended to the rank rows. The order matters below, where
    // flags are given by position in the joined list.
    std::vector<Value> rows = contest.rows("RankRwData").items();
    const auto& dans = contest.rows("DanRwData").items();
    rows.insert(rows.end(), dans.begin(), dans.end());
    const auto row = takeRow("Panel_1");
    // The reward column depends on the role's career: career 2 reads "rw2".
    const std::string rewards = fmt::format("rw{}", RoleController::getInstance().roleBaseVo.career);
    struct Flag {
        const char* color;
        float height;
    };
    constexpr Flag kRed{"common_tubiao_guaqi_hong", 245}, kYellow{"jingji_tubiao_huangguaqi", 226}, kViolet{"jingji_tubiao_ziguaqi", 209},
        kBlue{"jingji_tubiao_languaqi", 209};
    int place = 0;
    getControl<ListView>("Panel_TableView").fill(*row, rows, [&](Node& line, const Value& goal) {
        // A row without a danId is a rank row and shows its range of ranks instead of a dan's
        // name.
        const int danId = goal["danId"].toInt();
        setText(line, "Text_1", danId ? contest.dan(danId)["danName"].text() : word(30));
        setText(line, "Text_paiming", danId ? "" : fmt::format("{}~{}", goal["rankMin"].toInt(), goal["rankMax"].toInt()));
        ++place;
        // Place 1 is red and 2 is yellow. With violets = 2, places 3 and 4 are violet and the rest
        // blue. The place is counted by this callback, so the rows have to be filled once each and
        // in order.
        const Flag flag = place == 1 ? kRed : place == 2 ? kYellow : place <= 2 + violets ? kViolet : kBlue;
        auto& image = getControl<Image>(line, "Image_qizi");
        image.setPicture(fmt::format("UIImages/{}.png", flag.color));
        image.setSize({58, flag.height});
        RewardIcons::in(getControl(line, "ListView_3"), Reward::list(goal[rewards]), uiId);
    });
}
