/*
 * Ties a field and its button to a panel with a list. A tap on either opens or closes the panel,
 * whose own visibility is the only state; a tap on a cell closes it, writes the choice into the
 * field and reports the value. Filling the menu reports nothing: the show for a table writes the
 * first choice into the field and returns its value for the caller to use.
 */
#include "controls/DropMenu.h"

#include <algorithm>

namespace {

constexpr size_t kMostSeen = 6;

}  // namespace

// The window, the part and the sample cell are kept by reference and have to outlive the menu.
DropMenu::DropMenu(UIer& window, Node& part, const Names& names, const Node& cell, std::function<void(int)> chosen)
    : window_(window), part_(part), names_(names), cell_(cell), chosen_(std::move(chosen)) {
    for (const char* control : {names_.field, names_.button})
        window_.setControlTouch(window_.getControl(part_, control), [this] { open(!window_.getControl(part_, names_.back).isVisible()); });
}

void DropMenu::write(Node& below, const char* label, const Choice& choice) {
    auto& text = window_.getControl<Label>(below, label);
    text.setText(choice.text);
    if (choice.color) text.setTextColor(*choice.color);
}

void DropMenu::open(bool isOpen) {
    // Called while the panel is still as it was, so choices that are filled in here are there when
    // it opens.
    if (isOpen && opens) opens();
    window_.getControl(part_, names_.back).setVisible(isOpen);
    window_.getControl(part_, names_.button).setFlipped(false, isOpen);
}

void DropMenu::show(std::vector<Choice> choices) {
    auto& list = window_.getControl<ListView>(part_, names_.list);
    list.fill(cell_, choices, [this](Node& cell, const Choice& choice) {
        write(cell, "TextDesc", choice);
        window_.setControlTouch(cell, [this, choice] {
            // `chosen_` comes last, so that a text it writes into the field is not overwritten.
            open(false);
            setText(choice);
            chosen_(choice.value);
        });
    });
    constexpr float kBorders = 12;
    // Six rows at most add to the height. With cells 30 high and a margin of 2, 3 choices give 3 *
    // 32 + 12 = 108, and 9 give 6 * 32 + 12 = 204.
    window_.getControl(part_, names_.back)
        .setHeight(static_cast<float>(std::min(choices.size(), kMostSeen)) * (cell_.size().height + list.margin()) + kBorders);
}

int DropMenu::show(const Value& entries, First chosen) {
    std::vector<Choice> choices;
    for (const Value& entry : entries.items()) choices.push_back({entry["index"].toInt(), entry["val"].text()});
    // An empty table leaves the former choices and the field's text as they are.
    if (choices.empty()) return 0;
    // A copy, since `choices` is moved away before the value is returned.
    const Choice first = chosen == FirstOf ? choices.front() : choices.back();
    setText(first.text);
    show(std::move(choices));
    return first.value;
}
