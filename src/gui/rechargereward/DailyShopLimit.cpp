// Goods of which everybody gets only so many.
#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/AskOnce.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/LimitedShop.h"
#include "ctrl/start/SetController.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

// Sells goods for gold, each up to its own limit. The price in gold doubles as the key of the
// goods: it finds the number bought, names the goods in the request and identifies the row in the
// list. show() redraws everything from the shop's state on events, on s13682 and once after the
// time is over. A purchase first has to pass the check of its price and then goes through ask_.
class DailyShopLimit final : public ActivityPage {
public:
    DailyShopLimit()
        : ActivityPage("XianShiHuoDong.QiangGou", ActivityIconId::shopLimit, "word_xianshihuo_qianggou"), row_(takeRow("Panel_ShangPin")) {
        SetController::getInstance().c10920(1, DailyRedIds::DailyShopLimit);
        shop_.checkDailyShopLimitRed();
        for (const auto event : {EVENT_DAILY_SHOP_LIMIT, EVENT_ROLE_ASSETS_CHANGE, EVNET_ACTIVITY_ICON}) on(event, &DailyShopLimit::show);
        // The end of the activity need not bring an event, so one redraw is planned for it to
        // disable the buttons. The extra second makes sure that it runs after the end: with 90
        // seconds left, it comes after 91.
        TimerTool::addDelay(*this, timeLeft() + 1, [this] { show(); });
        on([this](const msg::s13682&) { show(); });
        on([this](const msg::s13683&) { ask_.answered(); });
        show();
    }

private:
    static double timeLeft() { return Hooks::activityTimeLeft(ActivityIconId::shopLimit); }

    void show() {
        getControl<ListView>("ListView_ShangPin")
            .fill(
                *row_, shop_.dailyShopList,
                [this](Node& card, const msg::LimitedGoods& goods) {
                    // Goods never bought have no entry, which counts as 0. With a limit of 5, an
                    // entry of 2 leaves 3.
                    const auto bought = shop_.dailyShopGet.find(goods.gold());
                    const int left = goods.max_cnt() - (bought == shop_.dailyShopGet.end() ? 0 : bought->second);
                    RewardIcons::in(getControl(card, "Grid_JiangLi"), Reward::list(goods.items()), kHub);
                    setText(card, "Text_ShengYu", fmt::format("剩余{}/{}", std::max(left, 0), goods.max_cnt()));
                    showPrice(getControl(card, "Price"), "gold", goods.gold());
                    auto& button = getControl<Button>(card, "Button_GouMai");
                    // The time is read again at each redraw, so goods still in stock cannot be
                    // bought once the activity is over.
                    button.setEnabled(left > 0 && timeLeft() > 0);
                    setControlTouch(button, [this, gold = goods.gold()] {
                        // A true result ends the touch here, and no request is sent.
                        if (!GM::showItemSourceTips({{"gold", gold}})) ask_([&] { shop_.c13683(ActivityIconId::shopLimit, gold); });
                    });
                },
                &msg::LimitedGoods::gold);
    }

    LimitedShop& shop_ = LimitedShop::getInstance();
    const std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
};

WINDOW("rechargereward.DailyShopLimit", DailyShopLimit)
