// A monster on the map.
#pragma once

#include "core/config/ObjectsConfig.h"
#include "core/figure/BaseObject.h"

class Monster final : public BaseObject {
public:
    Monster();
    void init(std::shared_ptr<MonsterVo> vo);
    const MonsterVo* getInfo() const override { return vo_.get(); }
    MonsterVo* vo() const { return vo_.get(); }
    const MonsterRow* getConfig() const { return config_; }  // nothing for a kind that the table lacks
    SizeInfo getSizeInfo() const override;

    void showName(bool shown);                               // while it is selected
    void dispatchBossHp();                                   // a boss's bar on the main screen
    void playVoice(std::string_view voice);

private:
    std::shared_ptr<MonsterVo> vo_;
    const MonsterRow* config_ = nullptr;
};
