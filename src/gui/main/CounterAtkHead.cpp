/*
 * Shows one attacker at a time out of SceneController's counterAtkList, where isCounterAtk marks
 * those that are done. A tap and the end of the time both mark the shown one and call showNext,
 * which looks for the next unmarked entry or removes the head.
 */
#include "gui/main/CounterAtkHead.h"

#include "core/system/ResPathManager.h"

namespace {

constexpr double kShown = 60;

}  // namespace

CounterAtkHead::CounterAtkHead() : UIer("BaseSystem.FanJiTouXiang") { setControlTouch("ButtonBg", &CounterAtkHead::strikeBack); }

void CounterAtkHead::showNext() {
    // Without this the timer of the former head would cut short the time of the next.
    TimerTool::remove(next_);
    const auto& attackers = SceneController::getInstance().counterAtkList;
    const auto next = std::ranges::find(attackers, false, &SceneController::Attacker::isCounterAtk);
    if (next == attackers.end()) return removeFromParent();
    shown_ = *next;
    getControl<Label>("Text_Ming").setText(shown_.name);
    ResPathManager::getRoleHead({.career = shown_.career, .isGarden = true, .imageHead = &getControl<Image>("Image_Icon")});
    // Marked first, as showNext would otherwise find the same attacker again.
    next_ = after(kShown, [this] { handled(), showNext(); });
}

void CounterAtkHead::handled() {
    for (auto& attacker : SceneController::getInstance().counterAtkList)
        if (attacker.rid == shown_.rid && attacker.srv_id == shown_.srv_id && !attacker.isCounterAtk) {
            attacker.isCounterAtk = true;
            return;
        }
}

void CounterAtkHead::strikeBack() {
    SceneController::getInstance().c10353(shown_.rid, shown_.srv_id);
    handled();
    showNext();
}

void CounterAtkHead::forgetAll() {
    for (auto& attacker : SceneController::getInstance().counterAtkList) attacker.isCounterAtk = true;
}
