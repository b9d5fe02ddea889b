/*
 * Follows the guild war between servers: whether it is open, whether the own guild attends, who
 * holds which crystal, and which rewards the leader can still allot. Crystal looks live in
 * elemTypes_, which 11753 rebuilds and 11755 updates; crystals that already stand in the scene are
 * changed directly, and others can get their look through setElemId. The ready phase limits
 * walking until a status or a timer ends it. Reward states come separately for isKf 0 and 1, and
 * the red dots follow from them, from the role's position and from whether the war is open.
 */
#include "ctrl/guild/FactionBattleSrvController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/figure/Elem.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/world/MapController.h"
#include "ctrl/world/SceneController.h"

using namespace GameConfig;

namespace {

constexpr int kGuild = 346, kFailure = 347, kVictory = 396, kPictures = 415, kRecord = 561;  // windows
constexpr int kWarPictures = 3, kResultStays = 5;  // a page; seconds
constexpr int kInvitation = 28;  // a quick tip
constexpr int kGiven = 66;  // a text
constexpr int kNobodys = 8511, kSides = 2;  // looks of crystals; those of the sides follow
constexpr int kLeader = 1;
enum Phase { Ready1 = 2, Fight1, Ready2 = 5, Fight2 };

const Value& rules() { return GetConfig("KfGuildWar")["conf"]; }
// Side 1 gives 8512 and side 2 gives 8513; anything else, 0 included, gives the look 8511 of a
// crystal that is nobody's.
int lookOf(int side) { return side >= 1 && side <= kSides ? kNobodys + side : kNobodys; }
int ownSide() { return RoleController::getInstance().roleBaseVo.mode_ex_id; }
bool isInBattle() { return SceneController::getInstance().sceneMode == SceneMode::factionbattlesrv; }
void checkIcons() {
    if (auto* icons = IconMenu::get()) icons->checkDailyTime();
}

}  // namespace

FactionBattleSrvController::FactionBattleSrvController() {
    provide();
    Hooks::isBattleSrvOpen.provide(*this, [this] { return isSrvBattle; });
    Hooks::isShowVSTable.provide(*this, [this] { return isSrvBattle && battleState_ != 0; });
    Hooks::isFactionBattleSrvIn.provide(*this, [this] { return canSrvBattleIn_; });
    // A crystal that is not in the map counts as nobody's.
    Hooks::crystalResId.provide(*this, [this](int bid) { return elemTypes_.contains(bid) ? elemTypes_.at(bid) : kNobodys; });
    SceneExit::define(*this, SceneMode::factionbattlesrv, [this] { c11754(); });
    initElemRes();

    on([this](const msg::s11750& d) {
        isSrvBattle = d.can_kf() == 1;
        // The reward states are asked for only while the war is open. The dots are refreshed at
        // once as well, because a closed war must put them out and no answer would come to do it.
        if (isSrvBattle) c11757(0), c11757(1);
        refreshDots();
    });
    on(&FactionBattleSrvController::setBattleState);
    on([this](const msg::s11752& d) {  // the same, without having been asked for
        // The copy goes through the serialized bytes, so it holds only as long as 11751 and 11752
        // have the same field numbers and types.
        msg::s11751 record;
        record.ParseFromString(d.SerializeAsString());
        setBattleState(record);
    });
    on([this](const msg::s11759& d) {
        // This must run before attend is overwritten, as it needs the former value. Code 1 twice
        // in a row keeps isInvited_, so no second tip comes; after a code 0 in between, attend was
        // false, the flag falls and the next war invites again.
        isInvited_ = isInvited_ && attend;  // once for each war, though it is told again after a lost connection
        attend = d.code() == 1;
        auto& tips = NewTipsManager::getInstance();
        if (attend) c11751();
        if (!attend) tips.removeTips(kInvitation, 0, true);
        else if (!isInvited_ && !isInBattle() && !UIManager::getRunningUILayer(kGuild)) {
            // Set only when the tip is really given. If the role was in battle or had the guild
            // window open, a later 11759 can still invite it.
            isInvited_ = true;
            tips.addTips(kInvitation, {.uiId = kGuild, .args = Args(Tag{4, 5})});
        }
        FactionController::getInstance().setRedPoint(FactionController::WarOpen, attend);
        checkIcons();
    });
    on([this](const msg::s11760& d) {
        canSrvBattleIn_ = d.code() == 1;
        checkIcons();
    });
    on(EVNET_ACTIVITY_ICON, [this](const std::vector<ActivityIcon>& changed) {
        for (const ActivityIcon& one : changed) {
            if (one.id != ActivityIconId::factionbattlesrv) continue;
            // Asked for whether the icon appears or goes, since the status of the battle may
            // change with either.
            c11751();
            if (one.status) continue;
            // Besides ending the attendance, this makes the next 11759 drop isInvited_, so that a
            // new war can invite again.
            attend = false;
            FactionController::getInstance().setRedPoint(FactionController::WarOpen, false);
        }
    });
    hearBattle();
    hearRewards();
}

void FactionBattleSrvController::setBattleState(const msg::s11751& d) {
    // Only the status is kept; the event carries the whole message to its listeners.
    battleState_ = d.status();
    EventManager::dispatch(EVENT_FACTION_BATTLE_SRV_INFO, d);
}

// --- The own battle

void FactionBattleSrvController::hearBattle() {
    on([this](const msg::s11753& d) {
        enterInfo_ = d;
        // All crystals go back to nobody's first, so that one missing from both sides' lists does
        // not keep its former owner.
        initElemRes();
        for (const msg::WarSide& side : d.guilds())
            for (const int crystal : side.crystal_bids()) elemTypes_[crystal] = lookOf(side.faction_id());
        // Only crystals that exist in the scene and look different are changed. The map keeps the
        // look for the others.
        for (const auto& [crystal, look] : elemTypes_)
            if (Elem* elem = EntityManager::getInstance().getElemByBid(crystal); elem && elem->getInfo()->res_id != look)
                elem->changeRes(look);
        // A status outside these four leaves isReady_ as it was.
        if (d.status() == Ready1 || d.status() == Ready2) isReady_ = true;
        if (d.status() == Fight1 || d.status() == Fight2) isReady_ = false;
        // Without removing the old timer, one from an earlier message could end a newer ready
        // phase too soon.
        TimerTool::remove(begins_);
        // The timer lifts the limit on time even if no further status arrives. With a ready time
        // of 1000 and a clock at 990 it waits 10; a time already past waits 0.
        if (d.ready_time() > 0)
            begins_ = after(
                static_cast<double>(std::max<int64_t>(d.ready_time() - GM::getCurServerTime(), 0)), [this] { isReady_ = false; });
        EventManager::dispatch(EVENT_FACTION_BATTLE_SRV_ENTER, SceneTimes{.end = d.end_time(), .begin = d.ready_time()});
    });
    on([this](const msg::s11755& d) {
        constexpr int kTaken = 4;
        // Of the scores only the entry with code 4 matters here: its value is the crystal that the
        // side has taken.
        for (const msg::WarScore& info : d.infos())
            if (info.code() == kTaken) setOwner(static_cast<int>(info.val()), d.faction_id());
    });
    on([this](const msg::s11756& d) {
        UIManager::closeRunningUILayer(kPictures);
        // The callback opens the record later, so it holds copies of the result and of the sides;
        // enterInfo_ may have been replaced by then.
        UIManager::loadUILayer(d.is_win() == 1 ? kVictory : kFailure, kResultStays,
            std::function<void()>([d, sides = enterInfo_] { UIManager::loadUILayer(kRecord, d, sides); }));
        c11751();
    });
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        if (change.lastMode == SceneMode::factionbattlesrv && change.mode != change.lastMode) {
            // Owners from the battle that was left must not show in the next one.
            initElemRes();
            UIManager::closeRunningUILayer(kPictures);
        }
        if (change.mode != SceneMode::factionbattlesrv) return;
        NewTipsManager::getInstance().removeTips(kInvitation, 0, true);
        // The main screen, which hears of the new scene only now, closes all windows first.
        after(0, [] { UIManager::loadUILayer(kPictures, kWarPictures); });
    });
}

void FactionBattleSrvController::initElemRes() {
    elemTypes_.clear();
    for (const Value& row : rules()["crystal_location"].items()) elemTypes_[row.at(0).toInt()] = kNobodys;
}

void FactionBattleSrvController::setOwner(int crystal, int side) {
    // The map is written even when the crystal is not in the scene, so that setElemId finds the
    // right look later.
    elemTypes_[crystal] = lookOf(side);
    if (Elem* elem = EntityManager::getInstance().getElemByBid(crystal)) elem->changeRes(lookOf(side));
}

void FactionBattleSrvController::setElemId(ElemVo& elem) {
    // Elements that are not in the map keep the look they came with.
    if (const auto look = elemTypes_.find(elem.bid); look != elemTypes_.end()) elem.res_id = look->second;
}

bool FactionBattleSrvController::isOwnElem(SceneObject& figure) const {
    const auto* elem = dynamic_cast<const Elem*>(&figure);
    // Ownership is read from the look. The test of ownSide is needed because side 0 maps to 8511,
    // and a role without a side would otherwise own every neutral crystal.
    return isInBattle() && elem && ownSide() && elem->getInfo()->res_id == lookOf(ownSide());
}

// Until the battle begins nobody leaves the place around the start of his side.
Cell FactionBattleSrvController::moveLimit(Cell cell) const {
    // Leaving the scene does not clear isReady_, so the scene is tested too.
    if (!isInBattle() || !isReady_) return cell;
    const Value& start = rules()[ownSide() == 1 ? "faction_red_xy" : "faction_blue_xy"];
    const int x = start.at(0).toInt(), y = start.at(1).toInt(), reach = rules()["ready_distance"].toInt();
    // With a start of (100, 60) and a reach of 15, the cell (130, 50) becomes (115, 50).
    return {std::clamp(cell.x, x - reach, x + reach), std::clamp(cell.y, y - reach, y + reach)};
}

// --- The guild's rewards

void FactionBattleSrvController::hearRewards() {
    on([this](const msg::s11757& d) {
        // Keyed by is_kf, so the answers to c11757(0) and c11757(1) do not overwrite each other.
        dispatchState[d.is_kf()] = d;
        refreshDots();
        EventManager::dispatch(EVENT_FACTION_BATTLE_SRV_REWARD_STATE, d);
    });
    on([this](const msg::s11758& d) {
        if (d.code() != 1) return;
        // The state is asked for again instead of being changed here, and the answer then
        // refreshes the dots.
        c11757(d.is_kf());
        Message::showMsg(Language::get("faction", kGiven));
    });
    // The rewards belong to the guild, so a change of guild makes the stored states stale.
    on(EVENT_ROLE_FACTION_CHANGE, [this] {
        if (isSrvBattle) c11757(0), c11757(1);
    });
    on(EVENT_ROLE_BASE_CHANGE, [this](const RoleBaseChange& change) {
        // The position decides who may allot, so the dots can change without any new state from
        // the server.
        if (change.originData.guild_position != change.curData.guild_position) refreshDots();
    });
}

bool FactionBattleSrvController::canAllot(int isKf) const {
    // Nothing can be allotted before the state has arrived, while its seq is 0, after it was
    // allotted, or by anyone but the leader.
    const auto state = dispatchState.find(isKf);
    return state != dispatchState.end() && state->second.seq() && !state->second.allot_status() &&
        RoleController::getInstance().roleBaseVo.guild_position == kLeader;
}

// The page that gives them is there only while this server takes part.
void FactionBattleSrvController::refreshDots() {
    auto& guild = FactionController::getInstance();
    // State 1 feeds the dot for the war's rewards, state 0 the one for the places.
    guild.setRedPoint(FactionController::WarRewards, isSrvBattle && canAllot(1));
    guild.setRedPoint(FactionController::PlaceRewards, isSrvBattle && canAllot(0));
}

// --- Requests

void FactionBattleSrvController::c11750() { Neter::send<msg::c11750>(); }
void FactionBattleSrvController::c11751() { Neter::send<msg::c11751>(); }
void FactionBattleSrvController::c11753() { Neter::send<msg::c11753>(); }
void FactionBattleSrvController::c11754() { Neter::send<msg::c11754>(); }
void FactionBattleSrvController::c11757(int isKf) {
    Neter::send<msg::c11757>([&](auto& r) { r.set_is_kf(isKf); });
}
// A successful answer asks for the state of the same isKf by itself, so callers need not send
// c11757 afterwards.
void FactionBattleSrvController::c11758(int isKf, int64_t rid, const std::string& srvId) {
    Neter::send<msg::c11758>([&](auto& r) { r.set_is_kf(isKf), r.set_rid(rid), r.set_srv_id(srvId); });
}
void FactionBattleSrvController::c11759() { Neter::send<msg::c11759>(); }
void FactionBattleSrvController::c11760() { Neter::send<msg::c11760>(); }

CONTROLLER(FactionBattleSrvController)
OPENING(FactionBattleSrvController, c11750)
OPENING(FactionBattleSrvController, c11751)
OPENING(FactionBattleSrvController, c11759)
OPENING(FactionBattleSrvController, c11760)
