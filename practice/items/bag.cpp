// What a role holds and wears: the bag's part of its record, and the requests about it.
#include <cmath>

#include "core/config/BagConfig.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/Reward.h"
#include "core/system/GetConfig.h"
#include "item.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Festivals.h"
#include "practice/growth/GodAnimals.h"
#include "practice/items/ItemUses.h"
#include "practice/items/Ornaments.h"
#include "practice/social/Mails.h"
#include "practice/story/Tasks.h"

namespace EquipPos = GameConfig::EquipPos;
using GameConfig::BagCode::Bag, GameConfig::BagCode::Equip, GameConfig::BagCode::Storage;

namespace {

constexpr const char *kBox = "box", *kPeakBox = "peak_box";
// The first two are currencies. kRing is the highest item type that counts as equipment, and in
// makeLegendary the type with attributes from a table of its own.
constexpr int kExp = 1, kGold = 2, kRing = 16;
constexpr int kShowLevel = 60;  // a new role of this level holds something of every kind
constexpr int kFullLevel = 300;  // and from this one on so much of its features that some lies in the storage
constexpr int kWine = 22655;
constexpr int64_t kDay = 86'400;

// An info without a bid is no equipment, though its type may well be below the limit.
bool isEquip(const ItemInfoVo& info) { return info.bid && info.type <= kRing; }
// Both apart() and stackFor() go by this. They must agree, or a piece that needs a cell of its own
// would end up in a stack.
bool stacks(const ItemInfoVo& info) {
    return !isEquip(info) && !ItemConfig::isGodAnimalEquip(info.bid) && !ItemConfig::isDecoration(info.bid);
}

// The item itself, for changes in place, or null when the id isn't there.
msg::BagItem* find(msg::Bag& bag, int64_t id) {
    const auto found = std::ranges::find(*bag.mutable_items(), id, &msg::BagItem::id);
    return found == bag.mutable_items()->end() ? nullptr : &*found;
}

// The id must be in the bag: there is no check here, callers look with find() first. It returns a
// copy because erasing destroys the element.
msg::BagItem extract(msg::Bag& bag, int64_t id) {
    auto& items = *bag.mutable_items();
    const auto found = std::ranges::find(items, id, &msg::BagItem::id);
    msg::BagItem item = *found;
    items.erase(found);
    return item;
}

// The basic score is the table's score, the part that grows with the owner's level, and the
// legendary attributes; the total adds strengthening. So 1000, 50 and 200 with 300 for
// strengthening give 1250 and 1550. Whatever changes one of these must rate the piece again.
void rate(msg::BagItem& piece, int ownerLev = 0) {
    const ItemInfoVo& info = ItemConfig::infoOf(piece.bid());
    int64_t score = info.equipScore + static_cast<int64_t>(EquipConfig::getForeverScore(piece.bid(), ownerLev));
    for (int id : piece.chuanqi_ids()) score += EquipConfig::getEquipChuanQiAdd(id)["score"].toInt64();
    piece.set_eqm_bscore(score);
    piece.set_total_score(score + EquipConfig::getEquipStrengthenData(info.type, piece.strengthen_level())["score"].toInt64());
}

// Strengthening and gems go over to the piece that is worn next, unless it has better ones.
void passOn(msg::BagItem& from, msg::BagItem& to, int ownerLev) {
    // Level and experience are swapped, not copied: an old piece at 12 and a new one at 3 end as 3
    // and 12. If the new one is equal or better, nothing moves.
    if (from.strengthen_level() > to.strengthen_level()) {
        const int level = to.strengthen_level();
        const int64_t exp = to.strengthen_exp();
        to.set_strengthen_level(from.strengthen_level()), to.set_strengthen_exp(from.strengthen_exp());
        from.set_strengthen_level(level), from.set_strengthen_exp(exp);
    }
    // Gems go over only to a piece without any, and their refinement goes with them, so that it
    // doesn't stay behind with empty holes.
    if (to.jewels().empty()) {
        to.mutable_jewels()->Swap(from.mutable_jewels());
        to.mutable_jinglian_jewel()->Swap(from.mutable_jinglian_jewel());
    }
    rate(from, ownerLev), rate(to, ownerLev);
}

// A kind of equipment for that place and career.
int equipFor(int pos, int stage, int quality, int career) {
    // The first row that fits is taken, and 0 means there is none. A row without a career fits
    // every career.
    for (const auto& [id, row] : ItemConfig::getCnfItem().entries()) {
        const int type = row["type"].toInt(), needs = row["condition"]["career"].toInt();
        const bool isSuch = type <= kRing && GameConfig::EquipTypePos(type) == pos && row["itemStage"].toInt() == stage &&
            row["quality"].toInt() == quality;
        if (isSuch && (!needs || needs == career)) return row["bid"].toInt();
    }
    return 0;
}

// All that forging can make of a piece.
msg::BagItem forged(int bid) {
    msg::BagItem item = itemOf(bid, 1, true);
    item.set_strengthen_level(EquipConfig::getEquipStrengthenMaxLev(ItemConfig::infoOf(bid).itemStage));
    for (const auto& [hole, gem] : {std::pair(1, 20002), {2, 20151}, {5, 20003}}) {
        auto* jewel = item.add_jewels();
        jewel->set_pos(hole);
        jewel->set_bid(gem);
    }
    item.mutable_jinglian_jewel()->set_lev(3);
    for (const auto& [code, times] : {std::pair(1, 3), {3, 9}, {6, 6}}) {
        auto* washed = item.add_wash_attrs();
        washed->set_attr_code(code);
        // A multiple of the attribute's base value: a base of 20 taken 9 times gives 180.
        washed->set_attr_value(times * EquipConfig::getEquipWashAttrBaseVal(code));
    }
    item.set_wash_hole(3);
    item.set_wash_score(16200);  // by the table's `baseScore`
    item.set_taozhuang_id(EquipConfig::getEquipSuitId(1, 7, 5));
    item.set_chuanqi_star(3);
    // As these are set, put() doesn't choose legendary attributes for the piece but only rates it.
    for (int id : {5000, 4000, 3000, 2000, 1000}) item.add_chuanqi_ids(id);
    item.set_cast_soul_rank(1);
    item.set_cast_soul_lev(5);
    return item;
}

// What doesn't stack takes a cell for each piece.
std::vector<msg::BagItem> apart(const std::vector<msg::BagItem>& items) {
    std::vector<msg::BagItem> all;
    for (msg::BagItem item : items) {
        // A ring with quantity 3 becomes three entries of 1, while a stack stays one entry
        // whatever its quantity. Of what doesn't stack, a quantity of 0 or less leaves no entry.
        const int64_t pieces = stacks(ItemConfig::infoOf(item.bid())) ? 1 : std::max<int64_t>(item.quantity(), 0);
        if (pieces > 1) item.set_quantity(1);
        all.insert(all.end(), static_cast<size_t>(pieces), item);
    }
    return all;
}

// Those of some kinds have bags of their own.
std::vector<msg::BagItem> extractIf(std::vector<msg::BagItem>& items, bool (*isSuch)(int bid)) {
    // Moves those that match to the end, with the order kept on both sides, then cuts them off:
    // `items` keeps the rest and the result holds the others.
    const auto such = std::ranges::stable_partition(items, [isSuch](const msg::BagItem& item) { return !isSuch(item.bid()); });
    const std::vector found(such.begin(), such.end());
    items.erase(such.begin(), such.end());
    return found;
}

// What a gift gives that role: all of it, or one of it for each that is opened.
std::vector<msg::BagItem> contentsOf(Practice& practice, int gift, int64_t count, int career) {
    // A gift with rows in giftDataRnd gives one drawn reward for each that is opened; any other
    // gives every fitting reward times the count. A row of 2 pieces opened 3 times thus gives 6 of
    // the fixed kind, while the random kind makes 3 draws, which may repeat.
    const bool isRandom = GetConfig("giftDataRnd")[gift].size() > 0;
    std::vector<msg::BagItem> all;
    for (const Value& row : ItemConfig::getGiftByBid(gift).items())
        if (const Reward reward = Reward::of(row); reward.career <= 0 || reward.career == career)
            all.push_back(itemOf(reward, isRandom ? 1 : count));
    if (all.empty() || !isRandom) return apart(all);
    std::vector<msg::BagItem> drawn;
    while (count-- > 0) drawn.push_back(all[static_cast<size_t>(practice.random(0, static_cast<int>(all.size()) - 1))]);
    return drawn;
}

// What speaks against using or wearing it; "" for nothing.
std::string refusal(RoleRecord& role, const ItemInfoVo& info) {
    // The first reason found is the one the player reads. A condition of 0 for the career means
    // that it is for everyone.
    if (info.condition.career && info.condition.career != role.base().career()) return "职业不符，无法使用";
    if (info.condition.careerSub > role.base().career_sub()) return "转职阶数不足，无法使用";
    if (info.condition.lv > role.base().lev()) return "等级不足，无法使用";
    for (const Value& needs : info.condition.attr.items()) {
        // The table names the attribute and reflection finds the field of that name in s10203. A
        // name without a field is passed over; one that has a field must be an int64 there, as
        // GetInt64 accepts no other type.
        const auto* field = msg::s10203::descriptor()->FindFieldByName(
            GameDataConfig::getGameInfo("role_attr", needs.at(0).toInt())["atom"].text());
        if (field && role.all.info().GetReflection()->GetInt64(role.all.info(), field) < needs.at(1).toInt64()) return "属性不足，无法使用";
    }
    return "";
}

// Features register from static initialisers in their own files, whose order between files is not
// fixed. A static inside a function is built at the first call, so the list is there for whoever
// comes first.
std::vector<std::pair<ItemUses::Fits, ItemUses::Use>>& uses() {  // of the features
    static std::vector<std::pair<ItemUses::Fits, ItemUses::Use>> all;
    return all;
}

// Does what the item is for. "" when it was done, otherwise why not.
std::string takeEffect(Practice::Player& player, RoleRecord& role, const msg::BagItem& item, const ItemInfoVo& info, int64_t count) {
    // Features go before the built-in effects, and the first that fits decides alone, even when it
    // refuses.
    for (const auto& [fits, use] : uses())
        if (fits(info)) return use(player, item, count);
    // What the item gives at the role's present level; 0 means that it isn't an item of
    // experience, and the next kinds are tried.
    const int64_t exp = ItemConfig::getExpByLev(role.base().lev(), info.bid);
    if (exp) role.addExp(exp * count);
    else if (const int64_t more = info.effect["autobot"].toInt64()) {
        auto& left = player.state<msg::s10246>();
        // Time adds up with what is left, unlike the buffs below.
        left.set_time(left.time() + more * count);
        player.send(left);
    } else if (const int buff = info.effect["exp_buff"].toInt()) {
        auto& buffs = *role.all.mutable_buffs();
        const auto groupOf = [](int bid) { return GetConfig("buff")[bid]["group"].toInt(); };
        // Of each group only one buff can run, so the new one replaces any other, its own kind
        // included.
        buffs.erase(
            std::remove_if(buffs.begin(), buffs.end(), [&](const msg::RoleBuff& one) { return groupOf(one.bid()) == groupOf(buff); }),
            buffs.end());
        // An hour for each item, counted from now: two of them last 7200 seconds, and what an
        // earlier one had left is lost.
        entryOf(buffs, buff).set_end_time(player.practice().time() + 3600 * count);
        player.send(role.all);
    } else if (const Value& asset = info.effect["asset"]) {  // so much of a currency
        role.addAsset(asset.at(0).toInt(), asset.at(1).toInt64() * count);
    } else if (ItemConfig::isTitleItem(info.bid)) {
        // A title can be held once. Refusing here keeps the item in the bag.
        if (std::ranges::count(role.titles.titles(), info.bid, &msg::Title::bid)) return "已拥有该称号";
        role.titles.add_titles()->set_bid(info.bid);
        player.send(role.titles);
        role.update();
    } else if (ItemConfig::isGiftItem(info.bid) || info.type == 617) {
        // These need the player's choice and are opened by c10555.
        if (GetConfig("chooseGift")[info.bid]) return "请选择一件奖励";
        auto items = contentsOf(player.practice(), info.bid, count, role.base().career());
        if (items.empty()) return "此物空空如也";
        // They go into bags of their own, so they are set aside before the cells are counted.
        const std::vector forAnimals = extractIf(items, ItemConfig::isGodAnimalEquip),
                          ornaments = extractIf(items, ItemConfig::isDecoration);
        // Stricter than hasRoomFor: each entry counts as a cell, even if it would join a stack.
        // The gift itself still lies in its cell at this point, so the place it may leave doesn't
        // help.
        if (role.freeCells() < static_cast<int>(items.size())) return "背包空间不足，请先整理背包";
        // The last of the checks, because it takes the gold; after it nothing may refuse any more.
        // Gifts without a price ask for 0.
        if (!role.pay(kGold, info.effect["cost_gold"].toInt64() * count)) return "元宝不足";
        GodAnimals::gain(player, forAnimals, info.bid);
        Ornaments::gain(player, ornaments, info.bid);
        if (items.empty()) return "";
        // Not shown by gain, because s10513 below shows what came out of the gift.
        role.gain(items, Bag, false);
        msg::s10513 shown;
        if (GetConfig("giftDataRnd")[info.bid]) shown.set_item_bid(info.bid);
        shown.mutable_items()->Assign(items.begin(), items.end());
        player.send(shown);
    } else if (info.bid == kWine || info.bid == 22695 || info.bid == 22696) {
        // At full health it is refused, unless a task asks for its use.
        if (role.hp() >= role.all.info().hp_max() && !Tasks::wants(player, info.bid)) return "气血已满，无需服用";
        // Three tenths of the full health for each: 2 of them at a maximum of 10,000 add 6000.
        // Multiplying before dividing keeps the fraction from being lost early.
        role.setHp(role.hp() + role.all.info().hp_max() * count * 3 / 10);
    } else return "机缘未到，此物暂时无法使用";
    return "";
}

// The way of each use: checks of the item, its date and the day's limit, then the role's
// conditions, then the effect. Only when all of that returns "" is the item taken and counted, so
// a refusal costs nothing.
std::string use(Practice::Player& player, std::string_view bagCode, int64_t id, int64_t count) {
    RoleRecord& role = RoleRecord::of(player);
    msg::Bag* store = role.store(bagCode);
    const msg::BagItem* item = store ? find(*store, id) : nullptr;
    if (!item || count <= 0 || count > item->quantity()) return "道具不足";
    const ItemInfoVo& info = ItemConfig::infoOf(item->bid());
    // The item's own date goes before the one of its kind; 0 in both means that it doesn't expire.
    if (const int64_t end = item->expire_ts() ? item->expire_ts() : info.endDate; end && end < player.practice().time())
        return "道具已过期";
    msg::ItemUses& today = entryOf(*player.today<msg::s10595>().mutable_item_used_list(), info.bid);
    // A limit of 0 is no limit. The whole count must fit: with a limit of 5 and 4 used today,
    // using 2 is refused, not cut to 1.
    if (info.dvTimeCtn && today.used_num() + count > info.dvTimeCtn) return "今日使用次数已达上限";
    std::string why = refusal(role, info);
    if (why.empty()) why = takeEffect(player, role, *item, info, count);
    if (!why.empty()) return why;
    msg::ItemSale used;
    used.set_id(id);
    used.set_num(count);
    // By id, after the effect. What came out of a gift is therefore in the bag before the gift
    // leaves it.
    role.take(bagCode, {used});
    Tasks::used(player, info.bid, static_cast<int>(count));
    today.set_used_num(today.used_num() + static_cast<int>(count));
    if (info.dvTimeCtn) player.send(player.today<msg::s10595>());
    return "";
}

template <class Answer> void answerUse(Practice::Player& player, const auto& request) {
    Answer answer;
    msg::Bag* store = RoleRecord::of(player).store(request.bag_code());
    // Read before the use, because the item may be gone from the bag afterwards.
    if (const msg::BagItem* item = store ? find(*store, request.item_id()) : nullptr) answer.set_item_bid(item->bid());
    const std::string why = use(player, request.bag_code(), request.item_id(), request.use_num());
    why.empty() ? player.grant("", answer) : player.refuse(why, answer);
}

// From one store into another, as much as there is room for.
std::vector<int64_t> move(RoleRecord& role, msg::Bag& from, std::string_view to, const std::vector<int64_t>& ids) {
    // Room is looked at again for each id, and each item takes a cell, as nothing is stacked here:
    // of 3 items and 2 free cells the first 2 go. Unknown ids are passed over. The client isn't
    // told; callers answer with the ids that are returned.
    std::vector<int64_t> moved;
    for (int64_t id : ids)
        if (role.freeCells(to) > 0 && find(from, id)) {
            *role.store(to)->add_items() = extract(from, id);
            moved.push_back(id);
        }
    return moved;
}

template <class Answer> void emptyBox(Practice::Player& player, std::string_view box) {
    RoleRecord& role = RoleRecord::of(player);
    // Collected first, because move() erases from the list that is walked through here.
    std::vector<int64_t> ids;
    for (const msg::BagItem& item : role.store(box)->items()) ids.push_back(item.id());
    const auto moved = move(role, *role.store(box), Bag, ids);
    // Moving a part is a success, and the rest stays in the warehouse. Only when nothing moved is
    // there a refusal, for an empty warehouse or a full bag.
    if (moved.empty()) return player.refuse<Answer>(ids.empty() ? "仓库中空空如也" : "背包空间不足");
    Answer answer;
    answer.mutable_id_list()->Assign(moved.begin(), moved.end());
    player.grant("已取出至背包", answer);
}

}  // namespace

// Returns true so that a static variable can be initialised with it, which makes the registration
// run at start.
bool ItemUses::add(Fits fits, Use use) { return uses().emplace_back(fits, use), true; }

// --- The record

msg::BagItem itemOf(int bid, int64_t count, bool isBound) {
    // It has no id yet; it gets one from put() when it comes to lie in a store.
    msg::BagItem item;
    item.set_bid(bid);
    item.set_quantity(count);
    item.set_bind(isBound);
    return item;
}

msg::BagItem itemOf(const Reward& reward, int64_t times) {
    msg::BagItem item = itemOf(reward.bid, reward.num * times, reward.bind);
    // Stars and attributes fixed by the reward are carried along; put() then doesn't choose
    // others.
    item.set_chuanqi_star(reward.star);
    for (int id : reward.chuanqi_ids) item.add_chuanqi_ids(id);
    return item;
}

// The stack that the item can join, or null. Bound and free ones stay apart, and so do those with
// different dates, since one stack has only one of each.
msg::BagItem* stackFor(google::protobuf::RepeatedPtrField<msg::BagItem>& items, const msg::BagItem& item) {
    const auto like = std::ranges::find_if(items, [&](const msg::BagItem& other) {
        return other.bid() == item.bid() && other.bind() == item.bind() && other.expire_ts() == item.expire_ts() &&
            stacks(ItemConfig::infoOf(item.bid()));
    });
    return like == items.end() ? nullptr : &*like;
}

// Gives the piece as many legendary attributes as `stars` says and rates it. A negative number
// lets the quality decide.
void makeLegendary(msg::BagItem& piece, int stars) {
    constexpr int kPurple = 2, kMost = 3;
    const ItemInfoVo& info = ItemConfig::infoOf(piece.bid());
    // Quality 1 gives 0 stars, 2 gives 1, 3 gives 2, and from 4 on it is 3.
    if (stars < 0) stars = std::clamp(info.quality - kPurple + 1, 0, kMost);
    std::vector<int> ids;
    if (info.type != kRing) ids = EquipConfig::getChuanQiAttrPreview(info, kPurple);
    else
        for (const Value& id : EquipConfig::getChuanQiAttrPreIds(info.quality, stars, info.itemStage).items()) ids.push_back(id.toInt());
    // The tables may have fewer attributes than wanted. The stars are then set to the number that
    // was really given, so that both agree.
    ids.resize(std::min(ids.size(), static_cast<size_t>(stars)));
    piece.set_chuanqi_star(static_cast<int>(ids.size()));
    piece.mutable_chuanqi_ids()->Assign(ids.begin(), ids.end());
    // Without the owner's level, which isn't known here; put() rates the piece again with it.
    rate(piece);
}

// Null for an unknown code, so that a request can't bring new stores into the record. The known
// ones besides the bag are created when first asked for, which is why even a reading call may
// change the record.
msg::Bag* RoleRecord::store(std::string_view bagCode) {
    if (bagCode == Bag) return &bag_;
    const auto known = {Equip, Storage, kBox, kPeakBox};
    if (std::ranges::find(known, bagCode) == known.end()) return nullptr;
    const auto found = std::ranges::find(*stores_.mutable_bags(), bagCode, &msg::Bag::bag_code);
    if (found != stores_.mutable_bags()->end()) return &*found;
    msg::Bag* store = stores_.add_bags();
    store->set_bag_code(std::string(bagCode));
    return store;
}

int RoleRecord::freeCells(std::string_view bagCode) {
    // What is worn and the warehouses of the hunts have no volume, so they count as nearly
    // endless. The code must be a known one, as the store is used unchecked below.
    const int volume = bagCode == Bag ? base().bag_volume() : bagCode == Storage ? base().store_volume() : INT32_MAX;
    return std::max(0, volume - store(bagCode)->items_size());
}

// Plays through what gain() would do, without changing anything. Currencies and god animal
// equipment need no cell, ornaments count against their own bag, and the rest needs one only if it
// joins neither a stack in the bag nor one of the new ones: two new items of a kind that stacks
// take one cell.
bool RoleRecord::hasRoomFor(const std::vector<msg::BagItem>& items) {
    google::protobuf::RepeatedPtrField<msg::BagItem> fresh;  // that need a cell
    int ornaments = 0;
    for (const msg::BagItem& item : apart(items))
        if (ItemConfig::isDecoration(item.bid())) ++ornaments;
        else if (!GameConfig::MoneyOfItem(item.bid()) && !ItemConfig::isGodAnimalEquip(item.bid()) &&
            !stackFor(*bag_.mutable_items(), item) && !stackFor(fresh, item))
            *fresh.Add() = item;
    return fresh.size() <= freeCells() && ornaments <= Ornaments::room(*player_);
}

// Puts the item in without asking for room; that is the caller's matter. The result is the stored
// item: an existing stack with its old id, or a new one whose id is the highest so far. gain()
// tells the two apart by that.
msg::BagItem& RoleRecord::put(msg::BagItem item, std::string_view bagCode) {
    auto& items = *store(bagCode)->mutable_items();
    if (msg::BagItem* like = stackFor(items, item)) {
        like->set_quantity(like->quantity() + item.quantity());
        return *like;
    }
    if (isEquip(ItemConfig::infoOf(item.bid()))) {
        constexpr int kPurple = 2, kLegendary = 2;  // one of so many purple pieces; pets swallow the others
        // The parity of the last id decides: after id 7 a purple piece is plain, after id 8 it is
        // legendary.
        const bool isPlain = ItemConfig::infoOf(item.bid()).quality == kPurple && kept_.last_item() % kLegendary;
        // A piece with a score has been rated before and keeps what it has. For a new one, stars
        // that it brings along go first, then the plain case with 0, and otherwise -1 leaves it to
        // the quality.
        if (item.chuanqi_ids().empty() && !item.eqm_bscore())  // new, not only in other hands
            makeLegendary(item, item.chuanqi_star() ? item.chuanqi_star() : isPlain ? 0 : -1);
        rate(item, base().lev());
    }
    // Whatever id the item had before is replaced.
    item.set_id(newItemId());
    return *items.Add() = std::move(item);
}

// Fills the stores of a new role. put() doesn't look at the room, so what is listed here has to
// fit by itself.
void RoleRecord::fillBags() {
    const int career = base().career();
    // The place is set on the stored piece, after put() has returned it.
    const auto wear = [&](int pos, msg::BagItem item) { put(std::move(item), Equip).set_pos(pos); };
    bag_.set_bag_code(Bag);
    for (const auto& [bid, count] : {std::pair(31000, 1), {35060, 3}, {kWine, 10}, {34120, 6}}) put(itemOf(bid, count));
    // Below level 300 the spare things lie in the bag too, from there on in the storage.
    const std::string_view spare = base().lev() < kFullLevel ? Bag : Storage;
    put(itemOf(equipFor(EquipPos::Weapon, 1, 1, career), 1), spare);
    // A role below level 60 ends here, with a cloth to wear, a weapon to put on and a few items.
    if (base().lev() < kShowLevel) return wear(EquipPos::Cloth, itemOf(equipFor(EquipPos::Cloth, 1, 0, career), 1, true));
    // Two lines of cells stay closed, so that c10517 has something to open.
    base().set_bag_volume(BagConfig::kCells - 2 * BagConfig::kLine);
    // Relies on the places from Hand to Ring1 being consecutive numbers. The weapon is not left to
    // this loop but worn below, fully forged.
    for (int pos = EquipPos::Hand; pos <= EquipPos::Ring1; ++pos) {
        msg::BagItem item = itemOf(equipFor(pos, 3, pos == EquipPos::Ring1 ? 3 : 1, career), 1, true);
        if (pos == EquipPos::HeadWear) item.set_taozhuang_id(EquipConfig::getEquipSuitId(1, 7, 5));
        wear(pos, std::move(item));
    }
    wear(EquipPos::Weapon, forged(equipFor(EquipPos::Weapon, 3, 3, career)));
    put(forged(equipFor(EquipPos::Weapon, 8, 5, career)));
    for (int quality : {1, 2, 3}) put(itemOf(equipFor(EquipPos::Cloth, 3, quality, career), 1), spare);
    for (int other : {1, 2}) put(itemOf(equipFor(EquipPos::Shoes, 3, 1, other), 1), spare);
    for (int stage : {1, 3}) put(itemOf(equipFor(EquipPos::Ring1, stage, 3, career), 1), spare);
    // One of each kind that is not told about, or used, like another one: what windows ask for, and what is used in the bag itself.
    for (int bid : {20000, 20051, 20700, 20720, 20741, 20760, 20471, 22200, 23400, 20606, 21003, 21050, 21100, 21200, 22602, 22612, 22670,
             22710, 23050, 23210, 23351, 24000, 30500, 33131, 33132, 61903})
        put(itemOf(bid, 5));
    for (int bid : {22580, 22625, 22690, 22720, 22730, 22731, 23320, 32000, 33801, 34002, 34003, 34130, 34131, 35019, 35026, 35027, 35080,
             61900, 61901, 61902})
        put(itemOf(bid, 5), spare);
    // One stack ran out a day ago, the other has three days left; their dates keep them from
    // joining. The first shows how use() refuses what has expired.
    for (int days : {-1, 3}) {
        msg::BagItem peach = itemOf(22740, 2, true);
        peach.set_expire_ts(player_->practice().time() + days * kDay);
        put(std::move(peach));
    }
    for (int bid : {20001, 20701, 22695}) put(itemOf(bid, 120), Storage);
    for (int bid : {35004, 35005, 35007, 35009, 35037, 35070}) put(itemOf(bid, 5), Storage);  // the bag needs room for what comes
    for (int bid : {10327, 15227, 20002, 22603}) put(itemOf(bid, 1), kBox);
    for (int bid : {10046, 20003, 35037}) put(itemOf(bid, 1), kPeakBox);
}

// A role with a record shows what it really wears, maybe nothing. For anybody else a set is made
// up: for each place the best piece that his level and career allow.
google::protobuf::RepeatedPtrField<msg::BagItem> wornBy(Practice& practice, const msg::SceneRole& who) {
    constexpr int kPink = 5;
    if (auto* stores = practice.stateOf<msg::KeptStores>(who.rid())) {
        const auto worn = std::ranges::find(stores->bags(), Equip, &msg::Bag::bag_code);
        return worn == stores->bags().end() ? google::protobuf::RepeatedPtrField<msg::BagItem>() : worn->items();
    }
    std::map<int, const ItemInfoVo*> best;  // that one of his level can wear, by place
    for (const auto& [id, row] : ItemConfig::getCnfItem().entries()) {
        // Neither what isn't equipment nor quality 5 and above is considered for a made-up set.
        if (row["type"].toInt() > kRing || row["quality"].toInt() >= kPink) continue;
        const ItemInfoVo& info = ItemConfig::infoOf(row["bid"].toInt());
        if (info.condition.lv > who.lev() || (info.condition.career && info.condition.career != who.career())) continue;
        const ItemInfoVo*& known = best[GameConfig::EquipTypePos(info.type)];
        // The stage goes before the quality: stage 3 with quality 1 beats stage 2 with quality 4.
        // Of equals the first in the table stays. The pointer is kept beyond the loop, so infoOf
        // must return a lasting reference.
        if (!known || std::pair(info.itemStage, info.quality) > std::pair(known->itemStage, known->quality)) known = &info;
    }
    google::protobuf::RepeatedPtrField<msg::BagItem> worn;
    for (const auto& [pos, info] : best) {
        msg::BagItem& piece = *worn.Add() = itemOf(info->bid, 1);
        // Ids only have to differ within this list; the 1 added keeps place 0 from getting the id
        // 0.
        piece.set_id(pos + 1);
        piece.set_pos(pos);
        makeLegendary(piece);
    }
    return worn;
}

// Adds up what the worn pieces give: base values, strengthening, washing, legendary attributes,
// cast soul, what grows with the level, and at the end the suits, which need the count of pieces
// first.
GIVES_ATTRS(Equipment) {
    std::map<int, int> suits;
    attrs.add(EquipConfig::getProtectSoulCnf(role.souls.soullev())["attr"]);
    for (const msg::BagItem& piece : role.store(Equip)->items()) {
        const BagItem item = BagItem::of(piece);
        // In thousandths, from the soul's level and its rank together: 100 and 50 make the factor
        // 1.15. It raises only the piece's base attributes, not what is added below.
        const int soul = EquipConfig::getCastSoulNeed(item.pos, item.cast_soul_rank, item.cast_soul_lev)["levBaseAttr"].toInt() +
            EquipConfig::getCastSoulCnf(item.pos, item.cast_soul_rank)["eqmAllBaseAttr"].toInt();
        attrs.add(ItemConfig::infoOf(item.bid).attrClient, 1 + soul / 1000.0);
        for (const auto& [code, value] : EquipConfig::getEquipStrengthenAdd(item)) attrs.add(code, value);
        for (const ItemAttr& washed : item.wash_attrs) attrs.add(washed.attr_code, static_cast<double>(washed.attr_value));
        for (int id : item.chuanqi_ids) attrs.add(EquipConfig::getEquipChuanQiAdd(id)["attr"]);
        attrs.add(EquipConfig::getCastSoulCnf(item.pos, item.cast_soul_rank)["rankAllAttr"]);
        if (const Value& king = EquipConfig::getEquipForeverAdd(item.bid))
            attrs.add(king["code"].toInt(), std::min(std::floor(role.base().lev() * king["ratio"].toDouble()), king["max"].toDouble()));
        ++suits[item.taozhuang_id];
    }
    // Each tier that is reached counts, not just the highest: with tiers at 2, 3 and 5 pieces, 4
    // pieces bring the first two.
    for (const auto& [suit, pieces] : suits)
        for (const Value& tier : EquipConfig::getEquipSuitData(suit)["attrs"].items())
            if (tier["num"].toInt() <= pieces) attrs.add(tier["attr"]);
}

GIVES_ATTRS(Gems) {
    for (const msg::BagItem& piece : role.store(Equip)->items()) {
        const BagItem item = BagItem::of(piece);
        // Refinement is a share on top, by place and level: with 0.1 a gem value of 200 counts as
        // 220.
        const double refined = 1 + EquipConfig::getJewelRefineData(item.pos, item.jinglian_jewel.lev)["attr"].toDouble();
        for (const auto& [code, value] : EquipConfig::getEquipGemTotalAttrs(item.jewels))
            attrs.add(code, static_cast<double>(value) * refined);
    }
}

// The counter is part of the record and only grows here, so an id isn't given twice to a role.
// put() and gain() rely on a newer item having a higher id.
int64_t RoleRecord::newItemId() {
    kept_.set_last_item(kept_.last_item() + 1);
    return kept_.last_item();
}

// Counts the bag alone, not storage or warehouses, and adds bound and free stacks together.
int64_t RoleRecord::itemNum(int bid) {
    int64_t sum = 0;
    for (const msg::BagItem& item : bag_.items()) sum += item.bid() == bid ? item.quantity() : 0;
    return sum;
}

void RoleRecord::gainAll(const std::vector<Reward>& rewards) {
    std::vector<msg::BagItem> items;
    for (const Reward& reward : rewards) items.push_back(itemOf(reward));
    gain(items);
}

void RoleRecord::addItem(int bid, int64_t count) { gain({itemOf(bid, count)}); }

// The way in for whatever a role receives. Currencies go to the account, god animal equipment and
// ornaments to their own bags, the rest into the store, and by mail if it finds no place. The
// client gets one message for new items and one for stacks that have grown.
void RoleRecord::gain(const std::vector<msg::BagItem>& items, std::string_view bagCode, bool isShown) {
    std::vector<msg::BagItem> ornaments, rest;
    msg::s10500 arrived;
    arrived.add_bags()->set_bag_code(std::string(bagCode));
    msg::s10508 more;
    more.set_bag_code(std::string(bagCode));
    for (msg::BagItem item : apart(items)) {
        // Before a stack is looked for, because only items with the same date join.
        if (!item.expire_ts()) item.set_expire_ts(Festivals::expiryOf(player_->practice(), item.bid()));
        if (ItemConfig::isGodAnimalEquip(item.bid())) {
            GodAnimals::gain(*player_, {item});
            continue;
        }
        if (ItemConfig::isDecoration(item.bid())) {
            ornaments.push_back(item);
            continue;
        }
        const int currency = GameConfig::MoneyOfItem(item.bid());
        if (currency == kExp) addExp(item.quantity());
        else if (currency) addAsset(currency, item.quantity());
        if (currency) continue;
        // Even a full store takes an item that can join one of its stacks.
        if (!freeCells(bagCode) && !stackFor(*store(bagCode)->mutable_items(), item)) {
            rest.push_back(item);
            continue;
        }
        // Remembered before put(): a higher id afterwards means a new cell. A lower or equal one
        // is a stack that was there, or one that this call created before; then its entry in
        // `arrived` is brought up to date instead of being told twice.
        const int64_t last = kept_.last_item();
        const msg::BagItem& now = put(item, bagCode);
        const auto isNow = [&](const msg::BagItem& other) { return other.id() == now.id(); };
        auto& fresh = *arrived.mutable_bags(0)->mutable_items();
        if (now.id() > last) *fresh.Add() = now;
        else if (const auto twice = std::ranges::find_if(fresh, isNow); twice != fresh.end()) *twice = now;
        else {
            auto* change = more.add_num_up_arr();
            change->set_item_id(now.id());
            change->set_new_qty(now.quantity());
        }
    }
    // When it is to be shown, s10548 goes first and names the number of the message that follows.
    const auto tell = [&](int number, const google::protobuf::Message& message) {
        msg::s10548 shown;
        shown.add_list(number);
        if (isShown) player_->send(shown);
        player_->send(message);
    };
    if (arrived.bags(0).items_size()) tell(10500, arrived);
    if (more.num_up_arr_size()) tell(10508, more);
    Ornaments::gain(*player_, ornaments);
    Mails::keep(*player_, rest);
}

// Takes the full count or nothing, stack by stack in the bag's order: 7 from stacks of 5 and 4 are
// 5 and 2. The parts are collected first, since take() erases from the list walked through here.
bool RoleRecord::takeItem(int bid, int64_t count) {
    if (count <= 0 || itemNum(bid) < count) return false;
    std::vector<msg::ItemSale> parts;
    for (const msg::BagItem& item : bag_.items())
        if (item.bid() == bid && count > 0) {
            parts.emplace_back().set_id(item.id());
            parts.back().set_num(std::min(count, item.quantity()));
            count -= parts.back().num();
        }
    take(Bag, parts);
    return true;
}

// Lowers quantities and removes what reaches 0. Ids that aren't there are passed over, but a
// number above the quantity simply removes the item, so callers check it before. The client gets
// removals and new quantities in separate messages, each only if there is something in it.
void RoleRecord::take(std::string_view bagCode, const std::vector<msg::ItemSale>& parts) {
    msg::s10506 gone;
    msg::s10508 fewer;
    gone.set_bag_code(std::string(bagCode));
    fewer.set_bag_code(std::string(bagCode));
    for (const msg::ItemSale& part : parts) {
        msg::BagItem* item = find(*store(bagCode), part.id());
        if (!item) continue;
        item->set_quantity(item->quantity() - part.num());
        if (item->quantity() > 0) {
            auto* change = fewer.add_num_up_arr();
            change->set_item_id(part.id());
            change->set_new_qty(item->quantity());
        } else {
            extract(*store(bagCode), part.id());
            gone.add_item_id(part.id());
        }
    }
    if (fewer.num_up_arr_size()) player_->send(fewer);
    if (gone.item_id_size()) player_->send(gone);
}

msg::BagItem* RoleRecord::item(std::string_view bagCode, int64_t id) {
    msg::Bag* bag = store(bagCode);
    return bag ? find(*bag, id) : nullptr;
}

// To be called after a piece in a store was altered in place: rates it, sends it anew, and if it
// is worn also updates the role.
void RoleRecord::changed(msg::BagItem& piece, std::string_view bagCode) {
    rate(piece, base().lev());
    msg::s10500 told;
    told.add_bags()->set_bag_code(std::string(bagCode));
    *told.mutable_bags(0)->add_items() = piece;
    player_->send(told);
    if (bagCode == Equip) update();
}

// The score of these pieces depends on the role's level, so a stored one is out of date once the
// level changes. Those in the storage are not touched.
void RoleRecord::rateKings() {
    for (const std::string_view code : {Bag, Equip})
        for (msg::BagItem& piece : *store(code)->mutable_items())
            if (EquipConfig::getEquipForeverCnf(piece.bid())) changed(piece, code);
}

// Missing items are paid in gold: 10 wanted, 7 held and 20 gold each cost 7 items and 60 gold. The
// gold goes first because it can fail, and then no item has been taken. With none held, takeItem
// does nothing, which is fine here.
bool RoleRecord::pays(int bid, int64_t count, int64_t goldForEach) {
    const int64_t held = std::min(itemNum(bid), count);
    if (!pay(kGold, (count - held) * goldForEach)) return false;
    takeItem(bid, held);
    return true;
}

// --- Contents, and moving them

PRACTICE(c10511) {
    msg::s10511 answer;
    // Codes that aren't known are left out of the answer.
    for (const std::string& code : request.bag_code())
        if (const msg::Bag* store = RoleRecord::of(player).store(code)) *answer.add_bags() = *store;
    player.send(answer);
}

PRACTICE(c10503) {
    RoleRecord& role = RoleRecord::of(player);
    msg::Bag* store = role.store(request.bag_code());
    const msg::BagItem* item = store ? find(*store, request.item_id()) : nullptr;
    // At least one must stay behind: a stack of 5 can give 1 to 4.
    if (!item || request.sp_num() <= 0 || request.sp_num() >= item->quantity()) return player.refuse<msg::s10503>("拆分数量有误");
    if (!role.freeCells(request.bag_code())) return player.refuse<msg::s10503>("空间不足，无法拆分");
    // Copied before the original changes, so that kind, binding and date go along.
    msg::BagItem part = *item;
    part.set_quantity(request.sp_num());
    msg::ItemSale taken;
    taken.set_id(item->id());
    taken.set_num(request.sp_num());
    role.take(request.bag_code(), {taken});
    // Added directly with an id of its own; put() would join it to the stack it has just left.
    part.set_id(role.newItemId());
    *store->add_items() = part;
    msg::s10500 added;
    added.add_bags()->set_bag_code(request.bag_code());
    *added.mutable_bags(0)->add_items() = part;
    player.send(added);
    player.grant<msg::s10503>();
}

// Stacks of the same come together. The client gives the cells.
PRACTICE(c10505) {
    msg::s10511 contents;
    for (const std::string& code : request.bag_code())
        if (msg::Bag* store = RoleRecord::of(player).store(code)) {
            // The first of each kind keeps its place and id and takes in the later ones, whose ids
            // disappear. Equipment and the like stay single, by stackFor.
            google::protobuf::RepeatedPtrField<msg::BagItem> arranged;
            for (const msg::BagItem& item : store->items())
                if (msg::BagItem* like = stackFor(arranged, item)) like->set_quantity(like->quantity() + item.quantity());
                else *arranged.Add() = item;
            store->mutable_items()->Swap(&arranged);
            *contents.add_bags() = *store;
        }
    // The new contents go out before the answer, so the client knows the changed ids when it reads
    // that the work is done.
    player.send(contents);
    msg::s10505 answer;
    *answer.mutable_bag_code() = request.bag_code();
    player.grant("整理完成", answer);
}

PRACTICE(c10514) {
    RoleRecord& role = RoleRecord::of(player);
    const std::string_view to = request.from_code() == Bag ? Storage : Bag;
    // What is worn can't be moved this way. Taking it off is left to c10528, which also updates
    // the role.
    msg::Bag* from = request.from_code() == Equip ? nullptr : role.store(request.from_code());
    std::vector<int64_t> ids;
    for (const msg::ItemPlace& item : request.items()) ids.push_back(item.item_id());
    msg::s10514 answer;
    answer.set_from_code(request.from_code());
    if (from)
        for (int64_t id : move(role, *from, to, ids)) answer.add_items()->set_item_id(id);
    // Moving some of the items is enough for a success, and the answer lists which. The reason is
    // only looked for when none moved.
    answer.items_size() ? player.grant("", answer) : player.refuse(from && !role.freeCells(to) ? "空间不足" : "道具不存在", answer);
}

PRACTICE(c10544) { emptyBox<msg::s10544>(player, kBox); }
PRACTICE(c10590) { emptyBox<msg::s10590>(player, kPeakBox); }

PRACTICE(c10517) {
    RoleRecord& role = RoleRecord::of(player);
    const std::string& code = request.add_bag_code();
    const int now = code == Bag ? role.base().bag_volume() : role.base().store_volume();
    // The price in items for that many more cells; 0 means there are none left to open.
    const int cost = BagConfig::getExpandItemNum(code, now, request.volume_add());
    msg::s10517 answer;
    answer.set_add_bag_code(code);
    if (!cost) return player.refuse("格子已全部开启", answer);
    // Missing items are paid for in gold, see pays().
    if (!role.pays(BagConfig::getExpandItem(), cost, BagConfig::getGoldPerItem())) return player.refuse("乾坤袋不足", answer);
    answer.set_now_volume(now + request.volume_add());
    if (code == Bag) role.base().set_bag_volume(answer.now_volume());
    else role.base().set_store_volume(answer.now_volume());
    player.grant("格子开启成功", answer);
}

// --- Wearing

PRACTICE(c10527) {
    RoleRecord& role = RoleRecord::of(player);
    const msg::BagItem* item = find(*role.store(Bag), request.bag_item_id());
    auto& worn = *role.store(Equip)->mutable_items();
    // Searches anew at each call, because `worn` changes in the course of this request.
    const auto wornAt = [&worn](int pos) { return std::ranges::find(worn, pos, &msg::BagItem::pos); };
    // The test for null comes first, so the other parts see only an item that exists.
    const std::string why = !item || !isEquip(ItemConfig::infoOf(item->bid())) ? "此物无法穿戴"
                                                                               : refusal(role, ItemConfig::infoOf(item->bid()));
    if (!why.empty()) return player.refuse<msg::s10527>(why);
    int pos = GameConfig::EquipTypePos(ItemConfig::infoOf(item->bid()).type);
    // A ring goes to the second place if the request says so, or if it names none, the first is
    // taken and the second free. With both taken and none named, the first is exchanged.
    if (pos == EquipPos::Ring1 &&
        (request.to_pos() == EquipPos::Ring2 || (!request.to_pos() && wornAt(pos) != worn.end() && wornAt(EquipPos::Ring2) == worn.end())))
        pos = EquipPos::Ring2;
    msg::s10527 answer;
    msg::s10500 changed;
    // While `item` still points into the bag; extract() below ends that.
    answer.set_bag_item_id(item->id());
    answer.set_eqm_new_pos(pos);
    // Taking the new piece out first frees a cell, so the old one finds room and no check is
    // needed.
    msg::BagItem piece = extract(*role.store(Bag), request.bag_item_id());
    piece.set_pos(pos);
    if (const auto before = wornAt(pos); before != worn.end()) {
        answer.set_eqm_item_id(before->id());
        // Before both are recorded for the client, so that it sees strengthening, gems and scores
        // as they are after the exchange.
        passOn(*before, piece, role.base().lev());
        for (const auto& [code, record] : {std::pair(Equip, &piece), {Bag, &*before}}) {
            changed.add_bags()->set_bag_code(code);
            *changed.mutable_bags()->rbegin()->add_items() = *record;
        }
        *role.store(Bag)->add_items() = extract(*role.store(Equip), before->id());
    }
    *worn.Add() = std::move(piece);
    player.grant("穿戴成功", answer);
    // Sent only after an exchange. In an empty place the piece moves unchanged, and the answer
    // with its id and place is enough.
    if (changed.bags_size()) player.send(changed);
    role.update();
}

PRACTICE(c10528) {
    RoleRecord& role = RoleRecord::of(player);
    msg::s10528 answer;
    answer.set_eqm_item_id(request.eqm_item_id());
    // One id, so an empty result means that it wasn't worn or that the bag is full. The free cells
    // tell which.
    if (move(role, *role.store(Equip), Bag, {request.eqm_item_id()}).empty())
        return player.refuse(role.freeCells() ? "尚未穿戴此装备" : "背包空间不足", answer);
    player.grant("已卸下", answer);
    role.update();
}

// --- Using and selling

PRACTICE(c10510) { answerUse<msg::s10510>(player, request); }
PRACTICE(c10560) { answerUse<msg::s10560>(player, request); }
PRACTICE(c10595) { player.send(player.today<msg::s10595>()); }

PRACTICE(c10570) {
    const auto& items = RoleRecord::of(player).bag().items();
    const auto item = std::ranges::find(items, request.item_bid(), &msg::BagItem::bid);
    // Item ids start at 1, so the 0 finds nothing and use() refuses it like any missing item. Of
    // several stacks the first is used.
    const std::string why = use(player, Bag, item == items.end() ? 0 : item->id(), 1);
    why.empty() ? player.grant<msg::s10570>("使用成功") : player.refuse<msg::s10570>(why);
}

PRACTICE(c10571) {
    constexpr int kPause = 10;
    const auto& items = RoleRecord::of(player).bag().items();
    const auto wine = std::ranges::find(items, kWine, &msg::BagItem::bid);
    const std::string why = wine == items.end() ? "没有可用的丹药" : use(player, Bag, wine->id(), 1);
    if (!why.empty()) return player.refuse<msg::s10571>(why);
    msg::s10571 answer;
    // Tells the client when the pause of 10 seconds ends.
    answer.set_cd_end(player.practice().time() + kPause);
    player.grant("", answer);
}

PRACTICE(c10538) {
    constexpr int kSalePrice = 1, kBoundCopper = 5;  // which of its prices, and in what it is paid
    RoleRecord& role = RoleRecord::of(player);
    std::vector<msg::ItemSale> sold;
    int64_t copper = 0;
    for (const msg::ItemSale& part : request.bag_items()) {
        const msg::BagItem* item = find(*role.store(Bag), part.id());
        // Nothing is taken before the loop is over, so each line is checked against the full
        // quantity. An item named twice would otherwise pass twice and be paid for more pieces
        // than there are.
        const bool isTwice = std::ranges::count(sold, part.id(), &msg::ItemSale::id) > 0;
        // A line that doesn't fit is passed over and the others are still sold.
        if (!item || isTwice || part.num() <= 0 || part.num() > item->quantity() || !ItemConfig::isCanSell(item->bid())) continue;
        copper += ItemConfig::getItemPrice(item->bid(), kSalePrice) * part.num();
        sold.push_back(part);
    }
    if (sold.empty()) return player.refuse<msg::s10538>("没有可出售的道具");
    // The items go first and the copper follows, for just the lines that passed: 4 pieces at 30
    // give 120.
    role.take(Bag, sold);
    if (copper) role.addAsset(kBoundCopper, copper);
    player.grant<msg::s10538>("出售成功");
}

// --- Gifts with a choice

PRACTICE(c10555) {
    RoleRecord& role = RoleRecord::of(player);
    const Value& rows = GetConfig("chooseGift")[request.gift_bid()];
    const auto row = std::ranges::find_if(rows.items(), [&](const Value& one) { return one["seq"].toInt() == request.seq(); });
    // No row with that number, or no such gift at all, leaves an empty reward, which its bid of 0
    // turns away below.
    const Reward chosen = row == rows.items().end() ? Reward() : Reward::of(*row);
    if (!chosen.bid || (chosen.career && chosen.career != role.base().career())) return player.refuse<msg::s10555>("请选择一件奖励");
    if (!role.freeCells()) return player.refuse<msg::s10555>("背包空间不足，请先整理背包");
    // Last of the conditions, because it takes the gift; a refusal above leaves it in the bag. The
    // free cell is asked for while the gift still lies there.
    if (!role.takeItem(request.gift_bid(), 1)) return player.refuse<msg::s10555>("道具不足");
    role.gain({itemOf(chosen)});
    player.grant<msg::s10555>("领取成功");
}
