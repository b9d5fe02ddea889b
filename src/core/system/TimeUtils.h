// Times as texts. Durations are in seconds; negative ones show as none. Those without seconds are rounded up to the
// minute, so that a countdown never reads 0 before its end. Moments are in seconds since 1970 and show the device's
// local time.
#pragma once

#include <cstdint>
#include <string>

class TimeUtils {
public:
    static std::string sec2HourMinSec(int64_t seconds);  // "05:45:00"
    static std::string sec2MinSec(int64_t seconds);  // "05:30"
    static std::string mSec2MinSecMSec(int64_t milliseconds);  // "05:30.2"
    static std::string sec2CHHourMinSec(int64_t seconds);  // "0时5分30秒"
    static std::string sec2ChinaMinSec(int64_t seconds);  // "5分30秒"
    static std::string sec2HourMin(int64_t seconds);  // "12时30分"
    static std::string sec2DayHourMin(int64_t seconds);  // "3天5时20分", "5时20分", "20分"
    static std::string sec2DayOrHourMinSec(int64_t seconds);  // "3天", or "05:45:00"
    static std::string sec2DayHourOrHourMinOrMinSec(int64_t seconds);  // "3天5时", "5时20分" or "20分10秒"

    static std::string convertTimeStampToDateStr2(int64_t time);  // "2018-07-01 08:05"
    static std::string convertTimeStampToDateStr3(int64_t time);  // "7月1日"
    static std::string convertTimeStampToDateStr4(int64_t time);  // "08:05"
    static std::string convertTimeStampToDateStr6(int64_t time);  // "2018年7月1日"
    static std::string convertTimeStampToCNDateStr7(int64_t time);  // "7月1日8时5分"
};
