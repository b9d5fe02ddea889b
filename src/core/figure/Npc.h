// An NPC on the map.
#pragma once

#include "core/config/ObjectsConfig.h"
#include "core/figure/BaseObject.h"

class Npc final : public BaseObject {
public:
    Npc();
    void init(std::shared_ptr<NpcVo> vo);
    const NpcVo* getInfo() const override { return vo_.get(); }
    const NpcRow* getConfig() const { return config_; }  // nothing for an NPC that the table lacks
    SizeInfo getSizeInfo() const override;

    Rect labelRect() const;  // its name and title, in map pixels

    void setSpriteRotation(int direction);  // turns to it
    void setVisibleEx(bool visible);  // fades
    void setNpcEffect();  // the mark of the quests over its head

private:
    const NpcRow& row() const;
    std::shared_ptr<NpcVo> vo_;
    const NpcRow* config_ = nullptr;
    Weak<Node> mark_;
    int markId_ = 0;
    bool vis_ = true;
};
