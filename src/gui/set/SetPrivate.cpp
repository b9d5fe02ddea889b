// Of which activities and bosses the server reminds the player, and when in the day.
#include <cmath>

#include "core/pop/UIer.h"
#include "ctrl/role/VipController.h"
#include "ctrl/start/SetController.h"
#include "set.pb.h"

namespace {

// kLast is 1439, or 23:59, so that the right end of a slider is still a time of the same day.
constexpr int kStep = 30, kLast = 24 * 60 - 1;  // minutes of a day

std::string timeText(int hour, int minute) { return SetController::getTimeFormat(hour) + ":" + SetController::getTimeFormat(minute); }
float percentOf(int hour, int minute) { return static_cast<float>(hour * 60 + minute) * 100 / kLast; }
// Rounds to the nearest half hour, then caps the result. 50 per cent is 719.5 minutes, nearly 24
// steps, and gives 720, or 12:00. 100 per cent rounds to 48 steps, or 1440, which the cap brings
// back to 1439.
int minutesAt(float percent) { return std::min(static_cast<int>(std::lround(percent / 100 * kLast / kStep)) * kStep, kLast); }

}  // namespace

// Works directly on the set that SetController holds: each handler fetches it anew with
// editPrivateSet() and changes it in place. Nothing is sent from here.
class SetPrivate final : public UIer {
public:
    SetPrivate() : UIer("SheZhiXiTong.SiMiSheZhi"), row_(takeRow("Panel_Hang")) {
        // The set can still be absent when the page opens, so the page is drawn now with what
        // there is and again at this message.
        on([this](const msg::s10252&) { show(); });
        // The pointers to members tell one function which end of the period it edits.
        setTime("Slider_Kai", "Text_Kai", &PrivateSet::begin_hour, &PrivateSet::begin_minus);
        setTime("Slider_Jie", "Text_Jie", &PrivateSet::end_hour, &PrivateSet::end_minus);
        getControl<CheckBox>("CheckBox_MianDaRao").onChange([](bool on) { SetController::getInstance().editPrivateSet()->no_distrub = on; });
        show();
    }

private:
    void show() {
        const PrivateSet* set = SetController::getInstance().editPrivateSet();
        getControl("Column_ShiDuan").setVisible(set);
        if (!set) return;
        showTime(*set);
        getControl<CheckBox>("CheckBox_MianDaRao").setChecked(set->no_distrub);
        // The one list of the set is divided by isBoss(), and each half keeps its order.
        for (const auto& [list, isBoss] : {std::pair("ListView_HuoDong", false), {"ListView_ShouLing", true}}) {
            std::vector<PrivateSet::Reminder> reminders;
            std::ranges::copy_if(
                set->pop_msg_list, std::back_inserter(reminders), [isBoss](const auto& reminder) { return reminder.isBoss() == isBoss; });
            getControl<ListView>(list).fill(
                *row_, reminders, [this](Node& line, const PrivateSet::Reminder& reminder) { showReminder(line, reminder); },
                &PrivateSet::Reminder::pmsg_id);
        }
    }

    void showReminder(Node& line, const PrivateSet::Reminder& reminder) {
        setText(line, "Text_Name", reminder.name);
        setText(line, "Text_Vip", reminder.vip_lev ? fmt::format("VIP{}", reminder.vip_lev) : "");
        setText(line, "Text_Time", SetController::getOpenTimeByList(reminder.days) + " " + reminder.time);
        auto& box = getControl<CheckBox>(line, "CheckBox");
        box.setChecked(reminder.is_active);
        // The reminder shown is a copy that ends with show(), so the callback keeps its id and
        // looks up the original in the set.
        box.onChange([&box, id = reminder.pmsg_id](bool on) {
            auto& settings = SetController::getInstance();
            // Switching on needs the VIP level. If that is too low, the box goes back and the set
            // stays as it was. Switching off isn't tested.
            if (on && !settings.checkVipLevel(id, VipController::getInstance().getRoleVipLev())) return box.setChecked(false);
            for (auto& each : settings.editPrivateSet()->pop_msg_list)
                if (each.pmsg_id == id) each.is_active = on;
        });
    }

    void showTime(const PrivateSet& set) {
        setText("Text_Kai", timeText(set.begin_hour, set.begin_minus));
        setText("Text_Jie", timeText(set.end_hour, set.end_minus));
        getControl<Slider>("Slider_Kai").setPercent(percentOf(set.begin_hour, set.begin_minus));
        getControl<Slider>("Slider_Jie").setPercent(percentOf(set.end_hour, set.end_minus));
    }
    // The time follows the finger, and holds when it lets go.
    void setTime(const char* slider, const char* text, int PrivateSet::*hour, int PrivateSet::*minute) {
        // While the slider moves, just the text changes: at 75 per cent it reads 18:00, and the
        // set still has the old time.
        getControl<Slider>(slider).onChange(
            [this, text](float percent) { setText(text, timeText(minutesAt(percent) / 60, minutesAt(percent) % 60)); });
        // The new time is tried on a copy, because checkTimeSet() judges the set as a whole. If it
        // returns something that counts as true, the old time stays. showTime() runs in both
        // cases: it moves the slider back, or onto the half hour, so that 52 per cent becomes
        // 12:30 and the slider goes to about 52.1.
        getControl<Slider>(slider).onEnd([this, hour, minute](float percent) {
            PrivateSet& set = *SetController::getInstance().editPrivateSet();
            PrivateSet edited = set;
            edited.*hour = minutesAt(percent) / 60, edited.*minute = minutesAt(percent) % 60;
            if (!SetController::checkTimeSet(edited)) set = edited;
            showTime(set);
        });
    }

    std::unique_ptr<Node> row_;
};

WINDOW("set.SetPrivate", SetPrivate)
