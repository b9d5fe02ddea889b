// The trial bosses, for teams: the tab of the dungeon hall, and what there is to know about one of them.
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/config/TeamTargetConfig.h"
#include "core/figure/DrawObject.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/DungController.h"
#include "gui/dungeon/DungeonTab.h"
#include "gui/dungeon/TeamEntry.h"

using namespace GameConfig;

namespace {

enum Window { kTeams = 301, kInfo = 356, kMedals = 369 };
constexpr int kTeam = TeamType::trial;

// An unknown dungeon gives a static empty row, so the reference stays valid and a caller can test
// it, as DungeonTestBossInfo does.
const Value& bossOf(int dungeon) {
    static const Value unknown;
    const auto& bosses = DungConfig::getTestBossConf().items();
    const auto boss = std::ranges::find(bosses, dungeon, [](const Value& one) { return one["bid"].toInt(); });
    return boss == bosses.end() ? unknown : *boss;
}
const MonsterRow& monsterOf(const Value& boss) {
    static const MonsterRow unknown;
    const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(boss["monBid"].toInt());
    return monster ? *monster : unknown;
}
std::string titleOf(const Value& boss, const Value& row) { return fmt::format("{} Lv.{}", monsterOf(boss).name, row["lev"].toInt()); }
// Only the item ids are filled in; the other fields of a Reward keep their defaults.
std::vector<Reward> dropsOf(const Value& boss) {
    std::vector<Reward> drops;
    for (const Value& item : boss["dropItem"].items()) drops.push_back({.bid = item.toInt()});
    return drops;
}

// A boss that is no team's target yet is looked for among the trials in the hall of teams.
void matchTrial(int dungeon) {
    const auto closeInfo = [] { UIManager::closeRunningUILayer(kInfo); };
    // On this way the info window closes only once matching has begun; on the other it closes
    // right after the hall of teams is opened.
    if (TeamController::getInstance().isTeamCreated() || TeamTargetConfig::getDataByTypeIdAndArg2(kTeam, dungeon))
        return matchTeam(kTeam, dungeon, closeInfo);
    UIManager::loadUILayer(kTeams, 0, kTeam);
    closeInfo();
}

}  // namespace

// The tab lists the trial bosses and keeps the runs left up to date. The first tap on a boss
// selects it and shows some of its drops, and its buttons then act on that selection.
class DungeonTestBossUI final : public DungeonTab {
public:
    DungeonTestBossUI() : DungeonTab("FuBenXiTong.ShiLianBoss", DungeonType::trial) {
        setControlTouch("Btn_DuiWu", [this] {
            if (isChosen()) enterWithTeam(kTeam, dungeon);
        });
        setControlTouch("Btn_ZiDong", [this] {
            if (isChosen()) matchTrial(dungeon);
        });
        setControlOpen("Button_xunzhang", kMedals);
        on(EVENT_EXCHANGE_SUCCESS, &DungeonTestBossUI::showMedals);
        // Counts of other types are ignored. This event is also what first fills in the runs,
        // after askRuns has asked for them.
        on(EVENT_DUNG_COUNT, [this](int type) {
            if (type == runs.key) showRuns();
        });
        askRuns();
        showMedals();

        showDungeons(
            "ListView", "Panel", DungConfig::getTestBossConf(),
            [this](Node& cell, const Value& its, const Value& boss) {
                // Only the level counts for this look, whereas the preselection in showDungeons
                // also heeds the dungeon before.
                const bool isReached = Hooks::roleLevel() >= its["lev"].toInt();
                getControl<Image>(cell, "Image_boss").setPicture("UIImages/" + boss["block"].toText() + ".png");
                getControl<Image>(cell, "Image_touxiang").setPicture("icon/head/monsterbig/" + boss["head"].toText() + ".png");
                setText(cell, "Text_fubenming", its["name"].text());
                setText(cell, "Text_boss", titleOf(boss, its));
                getControl(cell, "Image_dengjibuzu").setVisible(!isReached);
                // Each later match replaces the earlier one: with levels 40, 50, 60 and a role of
                // level 55, the second cell remains and gets the red point in showRuns.
                if (isReached) highest_ = &cell;
            },
            None);
    }

private:
    // Another tap on the selected one tells more about it.
    bool maySelect(const Value& its) override {
        // While nothing is selected `dungeon` is 0, so the first choice passes. Returning false
        // makes select leave the selection and the drops as they are.
        const bool isOther = its["bid"].toInt() != dungeon;
        if (!isOther) UIManager::loadUILayer(kInfo, dungeon);
        return isOther;
    }
    // Replaces the marking of a Button, so each cell needs this picture. showDungeons also calls
    // it with false for every new cell, before the cell is filled.
    void mark(Node& cell, bool isSelected) override { getControl(cell, "Image_XuanZhong").setVisible(isSelected); }
    void selected() override {
        constexpr size_t kMost = 4;
        std::vector<Reward> drops = dropsOf(bossOf(dungeon));
        // The minimum keeps resize from adding empty rewards: six drops become four, two stay two.
        drops.resize(std::min(drops.size(), kMost));
        RewardIcons::in(getControl("ListView_ZhanShi"), drops, kInfo);
    }

    void showRuns() {
        // today() must hold a value here, which is why the constructor leaves the first call to
        // the count event. A negative rest is shown as 0.
        const int left = std::max(runs.today()->left, 0);
        setText("Text_cishu", std::to_string(left));
        getControl<Label>("Text_cishu").setTextColor(left ? GREEN : RED);
        setText("Text_cishuall", fmt::format("/{}", DungConfig::getDungCountByType(runs.key)));
        if (highest_) GM::updateRedPoint(highest_, left > 0);
    }
    void showMedals() { GM::updateRedPoint(&getControl("Button_xunzhang"), ExchangeController::getInstance().checkMedalExchange()); }

    Node* highest_ = nullptr;  // the last one that the role has the level for
};

// Tells about the one boss whose id comes as the first argument. It keeps that id itself, so a new
// selection in the tab does not change it, and its two buttons take the same ways as those of the
// tab.
class DungeonTestBossInfo final : public UIer {
public:
    explicit DungeonTestBossInfo(const Args& args) : UIer("FuBenXiTong.ShiLianBossXinXi"), dungeon_(args.get<int>()) {
        setControlTouch("Btn_DuiWu", [this] { enterWithTeam(kTeam, dungeon_); });
        setControlTouch("Btn_ZiDong", [this] { matchTrial(dungeon_); });
        on(EVENT_DUNG_COUNT, &DungeonTestBossInfo::showRuns);
        // Called at once, unlike in the tab, because this showRuns copes with a count that is not
        // there yet.
        showRuns();

        const Value& row = DungConfig::getDataByBid(dungeon_);
        setText("Text_Title", row["name"].text());
        getControl("Image_dengjibuzu").setVisible(Hooks::roleLevel() < row["lev"].toInt());
        // Without a row for the boss, its title, drops and figure are left out, while the name and
        // the level mark above are still set.
        if (const Value& boss = bossOf(dungeon_)) showBoss(boss, row);
    }

private:
    void showBoss(const Value& boss, const Value& row) {
        setText("Text_boss", titleOf(boss, row));
        // The labels take the entries of "rare" by position, 0 to 2, so their order here must
        // match the table.
        for (size_t i = 0; const char* label : {"Text_chengzhuang", "Text_zizhuang", "Text_xunzhang"})
            setText(label, boss["rare"].at(i++).text());
        RewardIcons::in(*this, "Image_Item{}", dropsOf(boss), kInfo);
        Node& panel = getControl("Panel_xingxiang");
        auto* figure = panel.add(DrawObject::create(ObjectType::MONSTER));
        figure->set(DrawObjectType::CLOTH, monsterOf(boss).resId);
        // Fits the figure to the height of the panel: 300 over 150 gives a scale of 2. The lower
        // bound of 1 prevents a division by zero for a figure without height.
        figure->setScale(panel.size().height / std::max(figure->size().height, 1.0f));
        figure->bind({});
    }
    void showRuns() {
        const auto runs = DungController::getInstance().runsOf(DungeonRuns::OfType, DungeonType::trial);
        // An unknown count leaves the text blank, so that it is not mistaken for 0 runs.
        setText("Text_CiShu", runs ? std::to_string(std::max(runs->left, 0)) : "");
        setText("Text_CiShuAll", runs ? fmt::format("/{}", runs->most) : "");
    }

    const int dungeon_;
};

WINDOW("dungeontest.DungeonTestBossUI", DungeonTestBossUI)
WINDOW("dungeontest.DungeonTestBossInfo", DungeonTestBossInfo)
