// The row in which a line is written: text, faces, held items, what was said before, and a voice. Whoever puts it below a list
// tells where its lines go:
//
//     getControl("Node_ShuRu").make<ChatInput>([this] { return ChatTarget{.channel = channel_}; });
#pragma once

#include <functional>

#include "controls/Tabber.h"
#include "core/pop/UIer.h"
#include "ctrl/social/ChatController.h"

class ChatInput final : public UIer {
public:
    explicit ChatInput(std::function<ChatTarget()> target);
    ~ChatInput() override { endVoice(false); }  // its window may close under the finger
    void insert(std::string_view text);  // at the end
    void drop();  // what is written or spoken: it was meant for somebody else

private:
    void say();
    void showChoice(int kind);
    void showFaces(bool areBig);
    void showItems();
    void showFormer();
    void insertItem(const BagItem& item);
    void holdVoice(const Touch& touch);
    void endVoice(bool isSent);
    void closeChoice() { getControl("Panel_XuanZe").setVisible(false); }

    const std::function<ChatTarget()> target_;
    const std::unique_ptr<Node> former_;
    TextField& text_;
    Weak<UIer> voice_;  // shows while the player speaks
    ChatTarget voiceTo_;
    Timer voiceLimit_;
    Tabber kinds_{this, &ChatInput::showChoice};
};
