/*
 * Fills a list with the exchanges of one group and sends the chosen one to the server. show()
 * filters the table and gives each cell its price, what is left today and a buy action. That
 * action runs exchange(), which checks level and price before it reaches the virtual take().
 * Success, bag and asset events lead back to show(), so the cells follow what the role holds.
 */
#include "gui/common/ExchangeWindow.h"

#include "controls/Goods.h"
#include "core/config/ExchangeConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/Refresh.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/role/RoleController.h"
#include "exchange.pb.h"

ExchangeWindow::ExchangeWindow(std::string_view layout, int uiId, int group, int type)
    : UIer(layout), uiId_(uiId), group_(group), type_(type), cells_(getControl<ListView>("ListView"), takeRow("Panel_Row")) {
    const Refresh changed(*this, [this] { show(); });
    on(EVENT_EXCHANGE_SUCCESS, changed);
    on(EVENT_ROLE_BAG_CHANGE, changed);
    on(EVENT_ROLE_ASSETS_CHANGE, changed);
    on([this](const msg::s10540&) { ask_.answered(); });
    show();
}

void ExchangeWindow::show() {
    std::vector<Value> shelf;
    // A type_ of 0 lets goods of any type pass, and a careerLimit of 0 lets any career see them.
    std::ranges::copy_if(ExchangeConfig::getDataByGroup(group_)["items"].items(), std::back_inserter(shelf), [this](const Value& goods) {
        const int career = goods["careerLimit"].toInt();
        return (!type_ || goods["type"].toInt() == type_) && (!career || career == RoleController::getInstance().roleBaseVo.career);
    });
    cells_.fill(std::move(shelf), [this](Node& cell, const Value& goods) {
        const auto& exchanges = ExchangeController::getInstance();
        const auto left = exchanges.leftOf(goods);
        // Goods without a limit have an empty `left`. That does not equal 0, so they never count
        // as sold out.
        showGoods(cell,
            {.item = Reward::of(goods),
                .uiId = uiId_,
                .price = Price::ofExchange(goods),
                .left = left ? fmt::format("今日可兑换：{}/{}", *left, goods["limitNum"].toInt()) : "不限次数",
                .isSoldOut = left == 0,
                .isDue = exchanges.canExchange(goods),
                .buy = [this, goods] { exchange(goods); }});
    });
}

void ExchangeWindow::exchange(const Value& goods) {
    const int lev = goods["levelLimit"].toInt();
    if (Hooks::roleLevel() < lev) Message::showMsg(fmt::format("{}级后可兑换", RoleController::getTextLev(lev)));
    else if (!GM::showItemSourceTips({Price::ofExchange(goods)})) take(goods);
}

// The s10540 handler in the constructor tells ask_ that this request is answered.
void ExchangeWindow::take(const Value& goods) {
    ask_([&] { ExchangeController::getInstance().c10540(goods["exchangeId"].toInt()); });
}
