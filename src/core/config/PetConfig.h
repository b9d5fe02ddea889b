// The pets, their stages, the level that they share, and their soul stones. A look-up that finds no row gives nothing.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"

struct BagItem;

class PetConfig {
public:
    static std::vector<Value> getPetList();  // by `seq`
    static const Value& getDataByBid(int bid);
    static const Value& getCompanion(int bid);  // who walks beside a player: a pet, or a baby of a couple
    static const Value& getStageDataByBidAndStage(int bid, int stage);  // `expMax` to the next one, `score`, `attr`; nothing above the last
    static const Value& getLevDataByLev(int lev);  // `expMax`, `atk`, `attr`; nothing above the last
    static const Value& getSoulList();

    enum Unlock { ByPet = 1, ByItem = 2 };
    // That pet at that stage, or so many of that item.
    struct Condition {
        int kind, arg, count;
    };
    static Condition getUnlockCondition(const Value& pet);

    static const Value& getPetByItem(int itemBid);  // that the item brings; nothing for any other item
    static int getPetBidByItemBid(int itemBid) { return getPetByItem(itemBid)["bid"].toInt(); }
    static int getPetBidByResId(int resId);
    static const std::string& getPetNameByNumber(int64_t number);  // the id by which rankings name a pet

    // What pets eat. Equipment that was forged, a suit's piece and king equipment are spared.
    static constexpr int kSwallowMaterial = 112, kFood = 504;  // types of items
    static bool canSwallow(const BagItem& item);
    static int64_t getSwallowExp(const BagItem& item);  // of one, for the level; 0: it can't be swallowed
    static int64_t getStageExp(const BagItem& item);  // of one, for the stages
};
