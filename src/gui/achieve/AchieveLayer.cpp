// The achievements by classes and groups: how far the role has come with each, and what it wins.
#include "controls/Goals.h"
#include "controls/GroupList.h"
#include "core/config/AchieveConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "ctrl/role/AchieveController.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kUi = 540;

struct Group {
    int kind, id;
    std::string name;
};
struct AchieveClass {
    int id;
    std::string name;
    std::vector<Group> group;
};

// Classes and groups are numbered from 1 in the order of the configuration. showGoals() compares
// these numbers with the class and group of each achievement, so that order matters.
std::vector<AchieveClass> kinds() {
    std::vector<AchieveClass> all;
    for (const Value& row : AchieveConfig::getClasses()) {
        AchieveClass& kind = all.emplace_back(static_cast<int>(all.size()) + 1, row["name"].text());
        for (const Value& name : row["groups"].items())
            kind.group.push_back({kind.id, static_cast<int>(kind.group.size()) + 1, name.text()});
    }
    return all;
}

}  // namespace

// Lists the classes with their groups and, for the chosen group, its goals. A choice goes through
// childSelected, which stores the group in shown_ and fills the goals; the callbacks therefore
// have to be set before init() and chooseFirst(). On s10995 both the groups and the goals are
// filled again.
class AchieveLayer final : public UIer {
public:
    AchieveLayer()
        : UIer("ChengJiuXiTong.ChengJiu"), groups_(*getControl("Panel_Groups").make<GroupList<AchieveClass>>(getControl("Panel_Groups"))) {
        groups_.fillGroup = [this](Node& row, const AchieveClass& kind) {
            setText(row, "Text_Name", kind.name);
            GM::updateRedPoint(&row, achieves_.hasReward(kind.id));
        };
        groups_.fillChild = [this](Node& row, const Group& group) {
            setText(row, "Text_Name", group.name);
            GM::updateRedPoint(&row, achieves_.hasReward(group.kind, group.id));
        };
        groups_.childSelected = [this](Node&, const Group& group) {
            shown_ = group;
            showGoals();
        };
        groups_.init(kinds(), true);
        chooseFirst();
        on([this](const msg::s10995&) {
            groups_.refreshData(kinds());
            showGoals();
        });
    }

private:
    void chooseFirst() {  // the first group with a reward to be claimed
        for (const AchieveClass& kind : groups_.data())
            for (const Group& group : kind.group)
                if (achieves_.hasReward(kind.id, group.id)) return groups_.chooseGroupAndChild(kind.id, group.id);
        // Nothing to claim: the first group of the first class, as the numbers start at 1.
        groups_.chooseGroupAndChild(1, 1);
    }

    void showGoals() {
        std::vector<Goal> goals;
        for (const auto& [id, achieve] : achieves_.achieves) {
            const Value& row = AchieveConfig::getAchieve(id);
            if (row["class"].toInt() != shown_.kind || row["group"].toInt() != shown_.id) continue;
            const int64_t target = row["proc"].toInt64();
            // The progress shown stops at the target: 120 of 100 reads as 100/100. The second font
            // tag stays open until the text goes into its Goal, so that the points added below
            // keep the small size.
            std::string text = fmt::format("<font color='#FFDC9A'>{}</font><br/><font size='18'>{}<br/>进度：{}/{}", row["title"].text(),
                row["desc"].text(), getShortNum(std::min(achieve.proc(), target)), getShortNum(target));
            if (const int point = row["point"].toInt()) text += fmt::format("　成就点+{}", point);
            goals.push_back({id, goalState(achieve.status() != AchieveController::Early, achieve.status() == AchieveController::Claimed),
                AchieveConfig::getRewards(id, RoleController::getInstance().roleBaseVo.career), text + "</font>"});
        }
        // Rewards to be claimed come first, then goals not yet reached, then the rest. The stable
        // sort keeps the order of achieves_ within each: early A, claimed B, due C, early D become
        // C, A, D, B.
        const auto order = [](const Goal& goal) { return goal.state == GoalState::Due ? 0 : goal.state == GoalState::Early ? 1 : 2; };
        std::ranges::stable_sort(goals, {}, order);
        goals_.show(goals);
        setText("Text_DianShu", std::to_string(achieves_.point));
        // Counts over all groups, not just the shown one; a goal that was reached counts whether
        // or not its reward is claimed.
        setText("Text_DaCheng",
            fmt::format("{}/{}",
                std::ranges::count_if(achieves_.achieves, [](const auto& one) { return one.second.status() != AchieveController::Early; }),
                AchieveConfig::getAll().size()));
    }

    AchieveController& achieves_ = AchieveController::getInstance();
    GroupList<AchieveClass>& groups_;
    GoalRows goals_{*this, {.uiId = kUi, .claim = [](int id) { AchieveController::getInstance().c10997(id); }}};
    // Matches no group until one is chosen, as the numbers given by kinds() start at 1.
    Group shown_{};
};

WINDOW("achieve.AchieveLayer", AchieveLayer)
