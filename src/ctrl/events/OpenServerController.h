// The events of the days after the server's opening: when they run, their state, requests, red dots and icons. An event without data
// says: read that state anew; what else one brings stands beside it.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "core/config/GameConfig.h"
#include "core/system/Session.h"
#include "ctrl/events/CloudShop.h"
#include "ctrl/events/CollectWords.h"
#include "ctrl/events/DayWindows.h"
#include "ctrl/events/LoginDays.h"
#include "ctrl/events/RechargeGift.h"
#include "openserver.pb.h"

class OpenServerController final : public Ctrl<OpenServerController> {
public:
    OpenServerController();

    template <class T> using List = google::protobuf::RepeatedPtrField<T>;
    using Taken = std::set<int>;  // what was claimed, each by its goal
    enum Status { Early, Due, Claimed };  // of a goal

    // --- Days. EVENT_OPEN_SERVER_TIME says that they are known.
    DayWindows days{"open"}, roleDays{"open"};  // from the server's opening; from the role's creation: dailyTotalRecharge alone
    int64_t getOpenActivityTime(int id) const { return days.getActivityTime(id); }  // seconds left; 0: it does not run
    int64_t getOpenActivityTime2(int id) const { return roleDays.getActivityTime(id); }
    // The same; 0 before the first day, -1 after that.
    int64_t getOpenActivityRankTime(int id) const { return days.getActivityRankTime(id); }
    int daysLeft(int id) const;  // for ActivityPage::showDays
    int getOpenActNum() const;  // how many events run
    void c12584();

    // --- Red dots by the carnival's tabs. EVENT_MAINUI_RED_TIPS tells of each change.
    std::map<int, bool> redPointInfo;
    void setRedPoint(int tab, bool isDue);

    // --- Seven-day login. EVENT_SEVEN_LOGIN_INFO.
    std::optional<msg::s12560> _sevenLoginInfo;
    void c12560();
    void c12561(int day);  // claims

    // --- Rewards for the time online. EVENT_ONLINE_INFO; EVENT_ONLINE_ITEM_PRE and EVENT_ONLINE_ITEM_GET bring msg::s12529.
    std::map<int, msg::OnlineReward> _onlineList;  // by their minutes
    int _createRoleDay = 9999;  // the key of `onlineTime` in the table
    int64_t onlineSeconds() const;  // today, until now
    const Value& onlineSteps() const;  // that row of the table; nothing: no rewards
    void c12528();
    void c12529(int type, int minue);  // 0: which one it will be, 1: takes it

    // --- Seven-day journey. EVENT_OPEN_SERVER_TRIP_INFO brings the changed cells, a List<msg::TripCell>; EVENT_OPEN_SERVER_TRIP_PROC.
    int _sevenTripDay = 1, _sevenTripProc = 0;  // the server's day, and the points
    Taken _sevenTripProcList;  // by points
    std::map<int, msg::TripCell> _sevenTripList;  // by id; the hundreds are its day
    std::map<int, int> _sevenTripRed;  // claimable cells by day
    int getCurrentOpenDay() const;  // the last one that is open, 1 to 7
    int getOtherCellStarNum(int day) const;  // points that its claimed cells have brought
    int getOldDayUnfinishCell() const;  // the day of the first cell that is still to be done
    void c12530();
    enum TripClaim { Cell, Points };
    void c12532(int type, int arg);  // claims the cell of that id, or for so many points

    // --- Words. EVENT_COLLECT_WORD_INFO.
    CollectWords words{
        GameConfig::openServerID::openCollectWord, days, EVENT_COLLECT_WORD_INFO, [this](bool isDue) { setRedPoint(1, isDue); }};
    void c13650() { words.c13650(); }

    // --- Contests and the guild league. EVENT_OPEN_RANK_INFO; EVENT_OPEN_SERVER_RANK_GET_REWARD after a claim.
    List<msg::RankClaim> _rewardList;
    // index: the tier that was reached, from 1.
    struct RankReward {
        bool isDue = false;
        int index = 0, isGet = -1;
    };
    RankReward isHaveRewardCanGet(int openId) const;
    void c13666();
    void c13667(int openId);  // claims
    void c13668();
    int kingIndex = 0, kingIsGet = 0;  // the same for the guild league. EVENT_OPEN_SERVER_KING_ITEM.
    void checkKingRed();
    void c13669();

    // --- Goals of the guild: EVENT_OPEN_SERVER_FACTION_LIST brings msg::s13685, EVENT_OPEN_SERVER_FACTION_ITEM msg::s13686
    void c13685();
    void c13686(int targetId);  // claims
    void c13687();

    // --- Couples: EVENT_OPEN_SERVER_MARRY_RANK brings msg::s13070
    void c13070();

    // --- Wheels of fortune, each by its openServerID. EVENT_GOLD_DAIL_PRE and EVENT_GOLD_DAIL_GET bring the msg::s13607 of a spin and of its
    //     claim, EVENT_GOLD_DAIL_REWORD msg::s13608; EVENT_BIND_GOLD_DAIL_... those of the other wheel. What was won is claimed even when no
    //     window does so.
    int _goldCnt = 0, _bindGoldCnt = 0;  // spins used
    int spinsUsed(int wheel) const { return wheel == GameConfig::openServerID::goldDail ? _goldCnt : _bindGoldCnt; }
    int spinsAllowed(int wheel) const;  // at the role's VIP level
    int mostSpins(int wheel) const;  // at the highest
    const Value& nextSpin(int wheel) const;  // its eight sectors; after the last spin those of that one; nothing: it does not run
    void checkGoldDailRed() { checkWheelRed(GameConfig::openServerID::goldDail); }
    void checkBindGoldDailRed() { checkWheelRed(GameConfig::openServerID::bindGoldDail); }
    enum Spin { Ask, Turn, Claim };
    void c13607(int type, int wheel);
    void c13608(int wheel);

    // --- Recharges of each day after the role's creation: EVENT_BIG_TOTAL_RECHARGE brings msg::s12589
    void c12589(int day, int type);  // 0, 0: asks; 1: claims

    // --- Goals of pets. EVENT_OPEN_SERVER_PET_REBATE.
    List<msg::PetGoal> _petRebateList;
    int checkPetCellStatus(int targetId) const;
    void checkPetRed();
    void c13692();
    void c13693(int targetId);  // claims

    // --- Value gifts. EVENT_FLOW_GIFT_REFRESH after a purchase.
    List<msg::GiftBought> _flowGiftList;
    const Value& getGiftDataByType(int type) const;  // a row of the table
    std::string getGiftNameByType(int type) const { return getGiftDataByType(type)["name"].text(); }
    int getFlowGiftBuyNum(int id) const;
    bool getGiftStatus(int id) const;  // it can be bought today, and was not yet
    bool checkCurrentGiftIsCanBuy() const;  // any of them
    int getDefaultType() const;  // the first such one, else 1
    void c13606(int type, int id);  // 0: asks, 1: buys

    // --- Double dungeons
    std::vector<int> _doubleDungeon;  // types
    void c13653();

    // --- First kills. EVENT_OPEN_SERVER_BOSS_KILL.
    List<msg::FirstKill> _bossKillList;
    int checkBossKillCellStatus(int monBid) const;
    void c14115();
    void c14116(int monBid);  // claims

    // --- Hunts. EVENT_OPEN_SERVER_DRAW_INFO; EVENT_OPEN_SERVER_DRAW_ITEM after a claim.
    std::map<int, int> drawTimes;  // by kind, 1 to 3
    Taken drawGet;  // by their place in the table, from 1
    void c14131();
    void c14132(int id);  // claims

    // --- Group buys: 1 mounts, 2 pets, 3 gems, 4 suit stones. One runs after the other. EVENT_OPEN_SERVER_ASSISTANCE_UPDATE;
    //     EVENT_OPEN_SERVER_REWARD_GET after a claim. A purchase is answered by msg::s14123.
    int _assistanceType = 0;  // of the one that runs
    msg::s14121 _assistanceData;
    static int assistanceId(int type);  // its openServerID
    const msg::GroupGoods* getGroupBuyDataById(int id) const;
    int getRewardState(int id, int num) const;  // a Status
    void c14121(int type);
    void checkAssistance();  // asks for the one that runs
    void c14122(int type, int id, int level);  // claims
    void c14123(int type, int id);  // buys

    // --- The gift for a wedding. EVENT_OPEN_MARRY_STATUS_REFRESH.
    enum MarryStatus { NotMarried = 1, GiftDue, GiftClaimed };
    int _marryStatus = NotMarried;
    void c14126();
    void c14127();  // claims

    // --- The gift for any recharge
    RechargeGift gift{GameConfig::openServerID::minRecharge, Hooks::openActivityTimeLeft, [this](bool isDue) { setRedPoint(9, isDue); }};
    void c12512() { gift.c12512(); }

    // --- Consecutive logins. EVENT_OPEN_SERVER_SEVEN_LOGIN.
    LoginDays seriesLogin{
        GameConfig::openServerID::seriesLogin, EVENT_OPEN_SERVER_SEVEN_LOGIN, [this](bool isDue) { setRedPoint(10, isDue); }};
    void c12553() { seriesLogin.c12553(); }

    // --- Cloud shop
    CloudShop cloudShop{2,
        {EVENT_OPEN_SERVER_CLOUD_SHOP_STATUS, EVENT_OPEN_SERVER_CLOUD_SHOP_INFO, EVENT_OPEN_SERVER_CLOUD_SHOP_BUY,
            EVENT_OPEN_SERVER_CLOUD_SHOP_RESULT}};
    void c13695() { cloudShop.c13695(); }

    // --- For the pages, after they have marked their day's first opening
    void checkDungShrine();
    void checkTimeGiftRed();

private:
    void followDays();  // OpenServerController.cpp
    void followGifts();  // OpenServerGifts.cpp: logins, time online, the journey, value gifts
    void followGoals();  // OpenServerGoals.cpp: contests, goals of guild, pets, kills and hunts
    void followSpending();  // OpenServerSpending.cpp: wheels, recharges, group buys
    void checkOpenRequest();  // the icons, and what depends on the day
    void showIcons();
    void checkOnline();
    void checkSevenTripRed();
    void checkBossKillRed();
    void checkDrawRed();
    void checkWheelRed(int wheel);
    void checkAssistanceRedPoint();
    bool isRunning(int id) const { return getOpenActivityTime(id) > 0; }
    bool isFirstOpening(int id, int mark) const;  // it runs, and its page was not opened today

    int64_t _onlineTime = 0, _onlineTimeout = 0;  // seconds online, and when that was so
    Timer online_, wheels_[2];
};
