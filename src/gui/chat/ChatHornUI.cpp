// To speak to the whole server with a horn.
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "gui/chat/ChatInput.h"

// Puts the common chat input into a dialog, with a target that is always the horn channel.
class ChatHornUI final : public UIer {
public:
    ChatHornUI() : UIer("LiaoTianXiTong.LaBa") {
        setLayerType(LT_DIALOG);
        getControl("Node_ShuRu").make<ChatInput>([] { return ChatTarget{.channel = GameConfig::ChatChannel::horn}; });
        on(EVENT_CHAT_HORN_COUNT, [this](const int& times) {
            setText("Text_CiShu", fill("今日免费剩余%d次，之后每次%d元宝", times, GetConfig("misc")["horn"]["gold"].toInt()));
        });
        on(EVENT_IN_THE_SMALL_HOURS_24, [] { ChatController::getInstance().c11017(); });
        // Comes after the handlers are registered, so that a count event following the call finds
        // its listener.
        ChatController::getInstance().c11017();
    }
};

WINDOW("chat.ChatHornUI", ChatHornUI)
