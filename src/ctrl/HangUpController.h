// Fights for the player. So far it only goes on with the attack on the target that the player has chosen, stroke after
// stroke, until the target is dead or the role walks away.
#pragma once

#include "core/scene/Services.h"
#include "core/system/Session.h"

class HangUpController final : public Ctrl<HangUpController>, public AutoBattle {
public:
    HangUpController() { provide(); }
    bool isCommonAttacking() const override { return static_cast<bool>(tick_); }
    void startAttack() override;
    void stopAttack() override { TimerTool::remove(tick_); }
    void checkCommonAttackStart(SceneObject& enemy) override;
    void changeHangUp();                                     // the player's button
    void setNextSkill(int bid) { nextSkill_ = bid; }         // for the next stroke, in place of the common attack

private:
    void commonAttack();
    int nextSkill_ = 0;
    Timer tick_;
};
