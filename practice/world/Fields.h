// Maps of the practice server on which something is played: fights of guilds and of players, feasts, weddings. Each match has a copy of
// its map for itself, and the server's people fight along; some maps all share. A feature registers its field in its own file:
//
//     [[maybe_unused]] static const bool isField = Fields::add({.maps = {Fields::kCourt}, .isKnown = isKnown});
//
// What is played there outlasts the server where a feature keeps it as a protobuf message, `all` of them with the `copy` of each. Then
// those who were there are back on the field after a restart.
#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

#include "practice/world/Land.h"

namespace Fields {
// Their maps.
inline constexpr int kDefence = 30700;
inline constexpr int kLeague = 41200;
inline constexpr int kWar = 41220;
inline constexpr int kCourt = 41300;
inline constexpr int kDen = 41350;
inline constexpr int kPeak = 41400;
inline constexpr int kWorship = 41500;
inline constexpr int kWorldWorship = 41501;
inline constexpr int kDuel = 41600;
inline constexpr int kRealms = 41700;
inline constexpr int kWedding = 41800;

inline constexpr int64_t kShowsResult = 25;  // seconds before those who are still there are sent home

// What a field leaves out is there as everywhere else.
struct Field {
    std::vector<int> maps;
    bool (*isKnown)(Practice& practice, int copy) = nullptr;  // it always has that: who comes back to no known copy wakes up at home
    int camp = 0;  // a GameConfig::ModeEx, where everybody fights for a side
    bool (*isFought)(Practice& practice, int copy) = nullptr;  // and its people need not wait
    std::function<Cell(Practice& practice, int copy, const msg::SceneRole& who, Cell from)> goalOf = {};  // where one of the people goes next
    std::optional<Cell> (*campOf)(Practice::Player& player) = nullptr;  // where it revives
    // What one by the server's people costs; players are harder to beat. Nothing: as much as everywhere.
    std::function<std::optional<int64_t>(Practice& practice, const msg::SceneRole& by, const msg::SceneRole& foe, bool isPlayer)> blow = {};
    void (*slain)(
        Practice& practice, int copy, const msg::SceneRole& by) = nullptr;  // somebody of the other side; also for copies of other fields
    void (*struck)(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage) = nullptr;  // likewise
    bool (*mayTake)(Practice::Player& player, int thing) = nullptr;  // else it is told why not
    void (*taken)(Practice::Player& player, int thing) = nullptr;
    void (*fill)(Practice::Player& player, int copy) = nullptr;  // with the server's people, as the first one is back after a restart
    void (*missed)(Practice::Player& player, int copy) = nullptr;  // it was away when that ended: what it has earned there
};
bool add(const Field& field);

bool isOne(int map);
bool hasSides(int map);  // there everybody fights for one
bool isFought(Practice& practice, int copy);  // and its people need not wait
void slain(Practice& practice, int copy, const msg::SceneRole& by);  // somebody of the other side
void struck(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage);
Cell goalOf(Practice& practice, int map, int copy, const msg::SceneRole& who, Cell from);  // where one of the people goes next
std::optional<Cell> campOf(Practice::Player& player);  // where it revives; nothing elsewhere
std::optional<int64_t> blow(Practice& practice, int map, const msg::SceneRole& by, const msg::SceneRole& foe, bool isPlayer);
bool mayTake(Practice::Player& player, int thing);
void taken(Practice::Player& player, int thing);
int newCopy(Practice& practice);  // of a map, that no dungeon has
void note(Practice::Player& player, int map, int copy);  // where it is from now on, also while it is away
bool isLeft(Practice& practice, int copy);  // by everybody; who has lost the connection there is still awaited
void go(Practice::Player& player, int map, int copy, Cell cell, int side);  // keeps the way back
void goHome(Practice::Player& player);
void takeSide(Practice::Player& player, int camp, int side);  // camp: a GameConfig::ModeEx, 0: for none
// Whether an activity is open to the role, and that is news for its client.
bool isNews(Practice::Player& player, int activity, bool isOpen);
std::vector<Practice::Player*> playersIn(Practice& practice, int copy);
void tell(Practice& practice, int copy, const google::protobuf::Message& message);
// One of the guild's people, or where it has too few, anybody; as strong as suits roles of that level.
msg::SceneRole fighter(Practice& practice, int64_t gid, int number, int lev);
Cell placeIn(const Land& land, Cell camp, int number);  // of the people who wait there
// What is played in that copy, of a feature's state with `all`: a map by copy, or kept messages. Nothing for an unknown one.
template <class Played> auto* find(Practice& practice, int copy) {
    if constexpr (std::is_base_of_v<google::protobuf::Message, Played>) {
        auto& all = *practice.state<Played>().mutable_all();
        const auto found = std::ranges::find_if(all, [copy](const auto& one) { return one.copy() == copy; });
        return found == all.end() ? nullptr : &*found;
    } else {
        auto& all = practice.state<Played>().all;
        const auto found = all.find(copy);
        return found == all.end() ? nullptr : &found->second;
    }
}
// The kept match of that guild which began then; nothing before somebody has come.
template <class Played> auto* ofGuild(Practice& practice, int64_t gid, int64_t begin) {
    auto& all = *practice.state<Played>().mutable_all();
    const auto found = std::ranges::find_if(all, [=](const auto& one) { return one.gid() == gid && one.begin() == begin; });
    return found == all.end() ? nullptr : &*found;
}
// For Fields::add, of kept matches: it goes on, or shows its result.
template <class Played> bool isOpen(Practice& practice, int copy) {
    const auto* match = find<Played>(practice, copy);
    return match && (!match->over() || practice.time() < match->over() + kShowsResult);
}
// Who fights in a kept match; nothing for others.
auto* fighterIn(auto& match, int64_t rid) {
    auto& all = *match.mutable_fighters();
    const auto found = std::ranges::find_if(all, [rid](const auto& one) { return one.rid() == rid; });
    return found == all.end() ? nullptr : &*found;
}
void enlist(auto& match, const auto& who, int side) {  // also one who fought for the other side before
    auto* fighter = fighterIn(match, who.rid());
    if (!fighter) {
        fighter = match.add_fighters();
        fighter->set_rid(who.rid());
        fighter->set_name(who.name());
        fighter->set_srv_id(who.srv_id());
    }
    fighter->set_side(side);
}
// Closes the copies that everybody has left, once what was played there is over.
void sweepUp(Practice& practice, auto& fields, const auto& isOver) {
    const auto isSwept = [&](int copy, const auto& one) {
        if (!isOver(one) || !isLeft(practice, copy)) return false;
        Land::close(practice, copy);
        return true;
    };
    if constexpr (requires { fields.begin()->second; })
        std::erase_if(fields, [&](const auto& one) { return isSwept(one.first, one.second); });
    else
        fields.erase(std::remove_if(fields.begin(), fields.end(), [&](const auto& one) { return isSwept(one.copy(), one); }), fields.end());
}
}  // namespace Fields
