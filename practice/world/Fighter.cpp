/*
 * Reckons what one blow costs. Fighter::of brings a player, a beast or another foe into one form,
 * attributes and effects, and strike sets two of these against each other. Attributes go into the
 * basic blow first; the effects in per cent then change its damage.
 */
#include "practice/world/Fighter.h"

#include <algorithm>

#include "core/config/ObjectsConfig.h"
#include "core/system/GlobalManager.h"
#include "practice/RoleRecord.h"
#include "practice/role/Boons.h"
#include "practice/world/Dungeons.h"

namespace {

// In whole numbers, so nothing is rounded: 29 of 100 is weak, 30 is not.
bool isWeak(int64_t hp, int64_t most) { return 10 * hp < 3 * most; }

}  // namespace

Fighter Fighter::of(Practice::Player& player, Kind foe, int skill) {
    const RoleRecord& role = RoleRecord::of(player);
    const auto& buffs = player.state<FightBuffs>();
    const double now = player.practice().now();
    Fighter fighter{.strength = Blows::strengthOf(role, foe != Person),
        .isWeak = ::isWeak(role.hp(), role.all.info().hp_max()),
        .effects = Boons::of(player, skill)};
    Effects& effects = fighter.effects;
    effects.all["damage"] += Dungeons::inspired(player);
    // What potentials and talents add to a shield counts while that lasts.
    const double guard = Boons::of(player)["guard"];
    // Replaces the guard that came with the skill in use. Each skill whose buff still runs adds
    // only what it has beyond the plain guard: with 10 plain and 16 for the shield, 6 are added.
    effects.all["guard"] = guard;
    for (const int bid : SkillConfig::getSkillExInfoByCareer(role.all.base().career() * 10).skills)
        if (const SkillRow* row = SkillConfig::getSkillByBid(bid); row && buffs.has(row->buff, now))
            effects.all["guard"] += Boons::of(player, bid)["guard"] - guard;
    // After the guard was set anew, or that would wipe out what buffs give to it.
    effects.add(buffs.effects(now));
    return fighter;
}

Fighter Fighter::of(const Land::Beast& beast, double now) {
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(beast.look.bid());
    return {.kind = row && GM::isBossMonster(row->type) ? Boss : Beast,
        .strength = Blows::strengthOf(beast),
        .isWeak = ::isWeak(beast.look.hp(), beast.look.hp_max()),
        .effects = beast.buffs.effects(now)};
}

Fighter Fighter::of(const Land::Foe& foe, double now) {
    if (foe.player) return of(*foe.player, Person);
    return {.strength = Blows::strengthOf(foe), .isWeak = ::isWeak(foe.look.hp(), foe.look.hp_max()), .effects = foe.buffs->effects(now)};
}

Blows::Blow strike(Practice& practice, const Fighter& by, const Fighter& at, const SkillRow& skill) {
    const Effects& more = by.effects;
    msg::s10203 own = by.strength, other = at.strength;
    own.set_critrate(own.critrate() + std::llround(10 * more["critical"]));
    // A defence of 200 with 20 per cent more, half of it ignored, counts as 120; ignoredDefence
    // then comes off as points.
    const double spared = std::max((1 + at.effects["defence"] / 100) * (1 - more["ignoredShare"] / 100), 0.0);
    other.set_def(std::llround(static_cast<double>(other.def()) * spared - more["ignoredDefence"]));
    Blows::Blow blow = Blows::strike(practice, own, other, {skill.force, !skill.defaultAttack});
    // A blow without damage must end here, as the lower limit of 1 below would make it hurt.
    if (!blow.damage) return blow;

    const double bonus = more["damage"] +
        more[skill.defaultAttack    ? "strokeDamage"
                : skill.targets > 1 ? "groupDamage"
                                    : ""] +
        (at.isWeak ? more["damageToWeak"] : 0) + (at.kind == Fighter::Boss ? more["damageToBosses"] : 0);
    const double guard = at.effects["guard"] + (at.isWeak ? at.effects["guardWhenWeak"] : 0) +
        (by.kind == Fighter::Boss ? at.effects["guardFromBosses"] : 0);
    const double critical = blow.mark == Blows::kCritical ? more["criticalDamage"] : 0;
    // Bonuses of one kind are summed, the kinds multiplied: 100 with bonus 20, critical 50 and
    // guard 25 makes 135. A guard of 100 or more still lets 1 through.
    blow.damage = std::max(
        std::llround(static_cast<double>(blow.damage) * (1 + bonus / 100) * (1 + critical / 100) * std::max(1 - guard / 100, 0.0)), 1LL);
    return blow;
}
