// The activities that reward recharging and spending, and those of limited time: their state, requests, red dots and icons.
// The schedule asks for each when it is announced or runs (see ActivityController.h); requests that others send stand here
// beside the state that their answers change. An event without data says: read that state anew.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/role/Services.h"
#include "core/system/Session.h"
#include "ctrl/events/CloudShop.h"
#include "ctrl/events/LoginDays.h"
#include "engine/base/Value.h"
#include "rechargeact.pb.h"

struct ActivityIcon;

namespace Hooks {
inline Hook<int(int id)> openActivityGroup{0};  // by OpenServerController: of the rewards in the table `open`, 0 outside the activity's days
}

class RechargeActController final : public Ctrl<RechargeActController>, public RechargeService {
public:
    RechargeActController();

    template <class T> using List = google::protobuf::RepeatedPtrField<T>;
    using Taken = std::set<int>;  // what was claimed, each by its goal

    // --- Red dots of the hub's tabs, from 1 on. EVENT_MAINUI_RED_TIPS tells of each change.
    std::array<bool, 26> redPointInfo{};

    // --- First recharge. EVENT_RECHARGE_FIRST_STATE.
    enum FirstState { NotRecharged, Recharged, Claimed };
    int _firstState = NotRecharged;
    bool isFinishFirstRecharge() const { return _firstState > NotRecharged; }
    void c12509(int type);  // 0: asks, 1: claims the reward
    void checkIsOpenFRTips() override;  // the bubble at its icon
    void checkIsOpenFRUI();  // opens its window, when nothing was recharged yet

    // --- Daily recharge. EVENT_RECHARGE_DAILY_STATE; EVENT_RECHARGE_DAILY_SUM_GET after a claim for gold.
    bool _isIconOpen = false;  // it runs
    int _dailyGroup = 1;  // of its rewards in the table shopExt
    int64_t _daySum = 0;  // gold recharged today
    int _dayNum = 0;  // days with a recharge
    Taken _sumList, _dayList;  // by gold, by days
    std::map<int, Value> getSumTiers() const;  // the rewards of dailyCharge for the role's career and level, by gold
    std::vector<Value> getDayRows() const;  // of dailyChargeDay: those for the role's career and level, the fewest days first
    void c12518();
    void c12515(int type, int val);  // claims; 0: for that gold, 1: for so many days
    void checkIsOpenDRTips();  // the bubble at its icon

    // --- Total recharge of the days after the server's opening. EVENT_OPEN_SERVER_TOTAL_RECHARGE.
    int64_t _serverTotalRecharge = 0;
    Taken _serverTotalList;
    bool isScrollToBottom = false;  // its page shows the last goals when it opens next
    bool isSrvTotalShow() const;  // there is something to claim or to reach
    bool isRechargeGateOpen() const;  // from level 80, or after the first recharge
    static constexpr int kServerTotal = 1;  // its type in c12587
    void checkServerTotal();  // also for its page, after it has marked the day's first opening

    // --- Totals of a day's activity: recharge, spending, single recharges. EVENT_DAILY_TOTAL_RECHARGE, EVENT_DAILY_TOTAL_CONSUME,
    //     EVENT_DAILY_ONCE_RECHARGE.
    int64_t dailyTotalRecharge = 0, dailyTotalConsume = 0;
    List<msg::GoldReward> dailyTotalList, dailyTotalConsumeList, dailyOnceRechargeList;
    Taken dailyTotalGet, dailyTotalConsumeGet;
    std::map<int, msg::GoldTimes> dailyOnceRechargeGet;  // by gold
    void c12585(int id);
    void c12586(int id);  // 0: the total recharge after the server's opening
    void c12587(int gold, int type);  // claims; type: the activity's id, or kServerTotal
    void c12588(int id);

    // --- Seven-day login. EVENT_DAILY_SEVEN_LOGIN.
    LoginDays dailySeven{GameConfig::ActivityIconId::dailySeven, EVENT_DAILY_SEVEN_LOGIN, [this](bool isDue) { setRed(5, isDue); }};
    void c12553() { dailySeven.c12553(); }

    // --- Red packets. EVENT_DAILY_REDPACK_LIST brings msg::s13625; one that was opened shows in window 500, and comes as msg::s13626
    //     with EVENT_DAILY_REDPACK_ITEM.
    void c13625();
    void c13626(int64_t redId);  // opens it
    void c13627();

    // --- The tree. EVENT_DAILY_TREE.
    List<msg::TreeStage> dailyTreeShow;
    List<msg::TimesReward> dailyTreeList;
    Taken dailyTreeGet;
    msg::ItemCost dailyTreeUpItem;  // what one action costs
    int dailyTreeUpGold = 0;
    int dailyTreeTimes = 0, dailyTreeTimesOwn = 0;  // actions of all players, and the own ones
    int dailyTreeMinTimes = 0;  // own ones that a claim needs
    enum TreeStep { TreeByItem, TreeByGold, TreeClaim };
    void c13655();
    void c13656(int type, int arg = 0);  // arg: the goal to claim

    // --- Festival bosses. EVENT_FESTIVAL_BOSS_UPDATE.
    std::optional<msg::s13660> _festivalBoss;
    void c13660(int id);
    void c13661(const msg::c13661& request);  // goes to a boss (type 1), or leaves the scene (all 0)

    // --- Lucky treasure. EVENT_LUCKY_TREASURE_UPDATE brings msg::s13672; EVENT_LUCKY_TREASURE_FAIL.
    std::optional<msg::s13671> _luckyTreasure;
    void c13671(int id);
    void c13672(int id);  // draws

    // --- Limited shop. EVENT_DAILY_SHOP_LIMIT.
    List<msg::LimitedGoods> dailyShopList;
    std::map<int, int> dailyShopGet;  // how many were bought, by the goods' gold
    void c13682(int id);
    void c13683(int id, int gold);  // buys one

    // --- Rewards by rank
    std::map<int, List<msg::PlaceReward>> dailyRank;  // by activity
    void c13690(int id);

    // --- Fireworks, recharge reward and double experience
    std::optional<msg::s12513> _fireWorkInfo;
    std::optional<msg::s12512> _rechargeReward;  // status: 1 claimable, 2 claimed
    std::optional<msg::s12511> _doubleExp;
    static constexpr int kTenFireWorks = 1061;
    void c12513(int id);
    void c12512(int id);
    void c12511(int id);
    void c12514(int id);  // claims the recharge reward; buys a firework, or kTenFireWorks

    // --- Point goals. EVENT_ALL_HAPPY_UPDATE brings the msg::s13676, EVENT_ALL_HAPPY_GET_REWARD the msg::s13677.
    std::optional<msg::s13675> _allHappyInfo;
    void c13675(int id);
    void c13677(int id, int point);  // claims

    // --- Favourable purchases. EVENT_ALL_FAVOURABLE_BUY_UPDATE.
    std::optional<msg::s13680> _favourableList;
    int getWorldBuyNumById(int shopId) const;
    int getSelfBuyNumById(int shopId) const;
    void c13680(int id);

    // --- Cloud shop
    static constexpr int kDailyCloudShop = 1;
    CloudShop cloudShop{kDailyCloudShop,
        {EVENT_DAILY_CLOUD_SHOP_STATUS, EVENT_DAILY_CLOUD_SHOP_INFO, EVENT_DAILY_CLOUD_SHOP_BUY, EVENT_DAILY_CLOUD_SHOP_RESULT}};
    void c13695() { cloudShop.c13695(); }

    // --- Exchange. EVENT_DAILY_EXCHANGE.
    List<msg::ExchangeOffer> dailyExchangeList;
    std::map<int, int> dailyExchangeGet;  // how often, by offer
    void c10572(int id);
    void c10573(int offer, int id);  // exchanges

    // --- Lantern riddles. EVENT_DAILY_LANTERN_RIDDLE_QUES, _INFO, _RANK and _STATUS bring msg::s13636, s13637, s13638 and s13641.
    std::vector<msg::RankReward> dailyLanternRiddle;  // by place
    int dailyLanternQuesBid = 0, dailyLanternQuesSeq = 0, dailyLanternQuesNum = 0;
    int64_t dailyLanternQuesTs = 0;  // until when it can be answered
    void c13636();
    void c13637();
    void c13638();
    void c13639(const std::string& answer);
    void c13640();
    void c13641();

    // --- Double dungeons
    std::vector<int> dailyDungDouble;  // types of dungeons
    void c13652();

    // --- Prayer draw. EVENT_ACT_PRAY_DRAW_RECORD, EVENT_ACT_PRAY_DRAW_ITEMGET and EVENT_ACT_PARY_DRAW_EXCHANGE bring msg::s14100, s14101
    //     and s14103.
    std::optional<msg::s14102> _prayDrawInfo;
    int prayScoreWon = 0;  // with the last draw
    void c14100();
    void c14101(int type);  // 1: one draw, 2: ten
    void c14102();
    void c14103(int exchangeId, int num = 1);

    // --- Golden eggs. EVENT_DAILY_REFRESH_EGGS; EVENT_DAILY_SMASH_EGGS_REFRESH brings the broken ones as msg::s14141,
    //     EVENT_DAILY_GET_REWARD_REFRESH the claimed count, an int. The records of c14143 are the window's own matter (msg::s14143).
    int64_t dailySmashEggsEndTs = 0, dailySmashEggsNextRefreshTs = 0;
    int dailySmashEggsRefreshNum = 0;  // free ones left
    int dailySmashEggsTotalAmashNum = 0;  // broken so far
    List<msg::Egg> dailySmashEggsList;
    Taken dailySmashGetList;
    List<msg::ShownItem> dailySmashShowItemList;
    List<msg::EggReward> dailySmashRewardList;
    int refreshGold = 0, breakGold = 0;
    bool _isBarrage = true;  // the records scroll over the window
    int checkRewardCellStatus(int count) const;  // 0 not reached, 1 claimable, 2 claimed
    void c14140();
    void c14141(const std::vector<int>& ids);  // breaks them
    void c14142(int type);  // other eggs; 0: free, 1: for gold
    void c14143();
    void c14145(int count);  // claims

    // --- Marriage. EVENT_DAILY_MARRY_RANK brings msg::s13076.
    List<msg::MarryTier> dailyOnlyYouList;
    void c13075();
    void c13076();

    // --- Donation. EVENT_DAILY_DONATE_REFRESH, _GET_REWARD_REFRESH, _COMMIT_REFRESH and _WORLD_NUM_REFRESH.
    int donateGroupId = 0;  // its goals: worldDonate in the table daily
    List<msg::RewardItem> ownRewardList;
    msg::ItemCost donateItem;
    int donateGold = 0;
    int worldDonateTime = 0, personalDonateTime = 0;
    Taken alreadyTakenLists;
    int getDonateRewardState(int goal) const;  // 1: claimable
    int getCompleteMaxIndex(const Value& goals) const;  // how many of those rows are reached
    enum DonateStep { DonateItem, DonateGold, DonateClaim };
    void c14155();
    void c14156(int type, int goal = 0);

    // --- For the pages: after they have marked their day's first opening, or to put out a dot that only tells of news
    void fireworkRedPoint() { setRed(8, false); }
    void doubleExpRedpoint() { setRed(10, false); }
    void actRechargeRedpoint();
    void checkDailyShopLimitRed();
    void checkLanternRiddleRed();
    void checkDropDoubleRed();
    void checkDungDoubleRed();
    void checkOnlyYouRed();
    void checkDailyMarryRed();
    void checkDailyDonateRed();

private:
    void followRecharge();  // RechargeActTotals.cpp
    void followLimited();  // RechargeActLimited.cpp
    void followLotteries();  // RechargeActLotteries.cpp

    void showFirstRecharge();
    void showDailyRecharge();
    void checkDailyRed();
    void checkTotalsRed();

    void setRed(int tab, bool state);  // stays out while the activity does not run
    void tellOfNews(int tab);  // lights it once each time that the activity runs
    std::array<int64_t, 26> told_{};  // when the one of each tab began
    void putOutEnded(const std::vector<ActivityIcon>& changed);
    void checkFirstOpenings();
    void checkFestivalBossRed();
    void checkDailyTreeRed();
    void checkAllHappyRed();
    void checkTimeExchangeRed();
    void checkSmashEggRedPoint();

    void showIcons(bool isNews);  // news: they sparkle again
    std::deque<int> eggClaims_;  // on their way
};
