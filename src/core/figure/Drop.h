// An item on the ground.
#pragma once

#include "core/figure/SceneObject.h"

class Drop final : public SceneObject {
public:
    Drop();
    void init(std::shared_ptr<DropVo> vo);
    int getType() const override;
    const DropVo* getInfo() const override { return vo_.get(); }

    void setPos(Vec2 position);                              // has landed
    void playPickUpAction(Vec2 to);                          // flies to a point of the map, and goes
    void playDungPickUpEffect(Node& button);                 // flies into a button of the main screen, and goes
    bool isLastDrop = false;                                 // of those that fell together

private:
    std::shared_ptr<DropVo> vo_;
};
