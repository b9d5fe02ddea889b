// The frame sets: every animation of a body, a weapon, a monster or an effect, by its resource id.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Value.h"

struct FrameAction {
    int dir = 1;  // views that are drawn: 1, or 2 (from the front and the back)
    bool loop = false;  // until another action is set
    int time = 0;  // milliseconds of a frame
    std::vector<int> frame;  // the pictures in their order; one that repeats stays longer
    std::string soundId;
    double seconds() const { return time * static_cast<double>(frame.size()) / 1000; }  // of one play
};

struct FrameSet {
    FrameSet() = default;
    explicit FrameSet(const Value& row);

    std::string path;  // folder of its pictures
    int type = 0;
    struct Size {
        float pixW, pixH, nameH, offsetHeight;
    };
    std::optional<Size> size;  // of a figure that it shows; absent: the figure's usual one

    const FrameAction* action(int actionType) const;  // a GameConfig::ActionType; nothing where the set has none
    std::vector<FrameAction> actions;  // the first is action 1; without frames: not there
};

class FrameConfig {
public:
    static const FrameSet* getWithID(int id);  // nothing for an unknown id
};
