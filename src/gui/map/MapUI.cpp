// The map window: the local map, and that of the world.
#include "core/pop/BaseWindow.h"
#include "ctrl/world/MapController.h"
#include "ctrl/world/SceneController.h"

class MapUI final : public BaseWindow {
public:
    explicit MapUI(const Args& args) : BaseWindow(317, args) {
        navList = {{1, "map.MapScene"}, {2, "map.MapWorld"}};
        setControlTouch("ButtonClose", [this, closed = args.get<MapLayer>(1).callback] {
            if (closed) closed();
            close();
        });
        on(EVENT_SCENE_MODE_CHANGE, [this] {  // the role may have passed a portal
            const int before = std::exchange(mapBid_, SceneController::getInstance().sceneBid);
            if (mapBid_ != before) setFilterMap(nullptr, curLogicIndex);
        });
    }

private:
    int mapBid_ = SceneController::getInstance().sceneBid;
};

WINDOW("map.MapUI", MapUI)
