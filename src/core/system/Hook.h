// A question or a piece of news that goes up to a feature which the asker does not know. The feature answers for as
// long as its owner lives; before and after that the neutral answer holds.
//
//     UIHooks::isOpen.set(*this, [this](std::string_view module, std::string_view control) { ... });
#pragma once

#include <functional>
#include <type_traits>
#include <utility>

#include "engine/base/Owner.h"

template <class Signature>
class Hook;

template <class Result, class... Args>
class Hook<Result(Args...)> {
public:
    using Neutral = std::conditional_t<std::is_void_v<Result>, char, Result>;
    Hook() = default;
    explicit Hook(Neutral absent) : absent_(std::move(absent)) {}

    void set(const Owner& owner, std::function<Result(Args...)> answer) {
        owner_ = owner.life();
        answer_ = std::move(answer);
    }
    bool isSet() const { return !owner_.over(); }
    Result operator()(Args... args) const {
        if (isSet()) {
            const auto answer = answer_;       // a copy: it may set another one
            return answer(std::forward<Args>(args)...);
        }
        if constexpr (!std::is_void_v<Result>) return absent_;
    }

private:
    Life owner_;
    std::function<Result(Args...)> answer_;
    Neutral absent_{};
};
