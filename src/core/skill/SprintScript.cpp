// The attacker dashes to a cell. The dash lasts as long as its attack, and ends as an attack ends.
#include "core/figure/BaseObject.h"
#include "core/skill/SkillHandler.h"

namespace {

constexpr double kPace = 1500;                             // of the attack
constexpr double kLeast = 0.15, kAhead = 0.04;             // seconds; it arrives a little before the attack ends

class SprintScript final : public SkillScript {
public:
    using SkillScript::SkillScript;

    void start() override {
        const std::optional<Cell> cell = play_.destination();
        if (!cell || !play_.attacker || play_.attacker->isDeath()) return end();
        BaseObject& figure = *play_.attacker;
        from_ = figure.position();
        to_ = MapPoint::getPixelPoint(*cell);
        const int direction = from_ == to_ ? GameConfig::ActionDir::FDirNone : MapPoint::getDirType2(MapPoint::getDirAngle(from_, to_));
        figure.stopMove();
        figure.setFigureState({GameConfig::ActionType::FStateAttack1, direction, true, kPace});
        const FrameAction* attack = figure.getFigure() ? figure.getFigure()->getCurActionFrames() : nullptr;
        seconds_ = std::max(kLeast, attack ? attack->seconds() * 1000 / kPace - kAhead : 0);
        every(0, [this](double elapsed) { run(elapsed); });
    }

private:
    void run(double elapsed) {
        // Whoever walks, jumps or dies meanwhile has left the dash.
        if (!play_.attacker || play_.attacker->isMoving() || play_.attacker->isDoingJump() || play_.attacker->isDeath()) return end();
        time_ += elapsed;
        const float way = static_cast<float>(std::min(time_ / seconds_, 1.0));
        play_.attacker->setPosition(from_ + (to_ - from_) * way);
        if (way >= 1) end();
    }

    Vec2 from_, to_;
    double seconds_ = 0, time_ = 0;
};

}  // namespace

SKILL_SCRIPT(SprintScript)
