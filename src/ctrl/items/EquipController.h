// Equipment: how much a piece is worth to the role, whether the role may wear it, the way to put it on, and forging: its requests,
// what the server tells besides the pieces themselves, and what can be done now. Scores and tests take the own role as it is now.
//
// A changed piece is in the bag's stores before the answer comes. So a page follows the answer: on([this](const msg::s11386& d) { ... });
// Here its text has been shown by then.
#pragma once

#include <array>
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
    static double getEquipScore(int bid, const BagItem* item = nullptr, Level roleLv = {});  // as the tips tell it
    static double getRealScore(int bid, const BagItem* item = nullptr, Level roleLv = {});  // to this role: for comparing
    static double getForeverScore(int bid, Level roleLv = {});  // what king equipment adds
    static double getAvgScore(int bid, const BagItem* item = nullptr, Level roleLv = {});  // with its strengthening

    // --- Whether the role may wear it
    static bool isEquipmentItem(int bid);
    static bool isEquipCareerMatch(const ItemInfoVo* info);  // career and grade
    static bool isEquipCareerMatchEx(const ItemInfoVo* info);  // career alone
    // attrDef: the attribute's row.
    struct Missing {
        int code;
        Value attrDef;
        int64_t need, diff;
    };
    static std::vector<Missing> getEquipAttrCond(const ItemInfoVo& info);  // attributes that it asks and the role lacks
    static bool equipCondtionMatch(const ItemInfoVo* info);  // all of it; free attribute points count
    void checkCanWear(const BagItem& item, int toPos = -1);  // wears it, or asks or tells what is missing; a second ring asks where

    // --- What forging has made of it
    static bool isEquipForged(const BagItem& item);
    static bool isStrengthenMax(const BagItem& item);
    static bool isRefineMax(const BagItem& item);
    static int gemIn(const BagItem& item, int hole);  // its kind, 0 for none
    static bool checkMoreGemHole(int bid, int pos);  // worn there, it would have no room for all gems of the present piece
    static bool carriesOver(
        const ItemInfoVo& info, const BagItem& worn);  // a piece of that kind has room for the other's strengthening and gems
    static std::map<int, int64_t> getGemTotalAttr();  // of all gems worn, by attribute code

    // --- Red dots: what can be done with the worn pieces. Whenever one is known anew, EVENT_MAINUI_RED_TIPS comes with kForgeRed.
    static constexpr int kForgeRed = 103;
    enum Red { Strengthen = 1, GemSet, Suit1, Suit2, Wash, Refine = 7, CastSoul, RingStageUp };
    std::array<int, 10> redPointInfo{};  // by Red; 0: nothing to do
    bool isRed(const std::vector<Red>& slots) const;  // one of them
    // Of one worn piece.
    static bool checkStrengthen(const BagItem& item);
    static bool checkGemSet(const BagItem& item);
    static bool checkGemHole(const BagItem& item, int hole);  // one of its holes, from 1
    static bool checkGemUp(int gemBid);  // there are enough of its kind to raise it
    static bool checkSuit1(const BagItem& item);
    static bool checkSuit2(const BagItem& item);
    static bool checkEquipRefine(const BagItem& item);
    static bool checkRingStageUp(const BagItem& item);
    static bool holdsAll(const Value& costItems);  // the bag has each `itemBid`, `itemNum` times
    void checkRed(const std::vector<Red>& slots);  // works them out again, and tells
    void checkEquipRed() { checkRed({Strengthen, GemSet, Suit1, Suit2, Wash, Refine, RingStageUp}); }
    void cancelFirstOpenWashUI();  // the page for washing has been seen
    void checkEquipDrawFirst();  // that of the treasure hunt

    // --- Washing
    std::set<int> washUnLockPos;  // where it is unlocked
    int washFreeLeftTime = 0;  // free ones left today
    std::map<int, std::set<int>> tempLockList;  // the locked lines of each place; the page writes them, too
    void c11306();
    void c11307(int pos);  // unlocks the place
    void c11308(int64_t id);  // opens one more line of the piece
    enum WashType { Plain = 1, WithGold, WithOrange, WithRed };
    void c11309(int64_t id, int type = Plain, const std::set<int>& locked = {});

    // --- Souls, of places 0 to 7. EVENT_CASTSOUL_INFO, _UNLOCK with the place, _UPLV_UPGRADE and _PROTECT_UP tell of changes.
    struct Soul {
        int pos = 0, rank = 0, lev = 0;
        bool isOpened = false, canOpen = false;
    };
    std::map<int, Soul> _soulData;  // empty until c11383 was answered
    int _soulLev = 0;  // that of the protecting soul
    std::set<int> _castSoulRedPoint;  // places where something can be done
    bool isHaveOpened() const;
    void c11380(int pos);  // opens it
    void c11381(int pos);  // the next level or rank
    void c11382();  // the protecting soul's next level
    void c11383();
    void c11384();  // asks for the red dots

    // --- All other forging of a worn piece. Gems are in holes from 1.
    void c11301(int64_t id);  // one step of strengthening
    void c11302(int64_t id, int hole, int gemBid);  // sets a gem
    void c11303(int64_t id, int hole);  // takes it out
    void c11304(int64_t id, int hole, bool isFixGold = false);  // raises it; gold makes up for missing gems
    void c11315(int64_t id, int itemBid, int64_t num);  // refines its gems
    void c11360(int64_t id, int suitType, int suitId);
    void c11376(int64_t id);  // takes a piece apart
    void c11386(int pos);  // the next stage of the ring there

    // --- The treasure hunt
    void c10541();  // what the own role drew
    void c10542(int type, bool isFixGold = false);  // draws; gold makes up for missing tokens
    void c10543();  // what everybody drew

private:
    bool isWashDue() const;
    void tellRed();
    bool isFirstOpenWashUI_ = true;
};
