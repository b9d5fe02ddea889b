// The play guide: whether one runs, what it allows, and what it is told. Guides themselves are set by the feature
// that runs them, and end with it.
#pragma once

#include <functional>
#include <string_view>

#include "core/config/Hooks.h"
#include "engine/base/Owner.h"

class GuideManager {
public:
    struct Guide {  // what a running guide answers and hears
        std::function<bool(int uiId)> canShow = {};
        std::function<void(std::string_view module)> windowOpened = {};
        std::function<void(std::string_view control)> pressed = {};
        std::function<void()> ended = {};  // ended from outside, by `end`
    };
    static void start(const Owner& owner, Guide guide);
    static void end();  // tells EVENT_GUIDE_END, too
    static bool isGuideStart();
    static bool canShowUILayer(int uiId);
    static void doAction(std::string_view module);
    static void nextGuide(std::string_view control);
    static inline bool OpenPrint = false;  // for developers: what a guide is told goes into the log

    // Whether the role has been through a guide; provided by the feature that runs them.
    static inline Hook<bool(int guideId)> checkGuildComplete{false};  // by GameGuideController
};
