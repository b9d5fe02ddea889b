// The two treasure hunts: for equipment, and the peak hunt. They differ in table, messages, warehouse and points.
#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "equip.pb.h"
#include "practice/RoleRecord.h"

namespace {

// Indexed by the request's type less one: type 2 draws 10.
constexpr int kPrizes[] = {1, 10, 50};                       // of each type of draw
constexpr int kScore = 10, kKeptRecords = 50, kWorthTelling = 4;         // points for each prize; a quality

struct Hunt { const char *table, *warehouse; int token, points, kind; };     // points: a currency; kind: as the chat tells it
constexpr Hunt kEquip{"eqmDraw", "box", 33131, 26, 2}, kPeak{"peakDraw", "peak_box", 33132, 27, 1};

// One draw of either hunt. `All` is the server's list of notable finds, `Own` the role's list of
// whatever it drew; both are also the messages that the requests below send as they are.
template <class Answer, class All, class Own>
void draw(Practice::Player& player, const Hunt& hunt, const auto& request) {
    RoleRecord& role = RoleRecord::of(player);
    const Value &table = GetConfig(hunt.table), &price = table["drawType"].at(static_cast<size_t>(request.type()) - 1);
    const int tokens = price["itemNum"].toInt();
    Answer answer;
    answer.set_type(request.type());
    // No price in tokens means there is no such draw. The payment is part of the next condition:
    // with is_fix_gold, gold makes up for missing tokens, otherwise they must all be there.
    // Whoever gets past it has paid.
    if (!tokens) answer.set_msg("寻宝方式有误");
    else if (!(request.is_fix_gold() ? role.pays(hunt.token, tokens, table["confData"]["draw_one_gold"].toInt64()) : role.takeItem(hunt.token, tokens)))
        answer.set_msg("寻宝令或元宝不足");
    else {
        const auto& prizes = table["preview"].at(static_cast<size_t>(role.base().career()) - 1).items();
        auto& all = player.practice().state<All>();
        auto& own = player.state<Own>();
        All added;
        added.set_code(1);
        msg::s10591 told;
        told.set_type(hunt.kind);
        told.set_name(role.base().name());
        std::vector<msg::BagItem> drawn;
        for (int i = 0; i < kPrizes[request.type() - 1]; ++i) {
            // Each draw is made from the full list of the career, so a prize can come more than
            // once.
            const int bid = prizes.at(static_cast<size_t>(player.practice().random(0, static_cast<int>(prizes.size()) - 1)))["itemBid"].toInt();
            drawn.push_back(itemOf(bid, 1));
            own.add_item_bids(bid);
            // The role's own list has taken the prize already; only quality 4 and above goes on to
            // the server's list and the chat.
            if (ItemConfig::infoOf(bid).quality < kWorthTelling) continue;
            told.add_list()->set_item_bid(bid);
            auto* record = added.add_list();
            record->set_name(role.base().name());
            record->set_item_bid(bid);
        }
        all.mutable_list()->MergeFrom(added.list());
        // Keeps the newest 50: with 45 old and 8 new records, the first 3 go.
        if (const int old = all.list_size() - kKeptRecords; old > 0) all.mutable_list()->DeleteSubrange(0, old);
        if (const int old = own.item_bids_size() - kKeptRecords; old > 0) own.mutable_item_bids()->erase(own.item_bids().begin(), own.item_bids().begin() + old);
        // Into the hunt's warehouse, which has no limit of cells, and without the usual display,
        // since the answer lists the prizes itself.
        role.gain(drawn, hunt.warehouse, false);
        answer.set_add_score(kScore * static_cast<int>(drawn.size()));
        role.addAsset(hunt.points, answer.add_score());
        answer.set_code(1);
        answer.mutable_items()->Assign(drawn.begin(), drawn.end());
        // Others get only the new records, not the whole list, and nothing when no prize was
        // notable.
        if (added.list_size()) role.tellAll(added), role.tellAll(told);
    }
    player.send(answer);
}

}  // namespace

PRACTICE(c10542) { draw<msg::s10542, msg::s10543, msg::s10541>(player, kEquip, request); }
PRACTICE(c10543) { player.send(player.practice().state<msg::s10543>()); }
PRACTICE(c10541) { player.send(player.state<msg::s10541>()); }

PRACTICE(c10587) { draw<msg::s10587, msg::s10588, msg::s10589>(player, kPeak, request); }
PRACTICE(c10588) { player.send(player.practice().state<msg::s10588>()); }
PRACTICE(c10589) { player.send(player.state<msg::s10589>()); }
