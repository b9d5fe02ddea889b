#include "gui/common/ExchangeWindow.h"

#include "controls/ItemName.h"
#include "controls/ItemPrice.h"
#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/ExchangeConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/Refresh.h"
#include "core/system/GlobalManager.h"
#include "ctrl/ExchangeController.h"
#include "ctrl/RoleController.h"
#include "exchange.pb.h"

ExchangeWindow::ExchangeWindow(std::string_view layout, int uiId, int group) : UIer(layout), uiId_(uiId), group_(group), row_(takeRow("Panel_Row")) {
    setControlTouch("ButtonClose", &ExchangeWindow::close);
    const Refresh changed(*this, [this] { show(); });
    on(EVENT_EXCHANGE_SUCCESS, changed);
    on(EVENT_ROLE_BAG_CHANGE, changed);
    on(EVENT_ROLE_ASSETS_CHANGE, changed);
    on([this](const msg::s10540&) { ask_.answered(); });
    show();
}

void ExchangeWindow::show() {
    getControl<ListView>("ListView").fill(*row_, ExchangeConfig::getDataByGroup(group_)["items"].items(), [this](Node& row, const Value& goods) { showGoods(row, goods); });
}

void ExchangeWindow::showGoods(Node& row, const Value& goods) {
    auto& exchanges = ExchangeController::getInstance();
    const int item = goods["itemBid"].toInt(), currency = goods["consumeType"].toInt(), consumed = goods["consumeItemBid"].toInt();
    const int64_t price = goods["consumeNum"].toInt64();
    const auto left = exchanges.leftOf(goods);
    RewardIcons::in(getControl(row, "Slot_WuPin"), {.bid = item, .bind = goods["isBind"].toInt()}, uiId_);
    showItemName(getControl<Label>(row, "Text_Name"), item);
    setText(row, "Text_CiShu", left ? fmt::format("今日可兑换：{}/{}", *left, goods["limitNum"].toInt()) : "不限次数");
    getControl(row, "Slot_JiaGe").setVisible(!currency);
    getControl(row, "JiaGe").setVisible(currency);
    if (currency) showPrice(getControl(row, "JiaGe"), currency, price);
    else ItemPrice::in(getControl(row, "Slot_JiaGe"), {.bid = consumed, .num = price}, uiId_);
    GM::updateRedPoint(&getControl(row, "Button_DuiHuan"), exchanges.canExchange(goods));
    setControlTouch(getControl(row, "Button_DuiHuan"), [=, this, &exchanges] {
        const int lev = goods["levelLimit"].toInt();
        if (Hooks::roleLevel() < lev) Message::showMsg(fmt::format("{}级后可兑换", RoleController::getTextLev(lev)));
        else if (!GM::showItemSourceTips({currency ? GM::Shortage{2, currency, price} : GM::Shortage{1, consumed, price}})) ask_([&] { exchanges.c10540(goods["exchangeId"].toInt()); });
    });
}
