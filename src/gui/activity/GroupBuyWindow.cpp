/*
 * Shows up to three offers side by side and the goal bar of one of them. Each call to showOffers
 * replaces all the offers, decides which one is in view, and restarts the clock. The index shown_
 * ties the parts together: the bar's claim reads it at the moment of the tap and so names the
 * offer then in view.
 */
#include "gui/activity/GroupBuyWindow.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/TimeUtils.h"
#include "ctrl/start/SetController.h"

namespace {

constexpr const char* kPlaces[] = {"YuanBaoZhuanChang", "BangYuanZhuanChang", "TongQianZhuanChang"};

}  // namespace

GroupBuyWindow::GroupBuyWindow(int uiId, std::string_view title, Claim claim)
    : UIer("KuaFuHuoDong.KuaFuTuanGou"),
      bar_(getControl("Panel_TuanGou"), {.uiId = uiId, .claim = [this, claim](int count) { claim(offers_[shown_].id, count); }},
          GoalBar::ByValue) {
    setText("Text_Title", title);
    for (const char* place : kPlaces) getControl(place).setVisible(false);
}

void GroupBuyWindow::showOffers(std::vector<GroupOffer> offers, int64_t spent, int64_t end) {
    // Read before offers_ is replaced, to compare the same place before and after.
    const bool hadDue = hasDue(shown_);
    offers.resize(std::min(offers.size(), std::size(kPlaces)));
    offers_ = std::move(offers);
    // The player's choice lasts while its offer exists, unless its last due reward has just gone:
    // due before and not now ends it, not due before and not now keeps it.
    isChosen_ = isChosen_ && shown_ < offers_.size() && (hasDue(shown_) || !hadDue);
    if (!isChosen_ && !hasDue(shown_))
        for (size_t at = offers_.size(); at-- > 0;)
            if (hasDue(at)) shown_ = at;
    for (size_t at = 0; at < std::size(kPlaces); ++at) {
        Node& place = getControl(kPlaces[at]);
        place.setVisible(at < offers_.size());
        if (at >= offers_.size()) continue;
        Goods goods = offers_[at].goods;
        // Wraps the purchase in a copy of the goods: it first brings the offer into view, then
        // checks the price, and only then sends the request through ask_.
        goods.buy = [this, at, price = goods.price, buy = goods.buy] {
            choose(at);
            if (!SetController::getInstance().createTooDearTips(price)) ask_(buy);
        };
        showGoods(place, goods);
        if (goods.price.currency == GameConfig::MoneyCodeMap("coin_bind")) {  // these are long
            setText(place, "Text_JiaGe", getConstNum(goods.price.num));
            setText(place, "Text_YuanJia", getConstNum(goods.oldPrice));
        }
        if (!offers_[at].name.empty()) setText(place, "Text_Name", offers_[at].name);
        setControlTouch(place, [this, at] { choose(at); });
    }
    // Falls back to 0 even without offers, which keeps the index into kPlaces valid.
    show(shown_ < offers_.size() ? shown_ : 0);

    setText("Text_Num", std::to_string(spent));
    const auto showTime = [this, end] {
        const int64_t left = end - GM::getCurServerTime();
        setText("Text_Time", left > 0 ? TimeUtils::sec2DayHourMin(left) : Language::get("shop", 3));
    };
    TimerTool::remove(time_);
    time_ = every(1, [showTime](double) { showTime(); });
    showTime();
}

bool GroupBuyWindow::hasDue(size_t at) const {
    // The bounds check lets callers pass a shown_ that the new list no longer reaches.
    return at < offers_.size() && std::ranges::count(offers_[at].goals, GoalState::Due, &Goal::state) > 0;
}

void GroupBuyWindow::choose(size_t at) {
    isChosen_ = true;
    show(at);
}

void GroupBuyWindow::show(size_t at) {
    shown_ = at;
    const bool isThere = at < offers_.size();  // else the group buy is over
    const GroupOffer offer = isThere ? offers_[at] : GroupOffer();
    for (const char* name : {"Image_Chose", "Row_CiShu"}) getControl(name).setVisible(isThere);
    getControl("Image_Chose").setPosition(getControl(kPlaces[at]).position());
    setText("Text_BuyNum", std::to_string(offer.count));
    bar_.show(offer.count, offer.goals);
}
