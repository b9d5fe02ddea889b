// The bosses of the map that the role is on.
#include "core/config/MapConfig.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"
#include "gui/boss/BossSideList.h"

// Turns the monsters configured for the current map into lines for the base, with their state from
// the controller. It lists them at once and again whenever the boss list or a single state
// changes.
class BossTips final : public BossSideList {
public:
    BossTips() {
        on(EVENT_WORLD_BOSS_LIST, &BossTips::show);
        on(EVENT_WORLD_BOSS_UPDATE, &BossTips::show);
        show();
    }

private:
    void show() override {
        std::vector<Line> lines;
        for (const Value& boss : MapConfig::getMapById(SceneController::getInstance().sceneBid)["monInfo"].at(0).items()) {
            const int monBid = boss.toInt();
            const BossState& state = BossController::getInstance()._bossList.get(monBid);
            // A living boss gets 0, a time already past, which the base shows as being there.
            lines.push_back({BossConfig::getName(monBid), state.isAlive ? 0 : state.cd, [monBid] { BossController::walkToBoss(monBid); }});
        }
        showLines(lines);
    }
};

WINDOW("boss.BossTips", BossTips)
