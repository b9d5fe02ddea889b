// The fight of the three realms: who comes joins the smallest one, and all fight around the altar for score. At its goals there is a
// reward at once, and in the end one for the place.
#include "threepk.pb.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/CrossServer.h"
#include "practice/events/Daily.h"
#include "practice/items/Runes.h"
#include "practice/social/Mails.h"
#include "practice/social/Teams.h"
#include "practice/world/Fields.h"

using Player = Practice::Player;

namespace {

// Fighters of the server's own get the ids 52000 to 52023, since fill counts kSides * kPeople = 24
// upwards from kFirstPerson. Realms are numbered from 1, so the camp of a realm is kCamps[realm -
// 1].
constexpr int kSides = 3, kPeople = 8, kFirstPerson = 52'000;  // kPeople: the server's own, of each realm
constexpr Cell kCamps[kSides] = {{63, 68}, {28, 24}, {98, 24}};
constexpr int kScoreOfKill = 100, kShown = 50;
constexpr int64_t kShowsResult = 20;  // seconds until all are sent home

using Field = msg::KeptRealms;
// The bytes of the two messages last sent to this player. tell compares against them, so an
// unchanged state costs no message.
struct Told {
    std::string realms, own;
};

Field* fieldOf(Practice& practice, int copy) { return Fields::find<msg::KeptRealmFights>(practice, copy); }
Field* fieldOf(Player& player) {
    return placeOf(player).map == Fields::kRealms ? fieldOf(player.practice(), placeOf(player).copy) : nullptr;
}

// Ranks start at 1 and differ even between equal scores. The sort is stable, so who draws level
// stays behind those who had that score before. Entries change places here: a pointer to a fighter
// taken earlier may point to somebody else afterwards.
void sort(Field& field) {
    auto& fighters = *field.mutable_fighters();
    std::ranges::stable_sort(fighters, std::greater(), &msg::RealmFighter::score);
    for (int i = 0; i < fighters.size(); ++i) fighters[i].set_rank_num(i + 1);
}

void add(Field& field, const msg::SceneRole& who, int realm) {
    msg::RealmFighter& one = *field.add_fighters();
    one.set_rid(who.rid());
    one.set_srv_id(who.srv_id());
    one.set_name(who.name());
    one.set_realm(realm);
    sort(field);
}

// Its own time, not that of another day's fight.
bool isOn(Practice& practice, const Field& field) {
    return isRunning(practice, kRealmsActivity) && beginOf(practice, kRealmsActivity) == field.begin();
}

// People who are a match for the one who comes first.
void fill(Player& player, int copy) {
    // Called by openField for a new field and handed to Fields as well, so it must bear being run
    // again: who is on the list already keeps his entry and score, and just joins the land. The
    // field and its land must both exist under this copy beforehand.
    Practice& practice = player.practice();
    Field& field = *fieldOf(practice, copy);
    Land& land = *Land::find(practice, Fields::kRealms, copy);
    const RoleRecord& role = RoleRecord::of(player);
    for (int i = 0; i < kSides * kPeople; ++i) {
        msg::SceneRole who = somebodyElsewhere(kFirstPerson + i);
        // The realms take turns: i = 4 gives realm 4 % 3 + 1 = 2 and place number 4 / 3 = 1 in its
        // camp.
        const int realm = i % kSides + 1;
        who.set_lev(role.all.base().lev());
        // Health is a random share of the first comer's: with 10000 and a draw of 80 it is 8000.
        who.set_hp_max(role.all.info().hp_max() * practice.random(60, 160) / 100);
        who.set_hp(who.hp_max());
        who.set_mode_ex_type(GameConfig::ModeEx::threepk);
        // blow finds the score of a fighter's realm by this id, so it must be the same number as
        // in his entry.
        who.set_mode_ex_id(realm);
        if (!Fields::fighterIn(field, who.rid())) add(field, who, realm);
        land.join(who, Fields::placeIn(land, kCamps[realm - 1], i / kSides));
    }
}

// The one that runs, or a new one.
int openField(Player& player) {
    // Call it while the activity runs, as refusal makes sure; a field opened at another time would
    // be ended at the next step of goOn.
    Practice& practice = player.practice();
    auto& fights = practice.state<msg::KeptRealmFights>();
    const int64_t begin = beginOf(practice, kRealmsActivity);
    for (const Field& field : fights.all())
        if (field.begin() == begin && !field.over()) return field.copy();
    Field& field = *fights.add_all();
    // Copy and begin must be set before fill, which finds the field again by its copy.
    field.set_copy(Fields::newCopy(practice));
    field.set_begin(begin);
    fill(player, field.copy());
    return field.copy();
}

int smallestRealm(const Field& field) {
    // The server's own people count too. With equal sizes the lowest number wins: sizes 8, 8, 8
    // give realm 1, then 9, 8, 8 give realm 2.
    const auto size = [&](int realm) { return std::ranges::count(field.fighters(), realm, &msg::RealmFighter::realm); };
    return std::ranges::min({1, 2, 3}, {}, size);
}

// An empty answer means that he may come in; otherwise it is the text to show him.
std::string refusal(Player& player) {
    const int lev = GetConfig("activityHelp")["helper"][int{Daily::Realms}]["lev"].toInt();
    if (RoleRecord::of(player).base().lev() < lev) return fmt::format("等级达到{}级方可参加三界斗法", lev);
    if (!isRunning(player.practice(), kRealmsActivity)) return "三界斗法尚未开启";
    // Any copy but 0 keeps him out, negative ones included, and those are the visits to other
    // servers in worldserver.cpp.
    return placeOf(player).copy || Fields::isOne(placeOf(player).map) || RoleRecord::of(player).isDead() ? "当前状态无法参加三界斗法" : "";
}

// Experience goes with the level, as the client shows it.
int64_t expOf(int lev, const Value& row) { return int64_t{lev} * lev * row["assets"].at(0).at(1).toInt64(); }

// Pays the goals above the old score and up to the new one. Going from 400 to 500 pays a row at
// 500 but not one at 400, which was paid on the way there. As scores just rise, no goal is paid
// twice in a fight.
void reward(Player& player, int64_t before, int64_t now) {
    RoleRecord& role = RoleRecord::of(player);
    const int floor = runeTowerFloor(player);
    for (const Value& row : GetConfig("kfWorld")["score"].items()) {
        const int64_t score = row["score"].toInt64();
        if (floor < row["runeTowerMin"].toInt() || floor > row["runeTowerMax"].toInt() || score <= before || score > now) continue;
        role.gainAll(Reward::list(row["item"]));
        // At level 50, a row with the amount 3 gives 50 * 50 * 3 = 7500.
        role.addExp(expOf(role.base().lev(), row));
    }
}

msg::s12274 boardOf(Field& field, int64_t rid) {
    msg::s12274 board;
    // The list stops at kShown, but the player's own rank and score are added below even if he is
    // further down.
    for (int i = 0; i < std::min(field.fighters_size(), kShown); ++i) *board.add_list() = field.fighters(i);
    if (const msg::RealmFighter* own = Fields::fighterIn(field, rid))
        board.set_self_index(own->rank_num()), board.set_self_score(own->score());
    board.set_is_end(field.over() > 0);
    return board;
}

// Who has lost the connection gets what he has earned, too.
void finish(Practice& practice, Field& field) {
    // Set first, because boardOf reads it to tell the clients that this is the end, and because
    // goOn then won't finish the field a second time.
    field.set_over(practice.time());
    for (const msg::RealmFighter& one : field.fighters()) {
        // Whoever is skipped here still holds his rank, so a player behind two such fighters is
        // third and gets the reward for third place.
        if (isSomebody(one.rid()) || !one.score()) continue;
        const auto& bands = GetConfig("kfWorld")["rank"].items();
        // The first band that reaches far enough is taken, so the rows must be in rising order:
        // with limits 1, 3 and 10, rank 2 falls into the second.
        const auto band = std::ranges::find_if(bands, [&](const Value& row) { return one.rank_num() <= row["max"].toInt(); });
        const auto who = knownPerson(practice, one.rid());
        if (band == bands.end() || !who) continue;
        std::vector<Reward> rewards = Reward::list((*band)["item"]);
        // Experience travels in the mail as one more reward, placed before the items, since the
        // winner may not be here to receive it directly.
        rewards.insert(rewards.begin(), {.bid = GameConfig::MoneyCodeMap(1).itemBid, .num = expOf(who->lev(), *band)});
        Mails::send(practice, one.rid(), "三界斗法排名奖励", fmt::format("您在三界斗法中名列第{}名，奖励请查收！", one.rank_num()), rewards);
    }
    for (Player* player : Fields::playersIn(practice, field.copy())) player->send(boardOf(field, player->role().rid()));
}

void tell(Player& player, const Field& field) {
    msg::s12273 realms;
    for (int realm = 1; realm <= kSides; ++realm) {
        msg::Realm& one = *realms.add_list();
        one.set_realm(realm);
        for (const msg::RealmFighter& fighter : field.fighters())
            if (fighter.realm() == realm) one.set_num(one.num() + 1), one.set_score(one.score() + fighter.score());
    }
    msg::s12275 own;
    const auto found = std::ranges::find(field.fighters(), player.role().rid(), &msg::RealmFighter::rid);
    if (found != field.fighters().end()) own.set_self_score(found->score()), own.set_self_index(found->rank_num());
    Told& told = player.state<Told>();
    // exchange stores the new bytes and returns the old ones, while the right side refers to the
    // stored string. So this compares what was sent last with what is true now.
    if (std::exchange(told.realms, realms.SerializeAsString()) != told.realms) player.send(realms);
    if (std::exchange(told.own, own.SerializeAsString()) != told.own) player.send(own);
}

void goOn(Practice& practice, Field& field) {
    const int64_t now = practice.time();
    // The timer of each player comes by here, so the time of the last step is kept and further
    // calls in the same second do nothing.
    if (field.stepped() == now) return;
    field.set_stepped(now);
    if (!field.over() && !isOn(practice, field)) finish(practice, field);
    // A field over at 1000 sends its people home from 1020 on, and goes on doing so at later steps
    // for whoever is still inside.
    if (field.over() && now >= field.over() + kShowsResult)
        for (Player* player : Fields::playersIn(practice, field.copy())) Fields::goHome(*player);
}

// Who comes back after the end has nothing more to see there.
bool isKnown(Practice& practice, int copy) {
    const Field* field = fieldOf(practice, copy);
    return field && !field->over() && isOn(practice, *field);
}

bool isFought(Practice& practice, int copy) {
    const Field* field = fieldOf(practice, copy);
    return field && !field->over();
}

std::optional<Cell> campOf(Player& player) {
    Field* field = fieldOf(player);
    const msg::RealmFighter* own = field ? Fields::fighterIn(*field, player.role().rid()) : nullptr;
    return own ? std::optional(kCamps[own->realm() - 1]) : std::nullopt;
}

// Whose realm is behind hits harder, and the first one's people less so, or that would soon win everything. Players are struck as
// everywhere.
std::optional<int64_t> blow(Practice& practice, const msg::SceneRole& by, const msg::SceneRole& foe, bool isPlayer) {
    // It also keeps every realm's sum above zero, so that the division below works from the first
    // blow on. That holds for the ids 1 to 3, which are the ones fill gives out.
    constexpr double kLead = 1500;  // less makes little difference
    const auto& fights = practice.state<msg::KeptRealmFights>().all();
    // No copy comes with the call, so the first field that isn't over is taken. An empty answer
    // leaves the blow to the usual rules.
    const auto field = std::ranges::find(fights, 0, &Field::over);
    if (isPlayer || field == fights.end()) return {};
    std::map<int, double> scores{{1, kLead}, {2, kLead}, {3, kLead}};
    for (const msg::RealmFighter& one : field->fighters()) scores[one.realm()] += static_cast<double>(one.score());
    // With sums of 1500 against 3000, the weaker side has odds of 3000 * 3000 / 1500² = 4, the
    // stronger one 1500 * 3000 / 3000² = 0.5. Equal sums give 1.
    const double own = scores[by.mode_ex_id()], first = std::ranges::max(scores | std::views::values),
                 odds = scores[foe.mode_ex_id()] * first / (own * own);
    // The odds count squared. For 10000 health and a draw of 10 the plain blow is 1000; odds of 4
    // make it 16000, odds of 0.5 make it 250.
    return std::llround(static_cast<double>(foe.hp_max() * practice.random(8, 20) / 100) * odds * odds);
}

void slain(Practice& practice, int copy, const msg::SceneRole& by) {
    Field* field = fieldOf(practice, copy);
    msg::RealmFighter* winner = field && !field->over() ? Fields::fighterIn(*field, by.rid()) : nullptr;
    if (!winner) return;
    // Kept apart because sort moves the entries, after which winner may be another fighter.
    const int64_t before = winner->score();
    winner->set_kill_num(winner->kill_num() + 1);
    winner->set_score(before + kScoreOfKill);
    sort(*field);
    if (Player* player = practice.player(by.rid())) reward(*player, before, before + kScoreOfKill);
}

// The variable exists so that the call runs at program start; from then on Fields calls the
// functions above.
[[maybe_unused]] const bool isField = Fields::add({.maps = {Fields::kRealms},
    .isKnown = isKnown,
    .camp = GameConfig::ModeEx::threepk,
    .isFought = isFought,
    .goalOf =
        [](auto&&...) {
            // Close to the middle of the three camps, whose mean is 63 and about 38.7.
            return Cell{63, 40};
        },
    .campOf = campOf,
    .blow = blow,
    .slain = slain,
    .fill = fill});

}  // namespace

PRACTICE(c12272) {
    if (request.type()) {
        if (fieldOf(player)) Fields::goHome(player);
        return;
    }
    if (fieldOf(player)) return;  // it was tapped twice
    if (const std::string why = refusal(player); !why.empty()) return player.say(why);
    const int copy = openField(player);
    Field& field = *fieldOf(player.practice(), copy);
    // Who left and comes back finds his old entry, and with it his realm and score. The realm is
    // looked up anew on the next line because add has sorted the list.
    if (!Fields::fighterIn(field, player.role().rid())) add(field, seenAs(player), smallestRealm(field));
    const int realm = Fields::fighterIn(field, player.role().rid())->realm();
    if (!Teams::of(player).empty()) Teams::leave(player);  // his friends may fight for another realm
    RoleRecord::of(player).setHp(RoleRecord::of(player).all.info().hp_max());
    Fields::go(player, Fields::kRealms, copy, kCamps[realm - 1], realm);
    Daily::done(player, Daily::Realms);
}

PRACTICE(c12274) {
    if (Field* field = fieldOf(player)) player.send(boardOf(*field, player.role().rid()));
}

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        Practice& practice = player.practice();
        auto& fields = *practice.state<msg::KeptRealmFights>().mutable_all();
        // Steps all fields, not just that of this player, so a fight also ends when nobody is left
        // inside. The player's own field is looked up after the sweep, which may have removed
        // some.
        for (Field& field : fields) goOn(practice, field);
        Fields::sweepUp(practice, fields, [](const Field& one) { return one.over() > 0; });
        if (const Field* field = fieldOf(player)) tell(player, *field);
    });
}

// The client has the map, and with it a new panel.
PRACTICE_AFTER(c10302) {
    // Forgetting what was sent makes tell send both messages again, even if nothing has changed.
    player.state<Told>() = {};
    if (const Field* field = fieldOf(player)) tell(player, *field);
}
