// The furnace. An attempt that fails takes the materials, and of the pieces all but the first.
#include <algorithm>

#include "compose.pb.h"
#include "core/config/ComposeConfig.h"
#include "core/config/ItemConfig.h"
#include "practice/RoleRecord.h"

using GameConfig::BagCode::Bag, GameConfig::BagCode::Equip;

namespace {

// These two codes report a finished attempt; refusals go through player.refuse with a text
// instead.
enum Code { Made = 1, Failed };
constexpr int kCoinBind = 5;
constexpr const char *kNoMaterial = "材料不足", *kNoPieces = "请放入符合要求的装备", *kNoRoom = "背包空间不足，请先整理背包",
                     *kNoRecipe = "没有这样的配方";

// With rolls from 1 to 100, a rate of 30 wins on 1 through 30, a rate of 100 can't fail and a rate
// of 0 can't win.
bool succeeds(Practice::Player& player, int rate) { return player.practice().random(1, 100) <= rate; }

// Only reads the role, so handlers can still refuse after it with nothing spent. An empty cost
// list passes.
bool isHeld(RoleRecord& role, const std::vector<ItemCost>& costs) {
    return std::ranges::all_of(costs, [&](const ItemCost& cost) { return role.itemNum(cost.bid) >= cost.num; });
}

// One bound stack among the materials binds what comes of them.
bool isBound(const msg::Bag& bag, const std::vector<ItemCost>& costs) {
    return std::ranges::any_of(
        bag.items(), [&](const msg::BagItem& item) { return item.bind() && std::ranges::count(costs, item.bid(), &ItemCost::bid); });
}

// Collects the bag pieces the player picked by id. The constructor stops at the first bad id and
// leaves parts incomplete, so check areValid before using the rest.
struct Pieces {
    template <class Ids, class Fits> Pieces(RoleRecord& role, const Ids& ids, Fits fits) {
        for (int64_t id : ids) {
            const msg::BagItem* piece = role.item(Bag, id);
            // The order matters: the null test guards the dereference, a repeated id is turned
            // away before it can count twice, and fits runs last because a caller's fits may use
            // up a quota.
            areValid = areValid && piece && !std::ranges::count(parts, id, &msg::ItemSale::id) && fits(BagItem::of(*piece));
            if (!areValid) return;
            areBound = areBound || piece->bind();
            parts.emplace_back().set_id(id);
            parts.back().set_num(1);
        }
    }
    int count() const { return static_cast<int>(parts.size()); }
    std::vector<msg::ItemSale> parts;
    bool areValid = true, areBound = false;
};

// On failure this shortens the caller's list as well, so count() is one lower afterwards. With
// five pieces sent, the first id in the request stays in the bag and the other four go.
void takeAll(RoleRecord& role, Pieces& pieces, const std::vector<ItemCost>& costs, bool isMade) {
    if (!isMade) pieces.parts.erase(pieces.parts.begin());
    role.take(Bag, pieces.parts);
    for (const ItemCost& cost : costs) role.takeItem(cost.bid, cost.num);
}

template <class Answer> void tell(Practice::Player& player, bool isMade, int bid) {
    Answer answer;
    answer.set_code(isMade ? Made : Failed);
    answer.set_msg(isMade ? "合成成功，获得" + ItemConfig::infoOf(bid).name : "合成失败");
    player.send(answer);
}

}  // namespace

PRACTICE(c11370) {
    using Answer = msg::s11370;
    RoleRecord& role = RoleRecord::of(player);
    const auto recipe = ComposeConfig::getItemCompose(request.id());
    // Recipes that need equipment are refused here because this handler takes by bid; c11373 lets
    // the player choose the exact pieces.
    if (!recipe || std::ranges::any_of(recipe->sourceItems, [](const ItemCost& cost) { return ItemConfig::isEquipItem(cost.bid); }))
        return player.refuse<Answer>(kNoRecipe);
    if (!isHeld(role, recipe->sourceItems)) return player.refuse<Answer>(kNoMaterial);
    if (role.asset(kCoinBind) < recipe->coin) return player.refuse<Answer>("铜钱不足");
    if (!role.freeCells()) return player.refuse<Answer>(kNoRoom);
    // With 1000 coins and a price of 300, auto starts at 3 attempts; 10 of a material costing 4
    // each then lowers that to 2. The max keeps a zero price from dividing by zero.
    int64_t times = request.is_auto() ? role.asset(kCoinBind) / std::max<int64_t>(1, recipe->coin) : 1;
    for (const ItemCost& cost : recipe->sourceItems) times = std::min(times, role.itemNum(cost.bid) / cost.num);
    // Must be read before the materials are taken, since a bound stack may be gone afterwards.
    const bool bound = isBound(role.bag(), recipe->sourceItems);
    int64_t made = 0;
    // Each attempt rolls separately, while materials and coins are charged for all of them, won or
    // lost.
    for (int64_t i = 0; i < times; ++i) made += succeeds(player, recipe->rate);
    for (const ItemCost& cost : recipe->sourceItems) role.takeItem(cost.bid, cost.num * times);
    role.pay(kCoinBind, recipe->coin * times);
    if (made) role.gain({itemOf(recipe->returnBid, made * recipe->returnNum, bound)});
    // The count turns into a bool, so one success in a batch is enough to report Made.
    tell<Answer>(player, made, recipe->returnBid);
}

PRACTICE(c11373) {
    using Answer = msg::s11373;
    RoleRecord& role = RoleRecord::of(player);
    const auto recipe = ComposeConfig::getItemCompose(request.id());
    if (!recipe) return player.refuse<Answer>(kNoRecipe);
    // The costs are split in two: equipment goes to chosen and is matched against picked ids, the
    // rest stays in costs and is taken by bid.
    std::vector<ItemCost> costs = recipe->sourceItems, chosen;
    for (const ItemCost& cost : recipe->sourceItems)
        if (ItemConfig::isEquipItem(cost.bid)) chosen.push_back(cost);
    std::erase_if(costs, [](const ItemCost& cost) { return ItemConfig::isEquipItem(cost.bid); });
    Pieces pieces(role, request.eqm_item_ids(), [&](const BagItem& piece) {
        const auto cost = std::ranges::find(chosen, piece.bid, &ItemCost::bid);
        // Each match uses up one unit: if 2 are needed, the count goes 2, 1, 0 and a third such
        // piece is refused. Anything still above 0 afterwards means too few pieces.
        return cost != chosen.end() && cost->num-- > 0;
    });
    if (!pieces.areValid || std::ranges::any_of(chosen, [](const ItemCost& cost) { return cost.num > 0; }))
        return player.refuse<Answer>(kNoPieces);
    // Payment comes last among the checks, so coins leave only once nothing else can refuse. There
    // is no roll here.
    if (!isHeld(role, costs) || !role.pay(kCoinBind, recipe->coin)) return player.refuse<Answer>(kNoMaterial);
    const bool bound = pieces.areBound || isBound(role.bag(), costs);
    takeAll(role, pieces, costs, true);
    role.gain({itemOf(recipe->returnBid, recipe->returnNum, bound)});
    tell<Answer>(player, true, recipe->returnBid);
}

PRACTICE(c11374) {
    using Answer = msg::s11374;
    RoleRecord& role = RoleRecord::of(player);
    const EquipRecipe recipe = ComposeConfig::getEquipComposeById(request.id());
    Pieces pieces(role, request.eqm_item_ids(), [&](const BagItem& piece) { return recipe.takes(piece); });
    // Recipes that upgrade a worn item belong to c11375, which refuses the others in turn.
    if (!recipe.returnBid || recipe.equippedBid) return player.refuse<Answer>(kNoRecipe);
    if (!pieces.areValid || pieces.count() < recipe.sourceNum || !recipe.rateFor(pieces.count())) return player.refuse<Answer>(kNoPieces);
    if (!isHeld(role, recipe.extraCost)) return player.refuse<Answer>(kNoMaterial);
    // Both values are settled before takeAll, which can change the piece count and remove bound
    // stacks.
    const bool isMade = succeeds(player, recipe.rateFor(pieces.count())), bound = pieces.areBound || isBound(role.bag(), recipe.extraCost);
    takeAll(role, pieces, recipe.extraCost, isMade);
    if (isMade) {
        msg::BagItem made = itemOf(recipe.returnBid, 1, bound);
        makeLegendary(made, recipe.returnStar);
        role.gain({made});
    }
    tell<Answer>(player, isMade, recipe.returnBid);
}

// What was forged on the worn ring stays.
PRACTICE(c11375) {
    using Answer = msg::s11375;
    RoleRecord& role = RoleRecord::of(player);
    const EquipRecipe recipe = ComposeConfig::getEquipComposeById(request.id());
    msg::BagItem* worn = role.item(Equip, request.eqm_id());
    Pieces pieces(role, request.eqm_item_ids(), [&](const BagItem& piece) { return recipe.takes(piece); });
    if (!recipe.equippedBid) return player.refuse<Answer>(kNoRecipe);
    // The star must match exactly; a higher one is refused too.
    if (!worn || worn->bid() != recipe.equippedBid || worn->chuanqi_star() != recipe.equippedStar)
        return player.refuse<Answer>("请先佩戴所需的戒指");
    // Extra pieces are allowed up to slotCount: with sourceNum 3 and 5 slots, 3 to 5 pass. They
    // are all taken.
    if (!pieces.areValid || pieces.count() < recipe.sourceNum || pieces.count() > recipe.slotCount())
        return player.refuse<Answer>(kNoPieces);
    if (!isHeld(role, recipe.extraCost)) return player.refuse<Answer>(kNoMaterial);
    // The flag is only ever set, so a ring already bound stays bound.
    if (pieces.areBound || isBound(role.bag(), recipe.extraCost)) worn->set_bind(1);
    takeAll(role, pieces, recipe.extraCost, true);
    worn->set_bid(recipe.returnBid);
    makeLegendary(*worn, recipe.returnStar);
    // Called after the last edit, so the role is handed the finished ring.
    role.changed(*worn, Equip);
    tell<Answer>(player, true, recipe.returnBid);
}
