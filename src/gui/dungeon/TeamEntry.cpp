/*
 * Leads a role into a team dungeon by what it has: a team with others starts at once, a team of
 * one is asked first, and without a team it goes to matching or to the window of teams. Both
 * starts run through startWithTeam.
 */
#include "gui/dungeon/TeamEntry.h"

#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "ctrl/social/TeamController.h"

namespace {

constexpr int kTeams = 301, kAlone = 34403;

}  // namespace

void startWithTeam(int teamType, int dungeon) {
    auto& team = TeamController::getInstance();
    TeamTarget target = team.teamTarget;
    // Only a leader changes the target, and only if it differs; this must go out before the start
    // below.
    if (team.isTeamLeader() && (target.typeId != teamType || target.arg2 != dungeon)) {
        target.typeId = teamType, target.arg = 0, target.arg2 = dungeon;
        team.c11217(target);
    }
    team.c11226();
}

void enterWithTeam(int teamType, int dungeon, bool endsMatching) {
    auto& team = TeamController::getInstance();
    const auto go = [=] { startWithTeam(teamType, dungeon); };
    if (team.isTeamCreated() && team.getTeammateCount() > 1) go();
    else if (team.isTeamCreated()) SysDialogNewBox::show({.msgId = kAlone, .callback = go});
    else if (endsMatching) team.dungSingleMatch(dungeon);
    else UIManager::loadUILayer(kTeams, dungeon);
}

void matchTeam(int teamType, int dungeon, std::function<void()> begun) {
    TeamController::getInstance().dungeonAutoMatch(teamType, dungeon, [begun] {
        UIManager::loadUILayer(kTeams);
        if (begun) begun();
    });
}

void showNewTeam(Owner& tab) {
    const auto now = [] { return TeamController::getInstance().teamInfo.team_id(); };
    EventManager::on(tab, EVENT_TEAM_CREATE, [now, known = std::make_shared<int64_t>(now())] {  // comes with each change of a member
        // The exchange stores the current id and yields the former one: from 0 to 7 opens the
        // window, a further event with 7 does not.
        if (std::exchange(*known, now()) != now() && !UIManager::getRunningUILayer(kTeams)) UIManager::loadUILayer(kTeams);
    });
}
