// The furniture of the windows: panels, plates, buttons, tabs, slots, bars and marks, all of one look.
#pragma once

#include "engine/draw/Paint.h"
#include "engine/draw/StandIn.h"

namespace art {

namespace palette {
constexpr Color NIGHT{13, 21, 35}, DUSK{24, 38, 58}, STEEL{58, 84, 112}, GOLD{222, 168, 78}, PALE_GOLD{255, 226, 160}, BRONZE{120, 78, 34};
constexpr Color JADE{46, 142, 122}, AMBER{214, 146, 44}, VERMILION{196, 54, 42}, AZURE{52, 112, 172}, PARCHMENT{238, 222, 186},
    ASH{108, 114, 126};
}  // namespace palette

// Grounds. They stretch as nine-slices.
StandIn paintWindow(int w, int h);  // a whole window: ink ground, double gold frame
StandIn paintPanel(int w, int h, Color ground, float opacity, Color line);  // a field inside a window
StandIn paintShade(int w, int h, Color ground, float opacity);  // a plate without a line, soft at its edge
StandIn paintFading(int w, int h, Color ground, bool bothEnds);  // a strip that fades out sideways
StandIn paintParchment(int w, int h);
StandIn paintTitle(int w, int h, Color ground);  // a plate for a heading
StandIn paintRow(int w, int h, Color ground, bool chosen);  // a line of a list
StandIn paintBanner(int w, int h, Color cloth);  // hangs from a rod

// Controls.
StandIn paintButton(int w, int h, Color color, bool pressed);
StandIn paintTab(int w, int h, bool chosen, bool upright);
StandIn paintRound(int w, int h, Color color, std::string_view sign);  // a round button with a sign on it
StandIn paintSlot(int w, int h, Color color, float strength);  // where an icon lies; strength colours the ground
StandIn paintMedallion(int w, int h, Color color);  // the same, round
StandIn paintChoice(int w, int h);  // glows around what is chosen; hollow
StandIn paintCheck(int w, int h, bool ticked);
StandIn paintTrough(int w, int h);  // a bar's ground and its filling
StandIn paintFilling(int w, int h, Color color);
StandIn paintBubble(int w, int h, bool tailAbove, Color ground);
StandIn paintSpeech(int w, int h, Color ground);

// Marks.
StandIn paintDot(int w, int h, Color color);
StandIn paintSign(int w, int h, std::string_view sign, Color color);  // a sign of its own: arrow, cross, letter, ...
StandIn paintStamp(int w, int h, Color color, std::string_view sign);
StandIn paintPlaque(int w, int h, Color color);  // behind what a word picture says
StandIn paintFlourish(int w, int h, Color color);
StandIn paintShadow(int w, int h);
StandIn paintWarning(int w, int h);  // a red haze at the screen's edges

// The outline of a sign in a box of 40 x 40 around the origin: "close", "plus", "minus", "left", "right", "up", "down",
// "?", "!", "check", "i", letters A to D and S, digits, "vs".
Path signPath(std::string_view sign);

}  // namespace art
