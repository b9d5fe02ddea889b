// The pet dungeon: a ladder of dungeons, which can be swept from some way up.
#include "core/config/DungConfig.h"
#include "core/message/Message.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "gui/dungeon/DungeonTab.h"

// Shows the ladder of pet dungeons and enters or sweeps the selected one. The base class keeps the
// selection in row and dungeon; selected() fills in the texts that depend on it.
class DungeonPet final : public DungeonTab {
public:
    explicit DungeonPet(const Args& args) : DungeonTab("FuBenXiTong.WanShouXianJing", GameConfig::DungeonType::pet, args) {
        setControlTouch("Btn_TiaoZhan", [this] {
            if (runs.isLeft()) enter();
        });
        // The order counts: isPassed() shows a message when it fails, and stopping at the first
        // failure keeps the two calls from showing one each.
        setControlTouch("Btn_DanRen", [this] {
            if (runs.isLeft() && hasSweepLevel() && isPassed(GetConfig("misc")["pet_sweep_min_dung"].toInt()) && isPassed(dungeon))
                askSweep(dungeon, kPrice);
        });
        askRuns();
        showLadder();
    }

private:
    static constexpr int kPrice = 390;

    void selected() override {
        showInfo();
        setText("Text_DengJiXianZhi", row["lev"].toText());
    }
    // Any star counts as passed. On false the role has already been told the level of the dungeon
    // that it still has to pass.
    static bool isPassed(int bid) {
        if (DungController::getInstance().starOf(bid) > 0) return true;
        Message::showMsg(fill(Language::get("dungeon", 3), DungConfig::getDataByBid(bid)["lev"].toInt()));
        return false;
    }
};

WINDOW("dungeon.DungeonPet", DungeonPet)
