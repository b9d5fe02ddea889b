// The field bosses: which of them live, how often the role may still go to them and fight them, and the ways there.
//
// EVENT_WORLD_BOSS_UPDATE brings the boss's id, an int. EVENT_WORLD_BOSS_ANGER_UPDATE, EVENT_BOSS_BIDGE_INFO and
// EVENT_BOSS_THREE_INFO bring the message.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <utility>

#include "boss.pb.h"
#include "core/config/BossConfig.h"
#include "core/config/Hooks.h"
#include "core/scene/map/MapPoint.h"
#include "core/system/Session.h"
#include "ctrl/world/BossStates.h"
#include "ctrl/world/DropRecords.h"

namespace Hooks {
inline Hook<const BossStates*()> islandBosses{nullptr};  // by WorldServerController
}

class BossController final : public Ctrl<BossController> {
public:
    BossController();

    BossStates _bossList;
    DropRecords _dropBroadcastList;

    // --- What the role has used up today, and what it has left
    int _tired = 0, _ridgeTired = 0;  // world bosses slain; strength spent on those of the ridge
    std::map<int, int> _mapCountList;  // entries by map
    std::map<int, int> elemTired;  // crystals collected on the ridge, by kind
    int enterTimes = 0, bossTimes = 0;  // left in the relic: entries, kills
    int getTired() const;  // kills of world bosses left
    int getThreeTimes() const;  // which of the day's entries into the relic would come next, from 1

    struct Entries {
        int left = 0, most = 0;
        int next() const { return most - left + 1; }  // its number, from 1
    };
    static std::optional<Entries> privateEntries();  // to private bosses, without bought ones; nothing until the server has told

    std::map<std::pair<int, int>, msg::RidgeEntry> _ridgeList;  // what is on the ridge, by type and id
    std::map<int, int> elemList;  // what is left in the relic, by kind

    // --- Whether something may be done. The others tell the player why not.
    bool isCanAttackBoss(int monBid) const;
    static bool isBossFloorVipOpen(int floor);
    static void isBossFloorVipEnter(int floor, std::function<void()> callback);  // runs once the entry is free or agreed to
    bool isOpenBossRevive(int cardBid) const;  // a refresh card can bring a boss of this map back
    const BossStates& statesOn(int mapBid) const;  // of the map's bosses: `_bossList`, or those of the world server

    // --- Ways
    // To a boss where it stands, and into the fight. `canFly`: with flying shoes where no road leads.
    static void walkToBoss(int monBid, bool canFly = false);
    // The same from anywhere: asks to be let in where the role is on another map.
    void goToBoss(int monBid);
    enum Way { Enter = 0, Leave = 1 };
    void c10904(Way type, int mapBid = 0, int monBid = 0, std::optional<Cell> enterMovePos = {});  // enterMovePos: where to walk then

    void c10906();
    void c10919();
    void c10921(int cardBid, int monBid);  // a refresh card brings a slain boss back
    void c10922();

    std::map<int, bool> redPointInfo{{BossConfig::Private, false}};  // by tab of the boss window

private:
    void s10904(const msg::s10904& d);
    void s10906(const msg::s10906& d);
    void s10907(const msg::s10907& d);
    void s10919(const msg::s10919& d);
    void s10922(const msg::s10922& d);
    void checkPrivateBossRed();
    void setRedPoint(int index, bool state);
    void defineLinks();

    std::optional<Cell> enterMovePos_;
};
