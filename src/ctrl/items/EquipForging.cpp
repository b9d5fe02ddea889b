// The forging part of EquipController: what the server tells, the requests, and what can be done now.
#include <algorithm>
#include <cmath>

#include "core/Opening.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "equip.pb.h"

namespace {

constexpr int kDrawToken = 33131, kDrawRed = 140, kDrawDailyLevel = 350;
constexpr int kRing = 16, kRefineStage = 7, kOrange = 3, kPurple = 2, kMostLocks = 3;

const RoleController& role() { return RoleController::getInstance(); }
const RoleBagController& bag() { return RoleBagController::getInstance(); }
// The pair is an item's kind and the number needed.
bool holds(const Value& pair) { return bag().getBagItemNumByBid(pair.at(0).toInt()) >= pair.at(1).toInt64(); }

// Goes over worn pieces only, so it is false when nothing is worn.
bool anyWorn(auto test) {
    return std::ranges::any_of(bag().roleEquipList, [&test](const auto& worn) { return test(worn.second); });
}

// One row for each dot that is worked out here: the function that must be open, the id for
// ForceUpController (0: none) and the test of one piece. Wash has no such test because it needs
// the controller's own state, so checkRed calls isWashDue instead. CastSoul has no row, as its dot
// comes from the server.
constexpr struct {
    EquipController::Red slot;
    int openId, forceUpId;
    bool (*test)(const BagItem&);
} kRules[] = {
    {EquipController::Strengthen, 1, 8, EquipController::checkStrengthen},
    {EquipController::GemSet, 130, 9, EquipController::checkGemSet},
    {EquipController::Suit1, 131, 10, EquipController::checkSuit1},
    {EquipController::Suit2, 131, 0, EquipController::checkSuit2},
    {EquipController::Wash, 5, 0, nullptr},
    {EquipController::Refine, 13, 0, EquipController::checkEquipRefine},
    {EquipController::RingStageUp, 22, 27, EquipController::checkRingStageUp},
};

}  // namespace

EquipController::EquipController() {
    // Setting, removing and raising a gem have the same effect on the dots. The handlers below
    // name the message type, which a generic lambda leaves open.
    const auto gemsChanged = [this](const auto& d) { Message::showMsg(d.msg()), checkRed({GemSet}); };
    on([this](const msg::s11301& d) { Message::showMsg(d.msg()), checkRed({Strengthen}); });
    on([gemsChanged](const msg::s11302& d) { gemsChanged(d); });
    on([gemsChanged](const msg::s11303& d) { gemsChanged(d); });
    on([gemsChanged](const msg::s11304& d) { gemsChanged(d); });
    on([this](const msg::s11315& d) { Message::showMsg(d.msg()), checkRed({Refine}); });
    on([this](const msg::s11360& d) { Message::showMsg(d.msg()), checkRed({Suit1, Suit2}); });
    on([](const msg::s11376& d) { Message::showMsg(d.msg()); });
    on([](const msg::s10542& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s11386& d) {
        Message::showMsg(d.msg());
        // A refused stage leaves the ring as it was, so only code 1 needs a new look.
        if (d.code() == 1) checkRed({RingStageUp});
    });

    on([this](const msg::s11306& d) {
        // Places are added and never removed, so a repeated answer does no harm to those learnt
        // from s11307.
        washUnLockPos.insert(d.pos_list().begin(), d.pos_list().end());
        washFreeLeftTime = d.today_free_rest();
        // It comes again each day. The server hears of locks with the next wash only: what is known here is newer.
        for (const msg::WashLock& lock : d.lock_list())
            tempLockList.try_emplace(lock.pos(), lock.lock_seqs().begin(), lock.lock_seqs().end());
        checkRed({Wash});
    });
    on([this](const msg::s11307& d) {
        Message::showMsg(d.msg());
        // Here any code but 0 is success, whereas the soul answers below want exactly 1.
        if (!d.code()) return;
        // Must come before checkRed: isWashDue would otherwise still count the place as one to
        // unlock. The dot may stay on, since an unlocked piece without lines is due for a wash.
        washUnLockPos.insert(d.pos());
        checkRed({Wash});
    });
    on([](const msg::s11308& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s11309& d) {
        Message::showMsg(d.msg());
        if (!d.code()) return;
        // The free washes left decide in isWashDue whether a wash can be had, so the number is
        // stored before the dot is worked out.
        washFreeLeftTime = d.today_free_rest();
        checkRed({Wash});
    });

    // Only what went wrong is told in words.
    const auto refused = [](const auto& d) { return d.code() != 1 && (Message::showMsg(d.msg()), true); };
    on([this, refused](const msg::s11380& d) {
        // The souls are unknown until s11383 came. Without the contains test, the [] below would
        // add an empty soul with the wrong place in it.
        if (refused(d) || !_soulData.contains(d.pos())) return;
        _soulData[d.pos()].isOpened = true;
        _soulData[d.pos()].canOpen = false;
        EventManager::dispatch(EVENT_CASTSOUL_UNLOCK, d.pos());
    });
    on([this, refused](const msg::s11381& d) {
        if (refused(d) || !_soulData.contains(d.pos())) return;
        _soulData[d.pos()].rank = d.rank();
        _soulData[d.pos()].lev = d.lev();
        // Sent after rank and level are stored, so that listeners read the new ones.
        EventManager::dispatch(EVENT_CASTSOUL_UPLV_UPGRADE);
    });
    on([this, refused](const msg::s11382& d) {
        if (refused(d)) return;
        _soulLev = d.lev();
        EventManager::dispatch(EVENT_CASTSOUL_PROTECT_UP);
    });
    on([this](const msg::s11383& d) {
        _soulLev = d.soullev();
        // The answer holds the full list, so souls that it no longer names must go. An is_lock of
        // 1 makes the soul an opened one.
        _soulData.clear();
        for (const msg::CastSoul& soul : d.castsoul())
            _soulData[soul.pos()] = {soul.pos(), soul.rank(), soul.lev(), soul.is_lock() == 1, soul.can_open() == 1};
        EventManager::dispatch(EVENT_CASTSOUL_INFO);
    });
    on([this](const msg::s11384& d) {
        _castSoulRedPoint = {d.poslist().begin(), d.poslist().end()};
        // The number of places serves as the dot's state, where anything above 0 is red. tellRed
        // is called directly, because checkRed has no rule for CastSoul and would leave it alone.
        redPointInfo[CastSoul] = static_cast<int>(_castSoulRedPoint.size());
        tellRed();
    });

    // Strengthening is paid in copper, which is an asset, while the other tests count items. So
    // each of the two events works out only what it can change.
    on(EVENT_ROLE_ASSETS_CHANGE_DELAY, [this] { checkRed({Strengthen}); });
    on(EVENT_ROLE_BAG_CHANGE_DELAY, [this] { checkRed({GemSet, Suit1, Suit2, Wash, Refine, RingStageUp}); });
    on(EVENT_ROLE_CAREER_NAME_CHANGE, [this] { checkRed({Wash}); });
    on(EVENT_FUNCTION_OPEN_INIT, &EquipController::checkEquipRed);
    on(EVENT_BAG_NETWORK_UPDATE, [this](const ServerMessage& message) {
        // These two belong to the bag's requests for putting on and taking off. They change which
        // pieces are worn, and with it every test that goes over the worn ones.
        if (dynamic_cast<const msg::s10527*>(&message) || dynamic_cast<const msg::s10528*>(&message)) checkEquipRed();
    });
    on(EVENT_DAILY_RED_UPDATE, &EquipController::checkEquipDrawFirst);
    on(EVENT_IN_THE_SMALL_HOURS_24, &EquipController::c11306);  // free washes
}

// --- Red dots

bool EquipController::isRed(const std::vector<Red>& slots) const {
    return std::ranges::any_of(slots, [this](Red slot) { return redPointInfo[slot] > 0; });
}

// Slots without a rule are passed over, and those not asked for keep their state. The event goes
// out once at the end, however many slots were asked for.
void EquipController::checkRed(const std::vector<Red>& slots) {
    for (const auto& rule : kRules) {
        if (std::ranges::find(slots, rule.slot) == slots.end()) continue;
        // A closed function gives 0 without testing any piece. Otherwise one worn piece that
        // passes is enough.
        redPointInfo[rule.slot] = Hooks::isFunctionOpenById(rule.openId) && (rule.test ? anyWorn(rule.test) : isWashDue());
        // Told in both cases, so that an entry also goes away when there is nothing left to do.
        if (rule.forceUpId) ForceUpController::getInstance().setIdList(rule.forceUpId, redPointInfo[rule.slot] > 0);
    }
    tellRed();
}

void EquipController::tellRed() {
    // One dot stands for all of forging, so a slot that goes out leaves it on while another is
    // red. The array has 10 entries because RingStageUp is 9; 0 and 6 belong to no slot and stay
    // 0.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kForgeRed, std::ranges::any_of(redPointInfo, [](int state) { return state > 0; })});
}

bool EquipController::holdsAll(const Value& costItems) {
    // An empty list counts as held, so callers test first that there is a suit or a row at all.
    return std::ranges::all_of(costItems.items(),
        [](const Value& cost) { return bag().getBagItemNumByBid(cost["itemBid"].toInt()) >= cost["itemNum"].toInt64(); });
}

// There is copper for the next level, at the least experience for each step.
bool EquipController::checkStrengthen(const BagItem& item) {
    const Value& row = EquipConfig::getEquipStrengthenData(ItemConfig::infoOf(item.bid).type, item.strengthen_level);
    if (!row || isStrengthenMax(item)) return false;
    // With 100 experience to reach, 30 present and at least 20 a step, 70 / 20 = 3.5 makes 4
    // steps; at 500 copper each, the role needs 2000. The division is done in double, as whole
    // numbers would drop the half step before it is rounded up.
    const double steps = std::ceil((row["expMax"].toDouble() - static_cast<double>(item.strengthen_exp)) / row["addExpMin"].toDouble());
    return steps * row["coin"].toDouble() <= static_cast<double>(role().roleAssetsVo.coin_bind);
}

bool EquipController::checkGemSet(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    // Holes are counted from 1 until one has no row, so the rows of a type must follow each other
    // without a gap.
    for (int hole = 1; EquipConfig::getGemPosActCondition(info.type, hole); ++hole)
        if (checkGemHole(item, hole)) return true;
    return false;
}

// A gem for an empty hole, a better one for a hole, or enough to raise the one in it.
bool EquipController::checkGemHole(const BagItem& item, int hole) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    // A hole that the piece's stage has not opened is never red, whatever gems there are.
    if (!EquipConfig::isGemPosAct(info.type, info.itemStage, hole)) return false;
    const auto gems = EquipConfig::getGemsByGemType(EquipConfig::getGemPosType(info.type, hole));
    const int set = gemIn(item, hole);
    // Only the first gem is compared, so this relies on getGemsByGemType putting the highest level
    // first. The test for an empty list must come before front(). Raising is looked at only when
    // no better gem is found.
    return !gems.empty() && (gems.front().row["lev"].toInt() > EquipConfig::getGemDataById(set)["lev"].toInt() || checkGemUp(set));
}

bool EquipController::checkGemUp(int gemBid) {
    const Value& row = EquipConfig::getGemDataById(gemBid);
    // A gem without a nextBid is the highest of its kind and can't be raised.
    return row["nextBid"].toInt() && bag().getBagItemNumByBid(gemBid) >= row["costItemNum"].toInt64();
}

bool EquipController::checkSuit1(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    const int suit = EquipConfig::getEquipSuitId(1, info.type, info.itemStage);
    // Only for a piece that has no suit yet, of orange quality or above and with at least one
    // star. The price is looked up last, once a suit is known to exist for its type and stage.
    return suit && !item.taozhuang_id && item.chuanqi_star >= 1 && info.quality >= kOrange &&
        holdsAll(EquipConfig::getEquipSuitCost(suit, info.type)["costItems"]);
}

bool EquipController::checkSuit2(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    const int suit = EquipConfig::getEquipSuitId(2, info.type, info.itemStage);
    // The second suit builds on the first: the piece must already carry one of type 1 and have two
    // stars. Its price is in fixItems, not in costItems.
    return suit && item.chuanqi_star >= 2 && EquipConfig::getEquipSuitData(item.taozhuang_id)["type"].toInt() == 1 &&
        holdsAll(EquipConfig::getEquipSuitCost(suit, info.type)["fixItems"]);
}

// A place to unlock, or a wash that is free or paid for while something is worse than purple.
bool EquipController::isWashDue() const {
    const auto isUnlocked = [this](const BagItem& item) { return washUnLockPos.contains(item.pos); };
    const auto unlocks = [&](const BagItem& item) {
        const Value& lev = EquipConfig::getEquipPosWashOpenLev(item.pos);
        // A place without a level in the table can't be unlocked, so it never counts.
        return lev && lev.toInt() <= role().roleBaseVo.lev && !isUnlocked(item);
    };
    const auto isPoor = [&](const BagItem& item) {
        // A piece without lines counts only where washing is unlocked. One with lines counts as
        // soon as a single line is below purple: qualities 2, 3 and 1 make it poor because of the
        // 1.
        return item.wash_attrs.empty() ? isUnlocked(item) : std::ranges::any_of(item.wash_attrs, [](const ItemAttr& attr) {
            return EquipConfig::getEquipWashAttrQuality(attr.attr_code, attr.attr_value) < kPurple;
        });
    };
    // Unlocking needs neither a free wash nor the price, so it is decided before both.
    if (anyWorn(unlocks)) return true;
    // Until the page has been seen, a wash that can be had is enough, however good the lines are.
    // The price is that with three locked lines, so the dot promises a wash even with that many
    // kept.
    return (isFirstOpenWashUI_ || anyWorn(isPoor)) && (washFreeLeftTime > 0 || holds(EquipConfig::getEquipWashCost(kMostLocks)["baseItem"]));
}

void EquipController::cancelFirstOpenWashUI() {
    // exchange gives back the old state, so only the first visit works out the dot and later ones
    // do nothing.
    if (std::exchange(isFirstOpenWashUI_, false)) checkRed({Wash});
}

bool EquipController::checkEquipRefine(const BagItem& item) {
    if (ItemConfig::infoOf(item.bid).itemStage < kRefineStage || isRefineMax(item)) return false;
    int64_t exp = item.jinglian_jewel.exp;
    // Adds up what all refining items in the bag would give. With 40 experience present and 3
    // items of 20 each, the sum is 100, and the dot is on if the level asks for 100 or less.
    for (const Value& cost : EquipConfig::getJewelRefineCostData(item.pos).items())
        exp += bag().getBagItemNumByBid(cost["item_bid"].toInt()) * cost["exp"].toInt64();
    // The experience needed stands in the row of the present level, while isRefineMax looks at the
    // next one.
    return exp >= EquipConfig::getJewelRefineData(item.pos, item.jinglian_jewel.lev)["exp"].toInt64();
}

bool EquipController::checkRingStageUp(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    const Value& row = EquipConfig::getRingStageUpData(info.itemStage);
    // The row is fetched by stage for any piece and has a meaning for rings only. Without a row
    // there is no further stage. Both are tested before the price, as holdsAll would pass an empty
    // list.
    return info.type == kRing && row && role().roleBaseVo.career_sub >= row["careerSubLimit"].toInt() && holdsAll(row["costItems"]);
}

void EquipController::checkEquipDrawFirst() {
    // From level 350 on, the first visit of the day no longer counts and only a token in the bag
    // lights the dot.
    const bool isNewToday = role().roleBaseVo.lev < kDrawDailyLevel && Hooks::isDailyFirstOpen(GameConfig::DailyRedIds::EquipDraw);
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kDrawRed, isNewToday || bag().getBagItemNumByBid(kDrawToken) > 0});
}

bool EquipController::isHaveOpened() const {
    // Also false as long as the souls haven't been told by the server.
    return std::ranges::any_of(_soulData, [](const auto& soul) { return soul.second.isOpened; });
}

// --- Requests

void EquipController::c11301(int64_t id) {
    // The lambda refers to the arguments instead of copying them, so send has to fill the message
    // before it returns. This holds for all requests below.
    Neter::send<msg::c11301>([&](auto& r) { r.set_eqm_item_id(id); });
}
void EquipController::c11302(int64_t id, int hole, int gemBid) {
    Neter::send<msg::c11302>([&](auto& r) { r.set_eqm_item_id(id), r.set_pos(hole), r.set_item_bid(gemBid); });
}
void EquipController::c11303(int64_t id, int hole) {
    Neter::send<msg::c11303>([&](auto& r) { r.set_eqm_item_id(id), r.set_pos(hole); });
}
void EquipController::c11304(int64_t id, int hole, bool isFixGold) {
    Neter::send<msg::c11304>([&](auto& r) { r.set_eqm_item_id(id), r.set_pos(hole), r.set_is_fix_gold(isFixGold); });
}
void EquipController::c11306() { Neter::send<msg::c11306>(); }
void EquipController::c11307(int pos) {
    Neter::send<msg::c11307>([&](auto& r) { r.set_pos(pos); });
}
void EquipController::c11308(int64_t id) {
    Neter::send<msg::c11308>([&](auto& r) { r.set_eqm_item_id(id); });
}
void EquipController::c11309(int64_t id, int type, const std::set<int>& locked) {
    // The locks are those the caller hands over; tempLockList is not read here, so a page must
    // pass its lines or they are washed as unlocked. Coming from a set, they are in ascending
    // order and without duplicates.
    Neter::send<msg::c11309>(
        [&](auto& r) { r.set_eqm_item_id(id), r.set_type(type), r.mutable_lock_seqs()->Assign(locked.begin(), locked.end()); });
}
void EquipController::c11315(int64_t id, int itemBid, int64_t num) {
    Neter::send<msg::c11315>([&](auto& r) { r.set_eqm_item_id(id), r.set_item_bid(itemBid), r.set_num(num); });
}
void EquipController::c11360(int64_t id, int suitType, int suitId) {
    Neter::send<msg::c11360>([&](auto& r) { r.set_eqm_item_id(id), r.set_type(suitType), r.set_taozhuang_id(suitId); });
}
void EquipController::c11376(int64_t id) {
    Neter::send<msg::c11376>([&](auto& r) { r.set_eqm_id(id); });
}
void EquipController::c11380(int pos) {
    Neter::send<msg::c11380>([&](auto& r) { r.set_pos(pos); });
}
void EquipController::c11381(int pos) {
    Neter::send<msg::c11381>([&](auto& r) { r.set_pos(pos); });
}
void EquipController::c11382() { Neter::send<msg::c11382>(); }
// Its answer fills _soulData, and until then the answers to c11380 and c11381 are dropped.
void EquipController::c11383() { Neter::send<msg::c11383>(); }
void EquipController::c11384() { Neter::send<msg::c11384>(); }
// Names the place where the ring is worn, unlike the requests above that go by the id of a piece.
void EquipController::c11386(int pos) {
    Neter::send<msg::c11386>([&](auto& r) { r.set_pos(pos); });
}
void EquipController::c10541() { Neter::send<msg::c10541>(); }
void EquipController::c10542(int type, bool isFixGold) {
    Neter::send<msg::c10542>([&](auto& r) { r.set_type(type), r.set_is_fix_gold(isFixGold); });
}
void EquipController::c10543() { Neter::send<msg::c10543>(); }

// What these three ask for is not kept in the bag: washing, the soul dots and the souls.
OPENING(EquipController, c11306)
OPENING(EquipController, c11384)
OPENING(EquipController, c11383)
