// Mails of the practice server. They reach players who are offline, too, and none that still holds something gets lost.
//
//     Mails::send(practice, rid, "排行奖励", "恭喜您名列第一！", {{.bid = 23200, .num = 5}});
#pragma once

#include <string>
#include <vector>

#include "bag.pb.h"
#include "core/item/Reward.h"
#include "practice/Practice.h"

namespace Mails {
void send(Practice& practice, int64_t rid, const std::string& title, const std::string& text, const std::vector<Reward>& rewards = {},
    const std::string& from = "系统");
void keep(Practice::Player& player, const std::vector<msg::BagItem>& items);  // as they are, until the player has room for them
}  // namespace Mails
