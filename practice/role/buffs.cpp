/*
 * Keeps the lasting buffs in the role's own record, one for each group. giveBuff is the way in:
 * prolongBuff only works out a new end and hands it on, and followBuffs uses it for the pools.
 * Once c10200 has been handled, followBuffs runs every second and removes what is over. Between
 * two runs an expired buff may still be in the list, so lookups and attributes check the time
 * themselves.
 */
#include "practice/role/Buffs.h"

#include <algorithm>

#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "skill.pb.h"

using Player = Practice::Player;

namespace {

constexpr int kExpAdd = 51;  // an attribute, in thousandths

// An end of 0 is never over; an end equal to the present second already is.
bool isOver(Player& player, const msg::RoleBuff& buff) { return buff.end_time() && buff.end_time() <= player.practice().time(); }

// The pointer leads into the role's list, so it must not be used once buffs have been taken or
// added.
const msg::RoleBuff* find(Player& player, int bid) {
    const auto& buffs = RoleRecord::of(player).all.buffs();
    const auto found = std::ranges::find(buffs, bid, &msg::RoleBuff::bid);
    return found == buffs.end() || isOver(player, *found) ? nullptr : &*found;
}

// Tells whether anything was removed, so that callers can stay silent when nothing changed.
bool take(RoleRecord& role, const auto& isSuch) {
    auto& buffs = *role.all.mutable_buffs();
    const auto taken = std::remove_if(buffs.begin(), buffs.end(), isSuch);
    const bool isAny = taken != buffs.end();
    buffs.erase(taken, buffs.end());
    return isAny;
}

// A buff without a row forms a group under its own bid, and so still replaces itself.
int groupOf(int bid) {
    const BuffRow* row = BuffConfig::getBuffByBid(bid);
    return row ? row->group : bid;
}

}  // namespace

GIVES_ATTRS(Other) {
    for (const msg::RoleBuff& buff : role.all.buffs()) {
        const BuffRow* row = BuffConfig::getBuffByBid(buff.bid());
        if (!row || isOver(player, buff)) continue;
        // showRate is in percent: 50 becomes 500 thousandths.
        if (row->showType == BuffRow::Experience) attrs.add(kExpAdd, 10 * row->showRate);
        attrs.add(GetConfig("buff")[buff.bid()]["attr"]);
    }
}

bool hasBuff(Player& player, int bid) { return find(player, bid); }

void giveBuff(Player& player, int bid, int64_t end) {
    RoleRecord& role = RoleRecord::of(player);
    const auto isOfGroup = [group = groupOf(bid)](const msg::RoleBuff& one) { return groupOf(one.bid()) == group; };
    const msg::RoleBuff* carried = find(player, bid);
    // followBuffs gives the pool buffs again every second with an end of 0. Without this return
    // each of those calls would update the role and send the whole list again.
    if (carried && carried->end_time() == end && std::ranges::count_if(role.all.buffs(), isOfGroup) == 1) return;
    take(role, isOfGroup);
    msg::RoleBuff& buff = *role.all.add_buffs();
    buff.set_bid(bid);
    buff.set_end_time(end);
    role.update();
    player.send(role.all);
    const BuffRow* row = BuffConfig::getBuffByBid(bid);
    if (!row || row->casterbuff.empty()) return;
    msg::s10409 seen;  // by the others, on the figure
    seen.set_target_type(GameConfig::ObjectType::PLAYER);
    seen.set_target_id(player.role().rid());
    seen.set_target_srv_id(player.role().srv_id());
    seen.set_target_hp(role.hp());
    seen.set_buff_bid(bid);
    role.tellOthers(seen);
}

void prolongBuff(Player& player, int bid, int64_t times) {
    const BuffRow* row = BuffConfig::getBuffByBid(bid);
    const msg::RoleBuff* carried = find(player, bid);
    // duration is in milliseconds, the end in seconds: 3 times 600000 adds 1800 seconds. They are
    // added to the end of a buff that still runs, otherwise to the present time.
    if (row) giveBuff(player, bid, (carried ? carried->end_time() : player.practice().time()) + times * row->duration / 1000);
}

void followBuffs(Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    if (take(role, [&player](const msg::RoleBuff& buff) { return isOver(player, buff); }))
        role.update();  // its client has seen the end itself
    // These two buffs only mirror the pools: they have no end, stay while something is left, and
    // go once the pool is empty.
    for (const auto& [bid, left] :
        {std::pair(GameConfig::BuffBidConst::Hp, role.pools.hp_pool_val()), {GameConfig::BuffBidConst::Mp, role.pools.mp_pool_val()}})
        if (left > 0) giveBuff(player, bid, 0);
        else if (take(role, [bid](const msg::RoleBuff& buff) { return buff.bid() == bid; })) player.send(role.all);
}

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] { followBuffs(player); });
}
