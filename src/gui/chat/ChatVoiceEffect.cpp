// Shows while the player speaks a voice message.
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

class ChatVoiceEffect final : public UIer {
public:
    ChatVoiceEffect() : UIer("LiaoTianXiTong.YuYin") {
        getControl("Image_YuYin").run(Act::forever(Act::sequence(Act::scaleTo(.5, 1.15f), Act::scaleTo(.5, 1))));
    }
};

WINDOW("chat.ChatVoiceEffect", ChatVoiceEffect)
