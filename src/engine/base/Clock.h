// The device clock, the time zone and chance, as they are handed to the game. Tests hand in their own.
#pragma once

#include <cstdint>
#include <ctime>

class Clock {
public:
    static double now();  // seconds since 1970, with fractions
    static int64_t time();  // whole seconds since 1970
    static std::tm local(int64_t time);
    static int64_t fromLocal(std::tm local);  // the moment of a local date and time

    static void useDevice();  // the device's clock and zone
    static void useManual(double start, int zoneSeconds = 8 * 3600);  // stands still until it is moved
    static void advance(double seconds);
};

class Random {
public:
    static void seed(uint64_t seed);
    static int index(int count);  // 1 to count
    static int between(int least, int most);  // both included
    static double real();  // 0 up to, but not including, 1
};
