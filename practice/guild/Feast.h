// The guild's feast, with its riddles.
#pragma once

#include "practice/Practice.h"

namespace Feast {
void said(Practice::Player& player, const std::string& text);  // to its guild: it may be an answer
}  // namespace Feast
