// An ornament of a map: a waterfall, a flame, mist. It stands only while the role is near.
#pragma once

#include "core/figure/SceneObject.h"

class Decorate final : public SceneObject {
public:
    bool init(std::shared_ptr<DecorateVo> vo);  // false: there is nothing to show
    int getType() const override;
    const DecorateVo* getInfo() const override { return vo_.get(); }

private:
    std::shared_ptr<DecorateVo> vo_;
};
