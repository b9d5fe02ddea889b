// Who is whose friend on the practice server. Its own people apply soon after level 10, and now and then write.
#pragma once

#include "friends.pb.h"
#include "practice/People.h"

namespace Friends {

std::vector<int64_t> of(Practice::Player& player);
bool areFriends(Practice& practice, int64_t one, int64_t other);  // one of them a player
bool isBlack(Practice& practice, int64_t rid, int64_t by);  // whether `by` wants to hear nothing of `rid`
bool isOnline(Practice& practice, int64_t rid);  // some of the server's own people never are
int intimacy(Practice::Player& player, int64_t rid);  // 0 with others than friends
void addIntimacy(Practice::Player& player, int64_t rid, int points);  // of friends, on both sides
void talked(Practice& practice, int64_t one, int64_t other);  // each is among the other's contacts
void killedBy(Practice::Player& player, const msg::SceneRole& killer);  // an enemy from now on
// A line for somebody who is offline; it comes with the friends. False: they are none.
bool keepLine(Practice& practice, int64_t from, int64_t to, const msg::ChatSaid& said);

}  // namespace Friends
