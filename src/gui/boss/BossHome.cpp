// The floors of the boss home. VIP levels open them and make them free.
#include <cstdlib>

#include "core/config/Hooks.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/world/BossController.h"
#include "engine/base/Format.h"
#include "gui/boss/BossPage.h"

class BossHome final : public BossPage {
public:
    explicit BossHome(const Args& args) : BossPage("DaBaoXiTong.BossZhiJia", args) { showAll(); }

private:
    void showAll() {
        std::vector<std::string> names;
        for (const Value& floor : BossConfig::getFloors()) names.push_back(floor["name"].text());
        // Floors count from 1, so without a floor for the wanted boss the page opens on the first.
        showFloors(names, std::max(1, BossConfig::getFloorOf(monBid_)));
    }

    void showFloor(int floor) override {
        floor_ = floor;
        const Value& row = BossConfig::getFloor(floor);
        const auto all = bosses(row["boss"]);
        // Picks the boss closest in level, above or below. For a role at 100 and bosses at 80, 95
        // and 110 the distances are 20, 5 and 10, so index 1 is chosen. On a tie the earlier,
        // lower one wins, as bosses sorts by level. A boss wanted by id overrides this in
        // showEntries.
        const auto nearest = std::ranges::min_element(all, {}, [](const Entry& boss) { return std::abs(boss.lev() - Hooks::roleLevel()); });
        showEntries(all, static_cast<size_t>(nearest - all.begin()));
        setVip(row["vipFreeLv"].toInt());
        setCounters("不减少Boss可击杀次数" + (floor > 1 ? "<br/>" + fill(Language::get("boss", 4), row["gold"].toInt()) : ""));
    }

    void go(const Entry& boss) override {
        if (!BossController::isBossFloorVipOpen(floor_)) return;
        BossController::isBossFloorVipEnter(floor_, [monBid = boss.bid] {
            BossController::getInstance().goToBoss(monBid);
            UIManager::closeAllRunningUILayer();
        });
    }

    // Kept from showFloor for go, which checks the VIP level against the floor on view.
    int floor_ = 1;
};

WINDOW("boss.BossHome", BossHome)
