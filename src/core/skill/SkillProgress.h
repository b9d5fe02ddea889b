// The bar over a figure that gathers force for a skill.
#pragma once

#include "engine/ui/Widgets.h"

class SkillProgress : public ProgressBar {
public:
    explicit SkillProgress(double seconds);  // fills over that time, then goes
    static std::unique_ptr<SkillProgress> create(double seconds) { return std::make_unique<SkillProgress>(seconds); }
};
