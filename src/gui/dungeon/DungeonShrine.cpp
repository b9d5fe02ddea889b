// The shrine: one dungeon with runs of its own, whose sweep may take in some bosses.
#include "core/config/GameConfig.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "gui/dungeon/DungeonTab.h"

// Offers the one dungeon of the shrine, to enter or to sweep. Both ways ask for free spirit cells
// first, and the sweep button only loads a further window.
class DungeonShrine final : public DungeonTab {
public:
    explicit DungeonShrine(const Args& args)
        : DungeonTab("FuBenXiTong.LingXiaoBaoDian", GameConfig::DungeonType::shrine, args, DungController::dungShrine) {
        setControlTouch("Btn_TiaoZhan", [this] {
            if (hasSpiritCells() && runs.isLeft(24)) enter();
        });
        setControlTouch("Btn_SaoDang", [this] {
            // While the runs are unknown, the window opens all the same; they are checked only
            // once they have arrived.
            if (hasSpiritCells() && hasSweepLevel() && (!runs.today() || runs.isLeft(24))) UIManager::loadUILayer(kSweep);
        });
        askRuns();
        const bool isOpeningEvent = Hooks::openActivityTimeLeft(GameConfig::openServerID::dungShrine) > 0;
        showInfo(isOpeningEvent ? fmt::format("<font color='#FF5454'>{}</font>", Language::get("dungeon", 26)) : "");
    }

private:
    static constexpr int kSweep = 556, kRole = 308, kSpiritTab = 4, kNoCells = 48402, kCellsNeeded = 100;

    // 100 free cells are enough, 99 are not. The dialog's callback can lead to the role window,
    // but the answer here is already false, so the button has to be touched again.
    static bool hasSpiritCells() {
        if (Hooks::freeSpiritCells() >= kCellsNeeded) return true;
        SysDialogNewBox::show({.msgId = kNoCells, .callback = [] { UIManager::loadUILayer(kRole, Tag{kSpiritTab}); }});
        return false;
    }
};

WINDOW("dungeon.DungeonShrine", DungeonShrine)
