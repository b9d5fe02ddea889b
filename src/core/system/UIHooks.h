// What windows ask of the features above them, and tell them.
#pragma once

#include <string_view>

#include "core/system/Hook.h"

struct UIHooks {
    // Plays a sound of the interface by its id ("ui_open").
    static inline Hook<void(std::string_view sound)> playSound;

    // Feature unlocks: whether the feature behind a control of a window is open; locks or hides all such controls of an
    // open window; a window has closed, so where nothing else is in the way a waiting unlock may show.
    static inline Hook<bool(std::string_view module, std::string_view control)> isFeatureOpen{true};
    static inline Hook<void(std::string_view module)> lockFeatures;
    static inline Hook<void()> showNextUnlock;

    // A window was opened by its id: for the play guide's triggers, and then for the quick tips.
    static inline Hook<void(int uiId)> triggerGuide;
    static inline Hook<void(int uiId)> settleQuickTips;
};
