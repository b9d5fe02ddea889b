// The mount that the own role has, and how it gets on and off. Whether it rides shows in its looks.
#pragma once

#include "core/scene/Services.h"
#include "core/system/Session.h"

namespace msg { class s12601; }

class RideController final : public Ctrl<RideController>, public RideService {
public:
    RideController();

    struct RideInfo { int stage = 0, lev = 0; int64_t exp = 0; int bid = 0; int64_t power = 0; };
    RideInfo rideInfo;

    void c12601();
    void c12602() override;                                  // gets on
    void c12603() override;                                  // and off

private:
    void s12601(const msg::s12601& d);
};
