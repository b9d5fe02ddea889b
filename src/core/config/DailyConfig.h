// The activities of each day, and what those of yesterday still give.
#pragma once

#include <vector>

#include "engine/base/Value.h"

class DailyConfig {
public:
    enum List { Need = 1, Time };  // those of the whole day, and those with hours of their own
    static const Value& getDataById(int id);  // nothing for an unknown one
    static std::vector<int> getActListByIndex(int list);
    static const Value& getActData();  // rewards for points: `point`, `reward`; the most points last
    static int getAutoBotItem();  // gives time to hang up while offline
    static int getIdOfActivity(int activity);  // of the server's schedule; 0: none of these
    static bool isAnnounced(int activity);  // a tip tells that it has begun

    static const std::vector<Value>& getBackList();  // what can be retrieved: `id`, `name`
    static const Value& getBackPrice(int backId, int lev);  // of one time, and what it gives: `coin`, `coinAssets`, `gold`, `goldAssets`
};
