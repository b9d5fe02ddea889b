// What can be won or is given: an item, how many, and for whom. Tables and messages write it in several ways, `of` reads them all:
//
//     [23200, 1, 5, 0, [["star", 3], ["chuanqi_ids", [1000]]]]             by place: item, bound, count, career, extras
//     [23200, 5]                                                           item and count alone
//     23200                                                                the item alone
//     {"itemBid": 23200, "itemNum": 5, "bind": 1, "career": 0, "opt": []}   by name; also as openBid and openNum, or bid and num
//
// Shown by RewardIcons.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/Value.h"

struct Reward {
    int bid = 0, bind = 0;
    int64_t num = 0;
    int career = 0;  // 0: every career
    int star = 0;  // legendary ones
    std::vector<int> chuanqi_ids = {};
    int seq = 0;  // its number in a gift with a choice

    static Reward of(const Value& row);
    template <class Message>
    requires requires(const Message& m) { m.bid(); } || requires(const Message& m) {
        m.item_bid();
    }
    static Reward of(const Message& m) {
        Reward reward;
        if constexpr (requires { m.bid(); }) reward.bid = m.bid();
        else reward.bid = m.item_bid();
        if constexpr (requires { m.num(); }) reward.num = m.num();
        else if constexpr (requires { m.item_num(); }) reward.num = m.item_num();
        else if constexpr (requires { m.quantity(); }) reward.num = m.quantity();
        if constexpr (requires { m.bind(); }) reward.bind = m.bind();
        if constexpr (requires { m.star(); }) reward.star = m.star();
        else if constexpr (requires { m.chuanqi_star(); }) reward.star = m.chuanqi_star();
        if constexpr (requires { m.chuanqi_ids(); }) reward.chuanqi_ids = {m.chuanqi_ids().begin(), m.chuanqi_ids().end()};
        return reward;
    }

    bool isForRole() const;
    // For ItemTipsEx.
    std::optional<std::vector<int>> legends() const { return chuanqi_ids.empty() ? std::nullopt : std::optional(chuanqi_ids); }
    // Those of a list that are for the own role's career.
    static std::vector<Reward> list(const Value& rows) { return rewards(rows.items()); }
    template <class Messages>
    requires requires(const Messages& m) { Reward::of(*m.begin()); }
    static std::vector<Reward> list(const Messages& messages) { return rewards(messages); }

private:
    static std::vector<Reward> rewards(const auto& rows) {
        std::vector<Reward> kept;
        for (const auto& row : rows)
            if (Reward reward = of(row); reward.isForRole()) kept.push_back(std::move(reward));
        return kept;
    }
};
