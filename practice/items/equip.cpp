// Forging what a role wears.
#include <algorithm>

#include "core/config/ComposeConfig.h"
#include "core/config/EquipConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "dungeon.pb.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Points.h"

namespace EquipPos = GameConfig::EquipPos;
using GameConfig::BagCode::Bag, GameConfig::BagCode::Equip;

namespace {

constexpr int kGold = 2, kCoinBind = 5, kSoul = 22;  // currencies
// The lowest quality that can carry a suit, and the lowest item stage that can be refined.
constexpr int kOrange = 3, kRefineStage = 7;
constexpr int kLines = 4;  // of washing
constexpr double kSoulWatch = 3;  // seconds

// Only free washes raise the "wash" count, so paid ones never eat into the allowance. An allowance
// of 3 with 1 counted leaves 2; the lower bound of 0 matters when the configured allowance is
// smaller than today's count.
int freeWashes(Practice::Player& player) {
    return std::max(0, GetConfig("forgeValue")["daily_wash_free"].toInt() - player.timesToday("wash"));
}

// Does `work` to the worn piece, which tells why it can't, or nothing when it was done. The client knows what has changed before the answer.
template <class Answer> void forge(Practice::Player& player, int64_t id, std::string_view done, auto work) {
    RoleRecord& role = RoleRecord::of(player);
    msg::BagItem* piece = role.item(Equip, id);
    Answer answer;
    answer.set_eqm_item_id(id);
    // An empty answer from `work` means success, any other text is the refusal shown to the
    // player. The item info is looked up before `work` runs, so it describes the piece as it was.
    // `work` is called only with a piece that was found, and needs no null test of its own.
    const std::string why = piece ? work(role, *piece, ItemConfig::infoOf(piece->bid())) : "尚未穿戴此装备";
    // Read after `work`, so that a free wash just used is already subtracted. The test is made at
    // compile time: answers without this field skip the line altogether.
    if constexpr (requires { answer.today_free_rest(); }) answer.set_today_free_rest(freeWashes(player));
    // A refusal leaves before changed(), so `work` should give its reasons before it alters the
    // piece or takes payment.
    if (!why.empty()) return player.refuse(why, answer);
    role.changed(*piece, Equip);
    player.grant(done, answer);
}

// An empty list of costs counts as held, which makes payAll succeed without taking anything.
bool holdsAll(RoleRecord& role, const Value& costs) {
    return std::ranges::all_of(
        costs.items(), [&](const Value& cost) { return role.itemNum(cost["itemBid"].toInt()) >= cost["itemNum"].toInt64(); });
}
// The whole list is checked before the first item is taken, as there is no way here to hand back a
// part. That is also why the results of takeItem need no look.
bool payAll(RoleRecord& role, const Value& costs) {  // all of it or nothing
    if (!holdsAll(role, costs)) return false;
    for (const Value& cost : costs.items()) role.takeItem(cost["itemBid"].toInt(), cost["itemNum"].toInt64());
    return true;
}

// The pointer leads into the stored list itself, so a change made through it changes the worn
// piece. Null means that nothing is worn at this place.
msg::BagItem* wornAt(RoleRecord& role, int pos) {
    auto& worn = *role.store(Equip)->mutable_items();
    const auto found = std::ranges::find(worn, pos, &msg::BagItem::pos);
    return found == worn.end() ? nullptr : &*found;
}

// --- Gems

msg::ItemJewel* gemIn(msg::BagItem& piece, int hole) {
    // Only filled holes have an entry in the list. Null therefore means an empty hole, whether it
    // is open or not; isOpen answers that separately.
    const auto found = std::ranges::find(*piece.mutable_jewels(), hole, &msg::ItemJewel::pos);
    return found == piece.mutable_jewels()->end() ? nullptr : &*found;
}

// A hole without a row in the table is never open. With a row, both the stage of the piece and the
// vip level of the role must be reached.
bool isOpen(RoleRecord& role, const ItemInfoVo& info, int hole) {
    const Value& needs = EquipConfig::getGemPosActCondition(info.type, hole);
    return needs && info.itemStage >= needs["eqmStage"].toInt() && role.base().vip_lv() >= needs["vip"].toInt();
}

// Taking the gem is the last thing that can fail, so a refusal costs nothing. After it the hole
// either swaps its gem or gets its first entry.
std::string setGem(RoleRecord& role, msg::BagItem& piece, const ItemInfoVo& info, int hole, int gem) {
    if (!isOpen(role, info, hole)) return "宝石孔尚未开启";
    if (EquipConfig::getGemDataById(gem)["type"].toInt() != EquipConfig::getGemPosType(info.type, hole)) return "此孔无法镶嵌该宝石";
    if (!role.takeItem(gem, 1)) return "宝石不足";
    if (msg::ItemJewel* former = gemIn(piece, hole)) {
        // The former gem goes back first, because its id is overwritten in the next step.
        role.addItem(former->bid(), 1);
        former->set_bid(gem);
    } else {
        // The new entry needs its hole number, since gemIn finds gems by that and not by their
        // order in the list.
        auto* set = piece.add_jewels();
        set->set_pos(hole);
        set->set_bid(gem);
    }
    return "";
}

std::string takeGem(RoleRecord& role, msg::BagItem& piece, int hole) {
    const msg::ItemJewel* gem = gemIn(piece, hole);
    if (!gem) return "此孔没有宝石";
    // Room is checked before the gem leaves its hole, so that a full bag refuses the request with
    // nothing changed.
    if (!role.freeCells()) return "背包空间不足，请先整理背包";
    role.addItem(gem->bid(), 1);
    piece.mutable_jewels()->erase(piece.jewels().begin() + (gem - &piece.jewels(0)));
    return "";
}

std::string raiseGem(RoleRecord& role, msg::BagItem& piece, int hole) {
    msg::ItemJewel* gem = gemIn(piece, hole);
    // For an empty hole the id 0 is looked up, which must have no row. The test on the row then
    // also guards the uses of the gem pointer further down.
    const Value& row = EquipConfig::getGemDataById(gem ? gem->bid() : 0);
    if (!row) return "此孔没有宝石";
    if (!row["nextBid"].toInt()) return "宝石已达最高等级";
    const int64_t copper = ComposeConfig::getGemUpCoinCost(gem->bid());
    // Copper is only compared here and paid after the gems are taken. Otherwise a lack of gems
    // would be found when the copper was already gone.
    if (role.asset(kCoinBind) < copper) return "铜钱不足";
    // The price is further gems of the same kind. The one in the hole is not taken out but turned
    // into the next kind.
    if (!role.takeItem(gem->bid(), row["costItemNum"].toInt64())) return "宝石不足";
    role.pay(kCoinBind, copper);
    gem->set_bid(row["nextBid"].toInt());
    return "";
}

// Feeds up to `count` pieces of one material into the piece. The stored exp is progress within the
// current level only, and the row of a level tells what it takes to leave it. Suppose level 0
// needs 100, level 1 needs 200 and a material gives 150: the first one leads to level 1 with 50
// left, the second to level 2 with 0.
std::string refine(RoleRecord& role, msg::BagItem& piece, const ItemInfoVo& info, int material, int64_t count) {
    const auto& costs = EquipConfig::getJewelRefineCostData(piece.pos()).items();
    const auto cost = std::ranges::find_if(costs, [material](const Value& one) { return one["item_bid"].toInt() == material; });
    const auto rowOf = [&](int lev) -> const Value& { return EquipConfig::getJewelRefineData(piece.pos(), lev); };
    auto& refining = *piece.mutable_jinglian_jewel();
    if (info.itemStage < kRefineStage) return "7阶装备才可精炼";
    // A level can be left only if the next one has a row. The loops below use the same test, so
    // the table alone sets the highest level.
    if (!rowOf(refining.lev() + 1)) return "精炼等级已满";
    // The material must be among those listed for this place. This test comes before the loop
    // reads its exp through the iterator.
    if (cost == costs.end() || count <= 0 || role.itemNum(material) < count) return "精炼材料不足";
    int64_t used = 0;
    // Stops as soon as the highest level is reached, and `used` then holds fewer than `count`, so
    // the rest stays with the role.
    for (; used < count && rowOf(refining.lev() + 1); ++used) {
        refining.set_exp(refining.exp() + (*cost)["exp"].toInt64());
        // One piece of material may be worth several levels, hence a loop. The exp is subtracted
        // before the level goes up, because both lines read the row of the current level.
        while (rowOf(refining.lev() + 1) && refining.exp() >= rowOf(refining.lev())["exp"].toInt64()) {
            refining.set_exp(refining.exp() - rowOf(refining.lev())["exp"].toInt64());
            refining.set_lev(refining.lev() + 1);
        }
        // Exp left over at the highest level is dropped, as there is nothing it could count
        // towards.
        if (!rowOf(refining.lev() + 1)) refining.set_exp(0);
    }
    role.takeItem(material, used);
    return "";
}

// --- Washing

int openLines(const msg::BagItem& piece) { return std::max(1, piece.wash_hole()); }
// Unlocking belongs to the place and not to the piece, so another piece worn there can be washed
// as well. The list is filled by c11307.
bool isUnlocked(Practice::Player& player, int pos) { return std::ranges::count(player.state<msg::s11306>().pos_list(), pos) > 0; }

// New attributes for all lines but the locked ones, one of them at least `best` tenths of its base value.
void roll(Practice& practice, msg::BagItem& piece, const std::set<int>& locked, int best) {
    std::vector<int> codes, rolled;
    // The pool of attribute codes that may still be given out. It must hold enough codes for all
    // lines, since no code appears twice among those rolled.
    for (const auto& [code, row] : GetConfig("eqmWash")["attrCode"].entries()) codes.push_back(Value(code).toInt());
    while (piece.wash_attrs_size() < openLines(piece)) piece.add_wash_attrs();
    // A locked line keeps its attribute, so its code leaves the pool and no other line can get it
    // too. The remaining lines are the ones to roll.
    for (int line = 1; line <= piece.wash_attrs_size(); ++line)
        if (locked.contains(line)) std::erase(codes, piece.wash_attrs(line - 1).attr_code());
        else rolled.push_back(line);
    // At least one line must be unlocked here, or there would be nothing to pick from. wash makes
    // sure of it before it calls.
    const int lucky = rolled[static_cast<size_t>(practice.random(0, static_cast<int>(rolled.size()) - 1))];
    int64_t score = 0;
    for (int line = 1; line <= piece.wash_attrs_size(); ++line) {
        auto& attr = *piece.mutable_wash_attrs(line - 1);
        if (!locked.contains(line)) {
            const auto code = codes.begin() + practice.random(0, static_cast<int>(codes.size()) - 1);
            // The lucky line with a `best` of 70 gets 70 to 100 tenths, that is 7 to 10 times the
            // base value. Any other line draws its upper limit first: if that is 40, it ends
            // between 1 and 4 times the base.
            const int tenths = line == lucky && best ? practice.random(best, 100)
                                                     : practice.random(10, practice.random(10, 100));  // high ones are rare
            attr.set_attr_code(*code);
            attr.set_attr_value(EquipConfig::getEquipWashAttrBaseVal(*code) * tenths / 10);
            // Removed only after its last use, because erasing makes the iterator invalid.
            codes.erase(code);
        }
        // Locked lines count for the score too, so it is summed anew over all of them. Each
        // product is cut to a whole number before it is added: a value of 15 with a base score of
        // 0.5 adds 7.
        score += static_cast<int64_t>(
            static_cast<double>(attr.attr_value()) * GetConfig("eqmWash")["attrCode"][attr.attr_code()]["baseScore"].toDouble());
    }
    piece.set_wash_score(score);
}

// All refusals come before the first change. A free wash spares only the base item; the extra item
// of types 3 and 4 and the gold of type 2 are due in any case.
std::string wash(Practice::Player& player, RoleRecord& role, msg::BagItem& piece, int type, const std::set<int>& locked) {
    constexpr int kBest[] = {0, 0, 50, 70, 90};  // by type: purple, orange, red
    // The price depends on how many lines are locked, not on which.
    const Value& row = EquipConfig::getEquipWashCost(static_cast<int>(locked.size()));
    if (!isUnlocked(player, piece.pos())) return "该部位尚未解锁洗炼";
    // Keeps the type within kBest, whose element 0 is never used.
    if (type < 1 || type > 4) return "洗炼方式有误";
    // The set is sorted, so its first and last element are enough to check the range. A lock needs
    // a line that has an attribute already, and one open line must stay free for roll: with 3 open
    // lines at most 2 can be locked.
    if (!locked.empty() &&
        (*locked.begin() < 1 || *locked.rbegin() > piece.wash_attrs_size() || static_cast<int>(locked.size()) >= openLines(piece)))
        return "锁定的属性有误";
    // Held in a variable because the count goes up below, and the choice must not change between
    // the check and the payment.
    const bool isFree = freeWashes(player) > 0;
    // The empty Value makes the whole choice a temporary, which the reference keeps alive until
    // the end of the function. For types 1 and 2 it has to read as an amount of nothing.
    const Value &base = row["baseItem"], &extra = type == 3 ? row["orangeItem"] : type == 4 ? row["redItem"] : Value();
    const auto holds = [&role](const Value& cost) { return role.itemNum(cost.at(0).toInt()) >= cost.at(1).toInt64(); };
    if ((!isFree && !holds(base)) || !holds(extra)) return "洗炼材料不足";
    // pay both tests and takes, so it stands after the checks of the items. Nothing can be refused
    // any more once the gold is gone.
    if (type == 2 && !role.pay(kGold, row["purpleGold"].toInt64())) return "元宝不足";
    if (isFree) ++player.timesToday("wash");
    else role.takeItem(base.at(0).toInt(), base.at(1).toInt64());
    role.takeItem(extra.at(0).toInt(), extra.at(1).toInt64());
    // The locks are remembered by place in the same state that c11306 sends to the client.
    entryOf(*player.state<msg::s11306>().mutable_lock_list(), piece.pos()).mutable_lock_seqs()->Assign(locked.begin(), locked.end());
    roll(player.practice(), piece, locked, kBest[type]);
    return "";
}

// --- Cast souls

int clearedFloor(Practice::Player& player) { return player.state<msg::KeptDungeons>().mystery_floor(); }

// All places, with what is open by now.
msg::s11383& soulsOf(Practice::Player& player) {
    auto& souls = RoleRecord::of(player).souls;
    for (int pos = 0; const Value& place : GetConfig("castSoul")["posRank"].items()) {
        // The number of a place is its position in the configured list, counted from 0.
        auto& soul = entryOf(*souls.mutable_castsoul(), pos++);
        // Rank and level start at 1, so a new entry, or one with 0, is raised to that. Higher
        // values stay as they are.
        soul.set_rank(std::max(1, soul.rank()));
        soul.set_lev(std::max(1, soul.lev()));
        // is_lock is set when a place has been opened, contrary to what it sounds like. can_open
        // is worked out anew on each call, so a floor cleared since the last one shows at once.
        soul.set_can_open(!soul.is_lock() && place["unlockFloor"].toInt() <= clearedFloor(player));
    }
    return souls;
}

// An opened one, or one to be opened; nothing for a wrong place.
msg::CastSoul* soulAt(Practice::Player& player, int pos) {
    // Going through soulsOf brings can_open up to date before the caller reads it. The pointer
    // leads into the stored entry, which c11380 and c11381 change through it.
    auto& souls = *soulsOf(player).mutable_castsoul();
    const auto found = std::ranges::find(souls, pos, &msg::CastSoul::pos);
    return found == souls.end() ? nullptr : &*found;
}

// Its next level or rank; the price, or why there is none.
struct Step {
    // What the soul will have after the step, not what it has now.
    int rank = 0, lev = 0;
    int64_t price = 0;
    // Empty means that the step can be taken right now.
    std::string why = {};
};
// Only works out the step and changes nothing, so soulDots can ask it for each place as often as
// it likes. c11381 does the paying and raising.
Step nextStep(Practice::Player& player, const msg::CastSoul& soul) {
    RoleRecord& role = RoleRecord::of(player);
    const bool isTop = soul.lev() >= EquipConfig::getCastSoulCnf(soul.pos(), soul.rank())["maxLev"].toInt();
    // At the highest level of a rank the step leads to level 1 of the next one. With a maxLev of
    // 10, rank 2 level 10 becomes rank 3 level 1, while rank 2 level 4 becomes level 5. The price
    // is that of the present rank and level.
    Step step{soul.rank() + isTop, isTop ? 1 : soul.lev() + 1,
        EquipConfig::getCastSoulNeed(soul.pos(), soul.rank(), soul.lev())["virtualSoul"].toInt64()};
    // The row of the rank that the step leads to. It can differ from the present one only when the
    // rank rises; a missing row then means that there is no higher rank.
    const Value& rank = EquipConfig::getCastSoulCnf(soul.pos(), step.rank);
    const msg::BagItem* worn = wornAt(role, soul.pos());
    // The first reason that applies is the one told. The missing row is tested before its floor is
    // read, and the price comes last.
    if (!soul.is_lock()) step.why = "该部位尚未开启铸魂";
    else if (!worn) step.why = "该部位尚未穿戴装备";
    else if (!rank) step.why = "已达到铸魂上限";
    else if (isTop && rank["unlockFloor"].toInt() > clearedFloor(player))
        step.why = fill("通关降妖秘境%s层后方可升阶", rank["unlockFloor"].toInt());
    else if (role.asset(kSoul) < step.price) step.why = "器魂不足";
    return step;
}

// Marks the places where the player can do something now: open one, or pay for its next step.
msg::s11384 soulDots(Practice::Player& player) {
    msg::s11384 dots;
    for (const msg::CastSoul& soul : soulsOf(player).castsoul())
        if (soul.can_open() || nextStep(player, soul).why.empty()) dots.add_poslist(soul.pos());
    // The price is in the row of the present level, as in c11382. The next level must exist too,
    // or the mark would stay on at the highest one.
    const Value& row = EquipConfig::getProtectSoulCnf(soulsOf(player).soullev());
    dots.set_protected_soul(
        EquipConfig::getProtectSoulCnf(soulsOf(player).soullev() + 1) && RoleRecord::of(player).asset(kSoul) >= row["consume"].toInt64());
    return dots;
}

// The souls belong to the places: what is worn there has them, what was taken off has none.
void castOnWorn(Practice::Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    const auto give = [&role](msg::BagItem& piece, std::string_view bagCode, int rank, int lev) {
        // Pieces that already fit are left alone, so calling this often sends no needless changes.
        if (piece.cast_soul_rank() == rank && piece.cast_soul_lev() == lev) return;
        piece.set_cast_soul_rank(rank);
        piece.set_cast_soul_lev(lev);
        role.changed(piece, bagCode);
    };
    // A place not yet opened gives 0 and 0, although its own entry already shows rank and level 1.
    for (const msg::CastSoul& soul : soulsOf(player).castsoul())
        if (msg::BagItem* worn = wornAt(role, soul.pos()))
            give(*worn, Equip, soul.is_lock() ? soul.rank() : 0, soul.is_lock() ? soul.lev() : 0);
    for (msg::BagItem& item : *role.store(Bag)->mutable_items()) give(item, Bag, 0, 0);
}

}  // namespace

PRACTICE(c11301) {
    RoleRecord& role = RoleRecord::of(player);
    msg::BagItem* piece = role.item(Equip, request.eqm_item_id());
    // Without a piece the id 0 is looked up, only so that the reference has something to refer to.
    // The refusal below comes before row() touches the piece.
    const ItemInfoVo& info = ItemConfig::infoOf(piece ? piece->bid() : 0);
    const int most = EquipConfig::getEquipStrengthenMaxLev(info.itemStage);
    // Reads the level anew at each call, so the loop below meets the row of each level it reaches.
    const auto row = [&]() -> const Value& { return EquipConfig::getEquipStrengthenData(info.type, piece->strengthen_level()); };
    if (!piece) return player.refuse<msg::s11301>("尚未穿戴此装备");
    if (piece->strengthen_level() >= most) return player.refuse<msg::s11301>("已达到该装备的强化上限");
    if (!role.pay(kCoinBind, row()["coin"].toInt64())) return player.refuse<msg::s11301>("铜钱不足");
    const int before = piece->strengthen_level();
    int64_t exp = piece->strengthen_exp() + player.practice().random(row()["addExpMin"].toInt(), row()["addExpMax"].toInt());
    // The level goes up only after its exp was subtracted. If level 3 needs 100 and level 4 needs
    // 120, an exp of 250 leads to level 5 with 30 left.
    for (; piece->strengthen_level() < most && exp >= row()["expMax"].toInt64(); piece->set_strengthen_level(piece->strengthen_level() + 1))
        exp -= row()["expMax"].toInt64();
    piece->set_strengthen_exp(piece->strengthen_level() < most ? exp : 0);
    role.changed(*piece, Equip);
    earnPoints(player, Aim::Strengthen);
    // The text stays empty when the exp grew but no level was gained.
    player.grant<msg::s11301>(piece->strengthen_level() > before ? fill("强化等级提升至%s级", piece->strengthen_level()) : "");
}

// Here and in the next two requests `pos` is the number of a hole in the piece, not a place where
// something is worn.
PRACTICE(c11302) {
    forge<msg::s11302>(player, request.eqm_item_id(), "镶嵌成功",
        [&](auto& role, auto& piece, auto& info) { return setGem(role, piece, info, request.pos(), request.item_bid()); });
}
PRACTICE(c11303) {
    forge<msg::s11303>(
        player, request.eqm_item_id(), "已取下宝石", [&](auto& role, auto& piece, auto&) { return takeGem(role, piece, request.pos()); });
}
PRACTICE(c11304) {
    forge<msg::s11304>(player, request.eqm_item_id(), "宝石升级成功",
        [&](auto& role, auto& piece, auto&) { return raiseGem(role, piece, request.pos()); });
}
PRACTICE(c11315) {
    forge<msg::s11315>(player, request.eqm_item_id(), "精炼成功",
        [&](auto& role, auto& piece, auto& info) { return refine(role, piece, info, request.item_bid(), request.num()); });
}

PRACTICE(c11306) {
    // A copy, so that the number of free washes goes into the answer without being written to the
    // stored state.
    msg::s11306 answer = player.state<msg::s11306>();
    answer.set_today_free_rest(freeWashes(player));
    player.send(answer);
}

PRACTICE(c11307) {
    const Value& lev = EquipConfig::getEquipPosWashOpenLev(request.pos());
    msg::s11307 answer;
    answer.set_pos(request.pos());
    // A place without a configured level can't be unlocked. Refusing one that is already in the
    // list keeps it there only once.
    if (!lev || RoleRecord::of(player).base().lev() < lev.toInt() || isUnlocked(player, request.pos()))
        return player.refuse("无法解锁该洗炼位", answer);
    player.state<msg::s11306>().add_pos_list(request.pos());
    player.grant("洗炼位已解锁", answer);
}

PRACTICE(c11308) {
    forge<msg::s11308>(player, request.eqm_item_id(), "已开启新的洗炼属性", [&](RoleRecord& role, msg::BagItem& piece, auto&) {
        if (!isUnlocked(player, piece.pos())) return "该部位尚未解锁洗炼";
        if (openLines(piece) >= kLines) return "洗炼属性已全部开启";
        if (!role.pay(kGold, GetConfig("forgeValue")["wash_hole_gold"].toInt64())) return "元宝不足";
        // A stored 0 already counts as one open line, so the first purchase writes 2. The line
        // gets its attribute at the next roll.
        piece.set_wash_hole(openLines(piece) + 1);
        return "";
    });
}

PRACTICE(c11309) {
    forge<msg::s11309>(player, request.eqm_item_id(), "洗炼成功", [&](auto& role, auto& piece, auto&) {
        // Building a set removes repeated locks and sorts them, which wash relies on: 2, 1, 2
        // counts as the two locks 1 and 2.
        return wash(player, role, piece, request.type(), {request.lock_seqs().begin(), request.lock_seqs().end()});
    });
}

// The second suit is forged over the first one.
PRACTICE(c11360) {
    forge<msg::s11360>(player, request.eqm_item_id(), "套装打造成功", [&](RoleRecord& role, msg::BagItem& piece, const ItemInfoVo& info) {
        const int type = request.type(), suit = EquipConfig::getEquipSuitId(type, info.type, info.itemStage);
        // The suit follows from the piece itself; the id in the request only has to agree with it.
        if (!suit || suit != request.taozhuang_id()) return "此装备没有套装";
        if (info.quality < kOrange || piece.chuanqi_star() < type) return "此装备品质或星级不足";
        // Suits go up one type at a time. A piece without one has to read as type 0, so type 1
        // needs a bare piece and type 2 one that carries a suit of type 1.
        if (EquipConfig::getEquipSuitData(piece.taozhuang_id())["type"].toInt() != type - 1)
            return type == 1 ? "此装备已有套装" : "需先打造普通套装";
        if (!payAll(role, EquipConfig::getEquipSuitCost(suit, info.type)[type == 1 ? "costItems" : "fixItems"])) return "套装材料不足";
        piece.set_taozhuang_id(suit);
        return "";
    });
}

// Pink equipment gives back the stones of its suit, and the gems that are set into it.
PRACTICE(c11376) {
    RoleRecord& role = RoleRecord::of(player);
    constexpr int kPink = 5, kSuitStone = 20721;
    const msg::BagItem* held = role.item(Bag, request.eqm_id());
    // A copy, because the gems are still needed after the item was taken from the bag. An item
    // that isn't there becomes an empty one, which the check of the quality has to turn away.
    const msg::BagItem piece = held ? *held : msg::BagItem();
    const ItemInfoVo& info = ItemConfig::infoOf(piece.bid());
    if (info.quality != kPink || EquipPos::Invalid == GameConfig::EquipTypePos(info.type))
        return player.refuse<msg::s11376>("此物无法拆解");
    if (role.freeCells() < piece.jewels_size()) return player.refuse<msg::s11376>("背包空间不足，请先整理背包");
    msg::ItemSale gone;
    gone.set_id(request.eqm_id());
    gone.set_num(1);
    role.take(Bag, {gone});
    // As many stones as the stage of the piece: one of stage 7 gives 7.
    std::vector<Reward> back{{.bid = kSuitStone, .num = info.itemStage}};
    for (const msg::ItemJewel& gem : piece.jewels()) back.push_back({.bid = gem.bid(), .num = 1});
    role.gainAll(back);
    player.grant<msg::s11376>("拆解成功");
}

// --- Cast souls

PRACTICE(c11380) {
    msg::CastSoul* soul = soulAt(player, request.pos());
    msg::s11380 answer;
    answer.set_pos(request.pos());
    if (!soul || !soul->can_open()) return player.refuse("该部位尚不能开启铸魂", answer);
    // The place counts as opened from here on, and castOnWorn can pass its rank and level to what
    // is worn there.
    soul->set_is_lock(1);
    soul->set_can_open(0);
    castOnWorn(player);
    player.grant("", answer);
}

PRACTICE(c11381) {
    msg::CastSoul* soul = soulAt(player, request.pos());
    // The step is complete before anything is changed. For a wrong place it holds nothing but the
    // reason, which the refusal below picks up.
    const Step step = soul ? nextStep(player, *soul) : Step{.why = "该部位无法铸魂"};
    msg::s11381 answer;
    answer.set_pos(request.pos());
    if (!step.why.empty()) return player.refuse(step.why, answer);
    // nextStep has compared this price with what the role has, so the result isn't looked at
    // again.
    RoleRecord::of(player).pay(kSoul, step.price);
    soul->set_rank(step.rank);
    soul->set_lev(step.lev);
    castOnWorn(player);
    answer.set_rank(step.rank);
    answer.set_lev(step.lev);
    player.grant("", answer);
}

PRACTICE(c11382) {
    auto& souls = soulsOf(player);
    msg::s11382 answer;
    // A refusal tells the present level; after success it is overwritten with the new one.
    answer.set_lev(souls.soullev());
    if (!EquipConfig::getProtectSoulCnf(souls.soullev() + 1)) return player.refuse("护魂等级已满", answer);
    if (!RoleRecord::of(player).pay(kSoul, EquipConfig::getProtectSoulCnf(souls.soullev())["consume"].toInt64()))
        return player.refuse("器魂不足", answer);
    souls.set_soullev(souls.soullev() + 1);
    RoleRecord::of(player).update();
    answer.set_lev(souls.soullev());
    player.grant("", answer);
}

PRACTICE(c11383) { player.send(soulsOf(player)); }

PRACTICE(c11384) { player.send(soulDots(player)); }

// Also after a lost connection, when nobody asks for them.
PRACTICE_AFTER(c10200) {
    // `told` starts out empty, so the first check sends the marks even if there are none. It lives
    // in the timer's own function and so starts afresh with each new timer.
    player.every(kSoulWatch, [&player, told = std::optional<std::string>()]() mutable {
        const msg::s11384 now = soulDots(player);
        // exchange stores the new state and gives back the former one, so the marks are sent only
        // when they differ from the last check.
        if (std::exchange(told, now.SerializeAsString()) != now.SerializeAsString()) player.send(now);
    });
}

PRACTICE_AFTER(c10527) { castOnWorn(player); }
PRACTICE_AFTER(c10528) { castOnWorn(player); }

// --- Rings

PRACTICE(c11386) {
    RoleRecord& role = RoleRecord::of(player);
    // A place below the first ring is treated like an empty one, so nothing but rings can be
    // raised here.
    msg::BagItem* ring = request.pos() >= EquipPos::Ring1 ? wornAt(role, request.pos()) : nullptr;
    const ItemInfoVo& info = ItemConfig::infoOf(ring ? ring->bid() : 0);
    const Value& row = EquipConfig::getRingStageUpData(info.itemStage);
    // The next ring keeps its quality and goes up one stage; 0 means that there is none.
    const int next = EquipConfig::getRingBidByStage(info.itemStage + 1, info.quality);
    msg::s11386 answer;
    answer.set_pos(request.pos());
    if (!ring) return player.refuse("该部位没有戒指", answer);
    if (!row || !next) return player.refuse("戒指已达最高阶", answer);
    if (role.base().career_sub() < row["careerSubLimit"].toInt()) return player.refuse("转职阶数不足", answer);
    // The last test, as it takes the stones at once when all of them are there.
    if (!payAll(role, row["costItems"])) return player.refuse("升阶石不足", answer);
    ring->set_bid(next);
    ring->set_taozhuang_id(0);  // that of its old stage
    // Comes after the new id is set, so that it works on the ring of the new stage, with the
    // number of stars unchanged.
    if (ring->chuanqi_star()) makeLegendary(*ring, ring->chuanqi_star());
    role.changed(*ring, Equip);
    player.grant("戒指升阶成功", answer);
}
