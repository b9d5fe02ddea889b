// Who wants to join the own team.
#include "ctrl/social/TeamController.h"
#include "gui/team/TeamParts.h"

// Lists the requests to join and answers them through c11205, with 1 for yes and 0 for no. After
// an answer the lists in TeamController are tidied, and the window closes if no request is left or
// else draws the rest.
class TeamApplyUI final : public UIer {
public:
    TeamApplyUI() : UIer("ZuDuiXiTong.RuDuiShenQing"), row_(takeRow("Image_bar")) {
        setControlTouch("Button_qingkong", [this] {
            team_.clearInviteAndApplyList();
            close();
        });
        auto& autoJoin = getControl<CheckBox>("CheckBox_huang");
        autoJoin.setChecked(team_.teamInfo.can_auto_join() == 1);
        autoJoin.onChange([this](bool on) {
            team_.changeAutoJoin(on);
            // Unticking only changes the setting. Ticking also accepts everybody who is waiting
            // and closes the window.
            if (!on) return;
            // Loops over a copy, so the iteration stays valid even if teamApplyList changes while
            // answers are sent.
            for (const TeamInvite& one : std::vector(team_.teamApplyList)) send(one, 1);
            team_.clearInviteAndApplyListByAccept();
            close();
        });
        team_.setNotices(false, false);
        on(EVENT_TEAM_IA_LIST_UPDATE, &TeamApplyUI::show);
        on(EVENT_TEAM_CREATE, &TeamApplyUI::show);
        show();
    }

private:
    void show() {
        // Requests that arrive while the window is open count as seen; the invite notice keeps its
        // value.
        if (team_.newApplyNotic) team_.setNotices(team_.newInviteNotic, false);
        getControl<ListView>("ListView")
            .fill(
                *row_, team_.teamApplyList,
                [this](Node& row, const TeamInvite& one) {
                    showPlayer(*this, row, one.player);
                    // Captured by copy, because answering can remove the entry from the list it
                    // belongs to.
                    setControlTouch(getControl(row, "Button_yes"), [this, one] { answer(one, 1); });
                    setControlTouch(getControl(row, "Button_no"), [this, one] { answer(one, 0); });
                },
                [](const TeamInvite& one) { return one.player.role_id(); });
        getControl("Text_Kong").setVisible(team_.teamApplyList.empty());
    }
    void send(const TeamInvite& one, int answer) { team_.c11205(one.player.role_id(), answer, one.player.srv_id(), 0, one.team_id); }
    void answer(const TeamInvite& one, int answer) {
        send(one, answer);
        team_.clearInviteAndApplyListByAccept();
        team_.teamApplyList.empty() ? close() : show();
    }

    TeamController& team_ = TeamController::getInstance();
    std::unique_ptr<Node> row_;
};

WINDOW("team.TeamApplyUI", TeamApplyUI)
