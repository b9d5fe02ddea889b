// A fixed thing on the map: a portal, something to collect, a trap, a jump point, a plant.
#pragma once

#include "core/config/ObjectsConfig.h"
#include "core/figure/SceneObject.h"

class Label;

class Elem final : public SceneObject {
public:
    Elem();
    void init(std::shared_ptr<ElemVo> vo);  // where it stands already
    int getType() const override;
    const ElemVo* getInfo() const override { return vo_.get(); }
    const ElemRow* getConfig() const { return config_; }  // nothing for an element that the table lacks
    SizeInfo getSizeInfo() const override;
    Rect getRect() const override;

    void changeRes(int resId);
    void changeMisc(const std::vector<KeyVal>& misc);  // plants, and the time until it goes
    void updateCollectAnim(bool collecting);
    void setVisibleEx(bool visible, bool force = false);  // fades, with the row's effect
    void createEffect(int resId) const;  // once, where it stands
    void dispose() override;
    bool isDisposed() const override { return disposed_ || !isAlive(); }
    bool collectState = false;  // used up: automatic collecting leaves it

private:
    const ElemRow& row() const;
    void runActions();  // builds its look afresh
    void playNow(bool again);
    void showPlant();
    void countDown();

    std::shared_ptr<ElemVo> vo_;
    const ElemRow* config_ = nullptr;
    Weak<Node> look_;
    Label *nameLable_ = nullptr, *timeLabel_ = nullptr;
    float nameH_ = 0;
    int resId_ = 0, plantBid_ = 0, plantState_ = 0;
    int64_t clearTime_ = 0;
    Timer clearTimer_, pause_;
    bool vis_ = true, disposed_ = false;
};
