// The dragon vein: its steps in their order, and what each stage grants besides.
#pragma once

#include "engine/base/Value.h"

class DragonVeinConfig {
public:
    // The step that leads there, and the one after it, whatever its stage. Nothing where there is none.
    static const Value& getUpLvCnf(int vein, int stage, int lev);
    static const Value& getNextConf(int vein, int stage, int lev);
    // What a stage grants while the vein stands there, and the one after it. Before the activation the latter is the first.
    static const Value& getStageAdd(int vein, int stage);
    static const Value& getNextStageAdd(int vein, int stage);
};
