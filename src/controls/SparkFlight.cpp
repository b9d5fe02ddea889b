/*
 * Makes five particle nodes on the page, .1 s apart; each shrinks from scale 5 to 1.5, waits .5 s,
 * flies a curve to the target and is removed. A new play takes back those that still wait in
 * `waiting_`, and through `plays_` those not yet made; sparks in flight finish.
 */
#include "controls/SparkFlight.h"

#include "controls/ParticleNode.h"
#include "core/system/TimerTool.h"
#include "engine/node/Action.h"

void SparkFlight::play(std::function<void()> done) {
    constexpr double kPause = .1, kWait = .5, kFlight = .5;
    struct Spark {
        Vec2 from;
        float bow;
    };
    static constexpr Spark sparks[] = {{{135, 105}, 30}, {{115, 15}, -30}, {{190, -30}, -30}, {{225, 100}, 30}, {{260, 20}, 20}};
    for (const Weak<Node>& spark : waiting_)
        if (spark) spark->removeFromParent();
    waiting_.clear();
    // Played again after .25 s, three sparks are made and removed; the timers of the other two
    // hold the old number and return, so the old `done` isn't called.
    const int current = ++plays_;
    const Vec2 middle{page_.size().width / 2, page_.size().height / 2}, to = middle + to_;
    // The last spark alone carries `done`, called .4 + .5 + .5 = 1.4 s after the start.
    for (size_t i = 0; i < std::size(sparks); ++i)
        TimerTool::addDelay(*this, static_cast<double>(i) * kPause,
            [this, current, from = middle + sparks[i].from, to, bow = sparks[i].bow, done = i + 1 == std::size(sparks) ? done : nullptr] {
                if (current != plays_) return;
                auto* particle = page_.make<ParticleNode>();
                particle->setParticleFile("particles/9903.plist");
                particle->setPosition(from);
                particle->setZ(10);
                particle->setScale(5);
                particle->circlePlay();
                particle->run(Act::scaleTo(kPause, 1.5f));
                const Vec2 between{(from.x + to.x) / 2, from.y + bow};
                // The waits are equal, so the spark that starts to fly is the front one.
                particle->run(Act::sequence(Act::delay(kWait), Act::call([this] { waiting_.erase(waiting_.begin()); }),
                    Act::spline(kFlight, {from, between, to}), Act::call([done] {
                        if (done) done();
                    }),
                    Act::remove()));
                waiting_.push_back(particle);
            });
}
