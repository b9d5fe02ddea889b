// UI id 21: the furnace, with a page each for items, equipment and tickets.
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "ctrl/items/ComposeController.h"
#include "gui/furnace/ComposeCosts.h"

// Gathers the three pages under one window and keeps the red points on their tabs up to date.
class FurnaceUI final : public BaseWindow {
public:
    explicit FurnaceUI(const Args& args) : BaseWindow(Furnace::kUi, args) {
        // The tab numbers here have to match those paired with the kinds below.
        navList = {{1, "furnace.ItemCompose"}, {2, "furnace.EquipCompose"}, {3, "furnace.TicketCompose"}};
        const Refresh dots(*this, [this] {
            auto& furnace = ComposeController::getInstance();
            // Called before the kinds are asked, so that they answer for the present state.
            furnace.checkRed();
            for (const auto& [tab, kind] : {std::pair(1, ComposeConfig::Item), {2, ComposeConfig::Equip}, {3, ComposeConfig::Ticket}})
                setRedPointVisible(tab, furnace.isKindDue(kind));
        });
        dots();
        // Both events matter, since recipes can take coin as well as materials.
        on(EVENT_ROLE_BAG_CHANGE, dots);
        on(EVENT_ROLE_ASSETS_CHANGE, dots);
    }
};

WINDOW("furnace.FurnaceUI", FurnaceUI)
