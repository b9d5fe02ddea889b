// A role's strokes: each takes a good part of a beast's life, so that newcomers can hunt anywhere.
#include "core/config/GameConfig.h"
#include "practice/Land.h"
#include "practice/RoleRecord.h"
#include "skill.pb.h"

namespace {
constexpr float kReach = 12;                                 // cells
}

PRACTICE(c10401) {
    Land& land = Land::of(player);
    Land::Beast* beast = request.target_type() == GameConfig::ObjectType::MONSTER ? land.beast(request.target_id()) : nullptr;
    if (!beast || MapPoint::getDistance(placeOf(player).cell, {beast->look.x(), beast->look.y()}) > kReach) return;
    RoleRecord::of(player).lastFight = player.practice().time();
    const int64_t damage = beast->look.hp_max() * player.practice().random(15, 30) / 100 + 1;
    msg::s10408 seen;
    seen.set_skill_bid(request.skill_bid());
    seen.set_user_type(GameConfig::ObjectType::PLAYER);
    seen.set_user_id(player.role().rid());
    seen.set_user_srv_id(player.role().srv_id());
    auto* target = seen.add_target_infos();
    target->set_target_type(request.target_type());
    target->set_target_id(request.target_id());
    target->set_target_hp(std::max<int64_t>(beast->look.hp() - damage, 0));
    auto* loss = target->add_target_change();
    loss->set_code(1);
    loss->set_val(damage);
    player.send(seen);
    land.tellOf({player.role().rid(), player.role().srv_id()}, seen);
    land.hurt(*beast, damage);
}
