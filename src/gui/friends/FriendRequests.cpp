// Who wants to be a friend, and who could become one: people to get to know, and the team after a dungeon.
#include <algorithm>

#include "controls/CellList.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "ctrl/social/FriendsController.h"
#include "engine/base/Format.h"
#include "engine/ui/Control.h"
#include "gui/chat/ChatCellManager.h"

namespace {

// A row with one button.
void showOffer(Node& row, const FriendInfo& who, const std::string& caption, std::function<void()> answer) {
    // Serves both applications and strangers: the caller supplies the caption and what the button
    // does, the rest of the row is filled the same way.
    ChatCellManager::getInstance().fillFriendCell(row, who, ChatCellManager::Applications);
    control<Label>(row, "Text1").setText(caption);
    control(row, "ButtonTongYi").onTap(std::move(answer));
}

// A row whose button asks that player, once.
void showStranger(Node& row, const FriendInfo& who) {
    auto& button = control<Button>(row, "ButtonTongYi");
    // Enabled anew on each fill, so that a row used again for someone else doesn't keep the
    // disabled state left by a tap.
    button.setEnabled(true);
    // The handler sits on the very button it refers to, so that reference holds as long as the
    // handler does. The player is copied, because the list may change before the tap.
    showOffer(row, who, "加好友", [&button, who] {
        FriendsController::getInstance().c11600({{who.rid, who.srv_id}});
        button.setEnabled(false);
    });
}

// Puts all of them into one request, each as a pair of rid and srv_id, since it takes both to name
// a player.
void befriendAll(const std::vector<FriendInfo>& all) {
    std::vector<std::pair<int64_t, std::string>> ids;
    for (const FriendInfo& who : all) ids.emplace_back(who.rid, who.srv_id);
    FriendsController::getInstance().c11600(ids);
}

}  // namespace

// Works on shown_, a copy of the applicants made on opening, so applications that arrive later
// don't appear in the open list. Answering one row updates this copy, while answering all goes
// through the controller's live list.
class FriendsApplyUI final : public UIer {
public:
    FriendsApplyUI() : UIer("HaoYouXiTong.HaoYouShenQing"), row_(takeRow("Panel_Cell")) {
        setDialog();
        setControlTouch("Button_QuanTongYi", [this] { answerAll(true); });
        setControlTouch("Button_QuanJuJue", [this] { answerAll(false); });
        for (auto& application : friends_.applyList) {
            application.isRead = true;
            shown_.push_back(application.role);
        }
        setList();
        // Comes after the loop, so that the red point is worked out with these applications
        // already marked as read.
        friends_.checkFriendsRedPoint();
    }

private:
    void setList() {
        getControl("Text_Kong").setVisible(shown_.empty());
        getControl<ListView>("ListView_LieBiao")
            .fill(
                *row_, shown_,
                [this](Node& row, const FriendInfo& who) {
                    showOffer(row, who, Language::get("friend", 4), [this, who] {
                        friends_.c11602(who.rid, who.srv_id, true);
                        // Here who is the handler's own copy. A reference into shown_ would point
                        // at another element once erase_if starts moving them.
                        std::erase_if(shown_, [&who](const FriendInfo& one) { return one.rid == who.rid && one.srv_id == who.srv_id; });
                        // Must stay last in the handler: filling the list again may replace the
                        // handler that is running, and its captures with it.
                        setList();
                    });
                },
                [](const FriendInfo& who) { return std::pair(who.rid, who.srv_id); });
    }
    // Also those who have come since.
    void answerAll(bool agrees) {
        // The exchange empties the controller's list first and the loop runs over the old content,
        // so whatever c11602 does to applyList can't disturb the iteration.
        for (const auto& application : std::exchange(friends_.applyList, {}))
            friends_.c11602(application.role.rid, application.role.srv_id, agrees);
        friends_.checkFriendsRedPoint();
        close();
    }

    FriendsController& friends_ = FriendsController::getInstance();
    const std::unique_ptr<Node> row_;
    std::vector<FriendInfo> shown_;
};

// Proposals arrive through EVENT_FRIEND_RECOMMEND, whether from a new batch or from a search by
// name, and show() replaces the list with them. The window asks for nothing by itself on opening.
class FriendsRecommend final : public UIer {
public:
    FriendsRecommend() : UIer("HaoYouXiTong.TuiJianHaoYou") {
        setDialog();
        // Shared by the return key and the button. A name of nothing but blanks is empty after
        // trimming and brings the hint instead of a request.
        const auto search = [this] {
            const std::string name = trimText(getControl<TextField>("TextField_MingZi").text());
            name.empty() ? Message::showMsg("请输入仙友的名号") : friends_.c11610(name);
        };
        getControl<TextField>("TextField_MingZi").onReturn(search);
        setControlTouch("Button_ChaZhao", search);
        setControlTouch("Button_HuanYiPi", [this] { friends_.c11605(); });
        setControlTouch("Button_QuanBu", [this] {
            befriendAll(shown_);
            // Hidden so that the same batch isn't asked twice; the next proposals bring it back
            // through show().
            getControl("Button_QuanBu").setVisible(false);
        });
        on(EVENT_FRIEND_RECOMMEND, &FriendsRecommend::show);
        // The waiting time is a plain field of the controller, so it is looked at five times a
        // second.
        every(.2, [this](double) { showWait(); });
        // Until the first proposals come it isn't known whether there are any, so neither the
        // empty text nor the button may show yet.
        for (const char* unknown : {"Text_Kong", "Button_QuanBu"}) getControl(unknown).setVisible(false);
    }

private:
    void show(const FriendProposals& proposals) {
        shown_ = proposals.list;
        getControl("Text_Kong").setVisible(shown_.empty());
        // A result of type Found gets no button for all, even if it holds several players.
        getControl("Button_QuanBu").setVisible(!shown_.empty() && proposals.ty != FriendProposals::Found);
        cells_.fill(shown_, [](Node& cell, const FriendInfo& who) { showStranger(cell, who); });
        showWait();
    }
    // Any waiting time other than 0 disables the button and is added to its title, so 7 gives
    // “换一批（7）”.
    void showWait() {
        auto& button = getControl<Button>("Button_HuanYiPi");
        button.setEnabled(!friends_._cdTime);
        button.setTitle(friends_._cdTime ? fmt::format("换一批（{}）", friends_._cdTime) : "换一批");
    }

    FriendsController& friends_ = FriendsController::getInstance();
    CellList cells_{getControl<ListView>("ListView_LieBiao"), takeRow("Panel_Hang")};
    std::vector<FriendInfo> shown_;
};

// The team is read once on opening. The button keeps its own copy, so it asks exactly the players
// the list was filled with.
class FriendsOffer final : public UIer {
public:
    FriendsOffer() : UIer("HaoYouXiTong.DuiYouHaoYou"), row_(takeRow("Panel_Cell")) {
        setDialog();
        const std::vector<FriendInfo> strangers = FriendsController::getInstance().getTeamStrangers();
        getControl<ListView>("ListView_LieBiao").fill(*row_, strangers, [](Node& row, const FriendInfo& who) { showStranger(row, who); });
        setControlTouch("Button_QuanBu", [this, strangers] {
            befriendAll(strangers);
            close();
        });
    }

private:
    const std::unique_ptr<Node> row_;
};

WINDOW("friends.FriendsApplyUI", FriendsApplyUI)
WINDOW("friends.FriendsRecommend", FriendsRecommend)
WINDOW("friends.FriendsOffer", FriendsOffer)
