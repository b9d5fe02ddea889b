// Long work in slices: one slice in each step of the engine, so that the screen stays alive.
#pragma once

#include <functional>

#include "engine/base/Owner.h"

class Steps {
public:
    // Called in every step from the next one on, until it returns false or the owner ends.
    static void add(Owner& owner, std::function<bool()> step);
    static void run();  // the engine's, once a step
};
