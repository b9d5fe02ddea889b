// A talk with an NPC: its greeting, or a quest line by line, up to the reward or to the gate of a dungeon. The player may walk
// on meanwhile; who goes too far away ends it.
#include "controls/RewardIcons.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/config/PlunderReward.h"
#include "core/figure/DrawObject.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Npc.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/pop/GuideManager.h"
#include "core/pop/SidePanel.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/role/Services.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "core/system/SoundController.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/story/TaskLogic.h"
#include "engine/base/Format.h"
#include "task.pb.h"

using namespace GameConfig;

namespace {

// Runs one conversation from opening to closing. The constructor picks a page: a greeting without
// a quest, the dungeon page for a running dungeon quest, otherwise the quest's lines, which
// showLine puts up one at a time. The confirm button and the countdown of goesOn drive the same
// steps, and after the last line finishTalk sends the request that fits the quest's status. The
// quest is looked up anew by taskBid_ at each step, since it can vanish while the window is open.
// lines_ and line_ hold the place in the talk, and removeUI undoes what opening did to the side
// panel.
constexpr int kUi = 315, kDoubleReward = 30003;
constexpr int kBountyNpc = 5, kGuildNpc = 6, kPlunderNpc = 8;  // NpcRow::npcType
constexpr int kBounty = 2, kGuild = 3;  // daily activities
constexpr int kEnters = 4, kRuns = 7;  // TaskTalk::type of a last line: into the dungeon, on with the quest
constexpr int kShowsRole = 2;  // and of one with an expression
constexpr int kUnbound[] = {34210, 34202};  // items that never show as bound
constexpr float kFar = 10;  // cells
constexpr float kLarge = 1.4f;  // the NPC beside its words
constexpr int kGuidedLev = 15, kGlow = 4111;
constexpr int kSpiritPower = 23440, kExp = 34210;  // items
constexpr int kHandIn = 7, kNoElixir = 8;  // texts of the section "worldServer"
enum Text { kGreeting = 23, kSeconds = 44, kAccept = 45, kGoOn = 59 };  // of the section "taskchapter"

}  // namespace

class NpcLayer final : public UIer {
public:
    explicit NpcLayer(const Args& args)
        : UIer("RenWuXiTong.RenWuDuiHua"), npcId_(args.get<int64_t>(0)), npcBid_(args.get<int>(1)), taskBid_(args.get<int>(2)) {
        setLayerType(LT_DIALOG);
        setControlTouch("ButtonQueDing", &NpcLayer::confirm);
        setControlTouch("ButtonLingQuJiangLi", [this] { finishTalk(); });
        setControlTouch("ButtonJingYanFanBei", &NpcLayer::askDouble);
        setControlTouch("ButtonJinRuFuBen", &NpcLayer::enterDungeon);
        for (const char* name : {"ButtonQueDing", "ButtonLingQuJiangLi"}) getControl(name).setGoesOn(true);
        on(&NpcLayer::s10613);
        // For npcBid_ 0 isAway would find no figure and close the window after a second, so the
        // timer is not started.
        if (npcBid_) {  // a dungeon without one has nobody to walk away from
            SoundController::getInstance().playNpcSound(npcBid_);
            every(1, [this](double) {
                if (isAway()) close();
            });
        }
        showNpc();
        if (auto* panel = SidePanel::get(); panel && panel->isTaskListOpen()) {
            // Remembered only if this window did the folding, so a list that the player had folded
            // stays folded afterwards.
            foldsBack_ = true;
            panel->hideTaskList();
        }
        task() ? showTaskTalk() : showNormal();
    }

    void removeUI(bool sound) override {
        // exchange clears the flag, so a second call can't unfold the list again.
        if (auto* panel = SidePanel::get(); panel && std::exchange(foldsBack_, false)) panel->showTaskList();
        // The question about the double reward must not stay behind without its talk.
        if (question_) question_->removeUI(false);
        UIer::removeUI(sound);
        if (GetMap()) GetMap()->checkSelectIsNpc();
    }

private:
    const TaskRecord* task() const { return TaskController::getInstance().getTaskDataByBid(taskBid_); }
    const NpcRow* npc() const { return ObjectsConfig::getConfigByBid<NpcRow>(npcBid_); }

    bool isAway() const {
        const Npc* figure = EntityManager::getInstance().getNpcObjByBid(npcBid_);
        // A missing figure or role counts as away. Exactly 10 cells is still near enough; the
        // window closes only beyond that.
        return !figure || !GetRole() || MapPoint::getDistance(GetRole()->getGridPos(), figure->getGridPos()) > kFar;
    }

    void showNpc() {
        if (!npc()) return;
        auto* figure = getControl("PanelRenWu").add(DrawObject::create(ObjectType::NPC));
        figure->set(DrawObjectType::CLOTH, npc()->resId);
        figure->setScale(kLarge);
        figure->bind({});
    }

    // --- The pages
    void showNormal() {
        const int kind = activity();
        showButtons({"ButtonQueDing"}, {});
        showReward(isPlunderNpc() ? plunderReward() : std::vector<Reward>());
        setText("TextRenWuMing", npc() ? npc()->name : Language::get("taskchapter", kGreeting));
        if (npc()) getControl<RichText>("TextNeiRong1").setText(npc()->talk);
        // The label follows what confirm will do: accept a daily quest, hand in an elixir, or just
        // say goodbye.
        setText("TextQueDing",
            mayTake(kind)        ? Language::get("taskchapter", kAccept)
                : isPlunderNpc() ? Language::get("worldServer", kHandIn)
                                 : "再  见");
        if (auto* guides = GuideService::get(); guides && mayTake(kind)) guides->checkGuideTrigger(GuideTriggerType::NpcTalk, npcBid_);
    }

    void showTaskTalk() {
        const TaskRow& row = task()->row();
        // A running dungeon quest skips its lines and goes to the gate, so lines_ remains empty on
        // that page too.
        if (task()->status == TaskState::Running && TaskConfig::getCodeClass(row.progressCode) == TaskCodeClass::Dungeon)
            return showDungeon(row);
        const TaskLogic::Talk talk = TaskLogic::getTalkContent(*task());
        setText("TextRenWuMing", row.name);
        // While the quest is running no reward is shown; it appears before accepting and when
        // finished.
        showReward(task()->status == TaskState::Running ? std::vector<Reward>() : TaskConfig::getTaskReward(row));
        lines_ = *talk.lines;
        // Must come before showLine, which reads lines_[0].
        if (lines_.empty()) return showNormal();
        showLine(0);
        playSound(task()->status == TaskState::UnAccept ? row.acceptSound : task()->status == TaskState::Finish ? row.commitSound : "");
    }

    void showDungeon(const TaskRow& row) {
        const Value& dungeon = DungConfig::getDataByBid(row.progressTarget);
        getControl("TextNeiRong1").setVisible(false);
        getControl("PanelNeiRong2").setVisible(true);
        // An unnamed dungeon shows its number.
        setText("TextRenWuMing", dungeon["name"].text(std::to_string(row.progressTarget)));
        setText("Text_MiaoShu1", dungeon["detail"].text());
        std::vector<Reward> rewards;
        // Each item is marked as bound here; showReward takes the mark off again for those in
        // kUnbound.
        for (const Value& item : dungeon["showReward"].items())
            rewards.push_back({.bid = item.at(0).toInt(), .bind = 1, .num = item.at(1).toInt64()});
        showReward(std::move(rewards));
        showButtons({"ButtonJinRuFuBen"}, "ButtonJinRuFuBen");
        goesOn([this] { enterDungeon(); });
    }

    // Takes the list by value because it changes the bind marks. Example: item 34210 comes from a
    // dungeon with bind 1 and is shown with 0. An empty list hides the frame.
    void showReward(std::vector<Reward> rewards) {
        for (Reward& reward : rewards)
            if (std::ranges::count(kUnbound, reward.bid)) reward.bind = 0;
        getControl("ImageFuBenJiangLi").setVisible(!rewards.empty());
        RewardIcons::in(getControl("ListView_JiangLi"), rewards, kUi);
    }

    // --- The lines
    void showLine(size_t number) {
        line_ = number;
        const TaskTalk& line = lines_[number];
        const TaskRow& row = task()->row();
        // Example: with three lines this holds at number 2, as 2 + 1 == 3. On the last line of a
        // quest that isn't finished the plain button stays, and confirm then leads to finishTalk.
        if (number + 1 == lines_.size() && task()->status == TaskState::Finish) {
            showButtons(row.isDouble ? std::vector{"ButtonLingQuJiangLi", "ButtonJingYanFanBei"} : std::vector{"ButtonLingQuJiangLi"},
                "ButtonLingQuJiangLi");
            goesOn([this] { finishTalk(); });
        } else {
            showButtons({"ButtonQueDing"}, "ButtonQueDing");
            goesOn([this] { confirm(); });
        }
        const TaskLogic::Content content = TaskLogic::parseContent(line.content, task());
        // Replaced for each line, even by an empty list, so that a late answer for an earlier line
        // finds no quests and leaves the text alone.
        quests_ = content.list;
        if (quests_.empty()) getControl<RichText>("TextNeiRong1").setText(content.text);
        else askForQuests();
        if (line.emoji && line.type == kShowsRole && GetRole()) GetRole()->setExpression(line.emoji, line.lastTime);
    }

    // A line that lists quests gets its text only in s10613, when the server has told which of
    // them are finished.
    void askForQuests() const {
        std::vector<int> bids;
        for (const auto& quest : quests_) bids.push_back(quest.id);
        TaskController::getInstance().c10613(bids);
    }
    // Matches the answer to the listed quests by id and builds the whole text anew; a quest that
    // the answer leaves out keeps the status it had.
    void s10613(const msg::s10613& d) {
        std::string text;
        for (auto& quest : quests_) {
            for (const auto& answer : d.list())
                if (answer.bid() == quest.id) quest.status = answer.is_finish();
            const TaskLogic::NpcLine line = TaskLogic::getNpcContent(quest);
            text += fmt::format("<font color='{}'>{}</font><br/>", colorToString(line.color), line.text);
        }
        if (!text.empty()) getControl<RichText>("TextNeiRong1").setText(text);
    }

    // On the greeting it takes the daily quest or hands in the elixir and then closes; in a talk
    // it goes one line further. Example: with three lines, line_ 1 leads to showLine(2), and from
    // line_ 2 it goes to finishTalk. The test for task() has to precede showLine, which uses the
    // quest without checking.
    void confirm() {
        if (lines_.empty()) {
            if (const int kind = activity(); mayTake(kind)) TaskController::getInstance().c10633(typeOf(kind));
            if (isPlunderNpc()) handIn();
            close();
        } else if (!task()) close();  // the server has taken it back
        else if (line_ + 1 < lines_.size()) showLine(line_ + 1);
        else finishTalk();
    }

    // Closes the window and then acts by status: an unaccepted quest is accepted, a finished one
    // is handed in, and a running one reports the talk or follows the type of its last line.
    // isDouble counts only for a finished quest.
    void finishTalk(int isDouble = 0) {
        const TaskRecord* record = task();
        close();
        if (!record) return;
        const TaskRow& row = record->row();
        auto& store = TaskController::getInstance();
        if (record->status == TaskState::UnAccept) store.c10610(taskBid_, npcId_);
        else if (record->status == TaskState::Finish) {
            store.c10611(taskBid_, npcId_, isDouble);
            playSound(row.doneSound);
        } else if (row.progressCode == TaskContentType::Talk) store.c10638(taskBid_, npcId_);
        else if (lines_[line_].type == kRuns) TaskLogic::getInstance().autoGuide(taskBid_);
        else if (lines_[line_].type == kEnters) enter(row.ex(1));
    }

    void askDouble() {
        question_ = SysDialogNewBox::show({.msgId = kDoubleReward,
            .params = {TaskConfig::getExTaskData()["doubleExpGold"].toText()},
            .callback = [self = Weak<NpcLayer>(this)] {
                if (self) self->finishTalk(1);
            }});
    }

    void enterDungeon() {
        // The gate passes the NPC's bid, whereas finishTalk passes the quest's ex(1).
        enter(npcBid_);
        close();
    }
    void enter(int with) const {
        // Sends nothing if the quest has been withdrawn meanwhile, as its target would be unknown.
        if (auto* dungeons = DungeonService::get(); dungeons && task()) dungeons->c11100(task()->row().progressTarget, with);
    }

    static void playSound(const std::string& name) {
        // Stops the previous sound even for an empty name, so a page without a sound of its own
        // silences the last one.
        SoundController::getInstance().stopOnceSound();
        if (!name.empty()) SoundController::getInstance().playOnceSound(name);
    }

    // --- The quests of each day, which their NPCs hand out
    int activity() const { return !npc() ? 0 : npc()->npcType == kBountyNpc ? kBounty : npc()->npcType == kGuildNpc ? kGuild : 0; }
    static int typeOf(int kind) { return kind == kBounty ? TaskType::Reward : TaskType::Guild; }

    // Used for the label and again on confirm, since the answer can change in between. It needs an
    // entry for the activity, a guild for guild quests, the features or level asked for, tries
    // left today and no quest of that type already held.
    static bool mayTake(int kind) {
        const Value& row = GetConfig("activityHelp")["helper"][kind];
        const auto& role = RoleController::getInstance().roleBaseVo;
        if (!row || (kind == kGuild && !role.gid)) return false;
        const auto& features = row["openId"].items();
        const bool hasFeatures = std::ranges::all_of(features, [](const Value& id) { return Hooks::isFunctionOpenById(id.toInt()); });
        // The level counts only where no features are listed; otherwise all of them must be open,
        // whatever the level.
        const bool isOpen = features.empty() ? role.lev >= row["lev"].toInt() : hasFeatures;
        // Example: with times at 10, a count of 9 still allows one more and 10 does not.
        return isOpen && Hooks::dailyCount(kind) < row["times"].toInt() &&
            TaskController::getInstance().getTaskDataByTaskType(typeOf(kind)).empty();
    }

    // --- Elixirs from other servers
    bool isPlunderNpc() const { return npc() && npc()->npcType == kPlunderNpc; }

    static std::vector<Reward> plunderReward() {
        const auto& plunder = WorldServerController::getInstance();
        const int elixir = WorldServerController::heldElixir();
        // An empty list makes showReward hide the frame.
        if (!elixir) return {};
        const msg::PlunderServer* own = plunder.serverOf(plunder._ownSrvId);
        const PlunderReward reward = PlunderReward::of(elixir, RoleController::getInstance().roleBaseVo.lev,
            WorldServerController::isOn(ActivityIconId::plunderDouble), own ? own->plus() : 100);
        return {{.bid = kSpiritPower, .num = reward.danLingli}, {.bid = kExp, .num = reward.exp}};
    }

    // Checks for the elixir again, as the page opens without one too.
    static void handIn() {
        if (const int elixir = WorldServerController::heldElixir()) WorldServerController::getInstance().c12267(elixir);
        else Message::showMsg(Language::get("worldServer", kNoElixir));
    }

    // --- What the buttons show
    void showButtons(const std::vector<const char*>& shown, std::string_view guided) {
        // Goes through all four, so nothing is left over from the page before.
        for (const char* name : {"ButtonQueDing", "ButtonLingQuJiangLi", "ButtonJingYanFanBei", "ButtonJinRuFuBen"})
            getControl(name).setVisible(std::ranges::count(shown, std::string_view(name)));
        // The marks sit on the button of the last page, which may be hidden now.
        for (Weak<Node>& mark : {std::ref(glow_), std::ref(hint_)})
            if (mark) mark->removeFromParent();
        // Level 14 still gets the mark, level 15 no longer. The name is copied into the handler
        // because it runs only after this call has returned.
        if (!guided.empty() && RoleController::getInstance().roleBaseVo.lev < kGuidedLev)
            after(0, [this, name = std::string(guided)] { guide(getControl(name)); });
    }

    void guide(Node& button) {
        // A second call queued in the same moment stops here, so the marks aren't doubled.
        if (glow_ || GuideManager::isGuideStart()) return;  // it has words of its own
        auto* glow = button.make<FrameAnimator>(kGlow);
        glow->setScale(0.83f);
        glow->bind({.shift = {0, 2}});
        glow->play({.loop = 1});
        glow_ = glow;
        hint_ = button.add(create("gameguide.GuideText", Args(Language::get("taskchapter", kGoOn))));
        // Measured from the button, its parent: 10 to the right of its edge, at half its height.
        hint_->setPosition(button.size().width + 10, button.size().height / 2);
    }

    // Some quests go on by themselves, those of the guild only for a VIP. Not while the player is asked something.
    void goesOn(std::function<void()> action) {
        const TaskRow& row = task()->row();
        // Before the early return, so a countdown of the last line can't fire on this one.
        TimerTool::remove(countdown_);
        const bool runs = row.autoShow > 0 &&
            (row.type != TaskType::Guild || RoleController::getInstance().roleBaseVo.vip_lv >= AutoGuildTaskVip);
        getControl("Text_DaoJiShi").setVisible(runs);
        if (!runs) return;
        const auto tell = [this](int seconds) { setText("Text_DaoJiShi", fill(Language::get("taskchapter", kSeconds), seconds)); };
        tell(row.autoShow);
        // Example: autoShow 3 shows 3, then 2, 1 and 0 a second apart, and at 0 the action runs.
        // While the question is open neither the number nor the text changes.
        countdown_ = every(1, [this, tell, action = std::move(action), left = row.autoShow](double) mutable {
            if (question_) return;
            tell(--left);
            if (left > 0) return;
            // Copied out because action lives in the timer's own handler, which may go with the
            // timer on the next line.
            const auto next = action;  // which may begin the next countdown
            TimerTool::remove(countdown_);
            next();
        });
    }

    // npcId_ is sent with the quest requests, while npcBid_ finds the configuration, the sound and
    // the figure on the map.
    const int64_t npcId_;
    const int npcBid_, taskBid_;
    std::vector<TaskTalk> lines_;  // none: it greets
    size_t line_ = 0;
    std::vector<TaskLogic::NpcTask> quests_;  // that the line lists
    bool foldsBack_ = false;
    Timer countdown_;
    Weak<SysDialogNewBox> question_;
    Weak<Node> glow_, hint_;  // on the button to be tapped
};

WINDOW("task.NpcLayer", NpcLayer)
