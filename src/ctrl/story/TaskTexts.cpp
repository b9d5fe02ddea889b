// What TaskLogic tells of the quests: names and goals, talks, and what shows on the maps.
#include <algorithm>

#include "core/config/ChapterConfig.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/story/TaskLogic.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"

using namespace GameConfig;

namespace {

constexpr int kPeakLev = 370;  // levels above it count anew

int roleLev() { return RoleController::getInstance().roleBaseVo.lev; }
std::string text(int number) { return Language::get("taskchapter", number); }

template <class Row> std::string nameOf(int bid) {
    // A missing row or an empty name gives the number as text, so a goal is never left with a gap.
    const Row* row = ObjectsConfig::getConfigByBid<Row>(bid);
    return row && !row->name.empty() ? row->name : std::to_string(bid);
}

// Of what a goal names, by the kind that its template gives.
std::string nameOf(std::string_view kind, int bid) {
    if (kind == "mon") return nameOf<MonsterRow>(bid);
    if (kind == "elem") return nameOf<ElemRow>(bid);
    if (kind == "npc") return nameOf<NpcRow>(bid);
    // The item table is asked for this kind alone. An unknown item, like an unknown kind, runs
    // through to the last line and comes out as its number.
    const ItemInfoVo* item = kind == "item" ? ItemConfig::getItemByBid(bid) : nullptr;
    if (item) return item->name;
    if (kind == "dungeon") return DungConfig::getDataByBid(bid)["name"].text(std::to_string(bid));
    return kind == "mapConf" ? MapConfig::getMapById(bid)["name"].text(std::to_string(bid)) : std::to_string(bid);
}

// A goal's template with its name; "" where there is none.
std::string goal(int key, const std::string& name) { return fill(TaskConfig::getExTaskData()["show"][key].at(0).text(), name); }

std::string unacceptable(const TaskRow& row) {
    // Level is looked at before chapters, as in autoGuide, so tracker and menu give the same
    // reason. A text on the row goes before the general template.
    if (row.lev > roleLev()) return row.desc.sn.empty() ? goal(TaskTextKey::RoleLevel, TaskLogic::getTaskLev(row.lev)) : row.desc.sn;
    const TaskRow::Condition* missing = TaskLogic::checkTaskCondition(row);
    // An empty result means that nothing is missing; getTaskDesc relies on this to go on to its
    // normal text.
    if (!missing) return "";
    if (!row.desc.sn.empty()) return row.desc.sn;
    return goal(TaskTextKey::Chapter,
        ChapterConfig::getChapterInfoByIndex(missing->chapterType, missing->index)["titleTask"].text(std::to_string(missing->index)));
}

// A talk line's record, whose first capital letter is a key's. Nothing for a line that is plain text.
Value recordOf(const std::string& content, char key) {
    // The key must stand at place 0, or at 1 after an opening brace or the like. A key that isn't
    // found gives npos, which is greater than 1 and so counts as plain text. A sentence may begin
    // with that letter by chance, so callers still test for the key in the result.
    const size_t at = content.find(key);
    return at > 1 ? Value() : Value::parseLiteral("{" + content + "}");
}

TaskLogic::Display displayOf(const char* table, const char* shown, const char* hidden) {
    TaskLogic::Display display;
    // The sets are gathered over the whole quest list, so one quest may show what another hides.
    // Both entries are kept, and Display::of settles it.
    for (const TaskRecord* task : TaskController::getInstance().getTaskList()) {
        const auto& states = GetConfig(table)[task->bid]["list"].items();
        // A quest has one entry per status in the table; the one for its present status counts.
        // Without such an entry it changes nothing on the map.
        const auto state = std::ranges::find(states, task->status, [](const Value& one) { return one["taskStatus"].toInt(); });
        if (state == states.end()) continue;
        for (const Value& bid : (*state)[shown].items()) display.shown.insert(bid.toInt());
        for (const Value& bid : (*state)[hidden].items()) display.hidden.insert(bid.toInt());
    }
    return display;
}

}  // namespace

// --- Names and goals

std::string TaskLogic::getTypeStrMap(int type) {
    // Parsed at the first call and kept from then on, so later calls cost no parsing.
    static const Value labels = Value::parseLiteral(text(15));
    // A type without a label borrows that of Other; if that is missing too, the number is shown.
    const Value& label = labels[type] ? labels[type] : labels[TaskType::Other];
    return label ? label.text() : std::to_string(type);
}

// Level 370 itself is still shown as it is; 375 becomes 5 in the wording for peak levels.
std::string TaskLogic::getTaskLev(int lev) { return lev > kPeakLev ? fill(text(62), lev % kPeakLev) : std::to_string(lev); }

TaskLogic::Name TaskLogic::getTaskNameElement(const TaskRecord& task) {
    const TaskRow& row = task.row();
    // Finished quests are green whatever their type, so they stand out in a list.
    const Color color = task.status == TaskState::Finish ? GREEN : taskColList(row.type);
    std::string name = row.name;
    // The same split as in getTaskLev, with other wordings: 375 is put in front of the name as 5,
    // and 370 as 370.
    if (row.showLev) name = (row.lev > kPeakLev ? fill(text(61), row.lev % kPeakLev) : fill(text(36), row.lev)) + name;
    // The limit depends on type and VIP level. A limit of 0 means no count; otherwise 3 accepted
    // of 20 adds （3/20）.
    if (const int most = TaskConfig::getMaxNumByTaskType(row.type, VipController::getInstance().getRoleVipLev()))
        name += fmt::format("（{}/{}）", task.accept_num, most);
    return {fmt::format("<font color='{}'>{}</font>", colorToString(color), name), color, getTypeStrMap(row.type)};
}

std::string TaskLogic::taskProgressNum(const TaskRecord& task) {
    const TaskRow& row = task.row();
    if (task.status != TaskState::Running || row.type == TaskType::Special) return "";
    const int kind = TaskConfig::getCodeClass(row.progressCode);
    // A goal of one is normally shown without a count, but slaying and collecting show 0/1 even
    // then.
    const bool counts = row.progTargetNum > 1 || kind == TaskCodeClass::Monster || kind == TaskCodeClass::Elem;
    return counts ? fmt::format("{}/{}", task.curr_value, row.progTargetNum) : "";
}

std::string TaskLogic::getTaskDesc(const TaskRecord& task) {
    const TaskRow& row = task.row();
    const std::string count = taskProgressNum(task);
    // The count goes behind the text with a space, as in "text 3/10"; an empty count leaves no
    // trailing space.
    const auto counted = [&count](const std::string& desc) { return count.empty() ? desc : desc + " " + count; };
    if (task.status == TaskState::Running) {
        if (!row.desc.s.empty()) return counted(row.desc.s);
        const TaskCodeRow* code = TaskConfig::getTaskCode(row.progressCode);
        // An unknown code falls back to key 0 of the templates.
        const int key = code ? code->descType : 0;
        // A template has two parts: the sentence comes first, and the second tells in which table
        // the name is to be looked up.
        return counted(goal(key, nameOf(TaskConfig::getExTaskData()["show"][key].at(1).text(), row.descExtArg)));
    }
    const bool isOpen = task.status == TaskState::UnAccept;
    // What is missing goes before the normal text: as long as the quest can't be accepted, the
    // player reads why.
    if (isOpen)
        if (const std::string missing = unacceptable(row); !missing.empty()) return missing;
    // Here any status but UnAccept counts as ready to hand in, because the running quests have
    // returned above.
    const std::string& own = isOpen ? row.desc.sh : row.desc.st;
    return own.empty() ? goal(TaskTextKey::NpcTalk, nameOf<NpcRow>(isOpen ? row.acceptNpc : row.commitNpc)) : own;
}

// True as well for quests not yet accepted. A running one has to reach its target: 5 of 5 is true,
// 4 of 5 is false.
bool TaskLogic::setJump(const TaskRecord& task) { return task.status != TaskState::Running || task.curr_value >= task.row().progTargetNum; }

// --- Talks

TaskLogic::Talk TaskLogic::getTalkContent(const TaskRecord& task) {
    const TaskRow& row = task.row();
    // The lines are pointed to and not copied, so the result is good for as long as the quest's
    // row is.
    if (task.status == TaskState::UnAccept) return {&row.acceptTalk, row.acceptNpc};
    return task.status == TaskState::Running ? Talk{&row.progressTalk, row.progressNpc} : Talk{&row.commitTalk, row.commitNpc};
}

std::vector<const TaskRecord*> TaskLogic::getTasksByNpcBid(int npcBid) {
    auto tasks = TaskController::getInstance().getTaskList();
    // Whose quest it is changes with its status: one NPC may give it and another take it back, so
    // this list is to be asked for anew after a change.
    std::erase_if(tasks, [npcBid](const TaskRecord* task) { return getTalkContent(*task).npcBid != npcBid; });
    return tasks;
}

std::vector<const TaskRecord*> TaskLogic::getTasksByType(int type, std::optional<int> status) {
    auto tasks = TaskController::getInstance().getTaskDataByTaskType(type);
    // Without a status nothing is erased, and the whole type is returned.
    std::erase_if(tasks, [status](const TaskRecord* task) { return status && task->status != *status; });
    return tasks;
}

const TaskRecord* TaskLogic::getSelectNpcTask(std::vector<const TaskRecord*> tasks) {
    // Finished quests come first, then those to be accepted, then the rest; within a group the
    // lower type number leads. A finished quest of type 3 thus goes before an unaccepted one of
    // type 1. Ties keep the order given, and the list is a copy, so the caller's stays as it was.
    std::ranges::stable_sort(tasks, {}, [](const TaskRecord* task) {
        return std::pair(task->status == TaskState::Finish ? 0 : task->status == TaskState::UnAccept ? 1 : 2, task->row().type);
    });
    for (const TaskRecord* task : tasks) {
        // The best-placed quest may still be out of reach, so the search goes on to the next and
        // logs why this one was passed over.
        if (checkUnAccept(*task)) return task;
        const bool isLow = task->row().lev > roleLev();
        Logger::debug(isLow ? "任务接取等级不够 bid:" : "任务接取条件不满足 bid:", task->bid, task->row().lev, roleLev());
    }
    return nullptr;
}

bool TaskLogic::checkIsTalk(const TaskRecord& task) { return task.status != TaskState::Running; }

bool TaskLogic::checkIsOpenUi(int npcBid) {
    constexpr int kWindow = 1;
    const NpcRow* npc = ObjectsConfig::getConfigByBid<NpcRow>(npcBid);
    // The count is tested before the first button is read, so an NPC without buttons is turned
    // down and not read past its end. With two buttons or more there is a choice to make, and no
    // window opens by itself.
    if (!npc || !npc->isFun || npc->buttons.size() != 1 || npc->buttons[0].type != kWindow ||
        !TaskConfig::checkCanOpenNpc(npc->buttons[0].ext))
        return false;
    UIManager::loadUILayer(npc->buttons[0].ext);
    return true;
}

TaskLogic::Content TaskLogic::parseContent(const std::string& content, const TaskRecord* task) {
    // Each form is tried in turn, and the first whose key is really there decides. This one has a
    // wording for either sex, where any value but 0 takes M.
    if (const Value own = recordOf(content, 'M'); own["M"])
        return {own[RoleController::getInstance().roleBaseVo.sex ? "M" : "F"].text(), {}};
    if (const Value own = recordOf(content, 'T'); own["T"]) {
        Content list;
        // The status is left unset here; the caller has to fill it in before getNpcContent can say
        // how far a quest is.
        const auto add = [&list](const Value& entry) { list.list.push_back({entry["id"].toInt(), entry["t"].text(), {}}); };
        // The list may hold plain items as well as entries under a key, so both are walked, and
        // the plain ones come first.
        for (const Value& entry : own["T"].items()) add(entry);
        for (const auto& [place, entry] : own["T"].entries()) add(entry);
        return list;
    }
    // The record sits one level deeper here, as the first item, because the content brings braces
    // of its own. A1 needs a quest whose first extra value isn't 0; no quest or no values gives
    // A0.
    if (const Value own = recordOf(content, 'A'); own[1]["A0"])
        return {own[1][task && !task->ex.empty() && task->ex[0] ? "A1" : "A0"].text(), {}};
    return {content, {}};
}

std::vector<TaskLogic::Answer> TaskLogic::getAnswerList(int taskBid) {
    std::vector<Answer> answers;
    const TaskRow* row = TaskConfig::getTaskByBid(taskBid);
    // The answers begin at the third entry of progressEx, counted from 1. An unknown quest ends
    // the loop before its row is read, and numbers that the answer table lacks are skipped.
    for (size_t at = 3; row && at <= row->progressEx.size(); ++at)
        if (const Value& answer = GetConfig("taskAnswer")[row->ex(at)]) answers.push_back({answer["text"].text(), row->ex(at)});
    return answers;
}

const std::string& TaskLogic::getAnswerTalk(int answerId) { return GetConfig("taskAnswer")[answerId]["talk"].text(); }

TaskLogic::NpcLine TaskLogic::getNpcContent(const NpcTask& entry) {
    const TaskRow* row = TaskConfig::getTaskByBid(entry.id);
    // No status gives no note. A running quest is noted as in progress if the entry has no title
    // of its own; with one it gets the last note, as do the quests still to be accepted.
    const char* state = !entry.status                            ? ""
        : *entry.status == TaskState::Finish                     ? "(已完成)"
        : *entry.status == TaskState::Running && entry.t.empty() ? "(进行中)"
                                                                 : "(可领取)";
    const int type = row ? row->type : TaskType::Other;
    // A title of the entry's own goes before the quest's name. An unknown quest without a title is
    // left with the label of Other and its note.
    return {getTypeStrMap(type) + (entry.t.empty() && row ? row->name : entry.t) + state, type == TaskType::Main ? YEYYLOW : BLUE};
}

// --- What shows on the maps

TaskLogic::Display TaskLogic::getDisplayNpc() { return displayOf("npcShow", "showNpcs", "hiddenNpcs"); }
TaskLogic::Display TaskLogic::getDisplayElem() { return displayOf("elemShow", "showElems", "hiddenElems"); }
