// The month card: gold at once, and more on each of its days.
#include "controls/Price.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/RechargeController.h"

// Sells the month card and hands out its instant rebate and daily gold. The three buttons send
// their requests through one shared ask_, and the matching server messages end the wait. The month
// events run show(), which draws the texts, the buttons and the grid of days from _monthInfo and
// _monthCardGet, while a change of assets only runs showCost().
class MonthCard final : public UIer {
public:
    MonthCard() : UIer("ChongZhiXiTong.YueKa"), day_(takeRow("Panel_Tian")) {
        setControlTouch("Button_GouMai", [this] { ask_([this] { recharge_.c12580(RechargeController::kBuyMonthCard); }); });
        setControlTouch("Button_LiFan", [this] { ask_([this] { recharge_.c12517(RechargeController::Reback); }); });
        setControlTouch("Button_LingQu", [this] { ask_([this] { recharge_.c12517(RechargeController::Today); }); });
        on([this](const msg::s12580& d) {
            if (d.code() == 0) ask_.answered();  // else the page offers the card until that has come
        });
        on([this](const msg::s12516&) { ask_.answered(); });
        on([this](const msg::s12517&) { ask_.answered(); });
        show();
        for (const auto event : {EVENT_RECHARGE_MONTH_INFO, EVENT_RECHARGE_MONTH_GET, EVENT_RECHARGE_MONTH_REBACK})
            on(event, &MonthCard::show);
        on(EVENT_ROLE_ASSETS_CHANGE, &MonthCard::showCost);
        recharge_.opened(GameConfig::DailyRedIds::MonthCard);
    }

private:
    void show() {
        const auto& card = recharge_._monthInfo;
        const int daily = terms_["monthDayGold"].toInt();
        // Today counts as remaining: of 30 days, day 1 leaves 30 and day 30 leaves 1.
        setText("Text_ShengYu", card.isBuy ? fmt::format("月卡还剩{}天", card.allDay - card.day + 1) : "");
        getControl<RichText>("Text_LiFan").setText(fmt::format("购买立返<font color='#FFDC9A'>{}元宝</font>", card.gold));
        getControl<RichText>("Text_MeiRi").setText(fmt::format("每日再领<font color='#FFDC9A'>{}元宝</font>，共{}天", daily, card.allDay));
        // With 300 at once and 100 on each of 30 days this reads 3300.
        getControl<RichText>("Text_GongFan")
            .setText(fmt::format("合计返还<font color='#FFDC9A'>{}元宝</font>", card.gold + daily * card.allDay));

        getControl("Button_GouMai").setVisible(!card.isBuy);
        auto& back = getControl<Button>("Button_LiFan");
        // The buying button is there before the purchase, this one after it. The daily button is
        // not hidden here, only disabled.
        back.setVisible(card.isBuy);
        back.setEnabled(!card.rebackGet);
        back.setTitle(card.rebackGet ? "立返已领取" : "领取立返");
        GM::updateRedPoint(&back, card.isBuy && !card.rebackGet);
        auto& take = getControl<Button>("Button_LingQu");
        take.setEnabled(card.isBuy && !card.isGet);
        take.setTitle(card.isBuy && card.isGet ? "今日已领取" : "领取今日元宝");
        GM::updateRedPoint(&take, card.isBuy && !card.isGet);
        showCost();

        Node& days = getControl("Grid_Tian");
        // show() runs again on each month event, so the old cells must go first or the days would
        // pile up.
        days.removeChildren();
        for (int day = 1; day <= card.allDay; ++day) {
            Node& cell = *days.add(day_->clone());
            const bool isTaken = recharge_._monthCardGet.contains(day);
            setText(cell, "Text_Tian", fmt::format("第{}天", day));
            setText(cell, "Text_YuanBao", std::to_string(daily));
            getControl(cell, "Image_YiLing").setVisible(isTaken);
            getControl(cell, "Image_JinTian").setVisible(card.isBuy && day == card.day);
            // On day 5 of a bought card days 1 to 4 are dimmed whether collected or missed; day 5
            // itself stays bright until its gold is taken.
            cell.setOpacity(isTaken || (card.isBuy && day < card.day) ? 140 : 255);
        }
    }

    void showCost() { showPrice(getControl("Price"), "gold", terms_["monthGold"].toInt()); }

    RechargeController& recharge_ = RechargeController::getInstance();
    const Value& terms_ = GetConfig("shopExt");
    const std::unique_ptr<Node> day_;
    const AskOnce ask_{*this};
};

WINDOW("recharge.MonthCard", MonthCard)
