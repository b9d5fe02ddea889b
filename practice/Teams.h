// The teams of the practice server. Its people lead some, apply to those of players, accept invitations, and go along into the dungeons.
#pragma once

#include "chat.pb.h"
#include "practice/Practice.h"

namespace Teams {
bool isIn(Practice::Player& player);
// The line with which one of the server's own people calls for members of about that level.
msg::ChatSaid callForMembers(Practice& practice, int lev);
}
