// The riddles of the lantern feast, and the page that announces them. EVENT_DAILY_LANTERN_RIDDLE_QUES, _INFO, _RANK and _STATUS bring
// msg::s13636, s13637, s13638 and s13641.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class LanternRiddles final : public Ctrl<LanternRiddles> {
public:
    LanternRiddles();

    std::vector<msg::RankReward> dailyLanternRiddle;  // by place
    int dailyLanternQuesBid = 0, dailyLanternQuesSeq = 0, dailyLanternQuesNum = 0;
    int64_t dailyLanternQuesTs = 0;  // until when it can be answered
    void c13636();
    void c13637();
    void c13638();
    void c13639(const std::string& answer);
    void c13640();
    void c13641();
    void checkLanternRiddleRed();  // also for the page, after it has marked the day's first opening

private:
    void showIcon();
};
