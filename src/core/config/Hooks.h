// Questions that code asks of features above it: of one that may not exist yet, or that has ended with its session. Each
// has an answer that holds while nobody gives one, so whoever asks need not know.
//
//     if (Hooks::isFunctionOpenById(130)) ...                           // anywhere
//     Hooks::roleLevel.provide(*this, [this] { return roleBaseVo.lev; });       // in the constructor of the feature
//
// Each names who provides it: grep for "// by RoleController".
//
// Where there is something to do rather than to answer, a floor declares a Service (see core/system/Service.h).
#pragma once

#include <climits>
#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/Owner.h"
#include "engine/base/Value.h"

template <class> class Hook;
template <class Answer, class... Args> class Hook<Answer(Args...)> {
public:
    explicit Hook(Answer otherwise) : otherwise_(otherwise) {}
    Answer operator()(Args... args) const { return life_.over() ? otherwise_ : answer_(args...); }
    // The newest one answers, and ends with its owner.
    void provide(const Owner& owner, std::function<Answer(Args...)> answer) { life_ = owner.life(), answer_ = std::move(answer); }

private:
    Answer otherwise_;
    Life life_;
    std::function<Answer(Args...)> answer_;
};

namespace Hooks {

// Whether the feature on a button of a window is open, and that of an open id.
inline Hook<bool(std::string_view module, std::string_view button)> isFuncOpen{true};  // by NewFunctionManager
inline Hook<bool(int openId)> isFunctionOpenById{true};  // by NewFunctionManager

// Seconds left of an activity; none when it does not run. That of the schedule, which also has those after a merge of
// servers, and that of the days after the server's opening.
inline Hook<double(int id)> activityTimeLeft{0};  // by ActivityController
inline Hook<double(int id)> openActivityTimeLeft{0};  // by OpenServerController

// Whether the seven-day login event is shown.
inline Hook<bool()> isSevenLoginShown{false};  // by OpenServerController

// Whether the app store is reviewing the client, so that what has to do with payment is left out.
inline Hook<bool()> isPayHidden{false};  // by GlobalManager

// The own role's level.
inline Hook<int()> roleLevel{1};  // by RoleController

// How much of something the own role has: of an item in its bag, of a currency by its code.
inline Hook<int64_t(int bid)> bagItemNum{0};  // by RoleBagController
inline Hook<int64_t(int code)> roleAsset{0};  // by RoleController

// How many more items the bag can hold.
inline Hook<int()> freeBagCells{INT_MAX};  // by RoleBagController

// Whether an item can be bought at once from a GameConfig::GoodsSource.
inline Hook<bool(int bid, int source)> isQuickBuy{false};  // by ShopController

// Whether the player wants no more questions before quick purchases of a kind.
inline Hook<bool(std::string_view tipsKey)> isQuickBuyTips{false};  // by SetController

// Days since the server opened, 1 on the first. While that is not known, it was long ago.
inline Hook<int()> openServerDays{INT_MAX};  // by WelfareController

}  // namespace Hooks
