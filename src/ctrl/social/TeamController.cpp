/*
 * Keeps the client's picture of the role's team and passes the player's wishes about it to the
 * server. The constructor registers the handlers: s11201 brings the team itself, s11202 its
 * members, s11204 invitations and applications, and s11211 and s11219 the matching. They update
 * the shared state, then dispatch events for the windows. Requests mostly leave that state alone
 * until the answer comes. What must wait for an answer, such as applying to another team after
 * leaving this one, is kept in a callback that the handler takes out and runs.
 */
#include "ctrl/social/TeamController.h"

#include <algorithm>
#include <utility>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/MainUI.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/SceneExit.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Logger.h"

using namespace GameConfig;

namespace {

// The second window opens and closes by s11226.
constexpr int kTeams = 301, kReadyCheck = 342;  // windows
constexpr int kLeaveForAnother = 1601;  // a notice
constexpr int kAcceptsAll = 6;  // a setting
constexpr double kCallsAgain = 10;

// The push types of s11204. Quiet puts an entry on its list without touching the prompts, and
// NewTarget changes an invitation already held.
enum Push { Invitation = 0, Quiet = 1, Application = 2, NewTarget = 3 };

template <class Request> void sendAbout(int64_t rid, const std::string& srvId) {
    Neter::send<Request>([&](auto& r) {
        r.set_role_id(rid);
        r.set_srv_id(srvId);
    });
}

// What a team is for, and whom it takes.
void setTarget(auto& request, const TeamTarget& target) {
    // The request is a template parameter because c11200 and c11217 share these fields without
    // sharing a type.
    request.set_type(target.typeId);
    request.set_lev(target.lv);
    request.set_max_lev(target.maxLv);
    request.set_arge(target.arg);
    request.set_arge2(target.arg2);
    request.set_power(target.power);
}

// A test for anything with role_id and srv_id: members, changes, away entries or invited players.
// Both parts must match. It holds copies of the ids, so it may outlive the arguments.
auto isPlayer(int64_t rid, const std::string& srvId) {
    return [rid, srvId](const auto& one) { return one.role_id() == rid && one.srv_id() == srvId; };
}

// Changes one thing about a member.
void set(msg::TeamMember& member, const msg::TeamValue& change) {
    // Life and power keep the full width of the value, the rest are narrowed to int, and the name
    // comes from text. An unknown key is passed over.
    const auto val = change.val();
    const int small = static_cast<int>(val);
    switch (change.key()) {
        case 1: return member.set_hp(val);
        case 2: return member.set_hp_max(val);
        case 3: return member.set_power(val);
        case 4: return member.set_realm(small);
        case 5: return member.set_lev(small);
        case 6: return member.set_is_away(small);
        case 7: return member.set_is_follow(small);
        case 8: return member.set_is_ready(small);
        case 9: return member.set_is_online(small);
        case 10: return member.set_touxian(small);
        case 11: return member.set_name(change.text());
        case 12: return member.set_face_id(small);
        case 13: return member.set_career_sub(small);
        default: return;
    }
}

void stand() {
    if (Role* role = GetRole()) role->stand();
}

}  // namespace

TeamController::TeamController() {
    TeamService::provide();
    // s11204 reads this flag to decide whether an invitation is answered without asking.
    SetController::getInstance().onSetting(*this, kAcceptsAll, [this](bool on, bool) { autoAcceptInvite_ = on; });
    // The link carries role id, server and team id in this order, and goes the same way as the
    // apply_team action.
    ChatLinks::define(
        *this, ChatEvent::teamrequest, [this](const ChatLink& link) { joinTeam(link.number(0), link.text(1), link.number(2)); });
    playerActions();

    // --- The team
    on([](const msg::s11200& d) { Message::showMsg(d.msg()); });
    on(&TeamController::s11201);
    on(&TeamController::s11202);
    // The old team is cleared before the callback runs, so that an application waiting in it
    // starts from a state without a team. The callback is taken out of its field first and so runs
    // once, even if it stores another. Without success the team stays as it is.
    on([this](const msg::s11206& d) {
        if (d.code()) {
            quitTeam();
            if (const auto then = std::exchange(quitTeamCallBack_, {})) then();
        }
        Message::showMsg(d.msg());
        EventManager::dispatch(EVENT_TEAM_ICON_UPDATE);
    });
    on([this](const msg::s11209& d) {
        // Just the member goes; team and leader change through s11201.
        std::erase_if(teammateInfo, isPlayer(d.role_id(), d.srv_id()));
        EventManager::dispatch(EVENT_TEAM_REMOVE_TEAMMATE);
        EventManager::dispatch(EVENT_TEAM_ICON_UPDATE);
    });
    on(&TeamController::s11214);
    on([](const msg::s11217& d) { Message::showMsg(d.msg()); });

    // --- Invitations and applications
    on([](const msg::s11203& d) { Message::showMsg(d.msg()); });
    on(&TeamController::s11204);
    on([](const msg::s11205& d) { Message::showMsg(d.msg()); });
    on([](const msg::s11215& d) { EventManager::dispatch(EVENT_TEAM_INVITE_LIST, d); });
    on([this](const msg::s11216& d) {
        teamListInfo = d;
        EventManager::dispatch(EVENT_TEAM_LIST_UPDATE);
    });

    on(&TeamController::s11230);
    on([](const msg::s11229& d) {
        if (Player* player = EntityManager::getInstance().getPlayerById(d.rid(), d.srv_id())) player->vo()->team_id = d.team_id();
    });

    // --- Matching
    on(&TeamController::s11211);
    // One of two places where a callback from dungeonAutoMatch is released: this one answers for a
    // whole team, s11211 for a single role.
    on([this](const msg::s11219& d) {
        Message::showMsg(d.msg());
        if (d.code()) matchBegun(d.flag() == 1);
    });
    on([this](const msg::s11220& d) {
        matchingInfo = d;
        EventManager::dispatch(EVENT_TEAM_MATCHING_INFO, d);
    });

    // --- Into the dungeon
    on([this](const msg::s11221& d) {
        // Only a known member's flag is changed and only a refusal is told, but the event goes out
        // in either case.
        if (auto* who = member(d.role_id(), d.srv_id())) {
            who->set_is_ready(d.is_ready());
            if (!d.is_ready()) Message::showMsg(who->name() + "拒绝进入副本");
        }
        EventManager::dispatch(EVENT_TEAM_READY, d);
    });
    on([](const msg::s11222& d) {
        // The timer hangs on the main screen, so without that screen, or without time left, there
        // is nothing to show.
        if (d.time() <= 0 || !GetMainUI()) return;
        if (auto timer = UIer::create("dungeon.DungEnterTimer", Args(d.time(), d.dung_bid())))
            GetMainUI()->addNode(std::move(timer), UILevel::TIPS);
    });
    on([this](const msg::s11226& d) {
        // Zero seconds or less is the sign to close the ready check. Otherwise it opens with the
        // seconds given, and the leader is also told that the others were reminded.
        if (d.sec() <= 0) return void(UIManager::closeRunningUILayer(kReadyCheck));
        if (isTeamLeader()) Message::showMsg("已提醒队友准备");
        UIManager::loadUILayer(kReadyCheck, d.sec());
    });
}

// The entries on another player's menu lead to the same requests as elsewhere. An invitation goes
// out as type 0 without a team id, while an application goes through joinTeam, which first looks
// at the own team.
void TeamController::playerActions() {
    using P = PlayerActions;
    P::define(*this, P::call_teammate, [this](const OtherPlayer&) { c11223(); });
    P::define(*this, P::follow_leader, [this](const OtherPlayer&) { c11224(); });
    P::define(*this, P::invite_team, [this](const OtherPlayer& player) { c11203(player.rid, player.srv_id, 0, 0); });
    P::define(*this, P::apply_team, [this](const OtherPlayer& player) { joinTeam(player.rid, player.srv_id, player.team_id); });
    P::define(*this, P::appoint_leader, [this](const OtherPlayer& player) { c11210(player.rid, player.srv_id); });
    P::define(*this, P::kick_off, [this](const OtherPlayer& player) { c11208(player.rid, player.srv_id); });
    P::define(*this, P::quit_team, [this](const OtherPlayer&) { c11206(); });
}

// --- The team

bool TeamController::isTeamLeader() const {
    const auto& own = RoleController::getInstance().roleBaseVo;
    return isTeamLeader(own.rid, own.srv_id);
}

bool TeamController::isTeamLeader(int64_t rid, const std::string& srvId) const {
    // Without a team id there is no leader, so an empty record does not match by chance.
    return teamInfo.team_id() && teamInfo.leader_id() == rid && teamInfo.leader_srv_id() == srvId;
}

bool TeamController::isDungeonTeam() const { return isTeamCreated() && teamInfo.type() == TeamType::demon; }

// Counts from 1, with 0 for someone who is not in the team: the third in the list gives 3. Callers
// must subtract 1 before indexing, as member does.
int TeamController::getTeammateIndex(int64_t rid, const std::string& srvId) const {
    const auto found = std::ranges::find_if(teammateInfo, isPlayer(rid, srvId));
    return found == teammateInfo.end() ? 0 : static_cast<int>(found - teammateInfo.begin()) + 1;
}

// Points into teammateInfo, so it must not be kept once that list is sorted, refilled or
// shortened. Null for a stranger.
msg::TeamMember* TeamController::member(int64_t rid, const std::string& srvId) {
    const int index = getTeammateIndex(rid, srvId);
    return index ? &teammateInfo[static_cast<size_t>(index) - 1] : nullptr;
}

int TeamController::getCurTeamStatus() const { return !isTeamCreated() ? no_team : isTeamLeader() ? team_leader : team_member; }

// Stored before the event; s11201 comes through here with each record whose target is in the
// config.
void TeamController::setTeamTarget(const TeamTarget& target) {
    teamTarget = target;
    EventManager::dispatch(EVENT_TEAM_TARGET_UPDATE, teamTarget);
}

void TeamController::s11201(const msg::s11201& d) {
    // A copy, because teamInfo is changed on the way while the comparisons below need the state
    // from before the message.
    const msg::s11201 before = teamInfo;
    const bool isKnown = before.team_id();
    // Just this one field is taken over before the event, so its listeners see it, while teamInfo
    // still names the old leader for the check that follows.
    if (isKnown && before.is_dung_alive() != d.is_dung_alive()) {
        teamInfo.set_is_dung_alive(d.is_dung_alive());
        EventManager::dispatch(EVENT_TEAM_DUNG_STATE);
    }
    // Compares the new leader with the one in teamInfo, so it has to come before teamInfo is
    // replaced. changeAutoJoin also sends the switch to the server.
    if (isTeamCreated() && !isTeamLeader(d.leader_id(), d.leader_srv_id())) {
        teamLeaderChange(d);
        changeAutoJoin(false);
    }
    // The first record sets the flag in any case; later ones do so when the server's value differs
    // from its last one.
    if (!isKnown || before.can_auto_join() != d.can_auto_join()) {
        canAutoJoin = d.can_auto_join() == 1;
        EventManager::dispatch(EVENT_TEAM_AUTOJOIN_CHANGE, canAutoJoin);
    }
    teamInfo = d;
    if (isKnown && before.is_auto_match() != d.is_auto_match()) EventManager::dispatch(EVENT_TEAM_MATCHING_LEADER, d.is_auto_match() == 1);
    // An invitation to the team that the role is in now has no more use.
    std::erase_if(teamInviteList, [&](const TeamInvite& invite) { return invite.team_id == d.team_id(); });

    // Name, type and arguments come from the config row, the limits on level and power from the
    // message. Without a row the former target stays and no target event goes out.
    const Value& row = TeamTargetConfig::getDataByTypeIdAndArg2(d.type(), d.arge2());
    if (!row) return Logger::debug(fmt::format("获取队伍目标配置为空,type:{},arge2:{}", d.type(), d.arge2()));
    setTeamTarget({.name = row["argName"].text(),
        .lv = d.req_lev(),
        .maxLv = d.req_max_lev(),
        .typeId = row["typeId"].toInt(),
        .arg = row["arg"].toInt(),
        .arg2 = row["arg2"].toInt(),
        .power = d.req_power()});
}

// Needs teamInfo to name the old leader still, as it looks up both. Old and new leader swap seats:
// from 1 and 3 they go to 3 and 1. If either is not in the list, no seats change.
void TeamController::teamLeaderChange(const msg::s11201& d) {
    auto* now = member(d.leader_id(), d.leader_srv_id());
    auto* before = member(teamInfo.leader_id(), teamInfo.leader_srv_id());
    if (now && before) {
        const int seat = now->index();
        now->set_index(before->index());
        before->set_index(seat);
        now->set_is_ready(0);
        // Sorting moves the members, so the two pointers must not be used after it.
        std::ranges::stable_sort(teammateInfo, {}, &msg::TeamMember::index);
    }
    // Set before the question below, so that isTeamLeader judges by the new leader. Losing the
    // lead also drops the application prompt but leaves the one for invitations as it was.
    teamInfo = d;
    if (!isTeamLeader() && !teamApplyList.empty()) {  // they are the new leader's matter
        teamApplyList.clear();
        setNotices(newInviteNotic, false);
    }
    EventManager::dispatch(EVENT_TEAM_CREATE);
}

void TeamController::s11202(const msg::s11202& d) {
    const auto& own = RoleController::getInstance().roleBaseVo;
    // A message with a single member who is offline and already known is a notice about that
    // member, not a list. It just clears the flag: in a team of four the other three stay.
    // Anything else replaces the whole list.
    msg::TeamMember* known = d.mems_size() == 1 && d.mems(0).is_online() <= 0 ? member(d.mems(0).role_id(), d.mems(0).srv_id()) : nullptr;
    if (known) known->set_is_online(0);
    else teammateInfo.assign(d.mems().begin(), d.mems().end());
    std::ranges::stable_sort(teammateInfo, {}, &msg::TeamMember::index);
    // Each member carries a list of whom they are away for. The entry for the own role decides the
    // flag, the role is never away from itself, and without an entry the flag stays as it came.
    for (msg::TeamMember& one : teammateInfo) {
        const auto away = std::ranges::find_if(one.away_list(), isPlayer(own.rid, own.srv_id));
        if (RoleController::getInstance().isRole(one.role_id(), one.srv_id())) one.set_is_away(0);
        else if (away != one.away_list().end()) one.set_is_away(away->is_away());
    }
    // Must precede the prompts below, because it may empty the lists that they depend on.
    clearInvalidApplyAndInvite();
    // A prompt can go out here but not come on: it stays if it was on and its list still has an
    // entry. setNotices is called when one of them really changes.
    const bool isInvited = newInviteNotic && !teamInviteList.empty(), isAskedToJoin = newApplyNotic && !teamApplyList.empty();
    if (isInvited != newInviteNotic || isAskedToJoin != newApplyNotic) setNotices(isInvited, isAskedToJoin);
    EventManager::dispatch(EVENT_TEAM_CREATE);
    teamChanged();
    EventManager::dispatch(EVENT_TEAM_ICON_UPDATE);
}

void TeamController::s11214(const msg::s11214& d) {
    std::vector<msg::TeamMember> changed;  // in the team's order
    // Goes through the team and looks each member up in the message, not the other way round.
    // Members not named there are skipped, and each changed one is copied after all its values are
    // set.
    for (msg::TeamMember& one : teammateInfo) {
        const auto change = std::ranges::find_if(d.mem(), isPlayer(one.role_id(), one.srv_id()));
        if (change == d.mem().end()) continue;
        for (const msg::TeamValue& value : change->list()) set(one, value);
        changed.push_back(one);
    }
    EventManager::dispatch(EVENT_TEAMMATE_INFO_UPDATE, changed);
}

// Invitations are left alone, since they remain of use without a team; applications were made to
// this team and go with it.
void TeamController::reset() {
    teamInfo.Clear();
    teammateInfo.clear();
    teamApplyList.clear();
    matchingTeamTarget = {};
    canAutoJoin = true;
    teamTarget = {};
}

void TeamController::teamChanged() {
    // Runs from a copy, so the callback may replace or clear its own field. Unlike the one for
    // quitting, it stays and runs at each change.
    if (const auto callback = teamCreateOrQuitCallBack_) callback();
}

void TeamController::leaveTeamLocally() {
    // With nothing to leave there are no events, so a second call does no more. The state is
    // cleared before the event, so listeners find no team.
    if (!teamInfo.team_id() && teammateInfo.empty()) return;
    reset();
    EventManager::dispatch(EVENT_TEAM_QUIT);
    setNotices(false, false);
    teamChanged();
}

// The chat of the team goes as well, even when the team had already been cleared here.
void TeamController::quitTeam() {
    leaveTeamLocally();
    ChatController::getInstance().deleteChannelCache(ChatChannel::team);
}

TeamLevels TeamController::levelsOf(int typeId, int dungeon, TeamLevels otherwise) const {
    return TeamTargetConfig::levels(
        TeamTargetConfig::getDataByTypeIdAndArg2(typeId, dungeon), RoleController::getInstance().roleBaseVo.lev, otherwise);
}

void TeamController::c11200(const TeamTarget& target, bool autoJoin) {
    // The config is looked up with the type as given, but not below 0, while the request carries
    // at least 1. A target of type 0 is thus looked up as 0 and sent as 1. The lower level limit
    // is raised to at least 1 too.
    const TeamLevels levels = levelsOf(std::max(0, target.typeId), target.arg2, {target.lv, target.maxLv});
    TeamTarget wanted = target;
    wanted.typeId = std::max(1, target.typeId);
    wanted.lv = std::max(1, levels.lv);
    wanted.maxLv = levels.maxLv;
    Neter::send<msg::c11200>([&](auto& r) { setTarget(r, wanted), r.set_can_auto_join(autoJoin); });
}

// The callback is stored before the request goes out and replaces an earlier one. It runs when
// s11206 reports success.
void TeamController::c11206(std::function<void()> callback) {
    quitTeamCallBack_ = std::move(callback);
    Neter::send<msg::c11206>();
}

void TeamController::c11208(int64_t rid, const std::string& srvId) { sendAbout<msg::c11208>(rid, srvId); }
void TeamController::c11210(int64_t rid, const std::string& srvId) { sendAbout<msg::c11210>(rid, srvId); }

// Sends the target as it is, without the adjustments of c11200, so callers must fill in the levels
// themselves.
void TeamController::c11217(const TeamTarget& target) {
    Neter::send<msg::c11217>([&](auto& r) { setTarget(r, target); });
}

// The flag changes here at once, ahead of the server; a later s11201 may set it again.
void TeamController::changeAutoJoin(bool canJoin) {
    canAutoJoin = canJoin;
    Neter::send<msg::c11218>([&](auto& r) { r.set_can_auto_join(canJoin); });
}

void TeamController::c11223() {
    // The count includes the role itself, so below 2 there is nobody to call.
    if (getTeammateCount() < 2) return Message::showMsg("你还没有队友");
    Neter::send<msg::c11223>();
}

void TeamController::c11224() { Neter::send<msg::c11224>(); }

// Holds one kind of call back for ten seconds after it was sent. The words appear at once, without
// waiting for an answer. waits is kept by reference until the timer clears it, so it must be a
// field of the controller and not a local variable. Recruiting and urging have a flag each and do
// not block one another.
template <class Request> void TeamController::call(bool& waits, std::string_view told) {
    if (waits) return Message::showMsg("你的操作太频繁了,休息下吧！");
    Neter::send<Request>();
    Message::showMsg(told);
    waits = true;
    after(kCallsAgain, [&waits] { waits = false; });
}

void TeamController::c11212() { call<msg::c11212>(recruited_, "世界喊话成功"); }
void TeamController::c11228() { call<msg::c11228>(urged_, "已催促队长开始副本"); }

// --- Invitations and applications

void TeamController::s11204(const msg::s11204& d) {
    const msg::TeamPlayer& player = d.mem();
    const int push = d.push_type();
    // Answered at once, so it enters no list and raises no prompt. Other push types go on even
    // with the setting on.
    if (push == Invitation && autoAcceptInvite_) return c11205(player.role_id(), 1, player.srv_id(), 1, d.team_id());
    const TeamInvite entry{.player = player, .team_id = d.team_id(), .type = d.type(), .arge2 = d.arge()};
    // For a leader each push is an application, kept once per player. For anyone else it is an
    // invitation, kept once per team. In both a newer one replaces the older and moves to the end.
    if (isTeamLeader()) {
        std::erase_if(teamApplyList, [&](const TeamInvite& one) { return isPlayer(player.role_id(), player.srv_id())(one.player); });
        teamApplyList.push_back(entry);
    } else if (push == NewTarget) {
        // A new target changes the invitation in place and keeps its position. If no invitation
        // from that team is held, nothing is added.
        const auto held = std::ranges::find(teamInviteList, d.team_id(), &TeamInvite::team_id);
        if (held != teamInviteList.end()) held->type = d.type(), held->arge2 = d.arge();
    } else {
        std::erase_if(teamInviteList, [&](const TeamInvite& one) { return one.team_id == d.team_id(); });
        teamInviteList.push_back(entry);
    }
    if (push != Quiet) setNotices(push == Invitation, push == Application);
}

// Both prompts are set together and the event tells whether the role leads, so the state it reads
// must be final by then. leaveTeamLocally therefore calls this after reset.
void TeamController::setNotices(bool invite, bool apply) {
    newInviteNotic = invite;
    newApplyNotic = apply;
    EventManager::dispatch(EVENT_TEAM_IA_LIST_UPDATE, TeamPrompts{.inviteNotic = invite, .applyNotic = apply, .leader = isTeamLeader()});
}

void TeamController::clearInviteAndApplyList() {
    teamInviteList.clear();
    teamApplyList.clear();
    setNotices(false, false);
}

void TeamController::clearInviteAndApplyListByAccept() {
    // Takes out what c11205 has marked; entries without an answer stay.
    for (auto* list : {&teamInviteList, &teamApplyList}) std::erase_if(*list, &TeamInvite::accept);
}

// Whoever is in the team by now needs neither an invitation nor an application. s11202 calls this
// after filling in the members.
void TeamController::clearInvalidApplyAndInvite() {
    for (auto* list : {&teamInviteList, &teamApplyList})
        std::erase_if(*list, [this](const TeamInvite& one) { return isTeammate(one.player.role_id(), one.player.srv_id()); });
}

// Type 0 invites the player and type 1 applies to join them, as playerActions and joinTeam use it.
void TeamController::c11203(int64_t rid, const std::string& srvId, int type, int64_t teamId) {
    Neter::send<msg::c11203>([&](auto& r) {
        r.set_role_id(rid);
        r.set_srv_id(srvId);
        r.set_type(type);
        r.set_team_id(teamId);
    });
}

void TeamController::c11205(int64_t rid, int answer, const std::string& srvId, int type, int64_t teamId) {
    // The player may stand in both lists, so both are searched. The entry is marked whatever the
    // answer was, a refusal included, and stays until clearInviteAndApplyListByAccept takes it
    // out.
    for (auto* list : {&teamInviteList, &teamApplyList}) {
        const auto held = std::ranges::find_if(*list, isPlayer(rid, srvId), &TeamInvite::player);
        if (held != list->end()) held->accept = true;
    }
    Neter::send<msg::c11205>([&](auto& r) {
        r.set_role_id(rid);
        r.set_srv_id(srvId);
        r.set_answer(answer);
        r.set_type(type);
        r.set_team_id(teamId);
    });
}

void TeamController::c11215(int type) {
    Neter::send<msg::c11215>([&](auto& r) { r.set_type(type); });
}

void TeamController::c11216(int type, int arge2) {
    Neter::send<msg::c11216>([&](auto& r) {
        r.set_type(type);
        // The field is called arge here but takes the second argument of a target.
        r.set_arge(arge2);
    });
}

void TeamController::joinTeam(int64_t rid, const std::string& srvId, int64_t teamId) {
    // Refused when it is the own team, told by its id or by the player being a member already.
    if (isTeamCreated() && (teamId == teamInfo.team_id() || isTeammate(rid, srvId))) return Message::showMsg(Language::get("chat", 14));
    // Holds copies, because it may run much later. For a role in another team the path is: consent
    // in the dialog, c11206, the server's success in s11206, the old team cleared, and then this
    // application.
    const auto apply = [this, rid, srvId, teamId] { c11203(rid, srvId, 1, teamId); };
    if (isTeamCreated()) SysDialogNewBox::show({.msgId = kLeaveForAnother, .callback = [this, apply] { c11206(apply); }});
    else apply();
}

// Several questions may be open at once, and the answer comes through s11230 by role id and
// server. The owner's life is kept with it, so that a closed window is not called.
void TeamController::askTeam(const Owner& owner, int64_t rid, const std::string& srvId, std::function<void(int64_t teamId)> answer) {
    questions_.push_back({owner.life(), rid, srvId, std::move(answer)});
    Neter::send<msg::c11230>([&](auto& r) {
        r.set_rid(rid);
        r.set_srv_id(srvId);
    });
}

void TeamController::s11230(const msg::s11230& d) {
    // The list is emptied before the loop, so an answer may ask a new question without disturbing
    // it. Questions about other players are put back, and those whose owner is gone are dropped.
    // If two asked about the same player, the first reply answers both.
    for (const Question& question : std::exchange(questions_, {})) {
        if (question.life.over()) continue;
        if (question.rid == d.rid() && question.srvId == d.srv_id()) question.answer(d.team_id());
        else questions_.push_back(question);
    }
}

// --- Matching

void TeamController::s11211(const msg::s11211& d) {
    if (!d.type()) return;
    // Taken before the state is replaced, so that words appear only when matching begins or ends.
    // A second message with the same state says nothing, and an end while in a team is not told as
    // cancelled.
    const bool wasMatching = isTeammateMatching();
    matchingTeamTarget = d.is_match() == 1 ? Matching{d.type(), d.arge(), true} : Matching();
    if (!wasMatching && isTeammateMatching()) Message::showMsg("已开始自动匹配,请稍候");
    if (wasMatching && !isTeammateMatching() && !isTeamCreated()) Message::showMsg("已取消自动匹配");
    EventManager::dispatch(EVENT_TEAM_MATCHING_TEAMMATE, matchingTeamTarget);
    if (isTeammateMatching()) matchBegun(d.flag() == 1);
}

// The flag comes back as 1 for a request that dungeonAutoMatch has sent with 1. Without it the
// waiting callback stays; with it the callback is taken out and runs once.
void TeamController::matchBegun(bool isAsked) {
    if (!isAsked) return;
    if (const auto callback = std::exchange(matchCallBack_, {})) callback();
}

// Without a team the role matches alone through c11211. A leader matches for the team through
// c11219. A mere member gets a notice, and a callback left from an earlier try is dropped. In the
// other two cases the callback is stored before the request.
void TeamController::dungeonAutoMatch(int typeId, int dungeon, std::function<void()> callback) {
    if (!isTeamCreated()) {
        matchCallBack_ = std::move(callback);
        return c11211(typeId, dungeon, 1, 1);
    }
    if (!isTeamLeader()) {
        matchCallBack_ = {};
        return Message::showMsg("您不是队长，不能自动匹配");
    }
    matchCallBack_ = std::move(callback);
    // The team must aim at the wanted dungeon before the matching starts, so this request goes
    // first. It is left out if the target already fits.
    if (teamTarget.typeId != typeId || teamTarget.arg2 != dungeon) {
        const TeamLevels levels = levelsOf(typeId, dungeon, {teamTarget.lv, teamTarget.maxLv});
        c11217({.lv = levels.lv, .maxLv = levels.maxLv, .typeId = typeId, .arg2 = dungeon});
    }
    c11219(1, 1);
}

// Matching alone is cancelled first, then the team window opens for that dungeon.
void TeamController::dungSingleMatch(int dungeon) {
    if (isTeammateMatching()) c11211(0, 0, 0);
    UIManager::loadUILayer(kTeams, dungeon);
}

void TeamController::c11211(int type, int dungeon, int isMatch, int flag) {
    Neter::send<msg::c11211>([&](auto& r) {
        // Type and dungeon go along only when matching starts. A cancel with 0 leaves them out,
        // and so does the call at the opening with 2.
        if (isMatch == 1) r.set_type(type), r.set_arge(dungeon);
        r.set_is_match(isMatch);
        r.set_flag(flag);
    });
}

void TeamController::c11219(int autoMatch, int flag) {
    Neter::send<msg::c11219>([&](auto& r) {
        r.set_auto_match(autoMatch);
        r.set_flag(flag);
    });
}

void TeamController::c11220() { Neter::send<msg::c11220>(); }

// --- Into the dungeon

void TeamController::c11226() {
    // The role stops before the request is sent. If it is the sole member, this is handed to
    // SceneExit::goElsewhere; with more members it runs directly.
    const auto start = [] {
        stand();
        Neter::send<msg::c11226>();
    };
    getTeammateCount() == 1 ? SceneExit::goElsewhere(start) : start();
}

// Changes the local flag without an event or a request, and a stranger is ignored. The own answer
// goes to the server through c11221.
void TeamController::setReady(int64_t rid, const std::string& srvId, bool isReady) {
    if (auto* who = member(rid, srvId)) who->set_is_ready(isReady);
}
void TeamController::clearReady() {
    for (msg::TeamMember& one : teammateInfo) one.set_is_ready(0);
}

// The role stops for a refusal as well as for consent.
void TeamController::c11221(bool isReady) {
    stand();
    Neter::send<msg::c11221>([&](auto& r) { r.set_is_ready(isReady); });
}

CONTROLLER(TeamController)
OPENING(TeamController, c11211, 0, 0, 2, 0)
