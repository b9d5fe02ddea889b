// Beasts drop more while this runs. The client has only a page that says so, with a dot until it was opened today.
#pragma once

#include "core/system/Session.h"

class DoubleDrops final : public Ctrl<DoubleDrops> {
public:
    DoubleDrops();
    void checkDropDoubleRed();  // also for the page, after it has marked the day's first opening
};
