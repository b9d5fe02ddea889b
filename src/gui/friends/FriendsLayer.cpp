// The people whom the role knows, in four lists, and the talk with the chosen one.
#include <algorithm>

#include "controls/Countdown.h"
#include "controls/GroupList.h"
#include "core/item/Price.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/FriendsController.h"
#include "engine/base/Format.h"
#include "gui/chat/ChatCellManager.h"
#include "gui/chat/ChatInput.h"

namespace {

constexpr int kFlowers = 200, kApplications = 508;
constexpr int kTrace = 1605, kTraceForGold = 1606;  // notices

// One section of the list on the left: its title is a key into the language texts, and its people
// are a copy that lists() fetches anew.
struct FriendGroup {
    FriendsController::List type = FriendsController::Recent;
    int title = 0;  // of the section "friend"
    std::vector<FriendInfo> group = {};
};

std::string dayOf(int64_t time) { return TimeUtils::convertTimeStampToDateStr6(time); }

}  // namespace

// Everything turns on partner_. Taps in groups_ reach talkTo(), which draws the head with
// showPartner() and the lines with showTalk(). Changes in the controller run show() through
// refresh_, which rebuilds the lists around the same partner, and single new lines come in through
// hear().
class FriendsLayer final : public UIer {
public:
    explicit FriendsLayer(const Args& args)
        : UIer("HaoYouXiTong.HaoYouJieMian"),
          lines_(getControl<ListView>("ListView_ChatCell")),
          groups_(*getControl("Panel_Zuo").make<GroupList<FriendGroup>>(getControl("Panel_Zuo"))),
          input_(*getControl("Node_ShuRu").make<ChatInput>([this] { return ChatTarget{.rid = partner_.rid, .srv_id = partner_.srv_id}; })) {
        setControlTouch("Button_JiaHaoYou", [this] { friends_.c11605(); });
        setControlOpen("Button_ShenQingLieBiao", kApplications);
        setControlOpen("Button_SongHua", kFlowers);
        setControlTouch("Button_ZhuiZong", &FriendsLayer::trace);
        for (const auto event : {EVENT_FRIEND_LIST_UPDATE, EVENT_FRIEND_RECENTLY_UPDATE, EVENT_FRIEND_ENEMY_UPDATE, EVENT_FRIEND_CHAT_RED,
                 EVENT_FRIEND_INFO_UPDATE})
            on(event, refresh_);
        // Redraws only the head, where the remaining trace time stands; the lists and the talk are
        // left alone.
        on(EVENT_FRIEND_ENEMY_ITEM_USE, &FriendsLayer::showPartner);
        on(EVENT_FRIEND_CHAT_MSG, &FriendsLayer::hear);

        // Someone to talk with may be given as the second argument. He joins the recent ones
        // before lists() is read below, or he would be missing from the first fill. What the
        // controller knows of him is preferred to the few fields that came along.
        if (const OtherPlayer wanted = args.get<OtherPlayer>(1); wanted.rid) {
            const FriendInfo* known = friends_.getFriendInfo(wanted.rid, wanted.srv_id);
            friends_.addRecentlyData(known ? FriendInfo(*known)
                                           : FriendInfo{.rid = wanted.rid,
                                                 .srv_id = wanted.srv_id,
                                                 .name = wanted.name,
                                                 .lev = wanted.lev,
                                                 .career = wanted.career,
                                                 .face_id = wanted.face_id,
                                                 .is_online = wanted.is_online});
        }
        // The callbacks are set before init(), so that they are in place for the first rows.
        groups_.fillGroup = [this](Node& row, const FriendGroup& group) { showGroup(row, group); };
        groups_.fillChild = [this](Node& row, const FriendInfo& who) {
            cells_.fillFriendCell(row, who, friends_.isFriend(who.rid, who.srv_id) ? ChatCellManager::Friends : ChatCellManager::Recent);
        };
        // Remembers the open list for show(). An empty one has nobody to select, so the talk is
        // cleared here; otherwise childSelected brings the partner.
        groups_.groupOpened = [this](Node& row, const FriendGroup& group) {
            openList_ = group.type;
            getControl(row, "Image_ZhuangTai").setRotation(kOpen);
            if (group.group.empty()) talkTo({});
        };
        groups_.groupClosed = [this](Node& row, const FriendGroup&) {
            getControl(row, "Image_ZhuangTai").setRotation(0);
            talkTo({});
        };
        groups_.childSelected = [this](Node&, const FriendInfo& who) { talkTo(who); };
        groups_.init(lists(), true);
        // Draws the head for nobody first, in case the recent list is empty and no partner gets
        // selected.
        showPartner();
        showRed();
        // Groups and children count from 1 here: this is the first person of the recent list.
        groups_.chooseGroupAndChild(1, 1, true);
    }
    // Changing tabs in FriendsBaseUI clears the chatting friend, so coming back must set it again.
    // It also reads the lines that arrived in the meantime from the cache.
    void shownAgain() override { showTalk(); }

private:
    static constexpr float kOpen = 90;

    std::vector<FriendGroup> lists() {
        using C = FriendsController;
        friends_.getFriendList();  // in order
        std::vector<FriendGroup> all{{C::Recent, 15}, {C::Friends, 16}, {C::Enemies, 17}, {C::Black, 7}};
        for (FriendGroup& list : all) list.group = friends_.getList(list.type);
        return all;
    }

    void showGroup(Node& row, const FriendGroup& list) {
        // The title carries online and total numbers: 3 of 8 people online give “（3/8）”.
        const auto online = std::ranges::count(list.group, true, &FriendInfo::is_online);
        row.setName(fmt::format("Button_LieBiao{}", static_cast<int>(list.type)));
        setText(row, "Text", fmt::format("{}（{}/{}）", Language::get("friend", list.title), online, list.group.size()));
        // Unread messages are marked on the recent list alone.
        GM::updateRedPoint(&row, list.type == FriendsController::Recent && friends_.getRedPointInfo().msgPointCount > 0);
    }

    // The partner stays the same, wherever it stands now. What was being said to one who has gone is for nobody else.
    void show() {
        std::vector<FriendGroup> now = lists();
        // Always found: openList_ starts as Recent and later takes only types that lists() itself
        // has made.
        const auto open = std::ranges::find(now, openList_, &FriendGroup::type);
        const auto at = std::ranges::find_if(open->group, [this](const FriendInfo& who) { return isPartner(who.rid, who.srv_id); });
        // Turns the position into a count from 1, with 0 for a partner who isn't in the open list:
        // the third person has offset 2 and becomes 3.
        const int child = at == open->group.end() ? 0 : static_cast<int>(at - open->group.begin()) + 1;
        // Only a talk that was allowed can have a draft. It is dropped when the partner has left
        // the open list or may no longer be talked with. The initial -1 counts as not allowed.
        if (!shownAs_ && (!child || whyNot())) input_.drop();
        groups_.refreshData(std::move(now), child);
        showRed();
    }
    void showRed() { GM::updateRedPoint(&getControl("Button_ShenQingLieBiao"), friends_.getRedPointInfo().applyPointCount > 0); }

    // --- The chosen one
    bool isPartner(int64_t rid, const std::string& srvId) const { return partner_.rid == rid && partner_.srv_id == srvId; }
    // The order matters: nobody chosen comes first, and the blacklist goes before friendship, so a
    // blacklisted friend gets 21. The same number serves as the text's key and as the state kept
    // in shownAs_.
    int whyNot() const {  // the words for whom one can't talk with; 0: one can
        if (!partner_.rid) return 23;
        if (friends_.isBlack(partner_.rid, partner_.srv_id)) return 21;
        return friends_.isFriend(partner_.rid, partner_.srv_id) ? 0 : 22;
    }

    void talkTo(const FriendInfo& who) {
        // Worked out before partner_ changes. If both the person and the reason stay the same, the
        // lines and their scroll position are left alone, and only the head takes the fresh data.
        // The first talkTo({}) still draws, because whyNot() gives 23 and shownAs_ is -1.
        const bool isSame = isPartner(who.rid, who.srv_id) && whyNot() == shownAs_;
        partner_ = who;
        showPartner();
        if (!isSame) showTalk();
    }

    void showPartner() {
        setText("Text_Name", partner_.name);
        getControl("Button_ZhuiZong").setVisible(partner_.isEnemy);
        auto& left = getControl<Label>("Text_ZhuiZong");
        // The seconds for which this enemy is still traced, with 0 for not traced; someone who is
        // no enemy isn't looked up.
        const int seconds = partner_.isEnemy ? friends_.getEnemyTraceTime(partner_.rid, partner_.srv_id) : 0;
        // The countdown needs a moment, not a span: server time 1000 with 60 seconds left ends at
        // 1060. At the end this method runs again and turns the button back.
        if (seconds) Countdown::show(left, GM::getCurServerTime() + seconds, [this] { showPartner(); });
        else Countdown::hide(left);
        getControl<Button>("Button_ZhuiZong").setTitle(seconds ? "前  往" : "追  踪");
    }

    // Builds the talk from nothing. shownAs_ is set first, as the rest depends on it, and
    // lastTime_ goes back to 0 so that the first line gets its time. The partner is reported to
    // the controller even if talking isn't possible, and his red point is cleared.
    void showTalk() {
        shownAs_ = whyNot();
        lines_.clear();
        lastTime_ = 0;
        getControl("Node_ShuRu").setVisible(!shownAs_);
        getControl("Text_Null").setVisible(shownAs_);
        setText("Text_Null", Language::get("friend", shownAs_));
        chat_.setCurChattingFriend(partner_.rid, partner_.srv_id);
        if (!shownAs_)
            for (const ChatRecordRef& line : chat_.getChatCacheByRid(partner_.rid, partner_.srv_id)) add(line);
        lines_.jumpToPercent(100);
        if (partner_.rid) friends_.setRecentlyRedPoint(partner_.rid, partner_.srv_id, 0);
    }

    void hear(const ChatRecordRef& line) {
        const msg::ChatSaid& said = line->protoData;
        // The other side of a line is its receiver if the role wrote it, and its sender otherwise.
        // If 7 is the role, both a line from 7 to 9 and one from 9 to 7 belong to partner 9.
        const bool isOwn = RoleController::getInstance().isRole(said.rid(), said.srv_id());
        if (shownAs_ || !isPartner(isOwn ? said.to_rid() : said.rid(), isOwn ? said.to_srv_id() : said.srv_id())) return;
        add(line);
        lines_.jumpToPercent(100);
    }

    // After a while, the time stands above it, with the date on another day.
    void add(const ChatRecordRef& line) {
        // The first line has none before it, so its day is compared with today: a talk from
        // yesterday starts with its date.
        const int64_t time = line->protoData.srv_time(), before = lastTime_ ? lastTime_ : GM::getCurServerTime();
        // Measured from the previous line and not from the last time shown, so a steady talk with
        // short pauses gets no further times, however long it lasts.
        if (!lastTime_ || time - lastTime_ > ChatController::chatShowTimeInterval)
            lines_.push(cells_.createTimeCell(time, dayOf(time) != dayOf(before)));
        lastTime_ = time;
        lines_.push(cells_.createChatCell(line, lines_.size().width));
    }

    // --- Enemies
    void trace() {
        const Value& talisman = GetConfig("sns")["misc"]["trace"];
        // Takes copies and not this, so the answer still concerns the enemy who was asked about,
        // even if another partner was chosen or the window closed since.
        const auto go = [rid = partner_.rid, srvId = partner_.srv_id](
                            bool isBuy) { FriendsController::getInstance().c11613(rid, srvId, isBuy); };
        // An enemy already traced needs no talisman and no question; this is the state in which
        // showPartner() titles the button “前  往”.
        if (friends_.getEnemyTraceTime(partner_.rid, partner_.srv_id)) return friends_.c11614(partner_.rid, partner_.srv_id);
        if (Price(Reward{.bid = talisman["itemBid"].toInt(), .num = 1}).isHeld())
            SysDialogNewBox::show({.msgId = kTrace, .params = {partner_.name}, .callback = [go] { go(false); }});
        else
            SysDialogNewBox::show({.msgId = kTraceForGold,
                .params = {talisman["gold"].toText(), partner_.name},
                .callback = [go, price = Price("gold", talisman["gold"].toInt64())] {
                    // The price is checked only after the consent, and the request goes out only
                    // if showItemSourceTips() returns false.
                    if (!GM::showItemSourceTips({price})) go(true);
                }});
    }

    FriendsController& friends_ = FriendsController::getInstance();
    ChatController& chat_ = ChatController::getInstance();
    ChatCellManager& cells_ = ChatCellManager::getInstance();
    ListView& lines_;
    GroupList<FriendGroup>& groups_;
    ChatInput& input_;
    const Refresh refresh_{*this, [this] { show(); }};
    FriendsController::List openList_ = FriendsController::Recent;
    FriendInfo partner_;
    int shownAs_ = -1;  // what whyNot said then
    int64_t lastTime_ = 0;  // of the last line shown
};

WINDOW("friends.FriendsLayer", FriendsLayer)
