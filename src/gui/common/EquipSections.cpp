/*
 * Turns an item into the sections of its tip: a title and coloured lines for each group of
 * attributes, besides the holes for gems and the scores. The functions keep no state and can be
 * called in any order. Each reads ItemTips, where item is the record of a real piece and may be
 * null for a mere kind of item, and exData is what the opener knows, such as the owner. A section
 * that does not apply comes back empty.
 */
#include "gui/common/EquipSections.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "engine/base/Format.h"

namespace {

constexpr const char *kColon = "%s：%s", *kPlus = "%s +%s", *kUnknown = "????";

const std::string& word(int number) { return Language::get("itemtips", number); }
const Value& attrRow(int code) { return GameDataConfig::getGameInfo("role_attr", code); }
std::string valueOf(int code, double value) { return GameDataConfig::formatAttrNum(attrRow(code), value); }
// Per mille in, percent with at most one decimal out: 125.4 is rounded to 125 and gives 12.5.
std::string percent(double perMille) { return Value(std::round(perMille) / 10).toText(); }

// A line of an attribute: its name and value put into `form`.
void add(std::vector<TipsSection::Line>& lines, std::string_view form, int code, double value, Color color) {
    // A code without a row in the config adds no line.
    if (const Value& row = attrRow(code)) lines.push_back({fill(form, row["elemDesc"].text(), valueOf(code, value)), color});
}
void add(std::vector<TipsSection::Line>& lines, std::string_view form, const Value& attr, Color color) {
    add(lines, form, attr["code"].toInt(), attr["value"].toDouble(), color);
}

// Only the first attribute of the entry is shown, in the colour of its quality.
void addLegend(TipsSection& section, const std::string& form, int id) {
    const Value& legend = EquipConfig::getEquipChuanQiAdd(id);
    add(section.lines, form, legend["attr"].at(0), GameConfig::ColorMap::item(legend["quality"].toInt()));
}

// The level of the owner if the piece comes with one, else that of the player.
int ownerLev(const ItemTips& tips) { return tips.exData.owner ? tips.exData.owner->roleLv : RoleController::getInstance().roleBaseVo.lev; }

// The opener's, the record's, or those that a new ring has.
std::vector<int> chuanqiIds(const ItemTips& tips) {
    // A list from the opener counts even when it is empty, because the optional is tested and not
    // its content.
    if (tips.exData.chuanQiIds) return *tips.exData.chuanQiIds;
    if (tips.item) return tips.item->chuanqi_ids;
    std::vector<int> ids;
    if (const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid); info && ItemConfig::isRing(tips.bid))
        for (const Value& id : EquipConfig::getChuanQiAttrPreIds(info->quality, tips.exData.equipStar, info->itemStage).items())
            ids.push_back(id.toInt());
    return ids;
}

}  // namespace

// Joins the attributes of the item with those gained by strengthening. If the item has codes 1 and
// 2 and strengthening adds to 1 and 5, then 5 comes first on a line of its own, 1 shows its gain
// behind its value, and 2 stands plain.
TipsSection EquipSections::baseAttr(const ItemTips& tips) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid);
    if (!info) return {};
    auto added = tips.item ? EquipConfig::getEquipStrengthenAdd(*tips.item) : std::map<int, double>{};
    std::vector<TipsSection::Line> own;
    for (const Value& attr : info->attrClient.items()) {
        const int code = attr["code"].toInt();
        // Takes the entry out of the map, so that what remains after the loop belongs to
        // strengthening alone.
        const auto more = added.extract(code);
        add(own, more && more.mapped() > 0 ? word(5) + fill(word(14), valueOf(code, more.mapped())) : word(5), attr, GameConfig::DEFAULT);
    }
    TipsSection section{word(2)};
    for (const auto& [code, more] : added)
        add(section.lines, "%s：" + word(14), code, more, GameConfig::DEFAULT);  // what it has by strengthening alone
    section.lines.insert(section.lines.end(), own.begin(), own.end());
    return section;
}

TipsSection EquipSections::kingEquipAttr(const ItemTips& tips) {
    const Value& king = EquipConfig::getEquipForeverAdd(tips.bid);
    if (!king) return {};
    const auto& owner = tips.exData.owner;
    // The present value depends on the level of the wearer, so it is shown only for a real piece
    // without a named owner or with the player as owner. Otherwise question marks stand there.
    const bool isKnown = tips.item && (!owner || RoleController::getInstance().isRole(owner->rid, owner->srv_id));
    // Rounded down, then capped. With a ratio of 1.5 and a limit of 100, level 41 gives 61 and
    // level 87 gives 100 instead of 130.
    const double most = king["max"].toDouble(), now = std::min(std::floor(ownerLev(tips) * king["ratio"].toDouble()), most);
    return {word(12),
        {{fill(kColon, attrRow(king["code"].toInt())["desc"].text(), isKnown ? Value(now).toText() : kUnknown),
             GameConfig::ColorMap::item(4)},
            {fill(word(13), Value(std::floor(most)).toText()), GameConfig::DEFAULT}}};
}

TipsSection EquipSections::chuanqiAttr(const ItemTips& tips) {
    std::vector<int> ids = chuanqiIds(tips);
    if (ids.empty()) return {};
    // Best quality first; equals keep their order.
    std::ranges::stable_sort(ids, std::greater(), [](int id) { return EquipConfig::getEquipChuanQiAdd(id)["quality"].toInt(); });
    TipsSection section{word(3)};
    for (int id : ids) addLegend(section, word(6), id);
    return section;
}

// Shows what a piece may get, so it gives way as soon as there is a record, a list from the opener
// or a known set of ids.
TipsSection EquipSections::chuanqiPreview(const ItemTips& tips) {
    static constexpr int kStars[] = {0, 0, 1, 2, 3, 3};  // by quality
    const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid);
    if (!info || tips.item || tips.exData.chuanQiIds || !chuanqiIds(tips).empty()) return {};
    // The clamp keeps the index within the six entries: qualities 4 and 5 both look up 3, and a
    // higher one does too.
    const Value& row = EquipConfig::getChuanQiAttrNumDesc(info->quality, kStars[std::clamp(info->quality, 0, 5)], info->itemStage);
    const auto ids = row ? EquipConfig::getChuanQiAttrPreview(*info, row["chuanqiQuality"].toInt()) : std::vector<int>{};
    if (ids.empty()) return {};
    TipsSection section{fill("%s（%s）", word(3), row["describe"].text())};
    for (int id : ids) addLegend(section, word(tips.exData.equipStar == 3 ? 40 : 39), id);
    return section;
}

// Lists the holes with their gems, in the order in which they are shown and not by position.
std::vector<EquipSections::Hole> EquipSections::holes(const ItemTips& tips) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid);
    if (!info) return {};
    const int vip = tips.exData.owner ? tips.exData.owner->vipLev : VipController::getInstance().getRoleVipLev();
    std::vector<Hole> holes;
    int pos = 0;
    for (const Value& row : EquipConfig::getGemPosList(info->type).items()) {
        Hole hole{.vip = row["vip"].toInt()};
        hole.isClosed = vip < hole.vip;
        // Counted before a row can be skipped, because jewel.pos is compared with the position in
        // the full list. If the second row is left out, a jewel at 3 still finds the third.
        ++pos;
        // A hole that needs a vip level is listed whatever the stage of the item.
        if (info->itemStage < row["eqmStage"].toInt() && !hole.vip) continue;
        if (tips.item)
            for (const ItemJewel& jewel : tips.item->jewels)
                if (jewel.pos == pos) hole.bid = jewel.bid;
        hole.lev = EquipConfig::getGemDataById(hole.bid)["lev"].toInt();
        // A closed hole keeps its gem on show, but the gem lists no attributes.
        if (!hole.isClosed)
            for (const Value& attr : EquipConfig::getEquipGemAdd(hole.bid).items()) add(hole.attrs, word(6), attr, GameConfig::DEFAULT);
        holes.push_back(std::move(hole));
    }
    // Smaller keys come first, and false is less than true. Gems in closed holes go last; before
    // them the higher level leads, then filled before empty. Among equals, filled holes go from
    // high vip to low and empty ones from low to high. Open gems of level 3 and 5 and a closed one
    // of level 9 thus show as 5, 3, 9.
    std::ranges::stable_sort(holes, {},
        [](const Hole& hole) { return std::tuple(hole.bid && hole.isClosed, -hole.lev, !hole.bid, hole.bid ? -hole.vip : hole.vip); });
    return holes;
}

TipsSection EquipSections::refineAttr(const ItemTips& tips) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid);
    if (!info || !tips.item || !tips.item->jinglian_jewel.lev) return {};
    TipsSection section{word(44)};
    // The config holds a fraction, while percent() wants per mille: 0.125 becomes 125 and shows as
    // 12.5. Without a row the section keeps its title only.
    if (const Value& row = EquipConfig::getJewelRefineData(GameConfig::EquipTypePos(info->type), tips.item->jinglian_jewel.lev))
        section.lines.push_back({fill(Language::get("equip", 27), percent(row["attr"].toDouble() * 1000)), GameConfig::GREEN});
    return section;
}

TipsSection EquipSections::washAttr(const ItemTips& tips) {
    if (!tips.item || tips.item->wash_attrs.empty()) return {};
    const auto quality = [](const ItemAttr& attr) { return EquipConfig::getEquipWashAttrQuality(attr.attr_code, attr.attr_value); };
    // A copy is sorted, so the record of the item keeps its own order.
    std::vector<ItemAttr> attrs = tips.item->wash_attrs;
    std::ranges::stable_sort(attrs, std::greater(), quality);
    TipsSection section{word(37)};
    for (const ItemAttr& attr : attrs)
        add(section.lines, kPlus, attr.attr_code, static_cast<double>(attr.attr_value), GameConfig::ColorMap::item(quality(attr)));
    return section;
}

TipsSection EquipSections::castSoulAttr(const ItemTips& tips) {
    // One of the two numbers is enough for a section. If a config row is then missing, the title
    // stands alone.
    if (!tips.item || (!tips.item->cast_soul_rank && !tips.item->cast_soul_lev)) return {};
    const BagItem& item = *tips.item;
    const Value &level = EquipConfig::getCastSoulNeed(item.pos, item.cast_soul_rank, item.cast_soul_lev),
                &rank = EquipConfig::getCastSoulCnf(item.pos, item.cast_soul_rank);
    TipsSection section{word(48)};
    if (!level || !rank) return section;
    for (const Value& attr : rank["rankAllAttr"].items()) add(section.lines, kColon, attr, GameConfig::WHITE);
    // Both parts are per mille and are added before rounding: 35 and 120 show as 15.5.
    section.lines.push_back(
        {fill(word(49), percent(level["levBaseAttr"].toDouble() + rank["eqmAllBaseAttr"].toDouble())), GameConfig::GREEN});
    return section;
}

TipsSection EquipSections::suitAttr(const ItemTips& tips) {
    const int id = tips.item ? tips.item->taozhuang_id : 0;
    const Value& suit = EquipConfig::getEquipSuitData(id);
    if (!suit) return {};
    const auto& owner = tips.exData.owner;
    // Counts the pieces in the owner's list when there is one; a missing or empty list falls back
    // to the count without a list.
    const int worn = owner && !owner->equipList.empty() ? EquipConfig::getEquipSuitNum(id, owner->equipList)
                                                        : EquipConfig::getEquipSuitNum(id);
    TipsSection section{fill("【%s】%s（%d/%d）", Language::get("strengthen", suit["type"].toInt() == 1 ? 10 : 11), suit["name"].text(),
        worn, suit["effectNum"].toInt())};
    for (const Value& tier : suit["attrs"].items()) {
        const int num = tier["num"].toInt();
        std::string before = fill(Language::get("strengthen", 14), num);
        for (const Value& attr : tier["attr"].items()) {
            // A tier is green once enough pieces are worn: with 3 worn, a tier of 2 is green and
            // one of 5 grey. The number of pieces stands before the first attribute only; spaces
            // indent the others.
            add(section.lines, before + kPlus, attr, num <= worn ? GameConfig::GREEN : GameConfig::GREY);
            before = std::string(14, ' ');
        }
    }
    return section;
}

EquipSections::Scores EquipSections::scores(const ItemTips& tips) {
    const BagItem piece = tips.item ? *tips.item : BagItem{.bid = tips.bid, .chuanqi_ids = chuanqiIds(tips)};
    // A score other than 0 in the record wins, then the one from the opener, then the computed one
    // without its fraction: 1234.8 becomes 1234.
    const auto first = [](int64_t own, std::optional<int64_t> given, double computed) {
        return own ? own : given.value_or(static_cast<int64_t>(computed));
    };
    const double equip = EquipController::getEquipScore(tips.bid, &piece, ownerLev(tips));
    const bool isKing = static_cast<bool>(EquipConfig::getEquipForeverAdd(tips.bid));  // it grows with its owner
    // Since the level changes this score, a stored one is passed over. The last value is a flag:
    // with ids it follows notShowScore, and without them it is true only if there is no preview
    // either.
    return {isKing ? static_cast<int64_t>(equip) : first(piece.eqm_bscore, tips.exData.eqm_bscore, equip),
        first(piece.total_score, tips.exData.total_score, EquipController::getAvgScore(tips.bid, &piece, ownerLev(tips))),
        chuanqiIds(tips).empty() ? chuanqiPreview(tips).title.empty() : !tips.exData.notShowScore};
}
