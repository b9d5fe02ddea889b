/*
 * Fills the bar to 100 over the given seconds, then removes it from its parent.
 */
#include "core/skill/SkillProgress.h"

#include "engine/node/Action.h"

SkillProgress::SkillProgress(double seconds) : ProgressBar("UIImages/main_role_blood_red.png", "UIImages/main_role_blood_under.png") {
    setSize(90, 10);
    setPercent(100, seconds);
    run(Act::sequence(Act::delay(seconds), Act::remove()));
}
