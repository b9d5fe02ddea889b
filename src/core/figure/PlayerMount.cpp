// Mounts and wings. What shows follows from the player's state (showParts) and stands where the mount asks for
// (placeBody), so that fights, jumps and transformations only say that they begin and end.
#include "core/figure/PlayerParts.h"
#include "core/skill/BuffController.h"
#include "core/system/GetConfig.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

// The values are those of rideType in the mount table; None is 0, so that rideType can be tested
// like a bool.
enum RideType { None, Pedestal, Mount };
constexpr float kPedestalPlate = 180;  // height of the name over a pedestal
constexpr float kWingSink = 55;  // how much lower than the rider the wings are raised
constexpr int kUnderZ = -3, kWingZ = -2;  // on the model layer, where the body has 1
constexpr double kHop = 0.8;  // seconds
constexpr float kHopHeight = 120;

const Value& mountRow(int64_t id) { return GetConfig("mount")["mountData"][id]; }

}  // namespace

// Records the id, swaps the models, places and shows them, then hops. An unchanged id is ignored
// unless change is set; an id without a row is logged and leaves the old mount as it is.
void Player::updateMount(const MountShow& mount) {
    if (!figure_ || (mount.val == mountId_ && !mount.change)) return;
    const Value& row = mountRow(mount.val);
    if (mount.val && !row) return Logger::debug("找不到坐骑配置:", mount.val);
    // A mount shown for the dead is not recorded, so mountId_ still names the one to ride after
    // the revival.
    if (!mount.isDead) mountId_ = mount.val;
    if (isDead() && !mount.isDead) return;  // it waits for the revival

    // A hop that still runs is finished first, with its own end call; otherwise the position below
    // would be read in mid-air.
    endRide();
    stopMoveSound();
    const Vec2 from = figure_->position();
    if (mount.val) showMount(row);
    else hideMount();
    placeBody();
    showParts();
    if (isTransForm()) return;
    if (BuffEffect* buffs = buffEffect()) buffs->setBuffVisible(false);
    const auto ready = [this] {
        if (BuffEffect* buffs = buffEffect()) buffs->setBuffVisible(true);
        setFigureState({isMoving() ? ActionType::FStateMove : ActionType::FStateStand, getMoveActionDir()});
        if (isMoving()) startMoveSound();
    };
    if (mount.notAnim || !isBorn_) ready();
    else ride(mount.val ? ActionType::FStateRideUp : ActionType::FStateRideDown, from, ready);
}

void Player::hideMount() {
    // The mount model stays on the layer: with rideType None showParts hides it, and the next
    // mount can use it again.
    parts_->rideType = None;
    mountHeight_ = 0;
    if (parts_->pedestal) parts_->pedestal->removeFromParent();
}

void Player::showMount(const Value& row) {
    Parts& p = *parts_;
    hideMount();
    const int resId = row["resId"].toInt();
    // Any value but 2 counts as a pedestal.
    p.rideType = row["rideType"].toInt() == Mount ? Mount : Pedestal;
    mountHeight_ = row["roleHeight"].toInt();
    // A height of 95 gives 47, which puts a pedestal at 32 and a mount at 17.
    const float middle = std::floor(static_cast<float>(row["height"].toInt()) / 2);  // of its picture

    if (p.rideType == Pedestal) {
        p.pedestal = modelLayer()->add(FrameAnimator::create(resId), kUnderZ);
        p.pedestal->setPosition(centerX_, middle - 15);
        p.pedestal->setOpacity(figure_->opacity());
        p.pedestal->play({.loop = 1});
        return;
    }
    const bool isSplit = row["isSplit"].toInt() == 1;
    const int show = isSplit ? row["bid"].toInt() : resId;
    // A split mount is a MountModel, any other a plain GameModel, so a change of kind takes the
    // old model off before one of the right class is made.
    if (p.mount && p.isSplit != isSplit) p.mount->removeFromParent();
    if (p.mount) p.mount->updateShow(show);
    else if (isSplit) p.mount = modelLayer()->add(std::make_unique<MountModel>(show, *modelLayer()), kUnderZ);
    else p.mount = modelLayer()->add(std::make_unique<GameModel>(show), kUnderZ);
    p.isSplit = isSplit;
    const float zoom = static_cast<float>(row["zoom"].toDouble());
    p.mount->setScale(zoom > 0 ? zoom : 1);
    p.mount->setPosition(centerX_, middle - 30);
    p.mount->setOpacity(figure_->opacity());
}

void Player::showPedestal() {
    const int64_t pedestal = mountRow(mountId_)["pedestalId"].toInt64();
    // change forces the swap even for the same id. For a dead player the pedestal is only shown;
    // for a living one it becomes mountId_.
    updateMount({.val = pedestal, .change = true, .isDead = isDeath(), .notAnim = true});
}

bool Player::hasMountPedestal() const { return static_cast<bool>(parts_->pedestal); }
bool Player::hasSitMountEx() const { return parts_->mount && parts_->mount->isVisible(); }

// --- Hopping on and off

void Player::ride(int action, Vec2 from, std::function<void()> end) {
    if (isDoingAttack() || isDoingJump()) return end();
    // This must come before the flag is set, since setFigureState ignores everything while the
    // player is riding up or down.
    setFigureState({action, ActionDir::FDirNone, true});
    isRidingAction_ = true;
    parts_->rideEnd = std::move(end);
    showParts();
    // placeBody has already put the figure at its goal, so it goes back to where it was. From y 60
    // to a rest at 110 the jump then covers 50, with its arc on top.
    figure_->setPositionEx(from);
    figure_->run(Act::sequence(Act::jumpBy(kHop, parts_->bodyPos - from, kHopHeight), Act::call([this] { endRide(); })), TAG_RIDING);
    layerMade(HEAD).run(Act::jumpBy(kHop, {}, kHopHeight), TAG_RIDING);
}

void Player::endRide() {
    // Clearing the flag first makes a second call do nothing, and lets setFigureState and
    // placeBody work again for the end call.
    if (!std::exchange(isRidingAction_, false)) return;
    figure_->stopActions(TAG_RIDING);
    figure_->setPositionEx(parts_->bodyPos);
    layerMade(HEAD).stopActions(TAG_RIDING);
    layerMade(HEAD).setPosition(0, 0);
    showParts();
    // Taken out before it runs, so that an end call that starts a new hop doesn't wipe out the new
    // one's.
    if (const auto end = std::exchange(parts_->rideEnd, {})) end();
    if (isDead()) death();
}

// --- Wings

void Player::updateWing(int64_t wingId, bool isDead) {
    if (!figure_) return;
    // The id is kept before the checks below, so a wing that can't show now isn't forgotten.
    if (!isDead) wingId_ = wingId;
    if ((isDeath() && !isDead) || isNameOnly()) return;  // shown with the revival, or when the whole player shows again
    Weak<WingModel>& wing = parts_->wing;
    if (wingId) {
        const Value& row = GetConfig("wing")["wingData"][wingId];
        if (!row) return Logger::error(fmt::format("wing config is null. bid:{}", wingId));
        if (!wing) wing = modelLayer()->add(std::make_unique<WingModel>(), kWingZ);
        wing->updateShow(row["resId"].toInt());
        wing->setOpacity(figure_->opacity());
        wing->play({ActionType::FStateStand, getDirection(), true});
        placeBody();
    }
    showParts();
}

void Player::setWingVisible(bool visible) {
    parts_->wingShown = visible;
    showParts();
}

bool Player::hasWearWing() const { return parts_->wing && parts_->wing->isVisible(); }

// --- What shows, and where

BuffEffect* Player::buffEffect() const { return BuffController::getInstance().getBuffEffect(id, srv_id); }

void Player::showParts() {
    Parts& p = *parts_;
    const bool away = isTransForm() || isJumping();
    if (p.mount) p.mount->setVisible(p.rideType == Mount && !away);
    if (p.pedestal) p.pedestal->setVisible(!away);
    if (p.wing) p.wing->setVisible(hasWing() && p.wingShown && !away && !isRiding() && !isDead());
}

void Player::placeBody() {
    Parts& p = *parts_;
    if (!figure_) return;
    endHurt();
    const float raised = static_cast<float>(mountHeight_);
    float body = centerY_ + offsetHeight_, plate = nameH_ + NAME_OFFSET, bar = nameH_, wing = PLAYER_WING_HEIGHT_OFFSET, buffs = 0;
    if (p.shownForm) {
        body = std::floor(p.formSize.pixH / 2) + p.formSize.offsetHeight;
        bar = p.formSize.nameH;
        plate = bar + NAME_OFFSET;
    } else if (p.rideType) {
        const float offset = std::max(0.0f, raised + (p.rideType == Pedestal ? PEDESTAL_HEIGHT_OFFSET : MOUNT_HEIGHT_OFFSET));
        body = centerY_ + offset;
        plate = p.rideType == Pedestal ? kPedestalPlate : size().height + offset + PLAYER_HEIGHT_OFFSET + MOUNT_HEIGHT_OFFSET;
        bar = plate - 10;
        // A mount height of 100 lifts the wings by 45; up to 55 they stay where they are.
        wing += std::max(0.0f, raised - kWingSink);
        buffs = raised;
    }
    p.bodyPos = {centerX_, body};
    // During a hop or a jump only the goal is noted; endRide sets the figure there.
    if (!isRiding() && !isJumping()) figure_->setPositionEx(p.bodyPos);
    p.plate->setY(plate);
    if (hpBg_) hpBg_->setY(bar);
    if (p.wing) p.wing->setPosition(centerX_, std::floor(wing));
    // The argument is a difference, not a height: with the effect at 30 and a mount height of 100
    // it is 70.
    if (BuffEffect* shown = buffEffect()) shown->updateHeight(buffs - shown->position().y);
    placeLabels();
}

// --- Actions: the rider sits, the mount walks.

void Player::setFigureState(const State& state) {
    if (!figure_ || isDeath() || isRiding()) return;
    State own = state;
    // An action of 0 keeps the running one, and FDirNone the present direction.
    const int asked = state.action ? state.action : action_;
    const int direction = state.actionDir != ActionDir::FDirNone ? state.actionDir : actionDir_;
    if (!isTransForm()) {
        const bool stands = asked == ActionType::FStateStand || asked == ActionType::FStateHorseStand;
        const bool walks = asked == ActionType::FStateMove || asked == ActionType::FStateHorseMove;
        if (hasSitMountEx()) {
            // The mount follows the player's movement, not the action asked for, so it walks on
            // under a rider who attacks.
            parts_->mount->play({isMoving() ? ActionType::FStateMove : ActionType::FStateStand, direction});
            if (stands || walks) own.action = stands ? ActionType::FStateHorseStand : ActionType::FStateHorseMove;
        } else if (stands || (walks && hasMountPedestal())) {
            // On a pedestal the player stands even while moving. Without a visible mount the horse
            // actions turn into the plain ones.
            own.action = ActionType::FStateStand;
        } else if (walks) {
            own.action = ActionType::FStateMove;
        }
        if (parts_->wing) parts_->wing->play({hasSitMountEx() ? ActionType::FStateStand : own.action, direction});
    }
    BaseObject::setFigureState(own);
}
