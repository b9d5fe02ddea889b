// The last rare things that players have found on bosses.
#pragma once

#include <vector>

#include "ctrl/social/ChatController.h"

class DropRecords {
public:
    static constexpr size_t kMost = 20;
    void add(const DropRecord& drop);
    const std::vector<DropRecord>& list() const { return list_; }  // rarities first, then the newest

private:
    std::vector<DropRecord> list_;
};
