#include "core/system/FrameStandIns.h"

#include "core/config/GameConfig.h"
#include "engine/draw/PaintFigures.h"

namespace FrameStandIns {

Bitmap paint(const Job& job, Rect& at) {
    using namespace art;
    at = {-FIGURE_WIDTH / 2.0f, -FIGURE_HEIGHT / 2.0f, FIGURE_WIDTH, FIGURE_HEIGHT};
    const bool weapon = job.path.find("/weapon/") != job.path.npos, off = job.path.find("/auxiliary/") != job.path.npos;
    // The rectangle is already set here, so this part still reports the full figure's place with
    // its one pixel.
    if (off) return Bitmap(1, 1);
    // Below 1000 the hundreds give the career, shifted by two for weapons: body 300 and weapon 500
    // both belong to career 3.
    const Look look = job.id < 1000 ? lookOfCareer(weapon ? job.id / 100 - 2 : job.id / 100) : lookOfMonster(job.id);
    const Pose pose = job.action == 2 ? Pose::Walk : GameConfig::isAttacking(job.action) ? Pose::Strike : job.action == 4 ? Pose::Hurt : job.action == 7 ? Pose::Fallen : GameConfig::isJumping(job.action) ? Pose::Leap : Pose::Stand;
    return paintFigure(look, pose, job.view, job.phase, weapon ? Part::Weapon : job.id < 1000 ? Part::Body : Part::Whole);
}

bool isEffect(const std::string& path) { return path.starts_with("effect/"); }
Size effectSize(int) { return {120, 120}; }
void drawEffect(Mesh& mesh, int, float phase, float, Vec2 middle, bool) {
    mesh.quad(*Pictures::white(), {middle.x - 30, middle.y - 30, 60, 60}, {255, 220, 120, uint8_t(200 * (1 - phase))}, {0.5f, 0.5f, 0, 0}, Blend::Add);
}

}  // namespace FrameStandIns
