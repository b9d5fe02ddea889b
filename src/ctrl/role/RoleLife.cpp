// Death and revival.
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/pop/GuideManager.h"
#include "core/pop/UIManager.h"
#include "core/role/Services.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Logger.h"
#include "role.pb.h"

namespace {

// Takes the own role through death and revival, and revives other players' figures. A death
// message stops what the figure is doing and opens a window chosen by the place. If no figure
// exists yet, the message waits in deadData_ until setRole plays it again. The answer to a revival
// request ends in relive, which drops a waiting death and corrects the records before it touches
// the figure.
constexpr int kReliveCountdown = 497, kWorldBossDeath = 475;  // windows
constexpr int kReliveSeconds = 5;
constexpr int64_t kAliveHp = 100;  // a refused revival of who has more is a mistake

// One at a time: who comes back dead is told again.
void showNotice(std::string_view module, const Args& args) {
    static Weak<UIer> shown;
    // A notice that is already gone leaves the weak pointer empty, so there is nothing to remove.
    if (shown) shown->removeUI(false);
    auto notice = UIer::create(module, args);
    shown = notice.get();
    if (notice) UIManager::addTipLayer(std::move(notice));
}

void showBossMapDeath(const msg::s10210& d) {
    const auto isOn = [](const char* place) {
        // Only the first entry of each place in the table is compared with the current scene.
        return SceneController::getInstance().sceneBid == GetConfig("boss")[place].at(0)["mapBid"].toInt();
    };
    if (isOn("hell")) showNotice("roledead.RoleDeadBossHell", Args(1));
    else if (isOn("relic")) showNotice("roledead.RoleDeadBossThree", Args(1));
    else if (isOn("ancient")) showNotice("roledead.RoleDeathGrowTips", Args(d));
    else UIManager::loadUILayer(kWorldBossDeath, d);
}

}  // namespace

void RoleController::followLife() {
    on(&RoleController::s10210);
    on([this](const msg::s10211& d) {
        // When the request is refused, the figure's HP decides: a dead figure with 5000 HP is
        // revived with those 5000, one with 80 stays dead.
        if (d.code() == 1) relive(d.hp());
        else if (role && role->isDeath() && role->getCurHp() > kAliveHp) relive(role->getCurHp());
    });
    on([this](const msg::s10212& d) {
        const EntityManager& registry = EntityManager::getInstance();
        const auto vo = registry.getObjectData<PlayerVo>(GameConfig::ObjectType::PLAYER, d.rid(), d.srv_id());  // also of who waits to appear
        // The own role is left out here, as its revival comes with s10211.
        if (!vo || isRole(d.rid(), d.srv_id())) return;
        // The data is set even without a figure, so one created from it later starts alive.
        vo->hp = d.hp();
        vo->hp_max = d.hp_max();
        vo->status = 0;
        if (Player* player = registry.getPlayerById(d.rid(), d.srv_id())) player->relive(d.hp(), d.hp_max());
    });
}

void RoleController::setRole(Role* figure) {
    role = figure;
    if (!role) return;
    // The message is taken out before it is handled, so the next figure does not die of it again.
    if (const auto death = std::exchange(deadData_, nullptr)) s10210(*death);
}

void RoleController::s10210(const msg::s10210& d) {
    if (!role) {  // the scene still loads
        // The message is copied because it must outlast this call; a later death replaces it.
        deadData_ = std::make_shared<msg::s10210>(d);
        return;
    }
    role->setFighting(false);
    Pathfinding::getInstance().stop();
    if (role->isCollect()) role->stopCollect();
    if (auto* battle = AutoBattle::get(); battle && battle->isHangUping()) battle->stopHangUp("角色死亡");

    using namespace GameConfig;
    const auto* dungeon = DungeonService::get();
    // The dungeon service is asked before the map type, because it knows its own countdown. The
    // early returns here and below leave a running guide alone.
    if (dungeon && dungeon->isInDungeon()) return void(UIManager::loadUILayer(kReliveCountdown, dungeon->reliveCd()));
    if (d.map_type() == SceneMode::dungeon || d.map_type() == SceneMode::topduel)
        return void(UIManager::loadUILayer(kReliveCountdown, kReliveSeconds));
    if (d.map_type() == SceneMode::worldboss) showBossMapDeath(d);
    else if (d.type_list().empty()) return Logger::debug("No way to revive is offered on a map of type", d.map_type());
    else {
        showNotice("roledead.RoleDeathGrowTips", Args(d));
        if (auto* recharge = RechargeService::get()) recharge->checkIsOpenFRTips();
    }
    // Reached only after a boss map's window or a notice with ways to revive.
    GuideManager::end();
}

void RoleController::relive(int64_t hp) {
    // Without the reset, a revival that comes before the figure would be followed by the old
    // death. An hp of 0 or less fills the record up to hp_max.
    deadData_ = nullptr, roleBaseVo.status = 0, roleInfoVo.hp = hp > 0 ? hp : roleInfoVo.hp_max;  // the figure may be still to come
    // Sent before the test for a figure, so listeners hear of the revival while the scene still
    // loads.
    EventManager::dispatch(EVENT_ROLE_REVIVE);
    if (!role) return;
    role->relive(hp);
    const auto* dungeon = DungeonService::get();
    // Hang-up was stopped by the death. It resumes in a dungeon only if enterAuto agrees, but in
    // the icefire scene without that question.
    const bool fightsOn = (dungeon && dungeon->isInDungeon() && dungeon->enterAuto()) ||
        SceneController::getInstance().sceneMode == GameConfig::SceneMode::icefire;
    if (auto* battle = AutoBattle::get(); battle && fightsOn) battle->startHangUp(GameConfig::HangUpType::Attack);
}

void RoleController::c10211(int method) {
    reliveType = method;
    Neter::send<msg::c10211>([&](auto& r) { r.set_method(method); });
}
