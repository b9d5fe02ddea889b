// What stands in for the pictures of frame sets: figures by their kind, look, facing and action, and effects as
// small movements of light.
#pragma once

#include <string>

#include "engine/draw/Bitmap.h"
#include "engine/draw/Mesh.h"

namespace FrameStandIns {

struct Job {
    int id = 0;
    std::string path;  // its folder tells the kind
    Size size;  // of the figure that the set shows
    int action = 1;  // GameConfig::ActionType
    float phase = 0;  // 0 to 1 through it
    int view = 1;  // a direction: 0, 1, 2, 6 or 7
    float detail = 1;  // points of the bitmap for a design pixel
};

// `at` gets where the picture lies about the middle of the set, in design pixels. May be called from any thread.
Bitmap paint(const Job& job, Rect& at);

bool isEffect(const std::string& path);
Size effectSize(int id);
// An effect at a moment: `phase` from 0 to 1 through its play, `time` in seconds since it began.
void drawEffect(Mesh& mesh, int id, float phase, float time, Vec2 middle, bool grey);

}  // namespace FrameStandIns
