// The dragon vein: each step is paid in dragon soul, which comes from the items that hold some.
#include "core/config/DragonVeinConfig.h"
#include "dragonvein.pb.h"
#include "practice/RoleRecord.h"
#include "practice/items/ItemUses.h"

namespace {

// Keeps a player's place in the dragon vein and raises it step by step. One s12616 message is both
// the kept state and what the client is sent: the soul held, and dragon, stage and level, which
// together find the row in the config. Using items adds soul, c12617 spends it to climb, and
// GIVES_ATTRS turns the place into attributes.
constexpr int kOpenLev = 330, kSoulItem = 34229;

msg::s12616& veinOf(Practice::Player& player) { return player.state<msg::s12616>(); }

// The power is fetched anew at each sending, so after a climb the role must be updated first, or
// the old power would be told.
void tell(Practice::Player& player) {
    veinOf(player).set_power(RoleRecord::of(player).powerFrom(RoleRecord::DragonVeins));
    player.send(veinOf(player));
}

// Takes over the place alone; paying is up to the caller, which lets a new role start higher up
// for free.
void climb(msg::s12616& vein, const Value& step) {
    vein.set_dragon_vein(step["dragon"].toInt());
    vein.set_stage(step["stage"].toInt());
    vein.set_lev(step["lev"].toInt());
}

}  // namespace

[[maybe_unused]] static const bool bringsSoul = ItemUses::add(
    [](const ItemInfoVo& info) { return info.effect["dragon_soul"].toInt64() > 0; },
    [](Practice::Player& player, const msg::BagItem& item, int64_t count) -> std::string {
        // Multiplied by the number used: 1000 held and three items of 50 make 1150.
        veinOf(player).set_dragon_soul(
            veinOf(player).dragon_soul() + ItemConfig::infoOf(item.bid()).effect["dragon_soul"].toInt64() * count);
        tell(player);
        return "";
    });

GIVES_ATTRS(DragonVeins) {
    const msg::s12616& vein = veinOf(player);
    const Value& bonus = DragonVeinConfig::getStageAdd(vein.dragon_vein(), vein.stage());
    // The stage's addPer raises what the level gives: 0.2 makes it 1.2 times as much. The stage's
    // own attributes are added below without that factor.
    attrs.add(DragonVeinConfig::getUpLvCnf(vein.dragon_vein(), vein.stage(), vein.lev())["allAddAttr"], 1 + bonus["addPer"].toDouble());
    attrs.add(bonus["stageAddAttr"]);
}

NEW_ROLE {
    if (role.base().lev() < kOpenLev) return;
    climb(veinOf(player), DragonVeinConfig::getUpLvCnf(1, 3, 5));
    veinOf(player).set_dragon_soul(1000);
    role.addItem(kSoulItem, 20);
}

// The client learns that there is something to do, and what power it has now.
NEW_LEVEL {
    if (role.base().lev() >= kOpenLev) tell(player);
}

PRACTICE(c12616) { tell(player); }

PRACTICE(c12617) {
    msg::s12616& vein = veinOf(player);
    const Value& next = DragonVeinConfig::getNextConf(vein.dragon_vein(), vein.stage(), vein.lev());
    // The price stands in the row of the step to be reached, not in that of the present one.
    const int64_t cost = next["soulConsume"].toInt64();
    if (RoleRecord::of(player).base().lev() < kOpenLev) return player.refuse<msg::s12617>("达到330级后开启");
    // No row follows the highest step. This has to be known before climb, which would otherwise
    // copy an empty place.
    if (!next) return player.refuse<msg::s12617>("龙脉已升至最高阶");
    if (vein.dragon_soul() < cost) return player.refuse<msg::s12617>("龙魂不足");
    vein.set_dragon_soul(vein.dragon_soul() - cost);
    climb(vein, next);
    RoleRecord::of(player).update();
    player.grant<msg::s12617>();
    tell(player);
}
