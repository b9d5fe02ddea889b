// The chat: who says what in which channel and in private, the game's own lines, and voices. The windows show its records and
// hear of new ones by EVENT_CHAT_RECEIVE_MESSAGE, EVENT_CHAT_MATCH_SELF_MSG and EVENT_FRIEND_CHAT_MSG, which bring a ChatRecordRef.
//
//     ChatController::getInstance().say({.channel = ChatChannel::world}, typed);
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/item/BagItem.h"
#include "core/item/Services.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/MainEvents.h"
#include "core/system/Session.h"

class Node;
struct FriendInfo;

namespace Hooks {

// Whether it is an underworld map. The role walks to the point when it is there, else it is offered to enter.
inline Hook<bool(int mapId, int x, int y)> leadToBossHell{false};  // by BossController

inline Hook<bool(const std::string& text)> answerDinner{false};  // by FactionController; false: no guild dinner runs
// Grabs a guild's red packet. False: nobody can.
inline Hook<bool(int64_t id, int64_t timeout, int64_t rid, const std::string& srvId)> takeRedPack{false};  // by FactionController

}  // namespace Hooks

// A line as it is kept and shown.
struct ChatRecord {
    int64_t line = 0;  // a number of its own; the game's lines may stand in two channels with it
    int channel = 0;  // GameConfig::ChatChannel
    msg::ChatSaid protoData;  // without a `rid`: the game says it
    std::string msg;  // what the game says and what is said in private, as markup
    int sendType = 1;  // 0: the own role's, and the server has not confirmed it yet
    int64_t sendTime = 0;
    bool isReadVoice = false;
    bool isPrivate = false, show_msg_time = false;  // show_msg_time: long after the line before
    bool isAddFriendMsg = false;  // tells that the two are friends now
    DinnerQuestion dinner = {};  // that the guild's feast asks; else its `question` is nothing
};
using ChatRecordRef = std::shared_ptr<ChatRecord>;

// To whom something is said: with a role id in private, else to a channel.
struct ChatTarget {
    int channel = 0;
    int64_t rid = 0;
    std::string srv_id = {};
};
// A recording, and its length in seconds.
struct ChatVoice {
    std::string voice = {};
    int time = 0;
};

// What somebody has found, for the lists of such reports.
struct DropRecord {
    std::string mapName, monName, roleName, srvId;
    int64_t roleRid = 0, time = 0;
    int career = 0, careerSub = 0, roleLev = 0;
    std::string str;  // the whole line, with live links
    int itemBid = 0;
    BagItem itemData;
};

class ChatController final : public Ctrl<ChatController>, public SystemChat {
public:
    static constexpr int chatShowTimeInterval = 300;  // seconds between two lines, after which the time shows
    static constexpr size_t inputCacheCount = 10, friendsMaxMsgCount = 50;
    static constexpr int showTimeStampInterval = 1800, voiceTimeLimit = 15, chatLevLimit = 15;

    ChatController();
    ~ChatController() override;  // the sounds go on that a voice has silenced

    // --- Saying something. False: it was refused, with a word about why.
    // What the player has typed, with faces and links to held items.
    bool say(const ChatTarget& to, std::string_view typed);
    bool send(const ChatTarget& to, const ChatParts& msg, const ChatVoice& voice = {});
    void sendAgain(const ChatRecord& record);  // that the server has not confirmed
    bool sendEmotion(const ChatTarget& to, int emoId);  // a large face

    // --- Channels
    int curChannel = 0;  // that the chat panel shows
    void setCurChannel(int channel) { curChannel = channel; }
    std::deque<ChatRecordRef> chatCache;  // the newest of each channel, the oldest first
    void deleteChannelCache(int channel);
    void deleteAllChatCache();
    static std::string channelTextColor(int channel);
    static std::string bubbleTextColor(int bubble);  // that a chat bubble imposes; "": none
    static int64_t argOf(const msg::ChatSaid& said, int key);
    static size_t maxShowMsgCount(int channel) { return channel == GameConfig::ChatChannel::faction ? 30 : 20; }
    const std::map<int, int>& msgTipsCount() const { return msgTipsCount_; }  // unread lines
    void dispatchMsgCountUpdate(const std::map<int, int>& counts);  // EVENT_CHAT_MSG_COUNT_UPDATE
    void setChannelShielding(int channel, bool shielding, bool showTips = false, bool isInit = false);
    void setChannelAuToPlayVoice(int channel, bool isAuto, bool showTips = false);
    bool auToPlayVoice(int channel) const { return autoVoices_.contains(channel); }
    void c11017();  // how many free horns are left: EVENT_CHAT_HORN_COUNT, an int
    std::deque<std::string> inputCache;  // what was typed last, the newest first
    void addInputCache(std::string_view text);

    // --- What is typed becomes parts. Links to items stand in it as "[name]".
    ChatParts formatString(std::string_view text) const;
    struct ItemLink {
        std::string str, bagCode;
        int64_t id = 0;
        int bid = 0;
    };
    std::vector<ItemLink> itemLinkList;
    void addItemLink(const std::string& name, const std::string& bagCode, const BagItem& item);
    void checkItemLink(std::string_view text);  // forgets those that the text has no more
    void c10516(int64_t uniqId);  // shows the linked item of another player

    // --- In private
    bool refuseStrangerChat = false;
    void setRefuseStrangerChat(bool refuse) { refuseStrangerChat = refuse; }
    void setCurChattingFriend(int64_t rid, const std::string& srvId) { chattingFriend_ = {rid, srvId}; }
    void clearChattingFriend() { chattingFriend_ = {}; }
    bool isChattingFriend() const { return chattingFriend_.first != 0; }
    const std::pair<int64_t, std::string>& curChattingFriend() const { return chattingFriend_; }
    const std::deque<ChatRecordRef>& getChatCacheByRid(int64_t rid, const std::string& srvId);
    void fileFriendAdded(const FriendInfo& added);
    void setVoiceReadStatus(int64_t rid, const std::string& srvId, const std::string& voice);
    void deleteCacheFile(int64_t rid, const std::string& srvId);

    // --- Voices. Nothing happens on a device without the service for them.
    bool startRecord();  // false: it can't
    void stopRecord(const ChatTarget& to);  // and sends it
    void cancelRecord();
    static void recordInRecognition(Node& status);  // turns while the service listens, until it is hidden
    void listenTo(ChatRecord& record);
    void playRecord(const std::string& fileId);
    void stopPlayingRecord();
    std::string fetchedVoice, curPlayingVoiceTag;  // the recording that is on its way, and the one that plays; "": none
    void clearAutoVoiceCache();  // of those that wait to play by themselves

    // --- The game's own lines, with live links: `type` is a set of GameConfig::SystemMsgTypes, the lowest bit is 1
    void s11011(int type, const std::string& markup) override;
    void c10344(int type);  // asks for what was dropped
    enum DropList { FieldBosses = 0, WorldServer = 2 };
    void onDrop(const Owner& owner, DropList list, std::function<void(const DropRecord&)> add) {
        dropLists_[list] = {owner.life(), std::move(add)};
    }

    // Leads the role to a point, or flies it there.
    void mapSend(int mapId, int x, int y, bool flies = false);

private:
    // For the number of the linked item.
    struct Waiting {
        ChatTarget to = {};
        int itemBid = 0;
        ChatParts msg = {};
    };

    bool c11010(int channel, const ChatParts& msg, const ChatVoice& voice, int64_t resentArg = 0, bool pays = false);  // pays: for a horn
    bool c11012(const ChatTarget& to, const ChatParts& msg, const ChatVoice& voice, int64_t resentArg = 0);
    bool mayTalk(int level) const;
    int waitOf(int channel) const;  // seconds until the role may speak there again
    void coolDown(int channel);
    int64_t newSendId();
    msg::ChatSaid ownLine() const;
    static msg::ChatSaid addEmotion(msg::ChatSaid said, int emoId);
    void file(msg::ChatSaid said, int sendType = 1);  // of a channel
    void filePrivate(msg::ChatSaid said, int sendType = 1, bool isAddFriendMsg = false);
    void addChatCache(ChatRecordRef record);
    void showOverHead(const ChatRecord& record) const;
    void s10515(const msg::s10515& d);
    void s10516(const msg::s10516& d);
    void s11013(const msg::s11013& d);
    void s10344(const msg::s10344& d);
    void fileSystemLine(const SystemLine& line, int64_t number);
    void followSettings();
    void queueVoice(const ChatRecordRef& record);
    void playNextVoice();
    void checkAutoVoice();
    void hearFriends();
    void fileWaitingLines();
    void hearServer();
    void defineLinks();

    std::map<int, int> msgTipsCount_;
    static constexpr int kPrivate = 11;  // its row among the channels' limits
    std::map<int, double> waits_;  // when they end
    std::set<int> shielded_, autoVoices_;
    int64_t lastSendId_ = 0, lastLine_ = 0;
    int hornsLeft_ = 0;  // free ones, today
    Waiting waiting_;
    std::pair<int64_t, std::string> chattingFriend_;
    std::vector<msg::WaitingLine> waitingLines_;  // until the friends are known
    std::map<std::pair<int64_t, std::string>, std::deque<ChatRecordRef>> friendChatCache_;
    std::deque<ChatRecordRef>& privateLines(int64_t rid, const std::string& srvId);
    void savePrivate(int64_t rid, const std::string& srvId);
    struct Drops {
        Life owner;
        std::function<void(const DropRecord&)> add;
    };
    std::map<int, Drops> dropLists_;
    std::deque<ChatRecordRef> autoVoiceCache_;
    Timer autoVoiceTimer_, playing_;
    bool isRecording_ = false;
    int recordings_ = 0, fetches_ = 0;
    std::deque<SystemLine> announcements_;
    Timer announcing_;
};
