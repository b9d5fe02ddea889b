/*
 * Shows any effect as one additive square of 60 around its middle, its alpha falling from 200 as
 * the phase grows.
 */
#include "core/system/FrameStandIns.h"

namespace FrameStandIns {

Size effectSize(int) { return {120, 120}; }
void drawEffect(Mesh& mesh, int, float phase, float, Vec2 middle, bool) {
    mesh.quad(*Pictures::white(), {middle.x - 30, middle.y - 30, 60, 60}, {255, 220, 120, uint8_t(200 * (1 - phase))}, {0.5f, 0.5f, 0, 0}, Blend::Add);
}

}  // namespace FrameStandIns
