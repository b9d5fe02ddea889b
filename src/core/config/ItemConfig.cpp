#include "core/config/ItemConfig.h"

#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"

ItemInfoVo::ItemInfoVo(const Value& row)
    : bid(row["bid"].toInt()), type(row["type"].toInt()), quality(row["quality"].toInt()), name(row["name"].text()), itemRes(row["itemRes"].toText()),
      descTop(row["descTop"].text()), condition{row["condition"]["career"].toInt(), row["condition"]["careerSub"].toInt(), row["condition"]["lv"].toInt()},
      effect(row["effect"]) {}

const ItemInfoVo* ItemConfig::getItemByBid(int bid) {
    static TableRows<ItemInfoVo> rows;
    return rows.find(GetConfig("item"), bid);
}

bool ItemConfig::isOfType(int bid, int type) {
    const ItemInfoVo* item = getItemByBid(bid);
    return item && item->type == type;
}
