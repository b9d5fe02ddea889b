// The palace: floors that an S on the floor below opens, what is rare on each, and the window that sweeps one.
#include "controls/ItemPrice.h"
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/dungeon/DungeonTab.h"

// Lists the floors of the palace, each as locked or with its grade, and enters or sweeps the
// chosen one. The base class holds the choice in dungeon; here maySelect() decides which floor may
// be chosen and mark() how the choice looks. A cell hands its whole config row to the window of
// rare drops, while the sweep button passes on only the dungeon's id, and the sweep itself is
// confirmed in a window of its own.
class DungeonPalace final : public DungeonTab {
public:
    explicit DungeonPalace(const Args& args) : DungeonTab("FuBenXiTong.HongMengGuDian", GameConfig::DungeonType::palace, args) {
        static constexpr int kSweep = 581, kWorst = 5;
        // The checks stop at the first that fails, so the runs are not asked about before a floor
        // is chosen.
        setControlTouch("Btn_JinRu", [this] {
            if (isChosen() && runs.isLeft()) enter();
        });
        setControlTouch("Btn_SaoDang", [this] {
            if (maySweep(kWorst, 27) && runs.isLeft()) UIManager::loadUILayer(kSweep, dungeon);
        });

        showDungeons("ListView_5", "Panel_4", DungConfig::getBox("hongmeng"), [this](Node& cell, const Value& its, const Value& floor) {
            getControl<Image>(cell, "Image_bg").setPicture(fill("UIImages/%s.png", floor["block"].text()));
            setText(cell, "Text_BiaoTi", its["name"].text());
            GM::showRoleLevStr(its["lev"].toInt(), &getControl<Label>(cell, "Text_DengJiNum"));
            setText(cell, "Text_TiaoJian2", floor["dropDesc"].text());
            // floor is copied into the handler, since the touch comes long after this callback has
            // returned.
            setControlTouch(getControl(cell, "Image_JiangLi"),
                [floor] { UIManager::addTipLayer(UIer::create("dungeon.DungeonPalaceDrop", Args(floor))); });

            const bool isLocked = isBarred(its);
            const int star = DungController::getInstance().starOf(its["bid"].toInt());
            for (const char* lock : {"Image_suo", "Text_Tiaojian"}) getControl(cell, lock).setVisible(isLocked);
            // A star of 0 means no grade yet: such a floor, once unlocked, shows neither lock nor
            // grade.
            for (const char* grade : {"Text_PingJia", "Image_PingJia"}) getControl(cell, grade).setVisible(!isLocked && star);
            if (star) getControl<Image>(cell, "Image_PingJia").setPicture(DungConfig::getGradePicture(star));
        });
    }

private:
    bool maySelect(const Value& its) override { return isUnlocked(its); }
    void selected() override {}
    void mark(Node& cell, bool isSelected) override {
        Node& frame = getControl(cell, "Image_choose");
        // The old pulse is stopped and the scale put back before anything else. Otherwise a cell
        // marked twice would run two pulses, and one stopped halfway would keep its smaller size.
        frame.stopActions();
        frame.setScale(1);
        frame.setVisible(isSelected);
        // One beat takes 1.5: .75 down to 98 % and .75 back. It goes on until the next mark()
        // stops it.
        if (isSelected) frame.run(Act::forever(Act::sequence(Act::scaleTo(.75, .98f), Act::scaleTo(.75, 1))));
    }
};

// What is rare on a floor, the row of which it gets.
class DungeonPalaceDrop final : public UIer {
public:
    explicit DungeonPalaceDrop(const Args& args) : UIer("FuBenXiTong.ZhenXIDiaoLuo") {
        // The caller has passed the row itself, so nothing is looked up here.
        const Value floor = args.get<Value>();
        setLayerType(LT_DIALOG);
        addAlertBackground();
        setText("Text_JieShu", floor["dropDesc"].text());
        RewardIcons::in(getControl("Panel_1"), Reward::list(floor["dropItem"]), DungeonTab::kHall);
    }
};

// Sweeps a floor for its best grade.
class DungeonPalaceTips final : public UIer {
public:
    explicit DungeonPalaceTips(const Args& args) : UIer("FuBenXiTong.HongMeng_SaoDang") {
        constexpr int kPrice = 390;
        // This is the id of a dungeon, not the number of a floor: starOf() and getDataByBid() both
        // take it.
        const int floor = args.get<int>();
        setLayerType(LT_DIALOG);
        addAlertBackground();
        setControlTouch("Button_QuXiao", &DungeonPalaceTips::close);
        // The window closes only when sweep() returns true; otherwise it stays open for another
        // try.
        setControlTouch("Button_QueDing", [this, floor] {
            if (sweep(floor)) close();
        });
        const std::string grade = fill(
            Language::get("dungeon", 28), GameConfig::TrialBossJudgeTxt(DungController::getInstance().starOf(floor)));
        for (const char* text : {"Text_PingJi1", "Text_PingJi2"}) setText(text, grade);
        ItemPrice::in(getControl("Image_XiaoHaoPing"), Reward::of(DungConfig::getDataByBid(floor)["sweepCost"]), kPrice);
    }
};

WINDOW("dungeon.DungeonPalace", DungeonPalace)
WINDOW("dungeon.DungeonPalaceDrop", DungeonPalaceDrop)
WINDOW("dungeon.DungeonPalaceTips", DungeonPalaceTips)
