// The way to the worship of the kings: when it takes place, for whom, and what it brings.
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/guild/KingWorshipController.h"
#include "engine/base/Format.h"

namespace {

// Fills the window once from its row of the table and sends the request c14001 when the player
// wants to go there. The state of the activity is not followed while the window is open; it is
// asked at the moment of the touch.
constexpr int kUi = 560, kActivity = 1010;  // kActivity: in the table activityHelp

}  // namespace

class WorshipEntry final : public UIer {
public:
    WorshipEntry() : UIer("WangZheMoBai.RuKou") {
        const Value& row = GetConfig("activityHelp")["helper"][kActivity];
        setText("Title_ShiJian", row["time"].text());
        setText("Title_XingShi", row["form"].text());
        setText("Title_DengJi", fill(Language::get("kingWorship", 22), row["lev"].toInt()));
        setText("Text_MiaoShu", row["desc"].text());
        RewardIcons::in(getControl("ListView_1"), Reward::list(row["showReaward"]), kUi);
        setControlTouch("Button_QianWang", [this] {
            // The button stays live outside the running time and answers with a message. This
            // return leaves the handler early, so no request is sent and the window stays open.
            if (ActivityController::getInstance().getActivityState(GameConfig::ActivityIconId::kingWorship) != ActivityController::Running)
                return Message::showMsg(Language::get("kingWorship", 23));
            KingWorshipController::getInstance().c14001();
            close();
        });
    }
};

WINDOW("kingWorship.WorshipEntry", WorshipEntry)
