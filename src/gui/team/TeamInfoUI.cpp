// The own team: who is in it, what it is for, and what its leader and its members can do.
#include "core/config/GameConfig.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/social/TeamController.h"
#include "engine/base/Format.h"
#include "gui/dungeon/TeamEntry.h"
#include "gui/team/TeamParts.h"

namespace {
// Shows the own team and the buttons that fit the role's position in it, as leader or as member.
// Taps send requests or open other windows, while what is seen comes from TeamController: each of
// the events listened to leads to show, which sets every part anew. The member places are fixed
// nodes that are reused, so showMember has to handle the change from taken to free and back.
constexpr int kTeams = 301, kApplications = 306, kInvite = 4;  // windows, and the tab that invites
enum Text { kMatch = 3, kEndMatch };  // of the section "team"
}

class TeamInfoUI final : public UIer {
public:
    TeamInfoUI() : UIer("ZuDuiXiTong.WoDeDuiWu") {
        setControlTouch("Button_shezhi", [this] { UIManager::addPanel(*this, create("team.TeamSetUI")); });
        setControlTouch("Button_shenqing", [] { UIManager::loadUILayer(kApplications); });
        setControlTouch("Button_likai", [this] { team_.c11206(); });
        setControlTouch("Button_zhaohuan", [this] { team_.c11223(); });
        setControlTouch("Button_zhuisui", [this] { team_.c11224(); });
        setControlTouch("Button_hanhua", [this] { team_.c11212(); });
        // Sends the opposite of the current state, so one button both starts and ends matching;
        // show changes its caption to suit.
        setControlTouch("Button_zidong", [this] { team_.c11219(!team_.isLeaderMatching()); });
        setControlTouch("Button_cuicu", [this] { team_.c11228(); });
        setControlTouch("Button_kaishi", [this] { enterWithTeam(team_.teamTarget.typeId, team_.teamTarget.arg2); });
        getControl<CheckBox>("CheckBox_huang").onChange([this](bool on) { team_.changeAutoJoin(on); });
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_TEAM_CREATE, EVENT_TEAM_REMOVE_TEAMMATE, EVENT_TEAM_TARGET_UPDATE, EVENT_TEAM_MATCHING_LEADER,
                 EVENT_TEAMMATE_INFO_UPDATE, EVENT_TEAM_AUTOJOIN_CHANGE, EVENT_TEAM_IA_LIST_UPDATE})
            on(event, refresh);
        show();
    }

private:
    void show() {
        // An arg2 of 0 counts as a target without a dungeon, which hides the buttons for matching,
        // starting and urging.
        const bool leads = team_.isTeamLeader(), hasDungeon = team_.teamTarget.arg2;
        setText("Text_mubiao", team_.teamTarget.name);
        setText("Text_dengji", teamLevels());
        for (const char* own : {"Button_shezhi", "Row_ZiDong", "Button_zhaohuan", "Button_hanhua"}) getControl(own).setVisible(leads);
        for (const char* own : {"Button_zidong", "Button_kaishi"}) getControl(own).setVisible(leads && hasDungeon);
        getControl("Button_zhuisui").setVisible(!leads);
        // The counterpart of the start button: members see it where the leader sees Button_kaishi.
        getControl("Button_cuicu").setVisible(!leads && hasDungeon);
        setText("Text_zidong", Language::get("team", team_.isLeaderMatching() ? kEndMatch : kMatch));
        getControl<CheckBox>("CheckBox_huang").setChecked(team_.canAutoJoin);
        GM::updateRedPoint(&getControl("Button_shenqing"), !team_.teamApplyList.empty());
        // Runs over the places, not the members: in a team of two, the third place and those after
        // it get nullptr. The node names count from 1, the vector from 0.
        for (size_t i = 0; i < TeamController::kFull; ++i)
            showMember(getControl(fmt::format("Image_duiyou{}", i + 1)), i < team_.teammateInfo.size() ? &team_.teammateInfo[i] : nullptr);
    }

    void showMember(Node& place, const msg::TeamMember* member) {
        for (const char* part : {"Panel_ren", "Panel_xinxi"}) getControl(place, part).setVisible(member);
        getControl(place, "Column_kong").setVisible(!member);
        getControl(place, "Image_duizhang").setVisible(member && team_.isTeamLeader(member->role_id(), member->srv_id()));
        // Being offline takes precedence over being away; a member who is present, like a free
        // place, gets an empty text.
        setText(place, "Text_zhuangtai", !member ? "" : !member->is_online() ? "离线" : member->is_away() ? "远离" : "");
        // A tap on a free place opens the team window on its invite tab. The return also keeps the
        // lines below from dereferencing a null pointer.
        if (!member) return setControlTouch(place, [] { UIManager::loadUILayer(kTeams, Tag{kInvite}); });
        showPlayer(*this, place, *member);
        setText(place, "Text_zhanli", std::to_string(member->power()));
        getControl<Image>(place, "Image_zhiye").setPicture(ResPathManager::getRoleBgByCareer(member->career()));
        // Copies the member itself, not the pointer, which leads into teammateInfo and may no
        // longer be valid when the place is tapped. This also replaces the invite action of a
        // place that was free before.
        setControlTouch(place, [&place, member = *member] { showMemberMenu(place, member); });
    }

    TeamController& team_ = TeamController::getInstance();
};

WINDOW("team.TeamInfoUI", TeamInfoUI)
