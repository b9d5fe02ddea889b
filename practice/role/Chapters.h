// The skill chapters of the practice server. They end with their main quests; those beyond the main line as the role rises.
#pragma once

#include <vector>

#include "practice/Practice.h"

int finishedChapters(Practice::Player& player);  // of the main line: each brings a scripture
std::vector<int> skillsOfChapters(Practice::Player& player);  // that the finished ones have taught
