// What the own role asks of features that are built on top of it.
#pragma once

#include <cstdint>
#include <vector>

#include "core/system/Service.h"

// What the main screen shows of the role.
class RoleDisplay : public Service<RoleDisplay> {  // by MainUIHead
public:
    virtual void setPower(int64_t power) = 0;  // the head's number, at once
    virtual void showPowerRise(int64_t rise, int64_t from) = 0;  // counts up to it; a rise meanwhile is added
    virtual void playBloogBagEffect(int64_t hp) = 0;  // the HP pool has healed
};

// The rewards for recharging.
class RechargeService : public Service<RechargeService> {  // by RechargeActController
public:
    virtual void checkIsOpenFRTips() = 0;  // after a death: hints at the first recharge
};

// What was gained, as items that fly into the bag or as lines.
struct Gain {
    int cflag = 0;  // 1: a currency
    int bid = 0;  // the item, or the one that stands for the currency
    int64_t quantity = 0;
    int key = 0;  // the currency's code
};
class GainDisplay : public Service<GainDisplay> {  // by QuickTips
public:
    virtual void itemShow(const std::vector<Gain>& gains, int kind) = 0;
    virtual void itemGetMsgShow(const std::vector<Gain>& gains) = 0;
};
