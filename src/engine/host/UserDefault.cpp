/*
 * Keeps settings as texts by key in memory and stores them as one JSON file. The first get() or
 * set() reads the file, set() changes only the memory, and flush() writes the whole map if
 * something changed. reload() forgets everything, changes not yet flushed included, so the next
 * access reads the file again.
 */
#include "engine/host/UserDefault.h"

#include <filesystem>

#include "engine/base/Logger.h"
#include "engine/base/Value.h"
#include "engine/host/Files.h"

namespace {

struct State {
    std::map<std::string, std::string, std::less<>> texts;
    bool loaded = false, changed = false;
};
State& state() {
    static State current;
    return current;
}

std::string fileName() { return Files::writablePath() + "UserDefault.json"; }

State& load() {
    State& now = state();
    if (now.loaded) return now;
    // Set before reading, so a missing or unreadable file isn't tried at each access.
    now.loaded = true;
    std::string file = fileName();
    if (!Files::exists(file)) return now;

    std::string error = "it cannot be opened";
    std::optional<std::string> text = Files::read(file);
    Value stored = text ? Value::parseJson(*text, &error) : Value();
    if (stored.isMap()) {
        for (auto& [key, value] : stored.entries()) now.texts[key] = value.toText();
        return now;
    }
    std::error_code fault;
    // Moved away so that the next flush() doesn't overwrite it.
    std::filesystem::rename(file, file + ".bad", fault);
    Logger::error("The stored settings are unreadable and were put aside:", stored ? "not a map" : error);
    return now;
}

}  // namespace

std::string UserDefault::get(std::string_view key, std::string_view absent) {
    State& now = load();
    auto found = now.texts.find(key);
    return std::string(found == now.texts.end() ? absent : found->second);
}

void UserDefault::set(std::string_view key, std::string_view text) {
    State& now = load();
    auto [stored, isNew] = now.texts.try_emplace(std::string(key));
    // An equal text causes no write later; a new key counts as a change even with an empty text.
    if (!isNew && stored->second == text) return;
    stored->second = text;
    now.changed = true;
}

void UserDefault::flush() {
    State& now = state();
    if (!std::exchange(now.changed, false)) return;
    std::vector<Value::Entry> entries(now.texts.begin(), now.texts.end());
    Files::write(fileName(), Value::map(std::move(entries)).toJson());
}

void UserDefault::reload() {
    State& now = state();
    now.texts.clear();
    now.loaded = now.changed = false;
}
