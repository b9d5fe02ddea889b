// Where the effects of skills show. Each script is asked for one effect after the other, when it is due.
#include <cmath>

#include "core/figure/BaseObject.h"
#include "core/figure/FrameAnimator.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/SkillHandler.h"
#include "engine/base/Clock.h"
#include "engine/node/Action.h"

namespace {

constexpr float kAhead = 150;  // pixels before a caster that has no target
constexpr float kFlight = 900;  // pixels a second
constexpr int kAround = 110;  // pixels, of random points

BaseObject* firstTarget(const SkillPlay& play) {
    for (const auto& target : play.targets)
        if (target) return target.get();
    return nullptr;
}

// The caster's middle; without a caster the target's.
Vec2 start(const SkillPlay& play) {
    if (play.attacker) return play.attacker->getHurtPoint();
    const BaseObject* target = firstTarget(play);
    return target ? target->getHurtPoint() : Vec2{};
}

Vec2 ground(const SkillPlay& play) {
    if (play.fixedPoint) return MapPoint::getPixelPoint(*play.fixedPoint);
    if (const BaseObject* target = firstTarget(play)) return target->position();
    if (!play.attacker) return {};
    const Cell step = MapPoint::getDirPoint(play.attacker->getDirection());
    return play.attacker->position() + Vec2{static_cast<float>(step.x), static_cast<float>(step.y)} * kAhead;
}

// What it flies at.
Vec2 aim(const SkillPlay& play) {
    const BaseObject* target = firstTarget(play);
    return target && !play.fixedPoint ? target->getHurtPoint() : ground(play) + Vec2{0, 40};
}

std::unique_ptr<FrameAnimator> made(const SkillEffect& effect, Vec2 at) {
    auto shown = FrameAnimator::create(effect.res);
    shown->setPosition(at);
    shown->setScale(effect.scale);
    return shown;
}

void put(std::unique_ptr<FrameAnimator> shown, const SkillEffect& effect) {
    if (effect.layer == 1) GetMap()->addEffect(std::move(shown));
    else GetMap()->addElement(std::move(shown));
}

void showAt(const SkillEffect& effect, Vec2 at) {
    auto shown = made(effect, at);
    shown->play({.loop = 0, .removeSelf = true});
    put(std::move(shown), effect);
}

// It turns as it flies; `back`: and returns.
void fly(const SkillEffect& effect, Vec2 from, Vec2 to, bool back) {
    auto shown = made(effect, from);
    const Vec2 way = to - from;
    const double seconds = std::max(way.length() / kFlight, 0.12f);
    shown->setRotation(-std::atan2(way.y, way.x) * 57.29578f);
    shown->play({.loop = 1});
    if (back)
        shown->run(Act::sequence(
            Act::ease(Act::moveTo(seconds * 1.4, to), Ease::Out), Act::ease(Act::moveTo(seconds * 1.4, from), Ease::In), Act::remove()));
    else shown->run(Act::sequence(Act::moveTo(seconds, to), Act::remove()));
    put(std::move(shown), effect);
}

}  // namespace

// On the target, or on the caster of a skill for itself.
SKILL_SCRIPT(NormalScript) { showAt(skill.effects[number], firstTarget(play) ? firstTarget(play)->getHurtPoint() : start(play)); }

// The dash is all there is to see.
SKILL_SCRIPT(SprintScript) { showAt(skill.effects[number], start(play)); }

// Beside the caster, as it faces: the four slanting directions have their places, the others stand between them.
SKILL_SCRIPT(DirPointScript) {
    if (!play.attacker) return;
    const SkillEffect& effect = skill.effects[number];
    const auto direction = static_cast<size_t>(play.attacker->getDirection());
    const Vec2 beside = direction % 2 ? effect.dirPoint[direction]
                                      : (effect.dirPoint[(direction + 7) % 8] + effect.dirPoint[(direction + 1) % 8]) * 0.5f;
    showAt(effect, play.attacker->getHurtPoint() + beside);
}

// From the caster to the first target, from there to the next, and so on.
SKILL_SCRIPT(InterlinkScript) {
    const SkillEffect& effect = skill.effects[number];
    Vec2 from = start(play);
    for (const auto& target : play.targets) {
        if (!target) continue;
        const Vec2 to = target->getHurtPoint(), way = to - from;
        auto link = made(effect, from + way * 0.5f);
        link->setRotation(-std::atan2(way.y, way.x) * 57.29578f);
        link->setScale({way.length() / std::max(link->size().width, 1.0f), effect.scale});
        link->play({.loop = 1});
        link->run(Act::sequence(Act::delay(0.3), Act::fadeOut(0.15), Act::remove()));
        put(std::move(link), effect);
        from = to;
    }
}

SKILL_SCRIPT(LineMoveScript) { fly(skill.effects[number], start(play), aim(play), false); }

SKILL_SCRIPT(MoveBackScript) { fly(skill.effects[number], start(play), aim(play), true); }

// One after the other on the way to the target.
SKILL_SCRIPT(LinePointScript) {
    const Vec2 from = start(play);
    showAt(skill.effects[number], from + (aim(play) - from) * (static_cast<float>(number + 1) / static_cast<float>(skill.effects.size())));
}

SKILL_SCRIPT(RandomPointScript) {
    const Vec2 beside{static_cast<float>(Random::between(-kAround, kAround)), static_cast<float>(Random::between(-kAround, kAround)) / 2};
    showAt(skill.effects[number], ground(play) + beside);
}

// Under each target.
SKILL_SCRIPT(TargetPosScript) {
    bool shown = false;
    for (const auto& target : play.targets)
        if (target) showAt(skill.effects[number], target->position()), shown = true;
    if (!shown) showAt(skill.effects[number], ground(play));
}

// Where the warning was.
SKILL_SCRIPT(WarningPosScript) { showAt(skill.effects[number], ground(play)); }
