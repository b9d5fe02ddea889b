// The field bosses of the practice server. They fall to its players and to its own people, and return some minutes later.
#pragma once

#include "boss.pb.h"
#include "practice/world/Land.h"

namespace Bosses {
bool isBoss(int monBid, int map);  // it stands on that map, and returns there
bool isAlive(Practice& practice, int monBid);
void fall(Practice& practice, int monBid, const msg::SceneRole& killer);
void bringBack(Practice& practice, int monBid);
msg::BossStatus& stateOf(Practice& practice, int monBid);
void follow(Practice::Player& player, int monBid, bool isCare);

bool isClosed(int map);  // a boss map where nobody walks or flies to: the server lets roles in
bool goTo(Practice::Player& player, int map);  // into such a map; false: it was told why not
void leave(Practice::Player& player);  // to where it came from
Place wayBack(
    Practice::Player& player);  // out of a closed map, a dungeon or a guild's field to where the role came from; elsewhere it is where it stands
bool costsKill(int monBid);  // one of those that a day allows
bool mayHurt(Practice::Player& player, int monBid);  // not when the day's kills are used up
void slain(Practice::Player& player, const Land::Beast& beast);  // a boss or another
bool mayCollect(Practice::Player& player);  // else it is told why not
void collected(Practice::Player& player);

std::string payForPrivate(Practice::Player& player);  // why the role may not fight a private boss; nothing: it may, and has paid
std::vector<int> dropsOfPrivate(Practice::Player& player, int monBid);  // nothing for others
}
