/*
 * Shows one package and lets the player claim it. The state is read from the shared RechargeGift
 * on every redraw, so the message handlers only settle the pending claim and call show again.
 */
#include "gui/activity/GiftPage.h"

#include <algorithm>

#include "chat.pb.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"

GiftPage::GiftPage(std::string_view layout, int activity, RechargeGift& gift) : ActivityPage(layout, activity), gift_(gift) {
    constexpr int kRecharge = 303;
    setControlTouch("Button_ChongZhi", [] { UIManager::loadUILayer(kRecharge); });
    setControlTouch("Button_LingQu", [this] { ask_([this] { gift_.c12514(); }); });
    on([this](const msg::s12512&) { show(); });
    on([this](const msg::s12514&) {
        ask_.answered();
        show();
    });
    on([this](const msg::s11000&) { ask_.answered(); });  // why not
    gift_.actRechargeRedpoint();
    show();
}

void GiftPage::show() {
    const auto& gift = gift_._rechargeReward;
    if (gift) {  // a few stand in the middle, many scroll
        constexpr size_t kMost = 9;
        constexpr float kGap = 12;
        auto& list = getControl("ListView_ZhanShiDaoJu");
        const auto icons = RewardIcons::in(list, Reward::list(gift->items()), kHub);
        // Wide enough for one to nine icons without a gap after the last: three take 3 *
        // (ItemWidth + 12) - 12.
        list.setWidth(static_cast<float>(std::clamp<size_t>(icons.size(), 1, kMost)) * (GameConfig::ItemWidth + kGap) - kGap);
    }
    const int status = gift ? gift->status() : 0;
    auto& claim = getControl<Button>("Button_LingQu");
    claim.setTitle(Language::get("rechargeAct", status == RechargeGift::Claimed ? 3 : 11));
    // Only a claimed package disables the button. With another status a tap still sends the
    // request, and a refusal settles ask_ through s11000.
    claim.setEnabled(status != RechargeGift::Claimed);
    GM::setbtnGetEffect(&claim, status == RechargeGift::Due, 9107);
}
