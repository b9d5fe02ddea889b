// The world server: several servers together. The islands where its bosses live, journeys to the other servers, and the plunder of their
// elixirs. Windows read it when they open; EVENT_WORLDSERVER_BOSS_INFO and _BOSS_UPDATE tell of the islands, _PLUNDER_SERVER and
// _PLUNDER_GOAL of the plunder, _INFO of where the role is.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/scene/map/MapPoint.h"
#include "core/system/Session.h"
#include "ctrl/world/BossStates.h"
#include "ctrl/world/DropRecords.h"
#include "worldserver.pb.h"

class WorldServerController final : public Ctrl<WorldServerController> {
public:
    WorldServerController();

    // --- The islands
    static const Value& islandBoss(int monBid);  // a row of the table `kfWorld`: `mapBid` and `xy`; nothing for other monsters
    BossStates _bossList;
    // How many there are, and when one more is.
    struct Count {
        int num = 0;
        int64_t cd = 0;
    };
    struct Island {
        std::map<int, Count> elem, mon;
    };
    std::map<int, Island> bossMapInfo;  // what else is there, by map
    DropRecords _dropBroadcastList;
    static bool isCanAttackBoss(int monBid);  // they use up the same strength as the ridge's
    void goToBoss(int monBid, bool fights = true);
    enum Way { Go = 0, Leave = 1 };
    void c12261(Way type, int mapBid = 0, Cell at = {0, 0}, int monBid = 0);

    // --- The servers
    std::string _ownSrvId, _curSrvId;  // the role's own one, and that on which it is
    std::vector<std::string> _srvList;
    bool isHome() const { return _ownSrvId == _curSrvId; }
    static bool isOn(int activity);  // worldServer, plunder or plunderDouble
    static std::string nextUpdate();  // when the servers are brought together anew: "7月1日8时5分"
    // What the role does where a journey ends: on the map of the capital it takes an elixir, guards its own server's, or hands one in.
    enum Step { None, findMed, protectMed, commitMed };
    static void carryOut(Step step);
    void c12271(Way type, const std::string& srvId = "0", Step then = None);
    void atHome(Step step);  // at once, or after the journey there

    // --- The plunder
    std::vector<msg::PlunderServer> serverList;
    const msg::PlunderServer* serverOf(const std::string& srvId) const;  // nothing for an unknown one
    std::map<int, int> goalList;
    int goal(int id) const { return goalList.contains(id) ? goalList.at(id) : 0; }
    int plundersLeft() const;
    static int heldElixir();  // the item that can be handed in; 0: none
    void c12267(int itemBid);

    void c12260();
    void c12265();
    void c12266();
    void c12270();

private:
    void s12260(const msg::s12260& d);
    void s12263(const msg::s12263& d);
    void take(const msg::IslandMap& map, bool tellsCare);
    void s12265(const msg::s12265& d);
    void goOn();

    struct {
        Step step = None;
        std::string srvId;
        bool isLoaded = false;
    } journey_;
};
