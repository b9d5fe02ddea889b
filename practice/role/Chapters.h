// The skill chapters of the practice server. They end with their main quests; those beyond the main line as the role rises.
#pragma once

#include <vector>

#include "practice/Practice.h"

std::vector<int> skillsOfChapters(Practice::Player& player);  // that the finished ones have taught
