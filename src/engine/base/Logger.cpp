/*
 * Sends each finished line either to a listener or to stderr. Both targets are made on first use,
 * so logging also works while other static objects are still being built. The level has been
 * checked before write() is called.
 */
#include "engine/base/Logger.h"

#include <spdlog/sinks/stdout_sinks.h>
#include <spdlog/spdlog.h>

namespace {

std::function<void(Logger::Level, const std::string&)>& listener() {
    static std::function<void(Logger::Level, const std::string&)> current;
    return current;
}

spdlog::logger& output() {
    static const std::shared_ptr<spdlog::logger> logger = [] {
        auto made = std::make_shared<spdlog::logger>("game", std::make_shared<spdlog::sinks::stderr_sink_st>());
        // The logger itself lets everything through; by default it would drop debug lines.
        made->set_level(spdlog::level::trace);
        made->set_pattern("%H:%M:%S.%e %L %v");
        return made;
    }();
    return *logger;
}

}  // namespace

void Logger::listen(std::function<void(Level, const std::string&)> wanted) { listener() = std::move(wanted); }

void Logger::write(Level level, const std::string& text) {
    std::string line;  // a text from outside must not look like a line of its own
    for (char c : text) c == '\n' ? line += "\\n" : line += c;
    // Works on a copy, so a listener may replace itself through listen() while it runs.
    if (const auto tell = listener()) return tell(level, line);
    // Passed as a single argument, the line is not read as a format, and braces in it stay as they
    // are.
    output().log(level == Error ? spdlog::level::err
            : level == Warn     ? spdlog::level::warn
            : level == Info     ? spdlog::level::info
                                : spdlog::level::debug,
        line);
}
