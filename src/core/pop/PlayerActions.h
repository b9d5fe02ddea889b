// What can be done with another player: the items of the player menu (gui/common/PlayerMenu.h). Each feature sets the actions
// that are its own, and only those show:
//
//     PlayerActions::define(*this, PlayerActions::invite_team, [this](const OtherPlayer& p) { c11203(p.rid, p.srv_id, 0, 0); });
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "core/pop/UIer.h"
#include "core/system/Service.h"

// As far as the opener of the menu knows the player.
struct OtherPlayer {
    int64_t rid = 0;
    std::string srv_id = {}, name = {};
    int lev = 0, career = 0, face_id = 0;
    int64_t team_id = 0;
    bool is_online = true;
};

class PlayerActions {
public:
    enum Index {
        call_teammate = -1,
        follow_leader = 0,
        chat = 1,
        check_info = 2,
        add_friend = 4,
        flower_gift = 5,
        delete_friend = 6,
        invite_team = 7,
        apply_team = 8,
        appoint_leader = 9,
        kick_off = 10,
        send_email = 11,
        black_list = 12,
        black_cancel = 13,
        quit_team = 14,
        appoint = 15,
        ban_talk = 16,
        reban_talk = 17,
        expel = 18,
        invite_faction = 19,
        intimacy = 20
    };
    using Action = std::function<void(const OtherPlayer&)>;
    static void define(const Owner& owner, Index index, Action action);
    static bool isDefined(int index);
    static void run(int index, const OtherPlayer& player);
    static const char* title(int index);  // "" for an unknown one
    static bool staysOpen(int index) { return index == appoint; }  // its action closes the menu when a position is chosen
    static inline Weak<UIer> menu;  // the open one

    struct Relation {
        bool isSelf = false, isFriend = false, isBlack = false;
        bool isTeamCreated = false, isTeamLeader = false, isTeammate = false;  // the own role's team
    };
    static Relation relationTo(const OtherPlayer& player);
    // The items to list, in order. A fixed list is taken as it is; else the relation decides. `friendsOpen`: the friends
    // window is open, which has its own way to chat.
    static std::vector<int> listed(const OtherPlayer& player, const Relation& relation, const std::vector<int>& fixed, bool friendsOpen);
};

// A friend, an enemy, or whom the own role has talked with.
struct FriendInfo {
    int64_t rid = 0;
    std::string srv_id = {}, name = {};
    int lev = 0, career = 0, career_sub = 0, face_id = 0, realm = 0, touxian = 0;
    bool is_online = false, is_friend = false;
    int intimacy = 0;
    int64_t last_time = 0, kill_time = 0, track_time = 0;  // of the last talk, of the last kill, and when the trace on it ends
    int red_point = 0;  // unread lines
    bool isEnemy = false;
};

// The own role's friends, and whom it does not want to hear.
class FriendsService : public Service<FriendsService> {  // by FriendsController
public:
    virtual bool isFriend(int64_t rid, const std::string& srvId) const = 0;
    virtual bool isBlack(int64_t rid, const std::string& srvId) const = 0;
    virtual bool isListKnown() const { return true; }  // the server has told who they are; EVENT_FRIEND_LIST_UPDATE comes then
    virtual const FriendInfo* getFriendInfo(int64_t, const std::string&) const { return nullptr; }
    virtual void addRecentlyData(const FriendInfo&) {}  // talked with just now: goes first
    virtual void c11602(int64_t, const std::string&, bool /*agrees*/) {}  // answers an application
    virtual int getHeartByIntimacy(int) const { return 0; }  // that the two have earned
    virtual void setRecentlyRedPoint(int64_t, const std::string&, int /*added*/) {}  // its unread lines; 0: all read
};
