// What is said between two.
#include <algorithm>
#include <utility>

#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/PlayerActions.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/social/ChatHistory.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

// Values of a line's flag. Refused and RefusedToo are handled alike: filePrivate shows their text
// and files nothing. Lines built here carry Said or Waited, so they pass that check.
enum Flag { Said = 1, Refused = 2, RefusedToo = 3, Waited = 4 };
constexpr int64_t kSystem = -1;  // the sender of letters from the game

// The key is the current role first and the partner second, so two roles that talk with the same
// partner have separate histories.
ChatHistory historyOf(int64_t rid, const std::string& srvId) {
    const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
    return {{own.rid, own.srv_id}, {rid, srvId}};
}

bool isOwnLine(const msg::ChatSaid& said) { return RoleController::getInstance().isRole(said.rid(), said.srv_id()); }

// False also while there is no friends service. With refuseStrangerChat on, filePrivate then drops
// the line.
bool isFriend(int64_t rid, const std::string& srvId) {
    const auto* friends = FriendsService::get();
    return friends && friends->isFriend(rid, srvId);
}

}  // namespace

void ChatController::hearFriends() {
    on([this](const msg::s11012& d) { filePrivate(d.said()); });
    // An emotion becomes an ordinary line, with flag and time set here. From then on it takes the
    // same path as a spoken one.
    on([this](const msg::s11022& d) {
        msg::ChatSaid said = addEmotion(d.said(), d.emo_id());
        said.set_flag(Said);
        said.set_srv_time(GM::getCurServerTime());
        filePrivate(std::move(said));
    });
    on(&ChatController::s11013);
    on([this](const msg::s11612& d) {
        // Appended, not replaced: lines of an earlier packet may still be waiting for the friend
        // list. The attempt right after covers the case where the list is known already.
        waitingLines_.insert(waitingLines_.end(), d.list().begin(), d.list().end());
        fileWaitingLines();
    });
    on(EVENT_FRIEND_LIST_UPDATE, &ChatController::fileWaitingLines);
}

// What friends have said while the role was offline. Who they are may be told later.
void ChatController::fileWaitingLines() {
    const auto* friends = FriendsService::get();
    // Returning here leaves waitingLines_ as it is, so the next EVENT_FRIEND_LIST_UPDATE tries
    // again.
    if (!friends || !friends->isListKnown()) return;
    const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
    // The member is emptied before anything is filed. If filing led to another list update, that
    // call would find nothing left to file twice.
    const auto lines = std::exchange(waitingLines_, {});
    // The walk goes from the back. Of the waiting lines A, B, C, C is filed first and A ends up
    // last in its conversation.
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        const FriendInfo* sender = friends->getFriendInfo(line->rid(), line->srv_id());
        // A sender who is not in the known list is skipped for good, since the waiting list has
        // been emptied above.
        if (!sender) continue;
        msg::ChatSaid said;
        said.set_flag(Waited);
        said.set_rid(sender->rid);
        said.set_srv_id(sender->srv_id);
        said.set_name(sender->name);
        said.set_career(sender->career);
        said.set_career_sub(sender->career_sub);
        said.set_face_id(sender->face_id);
        said.set_realm(sender->realm);
        said.set_lev(sender->lev);
        *said.mutable_msg() = line->msg();
        said.set_srv_time(line->mtime());
        said.set_to_rid(own.rid);
        said.set_to_srv_id(own.srv_id);
        filePrivate(std::move(said));
    }
}

// Sends a private line and files a copy at once, without waiting for the server. False means that
// nothing was sent, because of the level or the wait.
bool ChatController::c11012(const ChatTarget& to, const ChatParts& msg, const ChatVoice& voice, int64_t resentArg) {
    if (!mayTalk(GetConfig("misc")["chat"][kPrivate]["lev"].toInt())) return false;
    if (const int wait = waitOf(kPrivate)) return Message::showMsg(fill(Language::get("chat", 6), wait, "私聊")), false;
    // The wait starts after both checks have passed, so a refused attempt does not prolong it.
    coolDown(kPrivate);

    const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
    msg::ChatSaid said = ownLine();
    said.set_flag(Said);
    said.set_realm(own.realm);
    said.set_vip(own.vip_lv);
    said.set_to_rid(to.rid);
    // An empty server means the role's own. It is filled in before sending and filing, because the
    // server is part of the conversation's key.
    said.set_to_srv_id(to.srv_id.empty() ? own.srv_id : to.srv_id);
    said.set_srv_time(GM::getCurServerTime());
    *said.mutable_msg() = msg;
    said.set_voice(voice.voice);
    said.set_time(voice.time);
    // This number ties the server's echo to the record. A resend keeps the former one, so
    // filePrivate finds the record that already stands in the conversation instead of adding a
    // second.
    said.set_arg(resentArg ? resentArg : newSendId());
    Neter::send<msg::c11012>([&](auto& r) {
        r.set_rid(said.to_rid());
        r.set_srv_id(said.to_srv_id());
        *r.mutable_msg() = msg;
        r.set_voice(voice.voice);
        r.set_time(voice.time);
        r.set_arg(said.arg());
    });
    if (resentArg) return true;  // another line may be under way in the input
    itemLinkList.clear();
    // Send type 0 marks a line that is not confirmed yet. It also makes filePrivate skip the
    // search for a former record.
    filePrivate(std::move(said), 0);
    return true;
}

// Files a line of either side. Refusals become a message, strangers may be dropped, and an echo of
// an own line confirms the record that is there. What remains becomes a new record, which is saved
// and announced.
void ChatController::filePrivate(msg::ChatSaid said, int sendType, bool isAddFriendMsg) {
    if (said.flag() == Refused || said.flag() == RefusedToo) return Message::showMsg(ChatLinks::plainText(said.msg()));
    const bool isOwn = isOwnLine(said);
    // The conversation is kept under the partner, whoever spoke: a line from the role to B and one
    // from B to the role both go under B.
    const int64_t rid = isOwn ? said.to_rid() : said.rid();
    const std::string srvId = isOwn ? said.to_srv_id() : said.srv_id();
    // This comes before privateLines, so a dropped line neither loads nor creates a conversation.
    if (refuseStrangerChat && !isFriend(rid, srvId)) return;

    auto& lines = privateLines(rid, srvId);
    // A line with send type 0 is new, and one without a number cannot be matched. Both go on to
    // become records of their own.
    if (isOwn && sendType && said.arg()) {
        const auto own = std::ranges::find_if(lines, [&said](const ChatRecordRef& line) {  // the partner's may have the same number
            return line->protoData.arg() == said.arg() && isOwnLine(line->protoData);
        });
        if (own != lines.end()) {
            // A copy of the reference, so the record outlives any change that a listener makes to
            // the deque.
            const ChatRecordRef record = *own;
            record->sendType = 1;
            savePrivate(rid, srvId);
            return EventManager::dispatch(EVENT_CHAT_MATCH_SELF_MSG, record);
        }
    }
    // The role's own bubble comes from its look, the partner's travels in the line. It has to be
    // read here, before said is moved into the record.
    const int64_t bubble = isOwn ? RoleController::getInstance().getAnimateByKey(Look::ChatBubble) : argOf(said, 6);
    const std::string color = bubbleTextColor(static_cast<int>(bubble));
    const auto record = std::make_shared<ChatRecord>(ChatRecord{.line = ++lastLine_,
        .protoData = std::move(said),
        .sendType = sendType,
        .sendTime = Clock::time(),
        .isPrivate = true,
        .isAddFriendMsg = isAddFriendMsg});
    // said has been moved from, so everything below reads the record's copy.
    const msg::ChatSaid& kept = record->protoData;
    record->msg = ChatLinks::getMsgHtmlStr(kept.msg(), color.empty() ? ChatLinks::kColor : color);
    // Compared with the last line before this one is added; afterwards it would be compared with
    // itself and the gap would be 0. With server times 100 and 700 the gap is 600. The first line
    // of a conversation gets no time.
    record->show_msg_time = !lines.empty() && kept.srv_time() - lines.back()->protoData.srv_time() > showTimeStampInterval;
    lines.push_back(record);
    while (lines.size() > friendsMaxMsgCount) lines.pop_front();
    savePrivate(rid, srvId);
    EventManager::dispatch(EVENT_FRIEND_CHAT_MSG, record);
    // s11013 receives the partner's data and updates the recent contacts. The game itself is no
    // role, so nothing is asked for it.
    if (rid != kSystem) Neter::send<msg::c11013>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}

// Files a line without text, as if the new friend had spoken to the role. With refuseStrangerChat
// on, the friend has to be in the list before this is called, or filePrivate drops the line.
void ChatController::fileFriendAdded(const FriendInfo& added) {
    const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
    msg::ChatSaid said;
    said.set_flag(Said);
    said.set_rid(added.rid);
    said.set_srv_id(added.srv_id);
    said.set_name(added.name);
    said.set_to_rid(own.rid);
    said.set_to_srv_id(own.srv_id);
    said.set_srv_time(GM::getCurServerTime());
    filePrivate(std::move(said), 1, true);
}

// The contacts learn of the talk.
void ChatController::s11013(const msg::s11013& d) {
    auto* friends = FriendsService::get();
    if (!friends || d.role_list().empty()) return;
    const msg::ChatPartner& partner = d.role_list(0);
    // The packet brings no touxian, so it is taken from the friend list, or is 0 for someone not
    // found there.
    const FriendInfo* known = friends->getFriendInfo(d.rid(), d.srv_id());
    friends->addRecentlyData({.rid = d.rid(),
        .srv_id = d.srv_id(),
        .name = d.name(),
        .lev = partner.lev(),
        .career = partner.career(),
        .face_id = partner.face_id(),
        .realm = partner.realm(),
        .touxian = known ? known->touxian : 0,
        .is_online = d.is_online() == 1,
        .is_friend = isFriend(d.rid(), d.srv_id()),
        .intimacy = partner.intimacy()});
    const auto& lines = privateLines(d.rid(), d.srv_id());
    // No red point when the role itself spoke last. An empty conversation does get one.
    if (lines.empty() || !isOwnLine(lines.back()->protoData)) friends->setRecentlyRedPoint(d.rid(), d.srv_id(), 1);
}

// --- Kept conversations

std::deque<ChatRecordRef>& ChatController::privateLines(int64_t rid, const std::string& srvId) {
    // The history is loaded the first time a partner is asked for. Later calls return the lines in
    // memory, which are the ones that savePrivate writes.
    const auto [known, isNew] = friendChatCache_.try_emplace({rid, srvId});
    if (isNew) known->second = historyOf(rid, srvId).load();
    return known->second;
}
const std::deque<ChatRecordRef>& ChatController::getChatCacheByRid(int64_t rid, const std::string& srvId) {
    return privateLines(rid, srvId);
}
void ChatController::savePrivate(int64_t rid, const std::string& srvId) { historyOf(rid, srvId).save(privateLines(rid, srvId)); }

void ChatController::setVoiceReadStatus(int64_t rid, const std::string& srvId, const std::string& voice) {
    auto& lines = privateLines(rid, srvId);
    const auto heard = std::ranges::find(lines, voice, [](const ChatRecordRef& line) { return line->protoData.voice(); });
    // An unknown voice changes nothing and saves nothing.
    if (heard == lines.end()) return;
    (*heard)->isReadVoice = true;
    savePrivate(rid, srvId);
}

void ChatController::deleteCacheFile(int64_t rid, const std::string& srvId) {
    // Both have to go. With the lines still in memory the next savePrivate would write them back,
    // and with the history still stored privateLines would load it again.
    historyOf(rid, srvId).remove();
    friendChatCache_.erase({rid, srvId});
}
