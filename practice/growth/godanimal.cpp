// God animals: what they wear, their own bag, and their help in fight.
#include <algorithm>

#include "core/config/GodAnimalConfig.h"
#include "core/config/ItemConfig.h"
#include "godanimal.pb.h"
#include "practice/RoleRecord.h"
#include "practice/growth/GodAnimals.h"

using Player = Practice::Player;

namespace {

// Keeps two states for each role: s13911 with the animals, their worn pieces and the bids that
// help, and s13913 with a separate bag for pieces. A request first checks its conditions, then
// moves pieces between bag and animal through extract, remove and put, where the latter two also
// tell the client. It ends in grant, which sends the answer and then recalculates the role, so the
// state must be final before that call. Only animals in follow_bids give attributes, and taking a
// piece off without a replacement ends the animal's help.
constexpr int kWearable = 1, kMaterial = 2;  // `is_part`
constexpr int kParts = 5, kLevel = 330, kGold = 2, kBoundCopper = 5;

// A fresh state has help_num 0, which is raised to 1 here, so go through this function and not
// player.state when the number of help slots matters.
msg::s13911& stateOf(Player& player) {
    auto& state = player.state<msg::s13911>();
    if (!state.help_num()) state.set_help_num(1);
    return state;
}
auto& bagOf(Player& player) { return *player.state<msg::s13913>().mutable_backpack(); }

// Asking for an unknown bid adds an empty animal to the kept state. Check the bid against the
// config first where it comes from a request.
msg::Animal& animalOf(Player& player, int bid) {
    auto& all = *stateOf(player).mutable_animal_list();
    if (const auto known = std::ranges::find(all, bid, &msg::Animal::bid); known != all.end()) return *known;
    msg::Animal& animal = *all.Add();
    animal.set_bid(bid);
    return animal;
}

template <class Parts> msg::AnimalEquip* find(Parts& parts, int64_t id) {
    const auto found = std::ranges::find(parts, id, &msg::AnimalEquip::id);
    return found == parts.end() ? nullptr : &*found;
}
// The id must be present, because the iterator is dereferenced without a test; callers look the
// piece up beforehand. The copy is made before erase, which ends the life of the element in the
// list.
template <class Parts> msg::AnimalEquip extract(Parts& parts, int64_t id) {
    const auto found = std::ranges::find(parts, id, &msg::AnimalEquip::id);
    const msg::AnimalEquip part = *found;
    parts.erase(found);
    return part;
}
// A result of 0 means the piece has no place on an animal; made then marks it as material and
// gives it no stars.
int partOf(const msg::AnimalEquip& part) { return GodAnimalConfig::getAnimalEquipPartByBid(part.bid()); }
bool isHelping(Player& player, int bid) { return std::ranges::count(stateOf(player).follow_bids(), bid); }

// New pieces have some of the star attributes, the better ones more.
msg::AnimalEquip made(Player& player, int bid) {
    constexpr int kStarKinds = 5, kMostStars = 3;
    msg::AnimalEquip part;
    part.set_id(RoleRecord::of(player).newItemId());
    part.set_bid(bid);
    // The bid has to be set before this line, since partOf reads it from the piece.
    part.set_is_part(partOf(part) ? kWearable : kMaterial);
    if (partOf(part))
        part.set_star(player.practice().random(0, std::clamp(GodAnimalConfig::getAnimalEquipData(bid)["qua"].toInt() - 1, 0, kMostStars)));
    // Stars take consecutive kinds from a random start and wrap around: with first 3 and three
    // stars the ids are 4, 5 and 1. As there are at most three stars and five kinds, no kind comes
    // twice on one piece.
    const int first = player.practice().random(0, kStarKinds - 1);
    for (int star = 0; star < part.star(); ++star) part.add_star_ids(1 + (first + star) % kStarKinds);
    return part;
}

// Bag and client get the same copies, so the client can follow the bag without asking for all of
// it again. An empty list sends nothing.
void put(Player& player, const std::vector<msg::AnimalEquip>& parts) {
    msg::s13922 news;
    for (const msg::AnimalEquip& part : parts) *bagOf(player).Add() = *news.add_list() = part;
    if (!parts.empty()) player.send(news);
}
// Each id must be in the bag and appear once, as extract does not test for it. Pointers to these
// bag pieces must not be used afterwards.
void remove(Player& player, const std::vector<int64_t>& ids) {
    msg::s13923 gone;
    for (const int64_t id : ids) extract(bagOf(player), id), gone.add_list(id);
    player.send(gone);
}

void tellPower(Player& player) {
    msg::s13926 power;
    power.set_power(RoleRecord::of(player).powerFrom(RoleRecord::GodAnimals));
    player.send(power);
}

// The update comes first, because the power that is sent is read from the recalculated record.
void changed(Player& player) {
    RoleRecord::of(player).update();
    tellPower(player);
}

// Does nothing when the animal is not helping, so the handlers that take pieces off can call it
// without asking.
void stopHelping(Player& player, int bid) {
    auto& helping = *stateOf(player).mutable_follow_bids();
    helping.erase(std::remove(helping.begin(), helping.end(), bid), helping.end());
}

// Answers whose message has follow_bids get the current list, chosen at compile time; the others
// go out with the code alone. A caller that changes who helps must therefore do it before this
// call, or the client gets the old list.
template <class Answer> void grant(Player& player, Answer answer) {
    answer.set_code(1);
    if constexpr (requires { answer.mutable_follow_bids(); }) *answer.mutable_follow_bids() = stateOf(player).follow_bids();
    player.send(answer);
    changed(player);
}

}  // namespace

void GodAnimals::gain(Player& player, const std::vector<msg::BagItem>& items, int boxBid) {
    msg::s13924 box;
    std::vector<msg::AnimalEquip> parts;
    // One piece is made per unit of quantity, since each has its own id and stars; two items with
    // quantity 3 and 1 give four pieces. The box message repeats the same pieces, ids included.
    for (const msg::BagItem& item : items)
        for (int64_t i = 0; i < item.quantity(); ++i) *box.add_list() = parts.emplace_back(made(player, item.bid()));
    put(player, parts);
    box.set_item_bid(boxBid);
    // A boxBid of 0 means the pieces came from no box: the bag news is sent, the box message is
    // not.
    if (boxBid && !parts.empty()) player.send(box);
}

// Worn pieces of animals that do not help add nothing. For a helping animal the sum has its own
// attributes, and for each piece the base, the level and every star.
GIVES_ATTRS(GodAnimals) {
    for (const int bid : stateOf(player).follow_bids()) {
        attrs.add(GodAnimalConfig::getAnimalData(bid)["attr"]);
        for (const msg::AnimalEquip& part : animalOf(player, bid).part_list()) {
            attrs.add(GodAnimalConfig::getAnimalEquipData(part.bid())["attr"]);
            attrs.add(GodAnimalConfig::getAnimalEquipLevData(part.bid(), part.lev())["attr_imp"]);
            for (const int star : part.star_ids()) attrs.add(GodAnimalConfig::getStarAttrById(star)["attr"]);
        }
    }
}

NEW_LEVEL {
    if (role.base().lev() >= kLevel) tellPower(player);  // their power grows with the role
}

// Who begins at a high level has one that helps, one that lacks a part, and something in the bag for both.
NEW_ROLE {
    constexpr int kToken = 62000, kBox = 35081, kSpare = 12, kPurple[] = {62002, 62012, 62022, 62032, 62042},
                  kOrange[] = {62003, 62013, 62043}, kSoul = 62100;
    if (role.base().lev() < kLevel) return;
    for (const int bid : {1, 2})
        for (const int piece : kPurple)
            if (bid == 1 || piece != kPurple[kParts - 1]) *animalOf(player, bid).add_part_list() = made(player, piece);
    stateOf(player).add_follow_bids(1);
    std::vector<msg::AnimalEquip> held;
    for (const int piece : kPurple) held.push_back(made(player, piece));
    for (const int piece : kOrange) held.push_back(made(player, piece));
    for (int i = 0; i < kSpare; ++i) held.push_back(made(player, kSoul));
    put(player, held);
    role.addItem(kToken, 2);
    role.addItem(kBox, 5);
}

PRACTICE(c13911) {
    // Works on a copy, so the power goes to the client without being written into the kept state.
    msg::s13911 answer = stateOf(player);
    answer.set_power(RoleRecord::of(player).powerFrom(RoleRecord::GodAnimals));
    player.send(answer);
}

PRACTICE(c13913) { player.send(player.state<msg::s13913>()); }

PRACTICE(c13912) {
    using Answer = msg::s13912;
    auto& state = stateOf(player);
    // The config test stands first so that animalOf adds no entry for an unknown bid. Counting
    // pieces is enough to know the set is full, because c13914 replaces a piece of the same part
    // instead of adding a second one.
    if (!GodAnimalConfig::getAnimalData(request.bid()) || animalOf(player, request.bid()).part_list_size() < kParts)
        return player.refuse<Answer>("集齐五件装备方可助战");
    if (isHelping(player, request.bid())) return player.refuse<Answer>("该神兽正在助战");
    if (state.follow_bids_size() >= state.help_num()) return player.refuse<Answer>("助战位已满");
    state.add_follow_bids(request.bid());
    grant(player, Answer());
}

PRACTICE(c13920) {
    if (!isHelping(player, request.bid())) return player.refuse<msg::s13920>("该神兽没有助战");
    stopHelping(player, request.bid());
    grant(player, msg::s13920());
}

PRACTICE(c13914) {
    using Answer = msg::s13914;
    const msg::AnimalEquip* item = find(bagOf(player), request.id());
    const Value& row = GodAnimalConfig::getAnimalData(request.bid());
    if (!row || !item || item->is_part() != kWearable) return player.refuse<Answer>("此物无法穿戴");
    const int part = partOf(*item);
    // Parts count from 1 and the config list from 0, so part 2 reads entry 1 for its lowest
    // quality. The test for kWearable above keeps part 0 away from this subtraction.
    if (GodAnimalConfig::getAnimalEquipData(item->bid())["qua"].toInt() < row["parts"].at(static_cast<size_t>(part) - 1).at(0).toInt())
        return player.refuse<Answer>("装备品质不足，该神兽无法穿戴");
    // A copy is needed because remove erases the bag element that item points to.
    const msg::AnimalEquip piece = *item;
    remove(player, {piece.id()});
    auto& worn = *animalOf(player, request.bid()).mutable_part_list();
    // The former piece of this part returns to the bag with its level and stars. The animal goes
    // on helping, since the place is filled again at once.
    if (const auto former = std::ranges::find(worn, part, partOf); former != worn.end()) put(player, {extract(worn, former->id())});
    *worn.Add() = piece;
    Answer answer;
    *answer.mutable_animal() = animalOf(player, request.bid());
    grant(player, answer);
}

PRACTICE(c13919) {
    auto& worn = *animalOf(player, request.bid()).mutable_part_list();
    if (!find(worn, request.id())) return player.refuse<msg::s13919>("该神兽没有穿戴此装备");
    put(player, {extract(worn, request.id())});
    // An animal needs all five pieces to help, so losing one ends it. This precedes grant, which
    // copies follow_bids and recalculates the attributes.
    stopHelping(player, request.bid());
    msg::s13919 answer;
    *answer.mutable_animal() = animalOf(player, request.bid());
    grant(player, answer);
}

PRACTICE(c13917) {
    auto& worn = *animalOf(player, request.bid()).mutable_part_list();
    if (worn.empty()) return player.refuse<msg::s13917>("该神兽没有穿戴装备");
    // The braces copy the worn pieces into a vector, so the Clear that follows does not touch what
    // went into the bag.
    put(player, {worn.begin(), worn.end()});
    worn.Clear();
    stopHelping(player, request.bid());
    msg::s13917 answer;
    answer.set_bid(request.bid());
    grant(player, answer);
}

PRACTICE(c13915) {
    const GodAnimalConfig::Cost cost = GodAnimalConfig::getAddHelpNumCost();
    auto& state = stateOf(player);
    // There can be no more slots than animals in the config. The test precedes takeItem, so
    // nothing is paid at the limit.
    if (state.help_num() >= static_cast<int>(GodAnimalConfig::getAnimalList().size())) return player.refuse<msg::s13915>("助战位已达上限");
    if (!RoleRecord::of(player).takeItem(cost.item_id, cost.item_num))
        return player.refuse<msg::s13915>(ItemConfig::infoOf(cost.item_id).name + "不足");
    state.set_help_num(state.help_num() + 1);
    msg::s13915 answer;
    answer.set_max_num(state.help_num());
    grant(player, answer);
}

// Takes the materials one after another until the highest level is reached; the others stay in the bag.
PRACTICE(c13918) {
    using Answer = msg::s13918;
    msg::AnimalEquip* piece = nullptr;
    Answer answer;
    // Only helping animals are searched. The pointer leads into the animal's own list and stays
    // valid while remove changes the bag.
    for (const int bid : stateOf(player).follow_bids())
        if (auto* worn = find(*animalOf(player, bid).mutable_part_list(), request.id())) piece = worn, answer.set_bid(bid);
    if (!piece) return player.refuse<Answer>("只能强化助战神兽的装备");
    const int most = GodAnimalConfig::getAnimalEquipMaxLev(piece->bid());
    if (piece->lev() >= most) return player.refuse<Answer>("该装备已强化至最高等级");
    // base_prof is the sum needed to reach a level from the start, while prof counts only what was
    // gained since the current level.
    const auto totalAt = [&](int lev) { return GodAnimalConfig::getAnimalEquipLevData(piece->bid(), lev)["base_prof"].toInt64(); };
    int64_t total = totalAt(piece->lev()) + piece->prof(), gold = 0;
    std::vector<int64_t> used;
    for (const int64_t id : request.list()) {
        const msg::AnimalEquip* material = find(bagOf(player), id);
        // Repeated ids must be skipped, not just for the sum: remove would look for the piece a
        // second time and not find it.
        if (!material || std::ranges::count(used, id) || total >= totalAt(most)) continue;
        // Only a material that was never strengthened can count double, and only such a one adds
        // to the gold price.
        const bool isDoubled = request.is_double() && !material->lev();
        total += GodAnimalConfig::getAnimalEquipProf(material->bid(), material->lev()) * (isDoubled ? 2 : 1);
        if (isDoubled) gold += GodAnimalConfig::getAnimalEquipData(material->bid())["break_gold"].toInt64();
        used.push_back(id);
    }
    if (used.empty()) return player.refuse<Answer>("没有可用的强化材料");
    // Gold is paid before the materials are removed, so a refusal here leaves bag and piece as
    // they were.
    if (gold && !RoleRecord::of(player).pay(kGold, gold)) return player.refuse<Answer>("元宝不足");
    remove(player, used);
    while (piece->lev() < most && total >= totalAt(piece->lev() + 1)) piece->set_lev(piece->lev() + 1);
    // Turns the sum back into progress within the level. With base_prof 0, 100 and 250 for levels
    // 0 to 2, a level 0 piece with prof 40 that gains 90 has 130, becomes level 1 and keeps 30. At
    // the highest level the surplus is dropped.
    piece->set_prof(piece->lev() < most ? total - totalAt(piece->lev()) : 0);
    *answer.mutable_part() = *piece;
    grant(player, answer);
}

PRACTICE(c13921) {
    const msg::AnimalEquip* item = find(bagOf(player), request.id());
    if (!item) return player.refuse<msg::s13921>("背包中没有此物");
    // The price is read before remove, after which item no longer points to a piece in the bag.
    const int64_t price = ItemConfig::infoOf(item->bid()).value.at(0)["price"].toInt64();
    remove(player, {request.id()});
    RoleRecord::of(player).addAsset(kBoundCopper, price);
    grant(player, msg::s13921());
}
