/*
 * Mirrors the role's runes from server messages and turns them into hints on the main screen. The
 * requests change none of the lists; the handlers set up in the constructor do that when the
 * server answers. A handler first updates bag, slots, tower floor or hunt time and then runs the
 * check that reads them, so this order must be kept. The hunt's red dot has two sources, a timer
 * for the free hunt and the number of tokens, and the check of either one sends the result of
 * both.
 */
#include "ctrl/items/RuneController.h"

#include <algorithm>
#include <tuple>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/figure/Role.h"
#include "core/item/BoxResults.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "rune.pb.h"

namespace {

constexpr int kFeature = 181, kHuntResult = 382, kRuneWindow = 131, kResolveTab = 2, kToken = 33130, kAskResolve = 38102;
constexpr int kRunesRed = 107, kTowerRed = 115, kHuntRed = 130, kTowerTab = 1;
constexpr int kWayWear = 16, kWayRise = 17;  // of becoming stronger
constexpr int kChatKind = 12;
// gotRunes compares the text of a failed hunt with this, so it must match the server's wording to
// the letter.
constexpr std::string_view kBagFull = "您的符文背包满了，请先清理哦！";

Rune runeOf(const msg::Rune& rune) { return {rune.id(), rune.type(), rune.qly(), rune.lev(), rune.exp()}; }

}  // namespace

RuneController::RuneController() {
    Hooks::runeTowerFloor.provide(*this, [this] { return curRuneTowerId; });

    on([this](const msg::s12300& d) {
        // The bag is replaced as a whole, while unlocked types are only added to. Runes without a
        // row in the config are left out, here and in s12305.
        runeBagList.clear();
        for (const msg::Rune& rune : d.list())
            if (runeOf(rune).conf()) runeBagList.push_back(runeOf(rune));
        runeUnlocked.insert(d.unlock().begin(), d.unlock().end());
        runeGetTime = d.drop_cd();
        checkAll();
    });
    on([this](const msg::s12301& d) {
        // Slots that the message doesn't name keep what they hold. Unlike s12307, this also adds
        // slots that weren't known before.
        for (const msg::RuneSlot& slot : d.list()) wear(slot);
        EventManager::dispatch(EVENT_RUNE_ATTR_UPDATE);
        EventManager::dispatch(EVENT_RUNE_EXP_UPDATE);
        dispatchRedEvent();
    });
    on([this](const msg::s12302& d) { fightNum = d.power(); });
    on([](const msg::s12303& d) {
        if (!d.code()) Message::showMsg(d.msg());
    });
    on([this](const msg::s12304& d) {
        std::erase_if(runeBagList, [&](const Rune& rune) { return std::ranges::find(d.id(), rune.id) != d.id().end(); });
        dispatchRedEvent();
    });
    on([this](const msg::s12305& d) {
        for (const msg::Rune& rune : d.rune())
            if (runeOf(rune).conf()) runeBagList.insert(runeBagList.begin(), runeOf(rune));
        dispatchRedEvent();
    });
    on([this](const msg::s12307& d) {
        if (!runeList.contains(d.pos().pos())) return;
        wear(d.pos());
        dispatchRedEvent();
    });
    on([this](const msg::s12311& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        // The entry stays, with an empty rune in it: id 0 means open but bare, and
        // dispatchRedEvent counts it as isEmpty. Without the entry the slot would pass for a
        // locked one.
        if (d.pos() > 0) runeList[d.pos()] = {};
        dispatchRedEvent();
    });
    on([this](const msg::s12316& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        std::erase_if(runeBagList, [&](const Rune& rune) { return std::ranges::find(d.list(), rune.id) != d.list().end(); });
        dispatchRedEvent();
    });
    on([](const msg::s12317& d) { Message::showMsg(d.code() ? "升级成功" : d.msg()); });
    on(&RuneController::gotRunes);
    on([](const msg::s12319& d) {
        if (auto* chat = SystemChat::get(); chat && d.type() == 1)
            for (const msg::RuneWin& win : d.list())
                if (const Value& rune = RuneConfig::getRuneInfoById(win.rune_id()))
                    chat->s11011(kChatKind,
                        fill(Language::get("rune", 31), escapeMarkup(win.name()), GameConfig::ColorMap::itemEx(rune["qly"].toInt()),
                            rune["name"].text()));
        EventManager::dispatch(EVENT_RUNE_GET_REWORD, d);
    });
    on([this](const msg::s12321& d) {
        // These are totals and replace the count, while s12322 brings what was just bought and
        // adds it: with 3 known and 2 bought, the entry becomes 5.
        for (const msg::RuneBought& bought : d.list()) runeLimitList[bought.id()] = bought.buy_num();
    });
    on([this](const msg::s12322& d) {
        if (d.code() != 1) return Message::showMsg(d.msg());
        runeLimitList[d.id()] += d.num();
        if (RuneConfig::getRuneInfoById(d.id())["type"].toInt() != RuneConfig::Essence)
            UIManager::addTipLayer(UIer::create("rune.RuneNewGet", Args(d.id())));
    });
    on([this](const msg::s12323& d) { runeUnlocked.insert(d.unlock().begin(), d.unlock().end()); });
    on([this](const msg::s12325& d) {
        curRuneTowerId = d.tower_id();
        if (d.type() == 1) EventManager::dispatch(EVENT_RUNE_TOWERNUM_UPDATE);
        checkTower();
    });
    on([](const msg::s12326& d) {
        BoxResults{.boxBid = d.item_bid(), .runes = {d.rune().begin(), d.rune().end()}, .runeStone = d.rune_compose_st()}.show();
    });

    // Tokens lie in the bag, essence is among the assets, and the role's power decides about the
    // tower, so each event runs the check that reads its value.
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &RuneController::checkGetItemRed);
    on(EVENT_ROLE_ASSETS_CHANGE_DELAY, &RuneController::dispatchRedEvent);
    on(EVENT_ROLE_INFO_CHANGE, Refresh(*this, [this] { checkTower(); }));
    on(EVENT_FUNCTION_OPEN_INIT, &RuneController::checkAll);
    on(EVENT_NEWFUNCTION_UNLOCK, [this](const FeatureUnlock& unlock) {
        if (unlock.openId == kFeature) checkAll();
    });
}

void RuneController::wear(const msg::RuneSlot& slot) {
    if (slot.pos() <= 0) return;
    const Rune rune = runeOf(slot.rune());
    // A rune without an id or a config row is stored as an empty one, so the slot still counts as
    // open.
    runeList[slot.pos()] = rune && rune.conf() ? rune : Rune();
}

// --- Requests

void RuneController::c12300() { Neter::send<msg::c12300>(); }
void RuneController::c12301() { Neter::send<msg::c12301>(); }
void RuneController::c12303(int pos, int64_t id) {
    Neter::send<msg::c12303>([=](auto& r) { r.set_pos(pos), r.set_id(id); });
}
void RuneController::c12316(const std::vector<int64_t>& ids, int type) {
    Neter::send<msg::c12316>([&](auto& r) { r.mutable_color()->Assign(ids.begin(), ids.end()), r.set_type(type); });
}
void RuneController::c12317(int64_t id) {
    Neter::send<msg::c12317>([=](auto& r) { r.set_id(id); });
}
void RuneController::c12318(int kind, bool buysTokens) {
    Neter::send<msg::c12318>([=](auto& r) { r.set_type(kind), r.set_is_buy(buysTokens); });
}
void RuneController::c12319() { Neter::send<msg::c12319>(); }
void RuneController::c12321() { Neter::send<msg::c12321>(); }
void RuneController::c12322(int id, int num) {
    Neter::send<msg::c12322>([=](auto& r) { r.set_id(id), r.set_num(num); });
}
void RuneController::c12324() {
    if (Role* role = GetRole()) role->stand();
    Neter::send<msg::c12324>();
}
void RuneController::c12325() { Neter::send<msg::c12325>(); }
void RuneController::c12327(int runeId, const std::vector<int64_t>& materials) {
    Neter::send<msg::c12327>([&](auto& r) { r.set_rune_id(runeId), r.mutable_cost_runes()->Assign(materials.begin(), materials.end()); });
}

// --- The bag

const std::vector<Rune>& RuneController::sortRuneBagList() {
    // Types below Crystal all become Crystal - 1 in the first key, so runes to wear are ranked
    // together and not split by type. The minus signs put high values first: quality 5 at level 1
    // gives -5 and comes before quality 4 at level 30 with -4. Type only breaks ties after that.
    // The bag itself is reordered, so places in it found earlier no longer hold.
    std::ranges::stable_sort(runeBagList, {},
        [](const Rune& rune) { return std::tuple(std::max(rune.type, RuneConfig::Crystal - 1), -rune.qly, -rune.lev, rune.type); });
    return runeBagList;
}

Rune RuneController::getHeightLevRune(int type, int quality) const {
    Rune best;
    const auto look = [&](const Rune& rune) {
        // Only a strictly higher level replaces the best, so on a tie the worn rune wins, as it is
        // looked at first. If nothing is above level 0, the result is the empty rune, which tests
        // as false.
        if (rune.type == type && rune.qly == quality && rune.lev > best.lev) best = rune;
    };
    for (const auto& [pos, rune] : runeList) look(rune);
    std::ranges::for_each(runeBagList, look);
    return best;
}

// --- Hints

bool RuneController::isHaveCanChangeRune(const Rune& worn) const {
    // Level doesn't count: for a worn rune of quality 3 and level 20, one of quality 4 and level 1
    // is better. An empty slot gives false.
    return worn && std::ranges::any_of(runeBagList, [&](const Rune& rune) { return rune.type == worn.type && rune.qly > worn.qly; });
}

bool RuneController::canRise(const Rune& worn) const {
    // The cost stands in the row of the present level; the next row is asked for only to stop at
    // the top.
    return worn && worn.nextConf() && RoleController::getInstance().roleAssetsVo.rune_exp >= worn.conf()["nextExp"].toInt64();
}

void RuneController::checkAll() {
    dispatchRedEvent();
    checkRuneGetFree();
    checkGetItemRed();
    checkTower();
}

void RuneController::dispatchRedEvent() {
    if (!Hooks::isFunctionOpenById(kFeature)) return;
    // Cleared first, because the loop only sets flags with |= and couldn't take back an old one.
    redPointInfo = {};
    std::set<int> worn;
    for (const auto& [pos, rune] : runeList) {
        redPointInfo.change |= isHaveCanChangeRune(rune);
        redPointInfo.rise |= canRise(rune);
        redPointInfo.isEmpty |= !rune;
        worn.insert(rune.type);
    }
    // The red dot below lights for an empty slot even if the bag has nothing for it. The hint of
    // becoming stronger also wants a rune of a type not yet worn.
    const bool hasNew = std::ranges::any_of(
        runeBagList, [&](const Rune& rune) { return RuneConfig::isWearable(rune.type) && !worn.contains(rune.type); });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRunesRed, static_cast<bool>(redPointInfo)});
    ForceUpController::getInstance().setIdList(kWayWear, redPointInfo.change || (redPointInfo.isEmpty && hasNew));
    ForceUpController::getInstance().setIdList(kWayRise, redPointInfo.rise);
}

void RuneController::checkRuneGetFree() {
    if (!Hooks::isFunctionOpenById(kFeature)) return;
    // Several events lead here, so the old timer goes first and at most one is pending.
    TimerTool::remove(nextFree_);
    const int64_t left = runeGetTime - GM::getCurServerTime();
    // With runeGetTime at 1000 and the server at 940, the check runs again after 60, finds nothing
    // left and sets isFreeGet. A time of 0 or in the past is free at once.
    if (left > 0) nextFree_ = after(static_cast<double>(left), [this] { checkRuneGetFree(); });
    isFreeGet = left <= 0;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kHuntRed, isFreeGet || hasToken});
}

void RuneController::checkGetItemRed() {
    hasToken = Hooks::bagItemNum(kToken) > 0;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kHuntRed, isFreeGet || hasToken});
}

bool RuneController::checkRuneTowerChallenge() const {
    const int next = RuneConfig::getNextRuneTower(curRuneTowerId);
    // Without a further floor there is nothing to climb, however strong the role is.
    if (!next || next == curRuneTowerId) return false;
    const Value& floor = DungConfig::getDungChallengeTipsConf(DungController::dungRuneTower, next);
    return floor && RoleController::getInstance().roleInfoVo.power >= floor["power"].toInt64();
}

void RuneController::checkTower() {
    const bool isStrong = checkRuneTowerChallenge();
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kTowerRed, isStrong});
    DungController::getInstance().setRedPointSingle(kTowerTab, isStrong);
}

// --- The hunt

void RuneController::gotRunes(const msg::s12318& d) {
    if (!d.code()) {
        if (d.msg() != kBagFull) return Message::showMsg(d.msg());
        SysDialogNewBox::show({.msgId = kAskResolve, .callback = [] { UIManager::loadUILayer(kRuneWindow, Tag{kResolveTab}); }});
        return;
    }
    runeGetTime = d.drop_cd();
    EventManager::dispatch(EVENT_RUNE_GET, d);
    // A result window that is already open isn't loaded again; the event just before carries the
    // same data.
    if (!UIManager::getRunningUILayer(kHuntResult)) UIManager::loadUILayer(kHuntResult, d);
    // Needs the runeGetTime set above: with the old value the free hunt just used would still look
    // available.
    checkRuneGetFree();
    checkGetItemRed();
}

CONTROLLER(RuneController)
OPENING(RuneController, c12325)
OPENING(RuneController, c12300)
OPENING(RuneController, c12301)
OPENING(RuneController, c12321)
