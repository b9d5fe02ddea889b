// Who invites the role into a team, and whom it can invite into its own.
#include "controls/Tabber.h"
#include "ctrl/social/TeamController.h"
#include "gui/team/TeamParts.h"

// Two pages with opposite roles: one answers the invitations received, the other sends some out.
// TeamInvitations draws the list that TeamController already holds and redraws after each answer.
// TeamInviteUI has to ask first: a button picks the kind of players, and the rows are filled when
// the reply comes.
class TeamInvitations final : public UIer {
public:
    TeamInvitations() : UIer("ZuDuiXiTong.ShouDaoYaoQing"), row_(takeRow("Image_bar")) {
        on(EVENT_TEAM_IA_LIST_UPDATE, &TeamInvitations::show);
        show();
    }

private:
    void show() {
        // Seeing the list settles the invite notice only; the one for applications is passed on
        // unchanged.
        if (team_.newInviteNotic) team_.setNotices(false, team_.newApplyNotic);
        getControl<ListView>("ListView")
            .fill(
                *row_, team_.teamInviteList,
                [this](Node& row, const TeamInvite& invite) {
                    showPlayer(*this, row, invite.player);
                    setText(row, "Text_mubiao", TeamTargetConfig::getDataByTypeIdAndArg2(invite.type, invite.arge2)["argName"].text());
                    // Captured by copy, since the answer can remove the invitation from the list
                    // that the reference points into.
                    setControlTouch(getControl(row, "Button_yes"), [this, invite] { answer(invite, 1); });
                    setControlTouch(getControl(row, "Button_no"), [this, invite] { answer(invite, 0); });
                },
                &TeamInvite::team_id);
        getControl("Text_Kong").setVisible(team_.teamInviteList.empty());
    }
    void answer(const TeamInvite& invite, int answer) {
        // The fourth argument is 1 for an invitation, where TeamApplyUI passes 0 for an
        // application.
        team_.c11205(invite.player.role_id(), answer, invite.player.srv_id(), 1, invite.team_id);
        team_.clearInviteAndApplyListByAccept();
        show();
    }

    TeamController& team_ = TeamController::getInstance();
    std::unique_ptr<Node> row_;
};

class TeamInviteUI final : public UIer {
public:
    TeamInviteUI() : UIer("ZuDuiXiTong.YaoQingDuiYou"), row_(takeRow("Image_bar")) {
        // Hidden on the template, so the rows made from it have just the one button.
        getControl(*row_, "Button_no").setVisible(false);
        on(EVENT_TEAM_INVITE_LIST, &TeamInviteUI::show);
        for (int i = 1; i <= 3; ++i) kinds_.addBtn(getControl(fmt::format("Button_{}", i)));
        kinds_.focusOn(0);
    }

private:
    void choose(int index) {
        enum { Friends = 1, Guild, Near };
        // The buttons are ordered differently from the types: index 0 gives 3, index 1 gives 1 and
        // index 2 gives 2.
        constexpr int kKinds[] = {Near, Friends, Guild};
        type_ = kKinds[index];
        team_.c11215(type_);
    }
    void show(const msg::s11215& d) {
        // Drops a late reply for a kind that is no longer chosen, which would otherwise fill the
        // list under the wrong button.
        if (d.type() != type_) return;
        getControl<ListView>("ListView")
            .fill(
                *row_, d.list(),
                [this](Node& row, const msg::TeamPlayer& player) {
                    showPlayer(*this, row, player);
                    auto& button = getControl<Button>(row, "Button_yes");
                    // Players who are already in the team are listed but can't be invited.
                    button.setEnabled(!team_.isTeammate(player.role_id(), player.srv_id()));
                    setControlTouch(button, [this, &button, player] {
                        team_.c11203(player.role_id(), player.srv_id(), 0, 0);
                        // Disabled at once, so that a second tap doesn't repeat the invitation.
                        button.setEnabled(false);
                    });
                },
                &msg::TeamPlayer::role_id);
        getControl("Text_Kong").setVisible(!d.list_size());
    }

    TeamController& team_ = TeamController::getInstance();
    std::unique_ptr<Node> row_;
    Tabber kinds_{this, &TeamInviteUI::choose};
    int type_ = 0;
};

WINDOW("team.TeamInvitations", TeamInvitations)
WINDOW("team.TeamInviteUI", TeamInviteUI)
