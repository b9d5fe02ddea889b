// A cloud shop: players buy shares of a prize until it is drawn, and each share also gives something at once. One is held by day,
// one after the server's opening, one after a merge; they speak the same messages, told apart by their type. The controller of
// each keeps one:
//
//     CloudShop cloudShop{1, {EVENT_DAILY_CLOUD_SHOP_STATUS, EVENT_DAILY_CLOUD_SHOP_INFO, EVENT_DAILY_CLOUD_SHOP_BUY, EVENT_DAILY_CLOUD_SHOP_RESULT}};
//
// Its windows are gui/activity/CloudShopWindow.h.
#pragma once

#include "core/system/Listening.h"
#include "rechargeact.pb.h"

class CloudShop final : public Listening<Owner> {
public:
    // The last three with their messages.
    struct Events {
        Event<void> status, info, buy, result;
    };
    CloudShop(int type, const Events& events);

    const Events events;
    msg::s13695 info;  // as of the last answer, whichever it was; the newest buyer first
    int64_t end() const { return info.status() ? info.end_ts() : 0; }  // of the period; 0: it is closed

    void c13695();  // asks for all that
    void c13696();  // for the last period's winners
    void c13697();  // buys a share

private:
    const int type_;
};
