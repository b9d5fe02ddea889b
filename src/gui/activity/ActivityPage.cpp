#include "gui/activity/ActivityPage.h"

#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "engine/base/Format.h"

ActivityPage::ActivityPage(std::string_view layout, int activity, std::string_view banner) : UIer(layout), activity_(activity) {
    if (!banner.empty()) getControl<Image>("Image_XuanChuan").setPicture(fmt::format("UIImages/{}.png", banner));
    if (!activity) return;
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
    const auto tick = [&label, end] {
        const int64_t left = end - GM::getCurServerTime();
        label.setText(left > 0 ? TimeUtils::sec2DayHourMin(left) : Language::get("rechargeAct", 6));
        if (left <= 0) label.setTextColor({24, 46, 62, 255});
        return left > 0;
    };
    TimerTool::remove(clock_);
    if (tick()) clock_ = TimerTool::add(label, 1, [tick](double) { tick(); });
}

void ActivityPage::showDays(int left, int64_t seconds) {
    if (left > 0 && seconds) return countDown(GM::getCurServerTime() + seconds);
    auto& time = getControl<Label>("Text_ShiJian");
    time.setVisible(left != 0);
    if (left > 0) return time.setText(fill(Language::get("openServer", 1), left));
    setText("Text_1", Language::get("openServer", left ? 20 : 11));
    time.setText(fill(Language::get("openServer", 21), -left));
}
