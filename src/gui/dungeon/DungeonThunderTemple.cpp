// The thunder temple: bosses for teams of peak levels.
#include "core/config/DungConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "gui/dungeon/DungeonTab.h"
#include "gui/dungeon/TeamEntry.h"

class DungeonThunderTemple final : public DungeonTab {
public:
    // Both buttons first need a selected dungeon and a run left, then go different ways: one
    // enters with the own team, the other lets the server match players.
    DungeonThunderTemple() : DungeonTab("FuBenXiTong.DaLeiYinSi", GameConfig::DungeonType::thunderTemple) {
        static constexpr int kTeam = GameConfig::TeamType::thunderTemple, kRules = 56001;
        setControlTouch("Btn_TiaoZhan", [this] {
            // The false matters to a role without a team: it gets the window of teams for this
            // dungeon instead of a call to dungSingleMatch.
            if (isChosen() && runs.isLeft(24)) enterWithTeam(kTeam, dungeon, false);
        });
        setControlTouch("Btn_SaoDang", [this] {
            if (isChosen() && runs.isLeft(24)) matchTeam(kTeam, dungeon);
        });
        setControlTouch("Button_TiShi", [] { UIManager::addTipLayer(UIer::create("DungRuleTips", Args(kRules))); });

        // With None a role that has reached no boss starts without a selection, and isChosen then
        // stops both buttons.
        showDungeons(
            "ListView_Zuo", "Panel_FuBen", DungConfig::getTempleBossConf(),
            [this](Node& cell, const Value& its, const Value& boss) {
                getControl<Image>(cell, "Image_touxiang").setPicture("icon/head/monsterbig/" + boss["head"].toText() + ".png");
                // For a monster that the table lacks, the label keeps the text of the layout.
                if (const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(boss["monBid"].toInt()))
                    setText(cell, "Text_guawu", monster->name);
                GM::showRoleLevStr(its["lev"].toInt(), &getControl<Label>(cell, "Text_XianZhiDengji"), false);
            },
            None);
    }
};

WINDOW("dungeon.DungeonThunderTemple", DungeonThunderTemple)
