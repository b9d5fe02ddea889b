// The events of the days after servers were merged. The server's schedule asks for each when it begins (see ActivityController.h).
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
#include "mergeserver.pb.h"

class MergeServerController final : public Ctrl<MergeServerController> {
public:
    MergeServerController();

    template <class T> using List = google::protobuf::RepeatedPtrField<T>;
    using Taken = std::set<int>;  // what was claimed, each by its goal

    // --- Days
    DayWindows days{"mergeServerOpen"};
    int openMergeServerDays = 1;  // 1 on the day of the merge
    int64_t getMergeActivityTime(int id) const { return days.getActivityTime(id); }  // seconds left; 0: it does not run
    // The same; 0 before the first day, -1 after that.
    int64_t getMergeActivityRankTime(int id) const { return days.getActivityRankTime(id); }
    int daysLeft(int id) const { return days.daysLeft(id, openMergeServerDays); }  // for ActivityPage::showDays
    const Value& rowsOf(const char* key, int id) const;  // those of the table for the group of the event's first days
    void c14161();
    void c14162();

    // --- Red dots by the window's tabs. EVENT_MAINUI_RED_TIPS tells of each change.
    std::map<int, bool> redPointInfo;
    void setRedPoint(int tab, bool isDue);

    // --- Consecutive logins. EVENT_MERGE_SERVER_SEVEN_LOGIN.
    LoginDays seriesLogin{
        GameConfig::MergeServerID::seriesLogin, EVENT_MERGE_SERVER_SEVEN_LOGIN, [this](bool isDue) { setRedPoint(1, isDue); }};
    void c12553() { seriesLogin.c12553(); }

    // --- Recharges. EVENT_MERGE_TOTAL_RECHARGE.
    int64_t mergeTotalRecharge = 0;
    List<msg::GoldReward> mergeTotalList;
    Taken mergeTotalGet;  // by gold
    void c12586();
    void c12587(int gold);  // claims

    // --- Words. EVENT_MERGE_COLLECT_WORD_INFO.
    CollectWords words{
        GameConfig::MergeServerID::collectWord, days, EVENT_MERGE_COLLECT_WORD_INFO, [this](bool isDue) { setRedPoint(3, isDue); }};
    void c13650() { words.c13650(); }

    // --- Cloud shop
    CloudShop cloudShop{3,
        {EVENT_MERGE_SERVER_CLOUD_SHOP_STATUS, EVENT_MERGE_SERVER_CLOUD_SHOP_INFO, EVENT_MERGE_SERVER_CLOUD_SHOP_BUY,
            EVENT_MERGE_SERVER_CLOUD_SHOP_RESULT}};
    void c13695() { cloudShop.c13695(); }

    // --- The carnival: points of the role and of the whole server. EVENT_MERGE_DONATE_REFRESH: all is new,
    //     EVENT_MERGE_DONATE_GET_REWARD_REFRESH: something was claimed, EVENT_MERGE_DONATE_WORLD_NUM_REFRESH: the server's points;
    //     EVENT_MERGE_HAPPY_UPDATE brings msg::s13676, the goals that have changed.
    std::optional<msg::s13675> happyInfo;  // goals by their place in `scoreDest` of the table `daily`
    int totalNumPoint = 0, personNumPoint = 0;
    Taken personRewardList, worldRewardList;  // by points
    static const Value& worldGoals();  // rows of `mergeScore`
    int getCompleteMaxIndex() const;  // how many of them are reached
    bool getDonateRewardState(int num) const;  // the gift at so many of the server's points can be claimed
    std::vector<int> getPersonRewardList() const;  // the own boxes that can be claimed, by their points
    bool checkPersonReward(int cnt) const { return personRewardList.contains(cnt); }
    void checkMergeDonateRedPoint();  // also for the page, after it has marked the day's first opening
    void c13675();
    void c13678();
    enum HappyClaim { Own = 1, World };
    void c13677(int type, int point, const std::vector<int>& score = {});

private:
    void checkMergeTotalRed();
    void showCloudShop();
};
