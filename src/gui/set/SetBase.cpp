// The settings window. What the player changes holds at once, and is sent when the window closes.
#include "core/pop/BaseWindow.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/start/SetController.h"

class SetBase final : public BaseWindow {
public:
    explicit SetBase(const Args& args) : BaseWindow(25, args, [](int tab) { return tab != kFeedback || !Hooks::isClosedTest(); }) {
        navList = {{1, "set.SetUI"}, {2, "set.SetHangUp"}, {3, "set.SetPrivate"}, {kFeedback, "set.FeedbackUI"}};
    }
    void removeUI(bool sound) override {
        SetController::getInstance().save();
        BaseWindow::removeUI(sound);
    }

private:
    static constexpr int kFeedback = 4;
};

WINDOW("set.SetBase", SetBase)
