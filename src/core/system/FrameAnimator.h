// Plays a frame set: an effect, a portal, the parts of a figure. Sets without pictures show a stand-in that
// tells the set, the action and the facing.
#pragma once

#include <functional>

#include "engine/node/Node.h"

struct FramePlay {
    int action = 1, actionDir = 0;                       // GameConfig::ActionType and facing
    int loop = -1;                                       // 1 yes, 0 no, -1: as the set says, and without end where it says nothing
    bool removeSelf = false;                             // when the play ends
    std::function<void()> onComplete = {}, onStart = {};
    float speed = 0;                                     // per cent of the set's own pace; 0: 100
    bool setChange = false;                              // starts again even when it plays this already
};

class FrameAnimator : public Node {
public:
    explicit FrameAnimator(int id, std::function<void()> loaded = {});
    static std::unique_ptr<FrameAnimator> create(int id, std::function<void()> loaded = {}) { return std::make_unique<FrameAnimator>(id, std::move(loaded)); }

    void play(const FramePlay& options = {});
    void updateShow(int id, std::function<void()> loaded = {});   // another set, same play
    bool isLoaded() const { return loaded_; }
    void setEffect(std::string_view effect);                      // "grey", "" for none
    int id() const { return id_; }
    double playTime() const;                                      // seconds of one play

protected:
    void build(Mesh& mesh) override;
    void step(double elapsed) override;

private:
    struct Playing;
    std::shared_ptr<Playing> playing_;
    int id_ = 0;
    bool loaded_ = false;
};
