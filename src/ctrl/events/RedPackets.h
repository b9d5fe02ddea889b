// Red packets from players who had something to celebrate. EVENT_DAILY_REDPACK_LIST brings msg::s13625; one that was opened shows in
// window 500, and comes as msg::s13626 with EVENT_DAILY_REDPACK_ITEM.
#pragma once

#include <cstdint>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class RedPackets final : public Ctrl<RedPackets> {
public:
    RedPackets();

    void c13625();
    void c13626(int64_t redId);  // opens it
    void c13627();  // whether one can be opened
};
