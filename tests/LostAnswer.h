// The connection breaks after a request and before its answer, and comes back.
//
//     loseAnswer(*this, [&] { tap("Button_ShengJi"); });
#pragma once

#include "tests/Game.h"

void loseAnswer(Game& game, const auto& act) {
    game.practice.silent = true;
    act();
    game.run(0.2);
    game.practice.cut();
    game.practice.silent = false;
    game.run(10);
}
