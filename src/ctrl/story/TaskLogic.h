// What is to be done for the quests: the rules, and the role that does it by itself. One tap on a quest makes it walk or fly to
// the right NPC, monster, thing or place and begin there: to talk, to fight, to collect, or to open a window.
//
//     TaskLogic::getInstance().autoGuide(bid);
//
// And what is told of the quests: the lines of the tracker, the talks of the NPCs, and which NPCs and things they show.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "ctrl/role/ChapterController.h"
#include "ctrl/story/TaskController.h"
#include "engine/base/Geometry.h"

struct BagItem;

// The data of EVENT_MAINTASK_ACC_MENU: why a quest can't go on, a GameConfig::TaskMenuType.
struct TaskMenu {
    int taskBid = 0, menuType = 0;
};

// Whether the role may not enter a map yet, and how often it has done a daily activity today.
namespace Hooks {
inline Hook<bool(int mapId)> isMapLock{false};  // by MapController
inline Hook<int(int activity)> dailyCount{0};  // by DailyController
}

class TaskLogic final : public Ctrl<TaskLogic>, public ChapterQuests {
public:
    TaskLogic() { provide(); }

    // --- Rules
    static const TaskRow::Condition* checkTaskCondition(const TaskRow& row);  // the first one that is not met; nothing: it can be accepted
    static bool checkUnAccept(const TaskRecord& task);  // accepted, or could be now
    static bool canUseFlyShoes(const TaskRecord& task);  // the flying shortcut is offered
    static bool checkCreateTalk(const TaskRecord* task);  // false: it has opened the quick-use window instead of a talk
    static const TaskRecord* checkCanEnter(const std::vector<const TaskRecord*>& tasks);  // the one that wants a dungeon

    // --- Automatic running: TaskLogic.cpp
    struct GuideOptions {
        bool useFlyShoes = false;
        bool showList = false;  // from the tracker: EVENT_MAINTASK_ACC_MENU may tell what is missing
        int targetId = 0;  // of several monsters that one
    };
    void autoGuide(int taskBid, const GuideOptions& options);
    void autoGuide(int taskBid) { autoGuide(taskBid, {}); }
    void resumeTask(int chapterType, int index) override;  // the show of a new chapter has ended
    void setLastRunTaskBid(int taskBid) { lastRunTaskBid_ = taskBid; }
    void removeCheckAttackTimer() { TimerTool::remove(checkAttack_); }  // it looks out for the quest's monster on the way
    static void createQuickUse(const TaskRow& row);
    static void fire(const TaskRecord& task);  // an action that takes its time
    static std::vector<const BagItem*> getCommitItems(const TaskRow& row);  // those in the bag that a CommitItem quest takes

    // --- Texts: TaskTexts.cpp
    // The name as rich text, and the label of its type.
    struct Name {
        std::string text;
        Color color;
        std::string type;
    };
    static Name getTaskNameElement(const TaskRecord& task);
    static std::string getTaskDesc(const TaskRecord& task);  // rich text: what is to be done, and how far it has come
    static std::string taskProgressNum(const TaskRecord& task);
    static std::string getTypeStrMap(int type);
    static std::string getTaskLev(int lev);
    static bool setJump(const TaskRecord& task);  // the tracker scrolls to it after a change

    // --- Talks
    // With whom; there may be nothing to say.
    struct Talk {
        const std::vector<TaskTalk>* lines;
        int npcBid;
    };
    static Talk getTalkContent(const TaskRecord& task);
    static std::vector<const TaskRecord*> getTasksByNpcBid(int npcBid);
    static std::vector<const TaskRecord*> getTasksByType(int type, std::optional<int> status = {});
    static const TaskRecord* getSelectNpcTask(std::vector<const TaskRecord*> tasks);  // what the NPC talks about
    static bool checkIsTalk(const TaskRecord& task);
    static bool checkIsOpenUi(int npcBid);  // true: the only window of that NPC is open now

    // A line's content, read as data. For a list of quests msg::s10613 tells how far they are.
    // t: a title of its own.
    struct NpcTask {
        int id = 0;
        std::string t;
        std::optional<int> status;
    };
    struct Content {
        std::string text;  // for this role and this quest
        std::vector<NpcTask> list;
    };
    static Content parseContent(const std::string& content, const TaskRecord* task);
    struct Answer {
        std::string text;
        int id;
    };
    static std::vector<Answer> getAnswerList(int taskBid);  // of a quest that asks something
    static const std::string& getAnswerTalk(int answerId);
    struct NpcLine {
        std::string text;
        Color color;
    };
    static NpcLine getNpcContent(const NpcTask& entry);

    // --- What quests show and hide on the maps, by bid. Who is in both shows.
    struct Display {
        std::set<int> shown, hidden;
        int of(int bid) const { return shown.contains(bid) ? 1 : hidden.contains(bid) ? -1 : 0; }
    };
    static Display getDisplayNpc();
    static Display getDisplayElem();
    static bool checkNpcDisplayByNpcBid(int npcBid) { return !getDisplayNpc().hidden.contains(npcBid); }

private:
    void runGoal(const TaskRecord& task, const GuideOptions& options);
    static void openGoal(const TaskRow& row);  // of a quest that is done in a window
    void lookOut(int taskBid, int monsterBid);

    int lastRunTaskBid_ = 0;
    Timer checkAttack_;
};
