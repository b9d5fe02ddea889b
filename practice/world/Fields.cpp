/*
 * Keeps the list of registered fields and hands questions about a map or a copy to their
 * functions. A question that names a map goes to the first field that lists it; news of blows and
 * deaths goes to all fields, which must tell their own copies from others. go and goHome bring a
 * player in and out and set its side on the way. Which copy each role is in stays in KeptFields,
 * so that after a login the player is put back into its match, or at home if the match is no
 * longer known.
 */
#include "practice/world/Fields.h"

#include <set>

#include "factionbattle.pb.h"
#include "practice/RoleRecord.h"
#include "practice/guild/Guilds.h"
#include "practice/world/Bosses.h"

using Player = Practice::Player;

namespace {

// newCopy counts up from here, so the first copy is 1'000'001.
constexpr int kFirstCopy = 1'000'000;

// Those that have their people since the server's start.
struct Filled {
    // A copy stands in here once its people were asked for, or when newCopy has just made it.
    std::set<int> copies;
};
// By activity.
struct Told {
    std::map<int, bool> all;
};

// Features register while the statics of their own files are set up, in no certain order, so the
// list has to be made on first use.
std::vector<Fields::Field>& fields() {
    static std::vector<Fields::Field> all;
    return all;
}

// A map of no field gets an empty one: callers need only look whether a function is set, and isOne
// whether there are maps.
const Fields::Field& fieldOn(int map) {
    static const Fields::Field kNone;
    const auto found = std::ranges::find_if(fields(), [map](const auto& field) { return std::ranges::count(field.maps, map); });
    return found == fields().end() ? kNone : *found;
}

}  // namespace

// The true serves only to initialise a constant, as a feature needs some expression to register
// with.
bool Fields::add(const Field& field) { return fields().push_back(field), true; }

bool Fields::isOne(int map) { return !fieldOn(map).maps.empty(); }
bool Fields::hasSides(int map) { return fieldOn(map).camp; }
bool Fields::isFought(Practice& practice, int copy) {
    return std::ranges::any_of(fields(), [&](const Field& field) { return field.isFought && field.isFought(practice, copy); });
}
void Fields::slain(Practice& practice, int copy, const msg::SceneRole& by) {
    for (const Field& field : fields())
        if (field.slain) field.slain(practice, copy, by);
}
void Fields::struck(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage) {
    for (const Field& field : fields())
        if (field.struck) field.struck(practice, copy, by, damage);
}
Cell Fields::goalOf(Practice& practice, int map, int copy, const msg::SceneRole& who, Cell from) {
    const Field& field = fieldOn(map);
    return field.goalOf ? field.goalOf(practice, copy, who, from) : from;
}
std::optional<Cell> Fields::campOf(Player& player) {
    const Field& field = fieldOn(placeOf(player).map);
    return field.campOf ? field.campOf(player) : std::nullopt;
}
std::optional<int64_t> Fields::blow(Practice& practice, int map, const msg::SceneRole& by, const msg::SceneRole& foe, bool isPlayer) {
    const Field& field = fieldOn(map);
    return field.blow ? field.blow(practice, by, foe, isPlayer) : std::nullopt;
}
bool Fields::mayTake(Player& player, int thing) {
    const Field& field = fieldOn(placeOf(player).map);
    return !field.mayTake || field.mayTake(player, thing);
}
void Fields::taken(Player& player, int thing) {
    if (const Field& field = fieldOn(placeOf(player).map); field.taken) field.taken(player, thing);
}

// After a restart of the server its people are missing.
static void fill(Player& player, int map, int copy) {
    const Fields::Field& field = fieldOn(map);
    // insert tells whether the copy is new to the set, so the people are put there once, however
    // many players come.
    if (field.fill && player.practice().state<Filled>().copies.insert(copy).second) field.fill(player, copy);
}

// As the new copy counts as filled at once, fill later leaves it alone.
int Fields::newCopy(Practice& practice) {
    auto& kept = practice.state<msg::KeptFields>();
    kept.set_last(std::max(kept.last(), kFirstCopy) + 1);
    practice.state<Filled>().copies.insert(kept.last());
    return kept.last();
}

void Fields::note(Player& player, int map, int copy) {
    auto& roles = *player.practice().state<msg::KeptFields>().mutable_roles();
    // Copies below 0 are noted on every map, others only on a field. Copy 0 and the runs of
    // dungeons delete the note, so Land::enter can call this for every move.
    if (copy < 0 || (copy && isOne(map))) roles[player.role().rid()] = copy;
    else roles.erase(player.role().rid());
}

bool Fields::isLeft(Practice& practice, int copy) {
    const auto& roles = practice.state<msg::KeptFields>().roles();
    return std::none_of(roles.begin(), roles.end(), [copy](const auto& role) { return role.second == copy; });
}

void Fields::takeSide(Player& player, int camp, int side) {
    msg::s10201& base = RoleRecord::of(player).base();
    base.set_mode_ex_type(camp);
    base.set_mode_ex_id(side);
    msg::s10218 change;
    change.set_rid(player.role().rid());
    change.set_srv_id(player.role().srv_id());
    change.set_type(base.mode_ex_type());
    change.set_id(side);
    player.send(change);
}

void Fields::go(Player& player, int map, int copy, Cell cell, int side) {
    // Before Land::enter, which overwrites the place that the way back is taken from.
    keepPlace(player.state<msg::KeptGuildFields>(), Bosses::wayBack(player));
    takeSide(player, side ? fieldOn(map).camp : 0, side);
    fill(player, map, copy);
    Land::enter(player, map, &cell, copy);
}

void Fields::goHome(Player& player) {
    const auto& kept = player.state<msg::KeptGuildFields>();
    RoleRecord::of(player).wake();
    takeSide(player, 0, 0);
    const Cell cell{kept.x(), kept.y()};
    // If the kept map does not exist, map 0 lets Land::enter choose one by level.
    if (!Land::enter(player, kept.map(), &cell)) Land::enter(player, 0);
}

bool Fields::isNews(Player& player, int activity, bool isOpen) {
    // The first question only stores its answer and is no news. Asked with false, true, true, it
    // returns false, true, false.
    const auto told = player.state<Told>().all.try_emplace(activity, isOpen).first;
    return std::exchange(told->second, isOpen) != isOpen;
}

std::vector<Player*> Fields::playersIn(Practice& practice, int copy) {
    std::vector<Player*> players = practice.players();
    // Only the copy is compared, not the map: copy 0 would give the players of all shared maps.
    std::erase_if(players, [copy](Player* player) { return placeOf(*player).copy != copy; });
    return players;
}

void Fields::tell(Practice& practice, int copy, const google::protobuf::Message& message) {
    for (Player* player : playersIn(practice, copy)) player->send(message);
}

msg::SceneRole Fields::fighter(Practice& practice, int64_t gid, int number, int lev) {
    constexpr int kNumbers = 9000;
    const msg::KeptGuild* guild = Guilds::find(practice, gid);
    msg::SceneRole who = guild ? Guilds::fellow(practice, *guild, number) : somebody(kNumbers + number);
    const msg::s10203 nature = natureOf(lev);
    who.set_lev(lev);
    who.set_hp_max(nature.hp_max());
    who.set_hp(nature.hp_max());
    who.set_guild_id(gid);
    who.set_guild_name(guild ? guild->info().name() : "");
    return who;
}

Cell Fields::placeIn(const Land& land, Cell camp, int number) {
    // Rows of four, 3 cells apart, the rows 4 apart: number 0 stands at -4, -3 from the camp,
    // number 5 at -1, +1.
    const Cell place{camp.x + 3 * (number % 4) - 4, camp.y + 4 * (number / 4) - 3};
    return land.isOpen(place) ? place : land.openNear(camp, 2);
}

// After a restart of the server a match goes on where that was kept, and visitors are still in another server's capital. Whose match is
// over, or no more, wakes up at home.
PRACTICE_AFTER(c10200) {
    Practice& practice = player.practice();
    Place& place = placeOf(player);
    const Fields::Field& field = fieldOn(place.map);
    const auto& roles = practice.state<msg::KeptFields>().roles();
    if (const auto own = roles.find(player.role().rid()); own != roles.end()) place.copy = own->second;
    if (field.maps.empty()) return;
    // isKnown is called without a test, so every field with maps must set it.
    if (field.isKnown(practice, place.copy)) return fill(player, place.map, place.copy);
    // Told before the place is replaced, while player and copy still belong to the match that
    // ended.
    if (field.missed) field.missed(player, place.copy);
    RoleRecord::of(player).wake();
    const auto& kept = player.state<msg::KeptGuildFields>();
    place = {kept.map(), {kept.x(), kept.y()}};
    Fields::takeSide(player, 0, 0);
}

// Whoever has got out of the field, by whichever way, fights for no side. Who comes back dead has its figure only now.
PRACTICE_AFTER(c10302) {
    const int map = placeOf(player).map, camp = RoleRecord::of(player).base().mode_ex_type();
    if (Fields::isOne(map) && RoleRecord::of(player).isDead()) RoleRecord::of(player).tellDeath();
    // A mode that no registered field uses as its camp is left as it is.
    if (camp && camp != fieldOn(map).camp && std::ranges::count(fields(), camp, &Fields::Field::camp)) Fields::takeSide(player, 0, 0);
}
