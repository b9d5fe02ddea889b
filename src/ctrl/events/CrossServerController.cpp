/*
 * Runs the events shared between servers: flower rank, group buy, panic buy and cloud shop. Each
 * answer is stored, later ones alter the stored copy, and events tell the windows to read it
 * again. The schedule in ActivityController decides which icons are shown, while stored answers
 * add the end times of the flower rank and the cloud shop, so both kinds of news lead to
 * showIcons(). Group buy claims depend on the order of answers, and the cloud shop also runs a
 * timer for its red dot.
 */
#include "ctrl/events/CrossServerController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/ActivityController.h"
#include "login.pb.h"

using namespace GameConfig;

namespace {

enum RedDot { kGroupBuy = 175, kPanicBuy = 176, kCloudShop = 199 };
constexpr int kHour = 3600;
// showIcons() creates the icon under this name and the s14168 handler looks it up by the same one.
constexpr const char* kCloudIcon = "BtnKFYunGou";

int64_t timeLeft(int activity) { return ActivityController::getInstance().getActivityTime(activity); }
void showDot(RedDot dot, bool isOn) { EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {dot, isOn}); }

// Returns a pointer into the list itself, so that the handlers change the stored offer and not a
// copy; null for an unknown group. Replacing the list ends its validity.
template <class Offers> auto* offerOf(Offers& offers, int groupId) {
    const auto found = std::ranges::find_if(offers, [groupId](const auto& offer) { return offer.agroup_id() == groupId; });
    return found == offers.end() ? nullptr : &*found;
}

}  // namespace

// Every type other than Gold and BoundGold counts as bound coins.
int CrossServerController::currencyOf(int type) {
    return MoneyCodeMap(type == Gold ? "gold" : type == BoundGold ? "gold_bind" : "coin_bind");
}

const Value& CrossServerController::showOf(int groupId) { return GetConfig("crossServer")["groupBuyShow"][groupId]; }

CrossServerController::CrossServerController() {
    on([this](const msg::s11820& d) {
        _flowerRank = d;
        showIcons(false);
    });
    on([this](const msg::s11821& d) { _flowerReward = d; });
    followGroupBuy();
    on([this](const msg::s14108& d) {
        _panicBuyData = d;
        EventManager::dispatch(EVENT_CROSS_SERVER_PANIC_UPDATE);
    });
    on([this](const msg::s14109& d) {
        msg::PanicBuyOffer* offer = offerOf(*_panicBuyData.mutable_kf_qianggou_infos_now(), d.agroup_id());
        if (d.code() != 1 || !offer) return;
        // The answer brings no new total of gold spent, so the price is added here: 100 spent and
        // a price of 30 make 130. Other currencies do not count. The stock below is set to the
        // server's numbers.
        if (offer->type() == Gold) _panicBuyData.set_gold_consume(_panicBuyData.gold_consume() + offer->price());
        offer->set_remanent(d.remanent());
        offer->set_sell_num_rest(d.sell_num_rest());
        EventManager::dispatch(EVENT_CROSS_SERVER_PANIC_BUY, d);
    });
    followCloudShop();

    on(EVNET_ACTIVITY_ICON, [this] {
        showIcons(true);
        if (timeLeft(ActivityIconId::panicBuy) > 0) showDot(kPanicBuy, !std::exchange(isPanicBuyKnown_, true));
    });
    on(EVENT_FUNCTION_OPEN_INIT, [this] { showIcons(false); });  // the icons that were asked for before are there now
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        if (timeLeft(ActivityIconId::flowerRank) <= 0) c11820();  // while it runs, the schedule asks
    });
}

// Safe to repeat, as each call builds the icons anew from stored data. `isNews` is true only when
// the schedule changed; answers that merely fill in an end time pass false.
void CrossServerController::showIcons(bool isNews) {
    const int64_t now = GM::getCurServerTime();
    const auto sale = [=](std::string_view button, int activity) {
        const int64_t left = timeLeft(activity);
        EventIcon icon{.button = button, .isShown = left > 0, .sparkles = true, .isNews = isNews, .color = GREEN, .overColor = RED};
        // timeLeft() is the end less the server's time, so adding `now` gives the end back: 5000 -
        // 4000 = 1000 left, and 4000 + 1000 = 5000. An activity only announced gets neither end
        // nor text.
        if (ActivityController::getInstance().getActivityState(activity) == ActivityController::Running)
            icon.end = now + left, icon.over = Language::get("corssServer", 4);
        icon.show();
    };
    sale("BtnKFTuanGou", ActivityIconId::groupBuy);
    sale("BtnKFQiangGou", ActivityIconId::panicBuy);

    // 2 and 3 differ from ActivityController::Status, where they are Announced and Running, so
    // compare `contest` with these names only.
    enum Contest { On = 1, Ended, Announced };  // what the schedule's status means for the flower rank
    const int contest = ActivityController::getInstance().getActivityState(ActivityIconId::flowerRank);
    EventIcon rank{.button = "BtnKFXianHuaBang", .isShown = timeLeft(ActivityIconId::flowerRank) > 0, .color = GREEN, .overColor = RED};
    // The end comes from s11820, not from the schedule. Until that answer is there a running
    // contest shows no end; its handler then calls showIcons() again.
    if (contest == On && _flowerRank) rank.end = _flowerRank->end_sec();
    if (rank.end || contest == Ended) rank.over = Language::get("corssServer", 4);
    if (contest == Announced) rank.over = Language::get("corssServer", 5);
    rank.show();

    // Without an s14165 answer the icon has no end and no text; that handler draws it again.
    EventIcon{.button = kCloudIcon,
        .isShown = timeLeft(ActivityIconId::crossCloudShop) > 0,
        .sparkles = true,
        .isNews = isNews,
        .end = _cloudShop ? _cloudShop->end_ts() : 0,
        .over = _cloudShop ? Language::get("rechargeAct", 32) : ""}
        .show();
}

// --- Group buy

void CrossServerController::followGroupBuy() {
    on([this](const msg::s14105& d) {
        _groupBuyData = d;
        EventManager::dispatch(EVENT_CROSS_SERVER_GROUP_BUY_UPDATE);
        if (timeLeft(ActivityIconId::groupBuy) > 0) checkGroupRedPoint();
    });
    on([this](const msg::s14106& d) {
        msg::GroupBuyOffer* offer = offerOf(*_groupBuyData.mutable_kf_tuangou_infos(), d.agroup_id());
        if (d.code() != 1 || !offer) return;
        if (offer->type() == Gold) _groupBuyData.set_gold_consume(_groupBuyData.gold_consume() + offer->price());
        offer->set_remanent(d.remanent());
        offer->set_buy_num_total(d.buy_num_total());
        EventManager::dispatch(EVENT_CROSS_SERVER_GROUP_BUY, d);
        checkGroupRedPoint();
    });
    on([this](const msg::s14107& d) {  // which claim it answers, only the order tells
        if (claims_.empty()) return;
        // Every answer uses up one claim, failed or not, so this must come before the checks
        // below. With claims for 10 and 20 waiting, a refusal of the first removes 10, and the
        // next answer rightly marks 20.
        const Claim claim = claims_.front();
        claims_.pop_front();
        msg::GroupBuyOffer* offer = offerOf(*_groupBuyData.mutable_kf_tuangou_infos(), claim.groupId);
        if (d.code() != 1 || !offer) return;
        // Within an offer a reward is known by the number of purchases it asks for.
        for (msg::GroupBuyReward& reward : *offer->mutable_kf_tuangou_rewards())
            if (reward.buy_num_cnt() == claim.count) reward.set_take_status(1);
        EventManager::dispatch(EVENT_CROSS_SERVER_REWARD_GET);
        checkGroupRedPoint();
    });
    on([this](const msg::s10102&) { claims_.clear(); });  // a new connection: what was under way on the former one stays unanswered
}

// Lights the dot if any offer has a reward that is reached and not taken: with 120 bought in total
// and rewards at 50 (taken), 100 and 200, the one at 100 is due. Without offers the dot goes out.
void CrossServerController::checkGroupRedPoint() {
    showDot(kGroupBuy, std::ranges::any_of(_groupBuyData.kf_tuangou_infos(), [](const msg::GroupBuyOffer& offer) {
        return std::ranges::any_of(offer.kf_tuangou_rewards(),
            [&offer](const msg::GroupBuyReward& reward) { return !reward.take_status() && reward.buy_num_cnt() <= offer.buy_num_total(); });
    }));
}

// --- Cloud shop

void CrossServerController::followCloudShop() {
    on([this](const msg::s14165& d) {
        // Must be stored first: showIcons() reads the end from it, and awaitNoLimit() uses it
        // without a check.
        _cloudShop = d;
        EventManager::dispatch(EVENT_CROSS_SERVER_CLOUD_SHOP_INFO);
        showIcons(false);
        awaitNoLimit();
    });
    on([this](const msg::s14166& d) {
        // Replaces the former records; getRewardPlayerList() finds the winners in them.
        awards_ = {d.award_record().begin(), d.award_record().end()};
        EventManager::dispatch(EVENT_CROSS_SERVER_CLOUD_SHOP_GET_REWARD);
    });
    // Success changes nothing here: the new counts arrive with s14168.
    on([](const msg::s14167& d) {
        if (!d.code()) Message::showMsg(d.msg());
    });
    on([this](const msg::s14168& d) {
        enum Refresh { Counts, News };
        // An award only lights the dot; the rest of such a message is not read.
        if (d.is_award()) return showDot(kCloudShop, true);
        // The menu may not exist yet, so it is tested before the icon is looked up. News goes no
        // further than this sparkle, as the next check lets only Counts through.
        if (Node* icon = d.refresh_type() == News && IconMenu::get() ? IconMenu::get()->getIconByName(kCloudIcon) : nullptr)
            EventIcon::sparkle(*icon);
        if (d.refresh_type() != Counts || !_cloudShop) return;
        for (const msg::CloudChange& change : d.award_struct())
            for (msg::CloudPrize& prize : *_cloudShop->mutable_award_struct()) {
                // A prize is matched by id and pool together. The values that follow are totals
                // and overwrite the old ones; prizes the message does not name stay as they are.
                if (prize.id() != change.id() || prize.type() != change.buy_type()) continue;
                prize.set_status(change.status());
                prize.set_world_buy_num(change.world_buy_num());
                prize.set_buy_num(change.buy_num());
            }
        *_cloudShop->mutable_buy_records() = d.buy_records();
        EventManager::dispatch(EVENT_CROSS_SERVER_CLOUD_SHOP_RECORD);
        EventManager::dispatch(EVENT_CROSS_SERVER_CLOUD_SHOP_REFRESH);
    });
}

// Once in each period the dot tells that everybody may buy more.
void CrossServerController::awaitNoLimit() {
    const int64_t end = _cloudShop->end_ts();
    // Each s14165 answer comes through here, so the former timer must go, or several would run at
    // once.
    TimerTool::remove(noLimit_);
    if (!end || !_cloudShop->no_limit_hours() || end == toldPeriod_) return;
    // With the end at 100000 and 2 hours without limit, the limit falls at 100000 - 7200 = 92800;
    // at 90000 that is 2800 seconds away. If the moment has passed, the wait is negative and
    // becomes 1, so the dot still lights.
    const int64_t wait = end - _cloudShop->no_limit_hours() * kHour - GM::getCurServerTime();
    noLimit_ = after(static_cast<double>(std::max<int64_t>(wait, 1)), [this, end] {
        // The end time stands for the period. Later answers with the same end start no timer,
        // while a new period has another end and is told again.
        toldPeriod_ = end;
        showDot(kCloudShop, true);
    });
}

// Turns false at the moment awaitNoLimit() waits for: with 2 hours, 7201 seconds left are limited
// and 7200 are not. Without data nothing is limited.
bool CrossServerController::isLimited() const {
    return _cloudShop && _cloudShop->end_ts() - GM::getCurServerTime() > _cloudShop->no_limit_hours() * kHour;
}

// The prizes are copies, so a later s14168 does not reach them; call again after the refresh
// event.
std::vector<msg::CloudPrize> CrossServerController::getBuyItemList(int pool) const {
    std::vector<msg::CloudPrize> prizes;
    if (_cloudShop)
        std::ranges::copy_if(
            _cloudShop->award_struct(), std::back_inserter(prizes), [pool](const msg::CloudPrize& prize) { return prize.type() == pool; });
    return prizes;
}

int CrossServerController::awardShares(const msg::CloudPrize& prize) const {
    // Also keeps the division below from a divisor of zero.
    if (!_cloudShop || _cloudShop->all_buy_num() <= 0 || prize.world_buy_num() <= 0) return 0;
    // The prize's part of all purchases, times its number of awards. The cast comes first so that
    // the product is not cut or overflown as an integer.
    const double share = static_cast<double>(prize.world_buy_num()) * prize.award_num() / _cloudShop->all_buy_num();
    // Rounds to the nearest whole, but a prize somebody bought gets at least 1: 25 * 10 / 100 =
    // 2.5 gives 3, 14 * 10 / 100 = 1.4 gives 1, and 1 * 10 / 100 = 0.1 gives 1 too.
    return share > 0 && share < 1 ? 1 : static_cast<int>(share + 0.5);
}

// Lists the awards of a pool, those with winners first. A prize with status 0 takes its records
// from awards_, matched by item, so it adds none until s14166 has come; any other prize adds
// entries that carry the item but no winner.
std::vector<msg::CloudAward> CrossServerController::getRewardPlayerList(int pool) const {
    std::vector<msg::CloudAward> won, open;
    for (const msg::CloudPrize& prize : getBuyItemList(pool)) {
        if (!prize.status())
            std::ranges::copy_if(awards_, std::back_inserter(won),
                [&prize](const msg::CloudAward& award) { return award.items().bid() == prize.items().bid(); });
        else {
            msg::CloudAward share;
            *share.mutable_items() = prize.items();
            // One entry for each share: if awardShares() gives 3, the item appears three times.
            open.insert(open.end(), static_cast<size_t>(awardShares(prize)), share);
        }
    }
    won.insert(won.end(), open.begin(), open.end());
    return won;
}

// --- Requests

void CrossServerController::c11820() { Neter::send<msg::c11820>(); }
void CrossServerController::c11821() { Neter::send<msg::c11821>(); }
void CrossServerController::c11822() { Neter::send<msg::c11822>(); }
void CrossServerController::c14105() { Neter::send<msg::c14105>(); }
void CrossServerController::c14106(int groupId) {
    Neter::send<msg::c14106>([&](auto& r) { r.set_agroup_id(groupId); });
}
void CrossServerController::c14107(int groupId, int count) {
    // s14107 does not say what it answers, so the claim is queued in the order of sending. A
    // c14107 sent without this entry would shift all later answers to the wrong claim.
    claims_.push_back({groupId, count});
    Neter::send<msg::c14107>([&](auto& r) { r.set_agroup_id(groupId), r.set_buy_num_cnt(count); });
}
void CrossServerController::c14108() { Neter::send<msg::c14108>(); }
void CrossServerController::c14109(int groupId) {
    Neter::send<msg::c14109>([&](auto& r) { r.set_agroup_id(groupId); });
}
void CrossServerController::c14165() { Neter::send<msg::c14165>(); }
void CrossServerController::c14166(int pool) {
    Neter::send<msg::c14166>([&](auto& r) { r.set_buy_type(pool); });
}
void CrossServerController::c14167(int id) {
    Neter::send<msg::c14167>([&](auto& r) { r.set_id(id); });
}
void CrossServerController::c14168() { Neter::send<msg::c14168>(); }

// The flower rank has two ACTIVITY lines below because it needs two answers, the rank and its
// rewards; the schedule keeps both requests under the one id and runs each.
CONTROLLER(CrossServerController)

ACTIVITY(ActivityIconId::flowerRank, CrossServerController, c11820)
ACTIVITY(ActivityIconId::flowerRank, CrossServerController, c11821)
ACTIVITY(ActivityIconId::groupBuy, CrossServerController, c14105)
ACTIVITY(ActivityIconId::panicBuy, CrossServerController, c14108)
ACTIVITY(ActivityIconId::crossCloudShop, CrossServerController, c14165)
