// Who is married on the practice server, and its weddings. One of the server's own people may be the partner, of whom nothing is
// kept: then what the couple has stands with the player.
//
//     if (const auto partner = Marriages::partner(player)) player.say(partner->name());
#pragma once

#include <optional>

#include "marry.pb.h"
#include "practice/People.h"
#include "role.pb.h"

class RoleRecord;

namespace Marriages {

std::optional<msg::SceneRole> partner(Practice::Player& player);  // also one who is offline; nothing for a single role
Practice::Player* partnerHere(Practice::Player& player);  // who plays the partner now; nothing for one of the server's people
void marry(Practice& practice, int64_t one, int64_t other, int grade);  // one of them a player; also for a higher grade
void begin(Practice::Player& player, RoleRecord& role, const msg::SceneRole& with);  // of a new role that is married already
void part(Practice::Player& player);
void tell(Practice::Player& player);  // its client, what has changed
msg::MarryRole describe(const msg::SceneRole& who);
void dress(Practice& practice, msg::SceneRole& somebody);  // with the name of the player whom one of the server's people has married

}  // namespace Marriages

// What a couple shares (couple.cpp).
namespace Couples {

void begin(Practice::Player& player, RoleRecord& role);  // of a new role that is married already
void changed(Practice::Player& player);  // it has a spouse now, or none
void part(Practice& practice, int64_t rid);  // what ends with the marriage
int runsBought(Practice::Player& player);  // today, by both, for their dungeon
void tellRuns(Practice::Player& player);  // of their dungeon, after some were used
void hideBaby(Practice::Player& player);  // a pet walks beside the player instead
msg::HeartLocket lockOf(Practice::Player& player, const msg::SceneRole& who);  // as the player sees somebody's

}  // namespace Couples

namespace Weddings {

const msg::KeptWedding* of(Practice& practice, int64_t rid);  // that this role has booked
void cancel(Practice& practice, int64_t rid);

}  // namespace Weddings
