// The own role's team as the server tells it, who wants in and who has invited the role, and the way into a team's dungeon.
// Windows show what stands here and follow its events; EVENT_TEAM_CREATE comes with every list of members.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/config/TeamTargetConfig.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"
#include "team.pb.h"

struct TeamTarget {  // comes with EVENT_TEAM_TARGET_UPDATE
    std::string name = "全部活动";
    int lv = 1, maxLv = 100;  // whom the team takes
    int typeId = 0, arg = 0, arg2 = 0;  // a GameConfig::TeamType; the dungeon is `arg2`
    int64_t power = 0;
};

// Somebody who has invited the own role, or wants to join its team.
struct TeamInvite {
    msg::TeamPlayer player;
    int64_t team_id = 0;
    int type = 0, arge2 = 0;  // the team's target
    bool accept = false;  // answered
};

class TeamController final : public Ctrl<TeamController>, public TeamService {
public:
    TeamController();

    // --- The team
    enum TeamStatus { no_team = 1, team_leader, team_member };
    static constexpr int kFull = 4;

    msg::s11201 teamInfo;  // `team_id` 0: none
    std::vector<msg::TeamMember> teammateInfo;  // by their seats, the own role among them
    TeamTarget teamTarget;
    bool canAutoJoin = true;  // without the leader's answer

    bool isTeamCreated() const override { return teamInfo.team_id() && !teammateInfo.empty(); }
    bool isTeamLeader() const override;  // the own role
    bool isTeamLeader(int64_t rid, const std::string& srvId) const;
    bool isTeammate(int64_t rid, const std::string& srvId) const override { return getTeammateIndex(rid, srvId); }
    bool isDungeonTeam() const;  // for the demon abyss
    bool teammateFull() const { return getTeammateCount() >= kFull; }
    int getTeammateCount() const { return static_cast<int>(teammateInfo.size()); }
    int getTeammateIndex(int64_t rid, const std::string& srvId) const;  // from 1; 0 for others
    int getCurTeamStatus() const;
    int getCurTeamType() const { return teamTarget.typeId; }
    int getTeamTypeNum(int typeId) const { return typeId == teamTarget.typeId ? getTeammateCount() : 0; }

    void setTeamTarget(const TeamTarget& target);
    void quitTeam();  // the server has said so
    void leaveTeamLocally() override;  // until it tells about the team again
    void setTeamCreateOrQuitCallBack(std::function<void()> callback) { teamCreateOrQuitCallBack_ = std::move(callback); }

    void c11200(const TeamTarget& target, bool autoJoin = false);  // founds one; the target's row decides whom it takes
    void c11206(std::function<void()> callback = {});  // leaves it; calls back when that is done
    void c11208(int64_t rid, const std::string& srvId);  // sends a member away
    void c11210(int64_t rid, const std::string& srvId);  // makes a member the leader
    void c11217(const TeamTarget& target);
    void changeAutoJoin(bool canJoin);
    void c11223();  // calls the members to the leader
    void c11224();  // goes to the leader
    void c11212();  // calls for members in the world channel, every ten seconds at most
    void c11228();  // urges the leader to start; the same

    // --- Invitations and applications
    std::vector<TeamInvite> teamInviteList, teamApplyList;
    bool newInviteNotic = false, newApplyNotic = false;  // unseen ones

    void setNotices(bool invite, bool apply);  // whether there are unseen ones: EVENT_TEAM_IA_LIST_UPDATE
    void clearInviteAndApplyList();
    void clearInviteAndApplyListByAccept();  // those that are answered
    void clearInvalidApplyAndInvite();  // those of members
    void c11203(int64_t rid, const std::string& srvId, int type, int64_t teamId);  // type 0 invites the player, 1 applies to its team
    void c11205(int64_t rid, int answer, const std::string& srvId, int type, int64_t teamId);  // type 1: an invitation, 0: an application
    void c11215(int type);  // whom to invite; EVENT_TEAM_INVITE_LIST brings msg::s11215
    void c11216(int type, int arge2);  // the teams for a target: EVENT_TEAM_LIST_UPDATE
    msg::s11216 teamListInfo;
    void joinTeam(int64_t rid, const std::string& srvId, int64_t teamId);  // applies; leaves the own team first, if the player agrees
    void askTeam(const Owner& owner, int64_t rid, const std::string& srvId, std::function<void(int64_t teamId)> answer) override;  // c11230

    // --- Matching
    struct Matching {
        int type = 0, arge2 = 0;
        bool isMatching = false;
    };
    Matching matchingTeamTarget;  // of the own role without a team
    msg::s11220 matchingInfo;

    bool isLeaderMatching() const { return isTeamCreated() && teamInfo.is_auto_match() == 1; }
    bool isTeammateMatching() const { return matchingTeamTarget.isMatching; }
    // For a dungeon, with the own team or without one. Calls back when the server has begun.
    void dungeonAutoMatch(int typeId, int dungeon, std::function<void()> callback);
    void dungSingleMatch(int dungeon);  // ends an own matching and opens the window of teams on that dungeon
    void c11211(int type, int dungeon, int isMatch, int flag = 0);  // 1 starts, 0 ends, 2 asks
    void c11219(int autoMatch, int flag = 0);  // the own team's
    void c11220();

    // --- Into the dungeon
    void c11226();  // starts that of the target; the ready check (342) follows
    void c11221(bool isReady);
    void setReady(int64_t rid, const std::string& srvId, bool isReady);
    void clearReady();  // nobody is

private:
    void s11201(const msg::s11201& d);
    void s11202(const msg::s11202& d);
    void s11204(const msg::s11204& d);
    void s11211(const msg::s11211& d);
    void s11214(const msg::s11214& d);
    void s11230(const msg::s11230& d);
    void teamLeaderChange(const msg::s11201& d);
    void playerActions();
    void reset();
    void teamChanged();  // calls back who waits for that
    void matchBegun(bool isAsked);
    TeamLevels levelsOf(int typeId, int dungeon, TeamLevels otherwise) const;
    msg::TeamMember* member(int64_t rid, const std::string& srvId);
    template <class Request> void call(bool& waits, std::string_view told);

    bool autoAcceptInvite_ = false;
    bool recruited_ = false, urged_ = false;  // a short while ago
    struct Question {
        Life life;
        int64_t rid;
        std::string srvId;
        std::function<void(int64_t)> answer;
    };
    std::vector<Question> questions_;  // about the teams of others
    std::function<void()> teamCreateOrQuitCallBack_, quitTeamCallBack_, matchCallBack_;
};
