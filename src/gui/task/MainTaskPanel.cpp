// The side panel: a column of tabs and the panel of the selected one. In the open world these are the quests and the team; a
// scene with an event of its own brings its panel, with a tab or alone. What has no panel yet leaves the quests in their place.
#include "boss.pb.h"
#include "controls/Tabber.h"
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/pop/SidePanel.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/story/TaskLogic.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

// Keeps a row of tab buttons and at most one visible panel in step with the scene. A change of
// scene mode goes through changeSceneModeUI, which asks sceneTab what to show, rebuilds the
// scene's own button and ends in select or showTabPanel; a tap on a tab reaches showTabPanel
// through pressed. These steps share cur_, scene_, buttons_ and panels_, and scene_ has to be set
// before a panel is shown, because showTabPanel decides by it what to keep. Folding moves the
// whole area and leaves the tabs alone.
constexpr int kQuests = 300, kTeams = 301, kChapter = 313;  // windows
constexpr int kWorldServerMap = 10401;
constexpr double kSlide = 0.5;
constexpr float kBeside = 24;
constexpr const char *kWhy = "task.MainTaskAcceptTips", *kAnger = "boss.BossAnger";

constexpr int kHidden[] = {SceneMode::dungeon, SceneMode::factionbattle, SceneMode::marry, SceneMode::herotest, SceneMode::peakedness};

// text: of the section "mainui".
struct SceneTab {
    int mode, tab, text;
};
constexpr int kAlone = -1, kNoText = 0;  // without tabs; what the map itself tells
constexpr SceneTab kSceneTabs[] = {
    {SceneMode::icefire, MainLeftBtn::IceFire, kAlone},
    {SceneMode::faction, MainLeftBtn::factiondinner, kAlone},
    {SceneMode::factionboss, MainLeftBtn::factionboss, kAlone},
    {SceneMode::factionprotect, MainLeftBtn::factionprotect, kAlone},
    {SceneMode::topduel, MainLeftBtn::topduel, kAlone},
    {SceneMode::threepk, MainLeftBtn::threepk, kAlone},
    {SceneMode::factionbattlesrv, MainLeftBtn::factionbattlesrv, kAlone},
    {SceneMode::prison, MainLeftBtn::prison, 6},
    {SceneMode::normalboss, MainLeftBtn::boss, 7},
    {SceneMode::worldboss, MainLeftBtn::boss, 7},
    {SceneMode::festivalboss, MainLeftBtn::festivalboss, 9},
    {SceneMode::bossisland, MainLeftBtn::bossisland, 7},
};
// Its mode is 0 because sceneTab picks it by isPlundering, not by searching the table.
constexpr SceneTab kPlunder{0, MainLeftBtn::plunder, 10};

bool hasPanel(int tab) { return !MainLeftPanel(tab).empty(); }

}  // namespace

class MainTaskPanel final : public UIer, public SidePanel {
public:
    MainTaskPanel() : UIer("BaseSystem.MainRenWuLanBtn"), area_(getControl("PanelTask")), arrow_(getControl("ButtonJiantou")) {
        provide();
        for (const int tab : {MainLeftBtn::Task, MainLeftBtn::Team}) addButton(tab, getControl<Button>("Button" + std::to_string(tab)));
        // Read once, before the first fold, so that each folded place is reckoned from the same
        // point and repeated folding can't drift.
        open_ = area_.position();
        setControlTouch(arrow_, [this] { isOpen_ ? closeTaskList() : openTaskList(); });
        on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) { changeSceneModeUI(change.mode); });
        on(EVENT_ROLE_INIT, [this] {  // whether it stands on the maps of another server is known only now
            // Without the test on cur_, a later role init would build the tab again though it is
            // already selected.
            if (isPlundering() && cur_ != MainLeftBtn::plunder) changeSceneModeUI(SceneController::getInstance().sceneMode);
        });
        for (const auto event : {EVENT_TEAM_CREATE, EVENT_TEAM_QUIT, EVENT_TEAM_REMOVE_TEAMMATE}) on(event, &MainTaskPanel::countTeammates);
        countTeammates();
        on(EVENT_MAINTASK_ACC_MENU, &MainTaskPanel::tellWhy);
        on(EVENT_WORLD_BOSS_ANGER_UPDATE, [this](const msg::s10905& anger) {
            // Further updates leave a standing tip as it is; once it is gone, for instance after a
            // change of scene, the next update makes a new one.
            if (!anger_) anger_ = UIManager::addTipLayer(create(kAnger, Args(anger)));
        });
        changeSceneModeUI(SceneController::getInstance().sceneMode);
    }

    // --- The panels
    void showTabPanel(int tab) override {
        cur_ = tab;
        for (auto it = panels_.begin(); it != panels_.end();) {
            const auto [known, panel] = *it;
            // The panels of quests and team stay for good, that of a scene as long as scene_ names
            // it. Example: in a boss scene a tap on the team only hides the boss panel, but back
            // in the open world scene_ is 0 and the panel goes, together with its entry in the
            // map.
            const bool isKept = known == tab || known == scene_ || isConstant(known);
            panel->setVisible(known == tab);
            if (!isKept) panel->removeFromParent();
            it = isKept ? std::next(it) : panels_.erase(it);
        }
        if (panels_.contains(tab)) return;
        if (!hasPanel(tab)) return Logger::debug("章节/任务面板没有映射标签页", tab);
        auto panel = create(MainLeftPanel(tab));
        panel->bind({.left = 0, .top = 0});
        panels_[tab] = getControl("PanelItem").add(std::move(panel));
    }

    // --- Folding
    bool isTaskListOpen() const override { return isOpen_; }
    void showTaskList() override { fold(true, 0); }
    void hideTaskList() override { fold(false, 0); }

private:
    void openTaskList() { fold(true, kSlide); }
    void closeTaskList() { fold(false, kSlide); }
    void fold(bool open, double seconds) {
        // Hiding at once what is already folded or folding does nothing, so a running slide may
        // finish.
        if (!isOpen_ && !open && !seconds) return;
        isOpen_ = open;
        getControl("Image_jiantou").setFlipped(!open);
        // Example: an area 200 wide is moved 500 to the left of open_.
        const Vec2 place = open ? open_ : open_ - Vec2{area_.size().width + 300, 0};
        // The hide at the end of an earlier slide would otherwise still run and blank the area
        // just opened.
        area_.stopActions();
        // Visible before it moves, or the slide in could not be seen; on closing, the hide comes
        // last for the same reason.
        if (open) area_.setVisible(true);
        if (!seconds) {
            area_.setPosition(place);
            area_.setVisible(open);
        } else area_.run(Act::sequence(Act::ease(Act::moveTo(seconds, place), Ease::In), open ? Act::show() : Act::hide()));
    }

    // --- The tabs
    static bool isConstant(int tab) { return tab == MainLeftBtn::Task || tab == MainLeftBtn::Team; }

    void addButton(int tab, Button& button) {
        button.setTag(tab);
        buttons_[tab] = &button;
        tabs_.addBtn(button);
    }

    // Serves taps as well as select. A tab that isn't selected yet shows its panel; the selected
    // quests or team tab opens its window instead, and another tap on the tab of a scene does
    // nothing.
    void pressed(Node& button) {
        const int tab = button.tag();
        if (tab != cur_) showTabPanel(tab);
        else if (isConstant(tab)) UIManager::loadUILayer(tab == MainLeftBtn::Task ? kQuests : kTeams);
    }

    void select(int tab) {
        // If cur_ stayed at Task, choosing Task again after a change of scene would take the
        // second branch of pressed and open the quests window.
        cur_ = 0;  // a second press is the player's alone
        tabs_.focusOn(*buttons_.at(tab));
    }

    bool isPlundering() const {
        return SceneController::getInstance().sceneBid == kWorldServerMap &&
            RoleController::getInstance().roleBaseVo.mode_ex_type == ModeEx::worldserver;
    }

    // What the scene shows in place of the quests; nothing for the open world.
    const SceneTab* sceneTab(int mode) const {
        // The map comes from the controller and not from the argument, so sceneBid must be up to
        // date before a change of mode is handled.
        const Value& map = MapConfig::getMapById(SceneController::getInstance().sceneBid);
        static constexpr SceneTab kMap{0, MainLeftBtn::mapInfo, kNoText};
        // Comes first: a map with a description shows it even where the mode has an entry in the
        // table.
        if (!map["desc"].text().empty() && hasPanel(MainLeftBtn::mapInfo)) return &kMap;
        const auto found = std::ranges::find(kSceneTabs, mode, &SceneTab::mode);
        const SceneTab* tab = found != std::end(kSceneTabs) ? &*found : isPlundering() ? &kPlunder : nullptr;
        // Concerns only entries with the boss tab. A worldboss map whose first monInfo entry is
        // empty yields null and the quests stay; bossisland has another tab and isn't tested.
        const bool hasNoBoss = tab && tab->tab == MainLeftBtn::boss && !map["monInfo"].at(0).size();
        return tab && !hasNoBoss && hasPanel(tab->tab) ? tab : nullptr;
    }

    void changeSceneModeUI(int mode) {
        if (anger_) anger_->removeFromParent();
        const int former = cur_;
        setVisible(std::ranges::find(kHidden, mode) == std::end(kHidden));
        // In a hidden mode cur_, scene_ and the buttons stay as they were. Example: with the team
        // selected, a dungeon leaves cur_ at Team, so the return to the open world selects the
        // team again.
        if (!isVisible()) return;
        // A scene that stands alone sets scene_ but has no button.
        if (scene_ && buttons_.contains(scene_)) {
            buttons_[scene_]->removeFromParent();
            buttons_.erase(scene_);
        }
        const SceneTab* own = sceneTab(mode);
        const bool isAlone = own && own->text == kAlone;
        scene_ = own ? own->tab : 0;
        arrow_.setVisible(!isAlone);
        buttons_[MainLeftBtn::Task]->setVisible(!own);
        buttons_[MainLeftBtn::Team]->setVisible(!isAlone && hasPanel(MainLeftBtn::Team));
        // A former tab that belonged to a scene falls back to the quests.
        if (!own) return select(former == MainLeftBtn::Team ? MainLeftBtn::Team : MainLeftBtn::Task);
        if (!isAlone) {  // in the place of the quests
            Button& quests = *buttons_[MainLeftBtn::Task];
            auto* button = quests.parent()->add(quests.cloneAs<Button>());
            // The quests button it is cloned from has just been hidden.
            button->setVisible(true);
            setText(*button, "BtnName", own->text == kNoText ? "地图信息" : Language::get("mainui", own->text));
            addButton(scene_, *button);
            select(scene_);
        } else {
            // The arrow is hidden now, so a list folded earlier could not be opened by hand.
            showTaskList();
            showTabPanel(scene_);
        }
        // The panel must exist by now, since at throws on a missing key; sceneTab sees to that by
        // returning only tabs that have a panel.
        panels_.at(scene_)->shownAgain();  // for another visit
    }

    void countTeammates() {
        const auto& team = TeamController::getInstance();
        setText("Text_renshu", fmt::format("X{}", team.getTeammateCount()));
        getControl("Text_renshu").setVisible(team.isTeamCreated());
    }

    // --- Why a quest can't go on
    void tellWhy(const TaskMenu& menu) {
        const TaskRow* row = TaskConfig::getTaskByBid(menu.taskBid);
        // Goes first, even if the quest turns out to be unknown, so at most one notice stands
        // beside the panel.
        if (why_) why_->removeFromParent();
        if (!row) return;
        if (menu.menuType == TaskMenuType::Chapter) return openChapter(*row);
        auto panel = create(kWhy, Args(menu));
        // Taken before the move, which leaves panel empty.
        why_ = panel.get();
        add(std::move(panel))->bind({.left = size().width + kBeside, .top = 0});
    }

    static void openChapter(const TaskRow& row) {
        const auto wanted = std::ranges::find(row.condition, TaskCondType::Chapter, &TaskRow::Condition::type);
        if (wanted == row.condition.end()) return;
        const auto* current = ChapterController::getInstance().getCurChapterByType(ChapterType::MainLine);
        const Value& chapter = ChapterConfig::getChapterInfoByIndex(wanted->chapterType, wanted->index);
        auto* dungeons = DungeonService::get();
        // Goes straight to the dungeon only while the current main chapter is at its Boss stage
        // and both the chapter's entry and the service exist; otherwise the chapter window opens
        // at the wanted index.
        if (current && current->status == ChapterStatus::Boss && chapter && dungeons) dungeons->c11100(chapter["dungBid"].toInt(), 0);
        else UIManager::loadUILayer(kChapter, wanted->chapterType, wanted->index);
    }

    Node &area_, &arrow_;
    Tabber tabs_{this, &MainTaskPanel::pressed, true};
    std::map<int, Button*> buttons_;
    // The nodes belong to PanelItem, so code that removes one has to erase its entry here too.
    std::map<int, UIer*> panels_;
    int cur_ = 0, scene_ = 0;  // the selected tab, and that of the scene
    Vec2 open_;  // where the area stands
    bool isOpen_ = true;
    Weak<UIer> why_;
    Weak<Node> anger_;  // of the master of a boss map
};

WINDOW("task.MainTaskPanel", MainTaskPanel)
