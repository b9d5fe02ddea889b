// The world server: its servers, the islands of its bosses, the plunder of elixirs, and what was found. Opened with a boss's id it begins there.
#include "core/pop/BaseWindow.h"
#include "ctrl/contests/WorldServerController.h"
#include "gui/boss/DropPage.h"

class WorldServerUI final : public BaseWindow {
public:
    explicit WorldServerUI(const Args& args) : BaseWindow(543, args) {
        enum { Servers = 1, Bosses, Plunder, Drops };
        navList = {{Servers, "worldserver.WorldServer"}, {Bosses, "worldserver.WorldServerBoss"},
            {Plunder, "worldserver.WorldServerPlunder"}, {Drops, "worldserver.WorldServerDropLayer"}};
        if (!args.find<Tag>()) focusOn(Bosses);
    }
};

class WorldServerDropLayer final : public DropPage {
public:
    WorldServerDropLayer() : DropPage(WorldServerController::getInstance()._dropBroadcastList) {}
};

WINDOW("worldserver.WorldServerUI", WorldServerUI)
WINDOW("worldserver.WorldServerDropLayer", WorldServerDropLayer)
