/*
 * Opens window 38 through UIManager and hands it this tip.
 */
#include "core/skill/SkillTip.h"

#include "core/pop/UIManager.h"

void SkillTip::show() const {
    constexpr int kWindow = 38;
    UIManager::loadUILayer(kWindow, *this);
}
