// One line for each call, of any number of values. LOGGER_LEVEL selects what is written.
#pragma once

#include <functional>
#include <string>

#include <fmt/format.h>

class Logger {
public:
    enum Level { Error = 1, Warn = 2, Info = 4, Debug = 6 };

    template <class... T> static void debug(const T&... values) {
        if (level_ >= Debug) write(Debug, line(values...));
    }
    template <class... T> static void info(const T&... values) {
        if (level_ >= Info) write(Info, line(values...));
    }
    template <class... T> static void warn(const T&... values) {
        if (level_ >= Warn) write(Warn, line(values...));
    }
    template <class... T> static void error(const T&... values) {
        if (level_ >= Error) write(Error, line(values...));
    }

    static void setLevel(int level) { level_ = level; }
    // Hands every line to `listener` instead of writing it (tests); an empty one ends that.
    static void listen(std::function<void(Level, const std::string&)> listener);

private:
    template <class... T> static std::string line(const T&... values) {
        std::string out;
        ((out += out.empty() ? "" : " ", out += fmt::format("{}", values)), ...);
        return out;
    }
    static void write(Level level, const std::string& line);
    static inline int level_ = Debug;
};
