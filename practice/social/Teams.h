// The teams of the practice server. Its people lead some, apply to those of players, accept invitations, and go along into the dungeons.
#pragma once

#include <functional>
#include <set>

#include "chat.pb.h"
#include "practice/Practice.h"

namespace Teams {
std::set<int64_t> of(Practice::Player& player);  // who is in its team, itself too; nobody when it has none
bool isIn(Practice::Player& player);
void leave(Practice::Player& player);
std::string invite(
    Practice::Player& player, int64_t rid);  // into its team, of which it founds one if need be; gives the reason if that can't be
bool isLedBy(Practice::Player& player);
// Asks all members, the leader too, whether they are ready for the peak duel, and goes on once they are.
void askForDuel(Practice::Player& leader, std::function<void()> then);
// The line with which one of the server's own people calls for members of about that level.
msg::ChatSaid callForMembers(Practice& practice, int lev);
}
