// The own role's walks: what allows them, what the server, the camera and the main screen learn of them.
#include "core/config/GameConfig.h"
#include "core/figure/PathLines.h"
#include "core/figure/RoleState.h"
#include "core/message/Message.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SoundController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/LoginController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

constexpr double Send306PosDelay = 0.3;
constexpr double kRounding = 1e-6;  // eighteen steps are not more than the delay, however they add up
constexpr int kSafeAreaStep = 20;
constexpr float kSwipe = 100;
constexpr int kMarriageText = 25;

struct Footsteps {
    const char* sounds[2];
    double pause;
};
constexpr Footsteps RoleMoveSound{{"role_move_1", "role_move_2"}, 0.544}, MountMoveSound{{"mount_move_1", "mount_move_2"}, 0.408};

bool isSteered() { return MainHud::get() && MainHud::get()->isRocketMove(); }

}  // namespace

// --- What allows a move

bool Role::isCanMove(int* status) const {
    using namespace BuffStatus;
    // Silence and disappearance stop skills in isCanUseSkill but not walking, so they are not
    // asked for here.
    for (const int key : {FBuffStatusFreeze, FBuffStatusVertigo, FBuffStatusSleep})
        if (getBuffStatus(key)) {
            if (status) *status = key;
            return false;
        }
    return true;
}

// Gives the cell to walk to, or nothing when the move is refused, put off or needless. It does
// more than check: once attack and buffs are passed it drops the selected task and stops a
// collection, so call it only for a move that is meant.
std::optional<Cell> Role::checkedTarget(const Target& wish) {
    Cell cell = wish.pos;
    if (LoginController::getInstance().isOffline() || isDead() || isTaunt() || isDoingJump() || isJumping()) return {};
    if (const auto* marriage = MarryService::get(); marriage && !marriage->isMarryCanMove()) {
        Message::showMsg(Language::get("marry", kMarriageText));
        return {};
    }
    const int mode = SceneController::getInstance().sceneMode;
    if (const auto* camps = CampService::get(); camps && mode == SceneMode::factionbattle) cell = camps->moveLimit(cell);
    if (const auto* camps = CampSrvService::get(); camps && mode == SceneMode::factionbattlesrv) cell = camps->moveLimit(cell);

    // From here on the new wish replaces a waiting one, even if a buff then refuses it. The
    // refusals above leave the waiting one alone.
    state_->lastMove.reset();
    if (isDoingAttack()) {
        // Kept until attackClose hands it back to targetMove, where these checks run again.
        state_->lastMove = {cell, wish.range, wish.endCallBack};
        if (auto* skills = SkillService::get()) skills->clearSkillBar();
        return {};
    }
    if (int status = 0; !isCanMove(&status)) {
        Message::showMsg(fill(Language::get("mainscene", 2), GM::getBuffStatusTips(status)));
        return {};
    }
    if (auto* quests = QuestService::get()) quests->clearSelectTask();
    stopCollect();

    GameMap* map = GetMap();
    if (!map) return {};
    if (!isSteered() && !map->isCanMove(cell)) cell = map->findCanMovePoint(getGridPos(), cell);
    // For the cell it stands on nothing is returned, so targetMove leaves path, route and end call
    // as they were.
    if (!(cell == getGridPos())) return cell;
    if (isSteered()) playRun();
    return {};
}

void Role::setMoveEndCallBack(std::function<void()> call) { state_->moveEnd = std::move(call); }

void Role::setLastMovePos(const Cell* cell) {
    if (cell) state_->lastMove = {.pos = *cell};
    else state_->lastMove.reset();
}

const Cell* Role::getLastMovePos() const { return state_->lastMove ? &state_->lastMove->pos : nullptr; }

// --- Moves

void Role::targetMove(const Target& wish) {
    const Target target = wish;  // may be kept by what this move ends
    const auto cell = checkedTarget(target);
    if (!cell) return;
    resetMovePath();
    planRoute(*cell);
    stopFollow();
    // A jump takes two legs, the point it leaves and the one it lands on. Where a road leads to
    // the target, planRoute leaves the route empty and the plain walk below serves.
    if (state_->route.size() >= 2) {
        state_->routeTarget = target;
        // The wish's own call waits in routeTarget until runRoute finds no leg left; moveEnd is
        // needed to get from one leg to the next.
        setMoveEndCallBack({});
        stopMove();
        return runRoute();
    }
    state_->route.clear();
    setMoveEndCallBack(target.endCallBack);
    createPathAndMove(*cell, target.range);
}

// The joystick's walk plans no route over jump points; gaps are left to rocketJump when the walk
// ends. Without an end the joystick counts as released.
void Role::rocketMove(const Cell* end) {
    if (!end) return rocketMoveEndCall();
    if (auto* quests = QuestService::get()) quests->removeCheckAttackTimer();
    setMoveEndCallBack({});
    const auto cell = checkedTarget({.pos = *end});
    if (!cell) return;
    state_->route.clear();
    resetMovePath();
    stopFollow();  // or it would turn back to its enemy
    moveToPos(*cell);
}

// Tells whether the joystick has taken over. After a jump, jumpRoute then gives up the legs that
// are left.
bool Role::steerOn() {
    if (!isSteered()) return false;
    MainHud::get()->rocketMove(MainHud::get()->getRocketDir(), true);
    return true;
}

void Role::rocketMoveEndCall() {
    if (isDoingAttack() || isDoingJump()) {
        state_->lastMove.reset();
        stopMove();
    } else stand();
    EventManager::dispatch(EVENT_ROLE_MOVE_END);
}

// Two more cells look like a walk that ends, and not like a wall.
void Role::stopFindWay(std::function<void()> callback) {
    if (isMoving()) {
        state_->route.clear();
        resetMovePath();  // before a wall it goes no further than that
        // Set before targetMove, which may refuse the two cells: the end of the present walk then
        // still makes the call.
        setMoveEndCallBack(callback);
        const Cell step = MapPoint::getDirPoint(getMoveActionDir());
        return targetMove({.pos = getGridPos() + step + step, .endCallBack = callback});
    }
    stand();
    setMoveEndCallBack({});
    if (callback) callback();
}

void Role::moveToBornPos() {
    const auto& born = RoleController::getInstance().getBornInfo();
    if (!(getGridPos() == Cell{born.bornX, born.bornY})) Pathfinding::getInstance().start({.x = born.bornX, .y = born.bornY});
}

// True means that the swipe was long enough, even if no mount follows from it: a length of 99
// gives false, 100 gives true. Angles within 20 degrees of the horizontal do nothing.
bool Role::upDownMount(Vec2 begin, Vec2 end) {
    if ((end - begin).length() < kSwipe) return false;
    const float angle = MapPoint::getDirAngle(begin, end);
    auto* rides = RideService::get();
    if (!rides || RoleController::getInstance().mountBid <= 0) return true;
    if (angle >= 20 && angle <= 160) rides->c12602();
    else if (angle >= 200 && angle <= 340 && hasMount()) rides->c12603();
    return true;
}

void Role::moveToPos(Cell target) {
    Player::moveToPos(target);
    if (!isMoving()) return;  // it waits for the end of a jump
    startUpdateMap();
    startMoveSound();
    auto* battle = AutoBattle::get();
    if (battle) battle->stopAttack();
    EventManager::dispatch(EVENT_ROLE_MOVE, target);
    if (battle) battle->autoStarHangUp();
}

// By the server, which knows the place already.
void Role::placeAt(Cell cell) {
    state_->reported = cell;
    Player::placeAt(cell);
    showCell();
}

void Role::updateMove(double elapsed) {
    const Weak<Role> self = this;
    Player::updateMove(elapsed);
    if (!self || !isMoving()) return;
    state_->sinceReport += elapsed;
    // At 60 steps a second eighteen steps make 0.3, which is not above the limit, so the
    // nineteenth reports, after about 0.317 seconds. The surplus is dropped, and only time spent
    // moving counts.
    if (state_->sinceReport > Send306PosDelay + kRounding) {
        state_->sinceReport = 0;
        send306Pos();
    }
    showCell();
}

void Role::stand() {
    // Without this cell followAttack no longer takes the chase for one under way, and plans it
    // anew.
    state_->enemyGridPos.reset();
    Player::stand();
    stopUpdateMap();
    showCell();
    stopMoveSound();
    // Reports the last cell at once, without waiting for the delay in updateMove.
    send306Pos();
    if (GM::IsDrawPathLine && GetMap()) PathLines::of(*GetMap()).addStop(getGridPos());
}

void Role::moveEndCall() {
    const Weak<Role> self = this;
    const Node* scene = parent();
    const auto isHere = [&] { return self && scene && parent() == scene; };  // and not gone to another map meanwhile
    EventManager::dispatch(EVENT_ROLE_MOVE_END);
    if (!isHere()) return;
    const Cell here = getGridPos();
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GuideTriggerType::Area, here.x, here.y);
    if (auto* stories = StoryService::get()) stories->checkStory(StroyCheckType::Area, here.x, here.y);
    checkFollowAttack();
    checkPassageway(false);
    // Taken out before it is called, because the call may set the next one, as runRoute does for
    // each walk. Clearing it afterwards would break the route off.
    if (const auto call = std::exchange(state_->moveEnd, {})) call();
    if (!isHere()) return;
    checkFubenHangUp();
    // rocketJump comes first since it may start a walk to a jump point. Otherwise a joystick that
    // is still held keeps the role running on the spot.
    if (!rocketJump() && isSteered() && !isMoving() && !isDoingAttack() && !isJumping()) playRun();
}

// --- What the server learns

void Role::set306Pos(Cell cell) {
    state_->reported = cell;
    showCell();  // it may have been carried there
}
void Role::send306State(bool reports) { state_->reports = reports; }

void Role::send306Pos() {
    State& s = *state_;
    // After send306State(false) the first call made while moving switches reports on again, but
    // sends nothing itself.
    if (!s.reports) {
        s.reports = isMoving();
        return;
    }
    // The end of the chain is announced already, so cells on the way stay unsent. The first call
    // that finds no jump going on clears the flag, and is silent too.
    if (s.startJump) {
        s.startJump = isDoingJump();
        return;
    }
    const Cell cell = getGridPos();
    // A cell that cannot be walked on is not noted as reported either, so the next good one still
    // goes out.
    if (cell == s.reported || !GetMap() || !GetMap()->isCanMove(cell)) return;
    s.reported = cell;
    SceneController::getInstance().c10306(cell);
}

// --- What the camera and the main screen follow

void Role::startUpdateMap() {
    if (state_->follow || !GetMap()) return;
    GetMap()->startUpdateMap = true;
    state_->follow = every(0, [this](double) { followCamera(); });
}

// Unless forced, the timer outlives the walk for as long as the map's startUpdateMap is set.
void Role::stopUpdateMap(bool force) {
    if (force || !GetMap() || !GetMap()->startUpdateMap) TimerTool::remove(state_->follow);
}

void Role::followCamera() {
    GameMap* map = GetMap();
    if (!map) return stopUpdateMap(true);
    map->updateMapPosition(MAP_MOVE_OFFSET);
    // The area is looked up at step counts such as 20 and 40. Several calls may meet the same
    // count, but the exchange lets a message out only on a change.
    if (!isMoving() || stepCount_ % kSafeAreaStep != 0) return;
    const bool safe = map->isSafeArea(getGridPos());
    if (safe != std::exchange(safeState, safe)) Message::showMsg(safe ? "进入安全区" : "离开安全区");
}

void Role::showCell() {
    const Cell cell = getGridPos();
    auto* hud = MainHud::get();
    // The main screen is tested first: while there is none, shownCell stays old, and the cell is
    // shown once there is one.
    if (!hud || cell == std::exchange(state_->shownCell, cell)) return;
    hud->setMapPos(fmt::format("{},{}", cell.x, cell.y));
}

void Role::hopEnded() { showCell(); }

void Role::startMoveSound() {
    if (hasMountPedestal() || isTransForm() || state_->steps) return;
    // Chosen once per start: a change of mount is not heard until the sound is stopped and started
    // again.
    const Footsteps& steps = hasSitMountEx() ? MountMoveSound : RoleMoveSound;
    state_->step = 0;
    const auto play = [this, &steps](double) { SoundController::getInstance().playEffect(steps.sounds[state_->step++ % 2]); };
    // The timer sounds only after its first pause, so the first step is played here.
    play(0);
    state_->steps = every(steps.pause, play);
}

void Role::stopMoveSound() { TimerTool::remove(state_->steps); }
