// What the main screen asks of VIP and recharging, and what recharging asks of other offers.
#pragma once

#include "core/config/Hooks.h"

namespace Hooks {

inline Hook<bool()> isVipExpire{false};  // by VipController
inline Hook<bool()> isVipExperience{false};  // by VipController
inline Hook<bool()> isFinishFirstRecharge{false};  // by RechargeActController
inline Hook<bool(int tab)> isRechargeDue{false};  // by RechargeController; a tab of the recharge window has something to do

inline Hook<bool()> hasTimeItems{false};  // by ShopController; items for a limited time are on sale
inline Hook<bool()> hasWeekItems{false};  // by ShopController; of those limited by the week, some can still be bought
inline Hook<bool()> canBuyOpenServerGift{false};  // by OpenServerController; the VIP gift after the server's opening

}  // namespace Hooks
