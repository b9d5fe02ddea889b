/*
 * Keeps a fairy floating about a place above the own role and, if its kind collects, sends it out
 * for drops. step compares its position with the role's and starts small flights or brings it
 * back. A collecting flight sets isPickDroping_, which holds step off until the circle has ended
 * in pickDrop; the timer set there starts the next flight, until no drop or no free bag cell is
 * left.
 */
#include "core/figure/Sprite.h"

#include <numbers>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/figure/Drop.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Role.h"
#include "core/pop/UIer.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

constexpr Vec2 kHome{0, 200};  // from the role
constexpr int kNearest = 30, kFarthest = 150;  // a place to float to, from there
constexpr float kLeastWay = 100, kSpeed = 150;
constexpr int kRecallStep = 30, kWanderStep = 90;
constexpr float kLost = 1000, kFar = 200;
constexpr int kInFront = 999, kBehind = -1;
constexpr float kCircle = 150;
constexpr double kCircleTime = 0.72, kPickUpPause = 1;
constexpr int kTalkTime = 5000;
constexpr Vec2 kBubble{0, 45};  // over its head
constexpr float kUsualNameHeight = 120;

Vec2 onCircle(float degrees, float radius) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {std::cos(angle) * radius, std::sin(angle) * radius};
}

const Value& rowOf(int spriteId) { return GetConfig("fairy")["data"][spriteId]; }

}  // namespace

Sprite::Sprite(int spriteId) {
    setAnchor(0.5f, 0.5f);
    setStepping(true);
    if (const Role* role = GetRole()) setPosition(role->position() + kHome);
    updateAnim(spriteId);
}

int Sprite::resId() const { return rowOf(spriteId_)["resId"].toInt(); }
bool Sprite::isAutoPick() const { return rowOf(spriteId_)["autoPickup"].toInt() == 1; }
SceneObject::SizeInfo Sprite::getSizeInfo() const { return SceneObject::sizeOfSet(resId(), kUsualNameHeight); }

// The current id changes nothing, and as spriteId_ begins at 0, a fairy made with 0 gets no body.
void Sprite::updateAnim(int spriteId) {
    if (spriteId == std::exchange(spriteId_, spriteId)) return;
    if (body_) body_->removeFromParent();
    // The animator keeps the callback, so it holds the sprite weakly and does nothing once the
    // sprite is gone.
    const Weak<Sprite> self = this;
    body_ = make<FrameAnimator>(resId(), [self] {
        if (self) self->playPickAction();
    });
    body_->play({.loop = 1});
}

void Sprite::setDirection(int direction) {
    if (body_) body_->play({.actionDir = direction, .loop = 1});
}

void Sprite::showDialogue() {
    if (bubble_) bubble_->removeFromParent();
    auto bubble = UIer::create("SysBubble", Args(rowOf(spriteId_)["talk"].text(), kTalkTime));
    if (!bubble) return;
    bubble->setPosition(kBubble);
    bubble_ = add(std::move(bubble), kInFront);
}

// --- Floating about

void Sprite::step(double) {
    const Role* role = GetRole();
    if (!role || !role->isRunning()) return;
    ++steps_;
    const Vec2 home = role->position() + kHome;
    setZ(role->z() + (home.y > position().y ? kInFront : kBehind));
    // A collecting flight must run to its end: stopActions would drop its closing call, and
    // isPickDroping_ would stay set.
    if (isPickDroping_) return;
    const float distance = (home - position()).length();
    // Looked at on each 30th step: 1500 pixels away it jumps home, 500 away it gets one second to
    // catch up. The 90th step is a 30th one too, so catching up goes before wandering.
    if (steps_ % kRecallStep == 0 && distance > kLost) {
        stopActions();
        setPosition(home);
    } else if (steps_ % kRecallStep == 0 && distance > kFar) moveByRandom(1);
    else if (steps_ % kWanderStep == 0 && !bubble_) moveByRandom();  // its words stay in the picture
}

void Sprite::moveByRandom(double seconds) {
    const Role* role = GetRole();
    if (!role) return;
    // The circle around its home is wide enough for a place that is not too near, wherever it floats.
    Vec2 target;
    do
        target = role->position() + kHome +
            onCircle(static_cast<float>(Random::between(0, 360)), static_cast<float>(Random::between(kNearest, kFarthest)));
    while ((target - position()).length() < kLeastWay);

    const float angle = MapPoint::getDirAngle(position(), target);
    setDirection(angle <= 90 ? ActionDir::FDirUpAndRight
            : angle <= 180   ? ActionDir::FDirLeftAndUp
            : angle <= 270   ? ActionDir::FDirDownAndLeft
                             : ActionDir::FDirRightAndDown);
    stopActions();
    // Without a given time the length of the way decides: 300 pixels at 150 a second take 2
    // seconds.
    run(Act::moveTo(seconds > 0 ? seconds : static_cast<double>((target - position()).length() / kSpeed), target));
}

// --- Collecting

std::vector<Drop*> Sprite::getAutoPickDrops() {
    std::vector<Drop*> drops;
    const auto* rules = PickUpRules::get();
    // Without rules every drop counts. The pointers own nothing, so the list is for use at once.
    for (Drop& drop : EntityManager::getInstance().getDrops())
        if (!rules || rules->isAutoPick(drop)) drops.push_back(&drop);
    return drops;
}

// A full circle through the place over the drop, and back to where it was.
void Sprite::playPickAction() {
    if (!body_ || !body_->isLoaded() || !isAutoPick() || isPickDroping_ || Hooks::freeBagCells() <= 0) return;
    const std::vector<Drop*> drops = getAutoPickDrops();
    if (drops.empty()) return;
    isPickDroping_ = true;
    stopActions();
    const float angle = MapPoint::getDirAngle(position(), drops.front()->position());
    // The centre lies 150 pixels towards the first drop, and the circle begins opposite, at angle
    // + 180, which is the fairy's own place. From (0, 0) with angle 0 the centre is (150, 0),
    // halfway is (300, 0), and the end is (0, 0) again.
    const Vec2 centre = position() + onCircle(angle, kCircle);
    run(Act::sequence(
        Act::custom(kCircleTime,
            [centre, angle](Node& node, float progress) { node.setPosition(centre + onCircle(angle + 180 + progress * 360, kCircle)); }),
        Act::call([this] {
            pickDrop();
            isPickDroping_ = false;
        })));
}

void Sprite::pickDrop() {
    // Asked for anew, as drops may have come or gone during the flight.
    const std::vector<Drop*> drops = getAutoPickDrops();
    if (drops.empty()) return;
    // Raised to 0 before the cast, which would make a negative count huge. With 3 free cells and 5
    // drops the first 3 are requested.
    const auto free = static_cast<size_t>(std::max(Hooks::freeBagCells(), 0));
    for (size_t i = 0; i < std::min(free, drops.size()); ++i) {
        drops[i]->isSpritePick = true;
        SceneController::getInstance().c10326(drops[i]->getInfo()->id, drops[i]->getInfo()->itemId);
    }
    // Drops a pause still pending, so that a single next flight waits. isPickDroping_ is cleared
    // right after this method, well before the pause ends.
    TimerTool::remove(again_);
    again_ = after(kPickUpPause, [this] { playPickAction(); });
}
