// The rules of quests, and automatic running. The texts are in TaskTexts.cpp.
#include "ctrl/TaskLogic.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/Pathfinding.h"
#include "core/system/UIManager.h"
#include "ctrl/ChapterController.h"
#include "ctrl/RoleController.h"
#include "ctrl/SceneController.h"
#include "engine/base/Logger.h"

using namespace GameConfig;

namespace {

int roleLev() { return RoleController::getInstance().roleBaseVo.lev; }

}  // namespace

// --- Rules

const TaskRow::Condition* TaskLogic::checkTaskCondition(const TaskRow& row) {
    // Looks for the first chapter condition that is still unmet. Conditions of other types are
    // passed over, so null means only that no chapter holds the task back.
    const auto open = std::ranges::find_if(row.condition, [](const TaskRow::Condition& one) {
        return one.type == TaskCondType::Chapter && !ChapterController::getInstance().isObtainChapter(one.chapterType, one.index);
    });
    // The pointer leads into the row's own list and is valid only as long as the row is.
    return open == row.condition.end() ? nullptr : &*open;
}

bool TaskLogic::checkUnAccept(const TaskRecord& task) {
    // A task that has been accepted passes at once; level and chapters count only before that.
    // With a row level of 30, a role of level 29 gets false.
    return task.status != TaskState::UnAccept || (task.row().lev <= roleLev() && !checkTaskCondition(task.row()));
}

bool TaskLogic::canUseFlyShoes(const TaskRecord& task) {
    const TaskRow& row = task.row();
    // The higher of the two levels decides: with flyLv at 35, a quest of level 20 needs 35 and one
    // of level 40 needs 40.
    if (roleLev() < std::max(row.lev, TaskConfig::getExTaskData()["flyLv"].toInt())) return false;
    if (row.type == TaskType::book) return task.status == TaskState::UnAccept;
    if (row.type != TaskType::Main && row.type != TaskType::Career && row.type != TaskType::Other) return true;
    // Outside the running state a finished task may fly, and another only if no chapter is open.
    if (task.status != TaskState::Running) return task.status == TaskState::Finish || !checkTaskCondition(row);
    const TaskCodeRow* code = TaskConfig::getTaskCode(row.progressCode);
    if (!code) Logger::error(fmt::format("任务:{}目标配置错误:{}", row.bid, row.progressCode));
    // A goal without a row in the table is logged and gives false; the check of the pointer must
    // come first.
    return code && code->showFly;
}

bool TaskLogic::checkCreateTalk(const TaskRecord* task) {
    // No task, or one that isn't running, leaves the talk allowed. Only the three item goals below
    // turn it down.
    if (!task || task->status != TaskState::Running) return true;
    const int code = task->row().progressCode;
    if (code != TaskContentType::UseItem && code != TaskContentType::EquipItem && code != TaskContentType::VirtualItem) return true;
    createQuickUse(task->row());
    return false;
}

// The order of the list decides: the first running task with a dungeon or monster goal wins, and
// null means there is none.
const TaskRecord* TaskLogic::checkCanEnter(const std::vector<const TaskRecord*>& tasks) {
    const auto found = std::ranges::find_if(tasks, [](const TaskRecord* task) {
        const int code = task->row().progressCode;
        return task->status == TaskState::Running && (code == TaskContentType::FinDung || code == TaskContentType::EnterDung || code == TaskContentType::Monster);
    });
    return found == tasks.end() ? nullptr : *found;
}

// --- Automatic running

void TaskLogic::autoGuide(int taskBid, const GuideOptions& options) {
    const TaskRecord* task = TaskController::getInstance().getTaskDataByBid(taskBid);
    if (!task) return;
    // Noted before the checks, so a task that is refused for its level or chapter counts as the
    // last run too.
    lastRunTaskBid_ = taskBid;
    const TaskRow& row = task->row();
    if (row.lev > roleLev() || (task->status == TaskState::UnAccept && checkTaskCondition(row))) return;
    TaskController::getInstance().selectTask = taskBid;
    if (task->status == TaskState::Running) return;          // the goals follow
    // Only unaccepted and completed tasks get this far: the first kind leads to the NPC that gives
    // the task, the other to the one that takes it back.
    const int npc = task->status == TaskState::UnAccept ? row.acceptNpc : row.commitNpc;
    Pathfinding::getInstance().start({.mapId = SceneController::getInstance().getSceneObjMapId(ObjectType::NPC, npc), .type = ObjectType::NPC, .bid = npc, .canFly = true, .isTaskFly = options.useFlyShoes});
}

void TaskLogic::resumeTask(int, int) {}
void TaskLogic::createQuickUse(const TaskRow&) {}
void TaskLogic::fire(const TaskRecord&) {}
