/*
 * Keeps the ornaments that are worn, by place, and those in the bag, by id, as the server reports
 * them. The c methods only send; the lambdas bound in the constructor take the answers, turn them
 * into BagItems through itemOf and update wearList or bagList. Scores and limits come from the
 * tables of DecorationConfig. The registrations at the end offer the same checks and requests to
 * the item tips.
 */
#include "ctrl/DecorationController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/DecorationConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/BoxResults.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/SysDialogNewBox.h"
#include "decoration.pb.h"

namespace {

constexpr int kAskExp = 31150, kAskReturns = 31151;
constexpr int kMostStages = 100;                             // whose costs are counted

// An item missing from the table shows its number, so the list in the dialog still has an entry
// for it.
std::string nameOf(int bid) {
    const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
    return item ? item->name : std::to_string(bid);
}

// The ornament as it was first, and all that has raised it since.
std::string returnsOf(const BagItem& item) {
    const Value& row = DecorationConfig::getDataByBid(item.bid);
    // The row of the same place and quality at the stage the ornament began with; its id may
    // differ from the present one.
    const Value& first = DecorationConfig::getDataByPosAndStage(row["pos"].toInt(), item.init_stage, row["qly"].toInt());
    // Keyed by item, so costs of several stages in the same item become one entry, and the order
    // of the list is steady.
    std::map<int, int> spent;
    // The cost at a stage pays for the step to the next, so the stage reached is left out: from 1
    // to 3, the costs of 1 and 2 count. If they are 3 and 5 of one item, the list shows it as
    // "*8".
    for (int stage = item.init_stage; stage < item.stage; ++stage)
        if (const auto cost = DecorationConfig::getStageUpCost(stage); cost.bid) spent[cost.bid] += cost.num;
    // Without a row for the first stage, the present ornament is named instead.
    std::string list = fmt::format("{}*1", nameOf((first ? first : row)["id"].toInt()));
    for (const auto& [bid, num] : spent) list += fmt::format("，{}*{}", nameOf(bid), num);
    return list;
}

}  // namespace

DecorationController::DecorationController() {
    on([this](const msg::s13950& d) {
        // Places go through wear, so an empty one is erased rather than stored as a blank item.
        for (const msg::DecorationPos& place : d.pos_list()) wear(place);
        for (const msg::Decoration& deco : d.store_list()) bagList[deco.id()] = itemOf(deco);
    });
    on([](const msg::s13951& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13952& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13954& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s13956& d) { wear(d.deco_pos()); });
    // Only shows what came out; bagList is not touched here.
    on([](const msg::s13957& d) {
        BoxResults results{.boxBid = d.bid()};
        for (const msg::Decoration& deco : d.deco_list()) results.items.push_back(itemOf(deco));
        results.show();
    });
    on([this](const msg::s13958& d) {
        for (const int64_t id : d.id_list()) bagList.erase(id);
    });
    on([this](const msg::s13959& d) {
        // This message carries the whole bag, so what it doesn't name has to go.
        bagList.clear();
        for (const msg::Decoration& deco : d.deco_list()) bagList[deco.id()] = itemOf(deco);
    });
}

// Both stages are held within 0 and kMostStages, because returnsOf loops from one to the other and
// a huge number would stall it: 250 becomes 100.
BagItem DecorationController::itemOf(const msg::Decoration& from) {
    return {.id = from.id(), .bid = from.bid(), .quantity = 1, .pos = from.pos(), .bind = from.bind(), .strengthen_level = from.strengthen_level(),
            .chuanqi_star = from.chuanqi_star(), .chuanqi_ids = {from.chuanqi_ids().begin(), from.chuanqi_ids().end()}, .eqm_bscore = from.eqm_bscore(),
            .total_score = from.total_score(), .stage = std::clamp(from.stage(), 0, kMostStages), .init_stage = std::clamp(from.init_stage(), 0, kMostStages)};
}

// A bid of 0 means that nothing is worn there. Erasing the place lets getWearDataByPos answer null
// and keeps isEquiped from matching a blank item.
void DecorationController::wear(const msg::DecorationPos& place) {
    if (place.deco().bid()) wearList[place.pos()] = itemOf(place.deco());
    else wearList.erase(place.pos());
}

const BagItem* DecorationController::getWearDataByPos(int pos) const {
    const auto found = wearList.find(pos);
    return found == wearList.end() ? nullptr : &found->second;
}
// wearList is keyed by place, so an id has to be searched for.
bool DecorationController::isEquiped(int64_t id) const {
    return std::ranges::any_of(wearList, [id](const auto& worn) { return worn.second.id == id; });
}

// The table's score for the ornament plus one for each of its chuanqi_ids: 500 with two of 30
// gives 560.
int64_t DecorationController::getBaseScore(const BagItem& item) {
    int64_t score = DecorationConfig::getDataByBid(item.bid)["attr_score"].toInt64();
    for (int id : item.chuanqi_ids) score += DecorationConfig::getBestDataById(id)["score"].toInt64();
    return score;
}
// An unknown bid is refused before its quality is compared; a quality equal to the minimum is
// enough.
bool DecorationController::isCanStrength(int bid) {
    const Value& row = DecorationConfig::getDataByBid(bid);
    return row && row["qly"].toInt() >= DecorationConfig::getOptsByKey("min_up_lev_qly").toInt();
}
// The limit belongs to the present stage, so the answer can change when the stage does.
bool DecorationController::isStrengthMax(const BagItem& item) { return item.strengthen_level >= DecorationConfig::getStageMaxLev(item.stage); }
// The top is reached when the table has no row for the same place and quality one stage higher.
bool DecorationController::isStageMax(const BagItem& item) {
    const Value& row = DecorationConfig::getDataByBid(item.bid);
    return !DecorationConfig::getDataByPosAndStage(row["pos"].toInt(), item.stage + 1, row["qly"].toInt());
}

void DecorationController::c13950() { Neter::send<msg::c13950>(); }
void DecorationController::c13951(int64_t id) { Neter::send<msg::c13951>([&](auto& r) { r.set_id(id); }); }
void DecorationController::c13952(int pos) { Neter::send<msg::c13952>([&](auto& r) { r.set_pos(pos); }); }
void DecorationController::c13954(int type, const std::vector<int64_t>& ids) {
    Neter::send<msg::c13954>([&](auto& r) { r.set_type(type), r.mutable_id_list()->Add(ids.begin(), ids.end()); });
}

// Takes one of three ways. An ornament that can't be strengthened is resolved at once; one raised
// above its first stage asks with the list from returnsOf; the rest ask with their "resolve_exp".
void DecorationController::resolveDecoration(const BagItem& item) {
    // Copies the id instead of holding on to `item`, because the dialog's callback may run after
    // that reference has ended.
    const auto resolve = [this, id = item.id] { c13954(0, {id}); };
    if (!isCanStrength(item.bid)) return resolve();
    if (item.stage > item.init_stage) return (void)SysDialogNewBox::show({.msgId = kAskReturns, .params = {returnsOf(item)}, .callback = resolve});
    SysDialogNewBox::show({.msgId = kAskExp, .params = {DecorationConfig::getDataByBid(item.bid)["resolve_exp"].toText()}, .callback = resolve});
}

CONTROLLER(DecorationController)
OPENING(DecorationController, c13950)

// --- In the tips of ornaments

namespace {

DecorationController& decorations() { return DecorationController::getInstance(); }
// `value` is 1 for "at its most" and 0 for "not yet"; another number never matches. An ornament
// that can't be strengthened fails both ways, so neither condition holds for it.
bool canStill(const BagItem& item, bool isMost, int value) { return DecorationController::isCanStrength(item.bid) && isMost == value; }

}  // namespace

// Here 1 asks for a worn ornament and 0 for one that is not.
TIPS_CONDITION(decorationEquiped, [](const BagItem& item, int value) { return decorations().isEquiped(item.id) == value; })
TIPS_CONDITION(decorationStrenthen, [](const BagItem& item, int value) { return canStill(item, DecorationController::isStrengthMax(item), value); })
TIPS_CONDITION(decorationStage, [](const BagItem& item, int value) { return canStill(item, DecorationController::isStageMax(item), value); })
TIPS_BUTTON(WearDecoration, [](const BagItem& item) { decorations().c13951(item.id); })
TIPS_BUTTON(TakeDecoration, [](const BagItem& item) { decorations().c13952(item.pos); })
TIPS_BUTTON(resolveDecoration, [](const BagItem& item) { decorations().resolveDecoration(item); })
