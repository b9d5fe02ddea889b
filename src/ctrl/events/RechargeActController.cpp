// The first recharge and the daily one.
#include "ctrl/events/RechargeActController.h"

#include "controls/Bubble.h"
#include "core/Controller.h"
#include "core/Opening.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/role/PayHooks.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/GameGuideController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/RichText.h"

using namespace GameConfig;

namespace {

constexpr int kFirstRecharge = 424, kFirstReward = 462;  // windows
constexpr int kFirstRed = 134, kDailyRed = 137;
constexpr const char *kFirstIcon = "BtnShouChong", *kDailyIcon = "BtnMeiRiShouChong";

// Null while there is no icon menu; callers test the result before they use it.
Node* iconOf(const char* name) { return IconMenu::get() ? IconMenu::get()->getIconByName(name) : nullptr; }

// An icon whose Effect has been calmed is not set sparkling again by later calls, though this runs
// with each new state.
void sparkle(const char* name, bool isOn) {
    if (!isOn) EventIcon::calm(name, {"Effect"});
    else if (Node* icon = iconOf(name); icon && !EventIcon::isCalm(*icon, "Effect")) EventIcon::sparkle(*icon, "Effect");
}

// A word below an icon. It goes up and down until the icon's window takes it away.
Node* hangBubble(Node& icon, const char* name, std::string_view words) {
    // A bubble still visible stays, and null tells the caller not to give it a second set of
    // actions. A hidden one is removed and built anew.
    if (Node* former = icon.child(name)) {
        if (former->isVisible()) return nullptr;
        former->removeFromParent();
    }
    constexpr float kWidth = 84, kRoom = 10, kTail = 6, kEdge = 4;
    auto* bubble = icon.make<Bubble>(Bubble::Tail::Up);
    bubble->setName(name);
    auto* text = bubble->make<RichText>(words, 20);
    text->setWidth(kWidth);
    text->setAlign(Align::Middle);
    text->bind({.shift = {0, -kTail}});
    // 84 for the text and 10 on each side make a width of 104; the height adds 2 * (10 + 6) = 32
    // to the text's. The size must be set before the next line, which uses it to find the right
    // edge.
    bubble->setSize(kWidth + 2 * kRoom, text->size().height + 2 * (kRoom + kTail));
    const float middle = icon.size().width / 2, right = icon.toScreen({middle, 0}).x + bubble->size().width / 2;
    // If the right edge would be at 1300 on a screen 1280 wide, the bubble moves left by 1300 + 4
    // - 1280 = 24. With enough room the shift is 0 and it stays centred.
    bubble->setPosition(middle - std::max(right + kEdge - Stage::size().width, 0.0f), 0);  // not over the screen's edge
    bubble->run(Act::forever(Act::sequence(Act::moveBy(.5, {0, -10}), Act::moveBy(.5, {0, 10}))));
    return bubble;
}

// Rows of rewards name a career and a band of levels.
bool isForRole(const Value& row) {
    // Both ends of the band belong to it: with lvMin 1 and lvMax 80, level 80 fits and 81 does
    // not.
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    return row["career"].toInt() == role.career && row["lvMin"].toInt() <= role.lev && role.lev <= row["lvMax"].toInt();
}

}  // namespace

RechargeActController::RechargeActController() {
    RechargeService::provide();
    Hooks::isFinishFirstRecharge.provide(*this, [this] { return isFinishFirstRecharge(); });
    on([this](const msg::s12509& d) {
        enum Cause { Asked, Claim, Pushed };
        // Stored first, because the event's listeners and the calls below go by the new state.
        _firstState = d.status();
        EventManager::dispatch(EVENT_RECHARGE_FIRST_STATE);
        showFirstRecharge();
        checkServerTotal();
        // A window opens after a successful claim, or when the server reports a recharge on its
        // own. An answer of type Asked opens none.
        if (d.type() == Claim && _firstState == Claimed) UIManager::loadUILayer(kFirstReward);
        if (d.type() == Pushed && _firstState == Recharged) UIManager::loadUILayer(kFirstRecharge);
    });
    on([this](const msg::s12518& d) {
        // The checks below read these fields, so all are filled before the first call. Both sets
        // of claimed goals are replaced, which clears those of the day before.
        _isIconOpen = d.is_open() == 1;
        _dailyGroup = d.group();
        _dayList = {d.day_list().begin(), d.day_list().end()};
        _sumList = {d.sum_list().begin(), d.sum_list().end()};
        _daySum = d.sum();
        _dayNum = d.day();
        checkDailyRed();
        showDailyRecharge();
        checkIsOpenDRTips();
        EventManager::dispatch(EVENT_RECHARGE_DAILY_STATE);  // a new day begins while its window is open
    });
    // A smaller update with the sum and day count alone: the group, the claimed goals and the
    // icon's state stay as s12518 left them.
    on([this](const msg::s12519& d) {
        _daySum = d.sum();
        _dayNum = d.day();
        checkDailyRed();
        showDailyRecharge();
        EventManager::dispatch(EVENT_RECHARGE_DAILY_STATE);
    });
    on([this](const msg::s12515& d) {
        // Type 0 is a claim for a gold sum, others for a number of days. val is the goal itself
        // and joins the matching set, so checkDailyRed no longer finds it due.
        if (!d.code()) return;
        (d.type() == 0 ? _sumList : _dayList).insert(d.val());
        if (d.type() == 0) EventManager::dispatch(EVENT_RECHARGE_DAILY_SUM_GET);
        checkDailyRed();
        EventManager::dispatch(EVENT_RECHARGE_DAILY_STATE);
    });
    followTotals();
    followHub();

    on(EVENT_ROLE_LEVEL_UP, [this] {
        // Equality lets the tip appear on reaching that very level, not at each level after it.
        if (RoleController::getInstance().roleBaseVo.lev == GetConfig("shopExt")["firstNoticeLv"].toInt()) checkIsOpenFRTips();
        checkServerTotal();
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        c12586(0);
        c12518();
        // Days 2 to 5 get the tip at midnight. It goes by the first-recharge state known so far,
        // as no answer to the requests above has been handled yet.
        if (const int day = GameGuideController::getInstance().getRoleRegDay(); day >= 2 && day <= 5) checkIsOpenFRTips();
        checkServerTotal();
    });
    on(EVENT_DAILY_RED_UPDATE, &RechargeActController::checkServerTotal);
    on(EVENT_FUNCTION_OPEN_INIT, [this] {  // the icons that were asked for before are there now
        showFirstRecharge();
        showDailyRecharge();
    });
}

// Either condition is enough: level 80, or a finished first recharge at a lower level.
bool RechargeActController::isRechargeGateOpen() const {
    constexpr int kLev = 80;
    return RoleController::getInstance().roleBaseVo.lev >= kLev || isFinishFirstRecharge();
}

void RechargeActController::showFirstRecharge() {
    // One of the two icons is shown at a time: BtnChongZhi takes over once the state reaches
    // Claimed. The comparisons count on Claimed coming after the other two states in the enum. The
    // dot stands for a reward to claim, the sparkle for no recharge yet, so they exclude each
    // other.
    IconMenu::show(kFirstIcon, _firstState < Claimed);
    IconMenu::show("BtnChongZhi", _firstState >= Claimed);
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kFirstRed, _firstState == Recharged});
    sparkle(kFirstIcon, _firstState == NotRecharged);
}

void RechargeActController::checkIsOpenFRTips() {
    Node* icon = _firstState == NotRecharged ? iconOf(kFirstIcon) : nullptr;
    if (!icon) return;
    // The bubble is a child of the icon, so the icon itself is raised to bring it over its
    // neighbours.
    icon->setZ(999);
    constexpr double kLasts = 8;  // it lies over the icon below
    // Null means a bubble is already up; it keeps its own 8 seconds.
    if (Node* bubble = hangBubble(*icon, "Tips", "首充即送<br/><font color='#FFA650'>神兵仙衣</font>"))
        bubble->run(Act::sequence(Act::delay(kLasts), Act::remove()));
}

void RechargeActController::checkIsOpenFRUI() {
    if (_firstState == NotRecharged) UIManager::loadUILayer(kFirstRecharge);
}

void RechargeActController::showDailyRecharge() {
    IconMenu::show(kDailyIcon, _isIconOpen);
    // The icon sparkles as long as nothing has been recharged today.
    sparkle(kDailyIcon, _daySum <= 0);
}

void RechargeActController::checkIsOpenDRTips() {
    Node* icon = iconOf(kDailyIcon);
    if (!icon) return;
    // The bubble belongs to days 2 to 7; outside them it is calmed. Unlike the first recharge's
    // tip, it gets no timed removal.
    const int day = GameGuideController::getInstance().getRoleRegDay();
    if (day < 2 || day > 7) EventIcon::calm(*icon, "BubbleTxt");
    else if (!EventIcon::isCalm(*icon, "BubbleTxt")) hangBubble(*icon, "BubbleTxt", Language::get("rechargeAct", 12));
}

// The table's keys are amounts written as text. As ints they are ordered by value, 200 before
// 1000, where text would put "1000" first. If two rows of one amount fit the role, the later one
// wins.
std::map<int, Value> RechargeActController::getSumTiers() const {
    std::map<int, Value> tiers;
    for (const auto& [gold, rows] : GetConfig("shopExt")["dailyCharge"][_dailyGroup].entries())
        for (const Value& row : rows.items())
            if (isForRole(row)) tiers[static_cast<int>(parseWhole(gold, 0))] = row["item"];
    return tiers;
}

std::vector<Value> RechargeActController::getDayRows() const {
    std::vector<Value> rows;
    for (const Value& row : GetConfig("shopExt")["dailyChargeDay"][_dailyGroup].items())
        if (isForRole(row)) rows.push_back(row);
    // Ordered by the days needed; rows with the same number keep the table's order.
    std::ranges::stable_sort(rows, {}, [](const Value& row) { return row["num"].toInt(); });
    return rows;
}

void RechargeActController::checkDailyRed() {
    // While the icon is closed the dot is left as it was, not switched off.
    if (!_isIconOpen) return;
    // With 5 days reached, goal 3 is due unless it has been taken, and goal 7 is not. Days and
    // sums are tested against their own sets, and the sums are looked at only if no day is due.
    const auto isDue = [](int64_t reached, int goal, const Taken& taken) { return goal <= reached && !taken.contains(goal); };
    const bool state = std::ranges::any_of(getDayRows(), [&](const Value& row) { return isDue(_dayNum, row["num"].toInt(), _dayList); }) ||
        std::ranges::any_of(getSumTiers(), [&](const auto& tier) { return isDue(_daySum, tier.first, _sumList); });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kDailyRed, state});
}

// --- Requests

void RechargeActController::c12509(int type) {
    Neter::send<msg::c12509>([type](auto& r) { r.set_type(type); });
}
void RechargeActController::c12518() { Neter::send<msg::c12518>(); }
// type and val follow the handler of s12515: type 0 with the gold of a sum tier, another type with
// the num of a day row.
void RechargeActController::c12515(int type, int val) {
    Neter::send<msg::c12515>([&](auto& r) { r.set_type(type), r.set_val(val); });
}

CONTROLLER(RechargeActController)
OPENING(RechargeActController, c12509, 0)
OPENING(RechargeActController, c12518)
