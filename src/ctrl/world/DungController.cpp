/*
 * Carries a dungeon run from the request to enter until the role is back, and keeps the counts of
 * the day's runs. c11100 asks to enter, s11102 fills curDungInfo and starts the run, s11103 brings
 * the result, and c11101 asks to leave. quit() clears the run, after s11101 or when the scene is
 * no longer a dungeon, and asks for the changed counts again. Those are kept in counts_ by type or
 * by single dungeon; a change goes through countChanged(), which tells the windows and works out
 * the red dots anew.
 */
#include "ctrl/world/DungController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/RuneConfig.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/SceneExit.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/events/DoubleDungeons.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/FriendsController.h"

using namespace GameConfig;

namespace {

enum Window {
    kPower = 205,
    kChooseItem = 245,
    kClear = 321,
    kTooWeak = 352,
    kSweepResult = 392,
    kPictures = 415,
    kRuneTowerClear = 429,
    kFloorClear = 431,
    kFail = 476,
    kOffer = 519
};
enum Notice { kRingStartsAt = 38902, kRingStartsAnew = 38903, kMysteryStartsAt = 48101, kSummonBoss = 48401 };
constexpr int kHall = 516, kHallLev = 40;  // kHallLev: from which it returns after a run
constexpr double kEntering = 5;  // seconds at most, whatever the server says
constexpr int kShrineKnownLev = 335;  // below, pictures explain the shrine
constexpr int kShrinePictures = 2, kPowerFeature = 188, kOfferFeature = 67, kRedTip = 168;

bool hasClearLine(int dungBid, int kind) {
    return std::ranges::any_of(
        DungConfig::getClearConf(dungBid).items(), [kind](const Value& line) { return line["showType"].toInt() == kind; });
}

// The floor of the rune tower gives something new.
bool opensRunes(int towerId) {
    const Value& floor = RuneConfig::getTowerData(towerId);
    return !floor["runeType"].empty() || floor["runePos"].toInt() > 0;
}

void standStill() {
    if (Role* role = GetRole()) role->stand();
}

}  // namespace

DungController::DungController() {
    DungeonService::provide();
    DungeonRuns::provide();
    SceneExit::define(*this, SceneMode::dungeon, [this] { c11101(); });
    // Gives the quit message of the current dungeon while the run lasts, and 0 once s11103 or
    // quit() has ended it.
    Hooks::dungeonQuitMsg.provide(*this, [this] { return _isInDung ? curDungInfo.config["quitId"].toInt() : 0; });
    Hooks::checkIsDoubleDung.provide(*this, &DungController::checkIsDoubleDung);

    // --- The run
    on([this](const msg::s11100& d) {
        Message::showMsg(d.msg());
        // A refusal lifts the block on entering at once, so the player can try again. After a
        // success it stays until s11102 resets it or its time runs out.
        if (d.code() != 1) TimerTool::remove(entering_);
        else if (enterCallBack_) enterCallBack_();
        SysDialogNewBox::setQuickTips(kSummonBoss, false);  // each run asks again
    });
    on(&DungController::s11101);
    on(&DungController::s11102);
    on(&DungController::s11103);
    on([](const msg::s11104& d) { UIManager::loadUILayer(kFloorClear, d); });
    on(&DungController::s11107);
    on([](const msg::s11109& d) { EventManager::dispatch(EVENT_DUNG_SHOW_MSG, d); });
    on([](const msg::s11155& d) { EventManager::dispatch(EVENT_DUNG_DEMONS_JUDGE, d); });
    on([](const msg::s11156& d) { EventManager::dispatch(EVENT_DUNG_MOUNT, d); });
    on([](const msg::s11157& d) { EventManager::dispatch(EVENT_DUNG_MASTER, d); });
    on([this](const msg::s11158& d) {
        // Lines are kept by number and a new value replaces the old one, since begin() has to send
        // them all again to a new panel.
        for (const msg::SideLine& line : d.list()) sideLines_[line.line()] = {line.val().begin(), line.val().end()};
        tellSideLines();
    });
    on([this](const msg::s11160& d) {
        _dropItems = {d.list().begin(), d.list().end()};
        _dropNum = 0;
        // The total counts pieces, not entries: stacks of 3 and 2 make 5.
        for (const msg::DungeonItem& item : _dropItems) _dropNum += static_cast<int>(item.num());
        EventManager::dispatch(EVENT_DUNG_DROP_LIST, d);
        EventManager::dispatch(EVENT_DUNG_DROP_REFRESH);
    });
    on([](const msg::s11164& d) { EventManager::dispatch(EVENT_DUNG_SHRIME_TOWER_NUM, d); });
    on([](const msg::s11166& d) {
        // Opens the choice only while nothing has been chosen and there is something to choose
        // from.
        if (d.choose().empty() && !d.items().empty()) UIManager::loadUILayer(kChooseItem, d);
    });
    on([](const msg::s10346&) {
        if (auto animation = UIer::create("dungeon.DungeonKillAnim")) UIManager::addTipLayer(std::move(animation));
    });
    on(EVENT_ROLE_BUFF_CHANGE, &DungController::tellSideRates);
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        // A new map has ended the automatic battle, and only now has the main screen the run's panel.
        if (change.mode == SceneMode::dungeon)
            beginning_ = after(0, [this] {
                if (_isInDung) begin();
            });
        else if (change.lastMode == SceneMode::dungeon) quit();
    });

    // --- The runs of the day
    on([this](const msg::s11106& d) {
        std::set<int> bids;
        // Only the dungeons named in the message change; counts of others stay as they were.
        for (const msg::DungeonCount& count : d.list())
            counts_[{OfDungeon, count.bid()}] = {count.times(), count.buy_times()}, bids.insert(count.bid());
        countChanged(OfDungeon, bids);
    });
    on([this](const msg::s11130& d) {
        // For a type, times is the number of runs used; for a single dungeon it is the number
        // left. runsOf() evens this out.
        counts_[{OfType, d.type()}] = {d.times(), d.buy_times()};
        for (const msg::DungeonPass& pass : d.list()) stars_[pass.bid()] = pass.star();
        countChanged(OfType, {d.type()});
        EventManager::dispatch(EVENT_DUNG_TYPE_LIST_INFO, d);
    });
    on(&DungController::s11151);
    on([this](const msg::s11152& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1) return;
        // One purchase adds one here, while s11153 sets the totals the server knows.
        ++_buffBuyList[d.type()];
        EventManager::dispatch(EVENT_DUNG_BUFF_BUY);
    });
    on([this](const msg::s11153& d) {
        for (const msg::Inspired& kind : d.list()) _buffBuyList[kind.type()] = kind.num();
        EventManager::dispatch(EVENT_DUNG_BUFF_BUY);
    });
    on(&DungController::s11138);
    on([](const msg::s11125& d) {
        for (const msg::DungeonSweep& sweep : d.list()) {
            // A result window that is already open gets the sweep through the event. Without one,
            // the window is loaded with the sweep as its argument, so several sweeps do not stack
            // windows.
            EventManager::dispatch(EVENT_DUNG_SWEEP_RESULT, sweep);
            if (!UIManager::getRunningUILayer(kSweepResult)) UIManager::loadUILayer(kSweepResult, sweep);
        }
    });
    on([this](const msg::s11161& d) {
        for (const msg::DungeonCd& cd : d.list()) dungCDTbl[cd.bid()] = cd.timeout();
        EventManager::dispatch(EVENT_DUNG_CD);
    });
    on([this](const msg::s11163& d) { mysteryFloor = d.floor(); });
    on([this](const msg::s11167& d) {
        for (const msg::DungeonMerge& merge : d.list()) merges_[merge.dung_type()] = merge.ext_cnt();
        EventManager::dispatch(EVENT_DUNG_MERGE);
    });
    on([](const msg::s11113& d) { Message::showMsg(d.msg()); });
    on([](const msg::s11137& d) { EventManager::dispatch(EVENT_DUNG_BOSS_REFRESH, d); });
    on([](const msg::s11144& d) {
        // Here any code but 0 is a success, unlike the answers above that need exactly 1.
        if (d.code()) EventManager::dispatch(EVENT_DUNG_BOX_ID, d.drop_id());
        else Message::showMsg(d.msg());
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, &DungController::getDungTimes);
    on(EVENT_ROLE_LEVEL_UP, &DungController::checkRed);
    on(EVENT_NEWFUNCTION_UNLOCK, &DungController::checkRed);  // a tab opens after the level has come
}

// --- What others ask about the run

DungController::AutoRule DungController::autoRule() const {
    const Value &rule = curDungInfo.config["autoRule"], &place = rule.at(1);
    return {rule.at(0).toInt(), {place.at(0).toInt(), place.at(1).toInt()}, place.at(2).toInt()};
}

bool DungController::autoCollect() const { return curDungInfo.config["autoCollect"].toInt() == 1; }
bool DungController::enterAuto() const { return curDungInfo.config["enterAuto"].toInt() == 1; }
int DungController::reliveCd() const { return curDungInfo.config["reliveCd"].toInt(); }

// --- Entering

void DungController::c11100(int dungBid, int npcId, int floor, int type) {
    const auto enter = [=, this] {
        if (entering_) return;
        // The timer does nothing when it ends; it serves as a flag that clears itself if no answer
        // arrives.
        entering_ = after(kEntering, [] {});
        standStill();
        Neter::send<msg::c11100>([=](auto& r) { r.set_dung_bid(dungBid), r.set_floor(floor), r.set_npc_id(npcId), r.set_type(type); });
    };
    const auto checkPower = [=] {
        const Value& row = DungConfig::getDataByBid(dungBid);
        // For a dungeon that the config does not have, nothing is sent or shown.
        if (!row) return;
        // Power equal to the advised value is enough. With 50000 advised, 49999 brings the warning
        // and 50000 enters directly.
        const bool isTooWeak = RoleController::getInstance().roleInfoVo.power <
            DungConfig::getDungChallengeTipsConf(row["dekaronId"].toInt(), floor)["power"].toInt64();
        // The warning gets the same `enter`, so going on from there still meets the check of
        // entering_.
        if (isTooWeak) UIManager::loadUILayer(kTooWeak, dungBid, floor, std::function<void()>(enter));
        else enter();
    };
    SceneExit::goElsewhere(checkPower);
}

void DungController::s11102(const msg::s11102& d) {
    Pathfinding::getInstance().stop(true);
    // A failure window or a delayed begin() left from the run before would otherwise come up in
    // the new one.
    for (Timer* timer : {&ending_, &beginning_}) TimerTool::remove(*timer);
    TimerTool::resetDelay(entering_, AskOnce::kLook);  // the second of two taps enters no other run
    const Value& row = DungConfig::getDataByBid(d.dung_bid());
    // Must be filled before begin(), which reads the config for the automatic battle and sends the
    // whole record to the panel. A cost count of 0 is taken as 1.
    curDungInfo = {d.start_time(), d.end_time(), row["type"].toInt(), d.floor(), row, d.dung_bid(), std::max(1, d.cost_cnt())};
    _isInDung = true;
    _dropNum = 0;
    _dropItems.clear();
    sideLines_.clear();
    begin();
    if (curDungInfo.type == DungeonType::shrine && RoleController::getInstance().roleBaseVo.lev < kShrineKnownLev)
        UIManager::loadUILayer(kPictures, kShrinePictures);
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GuideTriggerType::Dungeon, d.dung_bid());
}

// Can run twice for one run: from s11102, and again when the scene mode turns to dungeon. It
// therefore only repeats what is already known and resets nothing.
void DungController::begin() {
    if (auto* battle = AutoBattle::get()) enterAuto() ? battle->startHangUp(HangUpType::Attack) : battle->stopHangUp("进入副本不开启挂机");
    EventManager::dispatch(EVENT_DUNG_ENTER, curDungInfo);
    tellSideLines();  // the panel is a new one
}

void DungController::tellSideLines() {
    std::vector<DungeonLine> lines;
    for (const auto& [line, val] : sideLines_) lines.push_back({line, val});
    EventManager::dispatch(EVENT_DUNG_SIDE_INFO, lines);
}

void DungController::s11107(const msg::s11107& d) {
    const int floor = d.start_floor();
    if (d.dung_type() == DungeonType::ring) {
        // Starting on floor 5 names floors 5 and 4. A start on floor 1 is explained only if the
        // role has been higher before.
        if (floor > 1) SysDialogNewBox::show({.msgId = kRingStartsAt, .params = {std::to_string(floor), std::to_string(floor - 1)}});
        else if (d.max_floor() > 1) SysDialogNewBox::show({.msgId = kRingStartsAnew});
    }
    if (d.dung_type() != DungeonType::mystery || floor <= 1) return;
    const Value& group = DungConfig::getMysteryClass(floor);
    const auto& floors = group["floor"].items();
    // The second parameter is the floor's place within its class, from 1: in a class of floors 11,
    // 12 and 13, floor 12 gives 2. The dialog closes with the run, as it speaks of its start.
    if (group)
        closeWithRun(SysDialogNewBox::show({.msgId = kMysteryStartsAt,
            .params = {group["name"].text(), std::to_string(std::ranges::find(floors, Value(floor)) - floors.begin() + 1)}}));
}

// What the panel shows of the role's buffs, it asks for anew.
void DungController::tellSideRates() {
    // Only these two types have a line that depends on the role's buffs; for others the line stays
    // 0 and nothing is sent.
    const int line = curDungInfo.type == DungeonType::demon ? 2 : curDungInfo.type == DungeonType::thunderTemple ? 5 : 0;
    if (line) EventManager::dispatch(EVENT_DUNG_SIDE_INFO, std::vector<DungeonLine>{{line, {0}}});
}

// --- The end of a run

void DungController::s11103(const msg::s11103& d) {
    const Value& row = DungConfig::getDataByBid(d.dung_bid());
    isPass = d.is_pass() != 0;
    _isInDung = false;
    TimerTool::remove(ending_);
    EventManager::dispatch(EVENT_DUNG_CLEAR, DungeonClear{isPass, row});

    // A failed mystery run shows the result window at once, other types the failure window a
    // second later. The delay is held in ending_, so quitting or entering again within that second
    // cancels it.
    if (!isPass) {
        if (row["type"].toInt() == DungeonType::mystery) UIManager::loadUILayer(kClear, d);
        else ending_ = after(1, [] { UIManager::loadUILayer(kFail); });
        return;
    }
    if (row["endCalcType"].toInt() > 0) {
        if (d.dung_bid() == dungMarry) {
            UIManager::loadUILayer(kClear, d);
            UIManager::closeRunningUILayer(kChooseItem);
        } else if (d.dung_bid() != curDungInfo.bid) {
            return;
        } else {
            ending_ = after(1, [d] {
                UIManager::loadUILayer(
                    hasClearLine(d.dung_bid(), DungeonClearShowType::runeTowerShow) && opensRunes(d.tower_id()) ? kRuneTowerClear : kClear,
                    d);
            });
        }
    } else if (row["endDown"].toInt() <= 0) {
        c11101();  // otherwise the exit counts down
    }
    // Remembered for the guides, which backToHall() checks once the role is out.
    if (d.tower_id()) towers_.push_back(d.tower_id());
}

void DungController::c11101(bool isFromHall) {
    if (!isInDungeon()) return;
    // Has to outlast the wait for the server's answer; backToHall() reads it and puts it back to
    // false.
    isFromHall_ = isFromHall;
    standStill();
    Neter::send<msg::c11101>([this](auto& r) { r.set_dung_bid(curDungInfo.bid); });
}

// A refused exit changes nothing but shows the message. Otherwise the run is cleared now and the
// windows follow a second later.
void DungController::s11101(const msg::s11101& d) {
    if (d.code() != 1) return Message::showMsg(d.msg());
    quit();
    // lastType_ is copied after quit() has set it. If the scene change has already ended the run,
    // quit() does nothing and the type from that earlier call is still there.
    after(1, [this, type = lastType_] {
        backToHall(type);
        offerFriends(type);
    });
}

// Who has fought side by side in the first days may become friends.
void DungController::offerFriends(int dungType) {
    const Value &rule = GetConfig("sns")["misc"], &days = rule["snsOpenDay"];
    const int today = Hooks::openServerDays();
    // Both ends of the range count: with days 1 to 3, the offer can come on day 3 but not on day
    // 4.
    if (!Hooks::isFunctionOpenById(kOfferFeature) || today < days.at(0).toInt() || today > days.at(1).toInt()) return;
    if (std::ranges::count(rule["snsRecommandDung"].items(), Value(dungType)) && !FriendsController::getInstance().getTeamStrangers().empty())
        UIManager::loadUILayer(kOffer);
}

// The role is out: it has left, or has found itself elsewhere.
void DungController::quit() {
    // Leaving can be noticed twice, by the server's answer and by the scene change. The second
    // call stops here, so the event and the requests go out once.
    if (!isInDungeon()) return;
    // Copied first, as the next line wipes the record and the requests below still need both
    // values. Listeners of EVENT_DUNG_QUIT already find the record empty.
    const auto [type, bid] = std::pair(curDungInfo.type, curDungInfo.bid);
    curDungInfo = {};
    lastType_ = type;
    _isInDung = false;
    _buffBuyList.clear();
    TimerTool::remove(ending_);
    EventManager::dispatch(EVENT_DUNG_QUIT);

    // What the run has changed, before the hall shows it.
    if (counts_.contains({OfType, type})) c11130(type);
    if (counts_.contains({OfDungeon, bid})) c11106({bid});
    if (type == DungeonType::mystery) c11163();
}

void DungController::backToHall(int dungType) {
    // The exchange resets the mark for the next run whichever way this goes. From level 40 the
    // windows listed for the type open, each with its tabs; at 39 none do.
    if (!std::exchange(isFromHall_, false) && RoleController::getInstance().roleBaseVo.lev >= kHallLev)
        for (const Value& window : DungConfig::getBox("panel")[dungType].items()) {
            std::vector<int> tabs;
            for (const Value& tab : window["tab"].items()) tabs.push_back(tab.toInt());
            UIManager::loadUILayer(window["layerId"].toInt(), Tag(tabs));
        }
    if (!isPass && Hooks::isFunctionOpenById(kPowerFeature)) {
        // Reset so that one failure brings the hint once, not after each later exit.
        isPass = true;
        UIManager::loadUILayer(kPower);
        RechargeActController::getInstance().checkIsOpenFRTips();
    }
    if (auto* guides = GuideService::get())
        for (int tower : towers_) guides->checkGuideTrigger(GuideTriggerType::FuWenTower, tower);
}

void DungController::closeWithRun(UIer* window) {
    if (!window) return;
    // The listeners belong to the window, not to this controller, and either event closes it: a
    // clear, or an exit without one.
    for (const auto& over : {EVENT_DUNG_CLEAR, EVENT_DUNG_QUIT}) EventManager::on(*window, over, [window] { window->removeUI(false); });
}

void DungController::c11165(ShrineAct act, int arg, int element) {
    Neter::send<msg::c11165>([=](auto& r) { r.set_type(act), r.set_arg(arg), r.set_arg2(element); });
}
void DungController::c11166(int itemBid) {
    Neter::send<msg::c11166>([=](auto& r) { r.set_item_bid(itemBid); });
}

// --- The runs of the day

std::optional<DungController::Runs> DungController::runsOf(int kind, int key) const {
    const auto known = counts_.find({kind, key});
    if (known == counts_.end()) return {};
    const auto [times, buyTimes] = known->second;
    const int most = (kind == OfType ? DungConfig::getDungCountByType(key) : DungConfig::getDataByBid(key)["times"].toInt()) + buyTimes;
    return Runs{kind == OfType ? most - times : times, most, std::max(0, DungConfig::getBuyCount(kind, key) - buyTimes)};
}

// Nothing means that the count is not known yet, which differs from 0 bought.
std::optional<int> DungController::bought(int kind, int key) const {
    const auto known = counts_.find({kind, key});
    return known == counts_.end() ? std::nullopt : std::optional(known->second.buyTimes);
}

int DungController::starOf(int dungBid) const {
    const auto star = stars_.find(dungBid);
    return star == stars_.end() ? 0 : star->second;
}

int DungController::getDungMerge(int dungType) const {
    const auto merge = merges_.find(dungType);
    return merge == merges_.end() ? 0 : merge->second;
}

// A non-empty list from the opening event replaces the daily one; the two are not joined.
bool DungController::checkIsDoubleDung(int dungType) {
    const std::vector<int>* opening = Hooks::openDoubleDungeons();
    const auto& types = opening && !opening->empty() ? *opening : DoubleDungeons::getInstance().dailyDungDouble;
    return std::ranges::find(types, dungType) != types.end();
}

void DungController::s11151(const msg::s11151& d) {
    if (!d.code()) return Message::showMsg(d.msg());
    const int kind = d.type() ? OfDungeon : OfType;
    if (const auto count = counts_.find({kind, d.arge()}); count != counts_.end()) {
        ++count->second.buyTimes;
        // A purchase raises what is left for a single dungeon directly. For a type, buyTimes alone
        // does it: 3 runs used of 3 leave 0, and with one bought 4 - 3 leaves 1.
        if (kind == OfDungeon) ++count->second.times;
        countChanged(kind, {d.arge()});
    }
    // The server may name a window to open after the purchase, with its tabs; 0 opens none.
    if (d.ui_code() > 0) UIManager::loadUILayer(d.ui_code(), Tag(std::vector<int>(d.ui_args().begin(), d.ui_args().end())));
}

void DungController::s11138(const msg::s11138& d) {
    // Comes before the check of the code, as a refusal is an answer too, and c11138 sends its
    // requests through sweeps_.
    sweeps_.answered();
    if (!d.ret_code()) return Message::showMsg(d.ret_str());
    shrineSweepNum = d.boss_num();
    const int type = DungConfig::getDataByBid(d.dung_bid())["type"].toInt();
    const auto [kind, key] = DungConfig::isCountedByType(type) ? std::pair(OfType, type) : std::pair(OfDungeon, d.dung_bid());
    const auto count = counts_.find({kind, key});
    if (count == counts_.end()) return;
    // The sign follows the two ways of counting: used runs go up for a type, remaining runs go
    // down for a single dungeon.
    count->second.times += kind == OfType ? 1 : -1;
    countChanged(kind, {key});
}

void DungController::countChanged(int kind, const std::set<int>& keys) {
    // Listeners get single dungeons as one set, but types one by one.
    if (kind == OfDungeon) EventManager::dispatch(EVENT_DUNG_TIMES, keys);
    else
        for (int type : keys) EventManager::dispatch(EVENT_DUNG_COUNT, type);
    checkRed();
}

// A tab of the hall shows the runs of its type of dungeons, or where each has its own, those of the first.
void DungController::checkRed() {
    for (const auto& [key, windows] : DungConfig::getBox("panel").entries()) {
        const int type = Value(key).toInt();
        const auto dungeons = DungConfig::getDungBidsByType(type);
        // Only the first window listed for a type is looked at, and it must be the hall; types
        // shown elsewhere get no dot from here.
        if (windows.at(0)["layerId"].toInt() != kHall || dungeons.empty()) continue;
        const auto runs = DungConfig::isCountedByType(type) ? runsOf(OfType, type) : runsOf(OfDungeon, dungeons.front());
        // One dungeon of the type within the role's level is enough. Without this a dot would
        // point to runs the role cannot start.
        const bool isReached = std::ranges::any_of(
            dungeons, [](int bid) { return DungConfig::getDataByBid(bid)["lev"].toInt() <= Hooks::roleLevel(); });
        const Value& tab = windows.at(0)["tab"];
        // While the runs are unknown the dot keeps its last state instead of going out.
        if (runs) setRedPoint(tab.at(0).toInt(), tab.at(1).toInt(), runs->left > 0 && isReached);
    }
    tellRed();
}

void DungController::setRedPoint(int page, int tab, bool state) {
    // Pages and tabs count from 1, the config from 0: page 2, tab 3 is read at 1 and 2. A page or
    // tab of 0 must not be passed.
    const Value& shown = DungConfig::getBox("show").at(static_cast<size_t>(page) - 1).at(static_cast<size_t>(tab) - 1);
    // While the tab's feature is closed its dot is left untouched; checkRed() runs again on
    // EVENT_NEWFUNCTION_UNLOCK to set it then.
    if (!shown || Hooks::isFunctionOpenById(shown["openId"].toInt())) (page == 1 ? redListSingle : redListTeam)[tab] = state;
}

void DungController::tellRed() {
    const auto isAny = [](const std::map<int, bool>& dots) { return std::ranges::any_of(dots, [](const auto& dot) { return dot.second; }); };
    // Both pages share one dot on the main screen, lit as long as a tab on either has one.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = kRedTip, .state = isAny(redListSingle) || isAny(redListTeam)});
}

// Types with a common count are asked for one by one, the two dungeons with counts of their own in
// a single request. The answers fill counts_ and so bring the red dots up to date.
void DungController::getDungTimes() {
    for (const auto& [type, runs] : DungConfig::getBox("typeCnt").entries()) c11130(Value(type).toInt());
    c11106({dungExpBid, dungShrine});
}

void DungController::c11106(const std::vector<int>& dungBids) {
    Neter::send<msg::c11106>([&](auto& r) { r.mutable_bid()->Assign(dungBids.begin(), dungBids.end()); });
}
void DungController::c11130(int dungType) {
    Neter::send<msg::c11130>([=](auto& r) { r.set_type(dungType); });
}
// The flag tells what `key` is: a dungeon's id if true, a type if false. s11151 gets both back and
// finds the count by them.
void DungController::c11151(bool isOfDungeon, int key) {
    Neter::send<msg::c11151>([=](auto& r) { r.set_type(isOfDungeon), r.set_arge(key); });
}
void DungController::c11152(int kind) {
    Neter::send<msg::c11152>([=](auto& r) { r.set_type(kind); });
}
void DungController::c11138(int dungBid, int times, int bossNum) {
    sweeps_([=] { Neter::send<msg::c11138>([=](auto& r) { r.set_dung_bid(dungBid), r.set_times(times), r.set_boss_num(bossNum); }); });
}
void DungController::c11161(int dungBid, int type) {
    Neter::send<msg::c11161>([=](auto& r) { r.set_bid(dungBid), r.set_type(type); });
}
void DungController::c11163() { Neter::send<msg::c11163>(); }
void DungController::c11167(int dungType, int extra, int type) {
    Neter::send<msg::c11167>([=](auto& r) { r.set_dung_type(dungType), r.set_ext_cnt(extra), r.set_type(type); });
}
void DungController::c11112(const std::vector<int>& list) {
    Neter::send<msg::c11112>([&](auto& r) { r.mutable_list()->Assign(list.begin(), list.end()); });
}
void DungController::c11113(int64_t rid, const std::string& srvId) {
    Neter::send<msg::c11113>([&](auto& r) { r.set_rid(rid), r.set_srv_id(srvId); });
}
void DungController::c11137() { Neter::send<msg::c11137>(); }
void DungController::c11144(int dungBid, int floor) {
    Neter::send<msg::c11144>([=](auto& r) { r.set_dung_bid(dungBid), r.set_floor(floor); });
}

// The numbers after a request's name are its arguments, so a change to the parameters of c11161 or
// c11167 has to be made here too.
CONTROLLER(DungController)
OPENING(DungController, getDungTimes)
OPENING(DungController, c11161, 0, 2)
OPENING(DungController, c11163)
OPENING(DungController, c11167, 0, 0, 0)
