// UI id 346: the own guild. Without one the player finds the list of guilds.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"

namespace {

// Opens the guild's window with its four pages and keeps the red points on its tabs. The handler
// for the main icon's tips calls refreshRedPoint, which asks the controller for the reasons that
// belong to a tab. A player without a guild is sent on to window 490.
constexpr int kUi = 346, kJoin = 490, kIcon = 104;
// The values are the keys of kPages and also name the tab in setRedPointVisible, so both have to
// agree.
enum Tab { Info = 1, Box, Skill, Activity };
const std::map<int, std::string> kPages = {{Info, "faction.FactionInfoBaseUI"}, {Box, "faction.FactionBox"},
    {Skill, "faction.FactionSkill"}, {Activity, "faction.FactionActivity"}};

}  // namespace

class FactionSystem final : public BaseWindow {
public:
    explicit FactionSystem(const Args& args) : BaseWindow(kUi, args) {
        navList = kPages;
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kIcon) refreshRedPoint();
        });
        refreshRedPoint();
        // Put off with after(0), since the window is still under construction here.
        if (!RoleController::getInstance().isInFaction())
            after(0, [this] {
                close();
                UIManager::loadUILayer(kJoin);
            });
    }

private:
    void refreshRedPoint() {
        using F = FactionController;
        const F& faction = F::getInstance();
        setRedPointVisible(Info, faction.anyRed(F::SignOn, F::Applications, F::RedPacks, F::Upgrade, F::NoFaction));
        setRedPointVisible(Skill, faction.anyRed(F::SkillUp));
        setRedPointVisible(
            Activity, faction.anyRed(F::BossOpen, F::League, F::LeagueReward, F::BossMaterial, F::WarOpen, F::WarRewards, F::PlaceRewards));
    }
};

WINDOW("faction.FactionSystem", FactionSystem)
