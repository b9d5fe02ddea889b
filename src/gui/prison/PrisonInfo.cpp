// The prison's rules, how long the role has to stay, and its crime.
#include "core/pop/SysDialogNewBox.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/PrisonController.h"

namespace {

// Shows the prison rules, a countdown to the end of the stay and the current crime. The rules are
// written once; the crime follows the role's events. The countdown starts on opening only if the
// role is in prison, and anew whenever EVENT_ROLE_PRISON_TIME arrives.
constexpr int kClearCrime = 60001;

}  // namespace

class PrisonInfo final : public UIer {
public:
    PrisonInfo() : UIer("JianYuXiTong.ZhuJieMian") {
        std::string rules;
        for (const Value& line : GetConfig("prisonText")["text"].items()) rules += line.text();
        getControl<RichText>("Text_ShuoMing").setText(rules);
        // Pressing the button only opens the dialog; the request is sent from its callback.
        setControlTouch("Button_xiaochuzuie",
            [] { SysDialogNewBox::show({.msgId = kClearCrime, .callback = [] { PrisonController::getInstance().c10257(); }}); });
        on(EVENT_ROLE_PRISON_TIME, &PrisonInfo::countDown);
        on(EVENT_ROLE_ASSETS_CHANGE, &PrisonInfo::showCrime);
        on(EVENT_ROLE_INIT, &PrisonInfo::showCrime);
        if (PrisonController::getInstance().isInPrison()) countDown();
        showCrime();
    }

private:
    void countDown() {
        // The event may come while a countdown is running, and without this two timers would tick
        // side by side.
        TimerTool::remove(timer_);
        showTime();
        timer_ = every(1, [this](double) {
            if (showTime() <= 0) TimerTool::remove(timer_);
        });
    }
    // Takes the rest from the end time and the server's clock at each tick, so late ticks add up
    // to no error. The timer stops on the returned value, after 0 has been written.
    int64_t showTime() {
        const int64_t left = PrisonController::getInstance()._endTime - GM::getCurServerTime();
        getControl<Label>("Text_DaoJiShi").setText(TimeUtils::sec2CHHourMinSec(left));
        return left;
    }
    void showCrime() { getControl<Label>("Text_num").setText(std::to_string(RoleController::getInstance().roleAssetsVo.crime)); }

    Timer timer_;
};

WINDOW("prison.PrisonInfo", PrisonInfo)
