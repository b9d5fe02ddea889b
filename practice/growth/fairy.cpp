// Guardian fairies: they are worn for a time, which runs on in the bag, and can be renewed.
#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "fairy.pb.h"
#include "practice/RoleRecord.h"
#include "practice/items/ItemUses.h"

namespace {

// Keeps the one fairy a player wears and the time at which it ends. Wearing, renewing, taking off
// and running out all pass through change, which stores, shows, recalculates and sends in one go.
// Whoever removes a fairy calls putBack before change, because putBack reads which one is worn.
// The end is a point in time and not a remainder, so it goes on running in the bag.
constexpr int kGold = 2;

msg::s10583& fairyOf(Practice::Player& player) { return player.state<msg::s10583>(); }
const Value& rowOf(int fairy) { return GetConfig("fairy")["data"][fairy]; }

// Fairy 0 with end 0 means none. The state is set before update, since the attributes are worked
// out from it.
void change(Practice::Player& player, int fairy, int64_t end) {
    RoleRecord& role = RoleRecord::of(player);
    fairyOf(player).set_fairy(fairy);
    fairyOf(player).set_expire_ts(end);
    role.show(GameConfig::Look::Fairy, fairy);
    role.update();
    player.send(fairyOf(player));
}

// Its item comes back, with the time that is left. Gives the item's id; 0: the bag is full, and it waits in a mail.
int64_t putBack(Practice::Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    msg::BagItem item = itemOf(rowOf(fairyOf(player).fairy())["itemBid"].toInt(), 1, true);
    item.set_expire_ts(fairyOf(player).expire_ts());
    role.gain({item}, GameConfig::BagCode::Bag, false);
    const auto& items = role.bag().items();
    // The returned item is found again by its kind and its end, as its id is given only once it
    // lies in the bag.
    const auto back = std::ranges::find_if(
        items, [&](const msg::BagItem& held) { return held.bid() == item.bid() && held.expire_ts() == item.expire_ts(); });
    return back == items.end() ? 0 : back->id();
}

void checkTime(Practice::Player& player) {
    msg::s10583& worn = fairyOf(player);
    if (!worn.fairy() || worn.expire_ts() > player.practice().time()) return;
    // The id goes out with the message that change sends and is cleared right after, so later
    // messages do not report the same expiry again.
    worn.set_due_item(putBack(player));
    change(player, 0, 0);
    worn.clear_due_item();
}

}  // namespace

namespace {

std::string wear(Practice::Player& player, const msg::BagItem& item, int64_t count) {
    const msg::s10583 worn = fairyOf(player);
    const int fairy = ItemConfig::infoOf(item.bid()).effect["fairy"].toInt();
    // An item with an end brings the time it has left, a fresh one the full time of its row: end
    // 5000 at time 2000 gives 3000, and two fresh ones of 86400 give 172800.
    const int64_t now = player.practice().time(), time = (item.expire_ts() ? item.expire_ts() - now : rowOf(fairy)["sec"].toInt64()) * count;
    if (!rowOf(fairy)) return "此物无法佩戴";
    // The same fairy again just moves the end further, so the time still left is kept.
    if (worn.fairy() == fairy) return change(player, fairy, worn.expire_ts() + time), "";
    if (worn.fairy()) {
        // The old fairy needs a cell. If the whole stack is being used, its own cell becomes free,
        // so a full bag is no hindrance then.
        if (!RoleRecord::of(player).freeCells() && item.quantity() > count) return "背包空间不足，请先整理背包";
        putBack(player);
    }
    change(player, fairy, now + time);
    return "";
}
[[maybe_unused]] const bool isWorn = ItemUses::add([](const ItemInfoVo& info) { return static_cast<bool>(info.effect["fairy"]); }, wear);

}  // namespace

GIVES_ATTRS(Other) {
    constexpr int kHurt = 32, kBeHurt = 33, kPowerOfRate = 200;  // to a newcomer such a rate is worth far less than to a veteran
    const Value& row = rowOf(fairyOf(player).fairy());
    attrs.add(row["attr"]);
    attrs.power += row["eqmScore"].toInt64();
    // Each pair is a code and a value. For the two rates, 200 per point is taken off the power
    // again: a value of 5 lowers it by 1000.
    for (const Value& attr : row["attr"].items())
        if (const int code = attr.at(0).toInt(); code == kHurt || code == kBeHurt) attrs.power -= kPowerOfRate * attr.at(1).toInt64();
}

NEW_ROLE {
    if (role.base().lev() < 300) return;
    for (int bid : {22581, 22582}) role.addItem(bid, 1);
}

PRACTICE(c10583) {
    // Checked before the answer, so a fairy that has just run out is not shown as worn, and then
    // once a second.
    checkTime(player);
    player.send(fairyOf(player));
    player.every(1, [&player] { checkTime(player); });
}

PRACTICE(c10584) {
    if (!fairyOf(player).fairy()) return player.refuse<msg::s10584>("尚未佩戴精灵");
    // Asked beforehand so that the item comes back into the bag and not by mail.
    if (!RoleRecord::of(player).freeCells()) return player.refuse<msg::s10584>("背包空间不足，请先整理背包");
    putBack(player);
    change(player, 0, 0);
    player.grant<msg::s10584>("已卸下");
}

PRACTICE(c10582) {
    RoleRecord& role = RoleRecord::of(player);
    const msg::s10583 worn = fairyOf(player);
    const msg::BagItem* item = request.item_id() ? role.item(GameConfig::BagCode::Bag, request.item_id()) : nullptr;
    // Without an item id the worn fairy is meant. An id that is not in the bag gives row 0 and is
    // refused below like a missing fairy.
    const Value& row = rowOf(item ? ItemConfig::infoOf(item->bid()).effect["fairy"].toInt() : request.item_id() ? 0 : worn.fairy());
    // An item from the bag must have an end that has passed; one still running or never begun is
    // not renewed.
    if (!row || (item && (!item->expire_ts() || item->expire_ts() > player.practice().time())))
        return player.refuse<msg::s10582>("精灵状态已变化");
    if (role.asset(kGold) < row["gold"].toInt64()) return player.refuse<msg::s10582>("元宝不足");
    if (!item) change(player, worn.fairy(), worn.expire_ts() + row["sec"].toInt64());
    else {
        msg::BagItem renewed = *item;
        // Without its old end the item counts as fresh, so wear gives it the full time and not the
        // negative rest.
        renewed.clear_expire_ts();
        // May still refuse for lack of space, which is why item and gold are taken afterwards.
        if (const std::string why = wear(player, renewed, 1); !why.empty()) return player.refuse<msg::s10582>(why);
        msg::ItemSale used;
        used.set_id(request.item_id());
        used.set_num(1);
        role.take(GameConfig::BagCode::Bag, {used});
    }
    role.pay(kGold, row["gold"].toInt64());
    player.grant<msg::s10582>("续费成功");
}
