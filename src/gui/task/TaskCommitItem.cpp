// Items of the bag that a quest takes, for the player to choose which ones to hand in.
#include "core/config/GameConfig.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/story/TaskLogic.h"
#include "gui/common/ItemChoice.h"

// Offers the bag items a quest accepts and sends one request for each chosen item, up to the
// number the quest still lacks. The quest is looked up afresh each time, so the number follows its
// progress, and a quest event that finds nothing missing closes the window.
class TaskCommitItem final : public ItemChoice {
public:
    explicit TaskCommitItem(const Args& args) : ItemChoice("RenWuXiTong.ShangJiao", 365, "任务进度"), taskBid_(args.get<int>()) {
        on(EVENT_NETWORK_TASK, [this] {
            if (!missing()) close();
        });
    }

private:
    // With a target of 5 and a curr_value of 3 this gives 2. A quest that is gone or not running
    // gives 0; max keeps an overshot target from becoming a huge size_t.
    size_t missing() const {
        const TaskRecord* task = TaskController::getInstance().getTaskDataByBid(taskBid_);
        return task && task->status == GameConfig::TaskState::Running
            ? static_cast<size_t>(std::max(task->row().progTargetNum - task->curr_value, 0))
            : 0;
    }

    std::vector<BagItem> offered() const override {
        std::vector<BagItem> items;
        if (const TaskRow* row = TaskConfig::getTaskByBid(taskBid_))
            for (const BagItem* item : TaskLogic::getCommitItems(*row)) items.push_back(*item);
        return items;
    }

    int64_t worth(const BagItem&) const override { return 1; }  // one of a stack

    void confirm(const std::vector<BagItem>& chosen) override {
        for (size_t i = 0; i < std::min(chosen.size(), missing()); ++i) TaskController::getInstance().c10612(taskBid_, chosen[i].id);
    }

    const int taskBid_;
};

WINDOW("task.TaskCommitItem", TaskCommitItem)
