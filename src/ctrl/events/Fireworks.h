// Fireworks: each that is lit brings one of the prizes.
#pragma once

#include <optional>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class Fireworks final : public Ctrl<Fireworks> {
public:
    Fireworks();

    std::optional<msg::s12513> _fireWorkInfo;
    static constexpr int kTenFireWorks = 1061;
    void c12513(int id);
    void c12514(int id);  // buys one, or kTenFireWorks
    void fireworkRedPoint();  // the page was seen
};
