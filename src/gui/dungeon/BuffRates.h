// What the own role's buffs add in dungeons.
#pragma once

#include "core/config/BuffConfig.h"
#include "ctrl/role/RoleController.h"

// Sums over the buffs of a BuffRow::Show: (const BuffRow& row, int times).
int64_t sumOfBuffs(int kind, auto worth) {
    int64_t sum = 0;
    for (const Buff& buff : RoleController::getInstance().roleOtherVo.buffs)
        if (const BuffRow* row = BuffConfig::getBuffByBid(buff.bid); row && row->showType == kind) sum += worth(*row, buff.multiple);
    return sum;
}

// The bonus of one kind, in per cent. An inspiration counts as often as it was bought, any other at least once.
inline int64_t rateOfBuffs(int kind) {
    return sumOfBuffs(
        kind, [kind](const BuffRow& row, int times) { return row.showRate * (kind == BuffRow::Experience ? std::max(times, 1) : times); });
}
