/*
 * Keeps the wings' level, the activated looks with their stars, and the worn look, and derives
 * from them the hints for red dots. The requests change nothing here; 13901 replaces the whole
 * state, and the later answers patch single parts of it once their code is 1. After a change of
 * level or looks, countHints runs again, as it does when the bag or the career turn changes. The
 * feather medicines put their own count into the same redPointInfo, and one positive entry is
 * enough to light the dot.
 */
#include "ctrl/growth/WingController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/WingConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/skill/SkillTip.h"
#include "core/system/Language.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/base/Format.h"
#include "wing.pb.h"

namespace {

constexpr int kFeature = 9, kRedTip = 136, kFeatherUi = 438, kFeatherRule = 45002;
constexpr int kWayLevUp = 11, kWayStarUp = 12;  // to more power

}  // namespace

WingController::WingController() {
    provide();
    on(&WingController::s13901);
    on(&WingController::s13902);
    on(&WingController::s13903);
    on(&WingController::s13904);
    on(EVENT_ROLE_BAG_CHANGE_DELAY, [this] { countHints(); });
    on(EVENT_ROLE_BASE_CHANGE, [this](const RoleBaseChange& change) {
        if (change.originData.career_sub != change.curData.career_sub) countHints();  // a career turn unlocks looks
    });
    // The hooks look at the state when they are called, so they need no renewal after an answer. A
    // skill that unlocks at level 10 is not done at wing level 9 and is done at 10.
    Hooks::isWingAct.provide(*this, [this](int bid) { return isWingAct(bid); });
    Hooks::wingSkill.provide(*this, [this](int bid) {
        const int lev = WingConfig::getWingSkillUnLockLev(bid);
        return SkillUnlock{.lev = lev, .isDone = wingInfo.lev >= lev};
    });
    AttrMediController::getInstance().define(AttrMediController::Wing,
        {.feature = kFeature,
            .uiId = kFeatherUi,
            .entries = &WingConfig::getWingFeatherData,
            .isMet = [this](int bid) { return isWingAct(bid); },
            .lockText = [](int bid) { return fill(Language::get("wing", 17), WingConfig::getWingDataByBid(bid)["name"].text()); },
            .hint = [this](int count) { redPointInfo[Feathers] = count, dispatchRedEvent(); },
            .title = Language::get("wing", 16),
            .rule = kFeatherRule});
}

const WingController::WingStar* WingController::getWingStarData(int bid) const {
    const auto it = looks_.find(bid);
    return it == looks_.end() ? nullptr : &it->second;
}

int64_t WingController::getCurWingPro(int bid) const {
    const WingStar* look = getWingStarData(bid);
    return look ? look->star_progress : 0;
}

int64_t WingController::getMissing(int bid) const {
    const WingStar* look = getWingStarData(bid);
    // A look that is not activated asks for the row of star 0, one with star 2 for that of star 3.
    // If that row costs 100 and the progress is 30, 70 are missing; progress beyond the cost gives
    // 0, and only a missing row gives -1.
    const Value& next = WingConfig::getWingStarDataByStar(bid, look ? look->star + 1 : 0);
    return next ? std::max<int64_t>(next["item"].at(1).toInt64() - getCurWingPro(bid), 0) : -1;
}

bool WingController::isLocked(int bid) {
    // A look that needs career turn 2 is locked at turn 1 and open from turn 2 on.
    return WingConfig::getWingDataByBid(bid)["careerSub"].toInt() > RoleController::getInstance().roleBaseVo.career_sub;
}

void WingController::countHints() {
    // Level 0 means that there are no wings yet, and without a row for the next level they are at
    // the top; neither case gives a hint.
    const bool canRise = wingInfo.lev > 0 && WingConfig::getWingLevDataByLev(wingInfo.lev + 1);
    // This entry is only 0 or 1, and a single feeding item in the bag is enough for it, whereas
    // StarUp counts looks.
    redPointInfo[LevUp] = canRise && std::ranges::any_of(WingConfig::getWingLevUpCost().items(), [](const Value& row) {
        return Hooks::bagItemNum(row["itemBid"].toInt()) > 0;
    });
    redPointInfo[StarUp] = wingInfo.lev < 1 ? 0 : static_cast<int>(std::ranges::count_if(WingConfig::getWingList(), [this](const Value& row) {
        const int64_t missing = getMissing(row["bid"].toInt());
        // The test for -1 has to stay: a look at its top star would otherwise count as ready,
        // since even 0 items held are >= -1.
        return missing >= 0 && !isLocked(row["bid"].toInt()) && Hooks::bagItemNum(row["itemBid"].toInt()) >= missing;
    }));
    // The ways to more power are touched only while the feature is open, but the red event goes
    // out in either case.
    if (Hooks::isFunctionOpenById(kFeature)) {
        ForceUpController::getInstance().setIdList(kWayLevUp, redPointInfo[LevUp] > 0);
        ForceUpController::getInstance().setIdList(kWayStarUp, redPointInfo[StarUp] > 0);
    }
    dispatchRedEvent();
}

void WingController::dispatchRedEvent() {
    EventManager::dispatch(
        EVENT_MAINUI_RED_TIPS, {kRedTip, std::ranges::any_of(redPointInfo, [](const auto& red) { return red.second > 0; })});
}

void WingController::s13901(const msg::s13901& d) {
    wingInfo = {d.lev(), d.exp(), d.power(), d.show_bid()};
    // Looks that the config does not know are not taken in, so what is in the map after this
    // answer has a config row.
    looks_.clear();
    for (const auto& look : d.looks())
        if (WingConfig::getWingDataByBid(look.bid())) looks_[look.bid()] = {look.star(), look.star_progress()};
    // The medicines are checked after the looks are filled, as their isMet condition reads looks_.
    AttrMediController::getInstance().checkRed(AttrMediController::Wing);
    countHints();
}

void WingController::s13902(const msg::s13902& d) {
    if (d.code() != 1) return Message::showMsg(d.msg());
    // Level and exp are stored before the first event, the power only before the second, so who
    // needs the new power should listen to EVENT_WING_ADVANCED.
    wingInfo.lev = d.lev(), wingInfo.exp = d.exp();
    EventManager::dispatch(EVENT_WING_LEV_UP);
    wingInfo.power = d.power();
    EventManager::dispatch(EVENT_WING_ADVANCED);
    countHints();
}

void WingController::s13903(const msg::s13903& d) {
    if (!d.msg().empty()) Message::showMsg(d.msg());
    if (d.code() != 1) return;
    // The entry is created or overwritten, which serves both activating a look and raising its
    // star.
    looks_[d.look().bid()] = {d.look().star(), d.look().star_progress()};
    wingInfo.power = d.power();
    EventManager::dispatch(EVENT_WING_STAR_UP);
    EventManager::dispatch(EVENT_WING_ADVANCED);
    AttrMediController::getInstance().checkRed(AttrMediController::Wing);
    countHints();
}

void WingController::s13904(const msg::s13904& d) {
    if (d.code() != 1) return Message::showMsg(d.msg());
    wingInfo.show_bid = d.bid();
    EventManager::dispatch(EVENT_WING_STATE_CHANGE);
}

void WingController::useStarUpItem(int itemBid) {
    // An item that belongs to no look gives bid 0, and nothing is sent. Otherwise the same item
    // activates the look the first time and raises its star from then on.
    if (const int bid = WingConfig::getWingDataByItem(itemBid)["bid"].toInt()) c13903(bid, isWingAct(bid) ? 2 : 1);
}

void WingController::c13901() { Neter::send<msg::c13901>(); }
void WingController::c13902(int itemBid, int64_t num) {
    Neter::send<msg::c13902>([&](auto& r) { r.set_item_bid(itemBid), r.set_num(static_cast<int>(num)); });
}
void WingController::c13903(int bid, int type) {
    Neter::send<msg::c13903>([&](auto& r) { r.set_bid(bid), r.set_type(type); });
}
void WingController::c13904(int bid) {
    Neter::send<msg::c13904>([&](auto& r) { r.set_bid(bid); });
}

// In the two tips conditions below, value 1 holds while there is such a hint and value 0 while
// there is none.
CONTROLLER(WingController)
OPENING(WingController, c13901)

TIPS_CONDITION(
    WingLevUp, [](const ItemTips&, int value) { return (WingController::getInstance().redPointInfo[WingController::LevUp] > 0) == value; })
TIPS_CONDITION(WingStarUp,
    [](const ItemTips&, int value) { return (WingController::getInstance().redPointInfo[WingController::StarUp] > 0) == value; })
TIPS_BUTTON(useWingStar, [](const ItemTips& tips) { WingController::getInstance().useStarUpItem(tips.bid); })
