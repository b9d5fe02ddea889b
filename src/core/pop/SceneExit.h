// How the player leaves scenes that have to be left deliberately. The main screen has the button, and asks first where leaving
// costs something; each feature says what leaves its own scenes:
//
//     SceneExit::define(*this, SceneMode::herotest, [this] { c13103(); });
#pragma once

#include <functional>

#include "core/config/Hooks.h"

class SceneExit {
public:
    static void define(const Owner& feature, int mode, std::function<void()> leave);  // a GameConfig::SceneMode
    static void leave(int mode);
    static void goElsewhere(std::function<void()> go);  // to another map at once, or from the underworld's when the player agrees
    static bool isAsking();  // the player still thinks about that
};

namespace Hooks {
inline Hook<int()> dungeonQuitMsg{0};  // by DungController; the notice that asks while the run goes on, 0: none
inline Hook<bool()> isFactionBossFought{false};  // by FactionController; until its kill is told
}  // namespace Hooks

// EVENT_DUNG_CLEAR: the run has ended; its row of the table of dungeons. EVENT_DUNG_SIDE_INFO brings a std::vector of the
// lines that change in the dungeon's panel on the left.
struct DungeonClear {
    bool isPass = false;
    Value config = {};
};
struct DungeonLine {
    int line = 0;
    std::vector<int64_t> val;
};
