/*
 * Keeps one list of fields, each with its maps and with callbacks that it may leave out, and
 * passes the game's questions and events on to them. What concerns a map goes to the one field
 * that has it, and other maps get a blank field and with it a default answer. What concerns just a
 * copy goes to all fields, so their callbacks must know their own copies. go notes the way back,
 * sets the side and enters; goHome takes that back, and the two hooks at the end do so for roles
 * that left in another way.
 */
#include "practice/GuildFields.h"

#include "factionbattle.pb.h"
#include "practice/Bosses.h"
#include "practice/Guilds.h"
#include "practice/RoleRecord.h"

using Player = Practice::Player;

namespace {

// newCopy counts up before it answers, so the first copy is 1'000'001.
constexpr int kFirstCopy = 1'000'000;

struct Copies { int last = kFirstCopy; };
struct Told { std::map<int, bool> all; };                    // by activity

std::vector<GuildFields::Field>& fields() {
    // Made at the first call, so that add already works while the static variables of other
    // sources are being initialised, in whatever order.
    static std::vector<GuildFields::Field> all;
    return all;
}

// The blank field has no maps and no callbacks, so callers need not test for null. A reference
// into the list must not be kept across an add, which may move the fields.
const GuildFields::Field& fieldOn(int map) {
    static const GuildFields::Field kNone;
    const auto found = std::ranges::find_if(fields(), [map](const auto& field) { return std::ranges::count(field.maps, map); });
    return found == fields().end() ? kNone : *found;
}

}  // namespace

// Returns true so that a static variable can be initialised with the call.
bool GuildFields::add(const Field& field) { return fields().push_back(field), true; }

// Having no maps is the mark of the blank field, so a real one needs at least one map to be found.
bool GuildFields::isOne(int map) { return !fieldOn(map).maps.empty(); }
bool GuildFields::hasSides(int map) { return fieldOn(map).camp; }
bool GuildFields::isFought(Practice& practice, int copy) {
    return std::ranges::any_of(fields(), [&](const Field& field) { return field.isFought && field.isFought(practice, copy); });
}
void GuildFields::slain(Practice& practice, int copy, const msg::SceneRole& by) {
    for (const Field& field : fields())
        if (field.slain) field.slain(practice, copy, by);
}
void GuildFields::struck(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage) {
    for (const Field& field : fields())
        if (field.struck) field.struck(practice, copy, by, damage);
}
Cell GuildFields::goalOf(Practice& practice, int map, int copy, const msg::SceneRole& who, Cell from) {
    const Field& field = fieldOn(map);
    // Without a callback the answer is the cell it came from, so the figure stays there.
    return field.goalOf ? field.goalOf(practice, copy, who, from) : from;
}
std::optional<Cell> GuildFields::campOf(Player& player) {
    const Field& field = fieldOn(placeOf(player).map);
    return field.campOf ? field.campOf(player) : std::nullopt;
}
std::optional<int64_t> GuildFields::blow(Practice& practice, int map, const msg::SceneRole& by, const msg::SceneRole& foe, bool isPlayer) {
    const Field& field = fieldOn(map);
    // Nothing means that the field has no say in the blow, which differs from a blow of 0.
    return field.blow ? std::optional(field.blow(practice, by, foe, isPlayer)) : std::nullopt;
}
bool GuildFields::mayTake(Player& player, int thing) {
    const Field& field = fieldOn(placeOf(player).map);
    // A field without this callback permits the taking, as does any map that is no field.
    return !field.mayTake || field.mayTake(player, thing);
}
void GuildFields::taken(Player& player, int thing) {
    if (const Field& field = fieldOn(placeOf(player).map); field.taken) field.taken(player, thing);
}

int GuildFields::newCopy(Practice& practice) { return ++practice.state<Copies>().last; }

void GuildFields::takeSide(Player& player, int camp, int side) {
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

void GuildFields::go(Player& player, int map, int copy, Cell cell, int side) {
    // Must come before Land::enter, after which the role already stands in the field and its way
    // back could not be read from its place.
    keepPlace(player.state<msg::KeptGuildFields>(), Bosses::wayBack(player));
    // Side 0 means no side, and then the camp must be 0 as well.
    takeSide(player, side ? fieldOn(map).camp : 0, side);
    Land::enter(player, map, &cell, copy);
}

void GuildFields::goHome(Player& player) {
    const auto& kept = player.state<msg::KeptGuildFields>();
    RoleRecord::of(player).wake();
    takeSide(player, 0, 0);
    const Cell cell{kept.x(), kept.y()};
    // If the kept place cannot be entered, the role goes to map 0 without a given cell.
    if (!Land::enter(player, kept.map(), &cell)) Land::enter(player, 0);
}

bool GuildFields::isNews(Player& player, int activity, bool isOpen) {
    // try_emplace stores the value only where none is yet, so the first call for an activity is no
    // news. After that false, true, true answers no, yes, no.
    const auto told = player.state<Told>().all.try_emplace(activity, isOpen).first;
    return std::exchange(told->second, isOpen) != isOpen;
}

std::vector<Player*> GuildFields::playersIn(Practice& practice, int copy) {
    std::vector<Player*> players = practice.players();
    std::erase_if(players, [copy](Player* player) { return placeOf(*player).copy != copy; });
    return players;
}

void GuildFields::tell(Practice& practice, int copy, const google::protobuf::Message& message) {
    for (Player* player : playersIn(practice, copy)) player->send(message);
}

msg::SceneRole GuildFields::fighter(Practice& practice, int64_t gid, int number, int lev) {
    constexpr int kNumbers = 9000;
    const msg::KeptGuild* guild = Guilds::find(practice, gid);
    // The guild's own person if the guild is found, else a stranger with a number from 9000 on.
    // Level and life are then overwritten for both; the gid is set even without a guild, with an
    // empty name.
    msg::SceneRole who = guild ? Guilds::fellow(practice, *guild, number) : somebody(kNumbers + number);
    const msg::s10203 nature = natureOf(lev);
    who.set_lev(lev);
    who.set_hp_max(nature.hp_max());
    who.set_hp(nature.hp_max());
    who.set_guild_id(gid);
    who.set_guild_name(guild ? guild->info().name() : "");
    return who;
}

Cell GuildFields::placeIn(const Land& land, Cell camp, int number) {
    // Four to a row, 3 cells apart, with rows 4 apart: number 0 stands at (-4, -3) from the camp,
    // number 5 at (-1, +1). A closed cell is exchanged for an open one near the camp.
    const Cell place{camp.x + 3 * (number % 4) - 4, camp.y + 4 * (number / 4) - 3};
    return land.isOpen(place) ? place : land.openNear(camp, 2);
}

// Whose match is no more, after the server was started anew or while the role was away, wakes up at home.
PRACTICE_AFTER(c10200) {
    Place& place = placeOf(player);
    const GuildFields::Field& field = fieldOn(place.map);
    // isKnown is called without a test, so each field that has maps must bring it.
    if (field.maps.empty() || field.isKnown(player.practice(), place.copy)) return;
    RoleRecord::of(player).wake();
    const auto& kept = player.state<msg::KeptGuildFields>();
    place = {kept.map(), {kept.x(), kept.y()}};
    RoleRecord::of(player).wake();
    GuildFields::takeSide(player, 0, 0);
}

// Whoever has got out of the field, by whichever way, fights for no side. Who comes back dead has its figure only now.
PRACTICE_AFTER(c10302) {
    const int map = placeOf(player).map, camp = RoleRecord::of(player).base().mode_ex_type();
    if (GuildFields::isOne(map) && RoleRecord::of(player).isDead()) RoleRecord::of(player).tellDeath();
    // Takes away only a camp that belongs to one of the fields and is not that of the map the role
    // is on now; a camp from elsewhere in the game is left alone.
    if (camp && camp != fieldOn(map).camp && std::ranges::count(fields(), camp, &GuildFields::Field::camp)) GuildFields::takeSide(player, 0, 0);
}
