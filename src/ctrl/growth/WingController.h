// The wings that the own role has: their level, their looks, and which one it wears.
#pragma once

#include <map>

#include "core/item/Services.h"
#include "core/system/Session.h"

namespace msg {
class s13901;
class s13902;
class s13903;
class s13904;
}

class WingController final : public Ctrl<WingController>, public WingStars {
public:
    WingController();

    struct WingInfo {
        int lev = 0;
        int64_t exp = 0, power = 0;
        int show_bid = 0;
    };
    WingInfo wingInfo;  // level 0: it has none yet
    struct WingStar {
        int star = 0;
        int64_t star_progress = 0;
    };
    const WingStar* getWingStarData(int bid) const;  // nothing while the look is not activated
    bool isWingAct(int bid) const { return getWingStarData(bid); }
    int64_t getCurWingPro(int bid) const;
    int64_t getMissing(int bid) const;  // so many of its item lead to the next star; -1: it is at the top
    static bool isLocked(int bid);  // the role lacks the career turn

    // What asks for a red dot.
    enum Hint { LevUp = 1, StarUp = 2, Feathers = 3 };
    std::map<int, int> redPointInfo;
    void dispatchRedEvent();

    void useStarUpItem(int itemBid) override;
    void c13901();
    void c13902(int itemBid, int64_t num);  // feeds them
    void c13903(int bid, int type);  // 1 activates a look, 2 raises its star
    void c13904(int bid);  // wears that look

private:
    void s13901(const msg::s13901& d);
    void s13902(const msg::s13902& d);
    void s13903(const msg::s13903& d);
    void s13904(const msg::s13904& d);
    void countHints();

    std::map<int, WingStar> looks_;
};
