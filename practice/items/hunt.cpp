// The treasure hunts. Those for equipment and the peak hunt differ in table, messages, warehouse and points. Runes are hunted in a way
// of their own.
#include "core/config/RuneConfig.h"
#include "core/config/ShopConfig.h"
#include "core/system/GetConfig.h"
#include "equip.pb.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenGoals.h"
#include "practice/items/Runes.h"
#include "rune.pb.h"

namespace {

// The type of a draw counts from 1, so type 2 takes the second number and gives 10 prizes.
constexpr int kPrizes[] = {1, 10, 50};  // of each type of draw
constexpr int kScore = 10, kKeptRecords = 50;  // points for each prize
constexpr int kFormerWins = 12, kMoreWins = 20;  // of the server's people, before somebody looks and while he does
constexpr double kNextWin = 6;

// points: a currency; kind: as the chat tells it.
struct Hunt {
    const char *table, *warehouse;
    int token, points, kind;
};
constexpr Hunt kEquip{"eqmDraw", "box", 33131, 26, 2}, kPeak{"peakDraw", "peak_box", 33132, 27, 1};

// One of those that the screen shows; the best are rare.
Reward anyPrize(Practice& practice, const Hunt& hunt, int career) {
    constexpr int kBest = 3, kRarity = 20;
    // Careers count from 1, the lists of prizes from 0.
    const Value& prizes = GetConfig(hunt.table)["preview"].at(static_cast<size_t>(career) - 1);
    while (true) {
        const Value& prize = prizes.at(static_cast<size_t>(practice.random(0, static_cast<int>(prizes.size()) - 1)));
        // A rare prize is kept once in 20 times, otherwise the pick starts over. Among 9 common
        // prizes and 1 rare one, the rare one comes up once in 181 draws. The list needs more than
        // rare ones to end quickly.
        if (prize["position"].toInt() != kBest || practice.random(1, kRarity) == 1) return Reward::of(prize);
    }
}

// Everybody hears of what is worth it.
template <class All> bool win(All& wins, const Hunt& hunt, const std::string& name, int bid) {
    // The table names the items worth telling. The result lets draw skip the rest of its news for
    // all others.
    if (!GetConfig(hunt.table)["effectItems"][bid]) return false;
    auto* record = wins.add_list();
    record->set_name(name);
    record->set_item_bid(bid);
    return true;
}
template <class All> void keep(Practice& practice, const All& wins) {
    // New records go to the end and the oldest leave from the front: 45 and 10 more make 55, so
    // the first 5 go.
    auto& all = *practice.state<All>().mutable_list();
    all.MergeFrom(wins.list());
    if (const int old = all.size() - kKeptRecords; old > 0) all.DeleteSubrange(0, old);
}

template <class All> All winOfSomebody(Practice& practice, const Hunt& hunt) {
    // Picked once, then prizes are drawn for the same winner until one is worth telling. This ends
    // only if the list of that career has such a prize.
    const msg::SceneRole winner = somebody(practice.random(1, 400));
    All wins;
    wins.set_code(1);
    while (!wins.list_size()) win(wins, hunt, winner.name(), anyPrize(practice, hunt, winner.career()).bid);
    // Also stored, so that those who look later find this win among the former ones.
    keep(practice, wins);
    return wins;
}

// Tells of more wins while somebody looks. Who looks again begins anew.
template <class All> struct Looks { int last = 0; };

template <class All> void tellWins(Practice::Player& player, const Hunt& hunt) {
    Practice& practice = player.practice();
    while (practice.state<All>().list_size() < kFormerWins) winOfSomebody<All>(practice, hunt);
    player.send(practice.state<All>());
    // Each look gets a number of its own. Calls still waiting from an earlier look find a higher
    // one and do nothing, so the wins never come in twice as fast.
    const int look = ++player.state<Looks<All>>().last;
    // All calls are planned at once, at 6, 12 and so on up to 120 seconds. They keep a reference
    // to the hunt, which must therefore be one of the lasting constants.
    for (int i = 1; i <= kMoreWins; ++i)
        player.after(i * kNextWin, [&player, &hunt, look] {
            if (look == player.state<Looks<All>>().last) player.send(winOfSomebody<All>(player.practice(), hunt));
        });
}

template <class Answer, class All, class Own> void draw(Practice::Player& player, const Hunt& hunt, const auto& request) {
    RoleRecord& role = RoleRecord::of(player);
    const Value &table = GetConfig(hunt.table), &price = table["drawType"].at(static_cast<size_t>(request.type()) - 1);
    const int tokens = price["itemNum"].toInt();
    Answer answer;
    answer.set_type(request.type());
    // A type without a price in tokens ends here, before it is used to pick from kPrizes.
    if (!tokens) return player.refuse("寻宝方式有误", answer);
    // The last test, since either way of paying takes the price at once. Everything below can
    // count on it.
    if (!(request.is_fix_gold() ? role.pays(hunt.token, tokens, table["confData"]["draw_one_gold"].toInt64())
                                : role.takeItem(hunt.token, tokens)))
        return player.refuse("寻宝令或元宝不足", answer);
    auto& own = player.state<Own>();
    All added;
    added.set_code(1);
    std::vector<msg::BagItem> drawn;
    msg::s10591 told;
    told.set_type(hunt.kind);
    told.set_name(role.base().name());
    for (int i = 0; i < kPrizes[request.type() - 1]; ++i) {
        const Reward prize = anyPrize(player.practice(), hunt, role.base().career());
        msg::BagItem& item = drawn.emplace_back(itemOf({.bid = prize.bid, .num = 1}));
        if (prize.star) makeLegendary(item, prize.star);
        // The player's own list gets every prize, while the news gets only those that win accepts.
        own.add_item_bids(prize.bid);
        if (!win(added, hunt, role.base().name(), prize.bid)) continue;
        msg::DrawnItem& link = *told.add_list();
        link.set_item_bid(prize.bid);
        link.set_chuanqi_star(item.chuanqi_star());
        *link.mutable_chuanqi_ids() = item.chuanqi_ids();
        link.set_eqm_bscore(item.eqm_bscore());
    }
    keep(player.practice(), added);
    // The same limit as for the server's records: 50 old ones and a draw of 50 leave just the new
    // ones.
    if (const int old = own.item_bids_size() - kKeptRecords; old > 0)
        own.mutable_item_bids()->erase(own.item_bids().begin(), own.item_bids().begin() + old);
    role.gain(drawn, hunt.warehouse, false);
    // A draw of 10 prizes gives 100 points, in the currency of this hunt.
    answer.set_add_score(kScore * static_cast<int>(drawn.size()));
    role.addAsset(hunt.points, answer.add_score());
    answer.mutable_items()->Assign(drawn.begin(), drawn.end());
    // Both messages get their entries for the same prizes, so one check serves for the two.
    if (added.list_size()) role.tellAll(added), role.tellAll(told);
    // Tells the hunts apart by address, so `hunt` has to be the constant itself and not a copy.
    // Runes count as 3 further down.
    OpenGoals::hunted(player, &hunt == &kEquip ? 1 : 2, static_cast<int>(drawn.size()));
    player.grant("", answer);
}

}  // namespace

// The messages are the answer, the wins of the whole server and the player's own prizes, in this
// order.
PRACTICE(c10542) { draw<msg::s10542, msg::s10543, msg::s10541>(player, kEquip, request); }
PRACTICE(c10543) { tellWins<msg::s10543>(player, kEquip); }
PRACTICE(c10541) { player.send(player.state<msg::s10541>()); }

PRACTICE(c10587) { draw<msg::s10587, msg::s10588, msg::s10589>(player, kPeak, request); }
PRACTICE(c10588) { tellWins<msg::s10588>(player, kPeak); }
PRACTICE(c10589) { player.send(player.state<msg::s10589>()); }

// --- Runes

namespace {

constexpr int kFreeAgain = 180;  // seconds
constexpr int kPieces = 16, kStones = 17, kPiecesEach = 8;  // currencies
constexpr int kWorthTelling = 3;  // a quality

msg::RuneWin winOf(const std::string& name, int rune) {
    msg::RuneWin win;
    win.set_name(name);
    win.set_rune_id(rune);
    return win;
}

}  // namespace

PRACTICE(c12319) {
    auto& records = player.practice().state<msg::s12319>();
    // Fills the list only up to its least size, so later calls send the stored records without new
    // ones.
    while (records.list_size() < kFormerWins)
        *records.add_list() = winOf(somebody(player.practice().random(1, 400)).name(), anyRune(player));
    player.send(records);
}

PRACTICE(c12318) {
    enum Kind { Free, Once, TenTimes };
    RoleRecord& role = RoleRecord::of(player);
    auto& bag = player.state<msg::s12300>();
    const int64_t now = player.practice().time();
    const Value& price = RuneConfig::getRuneGetCostByType(request.type());
    const int count = request.type() == TenTimes ? 10 : 1, token = price["itemBid"].toInt(), tokens = price["itemNum"].toInt();
    if (!price) return player.refuse<msg::s12318>("寻宝方式有误");
    // Room for all runes of the draw is needed before the free turn or the tokens are used up.
    if (freeRunePlaces(player) < count)
        return player.refuse<msg::s12318>("您的符文背包满了，请先清理哦！");  // the client knows these words
    if (request.type() == Free) {
        // drop_cd is the time from which the next free draw is allowed. One made at 1000 sets it
        // to 1180.
        if (bag.drop_cd() > now) return player.refuse<msg::s12318>("免费寻宝次数尚未恢复");
        bag.set_drop_cd(now + kFreeAgain);
    } else if (!(request.is_buy() ? role.pays(token, tokens, QuickBuyConfig::getIdByBidAndSource(token, 1)["val"].toInt64())
                                  : role.takeItem(token, tokens)))
        return player.refuse<msg::s12318>("符文令或元宝不足");

    msg::s12318 answer;
    answer.set_drop_cd(bag.drop_cd());
    // 8 for each rune, so ten draws give 80. The amount is added to the role below from this same
    // field.
    answer.set_rune_pieces(kPiecesEach * count);
    answer.set_rune_compose_st(price["compose_st"].toInt());
    OpenGoals::hunted(player, 3, count);
    msg::s12319 news;
    news.set_type(1);
    for (int i = 0; i < count; ++i) {
        answer.add_rune_id(anyRune(player));
        if (RuneConfig::getRuneInfoById(answer.rune_id(i))["qly"].toInt() >= kWorthTelling)
            *news.add_list() = winOf(role.base().name(), answer.rune_id(i));
    }
    // The runes are handed over together once all are drawn, exactly as the answer lists them.
    gainRunes(player, {answer.rune_id().begin(), answer.rune_id().end()});
    role.addAsset(kPieces, answer.rune_pieces());
    role.addAsset(kStones, answer.rune_compose_st());
    player.grant("", answer);
    keep(player.practice(), news);
    if (news.list_size()) role.tellAll(news);
}
