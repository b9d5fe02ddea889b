// What gold does in the days after the opening: the wheels of fortune, rewards for recharges, and the group buys.
#include <algorithm>

#include "core/item/Services.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/role/PayHooks.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

// One row per wheel. The order matters: a row's position is also its index in wheels_, and the
// first row is the one whose count goes to _goldCnt, the other's to _bindGoldCnt.
const struct Wheel {
    int id, red, mark, chatText;
    const char *icon, *caps;
    Event<void> turned, claimed, records;
} kWheels[] = {
    {openServerID::goldDail, 184, DailyRedIds::OpenServerGoldDail, 22, "BtnZhaoCaiJinBao", "goldTurnVipCnt", EVENT_GOLD_DAIL_PRE,
        EVENT_GOLD_DAIL_GET, EVENT_GOLD_DAIL_REWORD},
    {openServerID::bindGoldDail, 187, DailyRedIds::OpenServerBindGoldDail, 34, "BtnCaiYuanGuangJin", "goldBindTurnVipCnt",
        EVENT_BIND_GOLD_DAIL_PRE, EVENT_BIND_GOLD_DAIL_GET, EVENT_BIND_GOLD_DAIL_REWORD},
};
// Null for an id that is no wheel. The message handlers test for that; spinsAllowed, mostSpins,
// checkWheelRed and c13607 use the result directly, so they must be given one of the ids in
// kWheels.
const Wheel* wheelOf(int id) {
    const auto wheel = std::ranges::find(kWheels, id, &Wheel::id);
    return wheel == std::end(kWheels) ? nullptr : wheel;
}

// By type, from 1.
constexpr struct {
    int id, red;
} kGroupBuys[] = {{openServerID::ridAssistance, 178}, {openServerID::petAssistance, 177}, {openServerID::jewelAssistance, 185},
    {openServerID::stoneAssistance, 186}};

}  // namespace

void OpenServerController::followSpending() {
    // --- Wheels
    on([this](const msg::s13607& d) {
        const Wheel* wheel = wheelOf(d.open_type());
        if (!wheel) return;
        (wheel == kWheels ? _goldCnt : _bindGoldCnt) = d.cnt();
        // A turn only shows the win; a second request claims it. The timer sends that claim if the
        // window has not done so within 4 seconds. The former timer is removed first, so each
        // wheel has at most one claim waiting.
        if (d.type() == Turn) {
            constexpr double kTurns = 4;  // seconds: by then the window has claimed it, if there still is one
            Timer& claim = wheels_[wheel - kWheels];
            TimerTool::remove(claim);
            claim = after(kTurns, [this, id = wheel->id] { c13607(Claim, id); });
            EventManager::dispatch(wheel->turned, d);
        }
        if (d.type() == Claim) EventManager::dispatch(wheel->claimed, d);
        // Comes after the count is stored, because the dot depends on the spins used.
        checkWheelRed(wheel->id);
    });
    on([](const msg::s13608& d) {
        constexpr int kNew = 1, kChatKind = 12;
        const Wheel* wheel = wheelOf(d.open_type());
        if (!wheel) return;
        EventManager::dispatch(wheel->records, d);
        auto* chat = SystemChat::get();
        // The window gets the records of either kind, but chat lines are written for new wins
        // alone, and only while the system chat exists.
        if (d.type() != kNew || !chat) return;
        // Rates come in hundredths: 150 is shown as 1.5. A win of 50 at that rate gives 50 * 150 =
        // 7500, shown as 75.
        const auto hundredths = [](int64_t count) { return fmt::format("{}", static_cast<double>(count) / 100); };
        for (const msg::WheelRecord& win : d.list()) {
            // The name is a player's own text, so it is escaped before it goes into a line that is
            // read as markup.
            chat->s11011(kChatKind,
                fill(Language::get("openServer", wheel->chatText), escapeMarkup(win.name()), win.val(), hundredths(win.rate()),
                    hundredths(win.val() * win.rate())));
        }
    });

    // --- Recharges
    on([this](const msg::s12589& d) {
        constexpr int kRed = 169;
        // Stored before the event and showIcons, so that both run with the new day.
        roleDays.date = d.reg_day();
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, std::ranges::find(d.list(), Due, &msg::RechargeDay::status) != d.list().end()});
        EventManager::dispatch(EVENT_BIG_TOTAL_RECHARGE, d);
        showIcons();
    });

    // --- Group buys
    on([this](const msg::s14121& d) {
        // The answer is kept whole; s14122 then edits it in place, and getRewardState reads it.
        _assistanceData = d;
        EventManager::dispatch(EVENT_OPEN_SERVER_ASSISTANCE_UPDATE);
        checkAssistanceRedPoint();
    });
    on([this](const msg::s14122& d) {
        if (d.code() != 1) return;
        // The claimed level joins got_level, which is what makes getRewardState answer Claimed.
        // This must happen before the red dot is checked, or the level would still count as Due.
        for (msg::GroupGoods& goods : *_assistanceData.mutable_items())
            if (goods.id() == d.id()) goods.add_got_level(d.level());
        EventManager::dispatch(EVENT_OPEN_SERVER_REWARD_GET);
        checkAssistanceRedPoint();
    });
}

// --- Wheels

int OpenServerController::spinsAllowed(int wheel) const {
    // While isVipExperience holds, the role gets the spins of VIP level 0, whatever its vip_lv
    // says.
    const int vip = Hooks::isVipExperience() ? 0 : RoleController::getInstance().roleBaseVo.vip_lv;
    return GetConfig("open")["misc"][wheelOf(wheel)->caps][vip].at(1).toInt();
}

// The cap of the table's last row, whatever the role's own level. It counts on the rows being
// ordered with the highest cap last; an empty table gives 0.
int OpenServerController::mostSpins(int wheel) const {
    const auto& caps = GetConfig("open")["misc"][wheelOf(wheel)->caps].entries();
    return caps.empty() ? 0 : caps.back().second.at(1).toInt();
}

// The spins used are the index of the next row, held at the last one: with 5 rows and 7 spins
// used, min(7, 5 - 1) takes row 4. For an empty table nothing is subtracted, so the unsigned size
// does not wrap below 0. Without an activity group, group 0 is used.
const Value& OpenServerController::nextSpin(int wheel) const {
    const Value& spins = GetConfig("open")["goldTurn"][days.getOpenActivityGroup(wheel).value_or(0)];
    return spins.at(std::min(static_cast<size_t>(spinsUsed(wheel)), spins.size() - !spins.empty()));
}

void OpenServerController::checkWheelRed(int id) {
    const Wheel& wheel = *wheelOf(id);
    // The dot follows the role's own cap, the sparkle below the highest one. With 3 spins used, 3
    // allowed and 10 at most, the dot is off, but the icon may still sparkle on a first opening.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {wheel.red, isRunning(id) && spinsUsed(id) < spinsAllowed(id)});
    Node* icon = IconMenu::get() ? IconMenu::get()->getIconByName(wheel.icon) : nullptr;
    if (icon && spinsUsed(id) < mostSpins(id) && isFirstOpening(id, wheel.mark)) EventIcon::sparkle(*icon, "Effect");
}

// --- Group buys

int OpenServerController::assistanceId(int type) {
    // Types start at 1 and the array at 0. Type 4 gives the last entry, 5 gives 0, which is also
    // what ends the loop in checkAssistance.
    return type < 1 || type > static_cast<int>(std::size(kGroupBuys)) ? 0 : kGroupBuys[type - 1].id;
}

// Asks for the data of each group buy that is running. If several run, _assistanceType ends up as
// the highest of them; if none does, it keeps its former value.
void OpenServerController::checkAssistance() {
    for (int type = 1; assistanceId(type); ++type)
        if (isRunning(assistanceId(type))) c14121(_assistanceType = type);
}

// The pointer leads into _assistanceData, so it must not be kept beyond the next s14121, which
// replaces that data.
const msg::GroupGoods* OpenServerController::getGroupBuyDataById(int id) const {
    const auto goods = std::ranges::find(_assistanceData.items(), id, &msg::GroupGoods::id);
    return goods == _assistanceData.items().end() ? nullptr : &*goods;
}

int OpenServerController::getRewardState(int id, int num) const {
    const msg::GroupGoods* goods = getGroupBuyDataById(id);
    if (!goods) return Early;
    // Claimed goes before the other tests. With times at 10, level 5 is Due, or Claimed once
    // got_level holds 5, and level 20 is Early. is_apart makes an unclaimed level Early even when
    // it is reached.
    return std::ranges::count(goods->got_level(), num) ? Claimed : num <= goods->times() && !goods->is_apart() ? Due : Early;
}

void OpenServerController::checkAssistanceRedPoint() {
    // Type 0 means no group buy has been asked for; the index at the end would be -1.
    if (!_assistanceType) return;
    // The levels come from the table, the progress from the server: the first entry of each award
    // row is the number passed to getRewardState.
    const bool isDue = std::ranges::any_of(GetConfig("open")["mountPetHelp"][_assistanceType].items(), [this](const Value& goods) {
        return std::ranges::any_of(
            goods["award"].items(), [&](const Value& row) { return getRewardState(goods["id"].toInt(), row.at(0).toInt()) == Due; });
    });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kGroupBuys[_assistanceType - 1].red, isDue});
}

// --- Requests

void OpenServerController::c13607(int type, int wheel) {
    // Claim and Turn share the wheel's timer. A Turn while a claim is waiting first sends that
    // claim through this same method, so the claim leaves before the new turn. A Claim removes the
    // timer, so that it does not claim the same win again.
    Timer& claim = wheels_[wheelOf(wheel) - kWheels];
    if (type == Turn && claim) c13607(Claim, wheel);  // the last win, if its window was closed
    if (type == Claim) TimerTool::remove(claim);
    Neter::send<msg::c13607>([&](auto& r) { r.set_type(type), r.set_open_type(wheel); });
}
void OpenServerController::c13608(int wheel) {
    Neter::send<msg::c13608>([&](auto& r) { r.set_open_type(wheel); });
}
void OpenServerController::c12589(int day, int type) {
    Neter::send<msg::c12589>([&](auto& r) { r.set_day(day), r.set_type(type); });
}
void OpenServerController::c14121(int type) {
    Neter::send<msg::c14121>([&](auto& r) { r.set_type(type); });
}
// level is the number from the award row; the answer s14122 brings it back for got_level.
void OpenServerController::c14122(int type, int id, int level) {
    Neter::send<msg::c14122>([&](auto& r) { r.set_type(type), r.set_id(id), r.set_level(level); });
}
void OpenServerController::c14123(int type, int id) {
    Neter::send<msg::c14123>([&](auto& r) { r.set_type(type), r.set_id(id); });
}
