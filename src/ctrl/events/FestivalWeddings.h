// Marriages during the festival: gifts for each kind of wedding, and a title for couples with all kinds. EVENT_DAILY_MARRY_RANK brings
// msg::s13076, who has it.
#pragma once

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class FestivalWeddings final : public Ctrl<FestivalWeddings> {
public:
    FestivalWeddings();

    google::protobuf::RepeatedPtrField<msg::MarryTier> dailyOnlyYouList;
    void c13075();
    void c13076();

    // Also for the pages, after they have marked their day's first opening.
    void checkOnlyYouRed();
    void checkDailyMarryRed();
};
