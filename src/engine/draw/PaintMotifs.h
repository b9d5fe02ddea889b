// The library of painted motifs: what an item, a skill or a badge shows.
#pragma once

#include <string_view>

#include "engine/draw/Paint.h"

namespace art {

// Draws a motif of the library in a box of 80 x 80 times the place's scale, its middle at the place's point.
void paintMotif(Canvas& canvas, std::string_view motif, const Place& place, Color tint = {90, 150, 220});

// The motif that a word in a file name asks for ("yuanbao" an ingot); empty for none.
std::string_view motifOfName(std::string_view name);

// Some motif of a kind, the same for the same number.
enum class MotifKind { Treasure, Gear, Skill, Rune };
std::string_view motifOfNumber(MotifKind kind, uint32_t number);
Color tintOfNumber(uint32_t number);

// A face for the chat.
Bitmap paintSmiley(int size, uint32_t id, int frame);

}  // namespace art
