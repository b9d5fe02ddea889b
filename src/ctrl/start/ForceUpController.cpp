/*
 * Collects which rows of the table are due and turns them into the list that is shown. setIdList
 * feeds two sets, `known_`, which only grows, and `due_`; update() rebuilds `list_` from the due
 * rows that fit the role's level and sends the event only if the list differs.
 */
#include "ctrl/start/ForceUpController.h"

#include "core/Controller.h"
#include "core/pop/GameLinkUtil.h"
#include "core/system/GetConfig.h"
#include "ctrl/role/RoleController.h"

ForceUpController::ForceUpController() {
    on(EVENT_ROLE_INIT, &ForceUpController::update);
    on(EVENT_ROLE_LEVEL_UP, &ForceUpController::update);
}

void ForceUpController::setIdList(int id, bool isDue) {
    known_.insert(id);
    // Both branches tell whether the set really changed, so a repeated report costs no pass over
    // the table.
    const bool changes = isDue ? due_.insert(id).second : due_.erase(id) > 0;
    if (changes) update();
}

bool ForceUpController::isForLevel(const Value& row) {
    // With `showLv` 10 and `mostLv` 50, level 50 still fits and 51 doesn't.
    const int lev = RoleController::getInstance().roleBaseVo.lev, most = row["mostLv"].toInt();  // 0: no limit
    return lev >= row["showLv"].toInt() && (!most || lev <= most);
}

std::vector<Value> ForceUpController::getWays() const {
    std::vector<Value> ways;
    for (const auto& [id, row] : GetConfig("function").entries())
        if (known_.contains(row["id"].toInt()) && isForLevel(row) && GameLinkUtil::leadsAnywhere(row)) ways.push_back(row);
    // Stable, so the table's order holds within the due rows and within the rest.
    std::ranges::stable_partition(ways, [this](const Value& row) { return isDue(row); });
    return ways;
}

void ForceUpController::open(const Value& row) { GameLinkUtil::link(row); }

void ForceUpController::update() {
    std::vector<Value> list;
    for (const auto& [id, row] : GetConfig("function").entries())
        if (isDue(row) && isForLevel(row)) list.push_back(row);
    if (list == list_) return;
    list_ = std::move(list);
    EventManager::dispatch(EVENT_FORCE_UP);
}

CONTROLLER(ForceUpController)
