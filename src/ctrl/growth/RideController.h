// The mount that the own role has: its training, its looks, and how the role gets on and off. Whether it rides shows in its looks.
#pragma once

#include <map>
#include <vector>

#include "core/scene/Services.h"
#include "core/system/Session.h"

namespace msg {
class s12601;
class s12604;
class s12605;
class s12607;
}

class RideController final : public Ctrl<RideController>, public RideService {
public:
    RideController();

    struct RideInfo {
        int stage = 0, lev = 0;
        int64_t exp = 0;
        int bid = 0;
        int64_t power = 0;
    };
    RideInfo rideInfo;  // stage 0: it has none yet
    struct RideStar {
        int star = 0;
        int64_t star_progress = 0;
    };
    const RideStar* getRideStarData(int bid) const;  // nothing while the look is not activated; those of stages have none
    bool isRideAct(int bid) const;
    bool isHaveSKill(int bid) const;
    bool isStageMax() const;
    bool checkTrainStatus() const;  // it can be trained now
    std::map<int, double> getRideTotalAddAttr(int stage, int lev, const std::vector<int>& bids) const;

    // What asks for a red dot: 1 looks that can rise, 2 attribute medicines that can be taken.
    std::map<int, int> redPointInfo;
    void dispatchRedEvent();

    void c12601();
    void c12602() override;  // gets on
    void c12603() override;  // and off
    void c12604(int bid);  // wears that look
    void c12605(int autoBuy, int kind);  // trains it: 0 with the stage's item, 1 with the blessing one
    void c12607(int bid, int isAct);  // 0 activates a look, 1 raises its star
    void c12609(int isAuto);

private:
    void s12601(const msg::s12601& d);
    void s12604(const msg::s12604& d);
    void s12605(const msg::s12605& d);
    void s12607(const msg::s12607& d);
    void wear(int bid);

    std::map<int, RideStar> looks_;
};
