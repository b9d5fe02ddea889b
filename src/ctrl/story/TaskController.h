// The role's quests, as the server tells them. TaskLogic knows what to do with them, TaskConfig what they are.
//
//     if (const TaskRecord* task = TaskController::getInstance().getTaskDataByBid(bid); task && task->status == TaskState::Finish) ...
//     on(EVENT_NETWORK_TASK, [this](const TaskNews& news) { if (news.kind == TaskNews::Updated) showQuest(news.bid); });
#pragma once

#include <map>
#include <vector>

#include "core/config/TaskConfig.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"

namespace msg {
class Task;
class s10600;
class s10601;
class s10602;
class s10603;
class s10604;
class s10605;
class s10611;
}

// A quest of the role. It stands until the quest is gone: keep its bid, not the record.
struct TaskRecord {
    int bid = 0, status = 0;  // a GameConfig::TaskState
    int curr_value = 0;  // how far it has come
    int accept_num = 0;  // which one of today's bounty or guild quests it is
    std::vector<int> ex;
    int64_t time = 0;  // when it came within reach; the newest stand first
    const TaskRow& row() const { return *TaskConfig::getTaskByBid(bid); }  // quests without one are not kept
};

// The data of EVENT_NETWORK_TASK, once the records hold what it tells. The kinds are the numbers of the messages.
struct TaskNews {
    enum Kind {
        Accepted = 10600,
        NotAccepted = 10601,
        Updated = 10602,
        Removed = 10603,
        StatusChanged = 10604,
        Withdrawn = 10605,
        Committed = 10611
    };
    Kind kind;
    int bid = 0;  // 0 for the two lists
    bool isNew = false;  // Updated: the role has just got it
};

class TaskController final : public Ctrl<TaskController>, public QuestService {
public:
    TaskController();

    // --- The quests
    void initTaskData();
    void clear();
    bool isAcceptInit = false, isNotAcceptInit = false;  // the server has told both lists
    std::vector<const TaskRecord*> getTaskList() const;
    std::vector<const TaskRecord*> getSortTaskList() const;  // as the player sees them
    std::vector<const TaskRecord*> getTaskDataByTaskType(int type) const;
    TaskRecord* getTaskDataByBid(int bid);  // nothing when the role hasn't got it
    int getTaskPosById(int bid) const;  // its place as the player sees them, from 1; 0: last
    int getMainTaskID() const { return mainTaskId_; }  // the taskBianhao of the main quest; stays until the next one comes
    const TaskRecord* getCurMainTaskData() const;
    const TaskRow* getCurMainTaskConfig() const;

    // --- What the role is about to do
    int selectTask = 0;  // the quest that runs by itself; 0: none
    void setTaskArrowVisible(bool visible) override { isTaskArrowVisible = visible; }
    void setCurrEffectPlay(bool plays) { isCurrEffectPlay = plays; }
    bool isTaskArrowVisible = true, isCurrEffectPlay = true;  // whether the arrow and the effect of quests may show

    // --- Requests
    void c10610(int bid, int64_t npcId);  // accept
    void c10611(int bid, int64_t npcId = 0, int isDouble = 0);  // hand in
    void c10612(int bid, int64_t itemId);  // an item that it wants
    void c10613(const std::vector<int>& bids);  // which are finished; msg::s10613 tells
    void c10626(int bid);  // an action that takes its time is done
    void c10633(int type);  // the next bounty or guild quest
    void c10638(int bid, int64_t npcId);  // has talked to whom it wanted
    void c10649();  // at the start of the game; nothing is expected

    // --- For the scene and automatic battle
    int displayOfElem(int bid) const override;
    int displayOfNpc(int bid) const override;
    void clearSelectTask() override { selectTask = 0; }
    void removeCheckAttackTimer() override;
    void reload() override;
    void autoGuide(int taskBid, int targetBid) override;

private:
    void s10600(const msg::s10600& d);
    void s10601(const msg::s10601& d);
    void s10602(const msg::s10602& d);
    void s10603(const msg::s10603& d);
    void s10604(const msg::s10604& d);
    void s10605(const msg::s10605& d);
    void s10611(const msg::s10611& d);
    template <class List> void take(const List& d, bool accepted);
    bool put(const msg::Task& task);
    void remove(int bid, TaskNews::Kind kind);
    void tell(const TaskNews& news);  // after the records have changed
    void statusChanged(const TaskRecord& task);

    std::map<int, TaskRecord> tasks_;
    int mainTaskId_ = 0;
};
