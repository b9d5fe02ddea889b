// What the guessing quiz asks of the server. Its window listens to the answers.
#pragma once

#include "core/system/Session.h"

class QuestionController final : public Ctrl<QuestionController> {
public:
    bool openGuessGm = false;  // for developers: the window votes by itself

    void c12565();  // the present question
    void c12566();  // what the role has won
    void c12568(int seq, int answer);  // chooses an answer, from 1, to the question of that number
};
