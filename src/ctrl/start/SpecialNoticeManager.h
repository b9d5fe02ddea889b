// The client's own announcements, from the table `specialBroadcast`: when the role reaches some levels, in the first days of a
// server, and from time to time. One shows after the other, as a banner, as a line of the system, or both.
#pragma once

#include <deque>
#include <set>

#include "core/system/Session.h"
#include "engine/base/Value.h"

class SpecialNoticeManager final : public Ctrl<SpecialNoticeManager> {
public:
    void init();
    void GMTest(double period = 15);  // for developers: the repeated ones come this often

private:
    struct Cycle {  // each of its lines once, in any order, and again
        const char* section;
        bool (*fits)(const Value& row);
        std::set<int> played = {};
        Timer timer = {};
    };
    void start(Cycle& cycle, double period);  // 0: as the table says
    void checkLevel();
    void choose(Cycle& cycle);
    void playNext();
    void play(const Value& row);

    Cycle cycles_[2];
    std::deque<Value> queue_;
    Timer queueTimer_, busy_;

public:
    SpecialNoticeManager();
};
