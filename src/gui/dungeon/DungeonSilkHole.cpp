// The silk hole: a ladder of dungeons that take a token for each run.
#include "controls/ItemPrice.h"
#include "core/system/GlobalManager.h"
#include "gui/dungeon/DungeonTab.h"

class DungeonSilkHole final : public DungeonTab {
public:
    DungeonSilkHole() : DungeonTab("FuBenXiTong.PanSiDong", GameConfig::DungeonType::silkhole) {
        setControlTouch("Btn_TiaoZhan", [this] { if (runs.isLeft(24) && hasToken()) enter(); });
        setControlTouch("Btn_SaoDang", [this] { if (hasSweepLevel() && runs.isLeft(24) && hasToken()) askSweep(dungeon, kToken); });
        askRuns();
        showLadder();
    }

private:
    static constexpr int kToken = 391;

    void selected() override {
        showInfo();
        ItemPrice::in(getControl("Image_LingPai"), Reward::of(row["enterCost"]), kToken);
    }
    bool hasToken() const {
        const Reward token = Reward::of(row["enterCost"]);
        return !GM::showItemSourceTips({token});
    }
};

WINDOW("dungeon.DungeonSilkHole", DungeonSilkHole)
