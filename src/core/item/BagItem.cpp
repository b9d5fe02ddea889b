/*
 * Turns an item from a server message into the client's own record, so that other code can do
 * without the message type.
 */
#include "core/item/BagItem.h"

#include "bag.pb.h"

// The initializers must keep the order in which BagItem declares its fields. Those of ornaments,
// god animals and the market are not set here and keep their defaults.
BagItem BagItem::of(const msg::BagItem& from) {
    BagItem item{.id = from.id(),
        .bid = from.bid(),
        .quantity = from.quantity(),
        .pos = from.pos(),
        .bind = from.bind(),
        .expire_ts = from.expire_ts(),
        .strengthen_level = from.strengthen_level(),
        .strengthen_exp = from.strengthen_exp(),
        .jinglian_jewel = {from.jinglian_jewel().lev(), from.jinglian_jewel().exp()},
        .wash_hole = from.wash_hole(),
        .wash_score = from.wash_score(),
        .taozhuang_id = from.taozhuang_id(),
        .chuanqi_star = from.chuanqi_star(),
        .chuanqi_ids = {from.chuanqi_ids().begin(), from.chuanqi_ids().end()},
        .eqm_bscore = from.eqm_bscore(),
        .total_score = from.total_score(),
        .cast_soul_lev = from.cast_soul_lev(),
        .cast_soul_rank = from.cast_soul_rank()};
    // Gems and attributes are message types of their own, so they are converted one by one.
    for (const msg::ItemJewel& jewel : from.jewels()) item.jewels.push_back({jewel.pos(), jewel.bid()});
    for (const msg::ItemAttr& attr : from.wash_attrs()) item.wash_attrs.push_back({attr.attr_code(), attr.attr_value()});
    return item;
}
