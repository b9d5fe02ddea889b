// The pictures of one frame set, shared by all that play it: files of the set's folder named "<view>_<frame>.png"
// ("liveThing/player/100/1_12.png"). The views are the directions 1 (right-down) and, of actions drawn from the back too,
// 7 (right-up); 0, 2 and 6 may join them, 3, 4 and 5 are the mirror images of 1, 0 and 7. A picture's middle lies on the
// middle of the set. What has no files is drawn by code.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "core/config/FrameConfig.h"
#include "engine/base/Owner.h"
#include "engine/draw/Mesh.h"

// Where the play of an action stands.
struct FrameClock {
    const FrameAction* action = nullptr;
    double time = 0;  // since its start, at the set's own pace
    bool loop = false;

    double phase() const;  // 0 to 1 through the action
    int frame() const;  // place in the action's list
    bool advance(double elapsed);  // true when it has run through, which a loop never does
};

struct FramePicture {
    PictureRef picture;  // nothing while it is on its way
    Rect at;  // around the middle of the set
};

class FramePictures : public Owner {
public:
    // Nothing for an unknown id, with one line in the log.
    static std::shared_ptr<FramePictures> of(int id, bool grey = false);
    FramePictures(int id, const FrameSet& set, bool grey);

    int id() const { return id_; }
    const FrameSet& set() const { return set_; }
    bool isEffect() const { return effect_; }  // drawn as one movement, not as frames
    bool isGrey() const { return grey_; }
    Size size() const;

    // What a clock of one of the set's own actions points at; asks for it when it is not there yet.
    const FramePicture& picture(const FrameClock& clock, int direction) { return picture(clock.action, clock.frame(), direction); }
    bool isReady(const FrameAction* action, int direction);  // its files are loaded, as far as it has any

private:
    // What is to be seen: a file by its frame's number, or a moment of an action.
    struct Shot {
        int frame;
        int action;
        float phase;
    };
    struct Slot : FramePicture {
        bool asked = false;
    };
    const FramePicture& picture(const FrameAction* action, int frame, int direction);
    void load(Slot& slot, const Shot& shot, int view);

    int id_;
    FrameSet set_;
    bool grey_, effect_ = false;
    unsigned files_ = 0;  // the views that have some
    // Those of which a picture is being painted. The next one is asked for when it's there: what is seen by then. So a crowd
    // that nobody looks at any more leaves no long queue in front of the ground and of the windows.
    unsigned painting_ = 0;
    std::vector<Shot> shots_;
    std::vector<std::vector<int>> order_;  // of each action: the shots of its frames
    std::vector<Slot> slots_;  // five views of each shot
};

// One showing of a frame set: an effect, or a part of a figure.
class FrameView {
public:
    FrameView() = default;
    explicit FrameView(std::shared_ptr<FramePictures> pictures) : pictures_(std::move(pictures)) {}
    explicit operator bool() const { return pictures_ != nullptr; }
    FramePictures* operator->() const { return pictures_.get(); }
    const std::shared_ptr<FramePictures>& pictures() const { return pictures_; }

    // While the right picture is on its way, the one before it stays. False then: to be drawn again soon.
    bool draw(Mesh& mesh, const FrameClock& clock, int direction, Vec2 middle);

private:
    std::shared_ptr<FramePictures> pictures_;
    const FramePicture* last_ = nullptr;
    bool mirrored_ = false;
};
