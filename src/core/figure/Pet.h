// A pet that follows its player, and fights where the server wants it to.
#pragma once

#include "core/figure/BaseObject.h"

class Player;

class Pet final : public BaseObject {
public:
    static constexpr Vec2 kPlace{30, -30};  // beside its player

    Pet();
    void init(std::shared_ptr<PetVo> vo);  // again when the player's pet changes
    const PetVo* getInfo() const override { return vo_.get(); }
    SizeInfo getSizeInfo() const override;
    bool isMy() const override;
    void setOwner(Player* owner);
    Player* getOwner() const;  // nothing once it has gone

    using BaseObject::moveToPos;
    void moveToPos(Cell target, double seconds);  // arrives just then
    void setTargetToAttack(SceneObject& target, float reach);  // runs to it, as near as that many cells
    void stopFollow() override;  // back to its player
    void update(double elapsed) override;

private:
    void follow();
    void walk(Cell target, double seconds);
    std::shared_ptr<PetVo> vo_;
    Weak<SceneObject> owner_;
    float reach_ = 0;
};
