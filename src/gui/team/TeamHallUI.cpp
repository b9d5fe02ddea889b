// The hall, where players without a team look for one: by what the teams are for.
#include <algorithm>

#include "controls/GroupList.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/system/Language.h"
#include "ctrl/social/TeamController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/team/TeamParts.h"

namespace {

// Lets a player choose a target, see the teams for it, apply to one, be matched, or create a team.
// A choice in the left list ends in choose, which stores typeId_ and target_ and asks for the
// teams; showTeams draws them when the list event comes. The matching state is held by
// TeamController, and its events refresh the animated buttons and the texts. Requests to create
// and to match share once_, which is told of both replies.
constexpr int kMapTeams = 1;  // a type without dungeon: nobody is matched for it
constexpr double kStep = 0.5;
constexpr int kPeople = 3;  // that light up one after the other, while a target is matched
enum Text { kApplied = 2, kMatch, kEndMatch, kNoTarget = 9 };  // of the section "team"
const std::string& word(int number) { return Language::get("team", number); }

// Shows on a target's button whether it is being matched. A button without the PiPei node or the
// name label is left alone.
void animate(Node& button, bool runs) {
    Node* people = button.find("PiPei");
    auto* name = button.find<Label>("Text_name");
    if (!people || !name) return;
    // Selects the one with the given number and shows all of them; 0 matches none and hides them
    // all.
    const auto light = [people](int which) {
        for (int i = 1; i <= kPeople; ++i)
            if (auto* one = people->find<Button>(fmt::format("Button_ren{}", i))) one->setVisible(which), one->setSelected(i == which);
    };
    // The former loop must end first: buttons are drawn repeatedly, so loops would pile up, and
    // one left running would show the people again after matching has stopped.
    people->stopActions();
    // On a button 200 wide the name sits at 80 beside the people, and at 100 without them.
    name->setX(button.size().width * (runs ? .4f : .5f));
    light(runs);
    // One round takes 1.5 seconds: from 1, lit above, to 2, to 3 and back to 1, where the next
    // round joins on.
    if (runs)
        people->run(Act::forever(Act::sequence(Act::delay(kStep), Act::call([light] { light(2); }), Act::delay(kStep),
            Act::call([light] { light(3); }), Act::delay(kStep), Act::call([light] { light(1); }))));
}

}  // namespace

class TeamHallUI final : public UIer {
public:
    explicit TeamHallUI(const Args& args)
        : UIer("ZuDuiXiTong.ZuDuiDaTing"),
          row_(takeRow("Button_duiwu")),
          groups_(*getControl("Panel_zuo").make<GroupList<TeamTargetGroup>>(getControl("Panel_zuo"))) {
        groups_.fillGroup = [this](Node& button, const TeamTargetGroup& group) {
            setText(button, "Text_name", group.typeName);
            animate(button, team_.isTeammateMatching() && team_.matchingTeamTarget.type == group.typeId);
        };
        groups_.fillChild = [this](Node& button, const Value& row) {
            setText(button, "Text_name", targetLines(row));
            animate(button, team_.isTeammateMatching() && team_.matchingTeamTarget.arge2 == row["arg2"].toInt());
        };
        groups_.groupSelected = [this](Node&, const TeamTargetGroup& group) { choose(group.typeId, group.row); };
        groups_.childSelected = [this](Node&, const Value& row) { choose(row["typeId"].toInt(), row); };
        // Follows the four callbacks, so that they are in place for whatever the list draws or
        // selects.
        groups_.init(TeamTargetConfig::getTargetData());
        on(EVENT_TEAM_LIST_UPDATE, &TeamHallUI::showTeams);
        on(EVENT_TEAM_MATCHING_TEAMMATE, [this] {
            groups_.refreshData(TeamTargetConfig::getTargetData());
            followMatching();
        });
        on(EVENT_TEAM_MATCHING_INFO, &TeamHallUI::showMatching);
        setControlTouch("Button_shuaxin", &TeamHallUI::ask);
        setControlTouch("Button_zidong", [this] {
            if (target_) once_([this] { team_.c11211(typeId_, target_["arg2"].toInt(), !team_.isTeammateMatching()); });
            else Message::showMsg(word(kNoTarget));
        });
        setControlTouch("Button_chuangjian", &TeamHallUI::create);
        on([this](const msg::s11200&) { once_.answered(); });
        on([this](const msg::s11211&) { once_.answered(); });
        followMatching();
        // Comes last, because the selection leads through choose to the first request, whose
        // answer needs the handlers above.
        chooseFirst(args.get<int>(), args.get<int>(1));
    }

private:
    // The target of that dungeon, or all of that type; else what the role is matched for.
    void chooseFirst(int dungeon, int type) {
        if (!dungeon && !type && team_.isTeammateMatching()) dungeon = team_.matchingTeamTarget.arge2, type = team_.matchingTeamTarget.type;
        // Positions count from 1, and child 0 stands for the group itself. If nothing fits, the
        // first child of the first group is chosen.
        int group = 1, child = 1;
        for (size_t i = 0; i < groups_.data().size(); ++i) {
            const TeamTargetGroup& one = groups_.data()[i];
            const auto row = std::ranges::find(one.group, dungeon, [](const Value& row) { return row["arg2"].toInt(); });
            const bool isThere = dungeon && (one.row["arg2"].toInt() == dungeon || row != one.group.end());
            // A dungeon found as third child of the second group gives 2 and 3 and ends the
            // search. A match by type alone lets the loop run on, since a later group may hold the
            // dungeon.
            if (isThere || one.typeId == type)
                group = static_cast<int>(i) + 1, child = row == one.group.end() ? 0 : static_cast<int>(row - one.group.begin()) + 1;
            if (isThere) break;
        }
        groups_.chooseGroupAndChild(group, child);
    }

    void choose(int typeId, const Value& row) {
        typeId_ = typeId;
        target_ = row;
        getControl("Button_zidong").setVisible(typeId != kMapTeams);
        ask();
    }
    void ask() { team_.c11216(typeId_, target_["arg2"].toInt()); }

    void showTeams() {
        const int lev = RoleController::getInstance().roleBaseVo.lev;
        std::vector<msg::TeamInList> teams;
        // Keeps the teams whose level range includes the own level, both ends counted.
        std::ranges::copy_if(team_.teamListInfo.team(), std::back_inserter(teams),
            [lev](const auto& team) { return team.req_lev() <= lev && lev <= team.req_max_lev(); });
        // Larger teams come first; those of equal size keep the order in which they were listed.
        std::ranges::stable_sort(teams, std::greater(), &msg::TeamInList::count);
        getControl("Image_wuduiwu_bg").setVisible(teams.empty());
        auto& list = getControl<ListView>("ListView_team");
        list.clear();  // whoever was turned down may apply again
        list.fill(*row_, teams, [this](Node& row, const msg::TeamInList& team) { showTeam(row, team); });
    }

    void showTeam(Node& row, const msg::TeamInList& team) {
        auto& title = getControl<Image>(row, "Image_chenghao");
        title.setVisible(team.leader_touxian() > 0);
        if (team.leader_touxian() > 0) title.setPicture(ResPathManager::getTouXianIcon(team.leader_touxian()));
        setText(row, "Text_name", team.leader_name());
        setText(row, "Text_zhiye", CareerConfig::getCareerName(team.leader_career(), team.leader_career_sub()));
        auto& count = getControl<Label>(row, "Text_renshu");
        count.setText(fmt::format("{}/{}", team.count(), TeamController::kFull));
        count.setTextColor(team.count() >= TeamController::kFull ? GameConfig::RED : GameConfig::GREEN);
        auto& button = getControl<Button>(row, "Button_shenqing");
        // The team is copied, because it refers into a vector local to showTeams that is gone by
        // the time of the tap.
        setControlTouch(button, [this, &row, &button, team] {
            team_.c11203(team.leader_id(), team.srv_id(), 1, team.team_id());
            button.setEnabled(false);
            setText(row, "Text_shenqing", word(kApplied));
        });
    }

    // Asks for the current numbers while matched, but draws at once with those already known;
    // EVENT_TEAM_MATCHING_INFO brings the next drawing.
    void followMatching() {
        if (team_.isTeammateMatching()) team_.c11220();
        showMatching();
    }
    void showMatching() {
        setText("Text_zidong", word(team_.isTeammateMatching() ? kEndMatch : kMatch));
        setText("Text_pipei",
            team_.isTeammateMatching()
                ? fmt::format("正在匹配：队长{}人，队员{}人", team_.matchingInfo.leader_num(), team_.matchingInfo.mem_num())
                : "");
    }

    void create() {
        if (!target_) return Message::showMsg(word(kNoTarget));
        const int lev = RoleController::getInstance().roleBaseVo.lev;
        once_([&] {
            // At level 60 the team takes levels 45 to 80, at level 10 levels 1 to 30; the range
            // never leaves 1 to 999.
            team_.c11200({.lv = std::max(1, lev - 15),
                .maxLv = std::min(999, lev + 20),
                .typeId = typeId_,
                .arg = target_["arg"].toInt(),
                .arg2 = target_["arg2"].toInt()});
        });
    }

    TeamController& team_ = TeamController::getInstance();
    std::unique_ptr<Node> row_;
    GroupList<TeamTargetGroup>& groups_;
    int typeId_ = 0;
    Value target_;  // the chosen row; nothing for all of the type
    const AskOnce once_{*this};
};

WINDOW("team.TeamHallUI", TeamHallUI)
