// Prayers for coins, one of which is free every few hours, and for experience.
#include "controls/Price.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/WelfareController.h"
#include "ctrl/role/RoleController.h"

// Shows a card for each wish, with its yield, price and remaining tries, and sends the prayer. The
// data lies in the controller's prayData: c12526 asks for it on opening and after a change of
// level or VIP, and s12526 brings the redraw. A timer redraws every second to keep the countdown
// moving.
class WelfarePray final : public UIer {
public:
    WelfarePray() : UIer("FuLiXiTong.QiYuan") {
        on([this](const msg::s12526&) { show(); });
        on([this](const msg::s12527&) { ask_.answered(); });
        on(EVENT_ROLE_ASSETS_CHANGE, &WelfarePray::show);
        every(1, [this](double) { show(); });
        for (const auto event : {EVENT_ROLE_LEVEL_UP, EVENT_ROLE_VIP_CHANGE}) on(event, [this] { welfare_.c12526(); });
        welfare_.c12526();  // it grows with the level and with VIP
        show();
    }

private:
    static constexpr int kCoins = 34202, kExp = 34210;  // the items that stand for them

    void show() {
        const auto& cards = getControl("Row_QiYuan").children();
        // Ends with the shorter of the two, so 3 wishes on 2 cards would fill 2.
        for (int i = 0; i < welfare_.prayData.list_size() && i < static_cast<int>(cards.size()); ++i)
            showWish(*cards[static_cast<size_t>(i)], welfare_.prayData.list(i));
    }

    void showWish(Node& card, const msg::Wish& wish) {
        const bool isCoins = wish.type() == WelfareController::Coins;
        // A coin_time 600 seconds ahead gives a wait of 600, and one already past gives 0 or less,
        // which is free. Without a coin_time the wait is 0 as well, so isFree has to ask for the
        // field again.
        const int64_t wait = isCoins && welfare_.prayData.has_coin_time() ? welfare_.prayData.coin_time() - GM::getCurServerTime() : 0;
        const bool isFree = isCoins && welfare_.prayData.has_coin_time() && wait <= 0;
        // The coins come from the server's data, whereas the experience is worked out here from
        // the role's current level.
        const int64_t won = isCoins ? welfare_.prayData.coin() : WelfareController::wishExp(RoleController::getInstance().roleBaseVo.lev);
        getControl<Image>(card, "Image_TuBiao").setPicture(ResPathManager::getItemImageByBid(isCoins ? kCoins : kExp));
        setText(card, "Text_Ming", isCoins ? "祈求铜钱" : "祈求经验");
        setText(card, "Text_HuoDe", fmt::format("可得{}{}", getShortNum2(won), isCoins ? "铜钱" : "经验"));
        setText(card, "Text_CiShu", fmt::format("今日还可祈愿{}次", wish.left()));
        setText(card, "Text_MianFei", wait > 0 ? TimeUtils::sec2HourMinSec(wait) + "后免费" : "");
        auto& button = getControl<Button>(card, "Button_QiYuan");
        button.setEnabled(wish.left() > 0);
        setText(button, "Text_QiYuan", isFree ? "免费祈愿" : "祈愿");
        getControl(button, "Price").setVisible(!isFree);
        showPrice(getControl(button, "Price"), "gold", wish.gold());
        GM::updateRedPoint(&button, isFree);
        // The type is copied because wish refers into prayData, which may have been replaced by
        // the time of the press.
        setControlTouch(button, [this, type = wish.type()] { ask_([&] { welfare_.c12527(type); }); });
    }

    WelfareController& welfare_ = WelfareController::getInstance();
    const AskOnce ask_{*this};
};

WINDOW("welfare.WelfarePray", WelfarePray)
