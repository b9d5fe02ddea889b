// Exchanges of items for other items or for currencies.
//
//     for (const Value& goods : ExchangeConfig::getDataByGroup(ExchangeController::kMedals)["items"].items()) ...
//     ExchangeController::getInstance().c10540(goods["exchangeId"].toInt());         // EVENT_EXCHANGE_SUCCESS, when it was done
#pragma once

#include <map>
#include <optional>
#include <set>

#include "core/system/Session.h"
#include "engine/base/Value.h"

class ExchangeController final : public Ctrl<ExchangeController> {
public:
    ExchangeController();

    static constexpr int kHonours = 11, kMedals = 12;  // groups

    void c10539(int group);  // asks how often its goods can still be had, and again each midnight
    void c10540(int exchangeId, int num = 1);

    std::optional<int> leftOf(const Value& goods) const;  // nothing: as often as the role likes
    bool canExchange(const Value& goods) const;  // now: it may, and has what that takes
    bool canExchangeAny(int group) const;
    bool checkMedalExchange() const { return canExchangeAny(kMedals); }

private:
    std::map<int, int> left_;
    std::set<int> asked_;  // groups
};
