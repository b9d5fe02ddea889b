/*
 * Keeps four lists of players and the waiting applications in step with incoming messages, and
 * tells the windows by events. Requests to the server leave the lists as they are; the change
 * comes with the answer, whose handler sends the list events and, where unread lines or
 * applications may have changed, counts the red dots anew. A player is known by rid and srv_id
 * together and is copied into each list that holds it, so a change has to reach every copy. Unread
 * counts are kept in the Recent entries and must survive when the server sends that list again.
 */
#include "ctrl/social/FriendsController.h"

#include <algorithm>
#include <tuple>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/FlowerConfig.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/SmallIcons.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/social/EmailController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"

namespace {

enum Window { kIntimacy = 199, kProposals = 461, kFriends = 507 };
enum Notice { kBlacken = 1602, kBlackenFriend = 1603, kDelete = 1604 };
constexpr int kRefusesAll = 7;  // a setting
constexpr int kRedTip = 131, kApplications = 7;  // kApplications: a small icon
constexpr int kProposesAgain = 10;  // seconds

FriendInfo infoOf(const msg::FriendRole& role, int list = 0) {
    return {.rid = role.rid(),
        .srv_id = role.srv_id(),
        .name = role.name(),
        .lev = role.lev(),
        .career = role.career(),
        .career_sub = role.career_sub(),
        .face_id = role.face_id(),
        .realm = role.realm(),
        .touxian = role.touxian(),
        .is_online = role.is_online() == 1,
        .is_friend = role.is_friend() == 1,
        .intimacy = role.intimacy(),
        .last_time = role.last_time(),
        .kill_time = role.kill_time(),
        .track_time = role.track_time(),
        .isEnemy = list == FriendsController::Enemies};
}

auto isPlayer(int64_t rid, const std::string& srvId) {
    return [rid, srvId](const FriendInfo& one) { return one.rid == rid && one.srv_id == srvId; };
}

template <class Request> void sendAbout(int64_t rid, const std::string& srvId) {
    Neter::send<Request>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}

}  // namespace

FriendsController::FriendsController() {
    FriendsService::provide();
    SetController::getInstance().onSetting(*this, kRefusesAll, [this](bool on, bool) { setRefuseFriendInvite(on); });
    playerActions();
    on(EVENT_NEWFUNCTION_UNLOCK, [this] { checkFriendsRedPoint(); });  // its button has not been there before
    on([](const msg::s11600& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s11601& d) {
        if (refuseFriendInvite_) return;
        // Whoever applies again replaces the former application and goes to the end as unread, so
        // a player stands in applyList once and a read application lights the red dot again.
        for (const msg::FriendRole& role : d.list()) {
            std::erase_if(applyList, [&role](const Application& former) { return isPlayer(role.rid(), role.srv_id())(former.role); });
            applyList.push_back({infoOf(role)});
        }
        checkFriendsRedPoint();
    });
    on([](const msg::s11602& d) { Message::showMsg(d.msg()); });
    on(&FriendsController::s11603);
    on(&FriendsController::s11604);
    on(&FriendsController::s11605);
    on([](const msg::s11606& d) { Message::showMsg(d.msg()); });
    on(&FriendsController::s11607);
    on(&FriendsController::s11608);
    on(&FriendsController::s11609);
    on([](const msg::s11610& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s11611& d) {
        if (d.code() != 1) return;
        // The name has to be read before remove, since forgiven points into the list that remove
        // changes.
        if (const FriendInfo* forgiven = find(Black, d.rid(), d.srv_id()))
            Message::showMsg(fill(Language::get("friend", 11), forgiven->name));
        remove(Black, d.rid(), d.srv_id());
        EventManager::dispatch(EVENT_FRIEND_LIST_UPDATE);
    });
    on([this](const msg::s11613& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1) return;
        if (FriendInfo* enemy = find(Enemies, d.rid(), d.srv_id())) enemy->track_time = d.end_time();
        EventManager::dispatch(EVENT_FRIEND_ENEMY_ITEM_USE, d);
        c11614(d.rid(), d.srv_id());
    });
    on([](const msg::s11614& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1) return;
        UIManager::closeAllRunningUILayer();
        UIManager::closeRunningUILayer(kFriends);  // which stays open otherwise
    });
    on([this](const msg::s11615& d) {
        // A recent contact takes the new intimacy silently; the event is for friends. It brings a
        // copy, because a listener that calls getFriendList has the list sorted, and known may
        // then point to another player.
        if (FriendInfo* contact = find(Recent, d.rid(), d.srv_id())) contact->intimacy = d.intimacy();
        FriendInfo* known = find(Friends, d.rid(), d.srv_id());
        if (!known) return;
        known->intimacy = d.intimacy();
        EventManager::dispatch(EVENT_FRIEND_INFO_UPDATE, FriendInfo(*known));
    });
}

void FriendsController::playerActions() {
    using P = PlayerActions;
    P::define(*this, P::chat, [](const OtherPlayer& player) { UIManager::loadUILayer(kFriends, Tag{1}, player); });
    P::define(*this, P::add_friend, [this](const OtherPlayer& player) { c11600({{player.rid, player.srv_id}}); });
    P::define(*this, P::delete_friend, [this](const OtherPlayer& player) { deleteFriend(player); });
    P::define(*this, P::black_list, [this](const OtherPlayer& player) { pullBlackList(player); });
    P::define(*this, P::black_cancel, [this](const OtherPlayer& player) { cancelBlackList(player.rid, player.srv_id); });
    P::define(*this, P::intimacy,
        [this](const OtherPlayer& player) { UIManager::loadUILayer(kIntimacy, getIntimacy(player.rid, player.srv_id)); });
}

// --- The lists

FriendInfo* FriendsController::find(List type, int64_t rid, const std::string& srvId) {
    // type indexes lists_ unchecked, so it must be one of List. The pointer goes into the vector
    // and holds until that list is next sorted, added to or erased from.
    const auto found = std::ranges::find_if(lists_[type], isPlayer(rid, srvId));
    return found == lists_[type].end() ? nullptr : &*found;
}

void FriendsController::remove(List type, int64_t rid, const std::string& srvId) { std::erase_if(lists_[type], isPlayer(rid, srvId)); }

// Ranks are compared part by part, the higher first: partner, online, value. An online friend with
// intimacy 10, (false, true, 10), stands before an offline one with 500, (false, false, 500). In
// the other lists the first two parts are false and a time decides. Equal ranks keep their order,
// and without a MarryService nobody counts as the partner.
void FriendsController::sort(List type) {
    const auto rank = [type](const FriendInfo& one) {
        const auto* marriage = type == Friends ? MarryService::get() : nullptr;
        const int64_t value = type == Friends ? one.intimacy : type == Recent ? one.last_time : one.kill_time;
        return std::tuple(marriage && marriage->isMarryObj(one.rid, one.srv_id), type == Friends && one.is_online, value);
    };
    std::ranges::stable_sort(lists_[type], std::greater(), rank);
}

// Sorts at each call, since s11615 changes intimacy without sorting. The reference is to the live
// list, which later messages change.
const std::vector<FriendInfo>& FriendsController::getFriendList() {
    sort(Friends);
    return lists_[Friends];
}

int FriendsController::getIntimacy(int64_t rid, const std::string& srvId) const {
    const FriendInfo* known = getFriendInfo(rid, srvId);
    return known ? known->intimacy : 0;
}

int FriendsController::getHeartByIntimacy(int intimacy) const { return FlowerConfig::getHeartByIntimacy(intimacy); }

std::vector<FriendInfo> FriendsController::getTeamStrangers() const {
    std::vector<FriendInfo> strangers;
    for (const msg::TeamMember& mate : TeamController::getInstance().teammateInfo)
        if (!isFriend(mate.role_id(), mate.srv_id()) && !RoleController::getInstance().isRole(mate.role_id(), mate.srv_id()))
            strangers.push_back({.rid = mate.role_id(),
                .srv_id = mate.srv_id(),
                .name = mate.name(),
                .lev = mate.lev(),
                .career = mate.career(),
                .career_sub = mate.career_sub(),
                .face_id = mate.face_id(),
                .touxian = mate.touxian(),
                .is_online = mate.is_online() == 1});
    return strangers;
}

void FriendsController::s11604(const msg::s11604& d) {
    for (const msg::FriendList& told : d.list()) {
        // Other types would index past lists_ or fill its unused slot 0.
        if (told.type() < Friends || told.type() > Enemies) continue;
        const List type = static_cast<List>(told.type());
        // The new list replaces the old one, but contacts with unread lines, and in Recent the one
        // being talked with, are put back in front if the server left them out. A contact with 3
        // unread lines keeps its 3 either way. find is called again after the insert, which may
        // move the entries.
        const std::vector<FriendInfo> former = std::exchange(lists_[type], {});
        for (const msg::FriendRole& role : told.list()) lists_[type].push_back(infoOf(role, type));
        sort(type);
        for (const FriendInfo& contact : former) {  // lines may have come before the lists, and a talk may have no line yet
            const bool isPartner = type == Recent &&
                ChatController::getInstance().curChattingFriend() == std::pair(contact.rid, contact.srv_id);
            if (!contact.red_point && !isPartner) continue;
            if (!find(type, contact.rid, contact.srv_id)) lists_[type].insert(lists_[type].begin(), contact);
            find(type, contact.rid, contact.srv_id)->red_point = contact.red_point;
        }
        // An enemy list, even an empty one, marks the lists as known; from then on
        // requestFriendList sends nothing.
        if (type == Enemies) isRequestList_ = true;
    }
    for (const auto event : {EVENT_FRIEND_LIST_UPDATE, EVENT_FRIEND_RECENTLY_UPDATE, EVENT_FRIEND_ENEMY_UPDATE})
        EventManager::dispatch(event);
    checkFriendsRedPoint();
}

void FriendsController::s11603(const msg::s11603& d) {
    if (!d.has_role() || (d.type() != Friends && d.type() != Enemies)) return;
    const List type = static_cast<List>(d.type());
    // A copy, as sorting moves the entries. Removing the player first keeps a repeated message
    // from listing it twice.
    const FriendInfo added = infoOf(d.role(), type);
    remove(type, added.rid, added.srv_id);
    lists_[type].push_back(added);
    sort(type);
    // For an enemy that is all. A new friend also loses its application and becomes the first
    // recent contact; addRecentlyData sends the event for that list itself.
    if (type == Enemies) return EventManager::dispatch(EVENT_FRIEND_ENEMY_UPDATE);
    std::erase_if(applyList, [&added](const Application& one) { return isPlayer(added.rid, added.srv_id)(one.role); });
    EventManager::dispatch(EVENT_FRIEND_LIST_UPDATE);
    addRecentlyData(added);
    ChatController::getInstance().fileFriendAdded(added);
    checkFriendsRedPoint();
}

// An enemy goes from its own list alone. With a friend the recent contact goes too, and its unread
// lines with it, hence the new count at the end.
void FriendsController::s11607(const msg::s11607& d) {
    if (d.type() == Enemies) {
        remove(Enemies, d.rid(), d.srv_id());
        return EventManager::dispatch(EVENT_FRIEND_ENEMY_UPDATE);
    }
    if (d.type() != Friends) return;
    for (const List type : {Friends, Recent}) remove(type, d.rid(), d.srv_id());
    ChatController::getInstance().deleteCacheFile(d.rid(), d.srv_id());
    EventManager::dispatch(EVENT_FRIEND_LIST_UPDATE);
    EventManager::dispatch(EVENT_FRIEND_RECENTLY_UPDATE);
    checkFriendsRedPoint();
}

// Black is cleared of the player before the push, so that a second answer makes no second entry.
// Enemies is left untouched: a blacklisted player can still be an enemy.
void FriendsController::s11608(const msg::s11608& d) {
    Message::showMsg(d.msg());
    if (d.code() != 1) return;
    const FriendInfo role = infoOf(d.role());
    for (const List type : {Friends, Recent, Black}) remove(type, role.rid, role.srv_id);
    lists_[Black].push_back(role);
    std::erase_if(applyList, [&role](const Application& one) { return isPlayer(role.rid, role.srv_id)(one.role); });
    ChatController::getInstance().deleteCacheFile(role.rid, role.srv_id);
    EventManager::dispatch(EVENT_FRIEND_LIST_UPDATE);
    EventManager::dispatch(EVENT_FRIEND_RECENTLY_UPDATE);
    checkFriendsRedPoint();
}

// Applies the changes to the copy in each list, in the order they came: a new name that stands
// before the online change is already used in the message about it.
void FriendsController::s11609(const msg::s11609& d) {
    enum Code { Name = 2, Level = 4, Online = 9, Killed = 11 };
    for (const List type : {Friends, Recent, Enemies}) {
        FriendInfo* known = find(type, d.rid(), d.srv_id());
        if (!known) continue;
        for (const msg::FriendChange& change : d.list()) {
            if (change.code() == Name) known->name = change.text();
            if (change.code() == Level) known->lev = static_cast<int>(change.val());
            if (change.code() == Killed) known->kill_time = change.val();
            if (change.code() != Online) continue;
            known->is_online = change.val() == 1;
            // Shown on the pass over Friends alone, so a friend who is also a recent contact is
            // announced once.
            if (type == Friends && known->is_online) Message::showMsg(fill(Language::get("friend", 19), known->name), 2);
        }
        // Recent is not sorted by time here. If the online state was among the changes, those
        // online move to the front and the order is kept otherwise: A off, B on, C off, D on
        // becomes B, D, A, C. known must not be used after either sort.
        if (type != Recent) sort(type);
        else if (std::ranges::count(d.list(), int{Online}, &msg::FriendChange::code))
            std::ranges::stable_sort(lists_[Recent], std::greater(), &FriendInfo::is_online);
        EventManager::dispatch(type == Friends ? EVENT_FRIEND_LIST_UPDATE
                : type == Recent               ? EVENT_FRIEND_RECENTLY_UPDATE
                                               : EVENT_FRIEND_ENEMY_UPDATE);
    }
}

// --- Requests

void FriendsController::requestFriendList() {
    if (!isRequestList_) Neter::send<msg::c11604>();
}

void FriendsController::c11600(const std::vector<std::pair<int64_t, std::string>>& idList) {
    if (idList.empty()) return;
    // The limit is tested for the friends there are now: at 30 nothing is sent, at 29 the request
    // goes out.
    if (lists_[Friends].size() >= FRIEND_MAX_COUNT) return Message::showMsg(Language::get("friend", 20));
    Neter::send<msg::c11600>([&](auto& r) {
        for (const auto& [rid, srvId] : idList) {
            auto* id = r.add_list();
            id->set_rid(rid);
            id->set_srv_id(srvId);
        }
    });
}

void FriendsController::c11602(int64_t rid, const std::string& srvId, bool agrees) {
    Neter::send<msg::c11602>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId), r.set_is_agree(agrees); });
}

void FriendsController::c11605() { Neter::send<msg::c11605>(); }
void FriendsController::c11610(const std::string& name) {
    Neter::send<msg::c11610>([&](auto& r) { r.set_name(name); });
}

// Found passes its list on and touches neither proposals_ nor the countdown. Fresh is remembered,
// and Kept shows what was remembered, whatever list the message brings; before the first Fresh
// that is an empty one.
void FriendsController::s11605(const msg::s11605& d) {
    FriendProposals proposals{.ty = d.type()};
    for (const msg::FriendRole& role : d.list()) proposals.list.push_back(infoOf(role));
    if (d.type() == FriendProposals::Kept) proposals.list = proposals_;
    if (d.type() == FriendProposals::Fresh) {
        proposals_ = proposals.list;
        _cdTime = kProposesAgain;
        // The former timer must go first, or both would take from _cdTime and bring it below 0.
        TimerTool::remove(proposing_);
        proposing_ = TimerTool::addCountdown(*this, 1, kProposesAgain, [this](double, bool) { --_cdTime; });
    }
    if (!UIManager::getRunningUILayer(kProposals)) UIManager::loadUILayer(kProposals);
    EventManager::dispatch(EVENT_FRIEND_RECOMMEND, proposals);
}

void FriendsController::deleteFriend(const OtherPlayer& info) {
    // The callback runs after this method is over, so it holds copies of the ids and not info. The
    // list changes later, with s11607.
    SysDialogNewBox::show({.msgId = kDelete, .params = {info.name}, .callback = [rid = info.rid, srvId = info.srv_id] {
                               sendAbout<msg::c11606>(rid, srvId);
                           }});
}

void FriendsController::pullBlackList(const OtherPlayer& info) {
    SysDialogNewBox::show({.msgId = isFriend(info.rid, info.srv_id) ? kBlackenFriend : kBlacken,
        .params = {info.name},
        .callback = [rid = info.rid, srvId = info.srv_id] { sendAbout<msg::c11608>(rid, srvId); }});
}

void FriendsController::cancelBlackList(int64_t rid, const std::string& srvId) { sendAbout<msg::c11611>(rid, srvId); }

void FriendsController::c11613(int64_t rid, const std::string& srvId, bool isBuy) {
    Neter::send<msg::c11613>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId), r.set_is_buy(isBuy); });
}
void FriendsController::c11614(int64_t rid, const std::string& srvId) { sendAbout<msg::c11614>(rid, srvId); }

int FriendsController::getEnemyTraceTime(int64_t rid, const std::string& srvId) const {
    // track_time is the server time at which the trace ends: with 1000 and a server time of 940,
    // 60 seconds are left. A past end gives 0, and so does a player who is no enemy.
    const FriendInfo* enemy = find(Enemies, rid, srvId);
    return enemy ? static_cast<int>(std::max<int64_t>(0, enemy->track_time - GM::getCurServerTime())) : 0;
}

// --- Unread lines and applications

void FriendsController::addRecentlyData(const FriendInfo& contact) {
    // contact may be an entry of Recent itself, so it is copied before remove touches the list.
    // The former unread count wins over the one passed in: a contact with 3 unread lines moves to
    // the front and keeps them.
    FriendInfo added = contact;
    if (const FriendInfo* former = find(Recent, contact.rid, contact.srv_id)) added.red_point = former->red_point;
    remove(Recent, contact.rid, contact.srv_id);
    lists_[Recent].insert(lists_[Recent].begin(), added);
    EventManager::dispatch(EVENT_FRIEND_RECENTLY_UPDATE);
}

// added 0 marks the contact as read, and so does any number while it is the one being talked with.
// Otherwise 2 unread and 3 added give 5. A player who is not in Recent gets no entry, so
// addRecentlyData has to come first for a new contact.
void FriendsController::setRecentlyRedPoint(int64_t rid, const std::string& srvId, int added) {
    if (FriendInfo* contact = find(Recent, rid, srvId)) {
        const bool isRead = !added || ChatController::getInstance().curChattingFriend() == std::pair(rid, srvId);
        contact->red_point = isRead ? 0 : contact->red_point + added;
    }
    checkFriendsRedPoint();
}

// Counts contacts with unread lines, not the lines: two contacts with 3 and 5 give 2, and with 1
// unread application and a mail count of 4 the total is 7. Call it after any change to applyList
// or to an unread count, as the dots do not follow by themselves. The small icon follows the
// applications alone.
void FriendsController::checkFriendsRedPoint() {
    reds_.applyPointCount = static_cast<int>(std::ranges::count(applyList, false, &Application::isRead));
    reds_.msgPointCount = static_cast<int>(std::ranges::count_if(lists_[Recent], [](const FriendInfo& one) { return one.red_point > 0; }));
    reds_.totalRedCount = reds_.applyPointCount + reds_.msgPointCount + EmailController::getInstance().getRedPointCount();
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = kRedTip, .state = reds_.totalRedCount > 0});
    EventManager::dispatch(EVENT_FRIEND_CHAT_RED, reds_);
    EventManager::dispatch(EVENT_MAINUI_SMALLICON_UPDATE, SmallIcon{kApplications, reds_.applyPointCount > 0});
}

CONTROLLER(FriendsController)
OPENING(FriendsController, requestFriendList)
