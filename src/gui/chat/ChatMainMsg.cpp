// The newest lines of the chat on the main screen. A touch opens the panel.
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "gui/chat/ChatCellManager.h"

namespace {
constexpr int kFontSize = 18;
constexpr float kEdge = 6;
}  // namespace

class ChatMainMsg final : public UIer {
public:
    ChatMainMsg() {
        bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
        setClipping(true);
        setControlTouch(*this, [] { UIManager::showChatUI(true); });
        on(EVENT_CHAT_RECEIVE_MESSAGE, refresh_);
        on(EVENT_CHAT_SYSTEM, refresh_);
        on(EVENT_CHAT_MSG_COUNT_UPDATE, refresh_);
    }

private:
    // From the bottom up, as many as there is room for.
    void show() {
        removeChildren();
        auto* ground = make<Image>("UIImages/common_qianhui_bg.png");
        ground->setInsets({12, 12, 12, 12});
        ground->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
        const auto& lines = ChatController::getInstance().chatCache;
        const float top = size().height - kEdge / 2;
        float y = kEdge / 2;
        int64_t shown = 0;
        for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
            if ((*line)->line == shown) continue;  // it stands in two channels
            shown = (*line)->line;
            auto* text = make<RichText>(ChatCellManager::getShortHtmlStr(**line), kFontSize);
            text->setWholeWords(false);
            text->setWidth(size().width - 2 * kEdge);
            text->setAnchor(0, 0);
            text->setPosition(
                kEdge, shown == lines.back()->line ? std::min(y, top - text->size().height) : y);  // a long one shows its beginning
            y += text->size().height;
            if (y <= top) continue;
            if (shown != lines.back()->line) text->removeFromParent();
            return;
        }
    }

    const Refresh refresh_{*this, [this] { show(); }};
};

WINDOW("chat.ChatMainMsg", ChatMainMsg)
