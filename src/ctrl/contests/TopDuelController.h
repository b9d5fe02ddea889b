// The single arena, the peak duel of three against three with its corps, and the red dots of the arena window.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "arena.pb.h"
#include "core/config/ContestConfig.h"
#include "core/system/Session.h"
#include "topduel.pb.h"

class Node;

class TopDuelController final : public Ctrl<TopDuelController> {
public:
    TopDuelController();

    // The tabs of the arena window.
    enum Tab { Single = 1, Peakedness, ThreePK, TopDuel };
    std::array<bool, TopDuel + 1> _redPoint{};  // by tab
    void setRedPoint(int tab, bool isDue);

    // --- The single arena
    enum Reward { Due = 1, Taken };
    int _arenaReward = 0;  // for the rank
    int _arenaTimes = 0, _arenaBuy = 0, _arenaInspire = 0;  // challenges, bought ones and inspirations of today
    int64_t _arenaPower = 0;  // with the inspirations
    const int _arenaMaxTimes;  // without the bought ones
    int arenaRank = 0;
    int arenaTimesLeft() const { return _arenaMaxTimes + _arenaBuy - _arenaTimes; }
    void checkArenaSingleRed();

    void c13125();
    void c13126(const msg::DuelRole& opponent);  // challenges him; the fight opens by itself
    void c13128();  // inspires
    void c13130(int times);  // buys challenges
    void c13131();  // other opponents
    void c13132();  // claims the reward
    void c13134(int rank, const msg::DuelRole& opponent);  // the fight has been shown

    // --- The peak duel
    static constexpr ContestConfig kContest{"kfArena"};

    // What s12220 told, kept up to date since; EVENT_TOPDUEL_INFO announces a new one. The leader stands first among its members,
    // then who has more power. The states of its rewards stand in the maps.
    msg::s12220 topDuelInfo;
    std::map<int, int> fight_cnt_rws, exploit_rws;  // by fights, and by points
    bool hasExploitReward() const { return ContestConfig::hasDue(exploit_rws); }

    bool isTopDuelMatching = false;  // EVENT_TOPDUEL_MATCHING
    int64_t matchingEnds = 0;  // by the server's time
    void stopMatching();  // here; the server isn't told
    std::vector<msg::TopDuelRole> _roleList;  // of the running fight, or the last one

    enum DrawType { ExploitReward = 1, JoinReward };
    void c12210();  // looks for opponents
    void c12211();  // no more
    void c12212();  // the same, once the whole team is ready
    void c12213(bool isReady);
    void c12214(int drawType, int key);  // claims a reward: `key` points or fights
    void c12220();
    void c12224();  // leaves the field
    void c12225(int startIndex, int num);  // the ranking: EVENT_TOPDUEL_RANK brings msg::s12225
    void c12227();  // buys a fight

    // --- Its corps. Every change brings a new record.
    static constexpr int kCorpsFull = 3;
    bool isCorpsLeader(int64_t rid, const std::string& srvId) const;
    bool isCorpsLeader() const;  // the own role
    // Who waits for the leader's answer, each once. EVENT_TOPDUEL_CORPS_APPLY brings those that are new, a std::vector<msg::CorpsPlayer>.
    std::vector<msg::CorpsPlayer> corpsApplicants;

    enum CorpsRequest { Application = 1, Invitation };
    enum CorpsCandidates { OfFriends = 1, OfGuild };
    void c12215(const std::string& name, int icon);  // founds one
    void c12216(const std::string& name);  // EVENT_TOPDUEL_NAME_UPDATE
    void c12217(int type, int64_t rid, const std::string& srvId,
        int64_t corpsId);  // the own role applies to a corps; or somebody is invited, with 0
    void c12218(int type, int64_t rid, const std::string& srvId, bool answer,
        int64_t corpsId);  // answers an applicant, with 0, who then no longer waits; or an invitation
    void c12219();
    void c12226();  // invitations that wait for the role
    void c12229(int startIndex, int num);  // all corps: EVENT_TOPDUEL_CORPS_LIST brings msg::s12229
    void c12230(int64_t rid, const std::string& srvId);  // makes a member the leader
    void c12231(int64_t rid, const std::string& srvId);  // sends a member away
    void c12232();  // leaves it
    void c12233();  // disbands it
    void c12234(int type);  // whom to invite: EVENT_TOPDUEL_CORPS_INVITE brings msg::s12234

private:
    void s13134(const msg::s13134& d);
    msg::DuelRole challenged_;
    std::optional<msg::c13134> report_;  // of a shown fight, until it is answered
    bool isReportLost_ = false;  // maybe, with the connection

    void hearDuel();
    void s12210(const msg::s12210& d);
    void s12214(const msg::s12214& d);
    void s12220(const msg::s12220& d);
    void s12221(const msg::s12221& d);
    void s12222(const msg::s12222& d);
    void checkRewardUpdate();
    bool isKnown_ = false;  // the record
    Timer matching_;
    bool isMatchingLost_ = false;  // it ended with the connection

    void hearCorps();
    void s12219(const msg::s12219& d);
    void s12226(const msg::s12226& d);
    void checkApplicants();
    Weak<Node> applicantsWindow_;
};
