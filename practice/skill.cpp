// A role's strokes at the beasts of the maps.
#include "core/config/GameConfig.h"
#include "practice/Land.h"
#include "practice/RoleRecord.h"
#include "skill.pb.h"

namespace {
constexpr float kReach = 12;                                 // cells
}

PRACTICE(c10401) {
    Land& land = Land::of(player);
    // Targets other than monsters give no beast, and the stroke ends below without an answer, as
    // it does beyond kReach.
    Land::Beast* beast = request.target_type() == GameConfig::ObjectType::MONSTER ? land.beast(request.target_id()) : nullptr;
    if (!beast || MapPoint::getDistance(placeOf(player).cell, {beast->look.x(), beast->look.y()}) > kReach) return;
    RoleRecord& role = RoleRecord::of(player);
    if (role.isDead()) return;
    role.lastFight = player.practice().time();
    const msg::s10203& own = role.all.info();
    // A roll between the least and the greatest attack, multiplied before it is divided because
    // these are whole numbers: with 100 to 150 and a roll of 50 it is 100 + 50 * 50 / 100 = 125.
    // The beast's defence then goes into damageOf().
    const int64_t damage = damageOf(own.atk_min() + (own.atk_max() - own.atk_min()) * player.practice().random(0, 100) / 100, beast->defence);
    msg::s10408 seen;
    seen.set_skill_bid(request.skill_bid());
    seen.set_user_type(GameConfig::ObjectType::PLAYER);
    seen.set_user_id(player.role().rid());
    seen.set_user_srv_id(player.role().srv_id());
    auto* target = seen.add_target_infos();
    target->set_target_type(request.target_type());
    target->set_target_id(request.target_id());
    // What will be left, never below 0: a beast with 30 that loses 50 shows 0, while the loss
    // beside it still says 50.
    target->set_target_hp(std::max<int64_t>(beast->look.hp() - damage, 0));
    auto* loss = target->add_target_change();
    loss->set_code(1);
    loss->set_val(damage);
    player.send(seen);
    land.tellOf({player.role().rid(), player.role().srv_id()}, seen);
    // Comes last, as the message above reckons with the beast's health before this stroke.
    land.hurt(*beast, damage, &player);
}
