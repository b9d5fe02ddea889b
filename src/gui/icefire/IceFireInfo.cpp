// How the role stands on the ice-fire battlefield: beside the map while it fights, and as the result in the end.
#include "controls/RewardIcons.h"
#include "core/pop/UIer.h"
#include "ctrl/contests/IceFireController.h"
#include "engine/base/Format.h"

namespace {

// Both windows fill the same three texts through showStanding, from a standing message that the
// controller keeps. The info window shows the stored standing at once and again when a new one
// arrives, together with the next reward. The result window reads it a single time and offers the
// exit.
constexpr int kUi = 91;

void showStanding(UIer& window, const msg::s12253& d) {
    window.setText("Text_JiFen", std::to_string(d.score()));
    window.setText("Text_JiBai", std::to_string(d.kill_num()));
    // Rank 0 stands for a role that is not on the list, so a text takes the place of the number.
    window.setText("Text_PaiMing", d.rank() ? std::to_string(d.rank()) : "未上榜");
}

}  // namespace

class IceFireInfo final : public UIer {
public:
    IceFireInfo() : UIer("XuanBingZhanChang.XinXi") {
        on([this](const msg::s12253& d) { show(d); });
        show(IceFireController::getInstance().standing);
    }

private:
    void show(const msg::s12253& d) {
        showStanding(*this, d);
        // Looked up again from the score of each message, since the goal moves on as points come
        // in. A false value means that no reward is left, and selects the closing text.
        const Value& next = IceFireController::nextReward(d.score());
        setText("Text_XiaYi", next ? fmt::format("达到{}积分可得", next["score"].toInt()) : "所有积分奖励已得");
        RewardIcons::in(getControl("List_JiangLi"), Reward::list(next["items"]), kUi);
    }
};

class IceFireClear final : public UIer {
public:
    IceFireClear() : UIer("XuanBingZhanChang.JieSuan") {
        showStanding(*this, IceFireController::getInstance().standing);
        setControlTouch("Btn_LiKai", [this] {
            // The request to leave goes out only from the fight scene; the window closes either
            // way.
            if (IceFireController::isInFightScene()) IceFireController::getInstance().c12251();
            close();
        });
    }
};

WINDOW("icefire.IceFireInfo", IceFireInfo)
WINDOW("icefire.IceFireClear", IceFireClear)
