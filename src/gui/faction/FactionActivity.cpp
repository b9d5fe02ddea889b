// UI id 489, the activities in the guild's window. While guilds of several servers are at war, that takes the place of the league.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/guild/FactionController.h"

namespace {

constexpr int kUi = 489, kIcon = 104;
// The numbers are the tabs' ids, and War and WarReward must stay last: hasTab() takes each id
// below War for one that does not need the war.
enum Tab { Boss = 1, Dinner, League, Protect, War, WarReward };

// The page behind War is settled when this is called, which the window does once in its
// constructor. A change of isShowVSTable() shows after the window is opened anew.
std::map<int, std::string> pages() {
    return {{Boss, "factionactivity.FactionBoss"}, {Dinner, "factionactivity.FactionDinnerUI"}, {League, "factionbattle.FactionBattleMain"},
        {Protect, "factionactivity.FactionProtect"},
        {War, Hooks::isShowVSTable() ? "factionbattlesrv.FactionBattleSrvVSTable" : "factionbattlesrv.FactionBattleSrvMain"},
        {WarReward, "factionbattlesrv.FactionBattleSrvReward"}};
}

// In peace the tabs 1 to 4 are there; at war 1, 2, 4, 5 and 6.
bool hasTab(int tab) {
    const bool isAtWar = Hooks::isBattleSrvOpen();
    return tab == League ? !isAtWar : tab < War || isAtWar;
}

}  // namespace

class FactionActivity final : public BaseWindow {
public:
    explicit FactionActivity(const Args& args) : BaseWindow(kUi, args, hasTab) {
        navList = pages();
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kIcon) refreshRedPoint();
        });
        refreshRedPoint();
    }

private:
    void refreshRedPoint() {
        using F = FactionController;
        const F& faction = F::getInstance();
        setRedPointVisible(Boss, faction.anyRed(F::BossOpen, F::BossMaterial));
        setRedPointVisible(League, faction.anyRed(F::League, F::LeagueReward));
        // F::League counts for both League and War, of which hasTab() lets just one appear at a
        // time.
        setRedPointVisible(War, faction.anyRed(F::League, F::WarOpen));
        setRedPointVisible(WarReward, faction.anyRed(F::WarRewards, F::PlaceRewards));
    }
};

WINDOW("faction.FactionActivity", FactionActivity)
