// What a caller hands to the window that it opens. Read by position; what is absent or of another type gives
// the neutral answer.
//
//     UIManager::loadUILayer(516, Tag{3, 1});          // its third tab, and there the first
//     UIManager::loadUILayer(441, playerInfo);         // in the window: args.get<PlayerInfo>()
#pragma once

#include <any>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <vector>

// The tab to open, the tab of its page, and so on.
struct Tag {
    std::vector<int> tag;
    Tag(std::initializer_list<int> tabs) : tag(tabs) {}
    explicit Tag(std::vector<int> tabs) : tag(std::move(tabs)) {}
    int first() const { return tag.empty() ? 1 : tag[0]; }
    Tag rest() const { return Tag(tag.size() < 2 ? std::vector<int>{} : std::vector<int>(tag.begin() + 1, tag.end())); }
};

class Args {
public:
    Args() = default;
    template <class First, class... More>
    requires(!std::is_same_v<std::decay_t<First>, Args>) explicit Args(First&& first, More&&... more) {
        values_.push_back(pack(std::forward<First>(first)));
        (values_.push_back(pack(std::forward<More>(more))), ...);
    }

    size_t size() const { return values_.size(); }
    template <class T> const T* find(size_t at = 0) const { return at < values_.size() ? std::any_cast<T>(&values_[at]) : nullptr; }
    template <class T> T get(size_t at = 0, T absent = {}) const {
        if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
            if (auto* whole = find<long long>(at)) return static_cast<T>(*whole);
            if (auto* real = find<double>(at)) return static_cast<T>(*real);
            return absent;
        } else {
            const T* found = find<T>(at);
            return found ? *found : absent;
        }
    }
    // The same for a page of the window: its Tag goes on without the first tab.
    Args inner() const {
        Args all = *this;
        for (std::any& value : all.values_)
            if (auto* tag = std::any_cast<Tag>(&value)) *tag = tag->rest();
        return all;
    }
    // The Tag among the arguments; without one the first tab.
    Tag tag() const {
        for (const std::any& value : values_)
            if (auto* tag = std::any_cast<Tag>(&value)) return *tag;
        return Tag{1};
    }

private:
    template <class T> static std::any pack(T&& value) {
        using Plain = std::decay_t<T>;
        if constexpr (std::is_same_v<Plain, bool>) return value;
        else if constexpr (std::is_integral_v<Plain> || std::is_enum_v<Plain>) return static_cast<long long>(value);
        else if constexpr (std::is_floating_point_v<Plain>) return static_cast<double>(value);
        else if constexpr (std::is_convertible_v<Plain, const char*>) return std::string(value);
        else return std::any(std::forward<T>(value));
    }
    std::vector<std::any> values_;
};
