// The spirit weapons and the dan soul.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/growth/DanSoulController.h"
#include "ctrl/growth/SpiritController.h"

// Hosts two tab pages and keeps a red dot on each. Both dots are worked out when the window opens
// and again whenever the main UI reports red tip 174; tips with other ids are ignored and leave
// the dots as showDots last set them.
class WeaponSoulLayer final : public BaseWindow {
public:
    explicit WeaponSoulLayer(const Args& args) : BaseWindow(552, args) {
        navList = {{1, "rolenew.SpiritualityWeaponTab"}, {2, "weaponSoul.DanSoul"}};
        showDots();
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& red) {
            if (red.id == 174) showDots();
        });
    }

private:
    void showDots() {
        const SpiritController& weapons = SpiritController::getInstance();
        setRedPointVisible(1, weapons.checkActivateRedPoint() || weapons.checkUpGradeRedPoint() || weapons.checkRoleBagHaveConsumeStone());
        setRedPointVisible(2, DanSoulController::getInstance().isDue());
    }
};

WINDOW("weaponSoul.WeaponSoulLayer", WeaponSoulLayer)
