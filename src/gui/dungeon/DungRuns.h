// The runs of the day, as the windows of dungeons show and use them, and the sweeps that take from them.
//
//     const DungRuns runs = DungRuns::of(20200);            // those that this dungeon takes from: its own, or its type's
//     getControl<RichText>("Text_Num").setText(runs.text());
//     if (runs.isLeft()) DungController::getInstance().c11100(20200);
#pragma once

#include <optional>
#include <string>

#include "ctrl/world/DungController.h"

struct DungRuns {
    int kind = 0, key = 0;  // as in DungeonRuns
    static DungRuns of(int dungeon);

    // Nothing until the server has told.
    std::optional<DungController::Runs> today() const { return DungController::getInstance().runsOf(kind, key); }
    std::string text() const;  // "1/3", with a red 0; "" until then
    // Whether there is one. If not, it offers more: always, or only where gold buys any, and else says that text of "dungeontips".
    bool isLeft(int refusal = 0) const;
    void offer() const;
};

// Asks whether to sweep a dungeon, with what that costs. `cells` must be free in the bag.
void askSweep(int dungeon, int fromUI, int cells = 3);
// Sweeps, for a window that has asked. False where a run, room in the bag or the price is missing: it leads the player there.
bool sweep(int dungeon, int cells = 3);
