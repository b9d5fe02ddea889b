// What a map's file places on it, shown on the map that the role is on: for who edits maps.
#include "core/config/MapConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Npc.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "core/system/autoconfig.h"
#include "engine/host/Files.h"

namespace {

// Hands each figure over to the map, which owns it from then on; `shown` keeps a weak reference,
// enough to take it away later.
template <class Figure, class Vo> void preview(std::vector<Weak<Node>>& shown, const std::vector<MapPlace>& places) {
    for (const MapPlace& at : places) {
        auto vo = std::make_shared<Vo>();
        vo->id = at.aId;
        vo->bid = at.bid;
        vo->dir = at.dir;
        vo->x = at.x;
        vo->y = at.y;
        auto figure = std::make_unique<Figure>();
        // Reads the cell while `vo` still holds the data, since init takes it over on the next
        // line.
        figure->setPosition(MapPoint::getPixelPoint(vo->cell()));
        figure->init(std::move(vo));
        shown.push_back(figure.get());
        GetMap()->addElement(std::move(figure));
    }
}

}  // namespace

void GM::showMapDataObjects(int mapId) {
    static std::vector<Weak<Node>> loadedObjs;
    const std::string& folder = autoconfig::CUSTOM_MAP_PATH;
    const auto& known = Files::searchPaths();
    if (!folder.empty() && std::find(known.begin(), known.end(), folder) == known.end()) Files::addSearchPath(folder, true);
    // The list is emptied before anything new is shown, so calls do not pile up; figures that went
    // with their map in the meantime test false and are skipped.
    for (const Weak<Node>& figure : std::exchange(loadedObjs, {}))
        if (figure) figure->removeFromParent();
    MapConfig::forget(mapId);
    const MapData* map = MapConfig::getMapGridDataById(mapId);
    // By now the earlier preview is gone, while the map's own figures are still visible.
    if (!map || !GetMap()) return;
    for (Npc& npc : EntityManager::getInstance().getNpcs()) npc.setVisible(false);
    for (Elem& elem : EntityManager::getInstance().getElements()) elem.setVisible(false);
    preview<Npc, NpcVo>(loadedObjs, map->npcs);
    preview<Elem, ElemVo>(loadedObjs, map->elems);
}
