/*
 * Gives the time, local dates and random numbers from state shared by the whole process. Time
 * follows the system clock until useManual() puts a fixed moment and zone in its place, which
 * advance() then moves. Both date conversions obey the same switch, so they agree on the zone.
 */
#include "engine/base/Clock.h"

#include <chrono>
#include <random>

namespace {

bool manual = false;
double manualNow = 0;
int manualZone = 0;
std::mt19937_64 generator{std::random_device{}()};

}  // namespace

double Clock::now() {
    if (manual) return manualNow;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// Rounds down, not towards zero: -0.5 becomes -1.
int64_t Clock::time() { return static_cast<int64_t>(std::floor(now())); }

std::tm Clock::local(int64_t time) {
    std::time_t moment = time + (manual ? manualZone : 0);
    std::tm result{};
    // gmtime_r applies no zone, so moment 0 shifted by 28800 reads as 08:00.
    manual ? gmtime_r(&moment, &result) : localtime_r(&moment, &result);
    return result;
}

int64_t Clock::fromLocal(std::tm local) {
    // -1 lets mktime work out whether summer time applies.
    local.tm_isdst = -1;
    return manual ? timegm(&local) - manualZone : std::mktime(&local);
}

void Clock::useDevice() { manual = false; }

void Clock::useManual(double start, int zoneSeconds) {
    manual = true;
    manualNow = start;
    manualZone = zoneSeconds;
}

void Clock::advance(double seconds) { manualNow += seconds; }

void Random::seed(uint64_t seed) { generator.seed(seed); }

int Random::index(int count) { return between(1, count); }

int Random::between(int least, int most) {
    if (most <= least) return least;
    // Not the standard distribution: its results differ between libraries.
    uint64_t range = static_cast<uint64_t>(static_cast<int64_t>(most) - least + 1);
    return static_cast<int>(least + static_cast<int64_t>(generator() % range));
}

// The top 53 bits fit a double exactly; the largest result is (2^53 - 1) / 2^53.
double Random::real() { return static_cast<double>(generator() >> 11) * 0x1.0p-53; }
