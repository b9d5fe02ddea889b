// Welfare: the daily sign-in, level gifts, prayers, gift codes and scriptures; and the days since the server's opening.
#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/system/Session.h"
#include "engine/base/Value.h"
#include "welfare.pb.h"

class WelfareController final : public Ctrl<WelfareController> {
public:
    WelfareController();

    int openServerDays = 1;  // 1 on the day of the opening; EVENT_OPEN_SERVER_DAY

    // --- Sign-in: EVENT_WELFARE_DAILY_SIGN_INFO, _SIGN and _SIGN_ACC
    std::vector<msg::SignDay> dailySignDataList, dailySignAccDataList;  // a round of days, and what so many sign-ins bring
    struct SignCount {
        int acc = 0, day = 0, times = 0;
    } dailySignCountInfo;  // in all, the place in the round, and today
    std::set<int> dailySignAccList;  // the claimed ones of dailySignAccDataList
    void c12500();
    enum SignType { Sign, Accumulated };
    void c12501(int type, int day);

    // --- Level gifts, by their level: EVENT_WELFARE_GET_LEVREWARD
    enum Status { Early, Due, Taken };  // also of scriptures and their classes
    std::map<int, Value> curLevGifts;  // rows of the table
    std::map<int, msg::LevGift> levUpRewardStatus;
    int levGiftStatus(int lev) const;
    int levGiftTimes(int lev) const;  // how many have been handed out
    bool isLevGiftDue(int lev) const;  // false also when all have been handed out
    const Value& nextLevGift() const;  // the one that the main screen offers at the role's level; nothing: none
    void c12502();
    void c12503(int lev);

    // --- Prayers: each s12526 brings their new state
    enum Pray { Coins = 1, Exp };
    msg::s12526 prayData;
    static int64_t wishExp(int lev);  // what one for experience brings at that level
    void c12526();
    void c12527(int type);

    // --- Scriptures and their classes, by id: each s10607 and s10608 changes them
    std::map<int, int> lookStates;  // of classes
    std::map<int, msg::Scripture> lookProList;
    std::set<int> lookClassReds;  // classes with something to claim
    bool isGetAllLook = false;
    void c10607();
    enum LookType { OfScripture, OfClass };
    void c10608(int type, int id);

    void c12583();
    void c10230(const std::string& code);  // the server tells by a toast what became of it

    enum Page { SignIn = 1, LevelGifts, Prayers };
    int redPointInfo(Page page) const { return due_.at(page); }  // how much there is to claim
    static constexpr int kWelfareRed = 118;  // EVENT_MAINUI_RED_TIPS comes with it after each change of that
    static int openIdOf(int page);  // of the feature behind it; 0: none

private:
    void s12500(const msg::s12500& d);
    void s12501(const msg::s12501& d);
    void checkSignRed();
    void checkLevRed();
    void checkPrayRed();
    void setRed(Page page, int count);
    void updateRedPoint();
    void checkGetAllLook();
    std::array<int, Prayers + 1> due_{};
    Timer prayer_;  // until the next free one
};
