// Good equipment that has just come into the bag: its icon and name pop up, one piece after the other.
#include <deque>

#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/BagItem.h"
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

// Queues the items of each EVENT_ROLE_BAG_HIGH_QUALITY_GET and shows them singly. next takes one
// from the front, and the end of its animation calls next again until the queue is empty and the
// window hides.
class EquipTipManager final : public UIer {
public:
    EquipTipManager() : UIer("BaseSystem.HaoZhuangBei") {
        setVisible(false);
        on(EVENT_ROLE_BAG_HIGH_QUALITY_GET, [this](const std::vector<BagItem>& items) {
            waiting_.insert(waiting_.end(), items.begin(), items.end());
            // Being visible means that an animation is running, and its end will fetch the new
            // items. Calling next here as well would start a second chain.
            if (!isVisible()) next();
        });
    }

private:
    static constexpr double kStay = 1.4;

    void next() {
        setVisible(!waiting_.empty());
        if (waiting_.empty()) return;
        const BagItem item = waiting_.front();
        waiting_.pop_front();
        ItemIcon::in(getControl("Slot_WuPin"), item);
        showItemName(getControl<Label>("Text_WuPin"), item.bid);
        setScale(0.3f);
        setOpacity(0);
        // The two opening actions run side by side, so a piece takes 0.25 + 1.4 + 0.25 = 1.9
        // seconds.
        run(Act::sequence(Act::together(Act::ease(Act::scaleTo(0.25, 1), Ease::BackOut), Act::fadeIn(0.15)), Act::delay(kStay),
            Act::fadeOut(0.25), Act::call([this] { next(); })));
    }

    std::deque<BagItem> waiting_;
};

WINDOW("main.EquipTipManager", EquipTipManager)
