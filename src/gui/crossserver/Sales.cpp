// What several servers buy at a reduced price: gifts whose rewards all reach together, and goods of which there are only so many.
#include <algorithm>

#include "controls/CellList.h"
#include "controls/Tabber.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/CrossServerController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "gui/activity/GroupBuyWindow.h"

namespace {

constexpr int kGroupBuy = 557, kPanicBuy = 558, kPreview = 559;  // windows
constexpr int kPanicDot = 176;
constexpr int kUnlimited = 9999;

CrossServerController& cross() { return CrossServerController::getInstance(); }

// The value 9999 is shown as a word, any other as its number.
std::string timesLeft(int left) { return left == kUnlimited ? Language::get("market", 1) : std::to_string(left); }

// Takes group and panic offers alike, as both have the fields read here. The star from the config
// replaces the item's own only when the goods flash.
Goods goodsOf(const auto& offer, int uiId) {
    const Value& look = CrossServerController::showOf(offer.agroup_id());
    Goods goods{.item = Reward::of(offer),
        .uiId = uiId,
        .price = {CrossServerController::currencyOf(offer.type()), offer.price()},
        .sign = look["onSale"].text()};
    goods.flashes = look["aniId"].toInt() > 0;
    if (goods.flashes) goods.item.star = look["star"].toInt();
    return goods;
}

// Asks for the next offers when these are over, and now and then before.
Timer askAgain(Owner& window, int64_t end, void (CrossServerController::*request)()) {
    constexpr int64_t kNowAndThen = 900, kWhenOver = 60;
    const int64_t left = end - GM::getCurServerTime();
    // With 5000 seconds left it waits 900, with 100 left it waits 101, so that the request falls
    // just after the end. Once an end has passed it waits 60 for new offers; an end of 0, with no
    // period known, waits 900.
    const int64_t wait = left > 0 ? std::min(left + 1, kNowAndThen) : end ? kWhenOver : kNowAndThen;
    return TimerTool::add(window, static_cast<double>(wait), [request](double) { (cross().*request)(); });
}

}  // namespace

// Turns the controller's _groupBuyData into offers with goals and hands them to the base window.
// Every event redraws the whole, and each redraw also sets the time of the next request anew.
class CrossServerGroupBuy final : public GroupBuyWindow {
public:
    CrossServerGroupBuy() : GroupBuyWindow(kGroupBuy, "跨服团购", [](int id, int count) { cross().c14107(id, count); }) {
        for (const auto event : {EVENT_CROSS_SERVER_GROUP_BUY_UPDATE, EVENT_CROSS_SERVER_GROUP_BUY, EVENT_CROSS_SERVER_REWARD_GET})
            on(event, &CrossServerGroupBuy::show);
        on([this](const msg::s14106&) { answered(); });
        cross().c14105();
        // Draws what the controller already holds, without waiting for the answer to the request
        // above.
        show();
    }

private:
    void show() {
        const msg::s14105& data = cross()._groupBuyData;
        std::vector<GroupOffer> offers;
        // This fixes the order on screen. A currency without an offer is skipped, and of several
        // offers in one currency the first is shown.
        for (const int type : {CrossServerController::Gold, CrossServerController::BoundGold, CrossServerController::BoundCoin}) {
            const auto found = std::ranges::find(data.kf_tuangou_infos(), type, &msg::GroupBuyOffer::type);
            if (found == data.kf_tuangou_infos().end()) continue;
            const int id = found->agroup_id();
            // The reference holds until the next emplace_back, so it must not be used beyond this
            // turn of the loop.
            GroupOffer& offer = offers.emplace_back(
                GroupOffer{.id = id, .goods = goodsOf(*found, kGroupBuy), .count = found->buy_num_total()});
            offer.goods.oldPrice = found->old_price();
            offer.goods.left = "购买剩余次数：" + timesLeft(found->remanent());
            offer.goods.isSoldOut = found->remanent() <= 0;
            // The id is copied because found points into data that the next answer may replace
            // before the tap.
            offer.goods.buy = [id] { cross().c14106(id); };
            for (const msg::GroupBuyReward& reward : found->kf_tuangou_rewards()) {
                // For a goal of 100 with 120 bought, status 0 is reached and open, 1 is reached
                // and taken, and 2 counts as not reached.
                const bool isReached = reward.buy_num_cnt() <= offer.count && reward.take_status() <= 1;  // above: not for this role
                offer.goals.push_back({.num = reward.buy_num_cnt(),
                    .state = goalState(isReached, isReached && reward.take_status()),
                    .rewards = Reward::list(reward.awd_items())});
            }
            // The goals are put in ascending order of the purchases they need, whatever order the
            // message has.
            std::ranges::sort(offer.goals, {}, &Goal::num);
        }
        showOffers(std::move(offers), data.gold_consume(), data.end_ts());
        // Without this each redraw would leave one more timer behind, and the requests would
        // multiply.
        TimerTool::remove(asks_);
        asks_ = askAgain(*this, data.end_ts(), &CrossServerController::c14105);
    }
    Timer asks_;
};

// An offer of the panic buy, without its button. The cell gets its mark.
static Goods panicGoodsOf(const msg::PanicBuyOffer& offer, int uiId, Node& cell) {
    Goods goods = goodsOf(offer, uiId);
    // The first part is the stock left for all buyers, left out when unlimited; the second is what
    // this role may still buy, such as 3/5 for three left of five.
    goods.left = offer.sell_num_rest() == kUnlimited ? "" : fill(Language::get("corssServer", 11), offer.sell_num_rest()) + "  ";
    goods.left += "限购：" +
        (offer.remanent() == kUnlimited ? Language::get("market", 1) : fmt::format("{}/{}", offer.remanent(), offer.person_limit()));
    control(cell, "Image_BiaoJi").setVisible(CrossServerController::showOf(offer.agroup_id())["flag"].toInt() == 1);
    return goods;
}

static std::vector<msg::PanicBuyOffer> offersOf(const auto& all, int type) {
    std::vector<msg::PanicBuyOffer> offers;
    std::ranges::copy_if(all, std::back_inserter(offers), [type](const msg::PanicBuyOffer& offer) { return offer.type() == type; });
    return offers;
}

// Shows the offers of the current period for one currency. Purchases go through ask_, and s14109
// ends the wait; redraws come from the events, and a timer asks for the next period.
class CrossServerPanicBuy final : public UIer {
public:
    CrossServerPanicBuy() : UIer("KuaFuHuoDong.KuaFuQiangGou") {
        setControlTouch("Button_NextShow", [this] {
            // The preview opens only when the next period has offers in the chosen currency, so it
            // never comes up empty from here.
            if (offersOf(cross()._panicBuyData.kf_qianggou_infos_next(), type()).empty())
                Message::showMsg(Language::get("corssServer", 12));
            else UIManager::loadUILayer(kPreview, type());
        });
        for (const auto event : {EVENT_CROSS_SERVER_PANIC_UPDATE, EVENT_CROSS_SERVER_PANIC_BUY}) on(event, &CrossServerPanicBuy::show);
        on([this](const msg::s14109& d) {
            // The wait ends whatever the code, since a failed purchase must not block the next
            // one. On failure the offers are fetched again, as the stock shown is then likely out
            // of date.
            ask_.answered();
            if (d.code() != 1) cross().c14108();  // others were faster
        });
        every(1, [this](double) { showTime(); });
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kPanicDot, false});
        cross().c14108();
        for (const char* name : {"Button_YuanBaoZhuanChang", "Button_BangYuanZhuanChang"}) purses_.addBtn(getControl(name));
        purses_.focusOn(0);
    }

private:
    int type() const { return purses_.curIndex() == 1 ? CrossServerController::BoundGold : CrossServerController::Gold; }

    void showPurse(int) {
        show();
        getControl<ListView>("ListView_Show").jumpToPercent(0);
    }

    void show() {
        const msg::s14108& data = cross()._panicBuyData;
        cells_.fill(offersOf(data.kf_qianggou_infos_now(), type()), [this](Node& cell, const msg::PanicBuyOffer& offer) {
            Goods goods = panicGoodsOf(offer, kPanicBuy, cell);
            // Two limits are kept apart. Stock 0 shows Image_NoBuy and leaves the goods without a
            // buy action, even if the role could buy 2 more; stock 5 with 0 left for the role sets
            // isSoldOut instead.
            const bool isSoldOut = offer.sell_num_rest() <= 0;
            getControl(cell, "Image_NoBuy").setVisible(isSoldOut);
            goods.oldPrice = offer.old_price();
            goods.isSoldOut = offer.remanent() <= 0;
            if (!isSoldOut)
                goods.buy = [this, price = goods.price, id = offer.agroup_id()] {
                    // A tap during the wait is answered with a message, so that it doesn't seem
                    // lost. The price check comes next, and the request goes out last.
                    if (ask_.isWaiting()) Message::showMsg(Language::get("corssServer", 13));
                    else if (!SetController::getInstance().createTooDearTips(price)) ask_([id] { cross().c14109(id); });
                };
            showGoods(cell, goods);
        });
        setText("Text_Num", std::to_string(data.gold_consume()));
        showTime();
        TimerTool::remove(asks_);
        asks_ = askAgain(*this, data.end_ts(), &CrossServerController::c14108);
    }

    // Called each second and by every redraw, so a new end time shows at once. From 0 seconds on a
    // text replaces the time.
    void showTime() {
        const int64_t left = cross()._panicBuyData.end_ts() - GM::getCurServerTime();
        setText("Text_Time", left > 0 ? TimeUtils::sec2DayHourMin(left) : Language::get("shop", 3));
    }

    CellList cells_{getControl<ListView>("ListView_Show"), takeRow("Panel_pai")};
    Tabber purses_{this, &CrossServerPanicBuy::showPurse};
    const AskOnce ask_{*this};
    Timer asks_;
};

// What the next period of the panic buy brings for a purse.
class NextPeriodPreView final : public UIer {
public:
    explicit NextPeriodPreView(const Args& args) : UIer("KuaFuHuoDong.XiaQiYuLan") {
        const int type = args.get<int>() == CrossServerController::BoundGold ? CrossServerController::BoundGold
                                                                             : CrossServerController::Gold;
        // Filled once, at opening, from what the controller has then. The goods get no buy action,
        // as this period has not begun.
        cells_.fill(offersOf(cross()._panicBuyData.kf_qianggou_infos_next(), type),
            [](Node& cell, const msg::PanicBuyOffer& offer) { showGoods(cell, panicGoodsOf(offer, kPreview, cell)); });
    }

private:
    CellList cells_{getControl<ListView>("ListView_JiangLi"), takeRow("Panel_pai")};
};

WINDOW("crossserver.CrossServerGroupBuy", CrossServerGroupBuy)
WINDOW("crossserver.CrossServerPanicBuy", CrossServerPanicBuy)
WINDOW("crossserver.NextPeriodPreView", NextPeriodPreView)
