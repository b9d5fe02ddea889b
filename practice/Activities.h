// The timed activities of the practice server. Each runs for some minutes of every quarter of an hour: a row in activity.cpp.
#pragma once

#include "practice/Practice.h"

bool isRunning(const Practice& practice, int activity);      // a GameConfig::ActivityIconId
