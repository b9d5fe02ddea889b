// How many of the day's runs one entry takes in; each beyond the first costs gold.
//
//     UIManager::loadUILayer(582, DungeonType::demon, 20000, 6, 34401);       // dungeon type and id, gold for each, rules
#include "controls/CountPicker.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"

// Lets the role choose how many runs go into one entry, and shows the price. show() alone works
// out the runs left, the range of the picker and the gold; it runs after each change of the count
// and on EVENT_DUNG_TIMES, so the three stay in step. Confirming sends the count less one, as the
// first run is no extra.
class DungeonMerge final : public UIer {
public:
    explicit DungeonMerge(const Args& args)
        : UIer("FuBenXiTong.FuBenHeBing"), type_(args.get<int>()), bid_(args.get<int>(1)), gold_(args.get<int>(2)) {
        setControlTouch("Button_QuXiao", &DungeonMerge::close);
        setControlTouch("Button_QueDing", [this] {
            DungController::getInstance().c11167(type_, count_.value() - 1, 1);
            close();
        });
        setControlTouch(
            "Button_ShuoMing", [rules = args.get<int>(3, 34401)] { UIManager::addTipLayer(UIer::create("DungRuleTips", Args(rules))); });
        setControlTouch("Button_Jia_FuBenCiShu", [this] { VipController::getInstance().openVipTimesTips(DungeonRuns::OfDungeon, bid_); });
        getControl("Button_Jia_FuBenCiShu").setVisible(!isMarry());
        count_.onRefusal([](int beyond) { Message::showMsg(Language::get("dungeon", beyond < 2 ? 32 : 33)); });
        on(EVENT_DUNG_TIMES, &DungeonMerge::show);
        show();
        // The first show() has set left_ and the range, so the picker can now start at all the
        // runs left; the second one brings the price up to date with it.
        count_.setValue(left_);
        show();
    }

private:
    bool isMarry() const { return type_ == GameConfig::DungeonType::marry; }

    void show() {
        constexpr int kOfCouples = 3;
        auto runs = DungController::getInstance().runsOf(DungeonRuns::OfDungeon, bid_).value_or(DungController::Runs{});
        if (isMarry()) runs = {Hooks::marryRunsLeft(), kOfCouples};
        left_ = runs.left;
        // If 5 were chosen and only 3 are left now, the range becomes 2 to 5.
        count_.setRange(2, std::max(left_, count_.value()));  // what was chosen stays, but never rises beyond
        setText("Text_FuBenCiShu", fmt::format("{}/{}", runs.left, runs.most));
        // The first run is free of this charge: 4 runs at 6 gold show 18.
        setText("Text_XiaoHao", fill(Language::get("dungeon", 31), (count_.value() - 1) * gold_));
    }

    const int type_, bid_, gold_;
    int left_ = 0;
    CountPicker count_{getControl("Row_CiShu2"), [this] { show(); }};
};

WINDOW("dungeon.DungeonMerge", DungeonMerge)
