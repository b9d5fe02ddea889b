// The own role's VIP: its level, and whether it counts.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/system/Service.h"
#include "core/system/Session.h"

namespace msg {
class s10945;
class s10946;
}

// The runs of dungeons that gold buys, each by its Kind and key.
class DungeonRuns : public Service<DungeonRuns> {  // by DungController
public:
    enum Kind { OfType = 1, OfDungeon };
    virtual std::optional<int> bought(int kind, int key) const = 0;  // today; nothing while that is not known
    virtual void buy(int kind, int key) = 0;
};

// What panel vip.VipTimesBuyTips shows: one more run for `gold`.
struct VipTimesOffer {
    std::string str = {};
    int gold = 0;
    int curTimes = 0, curMax = 0;  // still to be bought today, and in all
    int nextMax = 0, nextLev = 0;  // what the next better VIP level gives
    std::function<void()> buy = {};
};

class VipController final : public Ctrl<VipController> {
public:
    VipController();

    enum State { None, Expired, Experience, Active };  // Experience: on trial
    struct Data {
        int64_t vipExp = 0;
        int vipLv = 0, vipState = None;
        int64_t vipTime = 0;
    };
    Data _data;  // vipTime: its end
    int getRoleVipLev() const;  // the level that counts: 0 when it has expired
    bool isVipExpire() const { return _data.vipState == Expired; }
    bool isVipExperience() const { return _data.vipState == Experience; }
    bool isShowVipLev() const { return _data.vipState == Expired || _data.vipState == Active; }
    bool checkIsFlyFree() const;  // flying to quests
    // It is free, or the role has what it takes. If not, the player is offered that, or has agreed to buy it each time and flies.
    bool canFly(const std::function<void()>& fly) const;

    // Offers one more run; `kind` as in DungeonRuns.
    void openVipTimesTips(int kind, int key);

    // EVENT_VIP_INFO_UPDATE comes after each answer and push.
    void c10945();
    void c10947(int cardId);  // uses a VIP card

private:
    void s10945(const msg::s10945& d);
    void s10946(const msg::s10946& d);
    void checkVipLvChange();
    void checkOpenVipRenewalTips();
    bool openRenewalTips_ = false;  // the offer to renew waits for a normal scene
};
