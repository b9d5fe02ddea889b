// The corps of the peak duel on the practice server, three players each. The server's own people have many; they take in and invite
// players, and join theirs.
#pragma once

#include "core/config/ContestConfig.h"
#include "practice/Practice.h"
#include "topduel.pb.h"

namespace Corps {

inline constexpr ContestConfig kContest{"kfArena"};

msg::KeptCorps* find(Practice& practice, int64_t id);  // nothing for an unknown one
msg::KeptCorps* of(Practice& practice, int64_t rid);  // nothing for who is in none
msg::KeptDuel& seasonOf(Practice::Player& player);  // a new one begins empty
msg::s12220 recordOf(Practice::Player& player);
const msg::KeptCorps& rival(Practice& practice, int64_t scores);  // of the server's people, and about as good
std::string serverOf(const msg::KeptCorps& corps);
void tell(Practice& practice, const msg::KeptCorps& corps);  // the record, to all members who play

}  // namespace Corps
