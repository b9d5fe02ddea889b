// What was said in private, kept on the device: a file for each pair of roles.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <utility>

#include "ctrl/social/ChatController.h"

class ChatHistory {
public:
    using Key = std::pair<int64_t, std::string>;  // of a role: id and server
    ChatHistory(const Key& own, const Key& peer);
    std::deque<ChatRecordRef> load() const;  // an unreadable file is deleted
    void save(const std::deque<ChatRecordRef>& records) const;
    void remove() const;

private:
    std::string file_;
};
