// The hero trial: its countdown and the way out. Nothing but the server leads there.
#pragma once

#include "core/system/Session.h"
#include "herotest.pb.h"

class HeroTestController final : public Ctrl<HeroTestController> {
public:
    HeroTestController();
    void c13103();  // leaves
};
