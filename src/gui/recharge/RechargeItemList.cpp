// Gold in several amounts, and the gifts of the day.
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/SDKInterface.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/RechargeController.h"

// Sells gold tiers, the day's gifts and the bind gold gift. Each of the three sections has its own
// method that redraws it from the controller's data, run once at the start and again on its event;
// the bind gift is also redrawn every second for its countdown. Purchases from all three go
// through pay(), where isOrdering_ holds back a second order, while a bind gift already earned is
// requested from the server by touchBindGift().
class RechargeItemList final : public UIer {
public:
    RechargeItemList() : UIer("ChongZhiXiTong.ChongZhi"), tier_(takeRow("Btn_Dang")), gift_(takeRow("Panel_LiBaoHang")) {
        setControlTouch("Button_BangYuan", &RechargeItemList::touchBindGift);
        showTiers();
        showDayGifts();
        showBindGift();
        every(1, [this](double) { showBindGift(); });  // a new day brings the next one
        on(EVENT_RECHARGE_LIST, &RechargeItemList::showTiers);
        on(EVENT_RECHARGE_DAY_GIFT_INIT, &RechargeItemList::showDayGifts);
        on(EVENT_RECHARGE_GOLDBING_GIFT, &RechargeItemList::showBindGift);
        recharge_.opened(GameConfig::DailyRedIds::GoldBindGift);
    }

private:
    static constexpr int kUi = 303;

    // rebate: what the payment is for, 0 for gold. A second tap, before the pay screen has come, is no second order.
    void pay(int rmb, int rebate = 0) {
        // exchange() returns the old value and sets the flag in one step, so the first call passes
        // and later ones return until the flag is cleared.
        if (std::exchange(isOrdering_, true)) return;
        // The page may be closed before the SDK calls back, so the callback holds it weakly and
        // checks it. Even then the flag falls only after a further kLook, not at once.
        SDKInterface::callPay({.count = static_cast<double>(rmb), .ext = std::to_string(rebate)}, [page = Weak<RechargeItemList>(this)] {
            if (page) page->after(AskOnce::kLook, [page] { page->isOrdering_ = false; });
        });
    }

    void showTiers() {
        Node& grid = getControl("Grid_Dang");
        grid.removeChildren();
        for (const msg::RechargeTier& tier : recharge_._rechargeList) {
            Node& tile = *grid.add(tier_->clone());
            getControl<Image>(tile, "Image_TuBiao").setPicture("UIImages/" + tier.icon() + ".png");
            setText(tile, "Text_YuanBao", fmt::format("{}元宝", tier.gold()));
            setText(tile, "Text_JiaGe", fmt::format("¥ {}", tier.rmb()));
            // The mark needs both a bonus and an amount that is not yet in _gold.
            getControl(tile, "Image_ShouChong").setVisible(tier.gift_gold() > 0 && !recharge_._gold.contains(tier.gold()));
            setText(tile, "Text_ShouChong", fmt::format("首次加赠{}", tier.gift_gold()));
            // rmb is copied because tier is only a reference into the list, while the tile stays
            // after the loop.
            setControlTouch(tile, [this, rmb = tier.rmb()] { pay(rmb); });
        }
    }

    void showDayGifts() {
        getControl("Panel_LiBao").setVisible(!recharge_._giftList.empty());
        getControl<ListView>("ListView_LiBao").fill(*gift_, recharge_._giftList, [this](Node& row, const auto& entry) {
            const msg::DayGift& gift = entry.second;
            const int left = gift.max_num() - recharge_._giftGet[gift.type()];
            RewardIcons::in(row, "Slot_JiangLi{}", Reward::list(gift.items()), kUi);
            setText(row, "Text_CiShu", left > 0 ? fmt::format("剩余{}次", left) : "已购完");
            auto& button = getControl<Button>(row, "Button_GouMai");
            button.setTitle(fmt::format("¥{}", gift.rmb()));
            button.setEnabled(left > 0);
            setControlTouch(button, [this, rmb = gift.rmb(), type = gift.type()] { pay(rmb, type); });
        });
    }

    // --- The gift for one larger recharge

    void showBindGift() {
        const msg::s13613& gift = recharge_.goldBindGift;
        setText("Text_TiaoJian", fmt::format("单笔充值满{}元即可领取", gift.data().rmb()));
        std::vector<Reward> rewards = Reward::list(gift.data().items());
        // The bind gold goes in front, so it comes before the items in the slots.
        rewards.insert(
            rewards.begin(), {.bid = GameConfig::MoneyCodeMap(GameConfig::MoneyCodeMap("gold_bind")).itemBid, .num = gift.data().gold()});
        RewardIcons::in(*this, "Slot_BangYuan{}", rewards, kUi);
        auto& button = getControl<Button>("Button_BangYuan");
        button.setTitle(gift.is_take() ? "已领取" : gift.status() ? "领  取" : fmt::format("充值¥{}", gift.data().rmb()));
        // Before the gift is earned the button must stay usable, since the tap then starts the
        // payment.
        button.setEnabled(!gift.is_take());
        GM::updateRedPoint(&button, gift.status() && !gift.is_take());
        // timeout() is a moment in server time. Once it is reached left is 0 or less and the panel
        // disappears.
        const int64_t left = recharge_.goldBindGift.timeout() - GM::getCurServerTime();
        getControl("Panel_BangYuan").setVisible(left > 0);
        setText("Text_ShiJian", TimeUtils::sec2HourMinSec(left));
    }

    void touchBindGift() {
        if (recharge_.goldBindGift.status()) recharge_.c13613(1);
        else pay(recharge_.goldBindGift.data().rmb());
    }

    RechargeController& recharge_ = RechargeController::getInstance();
    const std::unique_ptr<Node> tier_, gift_;
    bool isOrdering_ = false;
};

WINDOW("recharge.RechargeItemList", RechargeItemList)
