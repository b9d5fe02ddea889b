#include "gui/activity/GroupBuyWindow.h"

#include <algorithm>

#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/start/SetController.h"

namespace {

constexpr const char* kPlaces[] = {"YuanBaoZhuanChang", "BangYuanZhuanChang", "TongQianZhuanChang"};

}  // namespace

GroupBuyWindow::GroupBuyWindow(int uiId, std::string_view title, Claim claim)
    : UIer("KuaFuHuoDong.KuaFuTuanGou"),
      bar_(getControl("Panel_TuanGou"), {.uiId = uiId, .claim = [this, claim](int count) { claim(offers_[*chosen_].id, count); }},
          GoalBar::ByValue) {
    setText("Text_Title", title);
    for (const char* place : kPlaces) getControl(place).setVisible(false);
}

void GroupBuyWindow::showOffers(std::vector<GroupOffer> offers, int64_t spent, int64_t end) {
    offers.resize(std::min(offers.size(), std::size(kPlaces)));
    offers_ = std::move(offers);
    for (size_t at = 0; at < std::size(kPlaces); ++at) {
        Node& place = getControl(kPlaces[at]);
        place.setVisible(at < offers_.size());
        if (at >= offers_.size()) continue;
        Goods goods = offers_[at].goods;
        goods.buy = [this, at, price = goods.price, buy = goods.buy] {
            choose(at);
            if (!SetController::getInstance().createTooDearTips(price)) ask_(buy);
        };
        showGoods(place, goods);
        if (!offers_[at].name.empty()) setText(place, "Text_Name", offers_[at].name);
        setControlTouch(place, [this, at] { choose(at); });
    }
    const auto hasDue = [](const GroupOffer& offer) {
        return std::ranges::find(offer.goals, GoalState::Due, &Goal::state) != offer.goals.end();
    };
    const auto due = std::ranges::find_if(offers_, hasDue);
    const bool isChosen = chosen_ && *chosen_ < offers_.size();
    if (!offers_.empty()) choose(isChosen ? *chosen_ : due == offers_.end() ? 0 : static_cast<size_t>(due - offers_.begin()));

    setText("Text_Num", std::to_string(spent));
    const auto showTime = [this, end] {
        const int64_t left = end - GM::getCurServerTime();
        setText("Text_Time", left > 0 ? TimeUtils::sec2DayOrHourMinSec(left) : Language::get("rechargeAct", 6));
    };
    TimerTool::remove(time_);
    time_ = every(1, [showTime](double) { showTime(); });
    showTime();
}

void GroupBuyWindow::choose(size_t at) {
    chosen_ = at;
    const GroupOffer& offer = offers_[at];
    getControl("Image_Chose").setPosition(getControl(kPlaces[at]).position());
    setText("Text_BuyNum", std::to_string(offer.count));
    bar_.show(offer.count, offer.goals);
}
