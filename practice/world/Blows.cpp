/*
 * Works out single blows from two sets of attributes. The strengthOf overloads turn a role, a
 * beast or one of the server's own people into the same message, and strike rolls one blow between
 * two such messages. It gives back damage and a mark; taking the damage off is left to the caller.
 * Rates count in thousandths.
 */
#include "practice/world/Blows.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "skill.pb.h"

namespace {

constexpr int64_t kWhole = 1000;  // of a rate

// Who fights with skill, and not only with teeth, lands some better blows.
msg::s10203 skilled(msg::s10203 strength) {
    constexpr int64_t kCriticals = 120, kLuckyOnes = 30;
    strength.set_critrate(strength.critrate() + kCriticals);
    strength.set_luckrate(strength.luckrate() + kLuckyOnes);
    return strength;
}

}  // namespace

msg::s10203 Blows::strengthOf(const RoleRecord& role, bool isAgainstBeast) {
    constexpr int kHurtsBeasts = 39, kSparedByBeasts = 55;
    msg::s10203 strength = skilled(role.all.info());
    // Adds the rate for this kind of foe to the general one, so a strength made against beasts
    // does not fit a fight with players.
    strength.set_hurt(strength.hurt() + (isAgainstBeast ? role.attr(kHurtsBeasts) : strength.pvp_dmg()));
    strength.set_be_hurt(strength.be_hurt() + (isAgainstBeast ? role.attr(kSparedByBeasts) : strength.pvp_def()));
    return strength;
}

msg::s10203 Blows::strengthOf(const msg::SceneRole& one) { return skilled(natureOf(one.lev())); }
msg::s10203 Blows::strengthOf(const Land::Foe& foe) {
    return foe.player ? strengthOf(RoleRecord::of(*foe.player), false) : strengthOf(foe.look);
}

msg::s10203 Blows::strengthOf(const Land::Beast& beast) {
    msg::s10203 strength;
    // An attack of 100 rolls 80 to 120. Rates left unset stay 0, so a beast does not block or land
    // critical blows.
    strength.set_atk_min(beast.attack * 4 / 5);
    strength.set_atk_max(beast.attack * 6 / 5);
    strength.set_def(beast.defence);
    strength.set_hitrate(beast.hits);
    strength.set_evasion(beast.evasion);
    return strength;
}

Blows::Blow Blows::strike(Practice& practice, const msg::s10203& by, const msg::s10203& at, const Manner& manner) {
    constexpr int64_t kMisses = 50, kMostMisses = 400, kMostSpared = 800;  // kMisses: of who hits as well as the other evades
    int64_t luck = practice.random(1, kWhole);
    // One roll is spent rate by rate: 120 less 50 for evading and 100 for blocking ends at -30, a
    // block. Earlier outcomes thus crowd out later ones.
    const auto falls = [&luck](int64_t rate) { return (luck -= std::max<int64_t>(rate, 0)) <= 0; };
    // Equal evasion and hit rate miss 50 times in 1000; from eight times the hit rate on it stays
    // at 400.
    if (falls(std::min(kMisses * at.evasion() / std::max<int64_t>(by.hitrate(), 1), kMostMisses))) return {0, kEvaded};
    Blow blow;
    if (falls(at.block())) blow.mark = kBlocked;
    else if (falls(by.critrate() - at.crit_resist())) blow.mark = kCritical;
    else if (falls(by.luckrate())) blow.mark = kLucky;

    const int64_t attack = practice.random(static_cast<int>(by.atk_min()), static_cast<int>(by.atk_max())) * manner.force / 100 +
        (manner.isSkill ? by.mag_ap() : 0);
    // Resistance can cancel penetration but not turn it into extra defence.
    blow.damage = damageOf(attack, at.def() - std::max<int64_t>(by.penetrate() - at.pene_resist(), 0)) +
        std::max<int64_t>(by.arcana_atk() - at.arcana_def(), 0);
    if (blow.mark == kBlocked) blow.damage /= 2;
    if (blow.mark == kLucky) blow.damage += blow.damage * (kWhole + by.luck_dmg()) / kWhole;
    // A critical 100 without cri_dmg becomes 200; even the highest cri_defense leaves a fifth of
    // the extra, so 120.
    if (blow.mark == kCritical) blow.damage += (blow.damage + by.cri_dmg()) * (kWhole - std::min(at.cri_defense(), kMostSpared)) / kWhole;
    blow.damage = blow.damage * (kWhole + by.hurt()) / kWhole * (kWhole - std::min(at.be_hurt(), kMostSpared)) / kWhole;
    // Immunity takes off at most four fifths: 100 less 95 stays at 20, and a blow that lands does
    // at least 1.
    blow.damage = std::max({blow.damage - at.immunity(), blow.damage * (kWhole - kMostSpared) / kWhole, int64_t{1}});
    return blow;
}

int64_t Blows::thrownBack(const RoleRecord& role, int64_t damage) { return damage * role.all.info().bounce() / kWhole; }

bool Blows::isDazed(Practice::Player& by, const Land::Beast& beast) {
    constexpr int64_t kPointsForOne = 10, kMost = 300;
    constexpr int kDazed = 200011;
    // 500 stun gives 50 in 1000; from 3000 on it stays at 300.
    const int64_t chance = std::min(RoleRecord::of(by).all.info().stun() / kPointsForOne, kMost);
    if (!chance || by.practice().random(1, kWhole) > chance) return false;
    msg::s10409 seen;
    seen.set_target_type(GameConfig::ObjectType::MONSTER);
    seen.set_target_id(beast.look.id());
    seen.set_target_hp(beast.look.hp());
    seen.set_user_id(by.role().rid());
    seen.set_user_srv_id(by.role().srv_id());
    seen.set_buff_bid(kDazed);
    by.send(seen);
    return true;
}
