// A pet that follows its player.
#pragma once

#include "core/figure/BaseObject.h"

class Player;

class Pet final : public BaseObject {
public:
    Pet();
    void init(std::shared_ptr<PetVo> vo);                    // again when the player's pet changes
    const PetVo* getInfo() const override { return vo_.get(); }
    SizeInfo getSizeInfo() const override;
    bool isMy() const override;
    void setOwner(Player* owner);
    Player* getOwner() const;                                // nothing once it has gone

    using BaseObject::moveToPos;
    void moveToPos(Cell target, double seconds);             // arrives just then

private:
    std::shared_ptr<PetVo> vo_;
    Weak<SceneObject> owner_;
};
