// The maps: entering and walking, portals, things to collect, and who else is there.
#include <set>

#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "practice/RoleRecord.h"
#include "scene.pb.h"

using namespace GameConfig;

namespace {

constexpr int kFirstMap = 99901;
constexpr double kLook = 1;                                  // seconds until a role sees who has come and gone
constexpr double kGrowsAgain = 30;

// Where a role stands, and whom it sees.
struct Place {
    // 0 until the role has entered its first map.
    int map = 0;
    Cell cell;
    int dir = ActionDir::FDirDown;
    // Role id and server together, for those whose arrival this player has been told of and whose
    // leaving it has not.
    std::set<std::pair<int64_t, std::string>> seen;
};

Place& placeOf(Practice::Player& player) { return player.state<Place>(); }

// A snapshot: lookAround sends it once, when the role comes into sight, and later changes to level
// or health don't go out this way.
msg::SceneRole seenAs(Practice::Player& player) {
    const msg::s10208& all = RoleRecord::of(player).all;
    const msg::s10201& base = all.base();
    const Place& place = placeOf(player);
    msg::SceneRole role;
    role.set_rid(base.rid());
    role.set_srv_id(base.srv_id());
    role.set_msrv_id(all.msrv_id());
    role.set_name(base.name());
    role.set_sex(base.sex());
    role.set_career(base.career());
    role.set_career_sub(base.career_sub());
    role.set_lev(base.lev());
    role.set_realm(base.realm());
    role.set_face_id(base.face_id());
    role.set_vip_lv(base.vip_lv());
    role.set_status(base.status());
    role.set_mode(base.mode());
    role.set_x(place.cell.x);
    role.set_y(place.cell.y);
    role.set_dir(place.dir);
    role.set_hp(all.info().hp());
    role.set_hp_max(all.info().hp_max());
    role.set_mspd(static_cast<int>(all.info().mspd()));
    role.set_power(all.info().power());
    role.set_crime(static_cast<int>(all.assets().crime()));
    *role.mutable_animate() = all.animate();
    return role;
}

// Compares who is on the map with who was seen last. If 1 and 2 were seen and 2 and 3 are here
// now, 2 is struck from `gone`, 3 goes out in s10303 and 1 in s10304.
void lookAround(Practice::Player& player) {
    Place& place = placeOf(player);
    auto gone = place.seen;
    msg::s10303 come;
    for (Practice::Player* other : player.practice().players()) {
        if (other == &player || placeOf(*other).map != place.map) continue;
        const std::pair<int64_t, std::string> key{other->role().rid(), other->role().srv_id()};
        gone.erase(key);
        if (place.seen.insert(key).second) *come.add_roles() = seenAs(*other);
    }
    // `gone` is a copy, so erasing from the seen set doesn't disturb this loop.
    for (const auto& [rid, server] : gone) {
        place.seen.erase({rid, server});
        msg::s10304 left;
        left.set_rid(rid);
        left.set_srv_id(server);
        player.send(left);
    }
    if (come.roles_size()) player.send(come);
}

msg::SceneElem elemOf(const MapPlace& at) {
    msg::SceneElem elem;
    elem.set_id(at.aId);
    elem.set_bid(at.bid);
    elem.set_x(at.x);
    elem.set_y(at.y);
    // Without a row for the object the type stays at its default, and the element is still sent.
    if (const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(at.bid)) elem.set_type(row->type);
    return elem;
}

// An unknown map changes nothing: the role stays where it is and hears nothing. Otherwise the new
// place is stored first, then the scene goes out, then its monsters, then the roles on it.
void enter(Practice::Player& player, int mapId, Cell cell) {
    const MapData* map = MapConfig::getMapGridDataById(mapId);
    if (!map) return;
    Place& place = placeOf(player);
    place.map = mapId;
    place.cell = cell;
    // Forgetting whom it saw makes lookAround announce all roles of this map anew, also when the
    // same map is entered again.
    place.seen.clear();
    RoleRecord::of(player).sceneMode = map->type;

    msg::s10300 scene;
    scene.set_bid(mapId);
    scene.set_x(cell.x);
    scene.set_y(cell.y);
    scene.set_dir(place.dir);
    player.send(scene);

    msg::s10301 monsters;
    for (const MapPlace& at : map->mons) {
        const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(at.bid);
        // A monster without a row has no level or health to show and is left out.
        if (!row) continue;
        msg::SceneMon& monster = *monsters.add_mons();
        monster.set_id(at.aId);
        monster.set_bid(at.bid);
        monster.set_x(at.x);
        monster.set_y(at.y);
        monster.set_dir(at.dir);
        monster.set_lev(row->lev);
        monster.set_mspd(120);
        // The health is the value of the attribute with code 1, or 100 where the row has none.
        // Monsters start with full health.
        const auto life = std::ranges::find(row->attr, 1, &MonsterRow::Attr::code);
        monster.set_hp_max(life == row->attr.end() ? 100 : life->value);
        monster.set_hp(monster.hp_max());
    }
    player.send(monsters);
    lookAround(player);
}

void enter(Practice::Player& player, int mapId) {
    const MapData* map = MapConfig::getMapGridDataById(mapId);
    // The first of the map's birth places is taken. A map without any isn't entered.
    if (map && !map->borns.empty()) enter(player, mapId, {map->borns[0].x, map->borns[0].y});
}

// Beside the portal that leads back.
void pass(Practice::Player& player, int mapId) {
    // Has to be read before enter puts the new map in its place.
    const int from = placeOf(player).map;
    const MapData* map = MapConfig::getMapGridDataById(mapId);
    if (!map) return;
    for (const MapPlace& at : map->elems) {
        const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(at.bid);
        // Looks for the element on the new map whose own target is the map being left.
        if (!row || row->mapBid != from) continue;
        // Tries eight directions at 5 cells, then at 6, up to 8, so the nearest free cell wins. If
        // none is free the search goes on with the next such portal, and after the last the role
        // enters at the birth place.
        for (int reach = 5; reach < 9; ++reach)
            for (int direction = 0; direction < 8; ++direction) {
                // From a portal at 20, 30 a step of 1, 0 at reach 5 gives 25, 30.
                const Cell step = MapPoint::getDirPoint(direction), cell{at.x + step.x * reach, at.y + step.y * reach};
                const bool inside = cell.x > 0 && cell.y > 0 && cell.x < map->width && cell.y < map->height;
                // The grid is stored row by row: on a map 100 wide, cell 25, 30 is at 30 * 100 +
                // 25 = 3025.
                if (inside && map->grids[static_cast<size_t>(cell.y) * map->width + cell.x] != MapGridType::Collide) return enter(player, mapId, cell);
            }
    }
    enter(player, mapId);
}

// The pointer leads into the map's own list. c10321 holds it for 30 seconds, so that list must
// stay in its place as long.
const MapPlace* elemIn(int mapId, int64_t id) {
    const MapData* map = MapConfig::getMapGridDataById(mapId);
    if (!map) return nullptr;
    const auto found = std::ranges::find(map->elems, id, &MapPlace::aId);
    return found == map->elems.end() ? nullptr : &*found;
}

}  // namespace

PRACTICE_AFTER(c10200) {
    const Place place = placeOf(player);
    // A role that was on a map before returns to the cell where it stood.
    if (place.map) enter(player, place.map, place.cell);
    else enter(player, kFirstMap);
    player.every(kLook, [&player] { lookAround(player); });
}

PRACTICE(c10302) {
    msg::s10302 answer;
    // On an unknown map the answer still goes out, with empty lists.
    if (const MapData* map = MapConfig::getMapGridDataById(placeOf(player).map)) {
        for (const MapPlace& at : map->npcs) {
            msg::SceneNpc& npc = *answer.add_npcs();
            npc.set_id(at.aId);
            npc.set_bid(at.bid);
            npc.set_x(at.x);
            npc.set_y(at.y);
            npc.set_dir(at.dir);
        }
        for (const MapPlace& at : map->elems) *answer.add_elems() = elemOf(at);
    }
    player.send(answer);
}

PRACTICE(c10306) {
    Place& place = placeOf(player);
    place.cell = {request.x(), request.y()};
    msg::s10306 seen;
    seen.set_rid(player.role().rid());
    seen.set_srv_id(player.role().srv_id());
    seen.set_x(request.x());
    seen.set_y(request.y());
    // The walker is on the map too and gets its own step back.
    for (Practice::Player* other : player.practice().players())
        if (placeOf(*other).map == place.map) other->send(seen);
}

PRACTICE(c10320) {
    const MapPlace* at = elemIn(placeOf(player).map, request.id());
    const auto* row = at ? ObjectsConfig::getConfigByBid<ElemRow>(at->bid) : nullptr;
    msg::s10320 answer;
    // An element without a row counts as not found, even if the map has it.
    answer.set_code(row != nullptr);
    answer.set_id(request.id());
    player.send(answer);
    // Comes after the answer, so the client hears that the portal worked before the new scene
    // arrives. Other elements are just answered.
    if (row && row->type == ElemType::Passageway) pass(player, row->mapBid);
}

// What was collected grows again.
PRACTICE(c10321) {
    const MapPlace* at = elemIn(placeOf(player).map, request.id());
    msg::s10321 answer;
    answer.set_code(at != nullptr);
    answer.set_id(request.id());
    player.send(answer);
    const auto* row = at ? ObjectsConfig::getConfigByBid<ElemRow>(at->bid) : nullptr;
    // Elements whose row doesn't have `clear` set can be collected again at once and don't vanish.
    if (!row || !row->clear) return;
    msg::s10319 taken;
    taken.add_elem_del_ids(request.id());
    // Only the one who collected it is told, so for others on the map it stays.
    player.send(taken);
    player.after(kGrowsAgain, [&player, at, map = placeOf(player).map] {
        // After a change of map the element would appear in the wrong scene. Nothing is lost by
        // that, as c10302 lists all elements of a map whenever it is asked.
        if (placeOf(player).map != map) return;
        msg::s10318 grown;
        *grown.add_elems() = elemOf(*at);
        player.send(grown);
    });
}

PRACTICE(c10329) {
    const MapData* map = MapConfig::getMapGridDataById(request.map_bid());
    // Cells count from 0, so x may go up to width - 1 and y up to height - 1. Outside of that, or
    // on an unknown map, the answer has code 0 and the role stays.
    const bool inside = map && request.x() >= 0 && request.y() >= 0 && request.x() < map->width && request.y() < map->height;
    msg::s10329 answer;
    answer.set_code(inside);
    player.send(answer);
    if (inside) enter(player, request.map_bid(), {request.x(), request.y()});
}

PRACTICE(c10345) {}
PRACTICE(c10351) {
    msg::s10351 seen;
    seen.set_code(1);
    seen.set_rid(player.role().rid());
    seen.set_srv_id(player.role().srv_id());
    *seen.mutable_jump_path() = request.jump_path();
    // The jump ends at the last point of the path. An empty path has no last point and leaves the
    // role where it is.
    if (request.jump_path_size()) placeOf(player).cell = {request.jump_path().rbegin()->jump_x(), request.jump_path().rbegin()->jump_y()};
    for (Practice::Player* other : player.practice().players())
        if (placeOf(*other).map == placeOf(player).map) other->send(seen);
}
