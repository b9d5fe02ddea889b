// The bosses that roam the world. Whoever goes to one walks there, or flies.
#include "core/config/BossConfig.h"
#include "core/pop/UIManager.h"
#include "ctrl/world/BossController.h"
#include "engine/base/Format.h"
#include "gui/boss/BossPage.h"

class WorldBoss final : public BossPage {
public:
    explicit WorldBoss(const Args& args) : BossPage("DaBaoXiTong.ShiJieBoss", args) {
        on(EVENT_WORLD_BOSS_LIST, &WorldBoss::showTired);
        on(EVENT_WORLD_BOSS_TIRED, &WorldBoss::showTired);
        showAll();
    }

private:
    void showAll() {
        const auto all = bosses(BossConfig::getMisc()["bossList"]);
        showEntries(all, highestReached(all));
        showTired();
    }
    void showTired() {
        setCounters(fill("Boss可击杀次数：<font color='#7CE8B4'>%d/%d</font>", BossController::getInstance().getTired(),
            BossConfig::getMisc()["maxTired"].toInt()));
    }

    void go(const Entry& boss) override {
        UIManager::closeAllRunningUILayer();  // first: the way may begin with a question
        BossController::walkToBoss(boss.bid, true);
    }
};

WINDOW("boss.WorldBoss", WorldBoss)
