// Items of the festival, exchanged for better ones.
#include "chat.pb.h"
#include "controls/CellList.h"
#include "controls/Goods.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/system/Language.h"
#include "ctrl/events/FestivalExchange.h"
#include "ctrl/role/RoleController.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

// Shows the exchange offers open to the player's level and sends an exchange when one is bought.
// Each exchange or bag event rebuilds the whole list from the controller's state. Requests go out
// through ask_, and the two answers report back to it without redrawing anything themselves.
class DailyExchange final : public ActivityPage {
public:
    DailyExchange() : ActivityPage("XianShiHuoDong.XianshiHuoDong17", ActivityIconId::dailyExchange, "word_xianshihuo_jieri") {
        for (const auto event : {EVENT_DAILY_EXCHANGE, EVENT_ROLE_BAG_CHANGE}) on(event, &DailyExchange::show);
        on([this](const msg::s10573&) { ask_.answered(); });
        on([this](const msg::s11000&) { ask_.answered(); });  // why not
        show();
    }

private:
    void show() {
        std::vector<msg::ExchangeOffer> offers;
        // An offer without a cost is left out, because cost_list(0) is read below without a check.
        // Both level bounds are inclusive.
        for (const msg::ExchangeOffer& offer : exchange_.dailyExchangeList)
            if (offer.lv_min() <= lev_ && lev_ <= offer.lv_max() && offer.cost_list_size()) offers.push_back(offer);
        cells_.fill(std::move(offers), [this](Node& cell, const msg::ExchangeOffer& offer) {
            // A limit of 0 means no limit, and left is then 0 as well, so the label and isSoldOut
            // both test most first. With a limit of 5 and 3 exchanged, left is 2; a count above
            // the limit gives 0, not a negative number.
            const int id = offer.id(), most = offer.limit_num(), left = std::max(most - exchange_.dailyExchangeGet[id], 0);
            showGoods(cell,
                {.item = Reward::of(offer),
                    .uiId = kHub,
                    .price = Reward::of(offer.cost_list(0)),
                    .left = "可兑换：" + (most > 0 ? std::to_string(left) : Language::get("rechargeAct", 24)),
                    .isSoldOut = most > 0 && !left,
                    .buy = [this, id] { ask_([this, id] { exchange_.c10573(id, ActivityIconId::dailyExchange); }); }});
        });
    }

    FestivalExchange& exchange_ = FestivalExchange::getInstance();
    // Copied once on opening: a level gained while the page is open does not change the offers.
    const int lev_ = RoleController::getInstance().roleBaseVo.lev;
    CellList cells_{getControl<ListView>("ListView_4"), takeRow("Line1")};
    const AskOnce ask_{*this};
};

WINDOW("rechargereward.DailyExchange", DailyExchange)
