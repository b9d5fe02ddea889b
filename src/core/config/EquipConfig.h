// What forging makes of equipment: strengthening, washing, legendary attributes, gems and their refining, suits, king equipment,
// cast souls, rings, and what the two treasure hunts show. A look-up that finds no row gives nothing, 0 or an empty text.
//
// Equipment types are those of its items, 0 to 16; positions those of GameConfig::EquipPos. Attributes come as `code` and
// `value` unless said otherwise.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/item/BagItem.h"
#include "engine/base/Value.h"

struct ItemInfoVo;

class EquipConfig {
public:
    // --- Strengthening
    static const Value& getEquipStrengthenData(int eType, int lev);  // `attr` (pairs code, value), `score`, `coin`, `expMax`, ...
    static int getEquipStrengthenMaxLev(int stage);
    static int getEquipShowStrengthenLev(const BagItem& item);  // no more than its stage allows
    static std::map<int, double> getEquipStrengthenAdd(const BagItem& item);  // by attribute code

    // --- Washing
    struct WashPos {
        int pos, lev;
    };
    static std::vector<WashPos> getEquipWashPosList();  // those that can be washed first
    static const Value& getEquipPosWashOpenLev(int pos);  // a number; nothing for a position that is never washed
    static const Value& getEquipWashCost(int lockCount);
    static int getEquipWashAttrBaseVal(int code);
    static int getEquipWashAttrQuality(int code, int64_t value);

    // --- Legendary attributes
    static const Value& getEquipChuanQiAdd(int id);  // `quality`, `score`, `attr`
    static const Value& getChuanQiAttrNumDesc(int quality, int star, int stage);  // `chuanqiQuality`, `describe`
    static const Value& getChuanQiAttrPreIds(int quality, int star, int stage);  // what a ring may have: a list of ids
    static std::vector<int> getChuanQiAttrPreview(const ItemInfoVo& item, int chuanqiQuality);
    static double getScoreById(int id);  // for the role as it is; 0 until its attributes are known

    // --- Gems, and their holes from 1
    static const Value& getGemPosList(int eType);  // `eqmStage`, `vip` of each hole
    static const Value& getGemPosActCondition(int eType, int hole);
    static bool isGemPosAct(int eType, int stage, int hole);
    static int getJewelNum(int eType, int stage);  // how many holes are open
    static int getGemPosType(int eType, int hole);
    static std::string getGemPosName(int eType, int hole);
    static const Value& getGemDataById(int bid);  // `type`, `lev`, `attr`, `miniIcon`, `nextBid`, `costItemNum`
    static const Value& getEquipGemAdd(int bid) { return getGemDataById(bid)["attr"]; }
    static const std::string& getGemMiniIconById(int bid) { return getGemDataById(bid)["miniIcon"].text(); }
    struct HeldGem {
        int bid;
        int64_t quantity;
        Value row;
    };
    static std::vector<HeldGem> getGemsByGemType(int gemType);  // in the bag, the best first
    static std::map<int, int64_t> getEquipGemTotalAttrs(const std::vector<ItemJewel>& jewels);  // by attribute code
    static int getEquipRefineType(int pos);
    static const Value& getJewelRefineData(int pos, int lev);  // `attr`: how much more the gems give, 0.02 is 2 %
    static const Value& getJewelRefineCostData(int pos);

    // --- Suits
    static int getEquipSuitId(int suitType, int eType, int stage);
    static int getEquipIsCanSuit(int eType);  // 0: it takes no suit
    static const Value& getEquipSuitCost(int suitId, int eType);
    static const Value& getEquipSuitData(int suitId);  // `type`, `name`, `effectNum`, `attrs`
    static int getEquipSuitNum(int suitId, const std::vector<BagItem>& equipList);
    static int getEquipSuitNum(int suitId);  // of what the role wears
    static std::string getEquipSuitName(const BagItem& item);  // goes before its name

    // --- King equipment: its attribute grows with the level
    static const Value& getEquipForeverCnf(int bid);  // `scoreMax`, `scoreRatio`
    static double getForeverScore(int bid, int ownerLev);  // 0 for any other piece
    static const Value& getEquipForeverAdd(int bid) { return getEquipForeverCnf(bid)["attr"].at(0); }  // `code`, `ratio`, `max`

    // --- Cast souls
    static const Value& getEquipCastSoul(int eType);
    static const Value& getCastSoulCnf(int pos, int rank);
    static const Value& getCastSoulNeed(int pos, int rank, int lev);
    static const Value& getProtectSoulCnf(int lev);

    // --- Rings
    static const Value& getRingStageUpData(int stage);
    static int getRingBidByStage(int stage, int quality);

    // --- Treasure hunts. Places: 1 left, 2 right, 3 in the middle.
    static std::vector<Value> getEquipDrawPreviewByPos(int place);
    static std::vector<Value> getPeakDrawPreviewByPos(int place);
    static const Value& getEquipDrawCostByType(int type);
    static int getEquipDrawCostGold();
    static int getEquipDrawGetEffectId(int bid);
};
