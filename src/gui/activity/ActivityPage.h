// The page of an activity: its banner, the time left and what it is about, above what the page itself shows. The layout begins with
// an Include of XianShiHuoDong.XianShiXiaoRen.
//
//     class ActFireWork final : public ActivityPage {
//     public:
//         ActFireWork() : ActivityPage("XianShiHuoDong.XianShiHuoDong9", ActivityIconId::fireWork, "word_xianshihuo_qingdian") { ... }
//     };
//
// The description is the activity's row of the table `daily` (section `base`), else that of the layout.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "core/pop/UIer.h"

class ActivityPage : public UIer {
public:
    static constexpr int kHub = 482;  // the window whose pages most of them are

protected:
    // Without an activity the page tells the time in its own way.
    ActivityPage(std::string_view layout, int activity, std::string_view banner = "");
    bool isOver() const;  // and tells the player so
    void countDown(int64_t end, std::string_view label = "Text_ShiJian");  // in days, hours and minutes of the server's time
    // Whole days, as DayWindows::daysLeft tells them; with the seconds, to the minute. Again with each new day.
    void showDays(std::function<int()> left, std::function<int64_t()> seconds = {});

private:
    Timer clock_;
    const int activity_;
};
