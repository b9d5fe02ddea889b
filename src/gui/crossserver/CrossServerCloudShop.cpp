// The cloud shop of several servers: shares of many prizes, and whom they went to.
#include <algorithm>

#include "controls/CellList.h"
#include "controls/Goods.h"
#include "controls/RewardIcons.h"
#include "controls/Tabber.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/CrossServerController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"

namespace {

constexpr int kShop = 586, kResult = 587;  // windows
constexpr int kRule = 58601, kDot = 199;

CrossServerController& cross() { return CrossServerController::getInstance(); }

// Has the role as many shares as it may? Then it is told.
bool isAtLimit(const msg::CloudPrize& prize) {
    const int lev = VipController::getInstance().getRoleVipLev();
    int top = 0, most = 0, own = 0;
    // Each entry is a VIP level and the shares it allows. From {0, 5}, {3, 10} and a role of level
    // 0 come top 3, most 10 and own 5.
    for (const Value& limit : GetConfig("crossServer")["misc"]["cloudBuyVipMax"].items()) {
        top = std::max(top, limit.at(0).toInt());
        most = std::max(most, limit.at(1).toInt());
        if (limit.at(0).toInt() == lev) own = limit.at(1).toInt();
    }
    // A hint at a better VIP level makes sense only while the limit applies, the role is below the
    // top level and it holds just what its own level allows. With the numbers above, 5 shares
    // bring the hint and name level 1, while 10 shares bring the plain message.
    const bool isForBetter = cross().isLimited() && lev < top && prize.buy_num() == own;
    if (isForBetter) Message::showMsg(fill(Language::get("corssServer", 15), lev + 1));
    else if (prize.buy_num() == most) Message::showMsg(Language::get("corssServer", 16));
    return isForBetter || prize.buy_num() == most;
}

}  // namespace

// Draws what the controller holds in _cloudShop, for one of two currencies at a time. c14165 asks
// for the whole state and c14168 is sent again as a poll; the three events then redraw everything,
// the prizes alone or the records alone. No answer is kept here, so each redraw reads the
// controller afresh.
class CrossServerCloudShop final : public UIer {
public:
    CrossServerCloudShop() : UIer("KuaFuHuoDong.KuaFuYunGou"), record_(takeRow("Panel_JiLu")) {
        constexpr double kPolls = 30;
        setControlTouch("Button_Tips", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRule))); });
        setControlTouch("Button_AwardReCord", [this] { UIManager::loadUILayer(kResult, pool()); });
        on(EVENT_CROSS_SERVER_CLOUD_SHOP_INFO, &CrossServerCloudShop::show);
        on(EVENT_CROSS_SERVER_CLOUD_SHOP_REFRESH, &CrossServerCloudShop::showPrizes);
        on(EVENT_CROSS_SERVER_CLOUD_SHOP_RECORD, &CrossServerCloudShop::showRecords);
        // The answer to a purchase ends the wait that ask_ began, so that the next purchase can be
        // sent.
        on([this](const msg::s14167&) { ask_.answered(); });
        every(kPolls, [](double) { cross().c14168(); });
        // The countdown runs on its own each second, as the poll comes far too seldom to move it.
        every(1, [this](double) { showTime(); });
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kDot, false});
        cross().c14165();
        // The order of the buttons matters: pool() takes index 1 for bound gold and everything
        // else for gold.
        for (const char* name : {"Button_YuanBaoZhuanChang", "Button_BangYuanZhuanChang_0"}) pools_.addBtn(getControl(name));
        pools_.focusOn(0);
    }

private:
    int pool() const { return pools_.curIndex() == 1 ? CrossServerController::BoundGold : CrossServerController::Gold; }

    // The other currency has another list, so the old scroll position is dropped. The poll is sent
    // at once instead of waiting up to 30 seconds, but not before there is a shop to update.
    void showPool(int) {
        show();
        getControl<ListView>("ListView_AwardShow").jumpToPercent(0);
        if (cross()._cloudShop) cross().c14168();
    }

    void show() {
        // Before the first answer an empty message stands in: no prizes to show and 0 hours, so
        // the page can be drawn at any time.
        const msg::s14165 info = cross()._cloudShop.value_or(msg::s14165());
        RewardIcons::in(*this, "Image_Show{}",
            Reward::list(pool() == CrossServerController::Gold ? info.gold_buy_items() : info.gbind_buy_items()), kShop);
        // With 2 hours the text adds that purchases are unlimited in the last 2 hours before the
        // draw; with 0 it ends at the exclamation mark.
        const int hours = info.no_limit_hours();
        setText("Text_ShuoMing", "获奖名额根据对应道具购买总数变动" + (hours ? fmt::format("，距离开奖{}小时内不限购次数！", hours) : "！"));
        showPrizes();
        showRecords();
        showTime();
    }

    // The cells read _cloudShop without a check, so getBuyItemList must give no prizes as long as
    // there is no shop.
    void showPrizes() {
        cells_.fill(cross().getBuyItemList(pool()), [this](Node& cell, const msg::CloudPrize& prize) {
            const int all = cross()._cloudShop->all_buy_num();
            // Both must hold: the shop has an end time and this prize has status 1. Otherwise the
            // price is hidden and the button disabled with another title.
            const bool isOnSale = cross()._cloudShop->end_ts() > 0 && prize.status() == 1;
            const Price price(CrossServerController::currencyOf(prize.type()), prize.cost_gold());
            showGoods(cell,
                {.item = Reward::of(prize.items()),
                    .uiId = kShop,
                    .price = price,
                    .left = fmt::format("获奖上限：{}  已购份数：{}", cross().awardShares(prize), prize.buy_num()),
                    .buy = [this, prize, price] {
                        // The checks come before the request, since each of them can stop it with
                        // its own message. Prize and price are copies, so a tap doesn't depend on
                        // a list that an answer may have replaced since.
                        if (!isAtLimit(prize) && !SetController::getInstance().createTooDearTips(price))
                            ask_([id = prize.id()] { cross().c14167(id); });
                    }});
            getControl(cell, "JiaGe").setVisible(isOnSale);
            auto& button = getControl<Button>(cell, "Button_GouMai");
            button.setEnabled(isOnSale);
            button.setTitle(isOnSale ? "购  买" : Language::get("rechargeAct", 32));
            auto& bar = getControl<ProgressBar>(cell, "LoadingBar_Buy");
            // 50 of 200 shares give 25 percent, and more than all are cut to 100. A total of 0
            // gives an empty bar instead of a division by zero.
            bar.setPercent(all > 0 ? std::min(100.f, 100.f * static_cast<float>(prize.world_buy_num()) / static_cast<float>(all)) : 0);
            setText(cell, "Text_AllBuyNum", fmt::format("{}/{}", prize.world_buy_num(), all));
        });
    }

    void showRecords() {
        if (!cross()._cloudShop) return;
        // The lines are filled in reverse, so the first record of the message becomes the bottom
        // line, and the jump to 100 percent brings it into view.
        const auto& records = cross()._cloudShop->buy_records();
        auto& list = getControl<ListView>("ListView_Record");
        list.fill(
            *record_, std::vector<msg::CloudRecord>(records.rbegin(), records.rend()), [this](Node& line, const msg::CloudRecord& record) {
                // Server and player names go into rich text; unescaped, signs in a name could be
                // read as markup.
                getControl<RichText>(line, "Text_Record")
                    .setText(::fill(Language::get("corssServer", 14), escapeMarkup(record.srv_id()), escapeMarkup(record.name())));
            });
        list.jumpToPercent(100);
    }

    void showTime() {
        auto& time = getControl<Label>("Text_DaoJiShi");
        time.setVisible(cross()._cloudShop.has_value());
        if (!cross()._cloudShop) return;
        const int64_t left = cross()._cloudShop->end_ts() - GM::getCurServerTime();
        const auto prizes = cross().getBuyItemList(pool());
        // Time left is not enough: at least one prize of the chosen currency must still have
        // status 1, or the text says that the sale is over even before the end.
        const bool isOnSale = left > 0 && std::ranges::find(prizes, 1, &msg::CloudPrize::status) != prizes.end();
        time.setText(isOnSale ? TimeUtils::sec2HourMinSec(left) : Language::get("rechargeAct", 32));
    }

    const std::unique_ptr<Node> record_;
    CellList cells_{getControl<ListView>("ListView_AwardShow"), takeRow("Panel_AwardLine")};
    Tabber pools_{this, &CrossServerCloudShop::showPool};
    const AskOnce ask_{*this};
};

// Asks for the winners of one currency with c14166 and fills the list when the event reports them.
// The pool is fixed at opening, so a later change of tab on the shop page doesn't alter it.
class CrossServerCloudShopResult final : public UIer {
public:
    explicit CrossServerCloudShopResult(const Args& args) : UIer("KuaFuHuoDong.YunGouKaiJiang"), row_(takeRow("Panel_pai")) {
        // Any value other than bound gold is read as gold.
        const int pool = args.get<int>() == CrossServerController::BoundGold ? CrossServerController::BoundGold
                                                                             : CrossServerController::Gold;
        on(EVENT_CROSS_SERVER_CLOUD_SHOP_GET_REWARD, [this, pool] { show(cross().getRewardPlayerList(pool)); });
        cross().c14166(pool);
        // The texts below need the total of shares; without a shop they stay as the layout has
        // them, while the list of winners still comes.
        if (!cross()._cloudShop) return;
        const int all = cross()._cloudShop->all_buy_num();
        setText("Text_ManZu", fmt::format("当前云购份数={}时，", all));
        setText("Text_BuZu", fmt::format("当前云购份数<{}时，", all));
        setText("Text_GongShi", fmt::format("【开奖份额=当前购买份数*获奖名额/{}】", all));
    }

private:
    void show(const std::vector<msg::CloudAward>& awards) {
        getControl<ListView>("ListView_JiangLi").fill(*row_, awards, [this](Node& row, const msg::CloudAward& award) {
            RewardIcons::in(getControl(row, "Image_Item"), Reward::of(award.items()), kResult);
            // An award without a name has no winner to tell of and gets a text of its own.
            setText(row, "Text_AwardName",
                award.name().empty() ? Language::get("corssServer", 17)
                                     : ::fill(Language::get("corssServer", 18), award.srv_id(), award.name()));
        });
    }
    const std::unique_ptr<Node> row_;
};

WINDOW("crossserver.CrossServerCloudShop", CrossServerCloudShop)
WINDOW("crossserver.CrossServerCloudShopResult", CrossServerCloudShopResult)
