// What is told about a skill of a mount, a pet and their like when it is touched, and when it unlocks.
//
//     SkillTip{.skillBid = bid, .skillType = SkillTip::Wing}.show();
//
// Mounts, wings, pets and dan souls provide what they know of their skills:
//
//     Hooks::wingSkill.provide(*this, [this](int bid) { return SkillUnlock{.lev = unlockLev(bid), .isDone = unlockLev(bid) <= lev}; });
#pragma once

#include "core/config/Hooks.h"

struct SkillUnlock {
    int stage = 1, lev = 1;
    bool isDone = false;
};

namespace Hooks {
inline Hook<SkillUnlock(int bid)> mountSkill{{}};  // by RideController
inline Hook<SkillUnlock(int bid)> wingSkill{{}};  // by WingController
inline Hook<SkillUnlock(int bid)> danSoulSkill{{}};  // by DanSoulController
inline Hook<bool(int petBid, int bid)> hasPetSkill{false};  // by PetController
}

struct SkillTip {
    int skillBid = 0;
    enum Type { None = 0, Mount = 1, Wing = 2, Pet = 3, Stage = 4, DanSoul = 5 };
    int skillType = None;  // None: nothing is said of unlocking
    bool showLev = false;  // the skill's level in place of its cool-down
    int petBid = 0, lockStage = 0;  // Pet: whose skill, and from which stage on
    int curStage = 0, unLockStage = 0;  // Stage: that of the owner, and that of the skill

    void show() const;
};
