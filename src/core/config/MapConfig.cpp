// The file of a map is map/map/<id>.json:
//
//     "Image", "name", "type", "pixelW", "pixelH", "hangUp"    as in MapData; the grid has a cell for every 30 pixels begun
//     "grids", "safeGrids"                                      one text a row of cells, the row of cell (0, 0) first
//     "borns", "relives", "npcs", "mons", "elems"               [{"aId", "bid", "dir", "resId", "x", "y"}]
//     "effects", "particles"                                    [{"aId", "resId", "x", "y"}]
//
// A row of cells is written in runs: the number of equal cells, left out for 1, and their mark: "." for 0 (open, not
// safe), "#" for 1 (blocked), "," for 2 (shade), "+" for 1 in safeGrids (safe). "12.#3," is twelve open cells, a blocked
// one and three in the shade. What a file leaves out is 0 or empty.
#include "core/config/MapConfig.h"

#include <charconv>
#include <map>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/TestAndroid.h"

namespace {

constexpr int kLongest = 60000;  // pixels of a side

// The cells of all rows, or nothing when they don't fill the grid exactly.
std::vector<uint8_t> readGrid(const Value& rows, int width, int height, std::string_view marks) {
    if (rows.size() != static_cast<size_t>(height)) return {};
    std::vector<uint8_t> grid;
    grid.reserve(static_cast<size_t>(width) * height);
    for (const Value& row : rows.items()) {
        size_t end = grid.size() + width;
        const std::string& text = row.text();
        for (const char *at = text.data(), *last = at + text.size(); at != last; ++at) {
            unsigned count = 1;
            at = std::from_chars(at, last, count).ptr;
            size_t value = at == last ? marks.npos : marks.find(*at);
            if (value == marks.npos || count > end - grid.size()) return {};
            grid.insert(grid.end(), count, static_cast<uint8_t>(value));
        }
        if (grid.size() != end) return {};
    }
    return grid;
}

// "" when the file is sound.
std::string readMap(const Value& file, MapData& map) {
    map.Image = file["Image"].text();
    map.name = file["name"].text();
    map.type = file["type"].toInt();
    map.hangUp = file["hangUp"].toInt();
    map.pixelW = file["pixelW"].toInt();
    map.pixelH = file["pixelH"].toInt();
    if (map.pixelW <= 0 || map.pixelH <= 0 || map.pixelW > kLongest || map.pixelH > kLongest) return "its size is not possible";
    map.width = (map.pixelW + MapPoint::kCell - 1) / MapPoint::kCell;
    map.height = (map.pixelH + MapPoint::kCell - 1) / MapPoint::kCell;
    map.grids = readGrid(file["grids"], map.width, map.height, ".#,");
    if (map.grids.empty()) return "its walk grid does not fit its size";
    if (!file["safeGrids"].empty()) {
        map.safeGrids = readGrid(file["safeGrids"], map.width, map.height, ".+");
        if (map.safeGrids.empty()) return "its safe grid does not fit its size";
    }

    bool inside = true;
    auto check = [&](const auto& place) { inside = inside && place.x >= 0 && place.y >= 0 && place.x < map.width && place.y < map.height; };
    for (auto [key, list] :
        {std::pair{"borns", &map.borns}, {"relives", &map.relives}, {"npcs", &map.npcs}, {"mons", &map.mons}, {"elems", &map.elems}})
        for (const Value& row : file[key].items()) {
            list->push_back({row["aId"].toInt64(), row["bid"].toInt(), row["dir"].toInt(), row["resId"].toInt(), row["x"].toInt(-1),
                row["y"].toInt(-1)});
            check(list->back());
        }
    for (auto [key, type, list] : {std::tuple{"effects", "Effect", &map.effects}, {"particles", "Particle", &map.particles}})
        for (const Value& row : file[key].items()) {
            list->push_back({row["aId"].toInt64(), type, row["resId"].toInt(), row["x"].toInt(-1), row["y"].toInt(-1)});
            check(list->back());
        }
    return inside ? "" : "it places something outside the grid";
}

struct Entry {
    int searchVersion = 0;  // 0: to be read
    std::unique_ptr<MapData> map;  // nothing: there is no sound file
    std::optional<std::vector<MapJumpPoint>> jumpPoints;
    std::vector<std::unique_ptr<MapData>> former;  // somebody may still stand on them
};

std::map<int, Entry>& entries() {
    static std::map<int, Entry> all;
    return all;
}

Entry& entryOf(int mapId) {
    Entry& entry = entries()[mapId];
    if (entry.searchVersion == Files::searchVersion()) return entry;
    if (entry.map) entry.former.push_back(std::move(entry.map));
    entry.searchVersion = Files::searchVersion();
    entry.jumpPoints.reset();

    std::string path = fmt::format("map/map/{}.json", mapId), error;
    auto text = Files::read(path);
    if (!text) return entry;
    TestAndroid::setMapCache(path);
    Value file = Value::parseJson(*text, &error);
    auto map = std::make_unique<MapData>();
    map->bid = mapId;
    if (error.empty()) error = readMap(file, *map);
    if (error.empty()) entry.map = std::move(map);
    else Logger::error("Map file", path, "is refused:", error);
    return entry;
}

// A row names the next point of its chain and the jump there; the way back is the same jump.
std::vector<MapJumpPoint> jumpPointsOf(const MapData& map) {
    std::vector<MapJumpPoint> points;
    for (const MapPlace& place : map.elems)
        if (const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(place.bid); row && row->type == GameConfig::ElemType::Jump)
            points.push_back({place.bid, {place.x, place.y}, {}, {}});
    for (MapJumpPoint& point : points) {
        const auto& row = *ObjectsConfig::getConfigByBid<ElemRow>(point.bid);
        auto next = std::find_if(points.begin(), points.end(), [&](const MapJumpPoint& other) { return other.bid == row.elemBid; });
        if (next == points.end() || next->bid == point.bid) continue;
        point.next = {next->bid, row.jumpAttr.action, row.jumpAttr.seconds, row.jumpAttr.height, row.triggerElem};
        next->last = point.next;
        next->last.bid = point.bid;
    }
    return points;
}

}  // namespace

const MapData* MapConfig::getMapGridDataById(int mapId) { return entryOf(mapId).map.get(); }

const Value& MapConfig::getMapById(int mapId) { return GetConfig("mapConf")[mapId]; }

const MapPlace* MapConfig::getMapObjByBid(int mapId, int objectType, int bid) {
    const MapData* map = getMapGridDataById(mapId);
    if (!map || (objectType != GameConfig::ObjectType::ELEM && objectType != GameConfig::ObjectType::NPC)) return nullptr;
    for (const MapPlace& place : objectType == GameConfig::ObjectType::ELEM ? map->elems : map->npcs)
        if (place.bid == bid) return &place;
    return nullptr;
}

const std::vector<MapJumpPoint>& MapConfig::getJumpPointByMapId(int mapId) {
    Entry& entry = entryOf(mapId);
    if (!entry.jumpPoints) entry.jumpPoints = entry.map ? jumpPointsOf(*entry.map) : std::vector<MapJumpPoint>();
    return *entry.jumpPoints;
}

const Value& MapConfig::getHangUpPointConf(int id) { return GetConfig("point")[id]; }

// The hardest point that the role is up to.
MapConfig::HangupPlace MapConfig::getHangupPoint() {
    HangupPlace best;
    int roleLevel = Hooks::roleLevel(), hardest = -1;
    for (const auto& [id, map] : GetConfig("mapConf").entries()) {
        int position = 0;
        for (const Value& point : map["hangupPoint"].items()) {
            ++position;
            int level = getHangUpPointConf(point.toInt())["lev"].at(0).toInt();
            bool fits = level <= roleLevel && map["lev"].toInt() <= roleLevel;
            if (best.mapId && (!fits || level <= hardest)) continue;
            best = {map["bid"].toInt(), position};
            hardest = fits ? level : -1;
        }
    }
    return best;
}

std::vector<MapConfig::Unlock> MapConfig::getUnlockShowList() {
    std::vector<Unlock> list;
    for (const auto& [id, map] : GetConfig("mapConf").entries())
        if (map.has("effectIndex")) list.push_back({map["effectIndex"].toInt(), map["bid"].toInt()});
    std::stable_sort(list.begin(), list.end(), [](const Unlock& a, const Unlock& b) { return a.index > b.index; });
    return list;
}

void MapConfig::forget(int mapId) { entryOf(mapId).searchVersion = 0; }
