/*
 * Holds the own role's VIP state and handles what depends on it: free flying, the offer to renew
 * and the purchase of dungeon runs. s10945 replaces the whole of _data, s10946 changes single
 * fields; both bring a new level to RoleController through checkVipLvChange. An expired VIP keeps
 * its stored level, so benefits have to be asked for with getRoleVipLev, which then returns 0.
 */
#include "ctrl/role/VipController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/role/PayHooks.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/world/SceneController.h"
#include "vip.pb.h"

namespace {

constexpr int kVipTip = 24, kVipLevUp = 509, kVipRenewal = 423, kRecharge = 303, kVipTab = 4, kExpiredNotice = 30310;

}  // namespace

VipController::VipController() {
    on(&VipController::s10945);
    on(&VipController::s10946);
    on(EVENT_SCENE_MODE_CHANGE, [this] {
        // Makes up for an offer that was held back outside a normal scene; the check itself
        // decides whether this scene will do.
        if (openRenewalTips_) checkOpenVipRenewalTips();
    });
    Hooks::isVipExpire.provide(*this, [this] { return isVipExpire(); });
    Hooks::isVipExperience.provide(*this, [this] { return isVipExperience(); });
}

int VipController::getRoleVipLev() const { return isVipExpire() ? 0 : RoleController::getInstance().roleBaseVo.vip_lv; }

bool VipController::checkIsFlyFree() const { return GetConfig("vip")["data"][getRoleVipLev()]["freeFly"].toInt() == 1; }

// On true the caller flies by itself. On false it must not: `fly` is called here once the purchase
// is agreed to, or not at all.
bool VipController::canFly(const std::function<void()>& fly) const {
    constexpr int kFlyingShoes = 33100;
    constexpr const char* kPurchase = "flyShoes";
    if (checkIsFlyFree() || Hooks::bagItemNum(kFlyingShoes)) return true;
    if (!Hooks::isQuickBuyTips(kPurchase)) Message::showMsg(Language::get("hangup", 9));
    // `fly` is captured by copy, since the player may answer after this method has returned and
    // the caller's function is gone.
    GM::quickBuyCheck(kPurchase, kFlyingShoes, 1, [fly] {
        ShopController::getInstance().buy(
            QuickBuyConfig::getIdByBidAndSource(kFlyingShoes, GameConfig::GoodsSource::Shop)["id"].toInt(), 1, true);
        fly();  // the server sees to the purchase first
    });
    return false;
}

void VipController::s10945(const msg::s10945& d) {
    // The old state is kept for the comparisons below, which need both sides of the change.
    const Data before = std::exchange(_data, {.vipExp = d.exp(), .vipLv = d.vip_lv(), .vipState = d.status(), .vipTime = d.timeout()});
    // Only a push that moves the end further out counts as added time. A plain answer also raises
    // it from the initial 0, but nothing was gained then.
    if (d.is_push() == 1 && _data.vipTime > before.vipTime) {
        NewTipsManager::getInstance().removeTips(kVipTip);
        EventManager::dispatch(EVENT_ROLE_VIP_TIME_ADD);
    }
    checkVipLvChange();
    // Going from none or a trial to Active is an opening; going from Expired to Active is not. It
    // follows checkVipLvChange, so listeners find the new level in place.
    if ((before.vipState == None || before.vipState == Experience) && _data.vipState == Active) EventManager::dispatch(EVENT_ROLE_VIP_OPEN);
    EventManager::dispatch(EVENT_VIP_INFO_UPDATE);
}

void VipController::s10946(const msg::s10946& d) {
    enum Key { Exp = 1, Level, Status };
    // Has to be read before the loop, because checkVipLvChange overwrites vip_lv. A rise from 3 to
    // 5 opens the window with 3 and 5; a fall changes the level without a window.
    const int before = RoleController::getInstance().roleBaseVo.vip_lv;
    for (const msg::VipChange& change : d.list()) {
        const int value = static_cast<int>(change.val());
        if (change.key() == Exp) _data.vipExp = change.val();
        if (change.key() == Level) {
            _data.vipLv = value;
            if (value != before) checkVipLvChange();
            if (value > before) UIManager::loadUILayer(kVipLevUp, before, value);
        }
        if (change.key() == Status) {
            _data.vipState = value;
            checkOpenVipRenewalTips();
        }
    }
    EventManager::dispatch(EVENT_VIP_INFO_UPDATE);
}

void VipController::checkVipLvChange() {
    RoleController& own = RoleController::getInstance();
    // Stores the level and compares it in one step, so the event comes only with a real change.
    // The figure is updated each time, if there is one.
    if (std::exchange(own.roleBaseVo.vip_lv, _data.vipLv) != _data.vipLv) EventManager::dispatch(EVENT_ROLE_VIP_CHANGE, _data.vipLv);
    if (own.role) own.role->updateVip(_data.vipLv);
}

void VipController::checkOpenVipRenewalTips() {
    if (!isVipExpire()) return;
    // Only the figure drops to 0 here; the level in roleBaseVo stays.
    if (const auto& figure = RoleController::getInstance().role) figure->updateVip(0);
    // Remembers the offer if the scene is not a normal one, and clears the flag when the window
    // opens now.
    openRenewalTips_ = !SceneController::getInstance().isInNormalScene();
    if (!openRenewalTips_) UIManager::loadUILayer(kVipRenewal);
}

// Finds the band of the role's level and the next better one, then compares them with the runs
// bought today. The outcome is a notice, the way to recharge, the purchase panel, or nothing while
// the bought runs are unknown.
void VipController::openVipTimesTips(int kind, int key) {
    const auto noMore = [] { Message::showMsg(Language::get("dungeontips", 14)); };
    const Value& row = GetConfig("dungBox")["buyCnt"][kind][key];
    if (!row) return noMore();

    struct Band {
        int lev = 0, most = 0;
    } now, next;
    // With bands {0, 3, 1}, {4, 6, 2} and {7, 10, 4}, level 5 gives now = {4, 2} and next = {7,
    // 4}. If no band fits, now stays at 0 and 0.
    for (const Value& band : row["vip"].items())  // lowest level, highest level, runs
        if (const int lev = getRoleVipLev(); band.at(0).toInt() <= lev && lev <= band.at(1).toInt()) {
            now = {band.at(0).toInt(), band.at(2).toInt()};
            break;
        }
    // In the top band the loop below finds nothing, and next.most == now.most then says that a
    // higher level gives no more.
    next = now;
    // Stops at the first higher band, so the rows must be in ascending order for it to be the
    // nearest.
    for (const Value& band : row["vip"].items())
        if (band.at(0).toInt() > now.lev) {
            next = {band.at(0).toInt(), band.at(2).toInt()};
            break;
        }

    const auto* runs = DungeonRuns::get();
    const auto bought = runs ? runs->bought(kind, key) : std::nullopt;
    if (!bought) return;
    if (isVipExpire()) {
        SysDialogNewBox::show({.msgId = kExpiredNotice, .callback = [] { UIManager::loadUILayer(kRecharge, Tag{kVipTab}); }});
        return;
    }
    const int left = now.most - *bought;
    // With 2 of 2 bought but 4 at the next level, the panel still opens to show what that level
    // would give. Only without such a gain is the matter closed.
    if (now.most > 0 && next.most == now.most && left == 0) return noMore();
    const auto buy = [kind, key] {
        // The service is looked up again at the time of purchase, as it may be gone by then;
        // nothing happens in that case.
        if (auto* known = DungeonRuns::get()) known->buy(kind, key);
    };
    UIManager::addTipLayer(UIer::create("vip.VipTimesBuyTips",
        Args(VipTimesOffer{.str = row["desc"].text(),
            .gold = row["gold"].toInt(),
            .curTimes = left,
            .curMax = now.most,
            .nextMax = next.most,
            .nextLev = next.lev,
            .buy = buy})));
}

void VipController::c10945() { Neter::send<msg::c10945>(); }
void VipController::c10947(int cardId) {
    Neter::send<msg::c10947>([&](auto& r) { r.set_card_id(cardId); });
}

CONTROLLER(VipController)
OPENING(VipController, c10945)
