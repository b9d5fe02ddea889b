// The maps of the practice server. What stands on a map lives while somebody is there to see it: people walk, ride, jump
// and fight, beasts wander, are slain and come back, and what was collected grows again.
//
//     Land& land = Land::of(player);
//     if (Land::Beast* wolf = land.beast(id)) land.hurt(*wolf, damage);
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "core/config/MapConfig.h"
#include "core/scene/map/AStarFindPath.h"
#include "practice/People.h"
#include "practice/world/FightBuffs.h"
#include "scene.pb.h"

// Where a role stands. It outlasts the server.
struct Place {
    int map = 0;
    Cell cell;
    int dir = 2;
    double since = 0;  // when it was last told
    int copy = 0;  // of the map, in a dungeon; a restart of the server ends it
};
Place& placeOf(Practice::Player& player);
void keepPlace(auto& kept, const Place& place) {  // in a message of a feature that leads back there
    kept.set_map(place.map);
    kept.set_x(place.cell.x);
    kept.set_y(place.cell.y);
}

int64_t expOfBeast(int lev);  // for who slays one; a boss is worth more

class Land {
public:
    using Key = std::pair<int64_t, std::string>;  // of a person: role id and server

    struct Beast {
        msg::SceneMon look;  // with the cell that it is on, or walks to
        Cell home;
        int64_t attack = 0, defence = 0, hits = 0, evasion = 0;
        double next = 0;  // when it moves again
        double back = 0;  // slain: when it comes back
        bool isCalled = false;  // by a role: it does not come back
        FightBuffs buffs;
        bool isBoss = false;  // falls and returns as Bosses tells, also while nobody is here
        bool isAlive() const { return look.hp() > 0; }
    };
    struct Drop {
        msg::DropGroup group;
        double ends;
        std::set<int64_t> finders;  // roles; without them it is for whoever picks it up
        bool isFor(Practice::Player& player) const { return finders.empty() || finders.contains(player.role().rid()); }
    };

    static Land* find(Practice& practice, int mapId, int copy = 0);  // made on first use; nothing where there is no map
    static Land& of(Practice::Player& player);  // the one that the player is on, or an empty one
    // To a cell of a map, without one to the place where newcomers appear. False: there is no such map.
    static bool enter(Practice::Player& player, int mapId, const Cell* cell = nullptr, int copy = 0);
    static void close(Practice& practice, int copy);  // nobody is there any more
    static void toRelivePoint(Practice::Player& player);
    static void step(Practice& practice);  // all that somebody is on; often enough is what the players' timers do

    int mapId() const { return map_.bid; }
    int copy() const { return copy_; }  // 0: the one map that all share; below 0: that of another server, which lives like it
    bool isFree() const;  // who likes comes and goes: no dungeon, battlefield or closed map
    const MapData& map() const { return map_; }
    const AStarFindPath& ways() const { return ways_; }
    bool isOpen(Cell cell) const { return ways_.isCanMove(cell); }
    bool isSafe(Cell cell) const;  // nobody fights there
    Cell bornCell() const;  // where newcomers appear
    Cell reliveCell() const;  // and who revives
    Cell openNear(Cell cell, int reach) const;  // an open cell about that far from it, or itself

    // --- Things
    const MapPlace* thing(int64_t id) const;  // nothing while it has not grown again
    msg::SceneElem seen(const MapPlace& at) const;
    void take(const MapPlace& at, double seconds);  // it grows again after that time
    // next: when one more is there, in Unix time; 0 when none is missing.
    struct Stock {
        int count = 0;
        int64_t next = 0;
    };
    Stock stock(int bid) const;  // of a kind of beasts or things
    std::vector<Drop>& drops() { return drops_; }
    // For their finder and his team, without one for whoever picks them up. unbound: one that can be sold.
    void drop(Cell cell, const std::vector<int>& items, Practice::Player* finder = nullptr, int unbound = 0);
    // One of its beasts, and a piece of equipment that it may have; another one for each number. Nothing where none lives.
    struct Find {
        int beast = 0, item = 0;
    };
    Find findOf(int number) const;

    // --- Beasts and people
    Beast* beast(int64_t id);  // living ones
    Beast* beastNear(Cell cell, float reach);  // the nearest
    std::vector<Beast*> beastsNear(Cell cell, float reach);  // all, the nearest first
    // One more, for good. With a level it is as strong as suits roles of that level.
    Beast* summon(int bid, Cell cell, int lev = 0);
    // Where a hunter is led to: the nearest, else the next to come back; of what his quests want, if that lives here. Bosses that use
    // up one of the day's kills are the player's choice.
    const Beast* prey(Practice::Player& player);
    void lead(Beast& beast, Cell to);  // a few steps, where the way is straight
    // Tells those who see it. The player who slays it learns from that, and it may drop something.
    void hurt(Beast& beast, int64_t damage, Practice::Player* by = nullptr);
    void join(const msg::SceneRole& person, Cell cell);  // hunts beside the players of a dungeon
    const Cell* cellOf(const Key& person) const;
    const msg::SceneRole* somebodyHere(int64_t rid) const;  // one of the server's people; nothing for others
    std::vector<const msg::SceneRole*> peopleNear(Cell cell, float reach) const;  // the living ones of the server's
    // On the battlefield everybody fights with everybody, in the guilds' league with the other side; elsewhere as the role's mode has it.
    // The living ones, the nearest first. player: nothing for the server's own people.
    struct Foe {
        msg::SceneRole look;
        FightBuffs* buffs = nullptr;
        Practice::Player* player = nullptr;
    };
    bool isBattlefield() const;
    std::vector<Foe> foesNear(Practice::Player& of, Cell cell, float reach);
    void hurt(const Foe& foe, int64_t damage, Practice::Player& by);

    void look(Practice::Player& player, bool anew = false);  // tells who has come into view and who has left it
    void tell(const google::protobuf::Message& message, const Practice::Player* but = nullptr);  // all who are here
    void tellOf(const Key& person, const google::protobuf::Message& message);  // those who see that person

private:
    // Somebody whom the server plays itself.
    struct Walker {
        msg::SceneRole look;
        Cell home;  // its ways begin and end around here
        Vec2 at;
        std::deque<Cell> way;  // the turns that are left
        Cell told;
        double toldAt = 0, next = 0;  // next: when it decides anew, or strikes
        int64_t prey = 0;
        int mount = 0;
        double back = 0;  // slain: when it comes back
        FightBuffs buffs;
        bool isAlive() const { return look.hp() > 0; }
        Key key() const { return {look.rid(), look.srv_id()}; }
        Cell cell() const { return MapPoint::getGridPoint(at); }
    };
    struct Visitor {
        Weak<Practice::Player> player;
        bool sees = false;  // it has asked for the map's people and things
        std::set<Key> people;
        std::set<int64_t> beasts;
    };

    Land(Practice& practice, const MapData& map, int copy = 0);
    void addBeast(const MapPlace& at);
    void live(double elapsed);
    void followBosses();
    void wander(Beast& beast);
    void comeBack(Beast& beast);
    void dropNear(const Beast& beast, Practice::Player* by);

    void settle(Practice::Player* match = nullptr);  // people at their first places; match: a role, for which all are one
    void walk(Walker& walker, double elapsed);
    void tellWay(Walker& walker, Cell next);  // where it goes now
    void decide(Walker& walker);
    bool goTo(Walker& walker, Cell goal);
    bool jump(Walker& walker);
    void hunt(Walker& walker);
    void dress(Walker& walker, int key, int64_t value);
    bool isVisited(Cell cell, float reach) const;  // a player is there
    bool attack(Walker& walker);  // goes to a player in sight; false: there is none
    void storm(Walker& walker);  // at the other side's people, or to the middle of the field
    void fall(Walker& walker);
    bool isInTheWay(Cell cell) const;  // of a player, or of a beast that he may be after

    template <class T> void tellOfBeast(int64_t id, const T& message);

    Practice& practice_;
    const MapData map_;
    const int copy_;
    AStarFindPath ways_;
    std::vector<Visitor> visitors_;
    std::vector<Beast> beasts_;
    std::vector<Walker> people_;
    std::vector<Cell> places_;  // worth a walk
    std::map<int64_t, double> taken_;  // things that grow again, and when
    std::vector<Drop> drops_;
    std::vector<int> materials_;  // that beasts drop here, once one has done so
    int64_t lastDrop_ = 0;
    double lived_ = 0, looked_ = 0;
    int plans_ = 0;  // ways that may still be searched for in this step
};
