// What was said last with a horn runs over the main screen, for all to read.
#include "engine/node/Action.h"
#include "gui/chat/ChatCellManager.h"

namespace {
constexpr double kPace = 90, kStays = 12;  // pixels and seconds
}

class ChatMainHorn final : public UIer {
public:
    ChatMainHorn() : UIer("LiaoTianXiTong.LaBaXinXi") {
        setVisible(false);
        on(EVENT_CHAT_RECEIVE_MESSAGE, [this](const ChatRecordRef& line) {
            if (line->channel == GameConfig::ChatChannel::horn) setHornMsg(*line);
        });
    }

private:
    // A new line takes the place of the one still running, so nothing queues up.
    void setHornMsg(const ChatRecord& line) {
        Node& room = getControl("Node_XinXi");
        room.removeChildren();
        auto* text = room.make<RichText>(ChatCellManager::getShortHtmlStr(line), 20);
        text->onLink(ChatLinks::hrefFunc);
        text->setAnchor(0, .5f);
        text->setPosition(0, room.size().height / 2);
        // The part of the text that juts out of the room. A text that fits gives zero or less and
        // stands still; one 450 pixels too wide waits 2 seconds, then glides for 450 / 90 = 5.
        const float rest = text->size().width - room.size().width;
        if (rest > 0) text->run(Act::sequence(Act::delay(2), Act::moveBy(rest / kPace, {-rest, 0})));
        setVisible(true);
        // The countdown of the line before must end first, or it would hide this one too early.
        stopActions();
        run(Act::sequence(Act::delay(kStays + std::max(0.0, rest / kPace)), Act::hide()));
    }
};

WINDOW("chat.ChatMainHorn", ChatMainHorn)
