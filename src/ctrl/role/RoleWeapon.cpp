// The divine weapons: their levels, and whether the bag holds enough for the next one.
#include "core/config/GodWeaponConfig.h"
#include "core/config/ItemConfig.h"
#include "core/network/Neter.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "role.pb.h"

namespace {

constexpr int kForceUpWeapons = 14;
constexpr int kMostLevels = 1000;  // that a bar may run through

}  // namespace

// The map comes into being with the first answer, even one with an empty list, since
// updateRoleWeaponRedPoint does nothing without it. Later answers are merged in: a weapon that a
// message leaves out keeps its level and experience.
void RoleController::followWeapons() {
    on([this](const msg::s11354& d) {
        if (!godWeaponMap) godWeaponMap.emplace();
        for (const msg::GodWeapon& weapon : d.list())
            (*godWeaponMap)[weapon.type()] = {weapon.type(), std::clamp(weapon.lev(), 0, kMostLevels), weapon.exp()};
        updateRoleWeaponRedPoint();
        EventManager::dispatch(EVENT_GODWEAPON_INFO, d);
    });
}

GodWeaponVo RoleController::getGodWeapon(int type) const {
    if (godWeaponMap)
        if (const auto found = godWeaponMap->find(type); found != godWeaponMap->end()) return found->second;
    return {.type = type};
}

// Levels index the rows of `list`: a weapon at level 3 takes its maxExp from row 3 and needs a row
// 4 to rise to.
bool RoleController::isGodWeaponDue(int type) const {
    const Value& row = GodWeaponConfig::getWeapon(type);
    const GodWeaponVo weapon = getGodWeapon(type);
    const auto level = static_cast<size_t>(weapon.lev);
    if (!row["list"].at(level + 1)) return false;  // the top
    int64_t held = 0;
    for (const Value& material : row["item"].items())
        if (const ItemInfoVo* item = ItemConfig::getItemByBid(material.toInt()))
            held += RoleBagController::getInstance().getBagItemNumByBid(item->bid) * item->effect["god_weapon"].at(1).toInt64();
    // With maxExp 100, exp 40 and three materials worth 20 each, 60 is missing and 60 is held, so
    // the weapon is due.
    return row["list"].at(level)["maxExp"].toInt64() - weapon.exp <= held;
}

void RoleController::updateRoleWeaponRedPoint() {
    if (!godWeaponMap) return;
    bool isDue = false;
    // Types count up from 1 to the first one without a row, so a gap in the config would end the
    // loop early. Once one weapon is due, the bag is not counted for the others.
    for (int type = 1; GodWeaponConfig::getWeapon(type); ++type) isDue = isDue || isGodWeaponDue(type);
    wadpondRedPoint = isDue && isButtonOpen("Button3");
    updateRoleRedPoint();
    ForceUpController::getInstance().setIdList(kForceUpWeapons, wadpondRedPoint);
}

void RoleController::c11354() { Neter::send<msg::c11354>(); }

void RoleController::c11355(int itemBid, int itemNum) {
    Neter::send<msg::c11355>([&](auto& r) {
        r.set_item_bid(itemBid);
        r.set_item_num(itemNum);
    });
}
