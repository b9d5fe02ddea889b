/*
 * Keeps one button of a group selected. A tap and `focusOn` both end in `select`, which unmarks
 * the former button, marks the new one, plays the sound and then calls the handler. Buttons are
 * held weakly; one that is gone keeps its slot, so the indexes of the others stay.
 */
#include "controls/Tabber.h"

#include <algorithm>

#include "core/system/SoundController.h"
#include "engine/ui/Button.h"

namespace {

void mark(Node* node, bool selected) {
    if (auto* button = dynamic_cast<Button*>(node)) button->setSelected(selected);
}

int indexOf(const std::vector<Weak<Node>>& buttons, const Node* wanted) {
    // Without the test of `wanted`, no selection would match the slot of a button that is gone.
    const auto found = std::ranges::find_if(buttons, [&](const auto& b) { return wanted && b.get() == wanted; });
    return found == buttons.end() ? -1 : static_cast<int>(found - buttons.begin());
}

}  // namespace

int Tabber::curIndex() const { return indexOf(buttons_, curBtn()); }

void Tabber::addBtn(Node& button) {
    if (indexOf(buttons_, &button) >= 0) return;
    buttons_.push_back(&button);
    if (auto* typed = dynamic_cast<Button*>(&button); typed && !playSoundId.empty()) typed->setSilent(true);
    // The button may outlive the group, hence the weak `self`.
    button.onTap([self = Weak<Tabber>(this), &button] {
        if (self && (self->repeats_ || self->curBtn() != &button)) self->select(button);
    });
}

void Tabber::clear() {
    buttons_.clear();
    selected_ = nullptr;
}

void Tabber::focusOn(Node& button) {
    addBtn(button);
    select(button);
}

void Tabber::focusOn(int index) {
    if (index >= 0 && index < static_cast<int>(buttons_.size()) && buttons_[static_cast<size_t>(index)])
        select(*buttons_[static_cast<size_t>(index)]);
}

void Tabber::clearFocus() {
    mark(curBtn(), false);
    selected_ = nullptr;
}

void Tabber::select(Node& button) {
    clearFocus();
    // Set before the handler runs, so `curBtn` is already the new one there.
    selected_ = &button;
    mark(&button, true);
    if (!playSoundId.empty()) SoundController::getInstance().playSoundById(playSoundId);
    const Handler handler = handler_;  // a copy: the handler may end the group
    if (handler) handler(button, curIndex());
}
