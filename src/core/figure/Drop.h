// An item on the ground, or on its way there.
#pragma once

#include "core/figure/SceneObject.h"

class Drop final : public SceneObject {
public:
    Drop();
    void init(std::shared_ptr<DropVo> vo);
    int getType() const override;
    const DropVo* getInfo() const override { return vo_.get(); }

    void fly();  // from where the monster fell to its own place
    bool isFlying() const { return flying_; }
    void setPos(Vec2 position);  // has landed
    void playPickUpAction(Vec2 to);  // flies to a point of the map, and goes
    void playDungPickUpEffect(Node& button);  // flies into a button of the main screen, and goes
    bool isSpritePick = false;  // the fairy has asked for it
    bool isRefused = false;  // the player has read why it can't be had

private:
    std::shared_ptr<DropVo> vo_;
    bool flying_ = false;
};
