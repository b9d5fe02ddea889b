// The quest window: what the role has accepted, and what it could accept.
#include "controls/RewardIcons.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/system/PublicFunction.h"
#include "ctrl/story/TaskLogic.h"

using namespace GameConfig;

namespace {
// Shows quests on two tabs that share one page class: the tab number from pageArgs decides whether
// a TaskPage lists the accepted quests or those still to be accepted. A page refills its list on
// each quest event and then focuses a row, for which choose fills in the details. The bid of the
// chosen quest is kept in chosen_, so the selection can survive a refill.
constexpr int kUi = 300;
enum Tab { Accepted = 1, Open = 2 };
}  // namespace

class TaskLayer final : public BaseWindow {
public:
    explicit TaskLayer(const Args& args) : BaseWindow(kUi, args) {
        navList = {{Accepted, "task.TaskPage"}, {Open, "task.TaskPage"}};
        const auto tasks = TaskController::getInstance().getTaskList();
        // all_of also holds for an empty list, so a role without any quest starts on the second
        // tab too.
        if (std::ranges::all_of(tasks, [](const TaskRecord* task) { return task->status == TaskState::UnAccept; })) focusOn(Open);
    }

private:
    Args pageArgs(int tab) override { return Args(tab); }
};

class TaskPage final : public UIer {
public:
    explicit TaskPage(const Args& args) : UIer("RenWuXiTong.RenWu"), isOpen_(args.get<int>() == Open), row_(takeRow("Btn_RenWu")) {
        setControlTouch("Button_QianWang", [this] {
            // Copied first, because closing the host can take this page, and chosen_ with it,
            // before autoGuide needs the number.
            const int bid = chosen_;
            host()->close();
            TaskLogic::getInstance().autoGuide(bid, {.showList = true});
        });
        on(EVENT_NETWORK_TASK, &TaskPage::show);
        show();
    }

private:
    void show() {
        auto tasks = TaskController::getInstance().getSortTaskList();
        // The open page keeps the UnAccept quests, the other page all the rest, finished ones
        // included.
        std::erase_if(tasks, [this](const TaskRecord* task) { return (task->status == TaskState::UnAccept) != isOpen_; });
        getControl<ListView>("ListView_RenWu")
            .fill(
                *row_, tasks,
                [this](Node& row, const TaskRecord* task) {
                    const TaskLogic::Name name = TaskLogic::getTaskNameElement(*task);
                    auto& type = getControl<Label>(row, "Text_LeiXing");
                    type.setText(name.type);
                    type.setTextColor(name.color);
                    setText(row, "Text_Name", task->row().name);
                    const bool isWithinReach = TaskLogic::checkUnAccept(*task);
                    setText(row, "Text_ZhuangTai",
                        task->status == TaskState::Finish        ? "已完成"
                            : task->status == TaskState::Running ? "进行中"
                            : isWithinReach                      ? "可接取"
                                                                 : "未达成");
                    // The tag carries the bid: show finds the row again by it, and choose looks up
                    // the quest with it.
                    row.setTag(task->bid);
                    rows_.addBtn(row);
                },
                &TaskRecord::bid);
        getControl("Text_Wu").setVisible(tasks.empty());
        for (const char* panel : {"Panel_Zuo", "Panel_You"}) getControl(panel).setVisible(!tasks.empty());
        // Without this return, rows.front() below would be read from an empty list.
        if (tasks.empty()) return;
        const auto& rows = getControl<ListView>("ListView_RenWu").items();
        // If the chosen quest has left the list, or chosen_ is still 0, the first row gets the
        // focus.
        const auto known = std::ranges::find(rows, chosen_, &Node::tag);
        rows_.focusOn(known == rows.end() ? *rows.front() : **known);
    }

    void choose(Node& row) {
        chosen_ = row.tag();
        const TaskRecord* task = TaskController::getInstance().getTaskDataByBid(chosen_);
        if (!task) return;
        getControl<RichText>("Text_Title").setText("<b>" + TaskLogic::getTaskNameElement(*task).text + "</b>");
        setText("Text_JuQing", task->row().detailDesc);
        getControl<RichText>("Text_MiaoShu").setText(TaskLogic::getTaskDesc(*task));
        RewardIcons::in(getControl("ListView_JiangLi"), TaskConfig::getTaskReward(task->row()), kUi);
    }

    const bool isOpen_;  // those to be accepted
    std::unique_ptr<Node> row_;
    Tabber rows_{this, &TaskPage::choose, true};
    int chosen_ = 0;
};

WINDOW("task.TaskLayer", TaskLayer)
WINDOW("task.TaskPage", TaskPage)
