/*
 * Keeps list_, the rows of the "function" table whose id is marked as due and whose level range
 * takes in the role. Marks arrive through setIdList; a changed mark, the role's init and a
 * level-up all lead to update, which dispatches EVENT_FORCE_UP when the list differs.
 */
#include "ctrl/ForceUpController.h"

#include "core/Controller.h"
#include "core/system/GetConfig.h"
#include "ctrl/RoleController.h"

ForceUpController::ForceUpController() {
    on(EVENT_ROLE_INIT, &ForceUpController::update);
    on(EVENT_ROLE_LEVEL_UP, &ForceUpController::update);
}

void ForceUpController::setIdList(int id, bool isDue) {
    // Both branches tell whether the set really changed, so repeating a mark rebuilds nothing.
    const bool changes = isDue ? due_.insert(id).second : due_.erase(id) > 0;
    if (changes) update();
}

void ForceUpController::update() {
    const int lev = RoleController::getInstance().roleBaseVo.lev;
    std::vector<Value> list;
    for (const auto& [id, row] : GetConfig("function").entries()) {
        const int most = row["mostLv"].toInt();              // 0: no limit
        // Both ends count: with showLv 30 and mostLv 50 the row stays from level 30 through 50.
        if (due_.contains(row["id"].toInt()) && lev >= row["showLv"].toInt() && (!most || lev <= most)) list.push_back(row);
    }
    if (list == list_) return;
    list_ = std::move(list);
    EventManager::dispatch(EVENT_FORCE_UP);
}

CONTROLLER(ForceUpController)
