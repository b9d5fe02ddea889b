// UI id 131: the runes that the role wears, and what else can be done with runes.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/items/RuneController.h"

class RoleRuneLayer final : public BaseWindow {
public:
    explicit RoleRuneLayer(const Args& args) : BaseWindow(131, args) {
        constexpr int kSlots = 1, kRed = 107;
        navList = {{kSlots, "rune.RuneAttr"}, {2, "rune.RuneResolve"}, {3, "rune.RuneExchange"}, {4, "rune.RuneCompose"}};
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kRed) setRedPointVisible(kSlots, tips.state);
        });
        setRedPointVisible(kSlots, static_cast<bool>(RuneController::getInstance().redPointInfo));
    }
};

WINDOW("rune.RoleRuneLayer", RoleRuneLayer)
