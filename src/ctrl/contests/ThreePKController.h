// The fight of the three realms: everybody fights for one of them, and for his own score.
#pragma once

#include "core/item/Reward.h"
#include "core/system/Session.h"
#include "threepk.pb.h"

class ThreePKController final : public Ctrl<ThreePKController> {
public:
    ThreePKController();

    static constexpr int kActivity = 209;  // of the schedule

    msg::s12274 scoreBoard;  // as it was told last
    static std::string realmPicture(int realm);  // "" for an unknown one
    // Experience and items of a row of the table kfWorld: `score` or `rank`.
    static std::vector<Reward> rewardsOf(const Value& row);

    enum { Enter, Leave };
    void c12272(int type);
    void c12274();  // the score board; it opens with the answer
};
