// The worship of the kings: the leaders of the best guilds stand there as statues, of this server or, every second time, of all. Visitors
// bring flowers and eggs, say what they think, and gain experience as long as they stay.
#include "kingworship.pb.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/CrossServer.h"
#include "practice/events/Daily.h"
#include "practice/events/Welfare.h"
#include "practice/guild/GuildWar.h"
#include "practice/world/Fields.h"

using Player = Practice::Player;
using GameConfig::ActivityIconId::kingWorship;

namespace {

constexpr int kFromDay = 4, kVisitors = 16, kFirstVisitor = 53'000;  // days since the server's opening; people, by their numbers
// A grant is a 120th of what expOfLevel gives, every 15 seconds, so 120 grants or 30 minutes of
// staying come to that whole value, less what rounding drops.
constexpr int kGrantEvery = 15, kGrantsOfLevel = 120, kCopper = 5, kCopperOfGrant = 2000;
constexpr int kTalksEvery = 7, kKept = 50;  // seconds; comments of a leader
enum Gift { Flower = 1, Egg };

const Value& conf(std::string_view key) { return GetConfig("worship")["confData"][key]; }

// `begin` is the start of the round and serves as the hall's identity: openHall finds a hall by
// it, visitOf clears a visit when it differs, and goOn closes the hall once the running round has
// another. `stepped` is the last second that goOn has handled.
struct Hall {
    int64_t begin = 0, stepped = 0;
    bool isLocal = true;
    // The position in here is the rank that clients get, see rankOf.
    std::vector<msg::SceneRole> leaders;  // the best first
    int map() const { return isLocal ? Fields::kWorship : Fields::kWorldWorship; }
};
// By copy.
struct Halls {
    std::map<int, Hall> all;
};
// When the role gains experience again.
struct Stay {
    // 0 until tellVisit has run for the role; goOn gives nothing before that.
    int64_t next = 0;
};

Hall* hallOf(Practice& practice, int copy) { return Fields::find<Halls>(practice, copy); }
// The hall the player stands in, or null. The copy's number alone isn't enough, the map must be
// that hall's as well.
Hall* hallOf(Player& player) {
    Hall* hall = hallOf(player.practice(), placeOf(player).copy);
    return hall && hall->map() == placeOf(player).map ? hall : nullptr;
}

// Gives the copy of the running round's hall. The first visitor of a round creates it, later ones
// find it by `begin`.
int openHall(Practice& practice) {
    constexpr int64_t kRound = 15 * 60;
    auto& all = practice.state<Halls>().all;
    const int64_t begin = beginOf(practice, kingWorship);
    for (const auto& [copy, hall] : all)
        if (hall.begin == begin) return copy;
    const int copy = Fields::newCopy(practice);
    // Rounds of 15 minutes alternate by parity: a begin of 72,000 is round 80, even, so local;
    // 72,900 is round 81, so the leaders of all servers stand there.
    const bool isLocal = begin / kRound % 2 == 0;
    Hall& hall = all[copy] = {.begin = begin, .isLocal = isLocal, .leaders = GuildWar::leaders(practice, !isLocal)};
    // There can't be more leaders than the table has places for statues. The minimum makes this a
    // cut from the end, so the best stay: of 5 leaders and 3 places, the first 3.
    hall.leaders.resize(std::min(hall.leaders.size(), GetConfig("worship")[isLocal ? "localPosData" : "worldPosData"].size()));
    Land& land = *Land::find(practice, hall.map(), copy);
    // These get the numbers 53,000 to 53,015. goOn picks its speakers from the same range, so
    // whoever comments there is one of this crowd.
    for (int i = 0; i < kVisitors; ++i)
        land.join(isLocal ? somebody(kFirstVisitor + i) : somebodyElsewhere(kFirstVisitor + i), Fields::placeIn(land, land.bornCell(), i));
    return copy;
}

// The role's record of this round. What is kept from another round is cleared first, so counts,
// cooldowns and gained experience start at zero; read the record through here, or old numbers come
// back.
msg::KeptWorship& visitOf(Player& player, const Hall& hall) {
    auto& kept = player.state<msg::KeptWorship>();
    if (kept.begin() != hall.begin) kept.Clear(), kept.set_begin(hall.begin);
    return kept;
}

// Why the role can't come in, "" if it can. Having a copy already counts as a reason, so a visitor
// can't enter a second time from inside.
std::string refusal(Player& player) {
    const int lev = GetConfig("activityHelp")["helper"][int{Daily::Worship}]["lev"].toInt();
    if (RoleRecord::of(player).base().lev() < lev) return fmt::format("等级达到{}级方可参加王者膜拜", lev);
    if (openServerDays(player) < kFromDay) return fmt::format("开服第{}天开启王者膜拜", kFromDay);
    if (!isRunning(player.practice(), kingWorship)) return "王者膜拜尚未开启";
    return placeOf(player).copy || Fields::isOne(placeOf(player).map) || RoleRecord::of(player).isDead() ? "当前状态无法参加王者膜拜" : "";
}

const msg::SceneRole* leaderOf(const Hall& hall, int64_t rid) {
    const auto found = std::ranges::find(hall.leaders, rid, &msg::SceneRole::rid);
    return found == hall.leaders.end() ? nullptr : &*found;
}
// Works by address, so `leader` must be an element of hall.leaders, not a copy of one. The third
// element gives 2 + 1 = 3.
int rankOf(const Hall& hall, const msg::SceneRole& leader) { return static_cast<int>(&leader - hall.leaders.data()) + 1; }

std::string manifestoOf(Practice& practice, int64_t rid) {
    const auto& all = practice.state<msg::KeptWorships>().words();
    // An entry may hold nothing but comments, since say() creates it too; hence the test for an
    // empty manifesto.
    if (const auto own = all.find(rid); own != all.end() && !own->second.manifesto().empty()) return own->second.manifesto();
    const auto& usual = GetConfig("worship")["manifestoData"].items();
    // Chosen by the rid, so that a leader without words of his own shows the same line each time:
    // rid 53,007 with 10 rows takes row 7.
    return usual.empty() ? "" : usual[static_cast<size_t>(rid) % usual.size()]["comment"].text();
}

int64_t grantOf(Player& player) { return expOfLevel(RoleRecord::of(player).base().lev()) / kGrantsOfLevel; }

// Sends the whole state of the visit and starts the clock for experience, so sending it again also
// restarts the 15 seconds.
void tellVisit(Player& player, const Hall& hall) {
    Practice& practice = player.practice();
    const msg::KeptWorship& visit = visitOf(player, hall);
    // Seconds left of a cooldown, 0 if the thing was not done yet. Done at 1000 with a cooldown of
    // 30, it gives 20 at 1010 and 0 from 1030 on.
    const auto wait = [&](int64_t since, const char* key) {
        return since ? static_cast<double>(std::max<int64_t>(since + conf(key).toInt() - practice.time(), 0)) : 0;
    };
    msg::s14001 info;
    info.set_flower_cnt(visit.flower_cnt());
    info.set_flower_cd(wait(visit.flower_at(), "flowers_cd"));
    info.set_egg_cnt(visit.egg_cnt());
    info.set_egg_cd(wait(visit.egg_at(), "egg_cd"));
    info.set_comment_cnt(visit.comment_cnt());
    info.set_comment_cd(wait(visit.comment_at(), "comment_cd"));
    info.set_timeout(endOf(practice, kingWorship));
    info.set_is_local(hall.isLocal);
    for (const msg::SceneRole& who : hall.leaders) {
        msg::WorshipRole& leader = *info.add_worship_roles();
        leader.set_seq(rankOf(hall, who));
        leader.set_head_rid(who.rid());
        leader.set_head_srv_id(who.srv_id());
        leader.set_head_name(who.name());
        leader.set_guild_name(who.guild_name());
        leader.set_manifesto(manifestoOf(practice, who.rid()));
        leader.set_career(who.career());
        *leader.mutable_animates() = who.animate();
    }
    info.set_exp(visit.exp());
    info.set_exp_radio(grantOf(player));
    info.set_sur_sec(kGrantEvery);
    player.state<Stay>().next = practice.time() + kGrantEvery;
    player.send(info);
}

// Keeps a comment with the leader and shows it to everybody in the copy. Comments are kept by the
// leader's rid, not by hall, so they outlast the round.
void say(Practice& practice, int copy, const Hall& hall, const msg::SceneRole& leader, const msg::SceneRole& who, int vip,
    const std::string& text) {
    auto& comments = *(*practice.state<msg::KeptWorships>().mutable_words())[leader.rid()].mutable_comments();
    msg::WorshipComment& comment = *comments.Add();
    comment.set_name(who.name());
    comment.set_srv_id(who.srv_id());
    comment.set_vip_lv(vip);
    comment.set_comment(text);
    msg::s14007 news;
    msg::WorshipBarrage& lines = *news.add_danmu_list();
    lines.set_seq(rankOf(hall, leader));
    *lines.add_comments() = comment;
    Fields::tell(practice, copy, news);
    // One is added for each call, so dropping the oldest one keeps the limit. This comes last,
    // when `comment` has been copied into the news.
    if (comments.size() > kKept) comments.DeleteSubrange(0, 1);
}

void leave(Player& player) {
    player.send("s14004 { code: 1 }");
    Fields::goHome(player);
}

// One step of a hall: sends everybody home when its round is over, otherwise pays those whose time
// has come and now and then lets one of the crowd speak.
void goOn(Practice& practice, int copy, Hall& hall) {
    const int64_t now = practice.time();
    // The timer of each player steps every hall, so with three players online this is called three
    // times a second; only the first call gets past here.
    if (std::exchange(hall.stepped, now) == now) return;
    const bool isOver = !isRunning(practice, kingWorship) || beginOf(practice, kingWorship) != hall.begin;
    for (Player* player : Fields::playersIn(practice, copy)) {
        if (isOver) {
            leave(*player);
            continue;
        }
        Stay& stay = player->state<Stay>();
        if (!stay.next || now < stay.next) continue;
        // Counted from now, not from the time that was due: a grant due at 100 but given at 103 is
        // followed by one at 118.
        stay.next = now + kGrantEvery;
        const int64_t exp = grantOf(*player);
        msg::KeptWorship& visit = visitOf(*player, hall);
        visit.set_exp(visit.exp() + exp);
        RoleRecord::of(*player).addExp(exp);
        RoleRecord::of(*player).addAsset(kCopper, kCopperOfGrant);
        // The first value is the sum of this visit, the second the next grant. That is computed
        // again because addExp may have raised the level.
        player->send(fmt::format("s14008 {{ infos {{ code: 1 val: {} }} infos {{ code: 2 val: {} }} }}", visit.exp(), grantOf(*player)));
    }
    const auto& words = GetConfig("worship")["commentData"].items();
    // The tests for empty lists also protect the draws below, whose upper bound would be -1.
    if (isOver || practice.isChatQuiet || now % kTalksEvery || words.empty() || hall.leaders.empty()) return;
    const int visitor = practice.random(0, kVisitors - 1);
    const auto& leader = hall.leaders[static_cast<size_t>(practice.random(0, static_cast<int>(hall.leaders.size()) - 1))];
    // Every third of the crowd has a VIP level: visitors 0, 3, 6 up to 15 get 1, 2, 3 up to 6, the
    // others 0.
    say(practice, copy, hall, leader, hall.isLocal ? somebody(kFirstVisitor + visitor) : somebodyElsewhere(kFirstVisitor + visitor),
        visitor % 3 ? 0 : visitor / 3 + 1,
        words[static_cast<size_t>(practice.random(0, static_cast<int>(words.size()) - 1))]["comment"].text());
}

}  // namespace

// The variable exists for its initialiser, which registers both maps before any request comes. A
// copy counts as known as long as its hall is in Halls.
[[maybe_unused]] static const bool isField = Fields::add({.maps = {Fields::kWorship, Fields::kWorldWorship},
    .isKnown = [](Practice& practice, int copy) { return hallOf(practice, copy) != nullptr; }});

PRACTICE(c14001) {
    if (const std::string why = refusal(player); !why.empty()) return player.say(why);
    const int copy = openHall(player.practice());
    const int map = hallOf(player.practice(), copy)->map();
    Fields::go(player, map, copy, Land::find(player.practice(), map, copy)->bornCell(), 0);
    // Entering is what counts for the daily task, not how long the role stays.
    Daily::done(player, Daily::Worship);
}

// Counts and cooldowns belong to the visit, separately for flowers and eggs, and not to the
// leader: five flowers for one leave fewer for the others.
PRACTICE(c14002) {
    Hall* hall = hallOf(player);
    msg::s14002 answer;
    answer.set_type(request.type());
    if (!hall || !leaderOf(*hall, request.rid())) return player.send(answer);
    msg::KeptWorship& visit = visitOf(player, *hall);
    const int64_t now = player.practice().time();
    const bool isFlower = request.type() == Flower;
    const int done = isFlower ? visit.flower_cnt() : visit.egg_cnt();
    const int64_t last = isFlower ? visit.flower_at() : visit.egg_at();
    if (done >= conf(isFlower ? "flowers_times" : "egg_times").toInt())
        return player.refuse(isFlower ? "鲜花已经送完了" : "鸡蛋已经扔完了", answer);
    if (last && now < last + conf(isFlower ? "flowers_cd" : "egg_cd").toInt()) return player.refuse("请稍候片刻", answer);
    isFlower ? (visit.set_flower_cnt(done + 1), visit.set_flower_at(now)) : (visit.set_egg_cnt(done + 1), visit.set_egg_at(now));
    player.grant("", answer);
}

// A leader who writes to himself sets his manifesto, anybody else leaves a comment. The two have
// different length limits but share one cooldown and one count.
PRACTICE(c14003) {
    Hall* hall = hallOf(player);
    const msg::SceneRole* leader = hall ? leaderOf(*hall, request.rid()) : nullptr;
    if (!leader) return;
    const bool isOwn = request.rid() == player.role().rid();
    const size_t length = characterCount(request.msg());
    if (!length || length > static_cast<size_t>(conf(isOwn ? "manifesto_max_size" : "comment_max_size").toInt()))
        return player.say("内容长度不符合要求");
    msg::KeptWorship& visit = visitOf(player, *hall);
    Practice& practice = player.practice();
    if (visit.comment_at() && practice.time() < visit.comment_at() + conf("comment_cd").toInt()) return player.say("您刚刚已经发表过了");
    visit.set_comment_at(practice.time());
    visit.set_comment_cnt(visit.comment_cnt() + 1);
    msg::s14003 answer;
    answer.set_msg(request.msg());
    player.send(answer);
    const int copy = placeOf(player).copy;
    if (!isOwn) return say(practice, copy, *hall, *leader, seenAs(player), RoleRecord::of(player).base().vip_lv(), request.msg());
    (*practice.state<msg::KeptWorships>().mutable_words())[leader->rid()].set_manifesto(request.msg());
    msg::s14005 news;
    news.set_rid(leader->rid());
    news.set_srv_id(leader->srv_id());
    news.set_manifesto(request.msg());
    Fields::tell(practice, copy, news);
}

PRACTICE(c14004) {
    if (hallOf(player)) leave(player);
}

PRACTICE(c14006) {
    const auto& all = player.practice().state<msg::KeptWorships>().words();
    const auto words = all.find(request.rid());
    msg::s14006 answer;
    const int count = words == all.end() ? 0 : words->second.comments_size(), num = std::clamp(request.num(), 0, kKept);
    // Pages run back from the newest, each in order of time. With 23 comments and 10 a page, page
    // 1 is 13 to 22, page 3 is 0 to 2, and for page 4 `end` is -7, so the loop adds nothing.
    const int end = count - (std::clamp(request.index(), 1, kKept) - 1) * num;
    for (int i = std::max(end - num, 0); i < end; ++i) *answer.add_comments() = words->second.comments(i);
    player.send(answer);
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    if (const Hall* hall = hallOf(player)) tellVisit(player, *hall);
}

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        Practice& practice = player.practice();
        auto& halls = practice.state<Halls>().all;
        // Before the sweep, so that visitors of a finished round have been sent home when their
        // hall is removed.
        for (auto& [copy, hall] : halls) goOn(practice, copy, hall);
        Fields::sweepUp(practice, halls,
            [&](const Hall& hall) { return beginOf(practice, kingWorship) != hall.begin || !isRunning(practice, kingWorship); });
    });
}
