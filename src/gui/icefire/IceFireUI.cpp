// The way into the ice-fire battlefield: when it runs, for whom, and what can be won.
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/contests/IceFireController.h"
#include "ctrl/events/ActivityController.h"
#include "engine/base/Format.h"

namespace {

// The window is filled once, from row 1000 of the table activityHelp; after that only the button
// changes, when the activity icons report a new state. A touch on it leads to the request c12250,
// directly or after a question to a role whose team has been created.
constexpr int kUi = 68, kActivity = 1000, kLeavesTeam = 6803;

}  // namespace

class IceFireUI final : public UIer {
public:
    IceFireUI() : UIer("XuanBingZhanChang.XuanBingOpen") {
        const Value& row = GetConfig("activityHelp")["helper"][kActivity];
        const Value& time = row["openTime"].at(0);
        // Reads the first opening period as two pairs of hour and minute: [[19, 30], [20, 5]]
        // becomes "19:30-20:05". Only the minutes are padded to two digits.
        const auto part = [&](size_t end, size_t of) { return time.at(end).at(of).toInt(); };
        setText("Text_time", fmt::format("{}:{:02}-{}:{:02}", part(0, 0), part(0, 1), part(1, 0), part(1, 1)));
        setText("Text_FuBen", row["form"].text());
        setText("Text_DengJiXianZhi", fill(Language::get("icewar", 3), row["lev"].toInt()));
        setText("Text_MiaoShuXiang", std::string(19, ' ') + row["desc"].text());
        std::vector<Reward> rewards;
        for (const Value& bid : row["showReaward"].items()) rewards.push_back({.bid = bid.toInt()});
        RewardIcons::in(getControl("ListView_1"), rewards, kUi);
        setControlTouch("Btn_DanRen", &IceFireUI::onEnterCallBack);
        on(EVNET_ACTIVITY_ICON, &IceFireUI::refreshActState);
        // The event tells of later changes only, so the state at the time of opening has to be
        // read here.
        refreshActState();
    }

private:
    void refreshActState() {
        const bool isRunning = ActivityController::getInstance().getActivityState(GameConfig::ActivityIconId::icefire) ==
            ActivityController::Running;
        auto& button = getControl<Button>("Btn_DanRen");
        button.setGrey(!isRunning);
        button.setTouchable(isRunning);
    }

    void onEnterCallBack() {
        // The request is sent whether or not the window still exists; only the closing depends on
        // it. That is why the lambda holds a weak reference and not a plain this.
        const auto enter = [self = Weak(this)] {  // the question outlasts the window
            IceFireController::getInstance().c12250();
            if (self) self->close();
        };
        const auto* team = TeamService::get();
        // Without a team object, or with one that is not created, there is nothing to ask and the
        // role enters at once.
        if (team && team->isTeamCreated()) SysDialogNewBox::show({.msgId = kLeavesTeam, .callback = enter});
        else enter();
    }
};

WINDOW("icefire.IceFireUI", IceFireUI)
