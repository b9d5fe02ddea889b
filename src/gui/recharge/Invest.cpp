// Plans that pay back gold as the role rises.
#include "controls/Price.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/RechargeController.h"
#include "ctrl/role/RoleController.h"

// Shows the investment plans and the pay-back levels of the chosen one, and lets the player invest
// and collect gold. Server answers, recharge events, a level-up and a change of assets lead to
// show(), which reads the shared state in recharge_ anew and fills both lists through showPlan()
// and showLevel(). Taps do not touch that state: they send a request, or set chosen_ and redraw.
class Invest final : public UIer {
public:
    Invest() : UIer("ChongZhiXiTong.TouZi"), plan_(takeRow("Btn_JiHua")), level_(takeRow("Panel_DengJi")) {
        show();
        on([this](const msg::s12580&) { ask_.answered(), show(); });
        for (const auto event : {EVENT_RECHARGE_INVEST_GET, EVENT_RECHARGE_INVEST_ICON}) on(event, &Invest::show);
        on(EVENT_ROLE_LEVEL_UP, &Invest::show);
        on(EVENT_ROLE_ASSETS_CHANGE, &Invest::show);
        recharge_.opened(GameConfig::DailyRedIds::Invest);
    }

private:
    void show() {
        std::vector<int> offered = {1, 2};
        // A role that has invested keeps an open page even when investing is no longer shown; for
        // others the plans can then only be looked at.
        isClosed_ = !recharge_.checkIsInVest() && !recharge_.isInvestShow();
        setText("Text_ShuoMing",
            isClosed_ ? fmt::format("{}级后不再开放投资", RechargeController::kInvestMaxLevel) : "投资之后，达到以下等级即可领取元宝");
        // Type 0 means no plan yet, so both cards stay and chosen_ keeps the tapped one. With type
        // 2 the only card is 2, and chosen_ follows it so that the level list belongs to the same
        // plan.
        if (const int mine = recharge_._investData.type) offered = {chosen_ = mine};  // one plan rules out the others
        getControl<ListView>("ListView_JiHua").fill(*plan_, offered, [this](Node& card, int type) { showPlan(card, type); });
        getControl<ListView>("ListView_DengJi").fill(*level_, planOf(chosen_)["lev"].items(), [this](Node& row, const Value& level) {
            showLevel(row, level["lev"].toInt(), level["gold"].toInt());
        });
    }

    void showPlan(Node& card, int type) {
        const Value& plan = planOf(type);
        const int times = recharge_._investData.times;
        // With a limit of 3, a role that has invested twice still sees the button, now titled 再投;
        // after the third time the count takes its place.
        const bool canInvest = !isClosed_ && times < plan["times"].toInt();
        int sum = 0;
        for (const Value& level : plan["lev"].items()) sum += level["gold"].toInt();
        setText(card, "Text_Ming", plan["name"].text());
        getControl<Image>(card, "Image_TuBiao").setPicture(fmt::format("UIImages/chongzhi_yuanbao{}.png", 3 + 2 * type));
        setText(card, "Text_FanHuan", fmt::format("共返{}元宝", sum));
        getControl(card, "Image_XuanZhong").setVisible(type == chosen_);
        getControl(card, "Button_TouZi").setVisible(canInvest);
        getControl(card, "Text_YiTouZi").setVisible(!canInvest);
        setText(card, "Text_TouZi", times ? "再投" : "投资");
        setText(card, "Text_YiTouZi", isClosed_ ? "投资已截止" : fmt::format("已投资{}次", times));
        showPrice(getControl(card, "Price"), "gold", plan["price"].toInt());
        setControlTouch(getControl(card, "Button_TouZi"), [this, type] { ask_([&] { recharge_.c12580(type); }); });
        setControlTouch(card, [this, type] { chosen_ = type, show(); });
    }

    void showLevel(Node& row, int lev, int gold) {
        // A level pays once per investment: after 3 investments and 1 collection left is 2, so the
        // button stays.
        const int left = recharge_._investData.times - recharge_.investTaken(lev);
        const bool isReached = RoleController::getInstance().roleBaseVo.lev >= lev, isDue = isReached && left > 0;
        setText(row, "Text_DengJi", lev > 1 ? fmt::format("达到{}级", lev) : "投资立返");
        setText(row, "Text_YuanBao", fmt::format("{}元宝", gold));
        auto& button = getControl(row, "Button_LingQu");
        button.setVisible(isDue);
        GM::updateRedPoint(&button, isDue);
        getControl(row, "Text_ZhuangTai").setVisible(!isDue);
        // Seen only when nothing is due, so left > 0 here can only mean that the level is not
        // reached yet.
        setText(row, "Text_ZhuangTai", !recharge_.checkIsInVest() ? "未投资" : left > 0 ? "未达成" : "已领取");
        setControlTouch(button, [this, lev] { recharge_.c12582(recharge_._investData.type, lev); });
    }

    static const Value& planOf(int type) { return GetConfig("shopExt")["rebate"][type]; }

    RechargeController& recharge_ = RechargeController::getInstance();
    const std::unique_ptr<Node> plan_, level_;
    const AskOnce ask_{*this};
    int chosen_ = 1;
    bool isClosed_ = false;  // for who has no plan yet
};

WINDOW("recharge.Invest", Invest)
