// The skill chapters of the practice server. Until there are quests, they are finished as the role rises.
#pragma once

#include <vector>

#include "practice/Practice.h"

std::vector<int> skillsOfChapters(Practice::Player& player);              // that the finished ones have taught
