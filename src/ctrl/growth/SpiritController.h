// The spirit weapons: which are active and at which stage, the points that raise them, and the one that floats beside the role.
// What asks for a red dot on their button includes the dan soul, which tells of changes by `showRedPoint`.
#pragma once

#include <cstdint>
#include <vector>

#include "core/system/Session.h"

namespace msg {
class c13942;
}

class SpiritController final : public Ctrl<SpiritController> {
public:
    SpiritController();

    struct Weapon {
        int bid, stage;
    };
    std::vector<Weapon> eqmList;  // the active ones, by their bid
    int64_t soulStone = 0, power = 0;  // points, and the power of all weapons
    int showBid = 0;  // 0: none is shown

    int checkCurrentSpiritIsActivate(int bid) const;  // its stage; 0: it is not active
    bool checkRedpoint(int bid) const { return canActivate(bid) || canRise(bid); }
    bool checkActivateRedPoint() const;
    bool checkUpGradeRedPoint() const;
    bool checkRoleBagHaveConsumeStone() const;
    void showRedPoint();

    struct Stone {
        int bid;
        int64_t num;
        int type;
    };
    std::vector<Stone> getSoulList() const;  // the soul stones in the bag

    void c13940();
    void c13941(int bid);  // activates it
    void c13942(const std::vector<Stone>& stones);  // resolves them into points
    void c13943(int bid);  // raises it by a stage
    void c13944(int bid, int type);  // 1 shows it, 0 hides it

    static constexpr int kConsumed = 155;  // the type of the soul stones that are good for nothing else

private:
    bool canActivate(int bid) const;
    bool canRise(int bid) const;
};
