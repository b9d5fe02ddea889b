// The fairy that accompanies the own role: floats about over its head, and collects what lies on the ground.
#pragma once

#include "core/figure/SceneObject.h"

class FrameAnimator;
class Drop;

class Sprite final : public Listening<Node> {
public:
    explicit Sprite(int spriteId);  // a row of the table of fairies
    void updateAnim(int spriteId);
    bool isAutoPick() const;  // of the kind that collects
    void playPickAction();  // one flight, when there is something to collect
    void showDialogue();
    SceneObject::SizeInfo getSizeInfo() const;
    static std::vector<Drop*> getAutoPickDrops();  // what the player's settings allow

protected:
    void step(double elapsed) override;

private:
    void moveByRandom(double seconds = 0);
    void setDirection(int direction);
    void pickDrop();
    int resId() const;

    int spriteId_ = 0, steps_ = 0;
    Weak<FrameAnimator> body_;
    Weak<Node> bubble_;
    Timer again_;
    bool isPickDroping_ = false;
};
