/*
 * Keeps protobuf messages in one file, by type name. kept() parses a part at its first use and
 * then hands out the live message; save() puts the live ones back and writes if the bytes differ.
 */
#include "practice/server/States.h"

#include <filesystem>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"

States::States(std::string file) : file_(std::move(file)) {
    // An empty file parses without error but has no parts; it is refused, so that the ".before"
    // copy gets its turn.
    if (!file_.empty())
        readKept(file_, [this](const std::string& bytes) { return inFile_.ParseFromString(saved_ = bytes) && inFile_.parts_size() > 0; });
}

google::protobuf::Message& States::kept(const Message& type, int day) {
    const std::string name = type.GetDescriptor()->name() + (day ? ".day" : "");
    auto& state = kept_[name];
    // A daily state goes on to the check below, since its day may have changed.
    if (state && !day) return *state;
    auto& parts = *inFile_.mutable_parts();
    msg::KeptPart& part = parts[name];
    if (!state) {
        state.reset(type.New());
        if (!state->ParseFromString(part.state())) {
            Logger::warn("Practice server:", name, "in", file_, "can't be read and starts anew");
            parts[name + ".unreadable"] = part;
            state->Clear();
        }
    }
    if (part.day() != day) {
        state->Clear();
        part.set_day(day);
    }
    return *state;
}

void States::endDay() {
    // No positive day equals -1, so the next kept() clears the state. Parts with day 0 are lasting
    // ones and stay.
    for (auto& [name, part] : *inFile_.mutable_parts())
        if (part.day()) part.set_day(-1);
}

void States::save() {
    if (file_.empty()) return;
    // Parts not asked for in this run stay as they were read.
    for (const auto& [name, state] : kept_) (*inFile_.mutable_parts())[name].set_state(state->SerializeAsString());
    std::string bytes = inFile_.SerializeAsString();
    // saved_ changes only after a successful write, so a failed one is tried again.
    if (bytes != saved_ && writeKept(file_, bytes)) saved_ = std::move(bytes);
}

void readKept(const std::string& file, const std::function<bool(const std::string& bytes)>& take) {
    for (const std::string& name : {file, file + ".before"}) {
        const auto bytes = Files::read(name);
        if (!bytes) continue;
        if (take(*bytes)) return;
        Logger::warn("Practice server:", name, "can't be read and is put aside");
        std::error_code ignored;
        std::filesystem::rename(name, name + ".unreadable", ignored);
    }
}

bool writeKept(const std::string& file, std::string_view bytes) {
    std::error_code isFirst;
    std::filesystem::rename(file, file + ".before", isFirst);
    return Files::write(file, bytes);
}
