// The quests of a role. Features tell them what it does.
#pragma once

#include "practice/Practice.h"

namespace Tasks {
void slain(Practice::Player& player, int monsterBid);
bool wantsSlain(Practice::Player& player, int monsterBid);
void collected(Practice::Player& player, int elemBid);
void passed(Practice::Player& player, int dungBid);
void used(Practice::Player& player, int itemBid, int count = 1);
enum Deed { Duel = 168 };  // rows of the table taskCode that ask for no more than that
void did(Practice::Player& player, Deed deed);
void restart(Practice::Player& player);  // forgets them all and begins anew
bool wants(Practice::Player& player, int itemBid);  // to be used, here and now
int mainQuest(Practice::Player& player);  // that the role works on, or may accept
void give(Practice::Player& player, int taskBid);  // to be accepted
}
