/*
 * Turns the compose table into recipes and tells which bag pieces fit them. Each kind has a
 * section of recipes by id and a second section that groups those ids under a name for display.
 * Item kinds share ItemRecipe and Group, whereas equipment has EquipRecipe and one more level of
 * grouping. EquipRecipe::takes and getCanComposeEquip both go through isInput, so a single piece
 * and the whole bag are judged by the same rule.
 */
#include "core/config/ComposeConfig.h"

#include <algorithm>
#include <array>

#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "ctrl/items/RoleBagController.h"

namespace {

// The order must follow ComposeConfig::Kind, which starts at 1: kind 3 is entry 2, "soulCompose",
// and its groups are in "soulComposeGroup". A kind outside 1 to 6 makes at() throw.
constexpr std::array kSections{"ticketCompose", "itemCompose", "soulCompose", "foreverEqmCompose", "jewelCompose", "eqmCompose"};  // by kind

const Value& recipesOf(int kind) { return GetConfig("compose")[kSections.at(static_cast<size_t>(kind) - 1)]; }
const Value& groupsOf(int kind) { return GetConfig("compose")[std::string(kSections.at(static_cast<size_t>(kind) - 1)) + "Group"]; }

std::vector<int> numbers(const Value& list) {
    std::vector<int> all;
    for (const Value& one : list.items()) all.push_back(one.toInt());
    return all;
}

std::vector<ItemCost> costs(const Value& pairs) {
    std::vector<ItemCost> all;
    for (const Value& pair : pairs.items()) all.push_back({pair.at(0).toInt(), pair.at(1).toInt64()});
    return all;
}

// The star must match exactly; a higher one does not do. Strengthening, a taozhuang_id or a set
// jewel rules a piece out, so that this work is not used up by accident, but rings are let through
// in spite of it.
bool isInput(const BagItem& piece, const std::vector<int>& bids, int star) {
    const bool isForged = piece.strengthen_level || piece.taozhuang_id || !piece.jewels.empty();
    return std::ranges::count(bids, piece.bid) && piece.chuanqi_star == star && (!isForged || ItemConfig::isRing(piece.bid));
}

}  // namespace

ItemRecipe::ItemRecipe(int key, const Value& row)
    : id(key),
      returnBid(row["returnBid"].toInt()),
      returnNum(row["returnNum"].toInt()),
      sourceItems(costs(row["sourceItems"])),
      coin(row["coin"].toInt64()),
      rate(row["rate"].toInt()),
      career(row["career"].toInt()) {}

EquipRecipe::EquipRecipe(int key, const Value& row)
    : id(key),
      returnBid(row["returnBid"].toInt()),
      returnStar(row["returnStar"].toInt()),
      sourceBids(numbers(row["sourceBids"])),
      sourceStar(row["sourceStar"].toInt()),
      sourceNum(row["sourceNum"].toInt()),
      extraCost(costs(row["extraCost"])),
      posName(row["posName"].text()),
      equippedBid(row["equippedBids"].at(0).toInt()),
      equippedStar(row["equippedStar"].toInt()),
      showLevMin(row["showLevMin"].toInt()) {
    for (const Value& pair : row["rate"].items()) rate.push_back({pair.at(0).toInt(), pair.at(1).toInt()});
}

// Looks for exactly that number and does not interpolate: with rates for 3 and 5 pieces, 4 gives
// 0.
int EquipRecipe::rateFor(int num) const {
    const auto found = std::ranges::find(rate, num, &Rate::num);
    return found == rate.end() ? 0 : found->percent;
}

bool EquipRecipe::takes(const BagItem& piece) const { return isInput(piece, sourceBids, sourceStar); }

std::vector<ComposeConfig::Group> ComposeConfig::getComposeGroup(int kind) {
    std::vector<Group> groups;
    for (const Value& row : groupsOf(kind).items()) {
        // The reference holds only for this pass, as the next emplace_back may move the groups.
        Group& group = groups.emplace_back(row["typeName"].text());
        for (int id : numbers(row["ids"])) group.group.emplace_back(id, recipesOf(kind)[id]);
        // A lone recipe moves to compseData and the list is emptied, so a group with recipes fills
        // just one of the two. The copy has to come before the clear.
        if (group.group.size() == 1) group.compseData = group.group.front(), group.group.clear();
    }
    return groups;
}

std::optional<ItemRecipe> ComposeConfig::getItemCompose(int id) {
    // Equip is left out because its rows have another layout. If two kinds used the same id, the
    // lower kind would win.
    for (int kind = Ticket; kind < Equip; ++kind)
        if (const Value& row = recipesOf(kind)[id]) return ItemRecipe(id, row);
    return {};
}

std::vector<ComposeConfig::EquipGroup> ComposeConfig::getEquipComposeGroup() {
    std::vector<EquipGroup> groups;
    for (const Value& row : groupsOf(Equip).items()) {
        EquipGroup& group = groups.emplace_back(row["typeName"].text());
        for (const Value& type : row["subTypes"].items()) group.group.push_back({type["subTypeName"].text(), numbers(type["ids"])});
    }
    return groups;
}

EquipRecipe ComposeConfig::getEquipComposeById(int id) { return {id, recipesOf(Equip)[id]}; }

// The map holds copies of the pieces, so later changes in the bag do not show in it.
std::map<int64_t, BagItem> ComposeConfig::getCanComposeEquip(const std::vector<int>& bids, int star) {
    std::map<int64_t, BagItem> pieces;
    for (const auto& [id, piece] : RoleBagController::getInstance().roleBagList)
        if (isInput(piece, bids, star)) pieces.emplace(id, piece);
    return pieces;
}

int64_t ComposeConfig::getGemUpCoinCost(int gemBid) { return GetConfig("compose")["jewelUplevCoin"][gemBid].toInt64(); }

// Returns the lowest kind that uses the material. For equipment only `extraCost` is searched, so a
// piece that serves as one of the `sourceBids` does not count as a material.
int ComposeConfig::getKindOfMaterial(int bid) {
    for (int kind = Ticket; kind <= Equip; ++kind)
        for (const auto& [id, row] : recipesOf(kind).entries())
            if (std::ranges::count(costs(row[kind == Equip ? "extraCost" : "sourceItems"]), bid, &ItemCost::bid)) return kind;
    return 0;
}
