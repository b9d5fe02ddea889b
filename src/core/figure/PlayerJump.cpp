// Jump chains, the sprint, and the transformation into a monster.
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/PlayerParts.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/BuffController.h"
#include "core/skill/SkillHandler.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

// Speed is in map pixels per second, heights are in pixels and times in seconds.
constexpr float JUMP_SPEED = 500, CONTINUE_JUMP_HEIGHT = 100, kHopHeight = 180;
constexpr double kShortest = 0.6, kLongest = 1.3, kLongHop = 0.95, kManyShadows = 0.9;
constexpr int kMidAirEffect = 8208, kLandingEffect = 8207;
constexpr double kMidAirAhead = 0.544;  // seconds before the next hop
constexpr double kRefresh = 0.1;
constexpr int kSprintSkill = 70450;
constexpr double kPauseForForm = 0.3;

constexpr int TRANS_OVER_EFFECT(int career) { return career == 1 ? 3111 : 3101; }
constexpr bool isSilentForm(int monsterId) { return monsterId == 91145 || monsterId == 91146; }

// The effect belongs to the map and not to the player, so it stays where it began while the player
// flies on. Without a map, or with id 0, nothing is shown.
void playOnMap(int resId, Vec2 at) {
    if (!GetMap() || !resId) return;
    auto effect = FrameAnimator::create(resId);
    effect->setPosition(at);
    effect->play({.loop = 0, .removeSelf = true});
    GetMap()->addElement(std::move(effect));
}

void showQuestArrow(bool visible) {
    if (auto* quests = QuestService::get()) quests->setTaskArrowVisible(visible);
}

}  // namespace

// --- Jump chains: the figure moves straight over the map, the body in it flies an arc.

bool Player::isJumping() const { return !parts_->chain.empty(); }

// Takes the place of a running chain, whose end call is lost with it. With no cells, no figure or
// a dead player the request is dropped and callBack does not come. From here hop() and land() take
// turns until the last cell, then jumpClose() tidies up.
void Player::jumpToPos(std::vector<JumpTo> chain, std::function<void()> callBack) {
    if (chain.empty() || !figure_ || isDeath()) return;
    endRide();
    Parts& p = *parts_;
    p.chain = std::move(chain);
    p.jump = 0;
    p.jumpEnd = std::move(callBack);
    p.jumpHeight = kHopHeight;
    TimerTool::remove(p.jumpTimer);
    // In a hop an action moves the own role, so the map is refreshed ten times a second to keep up
    // with it.
    if (isRole())
        p.jumpTimer = every(kRefresh, [](double) {
            if (GetMap()) GetMap()->refresh();
        });
    hop();
}

void Player::hop() {
    Parts& p = *parts_;
    const JumpTo to = p.chain[p.jump];
    const bool isLast = p.jump + 1 == p.chain.size();
    // Between two hops the body stays 100 pixels above its usual place, so the next arc starts in
    // the air. The last hop brings it down to bodyPos.
    p.bodyLanding = p.bodyPos + Vec2{0, isLast ? 0 : CONTINUE_JUMP_HEIGHT};
    p.landing = MapPoint::getPixelPoint(to.cell);
    if (to.height > 0) p.jumpHeight = to.height;  // also for the rest of the chain
    // 400 pixels take 0.8 s. 200 would take 0.4 s and are stretched to 0.6; 1000 would take 2 s
    // and are cut to 1.3. Above 0.95 s, which is 475 pixels, FStateJump3 is chosen below unless
    // the entry names an action.
    const double seconds = to.seconds > 0
        ? to.seconds
        : std::clamp(static_cast<double>((p.landing - position()).length() / JUMP_SPEED), kShortest, kLongest);
    const int action = to.action ? to.action : seconds > kLongHop ? ActionType::FStateJump3 : ActionJumpIds[Random::index(3) - 1];
    const int direction = p.landing == position() ? ActionDir::FDirNone : MapPoint::getDirType(MapPoint::getDirAngle(position(), p.landing));

    endHurt();
    // Player, body and head layer each run their own action under this tag. All three stop first,
    // or the rest of an interrupted hop would pull against the new one.
    stopActions(TAG_JUMP);
    figure_->stopActions(TAG_JUMP);
    layerMade(HEAD).stopActions(TAG_JUMP);
    stopMove();
    showParts();
    BaseObject::setFigureState({action, direction, true});
    if (isRole()) {
        showQuestArrow(false);
        if (GetMap()) GetMap()->mapMoveTo(p.landing, static_cast<int>(seconds * 1000));
    }

    run(Act::sequence(Act::moveTo(seconds, p.landing), Act::call([this] { land(); })), TAG_JUMP);
    // jumpBy is relative, so the way is measured from where the body is now. A body caught in
    // mid-air still ends exactly at bodyLanding.
    figure_->run(Act::jumpBy(seconds, p.bodyLanding - figure_->position(), p.jumpHeight), TAG_JUMP);
    layerMade(HEAD).run(
        Act::jumpBy(seconds, Vec2{0, isLast ? 0 : CONTINUE_JUMP_HEIGHT} - layerMade(HEAD).position(), p.jumpHeight), TAG_JUMP);

    if (!isLast) {
        // bodyLanding.y holds the extra 100 of a hop that is not the last, so taking it off leaves
        // the usual body height over the landing point.
        const Vec2 at = p.landing + Vec2{10, p.bodyLanding.y - 100};
        // Under the jump tag, so a stopped chain also cancels this effect. In a hop of 0.8 s it
        // comes after 0.256 s.
        run(Act::sequence(Act::delay(std::max(0.0, seconds - kMidAirAhead)), Act::call([at] { playOnMap(kMidAirEffect, at); })), TAG_JUMP);
    }
    SkillHandler::getInstance().shadowEffect(*this, {.count = seconds >= kManyShadows ? 8 : 6, .createDelay = seconds / 8});
    for (const int element : to.triggerELem)
        if (const MapPlace* place = GetMap() ? MapConfig::getMapObjByBid(GetMap()->mapId(), ObjectType::ELEM, element) : nullptr)
            playOnMap(place->resId, MapPoint::getPixelPoint({place->x, place->y}));
}

// One hop is over.
void Player::land() {
    // The move over the map decides when a hop ends, and the body's arc may still lack its last
    // step. Both are set to their exact ends, from which the next hop measures.
    Parts& p = *parts_;
    figure_->stopActions(TAG_JUMP);
    figure_->setPositionEx(p.bodyLanding);
    setPosition(p.landing);
    placeDepth();
    if (isRole() && GetMap()) GetMap()->refresh();
    hopEnded();
    if (++p.jump < p.chain.size()) return hop();

    const Weak<Player> self = this;
    // Taken out before jumpClose(), whose callbacks may start a new chain with an end call of its
    // own. They may also remove the player, hence the weak self.
    const auto end = std::exchange(p.jumpEnd, {});
    jumpClose();
    if (self && end) end();
    if (self && !isJumping() && !hasMount() && !hasMountPedestal() && isVisible()) playOnMap(kLandingEffect, position() + Vec2{0, 20});
}

void Player::jumpStop() {
    if (!isJumping()) return;
    stopActions(TAG_JUMP);
    figure_->stopActions(TAG_JUMP);
    // The end call and the waiting walk are dropped, while waiting looks and jumpCloseCallBack_
    // are still served by jumpClose(). The player keeps the spot it has reached; its body goes
    // back to bodyPos.
    parts_->jumpEnd = {};
    parts_->waitingMove.reset();
    jumpClose();
}

void Player::jumpClose() {
    Parts& p = *parts_;
    // Must come first: isJumping() reads the chain, and while it is filled updateShow() and
    // moveToPos() would just queue their work again.
    p.chain.clear();
    TimerTool::remove(p.jumpTimer);
    figure_->setPositionEx(p.bodyPos);
    layerMade(HEAD).stopActions(TAG_JUMP);
    layerMade(HEAD).setPosition(0, 0);
    showParts();
    if (isRole()) showQuestArrow(true);
    stand();

    const Weak<Player> self = this;
    const auto waitingMove = std::exchange(p.waitingMove, {});
    if (const Appearances waiting = std::exchange(p.waitingShow, {}); !waiting.empty()) updateShow(waiting);
    if (const auto call = std::exchange(jumpCloseCallBack_, {})) call();
    // If a callback above has started another chain, that chain wins and the waiting walk is given
    // up.
    if (self && waitingMove && !isJumping()) moveToPos(*waitingMove);
}

void Player::updateShow(const Appearances& changes) {
    if (isJumping()) mergeAppearances(parts_->waitingShow, changes);
    else BaseObject::updateShow(changes);
}

void Player::moveToPos(Cell target) {
    // A later target replaces an earlier one, so one walk at most follows the jump.
    if (isJumping()) parts_->waitingMove = target;
    else BaseObject::moveToPos(target);
}

void Player::placeAt(Cell cell) {
    BaseObject::placeAt(cell);
    // Without this a running hop would carry the player on to its old landing point.
    jumpStop();
}

// --- Sprint

void Player::sprintToGridPos(Cell cell, std::function<void()> callback) {
    if (!GetMap() || !GetMap()->isCanMove(cell)) return;
    SkillHandler::getInstance().executeScript({.attacker = this,
        .skillBid = kSprintSkill + Random::between(0, 1),
        .user_change = {{SkillChange::MoveTo, cell.x * 10000 + cell.y}},
        .delayPlayType = SkillPlay::AsSent});
    if (callback) after(0, [this, callback = std::move(callback)] { setAttackCloseCallBack(callback); });
}

// --- Transformation

void Player::updateTransform(int monsterId) {
    // Notes the wanted form; p.shownForm follows in changeForm(). 0 asks for the player's own
    // figure, and an id without a row leaves the form as it was.
    if (monsterId == transFormId_) return;
    if (monsterId && !ObjectsConfig::getConfigByBid<MonsterRow>(monsterId)) return Logger::debug("找不到怪物配置:", monsterId);
    transFormId_ = monsterId;
    setAttackCloseCallBack([this] { changeForm(); });
}

void Player::changeForm() {
    Parts& p = *parts_;
    if (!figure_ || p.shownForm == transFormId_) return;  // several changes during one attack: the last one counts
    stopFollow();
    clearSkillQueue();
    endRide();
    endHurt();
    const int before = std::exchange(p.shownForm, transFormId_);

    if (const MonsterRow* row = ObjectsConfig::getConfigByBid<MonsterRow>(transFormId_)) {
        figure_->setWeapon(0);
        figure_->setAuxiliary(0);
        figure_->setCloth(0);
        figure_->setFigureType(ObjectType::MONSTER);
        figure_->setFigure(row->resId, row->secResId);
        // zoom is a percentage: 150 draws the monster at 1.5 times its size.
        figure_->setScale(static_cast<float>(row->zoom) / 100);
        p.formSize = sizeOfSet(row->resId);
    } else {
        auto effect = FrameAnimator::create(TRANS_OVER_EFFECT(vo_->career));
        effect->setPosition(
            getHurtPointOffset(1) + Vec2{0, hasMountPedestal() ? static_cast<float>(mountHeight_) + PEDESTAL_HEIGHT_OFFSET : 0});
        effect->play({.loop = 0, .removeSelf = true});
        addEffect(std::move(effect));
        figure_->setFigureType(getType());
        figure_->setFigure(vo_->career);
        figure_->setScale(1);
        figure_->setSize(size());
        mergeAppearances(vo_->animate, {{Look::Transform, 0}});  // or it would change again at once
        dress();
    }
    placeBody();
    showParts();
    setFigureState({isMoving() ? ActionType::FStateMove : ActionType::FStateStand, ActionDir::FDirNone, true});
    if (!isTransForm() && isFighting() && hasSitMountEx()) showPedestal();
    if (BuffEffect* buffs = buffEffect()) buffs->setBuffVisible(!isTransForm());
    if (!isRole()) return;
    // Silent forms are not announced. Going from an ordinary monster to a silent one sends 0; from
    // no form to a silent one sends nothing; returning to no form sends 0.
    if (!isSilentForm(transFormId_)) {
        if (isTransForm()) pauseBattle();
        EventManager::dispatch(EVENT_ROLE_TRANSFORM, transFormId_);
    } else if (before && !isSilentForm(before)) EventManager::dispatch(EVENT_ROLE_TRANSFORM, 0);  // that one is over
}

// The automatic battle waits until the new skills are there.
void Player::pauseBattle() {
    auto* battle = AutoBattle::get();
    if (!battle) return;
    if (battle->isHangUping()) {
        battle->pauseHangup();
        // The battle is looked up again after the wait, since it may be gone by then.
        after(kPauseForForm, [] {
            if (AutoBattle::get()) AutoBattle::get()->resumeHangup();
        });
    } else if (battle->isCommonAttacking()) {
        battle->stopAttack();
        after(kPauseForForm, [] {
            if (AutoBattle::get()) AutoBattle::get()->startAttack();
        });
    }
}
