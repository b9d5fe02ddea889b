// Ornaments: the six places with their strengthening, and the bag of the others.
#include <algorithm>
#include <numeric>

#include "core/config/DecorationConfig.h"
#include "core/config/DungConfig.h"
#include "core/config/ItemConfig.h"
#include "decoration.pb.h"
#include "practice/RoleRecord.h"
#include "practice/items/Ornaments.h"
#include "practice/social/Mails.h"
#include "practice/world/Dungeons.h"

using Player = Practice::Player;

namespace {

// Gold is spent only on doubled resolving. Void origin pays for strengthening, and resolving gives
// it back.
constexpr int kGold = 2, kVoidOrigin = 32;
constexpr int kPlaces = 6, kLevel = 300;
// Quality numbers as the config rows hold them. They are not consecutive, so step through them by
// name.
constexpr int kBlue = 1, kOrange = 3, kRed = 4;

// The bag lies in the same message as the places, so sending s13950 whole tells the client both.
auto& bagOf(Player& player) { return *player.state<msg::s13950>().mutable_store_list(); }

// Places are made on first use. Add() runs before size() is read, so the first gets pos 1 and the
// last 6, and index pos - 1 holds from then on.
msg::DecorationPos& placeOf(Player& player, int pos) {
    auto& places = *player.state<msg::s13950>().mutable_pos_list();
    while (places.size() < kPlaces) places.Add()->set_pos(places.size());
    // A pos out of range gives the nearest place: 0 leads to place 1 and 9 to place 6. Handlers
    // that take pos from a request therefore compare it with place.pos() afterwards.
    return *places.Mutable(std::clamp(pos, 1, kPlaces) - 1);
}

// The pointer aims into the bag itself. Copy the ornament before anything is added or removed.
msg::Decoration* find(Player& player, int64_t id) {
    const auto found = std::ranges::find(bagOf(player), id, &msg::Decoration::id);
    return found == bagOf(player).end() ? nullptr : &*found;
}

const Value& rowOf(const msg::Decoration& deco) { return DecorationConfig::getDataByBid(deco.bid()); }
// Only ornaments of at least this configured quality take strengthening; changed() holds the
// others at level 0.
bool isFine(const msg::Decoration& deco) { return rowOf(deco)["qly"].toInt() >= DecorationConfig::getOptsByKey("min_up_lev_qly").toInt(); }

// May be worn from then on: what a floor of the palace opens, or raising has reached.
void openStage(Player& player, int stage) {
    auto& state = player.state<msg::s13950>();
    // The stage only rises. An equal or lower one ends here without a message, so callers may
    // offer stages in any order and repeatedly.
    if (stage <= state.active_stage()) return;
    state.set_active_stage(stage);
    // A fresh message with the one field, so that the bag and the places are not sent along.
    msg::s13950 news;
    news.set_active_stage(stage);
    player.send(news);
}

// The score is that of the kind plus that of each legendary attribute: 100 with two attributes of
// 30 gives 160. It is stored, not worked out on reading, so call this again whenever bid or
// chuanqi_ids change.
void rate(msg::Decoration& deco) {
    int64_t score = rowOf(deco)["attr_score"].toInt64();
    for (const int id : deco.chuanqi_ids()) score += DecorationConfig::getBestDataById(id)["score"].toInt64();
    deco.set_eqm_bscore(score);
    deco.set_total_score(score);
}

// Makes one ornament of its own from an item, whatever the item's quantity; gain() does the
// repeating. The id is new even if the item had one.
msg::Decoration made(Player& player, const msg::BagItem& item) {
    msg::Decoration deco;
    deco.set_id(RoleRecord::of(player).newItemId());
    deco.set_bid(item.bid());
    deco.set_bind(item.bind());
    const Value& row = rowOf(deco);
    deco.set_pos(row["pos"].toInt());
    deco.set_stage(row["stage"].toInt());
    // Remembers the stage it was made at. Resolving compares the two to see whether it has been
    // raised, and how far to take it back.
    deco.set_init_stage(deco.stage());
    // Attributes that the item brings are kept. Only an item without them gets a random draw, so
    // an ornament that went through asItem() does not change its attributes here.
    std::vector<int> ids(item.chuanqi_ids().begin(), item.chuanqi_ids().end());
    const Value& possible = DecorationConfig::getBestAttrPreview(row);
    if (ids.empty() && possible.size()) {
        // One to three neighbours in the list, wrapping at its end. With five entries, first = 3
        // and three draws, the indices are 1, 0 and 4. A list shorter than the number of draws
        // gives repeats.
        const int first = player.practice().random(0, static_cast<int>(possible.size()) - 1);
        for (int i = player.practice().random(1, 3); i > 0; --i)
            ids.push_back(possible.at(static_cast<size_t>(first + i) % possible.size()).toInt());
    }
    deco.mutable_chuanqi_ids()->Assign(ids.begin(), ids.end());
    deco.set_chuanqi_star(static_cast<int>(ids.size()));
    // Comes last, since the score needs both bid and the attributes.
    rate(deco);
    return deco;
}

// The way back from made(), for mails and for those who list the bag as items. The legendary
// attributes go along, the strengthening does not, as it belongs to the place.
msg::BagItem asItem(const msg::Decoration& deco) {
    msg::BagItem item = itemOf(deco.bid(), 1, deco.bind());
    item.set_id(deco.id());
    item.set_chuanqi_star(deco.chuanqi_star());
    *item.mutable_chuanqi_ids() = deco.chuanqi_ids();
    return item;
}

void tellBag(Player& player) {
    msg::s13959 all;
    *all.mutable_deco_list() = bagOf(player);
    player.send(all);
}
void remove(Player& player, const std::vector<int64_t>& ids) {
    msg::s13958 gone;
    gone.mutable_id_list()->Assign(ids.begin(), ids.end());
    // remove_if moves the ornaments that stay to the front in their order and returns the tail,
    // which erase then cuts off. Ids that the bag lacks do no harm.
    const auto left = std::ranges::remove_if(
        bagOf(player), [&](int64_t id) { return std::ranges::count(ids, id) > 0; }, &msg::Decoration::id);
    bagOf(player).erase(left.begin(), left.end());
    player.send(gone);
}

// What is worn takes of the place's strengthening as much as its stage can bear.
void changed(Player& player, msg::DecorationPos& place) {
    // mutable_deco() creates an empty ornament if the place has none. That is why an empty place
    // is recognised by a bid of 0 and not by a missing deco.
    msg::Decoration& worn = *place.mutable_deco();
    // The place keeps its full level, and the ornament shows what its stage allows: place level 12
    // with a stage limit of 10 gives 10. A later ornament of a higher stage gets the 12 again.
    worn.set_strengthen_level(isFine(worn) ? std::min(place.lev(), DecorationConfig::getStageMaxLev(worn.stage())) : 0);
    msg::s13956 news;
    *news.mutable_deco_pos() = place;
    player.send(news);
    RoleRecord::of(player).update();
}
// Off the place and into the bag.
void takeOff(Player& player, msg::DecorationPos& place) {
    // Nothing worn, nothing to do, so wearing can call this without asking first.
    if (!place.deco().bid()) return;
    msg::Decoration& back = *bagOf(player).Add() = place.deco();
    // The level stays behind in place.lev() for the next ornament.
    back.set_strengthen_level(0);
    place.clear_deco();
    tellBag(player);
}

// Turns it into its kind of another stage, and its legendary attributes with it.
bool toStage(msg::Decoration& deco, int stage) {
    const Value& row = rowOf(deco);
    // Position and quality stay, only the stage differs. This works downwards, too, which
    // resolving uses to undo the raising.
    const Value& other = DecorationConfig::getDataByPosAndStage(row["pos"].toInt(), stage, row["qly"].toInt());
    // Nothing in deco has been touched yet, so a failure leaves it whole. stageUp() takes it as
    // the sign that there is no further stage.
    if (!other) return false;
    deco.set_bid(other["id"].toInt());
    deco.set_stage(stage);
    // Each attribute keeps its index, which names it across stages, and gets the id that this
    // index has at the new stage.
    for (int& id : *deco.mutable_chuanqi_ids())
        id = DecorationConfig::getNextStageBestId(DecorationConfig::getBestDataById(id)["index"].toInt(), stage);
    rate(deco);
    return true;
}

// Sent as numbers. kNewLevel is for a strengthening that reached the next level; one that only
// added experience is kDone.
enum Code { kRefused, kDone, kNewLevel };
void answer(Player& player, Code code, std::string_view words) {
    msg::s13953 answer;
    answer.set_code(code);
    answer.set_msg(std::string(words));
    player.send(answer);
}

// One step: pays each_loss and adds the same amount to the experience of the place. With a loss of
// 30 and a need of 100, the fourth step reaches 120, raises the level and leaves 20.
void strengthen(Player& player, msg::DecorationPos& place) {
    // The level of the ornament, not of the place. Below the stage limit the two are equal,
    // because changed() takes the smaller of level and limit; at the limit the next line refuses.
    const int lev = place.deco().strengthen_level();
    if (lev >= DecorationConfig::getStageMaxLev(place.deco().stage())) return answer(player, kRefused, "已达当前阶数的强化上限");
    const Value& cost = DecorationConfig::getLevCostData(lev);
    if (!RoleRecord::of(player).pay(kVoidOrigin, cost["each_loss"].toInt64())) return answer(player, kRefused, "太虚源气不足");
    place.set_exp(place.exp() + cost["each_loss"].toInt64());
    const int64_t need = cost["next_lev_exp"].toInt64();
    const bool isNew = place.exp() >= need;
    // At most one level per step, even if the rest would be enough for another.
    if (isNew) place.set_lev(lev + 1), place.set_exp(place.exp() - need);
    answer(player, isNew ? kNewLevel : kDone, isNew ? "强化等级提升" : "");
    // Carries the new place level over to the ornament, and tells the client.
    changed(player, place);
}

void stageUp(Player& player, msg::DecorationPos& place) {
    // Works on a copy, so that each refusal below leaves the worn ornament as it is.
    msg::Decoration next = place.deco();
    // Read before toStage() changes next, since the price belongs to the stage being left.
    const auto cost = DecorationConfig::getStageUpCost(next.stage());
    if (!toStage(next, next.stage() + 1)) return answer(player, kRefused, "已达最大阶数");
    // The worn ornament still has its old stage here, and must have reached the full level of it.
    if (place.deco().strengthen_level() < DecorationConfig::getStageMaxLev(place.deco().stage()))
        return answer(player, kRefused, "强化等级不足，无法升阶");
    // The last check, because it takes the materials when it succeeds.
    if (!RoleRecord::of(player).takeItem(cost.bid, cost.num)) return answer(player, kRefused, ItemConfig::infoOf(cost.bid).name + "不足");
    next.set_bind(true);  // nobody sells the materials in it
    *place.mutable_deco() = next;
    answer(player, kDone, "升阶成功");
    // Having raised one to this stage also permits wearing others of it.
    openStage(player, next.stage());
    // The higher stage has another limit, so the strengthening is worked out anew from the place
    // level.
    changed(player, place);
}

}  // namespace

// --- What others ask

void Ornaments::gain(Player& player, const std::vector<msg::BagItem>& items, int boxBid) {
    // Collects everything made, whether it ends up in the bag or in a mail, so the client can show
    // the whole content of a box.
    msg::s13957 box;
    std::vector<msg::BagItem> rest;
    // A quantity of 3 becomes three ornaments, each with its own id.
    for (const msg::BagItem& item : items)
        for (int64_t i = 0; i < item.quantity(); ++i) {
            const msg::Decoration& deco = *box.add_deco_list() = made(player, item);
            // Room is asked for each one, as the bag fills during the loop. With two places left
            // and five ornaments, three go to the mails.
            if (room(player)) *bagOf(player).Add() = deco;
            else rest.push_back(asItem(deco));
        }
    if (box.deco_list().empty()) return;
    tellBag(player);
    Mails::keep(player, rest);
    box.set_bid(boxBid);
    if (boxBid) player.send(box);
}

void Ornaments::openStages(Player& player) {
    for (const Value& floor : DungConfig::getBox("hongmeng").items()) {
        // A floor with no floor before it opens its stage at once; the others need grade 1 on the
        // one before. The stage is that of the floor's first drop.
        const int before = DungConfig::getDataByBid(floor["bid"].toInt())["preBid"].toInt();
        if (!before || Dungeons::gradeOf(player, before) == 1)
            openStage(player, DecorationConfig::getDataByBid(floor["dropItem"].at(0).toInt())["stage"].toInt());
    }
}

// Taking off adds to the bag without asking for room, so the bag can exceed the limit; that counts
// as no room, not as a negative number.
int Ornaments::room(Player& player) { return std::max(0, DecorationConfig::getOptsByKey("max_num").toInt() - bagOf(player).size()); }

std::vector<msg::BagItem> Ornaments::held(Player& player) {
    std::vector<msg::BagItem> items;
    for (const msg::Decoration& deco : bagOf(player)) items.push_back(asItem(deco));
    return items;
}

void Ornaments::take(Player& player, int64_t id) { remove(player, {id}); }

int Ornaments::find(Player& player, int stage) {
    // Of ten equal chances, 10 gives red, 7 to 9 orange and 1 to 6 blue.
    const int luck = player.practice().random(1, 10), quality = luck > 9 ? kRed : luck > 6 ? kOrange : kBlue;
    return DecorationConfig::getDataByPosAndStage(player.practice().random(1, kPlaces), stage, quality)["id"].toInt();
}

GIVES_ATTRS(Other) {
    for (const msg::DecorationPos& place : player.state<msg::s13950>().pos_list()) {
        attrs.add(rowOf(place.deco())["attr"]);
        // Uses the level the ornament bears, not place.lev(), so a level beyond its stage gives
        // nothing.
        if (place.deco().strengthen_level()) attrs.add(DecorationConfig::getLevData(place.pos(), place.deco().strengthen_level())["attr"]);
        for (const int id : place.deco().chuanqi_ids()) attrs.add(DecorationConfig::getBestDataById(id)["attr"]);
    }
}

// Who begins at a high level wears some, one of them ready for the next stage, and has others for each of the rest.
NEW_ROLE {
    constexpr int kBox = 35085, kCrystal = 61000, kSpare = 24;
    if (role.base().lev() < kLevel) return;
    const auto kindOf = [](int pos, int stage, int quality) {
        return itemOf(DecorationConfig::getDataByPosAndStage(pos, stage, quality)["id"].toInt(), 1);
    };
    for (const auto& [pos, stage, quality, lev] : {std::tuple(1, 1, kOrange, 5), {2, 1, kRed, 2}, {3, 2, kOrange, 0}, {4, 1, kBlue, 0}}) {
        msg::DecorationPos& place = placeOf(player, pos);
        *place.mutable_deco() = made(player, kindOf(pos, stage, quality));
        // Both levels are set alike, as changed() is not called here to derive one from the other.
        place.mutable_deco()->set_strengthen_level(lev);
        place.set_lev(lev);
    }
    std::vector<msg::BagItem> others{kindOf(1, 1, kRed), kindOf(5, 1, kOrange), kindOf(6, 5, kOrange)};
    for (int i = 0; i < kSpare; ++i) others.push_back(kindOf(1 + i % kPlaces, 1 + i / 12, i % 4 ? kBlue : kOrange));
    Ornaments::gain(player, others);
    role.addItem(kBox, 5);
    role.addItem(kCrystal, 40);
    role.addAsset(kVoidOrigin, 3000);
}

// --- Requests

PRACTICE(c13950) {
    // Called for its side effect: it creates the six places, so the message below has them even
    // for a new player.
    placeOf(player, 1);
    Ornaments::openStages(player);
    player.send(player.state<msg::s13950>());
}

PRACTICE(c13951) {
    const msg::Decoration* held = find(player, request.id());
    if (!held) return player.refuse<msg::s13951>("背包中没有此配饰");
    if (held->stage() > player.state<msg::s13950>().active_stage()) return player.refuse<msg::s13951>("阶数过高，尚不能佩戴");
    // A copy, because remove() on the bag ends the life of what held points to.
    const msg::Decoration deco = *held;
    msg::DecorationPos& place = placeOf(player, deco.pos());
    // The new one leaves the bag before the old one enters it, so the bag list that takeOff()
    // sends is already right.
    remove(player, {deco.id()});
    takeOff(player, place);
    *place.mutable_deco() = deco;
    player.grant<msg::s13951>("佩戴成功");
    // Gives the ornament the strengthening that the place has kept.
    changed(player, place);
}

PRACTICE(c13952) {
    msg::DecorationPos& place = placeOf(player, request.pos());
    // The first test catches a pos that placeOf() has moved into range, which would otherwise act
    // on another place.
    if (place.pos() != request.pos() || !place.deco().bid()) return player.refuse<msg::s13952>("此部位没有佩戴配饰");
    takeOff(player, place);
    player.grant<msg::s13952>("已卸下");
    changed(player, place);
}

PRACTICE(c13953) {
    msg::DecorationPos& place = placeOf(player, request.pos());
    if (place.pos() != request.pos() || !place.deco().bid()) return answer(player, kRefused, "此部位没有佩戴配饰");
    if (!isFine(place.deco())) return answer(player, kRefused, "普通配饰不可强化");
    // Type 0 strengthens, any other raises the stage. Both answer with s13953.
    request.type() ? stageUp(player, place) : strengthen(player, place);
}

// A raised one becomes what it was, and its materials come back; the others become void origin.
PRACTICE(c13954) {
    enum Kind { One, Many, ManyDoubled };
    using Answer = msg::s13954;
    std::vector<int64_t> ids;
    std::vector<msg::Decoration> back;
    std::map<int, int64_t> materials;
    int64_t exp = 0, gold = 0;
    // This loop only gathers. The bag stays unchanged until the gold is paid, so the pointers hold
    // and a refusal costs nothing.
    for (const int64_t id : request.id_list()) {
        const msg::Decoration* deco = find(player, id);
        // Unknown ids and repeats are passed over, so that no ornament pays twice.
        if (!deco || std::ranges::count(ids, id)) continue;
        const bool isRaised = deco->stage() > deco->init_stage();
        // Raised ones are taken back only on a request of type One; the other types leave them
        // alone.
        if (isRaised && request.type() != One) continue;
        ids.push_back(id);
        if (isRaised) {
            toStage(back.emplace_back(*deco), deco->init_stage());
            // Adds up each step taken: from stage 1 to 3 these are the costs of stages 1 and 2.
            // The map joins steps that use the same material.
            for (int stage = deco->init_stage(); stage < deco->stage(); ++stage)
                materials[DecorationConfig::getStageUpCost(stage).bid] += DecorationConfig::getStageUpCost(stage).num;
            continue;
        }
        // Doubling gives the experience twice and costs gold once: 50 at a double cost of 8 gives
        // 100 for 8, or else 50 for nothing.
        const int times = request.type() == ManyDoubled ? 2 : 1;
        exp += rowOf(*deco)["resolve_exp"].toInt64() * times;
        gold += rowOf(*deco)["resolve_double_cost"].toInt64() * (times - 1);
    }
    RoleRecord& role = RoleRecord::of(player);
    if (ids.empty()) return player.refuse<Answer>("没有可以分解的配饰");
    if (!role.pay(kGold, gold)) return player.refuse<Answer>("元宝不足");
    // Must come before the next step: those taken back keep their ids, and would be removed with
    // the rest.
    remove(player, ids);
    for (const msg::Decoration& deco : back) *bagOf(player).Add() = deco;
    if (!back.empty()) tellBag(player);
    for (const auto& [bid, num] : materials) role.addItem(bid, num);
    role.addAsset(kVoidOrigin, exp);
    player.grant<Answer>(exp ? fmt::format("分解成功，获得太虚源气{}", exp) : "分解成功");
}
