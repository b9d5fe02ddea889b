// The own role's friends, whom it has talked with, its enemies and its black list, and who wants to be its friend. Changes come
// with EVENT_FRIEND_LIST_UPDATE (friends and black list), EVENT_FRIEND_RECENTLY_UPDATE and EVENT_FRIEND_ENEMY_UPDATE;
// EVENT_FRIEND_INFO_UPDATE brings the FriendInfo whose intimacy has grown.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/pop/PlayerActions.h"
#include "core/system/Session.h"
#include "friends.pb.h"

// EVENT_FRIEND_CHAT_RED: with mails, applications, contacts with unread lines.
struct FriendReds {
    int totalRedCount = 0, applyPointCount = 0, msgPointCount = 0;
};
struct FriendProposals {  // EVENT_FRIEND_RECOMMEND
    enum Type { Found = 1, Fresh = 2, Kept = 3 };  // Found: looked up by name; Kept: it is too early for others
    std::vector<FriendInfo> list;
    int ty = Fresh;
};

class FriendsController final : public Ctrl<FriendsController>, public FriendsService {
public:
    FriendsController();

    static constexpr size_t FRIEND_MAX_COUNT = 30;
    enum List { Friends = 1, Black = 2, Recent = 3, Enemies = 4 };

    const std::vector<FriendInfo>& getList(List type) const { return lists_[type]; }
    const std::vector<FriendInfo>& getFriendList();  // husband or wife first, then who is online, then by intimacy
    bool isFriend(int64_t rid, const std::string& srvId) const override { return find(Friends, rid, srvId); }
    bool isBlack(int64_t rid, const std::string& srvId) const override { return find(Black, rid, srvId); }
    bool isListKnown() const override { return isRequestList_; }
    const FriendInfo* getFriendInfo(int64_t rid, const std::string& srvId) const override { return find(Friends, rid, srvId); }
    int getIntimacy(int64_t rid, const std::string& srvId) const;  // 0 with others than friends
    int getHeartByIntimacy(int intimacy) const override;
    std::vector<FriendInfo> getTeamStrangers() const;  // teammates who are no friends

    void requestFriendList();  // once
    void c11600(const std::vector<std::pair<int64_t, std::string>>& idList);  // wants to be their friend
    void c11605();  // asks for proposals; window 461 opens with them
    void c11610(const std::string& name);  // looks somebody up; so it does with that one
    void deleteFriend(const OtherPlayer& info);  // asks first, as does the next one
    void pullBlackList(const OtherPlayer& info);
    void cancelBlackList(int64_t rid, const std::string& srvId);
    int _cdTime = 0;  // seconds until there are other proposals

    // --- Who wants to be a friend
    struct Application {
        FriendInfo role;
        bool isRead = false;
    };
    std::vector<Application> applyList;
    void c11602(int64_t rid, const std::string& srvId, bool agrees) override;
    void setRefuseFriendInvite(bool refuse) { refuseFriendInvite_ = refuse; }

    // --- Enemies
    void c11613(int64_t rid, const std::string& srvId, bool isBuy);  // traces one, and flies there; isBuy: with gold
    void c11614(int64_t rid, const std::string& srvId);  // flies to one who is traced
    int getEnemyTraceTime(int64_t rid, const std::string& srvId) const;  // seconds left

    // --- Unread lines and applications
    void addRecentlyData(const FriendInfo& contact) override;
    void setRecentlyRedPoint(int64_t rid, const std::string& srvId, int added) override;
    void checkFriendsRedPoint();
    const FriendReds& getRedPointInfo() const { return reds_; }

private:
    FriendInfo* find(List type, int64_t rid, const std::string& srvId);
    const FriendInfo* find(List type, int64_t rid, const std::string& srvId) const {
        return const_cast<FriendsController*>(this)->find(type, rid, srvId);
    }
    void remove(List type, int64_t rid, const std::string& srvId);
    void sort(List type);
    void playerActions();
    void s11603(const msg::s11603& d);
    void s11604(const msg::s11604& d);
    void s11605(const msg::s11605& d);
    void s11607(const msg::s11607& d);
    void s11608(const msg::s11608& d);
    void s11609(const msg::s11609& d);

    std::vector<FriendInfo> lists_[Enemies + 1];
    std::vector<FriendInfo> proposals_;
    Timer proposing_;
    bool isRequestList_ = false, refuseFriendInvite_ = false;
    FriendReds reds_;
};
