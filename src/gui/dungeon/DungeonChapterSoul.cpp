// The chapter soul: a row of dungeons, each opened by an S in the one before.
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"
#include "gui/dungeon/DungeonTab.h"

// Lists the dungeons of the bookSingle box and enters or sweeps the chosen one. The base tab works
// with the overrides here: maySelect admits unlocked dungeons, and mark draws the change of choice
// on a cell. Both buttons act on that choice and check the runs left before they go ahead.
class DungeonChapterSoul final : public DungeonTab {
public:
    explicit DungeonChapterSoul(const Args& args) : DungeonTab("FuBenXiTong.JingShuZhiLing", GameConfig::DungeonType::chapterSoul, args) {
        setControlTouch("Btn_JinRu", [this] {
            if (isChosen() && runs.isLeft()) enter();
        });
        // The runs come last, since isLeft may offer a new one, which is pointless for a dungeon
        // that cannot be swept.
        setControlTouch("Btn_SaoDang", [this] {
            if (maySweep(kBest, 23) && runs.isLeft()) askSweep(dungeon, kPrice);
        });

        const Value& chapters = DungConfig::getBox("bookSingle");
        showDungeons("ListView_fuben", "Panel_fuben", chapters, [this](Node& cell, const Value& its, const Value& chapter) {
            getControl<Image>(cell, "Image_bg").setPicture(fill("UIImages/%s.png", chapter["block"].text()));
            setText(cell, "Text_name", its["name"].text());
            GM::showRoleLevStr(its["lev"].toInt(), &getControl<Label>(cell, "Text_dengji"));
            // An empty text means the dungeon is open; this one string decides the padlock, the
            // state and whether the result is shown.
            const std::string lock = lockOf(its);
            const int star = DungController::getInstance().starOf(its["bid"].toInt());
            getControl(cell, "Image_suo").setVisible(!lock.empty());
            setText(cell, "Text_zhuangtai", lock.empty() ? Language::get("dungeon", 22) : lock);
            getControl(cell, "Text_tongguan").setVisible(lock.empty());
            setText(cell, "Text_tongguan",
                star ? fill(Language::get("dungeon", 24), GameConfig::TrialBossJudgeTxt(star)) : Language::get("dungeon", 25));
        });
        // Filled once from the first chapter, so a change of choice leaves these rewards as they
        // are.
        RewardIcons::in(getControl("ListView_1"), Reward::list(chapters.at(0)["dropItem"]), kHall);
    }

private:
    static constexpr int kPrice = 390, kBest = 1;

    bool maySelect(const Value& its) override { return isUnlocked(its); }
    void selected() override {}
    void mark(Node& cell, bool isSelected) override {
        Node& face = getControl(cell, "Panel_1");
        // After quick taps an earlier scaling may still run, and two at once would pull the cell
        // to different sizes.
        face.stopActions();
        face.run(Act::scaleTo(.15, isSelected ? 1 : .8f));
        if (isSelected) showInMiddle(getControl<ListView>("ListView_fuben"), cell, .3);
    }
};

WINDOW("dungeon.DungeonChapterSoul", DungeonChapterSoul)
