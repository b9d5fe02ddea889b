// The dungeon hall: a page for single dungeons and one for teams, with a tab for each kind of dungeon.
//
//     UIManager::loadUILayer(516, Tag{1, 4});               // a third argument: true offers to buy a run there at once;
//                                                           // a std::function<void()> runs when the player closes the hall
#include "core/config/DungConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/world/DungController.h"

namespace {

constexpr int kRedTips = 168;
using Modules = std::map<int, std::string>;

const Modules kSingle = {{1, "rune.RuneTowerUI"}, {2, "dungeon.DungeonPet"}, {3, "dungeon.DungeonSilkHole"}, {4, "dungeon.DungeonShrine"},
    {5, "dungeon.DungeonChapterSoul"}, {6, "dungeon.DungeonMystery"}, {7, "dungeon.DungeonPalace"}};
const Modules kTeam = {{1, "dungeon.DungeonExp"}, {2, "dungeontest.DungeonTestBossUI"}, {3, "dungeon.DungeonThunderTemple"}};

}  // namespace

class DungeonPages : public BaseWindow {
protected:
    DungeonPages(int uiId, const Args& args, const Modules& modules, Filter filter = nullptr) : BaseWindow(uiId, args, std::move(filter)) {
        navList = modules;
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kRedTips) refreshRedPoint();
        });
    }
    void ready() override {
        BaseWindow::ready();
        refreshRedPoint();
    }
    virtual void refreshRedPoint() = 0;

private:
    // What comes beside the tabs is for the page that the opening shows.
    Args pageArgs(int tab) override {
        const Args all = BaseWindow::pageArgs(tab);
        return std::exchange(isOpened_, true) ? Args(all.tag()) : all;
    }
    bool isOpened_ = false;
};

class DungeonSystem final : public DungeonPages {
public:
    explicit DungeonSystem(const Args& args) : DungeonPages(516, args, {{1, "dungeon.DungeonSingleUI"}, {2, "dungeon.DungeonTeamUI"}}) {
        setControlTouch("ButtonClose", [this, closed = args.get<std::function<void()>>(1)] {
            if (closed) closed();
            close();
        });
    }

private:
    void refreshRedPoint() override {
        const auto& dungeons = DungController::getInstance();
        for (const auto& [tab, list] : {std::pair(1, &dungeons.redListSingle), {2, &dungeons.redListTeam}})
            setRedPointVisible(tab, std::ranges::any_of(*list, [](const auto& dot) { return dot.second; }));
    }
};

// One of the two pages, the `page`th of the table.
class DungeonPage : public DungeonPages {
protected:
    DungeonPage(int uiId, const Args& args, int page, const Modules& modules, const std::map<int, bool>& dots)
        : DungeonPages(uiId, args, modules,
              [page](int tab) {
                  const Value& row = DungConfig::getBox("show").at(page - 1).at(tab - 1);
                  return row && Hooks::isFunctionOpenById(row["openId"].toInt());
              }),
          dots_(dots) {}

private:
    void refreshRedPoint() override {
        for (const auto& [tab, isDue] : dots_) setRedPointVisible(tab, isDue);
    }
    const std::map<int, bool>& dots_;
};

struct DungeonSingleUI final : DungeonPage {
    explicit DungeonSingleUI(const Args& args) : DungeonPage(517, args, 1, kSingle, DungController::getInstance().redListSingle) {}
};
struct DungeonTeamUI final : DungeonPage {
    explicit DungeonTeamUI(const Args& args) : DungeonPage(518, args, 2, kTeam, DungController::getInstance().redListTeam) {}
};

WINDOW("dungeon.DungeonSystem", DungeonSystem)
WINDOW("dungeon.DungeonSingleUI", DungeonSingleUI)
WINDOW("dungeon.DungeonTeamUI", DungeonTeamUI)
