// The window of teams: to find one, or the own one. Opened with a dungeon, it offers the teams for that one.
#include "core/pop/BaseWindow.h"
#include "ctrl/social/TeamController.h"

namespace {
enum Tab { Hall = 1, Invitations, Own, Invite };
}

class TeamBaseUI final : public BaseWindow {
public:
    explicit TeamBaseUI(const Args& args) : BaseWindow(301, args, filter()) {
        navList = {
            {Hall, "team.TeamHallUI"}, {Invitations, "team.TeamInvitations"}, {Own, "team.TeamInfoUI"}, {Invite, "team.TeamInviteUI"}};
        on(EVENT_TEAM_CREATE, &TeamBaseUI::follow);
        on(EVENT_TEAM_QUIT, &TeamBaseUI::follow);
    }

private:
    static Filter filter() {
        return [hasTeam = TeamController::getInstance().isTeamCreated()](int tab) { return hasTeam == (tab >= Own); };
    }
    void follow() {
        if (std::exchange(hasTeam_, TeamController::getInstance().isTeamCreated()) != hasTeam_)
            setFilterMap(filter(), hasTeam_ ? Own : Hall);
    }
    bool hasTeam_ = TeamController::getInstance().isTeamCreated();
};

WINDOW("team.TeamBaseUI", TeamBaseUI)
