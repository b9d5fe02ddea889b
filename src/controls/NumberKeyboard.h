// The keys on which a player types a number of the game, such as a count or a price. They stand beside the field that they
// fill, and close with the player's OK or a tap beside them.
//
//     NumberKeyboard::show(field, {.max = 99, .changed = [this](int value) { setCount(value); }});
#pragma once

#include <climits>

#include "core/pop/UIer.h"

class NumberKeyboard final : public UIer {
public:
    struct Options {
        int max = INT_MAX;
        std::string maxTips = {};  // said when a key would pass it
        std::function<void(int value)> changed = {};  // with every key; 0 when it is cleared
    };
    static void show(const Node& field, Options options);
    explicit NumberKeyboard(Options options);

private:
    void type(int64_t value);
    Options options_;
    int value_ = 0;
};
