// The own guild: its record, members and rights, applications, the store, skills and red packets, and what its boss and its feast
// are about. Windows show what stands here and follow its events.
#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "core/config/Hooks.h"
#include "core/pop/MainEvents.h"
#include "core/system/Session.h"
#include "engine/base/Value.h"
#include "faction.pb.h"

namespace Hooks {
inline Hook<bool()> isBattleSrvOpen{false};  // by FactionBattleSrvController: the guild war between servers is on
inline Hook<bool()> isShowVSTable{false};  // by FactionBattleSrvController: who meets whom in it is known
}  // namespace Hooks

struct FactionMember {
    msg::GuildMember role;
    int64_t enter_days = 0;  // seconds since the role joined
    int careerSort = 0, factionJobSort = 0;  // the highest first
};

// EVENT_FACTION_LIST_INFO: a page of all guilds (1), or what a search has found (2).
struct FactionListInfo {
    int type = 1;
    std::vector<msg::GuildEntry> list;
    int page = 0, total_page = 0;
    bool is_war_before = false;
};

// What is open to a member, by the names in the section `authority` of the table guildValue.
bool hasGuildRight(int position, std::string_view right);
const Value& guildValue(std::string_view key);  // a constant of the guild

class FactionController final : public Ctrl<FactionController> {
public:
    FactionController();
    void initData();  // once the role is known

    // --- The own guild
    msg::s11405 factionInfo;  // empty without one
    std::vector<FactionMember> factionMemberList;
    bool hasRight(std::string_view right) const;  // of the own role
    bool checkFactionIsAlike(int64_t rid, const std::string& srvId) const;  // a member
    void setPowerAndLevLimit(int64_t power, int lev) { powerLimit_ = power, levLimit_ = lev; }
    std::pair<int64_t, int> getPowerAndLevLimit() const { return {powerLimit_, levLimit_}; }
    bool isSignOn() const { return _isSignOn; }  // today

    void c11400(const std::string& name);  // founds one
    void c11401(int page);  // of all guilds, from 0
    void c11402(int64_t gid, const std::string& srvId);  // applies
    void c11403();  // who applies
    void c11404(const msg::GuildApply& apply);  // lets somebody in
    void c11405();
    void c11406();
    void c11407();  // applies to all
    void c11408(const std::string& name);  // looks for guilds
    void c11409();  // leaves
    void c11410();  // refuses all
    void c11411(int64_t rid, const std::string& srvId);  // expels
    void c11412(int64_t rid, const std::string& srvId, int position);
    void c11413(int64_t rid, const std::string& srvId, int type);  // 1 silences a member, 0 lets it talk again
    void c11414(const std::string& name);  // whether a guild may be called so
    void c11415(const std::string& aim);
    void c11416();  // its history
    void c11417();  // raises its level
    void c11418();  // whether somebody new applies
    void c11419();  // lets all in
    void c11420(int64_t rid, const std::string& srvId);  // invites
    void c11422();  // who holds the high positions
    void c11423(int position);  // applies for one
    void c11431(int limitSelect);  // 1: who applies is let in at once
    void c11432();  // calls for members in the world channel
    void c11433();
    void c11434(int64_t power, int lev);  // whom the guild takes
    void c11451();
    void c11452();  // signs on
    void c11455(const std::string& name);  // renames it

    // --- Skills
    int skillLev(int bid) const;
    const std::map<int, int64_t>& skillAttrs() const { return _factionSkillAttr; }
    static const Value& skillRow(int bid, int lev);  // nothing beyond the last level
    bool canRaise(int bid) const;
    void c11426();
    void c11427(int bid);

    // --- The store
    static const Value& storeScore(const msg::BagItem& item);  // `costScore` and `donateScore` of a piece
    void c11435();
    void c11436(int64_t itemId);  // donates
    void c11437(int64_t id, int num);  // takes
    void c11438(const std::vector<int64_t>& ids);  // removes

    // --- Red packets
    int getDefaultRedPackPeople(const Value& conf) const;
    void c11475();
    void c11476(int64_t id, int cnt);  // shares out one that the role got
    void c11477(int64_t id, int64_t rid, const std::string& srvId, int64_t timeout);  // opens one
    void c11479(int gold, int cnt, const std::string& msg);  // gives one
    void c11480();
    void c11482();

    // --- The boss and the feast
    int _bossKill = -1;  // -1: it is fought; else the server's result
    int64_t _bossBegin = 0, _bossEnd = 0, _bossExp = 0, _dinnerBeginTime = 0, _dinnerEndTime = 0;
    int _bossLev = 0, _dinnerProc = 0;  // _dinnerProc: answers that were rewarded
    int _dinnerDrink = 0;  // cups
    DinnerQuestion _dinnerQuestion;  // the last one
    bool _bossState = false;  // it is open
    bool isOnDinner() const;
    void c11441();
    void c11442();  // feeds it
    void c11443();
    void c11444();  // goes to it
    void c11445();  // leaves it
    void c11448();
    void c11460();  // goes to the feast
    void c11461();  // leaves the guild's map
    void c11487(const std::string& answer);
    void c11489();

    // --- Red dots, each of a matter of its own
    enum Red {
        BossOpen = 1,
        SignOn,
        Applications,
        RedPacks,
        SkillUp,
        Upgrade,
        League,
        LeagueReward,
        BossMaterial,
        NoFaction,
        WarOpen,
        WarRewards,
        PlaceRewards,
        RedCount
    };
    bool redPoint(Red index) const { return _redPoint[index]; }
    template <class... More> bool anyRed(More... index) const { return (redPoint(index) || ...); }
    void setRedPoint(int index, bool state);

private:
    using Packs = google::protobuf::RepeatedPtrField<msg::GuildRedPack>;
    void hearGuild();
    void hearMembers();
    void hearStore();
    void hearRedPacks();
    void hearActivities();
    void playerActions();
    void factionChanged();
    void getInFactionUI();  // from the list of guilds to the own one
    void getOutFactionUI();
    void addToCount(int members);
    msg::GuildMember* member(int64_t rid, const std::string& srvId);
    void updateRedPacks(const Packs& packs, bool isWhole = false);
    void checkSignOn();
    void checkSkills();
    void checkUpgrade();
    void checkBossMaterial();

    int64_t gid_ = 0;  // the guild that all this is about
    std::array<bool, RedCount> _redPoint{};
    std::map<int, int> _factionSkill;  // levels
    std::map<int, int64_t> _factionSkillAttr;
    std::set<std::tuple<int64_t, int64_t, int64_t, std::string>> _redPackList;  // that the role can share out or open
    bool _isSignOn = false, isSignOnKnown_ = false;
    int64_t powerLimit_ = 1;
    int levLimit_ = 1;
};
