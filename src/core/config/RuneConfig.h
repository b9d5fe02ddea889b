// The runes by their ids (table `rune`), and what else concerns them (`runeDrop`): slots, hunt, exchange, composing, tower.
// An id is type * 1000 + quality * 100 + level.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Value.h"

class RuneConfig {
public:
    static constexpr int Crystal = 99, Essence = 100;  // types that nobody wears

    static constexpr int getRuneId(int type, int quality, int level = 1) { return type * 1000 + quality * 100 + level; }
    static const Value& getRuneById(int type, int quality, int level) { return getRuneInfoById(getRuneId(type, quality, level)); }
    static const Value& getRuneInfoById(int id);
    static bool isWearable(int type) { return type > 0 && type < Crystal; }

    // --- Levels. What a rune has learned is counted in experience.
    static int64_t getCanAddExp(const Value& rune);  // above level 1
    static const Value& getExpCanUpLevData(int id, int64_t exp);  // what becomes of it with so much more

    // --- What the tower opens
    static int getRunePosCost(int pos);  // the floor that opens the slot; 0: open from the start
    static int getTypeFloor(int type);  // the same for a type of runes
    static std::string getRuneTowerPosTip(int pos);  // "" for a slot that no floor opens
    static std::string getNextRunePosTip(int slots);  // the same for the next one after so many
    static std::string getRuneUnlockStr(int id);

    static const Value& getAllType();  // types that the hunt shows
    static const Value& getRuneDrop(int boxBid);  // runes of which a box gives one; nothing for other items
    static const Value& getRuneList();  // those of the overview
    static const Value& getExchangeList();
    static const Value& getRuneGetCostByType(int kind);  // of a free hunt, of one and of ten

    // --- Composing, by the product's id at level 1
    static const Value& getRuneComposeDataById(int id);
    struct ComposeGroup {
        std::string name;
        std::vector<Value> group;
    };
    static std::vector<ComposeGroup> getRuneComposeGroup();

    // --- The tower. A floor is its class * 10 and a number from 1 to 8; 0 lies before the first one.
    static const Value& getTowerData(int floor);  // `runePos`, `runeType`: the slot and the types that it opens
    static int getNextRuneTower(int floor);  // the same one: it is the top; 0: unknown
    static bool getBtnConNoShow(int floor);  // after it the tower does not offer to go on
    static std::string getRuneTowerName(int64_t floor);  // "镇妖塔4层"; the number itself where there is no such floor
    // The part of the tower that holds the next floor, from the top down.
    struct Floor {
        int floor, showFloor;
        std::string rewardTitle, rewardText;
        // A type of runes, or a slot.
        struct Opened {
            bool isType;
            int id;
        };
        std::vector<Opened> reward;
        const Value& conf;
    };
    static std::vector<Floor> getCurRuneTowerData(int floor);
};
