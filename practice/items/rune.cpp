// Runes: wearing, raising, resolving, composing and exchanging them.
#include "practice/items/Runes.h"

#include <algorithm>
#include <set>

#include "core/config/RuneConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/items/ItemUses.h"
#include "rune.pb.h"

namespace {

// Essence raises worn runes, pieces buy runes in the exchange, and stones pay for composing.
constexpr int kEssence = 15, kPieces = 16, kStones = 17;  // currencies
constexpr int kBagSize = 200, kSlots = 8, kToken = 33130, kBox = 32760;

// Holds the runes not worn and, in unlock, the types opened so far.
msg::s12300& bagOf(Practice::Player& player) { return player.state<msg::s12300>(); }
// Only opened slots are in this list, so its length is the number of open slots.
auto& slotsOf(Practice::Player& player) { return *player.state<msg::s12301>().mutable_list(); }

// A rune stores only type, quality and level; its attributes and prices are looked up here each
// time. Raising it therefore needs no more than a new level.
const Value& rowOf(const msg::Rune& rune) { return RuneConfig::getRuneById(rune.type(), rune.qly(), rune.lev()); }

// The id passed in names a kind in the config, with its level. The rune gets an item id of its
// own, which the requests then use.
msg::Rune runeOf(Practice::Player& player, int id) {
    const Value& row = RuneConfig::getRuneInfoById(id);
    msg::Rune rune;
    rune.set_id(RoleRecord::of(player).newItemId());
    rune.set_type(row["type"].toInt());
    rune.set_qly(row["qly"].toInt());
    rune.set_lev(row["lev"].toInt());
    return rune;
}

// Searches by pos, since the index in the list is not the position. Null means that the slot is
// not open.
msg::RuneSlot* slotAt(Practice::Player& player, int pos) {
    auto& slots = slotsOf(player);
    const auto slot = std::ranges::find(slots, pos, &msg::RuneSlot::pos);
    return slot == slots.end() ? nullptr : &*slot;
}

// Points into the bag, so it must not be used after a change of the bag.
const msg::Rune* inBag(Practice::Player& player, int64_t id) {
    const auto& bag = bagOf(player).list();
    const auto rune = std::ranges::find(bag, id, &msg::Rune::id);
    return rune == bag.end() ? nullptr : &*rune;
}

msg::RuneSlot* wearing(Practice::Player& player, int64_t id) {
    auto& slots = slotsOf(player);
    // An empty slot has a rune with id 0. Without the test of id, a request for 0 would find the
    // first empty slot and take it for a worn rune.
    const auto slot = std::ranges::find_if(slots, [id](const msg::RuneSlot& one) { return id && one.rune().id() == id; });
    return slot == slots.end() ? nullptr : &*slot;
}

// Adds to the bag and tells the client in one message. It does not ask for room; that is up to the
// callers.
void put(Practice::Player& player, const std::vector<msg::Rune>& runes) {
    msg::s12305 news;
    for (const msg::Rune& rune : runes) *bagOf(player).add_list() = *news.add_rune() = rune;
    if (!runes.empty()) player.send(news);
}

// Says nothing to the client. Each caller does so in its own way: wearing and composing send
// s12304, resolving lists the ids in its answer.
void remove(Practice::Player& player, const std::set<int64_t>& ids) {
    auto& bag = *bagOf(player).mutable_list();
    bag.erase(std::remove_if(bag.begin(), bag.end(), [&](const msg::Rune& rune) { return ids.contains(rune.id()); }), bag.end());
}

void tellPower(Practice::Player& player) {
    msg::s12302 power;
    power.set_power(RoleRecord::of(player).powerFrom(RoleRecord::Runes));
    Attrs attrs;
    // The same sum that GIVES_ATTRS(Runes) hands to the role, so the two must change together.
    for (const msg::RuneSlot& slot : slotsOf(player)) attrs.add(rowOf(slot.rune())["attr"]);
    for (const auto& [code, value] : attrs.all) {
        msg::RuneAttr& attr = *power.add_list();
        attr.set_code(code);
        // The client gets whole numbers; a fraction is cut off here, after the summing.
        attr.set_value(static_cast<int64_t>(value));
    }
    player.send(power);
}

void changed(Practice::Player& player, const msg::RuneSlot& slot) {
    msg::s12307 change;
    *change.mutable_pos() = slot;
    player.send(change);
}

// To be called after any change of what is worn. The role is updated first, because tellPower()
// asks it for the power.
void worn(Practice::Player& player) {
    RoleRecord::of(player).update();
    tellPower(player);
}

// What its floor has opened; gives the new ones.
std::vector<int> openSlots(Practice::Player& player) {
    std::vector<int> opened;
    for (int pos = 1; pos <= kSlots; ++pos) {
        // Skips slots already there, so this can be called at any time and adds only what is new.
        // getRunePosCost gives the floor that the slot needs.
        if (slotAt(player, pos) || RuneConfig::getRunePosCost(pos) > runeTowerFloor(player)) continue;
        msg::RuneSlot& slot = *slotsOf(player).Add();
        slot.set_pos(pos);
        slot.set_is_open(1);
        opened.push_back(pos);
    }
    return opened;
}

std::vector<int> openTypes(Practice::Player& player) {
    std::vector<int> opened;
    // Changes the stored list in place, so a type is reported as new only once.
    auto& known = *bagOf(player).mutable_unlock();
    for (const Value& type : RuneConfig::getAllType().items()) {
        const int id = type.toInt();
        // Reaching the floor exactly is enough: a type of floor 10 opens at 10, not at 11.
        if (std::ranges::find(known, id) != known.end() || RuneConfig::getTypeFloor(id) > runeTowerFloor(player)) continue;
        known.Add(id);
        opened.push_back(id);
    }
    return opened;
}

// Two worn runes may not give the same attribute, even if they differ in type. One common code is
// enough to refuse.
bool sharesAttribute(Practice::Player& player, const msg::Rune& rune, int pos) {
    for (const msg::RuneSlot& slot : slotsOf(player)) {
        // The rune in this slot is about to be replaced, so it does not count. Otherwise a better
        // rune of the same type could not take its place.
        if (slot.pos() == pos) continue;
        // Each entry of attr begins with the code of the attribute; the amounts play no part here.
        for (const Value& its : rowOf(slot.rune())["attr"].items())
            for (const Value& own : rowOf(rune)["attr"].items())
                if (its.at(0) == own.at(0)) return true;
    }
    return false;
}

}  // namespace

// put() can fill the bag beyond its size, so this stops at 0: 198 runes leave 2 places, 203 leave
// 0.
int freeRunePlaces(Practice::Player& player) { return std::max(kBagSize - bagOf(player).list_size(), 0); }

// Takes config ids, one rune for each, and a repeated id gives several. Room has to be checked
// before the call.
void gainRunes(Practice::Player& player, const std::vector<int>& ids) {
    std::vector<msg::Rune> runes;
    for (const int id : ids) runes.push_back(runeOf(player, id));
    put(player, runes);
}

namespace {

std::string openRuneBox(Practice::Player& player, const msg::BagItem& box, int64_t count) {
    constexpr int kStonesOfBox = 5;
    // Each box gives one rune, so count boxes need count places. Checked first, before anything is
    // drawn or given.
    if (freeRunePlaces(player) < count) return "符文背包空间不足";
    const auto& runes = RuneConfig::getRuneDrop(box.bid()).items();
    // Serves as the tally, too: the runes and stones are given from this message, so what is shown
    // and what is received cannot differ.
    msg::s12326 shown;
    shown.set_item_bid(box.bid());
    shown.set_rune_compose_st(static_cast<int>(kStonesOfBox * count));
    // Each box draws on its own from the whole list, so the same rune can come twice. Three boxes
    // give three runes and 15 stones.
    for (int64_t i = 0; i < count; ++i)
        shown.add_rune(runes.at(static_cast<size_t>(player.practice().random(0, static_cast<int>(runes.size()) - 1))).toInt());
    gainRunes(player, {shown.rune().begin(), shown.rune().end()});
    RoleRecord::of(player).addAsset(kStones, shown.rune_compose_st());
    player.send(shown);
    return "";
}
// The variable exists only so that its initialisation registers the handler, before any request is
// served. Every item that has a rune drop in the config counts as a box.
[[maybe_unused]] const bool opensBoxes = ItemUses::add(
    [](const ItemInfoVo& info) { return static_cast<bool>(RuneConfig::getRuneDrop(info.bid)); }, openRuneBox);

}  // namespace

int runeTowerFloor(Practice::Player& player) { return player.state<msg::s12325>().tower_id(); }

void passRuneTower(Practice::Player& player, int floor) {
    auto& tower = player.state<msg::s12325>();
    // The floor only rises; passing a lower or the same one again opens nothing and sends nothing.
    if (floor <= tower.tower_id()) return;
    // Must be set before openSlots() and openTypes(), which read the floor from this state.
    tower.set_tower_id(floor);
    // One message for each new slot, whereas the new types below go out together.
    for (const int pos : openSlots(player)) {
        msg::s12311 slot;
        slot.set_pos(pos);
        player.grant("", slot);
    }
    msg::s12323 types;
    for (const int type : openTypes(player)) types.add_unlock(type);
    if (types.unlock_size()) player.send(types);
    // A copy, so that the type set for this message does not stay in the stored state.
    msg::s12325 passed = tower;
    passed.set_type(1);
    player.send(passed);
}

GIVES_ATTRS(Runes) {
    for (const msg::RuneSlot& slot : slotsOf(player)) attrs.add(rowOf(slot.rune())["attr"]);
}

// A role without an open slot is told nothing.
NEW_LEVEL {
    if (slotsOf(player).size()) tellPower(player);  // which grows with the role
}

// Who begins at a high level wears runes that fit it, has better ones in the bag, and some to take apart.
NEW_ROLE {
    constexpr int kFirstLevel = 65, kFloors = 80;
    const int lev = role.base().lev();
    if (lev < kFirstLevel) return;
    passRuneTower(player, floorAfter(std::min((lev - 60) / 5, kFloors)));
    const int quality = std::min(lev / 100, 3), rises = 1 + lev / 60;
    const int slots = slotsOf(player).size();
    for (msg::RuneSlot& slot : slotsOf(player))
        if (slot.pos() == 1 || slot.pos() < slots)
            *slot.mutable_rune() = runeOf(player, RuneConfig::getRuneId(slot.pos(), quality, std::max(rises - slot.pos() / 2, 1)));
    std::vector<int> held{RuneConfig::getRuneId(2, quality + 1), RuneConfig::getRuneId(slots, quality, 2)};
    for (int type = 1; type <= 17; ++type) held.push_back(RuneConfig::getRuneId(type, type % 3));
    for (const int type : {1, 2, 3}) held.push_back(RuneConfig::getRuneId(type, 3, type));
    for (int crystal = 0; crystal < 4; ++crystal) held.push_back(RuneConfig::getRuneId(RuneConfig::Crystal, crystal));
    gainRunes(player, held);
    for (const auto& [currency, amount] : {std::pair(kEssence, 60 * lev), {kPieces, 20 * lev}, {kStones, lev}})
        role.addAsset(currency, amount);
    for (const auto& [item, count] : {std::pair(kToken, 12), {kBox, 3}}) role.addItem(item, count);
}

PRACTICE(c12300) {
    // Catches up on types that the floor allows but that are not yet listed. The result is not
    // needed, as the whole bag message carries the list.
    openTypes(player);
    player.send(bagOf(player));
}

PRACTICE(c12301) {
    // Adds any slot that is due before the list goes out, so even a player who has passed no floor
    // gets those that need none.
    openSlots(player);
    player.send(player.state<msg::s12301>());
    tellPower(player);
}

PRACTICE(c12325) { player.send(player.state<msg::s12325>()); }

PRACTICE(c12303) {
    msg::RuneSlot* slot = slotAt(player, request.pos());
    const msg::Rune* rune = inBag(player, request.id());
    if (!slot) return player.refuse<msg::s12303>("此符文槽尚未开启");
    if (!rune || !RuneConfig::isWearable(rune->type())) return player.refuse<msg::s12303>("此符文无法镶嵌");
    // Asked with the position, so that the rune to be replaced is left out of the comparison.
    if (sharesAttribute(player, *rune, request.pos())) return player.refuse<msg::s12303>("已镶嵌相同属性的符文");
    // Copied before the slot is overwritten; its id is 0 if the slot was empty.
    const msg::Rune before = slot->rune();
    *slot->mutable_rune() = *rune;
    // Only after the rune has been copied into the slot, since rune points into the bag.
    remove(player, {request.id()});
    msg::s12304 gone;
    gone.add_id(request.id());
    player.send(gone);
    // The old rune takes the place that the new one has just left, so a bag of 200 goes to 199 and
    // back, and no check for room is needed.
    if (before.id()) put(player, {before});
    changed(player, *slot);
    player.grant<msg::s12303>("镶嵌成功");
    worn(player);
}

PRACTICE(c12316) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s12316 answer;
    answer.set_type(request.type());
    int64_t essence = 0, stones = 0;
    std::set<int64_t> resolved;
    // The field color carries the ids of the runes. Only the bag is searched, so worn runes are
    // passed over.
    for (const int64_t id : request.color()) {
        const msg::Rune* rune = inBag(player, id);
        // The insertion fails for an id already seen, so a repeated id pays only once.
        if (!rune || !resolved.insert(id).second) continue;
        // What the level is worth by its row, plus the experience the rune itself carries.
        essence += rowOf(*rune)["exp"].toInt64() + rune->exp();
        // Looked up by type and quality without the level, so a raised rune gives the same stones
        // as a fresh one.
        stones += RuneConfig::getRuneComposeDataById(RuneConfig::getRuneId(rune->type(), rune->qly()))["compose_stone"].toInt64();
        answer.add_list(id);
    }
    if (resolved.empty()) return player.refuse("没有可分解的符文", answer);
    remove(player, resolved);
    role.addAsset(kEssence, essence);
    if (stones) role.addAsset(kStones, stones);
    player.grant("分解成功", answer);
}

// Raises a worn rune by one level; those in the bag are refused.
PRACTICE(c12317) {
    msg::RuneSlot* slot = wearing(player, request.id());
    if (!slot) return player.refuse<msg::s12317>("尚未镶嵌此符文");
    msg::Rune& rune = *slot->mutable_rune();
    // No row for the next level means that this was the last. Checked before paying, so nothing is
    // taken for a level that does not exist.
    if (!RuneConfig::getRuneById(rune.type(), rune.qly(), rune.lev() + 1)) return player.refuse<msg::s12317>("符文已满级");
    // The price stands in the row of the present level, so it must be read before the level is
    // raised.
    if (!RoleRecord::of(player).pay(kEssence, rowOf(rune)["nextExp"].toInt64())) return player.refuse<msg::s12317>("符文精华不足");
    rune.set_lev(rune.lev() + 1);
    changed(player, *slot);
    player.grant<msg::s12317>();
    worn(player);
}

PRACTICE(c12321) { player.send(player.state<msg::s12321>()); }

PRACTICE(c12322) {
    const auto& goods = RuneConfig::getExchangeList().items();
    const auto row = std::ranges::find(goods, request.id(), [](const Value& one) { return one["id"].toInt(); });
    msg::s12322 answer;
    answer.set_id(request.id());
    answer.set_num(request.num());
    // Turning away numbers below 1 here keeps the price and the vector size below positive.
    if (row == goods.end() || request.num() <= 0) return player.refuse("没有此符文", answer);
    if (request.num() > freeRunePlaces(player)) return player.refuse("符文背包空间不足", answer);
    auto& all = *player.state<msg::s12321>().mutable_list();
    auto bought = std::ranges::find(all, request.id(), &msg::RuneBought::id);
    const int limit = (*row)["limitNum"].toInt();
    // A limit of 0 means none. With a limit of 5 and 3 bought, 2 more pass and 3 are refused.
    if (limit && (bought == all.end() ? 0 : bought->buy_num()) + request.num() > limit) return player.refuse("已达兑换上限", answer);
    // The last check, as it takes the pieces when it succeeds.
    if (!RoleRecord::of(player).pay(kPieces, (*row)["pieces"].toInt64() * request.num())) return player.refuse("符文碎片不足", answer);
    if (bought == all.end()) {
        all.Add()->set_id(request.id());
        // Adding can move the list in memory, so the iterator is taken again and not reused.
        bought = all.end() - 1;
    }
    bought->set_buy_num(bought->buy_num() + request.num());
    // The same config id num times; each rune still gets its own item id.
    gainRunes(player, std::vector(static_cast<size_t>(request.num()), request.id()));
    player.grant("兑换成功", answer);
}

// Worn runes serve, too. What the materials have learned goes over to the new one.
PRACTICE(c12327) {
    const Value& recipe = RuneConfig::getRuneComposeDataById(request.rune_id());
    // Each entry names a type and a quality, and their order matters below.
    const auto& kinds = recipe["cost_runes"].items();
    if (!recipe || recipe["rune_tower_id"].toInt() > runeTowerFloor(player)) return player.refuse<msg::s12327>("尚未解锁此符文");
    std::set<int64_t> used;
    int64_t exp = 0;
    int fromBag = 0;
    for (const int64_t id : request.cost_runes()) {
        const msg::RuneSlot* slot = wearing(player, id);
        // A worn rune is used where it sits; only if no slot has it is the bag searched.
        const msg::Rune* rune = slot ? &slot->rune() : inBag(player, id);
        // The number accepted so far is also the index of the next entry in the recipe, so the
        // client must send the materials in its order.
        const size_t at = used.size();
        // The insertion stands last and so runs only for a fitting rune. It fails for a repeated
        // id, which keeps one rune from filling two entries.
        if (!rune || at >= kinds.size() || rune->type() != kinds[at].at(0).toInt() || rune->qly() != kinds[at].at(1).toInt() ||
            !used.insert(id).second)
            return player.refuse<msg::s12327>("合成材料有误");
        exp += RuneConfig::getCanAddExp(rowOf(*rune));
        // Counts the materials that will free a place in the bag; worn ones free none.
        fromBag += !slot;
    }
    // The loop refuses too many or wrong materials, but too few show only here.
    if (used.size() != kinds.size()) return player.refuse<msg::s12327>("合成材料有误");
    // With a full bag, one material from it makes the room: 0 + 1. If all are worn, a place must
    // be free already.
    if (freeRunePlaces(player) + fromBag < 1) return player.refuse<msg::s12327>("符文背包空间不足");
    if (!RoleRecord::of(player).pay(kStones, recipe["compose_stone"].toInt64())) return player.refuse<msg::s12327>("符文石不足");
    msg::s12304 gone;
    for (const int64_t id : used) {
        // The emptied slot is told at once; bag runes are gathered into one message.
        if (msg::RuneSlot* slot = wearing(player, id)) slot->clear_rune(), changed(player, *slot);
        else gone.add_id(id);
    }
    // The ids of worn materials are in the set as well, but match nothing in the bag.
    remove(player, used);
    if (gone.id_size()) player.send(gone);
    // The experience of all materials decides at which level the new rune begins.
    const Value& made = RuneConfig::getExpCanUpLevData(recipe["rune_id"].toInt(), exp);
    gainRunes(player, {RuneConfig::getRuneId(made["type"].toInt(), made["qly"].toInt(), made["lev"].toInt())});
    player.grant<msg::s12327>("合成成功");
    // Composing may have emptied slots, so attributes and power are worked out again.
    worn(player);
}
