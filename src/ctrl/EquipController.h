// Equipment: how much a piece is worth to the role, whether the role may wear it, and the way to put it on. Forging comes on top
// of this. Scores and tests take the own role as it is now.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "core/item/BagItem.h"
#include "core/system/Session.h"
#include "engine/base/Value.h"

struct ItemInfoVo;

class EquipController final : public Ctrl<EquipController> {
public:
    EquipController();

    // --- Scores, of a kind of item or of one that somebody holds. The level is that of its owner; none: the own role's.
    using Level = std::optional<int>;
    static double getEquipScore(int bid, const BagItem* item = nullptr, Level roleLv = {});          // as the tips tell it
    static double getRealScore(int bid, const BagItem* item = nullptr, Level roleLv = {});           // to this role: for comparing
    static double getForeverScore(int bid, Level roleLv = {});           // what king equipment adds
    static double getAvgScore(int bid, const BagItem* item = nullptr, Level roleLv = {});            // with its strengthening

    // --- Whether the role may wear it
    static bool isEquipmentItem(int bid);
    static bool isEquipCareerMatch(const ItemInfoVo* info);              // career and grade
    static bool isEquipCareerMatchEx(const ItemInfoVo* info);            // career alone
    struct Missing { int code; Value attrDef; int64_t need, diff; };     // attrDef: the attribute's row
    static std::vector<Missing> getEquipAttrCond(const ItemInfoVo& info);            // attributes that it asks and the role lacks
    static bool equipCondtionMatch(const ItemInfoVo* info);              // all of it; free attribute points count
    void checkCanWear(const BagItem& item, int toPos = -1);  // wears it, or asks or tells what is missing; a second ring asks where

    // --- What forging has made of it
    static bool isEquipForged(const BagItem& item);
    static bool isStrengthenMax(const BagItem& item);
    static bool isRefineMax(const BagItem& item);
    static bool checkMoreGemHole(int bid, int pos);          // worn there, it would have no room for all gems of the present piece
    static bool carriesOver(const ItemInfoVo& info, const BagItem& worn);            // a piece of that kind has room for the other's strengthening and gems
    static std::map<int, int64_t> getGemTotalAttr();         // of all gems worn, by attribute code

    std::set<int> washUnLockPos;                             // where washing is unlocked
    void checkEquipDrawFirst();                              // the red dot of the treasure hunt
    void c11376(int64_t id);                                 // takes a piece apart
};
