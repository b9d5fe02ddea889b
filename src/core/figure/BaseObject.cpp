/*
 * Drives a figure's body, walking, fighting state and looks. A walk starts in createPathAndMove,
 * which stores the turns of the path; moveToPos sets up one straight segment, update calls
 * updateMove to advance it, and moveOn takes the next turn or ends the walk. Actions pass through
 * setFigureState, which keeps action_ and actionDir_ and hands them to the Figure, and which
 * refuses changes once the death action is set. The sizes from initSizeInfo must be there before
 * the body, name, bar or shadow are made, because these copy them into their positions.
 */
#include "core/figure/BaseObject.h"

#include "core/figure/PathLines.h"
#include "core/pop/UIer.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/BuffController.h"
#include "core/skill/SkillProgress.h"
#include "core/system/GlobalManager.h"
#include "engine/ui/Label.h"

using namespace GameConfig;

namespace {

constexpr int kLabelZ = 999, kProgressZ = 9999;
constexpr int kDepthSteps = 5;  // steps between two looks at depth and shade

}  // namespace

// The model layer exists from the start, so modelLayer() has a node before createFigure; the other
// layers stay null until something is put into them.
BaseObject::BaseObject(int type) : type_(type) { layerMade(MODEL); }

void BaseObject::setID(int64_t newId, std::string newServer) {
    id = newId;
    srv_id = std::move(newServer);
}

// --- Body and labels

Node& BaseObject::layerMade(int level) {
    // The level serves both as array index and as z, so BACK 1 lies below MODEL 2, FRONT 3 and
    // HEAD 4. SHADOW is -1 and must not be passed here: the shadow is added to the figure itself.
    if (!layers_[level]) layers_[level] = add(std::make_unique<Node>(), level);
    return *layers_[level];
}

void BaseObject::addToBackLayer(std::unique_ptr<Node> node, int z) { layerMade(BACK).add(std::move(node), z); }
void BaseObject::addToFontLayer(std::unique_ptr<Node> node, int z) { layerMade(FRONT).add(std::move(node), z); }
void BaseObject::addToHeadLayer(std::unique_ptr<Node> node, int z) { layerMade(HEAD).add(std::move(node), z); }

// The anchor at the middle of the lower edge makes position() the point at the feet. Calling this
// again does not move children that were placed with the former sizes.
void BaseObject::initSizeInfo() {
    const SizeInfo size = getSizeInfo();
    centerX_ = std::floor(size.pixW / 2);
    centerY_ = std::floor(size.pixH / 2);
    nameH_ = size.nameH;
    offsetHeight_ = size.offsetHeight;
    setAnchor(0.5f, 0);
    setSize(size.pixW, size.pixH);
}

void BaseObject::createFigure(int figureId, int secondId) {
    figureId_ = figureId;
    figure_ = layerMade(MODEL).add(Figure::create(), 1);
    figure_->setFigureType(getType());
    figure_->setDelegate(this);
    figure_->setFigure(figureId, secondId);
    // Goes to the Figure directly, so that a body made late also takes over a death action, which
    // the own setFigureState would refuse to pass on.
    figure_->setFigureState({action_, actionDir_});
    figure_->setPositionEx({centerX_, centerY_ + offsetHeight_});
    figureCreatedComplete();
}

// An empty name keeps the former text and a null color the former color. An override of
// createNameLabel has to set nameLable_, which is used right after it.
void BaseObject::setName(std::string_view name, const Color* color) {
    if (!nameLable_) createNameLabel();
    if (!name.empty()) nameLable_->setText(name);
    if (color) nameLable_->setTextColor(*color);
}

void BaseObject::createNameLabel(int fontSize) {
    auto label = std::make_unique<Label>("", fontSize);
    // The raw pointer is taken before the head layer becomes the owner.
    nameLable_ = label.get();
    label->setOutline(1);
    label->setAnchor(0.5f, 0);
    label->setPosition(centerX_, nameH_ + 15);
    addToHeadLayer(std::move(label), kLabelZ);
}

void BaseObject::createShadow() {
    if (shadow) return;
    shadow = add(std::make_unique<Image>("UIImages/shadow/shadow2.png"), SHADOW);
    shadow->setPosition(centerX_, 0);
}

void BaseObject::createHPBar() {
    if (hpBg_) return;
    auto ground = std::make_unique<Image>("UIImages/main_role_blood_under.png");
    hpBg_ = ground.get();
    hpBg_->setAnchor(0.5f, 0);
    hpBg_->setPosition(centerX_, nameH_);
    // The red bar is a child of its ground, so hiding hpBg_ hides both.
    hpSprite_ = hpBg_->make<ProgressBar>("UIImages/main_role_blood_red.png");
    hpSprite_->setAnchor(0, 0);
    hpSprite_->setPosition(1, 1);
    hpSprite_->setPercent(100);
    addToHeadLayer(std::move(ground));
}

void BaseObject::setHPBarVisible(bool visible) {
    if (hpBg_) hpBg_->setVisible(visible);
}

void BaseObject::setHPBarPercent(float percent) {
    if (hpSprite_) hpSprite_->setPercent(percent);
}

void BaseObject::setBubble(std::string_view markup, int milliseconds, bool fromPlayer) {
    constexpr const char* name = "bubble";
    Node& head = layerMade(HEAD);
    // The former bubble is found by its name and goes first, so there is at most one, and none if
    // the new one can't be created.
    if (Node* former = head.child(name)) former->removeFromParent();
    auto bubble = UIer::create("SysBubble", Args(std::string(markup), milliseconds, fromPlayer));
    if (!bubble) return;
    bubble->setName(name);
    bubble->setPosition(size().width - 42, nameH_ + 55);
    head.add(std::move(bubble), kLabelZ);
}

void BaseObject::saveUpPowerSkillProgress(double seconds) {
    add(SkillProgress::create(seconds), kProgressZ)->setPosition(size().width / 2, nameH_ + 20);
}

// --- Action and facing

void BaseObject::setFigureState(const State& state) {
    if (isDeath()) return;
    if (state.action) action_ = state.action;
    if (state.actionDir != ActionDir::FDirNone) actionDir_ = state.actionDir;
    if (figure_) figure_->setFigureState({action_, actionDir_, state.setChange, state.attackSpeed});
}

int BaseObject::getCurAction() const { return figure_ ? figure_->getCurAction() : ActionType::FStateNone; }
int BaseObject::getDirection() const { return figure_ ? figure_->getCurDir() : 0; }
bool BaseObject::isDoingAttack() const { return isAttacking(action_); }
bool BaseObject::isDoingJump() const { return isJumping(action_); }

// --- Movement

bool BaseObject::createPathAndMove(Cell target, float range) {
    GameMap* map = GetMap();
    if (!map) return false;
    std::vector<Cell> path = map->aStart().findWay(getGridPos(), target);
    if (path.empty()) return false;
    if (range > 0) path = MapPoint::deletePointByRange(std::move(path), range);
    // It is already near enough: this ends like a finished walk, moveEndCall included, and counts
    // as success.
    if (path.size() < 2) {
        stand();
        moveEndCall();
        return true;
    }
    path = MapPoint::combinePath(path);
    if (GM::IsDrawPathLine && isRole()) PathLines::of(*map).add(path);
    // Reversed, so that the next turn can be popped off the end: a path A, B, C, D is stored as D,
    // C, B; B is taken at once and D, C remain. This needs at least two cells after combinePath,
    // or back() would read an empty list.
    movePaths_.assign(path.rbegin(), path.rend() - 1);  // all but the cell it stands on
    const Cell next = movePaths_.back();
    movePaths_.pop_back();
    moveToPos(next);
    return true;
}

void BaseObject::moveToPos(Cell target) {
    const Cell here = getGridPos();
    const Vec2 way{static_cast<float>(target.x - here.x), static_cast<float>(target.y - here.y)};
    const float cells = way.length();
    // For a target in the same cell the direction is zero instead of a division by zero, and the
    // facing stays as it was.
    realMoveVecDir_ = cells > 0 ? way * (1 / cells) : Vec2{};
    // Measured from the real position and not from the cell's middle, so what one segment fell
    // short by is not carried into the next.
    moveTotalDistance_ = (MapPoint::getPixelPoint(target) - position()).length();
    moveStepDistance_ = 0;
    if (cells > 0) moveActionDir_ = MapPoint::getDirType2(MapPoint::getDirAngle(here, target));
    isMoving_ = true;
    playRun();
}

void BaseObject::updateMove(double elapsed) {
    const float tick = (mspd_ + moveSpeedOffset_) * static_cast<float>(elapsed);
    moveStepDistance_ += tick;
    // The tick that would reach the end is not walked: with 25 pixels to go and ticks of 10, the
    // figure walks to 20, and the third tick makes 30 and ends the segment there.
    if (moveStepDistance_ >= moveTotalDistance_) {
        const bool turns = !movePaths_.empty();
        moveOn();
        if (!turns || !isMoving_) return;
        // moveToPos has reset the counter to 0, but this same tick is still walked below along the
        // new segment, so it has to be counted.
        moveStepDistance_ = tick;  // round the corner without a halt
    }
    const Vec2 next = position() + realMoveVecDir_ * tick;
    // The server moves the others: they may pass where this client sees a wall.
    if (isRole() && GetMap() && !GetMap()->isCanMove(MapPoint::getGridPoint(next))) return moveOn();
    setPosition(next);
}

// The order matters at the end: stand() clears the walk, so a moveEndCall that starts a new one
// must come after it.
void BaseObject::moveOn() {
    if (movePaths_.empty()) {
        stand();
        return moveEndCall();
    }
    const Cell next = movePaths_.back();
    movePaths_.pop_back();
    moveToPos(next);
}

// Clears only the walk; the running action goes on until stand() or another state replaces it.
void BaseObject::stopMove() {
    isMoving_ = false;
    movePaths_.clear();
    moveTotalDistance_ = moveStepDistance_ = 0;
    realMoveVecDir_ = {};
}

void BaseObject::placeAt(Cell cell) {
    setPosition(MapPoint::getPixelPoint(cell));
    // Only a walk is broken off; a figure that attacks in place keeps its action. moveEndCall is
    // not run.
    if (isMoving_) stand();
}

void BaseObject::stand() {
    stopMove();
    setFigureState({ActionType::FStateStand});
}

void BaseObject::playRun() { setFigureState({ActionType::FStateMove, getMoveActionDir()}); }

int BaseObject::getMoveActionDir() const { return moveActionDir_ != ActionDir::FDirNone ? moveActionDir_ : actionDir_; }

// --- Fight

Rect BaseObject::getRect() const { return SceneObject::getRect(); }

// Location 1 is the top, 2 the middle, anything else the feet. A rider sits higher: with a height
// of 120 and a mount of 60, location 2 gives 60 + 60 - 40 = 80 above the position.
Vec2 BaseObject::getHurtPoint(int location, bool withoutMount) const {
    float height = location == 1 ? size().height : location == 2 ? size().height / 2 : 0;
    if (mountHeight_ > 0 && !withoutMount && !isTransForm()) height += mountHeight_ + PEDESTAL_HEIGHT_OFFSET;
    return position() + Vec2{0, height};
}

// Unlike getHurtPoint, an unknown location means the top here, and 3 the feet.
Vec2 BaseObject::getHurtPointOffset(int location) const {
    float height = location == 2 ? size().height / 2 : location == 3 ? 0 : size().height;
    if (mountHeight_ > 0 && !isTransForm()) height += mountHeight_ + PEDESTAL_HEIGHT_OFFSET;
    return {size().width * anchor().x, height};
}

Vec2 BaseObject::getHurtTextPos() const { return position() + Vec2{0, centerX_}; }

void BaseObject::setAttackEnemy(SceneObject* enemy) {
    attackEnemy_ = enemy;
    if (enemy) return;
    stopFollow();
    stand();
}

void BaseObject::playAttack(int attackAction, double attackSpeed) {
    int direction = actionDir_;
    // From the same point there is no direction to the enemy, so the present facing stays, as it
    // does when the enemy is gone.
    if (attackEnemy_ && !(attackEnemy_->position() == position()))
        direction = MapPoint::getDirType2(MapPoint::getDirAngle(position(), attackEnemy_->position()));
    setFigureState({attackAction, direction, false, attackSpeed});
}

// The action changes before the calls run, so that a call which registers another through
// setAttackCloseCallBack no longer finds the ended attack.
void BaseObject::attackClose() {
    if (isDoingAttack()) {
        if (isMoving_) playRun();
        else setFigureState({ActionType::FStateStand});
    }
    runAttackCloseCalls();
}

void BaseObject::attackBroken() {
    if (!isDoingAttack()) runAttackCloseCalls();  // else another attack has followed: they wait for its end
}

void BaseObject::runAttackCloseCalls() {
    if (attackCloseCallBack_.empty()) return;
    const Weak<BaseObject> self = this;
    // Taken out of the member first: calls added meanwhile wait for the next end, and the loop can
    // go on reading the list if a call destroys the figure, which self then tells.
    const auto calls = std::exchange(attackCloseCallBack_, {});
    for (const auto& call : calls)
        if (self) call();
}

void BaseObject::setAttackCloseCallBack(std::function<void()> call, bool delay) {
    if (delay || isDoingAttack()) attackCloseCallBack_.push_back(std::move(call));
    else call();
}

void BaseObject::hurt() {
    if (!isDoingAttack() && !isDoingJump() && !isMoving_) setFigureState({ActionType::FStateHurt});
}

void BaseObject::hurtEnd() { setFigureState({ActionType::FStateStand, ActionDir::FDirNone, true}); }

void BaseObject::updateHP(const HpChange& change) {
    curHp = change.value;
    const Weak<BaseObject> self = this;
    if (_isSelected) EventManager::dispatch(EVENT_TARGET_INFO_CHANGE, 2);
    // A listener of the event may have destroyed the figure, so self is tested before any member
    // is read. With isNotDead it stays alive even at 0.
    if (self && curHp <= 0 && !change.isNotDead) death();
}

void BaseObject::death() {
    if (isDeath()) return;
    stopActions();
    stopMove();
    setHPBarVisible(false);
    // Comes last, since from here on isDeath() holds and setFigureState ignores every later
    // action.
    setFigureState({ActionType::FStateDeath});
}

bool BaseObject::isDeath() const { return action_ == ActionType::FStateDeath; }

// --- Buffs

void BaseObject::initBuffs(const std::vector<int>& buffs, const std::vector<KeyVal>& status) {
    BuffController::getInstance().addBuffList(buffs, *this);
    BuffController::getInstance().initBuffStatus(status, *this);
}

void BaseObject::setBuffStatus(int key, int flag) {
    const auto known = std::find_if(buffStatus_.begin(), buffStatus_.end(), [&](const KeyVal& status) { return status.key == key; });
    if (known != buffStatus_.end()) known->val = flag;
    else buffStatus_.push_back({key, flag});

    if (key == BuffStatus::FBuffStatusOffHangUp) return offlineTextVisible(flag != 0);
    if (key != BuffStatus::FBuffStatusDisappear) return;
    if (isMy()) return setFigureOpacity(flag ? 128 : 255);
    setVisible(!flag);
    // What can no longer be seen must not stay selected.
    if (GameMap* map = GetMap(); flag && map && map->getSelected() == this) map->showSelected(nullptr);
}

int BaseObject::getBuffStatus(int key) const {
    for (const KeyVal& status : buffStatus_)
        if (status.key == key) return static_cast<int>(status.val);
    return 0;
}

bool BaseObject::isDisappear() const { return getBuffStatus(BuffStatus::FBuffStatusDisappear) == 1; }

void BaseObject::setFigureOpacity(int opacity) {
    if (figure_) figure_->setOpacity(opacity);
    if (Node* head = layer(HEAD)) head->setOpacity(opacity);
}

// --- Appearance

Appearances BaseObject::getBaseShow(int career, Appearances list) {
    // Fills in only parts for which the career has a default. The value 0 stands for it and is
    // resolved in showAppearance.
    for (const int key : {Look::Weapon, Look::Cloth, Look::OffHand}) {
        const bool there = std::any_of(list.begin(), list.end(), [&](const Appearance& a) { return a.key == key; });
        if (!there && CareerBaseFashion(career, key)) list.push_back({key, 0});
    }
    return list;
}

// Needs the figure: changes that come before createFigure are dropped. The sort is stable, so of
// two records with the same key the later one wins.
void BaseObject::updateShow(const Appearances& changes) {
    if (!figure_) return;
    Appearances sorted = changes;
    std::stable_sort(sorted.begin(), sorted.end(), [](const Appearance& a, const Appearance& b) { return a.key > b.key; });
    for (const Appearance& record : sorted) showAppearance(record);
}

bool BaseObject::showAppearance(const Appearance& record) {
    const int part = static_cast<int>(record.val ? record.val : CareerBaseFashion(figureId_, record.key));
    switch (record.key) {
        case Look::Weapon:
            // While transformed, the record counts as handled but leaves the body alone.
            if (!isTransForm()) figure_->setWeapon(part);
            return true;
        case Look::Cloth:
            if (!isTransForm()) figure_->setCloth(part);
            return true;
        case Look::OffHand:
            if (!isTransForm()) figure_->setAuxiliary(part);
            return true;
        default: return false;
    }
}

void BaseObject::addEffect(std::unique_ptr<Node> effect, EffectLayer where) {
    if (where == Back) addToBackLayer(std::move(effect), -1);
    else addToFontLayer(std::move(effect));
}

// Empties both layers, including nodes that came through addToBackLayer or addToFontLayer.
void BaseObject::clearEffect() {
    for (const int level : {BACK, FRONT})
        if (Node* effects = layer(level)) effects->removeChildren();
}

// --- Each step, and the end

void BaseObject::update(double elapsed) {
    if (!parent()) return;
    if (++stepCount_ % kDepthSteps == 0 && !(position() == lastPos_)) placeDepth();
    if (!isMoving_) return;
    // This sets the distance to 0, so any tick reaches it and moveOn finds no turns left.
    if (isDead_) stopMove();  // and the next line ends the walk
    updateMove(elapsed);
}

void BaseObject::placeDepth() {
    lastPos_ = position();
    setZ(GameMap::getZOrder(lastPos_.y));
    // A vanished figure keeps the opacity that setBuffStatus gave it; the shade would overwrite
    // it.
    if (isDisappear() || !GetMap()) return;
    setFigureOpacity(GetMap()->aStart().getZoneInfo(getGridPos()) == MapGridType::Shade ? 128 : 255);
}

void BaseObject::dispose() {
    // The flag is set before the removal, which may destroy the object; a second call does
    // nothing.
    if (std::exchange(isDispose_, true)) return;
    removeFromParent();  // its buffs, timers and actions end with it
}
