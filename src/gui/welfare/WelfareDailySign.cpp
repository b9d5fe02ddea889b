// The daily sign-in: a round of days, and rewards for so many of them. A page of the welfare window, and a window by itself.
#include "controls/Goals.h"
#include "controls/RewardIcons.h"
#include "core/pop/AskOnce.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/WelfareController.h"

// Shows the days of the round as a grid and the rewards for the total as a bar. Signing changes
// nothing here directly: the button and today's icon both call sign, and the welfare events lead
// back to show, which rebuilds everything from the controller's lists.
class WelfareDailySign final : public UIer {
public:
    WelfareDailySign() : UIer("FuLiXiTong.QianDao"), day_(takeRow("Panel_Tian")) {
        getControl("Frame").setVisible(!host());
        setControlTouch("Button_QianDao", &WelfareDailySign::sign);
        for (const auto event : {EVENT_WELFARE_DAILY_SIGN_INFO, EVENT_WELFARE_DAILY_SIGN, EVENT_WELFARE_DAILY_SIGN_ACC})
            on(event, &WelfareDailySign::show);
        on([this](const msg::s12501&) { ask_.answered(); });
        show();
    }

private:
    static constexpr int kWindow = 46;

    void sign() {
        ask_([this] { welfare_.c12501(WelfareController::Sign, welfare_.dailySignCountInfo.day); });
    }

    void show() {
        const auto& count = welfare_.dailySignCountInfo;
        // A count of 0 means that today is still open; the button, its red dot and today's cell
        // all follow this flag.
        const bool isDue = count.times == 0;
        setText("Text_LeiJi", fmt::format("累计签到{}天", count.acc));
        auto& button = getControl<Button>("Button_QianDao");
        button.setTitle(isDue ? "签  到" : "已签到");
        button.setEnabled(isDue);
        GM::updateRedPoint(&button, isDue);

        // With 7 days in total and only day 3 in dailySignAccList, goal 3 is claimed, goal 7 is
        // reached and goal 15 is not.
        std::vector<Goal> goals;
        for (const msg::SignDay& row : welfare_.dailySignAccDataList)
            goals.push_back(
                {row.day(), goalState(count.acc >= row.day(), welfare_.dailySignAccList.contains(row.day())), Reward::list(row.items())});
        sums_.show(count.acc, goals);

        Node& days = getControl("Grid_Tian");
        // The cells are cloned anew each time, so without this every redraw would add another full
        // set.
        days.removeChildren();
        for (const msg::SignDay& row : welfare_.dailySignDataList) {
            Node& cell = *days.add(day_->clone());
            // On day 5, days 1 to 4 count as signed, and day 5 joins them once isDue is false.
            const bool isToday = row.day() == count.day, isSigned = row.day() < count.day || (isToday && !isDue);
            setText(cell, "Text_Tian", std::to_string(row.day()));
            if (const auto rewards = Reward::list(row.items()); !rewards.empty()) {
                ItemIcon& icon = RewardIcons::in(getControl(cell, "Slot_JiangLi"), rewards.front(), kWindow);
                // While today is open its icon works as a second sign button, so its tips are
                // turned off to leave the tap to sign.
                if (isToday && isDue) icon.disableItemTips(), icon.setCallBack([this] { sign(); });
            }
            getControl(cell, "Image_JinTian").setVisible(isToday);
            getControl(cell, "Image_YiQian").setVisible(isSigned);
            getControl(cell, "Slot_JiangLi").setOpacity(isSigned ? 120 : 255);
        }
    }

    WelfareController& welfare_ = WelfareController::getInstance();
    const std::unique_ptr<Node> day_;
    const AskOnce ask_{*this};
    GoalBar sums_{getControl("Bar_JiangLi"),
        {.uiId = kWindow, .claim = [this](int day) { welfare_.c12501(WelfareController::Accumulated, day); }}, GoalBar::BySteps};
};

WINDOW("welfare.WelfareDailySign", WelfareDailySign)
