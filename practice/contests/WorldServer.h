// The world server of the practice server: the islands, whose bosses live by the rules of the ridge, and the capitals of the other
// servers. Each of these is a copy of the own one, below 0, that lives like it, and whose people defend their elixirs.
#pragma once

#include "boss.pb.h"
#include "practice/world/Land.h"

namespace WorldServer {
bool isIsland(int map);
const Value& rowOf(int monBid);  // what an island's boss drops: `show`; nothing for other monsters
void tellBoss(Practice& practice, int monBid, const msg::BossStatus& state);
void report(Practice& practice, const msg::DropReport& drop);  // what was found there

std::string serverAt(const Place& place);  // that has such a capital; "": the own one
void slain(Practice::Player& player, bool isPerson);  // by a visitor, in another server's capital
bool mayCollect(Practice::Player& player, int thing);  // else it is told why not
void collected(Practice::Player& player, int thing);
}  // namespace WorldServer
