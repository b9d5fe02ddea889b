/*
 * Keeps the festival's bosses with their places, and lights dot 4 while one that the player's
 * level allows is alive. A full list comes with s13660, and s13662 then changes single places in
 * it; both end in the same dot check and event.
 */
#include "ctrl/events/FestivalBosses.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/config/ObjectsConfig.h"
#include "core/network/Neter.h"
#include "core/pop/SceneExit.h"
#include "core/scene/Services.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/role/RoleController.h"

using namespace GameConfig;

FestivalBosses::FestivalBosses() {
    const auto changed = [this] {
        checkFestivalBossRed();
        EventManager::dispatch(EVENT_FESTIVAL_BOSS_UPDATE);
    };
    // Leaving the scene sends the empty request, whose zero fields mean leaving.
    SceneExit::define(*this, SceneMode::festivalboss, [this] { c13661({}); });
    on([this, changed](const msg::s13660& d) {
        _festivalBoss = d;
        changed();
    });
    on([](const msg::s13661& d) {
        // Type 1 is the arrival at a boss, so the fight starts by itself; there may be no
        // AutoBattle at that moment.
        if (auto* battle = AutoBattle::get(); battle && d.type() == 1) battle->startHangUp(HangUpType::Attack);
    });
    on([this, changed](const msg::s13662& d) {
        if (!_festivalBoss) return;
        // A boss can stand in several places, so its id and both coordinates must match.
        for (msg::FestivalBoss& boss : *_festivalBoss->mutable_list())
            for (msg::BossPoint& point : *boss.mutable_xy_list())
                if (boss.mon_bid() == d.mon_bid() && point.pos_x() == d.pos_x() && point.pos_y() == d.pos_y())
                    point.set_is_alive(d.is_alive());
        changed();
    });
}

void FestivalBosses::checkFestivalBossRed() {
    // Reads the list unchecked: both callers make sure that it is there.
    const bool isAlive = std::ranges::any_of(_festivalBoss->list(), [](const msg::FestivalBoss& boss) {
        const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(boss.mon_bid());
        // A boss of level 80 counts for a player of level 80, not of 79. One without a config row
        // is passed over.
        return row && row->lev <= RoleController::getInstance().roleBaseVo.lev &&
            std::ranges::find(boss.xy_list(), 1, &msg::BossPoint::is_alive) != boss.xy_list().end();
    });
    RechargeActController::getInstance().setRed(4, isAlive);
}

void FestivalBosses::c13660(int id) {
    Neter::send<msg::c13660>([id](auto& r) { r.set_activity_type(id); });
}
void FestivalBosses::c13661(const msg::c13661& request) { Neter::send(request); }

CONTROLLER(FestivalBosses)
ACTIVITY(ActivityIconId::festivalBoss, FestivalBosses, c13660)
