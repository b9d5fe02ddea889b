// The peak arena: the search for an opponent, the fight, and the own role's record of dan, points and rewards.
#pragma once

#include "core/config/ContestConfig.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"
#include "peakedness.pb.h"

class PeakednessController final : public Ctrl<PeakednessController>, public PeakService {
public:
    PeakednessController();

    static constexpr ContestConfig kContest{"kfFight"};
    static constexpr int kActivity = 207;  // of the schedule

    bool isPeakednessMatching = false;
    // What s12283 told, kept up to date since; EVENT_PEAKEDNESS_INFO announces a new one. The states of its rewards stand in the maps.
    msg::s12283 peakednessInfo;
    std::map<int, int> fight_cnt_rws, exploit_rws;  // by fights, and by points

    bool isCrossServer() const override { return peakednessInfo.is_kf() == 1; }
    bool hasRankReward() const { return peakednessInfo.dan_rw_status() == ContestConfig::Due; }
    bool hasJoinReward() const { return ContestConfig::hasDue(fight_cnt_rws); }
    bool hasExploitReward() const { return ContestConfig::hasDue(exploit_rws); }
    bool isRewardGet() const { return hasRankReward() || hasJoinReward() || hasExploitReward(); }
    static std::string getRankByScore(int64_t score) { return kContest.danByScore(score)["danName"].text(); }

    enum DrawType { DanReward = 1, ExploitReward, JoinReward };
    void c12280();  // looks for an opponent
    void c12281();  // no more
    void c12282(int drawType, int key);  // claims a reward: `key` fights or points, of the dan's 0
    void c12283();
    void c12284();
    void c12286();  // leaves the field
    void c12287(int startIndex, int num);  // the ranking of this server
    void c12288(int startIndex, int num);  // and of all
    void c12289();  // buys a fight

private:
    void s12283(const msg::s12283& d);
    void s12284(const msg::s12284& d);
    void s12285(const msg::s12285& d);
    void checkRewardUpdate();
    bool isKnown_ = false;  // the record
};

// With what the windows of a won or lost fight open.
struct PeakResult {
    msg::s12285 fight;
    int64_t change_scores = 0;
};
