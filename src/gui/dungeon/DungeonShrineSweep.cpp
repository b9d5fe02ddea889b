// A sweep of the shrine: what it takes, and how many bosses it takes in, for gold.
#include "controls/CountPicker.h"
#include "controls/ItemPrice.h"
#include "core/config/DungConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"

// Lets the role set how many bosses a sweep takes in and shows the gold for them. The picker calls
// showCost() when its number changes; confirming checks the item price and then sends c11138.
class DungeonShrineSweep final : public UIer {
public:
    DungeonShrineSweep() : UIer("FuBenXiTong.LingXiao_SaoDang") {
        addAlertBackground();
        setControlTouch("Button_QuXiao", &DungeonShrineSweep::close);
        setControlTouch("Button_QueDing", &DungeonShrineSweep::sweep);
        ItemPrice::in(getControl("Image_XiaoHaoPing"), price_, kPrice);
        // The range comes before the value, so that the limit from the config is in place when
        // shrineSweepNum is set.
        bosses_.setRange(1, GetConfig("misc")["hall_boss_max"].toInt());
        bosses_.setValue(dungeons_.shrineSweepNum);
        bosses_.onRefusal([](int beyond) {
            if (beyond > 1) Message::showMsg(Language::get("dungeon", 13));
        });
        showCost();
    }

private:
    static constexpr int kPrice = 390;

    void showCost() {
        // At 20 gold for a boss, 3 bosses show 60.
        setText("Text_18_1", fill(Language::get("dungeon", 14), bosses_.value() * GetConfig("misc")["hall_boss_gold"].toInt()));
    }

    void sweep() {
        // True means that the price is lacking and the tips are shown: nothing is sent, and the
        // window stays open.
        if (GM::showItemSourceTips({price_})) return;
        // Without the tick, 0 bosses are sent whatever number the picker shows.
        dungeons_.c11138(DungController::dungShrine, 1, getControl<CheckBox>("CheckBox11").isChecked() ? bosses_.value() : 0);
        close();
    }

    DungController& dungeons_ = DungController::getInstance();
    const Reward price_ = Reward::of(DungConfig::getDataByBid(DungController::dungShrine)["sweepCost"]);
    CountPicker bosses_{getControl("ImageNum"), [this] { showCost(); }};
};

WINDOW("dungeon.DungeonShrineSweep", DungeonShrineSweep)
