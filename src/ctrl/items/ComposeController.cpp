/*
 * Sends the requests of the furnace, hands each answer on to the windows, and works out which
 * kinds of recipes deserve a red dot. The dots rest on the bag, the coins, the role's level and
 * career, and on the worn equipment. So checkRed() runs after changes of the bag or the currencies
 * and when the features are known, and builds the set of due kinds from nothing each time.
 */
#include "ctrl/items/ComposeController.h"

#include <algorithm>

#include "compose.pb.h"
#include "core/Controller.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kRedTip = 105, kFeature = 31;

// The message keeps its own type in the event, which tells listeners which request was answered.
// It is passed on whether or not the request succeeded.
template <class Answer> void passOn(const Answer& d) {
    Message::showMsg(d.msg());
    EventManager::dispatch(EVENT_NETWORK_COMPOSE, d);
}

// A recipe without costs passes, as all_of is true for an empty list.
bool isHeld(const std::vector<ItemCost>& costs) {
    return std::ranges::all_of(
        costs, [](const ItemCost& cost) { return RoleBagController::getInstance().getBagItemNumByBid(cost.bid) >= cost.num; });
}

// Career 0 stands for everybody.
bool isForCareer(int career) { return !career || career == RoleController::getInstance().roleBaseVo.career; }

}  // namespace

ComposeController::ComposeController() {
    on([](const msg::s11370& d) { passOn(d); });
    on([](const msg::s11373& d) { passOn(d); });
    on([](const msg::s11374& d) { passOn(d); });
    on([](const msg::s11375& d) { passOn(d); });
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &ComposeController::checkRed);
    on(EVENT_ROLE_ASSETS_CHANGE_DELAY, &ComposeController::checkRed);
    on(EVENT_FUNCTION_OPEN_INIT, &ComposeController::checkRed);
}

// --- Requests

void ComposeController::c11370(int id, bool isAuto) {
    Neter::send<msg::c11370>([&](auto& r) { r.set_id(id), r.set_is_auto(isAuto); });
}
void ComposeController::c11373(int id, const std::vector<int64_t>& eqmIds) {
    Neter::send<msg::c11373>([&](auto& r) { r.set_id(id), r.mutable_eqm_item_ids()->Assign(eqmIds.begin(), eqmIds.end()); });
}
void ComposeController::c11374(int id, const std::vector<int64_t>& eqmIds) {
    Neter::send<msg::c11374>([&](auto& r) { r.set_id(id), r.mutable_eqm_item_ids()->Assign(eqmIds.begin(), eqmIds.end()); });
}
void ComposeController::c11375(int id, int64_t wearEqmId, const std::vector<int64_t>& eqmIds) {
    Neter::send<msg::c11375>(
        [&](auto& r) { r.set_id(id), r.set_eqm_id(wearEqmId), r.mutable_eqm_item_ids()->Assign(eqmIds.begin(), eqmIds.end()); });
}

// --- Counting

std::vector<ComposeController::Cell> ComposeController::getCellData(size_t slots, const ItemRecipe& recipe) {
    std::vector<Cell> cells;
    // Materials beyond the given slots are dropped: with 2 slots and 3 materials the third gets no
    // cell, and getCanComposeNum() on these cells does not count it.
    for (const ItemCost& cost : recipe.sourceItems)
        if (cells.size() < slots) cells.push_back({RoleBagController::getInstance().getBagItemNumByBid(cost.bid), cost.num});
    return cells;
}

int64_t ComposeController::getCanComposeNum(const std::vector<Cell>& cells) {
    // std::ranges::min must not be given an empty range.
    if (cells.empty()) return 0;
    // The scarcest material decides. Having 7 of 2 needed gives 3 times, 10 of 5 gives 2, so the
    // result is 2. A need of 0 counts as 1, which avoids a division by zero.
    const auto times = [](const Cell& cell) { return cell.haveNum / std::max<int64_t>(1, cell.needNum); };
    return times(std::ranges::min(cells, {}, times));
}

// --- Red dots

bool ComposeController::isDue(const ItemRecipe& recipe) {
    return isForCareer(recipe.career) && isHeld(recipe.sourceItems) && RoleController::getInstance().roleAssetsVo.coin_bind >= recipe.coin;
}

bool ComposeController::isDue(const EquipRecipe& recipe) {
    // Unlike recipes of items, those of equipment name no career here: it is taken from the piece
    // that comes out.
    if (RoleController::getInstance().roleBaseVo.lev < recipe.showLevMin ||
        !isForCareer(ItemConfig::infoOf(recipe.returnBid).condition.career))
        return false;
    // An equippedBid of 0 means that no worn piece is needed; otherwise it must be found with the
    // star that the recipe names.
    if (recipe.equippedBid && !RoleBagController::getInstance().getEquipByBidAndStar(recipe.equippedBid, recipe.equippedStar)) return false;
    return isHeld(recipe.extraCost) &&
        static_cast<int>(ComposeConfig::getCanComposeEquip(recipe.sourceBids, recipe.sourceStar).size()) >= recipe.sourceNum;
}

bool ComposeController::isAnyDue(const ComposeConfig::SubType& type) {
    return std::ranges::any_of(type.ids, [](int id) { return isDue(ComposeConfig::getEquipComposeById(id)); });
}

void ComposeController::checkRed() {
    // Cleared even when the feature is closed, and the event below is sent in either case, so a
    // dot that is no longer due goes out.
    due_.clear();
    if (Hooks::isFunctionOpenById(kFeature)) {
        for (int kind : {ComposeConfig::Item, ComposeConfig::Ticket})
            for (const ComposeConfig::Group& group : ComposeConfig::getComposeGroup(kind))
                if (group.compseData ? isDue(*group.compseData)
                                     : std::ranges::any_of(group.group, [](const ItemRecipe& recipe) { return isDue(recipe); }))
                    due_.insert(kind);
        for (const ComposeConfig::EquipGroup& group : ComposeConfig::getEquipComposeGroup())
            if (std::ranges::any_of(group.group, isAnyDue)) due_.insert(ComposeConfig::Equip);
    }
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTip, !due_.empty()});
}

CONTROLLER(ComposeController)
TIPS_CONDITION(composeKind, [](const ItemTips& tips, int kind) { return ComposeConfig::getKindOfMaterial(tips.bid) == kind; })
