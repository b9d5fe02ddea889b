// The field bosses: where they stand, what they drop, and what the ways to them cost.
#pragma once

#include <string>
#include <vector>

#include "core/scene/map/MapPoint.h"
#include "engine/base/Value.h"

class BossConfig {
public:
    enum Kind { World = 1, Home, Hell, DropRecords, Ridge, Private, Relic };  // also the tabs of the boss window
    static const Value& getBoss(int monBid);  // nothing for other monsters
    static Kind getKind(int monBid);  // 0 for other monsters
    static Cell getCell(int monBid);
    static std::string getName(int monBid);  // of any monster: "混世魔王 Lv.60"
    static const Value& getMisc();

    static const std::vector<Value>& getFloors();  // of the boss home
    static const Value& getFloor(int floor);  // counted from 1
    static int getFloorOf(int monBid);  // 0: it lives elsewhere
    static int getFloorByMap(int mapBid);  // 0: another map
    static const Value& getHell();  // each `mapBid` and `boss`; the last two also `list`, what else is there
    static const Value& getRidge();
    static const Value& getRelic();
    static bool isHellMap(int mapBid);

    static const Value& getMapBosses(int mapBid);  // where refresh cards work: `boss`, and `type` 10 for the world server's islands
    static bool isCardFor(int cardBid, int mapBid);

    static const Value& getPrivateBosses();  // by monster
    // gold: what stands in for all of them.
    struct Ticket {
        int bid = 0, num = 0, gold = 0;
    };
    static Ticket getPrivateTicket(int entry);  // of the day's entries to private bosses, from 1
};
