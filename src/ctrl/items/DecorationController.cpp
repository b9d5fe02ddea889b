/*
 * Mirrors the role's ornaments, worn and in the bag, as the server tells them, and works out what
 * can be worn, raised or resolved. An s13950 fills everything after c13950 has emptied the bag;
 * later messages replace one place, drop single ornaments or replace the whole bag. Each of these
 * ends in checkRed(), which derives the red dots from the stored state. Requests change nothing in
 * the ornaments by themselves, apart from c13950, and resolving may ask the player first.
 */
#include "ctrl/items/DecorationController.h"

#include <algorithm>
#include <tuple>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/DecorationConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/BoxResults.h"
#include "core/item/ItemTips.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/SysDialogNewBox.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "decoration.pb.h"

namespace {

constexpr int kAskExp = 31150, kAskReturns = 31151;
constexpr int kMostStages = 100;  // whose costs are counted
constexpr int kFeature = 326, kWayWear = 28, kWayStrengthen = 29, kWayStageUp = 30;  // ways: hints of what makes the role stronger
constexpr int kBlue = 1, kPlainStages = 12;  // up to which ornaments are of little worth

int qualityOf(const BagItem& item) { return DecorationConfig::getDataByBid(item.bid)["qly"].toInt(); }

std::string nameOf(int bid) {
    const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
    return item ? item->name : std::to_string(bid);
}

// The ornament as it was first, and all that has raised it since.
std::string returnsOf(const BagItem& item) {
    // Each step is paid by the stage it starts from: an ornament that began at stage 3 and stands
    // at 5 gives back the costs of stages 3 and 4. Costs in the same item are added up, and a
    // stage without a cost item is passed over.
    const Value& row = DecorationConfig::getDataByBid(item.bid);
    const Value& first = DecorationConfig::getDataByPosAndStage(row["pos"].toInt(), item.init_stage, row["qly"].toInt());
    std::map<int, int> spent;
    for (int stage = item.init_stage; stage < item.stage; ++stage)
        if (const auto cost = DecorationConfig::getStageUpCost(stage); cost.bid) spent[cost.bid] += cost.num;
    // The row of the first stage is looked up by place and quality, since the present bid belongs
    // to the present stage. If there is none, the present row names the ornament.
    std::string list = fmt::format("{}*1", nameOf((first ? first : row)["id"].toInt()));
    for (const auto& [bid, num] : spent) list += fmt::format("，{}*{}", nameOf(bid), num);
    return list;
}

}  // namespace

// The value from the table serves until s13950 brings the role's own.
DecorationController::DecorationController() : actStage(DecorationConfig::getOptsByKey("first_active_stage").toInt()) {
    on([this](const msg::s13950& d) {
        actStage = d.active_stage();
        // Places that the message does not name keep what they had, and the bag is only added to:
        // c13950 has cleared it when asking.
        for (const msg::DecorationPos& place : d.pos_list()) wear(place);
        for (const msg::Decoration& deco : d.store_list()) bagList[deco.id()] = itemOf(deco);
        checkRed();
    });
    on([](const msg::s13951& d) { Message::showMsg(d.msg()); });
    on([](const msg::s13952& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s13953& d) {
        // Answers are matched to requests by order alone: c13953() puts its kind at the back, and
        // each answer takes the one at the front. An answer that nobody waits for gives -1.
        answered_ = asked_.empty() ? -1 : asked_.front();
        if (!asked_.empty()) asked_.pop_front();
        Message::showMsg(d.msg());
    });
    on([](const msg::s13954& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s13956& d) { wear(d.deco_pos()), checkRed(); });
    on([](const msg::s13957& d) {
        // These ornaments are only shown; bagList is not touched here.
        BoxResults results{.boxBid = d.bid()};
        for (const msg::Decoration& deco : d.deco_list()) results.items.push_back(itemOf(deco));
        results.show();
    });
    on([this](const msg::s13958& d) {
        for (const int64_t id : d.id_list()) bagList.erase(id);
        checkRed();
    });
    on([this](const msg::s13959& d) {
        // This list replaces the bag, so whatever it does not name is gone.
        bagList.clear();
        for (const msg::Decoration& deco : d.deco_list()) bagList[deco.id()] = itemOf(deco);
        checkRed();
    });
    // Strengthening is paid with a currency and a new stage with items of the bag, so a change of
    // either can turn a dot on or off.
    on(EVENT_ROLE_ASSETS_CHANGE_DELAY, &DecorationController::checkRed);
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &DecorationController::checkRed);
    on(EVENT_FUNCTION_OPEN_INIT, &DecorationController::checkRed);  // which comes after the ornaments
    on(EVENT_NEWFUNCTION_UNLOCK, [this](const FeatureUnlock& unlock) {
        if (unlock.openId == kFeature) checkRed();
    });
    Hooks::isDecorationDue.provide(*this, [this] { return curRedStage; });
}

// Both stages are held within 0 and kMostStages, so a loop from the first stage to the present one
// stays short whatever number a message brings.
BagItem DecorationController::itemOf(const msg::Decoration& from) {
    return {.id = from.id(),
        .bid = from.bid(),
        .quantity = 1,
        .pos = from.pos(),
        .bind = from.bind(),
        .strengthen_level = from.strengthen_level(),
        .chuanqi_star = from.chuanqi_star(),
        .chuanqi_ids = {from.chuanqi_ids().begin(), from.chuanqi_ids().end()},
        .eqm_bscore = from.eqm_bscore(),
        .total_score = from.total_score(),
        .stage = std::clamp(from.stage(), 0, kMostStages),
        .init_stage = std::clamp(from.init_stage(), 0, kMostStages)};
}

void DecorationController::wear(const msg::DecorationPos& place) {
    // Level and experience belong to the place, not to the ornament, and are kept even when
    // nothing is worn there. A bid of 0 means an empty place; its entry is erased so that
    // getWearDataByPos() gives null.
    posList[place.pos()] = {place.lev(), place.exp()};
    if (place.deco().bid()) wearList[place.pos()] = itemOf(place.deco());
    else wearList.erase(place.pos());
}

// Points into wearList, so it should not be kept beyond the next message about that place.
const BagItem* DecorationController::getWearDataByPos(int pos) const {
    const auto found = wearList.find(pos);
    return found == wearList.end() ? nullptr : &found->second;
}
bool DecorationController::isEquiped(int64_t id) const {
    return std::ranges::any_of(wearList, [id](const auto& worn) { return worn.second.id == id; });
}

// The score of the table row plus those of the ids in chuanqi_ids. Strengthening is left out, so a
// strengthened ornament and a fresh one are compared on equal terms.
int64_t DecorationController::getBaseScore(const BagItem& item) {
    int64_t score = DecorationConfig::getDataByBid(item.bid)["attr_score"].toInt64();
    for (int id : item.chuanqi_ids) score += DecorationConfig::getBestDataById(id)["score"].toInt64();
    return score;
}
// 0 means that the place is empty, 1 that the item is better, -1 that it is not. Against a worn
// score of 500, 600 gives 1, but 500 gives -1: an equal one is no gain.
int DecorationController::isHeightScore(const BagItem& item) const {
    const BagItem* worn = getWearDataByPos(item.pos);
    return !worn ? 0 : getBaseScore(*worn) < getBaseScore(item) ? 1 : -1;
}
bool DecorationController::fillsPlace(const BagItem& item) const { return !getWearDataByPos(item.pos) && item.stage <= actStage; }

bool DecorationController::isCanStrength(int bid) {
    const Value& row = DecorationConfig::getDataByBid(bid);
    return row && row["qly"].toInt() >= DecorationConfig::getOptsByKey("min_up_lev_qly").toInt();
}
// The limit depends on the stage, so raising the stage can open further levels.
bool DecorationController::isStrengthMax(const BagItem& item) {
    return item.strengthen_level >= DecorationConfig::getStageMaxLev(item.stage);
}
// The last stage is not written anywhere as a number: it is the one after which the table has no
// row for this place and quality.
bool DecorationController::isStageMax(const BagItem& item) {
    const Value& row = DecorationConfig::getDataByBid(item.bid);
    return !DecorationConfig::getDataByPosAndStage(row["pos"].toInt(), item.stage + 1, row["qly"].toInt());
}

bool DecorationController::checkStrengthUp(const BagItem& item) {
    return isCanStrength(item.bid) && !isStrengthMax(item) &&
        RoleController::getInstance().roleAssetsVo.void_origin >=
        DecorationConfig::getLevCostData(item.strengthen_level)["each_loss"].toInt64();
}
bool DecorationController::checkStageUp(const BagItem& item) {
    // A stage can be raised only at full strength, while checkStrengthUp() asks for less than
    // that, so the two are never true for the same ornament at once.
    if (isStageMax(item) || !isStrengthMax(item)) return false;
    const auto cost = DecorationConfig::getStageUpCost(item.stage);
    return Hooks::bagItemNum(cost.bid) >= cost.num;
}
// Experience that the place holds beyond the level of the worn ornament. With the place at level
// 12 and 30 experience, the ornament at 10, and 200 and 250 needed for the steps from 10 and 11,
// it is 30 + 200 + 250 = 480. A missing row ends the sum early.
int64_t DecorationController::getExccedExp(const BagItem& worn) const {
    const auto place = posList.find(worn.pos);
    if (place == posList.end()) return 0;
    int64_t exp = place->second.exp;
    for (int lev = worn.strengthen_level; lev < place->second.lev; ++lev) {
        const Value& row = DecorationConfig::getLevCostData(lev);
        if (!row) break;
        exp += row["next_lev_exp"].toInt64();
    }
    return exp;
}

// --- Its bag

template <class Fits> std::vector<const BagItem*> DecorationController::sorted(Fits fits) const {
    std::vector<const BagItem*> items;
    for (const auto& [id, item] : bagList)
        if (fits(item)) items.push_back(&item);
    std::ranges::sort(items, {}, [this](const BagItem* item) {
        // Negated values come highest first: better than the worn one, then for an empty place,
        // then the rest; within these by quality and stage. The id at the end is unique in the bag
        // and makes the order definite. The pointers returned lead into bagList and do not outlast
        // its next clearing.
        return std::tuple(-isHeightScore(*item), -qualityOf(*item), -item->stage, item->pos, -getBaseScore(*item), item->id);
    });
    return items;
}
std::vector<const BagItem*> DecorationController::getBagList(int stage, int qly, int pos) const {
    return sorted([=](const BagItem& item) {
        // A 0 for stage, quality or place means any.
        return (!stage || item.stage == stage) && (!qly || qualityOf(item) == qly) && (!pos || item.pos == pos);
    });
}
std::vector<const BagItem*> DecorationController::getResolveList(int mostQly, int mostStage) const {
    return sorted([=](const BagItem& item) {
        // Only ornaments that were never raised and that the table knows may be listed, so nothing
        // invested is offered for resolving in bulk. A bound of 0 is no bound.
        const bool isPlain = DecorationConfig::getDataByBid(item.bid) && !item.strengthen_level && item.stage == item.init_stage;
        return isPlain && (!mostStage || item.stage <= mostStage) && (!mostQly || qualityOf(item) <= mostQly);
    });
}
const BagItem* DecorationController::conversionItemData(int64_t id) const {
    const auto found = bagList.find(id);
    return found == bagList.end() ? nullptr : &found->second;
}

void DecorationController::checkRed() {
    // While the feature is closed, the dots stay as they are and no event is sent; its unlocking
    // runs this again.
    if (!Hooks::isFunctionOpenById(kFeature)) return;
    const auto isWorn = [this](auto test) { return std::ranges::any_of(wearList, [test](const auto& worn) { return test(worn.second); }); };
    // At least 0 takes in both an empty place and a better ornament. One whose stage is above
    // actStage cannot be worn yet and does not count.
    redPointInfo.wear = std::ranges::any_of(
        bagList, [this](const auto& held) { return held.second.stage <= actStage && isHeightScore(held.second) >= 0; });
    redPointInfo.strengthen = isWorn(checkStrengthUp);
    redPointInfo.stageUp = isWorn(checkStageUp);
    redPointInfo.resolve = !getResolveList(kBlue, kPlainStages).empty();
    // The names are bound by position, so they must stay in the order in which the fields of
    // redPointInfo are declared.
    const auto [wear, strengthen, stageUp, resolve] = redPointInfo;
    ForceUpController::getInstance().setIdList(kWayWear, wear);
    ForceUpController::getInstance().setIdList(kWayStrengthen, strengthen);
    ForceUpController::getInstance().setIdList(kWayStageUp, stageUp);
    // Resolving gives no hint of its own above, yet it lights the dot, and Hooks::isDecorationDue
    // reads this value.
    curRedStage = wear || strengthen || stageUp || resolve;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = kRed, .state = curRedStage});
}

// --- Requests

void DecorationController::c13950() {
    // A kind left over here would be taken for that of the next answer, and every later one would
    // be off by one.
    asked_.clear();  // after a lost connection no answer comes any more,
    bagList.clear();  // and what was used meanwhile is gone
    Neter::send<msg::c13950>();
}
void DecorationController::c13951(int64_t id) {
    Neter::send<msg::c13951>([&](auto& r) { r.set_id(id); });
}
void DecorationController::c13952(int pos) {
    Neter::send<msg::c13952>([&](auto& r) { r.set_pos(pos); });
}
void DecorationController::c13953(int pos, Forging kind) {
    asked_.push_back(kind);
    Neter::send<msg::c13953>([&](auto& r) { r.set_pos(pos), r.set_type(kind); });
}
void DecorationController::c13954(int type, const std::vector<int64_t>& ids) {
    Neter::send<msg::c13954>([&](auto& r) { r.set_type(type), r.mutable_id_list()->Add(ids.begin(), ids.end()); });
}

void DecorationController::resolveDecoration(const BagItem& item) {
    // The id is copied, since the player may answer the dialog after the item has gone from the
    // bag.
    const auto resolve = [this, id = item.id] { c13954(0, {id}); };
    // Ornaments below the quality for strengthening go without a question. One with a raised stage
    // lists what comes back, and one at its first stage names the experience it yields.
    if (!isCanStrength(item.bid)) return resolve();
    if (item.stage > item.init_stage)
        return (void)SysDialogNewBox::show({.msgId = kAskReturns, .params = {returnsOf(item)}, .callback = resolve});
    SysDialogNewBox::show(
        {.msgId = kAskExp, .params = {DecorationConfig::getDataByBid(item.bid)["resolve_exp"].toText()}, .callback = resolve});
}

CONTROLLER(DecorationController)
OPENING(DecorationController, c13950)

// --- In the tips of ornaments

namespace {

DecorationController& decorations() { return DecorationController::getInstance(); }
// False for both values when the ornament cannot be strengthened at all, so neither the condition
// for "at the limit" nor the one for "not yet" holds for it.
bool canStill(const BagItem& item, bool isMost, int value) { return DecorationController::isCanStrength(item.bid) && isMost == value; }

}  // namespace

TIPS_CONDITION(decorationEquiped, [](const BagItem& item, int value) { return decorations().isEquiped(item.id) == value; })
TIPS_CONDITION(
    decorationStrenthen, [](const BagItem& item, int value) { return canStill(item, DecorationController::isStrengthMax(item), value); })
TIPS_CONDITION(decorationStage, [](const BagItem& item, int value) { return canStill(item, DecorationController::isStageMax(item), value); })
TIPS_BUTTON(WearDecoration, [](const BagItem& item) { decorations().c13951(item.id); })
TIPS_BUTTON(TakeDecoration, [](const BagItem& item) { decorations().c13952(item.pos); })
TIPS_BUTTON(resolveDecoration, [](const BagItem& item) { decorations().resolveDecoration(item); })
