/*
 * Keeps a number within a range and works the controls that change it. Held buttons, typed numbers
 * and taps that are not refused go through change, which calls `changed_` only if the value
 * differs after clamping. The owner's setValue and setRange make no such call. Without its three
 * controls the object still keeps its number, but shows nothing.
 */
#include "controls/CountPicker.h"

#include <algorithm>

#include "controls/ButtonLongPressTools.h"
#include "controls/NumberKeyboard.h"
#include "core/message/Message.h"
#include "engine/base/Logger.h"
#include "engine/ui/Button.h"

namespace {
constexpr double kHold = .4, kPause = .06;  // seconds until it goes on by itself, and between two steps then
}

CountPicker::CountPicker(Node& part, std::function<void()> changed)
    : part_(&part),
      minus_(part.find<Button>("Button_Jian")),
      plus_(part.find<Button>("Button_Jia")),
      text_(part.find<Label>("Text_ShuLiang")),
      changed_(std::move(changed)) {
    if (!minus_ || !plus_ || !text_) {
        Logger::error("no Button_Jian, Button_Jia and Text_ShuLiang in", part.name());
        part_ = nullptr;
        return;
    }
    work(minus_, -1);
    work(plus_, 1);
    if (Node* field = part.find("Image_ShuLiang"))
        field->onTap([self = Weak<CountPicker>(this)] {
            if (self && self->part_)
                NumberKeyboard::show(*self->part_, {.max = self->most_, .maxTips = self->limitTips_, .changed = [self](int typed) {
                                                        if (self) self->change(typed);
                                                    }});
        });
    show();
}

void CountPicker::work(Button* button, int step) {
    // For a held button: at the end of the range the clamp in change stops it, without a refusal
    // at each step.
    const auto go = [self = Weak<CountPicker>(this), step] {
        if (self) self->change(self->value_ + step);
    };
    // For a single tap: with 10 as the most and the value at 10, plus wants 11, and `refused_` is
    // told 11. If none is set, the clamp leaves 10 and `changed_` is not called.
    const auto tap = [self = Weak<CountPicker>(this), step] {
        if (!self) return;
        const int wanted = self->value_ + step;
        if (self->refused_ && (wanted < self->least_ || wanted > self->most_)) self->refused_(wanted);
        else self->change(wanted);
    };
    ButtonLongPressTools::addLongPressEvent(*button, kPause, go, kHold, tap);
}

void CountPicker::change(int value) {
    const int former = value_;
    setValue(value);
    if (value_ != former && changed_) changed_();
}

void CountPicker::setLimitTips(std::string text) {
    limitTips_ = std::move(text);
    // Takes the same place as onRefusal, so the later of the two calls counts.
    refused_ = [this](int) { Message::showMsg(limitTips_); };
}

void CountPicker::setValue(int value) {
    value_ = std::clamp(value, least_, most_);
    show();
}

void CountPicker::setRange(int least, int most) {
    least_ = least;
    // std::clamp needs a most that is not below the least: a range of 1 to 0 becomes 1 to 1.
    most_ = std::max(least, most);
    setValue(value_);
}

void CountPicker::show() {
    // The constructor empties `part_` when a control is missing; the pointers below may then be
    // null.
    if (!part_) return;
    text_->setText(textOf_ ? textOf_(value_) : std::to_string(value_));
    minus_->setGrey(value_ <= least_);
    plus_->setGrey(value_ >= most_);
}
