// The way into the fight of the three realms, a tab of the arena: UI id 546 shows what its ranking brings, 547 the scores.
#include "controls/Goals.h"
#include "controls/RankList.h"
#include "controls/RewardIcons.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/contests/ThreePKController.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {

constexpr int kArena = 522, kRankRewards = 546, kActivity = 1013;  // windows; a row of the table activityHelp
const std::string& word(int number) { return Language::get("threepk", number); }

}  // namespace

// Shows the rewards of the activity's row and leads on to the ranking's rewards or into the fight.
class ThreePKUI final : public UIer {
public:
    ThreePKUI() : UIer("SanJieDouFa.JiChu") {
        RewardIcons::in(getControl("ListView"), Reward::list(GetConfig("activityHelp")["helper"][kActivity]["showReaward"]), kArena);
        setControlOpen("Button_paihang", kRankRewards);
        // The state is read at the tap and not when the window opens, so a window opened before
        // the start needs no refresh. Outside the running time no request is sent and the player
        // only gets a message.
        setControlTouch("Button_pipei", [] {
            const bool isRunning = ActivityController::getInstance().getActivityState(ThreePKController::kActivity) ==
                ActivityController::Running;
            if (isRunning) ThreePKController::getInstance().c12272(ThreePKController::Enter);
            else Message::showMsg(word(5));
        });
    }
};

// One line for each band of places in the ranking, built from the config alone without asking the
// server.
class ThreePKReward final : public UIer {
public:
    ThreePKReward() : UIer("SanJieDouFa.PaiMingJiangLi") {
        const auto row = takeRow("Panel_Hang");
        getControl<ListView>("ListView_LieBiao").fill(*row, GetConfig("kfWorld")["rank"].items(), [this](Node& line, const Value& band) {
            const int from = band["min"].toInt(), to = band["max"].toInt();
            // A band from 1 to 1 is shown as a single place; one from 4 to 10 uses the text that
            // takes both ends.
            setText(line, "Text_PaiMing", from == to ? fill(word(3), from) : fill(word(6), from, to));
            getControl<Image>(line, "Image_DuanWei").setPicture(fmt::format("UIImages/{}.png", band["icon"].text()));
            RewardIcons::in(getControl(line, "List_JiangLi"), ThreePKController::rewardsOf(band), kRankRewards);
        });
    }
};

// Draws the controller's scoreBoard once, as it stands at opening. It listens to no event, so the
// board has to be filled before the window is created.
class ThreePKRank final : public UIer {
public:
    ThreePKRank() : UIer("SanJieDouFa.JiFenBang") {
        const msg::s12274& board = ThreePKController::getInstance().scoreBoard;
        // Until the board is final, the title from the layout stays.
        if (board.is_end()) setText("Text_Title", word(7));
        setText("Text_WoDe", rankText(board.self_index()));
        setText("Text_FenShu", std::to_string(board.self_score()));
        // The row leaves the layout and serves as the pattern for the lines of the list.
        const auto row = takeRow("Panel_Hang");
        getControl<ListView>("ListView_PaiHang").fill(*row, board.list(), [this](Node& line, const msg::RealmFighter& d) {
            showRankPlace(line, d.rank_num());
            // Only the part after the last underscore is shown of the server's id: "zone_12" gives
            // "S12" before the name.
            setText(line, "Text_name", fmt::format("S{}、{}", splitText(d.srv_id(), '_').back(), d.name()));
            getControl<Image>(line, "Image_realm").setPicture(ThreePKController::realmPicture(d.realm()));
            setText(line, "Text_kill", std::to_string(d.kill_num()));
            setText(line, "Text_score", std::to_string(d.score()));
        });
    }
};

WINDOW("threepk.ThreePKUI", ThreePKUI)
WINDOW("threepk.ThreePKReward", ThreePKReward)
WINDOW("threepk.ThreePKRank", ThreePKRank)
