// The cloud shop of the day.
#pragma once

#include "core/system/Session.h"
#include "ctrl/events/CloudShop.h"

// Gives the shared CloudShop its type 1 and four events of its own, so that this class adds only
// the button and the dot.
class FestivalCloudShop final : public Ctrl<FestivalCloudShop> {
public:
    FestivalCloudShop();

    static constexpr int kDailyCloudShop = 1;
    CloudShop cloudShop{kDailyCloudShop,
        {EVENT_DAILY_CLOUD_SHOP_STATUS, EVENT_DAILY_CLOUD_SHOP_INFO, EVENT_DAILY_CLOUD_SHOP_BUY, EVENT_DAILY_CLOUD_SHOP_RESULT}};
    void c13695() { cloudShop.c13695(); }

private:
    void showIcon();
};
