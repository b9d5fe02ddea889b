// What is known of bosses that return after their deaths: of those in the fields, and of others that are followed alike.
// A followed one is announced before it returns.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/system/TimerTool.h"

class Node;

struct BossState {
    bool isAlive = true;
    int64_t cd = 0;  // when a slain one is back, in server time
    bool isCare = false;  // the player follows it
    struct Kill {
        int64_t time = 0;
        std::string name;
    };
    std::vector<Kill> kill = {};  // the newest first
    int64_t secondsLeft() const;  // until it is back; 0 for a living one
};

class BossStates : public Owner {
public:
    // `request` tells the server whether the player follows a boss.
    explicit BossStates(std::function<void(int monBid, bool isCare)> request);

    const BossState* find(int monBid) const;  // nothing while the server has not told of it
    const BossState& get(int monBid) const;  // then one that lives
    void set(int monBid, BossState state);  // and the reminder anew
    void follow(int monBid, bool isCare);

private:
    void remind(int monBid);
    void announce(int monBid);

    std::function<void(int monBid, bool isCare)> request_;
    std::map<int, BossState> states_;
    struct Reminder {
        Timer timer;
        Weak<Node> shown;
    };
    std::map<int, Reminder> reminders_;
};
