// The bar at the top of the main screen with the health of the boss that is selected.
#include "core/figure/Monster.h"
#include "core/pop/UIer.h"
#include "core/scene/EntityManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"

// Follows one monster at a time and mirrors its health. The update event either picks a monster by
// id or hides the bar, and both ways run through show, which stores the monster, fills in name,
// level and head, then calls showHp. A change of target info calls showHp alone.
class DungeonBossHp final : public UIer {
public:
    DungeonBossHp() : UIer("FuBenXiTong.BossXueTiao") {
        setVisible(false);
        GM::setHeadCircle(&getControl<Image>("Image_BossTou"), kHead);
        on(EVENT_DUNG_BOSS_HP_UPDATE, [this](const BossHpBar& bar) {
            // A hide with id 0 clears the bar whatever it shows. One with an id counts only for
            // the boss on display, so a late hide for another leaves the bar alone.
            if (!bar.isHide) show(EntityManager::getInstance().getMonsterById(bar.id));
            else if (!bar.id || (boss_ && boss_->id == bar.id)) show(nullptr);
        });
        on(EVENT_TARGET_INFO_CHANGE, &DungeonBossHp::showHp);
    }

private:
    static constexpr float kHead = 74;

    void show(Monster* boss) {
        boss_ = boss;
        setVisible(boss);
        if (!boss) return;
        const MonsterVo& vo = *boss->vo();
        setText("Text_BossMing", vo.name.empty() && boss->getConfig() ? boss->getConfig()->name : vo.name);
        GM::showRoleLevImg(
            vo.lev, &getControl<Label>("Text_BossDengJi"), &getControl<Image>("Image_BossDengJi"), "UIImages/main_dengji_bg1.png");
        getControl<Image>("Image_BossTou").setPicture(ResPathManager::getMonsterHeadByBid(vo.bid));
        showHp();
    }

    void showHp() {
        if (!boss_) return;
        // A maximum of 0 reads as 0% instead of a division by zero; 333 of 1000 gives 33.3%.
        const double left = boss_->maxHp > 0
            ? std::clamp(100.0 * static_cast<double>(boss_->curHp) / static_cast<double>(boss_->maxHp), 0.0, 100.0)
            : 0;
        getControl<ProgressBar>("Bar_BossXue").setPercent(static_cast<float>(left), 0.2);
        setText("Text_BossXue", fmt::format("{:.1f}%", left));
    }

    Weak<Monster> boss_;
};

WINDOW("dungeon.DungeonBossHp", DungeonBossHp)
