// Casts the own role's skills and plays what the server tells of all casts. So far there is one skill: the common attack.
#pragma once

#include "core/scene/Services.h"
#include "core/system/Session.h"

namespace msg { class s10408; }

class SkillController final : public Ctrl<SkillController>, public SkillService {
public:
    SkillController();
    static constexpr int kCommonAttack = 1;                  // a skill's bid

    // On the selection; out of its reach the role runs there first. False: it can't, or has no target.
    bool roleUseSkill(int skillId, bool isNext) override;
    void c10401(int skillId, const SceneObject& target);

private:
    void s10408(const msg::s10408& d);
};
