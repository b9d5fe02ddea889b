// Which of the world's maps the role may go to, which one has just opened, and what the map window shows.
//
//     MapController::getInstance().openMap();                                             // as the main screen's button
//     UIManager::loadUILayer(317, Tag{1}, MapLayer{.mapid = 99902, .hangupPoint = 3});    // another map, and a point on it
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/config/Hooks.h"
#include "core/config/MapConfig.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"

// What the map window opens with, after the Tag of its tab.
struct MapLayer {
    int mapid = 0;  // 0: the current map
    int hangupPoint = 0;  // the chosen one of its list, from 1; 0: none
    std::function<void()> callback = {};  // the player has closed the window
};

// Something that the local map marks: a GameConfig::MapShowType.
struct MapMark {
    int type = 0, bid = 0;
    Cell cell;
    std::string res = {};  // the picture of an element that has one of its own here
    bool isShow = false;  // an element that shows whatever its row and the quests say
    std::string text = {};  // of a custom mark
};

namespace Hooks {
inline Hook<int64_t(int bossBid)> bossReviveTime{0};  // by BossController: when a slain boss is back, 0 while it lives
inline Hook<int(int crystalBid)> crystalResId{8511};  // by FactionBattleSrvController: 8511 nobody's, 8512 and 8513 a side's
}  // namespace Hooks

class MapController final : public Ctrl<MapController>, public WorldMap {
public:
    MapController();

    // What a map asks of the role, and the words for it.
    struct Lock {
        bool isMet;
        std::string text;
    };
    static std::vector<Lock> getMapLockInfo(int mapBid);
    static bool isMapLock(int mapBid);

    // The farthest map that the role may go to, until the world map has presented it; 0: there is none. Setting 999 keeps the last one.
    int checkCurNewMapUnlock() const;
    void presented(int mapBid);
    int unlockMapIndex(int mapBid) const;  // its place on the way through the world; 0: none
    bool showNewMap(int mapId, std::function<void()> closed) override;

    static void openMap();  // or tells why not here
    static std::vector<MapMark> sceneMarks();  // what the event of the current scene adds to its map

    // The way that the role goes after a tap on the local map, until it stands.
    void setFindPath(std::vector<Cell> path) { findPath_ = std::move(path); }
    const std::vector<Cell>& getFindPath() const { return findPath_; }

private:
    const std::vector<MapConfig::Unlock> unlockShowList_ = MapConfig::getUnlockShowList();  // the last map first
    std::vector<Cell> findPath_;
};
