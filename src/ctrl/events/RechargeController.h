// What the recharge window offers for money: tiers, month card, investments and gifts.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "core/system/Session.h"
#include "recharge.pb.h"

class RechargeController final : public Ctrl<RechargeController> {
public:
    RechargeController();

    // --- Tiers. EVENT_RECHARGE_LIST.
    std::vector<msg::RechargeTier> _rechargeList;  // the cheapest first
    std::set<int> _gold;  // those that were bought before, by their gold
    void c12543();
    void c12542();

    // --- Month card. EVENT_RECHARGE_MONTH_INFO, _GET and _REBACK.
    struct MonthInfo {
        bool isBuy = false, isGet = false;
        int day = 0, gold = 0, allDay = 0;
        bool rebackGet = false;
    };
    MonthInfo _monthInfo;  // isGet: today's reward; rebackGet: the one for coming back
    std::set<int> _monthCardGet;  // the days whose reward was taken
    bool _monthCardGetInit = false;
    bool checkIsMonthCard() const { return _monthInfo.isBuy; }
    enum MonthReward { Today = 1, Reback = 5 };
    void c12516();
    void c12517(int type);

    // --- Investment. EVENT_RECHARGE_INVEST_BUY, and _GET with its msg::s12582.
    struct InvestData {
        bool init = false;
        int type = 0, times = 0;
        std::map<int, int> list;
    };
    InvestData _investData;  // the plan, 0 for none; how often it was bought, and each level's reward taken
    bool checkIsInVest() const { return _investData.type > 0; }
    int investTaken(int lev) const;  // how often that level's reward was taken
    static constexpr int kInvestMaxLevel = 350;  // of who has none yet
    bool isInvestShow() const;  // the offer is still open
    void checkInvestIcon();  // EVENT_RECHARGE_INVEST_ICON
    static constexpr int kBuyMonthCard = 3;
    void c12580(int type);  // buys that plan, or kBuyMonthCard
    void c12581();
    void c12582(int type, int lev);

    // --- Gifts. EVENT_RECHARGE_DAY_GIFT_INIT and EVENT_RECHARGE_GOLDBING_GIFT.
    std::map<int, msg::DayGift> _giftList;  // by type
    std::map<int, int> _giftGet;  // how many were bought
    bool _giftInit = false;
    msg::s13613 goldBindGift;  // as the server told it last
    void c13610();
    void c13613(int type);  // 0: asks, 1: takes it

    // --- Red dots of the recharge window, by its tabs: 2 investment, 3 month card, 6 total recharge after the opening. 1: the gift.
    std::array<bool, 7> _redPoint{};
    void setRedPoint(int index, bool state);
    void opened(int dailyRedId);  // a page with that GameConfig::DailyRedIds: no dot any more today, until there is something to take

private:
    void s12543(const msg::s12543& d);
    void s12542(const msg::s12542& d);
    void s12516(const msg::s12516& d);
    void s12517(const msg::s12517& d);
    void s12580(const msg::s12580& d);
    void s12581(const msg::s12581& d);
    void s12582(const msg::s12582& d);
    void s13610(const msg::s13610& d);
    void s13613(const msg::s13613& d);
    void s13684(const msg::s13684& d);
    void checkRechargeTips(int gold);
    bool hasInvestLeft() const;  // of the plan that was bought, not all was taken
    void checkRed();
    void checkInvestRed();
    void checkMonthCardRed();
    void checkGoldBindGiftRed();
    std::set<int> rechargeTips_;  // quick tips that were offered once
    int paidBefore_ = 0;  // the most gold of a payment whose tip waits for the login's answers
};
