// What the server knows of a role that plays, and the rules by which it changes. Other features change it through here:
// the role's own client and, where it shows, the others are told.
//
//     RoleRecord& role = RoleRecord::of(player);
//     role.addExp(350);
//     role.setHp(role.hp() - damage, "牛魔王");
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "bag.pb.h"
#include "practice/Practice.h"
#include "role.pb.h"

class RoleRecord {
public:
    static RoleRecord& of(Practice::Player& player);

    msg::s10208 all;                                         // as the client asks for it
    msg::s10201& base() { return *all.mutable_base(); }
    int64_t hp() const { return all.info().hp(); }
    bool isDead() const { return all.base().status() == 2; }
    int sceneMode = 1;                                       // of the map it is on; the scene keeps it
    int64_t lastFight = 0;                                   // when it last gave or took a blow
    int64_t lastSeen = 0, awayTime = 0;                      // awayTime: before it came back, until that was made up for

    void addExp(int64_t exp, int rate = 0);                  // and levels, when it is enough
    int64_t asset(int code) const;                           // codes as in GameConfig::MoneyCodeMap
    void addAsset(int code, int64_t difference);
    bool pay(int code, int64_t price);                       // false: not enough

    void setHp(int64_t hp, std::string_view killer = "");    // at 0 it dies
    void tellDeath();                                        // to its client, also when it comes back dead
    void heal();                                             // from the HP pool, when there is less than the player wants
    void revive(int64_t hp);
    void show(int key, int64_t value);                       // new looks

    int64_t itemNum(int bid);
    void addItem(int bid, int64_t count);
    bool takeItem(int bid, int64_t count);                   // false: not enough
    msg::Bag bag() const;

    int freePoints() const;
    std::map<int, int64_t> points;                           // spent ones by attribute code
    struct Weapon { int lev = 0; int64_t exp = 0; };
    std::map<int, Weapon> weapons;                           // by type
    std::map<int, int> fashions;                             // how often each was activated
    std::set<int> worn;
    int fashionLev = 0, fashionHide = 0;
    int64_t fashionExp = 0;
    std::map<int, int64_t> titles;                           // when they end
    int shownTitle = 0, renames = 0;
    int64_t hpPool = 100'000, mpPool = 50'000;

    void update(bool tells = true);                          // attributes and power, from all that gives some
    void tellOthers(const google::protobuf::Message& message);
    void tellAll(const google::protobuf::Message& message);

private:
    void create();
    void fitLevel();
    msg::BagItem* held(int bid);
    msg::BagItem& put(int bid, int64_t count);
    void tellQuantity(const msg::BagItem& item);
    Practice::Player* player_ = nullptr;
    std::map<int64_t, msg::BagItem> bag_;
    int64_t lastItem_ = 0;
    std::string killer_;
};
