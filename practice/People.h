// The people whom the practice server plays itself: on the maps, and wherever a feature wants company. Numbers make them,
// the same number always the same one, whose information the client may ask for by the id:
//
//     for (int i = 1; i <= 20; ++i) addToRanks(somebody(100 + i));          // name, level, career, looks, guild, power
//     const msg::SceneRole rival = somebody(7, role.base().lev() + 2);      // one of that level
#pragma once

#include <optional>

#include "practice/Practice.h"
#include "scene.pb.h"

msg::SceneRole somebody(int number, int lev = 0);  // without a level: 70 to 320
msg::SceneRole seenAs(Practice::Player& player);  // a player as others see him

// Who has that id, a player in the game or one of the server's people; nothing for an unknown one.
std::optional<msg::SceneRole> personOf(Practice& practice, int64_t rid);
std::optional<msg::SceneRole> knownPerson(Practice& practice, int64_t rid);  // also a player who is offline
std::optional<msg::SceneRole> personNamed(Practice& practice, const std::string& name);  // of those in the game, and of those who talk
bool isSomebody(int64_t rid);  // one of the server's people, no player
bool areInOneGuild(const msg::SceneRole& one, const msg::SceneRole& other);

// Fills in what messages about a player have in common, as far as this one has it.
void introduce(auto& message, const auto& who) {
    if constexpr (requires { message.set_rid(1); }) message.set_rid(who.rid());
    if constexpr (requires { message.set_srv_id(""); }) message.set_srv_id(who.srv_id());
    message.set_name(who.name());
    if constexpr (requires { message.set_lev(1); }) message.set_lev(who.lev());
    message.set_career(who.career());
    if constexpr (requires { message.set_career_sub(1); }) message.set_career_sub(who.career_sub());
    if constexpr (requires { message.set_face_id(1); }) message.set_face_id(who.face_id());
    if constexpr (requires { message.set_power(1); }) message.set_power(who.power());
}

int clothOf(Practice& practice, int career);  // one of the career's fashions, 0 for the usual one
int mountOf(Practice& practice);  // 0 where the table has none
