// Plays a frame set: an effect, a portal, a beast in a window. Its middle stands at its position. Sets without pictures
// show a stand-in that tells the set, the action and the facing; an unknown set shows nothing and ends at once.
#pragma once

#include <functional>

#include "core/figure/FramePictures.h"
#include "engine/node/Node.h"

struct FramePlay {
    int action = 1, actionDir = 0;  // GameConfig::ActionType and facing
    int loop = -1;  // 1 yes, 0 no, -1: as the set says, but once where something waits for the end
    bool removeSelf = false;  // when the play ends
    std::function<void()> onComplete = {}, onStart = {};
    float speed = 0;  // per cent of the set's own pace; 0: 100
    bool setChange = false;  // starts again even when it plays this already
};

class FrameAnimator : public Node {
public:
    explicit FrameAnimator(int id, std::function<void()> loaded = {});  // `loaded` runs later, never from here
    static std::unique_ptr<FrameAnimator> create(int id, std::function<void()> loaded = {}) {
        return std::make_unique<FrameAnimator>(id, std::move(loaded));
    }

    void play(const FramePlay& options = {});
    void updateShow(int id, std::function<void()> loaded = {});  // another set, same play
    bool isLoaded() const { return loaded_; }
    void setEffect(std::string_view effect);  // "grey", "" for none
    int id() const { return id_; }
    double playTime() const;  // seconds of one play

protected:
    void build(Mesh& mesh) override;
    void step(double elapsed) override;
    std::unique_ptr<Node> cloneSelf() const override;

private:
    void load();
    void choose();
    FrameView view_;
    FrameClock clock_;
    FramePlay play_;
    std::function<void()> onLoaded_;
    int id_ = 0;
    bool playing_ = false, started_ = false, loaded_ = false, waiting_ = false, grey_ = false;
};
