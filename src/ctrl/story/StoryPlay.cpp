/*
 * Runs a plot as a set of timers over nodes placed on the map. The constructor schedules the
 * actions of all steps at once, each after its own late_time, and createAction carries them out
 * when they fall due. Place and Effect put a node on the map and file it in actors_ under the
 * table's key; the other kinds look it up there. The map owns the nodes and actors_ holds weak
 * references, so the destructor removes just those that still exist.
 */
#include "ctrl/story/StoryPlay.h"

#include "core/config/FrameConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/UIer.h"
#include "core/scene/map/GameMap.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

enum Kind { Place = 1, Remove = 2, Walk = 3, Animate = 4, Speak = 6, Effect = 21 };
constexpr int kWalk = 1;  // tag of the movement

Vec2 pointOf(const Value& x, const Value& y) { return MapPoint::getPixelPoint({x.toInt(), y.toInt()}); }

// Repeats by starting itself again from onComplete: times 3 plays once, then calls itself with 2
// and with 1, and there the chain ends.
void playTimes(FrameAnimator& effect, int times, int direction) {
    effect.play({.actionDir = direction,
        .loop = 0,
        .onComplete =
            [&effect, times, direction] {
                if (times > 1) playTimes(effect, times - 1, direction);
            },
        .setChange = true});
}

void animate(Node& actor, int action, int direction) {
    if (auto* figure = actor.child<FrameAnimator>("objAnim")) figure->play({.action = action, .actionDir = direction});
}

void walk(Node& actor, Vec2 to, double seconds, int direction) {
    animate(actor, ActionType::FStateMove, direction);
    // Ends a walk still under way, so that two movements don't pull at the same figure and the old
    // one's closing call doesn't make it stand too early.
    actor.stopActions(kWalk);
    actor.run(Act::sequence(Act::together(Act::moveTo(seconds, to),
                                Act::custom(seconds, [](Node& node, float) { node.setZ(GameMap::getZOrder(node.position().y)); })),
                  Act::call([&actor, direction] { animate(actor, ActionType::FStateStand, direction); })),
        kWalk);
}

// A new line replaces the one still showing. The bubble takes milliseconds, so 2.5 seconds become
// 2500. An actor without objName, such as one from placeEffect, gets no bubble.
void speak(Node& actor, const std::string& text, double seconds) {
    constexpr float kOverName = 30;
    if (Node* former = actor.child("objBubble")) former->removeFromParent();
    auto bubble = UIer::create("SysBubble", Args(text, static_cast<int>(seconds * 1000)));
    const Node* name = actor.child("objName");
    if (!bubble || !name) return;
    bubble->setName("objBubble");
    bubble->setPosition(name->position() + Vec2{0, kOverName});
    actor.add(std::move(bubble), 1);
}

}  // namespace

// steps must not be empty, as the end is read from its first action; StoryController::createStory
// checks this beforehand.
StoryPlay::StoryPlay(const Value& steps, std::function<void()> ended) {
    for (const Value& step : steps.items())
        for (const Value& action : step["action"].items()) after(action["late_time"].toDouble(), [this, action] { createAction(action); });
    // The first action's time sets the length of the whole plot; later actions don't extend it.
    after(steps.at(0)["action"].at(0)["time"].toDouble(), std::move(ended));
}

StoryPlay::~StoryPlay() {
    for (const auto& [key, actor] : actors_)
        if (actor) actor->removeFromParent();
}

void StoryPlay::createAction(const Value& action) {
    const Value& arge = action["arge"];
    const int kind = action["action_id"].toInt();
    if (!GetMap()) return;
    if (kind == Place) return placeActor(arge);
    if (kind == Effect) return placeEffect(arge);
    // An unknown key adds an empty entry, which the next line treats like an actor already gone.
    Node* actor = actors_[arge.at(0).toText()].get();
    if (!actor) return;
    switch (kind) {
        case Remove: return actor->removeFromParent();
        case Walk: return walk(*actor, pointOf(arge.at(1), arge.at(2)), arge.at(3).toDouble(), arge.at(4).toInt());
        // The table gives the direction before the action, the reverse of animate's parameters.
        case Animate: return animate(*actor, arge.at(2).toInt(), arge.at(1).toInt());
        case Speak: return speak(*actor, arge.at(1).text(), arge.at(2).toDouble());
        default: return;
    }
}

void StoryPlay::placeActor(const Value& arge) {
    constexpr int kNameSize = 20;
    const FrameSet* set = FrameConfig::getWithID(arge.at(1).toInt());
    // Figures without a size of their own get this default, on which the shadow, the figure and
    // the name are placed.
    const auto size = set && set->size ? *set->size : FrameSet::Size{80, 100, 120, 0};
    auto actor = std::make_unique<Node>(Size{size.pixW, size.pixH});
    actor->setAnchor(.5f, 0);
    actor->setPosition(pointOf(arge.at(3), arge.at(4)));
    actor->make<Image>("UIImages/shadow/shadow2.png")->setPosition(size.pixW / 2, 0);
    auto* figure = actor->make<FrameAnimator>(arge.at(1).toInt());
    figure->setName("objAnim");
    figure->setPosition(size.pixW / 2, size.pixH / 2 + size.offsetHeight);
    figure->play({.actionDir = arge.at(5).toInt()});
    auto* name = actor->make<Label>(arge.at(2).text(), kNameSize);
    name->setName("objName");
    name->setOutline(1);
    name->setAnchor(.5f, 0);
    name->setPosition(size.pixW / 2, size.nameH);

    Weak<Node>& place = actors_[arge.at(0).toText()];
    // A key names one node at a time: the former one leaves the map before its reference is
    // overwritten. The new reference is taken from actor before the move below empties it.
    if (place) place->removeFromParent();
    place = actor.get();
    GetMap()->addElement(std::move(actor));
}

void StoryPlay::placeEffect(const Value& arge) {
    auto effect = std::make_unique<FrameAnimator>(arge.at(1).toInt());
    effect->setPosition(pointOf(arge.at(2), arge.at(3)));
    const int times = arge.at(4).toInt(), direction = arge.at(5).toInt();
    // With 0 or less the effect loops until a Remove action, a new node under its key, or the end
    // of the plot.
    if (times > 0) playTimes(*effect, times, direction);
    else effect->play({.actionDir = direction, .loop = 1});
    Weak<Node>& place = actors_[arge.at(0).toText()];
    if (place) place->removeFromParent();
    place = effect.get();
    GetMap()->addElement(std::move(effect));
}
