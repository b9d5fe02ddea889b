// What the medals of the trial bosses can be exchanged for.
#include "controls/ItemName.h"
#include "controls/ItemPrice.h"
#include "controls/RewardIcons.h"
#include "core/config/ExchangeConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "ctrl/ExchangeController.h"
#include "ctrl/RoleController.h"

class DungeonTestExchange final : public UIer {
public:
    DungeonTestExchange() : UIer("FuBenXiTong.XunZhangDuiHuan"), row_(takeRow("Panel_Row")) {
        setControlTouch("ButtonClose", &DungeonTestExchange::close);
        on(EVENT_EXCHANGE_SUCCESS, &DungeonTestExchange::show);
        on(EVENT_ROLE_BAG_CHANGE, &DungeonTestExchange::show);
        show();
    }

private:
    static constexpr int kUi = 369;

    void show() {
        const Value& offer = ExchangeConfig::getDataByGroup(ExchangeController::kMedals)["items"];
        getControl<ListView>("ListView").fill(*row_, offer.items(), [this](Node& row, const Value& goods) {
            const auto& item = ItemConfig::infoOf(goods["itemBid"].toInt());
            const Reward price{.bid = goods["consumeItemBid"].toInt(), .num = goods["consumeNum"].toInt64()};
            const auto left = exchanges_.leftOf(goods);
            RewardIcons::in(getControl(row, "Slot_WuPin"), {.bid = item.bid, .bind = goods["isBind"].toInt()}, kUi);
            showItemName(getControl<Label>(row, "Text_Name"), item.bid);
            setText(row, "Text_CiShu", left ? fmt::format("今日可兑换：{}/{}", *left, goods["limitNum"].toInt()) : "不限次数");
            ItemPrice::in(getControl(row, "Slot_JiaGe"), price, kUi);
            GM::updateRedPoint(&getControl(row, "Button_DuiHuan"), exchanges_.canExchange(goods));
            setControlTouch(getControl(row, "Button_DuiHuan"), [this, goods, price] {
                const int lev = goods["levelLimit"].toInt();
                if (Hooks::roleLevel() < lev) Message::showMsg(fmt::format("{}级后可兑换", RoleController::getTextLev(lev)));
                else if (!GM::showItemSourceTips({{1, price.bid, price.num}})) exchanges_.c10540(goods["exchangeId"].toInt());
            });
        });
    }

    ExchangeController& exchanges_ = ExchangeController::getInstance();
    const std::unique_ptr<Node> row_;
};

WINDOW("dungeontest.DungeonTestExchange", DungeonTestExchange)
