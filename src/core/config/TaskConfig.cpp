/*
 * Turns the quest tables into typed rows and answers what quests allow and give. The rows are
 * built by the constructors here when a quest or code is first asked for, then held in static
 * stores, so callers get pointers and don't own them. Daily limits come from the misc and VIP
 * tables, and rewards are put together from a row's currencies and items.
 */
#include "core/config/TaskConfig.h"

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/TableRows.h"
#include "core/config/VipConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"

namespace {

std::vector<TaskTalk> talks(const Value& lines) {
    std::vector<TaskTalk> all;
    // The first line decides: if it has no content, the whole talk counts as missing, whatever
    // follows.
    if (lines.at(0)["content"].text().empty()) return all;
    for (const Value& line : lines.items())
        all.push_back({line["content"].text(), line["emoji"].toInt(), line["lastTime"].toInt(), line["type"].toInt()});
    return all;
}

}  // namespace

// Reads the plain fields in the initializer list and the lists in the body. A row without
// `progTargetNum` asks for 1, so that a goal never has a target of 0 merely because the field was
// left out.
TaskRow::TaskRow(const Value& row)
    : bid(row["bid"].toInt()),
      type(row["type"].toInt()),
      name(row["name"].text()),
      lev(row["lev"].toInt()),
      showLev(row["showLev"].toBool()),
      desc{row["desc"]["s"].text(), row["desc"]["sn"].text(), row["desc"]["sh"].text(), row["desc"]["st"].text()},
      detailDesc(row["detailDesc"].text()),
      acceptNpc(row["acceptNpc"].toInt()),
      progressNpc(row["progressNpc"].toInt()),
      commitNpc(row["commitNpc"].toInt()),
      acceptTalk(talks(row["acceptTalk"])),
      progressTalk(talks(row["progressTalk"])),
      commitTalk(talks(row["commitTalk"])),
      progressCode(row["progressCode"].toInt()),
      progressTarget(row["progressTarget"].toInt()),
      progTargetNum(row["progTargetNum"].toInt(1)),
      descExtArg(row["descExtArg"].toInt()),
      not_goto_commit(row["not_goto_commit"].toInt()),
      autoCommit(row["autoCommit"].toInt()),
      is_goto_accept(row["is_goto_accept"].toInt()),
      isDouble(row["isDouble"].toBool()),
      autoShow(row["autoShow"].toInt()),
      acceptSound(row["acceptSound"].text()),
      commitSound(row["commitSound"].text()),
      doneSound(row["doneSound"].text()),
      taskBianhao(row["taskBianhao"].toInt()) {
    // The order has to be kept, since `ex` finds these numbers by their position.
    for (const Value& number : row["progressEx"].items()) progressEx.push_back(number.toInt());
    for (const Value& one : row["condition"].items()) condition.push_back({one.at(0).toInt(), one.at(1).toInt(), one.at(2).toInt()});
    for (const Value& asset : row["assets"].items()) assets.push_back({asset["type"].toInt(), asset["count"].toInt64()});
    // An item without a count is given once. Items of all careers are stored here; getTaskReward
    // picks those for the role.
    for (const Value& item : row["items"].items())
        items.push_back(
            {.bid = item["id"].toInt(), .bind = item["bind"].toInt(), .num = item["count"].toInt64(1), .career = item["career"].toInt()});
}

// The tabs fall back to 1 when the row leaves them out, unlike the 0 of a default-made
// TaskCodeRow.
TaskCodeRow::TaskCodeRow(const Value& row)
    : codeClass(row["class"].toInt()),
      descType(row["descType"].toInt()),
      showFly(row["showFly"].toBool()),
      uiMap(row["uiMap"].toInt()),
      arg(row["arg"].toInt(1)),
      arg2(row["arg2"].toInt(1)) {}

const TaskRow* TaskConfig::getTaskByBid(int bid) {
    // The store has to be static, as the returned pointers lead into it. After the table is read
    // afresh, the next look-up of a bid renews its row in place, so pointers taken earlier then
    // show the new values.
    static TableRows<TaskRow> rows;
    return rows.find(GetConfig("task"), bid);
}

const TaskCodeRow* TaskConfig::getTaskCode(int code) {
    static TableRows<TaskCodeRow> rows;
    return rows.find(GetConfig("taskCode"), code);
}

int TaskConfig::getCodeClass(int code) {
    const TaskCodeRow* row = getTaskCode(code);
    return row ? row->codeClass : GameConfig::TaskCodeClass::None;
}

const Value& TaskConfig::getExTaskData() { return GetConfig("taskMisc"); }

// Bounty quests have one limit for all VIP levels, while guild quests add a VIP bonus to the base:
// 10 and a bonus of 5 give 15.
int TaskConfig::getMaxNumByTaskType(int type, int vip) {
    if (type == GameConfig::TaskType::Reward) return getExTaskData()["moneyNum"].toInt();
    return type == GameConfig::TaskType::Guild ? getExTaskData()["guildNum"].toInt() + VipConfig::getVip(vip)["guildTask"].toInt() : 0;
}

std::vector<Reward> TaskConfig::getTaskReward(const TaskRow& row) {
    std::vector<Reward> rewards;
    // Currencies come first in the result. One whose code has no item is left out.
    for (const TaskRow::Asset& asset : row.assets)
        if (const int item = GameConfig::MoneyCodeMap(asset.type).itemBid) rewards.push_back({.bid = item, .num = asset.count});
    std::ranges::copy_if(row.items, std::back_inserter(rewards), &Reward::isForRole);
    return rewards;
}

bool TaskConfig::checkCanOpenNpc(int uiId) {
    const std::string& module = GameConfig::UiMap(uiId);
    // A window without a module counts as closed, and the hook isn't asked.
    return !module.empty() && Hooks::isFuncOpen(module, "");
}
