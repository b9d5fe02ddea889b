// The guilds of the practice server. Its people lead five of them; roles join these or found their own, and people come there, too.
#pragma once

#include "faction.pb.h"
#include "practice/People.h"
#include "practice/Practice.h"

namespace Guilds {
msg::KeptGuilds& all(Practice& practice);
msg::KeptGuild* find(Practice& practice, int64_t gid);  // nothing for an unknown one
msg::KeptGuild* of(Practice::Player& player);  // nothing while the role is in none
msg::GuildMember* member(msg::KeptGuild& guild, int64_t rid);  // nothing for others
int64_t leader(Practice& practice, int64_t gid);  // 0 for an unknown guild
void join(Practice& practice, msg::KeptGuild& guild, const msg::SceneRole& who);
void tell(Practice& practice, const msg::KeptGuild& guild, const google::protobuf::Message& message);  // all members who play
void note(Practice& practice, msg::KeptGuild& guild, const std::string& what);  // in its history
bool may(Practice::Player& player, std::string_view right);  // a row of `authority` in the table guildValue
void earn(Practice::Player& player, int contrib);  // for what the role does for its guild: its weekly contribution, and the fund
bool isSilenced(Practice::Player& player);  // in the guild's channel
void dress(Practice& practice, msg::SceneRole& somebody);  // in the guild that one of the server's people has joined
msg::SceneRole fellow(
    Practice& practice, const msg::KeptGuild& guild, int number);  // one of the server's people in it; any of them where there is none
}  // namespace Guilds
