// The spirit stones by their ids (table `spirit`), how each kind looks (`spiritRes`), and what else concerns them: slots, exchange,
// composing. An id is type * 1000 + quality * 100 + level. The table has each kind at level 1; the other levels follow from that.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Value.h"

class SpiritConfig {
public:
    static constexpr int Crystal = 99;  // a type that nobody wears
    static constexpr int HeartSlot = 7;

    static constexpr int getSpiritId(int type, int quality, int level = 1) { return type * 1000 + quality * 100 + level; }
    static const Value& getSpiritCnf(int id);
    static const Value& getNextLvCnf(int type, int quality, int level) { return getSpiritCnf(getSpiritId(type, quality, level)); }
    static const Value& getSpiritResCnf(int type, int quality);
    static Value getAttrs(const Value& spirit);  // all that a row gives: `attr`, then `roleAttr`
    static bool checkSpiritHeart(int type);  // for the heart slot

    // --- Levels. What a stone has learned is counted in essence.
    static int64_t getCanAddExp(int type, int quality, int level);  // above level 1
    static const Value& getExpCanUpLevData(int id, int64_t exp);  // what a stone of level 1 becomes with so much more

    // --- A composed stone counts as the types that it combines. One of a single type is that one, refined.
    static const Value& getCellByType(int type, int quality);
    static const Value& getBaseCellByType(int type, int quality);  // the plain types in it, none of a plain stone
    static const Value& getBaseCompose(int type, int quality);  // the recipe that makes it
    struct ComposeGroup {
        std::string name;
        std::vector<Value> group;
    };
    static std::vector<ComposeGroup> getSpiritComposeGroup();

    static const Value& getHoleCnf();  // the slots by their numbers
    static int getBagSize();
    // For so many pieces, from that level on.
    struct Offer {
        int id, piece, lev;
    };
    static std::vector<Offer> getExchangeList();
};

// One stone, in the bag or worn.
struct Spirit {
    int64_t id = 0;  // 0: none, or one that is only shown
    int index = 0;  // the id of its row

    int type() const { return index / 1000; }
    int qlty() const { return index / 100 % 10; }
    int lev() const { return index % 100; }
    const Value& conf() const { return SpiritConfig::getSpiritCnf(index); }
    const Value& nextConf() const { return SpiritConfig::getNextLvCnf(type(), qlty(), lev() + 1); }  // nothing at the top
    const Value& kind() const { return SpiritConfig::getSpiritResCnf(type(), qlty()); }
    explicit operator bool() const { return index > 0; }
};
