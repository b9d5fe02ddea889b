/*
 * Supplies the banner, clock and description that activity pages share. Both ways of telling the
 * time use the one timer clock_, so each removes it before it writes: otherwise an older countdown
 * would overwrite the new text at its next tick.
 */
#include "gui/activity/ActivityPage.h"

#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "engine/base/Format.h"
#include "mergeserver.pb.h"

ActivityPage::ActivityPage(std::string_view layout, int activity, std::string_view banner) : UIer(layout), activity_(activity) {
    if (!banner.empty()) getControl<Image>("Image_XuanChuan").setPicture(fmt::format("UIImages/{}.png", banner));
    if (!activity) return;
    // The hook gives a duration, while countDown wants a moment, so that each tick can measure
    // afresh against the server's time.
    countDown(GM::getCurServerTime() + static_cast<int64_t>(Hooks::activityTimeLeft(activity)));
    if (const std::string& about = GetConfig("daily")["base"][activity].text(); !about.empty())
        getControl<RichText>("Text_ShuoMingNeiRong").setText(about);
}

bool ActivityPage::isOver() const {
    const bool isOver = Hooks::activityTimeLeft(activity_) <= 0;
    if (isOver) Message::showMsg(Language::get("rechargeAct", 6));
    return isOver;
}

void ActivityPage::countDown(int64_t end, std::string_view name) {
    auto& label = getControl<Label>(name);
    // Read before tick can change the colour. The colour set at the end has a green of 46, so a
    // later call judges the label the same way.
    const bool isOnDark = label.textColor().g > 128;  // without the light banner dark words would not be seen
    const auto tick = [&label, end, isOnDark] {
        const int64_t left = end - GM::getCurServerTime();
        label.setText(left > 0 ? TimeUtils::sec2DayHourMin(left) : Language::get("rechargeAct", 6));
        if (left <= 0 && !isOnDark) label.setTextColor({24, 46, 62, 255});
        return left > 0;
    };
    TimerTool::remove(clock_);
    // A time already past is written once, without starting a timer.
    if (tick()) clock_ = TimerTool::add(label, 1, [tick](double) { tick(); });
}

void ActivityPage::showDays(std::function<int()> left, std::function<int64_t()> seconds) {
    // The layout's words are kept before show replaces them, to be put back when days are left
    // again.
    const auto show = [this, left = std::move(left), seconds = std::move(seconds), running = getControl<Label>("Text_1").text()] {
        const int days = left();
        const int64_t rest = days > 0 && seconds ? seconds() : 0;
        auto& time = getControl<Label>("Text_ShiJian");
        TimerTool::remove(clock_);
        // Zero days hides the time. A negative count shows it without its sign: -2 takes text 21
        // filled with 2, under heading 20.
        time.setVisible(days != 0);
        setText("Text_1", days > 0 ? running : Language::get("openServer", days ? 20 : 11));
        if (rest) countDown(GM::getCurServerTime() + rest);
        else time.setText(fill(Language::get("openServer", days > 0 ? 1 : 21), std::abs(days)));
    };
    on(EVENT_OPEN_SERVER_DAY, show);
    on([show](const msg::s14161&) { show(); });  // that after a merge
    show();
}
