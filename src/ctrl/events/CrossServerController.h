// What several servers do together while the schedule runs it: the rank of those who got the most flowers, a group buy, a panic buy
// and a cloud shop. Windows read the last answers as they stand here.
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "core/system/Session.h"
#include "crossserver.pb.h"

class Value;

class CrossServerController final : public Ctrl<CrossServerController> {
public:
    CrossServerController();

    enum Purse { BoundCoin = 1, BoundGold, Gold };  // types of offers
    static int currencyOf(int type);  // its code in GameConfig::MoneyCodeMap
    static const Value& showOf(int groupId);  // how an offer of the group buy or the panic buy looks: a row of the table `crossServer`

    // --- Flower rank. Its windows hear s11820 and s11821 themselves.
    std::optional<msg::s11820> _flowerRank;
    msg::s11821 _flowerReward;
    void c11820();
    void c11821();
    void c11822();  // the role wants flowers

    // --- Group buy. EVENT_CROSS_SERVER_GROUP_BUY_UPDATE, after purchases EVENT_CROSS_SERVER_GROUP_BUY, after claims EVENT_CROSS_SERVER_REWARD_GET.
    msg::s14105 _groupBuyData;
    void c14105();
    void c14106(int groupId);
    void c14107(int groupId, int count);  // claims what all have reached together

    // --- Panic buy. EVENT_CROSS_SERVER_PANIC_UPDATE, after purchases EVENT_CROSS_SERVER_PANIC_BUY.
    msg::s14108 _panicBuyData;
    void c14108();
    void c14109(int groupId);

    // --- Cloud shop, with a pool of prizes for gold and one for bound gold. EVENT_CROSS_SERVER_CLOUD_SHOP_INFO; _REFRESH and _RECORD when
    //     others have bought; _GET_REWARD.
    std::optional<msg::s14165> _cloudShop;
    std::vector<msg::CloudPrize> getBuyItemList(int pool) const;
    bool isLimited() const;  // everybody may buy only as often as his VIP level allows
    int awardShares(const msg::CloudPrize& prize) const;  // how many of it would be drawn now
    std::vector<msg::CloudAward> getRewardPlayerList(int pool) const;  // the winners, then without a name what is still to be drawn
    void c14165();
    void c14166(int pool);
    void c14167(int id);
    void c14168();

private:
    void followGroupBuy();
    void followCloudShop();
    void showIcons(bool isNews);  // news: they sparkle again
    void checkGroupRedPoint();
    void awaitNoLimit();

    struct Claim {
        int groupId = 0, count = 0;
    };
    std::deque<Claim> claims_;  // of the group buy, on their way
    bool isPanicBuyKnown_ = false;
    std::vector<msg::CloudAward> awards_;
    int64_t toldPeriod_ = 0;  // the end of the one whose limits are known to be lifted
    Timer noLimit_;
};
