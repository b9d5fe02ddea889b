// What the practice server writes into the chat.
#pragma once

#include <initializer_list>
#include <string>

#include "chat.pb.h"
#include "practice/People.h"

msg::ChatSaid saidBy(const msg::SceneRole& who, int channel = 0);  // nothing said yet
void sayInPrivate(Practice::Player& player, const msg::SceneRole& from, std::string_view text);  // with faces in it: "#001"
msg::ChatPart partOf(int type, const std::string& text, std::initializer_list<std::string> args = {});  // a GameConfig::ChatEvent
