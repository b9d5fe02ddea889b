// What the main screen asks of VIP and recharging.
#pragma once

#include "core/config/Hooks.h"

namespace Hooks {

inline Hook<bool()> isVipExpire{false};                      // by VipController
inline Hook<bool()> isVipExperience{false};                  // by VipController
inline Hook<bool()> isFinishFirstRecharge{false};            // by RechargeActController
inline Hook<bool(int tab)> isRechargeDue{false};             // by RechargeController; a tab of the recharge window has something to do

}  // namespace Hooks
