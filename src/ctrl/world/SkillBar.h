// The skill bar of the main screen, as the controllers use it. Nothing before the main screen stands.
#pragma once

#include <optional>
#include <string>

#include "core/config/Hooks.h"
#include "core/config/SkillConfig.h"
#include "core/system/Service.h"
#include "engine/node/Node.h"

// Whether the own role has strength left for a boss of that bid: one in the field, one on the world server's islands.
namespace Hooks {
inline Hook<bool(int bid)> isCanAttackBoss{true};  // by BossController
inline Hook<bool(int bid)> isCanAttackIslandBoss{true};  // by WorldServerController
}

class SkillBar : public Service<SkillBar> {  // by SkillShortcut
public:
    // The gate of every new cast, from its buttons and from automatic battle: refuses where nobody may fight.
    virtual void useSkill(int skillBid, bool nextSkill = false) = 0;  // nextSkill: it may go on a combo of its button
    virtual int commonAttackSkill() const = 0;  // the stroke in force: of the career, or of the transformed role
    // With skills of its own, unlike other looks.
    static bool isShape(int64_t monsterId) { return monsterId == 99980 || monsterId == 99982; }

    // Cool-downs belong to the skills, also to those that no button shows. With the skill's row the public cool-down
    // counts, too, and automatic battle casts the refused skill next: no plain query.
    virtual bool isCD(int skillBid, const SkillRow* skill = nullptr) = 0;
    virtual void showCD(int skillBid, int milliseconds, const SkillRow* cast = nullptr) = 0;  // cast: it starts the public one
    virtual void resetCDButton(int skillBid) = 0;  // ready at once

    virtual void setSkillPanelState(int state) = 0;  // 1 normal, 2 transformed
    virtual void clear() = 0;  // what its buttons have begun

    // "ButtonSkill3": where the button is on the screen, and the panel that holds it and its lock "SkillLock3".
    virtual std::optional<Vec2> getSkillBtnWPosition(const std::string& button) const = 0;
    virtual Node* getPanelBySkillBtn(const std::string& button) const = 0;
};
