/*
 * Computes the row of a spirit stone at any level from its level 1 row and the growth rates, and
 * looks up looks, recipes, slots and exchange offers. Rows are made on first request and kept
 * until the `spirit` table is replaced, so references to them should be used at once rather than
 * stored. The questions about essence and levels all go through these rows, and so rely on an
 * empty row marking the end of a kind's levels.
 */
#include "core/config/SpiritConfig.h"

#include <cmath>
#include <map>
#include <unordered_map>

#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"

namespace {

constexpr int kHighestLevel = 50;

// The row of a level, from that of the first one.
Value rowOf(const Value& table, int id) {
    // With id 12305 the level is 5 and `above` is 4, so the base row is 12301.
    const int level = id % 100, above = level - 1;
    const Value &kind = table["spirit"][id - above], &growth = table["growth"];
    // A kind without `nextExp` can't grow and exists at level 1 only. A level of 0 would still
    // find the base row, as `above` is then -1, so the range check has to reject it.
    if (!kind || level < 1 || level > kHighestLevel || (above && !kind["nextExp"].toInt64())) return {};
    // Growth is linear on the first value, not compounded: 100 at a rate of 0.1 is 130 three
    // levels up.
    const auto grown = [&](const Value& first, const char* rate, int levels) {
        return std::llround(first.toDouble() * (1 + growth[rate].toDouble() * levels));
    };
    const auto attrs = [&](const Value& first) {
        std::vector<Value> pairs;
        for (const Value& attr : first.items()) pairs.push_back(Value::list({attr.at(0), grown(attr.at(1), "attr", above)}));
        return Value::list(std::move(pairs));
    };
    // `exp` is the total needed to reach this level, with each step rounded by itself. Starting
    // from 0, with a `nextExp` of 100 and a rate of 0.5, level 3 needs 100 + 150 = 250.
    int64_t exp = kind["exp"].toInt64();
    for (int i = 0; i < above; ++i) exp += grown(kind["nextExp"], "nextExp", i);
    return Value::map({{"type", id / 1000}, {"qlty", id / 100 % 10}, {"lev", level}, {"name", kind["name"]}, {"exp", exp},
        {"nextExp", grown(kind["nextExp"], "nextExp", above)}, {"score", grown(kind["score"], "attr", above)},
        {"attr", attrs(kind["attr"])}, {"roleAttr", attrs(kind["roleAttr"])}});
}

}  // namespace

const Value& SpiritConfig::getSpiritCnf(int id) {
    // As they are asked for.
    struct Rows {
        // Mutable because the index is handed out as const, yet rows are added after it was built.
        // Adding to this map doesn't move the rows in it, so references returned earlier stay
        // valid.
        mutable std::unordered_map<int, Value> made;
    };
    static TableIndex<Rows> index;
    const Value& table = GetConfig("spirit");
    // Nothing is built up front; the index serves to drop the old rows once the table is read
    // afresh.
    auto& made = index.of(table, [](const Value&, Rows&) {}).made;
    const auto found = made.find(id);
    // Empty rows are kept too, so an unknown id is worked out just once.
    return found == made.end() ? made.emplace(id, rowOf(table, id)).first->second : found->second;
}

const Value& SpiritConfig::getSpiritResCnf(int type, int quality) {
    using Kinds = std::map<std::pair<int, int>, const Value*>;
    static TableIndex<Kinds> index;
    static const Value none;
    const Kinds& kinds = index.of(GetConfig("spiritRes"), [](const Value& table, Kinds& made) {
        // Points into the table's rows, which stay alive through the copy that the index keeps. Of
        // two rows with the same type and quality, the first counts.
        for (const Value& row : table.items()) made.emplace(std::pair(row["type"].toInt(), row["qua"].toInt()), &row);
    });
    const auto found = kinds.find({type, quality});
    return found == kinds.end() ? none : *found->second;
}

Value SpiritConfig::getAttrs(const Value& spirit) {
    std::vector<Value> all = spirit["attr"].items();
    for (const Value& attr : spirit["roleAttr"].items()) all.push_back(attr);
    return Value::list(std::move(all));
}

bool SpiritConfig::checkSpiritHeart(int type) { return (type >= 50 && type <= 53) || (type >= 60 && type <= 65); }

int64_t SpiritConfig::getCanAddExp(int type, int quality, int level) {
    return getNextLvCnf(type, quality, level)["exp"].toInt64() - getNextLvCnf(type, quality, 1)["exp"].toInt64();
}

const Value& SpiritConfig::getExpCanUpLevData(int id, int64_t exp) {
    // Climbs a level at a time while the essence covers the distance from the starting row. If
    // levels 2 and 3 lie 100 and 250 above it, 249 gives level 2 and 250 gives level 3. The empty
    // row past the top level ends the climb, and surplus essence is dropped.
    int reached = id;
    while (getSpiritCnf(reached + 1) && getSpiritCnf(reached + 1)["exp"].toInt64() - getSpiritCnf(id)["exp"].toInt64() <= exp) ++reached;
    return getSpiritCnf(reached);
}

const Value& SpiritConfig::getCellByType(int type, int quality) { return getSpiritResCnf(type, quality)["cell"]; }
const Value& SpiritConfig::getBaseCellByType(int type, int quality) {
    const Value& cell = getCellByType(type, quality);
    // A cell with a single type is a refined stone, so that type's own cell is taken instead, one
    // step deep.
    return cell.size() == 1 ? getCellByType(cell.at(0).toInt(), quality) : cell;
}
const Value& SpiritConfig::getBaseCompose(int type, int quality) {
    return GetConfig("spirit")["spiritCompose"][getSpiritId(type, quality)];
}

std::vector<SpiritConfig::ComposeGroup> SpiritConfig::getSpiritComposeGroup() {
    std::vector<ComposeGroup> groups;
    for (const Value& row : GetConfig("spirit")["spiritGroupCompose"].items()) {
        // A group is added before its ids are checked, so it stays in the list even if none of
        // them has a row.
        groups.push_back({row["major_name"].toText(), {}});
        for (const Value& id : row["ids"].items())
            if (getSpiritCnf(id.toInt())) groups.back().group.push_back(GetConfig("spirit")["spiritCompose"][id.toInt()]);
    }
    return groups;
}

const Value& SpiritConfig::getHoleCnf() { return GetConfig("spirit")["hole"]; }
int SpiritConfig::getBagSize() { return GetConfig("spiritOptions")["options"]["max_num"].toInt(); }

std::vector<SpiritConfig::Offer> SpiritConfig::getExchangeList() {
    std::map<int, Offer> places;
    // An exchange row holds pieces, level and place, in that order. The map sorts the offers by
    // place, and a later row with the same place replaces the earlier one.
    for (const auto& [id, row] : GetConfig("spiritOptions")["exchange"].entries())
        places[row.at(2).toInt()] = {Value(id).toInt(), row.at(0).toInt(), row.at(1).toInt()};
    std::vector<Offer> list;
    for (const auto& [place, offer] : places) {
        // Places 1, 2 and 4 give two offers. The first place has to be 1, or the list stays empty.
        if (place != static_cast<int>(list.size()) + 1) break;  // a gap ends it
        list.push_back(offer);
    }
    return list;
}
