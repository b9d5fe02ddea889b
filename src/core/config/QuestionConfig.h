// The guessing quiz: its questions by their ids, and how it goes.
#pragma once

#include "engine/base/Value.h"

class QuestionConfig {
public:
    static const Value& getQuestion2(int bid);  // `ques` and its `answer`s; nothing for an unknown one
    static const Value& getMisc();  // `publicQuesNum`, `quesTimeout`, `openLev`, `cardRate`, `timeRateMsg`
};
