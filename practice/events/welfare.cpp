// The daily sign-in, level gifts, prayers, gift codes and scriptures.
#include "practice/events/Welfare.h"

#include "core/config/ChapterConfig.h"
#include "core/config/VipConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/PublicFunction.h"
#include "ctrl/events/WelfareController.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "practice/role/Vip.h"

using Player = Practice::Player;

namespace {

constexpr int kGold = 2, kCoins = 5, kSkillPoints = 8;
constexpr double kLook = 2;  // seconds
// Early must stay 0, because a new entry that nobody has set counts as not yet due.
enum Status { Early, Due, Taken };

bool has(const auto& list, const auto& value) { return std::ranges::find(list, value) != list.end(); }

msg::KeptWelfare& keptOf(Player& player) { return player.state<msg::KeptWelfare>(); }
int levelOf(Player& player) { return RoleRecord::of(player).base().lev(); }

// --- Sign-in: four weeks, then another round

constexpr int kRound = 28;

const msg::s12500& signRewards() {
    // Built once. A week of seven rewards is repeated four times, and the numbers are multiplied
    // by the week; beside it stand the extra rewards for days added up, none of which may lie
    // beyond the round.
    static const auto all = [] {
        constexpr std::pair<int, int> kWeek[] = {{34202, 20000}, {22625, 2}, {20701, 5}, {22690, 1}, {23400, 3}, {22616, 1}, {34204, 50}};
        constexpr std::tuple<int, int, int> kSums[] = {{3, 22690, 2}, {7, 34003, 2}, {14, 20721, 2}, {21, 22618, 1}, {28, 35009, 2}};
        const auto add = [](msg::SignDay& row, int day, int bid, int num) {
            row.set_day(day);
            auto* item = row.add_items();
            item->set_bid(bid);
            item->set_num(num);
            item->set_bind(1);
        };
        msg::s12500 rows;
        for (int day = 1; day <= kRound; ++day) {
            // Day 8 gives index 7 % 7 = 0, the first reward again, and (8 + 6) / 7 = 2, so twice
            // its number: 40000 where day 1 has 20000.
            const auto& [bid, num] = kWeek[(day - 1) % 7];
            add(*rows.add_sign(), day, bid, num * ((day + 6) / 7));
        }
        for (const auto& [day, bid, num] : kSums) add(*rows.add_acc_list(), day, bid, num);
        return rows;
    }();
    return all;
}

void gain(Player& player, const auto& rows, int day) {
    // A day without a row gives nothing and says nothing.
    const auto row = std::ranges::find(rows, day, &msg::SignDay::day);
    if (row != rows.end()) RoleRecord::of(player).gainAll(Reward::list(row->items()));
}

// What of the round is done. On the day after its last one another begins; what was not claimed comes by itself.
msg::s12500& signsOf(Player& player) {
    auto& signs = player.state<msg::s12500>();
    // The record outlasts the day, so whether the role signed in today is fetched from the daily
    // counter on each call. Go through this function to read it.
    signs.set_times(player.timesToday("sign"));
    // On the 28th day itself times is 1, so the full round stays open for claims until the day
    // changes.
    if (signs.acc() >= kRound && !signs.times()) {
        for (const msg::SignDay& row : signRewards().acc_list())
            if (!has(signs.take_list(), row.day())) gain(player, signRewards().acc_list(), row.day());
        // Must follow the loop, which still reads the list of what was taken.
        signs.Clear();
    }
    // The day to sign for, or the one just signed: with 5 days done it is 6 before today's
    // sign-in, and once that has made it 6 days it is still 6.
    signs.set_day(signs.acc() + (signs.times() ? 0 : 1));
    return signs;
}

// --- Level gifts

bool isLeft(Player& player, const Value& gift) {
    // Gifts with a num are limited for everybody together, so the count lies with the practice and
    // not with the role. A num of 0 means no limit.
    const auto& given = player.practice().state<msg::KeptGifts>().times();
    const auto times = given.find(gift["lv"].toInt());
    return !gift["num"].toInt() || times == given.end() || times->second < gift["num"].toInt();
}

void tellGifts(Player& player) {
    msg::s12502 all;
    for (const Value& row : GetConfig("welfareExt")["lvGift"].items()) {
        const int lev = row["lv"].toInt();
        auto* gift = all.add_list();
        gift->set_lev(lev);
        // Taken goes before the level, so a claimed gift does not show as due again. The list does
        // not tell when a limited gift has run out except through its times.
        gift->set_status(has(keptOf(player).gifts(), lev) ? Taken : levelOf(player) >= lev ? Due : Early);
        if (row["num"].toInt()) gift->set_times((*player.practice().state<msg::KeptGifts>().mutable_times())[lev]);
    }
    player.send(all);
}

// --- Prayers

constexpr int kFreeEvery = 8 * 3600;
// The coins must stay first: prayers reads entry 0 for them, and the handler uses a wish's
// position here as its position in the answer.
constexpr struct {
    WelfareController::Pray type;
    const char *count, *most;
    int gold;
} kWishes[] = {
    {WelfareController::Coins, "wishCoin", "wishCoin", 10},
    {WelfareController::Exp, "wishExp", "wishExp", 20},
};

int64_t coinsOf(Player& player) { return 20000 + 500 * levelOf(player); }

msg::s12526 prayers(Player& player) {
    msg::s12526 all;
    all.set_coin(coinsOf(player));
    for (const auto& wish : kWishes) {
        auto* one = all.add_list();
        one->set_type(wish.type);
        // What the VIP level allows less the prayers of today. Free ones count as well, so they
        // use up the same allowance.
        one->set_left(VipConfig::getVip(vipLevOf(player))[wish.most].toInt() - player.timesToday(wish.count));
        one->set_gold(wish.gold);
    }
    // When no coin prayer is left today, the time of the next free one is left out.
    if (all.list(0).left() > 0) all.set_coin_time(keptOf(player).coin_time());
    return all;
}

// --- Scriptures

enum Label { Slay = 1, Level, Signs, Wishes, Monsters = 127 };  // what a task counts

msg::s10607& scripturesOf(Player& player) {
    auto& all = player.state<msg::s10607>();
    // Adds an entry for whatever the tables hold and the role lacks, so rows added to the tables
    // later reach roles that already have a record. New entries start at 0.
    for (const auto& [id, row] : ChapterConfig::getLookClassList().entries()) {
        entryOf(*all.mutable_class_list(), row["class"].toInt());
        for (const Value& one : row["list"].items()) entryOf(*all.mutable_list(), one["id"].toInt());
    }
    return all;
}

// `count` gives the new progress of a task.
void study(Player& player, Label label, const std::function<int(const Value& row, msg::Scripture& one)>& count) {
    // Collects only the tasks that changed, and nothing is sent if there are none.
    msg::s10607 news;
    for (msg::Scripture& one : *scripturesOf(player).mutable_list()) {
        const Value& row = ChapterConfig::getLookChapterById(one.id());
        // Tasks already due or taken are closed, so their progress stands still.
        if (one.status() != Early || row["label"].toInt() != label) continue;
        // Progress stops at what the task asks for: a count of 12 for a task of 10 is kept as 10
        // and makes it due.
        const int most = row["proc"].toInt(), now = std::min(count(row, one), most);
        if (now == one.proc()) continue;
        one.set_proc(now);
        one.set_status(now >= most ? Due : Early);
        *news.add_list() = one;
    }
    if (news.list_size()) player.send(news);
}

void countLevel(Player& player) {
    study(player, Level, [&player](const Value&, const msg::Scripture&) { return levelOf(player); });
}

bool claimScripture(Player& player, int id) {
    auto& all = scripturesOf(player);
    const Value& row = ChapterConfig::getLookChapterById(id);
    // The row is tested first, so an unknown id is turned away before entryOf looks for it in the
    // role's list.
    if (!row || entryOf(*all.mutable_list(), id).status() != Due) return false;
    // Set before the test of the class below, which would otherwise find this one still open.
    entryOf(*all.mutable_list(), id).set_status(Taken);
    RoleRecord& role = RoleRecord::of(player);
    for (const Value& asset : row["assets"].items()) role.addAsset(asset.at(0).toInt(), asset.at(1).toInt64());
    std::vector<Reward> rewards;
    for (const Value& item : row["item"][role.base().career()].items())
        rewards.push_back({.bid = item.at(0).toInt(), .bind = 1, .num = 1, .star = item.at(1).toInt()});
    role.gainAll(rewards);
    const Value& scriptures = ChapterConfig::getLookChapterByClass(row["class"].toInt())["list"];
    // The class becomes due with the claim of its last scripture; having them all merely due is
    // not enough.
    if (std::ranges::all_of(
            scriptures.items(), [&all](const Value& one) { return entryOf(*all.mutable_list(), one["id"].toInt()).status() == Taken; }))
        entryOf(*all.mutable_class_list(), row["class"].toInt()).set_state(Due);
    return true;
}

bool claimClass(Player& player, int id) {
    constexpr int kOfPet = 2, kPoints = 60;
    const Value& row = ChapterConfig::getLookChapterByClass(id);
    if (!row || entryOf(*scripturesOf(player).mutable_class_list(), id).state() != Due) return false;
    entryOf(*scripturesOf(player).mutable_class_list(), id).set_state(Taken);
    // Classes of type 2 give the item named in their arg, the others 60 skill points.
    if (row["type"].toInt() == kOfPet) RoleRecord::of(player).addItem(row["arg"].at(0).toInt(), 1);
    else RoleRecord::of(player).addAsset(kSkillPoints, kPoints);
    return true;
}

}  // namespace

int openServerDays(Player& player) {
    const int today = player.practice().day(), start = player.practice().server(player.server())["open_days"].toInt(1);
    // Keeps, per server, the day number that lies before its opening. try_emplace writes it once
    // only, so the count goes on from there: first asked on day 100 with open_days 3 it stores 97,
    // and on day 102 it returns 5.
    auto& before = *player.practice().state<msg::KeptOpening>().mutable_days();
    return today - before.try_emplace(player.server(), today - start).first->second;
}

void Scriptures::slain(Player& player, int monsterBid) {
    // One kill feeds two sorts of tasks: the first counts kills of any monster, the second how
    // many different ones from its own list were slain.
    study(player, Slay, [](const Value&, const msg::Scripture& one) { return one.proc() + 1; });
    study(player, Monsters, [monsterBid](const Value& row, msg::Scripture& one) {
        const bool isAsked = std::ranges::any_of(row["mons"].items(), [monsterBid](const Value& bid) { return bid.toInt() == monsterBid; });
        // The ids already slain are kept with the task, so killing the same monster twice counts
        // once, and the length of that list is the progress.
        if (isAsked && !has(one.exts(), monsterBid)) one.add_exts(monsterBid);
        return one.exts_size();
    });
}

PRACTICE_AFTER(c10200) {
    // The level is looked at every two seconds, with the last one kept inside the function itself.
    // It starts from the level at that moment, so nothing is sent until it changes.
    player.every(kLook, [&player, lev = levelOf(player)]() mutable {
        if (std::exchange(lev, levelOf(player)) == lev) return;
        tellGifts(player);
        countLevel(player);
    });
}

PRACTICE(c12583) {
    msg::s12583 answer;
    answer.set_num(openServerDays(player));
    player.send(answer);
}

PRACTICE(c12500) {
    // A copy, so the reward tables go to the client without being stored in the role's record.
    msg::s12500 all = signsOf(player);
    *all.mutable_sign() = signRewards().sign();
    *all.mutable_acc_list() = signRewards().acc_list();
    player.send(all);
}

PRACTICE(c12501) {
    msg::s12500& signs = signsOf(player);
    const bool isClaim = request.type() == WelfareController::Accumulated;
    // A claim needs that many days in this round and must not have been made before; a sign-in
    // only asks whether there was one today.
    const bool isDue = isClaim ? request.day() <= signs.acc() && !has(signs.take_list(), request.day()) : !signs.times();
    msg::s12501 answer;
    answer.set_type(request.type());
    answer.set_day(request.day());
    if (!isDue) return player.refuse(isClaim ? "暂时不能领取" : "今日已签到", answer);
    // Must come before the count is raised. With 7 days done, signs.day() is 8, and the reward of
    // day 8 is given.
    gain(player, isClaim ? signRewards().acc_list() : signRewards().sign(), isClaim ? request.day() : signs.day());
    if (isClaim) signs.add_take_list(request.day());
    else {
        signs.set_acc(signs.acc() + 1);
        ++player.timesToday("sign");
        // This total runs on through the rounds, while acc starts again after 28 days, so the
        // tasks that count sign-ins use this one.
        keptOf(player).set_signs(keptOf(player).signs() + 1);
        study(player, Signs, [&player](const Value&, const msg::Scripture&) { return keptOf(player).signs(); });
    }
    player.grant("", answer);
}

PRACTICE(c12502) { tellGifts(player); }

PRACTICE(c12503) {
    const auto& rows = GetConfig("welfareExt")["lvGift"].items();
    const auto row = std::ranges::find(rows, request.lev(), [](const Value& gift) { return gift["lv"].toInt(); });
    // Whatever speaks against the gift, the answer is the current list, which brings the client up
    // to date.
    if (row == rows.end() || levelOf(player) < request.lev() || has(keptOf(player).gifts(), request.lev()) || !isLeft(player, *row))
        return tellGifts(player);
    // The gift is noted for the role and counted for everybody before it is handed out.
    keptOf(player).add_gifts(request.lev());
    ++(*player.practice().state<msg::KeptGifts>().mutable_times())[request.lev()];
    RoleRecord::of(player).gainAll(OpenDays::rewards(player, (*row)["item"]));
    msg::s12503 answer;
    answer.set_lev(request.lev());
    answer.set_status(Taken);
    player.send(answer);
}

PRACTICE(c12526) { player.send(prayers(player)); }

PRACTICE(c12527) {
    const auto* wish = std::ranges::find(kWishes, request.type(), [](const auto& one) { return one.type; });
    if (wish == std::end(kWishes)) return;
    RoleRecord& role = RoleRecord::of(player);
    const int64_t now = player.practice().time();
    // Only coins can be free. The kept time is 0 at first, so the first coin prayer costs nothing.
    const bool isCoins = wish->type == WelfareController::Coins, isFree = isCoins && keptOf(player).coin_time() <= now;
    // Tested before paying, so no gold is lost when the allowance is used up. It holds for free
    // prayers too.
    if (prayers(player).list(static_cast<int>(wish - kWishes)).left() <= 0) return player.refuse<msg::s12527>("今日祈愿次数已用完");
    if (!isFree && !role.pay(kGold, wish->gold)) return player.refuse<msg::s12527>("元宝不足");
    // The next free one comes 28800 seconds later. A paid prayer does not move this time.
    if (isFree) keptOf(player).set_coin_time(now + kFreeEvery);
    ++player.timesToday(wish->count);
    const int64_t won = isCoins ? coinsOf(player) : WelfareController::wishExp(levelOf(player));
    isCoins ? role.addAsset(kCoins, won) : role.addExp(won);
    keptOf(player).set_wishes(keptOf(player).wishes() + 1);
    study(player, Wishes, [&player](const Value&, const msg::Scripture&) { return keptOf(player).wishes(); });
    player.grant<msg::s12527>(fmt::format("祈愿成功，获得{}{}", getShortNum2(won), isCoins ? "铜钱" : "经验"));
    player.send(prayers(player));
}

PRACTICE(c10607) {
    // The watcher reports only changes of level, so a task for a level the role already had would
    // otherwise stay at 0.
    countLevel(player);
    player.send(scripturesOf(player));
}

PRACTICE(c10608) {
    msg::s10608 answer;
    answer.set_type(request.type());
    answer.set_id(request.id());
    if (request.type() == WelfareController::OfClass ? claimClass(player, request.id()) : claimScripture(player, request.id()))
        player.grant("领取成功", answer);
    else player.refuse("尚未达成", answer);
    // The whole list follows either way, since a claim may also have made a class due.
    player.send(scripturesOf(player));
}

PRACTICE(c10230) {
    const std::map<std::string, std::vector<Reward>> codes = {
        {"XIYOU888", {{.bid = 22690, .bind = 1, .num = 2}, {.bid = 34202, .num = 88888}}},
        {"HUAGUOSHAN", {{.bid = 31000, .bind = 1, .num = 1}}},
    };
    const auto gift = codes.find(request.card_no());
    // Asked before the code is noted below; asked afterwards, the message would call a gift just
    // given already used.
    const bool isUsed = has(keptOf(player).codes(), request.card_no());
    if (gift != codes.end() && !isUsed) {
        keptOf(player).add_codes(request.card_no());
        RoleRecord::of(player).gainAll(gift->second);
    }
    player.send("s10230 {}");
    const char* result = gift == codes.end() ? "兑换码无效" : isUsed ? "该礼包已经领取过" : "兑换成功";
    player.say(result);
}
