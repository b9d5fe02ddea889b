// Maps: their data files (grids, placements), their settings, and the jump points between places.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/scene/map/MapPoint.h"
#include "engine/base/Value.h"

struct MapPlace {
    int64_t aId = 0;
    int bid = 0, dir = 0, resId = 0, x = 0, y = 0;
};
struct MapDecoration {
    int64_t aId = 0;
    std::string type;
    int resId = 0, x = 0, y = 0;
};

// A map data file. It never changes once it is read.
struct MapData {
    int bid = 0;
    std::string Image, name;
    int type = 0, width = 0, height = 0, pixelW = 0, pixelH = 0, hangUp = 0;
    std::vector<uint8_t> grids, safeGrids;  // row after row; safeGrids may be empty
    std::vector<MapPlace> borns, relives, npcs, mons, elems;
    std::vector<MapDecoration> effects, particles;
};

struct JumpLink {
    int bid = 0, action = 0;
    double seconds = 0;
    float height = 0;
    std::vector<int> triggerElem;
};
// bid 0 of a link: none.
struct MapJumpPoint {
    int bid = 0;
    Cell cell;
    JumpLink next, last;
};

class MapConfig {
public:
    static const MapData* getMapGridDataById(int mapId);  // nothing for a map without a (sound) file
    static const Value& getMapById(int mapId);  // its settings row, or nothing
    static const MapPlace* getMapObjByBid(int mapId, int objectType, int bid);
    static const std::vector<MapJumpPoint>& getJumpPointByMapId(int mapId);
    static const Value& getHangUpPointConf(int id);
    struct HangupPlace {
        int mapId = 0, position = 0;
    };
    static HangupPlace getHangupPoint();
    struct Unlock {
        int index, mapId;
    };
    static std::vector<Unlock> getUnlockShowList();
    static void forget(int mapId);  // reads the file afresh next time
};
