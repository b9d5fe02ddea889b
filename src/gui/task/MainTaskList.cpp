// The quest tracker: one tap on a quest, and the role does what is next for it.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/SidePanel.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/story/TaskLogic.h"
#include "engine/base/Format.h"
#include "gui/task/ChapterButton.h"

using namespace GameConfig;

namespace {

constexpr int kTalk = 315, kQuests = 300, kOpenTab = 2;  // windows, and the tab of quests to be accepted
constexpr int kLikeOther = 50000;  // a quest that counts as a side quest
constexpr int kRewardHintLev = 150;
constexpr size_t kShortList = 3;
constexpr float kEdge = 8, kTitle = 7, kBetween = 5, kButton = 54;
constexpr float kFrame = 4;  // the guide's frame, within its row
constexpr int kToTheRight = 4;  // where its bubble stands
constexpr double kToAccept = 0.3;
enum Text { kRewardHint = 48, kOtherQuests = 57, kHowMany = 58, kNewOnes = 60 };  // of the section "taskchapter"

// The rows are known by their quest, and these two by themselves.
enum Row { Unaccepted = 0, Story = -1 };

// These quests get no rows of their own: show counts them into the single row Unaccepted.
bool isOpenSideQuest(const TaskRecord& task) {
    return task.status == TaskState::UnAccept && (task.row().type == TaskType::Other || task.bid == kLikeOther);
}

// Finished goals are green as a whole, whatever colours their texts name.
std::string greened(std::string text) {
    // Takes an unsigned char because isxdigit is undefined for negative values, which the bytes of
    // Chinese text can be.
    const auto isHex = [](unsigned char c) { return std::isxdigit(c) != 0; };
    for (size_t at = text.find('#'); at != text.npos; at = text.find('#', at + 1)) {
        // Near the end of the text substr gives fewer than six characters, and the size test
        // leaves such a '#' alone. In "<font color='#FF0000'>" the code becomes 5AE2A6.
        const std::string code = text.substr(at + 1, 6);
        if (code.size() == 6 && std::ranges::all_of(code, isHex)) text.replace(at + 1, 6, "5AE2A6");
    }
    return text;
}

const Value& tipOf(const TaskRecord& task) { return GetConfig("guideNew")["taskTip"][task.bid][task.status]; }

}  // namespace

// Changes of quests, chapters and level end in show, which sorts the quests into rows, fills the
// list and calls showHints. That one decides which rows get a frame or a bubble, and placeHints
// puts the bubbles beside their rows, also after scrolling. Rows and taps hold a quest's bid
// instead of its record and look it up again when they need it.
class MainTaskList final : public UIer {
public:
    MainTaskList()
        : UIer("BaseSystem.MainRenWuLan"),
          list_(getControl<ListView>("ListTask")),
          row_(takeRow("Task")),
          chapter_(getControl("ButtonChapter")) {
        // The chapter button has to exist by now: its constructor decides whether it is visible,
        // and show lays the list out below it.
        show();
        on(EVENT_NETWORK_TASK, &MainTaskList::heard);
        on(EVENT_CHAPTER_INFO_INIT, [this] {  // comes again after a lost connection: no quest is new then
            // The first message may bring quests within reach, so it marks them as new; a later
            // one just draws again.
            if (!std::exchange(knowsChapters_, true)) return chapterChanged();
            chapter_.show();
            show();
        });
        on(EVENT_CHAPTER_INFO_UPDATE, &MainTaskList::chapterChanged);
        on(EVENT_ROLE_LEVEL_UP, [this](int before) {
            // Both ends count: a rise from 30 to 32 marks the quests for levels 30, 31 and 32.
            const int lev = RoleController::getInstance().roleBaseVo.lev;
            comesIntoReach([before, lev](const TaskRecord& task) { return task.row().lev >= before && task.row().lev <= lev; });
        });
        // The bubbles are children of the panel, not of the list, so they don't move with the rows
        // by themselves.
        list_.onScroll([this] { placeHints(); });
        list_.onScrollEnd([this] { placeHints(); });
    }

private:
    // --- What happens to the quests
    void heard(const TaskNews& news) {
        // Null when the quest is no longer held, which is why the cases below test it.
        const TaskRecord* task = store_.getTaskDataByBid(news.bid);
        // Waits until both lists, of accepted and of open quests, have arrived; a half-filled
        // tracker would count wrongly.
        if (!store_.isAcceptInit || !store_.isNotAcceptInit || news.kind == TaskNews::Committed) return;
        // Before any scrolling, since bringIntoView reckons with the number of rows in the list.
        show();
        switch (news.kind) {
            case TaskNews::Updated:
                // The side panel turns to the quests, but not while the talk window is open.
                if (auto* panel = SidePanel::get(); panel && !UIManager::getRunningUILayer(UiMap(kTalk))) panel->showTaskList();
                if (task) bringIntoView(*task, news.isNew);
                return;
            case TaskNews::StatusChanged:
                if (task) bringIntoView(*task, true);
                // Some quests send the role off to accept them at once. The delayed call keeps the
                // bid, as the record may be gone by then.
                if (task && task->status == TaskState::UnAccept && task->row().is_goto_accept)
                    after(kToAccept, [bid = news.bid] { TaskLogic::getInstance().autoGuide(bid); });
                return;
            default: store_.clearSelectTask(); list_.jumpToPercent(0);
        }
    }

    void chapterChanged() {
        chapter_.show();
        // Quests without a condition don't depend on a chapter and keep their time.
        comesIntoReach([](const TaskRecord& task) { return task.status == TaskState::UnAccept && !task.row().condition.empty(); });
    }

    // The newest stand first.
    void comesIntoReach(const std::function<bool(const TaskRecord&)>& isNew) {
        // The list gives out const records, hence the second lookup to set the time. All times are
        // set before show asks for the sorted list.
        for (const TaskRecord* task : store_.getTaskList())
            if (isNew(*task)) store_.getTaskDataByBid(task->bid)->time = GM::getCurServerTime();
        show();
    }

    void bringIntoView(const TaskRecord& task, bool isNew) {
        const size_t count = list_.items().size();
        // Open quests may have no row of their own, and a short list needs no scrolling. Old news
        // moves the list just when setJump agrees.
        if (task.status == TaskState::UnAccept || count <= kShortList || !(isNew || TaskLogic::setJump(task))) return;
        const auto place = static_cast<size_t>(store_.getTaskPosById(task.bid));
        // Place 5 of 10 scrolls to 50 per cent; up to place 3 the list goes to its top.
        list_.scrollToPercent(place <= kShortList ? 0 : static_cast<float>(place) / static_cast<float>(count) * 100);
    }

    // --- The rows
    void show() {
        std::vector<int> rows;
        size_t open = 0;
        for (const TaskRecord* task : store_.getSortTaskList())
            if (isOpenSideQuest(*task)) ++open;
            else rows.push_back(task->bid);
        // A single main quest leaves room for its story. The size is tested first, so rows[0]
        // exists.
        const bool isMainAlone = rows.size() == 1 && !open && store_.getTaskDataByBid(rows[0])->row().type == TaskType::Main;
        // The row of open quests goes to the very front, and showHints counts on finding it as
        // item 0. It never meets Story, which requires that nothing is open.
        if (open) rows.insert(rows.begin(), Unaccepted);
        if (isMainAlone) rows.push_back(Story);
        // Compared with the old count, so this stands before the assignment. From 2 to 3 it
        // becomes true, back to 2 it stays, and it ends with a tap on the row or when no open
        // quest is left.
        isNewOpen_ = open && (isNewOpen_ || open > openCount_);
        openCount_ = open;

        Node& button = getControl("ButtonChapter");
        // Reads whether the chapter button is visible, so chapter_.show() has to run before this.
        list_.bind({.left = 0, .top = button.isVisible() ? button.size().height + 3 : 0.0f, .bottom = 0});
        list_.fill(
            *row_, rows, [this](Node& row, int bid) { fillRow(row, bid); }, std::identity());
        showHints();
    }

    void fillRow(Node& row, int bid) {
        const TaskRecord* task = store_.getTaskDataByBid(bid);
        // The name is how the frame and the bubbles find their row again.
        row.setName("Task" + std::to_string(bid));
        getControl(row, "Text_leixing").setVisible(bid != Story);
        getControl(row, "TaskTitle").setVisible(bid == Unaccepted);
        getControl(row, "RichTaskTitle").setVisible(task);
        auto& content = getControl<RichText>(row, "TaskContent");
        // Beyond this line there is no record, and the row is Story or Unaccepted.
        if (task) return fillQuest(row, *task);
        if (bid == Story) {
            content.setText(store_.getCurMainTaskConfig()->detailDesc);
            return row.setHeight(content.size().height + 2 * kEdge);
        }
        setText(row, "Text_leixing", TaskLogic::getTypeStrMap(TaskType::Other));
        setText(row, "TaskTitle", Language::get("taskchapter", kOtherQuests));
        content.setText(fmt::format("<font color='#5AE2A6'>{}</font>", fill(Language::get("taskchapter", kHowMany), openCount_)));
        setControlTouch(row, [this] {
            // Cleared before showHints, which then takes away the frame and the bubble for new
            // quests.
            isNewOpen_ = false;
            showHints();
            UIManager::loadUILayer(kQuests, Tag{kOpenTab});
        });
    }

    void fillQuest(Node& row, const TaskRecord& task) {
        const bool flies = TaskLogic::canUseFlyShoes(task);
        const TaskLogic::Name name = TaskLogic::getTaskNameElement(task);
        auto& type = getControl<Label>(row, "Text_leixing");
        type.setText(name.type);
        type.setTextColor(name.color);
        auto& title = getControl<RichText>(row, "RichTaskTitle");
        title.setText("<b>" + name.text + "</b>");
        auto& content = getControl<RichText>(row, "TaskContent");
        // The width comes before the text and the height after it, because the width decides how
        // the lines break. The button for flying takes 54 from it.
        content.setWidth(row.size().width - 2 * kEdge - (flies ? kButton : 0));
        const std::string goal = TaskLogic::getTaskDesc(task);
        content.setText(task.status == TaskState::Finish ? "<font color='#5AE2A6'>" + greened(goal) + "</font>" : goal);
        // With a title of 20 and a content of 40 this is 7 + 20 + 5 + 40 + 8 = 80, but never less
        // than the height of the template row.
        row.setHeight(std::max(row_->size().height, kTitle + title.size().height + kBetween + content.size().height + kEdge));

        setControlTouch(row, [this, bid = task.bid] { run(bid, false); });
        Node& shoes = getControl(row, "flyShoesBtn");
        shoes.setVisible(flies);
        setControlTouch(shoes, [this, bid = task.bid] { run(bid, true); });
    }

    void run(int bid, bool flies) {
        // Copies what it needs, since it is also handed to canFly. Walking starts at once, flying
        // from here just when canFly agrees.
        const auto go = [=] {
            // Hanging up is stopped before the guide starts, with a message that tells which tap
            // ended it.
            if (auto* battle = AutoBattle::get(); battle && battle->isHangUping())
                battle->stopHangUp(flies ? "点击筋斗云传送取消挂机" : "点击任务寻路取消挂机");
            TaskLogic::getInstance().autoGuide(bid, {.useFlyShoes = flies, .showList = true});
        };
        if (!flies || VipController::getInstance().canFly(go)) go();
    }

    // --- What leads the player to a row: a frame, and bubbles beside the rows that are in view
    void showHints() {
        // Works in three steps: choose the texts by row, put frames on the rows, and build the
        // bubbles anew if the texts have changed.
        const int lev = RoleController::getInstance().roleBaseVo.lev;
        std::map<int, std::string> hints;
        const TaskRecord* guided = nullptr;
        const TaskRecord* reward = nullptr;
        for (const TaskRecord* task : store_.getSortTaskList()) {
            if (isOpenSideQuest(*task)) continue;
            // The tip with the lowest order wins; among equals the quest that stands higher in the
            // list keeps it.
            if (const Value& tip = tipOf(*task); tip && (!guided || tip["order"].toInt() < tipOf(*guided)["order"].toInt())) guided = task;
            // Kept for the life of the tracker: once this bounty has gone, later ones get no hint.
            if (task->row().type == TaskType::Reward && !firstReward_) firstReward_ = task->bid;
            if (task->bid == firstReward_) reward = task;
        }
        const TaskRow* main = store_.getCurMainTaskConfig();
        // The bounty is pointed out when the main quest asks for a higher level and no side quest
        // is open.
        if (lev < kRewardHintLev && reward && !openCount_ && main && main->lev > lev)
            hints[reward->bid] = Language::get("taskchapter", kRewardHint);
        if (isNewOpen_) hints[Unaccepted] = Language::get("taskchapter", kNewOnes);
        if (guided) {
            const Value& tip = tipOf(*guided);
            const int least = tip["lev"].toInt(), most = tip["levMax"].toInt();
            // Two zeros mean no limit; otherwise both levels are included. The limits hold back
            // the bubble alone, as the frame below doesn't ask for them. This text replaces a
            // bounty hint on the same row.
            if ((!least && !most) || (least <= lev && lev <= most)) hints[guided->bid] = tip["guideText"].text();
        }

        for (Node* row : list_.items()) {
            const bool isFramed = (guided && row->name() == "Task" + std::to_string(guided->bid)) || (isNewOpen_ && row == list_.item(0));
            Node* frame = row->child("guideEffect");
            // A frame that is still right stays, so drawing the list again doesn't restart it.
            if (frame && !isFramed) frame->removeFromParent();
            if (frame || !isFramed) continue;
            frame = row->add(create("gameguide.GuideBound", Args(row->size().width, row->size().height)), 999);
            frame->setName("guideEffect");
            frame->bind({.left = kFrame, .right = kFrame, .top = kFrame, .bottom = kFrame});
        }
        // Before the comparison, so that a missing text neither makes an empty bubble nor counts
        // as a change.
        std::erase_if(hints, [](const auto& hint) { return hint.second.empty(); });
        // showHints runs after every show, mostly with the same texts; the bubbles then stay and
        // are merely placed again.
        if (hints != hints_) {
            hints_ = hints;
            for (const auto& [bid, bubble] : bubbles_) bubble->removeFromParent();
            bubbles_.clear();
            for (const auto& [bid, text] : hints_) bubbles_[bid] = add(create("gameguide.GuideText", Args(text, kToTheRight)));
        }
        placeHints();
    }

    void placeHints() {
        list_.innerSize();  // the rows stand where they belong
        for (const auto& [bid, bubble] : bubbles_) {
            const Node* row = list_.find("Task" + std::to_string(bid));
            // The middle of the row's right edge, converted to the panel's coordinates. Without a
            // row the bubble keeps its old place, and the test below hides it.
            if (row) bubble->setPosition(row->convert({row->size().width, row->size().height / 2}, *this));
            const float y = bubble->position().y;
            // Hidden while the list moves and when the middle of the row lies above or below the
            // visible part.
            bubble->setVisible(row && !list_.isScrolling() && y >= 0 && y <= list_.size().height);
        }
    }

    TaskController& store_ = TaskController::getInstance();
    ListView& list_;
    std::unique_ptr<Node> row_;
    ChapterButton chapter_;
    size_t openCount_ = 0;  // side quests that can be accepted
    bool isNewOpen_ = false;  // more of them than the player has seen
    bool knowsChapters_ = false;
    int firstReward_ = 0;  // the first bounty quest of all
    std::map<int, std::string> hints_;  // by their rows
    std::map<int, UIer*> bubbles_;
};

WINDOW("task.MainTaskList", MainTaskList)
