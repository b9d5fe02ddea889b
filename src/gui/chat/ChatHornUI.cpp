// To speak to the whole server with a horn.
#include "engine/base/Format.h"
#include "gui/chat/ChatInput.h"

class ChatHornUI final : public UIer {
public:
    ChatHornUI() : UIer("LiaoTianXiTong.LaBa") {
        setLayerType(LT_DIALOG);
        getControl("Node_ShuRu").make<ChatInput>([] { return ChatTarget{.channel = GameConfig::ChatChannel::horn}; });
        on(EVENT_CHAT_HORN_COUNT, [this](const int& times) { setText("Text_CiShu", fill("今日剩余%d次", times)); });
        ChatController::getInstance().c11017();
    }
};

WINDOW("chat.ChatHornUI", ChatHornUI)
