/*
 * Keeps the role's quests in a map by bid, fed by the server's messages, and sends the requests
 * about them. Two list messages each replace their half of the map through take, and single
 * messages change or erase one record. Once the records are up to date, tell refreshes the scene
 * and dispatches EVENT_NETWORK_TASK, so listeners can read the new state. A change of status goes
 * to the stories before that. What a quest leads to is left to TaskLogic.
 */
#include "ctrl/story/TaskController.h"

#include <algorithm>
#include <tuple>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/scene/EntityManager.h"
#include "ctrl/role/TransferController.h"
#include "ctrl/story/TaskLogic.h"
#include "engine/base/Logger.h"
#include "task.pb.h"

using namespace GameConfig;

TaskController::TaskController() {
    provide();
    Hooks::followTask.provide(*this, [this](int task) {
        // The guide starts even for a quest that isn't held; the result tells the caller whether
        // it is.
        autoGuide(task, 0);
        return getTaskDataByBid(task) != nullptr;
    });
    on(&TaskController::s10600);
    on(&TaskController::s10601);
    on(&TaskController::s10602);
    on(&TaskController::s10603);
    on(&TaskController::s10604);
    on(&TaskController::s10605);
    on(&TaskController::s10611);
    on([](const msg::s10633& d) {
        if (!d.msg().empty()) Message::showMsg(d.msg());
    });
}

void TaskController::initTaskData() {
    Neter::send<msg::c10600>();
    Neter::send<msg::c10601>();
}

// mainTaskId_ is left as it is, so getMainTaskID still answers while the lists are fetched anew.
void TaskController::clear() {
    tasks_.clear();
    selectTask = 0;
    isAcceptInit = isNotAcceptInit = false;
}

void TaskController::reload() {
    clear();
    initTaskData();
}

// --- The quests

std::vector<const TaskRecord*> TaskController::getTaskList() const {
    std::vector<const TaskRecord*> list;
    for (const auto& [bid, task] : tasks_) list.push_back(&task);
    return list;
}

std::vector<const TaskRecord*> TaskController::getSortTaskList() const {
    // Compared from left to right: the place of the type in taskSort, then finished before running
    // before the rest, then the later time, then the lower bid. Types missing from taskSort get
    // INT_MAX and come last. The bid makes the order unambiguous, which getTaskPosById needs to
    // give steady places.
    const auto rank = [](const TaskRecord* task) {
        const int state = task->status == TaskState::Finish ? 0 : task->status == TaskState::Running ? 1 : 2;
        return std::tuple(TaskConfig::getExTaskData()["taskSort"][task->row().type].toInt(INT_MAX), state, -task->time, task->bid);
    };
    auto list = getTaskList();
    std::ranges::sort(list, {}, rank);
    return list;
}

std::vector<const TaskRecord*> TaskController::getTaskDataByTaskType(int type) const {
    auto list = getTaskList();
    std::erase_if(list, [type](const TaskRecord* task) { return task->row().type != type; });
    return list;
}

// The pointer stays valid while other quests come and go, since a std::map doesn't move its
// elements, but not once this quest is erased.
TaskRecord* TaskController::getTaskDataByBid(int bid) {
    const auto task = tasks_.find(bid);
    return task == tasks_.end() ? nullptr : &task->second;
}

int TaskController::getTaskPosById(int bid) const {
    const auto list = getSortTaskList();
    const auto at = std::ranges::find(list, bid, &TaskRecord::bid);
    // The first in the sorted list gives 1, so 0 is free to mean that the quest isn't there.
    return at == list.end() ? 0 : static_cast<int>(at - list.begin()) + 1;
}

// The list follows the map's order, so with several main quests the one with the lowest bid is
// taken.
const TaskRecord* TaskController::getCurMainTaskData() const {
    const auto list = getTaskDataByTaskType(TaskType::Main);
    return list.empty() ? nullptr : list.front();
}

const TaskRow* TaskController::getCurMainTaskConfig() const {
    const TaskRecord* task = getCurMainTaskData();
    return task ? &task->row() : nullptr;
}

// --- What the server tells

bool TaskController::put(const msg::Task& task) {
    // Checked before tasks_[...] creates an entry: TaskRecord::row() dereferences the
    // configuration without a test, so a quest without one must not get in.
    const TaskRow* row = TaskConfig::getTaskByBid(task.bid());
    if (!row) return Logger::debug("没有任务配置:", task.bid()), false;
    // A known quest is updated in place, so fields that the message doesn't carry, such as time,
    // keep their values.
    TaskRecord& record = tasks_[task.bid()];
    record.bid = task.bid();
    record.status = task.status();
    record.curr_value = task.curr_value();
    record.accept_num = task.accept_num();
    record.ex.assign(task.ex().begin(), task.ex().end());
    if (row->type == TaskType::Main) mainTaskId_ = row->taskBianhao;
    return true;
}

template <class List> void TaskController::take(const List& d, bool accepted) {
    // Clears only the half that the message replaces: with accepted true the records whose status
    // isn't UnAccept go, with false those whose status is. The other list stays untouched, so the
    // two may arrive in either order.
    std::erase_if(tasks_, [accepted](const auto& task) { return (task.second.status != TaskState::UnAccept) == accepted; });
    // The full lists go in without statusChanged, so loading them sets off no story.
    for (const msg::Task& task : d.tasks()) put(task);
    (accepted ? isAcceptInit : isNotAcceptInit) = true;
    tell({accepted ? TaskNews::Accepted : TaskNews::NotAccepted});
}

void TaskController::s10600(const msg::s10600& d) { take(d, true); }
void TaskController::s10601(const msg::s10601& d) { take(d, false); }

void TaskController::s10602(const msg::s10602& d) {
    const TaskRecord* known = getTaskDataByBid(d.task().bid());
    // Must be worked out before put, which overwrites the very record that known points to. A
    // quest not held before counts as changed.
    const bool isSame = known && known->status == d.task().status();
    if (!put(d.task())) return;
    if (!isSame) statusChanged(tasks_.at(d.task().bid()));
    // isNew is the reverse of is_udp: a message without that flag announces a quest just received.
    tell({TaskNews::Updated, d.task().bid(), !d.is_udp()});
}

void TaskController::s10604(const msg::s10604& d) {
    TaskRecord* task = getTaskDataByBid(d.bid());
    if (!task) return;
    // exchange returns the old status, so a repeated message sets off no story, though the
    // listeners are still told.
    if (std::exchange(task->status, d.status()) != d.status()) statusChanged(*task);
    tell({TaskNews::StatusChanged, d.bid()});
}

void TaskController::s10603(const msg::s10603& d) { remove(d.bid(), TaskNews::Removed); }
void TaskController::s10605(const msg::s10605& d) { remove(d.bid(), TaskNews::Withdrawn); }

void TaskController::remove(int bid, TaskNews::Kind kind) {
    // Nothing is told about a quest that wasn't held.
    if (!tasks_.erase(bid)) return;
    // Otherwise selectTask would go on naming a quest that is gone.
    if (selectTask == bid) selectTask = 0;
    tell({kind, bid});
}

void TaskController::s10611(const msg::s10611& d) {
    if (!d.msg().empty()) Message::showMsg(d.msg());
    // A code of 0 shows at most the text; the quest's record is left alone in either case, as its
    // removal or new status comes in other messages.
    if (d.code()) tell({TaskNews::Committed, d.bid()});
}

void TaskController::statusChanged(const TaskRecord& task) {
    // Copied first, because task refers into tasks_ and would dangle if its record were erased
    // during the call.
    const int bid = task.bid, status = task.status;  // a story may change the quests
    if (auto* stories = StoryService::get()) stories->checkStory(StroyCheckType::Task, bid, status);
}

void TaskController::tell(const TaskNews& news) {
    // The scene is brought up to date before the dispatch, so listeners already find elements and
    // NPCs in their new visibility.
    EntityManager::getInstance().updateTaskElemVisible();
    EntityManager::getInstance().updateTaskNPCVisible();
    EventManager::dispatch(EVENT_NETWORK_TASK, news);
}

// --- Requests

void TaskController::c10610(int bid, int64_t npcId) {
    Neter::send<msg::c10610>([&](auto& r) { r.set_bid(bid), r.set_npc_id(npcId); });
}
void TaskController::c10611(int bid, int64_t npcId, int isDouble) {
    Neter::send<msg::c10611>([&](auto& r) { r.set_bid(bid), r.set_npc_id(npcId), r.set_is_double(isDouble); });
}
void TaskController::c10612(int bid, int64_t itemId) {
    Neter::send<msg::c10612>([&](auto& r) { r.set_bid(bid), r.set_item_id(itemId); });
}
void TaskController::c10613(const std::vector<int>& bids) {
    Neter::send<msg::c10613>([&](auto& r) { r.mutable_bids()->Add(bids.begin(), bids.end()); });
}
void TaskController::c10626(int bid) {
    Neter::send<msg::c10626>([&](auto& r) { r.set_bid(bid); });
}
void TaskController::c10633(int type) {
    Neter::send<msg::c10633>([&](auto& r) { r.set_type(type); });
}
void TaskController::c10638(int bid, int64_t npcId) {
    Neter::send<msg::c10638>([&](auto& r) { r.set_bid(bid), r.set_npc_id(npcId); });
}
void TaskController::c10649() { Neter::send<msg::c10649>(); }

// --- For the scene and automatic battle

int TaskController::displayOfElem(int bid) const { return TaskLogic::getDisplayElem().of(bid); }
int TaskController::displayOfNpc(int bid) const { return TaskLogic::getDisplayNpc().of(bid); }
void TaskController::removeCheckAttackTimer() { TaskLogic::getInstance().removeCheckAttackTimer(); }
void TaskController::autoGuide(int taskBid, int targetBid) { TaskLogic::getInstance().autoGuide(taskBid, {.targetId = targetBid}); }

CONTROLLER(TaskController)
OPENING(TaskController, initTaskData)
OPENING(TaskController, c10649)
