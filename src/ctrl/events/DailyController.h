// The activities of each day: how often each was done, the points for that, and what was missed yesterday. What it shows stands in
// the daily window. When one of the server's schedule begins, a quick tip offers the way there.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/config/Hooks.h"
#include "core/system/Session.h"
#include "daily.pb.h"
#include "engine/base/Value.h"

struct ActivityIcon;

namespace Hooks {
inline Hook<bool()> isFactionBattleIn{false};  // by FactionBattleController: the guild takes part
inline Hook<bool()> isFactionBattleSrvIn{false};  // by FactionBattleSrvController: the same between servers
inline Hook<bool(int dungType)> checkIsDoubleDung{false};  // by DungController: it gives twice as much now
}

class DailyController final : public Ctrl<DailyController> {
public:
    enum Tab { Need = 1, Time, Back };
    enum BackMode { ForGold = 1, ForCoin };  // gold also brings back the times that VIP gives

    DailyController();

    // --- What the server has told
    int _actPoint = 0;
    std::map<int, int> _actList;  // how often, by activity
    std::set<int> _actGetReward;  // points whose reward was claimed
    std::map<int, msg::ExpBack> _expBackList;  // by retrieval
    int64_t back_time = 0;  // the day that those are from

    // --- The rules, for an id of the table
    enum State { Open, Later, Over, OtherDay, Done, Locked };  // in the order of the lists; Done only for those of the whole day
    int countOf(int id) const;
    bool isUsedUp(int id) const;  // done as often as it counts
    bool isOpen(int id) const;  // for the role, whatever the time
    bool isListed(int id) const;
    State stateOf(int id) const;
    bool isDue(int id) const { return stateOf(id) == Open && canGoOn(id); }
    static std::string nextStart(int id);  // "20:00"; "" for no more today
    bool isActOpen(int activity) const;  // one of the schedule

    // --- The way to it: its quest, its NPC or its window
    static bool leadsAnywhere(int id);
    void go(int id) const;

    void addTips(int id);  // it has begun
    bool hasRedPoint(Tab tab) const { return _redPoint[tab - 1]; }

    void c13630();
    void c13632(int point);  // claims their reward
    void c12555();
    void c12556(int backId, BackMode mode, int count);
    void c12557(BackMode mode);  // all that there is
    void c12258();

private:
    static int timesOf(int id);
    bool canGoOn(int id) const { return countOf(id) < timesOf(id) && leadsAnywhere(id); }
    bool isRunning(int activity) const;
    void addActTips(const std::vector<ActivityIcon>& activities);
    void checkRed();
    bool checkBackRed();
    void setRedPoint(Tab tab, bool state);
    std::array<bool, 3> _redPoint{};
};
