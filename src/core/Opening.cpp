#include "core/Opening.h"

namespace {

std::multimap<std::string_view, std::function<void()>>& calls() {
    static std::multimap<std::string_view, std::function<void()>> all;
    return all;
}

void run(const auto& places) {
    for (std::string_view place : places)
        for (auto [call, end] = calls().equal_range(place); call != end; ++call) call->second();
}

}  // namespace

bool Opening::define(std::string_view place, std::function<void()> call) {
    calls().emplace(place, std::move(call));
    return true;
}

void Opening::initControllers() { run(kStarts); }
void Opening::requestServerData() { run(kRequests); }
void Opening::requestForRole() { run(kForRole); }
void Opening::reconnectRequest() { run(kReconnect); }
