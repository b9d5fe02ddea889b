/*
 * Shows a rise in power as one running count that further rises can extend. Each call of
 * showAction starts the sequence afresh from the number now on display, and only a sequence that
 * reaches its end removes the window.
 */
#include "gui/main/PowerChange.h"

#include "engine/node/Action.h"

namespace {

constexpr double kCount = 0.8, kStay = 1, kFade = 0.3;

}  // namespace

PowerChange::PowerChange(int64_t rise, int64_t from) : UIer("ZhanLiXiTong.ZhanLiBianHua"), from_(from), shown_(from), to_(from + rise) {
    bind({.bottom = 30});  // below the buttons of windows
    setOpacity(0);
    run(Act::fadeIn(0.15));
    showAction();
}

void PowerChange::sumNewPower(int64_t rise) {
    to_ += rise;
    showAction();
}

void PowerChange::showAction() {
    Node& panel = layout();
    // Cancels a fade already begun together with the removal behind it; the opacity then has to be
    // restored.
    panel.stopActions();
    panel.setOpacity(255);
    setText("Text_Zeng", fmt::format("+{}", to_ - from_));
    // Starting at shown_ avoids a jump: from 1000 to 1200, halfway progress shows 1100, and a
    // further 100 then counts from 1100 to 1300.
    auto count = Act::custom(kCount, [this, start = shown_](Node&, float progress) {
        shown_ = start + std::llround(static_cast<double>(to_ - start) * progress);
        setText("ZhanLi", std::to_string(shown_));
    });
    panel.run(Act::sequence(
        Act::ease(std::move(count), Ease::Out), Act::delay(kStay), Act::fadeOut(kFade), Act::call([this] { removeFromParent(); })));
}
