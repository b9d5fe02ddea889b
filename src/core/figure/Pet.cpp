/*
 * Moves a pet after its player or towards an enemy. At fixed steps update calls follow, which
 * picks the goal, then stays, walks or jumps to the player's side; walk turns the goal into a
 * timed move and, for the own pet, reports it to the server. The owner and the enemy are held
 * weakly and may be gone at any look.
 */
#include "core/figure/Pet.h"

#include "core/config/FrameConfig.h"
#include "core/config/PetConfig.h"
#include "core/figure/Player.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/world/SceneController.h"
#include "engine/ui/Label.h"

using namespace GameConfig;

namespace {

constexpr int kUnknownLook = 22101, kNameSize = 16;
constexpr int kFollowStep = 15;  // steps from one look at its player to the next
constexpr float kNear = 90, kLost = 900;  // pixels: stays; is put beside its player at once
constexpr float kSlowest = 120, kHurry = 1.15f;  // pixels a second; how much faster than its player

int lookOf(int bid) {
    const int look = PetConfig::getCompanion(bid)["resId"].toInt();
    return FrameConfig::getWithID(look) ? look : kUnknownLook;
}

}  // namespace

Pet::Pet() : BaseObject(ObjectType::PET) {}

void Pet::init(std::shared_ptr<PetVo> vo) {
    vo_ = std::move(vo);
    const int look = lookOf(vo_->bid);
    initSizeInfo();
    createShadow();
    // init runs again when the pet changes, so the figure and the label are used again instead of
    // made twice.
    if (figure_) figure_->setFigure(look);
    else createFigure(look);
    const std::string& name = PetConfig::getCompanion(vo_->bid)["name"].text();
    if (!nameLable_) createNameLabel(kNameSize);
    setName(vo_->masterName.empty() ? name : vo_->masterName + "的" + (name.empty() ? "灵宠" : name), &BLUE);
    nameLable_->setVisible(isMy());  // those of others would fill the screen: it shows while its player is selected
}

BaseObject::SizeInfo Pet::getSizeInfo() const { return sizeOfSet(lookOf(vo_->bid)); }

bool Pet::isMy() const { return getOwner() && getOwner()->isRole(); }

void Pet::setOwner(Player* owner) {
    owner_ = owner;
    if (owner) setID(owner->id, owner->srv_id);
}

// The cast holds because setOwner, which takes a Player, is what fills `owner_`.
Player* Pet::getOwner() const { return static_cast<Player*>(owner_.get()); }

void Pet::moveToPos(Cell target, double seconds) {
    const float way = (MapPoint::getPixelPoint(target) - position()).length();
    // The speed follows from way and time: 300 pixels in 2 seconds give 150. 100 pixels in 2
    // seconds would give 50 and are raised to 120, so the pet arrives early. Without a time it
    // runs at 900.
    setMoveSpeed(seconds > 0 ? std::max(way / static_cast<float>(seconds), kSlowest) : kLost);
    BaseObject::moveToPos(target);
}

void Pet::setTargetToAttack(SceneObject& target, float reach) {
    setAttackEnemy(&target);
    reach_ = std::max(reach, 1.0f);
    startFollow();
}

void Pet::stopFollow() {
    BaseObject::stopFollow();
    attackEnemy_ = nullptr;
}

void Pet::update(double elapsed) {
    BaseObject::update(elapsed);
    // The base's update comes first and may take the pet off the map, hence the look at the
    // parent.
    if (parent() && stepCount_ % kFollowStep == 0) follow();
}

// To whom it attacks, else to its player. Only the own pet tells the server where it runs.
void Pet::follow() {
    const Player* owner = getOwner();
    if (!owner) return;
    nameLable_->setVisible(isMy() || owner->_isSelected);
    // Done before the goal is chosen, so that a pet whose enemy has died or gone turns back to its
    // player in this same look.
    if (isFollowAttack_ && (!attackEnemy_ || attackEnemy_->isDeath())) stopFollow();
    const SceneObject* enemy = isFollowAttack_ ? attackEnemy_.get() : nullptr;
    const Vec2 goal = enemy ? enemy->position() : owner->position() + kPlace, way = goal - position();
    const float distance = way.length(), stays = enemy ? reach_ * MapPoint::kCell : kNear;
    // Even when it was after an enemy, it is put beside its player.
    if (distance > kLost) {
        stopMove();
        setPosition(owner->position() + kPlace);
        stand();
    } else if (distance > stays) {
        const float speed = std::max(owner->getMoveSpeed() * kHurry, kSlowest);
        // Towards an enemy it stops at four fifths of its reach, well inside it: with a reach of
        // 100 pixels and an enemy 400 away it goes 320 and ends 80 from it. Towards its player it
        // goes the whole way.
        walk(MapPoint::getGridPoint(position() + way * (1 - (enemy ? stays * 0.8f : 0) / distance)), distance / speed);
    }
}

void Pet::walk(Cell target, double seconds) {
    // A goal in the cell where it already stands starts no move and sends nothing.
    if (target == getGridPos()) return;
    moveToPos(target, seconds);
    if (isMy()) SceneController::getInstance().c10327(target, static_cast<int>(seconds * 1000));
}
