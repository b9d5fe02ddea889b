// VIP: tried, bought with cards, raised by payments, and over after its time.
#include "practice/role/Vip.h"

#include "core/config/VipConfig.h"
#include "practice/RoleRecord.h"
#include "practice/events/Payments.h"
#include "vip.pb.h"

namespace {

enum State { None, Expired, Trial, Active };
constexpr int kGold = 2, kMonth = 30 * 86400;

msg::s10945& vipOf(Practice::Player& player) { return player.state<msg::s10945>(); }

// It has run out, or does later.
void watchEnd(Practice::Player& player) {
    msg::s10945& vip = vipOf(player);
    if (vip.status() != Trial && vip.status() != Active) return;
    if (const int64_t left = vip.timeout() - player.practice().time(); left > 0)
        return player.after(static_cast<double>(left), [&player] { watchEnd(player); });
    vip.set_status(Expired);
    player.send("s10946 { list { key: 3 val: 1 } }");
}

void setLevel(Practice::Player& player, int lev) {
    vipOf(player).set_vip_lv(lev);
    RoleRecord::of(player).base().set_vip_lv(lev);
}

void extend(Practice::Player& player, State state, int64_t seconds) {
    msg::s10945& vip = vipOf(player);
    const bool goesOn = state == Active && vip.status() == Active;
    vip.set_timeout((goesOn ? vip.timeout() : player.practice().time()) + seconds);
    vip.set_status(state);
    msg::s10945 push = vip;
    push.set_is_push(1);
    player.send(push);
    watchEnd(player);
}

}  // namespace

int vipLevOf(Practice::Player& player) { return vipOf(player).status() == Expired ? 0 : RoleRecord::of(player).base().vip_lv(); }

void addVipExp(Practice::Player& player, int64_t exp) {
    msg::s10945& vip = vipOf(player);
    int lev = vip.vip_lv();
    vip.set_exp(vip.exp() + exp);
    for (int64_t needed; (needed = VipConfig::getVip(lev)["expMax"].toInt64()) > 0 && vip.exp() >= needed; ++lev)
        vip.set_exp(vip.exp() - needed);
    msg::s10946 changes;
    const auto change = [&changes](int key, int64_t value) {
        auto* one = changes.add_list();
        one->set_key(key);
        one->set_val(value);
    };
    change(1, vip.exp());
    if (lev != vip.vip_lv()) change(2, lev);
    setLevel(player, lev);
    player.send(changes);
    if (vip.status() != Active) extend(player, Active, kMonth);
}

static const bool paymentsRaiseIt = onPayment([](Practice::Player& player, const Payment& payment) { addVipExp(player, payment.gold); });

PRACTICE_AFTER(c10200) { watchEnd(player); }
PRACTICE(c10945) { player.send(vipOf(player)); }

PRACTICE(c10947) {
    RoleRecord& role = RoleRecord::of(player);
    const Value& card = VipConfig::getCards()[request.card_id()];
    const int trial = card["trial"].toInt(), gold = card["gold"].toInt();
    if (!card || (trial && vipOf(player).status() == Active)) return;
    if (!role.takeItem(request.card_id(), 1) && (!gold || !role.pay(kGold, gold))) return;
    setLevel(player, std::max({vipOf(player).vip_lv(), trial, 1}));
    extend(player, trial ? Trial : Active, card["seconds"].toInt64());
}
