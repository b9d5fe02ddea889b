// Who is married on the practice server. One of its own people may be the partner, of whom nothing is kept: then what the couple
// has stands with the player.
//
//     if (const auto partner = Marriages::partner(player)) toast(player, partner->name());
#pragma once

#include <optional>

#include "marry.pb.h"
#include "practice/People.h"

namespace Marriages {

int64_t partnerOf(Practice& practice, int64_t rid);          // 0: single
std::optional<msg::SceneRole> partner(Practice::Player& player);             // also one who is offline
Practice::Player* partnerHere(Practice::Player& player);     // who plays the partner now; nothing for one of the server's people
void marry(Practice& practice, int64_t one, int64_t other, int grade);       // one of them a player; also for a higher grade
void part(Practice::Player& player);
void tell(Practice::Player& player);                         // its client, what has changed

}  // namespace Marriages
