// What the server knows of a role that plays, and the rules by which it changes. Other features change it through here:
// the role's own client and, where it shows, the others are told.
//
//     RoleRecord& role = RoleRecord::of(player);
//     role.addExp(350);
//     role.setHp(role.hp() - damage, "牛魔王");
//
// What a feature gives a role it says in its own file: attributes, to which the power is counted, and what a new role holds.
// Some begin at a high level, and shall have something of the feature.
//
//     GIVES_ATTRS(Wings) { attrs.add(WingConfig::getWing(player.state<msg::s13901>().lev())["attr"]); }
//
//     NEW_ROLE {
//         if (role.base().lev() < 70) return;
//         player.state<msg::s13901>().set_lev(role.base().lev() / 10);
//         role.addItem(21000, 20);
//     }
//
// When they change, `role.update()` counts them anew and tells the player.
#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "bag.pb.h"
#include "core/config/GameConfig.h"
#include "core/item/Reward.h"
#include "equip.pb.h"
#include "practice/Practice.h"
#include "role.pb.h"
#include "scene.pb.h"
#include "transfer.pb.h"

// Attributes by their codes, and power that they don't tell.
struct Attrs {
    std::map<int, double> all;
    int64_t power = 0;
    void add(int code, double value) { all[code] += value; }
    void add(const Value& rows, double times = 1);  // of a table: [[1, 500], [3, 20]] or [{"code": 1, "value": 500}]
};

// So many of a kind, to be put or gained.
msg::BagItem itemOf(int bid, int64_t count, bool isBound = false);
msg::BagItem itemOf(const Reward& reward, int64_t times = 1);
// The stack that such an item joins; nothing when it needs a place of its own.
msg::BagItem* stackFor(google::protobuf::RepeatedPtrField<msg::BagItem>& items, const msg::BagItem& item);

class RoleRecord {
public:
    // Where attributes come from. Players compare their power from each: rows of `sysCompare` in the table `sns`.
    enum Source {
        Other,
        Equipment,
        Gems,
        Runes,
        Mounts,
        Pets,
        Wings,
        Fashions,
        Marriage,
        GodAnimals,
        SpiritWeapons,
        DanSoul,
        SpiritStones,
        DragonVeins
    };
    using GiveAttrs = void (*)(Practice::Player& player, RoleRecord& role, Attrs& attrs);
    using Begin = void (*)(Practice::Player& player, RoleRecord& role);
    static bool onAttrs(Source source, GiveAttrs give);  // what GIVES_ATTRS and NEW_ROLE register
    static bool onNewRole(Begin begin);
    static bool onNewLevel(Begin begin);  // NEW_LEVEL { ... }: what a feature does when a level is reached

    static RoleRecord& of(Practice::Player& player);
    explicit RoleRecord(States& states);

    // What is stored of the role, in the form in which the client asks for it.
    msg::s10208& all;
    msg::s11341& fashion;
    msg::s11354& weapons;
    msg::s12801& titles;
    msg::s10241& points;  // spent ones by attribute code
    msg::s10223& pools;
    msg::KeptTransfer& transfer;
    msg::s11383& souls;  // of its equipment's places

    msg::s10201& base() { return *all.mutable_base(); }
    int64_t hp() const { return all.info().hp(); }
    bool isDead() const { return all.base().status() == 2; }
    int sceneMode = 1;  // of the map it is on; the scene keeps it
    int slain = 0;  // the beasts that it has slain since the server's start
    int64_t lastFight = 0;  // when it last gave or took a blow
    int64_t awayTime = 0;  // before it came back, until that was made up for

    void addExp(int64_t exp, int rate = 0);  // and levels, when it is enough
    void addHuntExp(int64_t exp);  // of what was slain: some attributes bring more of it
    void addHuntCopper(int64_t copper);  // likewise
    void setLev(int lev);
    int64_t asset(int code) const;  // codes as in GameConfig::MoneyCodeMap
    void addAsset(int code, int64_t difference);
    bool pay(int code, int64_t price);  // false: not enough
    bool payGold(int64_t price);  // bound gold first

    void setHp(int64_t hp, std::string_view killer = "");  // at 0 it dies
    void tellDeath();  // to its client, also when it comes back dead
    void heal(int share = 100);  // that per cent of its life, from the HP pool, when there is less than the player wants
    void revive(int64_t hp);
    void wake();  // alive and well again, if it is dead, without having asked for it
    void show(int key, int64_t value);  // new looks
    void recover(int64_t life);  // what an attribute or a pet brings back

    // --- What it holds (bag.cpp): by bag code, "bag" where none is named
    msg::Bag* store(std::string_view bagCode);  // nothing for an unknown code
    const msg::Bag& bag() { return bag_; }
    int freeCells(std::string_view bagCode = GameConfig::BagCode::Bag);
    bool hasRoomFor(int bid) { return hasRoomFor({itemOf(bid, 1)}); }  // for one more of that kind
    bool hasRoomFor(const std::vector<msg::BagItem>& items);  // all of them
    int64_t itemNum(int bid);
    int64_t newItemId();
    void addItem(int bid, int64_t count);
    // Its client shows them, unless a window does. What finds no room comes by mail.
    void gain(const std::vector<msg::BagItem>& items, std::string_view bagCode = GameConfig::BagCode::Bag, bool isShown = true);
    void gainAll(const std::vector<Reward>& rewards);
    bool takeItem(int bid, int64_t count);  // false: not enough
    void take(std::string_view bagCode, const std::vector<msg::ItemSale>& parts);  // so many of each stack
    msg::BagItem* item(std::string_view bagCode, int64_t id);  // nothing when it isn't there
    void changed(msg::BagItem& piece, std::string_view bagCode);  // by forging: its scores, and the client's record
    void rateKings();  // whose scores grow with the level
    bool pays(int bid, int64_t count, int64_t goldForEach);  // in items, and in gold for those that are missing

    int freePoints() const;

    void update(bool tells = true);  // attributes and power, from all that gives some
    int64_t attr(int code) const;  // that features give; also of those that no record tells
    int64_t powerFrom(Source source);  // what of its power would be missing without it
    void tellOthers(const google::protobuf::Message& message);
    void tellAll(const google::protobuf::Message& message);

private:
    void create();
    Attrs attrs(Source without = Other);  // from all features
    msg::s10203 sum(Attrs attrs);  // with what it has by nature
    void fitLevel();
    void tellLevel();
    void fillBags();  // of a new role
    // Onto a stack of the same, or as one of its own.
    msg::BagItem& put(msg::BagItem item, std::string_view bagCode = GameConfig::BagCode::Bag);
    Practice::Player* player_ = nullptr;
    Attrs attrs_;  // at the last update
    msg::Bag& bag_;
    msg::KeptStores& stores_;  // all others
    msg::KeptRole& kept_;
};

int64_t expOfLevel(int lev);  // that leads from it to the next
// What a role of that level has by nature, and its power.
msg::s10203 natureOf(int lev);
// What a stroke takes.
int64_t damageOf(int64_t attack, int64_t defence);
// What somebody wears, a player or one of the server's people.
google::protobuf::RepeatedPtrField<msg::BagItem> wornBy(Practice& practice, const msg::SceneRole& who);
// Gives a piece of equipment its legendary attributes; as many as its quality brings, when no number is said.
void makeLegendary(msg::BagItem& piece, int stars = -1);

#define GIVES_ATTRS(source)                                                                                                \
    static void attrsOf##source(Practice::Player&, RoleRecord&, Attrs&);                                                   \
    [[maybe_unused]] static const bool attrsOf##source##_added = RoleRecord::onAttrs(RoleRecord::source, attrsOf##source); \
    static void attrsOf##source([[maybe_unused]] Practice::Player& player, [[maybe_unused]] RoleRecord& role, Attrs& attrs)
#define NEW_LEVEL                                                                         \
    static void newLevel(Practice::Player&, RoleRecord&);                                 \
    [[maybe_unused]] static const bool newLevel_added = RoleRecord::onNewLevel(newLevel); \
    static void newLevel([[maybe_unused]] Practice::Player& player, [[maybe_unused]] RoleRecord& role)
#define NEW_ROLE                                                                       \
    static void newRole(Practice::Player&, RoleRecord&);                               \
    [[maybe_unused]] static const bool newRole_added = RoleRecord::onNewRole(newRole); \
    static void newRole([[maybe_unused]] Practice::Player& player, [[maybe_unused]] RoleRecord& role)
