/*
 * Turns team data into what the team windows show: a target's name broken before its bracket, the
 * level range read from the controller's current target, and a menu filled from a member's message
 * record.
 */
#include "gui/team/TeamParts.h"

#include "ctrl/social/TeamController.h"
#include "engine/base/Format.h"
#include "gui/common/PlayerMenu.h"

std::string targetLines(const Value& row) {
    std::string name = row["argName"].text();
    // A name without the full-width bracket stays on one line.
    if (const size_t at = name.find("（"); at != name.npos) name.insert(at, "\n");
    return name;
}

std::string teamLevels() {
    const TeamTarget& target = TeamController::getInstance().teamTarget;
    return fmt::format("{}-{}", RoleController::getTextLev(target.lv, true), RoleController::getTextLev(target.maxLv, true));
}

void showMemberMenu(const Node& row, const msg::TeamMember& member) {
    PlayerMenu::show({.rid = member.role_id(),
                         .srv_id = member.srv_id(),
                         .name = member.name(),
                         .lev = member.lev(),
                         .career = member.career(),
                         .face_id = member.face_id()},
        row.toScreen({row.size().width, row.size().height}));
}
