// Contests, goals of guilds and pets, first kills, hunts, the guild league, words and weddings.
#include "practice/events/OpenGoals.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "openserver.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/OpenDays.h"
#include "practice/role/Feats.h"
#include "practice/role/Ranks.h"
#include "practice/social/Mails.h"
#include "practice/world/Land.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

enum Status { Early, Due, Claimed };
// Pairs the event that sets the time of a contest with the board that ranks it. A new pair also
// needs its rows in "openGroup" and "rank", which judge() reads under the event's number.
constexpr struct {
    int event, board;
} kContests[] = {{openServerID::openLevel, RankType::openLevel}, {openServerID::openMount, RankType::openMount},
    {openServerID::openPet, RankType::openPet}, {openServerID::openRecharge, RankType::openRecharge},
    {openServerID::openGem, RankType::openGem}, {openServerID::openFight, RankType::openFight}};

const Value& table() { return GetConfig("open"); }
msg::KeptOpenGoals& keptOf(Player& player) { return player.state<msg::KeptOpenGoals>(); }
bool has(const auto& list, int value) { return std::ranges::find(list, value) != list.end(); }
// Finds the first row of a list whose column holds the value. A miss gives the static empty Value,
// which outlives the call and tests as false, as slain() relies on.
const Value& rowOf(const char* of, const char* key, int value) {
    static const Value none;
    const auto& rows = table()[of].items();
    const auto row = std::ranges::find(rows, value, [key](const Value& one) { return one[key].toInt(); });
    return row == rows.end() ? none : *row;
}

// --- Contests: when one is over, each role has its tier

msg::s13666 contests(Player& player) {
    msg::s13666 all;
    // judge() also stores contests without a prize, with index -1. They are left out here, so the
    // client sees just the tiers that were won.
    for (const msg::RankClaim& one : keptOf(player).contests())
        if (one.index() > 0) *all.add_list() = one;
    return all;
}

void tellContests(Player& player) {
    const msg::s13666 all = contests(player);
    msg::s13668 news;
    // The code is 1 while at least one tier that was won is still unclaimed.
    news.set_code(std::ranges::find(all.list(), 0, &msg::RankClaim::is_get) != all.list().end());
    player.send(news);
}

// Tiers are counted from 1, so index 3 reads position 2. Callers must rule out an index below 1
// first, as the -1 of a lost contest would turn into a huge position.
const Value& prizesOf(const msg::RankClaim& claim) {
    return table()["rank"][claim.open_id()][0].at(static_cast<size_t>(claim.index()) - 1)["item"];
}

void judge(Player& player) {
    auto& judged = *keptOf(player).mutable_contests();
    bool isNews = false;
    for (const auto& [event, board] : kContests) {
        const Value& window = table()["openGroup"][event].at(0);
        // The window gives the first day and the length. A contest from day 1 with 7 days is over
        // on day 8, the first day on which it can be judged.
        const int over = window.at(0).toInt() + window.at(1).toInt(), today = openServerDays(player);
        // An entry in the kept list marks a contest as judged, so the standing counts as it was at
        // the first look after the end.
        if (today < over || std::ranges::find(judged, event, &msg::RankClaim::open_id) != judged.end()) continue;
        const RankPlace own = rankOf(player, board);
        int index = 0, won = -1;
        for (const Value& tier : table()["rank"][event][0].items()) {
            ++index;
            // A rankMax of 0 stands for a tier without limits of place, where the value alone
            // decides.
            const bool isPlaced = !tier["rankMax"].toInt() || (tier["rankMin"].toInt() <= own.place && own.place <= tier["rankMax"].toInt());
            // The first fitting tier wins. With tiers for places 1, 2 to 3 and 4 to 10, place 5
            // gets index 3. Whoever has the place but not the minVal can still fit a later tier.
            if (won < 0 && isPlaced && own.value >= tier["minVal"].toInt64()) won = index;
        }
        // Stored even when won is -1; otherwise the contest would be judged again at each look.
        msg::RankClaim& claim = *judged.Add();
        claim.set_open_id(event);
        claim.set_index(won);
        isNews = isNews || won > 0;
    }
    // This runs after the judging, so a tier found in this very call can go out by mail at once if
    // the icon is already gone.
    if (!OpenDays::isOn(player, openServerID::openRank))  // the icon is gone: what was not claimed comes by mail
        for (msg::RankClaim& claim : judged) {
            if (claim.index() < 1 || claim.is_get()) continue;
            // The same mark that a claim by hand sets in c13667, so a prize goes out by one way or
            // the other, not by both.
            claim.set_is_get(1);
            isNews = true;
            Mails::send(player.practice(), player.role().rid(), "开服竞榜奖励", "您在开服竞榜中的奖励尚未领取，特此补发，请查收！",
                OpenDays::rewards(player, prizesOf(claim)));
        }
    if (isNews) player.send(contests(player)), tellContests(player);
}

// The gift for a wedding that nobody claimed until its icon went.
void mailWeddingGift(Player& player) {
    auto& gift = player.state<msg::s14126>();
    // Status 2 is a gift that waits, set by married(); 3 is one that was had, set here or in
    // c14127.
    if (gift.status() != 2 || OpenDays::isOn(player, openServerID::marryCourtesy)) return;
    gift.set_status(3);
    Mails::send(player.practice(), player.role().rid(), "新婚豪礼", "您的新婚豪礼尚未领取，特此补发，请查收！",
        OpenDays::rewards(player, table()["misc"]["openMarryAward"]));
    player.send(gift);
}

// --- The guild league: whoever fought has a prize when all its matches are over, the best that he has earned

enum Tier { Leader = 1, Member, Others };  // of the champions; whoever else took part

void payLeagues(Player& player) {
    // Results from fought() wait in the map until the battle is no longer running. The regular
    // look after login calls this again until then.
    if (keptOf(player).leagues().empty() || isRunning(player.practice(), ActivityIconId::factionbattle)) return;
    // The map is emptied before the mails go out, so the next look finds nothing to pay twice, and
    // the loop runs over its own copy.
    const auto leagues = std::exchange(*keptOf(player).mutable_leagues(), {});
    for (const auto& [event, tier] : leagues) {
        const bool isOpening = event == openServerID::openFcation;
        const Value& merged = GetConfig("mergeServerOpen");
        // The opening has its prizes under the event in "rank". After a merge they depend on the
        // group, the third number of the event's window.
        const Value& tiers = isOpening ? table()["rank"][event][0] : merged["guild_war"][merged["openGroup"][event].at(0).at(2).toInt()];
        Mails::send(player.practice(), player.role().rid(), isOpening ? "开服帮派联赛" : "合服帮派联赛",
            "帮派联赛已落下帷幕，请收下您的奖励！",
            OpenDays::rewards(player, tiers.at(static_cast<size_t>(tier) - 1)[isOpening ? "item" : "items"]));
        if (!isOpening) {
            // After a merge the payment is noted for today, and fought() enters no further merge
            // league while that count stands.
            ++player.timesToday("mergeKing");
            continue;
        }
        // The opening league is paid once for good: an index above 0 keeps fought() from entering
        // it again. It counts as claimed, since the prize has gone by mail.
        keptOf(player).mutable_king()->set_index(tier);
        keptOf(player).mutable_king()->set_is_get(1);
        player.send(keptOf(player).king());
    }
}

// --- Goals of pets and of guilds

bool isDue(Player& player, int event, const Value& goal) { return OpenDays::isOn(player, event) && isReached(player, goal); }

msg::s13692 petGoals(Player& player) {
    msg::s13692 all;
    for (const Value& row : table()["petAchieve"].items()) {
        msg::PetGoal& goal = *all.add_list();
        goal.set_target_id(row["targetId"].toInt());
        // Due needs the event to be on as well. A goal that was reached but not claimed falls back
        // to Early when the event ends, while a claimed one stays Claimed.
        goal.set_status(has(keptOf(player).pets(), goal.target_id())  ? Claimed
                : isDue(player, openServerID::petRebate, row["goal"]) ? Due
                                                                      : Early);
    }
    return all;
}

// Each prize is there only so often, for all players together.
msg::s13685 guildGoals(Player& player) {
    // One counter for each goal, shared by the players of the whole practice. A goal that nobody
    // has claimed yet starts at 0 when it is first looked up.
    auto& taken = *player.practice().state<msg::KeptCounts32>().mutable_all();
    msg::s13685 all;
    for (const Value& row : table()["guildAchieve"].items()) {
        msg::GuildGoal& goal = *all.add_list();
        goal.set_target_id(row["targetId"].toInt());
        goal.set_status(has(keptOf(player).guild(), goal.target_id()) ? Claimed
                : isDue(player, openServerID::faction, row["goal"])   ? Due
                                                                      : Early);
        // With 10 places and 3 taken, 7 are left. The max keeps the number from going below 0 if
        // the table offers fewer places than were already taken.
        goal.set_rest_num(std::max(row["places"].toInt() - taken[goal.target_id()], 0));
    }
    return all;
}
bool isGuildGoalDue(Player& player) {
    // A goal that is reached but has no places left gives no notice, as c13686 would refuse it.
    return std::ranges::any_of(
        guildGoals(player).list(), [](const msg::GuildGoal& goal) { return goal.status() == Due && goal.rest_num() > 0; });
}
void tellGuildGoals(Player& player) {
    msg::s13687 answer;
    answer.set_code(isGuildGoalDue(player));
    player.send(answer);
}

// --- Hunts

msg::s14131 hunts(Player& player) {
    msg::s14131 state;
    *state.mutable_rewarded_id() = keptOf(player).hunts();
    for (int kind = 1; kind <= 3; ++kind) {
        msg::HuntCount& count = *state.add_draw_times();
        count.set_draw_type(kind);
        // Reads the feats "hunt1" to "hunt3", which hunted() raises. The names must match there
        // and in c14132.
        count.set_draw_times(static_cast<int>(featOf(player, fmt::format("hunt{}", kind))));
    }
    return state;
}

// --- Words: each event has its own

const Value& wordOffers(Player& player, int event) {
    return GetConfig(event == MergeServerID::collectWord ? "mergeServerOpen" : "open")["exchange"][OpenDays::group(player, event)];
}

// How often each was had: by the role, or after a merge by its whole server today.
msg::s13650& exchanged(Player& player, int event) {
    // The opening's words are counted per role. After a merge the record belongs to the practice,
    // split by server, so each exchange lowers what is left for the others.
    if (event != MergeServerID::collectWord) return player.state<msg::s13650>();
    auto& all = player.practice().state<msg::KeptWords>();
    // The shared record carries the day it was made for. The first access on another day clears
    // the counts of all servers at once.
    if (all.day() != player.practice().day()) all.Clear(), all.set_day(player.practice().day());
    return (*all.mutable_servers())[player.server()];
}

void dropWords(Player& player) {
    constexpr int kWords = 2;
    for (const int event : {openServerID::openCollectWord, MergeServerID::collectWord}) {
        if (!OpenDays::isOn(player, event)) continue;
        const Value& all = wordOffers(player, event).items().back()["needItem"];  // the last offer asks for every word
        std::vector<int> words;
        // Both draws are independent, so the same word can fall twice.
        for (int i = 0; i < kWords; ++i)
            words.push_back(all.at(static_cast<size_t>(player.practice().random(0, static_cast<int>(all.size()) - 1))).at(0).toInt());
        const Cell cell = placeOf(player).cell;
        Land::of(player).drop({cell.x, cell.y}, words, &player);
    }
}

}  // namespace

// --- What other features tell

void OpenGoals::slain(Player& player, int monBid, bool isBoss) {
    // Comes before the checks below, because words drop from any boss, while the first-kill prize
    // returns early for one that was slain before.
    if (isBoss) dropWords(player);
    auto& kills = *keptOf(player).mutable_kills();
    // The slain monster must stand in the table, and its first kill counts only while the event is
    // on. An earlier kill outside the event leaves no entry and doesn't spoil a later one.
    if (!rowOf("bossKill", "bid", monBid) || !OpenDays::isOn(player, openServerID::bossFirstKill) ||
        std::ranges::find(kills, monBid, &msg::FirstKill::mon_bid) != kills.end())
        return;
    msg::FirstKill& kill = *kills.Add();
    kill.set_mon_bid(monBid);
    kill.set_status(Due);
    msg::s14115 news;
    // Type 1 goes with the single new kill; the full list of c14115 leaves the type at 0.
    news.set_type(1);
    *news.add_list() = kill;
    player.send(news);
}

void OpenGoals::hunted(Player& player, int kind, int times) {
    countFeat(player, fmt::format("hunt{}", kind), times);
    player.send(hunts(player));
}

void OpenGoals::fought(Player& player, bool isChampion) {
    // A lower number is a better tier, which the min below depends on.
    const int tier = !isChampion ? Others : featOf(player, "leader") ? Leader : Member;
    auto& leagues = *keptOf(player).mutable_leagues();
    for (const int event : {openServerID::openFcation, MergeServerID::king, MergeServerID::againKing}) {
        const bool isPaid = event == openServerID::openFcation ? keptOf(player).king().index() > 0 : player.timesToday("mergeKing") > 0;
        // try_emplace puts in the tier if the event is new and otherwise gives the stored one.
        // Stored 3 and now 2 keeps 2; stored 1 and now 3 keeps 1. Reading through leagues[event]
        // instead would start at 0, and min would keep that 0.
        if (OpenDays::isOn(player, event) && !isPaid) leagues[event] = std::min(leagues.try_emplace(event, tier).first->second, tier);
    }
}

void OpenGoals::married(Practice& practice, int64_t one, int64_t other) {
    for (const int64_t rid : {one, other}) {
        Player* player = practice.player(rid);
        if (!player || !OpenDays::isOn(*player, openServerID::marryCourtesy)) continue;
        auto& gift = player->state<msg::s14126>();
        // Status 2 or 3 means that a gift waits or was had, so a second wedding brings no further
        // one.
        if (gift.status() > 1) continue;
        gift.set_status(2);
        player->send(gift);
    }
}

PRACTICE_AFTER(c10200) {
    constexpr double kLooks = 2;
    // The pet goals at login are the first state to compare with, so the client hears of them just
    // when something differs. The player is held by reference and must outlive the timer.
    player.every(kLooks, [&player, pets = petGoals(player), isDue = isGuildGoalDue(player)]() mutable {
        judge(player);
        payLeagues(player);
        mailWeddingGift(player);
        if (const msg::s13692 now = petGoals(player); now.SerializeAsString() != pets.SerializeAsString()) player.send(pets = now);
        if (std::exchange(isDue, isGuildGoalDue(player)) != isDue) tellGuildGoals(player);
    });
}

// --- What the pages ask for

PRACTICE(c13666) { player.send(contests(player)); }
PRACTICE(c13668) { tellContests(player); }
PRACTICE(c13669) { player.send(keptOf(player).king()); }

PRACTICE(c13667) {
    msg::s13667 answer;
    answer.set_open_id(request.open_id());
    auto& all = *keptOf(player).mutable_contests();
    // The search runs over the stored list, so the mark set below changes the record itself and
    // not a copy.
    const auto claim = std::ranges::find(all, request.open_id(), &msg::RankClaim::open_id);
    if (claim == all.end() || claim->index() < 1 || claim->is_get()) return player.refuse("尚不能领取该奖励", answer);
    // Checked before the claim is marked, so a full bag leaves the prize claimable.
    if (!RoleRecord::of(player).freeCells()) return player.refuse("背包空间不足，请先整理背包", answer);
    claim->set_is_get(1);
    RoleRecord::of(player).gainAll(OpenDays::rewards(player, prizesOf(*claim)));
    player.grant("领取成功", answer);
}

PRACTICE(c13685) { player.send(guildGoals(player)); }
PRACTICE(c13687) { tellGuildGoals(player); }

PRACTICE(c13686) {
    msg::s13685 goals = guildGoals(player);
    const auto goal = std::ranges::find(goals.list(), request.target_id(), &msg::GuildGoal::target_id);
    msg::s13686 answer;
    answer.set_target_id(request.target_id());
    if (goal == goals.list().end() || goal->status() != Due) return player.refuse("尚不能领取该奖励", answer);
    if (!goal->rest_num()) return player.refuse("名额已满", answer);
    // Two records are written: the shared count that uses up a place, and the role's own list that
    // turns the goal to Claimed.
    ++(*player.practice().state<msg::KeptCounts32>().mutable_all())[request.target_id()];
    keptOf(player).add_guild(request.target_id());
    RoleRecord::of(player).gainAll(OpenDays::rewards(player, rowOf("guildAchieve", "targetId", request.target_id())["awardItems"]));
    // The goals were built before the count went up, hence the - 1: with 5 places left before, the
    // answer says 4.
    answer.set_rest_num(goal->rest_num() - 1);
    player.grant("领取成功", answer);
}

PRACTICE(c13692) { player.send(petGoals(player)); }

PRACTICE(c13693) {
    const msg::s13692 goals = petGoals(player);
    const auto goal = std::ranges::find(goals.list(), request.target_id(), &msg::PetGoal::target_id);
    msg::s13693 answer;
    answer.set_target_id(request.target_id());
    if (goal == goals.list().end() || goal->status() != Due) return player.refuse("尚不能领取该奖励", answer);
    keptOf(player).add_pets(request.target_id());
    RoleRecord::of(player).gainAll(OpenDays::rewards(player, rowOf("petAchieve", "targetId", request.target_id())["awardItems"]));
    player.grant("", answer);
}

PRACTICE(c14115) {
    msg::s14115 answer;
    *answer.mutable_list() = keptOf(player).kills();
    player.send(answer);
}

PRACTICE(c14116) {
    auto& kills = *keptOf(player).mutable_kills();
    const auto kill = std::ranges::find(kills, request.mon_bid(), &msg::FirstKill::mon_bid);
    // No look at the event here. The kill keeps its status, so a first kill made in time can be
    // claimed after the event is over.
    if (kill == kills.end() || kill->status() != Due) return player.say("尚不能领取该奖励");
    kill->set_status(Claimed);
    RoleRecord::of(player).gainAll(OpenDays::rewards(player, rowOf("bossKill", "bid", request.mon_bid())["item"]));
    msg::s14116 answer;
    answer.set_mon_bid(request.mon_bid());
    player.send(answer);
}

PRACTICE(c14131) { player.send(hunts(player)); }

PRACTICE(c14132) {
    const Value& rows = table()["drawReward"];
    msg::s14132 answer;
    answer.set_id(request.id());
    // Ids count the rows from 1. For an id below 1 the row is an empty Value, and the test below
    // refuses it. The expression yields a temporary, which the const reference keeps alive.
    const Value& row = request.id() < 1 ? Value() : rows.at(static_cast<size_t>(request.id()) - 1);
    const bool isHunted = row && featOf(player, fmt::format("hunt{}", row["drawType"].toInt())) >= row["drawTimes"].toInt();
    if (!isHunted || !OpenDays::isOn(player, openServerID::draw) || has(keptOf(player).hunts(), request.id()))
        return player.refuse("尚不能领取该奖励", answer);
    keptOf(player).add_hunts(request.id());
    RoleRecord::of(player).gainAll(OpenDays::rewards(player, row["reward"]));
    player.grant("", answer);
}

PRACTICE(c14126) {
    msg::s14126 answer = player.state<msg::s14126>();
    // A stored 0 is told as 1. The change is made on a copy, so the record itself stays at 0.
    answer.set_status(std::max(answer.status(), 1));
    player.send(answer);
}

PRACTICE(c14127) {
    auto& gift = player.state<msg::s14126>();
    msg::s14127 answer;
    // The code is 1 if this request brings the gift. A repeated one finds status 3 and gets code 0
    // with no items.
    answer.set_code(gift.status() == 2);
    if (answer.code()) {
        gift.set_status(3);
        RoleRecord::of(player).gainAll(OpenDays::rewards(player, table()["misc"]["openMarryAward"]));
    }
    answer.set_status(std::max(gift.status(), 1));
    player.send(answer);
}

PRACTICE(c13650) {
    msg::s13650 answer = exchanged(player, request.class_());
    answer.set_class_(request.class_());
    player.send(answer);
}

PRACTICE(c13651) {
    const auto& offers = wordOffers(player, request.class_()).items();
    const auto offer = std::ranges::find(offers, request.id(), [](const Value& one) { return one["id"].toInt(); });
    if (offer == offers.end() || !OpenDays::isOn(player, request.class_())) return player.say("活动已结束");
    // The entry is looked up after the offer proved valid, so unknown ids leave no entry behind.
    // After a merge it is the server's shared one.
    msg::WordExchange& made = entryOf(*exchanged(player, request.class_()).mutable_list(), request.id());
    // A limitNum of 0 sets no limit.
    if (const int limit = (*offer)["limitNum"].toInt(); limit && made.buy_num() >= limit) return player.say("兑换次数已用完");
    RoleRecord& role = RoleRecord::of(player);
    const auto& words = (*offer)["needItem"].items();
    // All the words are counted before the first is taken, so an exchange that fails for one word
    // costs none of the others.
    if (!std::ranges::all_of(words, [&role](const Value& one) { return role.itemNum(one.at(0).toInt()) >= one.at(1).toInt64(); }))
        return player.say("所需字符不足");
    for (const Value& one : words) role.takeItem(one.at(0).toInt(), one.at(1).toInt64());
    made.set_buy_num(made.buy_num() + 1);
    role.gainAll({Reward::of((*offer)["item"])});
    msg::s13651 answer;
    answer.set_class_(request.class_());
    answer.set_id(request.id());
    answer.set_num(made.buy_num());
    player.send(answer);
    if (request.class_() != MergeServerID::collectWord) return;
    for (Player* other : player.practice().players())  // fewer are left for them, too
        if (other != &player && other->server() == player.server()) other->send(answer);
}
