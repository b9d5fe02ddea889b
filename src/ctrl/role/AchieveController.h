// How far the role has come with its achievements. What changes comes with msg::s10995; windows listen to that.
#pragma once

#include <cstdint>
#include <map>

#include "achieve.pb.h"
#include "core/system/Session.h"

class AchieveController final : public Ctrl<AchieveController> {
public:
    AchieveController();

    enum Status { Early, Reached, Claimed };
    int64_t point = 0;  // of all that are reached
    std::map<int, msg::Achieve> achieves;  // by their ids
    bool hasReward(int kind, int group = 0) const;  // to be claimed, in a class or one of its groups; 0: any

    void c10995();
    void c10997(int id);  // claims its reward
};
