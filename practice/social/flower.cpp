// Flowers between players, and from the server's own people.
#include "crossserver.pb.h"
#include "flower.pb.h"

#include <set>

#include "core/config/FlowerConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ShopConfig.h"
#include "practice/RoleRecord.h"
#include "practice/events/CrossServer.h"
#include "practice/role/Ranks.h"
#include "practice/social/Chat.h"
#include "practice/social/Friends.h"

using namespace GameConfig;

namespace {

constexpr int kLev = 10, kAdmirer = 6200;  // from which level on people bring flowers, and the number of one who does
constexpr double kLooks = 20, kFirst = 60, kNext = 900, kThanks = 4;
// Its length is also the daily limit: four entries, four gifts.
constexpr int kBrought[] = {23312, 23311, 23313, 23311};  // by turns; no more a day

struct Admirers {
    // 0 means that no visit has been planned yet; bringFlowers then sets the first one.
    double next = 0;
    bool isComing = false;
};
// Who wait for a kiss.
struct Givers {
    // A set, so several gifts from one giver still allow a single kiss.
    std::set<int64_t> rids;
};

// People of other servers have the numbers of those from here.
bool isNeighbour(Practice& practice, const msg::SceneRole& who) { return knownPerson(practice, who.rid())->srv_id() == who.srv_id(); }

// Every gift passes through here, whoever sends it. Either side may lack a Player, and then its
// part is skipped, but the receiver's flower rank is counted in any case.
void give(Practice& practice, const msg::SceneRole& from, const msg::SceneRole& to, const Value& flower) {
    const int bid = flower["itemBid"].toInt(), charm = flower["charm"].toInt();
    Practice::Player *giver = practice.player(from.rid()), *receiver = practice.player(to.rid());
    countForFlowerRank(practice, to.rid(), charm);
    if (giver) {
        countForRank(*giver, RankType::SendFlowers, charm);
        if (isNeighbour(practice, to)) Friends::addIntimacy(*giver, to.rid(), flower["intimacy"].toInt());
    }
    if (receiver) {
        countForRank(*receiver, RankType::GetFlowers, charm);
        // Intimacy grows once per gift: through the giver if connected, otherwise through the
        // receiver. Without `!giver` it would be added twice between two connected players.
        if (!giver && isNeighbour(practice, from)) Friends::addIntimacy(*receiver, from.rid(), flower["intimacy"].toInt());
        RoleRecord::of(*receiver).addAsset(MoneyCodeMap("charm"), charm);
        receiver->state<Givers>().rids.insert(from.rid());
        msg::s10971 news;
        news.set_item_bid(bid);
        news.set_rid(from.rid());
        news.set_srv_id(from.srv_id());
        news.set_name(from.name());
        receiver->send(news);
    }
    // Plain flowers end here. What follows goes to all connected players.
    if (!flower["isBroadcast"].toInt()) return;
    msg::s10974 effect;
    effect.set_item_bid(bid);
    effect.set_from_name(from.name());
    effect.set_to_name(to.name());
    msg::s11010 joy;
    auto& said = *joy.mutable_said() = saidBy(to, ChatChannel::world);
    *said.add_msg() = partOf(ChatEvent::text, fmt::format("收到了{}赠送的{}，好开心！", from.name(), flower["name"].text()));
    *said.add_msg() = partOf(ChatEvent::sendFlowers, "【我也要送花】", {std::to_string(to.rid()), to.srv_id(), to.name()});
    for (Practice::Player* other : practice.players()) other->send(effect), other->send(joy);
}

bool buys(RoleRecord& role, int bid) {
    const Value& goods = ShopConfig::getShopItemInfoByBid(bid, ShopConfig::Flowers);
    const Price price = ShopConfig::getPrice(goods);
    // The row is tested before pay, so a flower the shop doesn't sell costs nothing.
    return goods && role.pay(price.currency, price.num);
}

void kiss(Practice& practice, const std::string& from, int64_t to) {
    if (Practice::Player* giver = practice.player(to)) giver->say(fmt::format("{}收到您的鲜花，回赠了您一个香吻！", from));
}

void bringFlowers(Practice::Player& player) {
    Practice& practice = player.practice();
    auto& admirers = player.state<Admirers>();
    const int lev = RoleRecord::of(player).base().lev();
    if (practice.isChatQuiet || lev < kLev) return;
    // Planned at the first look that passes the checks above, so the first flowers come about a
    // minute later.
    if (!admirers.next) admirers.next = practice.now() + kFirst;
    int& times = player.timesToday("flowers");
    if (practice.now() < admirers.next || times >= static_cast<int>(std::size(kBrought))) return;
    admirers.next = practice.now() + kNext;
    std::vector<int64_t> friends = Friends::of(player);
    std::erase_if(friends, [&practice](int64_t rid) { return !isSomebody(rid) || !Friends::isOnline(practice, rid); });
    // Friends take turns by the day's count: with three friends, the gift after one already
    // brought comes from the second. Without any online, a stranger two levels above the player is
    // made up.
    const auto from = friends.empty() ? somebody(kAdmirer + 1, lev + 2) : *personOf(practice, friends[times % friends.size()]);
    // `times` refers to the daily counter, so the increment both picks the flower and records the
    // visit. It has to come after the friend was chosen with the old value.
    give(practice, from, seenAs(player), FlowerConfig::getFlowerDataByBid(kBrought[times++]));
}

}  // namespace

PRACTICE(c10970) {
    Practice& practice = player.practice();
    const int64_t own = player.role().rid();
    const Value& flower = FlowerConfig::getFlowerDataByBid(request.item_bid());
    auto to = knownPerson(practice, request.rid());
    // One of the server's people may be met as a member of another server. Taking over that srv_id
    // makes isNeighbour false when it isn't their own, and then neither intimacy nor a private
    // message follows.
    if (to && isSomebody(to->rid()) && practice.server(request.srv_id())) to->set_srv_id(request.srv_id());
    msg::s10975 answer;
    const auto refuse = [&](const char* why) { player.refuse(why, answer); };
    if (!flower || !to || to->rid() == own) return refuse("无法赠送鲜花");
    if (!Friends::isOnline(practice, to->rid())) return refuse("对方不在线，无法赠送鲜花");
    if (Friends::isBlack(practice, own, to->rid())) return refuse("对方拒绝接收您的鲜花");
    RoleRecord& role = RoleRecord::of(player);
    // Everything that can forbid the gift is checked before this, as here the flower is spent. The
    // shop is tried only if none is in the bag and the client allowed it.
    if (!role.takeItem(request.item_bid(), 1) && !(request.is_auto() && buys(role, request.item_bid())))
        return refuse(request.is_auto() ? "元宝不足" : "道具不足");
    answer.set_code(1);
    answer.set_item_bid(request.item_bid());
    answer.set_rid(to->rid());
    answer.set_srv_id(to->srv_id());
    answer.set_name(to->name());
    player.send(answer);
    give(practice, seenAs(player), *to, flower);
    if (isSomebody(to->rid()))
        player.after(kThanks, [&player, who = *to] {
            kiss(player.practice(), who.name(), player.role().rid());
            if (isNeighbour(player.practice(), who) && Friends::areFriends(player.practice(), player.role().rid(), who.rid()))
                sayInPrivate(player, who, "好美的花，谢谢你！#001");
        });
}

PRACTICE(c10972) {
    // Erasing is also the test: whoever gave nothing, or was already kissed, yields 0. The chance
    // is used up even if the giver turns out to be offline.
    if (!player.state<Givers>().rids.erase(request.rid())) return;
    if (!Friends::isOnline(player.practice(), request.rid())) return player.say("对方已经离线，没有收到您的香吻");
    // A giver who has blocked the player gets nothing, though the player is still told that the
    // kiss was sent.
    if (!Friends::isBlack(player.practice(), player.role().rid(), request.rid()))
        kiss(player.practice(), player.role().name(), request.rid());
    player.say("您送出了一个香吻");
}

// The role wishes for charm: somebody has a heart.
PRACTICE(c11822) {
    constexpr int kBouquet = 23314;
    player.send(msg::s11822());
    // Sets the flag and reads its old value in one step, so repeated wishes bring a single bouquet
    // until the timer clears it.
    if (std::exchange(player.state<Admirers>().isComing, true)) return;
    player.after(kThanks, [&player] {
        player.state<Admirers>().isComing = false;
        // The numbers start at 2, which keeps these strangers apart from kAdmirer + 1 in
        // bringFlowers.
        give(player.practice(), somebodyElsewhere(kAdmirer + player.practice().random(2, 90)), seenAs(player),
            FlowerConfig::getFlowerDataByBid(kBouquet));
    });
}

PRACTICE_AFTER(c10200) {
    player.state<Admirers>().isComing = false;  // what was on its way ended with the former connection
    // The timer merely looks every 20 seconds; bringFlowers itself decides whether a visit is due.
    player.every(kLooks, [&player] { bringFlowers(player); });
}

// Roles that begin at level 70 or above get a stock of flowers to give, and lower ones start
// without.
NEW_ROLE {
    if (role.base().lev() < 70) return;
    role.addItem(23311, 20);
    role.addItem(23312, 5);
    role.addItem(23313, 1);
}
