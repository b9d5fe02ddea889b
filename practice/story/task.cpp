// Gives the quests, sees what the role does for them, and rewards it.
#include "practice/story/Tasks.h"

#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/TaskConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/events/Daily.h"
#include "practice/events/Points.h"
#include "practice/guild/Guilds.h"
#include "practice/role/Vip.h"
#include "practice/world/Land.h"
#include "task.pb.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

// How often quests that nobody reports are checked against the role's records.
constexpr double kLook = 0.5;  // seconds
// A distance of exactly 8 still counts as there.
constexpr float kThere = 8;  // cells
constexpr int kExp = 1, kGold = 2, kGuildTaskGain = 50;
constexpr int kPassesDungeon = 133;
constexpr int kTitles = 78, kPoints = 310, kWeapon = 149;  // two windows, and the code of what is done in a third

// Holds quests on offer as well as accepted ones; the status tells them apart. Finished quests
// leave this list.
auto& tasksOf(Player& player) { return *player.state<msg::KeptTasks>().mutable_tasks(); }

// The pointer leads into the stored list, so a change is kept at once. It must not be used after
// finish has erased the quest. Null if the role does not have it.
msg::Task* find(Player& player, int bid) {
    const auto task = std::ranges::find(tasksOf(player), bid, &msg::Task::bid);
    return task == tasksOf(player).end() ? nullptr : &*task;
}

const TaskRow& rowOf(const msg::Task& task) {
    // An empty row stands in for a missing one, so callers can read its fields without a test for
    // null.
    static const TaskRow none;
    const TaskRow* row = TaskConfig::getTaskByBid(task.bid());
    return row ? *row : none;  // the table may have changed since it was stored
}

void tell(Player& player, const msg::Task& task, bool isNew = false) {
    msg::s10602 news;
    *news.mutable_task() = task;
    news.set_is_udp(!isNew);
    player.send(news);
}

void setStatus(Player& player, msg::Task& task, int status) {
    task.set_status(status);
    msg::s10604 news;
    news.set_bid(task.bid());
    news.set_status(status);
    player.send(news);
}

void count(Player& player, msg::Task& task, int more) {
    // Quests that are not accepted yet or already complete do not move, so callers may report
    // freely.
    if (task.status() != TaskState::Running) return;
    // Progress stops at the target: at 4 of 5, a report of 3 gives 5, not 7. The client hears of
    // the new value first and of the finished status after it.
    task.set_curr_value(std::min(task.curr_value() + more, rowOf(task).progTargetNum));
    tell(player, task);
    if (task.curr_value() >= rowOf(task).progTargetNum) setStatus(player, task, TaskState::Finish);
}

// Changes quests in place and neither adds nor removes one, which keeps the loop valid. The test
// sees only the row; count checks the status.
template <class Fits> void countWhere(Player& player, int more, Fits fits) {
    for (msg::Task& task : tasksOf(player))
        if (fits(rowOf(task))) count(player, task, more);
}

void start(Player& player, msg::Task& task) {
    const TaskRow& row = rowOf(task);
    setStatus(player, task, TaskState::Running);
    // The role receives the items that the quest wants used or put on, in the number it asks for,
    // so it need not own them beforehand.
    if (row.progressCode == TaskContentType::UseItem || row.progressCode == TaskContentType::EquipItem ||
        row.progressCode == TaskContentType::MoveAndUseItem)
        RoleRecord::of(player).gain({itemOf(row.progressTarget, row.progTargetNum, true)});
    // A talk without a partner has nothing left to wait for and can be handed in at once.
    if (row.progressCode == TaskContentType::Talk && !row.progressNpc) setStatus(player, task, TaskState::Finish);
}

bool isThere(Player& player, const TaskRow& row) {
    const Place& place = placeOf(player);
    // For these rows ex(1) is the map and ex(3), ex(4) are the cell.
    return place.map == row.ex(1) && MapPoint::getDistance(place.cell, {row.ex(3), row.ex(4)}) <= kThere;
}

bool isUseOf(Player& player, const TaskRow& row, int itemBid) {
    // UseItem counts wherever the role stands, MoveAndUseItem only near the cell of its row.
    const bool isHere = row.progressCode == TaskContentType::UseItem ||
        (row.progressCode == TaskContentType::MoveAndUseItem && isThere(player, row));
    return isHere && row.progressTarget == itemBid;
}

bool isHuntOf(const TaskRow& row, int monsterBid) {
    const int kind = TaskConfig::getCodeClass(row.progressCode);
    // A quest asks either for one kind of monster, named by its target, or for any from the list
    // in progressEx.
    return (kind == TaskCodeClass::Monster && row.progressTarget == monsterBid) ||
        (kind == TaskCodeClass::randomMonster && std::ranges::count(row.progressEx, monsterBid));
}

// What the role's own records tell, without anybody's report.
bool isSeen(Player& player, const TaskRow& row) {
    RoleRecord& role = RoleRecord::of(player);
    switch (row.progressCode) {
        case TaskContentType::MoveTo: return isThere(player, row);
        case TaskContentType::EnMap:
        case TaskContentType::ToMap: return placeOf(player).map == row.ex(1);
        case TaskContentType::EquipItem:
            return std::ranges::count(role.store(BagCode::Equip)->items(), row.progressTarget, &msg::BagItem::bid);
        case TaskContentType::Openui:
            if (row.progressTarget == kPoints) return role.points.lists_size();
            return row.progressTarget == kTitles && role.titles.show_bid();
        case kWeapon:
            // A weapon counts as worked on once it has a level or some experience.
            return std::ranges::any_of(role.weapons.list(), [](const msg::GodWeapon& weapon) { return weapon.lev() || weapon.exp(); });
        default: return false;
    }
}

// --- What there is to do

std::vector<const TaskRow*> rowsOf(int type) {
    std::vector<const TaskRow*> rows;
    // Keeps the order of the table. offer takes it for the order of the story, and draw for that
    // of difficulty.
    for (const auto& [bid, row] : GetConfig("task").entries())
        if (row["type"].toInt() == type) rows.push_back(TaskConfig::getTaskByBid(row["bid"].toInt()));
    return rows;
}

// Holds for quests that are done once; the daily ones are not noted here.
bool isDone(Player& player, int bid) { return std::ranges::count(player.state<msg::KeptTasks>().done(), bid); }

// Always one main quest: after the last one the next, and for somebody new that of his level. And the side quests within reach.
void offer(Player& player) {
    const int lev = RoleRecord::of(player).base().lev();
    const auto main = rowsOf(TaskType::Main);
    if (std::ranges::none_of(tasksOf(player), [](const msg::Task& task) { return rowOf(task).type == TaskType::Main; })) {
        // Searches from the end for the last quest done. The iterator is reversed, so std::prev is
        // the row that follows it in the table: with A, B, C and B done, C is given. After the
        // last row that same row is given again.
        const auto last = std::ranges::find_if(main.rbegin(), main.rend(), [&](const TaskRow* row) { return isDone(player, row->bid); });
        // Used when no main quest is done yet: the last row in the table that the role's level
        // allows.
        const auto fit = std::ranges::find_if(main.rbegin(), main.rend(), [&](const TaskRow* row) { return row->lev <= lev; });
        if (last != main.rend()) Tasks::give(player, last == main.rbegin() ? main.back()->bid : (*std::prev(last))->bid);
        else if (fit != main.rend()) Tasks::give(player, (*fit)->bid);
    }
    // A side quest is offered once: not while it is in the list, and not after it is done.
    for (const TaskRow* row : rowsOf(TaskType::Other))
        if (row->lev <= lev && !isDone(player, row->bid) && !find(player, row->bid)) Tasks::give(player, row->bid);
}

int mostOf(Player& player, int type) { return TaskConfig::getMaxNumByTaskType(type, vipLevOf(player)); }  // a day

// Everything but guild quests shares the counter of the bounties.
const char* dayKey(int type) { return type == TaskType::Guild ? "guildTask" : "rewardTask"; }

// The next bounty or guild quest of the day, the hardest that the role can do. It needs no accepting.
bool draw(Player& player, int type) {
    const TaskRow* fit = nullptr;
    for (const TaskRow* row : rowsOf(type))
        if (row->lev <= RoleRecord::of(player).base().lev()) fit = row;
    if (!fit || player.timesToday(dayKey(type)) >= mostOf(player, type)) return false;
    msg::Task& task = *tasksOf(player).Add();
    task.set_bid(fit->bid);
    // Counts the draw itself, not the completion, and stores it as the number of this quest today,
    // from 1 on.
    task.set_accept_num(++player.timesToday(dayKey(type)));
    tell(player, task, true);
    return true;
}

void reward(Player& player, const TaskRow& row, int times) {
    RoleRecord& role = RoleRecord::of(player);
    std::vector<msg::BagItem> items;
    // An item without a career goes to everybody, one with a career only to roles of that career.
    for (const Reward& item : row.items)
        if (!item.career || item.career == role.base().career()) items.push_back(itemOf(item, times));
    if (!items.empty()) role.gain(items);
    for (const TaskRow::Asset& asset : row.assets)
        if (asset.type == kExp) role.addExp(asset.count * times);
        else role.addAsset(asset.type, asset.count * times);
}

// The quest must be in the list and its row in the table; c10611 looks it up before calling. It
// passes the number rather than the quest, because the entry is erased here.
void finish(Player& player, int bid, int times) {
    const TaskRow row = *TaskConfig::getTaskByBid(bid);
    auto& tasks = tasksOf(player);
    tasks.erase(std::ranges::find(tasks, bid, &msg::Task::bid));
    msg::s10611 answer;
    answer.set_code(1);
    answer.set_bid(bid);
    player.send(answer);
    msg::s10603 gone;
    gone.set_bid(bid);
    player.send(gone);
    reward(player, row, times);
    if (row.type == TaskType::Reward) Daily::done(player, Daily::Bounty), earnPoints(player, Aim::Bounty);
    if (row.type == TaskType::Guild) {
        Daily::done(player, Daily::GuildTask);
        earnPoints(player, Aim::GuildTask);
        Guilds::earn(player, kGuildTaskGain);
    }
    // Kinds with a daily limit bring their next quest at once, as long as the day allows it.
    // Others are noted as done, so that they are not offered again.
    if (mostOf(player, row.type)) draw(player, row.type);
    else player.state<msg::KeptTasks>().add_done(bid);
    // Comes after the quest is erased and noted, because offer finds the next main quest from what
    // is done and adds none while one is still held.
    offer(player);
}

template <class List> void sendList(Player& player, bool accepted) {
    // Fills up the quests first, so a new role gets its first one by asking for the list.
    offer(player);
    List list;
    for (const msg::Task& task : tasksOf(player))
        if ((task.status() != TaskState::UnAccept) == accepted) *list.add_tasks() = task;
    player.send(list);
}

}  // namespace

void Tasks::restart(Player& player) {
    // Forgets the open quests and the finished ones. The day's draws are counted elsewhere and
    // remain.
    player.state<msg::KeptTasks>().Clear();
    sendList<msg::s10600>(player, true);
    sendList<msg::s10601>(player, false);
}

void Tasks::slain(Player& player, int monsterBid) {
    countWhere(player, 1, [monsterBid](const TaskRow& row) { return isHuntOf(row, monsterBid); });
}

bool Tasks::wantsSlain(Player& player, int monsterBid) {
    // Only accepted and unfinished quests count, the same ones that slain would move.
    return std::ranges::any_of(tasksOf(player),
        [monsterBid](const msg::Task& task) { return task.status() == TaskState::Running && isHuntOf(rowOf(task), monsterBid); });
}

void Tasks::collected(Player& player, int elemBid) {
    countWhere(player, 1,
        [elemBid](const TaskRow& row) { return TaskConfig::getCodeClass(row.progressCode) == TaskCodeClass::Elem && row.ex(1) == elemBid; });
}

// A dungeon of its own, or any of a kind that the hall has a tab for.
void Tasks::passed(Player& player, int dungBid) {
    // The first box of the dungeon's type in the panel, whose window and tab are compared below.
    const Value& home = DungConfig::getBox("panel")[DungConfig::getDataByBid(dungBid)["type"].toInt()].at(0);
    countWhere(player, 1, [&](const TaskRow& row) {
        constexpr int kAsks[] = {TaskContentType::FinDung, TaskContentType::EnDung, TaskContentType::EnterDung, kPassesDungeon};
        // Rows of these kinds name one dungeon, so they are decided here and do not also match by
        // the tab.
        if (std::ranges::count(kAsks, row.progressCode)) return row.progressTarget == dungBid;
        const TaskCodeRow* code = TaskConfig::getTaskCode(row.progressCode);
        // Other rows fit if their code opens the same window and tab where dungeons of this type
        // are listed. A code without a window does not match.
        return code && code->uiMap && code->uiMap == home["layerId"].toInt() && home["tab"] == Value::list({code->arg, code->arg2});
    });
}

void Tasks::used(Player& player, int itemBid, int count) {
    countWhere(player, count, [&](const TaskRow& row) { return isUseOf(player, row, itemBid); });
}

void Tasks::did(Player& player, Deed deed) {
    countWhere(player, 1, [deed](const TaskRow& row) { return row.progressCode == deed; });
}

bool Tasks::wants(Player& player, int itemBid) {
    // Changes nothing. For quests tied to a place the answer depends on where the role stands now.
    return std::ranges::any_of(tasksOf(player),
        [&](const msg::Task& task) { return task.status() == TaskState::Running && isUseOf(player, rowOf(task), itemBid); });
}

int Tasks::mainQuest(Player& player) {
    // Makes sure that a finished main quest has been followed by the next before looking. 0 means
    // that there is none.
    offer(player);
    const auto main = std::ranges::find_if(tasksOf(player), [](const msg::Task& task) { return rowOf(task).type == TaskType::Main; });
    return main == tasksOf(player).end() ? 0 : main->bid();
}

void Tasks::give(Player& player, int taskBid) {
    // Unknown numbers and quests already held are passed over, so giving one twice does no harm.
    // The level is not checked here but when the quest is accepted.
    if (!TaskConfig::getTaskByBid(taskBid) || find(player, taskBid)) return;
    msg::Task& task = *tasksOf(player).Add();
    task.set_bid(taskBid);
    task.set_status(TaskState::UnAccept);
    tell(player, task, true);
}

PRACTICE_AFTER(c10200) {
    player.every(kLook, [&player, lev = 0]() mutable {
        if (std::exchange(lev, RoleRecord::of(player).base().lev()) != lev) offer(player);
        // Each look that finds a condition met adds one, so a target of 1 is reached at the first
        // look after it holds.
        countWhere(player, 1, [&player](const TaskRow& row) { return isSeen(player, row); });
    });
}

PRACTICE(c10600) { sendList<msg::s10600>(player, true); }
PRACTICE(c10601) { sendList<msg::s10601>(player, false); }
PRACTICE(c10649) {}

PRACTICE(c10610) {
    msg::Task* task = find(player, request.bid());
    // Here the level is checked: the next main quest may be offered early but waits until the role
    // is strong enough. A request that does not fit gets no answer.
    if (task && task->status() == TaskState::UnAccept && rowOf(*task).lev <= RoleRecord::of(player).base().lev()) start(player, *task);
}

PRACTICE(c10611) {
    const msg::Task* task = find(player, request.bid());
    msg::s10611 refusal;
    refusal.set_bid(request.bid());
    if (!task || task->status() != TaskState::Finish) return player.refuse("任务尚未完成", refusal);
    // Payment stands last, so gold is taken only if doubling was asked for and the quest allows
    // it. A refusal leaves the quest finished, to be handed in again.
    if (request.is_double() &&
        (!rowOf(*task).isDouble || !RoleRecord::of(player).pay(kGold, TaskConfig::getExTaskData()["doubleExpGold"].toInt64())))
        return player.refuse("元宝不足", refusal);
    finish(player, request.bid(), request.is_double() ? 2 : 1);
}

// A piece of equipment for a quest, of its stage and quality at least.
PRACTICE(c10612) {
    msg::Task* task = find(player, request.bid());
    RoleRecord& role = RoleRecord::of(player);
    const auto item = std::ranges::find(role.bag().items(), request.item_id(), &msg::BagItem::id);
    if (!task || rowOf(*task).progressCode != TaskContentType::CommitItem || item == role.bag().items().end()) return;
    const ItemInfoVo& info = ItemConfig::infoOf(item->bid());
    // Here ex(1) is the lowest stage and ex(2) the lowest quality; an item that equals both is
    // accepted.
    if (info.itemStage < rowOf(*task).ex(1) || info.quality < rowOf(*task).ex(2)) return;
    msg::ItemSale part;
    // By the id of this very item, not by its kind, so that the piece the player chose is the one
    // that goes.
    part.set_id(item->id());
    part.set_num(1);
    role.take(BagCode::Bag, {part});
    count(player, *task, 1);
}

PRACTICE(c10613) {
    msg::s10613 answer;
    for (const int bid : request.bids()) {
        auto* one = answer.add_list();
        one->set_bid(bid);
        const msg::Task* task = find(player, bid);
        // Done comes first, because a finished quest may no longer be in the list. Numbers that
        // the role has never met are reported as not accepted.
        one->set_is_finish(isDone(player, bid) ? TaskState::Finish : task ? task->status() : TaskState::UnAccept);
    }
    player.send(answer);
}

PRACTICE(c10626) {
    msg::Task* task = find(player, request.bid());
    const int code = task ? rowOf(*task).progressCode : 0;
    const bool takesTime = code == TaskContentType::Fire || code == TaskContentType::CollectTime || code == TaskContentType::VirtualItem;
    // The client reports the end of such an action, but it counts only if the role stands near the
    // cell of the quest.
    if (takesTime && isThere(player, rowOf(*task))) count(player, *task, 1);
}

PRACTICE(c10633) {
    const int type = request.type();
    const bool hasOne = std::ranges::any_of(tasksOf(player), [type](const msg::Task& task) { return rowOf(task).type == type; });
    if (type == TaskType::Guild && !RoleRecord::of(player).base().gid()) return player.refuse<msg::s10633>("请先加入帮派");
    // At most one quest of a kind at a time. Kinds without a daily limit are refused before draw,
    // so main and side quests that have none cannot be had this way.
    if (hasOne || !mostOf(player, type) || !draw(player, type)) return player.refuse<msg::s10633>("今日没有更多任务了");
    player.grant<msg::s10633>();
}

PRACTICE(c10638) {
    msg::Task* task = find(player, request.bid());
    if (task && rowOf(*task).progressCode == TaskContentType::Talk) count(player, *task, 1);
}
