// Who has slain a boss, and when.
#include "core/pop/UIer.h"
#include "core/system/TimeUtils.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/world/BossController.h"

class BossKillRecord : public UIer {
public:
    explicit BossKillRecord(const Args& args) : BossKillRecord(args, BossController::getInstance()._bossList) {}

protected:
    // Takes the list of states from outside, so that the same window can serve the world server's
    // bosses, whose class passes its own controller's list.
    BossKillRecord(const Args& args, const BossStates& states)
        : UIer("DaBaoXiTong.JiShaJiLu"), states_(states), monBid_(args.get<int>()), row_(takeRow("Panel_jishaxinxi")) {
        setLayerType(LT_DIALOG);
        setText("Text_name", BossConfig::getName(monBid_));
        // Both events are heard whichever list is in use; an event for the other one merely
        // redraws the same records.
        on(EVENT_WORLD_BOSS_UPDATE, &BossKillRecord::show);
        on(EVENT_WORLDSERVER_BOSS_UPDATE, &BossKillRecord::show);
        show();
    }

private:
    void show() {
        const auto& kills = states_.get(monBid_).kill;
        getControl("Text_wu").setVisible(kills.empty());
        getControl<ListView>("ListView_jishabiao").fill(*row_, kills, [this](Node& row, const BossState::Kill& kill) {
            setText(row, "Text_shijian", TimeUtils::convertTimeStampToDateStr2(kill.time));
            setText(row, "Text_name", kill.name);
        });
    }

    // A reference to the controller's list and not a copy, so each show reads its present state.
    const BossStates& states_;
    const int monBid_;
    // The template taken out of the layout; it is kept because every update fills the list from it
    // again.
    std::unique_ptr<Node> row_;
};

class WorldServerBossKill final : public BossKillRecord {
public:
    explicit WorldServerBossKill(const Args& args) : BossKillRecord(args, WorldServerController::getInstance()._bossList) {}
};

WINDOW("boss.BossKillRecord", BossKillRecord)
WINDOW("worldserver.WorldServerBossKill", WorldServerBossKill)
