// What the server knows of a role that plays, and the rules by which it changes. Other features change it through here:
// the role's own client and, where it shows, the others are told.
//
//     RoleRecord& role = RoleRecord::of(player);
//     role.addExp(350);
//     role.setHp(role.hp() - damage, "牛魔王");
#pragma once

#include <string_view>

#include "bag.pb.h"
#include "practice/Practice.h"
#include "role.pb.h"
#include "transfer.pb.h"

class RoleRecord {
public:
    static RoleRecord& of(Practice::Player& player);
    explicit RoleRecord(States& states);

    // What is stored of the role, in the form in which the client asks for it.
    msg::s10208& all;
    msg::s11341& fashion;
    msg::s11354& weapons;
    msg::s12801& titles;
    msg::s10241& points;                                     // spent ones by attribute code
    msg::s10223& pools;
    msg::KeptTransfer& transfer;

    msg::s10201& base() { return *all.mutable_base(); }
    int64_t hp() const { return all.info().hp(); }
    bool isDead() const { return all.base().status() == 2; }
    int sceneMode = 1;                                       // of the map it is on; the scene keeps it
    int slain = 0;                                           // the beasts that it has slain since the server's start
    int64_t lastFight = 0;                                   // when it last gave or took a blow
    int64_t awayTime = 0;                                    // before it came back, until that was made up for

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
    const msg::Bag& bag() const { return bag_; }

    int freePoints() const;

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
    msg::Bag& bag_;
    msg::KeptRole& kept_;
};

// What a role of that level has by nature, and its power.
msg::s10203 natureOf(int lev);
// What a stroke takes.
int64_t damageOf(int64_t attack, int64_t defence);
