// Exchanges: so many a day of what has a limit.
#include "core/config/ExchangeConfig.h"
#include "exchange.pb.h"
#include "practice/RoleRecord.h"

namespace {

// Each exchange has its own count, such as "exchange 12" for id 12. c10540 raises it through the
// reference.
int& timesToday(Practice::Player& player, int exchangeId) { return player.timesToday(fmt::format("exchange {}", exchangeId)); }

// Checks and takes the price, but hands out nothing and counts nothing; c10540 does that after an
// empty answer.
std::string exchange(Practice::Player& player, const Value& goods, int num) {
    RoleRecord& role = RoleRecord::of(player);
    const int limit = goods["limitNum"].toInt(), currency = goods["consumeType"].toInt();
    const int64_t price = goods["consumeNum"].toInt64() * num;
    if (!goods || num < 1) return "该物品无法兑换";
    if (role.base().lev() < goods["levelLimit"].toInt()) return "等级不足，无法兑换";
    // A limit of 0 means none. With a limit of 5 and 3 already done, 2 are left and a request for
    // 3 is refused.
    if (limit && num > limit - timesToday(player, goods["exchangeId"].toInt())) return "今日可兑换次数不足";
    if (!role.freeCells()) return "背包空间不足，请先整理背包";
    // Goods with a currency are paid from it, those without one in items. It stands last because
    // it takes the price.
    if (currency ? !role.pay(currency, price) : !role.takeItem(goods["consumeItemBid"].toInt(), price)) return "兑换所需物品不足";
    return "";
}

}  // namespace

PRACTICE(c10539) {
    msg::s10539 answer;
    answer.set_group(request.group());
    for (const Value& goods : ExchangeConfig::getDataByGroup(request.group())["items"].items()) {
        if (!goods["limitNum"].toInt()) continue;
        auto* left = answer.add_list();
        left->set_id(goods["exchangeId"].toInt());
        left->set_num(goods["limitNum"].toInt() - timesToday(player, left->id()));
    }
    player.send(answer);
}

PRACTICE(c10540) {
    const Value& goods = ExchangeConfig::getGoods(request.id());
    const std::string refusal = exchange(player, goods, request.num());
    msg::s10540 answer;
    answer.set_id(request.id());
    answer.set_num(request.num());
    if (!refusal.empty()) return player.refuse(refusal, answer);
    timesToday(player, request.id()) += request.num();
    Reward got = Reward::of(goods);
    // One of the goods for each exchange, whatever number the row gave.
    got.num = request.num();
    RoleRecord::of(player).gainAll({got});
    player.grant("兑换成功", answer);
}
