/*
 * Runs the maps of the practice server: who is on them, what the beasts there do, what lies on the
 * ground and what each client is told. There is one Land for each map and copy, made when somebody
 * first asks for it. step moves time on where there are visitors, and every half second look
 * compares what is near a player with what its client was already sent, and sends the difference.
 * hurt takes life from a beast and, when it dies, passes the news on to runs, tasks and events and
 * lets things drop.
 */
#include "practice/world/Land.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/contests/Contests.h"
#include "practice/contests/IceFire.h"
#include "practice/contests/WorldServer.h"
#include "practice/events/Festivals.h"
#include "practice/events/Welfare.h"
#include "practice/guild/Defence.h"
#include "practice/role/Boons.h"
#include "practice/social/Teams.h"
#include "practice/story/Tasks.h"
#include "practice/world/Bosses.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Fields.h"
#include "role.pb.h"

using namespace GameConfig;

namespace {

constexpr int kFirstMap = 99901, kCity = 10401, kCityFrom = 50;  // the level that its beasts ask for
constexpr double kStep = 0.2, kLook = 0.5;  // seconds
constexpr double kLongest = 2;  // a map that nobody was on does not make up for it
constexpr Cell kView{28, 20};  // half the cells that a role sees, a little more than its screen
constexpr int kMargin = 6;  // and how much farther somebody must go to be out of sight
constexpr size_t kMostSeen = 14, kComeAtOnce = 4;  // with its own figure, clients take up to 15 unless the player wants more

constexpr int kBeastSpeed = 100, kWander = 4, kBoss = 4, kBossWorth = 10;  // kBoss: a type of monsters
constexpr double kCorpse = 2;
constexpr int kCopperByLevel = 100;  // what a beast has on it
constexpr int kDropChance = 40;  // per cent, where somebody sees it
constexpr int kPieces = 125, kMaps = 5;  // per mille of the drops are equipment; kMaps: share the kinds of materials
constexpr int kDropReach = 16;
constexpr double kDropLies = 60;
constexpr int kDropsForGold = 60;  // of what could be sold, one thing isn't bound after so many for each gold of its price
constexpr int kRing = 16, kHunting = 7;  // the last type of equipment; a way to get things, as their tips tell
constexpr int kPlain = 2, kBest = 5;  // the best quality of equipment that beasts have, and of all things
constexpr int kLife = 1, kDefence = 6, kHits = 7, kEvasion = 8;  // codes of attributes

// The records of all maps that were visited.
struct Lands {
    // An entry can be empty, where find was asked for a map that does not exist.
    std::map<std::pair<int, int>, std::unique_ptr<Land>> all;  // by map and copy
    // Stands in for the map of a player whose own cannot be found, so that Land::of can return a
    // reference.
    std::unique_ptr<Land> nowhere;
    int boundDrops = 900;  // since one could be sold; the first comes early
};

// Materials that beasts have.
bool isMaterial(const Value& item) {
    const int bid = item["bid"].toInt();
    return item["type"].toInt() > kRing && !MoneyOfItem(bid) &&
        std::ranges::count(GetConfig("itemGet")["itemGetways"][bid]["wayIds"].items(), Value(kHunting));
}

// Of each type of equipment the newest for a level, and older ones only where they are of better quality.
std::vector<int> piecesFor(int lev) {
    struct Piece {
        int bid, type, quality, from;
    };
    std::vector<Piece> all;
    for (const auto& [id, row] : GetConfig("item").entries())
        if (const int type = row["type"].toInt(), quality = row["quality"].toInt(), from = row["condition"]["lv"].toInt();
            type <= kRing && quality <= kPlain && from <= lev)
            all.push_back({row["bid"].toInt(), type, quality, from});
    std::vector<int> pieces;
    // A piece goes only if a newer one of its type is at least as good. At level 20, a piece of
    // quality 1 from level 10 gives way to one from level 20, but one of quality 2 from level 10
    // stays.
    for (const Piece& piece : all)
        if (std::ranges::none_of(all, [&piece](const Piece& other) {
                return other.type == piece.type && other.from > piece.from && other.quality >= piece.quality;
            }))
            pieces.push_back(piece.bid);
    // In a fixed order, as findOf picks by position and the same number should give the same
    // piece.
    std::ranges::sort(pieces);
    return pieces;
}

// Each map has its own, the better ones more seldom.
std::vector<int> materialsOf(int map) {
    std::vector<int> all, materials;
    for (const auto& [id, row] : GetConfig("item").entries())
        if (isMaterial(row)) all.push_back(row["bid"].toInt());
    std::ranges::sort(all);
    // The position in the sorted list and the map's number decide: map 10401 gives 104 + 10401 =
    // 10505, so it has materials 0, 5, 10 and so on, and map 10402 has 4, 9, 14.
    for (size_t i = 0; i < all.size(); ++i)
        if ((static_cast<int>(i) + map / 100 + map) % kMaps == 0)
            materials.insert(materials.end(), static_cast<size_t>(kBest + 1 - ItemConfig::infoOf(all[i]).quality), all[i]);
    return materials;
}

// A rectangle like the screen, not a circle: 28 cells to each side and 20 up and down, the margin
// added to both.
bool isNear(Cell a, Cell b, int margin = 0) { return std::abs(a.x - b.x) <= kView.x + margin && std::abs(a.y - b.y) <= kView.y + margin; }

// Goes by the monster's type alone, while isBoss of a beast is what Bosses says for its map. The
// two need not agree.
bool isBossKind(int bid) {
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(bid);
    return row && row->type == kBoss;
}

// A blow takes about a twentieth of what a role of that level lives by nature, one of a field boss half as much again.
int64_t attackOf(int lev, bool isBoss) { return (50 + natureOf(lev).hp_max() / (20 + lev / 20)) * (isBoss ? 3 : 2) / 2; }

}  // namespace

// A dozen are worth a level in the beginning, later hundreds.
int64_t expOfBeast(int lev) { return expOfLevel(lev) / (10 + 2 * lev * lev / (lev + 50)); }

// Takes the place from the kept message when there is no map yet, and writes it back into that
// message at every call. Whoever changes the place through the reference has it kept only with the
// next call.
Place& placeOf(Practice::Player& player) {
    Place& place = player.state<Place>();
    auto& kept = player.state<msg::s10300>();
    if (!place.map) place = {kept.bid(), {kept.x(), kept.y()}, kept.bid() ? kept.dir() : place.dir};
    kept.set_bid(place.map);
    kept.set_x(place.cell.x);
    kept.set_y(place.cell.y);
    kept.set_dir(place.dir);
    return place;
}

// --- Maps, and who comes

Land::Land(Practice& practice, const MapData& map, int copy) : practice_(practice), map_(map), copy_(copy) {
    ways_.init(map_.grids, map_.width, map_.height);
    // Copies above 0 begin without the map's own beasts; theirs have to be summoned.
    if (copy <= 0)
        for (const MapPlace& at : map_.mons) addBeast(at);
    for (const auto* list : {&map_.npcs, &map_.elems, &map_.borns})
        for (const MapPlace& at : *list) places_.push_back({at.x, at.y});
    if (!places_.empty()) settle();
    lived_ = looked_ = practice.now();
}

void Land::addBeast(const MapPlace& at) {
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(at.bid);
    // Nothing is added for an unknown monster; summon relies on that to notice it.
    if (!row) return;
    Beast beast;
    beast.home = {at.x, at.y};
    beast.look.set_id(at.aId);
    beast.look.set_bid(at.bid);
    beast.look.set_dir(at.dir);
    beast.look.set_lev(row->lev);
    beast.look.set_mspd(kBeastSpeed);
    // Stays at 100 only where the row names no life.
    beast.look.set_hp_max(100);
    beast.isBoss = Bosses::isBoss(at.bid, mapId());
    beast.attack = attackOf(row->lev, beast.isBoss);
    for (const MonsterRow::Attr& attr : row->attr)
        if (attr.code == kLife) beast.look.set_hp_max(attr.value);
        else if (attr.code == kDefence) beast.defence = attr.value;
        else if (attr.code == kHits) beast.hits = attr.value;
        else if (attr.code == kEvasion) beast.evasion = attr.value;
    beasts_.push_back(std::move(beast));
    // Only now, as it fills up the life to hp_max and sets the beast on its home cell.
    comeBack(beasts_.back());
}

// Makes the map on the first request. An unknown one gives null and is looked up again the next
// time.
Land* Land::find(Practice& practice, int mapId, int copy) {
    auto& land = practice.state<Lands>().all[{mapId, copy}];
    const MapData* map = land ? nullptr : MapConfig::getMapGridDataById(mapId);
    if (map) land.reset(new Land(practice, *map, copy));
    return land.get();
}

Land& Land::of(Practice::Player& player) {
    if (Land* land = find(player.practice(), placeOf(player).map, placeOf(player).copy)) return *land;
    auto& nowhere = player.practice().state<Lands>().nowhere;
    if (!nowhere) nowhere.reset(new Land(player.practice(), {}));
    return *nowhere;
}

// Returns false for an unknown map, before anything about the player has changed. Map 0 means the
// first map below level 50, and the city from there on.
bool Land::enter(Practice::Player& player, int mapId, const Cell* cell, int copy) {
    if (!mapId) mapId = RoleRecord::of(player).base().lev() < kCityFrom ? kFirstMap : kCity;
    Land* land = find(player.practice(), mapId, copy);
    if (!land) return false;
    if (copy > 0 || Fields::isOne(mapId)) Contests::endSearch(player.practice(), player.role().rid());
    Place& place = placeOf(player);
    // Must come before the place changes: of(player) finds the old map by it, and the player would
    // otherwise stay a visitor there.
    std::erase_if(of(player).visitors_, [&](const Visitor& visitor) { return !visitor.player || visitor.player.get() == &player; });
    place.map = mapId;
    place.copy = copy;
    place.cell = cell ? *cell : land->bornCell();
    place.since = player.practice().now();
    // A map without visitors stands still, so its bosses may be behind what Bosses knows; they
    // catch up before the player sees them.
    land->followBosses();
    land->visitors_.push_back({&player});
    RoleRecord::of(player).sceneMode = land->map_.type;

    // Called for its side effect: it writes the new place into the s10300 that is sent below.
    placeOf(player);
    Fields::note(player, mapId, copy);
    player.send(player.state<msg::s10300>());
    return true;
}

// Destroys the copy on every map that has one of this number, so no reference to such a Land may
// be used afterwards.
void Land::close(Practice& practice, int copy) {
    std::erase_if(practice.state<Lands>().all, [copy](const auto& land) { return land.first.second == copy; });
}

bool Land::isFree() const {
    constexpr int kFree[] = {SceneMode::save, SceneMode::normal, SceneMode::newplayer, SceneMode::normalHangUp, SceneMode::normalboss};
    return !copy_ && std::ranges::count(kFree, map_.type) && !Bosses::isClosed(mapId());
}

bool Land::isSafe(Cell cell) const {
    // The grid lies row by row: on a map 200 wide, cell 5, 3 is entry 605. Cells that are not open
    // are sorted out before the grid is read.
    return isOpen(cell) && !map_.safeGrids.empty() && map_.safeGrids[static_cast<size_t>(cell.y * map_.width + cell.x)];
}

Cell Land::bornCell() const { return map_.borns.empty() ? Cell{map_.width / 2, map_.height / 2} : Cell{map_.borns[0].x, map_.borns[0].y}; }

Cell Land::reliveCell() const { return map_.relives.empty() ? bornCell() : Cell{map_.relives[0].x, map_.relives[0].y}; }

Cell Land::openNear(Cell cell, int reach) const {
    // Tries eight directions on each of four rings, from the nearest out: with a reach of 2, at 2,
    // 3, 4 and 5 steps. If no cell is open and reachable from the middle, the middle itself comes
    // back.
    for (int out = reach; out < reach + 4; ++out)
        for (int direction = 0; direction < 8; ++direction) {
            const Cell step = MapPoint::getDirPoint(direction), there{cell.x + step.x * out, cell.y + step.y * out};
            if (isOpen(there) && ways_.isReachable(there, cell)) return there;
        }
    return cell;
}

// --- What goes on

void Land::toRelivePoint(Practice::Player& player) {
    // Asked without the copy, since the points to revive at come from the map's data, which is the
    // same for all its copies.
    const Land* land = find(player.practice(), placeOf(player).map);
    if (!land) return;
    // A field's camp goes before the map's own point.
    placeOf(player).cell = Fields::campOf(player).value_or(land->reliveCell());
    placeOf(player).since = player.practice().now();
    msg::s10308 place;
    place.set_type(GameConfig::ObjectType::PLAYER);
    place.set_target_id(player.role().rid());
    place.set_target_srv_id(player.role().srv_id());
    place.set_x(placeOf(player).cell.x);
    place.set_y(placeOf(player).cell.y);
    place.set_dir(placeOf(player).dir);
    player.send(place);
}

void Land::step(Practice& practice) {
    for (auto& [id, land] : practice.state<Lands>().all) {
        if (!land) continue;
        std::erase_if(land->visitors_, [](const Visitor& visitor) { return !visitor.player; });
        const double elapsed = practice.now() - land->lived_;
        // A tick that comes a little early still counts: 0.18 seconds are enough.
        if (elapsed < kStep * 0.9) continue;
        // Also where nobody is, so that the time of an empty map does not pile up.
        land->lived_ = practice.now();
        if (!land->visitors_.empty()) land->live(std::min(elapsed, kLongest));
    }
}

void Land::live(double elapsed) {
    const double now = practice_.now();
    plans_ = 1;
    for (Walker& walker : people_)
        if (walker.isAlive()) walk(walker, elapsed);
        else if (now >= walker.back) walker.look.set_hp(walker.look.hp_max());
    followBosses();
    for (Beast& beast : beasts_)
        if (beast.isAlive() && now >= beast.next) wander(beast);
        else if (!beast.isAlive() && !beast.isBoss && !beast.isCalled && copy_ <= 0 && now >= beast.back) comeBack(beast);

    for (const MapPlace& at : map_.elems)
        if (const auto taken = taken_.find(at.aId); taken != taken_.end() && now >= taken->second) {
            taken_.erase(taken);
            msg::s10318 grown;
            *grown.add_elems() = seen(at);
            tell(grown);
        }
    std::erase_if(drops_, [&](const Drop& drop) {
        if (now < drop.ends) return false;
        for (const msg::DropItem& item : drop.group.item()) {
            msg::s10326 gone;
            gone.set_code(1);
            gone.set_id(drop.group.id());
            gone.set_item_id(item.id());
            gone.set_type(2);
            tell(gone);
        }
        return true;
    });
    if (now - looked_ < kLook) return;
    looked_ = now;
    // Goes through a copy of the list, so that a change of the visitors meanwhile cannot upset the
    // loop.
    for (const Visitor& visitor : std::vector(visitors_))
        if (visitor.player) look(*visitor.player);
}

// --- Who is told of what

void Land::tell(const google::protobuf::Message& message, const Practice::Player* but) {
    for (const Visitor& visitor : visitors_)
        if (visitor.player && visitor.player.get() != but && visitor.sees) visitor.player->send(message);
}

void Land::tellOf(const Key& person, const google::protobuf::Message& message) {
    // Only clients that were sent this person hear of it; others would get news of somebody they
    // do not know.
    for (const Visitor& visitor : visitors_)
        if (visitor.player && visitor.people.contains(person)) visitor.player->send(message);
}

template <class T> void Land::tellOfBeast(int64_t id, const T& message) {
    for (const Visitor& visitor : visitors_)
        if (visitor.player && visitor.beasts.contains(id)) visitor.player->send(message);
}

void Land::look(Practice::Player& player, bool anew) {
    const auto found = std::ranges::find_if(visitors_, [&](const Visitor& visitor) { return visitor.player.get() == &player; });
    if (found == visitors_.end()) return;
    Visitor& visitor = *found;
    // A fresh record forgets all that the client was sent, so everything near is sent once more,
    // and from now on tell reaches it too.
    if (anew) visitor = {&player, true};
    if (!visitor.sees) return;
    const Cell here = placeOf(player).cell;

    // Brings the server's people and players into one list for sorting; of the two pointers
    // exactly one is set.
    struct Person {
        Key key;
        Cell cell;
        const Walker* walker;
        Practice::Player* player;
    };
    std::vector<Person> people;
    for (const Walker& walker : people_)
        if (walker.isAlive()) people.push_back({walker.key(), walker.cell(), &walker, nullptr});
    for (const Visitor& other : visitors_)
        if (other.player && other.player.get() != &player)
            people.push_back(
                {{other.player->role().rid(), other.player->role().srv_id()}, placeOf(*other.player).cell, nullptr, other.player.get()});
    // Teammates first, then who is near. Whom it sees already stays until he is clearly farther than others.
    const std::set<int64_t> team = Teams::of(player);
    // Who is not yet seen comes in at up to 28 cells to the side, who is seen goes only beyond 34.
    // Without the margin, somebody walking along the edge would come and go all the time.
    std::erase_if(
        people, [&](const Person& person) { return !isNear(here, person.cell, visitor.people.contains(person.key) ? kMargin : 0); });
    // Someone seen at a distance of 10 goes before a newcomer at 5, who counts as 11. So the
    // figures do not change at every step when there are more than fit.
    std::ranges::stable_sort(people, {}, [&](const Person& person) {
        const float distance = MapPoint::getDistance(here, person.cell);
        return team.contains(person.key.first) ? 0 : visitor.people.contains(person.key) ? distance : distance + kMargin;
    });
    people.resize(std::min(people.size(), kMostSeen));

    msg::s10309 gone;
    // Who was seen but is not among the chosen has to go, whether he died, walked off or was
    // crowded out.
    std::set<Key> left = visitor.people;
    for (const Person& person : people) left.erase(person.key);
    for (const Key& key : left) {
        visitor.people.erase(key);
        auto* id = gone.add_role_ids();
        id->set_rid(key.first);
        id->set_srv_id(key.second);
    }
    msg::s10303 come;
    for (const Person& person : people) {
        // Must stop before the insert below: who is not sent now stays unmarked and comes with a
        // later look. Ten newcomers take three looks.
        if (come.roles_size() >= static_cast<int>(kComeAtOnce)) break;
        if (!visitor.people.insert(person.key).second) continue;
        msg::SceneRole& role = *come.add_roles();
        role = person.walker ? person.walker->look : seenAs(*person.player);
        role.set_x(person.cell.x);
        role.set_y(person.cell.y);
    }

    msg::s10301 beasts;
    for (const Beast& beast : beasts_) {
        const Cell cell{beast.look.x(), beast.look.y()};
        // A beast that dies is taken out of this set by hurt, so here only the distance decides
        // whether a seen one goes.
        const bool isSeen = visitor.beasts.contains(beast.look.id());
        if (isSeen && !isNear(here, cell, kMargin)) {
            visitor.beasts.erase(beast.look.id());
            gone.add_mon_ids(beast.look.id());
        } else if (!isSeen && beast.isAlive() && isNear(here, cell)) {
            visitor.beasts.insert(beast.look.id());
            *beasts.add_mons() = beast.look;
        }
    }
    // Those who go are sent first, so that the client has room for those who come.
    if (gone.role_ids_size() || gone.mon_ids_size()) player.send(gone);
    if (beasts.mons_size()) player.send(beasts);
    if (come.roles_size()) player.send(come);
    msg::s10325 lying;
    // Only for a fresh view: what falls later is sent by drop itself.
    for (const Drop& drop : drops_)
        if (anew && drop.isFor(player.role().rid())) *lying.add_drop() = drop.group;
    if (lying.drop_size()) player.send(lying);
}

// Finds the dead as well, unlike peopleNear.
const msg::SceneRole* Land::somebodyHere(int64_t rid) const {
    const auto walker = std::ranges::find(people_, rid, [](const Walker& one) { return one.look.rid(); });
    return walker == people_.end() ? nullptr : &walker->look;
}

std::vector<const msg::SceneRole*> Land::peopleNear(Cell cell, float reach) const {
    std::vector<const msg::SceneRole*> found;
    for (const Walker& walker : people_)
        if (walker.isAlive() && MapPoint::getDistance(cell, walker.cell()) <= reach) found.push_back(&walker.look);
    return found;
}

const Cell* Land::cellOf(const Key& person) const {
    // For one of the server's people the pointer leads to this single cell, which the next such
    // call overwrites; for a player it leads to its real place. Use the result before asking
    // again.
    static Cell cell;
    for (const Walker& walker : people_)
        if (walker.key() == person) return cell = walker.cell(), &cell;
    for (const Visitor& visitor : visitors_)
        if (visitor.player && Key{visitor.player->role().rid(), visitor.player->role().srv_id()} == person)
            return &placeOf(*visitor.player).cell;
    return nullptr;
}

// --- Things

const MapPlace* Land::thing(int64_t id) const {
    const auto found = std::ranges::find(map_.elems, id, &MapPlace::aId);
    // A thing that was taken counts as not there until live lets it grow again.
    return found == map_.elems.end() || taken_.contains(id) ? nullptr : &*found;
}

msg::SceneElem Land::seen(const MapPlace& at) const {
    msg::SceneElem elem;
    elem.set_id(at.aId);
    elem.set_bid(at.bid);
    elem.set_x(at.x);
    elem.set_y(at.y);
    if (const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(at.bid)) elem.set_type(row->type);
    return elem;
}

void Land::take(const MapPlace& at, double seconds) {
    // live compares with this time, and once it has come, removes the entry and shows the thing
    // again.
    taken_[at.aId] = practice_.now() + seconds;
    msg::s10319 gone;
    gone.add_elem_del_ids(at.aId);
    tell(gone);
}

Land::Stock Land::stock(int bid) const {
    Stock stock;
    double next = 0;
    // Gets 0 for what is there now, or the time when it is back. With times 0, 0 and 130 at 100,
    // the count is 2 and the next comes at 130; a next of 0 means that nothing is awaited.
    const auto count = [&](double back) {
        stock.count += back <= practice_.now();
        if (back > practice_.now()) next = next ? std::min(next, back) : back;
    };
    for (const Beast& beast : beasts_)
        if (beast.look.bid() == bid) count(beast.isAlive() ? 0 : beast.back);
    for (const MapPlace& at : map_.elems)
        if (at.bid == bid) count(taken_.contains(at.aId) ? taken_.at(at.aId) : 0);
    // Changes from the clock that now reads to the one of time, which clients are told: the
    // seconds still missing are added to the present.
    if (next) stock.next = practice_.time() + std::llround(next - practice_.now());
    return stock;
}

// --- Beasts

Land::Beast* Land::beast(int64_t id) {
    for (Beast& beast : beasts_)
        if (beast.look.id() == id && beast.isAlive()) return &beast;
    return nullptr;
}

std::vector<Land::Beast*> Land::beastsNear(Cell cell, float reach) {
    const auto distance = [cell](const Beast* beast) { return MapPoint::getDistance(cell, {beast->look.x(), beast->look.y()}); };
    std::vector<Beast*> found;
    for (Beast& beast : beasts_)
        if (beast.isAlive() && distance(&beast) < reach) found.push_back(&beast);
    std::ranges::stable_sort(found, {}, distance);
    return found;
}

Land::Beast* Land::beastNear(Cell cell, float reach) {
    const auto found = beastsNear(cell, reach);
    return found.empty() ? nullptr : found[0];
}

Land::Beast* Land::summon(int bid, Cell cell, int lev) {
    int64_t id = 0;
    // One more than the highest id on the map, dead beasts included, so no other beast here has
    // it.
    for (const Beast& beast : beasts_) id = std::max<int64_t>(id, beast.look.id());
    addBeast({.aId = id + 1, .bid = bid, .x = cell.x, .y = cell.y});
    if (beasts_.empty() || beasts_.back().look.id() != id + 1) return nullptr;
    Beast& beast = beasts_.back();
    // Without a level the beast keeps the strength of its row.
    if (!lev) return &beast;
    beast.look.set_lev(lev);
    beast.attack = attackOf(lev, false);
    // At level 50 this makes a defence of 300, 220 for hits and an evasion of 10.
    beast.defence = 6 * lev;
    beast.hits = 20 + 4 * lev;
    beast.evasion = lev / 5;
    const int strokes = isBossKind(bid) ? 45 : 5;
    // The life is measured in blows of a role of that level with its lowest natural attack: 5 for
    // an ordinary beast, 45 for a boss.
    beast.look.set_hp_max(strokes * damageOf(natureOf(lev).atk_min(), beast.defence));
    // Once more, since hp_max has changed and the life must be filled up to it.
    comeBack(beast);
    return &beast;
}

const Land::Beast* Land::prey(Practice::Player& player) {
    const auto isWanted = [&player](const Beast& beast) { return Tasks::wantsSlain(player, beast.look.bid()); };
    // Dead beasts count here too: as long as a task wants one of this map's kinds, others are not
    // offered, even if none of the wanted is alive.
    const bool isQuest = copy_ <= 0 && std::ranges::any_of(beasts_, isWanted);
    const auto isPrey = [&](const Beast* beast) { return isQuest ? isWanted(*beast) : !Bosses::costsKill(beast->look.bid()); };
    const auto living = beastsNear(placeOf(player).cell, 1000);
    if (const auto nearest = std::ranges::find_if(living, isPrey); nearest != living.end()) return *nearest;
    // With none alive, the one that is back first, so that the player can wait there. The result
    // may therefore be dead; copies above 0 give nothing.
    const Beast* next = nullptr;
    for (const Beast& beast : beasts_)
        if (copy_ <= 0 && isPrey(&beast) && (!next || beast.back < next->back)) next = &beast;
    return next;
}

void Land::followBosses() {
    for (Beast& beast : beasts_)
        if (beast.isBoss && beast.isAlive() != Bosses::isAlive(practice_, beast.look.bid()))
            beast.isAlive() ? hurt(beast, beast.look.hp()) : comeBack(beast);
}

// Sends nothing itself: the beast left the visitors' sets when it died, so the next look shows it
// as new.
void Land::comeBack(Beast& beast) {
    beast.look.set_hp(beast.look.hp_max());
    beast.look.set_x(beast.home.x);
    beast.look.set_y(beast.home.y);
    beast.next = practice_.now() + practice_.random(2, 9);
}

// A few steps from home, where the way is straight.
void Land::wander(Beast& beast) {
    const Cell from{beast.look.x(), beast.look.y()},
        to{beast.home.x + practice_.random(-kWander, kWander), beast.home.y + practice_.random(-kWander, kWander)};
    const int steps = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
    // Set before the way is tested, so a beast whose way is blocked waits as well, instead of
    // trying again at every step.
    beast.next = practice_.now() + practice_.random(4, 12);
    // Tests each cell on the line in whole numbers: from 10, 10 to 13, 11 these are 11, 10 then
    // 12, 10 then 13, 11.
    for (int i = 1; i <= steps; ++i)
        if (!isOpen({from.x + (to.x - from.x) * i / steps, from.y + (to.y - from.y) * i / steps})) return;
    if (steps) lead(beast, to);
}

void Land::lead(Beast& beast, Cell to) {
    // For the server the beast is at its goal at once, and reach is measured from there.
    beast.look.set_x(to.x);
    beast.look.set_y(to.y);
    msg::s10312 move;
    move.set_mon_aid(beast.look.id());
    move.set_x(to.x);
    move.set_y(to.y);
    tellOfBeast(beast.look.id(), move);
}

void Land::hurt(Beast& beast, int64_t damage, Practice::Player* by) {
    // A dead beast takes no more blows, so the rewards below come once for each death. Without a
    // slayer Bosses is not asked.
    if (!beast.isAlive() || (by && !Bosses::mayHurt(*by, beast.look.bid()))) return;
    const int64_t id = beast.look.id();
    // Must be read before the life goes down.
    const bool isFirst = beast.look.hp() == beast.look.hp_max();
    beast.look.set_hp(std::max<int64_t>(beast.look.hp() - damage, 0));
    // Keeps a beast that was just struck from wandering off for 5 seconds.
    beast.next = practice_.now() + 5;
    msg::s10330 life;
    life.set_mon_id(id);
    auto* hp = life.add_attr();
    hp->set_code(3);
    hp->set_val(beast.look.hp());
    tellOfBeast(id, life);
    if (isFirst && practice_.random(1, 3) == 1) {
        msg::s10313 talk;
        talk.set_mon_aid(id);
        talk.set_talk_id("1");
        tellOfBeast(id, talk);
    }
    if (beast.isAlive()) return;

    beast.back = practice_.now() + practice_.random(15, 40);
    if (by) ++RoleRecord::of(*by).slain;
    // The per cent come last, after all factors, so that the division loses little: 50 for a boss
    // kind, at single times and 150 per cent, makes 750.
    const int64_t exp = expOfBeast(beast.look.lev()) * (isBossKind(beast.look.bid()) ? kBossWorth : 1) * Festivals::expTimes(practice_) *
        Festivals::expPercent(practice_) / 100;
    // In copies above 0 the experience is not given here but handed on with the copy, and nothing
    // drops from the beast. Elsewhere the slayer gets it directly, unless he is dead himself.
    if (copy_ > 0) Dungeons::slain(practice_, copy_, beast.look, exp), Defence::slain(practice_, copy_, exp);
    else {
        dropNear(beast, by);
        if (by && !RoleRecord::of(*by).isDead()) {
            RoleRecord::of(*by).addHuntExp(exp);
            RoleRecord::of(*by).addHuntCopper(kCopperByLevel * beast.look.lev());
        }
    }
    if (by && copy_ < 0) WorldServer::slain(*by, false);
    if (by) Tasks::slain(*by, beast.look.bid()), Scriptures::slain(*by, beast.look.bid());
    if (by && mapId() == IceFire::kBattle) IceFire::slain(*by, false);
    if (by) Bosses::slain(*by, beast), Festivals::slain(*by, beast);
    // The beast leaves the sets at once, so no more news of it is sent, but the client removes the
    // figure only after two seconds, while the corpse lies.
    for (Visitor& visitor : visitors_)
        if (visitor.player && visitor.beasts.erase(id))
            visitor.player->after(kCorpse, [player = visitor.player, id, map = mapId(), copy = copy_] {
                // Ids are given per map, so on another one the same id could be a living beast.
                if (placeOf(*player).map != map || placeOf(*player).copy != copy) return;
                msg::s10311 gone;
                gone.set_mon_aid(id);
                player->send(gone);
            });
}

void Land::dropNear(const Beast& beast, Practice::Player* by) {
    const Cell cell{beast.look.x(), beast.look.y()};
    const double morePieces = by ? Boons::of(*by)["equipmentDrops"] : 0;  // per cent
    const bool isSeen = std::ranges::any_of(
        visitors_, [&](const Visitor& v) { return v.player && MapPoint::getDistance(placeOf(*v.player).cell, cell) < kDropReach; });
    // Without a player within 16 cells nothing falls; otherwise in 40 of 100 cases.
    if (!isSeen || practice_.random(1, 100) > kDropChance) return;
    // Equipment is rare: a bag would soon be full.
    const std::vector<int> pieces = piecesFor(beast.look.lev());
    // Found out at the first drop and then kept, as it means going through the whole item table.
    if (materials_.empty()) materials_ = materialsOf(mapId());
    std::vector<int> items(static_cast<size_t>(practice_.random(1, 2)));
    for (int& item : items) {
        // Equipment comes in 125 of 1000 cases, and each per cent of equipmentDrops adds 10: with
        // 20 it is 325. Where one of the two lists is empty, the other is used.
        const auto& kinds = materials_.empty() || (!pieces.empty() && practice_.random(1, 1000) <= kPieces + 10 * morePieces) ? pieces
                                                                                                                              : materials_;
        if (kinds.empty()) return;
        item = kinds[static_cast<size_t>(practice_.random(0, static_cast<int>(kinds.size()) - 1))];
    }
    // Only what a boss kind drops gets finders.
    drop(cell, items, isBossKind(beast.look.bid()) ? by : nullptr);
}

Land::Find Land::findOf(int number) const {
    if (beasts_.empty() || copy_ > 0) return {};
    const auto at = static_cast<size_t>(number);
    // The number wraps around, so any number from 0 up picks a beast and a piece: 7 on a map with
    // 5 beasts is the one at index 2.
    const msg::SceneMon& beast = beasts_[at % beasts_.size()].look;
    const std::vector<int> pieces = piecesFor(beast.lev());
    return pieces.empty() ? Find() : Find{beast.bid(), pieces[at % pieces.size()]};
}

void Land::drop(Cell cell, const std::vector<int>& items, Practice::Player* finder, int unbound) {
    Drop drop{{}, practice_.now() + kDropLies};
    drop.group.set_id(++lastDrop_);
    drop.group.set_map_bid(mapId());
    drop.group.set_x(cell.x);
    drop.group.set_y(cell.y);
    drop.group.set_remain_time(static_cast<int64_t>(kDropLies));
    for (const int bid : items) {
        auto* item = drop.group.add_item();
        // Counts from 1 within the group, as the item was added already.
        item->set_id(drop.group.item_size());
        item->set_bid(bid);
        item->set_num(1);
        // The first item equal to unbound is left free and sets unbound to 0, so a second one of
        // the kind is treated like the rest. Neither it nor what can't be traded goes into the
        // count.
        if (!ItemConfig::isCanTrade(bid) || (bid == unbound && std::exchange(unbound, 0))) continue;
        const int due = kDropsForGold * ItemConfig::infoOf(bid).marketPrice;
        int& bound = practice_.state<Lands>().boundDrops;
        // At a price of 20, 1200 are due: starting from 900, the 300th such item is free. What is
        // over stays in the count: at a price of 5, 901 leaves 601.
        item->set_bind(++bound < due);
        if (!item->bind()) bound -= due;
    }
    // The finder is added by himself, so that the set holds him whatever his team is.
    if (finder) drop.finders = Teams::of(*finder), drop.finders.insert(finder->role().rid());
    msg::s10325 fallen;
    *fallen.add_drop() = drop.group;
    for (const Visitor& visitor : visitors_)
        if (visitor.player && visitor.sees && drop.isFor(visitor.player->role().rid())) visitor.player->send(fallen);
    // Last, as the move empties the drop that was read for the messages above.
    drops_.push_back(std::move(drop));
}
