/*
 * Turns rows of the item table into ItemInfoVo objects and answers questions about an item from
 * them. Lookups start at getItemByBid, which can return null; infoOf puts an empty item in its
 * place, so that short answers need no check. Where the empty item's zeros would give a wrong yes,
 * the methods test the pointer instead. Use and gift questions join the item with further tables,
 * keyed by its type or its id.
 */
#include "core/config/ItemConfig.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Logger.h"

namespace {

// kGood is the quality from which a sale asks first if the row is silent; kSalePrice is the `code`
// of the price that makes an item sellable.
constexpr int kGood = 3, kSalePrice = 1;

// Gives a reference into `rows`, or to a static empty Value on a miss, so that callers can chain
// on it. `rows` must outlive the result.
const Value& rowWith(const Value& rows, auto fits) {
    static const Value none;
    const auto found = std::ranges::find_if(rows.items(), fits);
    return found == rows.items().end() ? none : *found;
}

}  // namespace

// `isRere` falls back on the member `quality`, which must stay declared before it to be set by
// then: a silent row of quality 3 asks, one of quality 2 doesn't.
ItemInfoVo::ItemInfoVo(const Value& row)
    : bid(row["bid"].toInt()),
      type(row["type"].toInt()),
      quality(row["quality"].toInt()),
      name(row["name"].text()),
      itemRes(row["itemRes"].toText()),
      descTop(row["descTop"].text()),
      descMid(row["descMid"].text()),
      descBottom(row["descBottom"].text()),
      openDesc(row["openDesc"].text()),
      condition{row["condition"]["career"].toInt(), row["condition"]["careerSub"].toInt(), row["condition"]["lv"].toInt(),
          row["condition"]["attr"]},
      itemStage(row["itemStage"].toInt()),
      showLev(row["showLev"].toInt()),
      equipScore(row["equipScore"].toInt64()),
      attrClient(row["attrClient"]),
      popDef(row["popDef"]),
      value(row["value"]),
      goodsType(row["goodsType"].toInt()),
      marketPrice(row["marketPrice"].toInt()),
      nextBid(row["nextBid"].toInt()),
      beginDate(row["beginDate"].toInt64()),
      endDate(row["endDate"].toInt64()),
      dvTimeCtn(row["dvTimeCtn"].toInt()),
      isRere(row["isRere"].toInt(quality >= kGood) == 1),
      effect(row["effect"]) {
    for (const Value& use : row["useType"].items()) useType.push_back(use["useTypeCode"].toInt());
    // Appended last, so that the first use type stays the one from the table. An item with neither
    // use types nor a sale price therefore has NoSale in front.
    if (!rowWith(value, [](const Value& price) { return price["code"].toInt() == kSalePrice; }))
        useType.push_back(ItemConfig::UseType::NoSale);
}

const ItemInfoVo* ItemConfig::getItemByBid(int bid) {
    static TableRows<ItemInfoVo> rows;
    return rows.find(getCnfItem(), bid);
}
// The empty item answers for unknown ids: its quality 0 passes qualityIsBlue, and without NoSale
// it passes isCanSell, too.
const ItemInfoVo& ItemConfig::infoOf(int bid) {
    static const ItemInfoVo none;
    const ItemInfoVo* item = getItemByBid(bid);
    return item ? *item : none;
}
const Value& ItemConfig::getCnfItem() { return GetConfig("item"); }

// --- Kinds

bool ItemConfig::isOfType(int bid, std::initializer_list<int> types) {
    const ItemInfoVo* item = getItemByBid(bid);
    return item && std::ranges::find(types, item->type) != types.end();
}

// Tests the pointer rather than using infoOf, whose type 0 would pass as equipment. The range
// includes 15 and 16, the types of isRingOrNecklace.
bool ItemConfig::isEquipItem(int bid) {
    const ItemInfoVo* item = getItemByBid(bid);
    if (!item) Logger::debug("ItemConfig:isEquipItem data is null -->", bid);
    return item && item->type <= 16;
}

// infoOf will do here, as type 0 lies outside the range. Type 110, that of isPetImage, counts as
// material too.
bool ItemConfig::isMaterialItem(int bid) {
    const int type = infoOf(bid).type;
    return type >= 100 && type <= 119;
}

// --- What may be done with it

int ItemConfig::getItemUseType(int bid) { return infoOf(bid).useType.empty() ? -1 : infoOf(bid).useType.front(); }
bool ItemConfig::hasUseType(int bid, int useType) { return std::ranges::find(infoOf(bid).useType, useType) != infoOf(bid).useType.end(); }
// A missing entry and an entry without `price` both give 1, so the result doesn't tell whether the
// item has such a price.
int ItemConfig::getItemPrice(int bid, int moneyCode) {
    return rowWith(infoOf(bid).value, [moneyCode](const Value& entry) { return entry["code"].toInt() == moneyCode; })["price"].toInt(1);
}
bool ItemConfig::isCanTrade(int bid) { return infoOf(bid).goodsType != 0; }
bool ItemConfig::qualityIsBlue(int bid) { return infoOf(bid).quality <= 1; }

bool ItemConfig::matchCondition(int bid) {
    const auto& needs = infoOf(bid).condition;
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    return needs.lv <= role.lev && (needs.career == 0 || needs.career == role.career);
}

int ItemConfig::getItemNextDataLv(int bid) {
    const ItemInfoVo* item = getItemByBid(bid);
    if (!item) return 200;
    // Without a next item, or with one that has no row, the item's own level counts: 30 leading to
    // 40 gives 40, and 30 leading nowhere gives 30.
    const ItemInfoVo* next = item->nextBid ? getItemByBid(item->nextBid) : nullptr;
    return (next ? next : item)->condition.lv;
}

bool ItemConfig::isOpenUseUi(int bid) {
    const ItemInfoVo* item = getItemByBid(bid);
    // `itemQuickUse` goes by type and lets whole kinds in; `quick_black` goes by id and keeps
    // single items out.
    return item && GetConfig("itemQuickUse")[item->type] && !GetConfig("itemValue")["quick_black"][bid] && matchCondition(bid);
}

bool ItemConfig::isAutoUse(int bid) { return getItemByBid(bid) && GetConfig("itemAutoUse")[infoOf(bid).type].toBool(); }

int ItemConfig::getExpByLev(int lev, int bid) {
    // Both ends of a level band belong to it: 10 to 19 fits 10 and 19, but not 20. The first
    // fitting row wins, and none gives 0.
    return rowWith(GetConfig("itemExt")["dungBossDan"],
        [&](const Value& row) {
            return row["itemBid"].toInt() == bid && row["levMin"].toInt() <= lev && lev <= row["levMax"].toInt();
        })["exp"]
        .toInt();
}

std::string ItemConfig::getUseDesc(int bid) { return GetConfig("itemExt")["useDesc"][bid].text(); }

// --- Gifts

const Value& ItemConfig::getGiftByBid(int bid) {
    // These two tables wrap the contents in `openGet`, while an entry of `chooseGift` is returned
    // whole. An id found in none of the three is logged and gives an empty Value.
    for (const char* table : {"giftDataDef", "giftDataRnd"})
        if (const Value& gift = GetConfig(table)[bid]) return gift["openGet"];
    const Value& choices = GetConfig("chooseGift")[bid];
    if (!choices) Logger::debug("该礼包没有对应的内容", bid);
    return choices;
}

// --- Smaller tables

std::string ItemConfig::getEquipPosNameByType(int type) {
    // The names are keyed by what EquipTypePos makes of the type, not by the type itself.
    return GM::loadDataString(Language::get("common", 1))[GameConfig::EquipTypePos(type)].text();
}

const Value& ItemConfig::getSpecialTipsConf() { return GetConfig("itemSpecialTips"); }
bool ItemConfig::isSpecialTips(int itemType) { return getSpecialTipsConf()["types"][itemType]["isTrue"].toBool(); }
const Value& ItemConfig::getSpecialItemConf(int bid) { return getSpecialTipsConf()["ids"][bid]; }
const Value& ItemConfig::getItemButton() { return GetConfig("itemButton"); }
const Value& ItemConfig::getCnfTreasure() { return GetConfig("treasureMapTips"); }

const Value& ItemConfig::getAppraisalCnf() { return GetConfig("eqmIdentify"); }
// Needs an exact level: one that lies between two rows gets an empty Value, not the lower row.
const Value& ItemConfig::getAppraisalMaterial(int quality, int lev) {
    return rowWith(getAppraisalCnf(), [&](const Value& row) { return row["quality"].toInt() == quality && row["lev"].toInt() == lev; });
}
// The range starts inverted, so that the first row sets both ends: qualities 2 and 4 give 2 to 4.
// An empty table leaves min above max. The starting minimums presume qualities up to 10 and levels
// up to 1000.
ItemConfig::AppraisalRange ItemConfig::getAppraisalRange() {
    AppraisalRange range;
    const auto widen = [](Range& known, int value) { known = {std::min(known.min, value), std::max(known.max, value)}; };
    for (const Value& row : getAppraisalCnf().items()) widen(range.quality, row["quality"].toInt()), widen(range.lev, row["lev"].toInt());
    return range;
}
