// Items that come out of something: boxes, gifts with a choice, the peak treasure hunt. Events bring the server's messages:
// EVNET_ITEM_DRAW_ITEMS (msg::s10587), EVENT_ITEM_DRAW_ALL_RECORD (msg::s10588), EVENT_ITEM_DRAW_OWN_RECORD (msg::s10589)
// and EVENT_EQUIP_RANK_ITEMS (msg::s10585).
#pragma once

#include <cstdint>

#include "core/system/Session.h"

namespace msg {
class s10591;
}

class ItemController final : public Ctrl<ItemController> {
public:
    ItemController();
    void checkRedTips();  // of the peak treasure hunt

    void c10555(int giftBid, int seq);  // takes that one of what the gift offers
    void c10585(int64_t itemId);
    void c10586(int64_t itemId, int choiceBid);
    void c10587(int type, bool isFixGold);  // draws; gold makes up for missing tokens
    void c10588();  // what everybody drew
    void c10589();  // and the own role

private:
    void s10591(const msg::s10591& d);
    const int drawItem_;  // what a draw costs
};
