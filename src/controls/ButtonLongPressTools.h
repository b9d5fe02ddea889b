// Buttons that go on while they are held.
#pragma once

#include <functional>

class Button;

class ButtonLongPressTools {
public:
    // A tap calls `tapped`. A finger that stays for `delay` seconds calls `held` instead, every `interval` seconds until it lifts.
    static void addLongPressEvent(Button& button, double interval, std::function<void()> held, double delay, std::function<void()> tapped);
};
