// Spirit stones: wearing, raising, taking apart, buying and composing them.
#include <algorithm>
#include <set>

#include "core/config/SpiritConfig.h"
#include "mental.pb.h"
#include "practice/RoleRecord.h"
#include "practice/items/ItemUses.h"
#include "practice/items/SpiritStones.h"

namespace {

constexpr int kEssence = 28, kRefining = 29, kPieces = 30;  // currencies
constexpr int kStone = 800, kFragment = 804;  // types of items
constexpr int kTypes = 13, kHearts = 50;  // plain ones are 1 to 13, and 50 to 53
constexpr int kAlmostFull = 450;  // stones in the bag: from there on the client hears of all of them

// The slots live inside the message that reports them, so the state can be sent as it is. The bag
// below is kept the same way.
auto& slotsOf(Practice::Player& player) { return *player.state<msg::s12330>().mutable_spirit_pos_list(); }
auto& bagOf(Practice::Player& player) { return *player.state<msg::s12339>().mutable_spirit_list(); }
int freeCells(Practice::Player& player) { return SpiritConfig::getBagSize() - bagOf(player).size(); }

// The index alone carries type, quality and level; Spirit works them out from it.
Spirit spiritOf(const msg::SpiritStone& stone) { return {.id = stone.id(), .index = stone.spirit_index()}; }

msg::SpiritStone stoneOf(Practice::Player& player, int index) {
    const Spirit spirit{.index = index};
    msg::SpiritStone stone;
    // Each stone gets an id of its own, even among equal ones, since the client names stones by
    // id.
    stone.set_id(RoleRecord::of(player).newItemId());
    stone.set_spirit_index(index);
    // These three repeat what the index says. Code that changes the index of a stone has to change
    // them along with it.
    stone.set_type(spirit.type());
    stone.set_qlty(spirit.qlty());
    stone.set_lev(spirit.lev());
    return stone;
}

msg::SpiritSlot* slotAt(Practice::Player& player, int index) {
    auto& slots = slotsOf(player);
    const auto slot = std::ranges::find(slots, index, &msg::SpiritSlot::index);
    // A closed slot gives null just like one that doesn't exist, so callers needn't ask whether it
    // is open.
    return slot == slots.end() || !slot->is_open() ? nullptr : &*slot;
}

const msg::SpiritStone* inBag(Practice::Player& player, int64_t id) {
    const auto& bag = bagOf(player);
    const auto stone = std::ranges::find(bag, id, &msg::SpiritStone::id);
    // The pointer leads into the bag and is good until the bag changes; who removes stones must
    // copy first.
    return stone == bag.end() ? nullptr : &*stone;
}

msg::SpiritSlot* wearing(Practice::Player& player, int64_t id) {
    auto& slots = slotsOf(player);
    // An empty slot has a stone with id 0, so without the test of id a request for 0 would find
    // it.
    const auto slot = std::ranges::find_if(slots, [id](const msg::SpiritSlot& one) { return id && one.spirit().id() == id; });
    return slot == slots.end() ? nullptr : &*slot;
}

void put(Practice::Player& player, const std::vector<msg::SpiritStone>& stones) {
    if (stones.empty()) return;
    msg::s12337 news;
    for (const msg::SpiritStone& stone : stones) *bagOf(player).Add() = *news.add_spirit_list() = stone;
    // Near the limit the whole bag is sent in place of the news. The stones are in the bag
    // already, so both ways tell of them. Room is checked by the callers, not here.
    if (bagOf(player).size() >= kAlmostFull) player.send(player.state<msg::s12339>());
    else player.send(news);
}
void gain(Practice::Player& player, const std::vector<int>& kinds) {
    std::vector<msg::SpiritStone> stones;
    for (const int kind : kinds) stones.push_back(stoneOf(player, kind));
    put(player, stones);
}

void remove(Practice::Player& player, const std::set<int64_t>& ids) {
    auto& bag = bagOf(player);
    // Stones are removed in one pass, keeping the order of the others.
    bag.erase(std::remove_if(bag.begin(), bag.end(), [&](const msg::SpiritStone& stone) { return ids.contains(stone.id()); }), bag.end());
    msg::s12338 gone;
    for (const int64_t id : ids) gone.add_list(id);
    if (gone.list_size()) player.send(gone);
}

void worn(Practice::Player& player) {
    // To be called after the slots have changed: the client gets them anew and the role is
    // updated, as the stones give attributes.
    player.send(player.state<msg::s12330>());
    RoleRecord::of(player).update();
}

bool openSlots(Practice::Player& player) {
    auto& slots = slotsOf(player);
    bool isNew = false;
    // Goes through the slots of the config, so one that is new there is added to the player's
    // state. The result is true just when a slot has opened in this call, and no slot is closed
    // again.
    for (const auto& [index, row] : SpiritConfig::getHoleCnf().entries()) {
        const int number = Value(index).toInt();
        auto slot = std::ranges::find(slots, number, &msg::SpiritSlot::index);
        if (slot == slots.end()) {
            slots.Add()->set_index(number);
            // Adding may move the storage, so the place is found again from the end instead of
            // using the old one.
            slot = slots.end() - 1;
        }
        if (slot->is_open() || row["open_lev"].toInt() > RoleRecord::of(player).base().lev()) continue;
        slot->set_is_open(1);
        isNew = true;
    }
    return isNew;
}

// The plain types that a stone takes: two stones with a common one can't be worn together.
std::set<int> partsOf(const Spirit& spirit) {
    std::set<int> parts;
    for (const Value& part : SpiritConfig::getBaseCellByType(spirit.type(), spirit.qlty()).items()) parts.insert(part.toInt());
    // A plain stone has no such list and counts as its own type.
    return parts.empty() ? std::set{spirit.type()} : parts;
}

// Where it would be worn, and which slots would lose theirs.
std::vector<msg::SpiritSlot*> placesFor(Practice::Player& player, const Spirit& spirit) {
    // Hearts have one slot of their own. If it is worn already, it is still returned, and the old
    // heart gives way.
    if (SpiritConfig::checkSpiritHeart(spirit.type())) {
        msg::SpiritSlot* slot = slotAt(player, SpiritConfig::HeartSlot);
        return slot ? std::vector{slot} : std::vector<msg::SpiritSlot*>();
    }
    const std::set<int> parts = partsOf(spirit);
    std::vector<msg::SpiritSlot*> places;
    msg::SpiritSlot* empty = nullptr;
    for (int index = 1; index < SpiritConfig::HeartSlot; ++index) {
        msg::SpiritSlot* slot = slotAt(player, index);
        if (!slot) continue;
        // Remembers the first empty slot while the search goes on, since a later slot may hold a
        // stone that clashes.
        if (!slot->spirit().id()) empty = empty ? empty : slot;
        else if (std::ranges::any_of(partsOf(spiritOf(slot->spirit())), [&](int part) { return parts.contains(part); }))
            places.push_back(slot);
    }
    // An empty slot is used just when nothing clashes. A stone of types 1 and 2 that meets worn
    // ones of 1 and of 2 gets both their slots, and an empty one stays empty. The result is thus
    // either slots with stones or a single empty one.
    if (places.empty() && empty) places.push_back(empty);
    return places;
}

// Any of that quality; of the stones some are crystals.
int anyStone(Practice::Player& player, int quality) {
    constexpr int kCrystalChance = 20;
    Practice& practice = player.practice();
    // A throw of 1 to 20 out of 100 gives a crystal; otherwise the 13 plain types are equally
    // likely.
    return SpiritConfig::getSpiritId(
        practice.random(1, 100) <= kCrystalChance ? SpiritConfig::Crystal : practice.random(1, kTypes), quality);
}
int anyHeart(Practice::Player& player, int quality) { return SpiritConfig::getSpiritId(kHearts + player.practice().random(0, 3), quality); }

}  // namespace

bool SpiritStones::drop(Practice::Player& player, int bid, int64_t count) {
    const ItemInfoVo& info = ItemConfig::infoOf(bid);
    // All or nothing: for other items, or with too few cells for the whole count, it returns false
    // and has changed nothing.
    if (info.type != kStone || freeCells(player) < count) return false;
    std::vector<int> kinds;
    // Each stone is drawn anew, so one drop can bring different types, though of the same quality.
    for (int64_t i = 0; i < count; ++i) kinds.push_back(anyStone(player, info.quality));
    gain(player, kinds);
    return true;
}

namespace {

// Opens gifts, and what is made of essence.
std::string use(Practice::Player& player, const msg::BagItem& item, int64_t count) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid());
    constexpr int kBox = 625, kHeart = 803, kBestHeart = 3, kEssenceOfFragment = 300;
    // Fragments turn into essence and need no cell, so they come before the check of room. Four of
    // them give 1200. An empty text tells the caller that the use went well.
    if (info.type == kFragment) return RoleRecord::of(player).addAsset(kEssence, kEssenceOfFragment * count), "";
    if (freeCells(player) < count) return "神识背包空间不足";
    msg::s12343 shown;
    shown.set_item_bid(info.bid);
    // A box brings hearts of quality 0 to 3, a heart item one of quality 3 for each piece, and
    // anything else a stone of the item's quality.
    for (int64_t i = 0; i < count; ++i)
        shown.add_spirit_ids(info.type == kBox ? anyHeart(player, player.practice().random(0, kBestHeart))
                : info.type == kHeart          ? anyHeart(player, kBestHeart)
                                               : anyStone(player, info.quality));
    // The same ids that are shown are given, so the draw happens once and the two can't differ.
    gain(player, {shown.spirit_ids().begin(), shown.spirit_ids().end()});
    player.send(shown);
    return "";
}
// Runs when the program starts and registers the use; the constant exists for that effect alone.
[[maybe_unused]] const bool isUsed = ItemUses::add(
    [](const ItemInfoVo& info) { return info.type == kFragment || ItemConfig::isSpritGift(info.bid); }, use);

}  // namespace

GIVES_ATTRS(SpiritStones) {
    for (const msg::SpiritSlot& slot : slotsOf(player)) attrs.add(SpiritConfig::getAttrs(spiritOf(slot.spirit()).conf()));
}

// Who begins at a high level wears some that fit it, has better ones in the bag, and some to take apart and to compose.
NEW_ROLE {
    const int lev = role.base().lev();
    if (!openSlots(player)) return;
    const int quality = std::min(lev / 120, 3), rises = lev / 30;
    for (const int index : {1, 2, 3, 5, SpiritConfig::HeartSlot})
        if (msg::SpiritSlot* slot = slotAt(player, index))
            *slot->mutable_spirit() = stoneOf(
                player, SpiritConfig::getSpiritId(index == SpiritConfig::HeartSlot ? kHearts : index, quality, std::max(rises - index, 1)));
    std::vector<int> held{
        SpiritConfig::getSpiritId(1, quality + 1), SpiritConfig::getSpiritId(21, quality), SpiritConfig::getSpiritId(60, 3)};
    for (int type = 1; type <= kTypes; ++type) held.push_back(SpiritConfig::getSpiritId(type, type % 4, 1 + type % 3));
    for (int heart = 0; heart < 4; ++heart) held.push_back(SpiritConfig::getSpiritId(kHearts + heart, 3 - heart % 2));
    for (int crystal = 0; crystal < 5; ++crystal) held.push_back(SpiritConfig::getSpiritId(SpiritConfig::Crystal, crystal));
    gain(player, held);
    for (const auto& [currency, amount] : {std::pair(kEssence, 100 * lev), {kPieces, 10 * lev}, {kRefining, 2 * lev}})
        role.addAsset(currency, amount);
}

// The slots are sent just if this level has opened one.
NEW_LEVEL {
    if (openSlots(player)) player.send(player.state<msg::s12330>());
}

PRACTICE(c12330) {
    // Comes first, so the answer already has the slots that the present level allows.
    openSlots(player);
    player.send(player.state<msg::s12330>());
    player.send(player.state<msg::s12339>());
}

PRACTICE(c12331) {
    msg::s12331 sum;
    sum.set_power(RoleRecord::of(player).powerFrom(RoleRecord::SpiritStones));
    Attrs attrs;
    // The same sum as the role gets from its worn stones, put together anew for display.
    for (const msg::SpiritSlot& slot : slotsOf(player)) attrs.add(SpiritConfig::getAttrs(spiritOf(slot.spirit()).conf()));
    for (const auto& [code, value] : attrs.all) {
        msg::SpiritAttr& attr = *sum.add_spirit_attrs();
        attr.set_code(code);
        attr.set_val(static_cast<int64_t>(value));
    }
    player.send(sum);
}

PRACTICE(c12332) {
    const msg::SpiritStone* held = inBag(player, request.id());
    if (!held || held->type() == SpiritConfig::Crystal) return player.refuse<msg::s12332>("此神识无法佩戴");
    // A copy, because held points into the bag, from which the stone is removed below.
    const msg::SpiritStone stone = *held;
    const std::vector<msg::SpiritSlot*> places = placesFor(player, spiritOf(stone));
    if (places.empty())
        return player.refuse<msg::s12332>(
            SpiritConfig::checkSpiritHeart(stone.type()) ? "魂心槽尚未开启" : "没有空闲的神识槽，请先卸下其他神识");
    std::vector<msg::SpiritStone> before;
    // If anything is taken off, each of the places held a stone, so before and places have the
    // same order and length. Putting the stones back below relies on it.
    for (msg::SpiritSlot* slot : places)
        if (slot->spirit().id()) before.push_back(slot->spirit()), slot->clear_spirit();
    // The one added is the cell that the new stone leaves. With a full bag one stone can be
    // exchanged, but two that give way don't fit: 0 + 1 < 2.
    if (freeCells(player) + 1 < static_cast<int>(before.size())) {
        for (size_t i = 0; i < before.size(); ++i) *places[i]->mutable_spirit() = before[i];
        return player.refuse<msg::s12332>("神识背包空间不足");
    }
    *places.front()->mutable_spirit() = stone;
    // First out, then in, so the bag doesn't exceed its size in between.
    remove(player, {stone.id()});
    put(player, before);
    player.grant<msg::s12332>("佩戴成功");
    worn(player);
}

PRACTICE(c12333) {
    msg::SpiritSlot* slot = slotAt(player, request.pos());
    if (!slot || !slot->spirit().id()) return player.refuse<msg::s12333>("尚未佩戴神识");
    if (!freeCells(player)) return player.refuse<msg::s12333>("神识背包空间不足");
    // Copied before the slot is cleared, which empties the original.
    const msg::SpiritStone stone = slot->spirit();
    slot->clear_spirit();
    put(player, {stone});
    player.grant<msg::s12333>("已卸下");
    worn(player);
}

// What was composed falls back into its parts, and what its composing cost comes back.
PRACTICE(c12335) {
    if (request.list().empty()) return;
    RoleRecord& role = RoleRecord::of(player);
    std::set<int64_t> gone;
    std::vector<int> parts;
    std::map<int, int64_t> assets;
    for (const int64_t id : request.list()) {
        const msg::SpiritStone* stone = inBag(player, id);
        // Ids that are unknown or named twice are passed over, so a stone pays once. Worn stones
        // aren't in the bag and can't be taken apart here.
        if (!stone || !gone.insert(id).second) continue;
        // The essence spent on raising depends on the level, which conf takes from the stone's
        // index.
        assets[kEssence] += spiritOf(*stone).conf()["exp"].toInt64();
        // Plain stones have no recipe: the loop then finds no parts, and no cost is returned for
        // them.
        const Value& recipe = SpiritConfig::getBaseCompose(stone->type(), stone->qlty());
        for (const Value& part : recipe["cost_spirits"].items())
            parts.push_back(SpiritConfig::getSpiritId(part.at(0).toInt(), part.at(1).toInt()));
        if (recipe) assets[recipe["cost_assets"].at(0).toInt()] += recipe["cost_assets"].at(1).toInt64();
    }
    if (gone.empty()) return player.refuse<msg::s12335>("没有可分解的神识");
    // The cells of the stones that go are free for the parts: with 1 free cell, 3 stones and 5
    // parts, 1 + 3 < 5 and the request is refused before anything has changed.
    if (freeCells(player) + static_cast<int>(gone.size()) < static_cast<int>(parts.size()))
        return player.refuse<msg::s12335>("神识背包空间不足");
    remove(player, gone);
    gain(player, parts);
    for (const auto& [currency, amount] : assets)
        if (amount) role.addAsset(currency, amount);
    player.grant<msg::s12335>();
}

PRACTICE(c12336) {
    msg::SpiritSlot* slot = slotAt(player, request.pos());
    if (!slot || !slot->spirit().id()) return player.refuse<msg::s12336>("尚未佩戴神识");
    const Spirit spirit = spiritOf(slot->spirit());
    // No next row in the config means the highest level.
    if (!spirit.nextConf()) return player.refuse<msg::s12336>("神识已满级");
    if (!RoleRecord::of(player).pay(kEssence, spirit.conf()["nextExp"].toInt64())) return player.refuse<msg::s12336>("神识精华不足");
    // The levels of a stone have indexes in a row, so the next level is the next index. The level
    // is kept apart and has to rise with it.
    slot->mutable_spirit()->set_spirit_index(spirit.index + 1);
    slot->mutable_spirit()->set_lev(spirit.lev() + 1);
    player.grant<msg::s12336>();
    worn(player);
}

PRACTICE(c12340) {
    // The settings are kept in the message with which c12341 reports them.
    auto& kept = player.state<msg::s12341>();
    kept.set_is_auto_resolve(request.is_auto_resolve());
    kept.set_resolve_qlty(request.resolve_qlty());
    player.send(msg::s12340());
}
PRACTICE(c12341) {
    msg::s12341 kept = player.state<msg::s12341>();
    // Changes a copy: before a choice is made the client sees at least 1, while the state stays as
    // it was.
    kept.set_resolve_qlty(std::max(kept.resolve_qlty(), 1));
    player.send(kept);
}

PRACTICE(c12342) {
    const auto offers = SpiritConfig::getExchangeList();
    // The result points into offers, so that list has to stay until the end of the handler.
    const auto offer = std::ranges::find(offers, request.spirit_id(), &SpiritConfig::Offer::id);
    msg::s12342 answer;
    answer.set_spirit_id(request.spirit_id());
    if (offer == offers.end()) return player.refuse("没有此神识", answer);
    if (RoleRecord::of(player).base().lev() < offer->lev) return player.refuse("等级不足，无法兑换", answer);
    if (!freeCells(player)) return player.refuse("神识背包空间不足", answer);
    // Paying comes after level and room, so a refusal takes no pieces.
    if (!RoleRecord::of(player).pay(kPieces, offer->piece)) return player.refuse("神识碎片不足", answer);
    gain(player, {offer->id});
    player.grant("", answer);
}

// Worn stones serve, too. What the materials have learned goes over to the new one.
PRACTICE(c12344) {
    const Spirit made{.index = request.spirit_id()};
    const Value& recipe = SpiritConfig::getBaseCompose(made.type(), made.qlty());
    const auto& kinds = recipe["cost_spirits"].items();
    // Just the first level can be asked for; higher ones come from the essence in the materials.
    if (!recipe || made.lev() != 1) return player.refuse<msg::s12344>("没有此神识");
    if (RoleRecord::of(player).base().lev() < recipe["required_lev"].toInt()) return player.refuse<msg::s12344>("等级不足，无法合成");
    // used holds the ids of the materials, fromBag those that don't come from a slot. The
    // difference between them decides about room and the update at the end.
    std::set<int64_t> used, fromBag;
    int64_t essence = 0;
    for (const int64_t id : request.cost_spirit()) {
        const msg::SpiritSlot* slot = wearing(player, id);
        const msg::SpiritStone* stone = slot ? &slot->spirit() : inBag(player, id);
        // The number of stones accepted so far is the place in the recipe, so materials must come
        // in its order. A third stone for a recipe of two is refused, and so is an id named twice.
        // Nothing has been changed up to here.
        const size_t at = used.size();
        if (!stone || at >= kinds.size() || stone->type() != kinds[at].at(0).toInt() || stone->qlty() != kinds[at].at(1).toInt() ||
            !used.insert(id).second)
            return player.refuse<msg::s12344>("合成材料有误");
        essence += SpiritConfig::getCanAddExp(stone->type(), stone->qlty(), stone->lev());
        if (!slot) fromBag.insert(id);
    }
    // Too many were refused in the loop; this catches too few.
    if (used.size() != kinds.size()) return player.refuse<msg::s12344>("合成材料有误");
    // A stone from the bag leaves a cell for the new one. If the materials are all worn, none
    // becomes free.
    if (fromBag.empty() && !freeCells(player)) return player.refuse<msg::s12344>("神识背包空间不足");
    if (!RoleRecord::of(player).pay(recipe["cost_assets"].at(0).toInt(), recipe["cost_assets"].at(1).toInt64()))
        return player.refuse<msg::s12344>("合成材料不足");
    // Ids from the bag aren't found in a slot and are left for remove.
    for (const int64_t id : used)
        if (msg::SpiritSlot* slot = wearing(player, id)) slot->clear_spirit();
    remove(player, fromBag);
    // The gathered essence decides the level. Level 1 is the index itself, so for level 4 it adds
    // 4 - 1 = 3.
    gain(player, {made.index + SpiritConfig::getExpCanUpLevData(made.index, essence)["lev"].toInt() - 1});
    player.grant<msg::s12344>("合成成功");
    // Unequal sizes mean that at least one worn stone was used, so slots and attributes have
    // changed.
    if (fromBag.size() != used.size()) worn(player);
}
