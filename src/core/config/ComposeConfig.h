// What the furnace makes, and of what. A recipe is known by its key.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/item/BagItem.h"
#include "engine/base/Value.h"

struct ItemCost {
    int bid = 0;
    int64_t num = 0;
};

// Counted materials become an item.
struct ItemRecipe {
    ItemRecipe() = default;
    ItemRecipe(int id, const Value& row);
    int id = 0;
    int returnBid = 0, returnNum = 0;
    std::vector<ItemCost> sourceItems;
    int64_t coin = 0;  // bound copper for each time
    int rate = 0;  // per cent of success
    int career = 0;  // 0: for everybody
};

// Chosen pieces of equipment, all of one star, become a better one. For a ring the worn one is raised.
struct EquipRecipe {
    EquipRecipe() = default;
    EquipRecipe(int id, const Value& row);
    int id = 0;
    int returnBid = 0, returnStar = 0;
    std::vector<int> sourceBids;  // any of them; the first stands for all in texts
    int sourceStar = 0, sourceNum = 0;  // sourceNum: no fewer
    struct Rate {
        int num, percent;
    };
    std::vector<Rate> rate;  // by how many are put in; the last one fills all places
    std::vector<ItemCost> extraCost;
    std::string posName;
    int equippedBid = 0, equippedStar = 0;  // the worn ring; 0: no ring is made
    int showLevMin = 0;  // from this level of the role on

    int slotCount() const { return rate.empty() ? 0 : rate.back().num; }
    int rateFor(int num) const;
    bool takes(const BagItem& piece) const;
};

class ComposeConfig {
public:
    enum Kind { Ticket = 1, Item, Soul, ForeverEqm, Jewel, Equip };  // the last one has groups of its own

    struct Group {
        std::string name;
        std::vector<ItemRecipe> group;  // two and more
        std::optional<ItemRecipe> compseData;  // the only one
    };
    static std::vector<Group> getComposeGroup(int kind);
    static std::optional<ItemRecipe> getItemCompose(int id);  // of any kind

    struct SubType {
        std::string subTypeName;
        std::vector<int> ids;
    };
    struct EquipGroup {
        std::string name;
        std::vector<SubType> group;
    };
    static std::vector<EquipGroup> getEquipComposeGroup();
    static EquipRecipe getEquipComposeById(int id);  // an empty one for an unknown key

    // What of the bag a recipe takes, by its own id. A piece that was forged is safe, unless it is a ring.
    static std::map<int64_t, BagItem> getCanComposeEquip(const std::vector<int>& bids, int star);
    static int64_t getGemUpCoinCost(int gemBid);  // 0 for the best gems
    static int getKindOfMaterial(int bid);  // where something is made of it; 0: nowhere
};
