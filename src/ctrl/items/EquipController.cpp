/*
 * Scores pieces of equipment, tests whether the own role may wear them, and leads a wearer through
 * the dialogs to the bag's request c10527. The scores and tests take what they need from config
 * tables, the RoleController and the worn pieces in the bag, and change nothing. Only checkCanWear
 * and the tip buttons at the end act: they send requests at once, or open a dialog whose callback
 * sends them. Such callbacks carry the id of a piece rather than a reference, since the answer
 * comes later.
 */
#include "ctrl/items/EquipController.h"

#include <algorithm>
#include <cmath>

#include "core/Controller.h"
#include "core/config/CareerConfig.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"

namespace {

// Equipment types run from 1 up to kRing, so it is the upper bound in isEquipmentItem as well as
// the test for a ring.
constexpr int kRing = 16, kRingChange = 504;
constexpr int kAskPoints = 31101, kTooFewPoints = 31102, kPointsSpent = 31103;

const RoleController& role() { return RoleController::getInstance(); }

// A kind without a config row is worth 0, so the scores need no check of their own.
double baseScore(int bid) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(bid);
    return info ? static_cast<double>(info->equipScore) : 0;
}

// Without an item the sum is 0: this is how a mere kind gets its score. scoreOf decides which
// score of a legend line counts.
double sumOfLegends(const BagItem* item, auto scoreOf) {
    double sum = 0;
    if (item)
        for (int id : item->chuanqi_ids) sum += scoreOf(id);
    return sum;
}

// The sum is compared with the role's free points, so one point is taken to raise an attribute by
// one.
int64_t sumOf(const std::vector<EquipController::Missing>& missing) {
    int64_t sum = 0;
    for (const auto& one : missing) sum += one.diff;
    return sum;
}

// In how many levels the role will have got that many points more; 0 when it never will.
int levelsFor(int64_t points) {
    // The table holds totals by level, so the gain is a difference. Say 100 points at the own
    // level, 104 at the next and 108 after it: for 6 more, 4 is too few and 8 is enough, which
    // gives 2.
    const int lev = role().roleBaseVo.lev, career = role().getCurCareer();
    const Value& table = GetConfig("rolePoint")["point"];
    const auto granted = [&](int at) {
        if (!table[at][career]) Logger::warn("角色加点配置错误", at, career);
        return table[at][career]["point"].toInt64();
    };
    const int64_t now = granted(lev);
    // Stops at the first level without a row. Without a cell for the own level and career there is
    // no total to count from, and the result is 0.
    for (int at = lev + 1; table[lev][career] && table[at]; ++at)
        if (granted(at) - now >= points) return at - lev;
    return 0;
}

}  // namespace

// --- Scores

double EquipController::getForeverScore(int bid, Level roleLv) {
    return EquipConfig::getForeverScore(bid, roleLv.value_or(role().roleBaseVo.lev));
}

double EquipController::getEquipScore(int bid, const BagItem* item, Level roleLv) {
    return baseScore(bid) + sumOfLegends(item, [](int id) { return EquipConfig::getEquipChuanQiAdd(id)["score"].toDouble(); }) +
        getForeverScore(bid, roleLv);
}

// Differs from getEquipScore in the source of the legend scores, and rounds their sum down once:
// 10.6 and 10.6 make 21, not 20.
double EquipController::getRealScore(int bid, const BagItem* item, Level roleLv) {
    return baseScore(bid) + std::floor(sumOfLegends(item, EquipConfig::getScoreById)) + getForeverScore(bid, roleLv);
}

double EquipController::getAvgScore(int bid, const BagItem* item, Level roleLv) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(bid);
    // Without an item the row of level 0 is taken, so a mere kind compares with a piece that was
    // never strengthened.
    const double strengthened = info ? EquipConfig::getEquipStrengthenData(info->type, item ? item->strengthen_level : 0)["score"].toDouble()
                                     : 0;
    return getEquipScore(bid, item, roleLv) + strengthened;
}

// --- Whether the role may wear it

bool EquipController::isEquipmentItem(int bid) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(bid);
    return info && info->type >= 1 && info->type <= kRing;
}

// Career 0 in the condition fits everybody.
bool EquipController::isEquipCareerMatchEx(const ItemInfoVo* info) {
    return info && (info->condition.career == 0 || info->condition.career == role().roleBaseVo.career);
}
bool EquipController::isEquipCareerMatch(const ItemInfoVo* info) {
    // A lower grade is enough: a role of grade 3 may wear what asks for 0 to 3. The career test
    // comes first and refuses null, so info is read only when there is one.
    return isEquipCareerMatchEx(info) && info->condition.careerSub <= role().roleBaseVo.career_sub;
}

std::vector<EquipController::Missing> EquipController::getEquipAttrCond(const ItemInfoVo& info) {
    std::vector<Missing> missing;
    for (const Value& needs : info.condition.attr.items()) {
        const int code = needs.at(0).toInt();
        const Value& attr = GameDataConfig::getGameInfo("role_attr", code);
        if (!attr) Logger::warn("未知的属性：", code);
        // The role's value is found by the name in the attribute's row. With 120 asked and 100
        // owned, the entry gets a diff of 20. An entry may carry an empty row, which users of the
        // list have to test before they name the attribute.
        const int64_t need = needs.at(1).toInt64(), own = role().roleInfoVo[attr["atom"].text()];
        if (own < need) missing.push_back({code, attr, need, need - own});
    }
    return missing;
}

bool EquipController::equipCondtionMatch(const ItemInfoVo* info) {
    // The career test must stay first: it refuses null before *info is taken.
    return isEquipCareerMatch(info) && sumOf(getEquipAttrCond(*info)) <= role().leftRolePoint;
}

// Career and grade are not tested here; the Wear button does that before it calls.
void EquipController::checkCanWear(const BagItem& item, int toPos) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid);
    if (!info) return;
    auto& bag = RoleBagController::getInstance();
    // Only without a given place: a caller that names one goes straight on to the attributes.
    if (toPos < 0 && info->type == kRing && bag.getEquipDataByType(kRing)) return (void)UIManager::loadUILayer(kRingChange, item);
    const auto missing = getEquipAttrCond(*info);
    if (missing.empty()) return bag.c10527(item.id, toPos);
    // An attribute without a row has no name for the dialogs, so nothing is asked and no points
    // are spent.
    if (!std::ranges::all_of(missing, [](const Missing& one) { return static_cast<bool>(one.attrDef); })) return;  // the log tells

    std::string needs, lacks;
    std::vector<KeyVal> points;
    for (const Missing& one : missing) {
        // Each text is put into the next form as its first part, and the last entry has a form of
        // its own. It is known by its address, so the loop has to go by reference: a copy would
        // never match.
        const std::string& form = Language::get("itemtips", &one == &missing.back() ? 20 : 21);
        needs = fill(form, needs, one.need, one.attrDef["elemDesc"].text());
        lacks = fill(form, lacks, one.diff, one.attrDef["elemDesc"].text());
        points.push_back({one.code, one.diff});
    }
    // Lacking 20 and 15 with 30 free points leaves 5, and the dialog tells in how many levels
    // those come. With 40 free it is -5, and the role is asked whether to spend the points.
    const int64_t more = sumOf(missing) - role().leftRolePoint;
    if (more > 0) return (void)SysDialogNewBox::show({.msgId = kTooFewPoints, .params = {needs, lacks, std::to_string(levelsFor(more))}});
    SysDialogNewBox::show({.msgId = kAskPoints, .params = {needs, lacks}, .callback = [this, points, id = item.id, toPos] {
                               RoleController::getInstance().c10242(points, *this, [id, toPos] {
                                   SysDialogNewBox::show({.msgId = kPointsSpent, .callback = [id, toPos] {
                                                              auto& held = RoleBagController::getInstance();
                                                              // Two dialogs and an answer lie between the click
                                                              // and this line, so the piece is looked up in the
                                                              // bag again.
                                                              if (held.roleBagList.contains(id)) held.c10527(id, toPos);
                                                          }});
                               });
                           }});
}

// --- What forging has made of it

bool EquipController::isEquipForged(const BagItem& item) {
    return item.strengthen_level || item.taozhuang_id || !item.jewels.empty() || !item.wash_attrs.empty() || item.jinglian_jewel.lev;
}

bool EquipController::isStrengthenMax(const BagItem& item) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid);
    // At the limit counts as done, and so does an unknown kind. A stage that allows 10 is at its
    // maximum with level 10.
    return !info || EquipConfig::getEquipStrengthenMaxLev(info->itemStage) <= item.strengthen_level;
}
// The last level is known by the lack of a row for the next one.
bool EquipController::isRefineMax(const BagItem& item) { return !EquipConfig::getJewelRefineData(item.pos, item.jinglian_jewel.lev + 1); }

int EquipController::gemIn(const BagItem& item, int hole) {
    // Searched by the hole's number, since the place in the list says nothing about the hole.
    const auto set = std::ranges::find(item.jewels, hole, &ItemJewel::pos);
    return set == item.jewels.end() ? 0 : set->bid;
}

bool EquipController::checkMoreGemHole(int bid, int pos) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(bid);
    const BagItem* worn = RoleBagController::getInstance().getEquipByPos(pos);
    // The new kind is asked about every hole that holds a gem now. If a gem sits in a hole that
    // opens at stage 5 and the kind is of stage 4, there is no room for it. With nothing worn
    // there, the answer is false.
    return info && worn && std::ranges::any_of(worn->jewels, [info](const ItemJewel& jewel) {
        const Value& hole = EquipConfig::getGemPosActCondition(info->type, jewel.pos);
        return !hole || hole["eqmStage"].toInt() > info->itemStage;
    });
}

bool EquipController::carriesOver(const ItemInfoVo& info, const BagItem& worn) {
    // Gems are compared by their number alone, not hole by hole as in checkMoreGemHole. Equal
    // limits are enough.
    return EquipConfig::getEquipStrengthenMaxLev(info.itemStage) >= worn.strengthen_level &&
        EquipConfig::getJewelNum(info.type, info.itemStage) >= static_cast<int>(worn.jewels.size());
}

std::map<int, int64_t> EquipController::getGemTotalAttr() {
    std::vector<ItemJewel> all;
    for (const auto& [id, item] : RoleBagController::getInstance().roleEquipList)
        all.insert(all.end(), item.jewels.begin(), item.jewels.end());
    return EquipConfig::getEquipGemTotalAttrs(all);
}

CONTROLLER(EquipController)

// --- In the tips of an item

namespace {

constexpr int kOtherGrade = 31107, kDismantle = 2103;  // dialogs
constexpr int kPink = 5;

void wear(const BagItem& item) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid);
    if (!info) return;
    if (EquipController::isEquipCareerMatch(info)) return EquipController::getInstance().checkCanWear(item);
    const int stage = info->condition.careerSub;
    const std::string& name = CareerConfig::getCareerName(role().roleBaseVo.career, stage);
    SysDialogNewBox::show(
        {.msgId = kOtherGrade, .params = {std::to_string(CareerConfig::getCareerSubLev(stage)), std::to_string(stage), name}});
}

bool takeOff(const BagItem& item) {
    // A strengthened piece is refused with a message and false; true says that the request went
    // out.
    if (item.strengthen_level > 0) return Message::showMsg(Language::get("itemtips", 53)), false;
    return RoleBagController::getInstance().c10528(item.id), true;
}

void dismantle(const BagItem& item) {
    SysDialogNewBox::show({.msgId = kDismantle, .callback = [id = item.id] { EquipController::getInstance().c11376(id); }});
}

}  // namespace

TIPS_CONDITION(Equiped, [](const BagItem& item, int value) { return RoleBagController::getInstance().getEquiped(item.id) == value; })
TIPS_CONDITION(Strenthen, [](const BagItem& item, int value) { return EquipController::isStrengthenMax(item) == value; })
TIPS_CONDITION(isCareer, [](const ItemTips& tips, int) { return EquipController::isEquipCareerMatchEx(ItemConfig::getItemByBid(tips.bid)); })
TIPS_CONDITION(isOperated, [](const BagItem& item, int value) {
    // For equipment, value chooses between forged (1) and untouched (0). Other items ignore value
    // and pass when they are not bound.
    return EquipController::isEquipmentItem(item.bid) ? EquipController::isEquipForged(item) == value : item.bind == 0;
})
TIPS_CONDITION(isPink, [](const ItemTips& tips, int) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(tips.bid);
    return info && info->quality == kPink;
})
TIPS_BUTTON(Wear, wear)
TIPS_BUTTON(TakeOff, takeOff)
TIPS_BUTTON(Dismantle, dismantle)
