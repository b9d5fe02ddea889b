// Makes what the chat's lists consist of: a cell for each line, with its speaker, bubble and links; times between them; and the
// cells of friends.
//
//     list.push(ChatCellManager::getInstance().createChatCell(record));
#pragma once

#include <deque>
#include <map>
#include <memory>

#include "core/pop/PlayerActions.h"
#include "ctrl/social/ChatController.h"
#include "engine/ui/Image.h"
#include "engine/ui/RichText.h"

class ChatCellManager final : public Ctrl<ChatCellManager> {
public:
    ChatCellManager();

    std::unique_ptr<Node> createChatCell(const ChatRecordRef& info, float cellWidth = 0);  // 0: as in the layout
    std::unique_ptr<Node> createFactionQuestionCell() const { return take("Panel_1"); }  // of the guild's feast; its caller fills it
    std::unique_ptr<Node> createTimeCell(int64_t time, bool showDay) const;
    enum FriendList { Friends = 1, Applications = 2, Recent = 3 };
    std::unique_ptr<Node> createFriendCell(const FriendInfo& info, FriendList listType = Friends) const;
    void fillFriendCell(Node& cell, const FriendInfo& info, FriendList listType) const;  // one that stands
    std::unique_ptr<Node> createSessionCell(const std::string& icon, const std::string& name, std::function<void()> callBack) const;
    // A line in few words, for the main screen and the frames of windows: "[世界]悟空：你好".
    static std::string getShortHtmlStr(const ChatRecord& info);

private:
    struct Speaker {
        std::string name;
        int vip = 0, career = 0, careerSub = 0, position = 0, bubble = 0, headFrame = 0;
        std::string msrvId;
    };
    Speaker speakerOf(const ChatRecord& info, bool isOwn) const;
    std::unique_ptr<Node> take(const char* name) const;
    std::unique_ptr<Node> createPlayerCell(const ChatRecordRef& info, float cellWidth, bool isOwn);
    std::unique_ptr<Node> createSystemCell(const ChatRecord& info, float cellWidth) const;
    std::unique_ptr<Node> createNoteCell(const std::string& text) const;
    void showHead(Node& cell, const ChatRecord& info, bool isOwn) const;
    void showName(Node& cell, const ChatRecord& info, const Speaker& speaker) const;
    void fillBubble(Node& bubble, const ChatRecord& info, const Speaker& speaker, bool isOwn) const;
    void fillVoice(Node& bubble, const ChatRecordRef& info, const Speaker& speaker, bool isOwn) const;
    void showRedPack(Node& bubble, const msg::ChatPart& pack, const msg::ChatSaid& said) const;
    void dress(Node& cell, const Speaker& speaker, bool isRedPack, bool isOwn) const;
    void addSendState(Node& bubble, const ChatRecordRef& info);
    std::unique_ptr<RichText> textOf(const ChatRecord& info, int bubble, float maxWidth) const;

    const std::unique_ptr<Node> templates_;
    std::map<int64_t, Weak<Node>> selfMsgCells_;  // the own lines that the server has not confirmed, by their numbers
};
