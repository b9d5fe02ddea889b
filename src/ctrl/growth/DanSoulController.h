// The dan soul: it grows by levels and stages, which bring skills, and floats beside the role in the look of a stage.
#pragma once

#include <array>
#include <cstdint>
#include <set>

#include "core/system/Session.h"

class DanSoulController final : public Ctrl<DanSoulController> {
public:
    DanSoulController();

    struct DanSoulInfo {
        int stage = 0, lev = 0, bid = 0;
        int64_t power = 0;
        std::set<int> skill_bids;
    };
    DanSoulInfo danSoulInfo;  // stage 0: the server has told nothing yet

    // What asks for a red dot: the next level, and the number of dan spirits that can be taken.
    enum Hint { LevUp = 0, Spirits = 1 };
    std::array<int, 2> redPointInfo{};
    bool isDue() const { return redPointInfo[LevUp] + redPointInfo[Spirits] > 0; }

    bool isActSKill(int skillBid) const { return danSoulInfo.skill_bids.contains(skillBid); }
    bool isMaxStageMaxLev() const;

    void c12611();
    void c12612();  // raises it by a level
    void c12613(int bid);  // shows that look

private:
    void checkDanSoulRed();
    void dispatchRedEvent();
};
