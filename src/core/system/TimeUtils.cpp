/*
 * Turns lengths of time and moments into display texts. A length goes through Span, which lifts
 * negatives to zero and splits it into days, hours, minutes and seconds; the functions then pick
 * the parts and the pattern. Where a text has no days, its largest unit may come from the whole
 * length and run past 23 hours or 59 minutes. Moments go through Clock::local instead.
 */
#include "core/system/TimeUtils.h"

#include "engine/base/Clock.h"

namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

// Members are initialized in the order they are declared, so `all` must stay first: the rest are
// computed from it. 93784 gives 1 day, 2 hours, 3 minutes and 4 seconds.
struct Span {
    int64_t all, days, hours, minutes, seconds;  // hours and minutes within the day and the hour
    explicit Span(int64_t length)
        : all(std::max<int64_t>(length, 0)),
          days(all / kDay),
          hours(all % kDay / kHour),
          minutes(all % kHour / kMinute),
          seconds(all % kMinute) {}
    // Taking one second off before the division keeps full minutes as they are: 60 stays 60, 61
    // becomes 120. Zero is handled apart, because (0 - 1) / 60 cuts to 0 and would yield a minute.
    static Span wholeMinutes(int64_t length) { return Span(length > 0 ? (length - 1) / kMinute * kMinute + kMinute : 0); }
};

}  // namespace

std::string TimeUtils::sec2HourMinSec(int64_t seconds) {
    const Span s(seconds);
    return fmt::format("{:02}:{:02}:{:02}", s.all / kHour, s.minutes, s.seconds);
}

std::string TimeUtils::sec2MinSec(int64_t seconds) {
    const Span s(seconds);
    return fmt::format("{:02}:{:02}", s.all / kMinute, s.seconds);
}

std::string TimeUtils::mSec2MinSecMSec(int64_t milliseconds) {
    const int64_t left = std::max<int64_t>(milliseconds, 0);
    // Tenths are cut off, not rounded: 330270 ms gives "05:30.2".
    return fmt::format("{}.{}", sec2MinSec(left / 1000), left % 1000 / 100);
}

std::string TimeUtils::sec2CHHourMinSec(int64_t seconds) {
    const Span s(seconds);
    return fmt::format("{}时{}分{}秒", s.all / kHour, s.minutes, s.seconds);
}

std::string TimeUtils::sec2ChinaMinSec(int64_t seconds) {
    const Span s(seconds);
    return fmt::format("{}分{}秒", s.all / kMinute, s.seconds);
}

std::string TimeUtils::sec2HourMin(int64_t seconds) {
    const Span s = Span::wholeMinutes(seconds);
    return fmt::format("{}时{}分", s.all / kHour, s.minutes);
}

std::string TimeUtils::sec2DayHourMin(int64_t seconds) {
    const Span s = Span::wholeMinutes(seconds);
    // The rounding came before the split, so it carries into the larger units: 86341 seconds read
    // "1天0时0分".
    if (s.days) return fmt::format("{}天{}时{}分", s.days, s.hours, s.minutes);
    return s.hours ? fmt::format("{}时{}分", s.hours, s.minutes) : fmt::format("{}分", s.minutes);
}

std::string TimeUtils::sec2DayOrHourMinSec(int64_t seconds) {
    const Span s(seconds);
    return s.days ? fmt::format("{}天", s.days) : sec2HourMinSec(seconds);
}

std::string TimeUtils::sec2DayHourOrHourMinOrMinSec(int64_t seconds) {
    const Span s(seconds);
    if (s.days) return fmt::format("{}天{}时", s.days, s.hours);
    return s.hours ? fmt::format("{}时{}分", s.hours, s.minutes) : sec2ChinaMinSec(seconds);
}

std::string TimeUtils::convertTimeStampToDateStr2(int64_t time) {
    const std::tm t = Clock::local(time);
    // std::tm counts years from 1900 and months from 0.
    return fmt::format("{}-{:02}-{:02} {:02}:{:02}", t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min);
}

std::string TimeUtils::convertTimeStampToDateStr3(int64_t time) {
    const std::tm t = Clock::local(time);
    return fmt::format("{}月{}日", t.tm_mon + 1, t.tm_mday);
}

std::string TimeUtils::convertTimeStampToDateStr4(int64_t time) {
    const std::tm t = Clock::local(time);
    return fmt::format("{:02}:{:02}", t.tm_hour, t.tm_min);
}

std::string TimeUtils::convertTimeStampToDateStr6(int64_t time) {
    return fmt::format("{}年{}", Clock::local(time).tm_year + 1900, convertTimeStampToDateStr3(time));
}

std::string TimeUtils::convertTimeStampToCNDateStr7(int64_t time) {
    const std::tm t = Clock::local(time);
    return fmt::format("{}{}时{}分", convertTimeStampToDateStr3(time), t.tm_hour, t.tm_min);
}
