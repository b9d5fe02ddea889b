// The war of the guilds between servers. The sixteen strongest guilds meet in four leagues of four, in two rounds; the winners of the
// first one meet in the second. A battle in which a player fights is played on a copy of the field, the others by strength and luck.
#include "practice/guild/GuildWar.h"

#include <optional>
#include <set>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/guild/Guilds.h"
#include "practice/social/Mails.h"
#include "practice/social/Teams.h"
#include "practice/world/Fields.h"

using namespace GameConfig;
using ActivityIconId::factionbattlesrv;
using Player = Practice::Player;

namespace {

// The order is relied upon: phases are compared with < and >=, and from Qualified on they index
// kUntil. The second round repeats Ready, Fight and Over in the same order, so adding kRound leads
// from a phase of the first round to its twin.
enum Phase { None = -1, Qualified, Drawn, Ready, Fight, Over, Ready2, Fight2, Over2 };
constexpr int kUntil[] = {60, 90, 135, 315, 345, 390, 570, 900};  // seconds of the war at which they end
// kRound is 3, the distance between the twin phases of both rounds.
constexpr int kRound = Ready2 - Ready, kGuilds = 16, kPeople = 8;  // kPeople: of the server's own on each side
constexpr int kForCrystal = 3, kForKill = 10;  // resources; the first each second
constexpr int kContrib = 9, kLeader = 1;
constexpr float kReach = 4;  // cells, from which a crystal is taken

// A guild as it is weighed for the line: power adds up its members, and hasPlayer outranks any
// power.
struct Contender {
    msg::KeptWarGuild guild;
    int64_t power = 0;
    bool hasPlayer = false;
};

using War = msg::KeptWar;
using Battle = msg::KeptWarBattle;
using Fighter = msg::KeptFighter;
War& war(Practice& practice) { return practice.state<War>(); }
// A tie goes to side 1. Sides count from 1 and the kept lists from 0, hence the side - 1 in the
// helpers below.
int winner(const Battle& battle) { return battle.resources(0) >= battle.resources(1) ? 1 : 2; }
int held(const Battle& battle, int side) {
    return static_cast<int>(
        std::count_if(battle.crystals().begin(), battle.crystals().end(), [side](const auto& one) { return one.second == side; }));
}
int ownerOf(const Battle& battle, int crystal) {  // a side; 0: none
    const auto held = battle.crystals().find(crystal);
    return held == battle.crystals().end() ? 0 : held->second;
}
const msg::KeptWarGuild& guild(const Battle& battle, int side) { return battle.guilds(side - 1); }
void earn(Battle& battle, int side, int resources) { battle.set_resources(side - 1, battle.resources(side - 1) + resources); }

const Value& rules() { return GetConfig("KfGuildWar")["conf"]; }
// The rows of crystal_location begin with the crystal's id, so their cell is read from index 1.
Cell cellOf(const Value& row, size_t from = 0) { return {row.at(from).toInt(), row.at(from + 1).toInt()}; }
Cell campOfSide(int side) { return cellOf(rules()[side == 1 ? "faction_red_xy" : "faction_blue_xy"]); }

// The time at which the war began also serves as its identity: step compares it with the kept one
// to notice that another war is on.
int64_t beginNow(Practice& practice) {  // 0: there is none
    return isRunning(practice, factionbattlesrv) ? beginOf(practice, factionbattlesrv) : 0;
}
int phaseNow(Practice& practice) {
    const int64_t begin = beginNow(practice);
    // Finds the first end that is later than the seconds passed. After 100 seconds that is 135 at
    // index 2, so Ready; at exactly 60 it is already Drawn.
    return begin ? static_cast<int>(std::ranges::upper_bound(kUntil, practice.time() - begin) - kUntil) : None;
}
bool isFoughtNow(Practice& practice, const Battle& battle) {
    // Round 0 is fought in Fight (3), round 1 in Fight2 (3 + 3 = 6). A battle won early is no
    // longer fought although its phase goes on.
    return !battle.over() && phaseNow(practice) == Fight + kRound * battle.round();
}

// --- Who takes part

// The strongest first. Those of players are always among them, and in the highest leagues, so that testers can win the palace.
std::vector<Contender> contenders(Practice& practice) {
    constexpr const char* kElsewhere[] = {"凌霄宝阁", "瑶池仙会", "东海盟", "紫竹林", "火云洞", "兜率宫", "五庄观", "灵山会", "翠云山",
        "积雷山", "碧波潭", "通天河", "黑风岭", "狮驼岭", "陷空山"};
    std::vector<Contender> all;
    for (const msg::KeptGuild& guild : Guilds::all(practice).guilds()) {
        Contender one{GuildWar::known(guild)};
        // A guild counts as having a player as soon as one member is not of the server's own
        // people.
        for (const msg::GuildMember& member : guild.members()) one.power += member.power(), one.hasPlayer |= !isSomebody(member.rid());
        all.push_back(std::move(one));
    }
    // Gives the made-up guilds a measure where the server has no guild at all.
    const int64_t best = all.empty() ? 1'000'000 : std::ranges::max(all, {}, &Contender::power).power;
    for (int i = 0; const char* name : kElsewhere) {
        Contender& one = all.emplace_back();
        one.guild.set_gid(90001 + i);
        one.guild.set_srv_id(std::to_string(2 + i % 3));
        one.guild.set_name(name);
        // The first has 96% of the best own power and each further one 5 points less, down to 26%
        // for the fifteenth. i moves on only here, after the gid and the server have used it.
        one.power = best * (96 - 5 * i++) / 100;
    }
    // Compares hasPlayer before power, so a weak guild with a player still comes before a strong
    // one without.
    std::ranges::stable_sort(all, std::greater(), [](const Contender& one) { return std::pair(one.hasPlayer, one.power); });
    // Cuts off the weakest. With no own guild there are only 15, and this adds an empty one with
    // gid 0, which isSame never matches.
    all.resize(kGuilds);
    return all;
}

// A gid of 0 stands for no guild, so it matches nothing, not even another 0.
bool isSame(const msg::KeptWarGuild& one, int64_t gid) { return gid && one.gid() == gid; }
// A place gives both pairing and league: place 5 is in pair 5 / 2 = 2 and in the second league.
// The line is kept after a war, so the phase is checked too.
int placeOfGuild(Practice& practice, int64_t gid) {  // in the line, from 0; -1: it takes no part
    const auto& line = war(practice).line();
    const auto found = std::ranges::find_if(line, [gid](const msg::KeptWarGuild& one) { return isSame(one, gid); });
    return phaseNow(practice) == None || found == line.end() ? -1 : static_cast<int>(found - line.begin());
}
int64_t guildOf(Player& player) { return RoleRecord::of(player).base().gid(); }

msg::SceneRole leaderOf(Practice& practice, const msg::KeptWarGuild& guild) {
    msg::SceneRole who = somebody(static_cast<int>(guild.gid()));
    who.set_srv_id(guild.srv_id());
    // Only guilds of this server have members to look through. For the others, or where the leader
    // is not known, the somebody from above remains.
    if (const msg::KeptGuild* own = Guilds::find(practice, guild.gid()))
        for (const msg::GuildMember& member : own->members())
            if (member.position() == kLeader) who = knownPerson(practice, member.rid()).value_or(who);
    // Set last, because a known person replaces the whole of who.
    who.set_guild_id(guild.gid());
    who.set_guild_srv_id(guild.srv_id());
    who.set_guild_name(guild.name());
    return who;
}

// --- What the players see

msg::s11751 leagues(Practice& practice) {
    const int phase = phaseNow(practice);
    const auto& line = war(practice).line();
    msg::s11751 told;
    // Without a war the status is sent as Qualified, with no guilds in it.
    told.set_status(std::max<int>(phase, Qualified));
    if (phase == None) return told;
    const auto add = [&](auto& guilds, int at) {
        auto& one = *guilds.Add();
        one.set_seq(at + 1);
        one.set_gname(line[at].name());
    };
    for (int at = 0; at < line.size(); ++at) {
        if (phase == Qualified) {
            add(*told.mutable_guilds(), at);
            continue;
        }
        auto* battles = at < 4 ? told.mutable_shen_battles()
            : at < 8           ? told.mutable_xian_battles()
            : at < 12          ? told.mutable_tian_battles()
                               : told.mutable_di_battles();
        // An even place opens a new battle and the odd one after it joins that battle, so the
        // places have to be added in rising order.
        add(*(at % 2 ? battles->Mutable(battles->size() - 1) : battles->Add())->mutable_guilds(), at);
    }
    return told;
}

// Who has left, or lost the connection, counts again when back.
int64_t playersOf(Practice& practice, const Battle& battle, int side) {
    // The server's own people always count. A player counts only while connected and standing in
    // this copy.
    return std::ranges::count_if(battle.fighters(), [&](const Fighter& one) {
        Player* player = isSomebody(one.rid()) ? nullptr : practice.player(one.rid());
        return one.side() == side && (isSomebody(one.rid()) || (player && placeOf(*player).copy == battle.copy()));
    });
}

msg::s11753 entryOf(Practice& practice, const Battle& battle) {
    // A battle that is over reports the Over phase of its round, even if the others are still
    // fighting: in round 1 that is 5 + 2, Over2.
    const int ready = Ready + kRound * battle.round(), phase = battle.over() ? ready + 2 : phaseNow(practice);
    const int64_t begin = beginNow(practice);
    msg::s11753 told;
    told.set_status(phase);
    // The times are sent only while they lie ahead. In the first round the fight begins at second
    // 135 and ends at second 315 of the war.
    if (phase == ready) told.set_ready_time(begin + kUntil[ready]);
    if (phase <= ready + 1) told.set_end_time(begin + kUntil[ready + 1]);
    for (int side = 1; side <= 2; ++side) {
        auto& one = *told.add_guilds();
        one.set_faction_id(side);
        one.set_guild_name(guild(battle, side).name());
        one.set_res_quanlity(battle.resources(side - 1));
        one.set_role_num(static_cast<int>(playersOf(practice, battle, side)));
        one.set_res_point(held(battle, side));
        for (const auto& [crystal, owner] : battle.crystals())
            if (owner == side) one.add_crystal_bids(crystal);
    }
    return told;
}

// taken is the crystal that has just changed hands, and 0 leaves that entry out. The codes are
// what the client reads, so their numbers must stay.
msg::s11755 scoreOf(Practice& practice, const Battle& battle, int side, int taken = 0) {
    enum { Players = 1, Resources, Points, Crystal };
    msg::s11755 told;
    told.set_faction_id(side);
    const auto add = [&told](int code, int64_t value) {
        auto* info = told.add_infos();
        info->set_code(code);
        info->set_val(value);
    };
    add(Players, playersOf(practice, battle, side));
    add(Resources, battle.resources(side - 1));
    add(Points, held(battle, side));
    if (taken) add(Crystal, taken);
    return told;
}

msg::s11756 resultOf(const Battle& battle) {
    constexpr int kBest = 600, kStep = 40, kLeast = 100;
    std::vector<Fighter> order(battle.fighters().begin(), battle.fighters().end());
    std::ranges::stable_sort(order, std::greater(), [](const Fighter& one) {  // of equals the players first
        // A taken crystal weighs as much as three kills: 2 crystals and 1 kill make 7, ahead of 6
        // kills.
        return std::pair(3 * one.point() + one.kills(), !isSomebody(one.rid()));
    });
    msg::s11756 told;
    for (const Fighter& fighter : order) {
        msg::WarRank& row = *told.add_ranks();
        row.set_seq(told.ranks_size());
        row.set_faction_id(fighter.side());
        row.set_rid(fighter.rid());
        row.set_srv_id(fighter.srv_id());
        row.set_role_name(fighter.name());
        row.set_guild_name(guild(battle, fighter.side()).name());
        row.set_kill_cnt(fighter.kills());
        row.set_res_point(fighter.point());
        // Falls by 40 with each rank: 600, 560 and so on to 120 for the thirteenth, then 100 for
        // all below.
        row.set_contrib(std::max(kBest - kStep * (row.seq() - 1), kLeast));
    }
    return told;
}

// --- A battle

Battle* battleOf(Practice& practice, int copy) { return Fields::find<War>(practice, copy); }
Battle* battleOf(Player& player) {
    return placeOf(player).map == Fields::kWar ? battleOf(player.practice(), placeOf(player).copy) : nullptr;
}
// The one of that pair in the present war, where it has begun.
Battle* battleOf(Practice& practice, int round, int number) {
    auto& all = *war(practice).mutable_all();
    // Battles of a former war can still be in the list until they are swept up, and they have the
    // same round and pair numbers, so past ones are skipped.
    const auto found = std::ranges::find_if(
        all, [=](const Battle& one) { return !one.is_past() && one.round() == round && one.number() == number; });
    return found == all.end() ? nullptr : &*found;
}

int leastLev() { return GetConfig("activityHelp")["helper"][int{Daily::War}]["lev"].toInt(); }

// An empty text means that the player may enter. tellNews and c11760 only ask whether it is empty,
// c11753 says it to the player.
std::string refusal(Player& player) {
    Practice& practice = player.practice();
    // round becomes 0 or 1, from whether the second round has been reached.
    const int phase = phaseNow(practice), place = placeOfGuild(practice, guildOf(player)), round = phase >= Ready2;
    if (!guildOf(player)) return "请先加入帮派";
    if (RoleRecord::of(player).base().lev() < leastLev()) return fmt::format("等级达到{}级方可参加跨服帮战", leastLev());
    if (phase == None) return "跨服帮战尚未开启";
    if (place < 0) return "您的帮派未获得参战资格";
    if (phase < Ready || phase == Over || phase == Over2) return "战场尚未开放";
    // Where nobody has entered yet there is no battle, and that is no reason to refuse: join makes
    // it.
    const Battle* battle = battleOf(practice, round, place / 2);
    return battle && battle->over() ? "本轮比赛已经结束" : "";
}

// The server's own people, a match for the player.
void fill(Player& player, int copy) {
    Practice& practice = player.practice();
    // The battle has to be in the war's list already, so join adds it before calling this.
    Battle& battle = *battleOf(practice, copy);
    Land& land = *Land::find(practice, Fields::kWar, copy);
    const int lev = RoleRecord::of(player).base().lev();
    for (int i = 0; i < 2 * kPeople; ++i) {
        // Even numbers go to side 1 and odd ones to side 2, eight each. Their levels run from two
        // below the player's to two above.
        const int side = 1 + i % 2;
        const msg::KeptWarGuild& own = guild(battle, side);
        msg::SceneRole who = Fields::fighter(practice, own.gid(), i, lev - 2 + i % 5);
        // Somebody who is on the field already cannot join twice, so another is taken who belongs
        // to no guild. Server and guild are then overwritten with those of the side.
        if (land.somebodyHere(who.rid())) who = Fields::fighter(practice, 0, i, who.lev());  // the guild has too few
        who.set_srv_id(own.srv_id());
        Fields::enlist(battle, who, side);
        who.set_guild_id(own.gid());
        who.set_guild_name(own.name());
        who.set_mode_ex_type(ModeEx::factionbattlesrv);
        // The side is carried in mode_ex_id. goalOf, campOf and mayTake read it from there.
        who.set_mode_ex_id(side);
        land.join(who, Fields::placeIn(land, campOfSide(side), i / 2));
    }
}

Battle& join(Player& player) {
    Practice& practice = player.practice();
    War& now = war(practice);
    // Call this only after refusal was empty. A place of -1 divided by 2 would give 0, the first
    // pair.
    const int number = placeOfGuild(practice, guildOf(player)) / 2, round = phaseNow(practice) >= Ready2;
    // The first player of either guild starts the battle and later ones find it here. A pair that
    // no player enters never gets a battle, and settle decides it by luck.
    if (Battle* begun = battleOf(practice, round, number)) return *begun;
    Battle& battle = *now.add_all();
    battle.set_copy(Fields::newCopy(practice));
    battle.set_round(round);
    battle.set_number(number);
    for (const int side : {0, 1}) *battle.add_guilds() = now.line(2 * number + side), battle.add_resources(0);
    // All crystals are entered with owner 0. take ignores a crystal that is not in this map.
    for (const Value& row : rules()["crystal_location"].items()) (*battle.mutable_crystals())[row.at(0).toInt()] = 0;
    fill(player, battle.copy());
    return battle;
}

// Who had lost the connection gets it when it is back.
void tellResult(Player& player, Battle& battle, bool isShown = true) {
    Fighter* own = Fields::fighterIn(battle, player.role().rid());
    // is_told lets the reward be paid once for each battle, however often this is reached: when
    // the battle ends, on arriving at the field, or through missed.
    if (!own || own->is_told()) return;
    own->set_is_told(true);
    msg::s11756 result = resultOf(battle);
    result.set_is_win(own->side() == winner(battle));
    // Always finds a row, since resultOf ranks all fighters of the battle and own is one of them.
    const auto row = std::ranges::find(result.ranks(), own->rid(), &msg::WarRank::rid);
    RoleRecord::of(player).addAsset(kContrib, row->contrib());
    Guilds::earn(player, row->contrib());
    Daily::done(player, Daily::War);
    if (isShown) player.send(result);
}

void finish(Practice& practice, Battle& battle) {
    // Both fight and settle may end a battle, and the first one counts.
    if (battle.over()) return;
    // Keeps the time and not just a flag, as step needs it to send the players home later. It has
    // to be set before entryOf, which reads it for the status.
    battle.set_over(practice.time());
    Fields::tell(practice, battle.copy(), entryOf(practice, battle));
    for (Player* player : Fields::playersIn(practice, battle.copy())) tellResult(*player, battle);
}

void take(Practice& practice, Battle& battle, int crystal, int64_t rid) {
    Fighter* fighter = Fields::fighterIn(battle, rid);
    const auto held = battle.mutable_crystals()->find(crystal);
    // Nothing happens for somebody who is not enlisted, for an unknown crystal, or for one that
    // the own side already holds, so no points come from taking it again.
    if (!fighter || held == battle.mutable_crystals()->end() || held->second == fighter->side()) return;
    const int former = std::exchange(held->second, fighter->side());
    fighter->set_point(fighter->point() + 1);
    Fields::tell(practice, battle.copy(), scoreOf(practice, battle, held->second, crystal));
    // The former owner's count has changed as well. 0 means that the crystal belonged to nobody.
    if (former) Fields::tell(practice, battle.copy(), scoreOf(practice, battle, former));
}

// One second of a battle, so it relies on being called once a second. First the server's people
// may take crystals, then both sides earn for what they hold. Players take theirs through taken.
void fight(Practice& practice, Battle& battle) {
    constexpr int kChance = 20;  // per cent, each second that one of the server's people stands there
    const Land& land = *Land::find(practice, Fields::kWar, battle.copy());
    for (const Value& row : rules()["crystal_location"].items())
        for (const Fighter& fighter : battle.fighters()) {
            const Cell* cell = isSomebody(fighter.rid()) ? land.cellOf({fighter.rid(), fighter.srv_id()}) : nullptr;
            // The owner is read anew for each fighter, since the one before may just have taken
            // the crystal. The chance is each fighter's own: two of a side in reach take it with
            // 36% in a second.
            if (cell && ownerOf(battle, row.at(0).toInt()) != fighter.side() && MapPoint::getDistance(*cell, cellOf(row, 1)) <= kReach &&
                practice.random(1, 100) <= kChance)
                take(practice, battle, row.at(0).toInt(), fighter.rid());
        }
    for (int side = 1; side <= 2; ++side) {
        // Four crystals bring 12 a second. The score is sent even if nothing was earned, which
        // also brings the resources from kills to the players.
        earn(battle, side, kForCrystal * held(battle, side));
        Fields::tell(practice, battle.copy(), scoreOf(practice, battle, side));
    }
    const auto [less, more] = std::ranges::minmax(battle.resources());
    // Ends early when one side has enough resources or is far enough ahead. Otherwise settle ends
    // the battle when the phase is over.
    if (more >= rules()["win_res_quanlity"].toInt() || more - less >= rules()["win_more_res_quanlity"].toInt()) finish(practice, battle);
}

// --- The course of a war

// A row of what guilds get: of the war (1), or of their place on the own server (0).
const Value& rewardOf(const msg::s10208& role, int kind, int place) {
    // Static because the function returns a reference, which has to outlive the call.
    static const Value none;
    const int lev = role.world_lev();
    for (const Value& row : GetConfig("KfGuildWar")[kind ? "kfRankRw" : "localRankRw"].items()) {
        // Rows for the war cover a range of places, those for the own server name a single one.
        const bool isPlace = kind ? place >= row["rankMin"].toInt() && place <= row["rankMax"].toInt() : place == row["rankNum"].toInt();
        if (isPlace && lev >= row["worldLvMin"].toInt() && lev <= row["worldLvMax"].toInt()) return row;
    }
    return none;
}

// The rounds that are over put winners before losers: first those of each pair, and between the rounds both winners of each league.
void settle(Practice& practice, War& now) {
    // settled counts the rounds done, and is therefore also the number of the one to settle now.
    const int round = now.settled();
    now.set_settled(round + 1);
    for (int number = 0; number < kGuilds / 2; ++number) {
        // Without a battle the higher place wins with 70%.
        const int byLuck = practice.random(1, 100) <= 70 ? 1 : 2;
        Battle* battle = battleOf(practice, round, number);
        // Ended before winner is asked, so the resources are final and the fighters on the field
        // get their result.
        if (battle) finish(practice, *battle);
        if ((battle ? winner(*battle) : byLuck) == 2) now.mutable_line()->SwapElements(2 * number, 2 * number + 1);
    }
    // Only after the first round. The winners of a league then stand at its places 0 and 2;
    // swapping places 1 and 2 puts them side by side, so they form the next pair and the losers
    // the other.
    for (int league = 0; !round && league < kGuilds; league += 4) now.mutable_line()->SwapElements(league + 1, league + 2);
}

std::vector<Reward> guildReward(const msg::s10208& leader, int kind, int place) {
    return Reward::list(rewardOf(leader, kind, place)[kind ? "guild_rw" : "guildRw"]);
}

// What the leaders have not given to anybody since the last war is theirs.
void endAllotments(Practice& practice) {
    const auto& kept = practice.state<msg::KeptGuildWar>();
    for (const auto& [kind, all] : {std::pair(0, &kept.of_server()), {1, &kept.of_war()}})
        for (const auto& [gid, due] : *all) {
            const int64_t leader = Guilds::leader(practice, gid);
            // Stays null if the reward was given already or if this server keeps no role for the
            // leader.
            const auto* role = due.is_given() ? nullptr : practice.stateOf<msg::s10208>(leader);
            const auto rewards = role ? guildReward(*role, kind, due.seq()) : std::vector<Reward>();
            if (!rewards.empty()) Mails::send(practice, leader, "帮派奖励分配", "上届帮战的奖励尚未分配，现交由帮主。", rewards);
        }
}

// Its members get theirs by mail, the guild's own is for the leader to give.
void reward(Practice& practice, const War& now) {
    auto& kept = practice.state<msg::KeptGuildWar>();
    // Has to run before Clear, which wipes the allotments it reads.
    endAllotments(practice);
    kept.Clear();
    // Counts only the guilds found on this server. If they come 3rd and 7th in the war, they are
    // 1st and 2nd here.
    int ownPlace = 0;
    std::set<int64_t> paid;  // who has changed the guild between the rounds is paid once, too
    for (int place = 0; const msg::KeptWarGuild& one : now.line()) {
        ++place;
        *kept.add_order() = one;
        if (!Guilds::find(practice, one.gid())) continue;
        (*kept.mutable_of_war())[one.gid()].set_seq(place);
        (*kept.mutable_of_server())[one.gid()].set_seq(++ownPlace);
        // Collects the players who fought for this guild in either round. It goes by the side they
        // fought on, not by the guild they are in now, and the set holds each only once.
        std::set<int64_t> fought;
        for (const Battle& battle : now.all())
            for (const Fighter& fighter : battle.fighters())
                if (!battle.is_past() && !isSomebody(fighter.rid()) && isSame(guild(battle, fighter.side()), one.gid()))
                    fought.insert(fighter.rid());
        for (const int64_t rid : fought)
            if (const auto* role = practice.stateOf<msg::s10208>(rid); role && paid.insert(rid).second)
                Mails::send(practice, rid, "跨服帮战奖励", fmt::format("您的帮派在跨服帮战中名列第{}，这是您的战功奖励。", place),
                    Reward::list(rewardOf(*role, 1, place)["member_rw"]));
    }
    // The line is in its final order by now, so its first place is the winner of the highest
    // league.
    KingPalace::won(practice, now.line(0));
}

msg::s11757 allotment(Player& player, int kind) {
    auto& kept = player.practice().state<msg::KeptGuildWar>();
    const auto& all = kind ? kept.of_war() : kept.of_server();
    const auto own = all.find(guildOf(player));
    msg::s11757 told;
    told.set_is_kf(kind);
    // The seq stays 0 if the guild had no place or there is no reward for this player's level.
    // c11758 reads that 0 as nothing to give.
    if (own == all.end() || guildReward(RoleRecord::of(player).all, kind, own->second.seq()).empty()) return told;
    told.set_seq(own->second.seq());
    told.set_allot_status(own->second.is_given());
    return told;
}

bool takesPart(Player& player) {
    const int phase = phaseNow(player.practice());
    // From the pairing until the end of the second fight, Drawn to Fight2.
    return placeOfGuild(player.practice(), guildOf(player)) >= 0 && phase > Qualified && phase < Over2 &&
        RoleRecord::of(player).base().lev() >= leastLev();
}

void tellServer(Player& player) {
    msg::s11750 told;
    told.set_can_kf(phaseNow(player.practice()) != None);
    player.send(told);
}

// What the client was told last.
struct Told {
    // Starts as None, so a player who logs in during a war gets the news at the next step.
    int phase = None;
    std::optional<bool> takesPart, mayEnter;  // nothing yet over this connection
};
void tellNews(Player& player) {
    Practice& practice = player.practice();
    // Compares the present state with what this player was told last, so that running each second
    // sends only changes.
    Told& told = player.state<Told>();
    const int phase = phaseNow(practice), former = std::exchange(told.phase, phase);
    // Only the step from no war to a war, or back, changes what tellServer says.
    if ((former == None) != (phase == None)) tellServer(player);
    if (former != phase && phase != None) {
        const msg::s11751 now = leagues(practice);
        msg::s11752 pushed;
        // Both messages have the same fields, so the content is carried over through its bytes.
        pushed.ParseFromString(now.SerializeAsString());
        player.send(pushed);
    }
    // exchange hands back the former value, while the right side is read after the new one is
    // stored. An empty optional differs from both answers, so the first comparison always sends.
    if (std::exchange(told.takesPart, takesPart(player)) != told.takesPart) player.reply<msg::s11759>(*told.takesPart);
    if (std::exchange(told.mayEnter, refusal(player).empty()) != told.mayEnter) player.reply<msg::s11760>(*told.mayEnter);
}

// As far as that phase leads, or to its end.
void settleUntil(Practice& practice, int phase) {
    War& now = war(practice);
    // Not tied to one exact phase: if phases were skipped, both rounds are settled in a single
    // call.
    if (phase >= Over && now.settled() == 0) settle(practice, now);
    // After the second round settled is 2, so the rewards go out once for each war.
    if (phase < Over2 || now.settled() != 1) return;
    settle(practice, now);
    reward(practice, now);
    for (Player* player : practice.players())
        for (const int kind : {0, 1}) player->send(allotment(*player, kind));
}

// What was cut short, by testers or while the server was down, ends as it stands. Where nobody has fought, it comes to nothing.
void endWar(Practice& practice) {
    War& now = war(practice);
    // A battle that is not past shows that a player had entered, and then the war is settled and
    // rewarded. If it was settled before, this changes nothing.
    if (std::ranges::any_of(now.all(), [](const Battle& one) { return !one.is_past(); })) settleUntil(practice, Over2);
    // Marked past only after settling, since settle finds battles by round and number among those
    // that are not past.
    for (Battle& battle : *now.mutable_all()) battle.set_is_past(true);
    // The same 0 that beginNow gives without a war, so step does not end it again.
    now.set_begin(0);
}

void beginWar(Practice& practice, int64_t time) {
    War& now = war(practice);
    now.set_begin(time);
    now.clear_line();
    for (const Contender& one : contenders(practice)) *now.add_line() = one.guild;
    now.set_settled(0);
    // Differs from any running phase, so the next step treats the first one as news.
    now.set_told(None);
}

void step(Practice& practice) {
    War& now = war(practice);
    const int phase = phaseNow(practice);
    // Another begin time means another war, or none. The old war is closed before the new line is
    // drawn, because settling needs the old line.
    if (const int64_t time = beginNow(practice); now.begin() != time) {
        endWar(practice);
        if (time) beginWar(practice, time);
    }
    // Comes before the fights and the news, so that the players are told of the line and the
    // results as they are after this phase.
    settleUntil(practice, phase);
    const bool isNews = now.told() != phase;
    now.set_told(phase);
    for (Battle& battle : *now.mutable_all()) {
        if (isFoughtNow(practice, battle)) fight(practice, battle);
        if (isNews && !battle.over()) Fields::tell(practice, battle.copy(), entryOf(practice, battle));
        // The fighters stay on the field for kShowsResult seconds after the end and are then sent
        // home.
        if (battle.over() && practice.time() >= battle.over() + Fields::kShowsResult)
            for (Player* player : Fields::playersIn(practice, battle.copy())) Fields::goHome(*player);
    }
    Fields::sweepUp(practice, *now.mutable_all(), [](const Battle& one) { return one.is_past(); });
    for (Player* player : practice.players()) tellNews(*player);
}

// Kept in the practice's state, so there is one chain of ticks however many players log in.
struct Ticks {
    bool areOn = false;
};
void tick(Practice& practice) {
    step(practice);
    // Each tick orders the next one. fight counts on this second, as its income and its chances
    // are per call.
    practice.after(1, [&practice] { tick(practice); });
}

}  // namespace

// --- For its neighbours

msg::KeptWarGuild GuildWar::known(const msg::KeptGuild& guild) {
    msg::KeptWarGuild one;
    one.set_gid(guild.info().gid());
    one.set_srv_id(guild.info().gsrv_id());
    one.set_name(guild.info().name());
    return one;
}

std::vector<msg::SceneRole> GuildWar::leaders(Practice& practice, bool ofAllServers) {
    const auto& order = practice.state<msg::KeptGuildWar>().order();
    std::vector<msg::KeptWarGuild> guilds(order.begin(), order.end());
    // Before the first war has ended there is no order, so the guilds that would take part now are
    // used.
    if (guilds.empty())
        for (const Contender& one : contenders(practice)) guilds.push_back(one.guild);
    const msg::KeptWarGuild& king = KingPalace::king(practice);
    // The king is taken out of the order and put in front, so that this guild is listed first and
    // only once.
    std::erase_if(guilds, [&](const msg::KeptWarGuild& guild) { return isSame(guild, king.gid()); });
    guilds.insert(guilds.begin(), king);
    std::vector<msg::SceneRole> leaders;
    for (const msg::KeptWarGuild& guild : guilds)
        if (ofAllServers || Guilds::find(practice, guild.gid())) leaders.push_back(leaderOf(practice, guild));
    return leaders;
}

void GuildWar::goTo(Practice& practice, int phase) {
    War& now = war(practice);
    // Going back, or repeating the present phase, means a new war; going forward continues the one
    // that is on.
    const bool isNew = phase <= phaseNow(practice) || phaseNow(practice) == None;
    if (isNew) endWar(practice);
    // phase has to be at least Drawn, because the index would be -1 for Qualified. The value is
    // the second at which that phase begins: 135 for Fight.
    beginActivity(practice, factionbattlesrv, kUntil[phase - 1]);
    // Takes over the changed begin time. Otherwise step would see another war, end this one and
    // draw new pairs.
    if (!isNew) now.set_begin(beginNow(practice));  // else there are new pairings
    step(practice);
}

// Seats count from 1. Without a place the -1 becomes 0, the same as outside Qualified.
int GuildWar::seatOf(Practice& practice, int64_t gid) { return phaseNow(practice) == Qualified ? placeOfGuild(practice, gid) + 1 : 0; }

// --- On the field

namespace {

bool isFought(Practice& practice, int copy) {
    const Battle* battle = battleOf(practice, copy);
    return battle && isFoughtNow(practice, *battle);
}
// Pays what the player is due without sending the result to the client.
void missed(Player& player, int copy) {
    if (Battle* battle = battleOf(player.practice(), copy)) tellResult(player, *battle, false);
}

std::optional<Cell> campOf(Player& player) {
    return battleOf(player) ? std::optional(campOfSide(RoleRecord::of(player).base().mode_ex_id())) : std::nullopt;
}

// To one of the two nearest crystals that the own side lacks.
Cell goalOf(Practice& practice, int copy, const msg::SceneRole& who, Cell from) {
    const Battle* battle = battleOf(practice, copy);
    std::vector<Cell> goals;
    // Where no battle is found, all crystals are possible goals.
    for (const Value& row : rules()["crystal_location"].items())
        if (!battle || ownerOf(*battle, row.at(0).toInt()) != who.mode_ex_id()) goals.push_back(cellOf(row, 1));
    std::ranges::sort(goals, {}, [from](Cell goal) { return MapPoint::getDistance(from, goal); });
    // The rid decides between the two, so a side does not run to one crystal in a crowd: an even
    // rid / 1000 takes the nearest, an odd one the second. With a single goal both get it, and
    // with none the fighter stays.
    return goals.empty() ? from : goals[static_cast<size_t>(who.rid() / 1000) % std::min<size_t>(goals.size(), 2)];
}

void slain(Practice& practice, int copy, const msg::SceneRole& by) {
    // Kills count only while the round is being fought, and only for somebody enlisted in this
    // battle.
    Battle* battle = isFought(practice, copy) ? battleOf(practice, copy) : nullptr;
    Fighter* fighter = battle ? Fields::fighterIn(*battle, by.rid()) : nullptr;
    if (!fighter) return;
    fighter->set_kills(fighter->kills() + 1);
    // As much as a crystal earns in a little over three seconds. It is not sent from here, since
    // fight sends the score each second.
    earn(*battle, fighter->side(), kForKill);
}

bool mayTake(Player& player, int thing) {
    const Battle* battle = battleOf(player);
    // Things that are not crystals of this battle are not restricted by it.
    if (!battle || !battle->crystals().contains(thing)) return true;
    return isFoughtNow(player.practice(), *battle) && ownerOf(*battle, thing) != RoleRecord::of(player).base().mode_ex_id();
}

void taken(Player& player, int thing) {
    // Asks again whether the fight is on, since the round may have ended after mayTake said yes.
    if (Battle* battle = battleOf(player); battle && isFoughtNow(player.practice(), *battle))
        take(player.practice(), *battle, thing, player.role().rid());
}

// Only the initialiser matters: it registers these functions before the server runs, and through
// them the field calls into the war.
[[maybe_unused]] const bool isField = Fields::add({.maps = {Fields::kWar},
    .isKnown = Fields::isOpen<War>,
    .camp = GameConfig::ModeEx::factionbattlesrv,
    .isFought = isFought,
    .goalOf = goalOf,
    .campOf = campOf,
    .slain = slain,
    .mayTake = mayTake,
    .taken = taken,
    .fill = fill,
    .missed = missed});

}  // namespace

// --- Requests

PRACTICE(c11750) { tellServer(player); }
PRACTICE(c11751) { player.send(leagues(player.practice())); }
PRACTICE(c11759) { player.reply<msg::s11759>(takesPart(player)); }
PRACTICE(c11760) { player.reply<msg::s11760>(refusal(player).empty()); }

// The client has no words for a refusal of its own here.
PRACTICE(c11753) {
    const Battle* former = battleOf(player);
    // A player who is still in a battle that goes on is ignored. Once it is over, the way to the
    // next round is open without going home first.
    if (former && !former->over()) return;
    if (const std::string why = refusal(player); !why.empty()) return player.say(why);
    if (!Teams::of(player).empty()) Teams::leave(player);
    Battle& battle = join(player);
    // The battle was found by the player's own guild, so whoever is not of side 1 is of side 2.
    const int side = isSame(guild(battle, 1), guildOf(player)) ? 1 : 2;
    // Enlisted before going there, so that the entry sent on arrival already counts the player.
    Fields::enlist(battle, player.role(), side);
    Fields::go(player, Fields::kWar, battle.copy(), campOfSide(side), side);
}

PRACTICE(c11754) {
    if (placeOf(player).map != Fields::kWar) return;  // it was tapped twice
    player.send(msg::s11754());
    Fields::goHome(player);
}

PRACTICE(c11757) { player.send(allotment(player, request.is_kf())); }

PRACTICE(c11758) {
    Practice& practice = player.practice();
    // Made 0 or 1, as it chooses between the two kept maps and goes back in the answer.
    const int kind = request.is_kf() != 0;
    const msg::s11757 due = allotment(player, kind);
    msg::KeptGuild* guild = Guilds::of(player);
    msg::s11758 answer;
    answer.set_is_kf(kind);
    // True only if there is a reward that was not given yet, the player is the leader, and the
    // receiver is a member of the same guild.
    answer.set_code(due.seq() && !due.allot_status() && RoleRecord::of(player).base().guild_position() == kLeader && guild &&
        Guilds::member(*guild, request.rid()));
    if (answer.code()) {
        // Marked as given before the mail is sent, so a repeated request finds nothing left. The
        // reward goes by the leader's level, not the receiver's.
        auto& kept = practice.state<msg::KeptGuildWar>();
        (*(kind ? kept.mutable_of_war() : kept.mutable_of_server()))[guild->info().gid()].set_is_given(true);
        Mails::send(practice, request.rid(), "帮派奖励分配", "帮主将帮战奖励分配给了您。",
            guildReward(RoleRecord::of(player).all, kind, due.seq()));
    } else player.send(due);  // the answer to the first request may have got lost
    player.send(answer);
}

PRACTICE_AFTER(c10200) {
    // A new connection has been told nothing, so all of the news is due again.
    player.state<Told>() = {};
    // The first login starts the clock, and exchange keeps later ones from starting a second.
    if (!std::exchange(player.practice().state<Ticks>().areOn, true)) tick(player.practice());
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    Battle* battle = battleOf(player);
    if (!battle) return;
    player.send(entryOf(player.practice(), *battle));
    // For who was away when the battle ended. is_told keeps others from being paid again.
    if (battle->over()) tellResult(player, *battle);
}
