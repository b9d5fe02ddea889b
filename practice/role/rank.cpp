// The rankings: the server's own people together with the players, by what each board is about.
#include "practice/role/Ranks.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "pet.pb.h"
#include "practice/People.h"
#include "practice/items/Runes.h"
#include "practice/role/Feats.h"
#include "practice/role/Titles.h"
#include "practice/social/Mails.h"
#include "rank.pb.h"
#include "ride.pb.h"
#include "role.pb.h"
#include "wing.pb.h"

using namespace GameConfig;

namespace {

// The server's own people are those that somebody() gives for the numbers 5000 to 5059; doneBy()
// takes only the offset, 0 to 59.
constexpr int kPeople = 60, kFirst = 5000, kPage = 10;

// Goes by order alone: a board numbered at or above dailyRecharge starts from nothing each day, so
// the number given to a new board decides how its amounts are kept.
bool isDaily(int board) { return board >= RankType::dailyRecharge; }
bool isOfTower(int board) { return board == RankType::RuneTower || board == RankType::openRuneTower; }

// 0 stands for a look that is not worn, so callers need no check of their own.
int64_t looks(const msg::SceneRole& who, int key) {
    const auto worn = std::ranges::find(who.animate(), key, &msg::Show::key);
    return worn == who.animate().end() ? 0 : worn->val();
}

struct Standing {
    msg::SceneRole who;
    int64_t value = 0, extra = 0;  // as the board shows them
    int64_t by = 0;  // what it is ranked by, where that is not the value
    // A `by` of 0 falls back to the value, so boards ranked by what they show leave it alone.
    // Whoever counts 0 or less is dropped by ranking().
    int64_t counts() const { return by ? by : value; }
};

// What a person has for a board. `done`: how much of what the board counts, where it counts what people do; `raised`: how far
// its mount and pet have come.
Standing standing(int board, msg::SceneRole who, int64_t done, int raised) {
    // Read before `who` is moved into the standing; from there on only s.who may be used.
    const int lev = who.lev();
    Standing s{std::move(who)};
    switch (board) {
        case RankType::Fight:
        case RankType::openFight: s.value = s.who.power(); break;
        case RankType::Level:
        case RankType::openLevel: s.value = lev; break;
        case RankType::Mount:
        case RankType::openMount:
            // Stage and star both come from one number: raised 100 gives stage 100 / 45 + 1 = 3
            // and star 10 / 5 + 1 = 3, ranked by 303. Stars go from 1 to 9, so a higher stage
            // comes before any star of a lower one.
            s.value = std::min(raised / 45 + 1, 8), s.extra = raised % 45 / 5 + 1, s.by = s.value * 100 + s.extra;
            break;
        case RankType::Pet:
        // The board shows which pet it is but ranks by its stage, as a bid says nothing about
        // strength. Without a pet all three are 0 and the person drops out.
        case RankType::openPet: s.value = s.who.pet_bid(), s.extra = s.value ? raised / 40 + 1 : 0, s.by = s.extra; break;
        case RankType::Wing: s.value = looks(s.who, Look::Wing) ? lev * 128 : 0; break;
        case RankType::Effciency: s.value = s.who.power() / 3; break;
        case RankType::RuneTower:
        case RankType::openRuneTower: s.value = done; break;
        // The extra is done / 99 rounded up: 99 gives 1, 100 gives 2.
        default: s.value = done, s.extra = (done + 98) / 99;
    }
    return s;
}

// As 37 and 60 share no factor, the sixty people get sixty different amounts on a board, the
// multiples of 66 from 66 to 3960. With board % 60 = 2, person 0 has 35 * 66 = 2310 and person 1
// has 12 * 66 = 792. The same input gives the same amount, so rewardDay() can work out a past day
// again.
int64_t doneBy(int person, int board) { return ((person * 37 + board % kPeople * 17) % kPeople + 1) * 66; }

// Everybody whom the board counts, the first place first.
std::vector<Standing> ranking(Practice& practice, int board) {
    std::vector<Standing> all;
    for (int i = 0; i < kPeople; ++i) {
        const msg::SceneRole who = somebody(kFirst + i);
        const int64_t done = isOfTower(board) ? floorAfter(who.lev() / 6 + 1) : doneBy(i, board);
        all.push_back(standing(board, who, done, who.lev()));
    }
    for (Practice::Player* player : practice.players()) {
        // Players pass 0 for `raised`, since their real mounts and pets replace those figures just
        // below.
        all.push_back(standing(board, seenAs(*player), doneForRank(*player, board), 0));
        if (board == RankType::Mount || board == RankType::openMount) {
            const auto& mount = player->state<msg::s12601>();
            all.back().value = mount.stage(), all.back().extra = mount.lev(), all.back().by = mount.stage() * 100 + mount.lev();
        }
        const auto& pets = player->state<msg::s10701>().pets();
        if ((board == RankType::Pet || board == RankType::openPet) && !pets.empty()) {
            // Of several pets at the highest stage, the first in the list is taken.
            const msg::PetImage& best = *std::ranges::max_element(pets, {}, &msg::PetImage::stage);
            all.back().value = best.bid(), all.back().extra = all.back().by = best.stage();
        }
        if (board == RankType::Wing) all.back().value = player->state<msg::s13901>().power();
        // For flowers the extra is how often something was counted, which countForRank() keeps
        // apart from the amount.
        if (board == RankType::SendFlowers || board == RankType::GetFlowers)
            all.back().extra = (*player->state<msg::KeptRanks>().mutable_times())[board];
    }
    std::erase_if(all, [](const Standing& s) { return s.counts() <= 0; });
    // Stable, so equals stay in the order they were added: the server's own people before players.
    std::ranges::stable_sort(all, std::greater(), &Standing::counts);
    return all;
}

auto ownIn(Practice::Player& player, const std::vector<Standing>& all) {
    return std::ranges::find(all, player.role().rid(), [](const Standing& s) { return s.who.rid(); });
}

// The player's own place in an answer.
void tellOwn(Practice::Player& player, const std::vector<Standing>& all, auto& answer) {
    const auto own = ownIn(player, all);
    // Who is not on the board keeps the own fields of the answer unset.
    if (own == all.end()) return;
    answer.set_my_rank(static_cast<int>(own - all.begin()) + 1);
    answer.set_my_value(own->value);
    answer.set_my_value_extra(own->extra);
}

// The first places of a day's boards are rewarded by mail, once the day is over.
void rewardDay(Practice::Player& player) {
    Practice& practice = player.practice();
    auto& kept = player.state<msg::KeptRanks>();
    // Nothing to do if no daily amount was ever kept, if that day still runs, or if it has been
    // paid. Only the next daily amount in countForRank() clears the mark.
    if (!kept.day() || kept.day() == practice.day() || kept.is_rewarded()) return;
    kept.set_is_rewarded(true);
    const msg::s13690 rewards = rewardsOfDay();
    for (const auto& [board, done] : kept.of_day()) {
        int place = 1;
        // The place is one more than the number of those with a greater amount. With 3000 done,
        // the amounts from 46 * 66 = 3036 to 3960 are greater, which makes 15 people and place 16
        // before other players are counted.
        for (int i = 0; i < kPeople; ++i) place += doneBy(i, board) > done;
        for (Practice::Player* other : practice.players()) {
            const auto& theirs = other->state<msg::KeptRanks>();
            // Only amounts kept for the same day compare. The player is in this loop too, but has
            // no more than itself.
            if (theirs.day() == kept.day() && theirs.of_day().contains(board)) place += theirs.of_day().at(board) > done;
        }
        const char* name = board == RankType::dailyRecharge ? "充值排行" : "消费排行";
        for (const msg::PlaceReward& reward : rewards.confs())
            if (reward.index() == place)
                Mails::send(practice, player.role().rid(), std::string(name) + "奖励",
                    fmt::format("恭喜您在{}中名列第{}，特奉上奖励，请查收！", name, place), Reward::list(reward.items()));
    }
}

// Who is first on a board with titles has one until the end of the next day.
void honour(Practice::Player& player) {
    constexpr int64_t kDay = 86'400;
    // The checks go from cheap to dear: rankOf() builds a whole ranking, so it runs only for the
    // right career and for somebody who has done something.
    for (const Value& row : GetConfig("rank")["rankTitle"].items())
        if (const int board = row["type_code"].toInt();
            row["career"].toInt() == player.role().career() && doneForRank(player, board) > 0 && rankOf(player, board).place == 1)
            giveTitle(player, row["titleBid"].toInt(), (player.practice().time() / kDay + 2) * kDay);
}

}  // namespace

PRACTICE_AFTER(c10200) {
    constexpr double kLooks = 30;
    // The first look pays for a day that ended while the player was away; the repeated one catches
    // a day ending during play.
    rewardDay(player);
    player.every(kLooks, [&player] { rewardDay(player), honour(player); });
}

RankPlace rankOf(Practice::Player& player, int board) {
    const std::vector<Standing> all = ranking(player.practice(), board);
    const auto own = ownIn(player, all);
    // For openPet the place carries the stage, since the value there is only the pet's bid.
    return own == all.end() ? RankPlace()
                            : RankPlace{static_cast<int>(own - all.begin()) + 1, board == RankType::openPet ? own->extra : own->value};
}

int64_t doneForRank(Practice::Player& player, int board) {
    if (isOfTower(board)) return runeTowerFloor(player);
    if (board == RankType::openGem) return featOf(player, "gems");
    // Daily boards read the counter that countForRank() raises under the same "rank" key, so both
    // formats have to stay alike.
    return isDaily(board) ? player.timesToday(fmt::format("rank{}", board)) : (*player.state<msg::KeptRanks>().mutable_done())[board];
}

void countForRank(Practice::Player& player, int board, int64_t amount) {
    auto& kept = player.state<msg::KeptRanks>();
    ++(*kept.mutable_times())[board];
    if (!isDaily(board)) return void((*kept.mutable_done())[board] += amount);
    // A daily amount is kept twice: this counter feeds today's board, while of_day outlasts the
    // day so that it can be rewarded.
    player.timesToday(fmt::format("rank{}", board)) += static_cast<int>(amount);
    // Has to come before of_day is cleared, or the amounts of an unpaid earlier day would be lost.
    rewardDay(player);
    if (kept.day() != player.practice().day()) kept.clear_of_day();
    kept.set_day(player.practice().day());
    kept.set_is_rewarded(false);
    (*kept.mutable_of_day())[board] += amount;
}

PRACTICE(c11800) {
    const std::vector<Standing> all = ranking(player.practice(), request.type());
    const int count = static_cast<int>(all.size());
    msg::s11800 answer;
    answer.set_type(request.type());
    answer.set_page(request.page());
    answer.set_total_page((count + kPage - 1) / kPage);
    tellOwn(player, all, answer);
    // Pages count from 1. With 23 standings there are 3 pages, and page 3 shows places 21 to 23;
    // page 0 and any page past the last come out empty, and the bound keeps page * kPage small.
    const int page = std::clamp(request.page(), 0, answer.total_page() + 1);
    for (int place = std::max(page - 1, 0) * kPage; place < std::min(page * kPage, count); ++place) {
        const auto& [who, value, extra, by] = all[place];
        msg::Ranked& ranked = *answer.add_rank_lists();
        ranked.set_rank_num(place + 1);
        introduce(ranked, who);
        ranked.set_vip_lv(who.vip_lv());
        ranked.set_sort_key(value);
        ranked.set_sort_key_extra(extra);
        ranked.set_guild_name(who.guild_name());
    }
    // A board with fewer than three standings gives fewer powers.
    for (int place = 0; place < std::min(3, count); ++place) answer.add_top_3_powers(all[place].who.power());
    player.send(answer);
}

PRACTICE(c11805) {
    msg::s11805 answer;
    answer.set_type(request.type());
    tellOwn(player, ranking(player.practice(), request.type()), answer);
    player.send(answer);
}
