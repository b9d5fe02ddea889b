// A draw for points. EVENT_LUCKY_TREASURE_UPDATE brings msg::s13672; EVENT_LUCKY_TREASURE_FAIL.
#pragma once

#include <optional>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class LuckyTreasure final : public Ctrl<LuckyTreasure> {
public:
    LuckyTreasure();

    std::optional<msg::s13671> _luckyTreasure;
    void c13671(int id);
    void c13672(int id);  // draws
};
