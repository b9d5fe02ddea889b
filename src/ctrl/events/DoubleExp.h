// Hours of the day in which beasts bring more experience.
#pragma once

#include <optional>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class DoubleExp final : public Ctrl<DoubleExp> {
public:
    DoubleExp();

    std::optional<msg::s12511> _doubleExp;
    void c12511(int id);
    void doubleExpRedpoint();  // the page was seen
};
