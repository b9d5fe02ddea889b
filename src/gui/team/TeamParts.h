// What the windows of teams share.
#pragma once

#include "core/config/CareerConfig.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "team.pb.h"

// A player in the controls of a row: any of the messages' records of one.
template <class Player> void showPlayer(UIer& window, Node& row, const Player& player) {
    window.setText(row, "Text_name", player.name());
    RoleController::showRoleLev(&window.getControl<Label>(row, "Text_dengji"), player.lev(), true);
    if (auto* career = row.find<Label>("Text_zhiye")) career->setText(CareerConfig::getCareerName(player.career(), player.career_sub()));
    auto* head = row.find<Image>("Image_touxiang");
    if (!head) return;
    RoleHead whose{.career = player.career(), .face_id = player.face_id(), .srv_id = player.srv_id(), .imageHead = head};
    if constexpr (requires { player.role_id(); }) whose.rid = player.role_id();
    else whose.rid = player.rid();
    ResPathManager::getRoleHead(whose);
}

// "试炼Boss（120级）" on two lines.
std::string targetLines(const Value& row);
// The levels whom the own team takes, as the players read them.
std::string teamLevels();
// What can be done with a member, beside its row.
void showMemberMenu(const Node& row, const msg::TeamMember& member);
