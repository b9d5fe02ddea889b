/*
 * Decides which entries a player's menu offers and runs the action behind a chosen one. relationTo
 * gathers how the own role stands to the other player, listed turns that into ordered indices, and
 * title and run serve the one that is picked. Features fill the shared actions table through
 * define; listed does not look at that table, so whether an entry has a live action is a separate
 * question for isDefined.
 */
#include "core/pop/PlayerActions.h"

#include <map>

#include "core/scene/Services.h"
#include "ctrl/role/RoleController.h"

namespace {

using P = PlayerActions;

// Key order is also menu order, as listed walks this map; a fixed list is filtered by its keys, so
// an index without a title is never listed.
const std::map<int, const char*> kTitles = {
    {P::call_teammate, "召唤队员"},
    {P::follow_leader, "追上队长"},
    {P::chat, "私  聊"},
    {P::check_info, "查看资料"},
    {P::add_friend, "加为好友"},
    {P::flower_gift, "赠送鲜花"},
    {P::delete_friend, "删除好友"},
    {P::invite_team, "邀请组队"},
    {P::apply_team, "加入队伍"},
    {P::appoint_leader, "委任队长"},
    {P::kick_off, "踢出队伍"},
    {P::send_email, "发送邮件"},
    {P::black_list, "拉黑名单"},
    {P::black_cancel, "取消拉黑"},
    {P::quit_team, "退出队伍"},
    {P::appoint, "任  命"},
    {P::ban_talk, "禁  言"},
    {P::reban_talk, "解除禁言"},
    {P::expel, "逐  出"},
    {P::invite_faction, "邀请入帮"},
    {P::intimacy, "亲密度"},
};

struct Defined {
    Life owner;
    P::Action action;
};
std::map<int, Defined> actions;

// Example: a stranger without a team, all flags false and team_id 0, gets 2, 4, 5, 7, 12 and 19.
bool isListed(int index, const OtherPlayer& player, const P::Relation& r, bool friendsOpen) {
    if (r.isSelf) return index == P::quit_team;
    switch (index) {
        case P::check_info:
        case P::flower_gift:
        case P::invite_faction: return true;
        case P::chat: return r.isFriend && !r.isBlack && !friendsOpen;
        case P::add_friend: return !r.isFriend && !r.isBlack;
        case P::delete_friend: return r.isFriend && !r.isBlack;
        case P::intimacy: return r.isFriend;
        case P::black_list: return !r.isBlack;
        case P::black_cancel: return r.isBlack;
        case P::invite_team: return !r.isBlack && !r.isTeammate && !player.team_id;
        case P::apply_team: return !r.isTeammate && player.team_id;
        case P::appoint_leader:
        case P::kick_off: return !r.isBlack && r.isTeamCreated && r.isTeamLeader && r.isTeammate;
        default: return false;  // only by a fixed list
    }
}

}  // namespace

// A later define for the same index replaces the earlier owner and action.
void PlayerActions::define(const Owner& owner, Index index, Action action) { actions[index] = {owner.life(), std::move(action)}; }

bool PlayerActions::isDefined(int index) {
    const auto found = actions.find(index);
    return found != actions.end() && !found->second.owner.over();
}

void PlayerActions::run(int index, const OtherPlayer& player) {
    if (!isDefined(index)) return;
    // Copied, so that the function being run stays intact if it redefines its own index.
    const Action action = actions[index].action;
    action(player);
}

const char* PlayerActions::title(int index) {
    const auto found = kTitles.find(index);
    return found == kTitles.end() ? "" : found->second;
}

PlayerActions::Relation PlayerActions::relationTo(const OtherPlayer& player) {
    // Without a service its flags stay false, so the player then counts as neither friend nor
    // teammate.
    Relation relation{.isSelf = RoleController::getInstance().isRole(player.rid, player.srv_id)};
    if (const auto* friends = FriendsService::get()) {
        relation.isFriend = friends->isFriend(player.rid, player.srv_id);
        relation.isBlack = friends->isBlack(player.rid, player.srv_id);
    }
    if (const auto* team = TeamService::get()) {
        relation.isTeamCreated = team->isTeamCreated();
        relation.isTeamLeader = team->isTeamLeader();
        relation.isTeammate = team->isTeammate(player.rid, player.srv_id);
    }
    return relation;
}

std::vector<int> PlayerActions::listed(const OtherPlayer& player, const Relation& relation, const std::vector<int>& fixed, bool friendsOpen) {
    std::vector<int> all;
    if (!fixed.empty()) {
        for (int index : fixed)
            if (kTitles.contains(index)) all.push_back(index);
        return all;
    }
    for (const auto& [index, title] : kTitles)
        if (isListed(index, player, relation, friendsOpen)) all.push_back(index);
    return all;
}
