// The bag.
#include "core/item/Services.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "ctrl/items/RoleBagController.h"

namespace {

enum Tab { Bag = 1, Decoration, Storage };
constexpr int kDecorationRedTip = 198;

// The keys are also the numbers by which a tab's red dot is set, so Decoration must mean the same
// page in both places.
const std::map<int, std::string> kPages{
    {Bag, "bagnew.RoleBagTab"}, {Decoration, "bagnew.DecorationTab"}, {Storage, "bagnew.StorageBaseTab"}};

}  // namespace

class RoleBagLayer final : public BaseWindow {
public:
    explicit RoleBagLayer(const Args& args) : BaseWindow(311, args) {
        navList = kPages;
        RoleBagController::getInstance().orderBag();
        RoleBagController::getInstance().orderVipBag();
        // The first state is asked for here, because the event below tells only of later changes.
        // Tips with other ids leave the dot alone.
        setRedPointVisible(Decoration, Hooks::isDecorationDue());
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kDecorationRedTip) setRedPointVisible(Decoration, tips.state);
        });
    }
};

WINDOW("bagnew.RoleBagLayer", RoleBagLayer)
