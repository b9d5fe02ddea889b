// The rules of quests, and automatic running. The texts are in TaskTexts.cpp.
#include "ctrl/story/TaskLogic.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"

using namespace GameConfig;

namespace {

constexpr int kQuickUse = 9, kTreasureMap = 89, kTargetWindow = 93, kChapter = 313, kCommitItem = 365, kFeatureShow = 455;  // windows
constexpr int kFromAfar = 2, kByServer = 1;  // TaskRow::not_goto_commit and autoCommit
// A code row with this arg opens no window even where it names one: openGoal turns back before
// looking at uiMap any further.
constexpr int kNothing = 999;  // TaskCodeRow::arg
constexpr int kTreasureMapItem = 505;  // an item type
constexpr double kLook = 0.5;  // seconds
constexpr int kActionTime = 3;
constexpr float kFarthest = 99999;  // pixels
constexpr const char* kAllLocked = "任务怪物所在的地图尚未开启";
enum Text { kOtherRealm = 18, kNoTreasureMap = 19, kBusy = 20 };  // of the section "taskchapter"

int roleLev() { return RoleController::getInstance().roleBaseVo.lev; }

// Flying is allowed for every walk started here, while isTaskFly follows the caller's options. The
// goal comes by value because it is changed and then moved on.
void start(Pathfinding::Goal goal, const TaskLogic::GuideOptions& options) {
    goal.canFly = true;
    goal.isTaskFly = options.useFlyShoes;
    Pathfinding::getInstance().start(std::move(goal));
}

// Who reaches an NPC talks with it, whatever `arrived` does.
void goTo(int type, int bid, const TaskLogic::GuideOptions& options, std::function<void()> arrived = {}) {
    // The map is looked up from the object itself, so callers give just its kind and number. An
    // empty `arrived` is fine for walks that need no step of their own at the end.
    start({.mapId = SceneController::getInstance().getSceneObjMapId(type, bid), .type = type, .bid = bid, .callBack = std::move(arrived)},
        options);
}

// Nothing for a quest that is gone or finished meanwhile.
const TaskRecord* runningTask(int taskBid) {
    // A walk can take long, so its callbacks keep the quest's number instead of a pointer to the
    // record, and ask for the record again here when they fire.
    const TaskRecord* task = TaskController::getInstance().getTaskDataByBid(taskBid);
    return task && task->status == TaskState::Running ? task : nullptr;
}

// The rest is automatic battle's: to slay or collect as many as are missing.
void work(int taskBid, int hangUpType, int targetBid) {
    // The amount is what is still missing at this moment, not the whole goal: with a target of 10
    // and 4 already counted, automatic battle is given 6.
    if (const TaskRecord* task = runningTask(taskBid))
        HangUpController::getInstance().startHangUp(
            hangUpType, HangUpController::Task{targetBid, task->row().progTargetNum - task->curr_value, taskBid});
}

// At the place that a quest names. Many want no more than that, and the server sees it.
void workThere(int taskBid) {
    // Looked up on arrival and not at the start of the walk. The cases that break out of the
    // switch go on to drop the selected quest; the default returns first and leaves it selected.
    const TaskRecord* task = runningTask(taskBid);
    if (!task) return;
    switch (const TaskRow& row = task->row(); row.progressCode) {
        case TaskContentType::Fire:
        case TaskContentType::CollectTime: TaskLogic::fire(*task); break;
        case TaskContentType::VirtualItem: TaskLogic::createQuickUse(row); break;
        case TaskContentType::MoveAndUseItem:
            // The same arguments as in createQuickUse, but with a count of one and the code
            // UseItem in place of the quest's own MoveAndUseItem.
            UIManager::loadUILayer(kQuickUse, row.progressTarget, 1, TaskContentType::UseItem, taskBid);
            break;
        default: return;
    }
    TaskController::getInstance().clearSelectTask();
}

// One of those that a quest of many monsters names, on a map that is open. 0: there is none.
int drawMonster(const TaskRow& row) {
    // The candidates begin at the third entry of progressEx, counted from 1. With five entries the
    // third, fourth and fifth are tried; with two or fewer the loop doesn't run and the result is
    // 0.
    std::vector<int> open;
    for (size_t at = 3; at <= row.progressEx.size(); ++at)
        if (!Hooks::isMapLock(SceneController::getInstance().getSceneObjMapId(ObjectType::MONSTER, row.ex(at)))) open.push_back(row.ex(at));
    // The draw counts from 1, hence the step back: with three open monsters 1 to 3 becomes 0 to 2.
    // The empty case is settled first, so nothing is drawn from an empty list.
    return open.empty() ? 0 : open[static_cast<size_t>(Random::index(static_cast<int>(open.size()))) - 1];
}

}  // namespace

// --- Rules

const TaskRow::Condition* TaskLogic::checkTaskCondition(const TaskRow& row) {
    // Conditions of another type than Chapter are passed over as if met. The order in the row
    // decides which one is reported, and the result points into that row, so it must not outlive
    // it.
    const auto open = std::ranges::find_if(row.condition, [](const TaskRow::Condition& one) {
        return one.type == TaskCondType::Chapter && !ChapterController::getInstance().isObtainChapter(one.chapterType, one.index);
    });
    return open == row.condition.end() ? nullptr : &*open;
}

bool TaskLogic::checkUnAccept(const TaskRecord& task) {
    // The level may be equal: a quest of level 50 is open to a role of level 50. Any status but
    // UnAccept passes without a look at level or conditions.
    return task.status != TaskState::UnAccept || (task.row().lev <= roleLev() && !checkTaskCondition(task.row()));
}

bool TaskLogic::canUseFlyShoes(const TaskRecord& task) {
    const TaskRow& row = task.row();
    // The higher of two limits counts: if the quest wants level 30 and flyLv is 50, a role of
    // level 40 is refused.
    if (roleLev() < std::max(row.lev, TaskConfig::getExTaskData()["flyLv"].toInt())) return false;
    // For this type the answer rests on the status alone, and turns to false once the quest is
    // accepted.
    if (row.type == TaskType::book) return task.status == TaskState::UnAccept;
    // Types other than these three need nothing beyond the level. The checks below are for Main,
    // Career and Other.
    if (row.type != TaskType::Main && row.type != TaskType::Career && row.type != TaskType::Other) return true;
    // When it isn't running, a finished quest may fly to be handed in, and one not yet accepted
    // may do so once its chapter conditions are met.
    if (task.status != TaskState::Running) return task.status == TaskState::Finish || !checkTaskCondition(row);
    // For a running quest the table of codes decides. A code that is missing there is logged and
    // gives no shortcut.
    const TaskCodeRow* code = TaskConfig::getTaskCode(row.progressCode);
    if (!code) Logger::error(fmt::format("任务:{}目标配置错误:{}", row.bid, row.progressCode));
    return code && code->showFly;
}

bool TaskLogic::checkCreateTalk(const TaskRecord* task) {
    // No quest at all also counts as a reason to talk, so callers may pass null.
    if (!task || task->status != TaskState::Running) return true;
    const int code = task->row().progressCode;
    // These three codes are served by the quick-use window. Asking the question opens it, so this
    // is no mere test and should be called once per tap.
    if (code != TaskContentType::UseItem && code != TaskContentType::EquipItem && code != TaskContentType::VirtualItem) return true;
    createQuickUse(task->row());
    return false;
}

const TaskRecord* TaskLogic::checkCanEnter(const std::vector<const TaskRecord*>& tasks) {
    // The first match in the caller's order wins, so that order is the priority. Monster counts
    // here too, beside the two dungeon codes. The entries are read without a check and must not be
    // null.
    const auto found = std::ranges::find_if(tasks, [](const TaskRecord* task) {
        const int code = task->row().progressCode;
        return task->status == TaskState::Running &&
            (code == TaskContentType::FinDung || code == TaskContentType::EnterDung || code == TaskContentType::Monster);
    });
    return found == tasks.end() ? nullptr : *found;
}

// --- Automatic running

void TaskLogic::autoGuide(int taskBid, const GuideOptions& options) {
    auto& store = TaskController::getInstance();
    const TaskRecord* task = store.getTaskDataByBid(taskBid);
    if (!task) return;
    // Tested before lastRunTaskBid_ is overwritten below; afterwards the two numbers would be
    // equal for any quest, and a collect bar of another one would block this call too.
    if (taskBid == lastRunTaskBid_ && GetRole() && GetRole()->hasCollectBar()) return;  // it would begin anew
    lastRunTaskBid_ = taskBid;
    removeCheckAttackTimer();  // the hunt for another quest ends here
    // Nothing starts while a show is on. The number has been stored by now, so resumeTask can take
    // this quest up again when the show has ended.
    if (ChapterController::getInstance().playChapterSkilling || UIManager::getRunningUILayer(UiMap(kFeatureShow))) return;

    const TaskRow& row = task->row();
    const bool isMain = row.type == TaskType::Main;
    // Silent unless the call came with showList, so a run that goes on by itself doesn't bring up
    // menus.
    const auto tellWhy = [&](int menu) {
        if (options.showList) EventManager::dispatch(EVENT_MAINTASK_ACC_MENU, TaskMenu{taskBid, menu});
    };
    // Level comes before chapters: a quest that lacks both is reported for its level. Types other
    // than Main stop here without a word.
    if (row.lev > roleLev()) {
        if (isMain) tellWhy(TaskMenuType::Level);
        return;
    }
    // Main and Career have different menus for a missing chapter; the remaining types just stop.
    if (task->status == TaskState::UnAccept && checkTaskCondition(row)) {
        if (isMain || row.type == TaskType::Career) tellWhy(isMain ? TaskMenuType::Chapter : TaskMenuType::NotGetChapter);
        return;
    }
    // Set after the refusals, so a quest that can't go on never becomes the selected one, and
    // before the walk, whose callbacks may clear it again.
    store.selectTask = taskBid;
    if (task->status == TaskState::Running) return runGoal(*task, options);
    if (task->status == TaskState::UnAccept) return goTo(ObjectType::NPC, row.acceptNpc, options);
    // From here on the quest is neither running nor unaccepted, so it is to be handed in: from
    // where the role stands, at its NPC, or, with autoCommit by the server, without any step here.
    if (row.not_goto_commit == kFromAfar) return store.c10611(taskBid);
    if (row.autoCommit != kByServer) goTo(ObjectType::NPC, row.commitNpc, options);
}

void TaskLogic::runGoal(const TaskRecord& task, const GuideOptions& options) {
    const TaskRow& row = task.row();
    const int bid = row.bid;
    const auto forget = [] { TaskController::getInstance().clearSelectTask(); };
    switch (TaskConfig::getCodeClass(row.progressCode)) {
        // This walk has no step for the arrival, because the timer of lookOut begins the fight as
        // soon as a fitting monster is found, often before the end of the way.
        case TaskCodeClass::Monster: goTo(ObjectType::MONSTER, row.progressTarget, options); return lookOut(bid, row.progressTarget);
        case TaskCodeClass::randomMonster: {
            // A monster picked by the caller goes before the draw, and isn't tested for a locked
            // map as the drawn ones are.
            const int target = options.targetId ? options.targetId : drawMonster(row);
            if (!target) return Message::showMsg(kAllLocked);
            // A map number of 0 means that the monster was found on no map. That is logged, and
            // the role stays where it is.
            if (!SceneController::getInstance().getSceneObjMapId(ObjectType::MONSTER, target))
                return Logger::error(fmt::format("找不到任务怪:{} 任务id:{}", target, bid));
            // The capture is by value, since the callback runs long after this call and its locals
            // are gone.
            return goTo(ObjectType::MONSTER, target, options, [=] { work(bid, HangUpType::TaskMonster, target); });
        }
        case TaskCodeClass::Npc: return goTo(ObjectType::NPC, row.ex(1), options, forget);
        case TaskCodeClass::Elem:
            // The number is copied into the callback, so the row isn't needed any more when the
            // role arrives.
            return goTo(ObjectType::ELEM, row.ex(1), options, [bid, elem = row.ex(1)] { work(bid, HangUpType::TaskCollect, elem); });
        case TaskCodeClass::Map:
            // On the right map already there is nothing to do, and the quest stays selected.
            if (row.ex(1) != SceneController::getInstance().sceneBid) start({.mapId = row.ex(1)}, options);
            return;
        case TaskCodeClass::Coordinate:
            // Map, x and y are the first, third and fourth entries of progressEx; the second isn't
            // read here. What to do at the spot is chosen by workThere on arrival.
            return start({.mapId = row.ex(1), .x = row.ex(3), .y = row.ex(4), .callBack = [bid] { workThere(bid); }}, options);
        case TaskCodeClass::Dungeon:
            // With an NPC the role walks there and the selection ends on arrival. Without one the
            // talk opens on the spot, given the quest's number and zeros for the rest.
            if (row.progressNpc) return goTo(ObjectType::NPC, row.progressNpc, options, forget);
            if (auto* talks = NpcTalk::get()) talks->createNpcTalk(0, 0, bid);
            return;
        default: return openGoal(row);
    }
}

void TaskLogic::openGoal(const TaskRow& row) {
    auto& store = TaskController::getInstance();
    auto& bag = RoleBagController::getInstance();
    switch (row.progressCode) {
        case TaskContentType::UseItem:
        case TaskContentType::EquipItem:
            // The selection ends even if the item isn't in the bag, in which case no window opens.
            store.clearSelectTask();
            if (bag.getBagItemNumByBid(row.progressTarget)) createQuickUse(row);
            return;
        case TaskContentType::AcceptTask: UIManager::loadUILayer(row.ex(1), row.ex(2)); return;
        case TaskContentType::KillRealmMon: return Message::showMsg(Language::get("taskchapter", kOtherRealm));
        case TaskContentType::EnterDung:
            if (auto* dungeons = DungeonService::get()) dungeons->c11100(row.progressTarget, row.ex(1));
            return;
        case TaskContentType::Openui: UIManager::loadUILayer(row.ex(1), Tag{row.ex(2), row.ex(3)}); return;
        case TaskContentType::OpenChapter: UIManager::loadUILayer(kChapter, row.ex(1), row.ex(2)); return;
        case TaskContentType::CommitItem:
            // With nothing fitting to hand in, the tracker's menu is asked for instead of an empty
            // window. This event goes out whether or not showList was set.
            if (getCommitItems(row).empty()) EventManager::dispatch(EVENT_MAINTASK_ACC_MENU, TaskMenu{row.bid, TaskMenuType::CommitItem});
            else UIManager::loadUILayer(kCommitItem, row.bid);
            return;
        default: break;
    }

    // Another code names its window in the table.
    const TaskCodeRow* code = TaskConfig::getTaskCode(row.progressCode);
    // A row must name a window and have an arg other than 999; otherwise the tap does nothing and
    // the selection stays.
    if (!code || !code->uiMap || code->arg == kNothing) return;
    if (code->uiMap == kTreasureMap) {
        // Treasure maps are used straight from the bag: the first one found is sent off by its id.
        // This branch returns before the selection is cleared and before guides are asked.
        const auto maps = bag.getBagByType(kTreasureMapItem);
        if (maps.empty()) Message::showMsg(Language::get("taskchapter", kNoTreasureMap));
        else bag.c10510(BagCode::Bag, maps.front()->id);
        return;
    }
    // The windows differ in what they take: the quick-use window gets item and count, the target
    // window the bare target, and the others a tag made of arg and arg2.
    if (code->uiMap == kQuickUse) createQuickUse(row);
    else if (code->uiMap == kTargetWindow) UIManager::loadUILayer(code->uiMap, row.progressTarget, row.progressEx);
    else UIManager::loadUILayer(code->uiMap, Tag{code->arg, code->arg2}, row.progressEx);
    store.clearSelectTask();
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GuideTriggerType::TaskOpenUI, row.bid, code->uiMap);
}

// On the way to a quest's monster the first one in sight will do, wherever it stands.
void TaskLogic::lookOut(int taskBid, int monsterBid) {
    // A look every half second until a monster is found or removeCheckAttackTimer is called. The
    // callback takes the two numbers by value and uses this object's timer, so the object has to
    // outlive it.
    checkAttack_ = every(kLook, [this, taskBid, monsterBid](double) {
        const Role* role = GetRole();
        // Without a role or a map, or in the middle of a jump, this look is skipped; the timer
        // stays and tries again at the next beat.
        if (!role || !GetMap() || role->isDoingJump()) return;
        // The limit is so large that distance hardly excludes anything; it serves to choose the
        // nearest. Dead monsters and those whose info is missing are left out.
        Monster* monster = nearest(EntityManager::getInstance().getMonsters(), role->position(), kFarthest,
            [monsterBid](const Monster& one) { return one.getInfo() && one.getInfo()->bid == monsterBid && !one.isDead(); });
        if (!monster) return;
        GetMap()->showSelected(monster);
        HangUpController::getInstance().castCommonUse();
        // This checks again that the quest is running. If it isn't, no hunt begins, but the timer
        // still ends below, so one sighting closes the watch.
        work(taskBid, HangUpType::TaskMonster, monsterBid);
        removeCheckAttackTimer();
    });
}

void TaskLogic::resumeTask(int chapterType, int index) {
    constexpr std::pair kFirstSkill{2, 2000};  // the chapter that every role begins with
    const TaskRow* main = TaskController::getInstance().getCurMainTaskConfig();
    // True if the current main quest was held up by just this chapter. Without a main quest it is
    // false, and `main` isn't touched.
    const bool waits = main && std::ranges::any_of(main->condition, [&](const TaskRow::Condition& one) {
        return one.type == TaskCondType::Chapter && one.chapterType == chapterType && one.index == index;
    });
    // The chapter that was waited for, or the first one, sends the role on with the main quest.
    // Otherwise a main-line chapter, or type 0, resumes the last quest that was run; chapters of
    // other types start nothing.
    if (waits || std::pair(chapterType, index) == kFirstSkill) autoGuide(main ? main->bid : 0);
    else if (!chapterType || chapterType == ChapterType::MainLine) autoGuide(lastRunTaskBid_);
}

void TaskLogic::createQuickUse(const TaskRow& row) {
    // Item, count, code and quest number, in the order in which the window takes them.
    // MoveAndUseItem builds the same list by hand in workThere.
    UIManager::loadUILayer(kQuickUse, row.progressTarget, row.progTargetNum, row.progressCode, row.bid);
}

void TaskLogic::fire(const TaskRecord& task) {
    Role* role = GetRole();
    if (!role) return;
    // For most codes progressTarget is a time in seconds: 5 gives 5000 ms below. For VirtualItem
    // it isn't read as a time, and 0 falls back to kActionTime, thus 3000 ms.
    const int bid = task.bid, seconds = task.row().progressCode == TaskContentType::VirtualItem ? 0 : task.row().progressTarget;
    // A bar that is still running is ended first, so that the new one starts from its beginning.
    role->stopCollect();
    role->showCollect({.time = (seconds ? seconds : kActionTime) * 1000,
        .content = TaskConfig::getExTaskData()["lineStr"][bid].text(Language::get("taskchapter", kBusy)),
        .done = [bid] { TaskController::getInstance().c10626(bid); }});
}

std::vector<const BagItem*> TaskLogic::getCommitItems(const TaskRow& row) {
    std::vector<const BagItem*> items;
    // An item has to reach both limits, stage and quality; equal is enough. The pointers lead into
    // the bag's own list, so use them before the bag changes.
    for (const auto& [id, item] : RoleBagController::getInstance().roleBagList)
        if (const ItemInfoVo& info = ItemConfig::infoOf(item.bid); info.itemStage >= row.ex(1) && info.quality >= row.ex(2))
            items.push_back(&item);
    return items;
}

CONTROLLER(TaskLogic)
