#include "core/skill/SkillTip.h"

#include "core/system/UIManager.h"

void SkillTip::show() const {
    constexpr int kWindow = 38;
    UIManager::loadUILayer(kWindow, *this);
}
