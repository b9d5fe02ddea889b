// The timed activities of the practice server. Each has its turn within two hours: a row in activity.cpp.
#pragma once

#include "practice/Practice.h"

template <class T> T given(std::string_view text) { return static_cast<const T&>(*Answers::messages(text).at(0)); }  // of one message

inline constexpr int kQuizActivity = 213, kPeakActivity = 207, kDuelActivity = 214, kRealmsActivity = 209;

bool isRunning(const Practice& practice, int activity);  // a GameConfig::ActivityIconId
int64_t beginOf(const Practice& practice, int activity);  // of the running one, or the next
int64_t nextBeginOf(const Practice& practice, int activity);  // also while one is running
int64_t endOf(const Practice& practice, int activity);  // of the running one, or the last
int64_t nextEndOf(const Practice& practice, int activity);  // of the running one, or the next
bool beginActivity(Practice& practice, int activity, int secondsAgo = 0);  // now, for its usual time; false: it has none
