// The attribute medicines. A feature that has a kind of them tells by which condition they open and where their attributes count:
//
//     [[maybe_unused]] const bool feathers = Medicines::define(2, {RoleRecord::Wings, &WingConfig::getWingFeatherData, [](Practice::Player& player, int wing) {
//         return isActive(player, wing);
//     }});
#pragma once

#include <functional>

#include "practice/RoleRecord.h"

namespace Medicines {
struct Kind {
    RoleRecord::Source source;
    std::function<Value()> entries;
    std::function<bool(Practice::Player& player, int argument)> isMet;
};
bool define(int type, Kind kind);
}
