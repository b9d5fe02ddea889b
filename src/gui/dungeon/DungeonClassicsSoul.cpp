// The classics soul: a dungeon for teams.
#include "ctrl/world/DungController.h"
#include "gui/dungeon/DungeonTab.h"
#include "gui/dungeon/TeamEntry.h"

// Ties one dungeon to its two team buttons, one to enter with a team and one to be matched; both
// pass the same team type and dungeon, so they lead to the same place.
class DungeonClassicsSoul final : public DungeonTab {
public:
    DungeonClassicsSoul() : DungeonTab("FuBenXiTong.JingShuLiLian", 0, {}, DungController::dungClassicsSoul) {
        static constexpr int kTeam = GameConfig::TeamType::bookSoul;
        setControlTouch("Btn_DuiWu", [this] { enterWithTeam(kTeam, dungeon); });
        setControlTouch("Btn_ZiDong", [this] { matchTeam(kTeam, dungeon); });
        showNewTeam(*this);
        askRuns();
        showInfo();
    }
};

WINDOW("dungeon.DungeonClassicsSoul", DungeonClassicsSoul)
