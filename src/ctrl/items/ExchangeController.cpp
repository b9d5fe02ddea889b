/*
 * Holds the server's counts of exchanges still to be had and judges from them, together with the
 * role's level, career and holdings, whether an exchange is possible now. c10539 requests a
 * group's counts, s10539 stores them in left_, and a successful s10540 lowers one of them; both
 * replies then dispatch EVENT_EXCHANGE_SUCCESS. A limited exchange counts as used up until its
 * count has arrived, so c10539 must come before canExchange can allow it.
 */
#include "ctrl/items/ExchangeController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/ExchangeConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "ctrl/role/RoleController.h"
#include "exchange.pb.h"

ExchangeController::ExchangeController() {
    on([this](const msg::s10539& d) {
        for (const msg::ExchangeLeft& goods : d.list()) left_[goods.id()] = goods.num();
        EventManager::dispatch(EVENT_EXCHANGE_SUCCESS);
    });
    on([this](const msg::s10540& d) {
        Message::showMsg(d.msg());
        if (!d.code()) return;
        if (const auto left = left_.find(d.id()); left != left_.end()) left->second -= d.num();
        EventManager::dispatch(EVENT_EXCHANGE_SUCCESS);
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        // c10539 inserts the group into the very set this loop walks. It is already in there, so
        // the set stays as it is and the iterator stays valid.
        for (const int group : asked_) c10539(group);
    });
}

void ExchangeController::c10539(int group) {
    asked_.insert(group);
    Neter::send<msg::c10539>([=](auto& r) { r.set_group(group); });
}
void ExchangeController::c10540(int exchangeId, int num) {
    Neter::send<msg::c10540>([=](auto& r) { r.set_id(exchangeId), r.set_num(num); });
}

std::optional<int> ExchangeController::leftOf(const Value& goods) const {
    if (!goods["limitNum"].toInt()) return {};
    const auto left = left_.find(goods["exchangeId"].toInt());
    return left == left_.end() ? 0 : left->second;
}

bool ExchangeController::canExchange(const Value& goods) const {
    const auto& role = RoleController::getInstance().roleBaseVo;
    const int career = goods["careerLimit"].toInt(), currency = goods["consumeType"].toInt();
    // A nonzero consumeType is paid from the role's assets; with zero, the bag items of
    // consumeItemBid pay.
    const int64_t held = currency ? Hooks::roleAsset(currency) : Hooks::bagItemNum(goods["consumeItemBid"].toInt());
    // No limit gives an empty optional, and value_or(1) lets that pass as one left.
    return (!career || career == role.career) && role.lev >= goods["levelLimit"].toInt() && leftOf(goods).value_or(1) > 0 &&
        held >= goods["consumeNum"].toInt64();
}

bool ExchangeController::canExchangeAny(int group) const {
    return std::ranges::any_of(
        ExchangeConfig::getDataByGroup(group)["items"].items(), [this](const Value& goods) { return canExchange(goods); });
}

CONTROLLER(ExchangeController)
OPENING(ExchangeController, c10539, ExchangeController::kHonours)
OPENING(ExchangeController, c10539, ExchangeController::kMedals)
