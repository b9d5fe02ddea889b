// Prayers for gold: what they can bring, and what their points buy. EVENT_ACT_PRAY_DRAW_RECORD, EVENT_ACT_PRAY_DRAW_ITEMGET and
// EVENT_ACT_PARY_DRAW_EXCHANGE bring msg::s14100, s14101 and s14103.
#pragma once

#include <optional>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class PrayerDraw final : public Ctrl<PrayerDraw> {
public:
    PrayerDraw();

    std::optional<msg::s14102> _prayDrawInfo;
    int prayScoreWon = 0;  // with the last draw
    void c14100();
    void c14101(int type);  // 1: one draw, 2: ten
    void c14102();
    void c14103(int exchangeId, int num = 1);
};
