// The map window: the local map, and that of the world.
#include "core/pop/BaseWindow.h"
#include "ctrl/MapController.h"

class MapUI final : public BaseWindow {
public:
    explicit MapUI(const Args& args) : BaseWindow(317, args) {
        navList = {{1, "map.MapScene"}, {2, "map.MapWorld"}};
        setControlTouch("ButtonClose", [this, closed = args.get<MapLayer>(1).callback] {
            if (closed) closed();
            close();
        });
    }
};

WINDOW("map.MapUI", MapUI)
