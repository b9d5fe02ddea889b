// What the career windows show of a turn, from its row in the table `career`.
#pragma once

#include "core/pop/UIer.h"
#include "engine/base/Value.h"

constexpr int kCareerWindow = 318;

// The figure of that turn, before turning light.
void showCareerFigure(Node& panel, const Value& turn);
// In the layout's controls: the names from the turn before to this one, and what the role gains.
void showCareer(UIer& window, int turn);
