/*
 * Keeps the current session, made on first use, and its controllers: a list owns them in the order
 * they were finished, and a map by type only points to them. Both must change together.
 */
#include "core/system/Session.h"

#include <stdexcept>

#include "engine/base/Logger.h"

namespace {
std::unique_ptr<Session> session;
}

Session& Session::current() {
    if (!session) session = std::make_unique<Session>();
    return *session;
}

void Session::restart() {
    if (!session) return;
    // A controller that is asked for while another one ends belongs to the old session, and ends with it.
    while (!session->made_.empty()) {
        auto last = std::move(session->made_.back());
        session->made_.pop_back();
        std::erase_if(session->byType_, [&](const auto& entry) { return entry.second == last.get(); });
    }
    session = std::make_unique<Session>();
}

CtrlBase* Session::find(std::type_index type) const {
    auto found = byType_.find(type);
    return found == byType_.end() ? nullptr : found->second;
}

CtrlBase& Session::keep(std::type_index type, std::unique_ptr<CtrlBase> made) {
    byType_[type] = made.get();
    made_.push_back(std::move(made));
    return *made_.back();
}

Session::Making::Making(Session& s, std::type_index type) : session(s) {
    if (std::find(s.making_.begin(), s.making_.end(), type) != s.making_.end()) {
        Logger::error("two controllers need each other while they are made:", type.name());
        throw std::logic_error("controllers that need each other while they are made");
    }
    s.making_.push_back(type);
}

// Also runs when a controller's constructor throws, so the type does not stay marked as being
// made. If Making itself throws, nothing was pushed and this does not run.
Session::Making::~Making() { session.making_.pop_back(); }
