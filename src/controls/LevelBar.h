// A level and the experience in it: a bar with "120/500", which at the last level is full and says "MAX". A page tells the state
// when it opens and after each change. Where it gives a pace, the bar runs there from the state before, through the levels between.
//
//     LevelBar level_{*this, {.need = [](int lev) { return PetConfig::getLevel(lev)["expMax"].toInt64(); }}};
//     ...
//     level_.show({.lev = pet.lev, .exp = pet.exp});
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/pop/UIer.h"

class LevelBar {
public:
    struct State {
        int64_t of = 0;  // whose it is, where a page has several: another one's shows at once
        int lev = 0;
        int64_t exp = 0;
    };
    // How the bar runs: so many per cent of a level in each step, or the whole way in so many seconds. None: it is there at once.
    struct Pace {
        double percent = 0, seconds = 0;
    };
    struct Parts {
        std::function<int64_t(int lev)> need;  // the experience that fills a level; 0: it is the last
        std::string bar = "Bar_exp", text = "Text_BaiFenBi";  // no text: it stands on the bar itself
        Pace pace = {};
        std::function<void(int lev)> level = {};  // writes the level, also those between
        std::function<void()> risen = {};  // at each level on the way,
        int flash = 0;  // and an effect at the end of the bar
    };
    LevelBar(UIer& page, Parts parts) : page_(page), parts_(std::move(parts)) {}

    // True: it is further than before.
    bool show(const State& state, bool atOnce = false);

private:
    double need(int lev) const { return static_cast<double>(parts_.need(lev)); }
    void stand();
    void run();
    void rise();
    void write();

    UIer& page_;
    const Parts parts_;
    State state_{.of = -1};
    int lev_ = 0;  // as shown, with the bar's per cent
    double percent_ = 0, gain_ = 0;  // gain_: experience in each tick, for a way that has its time
    Timer running_;
};
