// The achievements. A row has no id: its place in the table, from 1, is the one by which messages name it.
#pragma once

#include <vector>

#include "core/item/Reward.h"

class AchieveConfig {
public:
    enum Type { Points = 1, Level, Power, Tasks, Beasts, Titles, Fashions, Guesses, Days };  // what the row's `proc` counts

    static const std::vector<Value>& getAll();
    static const Value& getAchieve(int id);  // nothing for an unknown one
    static const std::vector<Value>& getClasses();  // `name`, and the names of its `groups`; both count from 1
    static std::vector<Reward> getRewards(int id, int career);  // currencies as the items that stand for them
};
