// What the table lookups ask of subsystems above them. The subsystem sets its hook when it starts and clears it
// (sets it to an empty function) when it ends; without one the lookups give the neutral answer named here.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/Value.h"

namespace Hooks {

// Whether the feature on a button of a window is open. Absent: open.
inline std::function<bool(std::string_view module, std::string_view button)> isFuncOpen;

// Whether the feature of an open id is open. Absent: open.
inline std::function<bool(int openId)> isFunctionOpenById;

// Seconds left of an activity. The kind is an ActType of MainUIConfig: server-opening, scheduled or server-merge.
// Absent: 0, the activity does not run.
inline std::function<double(int actType, int id)> activityTimeLeft;

// Whether the seven-day login event is shown. Absent: no.
inline std::function<bool()> isSevenLoginShown;

// Whether the app store is reviewing the client, so that what has to do with payment is left out. Absent: no.
inline std::function<bool()> isPayHidden;

// The own role's level. Absent: 1.
inline std::function<int()> roleLevel;

// How much of something the own role has: of an item in its bag, of a currency by its code. Absent: 0.
inline std::function<int64_t(int bid)> bagItemNum;
inline std::function<int64_t(int code)> roleAsset;

// Whether an item can be bought at once from a GameConfig::GoodsSource. Absent: no.
inline std::function<bool(int bid, int source)> isQuickBuy;

// Whether the player wants no more questions before quick purchases of a kind. Absent: no.
inline std::function<bool(std::string_view tipsKey)> isQuickBuyTips;

// Days since the server opened, 1 on the first. Absent: not known.
inline std::function<int()> openServerDays;

}  // namespace Hooks
