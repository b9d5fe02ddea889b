/*
 * Puts copies of the own role's data into EntityManager as player entities and lets them strike on
 * a timer. Both methods reach the bots by the ids 1 to `count_` under the server id in `kServer`,
 * so `count_` has to match what was added.
 */
#include "ctrl/start/BotController.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"

using namespace GameConfig;

namespace {

constexpr int kMost = 500, kAround = 8;  // kAround: directions, and so bots on a ring
constexpr const char* kServer = "bot";

}  // namespace

void BotController::setBotCount(int count) {
    auto& all = EntityManager::getInstance();
    // The old bots go before `count_` changes, as it is the only record of their ids.
    for (int id = 1; id <= count_; ++id) all.removeEntity(ObjectType::PLAYER, id, kServer);
    count_ = 0;
    const auto* own = GetRole() ? dynamic_cast<const PlayerVo*>(GetRole()->getInfo()) : nullptr;
    if (!own || !GetMap()) return;
    count_ = std::clamp(count, 0, kMost);
    for (int at = 0; at < count_; ++at) {
        auto bot = std::make_shared<PlayerVo>(*own);
        const Cell step = MapPoint::getDirPoint(at % kAround), here = GetRole()->getGridPos();
        // Eight bots fill a ring: `at` 7 is the last on ring 2, `at` 9 takes direction 1 on ring
        // 3.
        const int ring = 2 + at / kAround;
        bot->id = at + 1;
        bot->srv_id = kServer;
        bot->name = fmt::format("机器人{}", bot->id);
        const Cell place = GetMap()->findCanMovePoint(here, {here.x + ring * step.x, here.y + ring * step.y});
        bot->x = place.x;
        bot->y = place.y;
        all.addEntity(ObjectType::PLAYER, bot);
    }
}

void BotController::createPlaySkillTimer(double seconds) {
    TimerTool::remove(blows_);
    if (seconds <= 0) return;
    // Reads `count_` at each blow, so the timer goes on with new bots after setBotCount.
    blows_ = every(seconds, [this](double) {
        for (int id = 1; id <= count_; ++id)
            if (auto* bot = dynamic_cast<BaseObject*>(EntityManager::getInstance().getObjectById(ObjectType::PLAYER, id, kServer)))
                bot->setFigureState({.action = ActionType::FStateAttack1, .setChange = true});
    });
}
