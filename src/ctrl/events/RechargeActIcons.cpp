// When the tabs of the hub have red dots, and the icons of activities on the main screen.
#include "core/config/ObjectsConfig.h"
#include "core/pop/EventIcon.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

namespace {

// These two dots belong to activities that have no row in kTabs, so setRed cannot reach them. The
// code sends their events itself and does its own test of the time left.
constexpr int kEggsRed = 180, kCloudShopRed = 163;

// Of each tab of the hub, from 1 on: its activity, and the red dot of its entry on the main screen.
const struct {
    // The position in the array is the tab's number, so the empty rows keep the places of numbers
    // without an entry, and removing one would shift the tabs after it. Row 9, for instance, is
    // rechargeReward with the dot 152, which setRed(9, ...) relies on.
    int activity, redTip;
} kTabs[] = {
    {},
    {ActivityIconId::dailyRechargeTotal, 144},
    {ActivityIconId::dailyConsumeTotal, 145},
    {ActivityIconId::dailyRechargeOnce, 146},
    {ActivityIconId::festivalBoss, 155},
    {ActivityIconId::dailySeven, 148},
    {ActivityIconId::dailyTree, 149},
    {},
    {ActivityIconId::fireWork, 157},
    {ActivityIconId::rechargeReward, 152},
    {ActivityIconId::doubleExp, 158},
    {ActivityIconId::allHappy, 160},
    {},
    {ActivityIconId::shopLimit, 159},
    {},
    {},
    {},
    {ActivityIconId::dailyRedPack, 161},
    {},
    {ActivityIconId::dailyExchange, 164},
    {ActivityIconId::dailyLanternRiddleShow, 167},
    {ActivityIconId::dailyDropDouble, 171},
    {ActivityIconId::dailyDungDouble, 172},
    {ActivityIconId::onlyYou, 189},
    {ActivityIconId::dailyMarry, 190},
    {ActivityIconId::dailyDonate, 191},
};

int64_t timeLeft(int activity) { return ActivityController::getInstance().getActivityTime(activity); }
// True until the day's first opening is marked for that id, as far as SetController tells. The ids
// are DailyRedIds, not tab numbers.
bool isNewToday(int dailyRed) { return SetController::getInstance().isDailyFirstOpen(dailyRed); }
// A cost without an item id never counts as held, so an unset cost lights nothing. Having exactly
// the amount is enough: 5 in the bag for a cost of 5.
bool holds(const msg::ItemCost& cost) {
    return cost.bid() && RoleBagController::getInstance().getBagItemNumByBid(cost.bid()) >= cost.num();
}

}  // namespace

// --- Red dots

void RechargeActController::setRed(int tab, bool state) {
    // The wish for a dot is stored only while the activity has time left. Callers may therefore
    // pass true without asking whether it still runs.
    redPointInfo[tab] = state && timeLeft(kTabs[tab].activity) > 0;
    // Sends the stored value, not the argument, so a late call for an activity that is over puts
    // the dot out on the main screen too.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kTabs[tab].redTip, redPointInfo[tab]});
}

void RechargeActController::tellOfNews(int tab) {
    // The begin time identifies a run. With 1000 stored, another message of the same run finds
    // 1000 again and leaves the dot as it is; a run that begins at 2000 differs and lights it once
    // more. A tab not seen before starts from 0.
    const int64_t begin = ActivityController::getInstance().getActivityBeginTime(kTabs[tab].activity);
    if (std::exchange(told_[tab], begin) != begin) setRed(tab, true);
}

void RechargeActController::putOutEnded(const std::vector<ActivityIcon>& changed) {
    // Asking again with true lets setRed test the time left: a lit dot stays only if its activity
    // still runs. Dots that are out are skipped, so this lights none.
    for (int tab = 1; tab < static_cast<int>(redPointInfo.size()); ++tab)
        if (redPointInfo[tab]) setRed(tab, true);
    checkSmashEggRedPoint();
    const bool isOpen = timeLeft(ActivityIconId::dailycloudShop) > 0;  // new shares light its dot, the window puts it out
    // While the shop is open and not among the changed activities, nothing is sent. Otherwise each
    // change of some other activity would light the dot again after the window had put it out.
    if (!isOpen || std::ranges::find(changed, ActivityIconId::dailycloudShop, &ActivityIcon::id) != changed.end())
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kCloudShopRed, isOpen});
}

// These five dots depend on nothing but the day's first opening and the time left, so they can be
// worked out without any data from the server.
void RechargeActController::checkFirstOpenings() {
    checkLanternRiddleRed();
    checkDropDoubleRed();
    checkDungDoubleRed();
    checkOnlyYouRed();
    checkDailyMarryRed();
}
void RechargeActController::checkLanternRiddleRed() { setRed(20, isNewToday(DailyRedIds::DailyLanternRiddle)); }
void RechargeActController::checkDropDoubleRed() { setRed(21, isNewToday(DailyRedIds::DailyDropDouble)); }
void RechargeActController::checkDungDoubleRed() { setRed(22, isNewToday(DailyRedIds::DailyDungDouble)); }
void RechargeActController::checkOnlyYouRed() { setRed(23, isNewToday(DailyRedIds::DailyOnlyYou)); }
void RechargeActController::checkDailyMarryRed() { setRed(24, isNewToday(DailyRedIds::DailyMarry)); }

// Needs the boss list to be there: s13660 stores it before calling this, and s13662 returns early
// without it.
void RechargeActController::checkFestivalBossRed() {
    setRed(4, std::ranges::any_of(_festivalBoss->list(), [](const msg::FestivalBoss& boss) {
        // A boss that the table does not know gives no row and is passed over.
        const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(boss.mon_bid());
        // The boss counts when the role has at least its level and one or more of its points are
        // alive. A boss of level 60 with one living point lights the dot for level 60, not for
        // level 59.
        return row && row->lev <= RoleController::getInstance().roleBaseVo.lev &&
            std::ranges::find(boss.xy_list(), 1, &msg::BossPoint::is_alive) != boss.xy_list().end();
    }));
}

void RechargeActController::checkDailyTreeRed() {
    constexpr int kWater = 35008, kEnough = 5;
    // A reward is due only if the role's own count reaches the minimum and the common count
    // reaches an unclaimed goal. With a minimum of 3, a common count of 50 and an open goal of 50,
    // an own count of 2 gives nothing and 3 lights the dot.
    const bool isDue = dailyTreeTimesOwn >= dailyTreeMinTimes && std::ranges::any_of(dailyTreeList, [this](const msg::TimesReward& row) {
        return row.times() <= dailyTreeTimes && !dailyTreeGet.contains(row.times());
    });
    // Five of the item in the bag light the dot by themselves, whatever the state of the rewards.
    setRed(6, isDue || RoleBagController::getInstance().getBagItemNumByBid(kWater) >= kEnough);
}

// Without data from s12512 the dot goes out; with it, only status 1 lights it.
void RechargeActController::actRechargeRedpoint() { setRed(9, _rechargeReward && _rechargeReward->status() == 1); }

// Needs _allHappyInfo to be set, which the handlers see to before they call. With 120 points,
// goals of 50, 100 and 200, and 50 taken, the goal of 100 lights the dot.
void RechargeActController::checkAllHappyRed() {
    const auto& taken = _allHappyInfo->take_list();
    setRed(11, std::ranges::any_of(_allHappyInfo->reward(), [&](const msg::PointReward& row) {
        return row.point() <= _allHappyInfo->point() && std::ranges::find(taken, row.point()) == taken.end();
    }));
}

void RechargeActController::checkDailyShopLimitRed() {
    // Both must hold: the page was not opened today, and some goods are still below their maximum.
    // Goods are known by their gold price, and a price without an entry counts as bought 0 times.
    setRed(13, isNewToday(DailyRedIds::DailyShopLimit) && std::ranges::any_of(dailyShopList, [this](const msg::LimitedGoods& goods) {
        const auto bought = dailyShopGet.find(goods.gold());
        return (bought == dailyShopGet.end() ? 0 : bought->second) < goods.max_cnt();
    }));
}

void RechargeActController::checkTimeExchangeRed() {
    const int lev = RoleController::getInstance().roleBaseVo.lev;
    setRed(19, std::ranges::any_of(dailyExchangeList, [this, lev](const msg::ExchangeOffer& offer) {
        const auto made = dailyExchangeGet.find(offer.id());
        // A limit of 0 or less means unlimited, and an offer without an entry was not exchanged
        // yet. With a limit of 3, two exchanges leave one and three leave none.
        const bool isLeft = offer.limit_num() <= 0 || made == dailyExchangeGet.end() || made->second < offer.limit_num();
        // Both ends of the level range are included. The size is tested before cost_list(0) is
        // read, since an offer without costs has no first element.
        return isLeft && offer.lv_min() <= lev && lev <= offer.lv_max() && offer.cost_list_size() && holds(offer.cost_list(0));
    }));
}

void RechargeActController::checkDailyDonateRed() {
    // Any one of three reasons is enough: the day's first opening, the donation item in the bag,
    // or a goal of type 1 in the current group that is reached and not yet claimed.
    setRed(25,
        isNewToday(DailyRedIds::DailyDonate) || holds(donateItem) ||
            std::ranges::any_of(GetConfig("daily")["worldDonate"][donateGroupId].items(),
                [this](const Value& goal) { return goal["type"].toInt() == 1 && getDonateRewardState(goal["num"].toInt()) == 1; }));
}

void RechargeActController::checkSmashEggRedPoint() {
    // Status 1 is reached but unclaimed; 0 is not reached and 2 is claimed, and neither lights the
    // dot.
    const bool isDue = std::ranges::any_of(
        dailySmashRewardList, [this](const msg::EggReward& row) { return checkRewardCellStatus(row.cnt()) == 1; });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kEggsRed, isDue && timeLeft(ActivityIconId::smashEgg) > 0});
}

// --- Icons

void RechargeActController::showIcons(bool isNews) {
    // The riddle icon stays hidden below this level, even while the activity runs.
    constexpr int kRiddleLev = 100;
    const int64_t now = GM::getCurServerTime();
    // The server's time is read once, and each end is that moment plus the time left, so the icons
    // built here count down from the same clock.
    const auto icon = [=](std::string_view button, int activity) {
        const int64_t left = timeLeft(activity);
        return EventIcon{
            .button = button, .isShown = left > 0, .sparkles = isNews, .end = now + left, .over = Language::get("rechargeAct", 6)};
    };
    icon("BtnShuangBeiJingYan", ActivityIconId::dailyDoubleEXP).show();
    icon("BtnFuBenShuangBei", ActivityIconId::dailDoubleDungeon).show();
    // These two icons get no end time and no closing text, so they only appear, sparkle on news
    // and vanish.
    for (const auto& [button, activity] :
        {std::pair("BtnQIYuanChouJiang", ActivityIconId::actPrayDraw), {"BtnZaJinDan", ActivityIconId::smashEgg}})
        EventIcon{.button = button, .isShown = timeLeft(activity) > 0, .sparkles = isNews}.show();
    // Whether it shows depends on the schedule, but its countdown comes from the shop's own state.
    // Without an end there, a fixed text takes the place of the countdown. The shop's events call
    // showIcons again to keep this current.
    EventIcon{.button = "BtnXingYunYunGou",
        .isShown = timeLeft(ActivityIconId::dailycloudShop) > 0,
        .end = cloudShop.end(),
        .over = cloudShop.end() ? "" : Language::get("rechargeAct", 32)}
        .show();
    // The state is used here instead of the time left because the icon also shows while the
    // riddles are only announced. The colour then tells the two apart: red for announced, green
    // otherwise.
    const int riddles = ActivityController::getInstance().getActivityState(ActivityIconId::dailyLanternRiddle);
    EventIcon{.button = "BtnCaiDengMi",
        .isShown = riddles != ActivityController::Idle && RoleController::getInstance().roleBaseVo.lev >= kRiddleLev,
        .end = now + timeLeft(ActivityIconId::dailyLanternRiddle),
        .color = riddles == ActivityController::Announced ? Color{255, 84, 84, 255} : Color{90, 226, 166, 255}}
        .show();
}
