// VIP: tried, bought with cards, raised by payments, and over after its time. Its record has the level that the role has reached,
// the role's own record the one that counts now, which may be a trial's.
#include "practice/role/Vip.h"

#include "core/config/VipConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Payments.h"
#include "practice/role/Buffs.h"
#include "practice/role/Titles.h"
#include "vip.pb.h"

namespace {

// The numbers go to the client, as the status in s10945 and as a value in s10946.
enum State { None, Expired, Trial, Active };
constexpr int kGold = 2, kMonth = 30 * 86400;

msg::s10945& vipOf(Practice::Player& player) { return player.state<msg::s10945>(); }

// A copy, so that the level that counts now, perhaps a trial's, is shown without replacing the
// reached one in the record.
msg::s10945 told(Practice::Player& player) {
    msg::s10945 vip = vipOf(player);
    vip.set_vip_lv(RoleRecord::of(player).base().vip_lv());
    return vip;
}

// What the level brings, as long as it lasts.
void bless(Practice::Player& player) {
    const int lev = vipLevOf(player);
    const int64_t end = vipOf(player).timeout();
    // Titles add up over the levels while the buff is that of the highest alone: level 3 gives
    // three titles and one buff.
    for (int reached = 1; reached <= lev; ++reached) giveTitle(player, VipConfig::getVip(reached)["title"].toInt(), end);
    if (lev) giveBuff(player, VipConfig::getVip(lev)["buffId"].toInt(), end);
}

// It has run out, or does later.
void watchEnd(Practice::Player& player) {
    msg::s10945& vip = vipOf(player);
    if (vip.status() != Trial && vip.status() != Active) return;
    // The end may have moved while this waited, so it is worked out anew on waking. A watch that
    // wakes too early waits again, and one that finds the status already Expired stops above.
    if (const int64_t left = vip.timeout() - player.practice().time(); left > 0)
        return player.after(static_cast<double>(left), [&player] { watchEnd(player); });
    vip.set_status(Expired);
    // A trial's level gives way to the reached one. That one stays visible, though vipLevOf
    // answers 0 from now on.
    RoleRecord::of(player).base().set_vip_lv(vip.vip_lv());
    // The plus makes the enum a plain number, which fmt can print.
    player.send(fmt::format("s10946 {{ list {{ key: 2 val: {} }} list {{ key: 3 val: {} }} }}", vip.vip_lv(), +Expired));
}

// The caller must have set the level in the role's record already, since told and bless read it
// from there.
void extend(Practice::Player& player, State state, int64_t seconds) {
    msg::s10945& vip = vipOf(player);
    // Time is added only within the same state: 10 days left of Active and 30 more make 40, while
    // a trial's rest is dropped and counting starts now. The old status is needed here, so it is
    // set afterwards.
    vip.set_timeout((vip.status() == state ? vip.timeout() : player.practice().time()) + seconds);
    vip.set_status(state);
    msg::s10945 push = told(player);
    push.set_is_push(1);
    player.send(push);
    bless(player);
    watchEnd(player);
}

}  // namespace

int vipLevOf(Practice::Player& player) { return vipOf(player).status() == Expired ? 0 : RoleRecord::of(player).base().vip_lv(); }

void addVipExp(Practice::Player& player, int64_t exp) {
    msg::s10945& vip = vipOf(player);
    msg::s10201& base = RoleRecord::of(player).base();
    int lev = vip.vip_lv();
    vip.set_exp(vip.exp() + exp);
    // The exp kept is that within the current level. If level 0 needs 100 and level 1 needs 200,
    // then 350 leads to level 2 with 50 over. A level that needs nothing is the last.
    for (int64_t needed; (needed = VipConfig::getVip(lev)["expMax"].toInt64()) > 0 && vip.exp() >= needed; ++lev)
        vip.set_exp(vip.exp() - needed);
    vip.set_vip_lv(lev);
    msg::s10946 changes;
    const auto change = [&changes](int key, int64_t value) {
        auto* one = changes.add_list();
        one->set_key(key);
        one->set_val(value);
    };
    change(1, vip.exp());
    // A trial keeps its lent level while the payments haven't yet reached level 1.
    if (const bool goesOnTrying = vip.status() == Trial && !lev; !goesOnTrying && lev != base.vip_lv()) {
        change(2, lev);
        base.set_vip_lv(lev);
    }
    player.send(changes);
    const int64_t left = vip.status() == Active ? vip.timeout() - player.practice().time() : 0;
    // Fills the time up to 30 days rather than adding 30: with 10 days left it adds 20, with 40
    // left none.
    if (lev) extend(player, Active, std::max<int64_t>(0, kMonth - left));
}

static const bool paymentsRaiseIt = onPayment([](Practice::Player& player, const Payment& payment) { addVipExp(player, payment.gold); });

PRACTICE_AFTER(c10200) {
    // Comes first, so that a time that ran out meanwhile is marked Expired and isn't blessed
    // below.
    watchEnd(player);
    if (vipOf(player).status() == Active) bless(player);  // the tables may have changed
}
PRACTICE(c10945) { player.send(told(player)); }

PRACTICE(c10947) {
    RoleRecord& role = RoleRecord::of(player);
    const Value& card = VipConfig::getCards()[request.card_id()];
    const int trial = card["trial"].toInt(), gold = card["gold"].toInt();
    if (!card || (trial && vipOf(player).status() == Active)) return;
    // A card from the bag is used before gold. One without a price can be had only from the bag.
    if (!role.takeItem(request.card_id(), 1) && (!gold || !role.pay(kGold, gold))) return;
    msg::s10945& vip = vipOf(player);
    if (!trial) vip.set_vip_lv(std::max(vip.vip_lv(), 1));
    // A trial of level 3 for a role that reached 1 counts as 3 now, while the record keeps 1 to
    // fall back on.
    role.base().set_vip_lv(std::max(vip.vip_lv(), trial));
    extend(player, trial ? Trial : Active, card["seconds"].toInt64());
}
