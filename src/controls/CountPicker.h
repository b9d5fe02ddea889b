// A number between a minus and a plus that go on while they are held; a tap on it opens the keys to type another one. It works
// the controls of the layout part CommonUI.ShuLiang, and is a member of the window:
//
//     CountPicker count_{getControl("Picker"), [this] { showPrice(); }};
#pragma once

#include <functional>
#include <string>

#include "engine/node/Node.h"

class Button;
class Label;

class CountPicker final : public Owner {
public:
    explicit CountPicker(Node& part, std::function<void()> changed = nullptr);  // changed by the player

    int value() const { return value_; }
    void setValue(int value);  // without a call; kept within the range
    void setRange(int least, int most);
    // What happens when a tap goes beyond the range: `beyond` is the number that can't be had.
    void onRefusal(std::function<void(int beyond)> refused) { refused_ = std::move(refused); }
    void setLimitTips(std::string text);  // what it says then, to taps and keys
    void setTextOf(std::function<std::string(int value)> textOf) { textOf_ = std::move(textOf), show(); }  // in place of its digits

private:
    void work(Button* button, int step);
    void change(int value);
    void show();
    int value_ = 0, least_ = 0, most_ = 0;
    Weak<Node> part_;
    Button *minus_, *plus_;
    Label* text_;
    std::function<void()> changed_;
    std::function<void(int)> refused_;
    std::string limitTips_;
    std::function<std::string(int)> textOf_;
};
