// A fixed thing on the map: a portal, something to collect, a trap, a jump point, a plant.
#pragma once

#include "core/config/ObjectsConfig.h"
#include "core/figure/SceneObject.h"

class Elem final : public SceneObject {
public:
    Elem();
    void init(std::shared_ptr<ElemVo> vo);
    int getType() const override;
    const ElemVo* getInfo() const override { return vo_.get(); }
    const ElemRow* getConfig() const { return config_; }     // nothing for an element that the table lacks
    SizeInfo getSizeInfo() const override;
    Rect getRect() const override;

    void changeRes(int resId);
    void changeMisc(const std::vector<KeyVal>& misc);        // plants, and the time until it goes
    void updateCollectAnim(bool collecting);
    void setVisibleEx(bool visible, bool force = false);     // fades, with the row's effect
    void dispose() override;
    bool collectState = false;                               // used up: automatic collecting leaves it

private:
    std::shared_ptr<ElemVo> vo_;
    const ElemRow* config_ = nullptr;
    struct State;
    std::shared_ptr<State> state_;
};
