// The guild's store, and its red packets.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/items/EquipController.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Payments.h"
#include "practice/guild/Guilds.h"
#include "practice/social/Chat.h"

using Player = Practice::Player;

namespace {

// Asset kinds as pay and addAsset take them. Packets are paid for in kGold and credit it to the
// players who open them; the store credits kStoreScore for a donation and charges it when a piece
// is taken.
constexpr int kGold = 2, kStoreScore = 14;
// kFirstGoods counts draws, not pieces: a draw that storeScore turns down is not repeated, so a
// new store may hold fewer than 18.
constexpr int kFirstGoods = 18, kRecordsMost = 50, kGoodsMost = 100, kWishMost = 20;
constexpr int64_t kDay = 86400;
constexpr double kGrabs = 3, kGenerous = 200;  // seconds: until the next of the server's people opens a packet, and until one gives some
enum RecordType { Donated = 1, Taken, Removed };
// Over is set only on the copy that seenBy makes. The kept packet stays Open after its last share,
// until forget erases it.
enum PackStatus { Unshared = 1, Open, Over };

// --- The store

// What the server's people have donated: pieces of all stages that the store takes.
void stock(Practice& practice, msg::KeptGuild& guild) {
    std::vector<int> bids;
    for (const auto& [id, row] : GetConfig("item").entries()) {
        const ItemInfoVo& info = ItemConfig::infoOf(row["bid"].toInt());
        if (info.itemStage >= 4 && info.quality >= 3 && ItemConfig::isEquipItem(info.bid)) bids.push_back(info.bid);
    }
    // A piece is drawn by its index in this list, so sorting keeps the draw independent of the
    // order in which entries() yields the rows.
    std::ranges::sort(bids);
    auto& all = Guilds::all(practice);
    // The check for an empty list also keeps random from being asked for a range of 0 to -1.
    for (int i = 0; i < kFirstGoods && !bids.empty(); ++i) {
        msg::BagItem piece = itemOf(bids[static_cast<size_t>(practice.random(0, static_cast<int>(bids.size()) - 1))], 1);
        makeLegendary(piece);
        if (!FactionController::storeScore(piece)) continue;
        // Store pieces and red packets take their ids from this one counter, so an id is never
        // used for both. It moves on only after storeScore has accepted the piece.
        all.set_last_id(all.last_id() + 1);
        piece.set_id(all.last_id());
        *guild.add_items() = piece;
    }
}

// Drops the oldest entry first, so the log never grows beyond kRecordsMost. The reference points
// into the guild's own log; callers copy it into their answer at once, before another record can
// push it out.
msg::GuildBoxRecord& record(Player& player, msg::KeptGuild& guild, RecordType type, int bid, int num) {
    if (guild.records_size() >= kRecordsMost) guild.mutable_records()->erase(guild.records().begin());
    msg::GuildBoxRecord& one = *guild.add_records();
    one.set_time(player.practice().time());
    one.set_name(player.role().name());
    one.set_type(type);
    one.set_item_bid(bid);
    one.set_num(num);
    return one;
}

msg::s11435 storeOf(const msg::KeptGuild& guild) {
    msg::s11435 all;
    *all.mutable_items() = guild.items();
    *all.mutable_records() = guild.records();
    return all;
}
// What the player has given or taken.
void tellStore(Player& by, const msg::KeptGuild& guild) {
    // Built once, since all members see the same store. The one who acted is skipped below, having
    // had the change in the answer already.
    const msg::s11435 all = storeOf(guild);
    for (Player* player : by.practice().players())
        if (player != &by && Guilds::of(*player) == &guild) player->send(all);
}

// Gives the end of the items where the id is unknown. Erasing a piece invalidates the iterator, so
// whatever is still needed of it has to be read or copied before.
auto goodsOf(msg::KeptGuild& guild, int64_t id) { return std::ranges::find(*guild.mutable_items(), id, &msg::BagItem::id); }

// --- Red packets

struct Quota {
    // What is left for today, not the daily limits themselves.
    int times, gold;
};
Quota quotaOf(Player& player) {
    // timesToday serves as a plain counter here: one counts packets sent, the other adds up their
    // gold.
    return {guildValue("daily_red_times").toInt() - player.timesToday("red packets"),
        guildValue("daily_gold_max").toInt() - player.timesToday("red packet gold")};
}

// As one member sees it.
msg::GuildRedPack seenBy(const msg::KeptRedPack& kept, int64_t rid) {
    msg::GuildRedPack pack = kept.pack();
    // The number left is derived on each view and not kept. With 10 shares and 4 takers it is 6.
    pack.set_left(pack.cnt() - kept.takers_size());
    // Those who have taken a share see the packet as Over while others can still open it. An
    // Unshared packet has no count yet, so 0 are left, but the test for Open keeps it from being
    // shown as Over.
    if (pack.status() == Open && (pack.left() <= 0 || std::ranges::find(kept.takers(), rid) != kept.takers().end())) pack.set_status(Over);
    return pack;
}

void forget(Practice& practice, msg::KeptGuild& guild) {  // those whose time is over
    auto& packs = *guild.mutable_packs();
    // Erasing moves the remaining packets, so no iterator into them may be kept across this call.
    packs.erase(
        std::remove_if(packs.begin(), packs.end(), [&](const auto& one) { return one.pack().timeout() <= practice.time(); }), packs.end());
}

// Builds a message for each member separately, because the status depends on who looks. While the
// packet is Unshared, only its owner is told.
void tellOf(Practice& practice, const msg::KeptGuild& guild, const msg::KeptRedPack& kept) {
    for (Player* player : practice.players()) {
        if (Guilds::of(*player) != &guild || (kept.pack().status() == Unshared && kept.pack().rid() != player->role().rid())) continue;
        msg::s11483 news;
        *news.add_red_list() = seenBy(kept, player->role().rid());
        player->send(news);
    }
}

// Makes a packet that still lacks its number of shares and its wish; open adds both. The reference
// points into the guild's packets.
msg::KeptRedPack& wrap(Practice& practice, msg::KeptGuild& guild, const msg::SceneRole& who, int gold) {
    auto& all = Guilds::all(practice);
    all.set_last_id(all.last_id() + 1);
    msg::KeptRedPack& kept = *guild.add_packs();
    msg::GuildRedPack& pack = *kept.mutable_pack();
    pack.set_id(all.last_id());
    // The day counts from here and not from the opening: a packet that its owner shares after 20
    // hours can be opened for 4 more.
    pack.set_timeout(practice.time() + kDay);
    introduce(pack, who);
    pack.set_gold(gold);
    pack.set_status(Unshared);
    return kept;
}

int goldLeft(const msg::KeptRedPack& kept) {
    int gold = kept.pack().gold();
    for (const auto& share : kept.shares()) gold -= share.gold();
    return gold;
}

// Each finds at least one, and the last one what is left. Then nobody else need try.
int grab(Practice& practice, const msg::KeptGuild& guild, msg::KeptRedPack& kept, int64_t rid, const std::string& name) {
    // others is how many shares remain after this one, so the packet must not be used up when this
    // is called.
    const int others = kept.pack().cnt() - kept.takers_size() - 1, gold = goldLeft(kept);
    // The upper bound is twice the average of what is left, but never so much that a later share
    // would get nothing. With 100 gold in 5 shares the first finds 1 to 40, the smaller of 96 and
    // 40. If it finds 40, the next finds 1 to 30, the smaller of 57 and 30.
    const int found = others ? practice.random(1, std::max(1, std::min(gold - others, gold * 2 / (others + 1)))) : gold;
    // Takers and shares grow together, so the same index in both belongs to the same person.
    // c11477 relies on this to find what somebody got.
    kept.add_takers(rid);
    auto* share = kept.add_shares();
    share->set_name(name);
    share->set_gold(found);
    if (!others) tellOf(practice, guild, kept);
    return found;
}

auto packOf(msg::KeptGuild& guild, int64_t id) {
    return std::ranges::find(*guild.mutable_packs(), id, [](const auto& one) { return one.pack().id(); });
}

// Half of a packet goes to the server's own people, one after the other.
void shareWithPeople(Practice& practice, int64_t gid, int64_t id) {
    // The timer keeps ids and looks guild and packet up again, since either may be gone, or the
    // packets moved, by the time it fires.
    practice.after(kGrabs, [&practice, gid, id] {
        msg::KeptGuild* guild = Guilds::find(practice, gid);
        if (!guild || packOf(*guild, id) == guild->mutable_packs()->end()) return;
        msg::KeptRedPack& kept = *packOf(*guild, id);
        // The number of takers moves the choice on by one after each grab, so that the next in the
        // guild gets a turn.
        const msg::SceneRole who = Guilds::fellow(practice, *guild, static_cast<int>(id) + kept.takers_size());
        // Takers who are players count as well: of 10 shares the chain stops once 5 are gone, of 5
        // shares once 3 are. Whichever condition ends it, no further timer is set for this packet.
        if (!Guilds::member(*guild, who.rid()) || kept.takers_size() * 2 >= kept.pack().cnt() ||
            std::ranges::find(kept.takers(), who.rid()) != kept.takers().end())
            return;
        grab(practice, *guild, kept, who.rid(), who.name());
        shareWithPeople(practice, gid, id);
    });
}

void open(Practice& practice, msg::KeptGuild& guild, msg::KeptRedPack& kept, int cnt, const std::string& wish) {
    kept.mutable_pack()->set_cnt(cnt);
    kept.mutable_pack()->set_msg(wish);
    // Has to come before tellOf, which shows a packet only to its owner as long as it is Unshared.
    kept.mutable_pack()->set_status(Open);
    tellOf(practice, guild, kept);
    // An owner who is no longer known still gets the packet announced, with an empty role as the
    // speaker.
    const auto who = knownPerson(practice, kept.pack().rid());
    msg::s11010 call;
    *call.mutable_said() = saidBy(who.value_or(msg::SceneRole()), GameConfig::ChatChannel::faction);
    *call.mutable_said()->add_msg() = partOf(
        GameConfig::ChatEvent::factionRedPack, wish, {std::to_string(kept.pack().id()), std::to_string(kept.pack().timeout())});
    Guilds::tell(practice, guild, call);
    shareWithPeople(practice, guild.info().gid(), kept.pack().id());
}

// Serves two requests whose answers both carry a red_list. Without a guild the list is empty.
// Expired packets are dropped first, and other members' Unshared ones are left out.
template <class Answer> void sendAll(Player& player) {
    Answer answer;
    if (msg::KeptGuild* guild = Guilds::of(player)) {
        forget(player.practice(), *guild);
        for (const auto& kept : guild->packs())
            if (kept.pack().status() != Unshared || kept.pack().rid() == player.role().rid())
                *answer.add_red_list() = seenBy(kept, player.role().rid());
    }
    player.send(answer);
}

void sendQuota(Player& player) {
    msg::s11480 answer;
    answer.set_times(quotaOf(player).times);
    answer.set_gold(quotaOf(player).gold);
    player.send(answer);
}

// Who recharges has something to share with the guild.
const bool rechargePacket = onPayment([](Player& player, const Payment&) {
    // Row 1 belongs to the type set below, and c11476 uses that type to find the limits for the
    // number of shares. The gold comes from this row, not from the amount paid.
    const Value& row = GetConfig("guildValue")["redPacket"][1];
    msg::KeptGuild* guild = Guilds::of(player);
    if (!guild) return;
    msg::KeptRedPack& kept = wrap(player.practice(), *guild, seenAs(player), row["gold"].toInt());
    kept.mutable_pack()->set_type(1);
    kept.mutable_pack()->set_msg(row["desc"].text());
    // The packet is still Unshared, so this reaches only the player who paid. The guild hears of
    // it when c11476 opens it.
    tellOf(player.practice(), *guild, kept);
});

}  // namespace

PRACTICE(c11435) {
    msg::KeptGuild* guild = Guilds::of(player);
    if (!guild) return player.send(msg::s11435());
    // Filled on the first look, and only where the first member is one of the server's people. The
    // records are checked too: a store that players have emptied has entries for that and is not
    // filled again.
    if (!guild->items_size() && !guild->records_size() && isSomebody(guild->members(0).rid())) stock(player.practice(), *guild);
    player.send(storeOf(*guild));
}

PRACTICE(c11436) {
    msg::KeptGuild* guild = Guilds::of(player);
    RoleRecord& role = RoleRecord::of(player);
    // Points into the bag and may be null, so each test below checks it before reading it.
    const msg::BagItem* held = role.item("bag", request.item_id());
    if (!guild) return player.refuse<msg::s11436>("您还没有帮派");
    if (held && held->bind()) return player.refuse<msg::s11436>("绑定的物品无法捐献");
    if (!held || EquipController::isEquipForged(BagItem::of(*held)) || !FactionController::storeScore(*held))
        return player.refuse<msg::s11436>("该物品无法捐献");
    if (guild->items_size() >= kGoodsMost) return player.refuse<msg::s11436>("帮派仓库已满");
    auto& all = Guilds::all(player.practice());
    all.set_last_id(all.last_id() + 1);
    msg::BagItem& item = *guild->add_items();
    // The whole piece is copied while held is still valid, before take changes the bag. Then it
    // gets an id of the store and a quantity of 1, as one of a stack is given at a time.
    item = *held;
    item.set_id(all.last_id());
    item.set_quantity(1);
    msg::ItemSale one;
    one.set_id(request.item_id());
    one.set_num(1);
    role.take("bag", {one});
    // Reads the store's copy, since held may no longer be valid after take.
    role.addAsset(kStoreScore, FactionController::storeScore(item)["donateScore"].toInt64());
    msg::s11436 answer;
    *answer.mutable_item() = item;
    *answer.mutable_record() = record(player, *guild, Donated, item.bid(), 1);
    player.grant("捐献成功", answer);
    tellStore(player, *guild);
}

PRACTICE(c11437) {
    msg::KeptGuild* guild = Guilds::of(player);
    RoleRecord& role = RoleRecord::of(player);
    msg::s11437 answer;
    // Set first, so that refusals name the piece too.
    answer.set_id(request.id());
    if (!guild) return player.refuse("您还没有帮派", answer);
    const auto goods = goodsOf(*guild, request.id());
    if (goods == guild->mutable_items()->end()) {
        // Another member was faster. This goes out with a code of its own and not as an ordinary
        // refusal.
        answer.set_code(2);
        answer.set_msg("该物品已被他人兑换");
        return player.send(answer);
    }
    // Room is checked before pay, so nobody is charged for a piece that does not fit. Paying is
    // the last test because it already deducts the score.
    if (!role.freeCells()) return player.refuse("背包空间不足，请先整理背包", answer);
    if (!role.pay(kStoreScore, FactionController::storeScore(*goods)["costScore"].toInt64())) return player.refuse("仓库积分不足", answer);
    // Copied because the erase below ends the life of what goods points to.
    msg::BagItem item = *goods;
    guild->mutable_items()->erase(goods);
    *answer.mutable_record() = record(player, *guild, Taken, item.bid(), 1);
    item.clear_id();
    // c11436 refuses bound items, so a piece taken from the store cannot be donated again for
    // score.
    item.set_bind(true);
    role.gain({item});
    player.grant("兑换成功", answer);
    tellStore(player, *guild);
}

PRACTICE(c11438) {
    if (!Guilds::may(player, "manage_store")) return player.refuse<msg::s11438>("权限不足");
    msg::KeptGuild& guild = *Guilds::of(player);
    msg::s11438 answer;
    for (const int64_t id : request.item_ids()) {
        const auto goods = goodsOf(guild, id);
        // Also skips an id that was sent twice, as the first one has already erased the piece. The
        // record below has to be made before the erase because it reads the piece; the answer
        // carries only the last record.
        if (goods == guild.mutable_items()->end()) continue;
        *answer.mutable_record() = record(player, guild, Removed, goods->bid(), 1);
        guild.mutable_items()->erase(goods);
        answer.add_item_ids(id);
    }
    if (!answer.item_ids_size()) return player.refuse("没有可清理的物品", answer);
    player.grant("已清理", answer);
    tellStore(player, guild);
}

PRACTICE(c11475) { sendAll<msg::s11475>(player); }
PRACTICE(c11482) { sendAll<msg::s11482>(player); }
PRACTICE(c11480) { sendQuota(player); }

PRACTICE(c11476) {
    msg::KeptGuild* guild = Guilds::of(player);
    // Without a guild this is an empty iterator, which is never compared because the next line
    // tests guild first.
    const auto kept = guild ? packOf(*guild, request.id()) : decltype(packOf(*guild, 0))();
    if (!guild || kept == guild->mutable_packs()->end() || kept->pack().rid() != player.role().rid() || kept->pack().status() != Unshared)
        return player.refuse<msg::s11476>("红包已失效");
    const Value& row = GetConfig("guildValue")["redPacket"][kept->pack().type()];
    // A number of shares outside the limits is moved to the nearest limit and not refused.
    open(player.practice(), *guild, *kept, std::clamp(request.cnt(), row["minCnt"].toInt(), row["maxCnt"].toInt()), "恭喜发财，大吉大利！");
    msg::s11476 answer;
    *answer.add_red() = seenBy(*kept, player.role().rid());
    player.grant("红包已发出", answer);
}

PRACTICE(c11477) {
    msg::KeptGuild* guild = Guilds::of(player);
    const int64_t rid = player.role().rid();
    const auto kept = guild ? packOf(*guild, request.id()) : decltype(packOf(*guild, 0))();
    // The time is checked here as well, because expired packets are erased only when a list is
    // asked for.
    if (!guild || kept == guild->mutable_packs()->end() || kept->pack().status() != Open ||
        kept->pack().timeout() <= player.practice().time())
        return player.refuse<msg::s11477>("红包已过期");
    msg::s11477 answer;
    // Open for this player means that shares are left and none was taken yet. Otherwise the answer
    // shows the earlier share, or 0 for who came too late, and nothing is credited again.
    if (seenBy(*kept, rid).status() == Open) {
        answer.set_gold(grab(player.practice(), *guild, *kept, rid, player.role().name()));
        RoleRecord::of(player).addAsset(kGold, answer.gold());
    } else
        for (int i = 0; i < kept->takers_size(); ++i)
            if (kept->takers(i) == rid) answer.set_gold(kept->shares(i).gold());
    msg::RedPack& pack = *answer.mutable_pack();
    pack.set_name(kept->pack().name());
    pack.set_career(kept->pack().career());
    pack.set_face_id(kept->pack().face_id());
    pack.set_rid(kept->pack().rid());
    pack.set_srv_id(kept->pack().srv_id());
    *answer.add_red() = seenBy(*kept, rid);
    *answer.mutable_list() = kept->shares();
    answer.set_gold_all(kept->pack().gold());
    player.grant("", answer);
}

PRACTICE(c11479) {
    msg::KeptGuild* guild = Guilds::of(player);
    RoleRecord& role = RoleRecord::of(player);
    const int vip = guildValue("send_buy_vip").toInt(), gold = request.gold(), cnt = request.cnt();
    if (!guild) return player.say("您还没有帮派");
    if (role.base().vip_lv() < vip) return player.say(fmt::format("VIP{}可发红包", vip));
    // At least as much gold as shares is required, since grab gives each at least one.
    if (cnt < 1 || cnt > guildValue("red_max_cnt").toInt() || gold < cnt || gold > guildValue("each_gold_max").toInt())
        return player.say("红包的元宝或个数不符");
    if (characterCount(request.msg()) > kWishMost || GM::filterSensitiveWords(request.msg())) return player.say("祝福语过长或含有敏感词");
    if (quotaOf(player).times < 1 || quotaOf(player).gold < gold) return player.say("今日可发的红包已用完");
    // Pay comes after all other tests because it deducts, and the day's counters rise only once it
    // has succeeded.
    if (!role.pay(kGold, gold)) return player.say("元宝不足");
    ++player.timesToday("red packets");
    player.timesToday("red packet gold") += gold;
    // Wrapped and opened in one go, so nobody is told of the packet while it is Unshared.
    open(player.practice(), *guild, wrap(player.practice(), *guild, seenAs(player), gold), cnt,
        request.msg().empty() ? "恭喜发财，大吉大利！" : request.msg());
    sendQuota(player);
    player.say("红包已发出");
}

PRACTICE_AFTER(c10200) {
    player.every(kGenerous, [&player] {
        Practice& practice = player.practice();
        msg::KeptGuild* guild = Guilds::of(player);
        // Skips only this turn; the timer goes on and looks again after kGenerous seconds.
        if (practice.isChatQuiet || !guild) return;
        const msg::SceneRole who = Guilds::fellow(practice, *guild, practice.random(0, 100));
        // Holds 20 to 100 gold in steps of ten for ten shares, so there is enough for each.
        if (Guilds::member(*guild, who.rid()))
            open(practice, *guild, wrap(practice, *guild, who, practice.random(2, 10) * 10), 10, "见者有份，手快有手慢无！");
    });
}

// A role that begins at a high level can try the store.
NEW_ROLE {
    if (role.base().lev() < guildValue("sign_lev_min").toInt()) return;
    role.addAsset(kStoreScore, 20'000);
    for (const int bid : {10028, 11228, 11928}) {
        msg::BagItem piece = itemOf(bid, 1);
        // A bid that the item config lacks is passed over and the others are still given.
        if (!ItemConfig::getItemByBid(bid)) continue;
        makeLegendary(piece);
        role.gain({piece});
    }
}
