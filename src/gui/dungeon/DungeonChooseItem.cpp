// A reward of the run that the player chooses. Where a couple has entered, both do.
#include "ctrl/world/DungController.h"
#include "gui/common/RewardChoice.h"

class DungeonChooseItem final : public RewardChoice {
public:
    explicit DungeonChooseItem(const Args& args) : RewardChoice(245, "选择奖励", Reward::list(args.get<msg::s11166>().items())) {
        setLayerType(LT_DIALOG);
        getControl("ButtonClose").setVisible(false);  // it would be lost
        on(EVENT_DUNG_QUIT, &DungeonChooseItem::close);
    }

private:
    void take(const Reward& chosen) override {
        DungController::getInstance().c11166(chosen.bid);
        close();
    }
};

WINDOW("dungeon.DungeonChooseItem", DungeonChooseItem)
