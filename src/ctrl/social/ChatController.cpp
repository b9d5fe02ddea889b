/*
 * Sends the player's lines and faces, and files those that the server brings. An own line is filed
 * at once with send type 0; its echo is matched by the number in `arg` and updates the shown
 * record. Each line that passes the filters goes into chatCache, which is bounded per channel,
 * then to bubbles, unread counts and listeners. Callbacks from SetController keep the sets of
 * shielded channels and of those whose voices play by themselves, and cool-downs per channel hold
 * back lines sent too soon.
 */
#include "ctrl/social/ChatController.h"

#include <algorithm>
#include <cmath>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/RoleFashionConfig.h"
#include "core/figure/ChatExpAnim.h"
#include "core/figure/Player.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/scene/EntityManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/ui/RichText.h"

using namespace GameConfig;

namespace {

constexpr int kMostUnread = 99, kBubbleTime = 5000;
// The order matters: followSettings gives consecutive setting ids to these channels. The set also
// decides which channels ask for a level before a line is sent.
constexpr int kTalked[] = {ChatChannel::world, ChatChannel::faction, ChatChannel::team, ChatChannel::near};

const Value& limitsOf(int channel) { return GetConfig("misc")["chat"][channel]; }

bool isTalked(int channel) { return std::ranges::find(kTalked, channel) != std::end(kTalked); }
bool isGuildScene(int mode) { return mode == SceneMode::faction || mode == SceneMode::factionboss || mode == SceneMode::factionbattle; }

void addArg(msg::ChatSaid& said, int key, int64_t val) {
    auto* arg = said.add_int_args();
    arg->set_key(key);
    arg->set_val(val);
}

}  // namespace

ChatController::ChatController() {
    provide();
    // The entries made here settle which channels count unread lines. Later code looks them up
    // with find and passes over a channel that has none.
    for (int channel : kTalked) msgTipsCount_[channel] = 0;
    msgTipsCount_[ChatChannel::system] = msgTipsCount_[ChatChannel::teamsystem] = 0;
    RichText::setAnimationMaker([](const std::string& name, Size size) -> std::unique_ptr<Node> {
        auto face = std::make_unique<ChatExpAnim>(static_cast<int>(parseWhole(name, 0)));
        face->setSize(size);
        return face;
    });
    on([this](const msg::s11010& d) { file(d.said()); });
    // A large face arrives with its id beside the line. Once added as an emotion part, it takes
    // the same way as a face within a text.
    on([this](const msg::s11021& d) { file(addEmotion(d.said(), d.emo_id())); });
    on([this](const msg::s11017& d) { EventManager::dispatch(EVENT_CHAT_HORN_COUNT, hornsLeft_ = d.times()); });
    on(&ChatController::s10515);
    on(&ChatController::s10516);
    followSettings();
    hearFriends();
    hearServer();
    defineLinks();
}

msg::ChatSaid ChatController::addEmotion(msg::ChatSaid said, int emoId) {
    auto* face = said.add_msg();
    face->set_type(ChatEvent::emotion);
    face->set_msg(std::to_string(emoId));
    return said;
}

// --- Saying something

bool ChatController::mayTalk(int level) const {
    if (RoleController::getInstance().roleBaseVo.lev >= level) return true;
    Message::showMsg(fill("需要%d级才能发言", level));
    return false;
}

// Numbers must differ even within one tick of the clock, since echoes are matched by them. If the
// last was 1000 and the time is still 1000, the next is 1001; it also keeps rising if the clock
// steps back.
int64_t ChatController::newSendId() { return lastSendId_ = std::max(lastSendId_ + 1, Clock::time()); }

int ChatController::waitOf(int channel) const {
    const auto ends = waits_.find(channel);
    // Rounds up, so that 0.2 left gives 1 and the result is 0 only when the wait is really over.
    return ends == waits_.end() ? 0 : std::max(0, static_cast<int>(std::ceil(ends->second - Clock::now())));
}
void ChatController::coolDown(int channel) {
    if (channel != ChatChannel::system) waits_[channel] = Clock::now() + limitsOf(channel)["cd"].toInt();
}

// A target with a rid is a person and gets a private line; otherwise the channel decides.
bool ChatController::send(const ChatTarget& to, const ChatParts& msg, const ChatVoice& voice) {
    return to.rid ? c11012(to, msg, voice) : c11010(to.channel, msg, voice);
}

// The old number goes along, so that the echo finds the record already shown instead of adding a
// second one.
void ChatController::sendAgain(const ChatRecord& record) {
    const msg::ChatSaid& said = record.protoData;
    const ChatVoice voice{said.voice(), said.time()};
    if (record.isPrivate) c11012({.rid = said.to_rid(), .srv_id = said.to_srv_id()}, said.msg(), voice, said.arg());
    else c11010(record.channel, said.msg(), voice, said.arg());
}

// Returns false with a notice if level or cool-down forbid the line. True means that it was sent,
// or that the player is being asked to pay for a horn.
bool ChatController::c11010(int channel, const ChatParts& msg, const ChatVoice& voice, int64_t resentArg, bool pays) {
    const int level = isTalked(channel) ? limitsOf(channel)["lev"].toInt() : 0;
    if (RoleController::getInstance().roleBaseVo.lev < level)
        return Message::showMsg(fill(Language::get("chat", 18), level, ChannelName(curChannel))), false;
    // Values below world are sent to world. This comes before the wait is looked up, so that the
    // cool-down of the channel really used applies.
    channel = std::max<int>(channel, ChatChannel::world);
    if (const int wait = waitOf(channel)) return Message::showMsg(fill(Language::get("chat", 6), wait, ChannelName(curChannel))), false;
    // Nothing is sent yet: on agreement the dialog calls this method again with `pays` set, which
    // skips this branch. Line and voice are captured by copy for that later call, and the
    // cool-down is checked anew then.
    if (channel == ChatChannel::horn && !hornsLeft_ && !pays) {
        constexpr int kPaidHorn = 8601;  // a notice
        SysDialogNewBox::show({.msgId = kPaidHorn,
            .params = {GetConfig("misc")["horn"]["gold"].toText()},
            .callback = [this, msg, voice, resentArg] { c11010(ChatChannel::horn, msg, voice, resentArg, true); }});
        return true;
    }

    msg::ChatSaid said = ownLine();
    said.set_channel(channel);
    *said.mutable_msg() = msg;
    said.set_voice(voice.voice);
    said.set_time(voice.time);
    // A line sent again keeps its number, a new one draws the next. The request below takes it
    // from `said`, so both sides carry the same.
    said.set_arg(resentArg ? resentArg : newSendId());
    Neter::send<msg::c11010>([&](auto& r) {
        r.set_channel(channel);
        *r.mutable_msg() = msg;
        r.set_voice(voice.voice);
        r.set_time(voice.time);
        r.set_arg(said.arg());
    });
    coolDown(channel);
    // A resent line is in the cache already and is not filed twice. The item links are kept too,
    // as they belong to what is being typed.
    if (resentArg) return true;  // another line may be under way in the input
    itemLinkList.clear();
    // Send type 0 marks the line as waiting for its echo; file sets it to 1 when that arrives.
    file(std::move(said), 0);
    return true;
}

// Nothing is filed here: the face shows when the server sends it back. A private one needs no
// level and starts no cool-down.
bool ChatController::sendEmotion(const ChatTarget& to, int emoId) {
    if (to.rid) {
        Neter::send<msg::c11022>([&](auto& r) { r.set_to_rid(to.rid), r.set_to_srv_id(to.srv_id), r.set_emo_id(emoId); });
        return true;
    }
    if (!mayTalk(chatLevLimit)) return false;
    const int channel = std::max<int>(to.channel, ChatChannel::world);
    Neter::send<msg::c11021>([&](auto& r) { r.set_channel(channel), r.set_emo_id(emoId); });
    coolDown(channel);
    return true;
}

void ChatController::c11017() { Neter::send<msg::c11017>(); }

// Fills in the speaker as the server would, so that the line can be shown before the echo. The
// numbered arguments are provisional: file replaces them with the server's.
msg::ChatSaid ChatController::ownLine() const {
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    msg::ChatSaid said;
    said.set_rid(role.rid);
    said.set_srv_id(role.srv_id);
    said.set_name(role.name);
    said.set_sex(role.sex);
    said.set_career(role.career);
    said.set_career_sub(role.career_sub);
    said.set_face_id(role.face_id);
    said.set_lev(role.lev);
    addArg(said, 1, role.realm);
    addArg(said, 2, 0);
    addArg(said, 3, role.vip_lv);
    addArg(said, 5, role.guild_position);
    return said;
}

void ChatController::addInputCache(std::string_view text) {
    // The oldest text goes before the newest is put in front, which keeps the list within
    // inputCacheCount.
    if (inputCache.size() >= inputCacheCount) inputCache.pop_back();
    inputCache.emplace_front(text);
}

// --- Hearing it

void ChatController::file(msg::ChatSaid said, int sendType) {
    // Without the service nobody counts as blocked. Shielding a channel does not hide the player's
    // own lines there.
    const auto* friends = FriendsService::get();
    const bool isOwn = RoleController::getInstance().isRole(said.rid(), said.srv_id());
    if ((friends && friends->isBlack(said.rid(), said.srv_id())) || (!isOwn && shielded_.contains(said.channel()))) return;
    if (sendType && isOwn && said.arg())  // large faces come without a number: they are no echo
        for (auto own = chatCache.rbegin(); own != chatCache.rend(); ++own) {
            msg::ChatSaid& shown = (*own)->protoData;
            if ((*own)->channel != said.channel() || shown.arg() != said.arg() ||
                !RoleController::getInstance().isRole(shown.rid(), shown.srv_id()))
                continue;
            *shown.mutable_int_args() = said.int_args();
            *shown.mutable_str_args() = said.str_args();
            shown.set_voice_arg(said.voice_arg());
            (*own)->sendType = 1;
            // This copy keeps the record alive for the listeners, even if one of them changes
            // chatCache and `own` no longer points anywhere.
            const ChatRecordRef record = *own;
            return EventManager::dispatch(EVENT_CHAT_MATCH_SELF_MSG, record);
        }

    if (!said.arg()) said.set_arg(Clock::time());
    // Must be read before `said` is moved into the record.
    const int channel = said.channel();
    const auto record = std::make_shared<ChatRecord>(
        ChatRecord{.line = ++lastLine_, .channel = channel, .protoData = std::move(said), .sendType = sendType, .sendTime = Clock::time()});
    addChatCache(record);
    // Horn lines get no bubble and no unread count. After an own one, the number of horns left is
    // asked for again.
    if (channel == ChatChannel::horn) {
        if (isOwn) c11017();
    } else {
        showOverHead(*record);
        // Passes the new total, not the step of one; dispatchMsgCountUpdate limits it.
        if (const auto count = msgTipsCount_.find(channel); !isOwn && count != msgTipsCount_.end())
            dispatchMsgCountUpdate({{channel, count->second + 1}});
    }
    EventManager::dispatch(EVENT_CHAT_RECEIVE_MESSAGE, record);
    if (!isOwn) queueVoice(record);
}

void ChatController::addChatCache(ChatRecordRef record) {
    const int channel = record->channel;
    chatCache.push_back(std::move(record));
    size_t count = 0;
    // Counts the channel's records from the newest back and removes the first beyond the limit:
    // with 50 allowed, the 51st. One removal is enough, as one record was added. The return has to
    // follow at once, since the erase invalidates the iterator.
    for (auto one = chatCache.end(); one != chatCache.begin();)
        if ((*--one)->channel == channel && ++count > maxShowMsgCount(channel)) {
            chatCache.erase(one);
            return;
        }
}

void ChatController::showOverHead(const ChatRecord& record) const {
    const msg::ChatSaid& said = record.protoData;
    // Guild lines rise over heads only in the guild's own scenes, and red packets not even there.
    const bool isGuild = record.channel == ChatChannel::faction && isGuildScene(RoleController::getInstance().curSceneMode) &&
        !ChatLinks::isRedPack(said.msg());
    if (record.channel != ChatChannel::near && record.channel != ChatChannel::team && !isGuild) return;
    Player* speaker = EntityManager::getInstance().getPlayerById(said.rid(), said.srv_id());
    // The speaker may not be in this scene, and then there is no head to show it over.
    if (!speaker) return;
    if (const auto* face = ChatLinks::find(said.msg(), ChatEvent::emotion))
        speaker->setExpression(static_cast<int>(parseWhole(face->msg(), 0)), kBubbleTime);
    else speaker->setBubble(ChatLinks::getMsgHtmlStr(said.msg()), kBubbleTime, true);
}

void ChatController::deleteChannelCache(int channel) {
    std::erase_if(chatCache, [channel](const ChatRecordRef& record) { return record->channel == channel; });
    if (const auto unread = msgTipsCount_.find(channel); unread != msgTipsCount_.end()) unread->second = 0;
    EventManager::dispatch(EVENT_CHAT_MSG_COUNT_UPDATE);
}
void ChatController::deleteAllChatCache() {
    chatCache.clear();
    EventManager::dispatch(EVENT_CHAT_MSG_COUNT_UPDATE);
}

// The values are new totals and replace the old ones within 0 to 99; channels without a count are
// ignored. The event comes only if something differs, so 99 raised to 100 stays 99 and stirs
// nobody.
void ChatController::dispatchMsgCountUpdate(const std::map<int, int>& counts) {
    const auto before = msgTipsCount_;
    for (const auto& [channel, count] : counts)
        if (const auto known = msgTipsCount_.find(channel); known != msgTipsCount_.end()) known->second = std::clamp(count, 0, kMostUnread);
    if (msgTipsCount_ != before) EventManager::dispatch(EVENT_CHAT_MSG_COUNT_UPDATE);
}

std::string ChatController::channelTextColor(int channel) {
    const std::string& color = limitsOf(channel == ChatChannel::horn ? ChatChannel::system : channel)["color"].text();
    return color.empty() ? ChatLinks::kColor : color;
}

std::string ChatController::bubbleTextColor(int bubble) {
    for (const Value& image : RoleFashionConfig::getOtherFashionImgs(bubble).items()) {
        const Value& color = image["fontColor"];
        // Only the image with sub_id 0 and a colour of exactly three parts counts: 255, 128, 0
        // becomes FF8000. If none fits, the result is empty.
        if (image["sub_id"].toInt() == 0 && color.size() == 3)
            return fmt::format("{:02X}{:02X}{:02X}", color.at(0).toInt(), color.at(1).toInt(), color.at(2).toInt());
    }
    return "";
}

// A missing argument and one with the value 0 look the same to the caller.
int64_t ChatController::argOf(const msg::ChatSaid& said, int key) {
    const auto found = std::ranges::find(said.int_args(), key, &msg::Show::key);
    return found == said.int_args().end() ? 0 : found->val();
}

// --- What the player has set

void ChatController::followSettings() {
    SetController& settings = SetController::getInstance();
    constexpr int kRefuseStrangers = 8, kFirstReceived = 23, kFirstHeard = 28;
    settings.onSetting(*this, kRefuseStrangers, [this](bool on, bool) { refuseStrangerChat = on; });
    // The ids run on with the loop: 23 for system, 24 world, 25 faction, 26 team, 27 near.
    // Reordering the channels would tie them to the wrong settings. The setting says what is
    // received, hence the negation.
    int id = kFirstReceived;
    for (int channel : {ChatChannel::system, ChatChannel::world, ChatChannel::faction, ChatChannel::team, ChatChannel::near})
        settings.onSetting(*this, id++, [this, channel](bool on, bool byPlayer) { setChannelShielding(channel, !on, byPlayer, !byPlayer); });
    // Voices follow the order of kTalked: 28 for world, 29 faction, 30 team, 31 near.
    id = kFirstHeard;
    for (int channel : kTalked)
        settings.onSetting(*this, id++, [this, channel](bool on, bool byPlayer) { setChannelAuToPlayVoice(channel, on, byPlayer); });
}

void ChatController::setChannelShielding(int channel, bool shielding, bool showTips, bool isInit) {
    const std::string notice = fill(Language::get("set", shielding ? 6 : 5), ChannelName(channel));
    if (showTips) Message::showMsg(notice);
    // While settings are first applied, only shielded channels leave a line in the chat; a change
    // by the player leaves one both ways.
    if (!isInit || shielding) EventManager::dispatch(EVENT_CHAT_SYSTEM, SystemLine{{SystemMsgType::chatSystem}, notice, channel});
    if (shielding) shielded_.insert(channel);
    else shielded_.erase(channel);
}

void ChatController::setChannelAuToPlayVoice(int channel, bool isAuto, bool showTips) {
    if (showTips) Message::showMsg(fill(Language::get("set", isAuto ? 7 : 8), ChannelName(channel)));
    if (isAuto) autoVoices_.insert(channel);
    else autoVoices_.erase(channel);
}

CONTROLLER(ChatController)
OPENING(ChatController, c10344, 0)
