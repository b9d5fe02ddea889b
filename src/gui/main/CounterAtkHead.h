// The head of a player who has attacked the own role: a tap strikes back. One after the other, the newest first, for a
// minute each.
#pragma once

#include "core/pop/UIer.h"
#include "ctrl/world/SceneController.h"

class CounterAtkHead final : public UIer {
public:
    CounterAtkHead();
    void showNext();  // closes itself after the last one
    static void forgetAll();  // they count as handled

private:
    void strikeBack();
    void handled();
    SceneController::Attacker shown_;
    Timer next_;
};
