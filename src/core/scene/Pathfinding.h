// Walks the own role by itself: to a cell, a monster, an NPC or an element, on this map or across maps. One walk at a
// time; a new one replaces it, and so does the player who steers.
#pragma once

#include <functional>
#include <optional>

#include "core/scene/map/FindScenePath.h"
#include "core/scene/map/MapPoint.h"
#include "core/system/Session.h"

class SceneObject;

class Pathfinding final : public Ctrl<Pathfinding> {
public:
    struct Goal {
        int mapId = 0;  // 0: the current map
        int type = 0;  // 0: the cell; else a GameConfig::ObjectType, known by its bid or id
        int bid = 0;
        int64_t id = 0;
        int x = -1, y = -1;  // of an object: when the caller knows where it stands
        float range = 0;  // stops that many cells short; 0: as near as the kind of object asks for
        std::function<void()> callBack = {};  // once, on arrival. An NPC then also talks, an element without it is collected.
        bool canFly = false;  // flying shoes may be used where no road leads,
        bool isTaskFly = false;  // and are to be used in any case
    };
    Pathfinding();
    void start(Goal goal);
    void stop(bool stands = false);  // `stands`: the role also stops where it is
    bool isFinding() const { return finding_; }
    bool isFindingClickProtect() const { return static_cast<bool>(protect_); }  // has just begun: taps on the map don't end it
    void hideFindingEffect();  // the walk goes on

    enum Fly { Travel = 0, Shoes = 1 };  // from the world map; with flying shoes
    void flyShoes(int x, int y, int mapId, int kind, std::function<void()> callback = {});  // the call comes after the arrival

    // --- What the scene reports
    void flyEffect();  // the role has arrived by other means than its feet
    void flyCallback();  // a teleport was granted
    void reset();  // a teleport was refused
    void receive302Callback();  // the scene's NPCs and elements are known

private:
    SceneObject* goalObject();
    std::optional<Cell> goalCell();
    void goOn();  // from the map where the role is
    void walkTo(Cell cell, float range, bool isPortal);
    void arrived();
    void fly(Cell cell, int mapId, bool isFree, std::function<void()> callback);
    void watch();
    void showEffect(bool shown);

    FindScenePath routes_;
    Goal goal_;
    struct Flight {
        int mapId = 0;
        std::function<void()> callback;
    } flight_;
    bool finding_ = false, arrives_ = false;
    int leg_ = 0;  // calls of former legs count no more
    int idle_ = 0;  // how many looks in a row have found the role standing
    Timer protect_, watch_;
};
