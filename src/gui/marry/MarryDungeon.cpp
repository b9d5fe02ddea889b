// The couple's dungeon: runs that either of the two buys for both, and the ways to go in together.
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/config/MarryConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/MarryController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "gui/dungeon/TeamEntry.h"

using GameConfig::DungeonType::marry;

// Shows the couple's run counters and turns taps into requests to the marriage and dungeon
// controllers. Starting and both invitations must first pass hasTeam(), while requests 13062 and
// 13063 share one ask_, which either reply marks as answered. The counters are reread from the
// controller on 13066 and 13067, and the merge tick follows EVENT_DUNG_MERGE.
class MarryDungeon final : public UIer {
public:
    MarryDungeon() : UIer("JieHunXiTong.FuBen") {
        setControlTouch("ButtonTiaoZhan", [this] {
            if (hasTeam()) startWithTeam(GameConfig::TeamType::marry, kDungeon);
        });
        setControlTouch("Text_YaoQing1", [this] {
            if (hasTeam()) marriage_.c13065(1);
        });
        setControlTouch("Text_YaoQing2", [this] {
            if (hasTeam()) marriage_.c13065(2);
        });
        setControlTouch("ButtonGouMai", [this] { ask_([this] { marriage_.c13062(); }); });
        setControlTouch("ButtonQingQiu", [this] { ask_([this] { marriage_.c13063(); }); });
        // Ticking only starts the checks in merge(), whereas clearing the tick sends its request
        // at once.
        merges_.onChange([this](bool merges) { merges ? merge() : dungeons_.c11167(marry, 0, 1); });
        on([this](const msg::s13062&) { ask_.answered(); });
        on([this](const msg::s13063&) { ask_.answered(); });
        on([this](const msg::s13066&) { showRuns(); });
        on([this](const msg::s13067&) { showRuns(); });
        on(EVENT_DUNG_MERGE, &MarryDungeon::showMerge);

        RewardIcons::in(getControl("ListView_1"), Reward::list(MarryConfig::getMiscCnfByKey("marry_dung_award")), kUi);
        setText("Text_Num", MarryConfig::getMiscCnfByKey("marry_dung_gold").toText());
        showRuns();
        showMerge();
    }

private:
    static constexpr int kUi = 243, kTeams = 301, kMerge = 582, kMergeRules = 20101, kDungeon = DungController::dungMarry;

    void showRuns() {
        setText("Text_FuBenNum", fill(Language::get("welfare", 2), marriage_.dungTimes));
        setText("Text_GouMaiNum", fill(Language::get("welfare", 2), marriage_.dungBuyTimes));
    }
    // Any count above 0 ticks the box, so this also restores the tick that merge() takes back,
    // once the event reports the merge.
    void showMerge() { merges_.setChecked(dungeons_.getDungMerge(marry) > 0); }

    // Without a team it opens the team window for this dungeon, explains why and returns false.
    // The tapped action is then dropped, not postponed: the player has to tap again once the team
    // exists.
    static bool hasTeam() {
        if (TeamController::getInstance().isTeamCreated()) return true;
        UIManager::loadUILayer(kTeams, kDungeon);
        Message::showMsg(Language::get("marry", 36));
        return false;
    }

    // The box is ticked only once the server has merged them.
    void merge() {
        merges_.setChecked(false);
        const Value& misc = GetConfig("misc");
        const int lev = misc["marry_compose_lev"].toInt();
        // The level is tested before the runs, so a role that fails both hears of the level alone.
        // With the level reached, 1 run is refused and 2 open the merge window, which gets the
        // price from the same config.
        if (Hooks::roleLevel() < lev) Message::showMsg(fill(Language::get("dungeon", 29), RoleController::getTextLev(lev)));
        else if (marriage_.dungTimes < 2) Message::showMsg(Language::get("dungeon", 30));
        else UIManager::loadUILayer(kMerge, marry, kDungeon, misc["marry_compose_gold"].toInt(), kMergeRules);
    }

    MarryController& marriage_ = MarryController::getInstance();
    DungController& dungeons_ = DungController::getInstance();
    // The reference can be bound here because the base class, which is given the layout, is
    // constructed before the members.
    CheckBox& merges_ = getControl<CheckBox>("CheckBox_HeBing");
    const AskOnce ask_{*this};
};

WINDOW("marry.MarryDungeon", MarryDungeon)
