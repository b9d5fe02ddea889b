// What several servers do together on the practice server: the flower rank, and the people of other servers who take part in it and buy
// in the same shops.
#pragma once

#include "practice/People.h"

msg::SceneRole somebodyElsewhere(int number);  // as somebody(), on one of the servers
int flowerRankStage(const Practice& practice);  // 1 flowers count, 2 they do no more, 3 the places are final, 4 over
void countForFlowerRank(Practice& practice, int64_t rid, int charm);  // somebody got flowers
