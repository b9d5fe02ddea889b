/*
 * Builds a number digit by digit and hands it to the caller after every key. show() makes the
 * layer first and places it afterwards, because the position depends on the size of the keys.
 * Digits and the clearing key both go through type(), which keeps the limit.
 */
#include "controls/NumberKeyboard.h"

#include <algorithm>

#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "engine/base/Format.h"
#include "engine/node/Stage.h"

namespace {
constexpr float kGap = 12;
}

void NumberKeyboard::show(const Node& field, Options options) {
    Node* keys = UIManager::addTipLayer(std::make_unique<NumberKeyboard>(std::move(options)));
    if (!keys) return;
    // To the right of the field, or to its left where the screen ends.
    const float middle = field.size().height / 2, half = keys->size().width / 2 + kGap;
    // Both are middles of the keys, not edges: a field ending at 500 and keys 300 wide give 500 +
    // 150 + 12 = 662.
    const float right = field.toScreen({field.size().width, middle}).x + half, left = field.toScreen({0, middle}).x - half;
    const float y = field.toScreen({0, middle}).y, low = keys->size().height / 2;
    keys->setPosition(right + half <= Stage::size().width ? right : left, std::clamp(y, low, Stage::size().height - low));
}

NumberKeyboard::NumberKeyboard(Options options) : UIer("CommonUI.ShuZiJianPan"), options_(std::move(options)) {
    setDialog(0);
    for (int digit = 0; digit <= 9; ++digit)
        setControlTouch(fmt::format("Button_{}", digit), [this, digit] { type(int64_t{value_} * 10 + digit); });
    setControlTouch("Button_Qing", [this] { type(0); });
    setControlTouch("Button_Hao", &NumberKeyboard::close);
}

// Takes 64 bits, since ten times a large int would overflow before it is limited. With a max of
// 99, typing 5 after 12 gives 125, which becomes 99.
void NumberKeyboard::type(int64_t value) {
    if (value > options_.max && !options_.maxTips.empty()) Message::showMsg(options_.maxTips);
    value_ = static_cast<int>(std::min<int64_t>(value, options_.max));
    // Calls a copy, which lives on even if the callback closes the keyboard.
    if (const auto changed = options_.changed) changed(value_);
}
