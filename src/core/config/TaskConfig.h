// The quests: what they are, what they ask for and what they give.
#pragma once

#include <string>
#include <vector>

#include "core/item/Reward.h"

struct TaskTalk {  // a line of a talk
    std::string content;  // TaskLogic::parseContent reads it
    int emoji = 0, lastTime = 0, type = 0;  // the expression that the role shows (type 2), and for how many milliseconds
};

struct TaskRow {
    TaskRow() = default;
    explicit TaskRow(const Value& row);
    int bid = 0, type = 0;  // a GameConfig::TaskType
    std::string name;
    int lev = 0;  // needed to accept it
    bool showLev = false;  // before the name
    struct {
        std::string s, sn, sh, st;
    } desc;  // while it runs, can't be accepted yet, can be, is finished; each may be empty
    std::string detailDesc;
    int acceptNpc = 0, progressNpc = 0, commitNpc = 0;
    std::vector<TaskTalk> acceptTalk, progressTalk, commitTalk;  // empty: no talk

    int progressCode = 0;  // a GameConfig::TaskContentType
    int progressTarget = 0, progTargetNum = 1;
    std::vector<int> progressEx;
    int ex(size_t position) const { return position >= 1 && position <= progressEx.size() ? progressEx[position - 1] : 0; }  // from 1
    int descExtArg = 0;  // whose name the goal line tells
    // type: a GameConfig::TaskCondType.
    struct Condition {
        int type, chapterType, index;
    };
    std::vector<Condition> condition;

    int not_goto_commit = 0, autoCommit = 0,
        is_goto_accept = 0;  // 2: handed in from afar; 1: by the server; 1: the role goes there by itself
    bool isDouble = false;  // gold doubles the reward
    int autoShow = 0;  // seconds until the talk goes on by itself; 0: never
    std::string acceptSound, commitSound, doneSound;
    int taskBianhao = 0;  // of a main quest: how far the story is. Features and maps wait for it.
    // type: a currency's code.
    struct Asset {
        int type;
        int64_t count;
    };
    std::vector<Asset> assets;
    std::vector<Reward> items;  // for all careers
};

struct TaskCodeRow {  // what a progress code means
    TaskCodeRow() = default;
    explicit TaskCodeRow(const Value& row);
    int codeClass = 0;  // a GameConfig::TaskCodeClass
    int descType = 0;  // its goal line in the misc table's `show`
    bool showFly = false;
    int uiMap = 0, arg = 0, arg2 = 0;  // the window to open, and its tabs
};

class TaskConfig {
public:
    static const TaskRow* getTaskByBid(int bid);  // nothing for an unknown one
    static const TaskCodeRow* getTaskCode(int code);
    static int getCodeClass(int code);  // None for a code without a row
    static const Value& getExTaskData();  // the table taskMisc
    static int getMaxNumByTaskType(int type, int vip);  // a day's bounty or guild quests with that VIP level; 0 for other types
    static std::vector<Reward> getTaskReward(const TaskRow& row);  // for the role's career, currencies as their items
    static bool checkCanOpenNpc(int uiId);  // an NPC's window
};
