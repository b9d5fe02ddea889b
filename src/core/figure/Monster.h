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
    bool isBoss() const;

    void updateHP(const HpChange& change) override;
    void showName(bool shown);  // while it is selected; a boss shows it always
    void dispatchBossHp();  // a boss's bar on the main screen
    void playVoice(std::string_view voice);
    bool isVirtual = false;  // known to this client only: the server tells nothing of it

private:
    const MonsterRow& row() const;
    void showBar();
    std::shared_ptr<MonsterVo> vo_;
    const MonsterRow* config_ = nullptr;
    bool named_ = false;
};
