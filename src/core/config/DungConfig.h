// The dungeons: `dungeon` has their rows by id, `dungBox` what the hall, the runs and the clear screens need beside them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"

class DungConfig {
public:
    static const Value& getDataByBid(int bid);
    static std::vector<int> getDungBidsByType(int type);

    static std::string getDungOpenTime(int bid);  // "9:00 - 22:30"
    static std::string getDungLevLimitStr(int bid);  // "巅峰80级"
    static const std::string& getFloorName(const Value& dungeon, int floor);  // the dungeon's own, where its floors have none
    static std::string getGrade(int grade);  // 1 to 5: "S" to "D"; "" for no grade
    static std::string getGradePicture(int grade);

    static const Value& getBox(std::string_view section);  // of `dungBox`
    static const Value& getDungDrop(int bid);  // drop ids by floor
    static const Value& getDropItemInfo(int dropId);
    static const Value& getClearConf(int key);  // lines of the clear screen: GameConfig::DungeonClearShowType and argument
    static const Value& getDungChallengeTipsConf(int challengeId, int floor = 1);  // `power`: what the role should have
    static const Value& getTestBossConf();
    static const Value& getTempleBossConf();
    static bool isTempleDungon(int bid);
    static const Value& getMysteryClass(int floor);  // the group of mystery floors that holds it

    // For the role's VIP level: runs of a type each day, and how many more gold may buy of a type or a dungeon. `kind` as in DungeonRuns.
    static int getDungCountByType(int type);
    static int getBuyCount(int kind, int key);
    static int ofVipBand(const Value& bands, int vip);  // the number of the band {lowest level, highest level, number}; 0 without one
    static bool isCountedByType(int type);  // the others are counted by dungeon

    static const Value& getTowerConfByFloor(int floor);
    static std::vector<Value> getDungTowerList(int floor);  // it and its neighbours
    static const Value& getStarDes(int bid);
};
