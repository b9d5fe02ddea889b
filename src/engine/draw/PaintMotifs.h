// The library of painted motifs: what an item, a skill or a badge shows.
#pragma once

#include <string_view>

#include "engine/draw/Paint.h"

namespace art {

// Draws a motif of the library in a box of 80 x 80 times the place's scale, its middle at the place's point.
// `dyed`: the tint also colours what has a colour by nature, such as a key.
void paintMotif(Canvas& canvas, std::string_view motif, const Place& place, Color tint = {90, 150, 220}, bool dyed = false);

// The motif that a file name asks for, by its own name ("sword_3") or a word in it ("yuanbao" an ingot); empty for none.
std::string_view motifOfName(std::string_view name);

// Some motif of a kind, the same for the same number.
enum class MotifKind { Treasure, Gear, Skill, BladeSkill, SpellSkill, Rune };
std::string_view motifOfNumber(MotifKind kind, uint32_t number);
Color tintOfNumber(uint32_t number);
Color tintOfKind(uint32_t number);  // of the third sword, the fourth gem

// A face for the chat.
Bitmap paintSmiley(int size, uint32_t id, int frame);

}  // namespace art
