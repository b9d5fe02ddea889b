#include "core/system/FrameStandIns.h"

#include "core/config/GameConfig.h"
#include "engine/draw/PaintFigures.h"

namespace FrameStandIns {

Bitmap paint(const Job& job, Rect& at) {
    using namespace art;
    Look look = job.id < 1000 ? lookOfCareer(job.id / 100) : lookOfMonster(job.id);
    Pose pose = job.action == 2 ? Pose::Walk : GameConfig::isAttacking(job.action) ? Pose::Strike : job.action == 4 ? Pose::Hurt : job.action == 7 ? Pose::Fallen : GameConfig::isJumping(job.action) ? Pose::Leap : Pose::Stand;
    Bitmap bitmap = paintFigure(int(96 * job.detail), int(112 * job.detail), look, pose, job.view, job.phase);
    at = {-48, -50, 96, 112};
    return bitmap;
}

bool isEffect(const std::string& path) { return path.starts_with("effect/"); }
Size effectSize(int) { return {120, 120}; }
void drawEffect(Mesh& mesh, int, float phase, float, Vec2 middle, bool) {
    mesh.quad(*Pictures::white(), {middle.x - 30, middle.y - 30, 60, 60}, {255, 220, 120, uint8_t(200 * (1 - phase))}, {0.5f, 0.5f, 0, 0}, Blend::Add);
}

}  // namespace FrameStandIns
