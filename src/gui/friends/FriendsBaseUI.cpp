// The window of friends and mails.
#include "core/pop/BaseWindow.h"
#include "core/pop/UIManager.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/social/EmailController.h"
#include "ctrl/social/FriendsController.h"

class FriendsBaseUI final : public BaseWindow {
public:
    explicit FriendsBaseUI(const Args& args) : BaseWindow(kUi, args) {
        navList = {{Talks, "friends.FriendsLayer"}, {Mails, "friends.EmailLayer"}};
        on(EVENT_FRIEND_CHAT_RED, &FriendsBaseUI::showRed);
        showRed();
    }
    ~FriendsBaseUI() override {
        // This may give null, and the destructor then has nothing to clear.
        auto* chat = ChatController::existing();
        if (chat && !UIManager::getRunningUILayer(kUi)) chat->clearChattingFriend();  // else it was opened anew over itself
    }

private:
    static constexpr int kUi = 507;
    enum Tab { Talks = 1, Mails };

    void showRed() {
        const FriendReds& reds = FriendsController::getInstance().getRedPointInfo();
        // Applications and unread messages share the red point of this tab, so either kind is
        // enough to light it.
        setRedPointVisible(Talks, reds.applyPointCount + reds.msgPointCount > 0);
        setRedPointVisible(Mails, EmailController::getInstance().getRedPointCount() > 0);
    }
    void onTabChange(int tab) override {
        // Cleared before the change and not after it: FriendsLayer sets its partner whenever it
        // shows a talk, and a later clearing would wipe that.
        ChatController::getInstance().clearChattingFriend();  // whose lines count as read
        BaseWindow::onTabChange(tab);
    }
};

WINDOW("friends.FriendsBaseUI", FriendsBaseUI)
