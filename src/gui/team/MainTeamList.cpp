// The own team beside the map.
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "ctrl/social/TeamController.h"
#include "gui/team/TeamParts.h"

namespace {
// Shows the members of the own team with their health and a menu on tap, or a placeholder while
// there is no team. Each of the team events leads to the same show, which draws everything from
// TeamController; the class itself keeps only the row template.
constexpr int kTeams = 301, kMapTeams = 1;  // a window, and a type of targets
constexpr int kPale = 130;  // who is offline or far away
}

class MainTeamList final : public UIer {
public:
    MainTeamList() : UIer("ZuDuiXiTong.DuiYouLan"), row_(takeRow("Button_duiyou")) {
        setControlTouch("Button_xunzhao", [] { UIManager::loadUILayer(kTeams); });
        setControlTouch("Button_chuangjian", [] { TeamController::getInstance().c11200({.typeId = kMapTeams}); });
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_TEAM_CREATE, EVENT_TEAM_QUIT, EVENT_TEAM_REMOVE_TEAMMATE, EVENT_TEAMMATE_INFO_UPDATE})
            on(event, refresh);
        show();
    }

private:
    void show() {
        const auto& team = TeamController::getInstance();
        getControl("Column_kong").setVisible(!team.isTeamCreated());
        getControl("ListView").setVisible(team.isTeamCreated());
        getControl<ListView>("ListView")
            .fill(
                *row_, team.teammateInfo,
                [&](Node& row, const msg::TeamMember& member) {
                    showPlayer(*this, row, member);
                    getControl(row, "Image_duizhang").setVisible(team.isTeamLeader(member.role_id(), member.srv_id()));
                    // An hp_max of 0 gives an empty bar instead of a division by zero; 300 of 1200
                    // gives 25. The cast comes before the multiplication, so hp times 100 can't
                    // overflow an integer.
                    getControl<ProgressBar>(row, "LoadingBar")
                        .setPercent(member.hp_max() > 0 ? static_cast<float>(member.hp()) * 100 / static_cast<float>(member.hp_max()) : 0);
                    row.setOpacity(member.is_online() && !member.is_away() ? 255 : kPale);
                    // The member is captured by copy, since teammateInfo may have changed by the
                    // time of the tap.
                    setControlTouch(row, [&row, member] { showMemberMenu(row, member); });
                },
                &msg::TeamMember::role_id);
    }

    std::unique_ptr<Node> row_;
};

WINDOW("team.MainTeamList", MainTeamList)
