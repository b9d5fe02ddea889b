/*
 * Looks up bosses, the maps they live on and the price of entry in the `boss` table. Floors and
 * entries count from 1 for callers and from 0 in the table, so the methods here convert both ways.
 */
#include "core/config/BossConfig.h"

#include <algorithm>

#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"

const Value& BossConfig::getBoss(int monBid) { return GetConfig("boss")["boss"][monBid]; }

BossConfig::Kind BossConfig::getKind(int monBid) {
    // Type 8 lies beyond the last kind, 7, and is shown with the relic bosses; other types are
    // taken over as they are.
    constexpr int kRelicToo = 8;
    const int type = getBoss(monBid)["showType"].toInt();
    return type == kRelicToo ? Relic : static_cast<Kind>(type);
}

Cell BossConfig::getCell(int monBid) { return {getBoss(monBid)["posX"].toInt(), getBoss(monBid)["posY"].toInt()}; }
std::string BossConfig::getName(int monBid) {
    const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(monBid);
    // A monster without a row gives an empty name.
    return monster ? fmt::format("{} Lv.{}", monster->name, monster->lev) : "";
}
const Value& BossConfig::getMisc() { return GetConfig("boss")["misc"]; }

namespace {

// Returns the first floor that passes: a match at index 2 gives 3, the number `getFloor` takes.
// The 0 for none must not be handed on to it.
template <class Test> int floorWhere(Test test) {  // counted from 1; 0: none
    const auto& floors = BossConfig::getFloors();
    const auto found = std::ranges::find_if(floors, test);
    return found == floors.end() ? 0 : static_cast<int>(found - floors.begin()) + 1;
}

}  // namespace

const std::vector<Value>& BossConfig::getFloors() { return GetConfig("boss")["home"].items(); }
const Value& BossConfig::getFloor(int floor) { return GetConfig("boss")["home"].at(static_cast<size_t>(floor) - 1); }
int BossConfig::getFloorOf(int monBid) {
    return floorWhere([monBid](const Value& floor) { return std::ranges::count(floor["boss"].items(), Value(monBid)) > 0; });
}
int BossConfig::getFloorByMap(int mapBid) {
    return floorWhere([mapBid](const Value& floor) { return floor["mapBid"].toInt() == mapBid; });
}

const Value& BossConfig::getHell() { return GetConfig("boss")["hell"].at(0); }
const Value& BossConfig::getRidge() { return GetConfig("boss")["ancient"].at(0); }
const Value& BossConfig::getRelic() { return GetConfig("boss")["relic"].at(0); }
// Looks through all the hell rows, while `getHell` gives only the first.
bool BossConfig::isHellMap(int mapBid) {
    return std::ranges::any_of(GetConfig("boss")["hell"].items(), [mapBid](const Value& map) { return map["mapBid"].toInt() == mapBid; });
}

const Value& BossConfig::getMapBosses(int mapBid) { return GetConfig("boss")["bossMap"][mapBid]; }
bool BossConfig::isCardFor(int cardBid, int mapBid) {
    return std::ranges::count(GetConfig("boss")["reliveItem"][cardBid]["map"].items(), Value(mapBid)) > 0;
}

const Value& BossConfig::getPrivateBosses() { return GetConfig("boss")["privateBoss"]; }
// The item and the gold are read from two lists at the same index, so these have to stay in step:
// entry 1 reads index 0 of both.
BossConfig::Ticket BossConfig::getPrivateTicket(int entry) {
    const auto at = static_cast<size_t>(entry) - 1;
    const Value& ticket = getMisc()["privateEnterItem"].at(at);
    return {.bid = ticket.at(1).toInt(), .num = ticket.at(2).toInt(), .gold = getMisc()["privateEnterGold"].at(at).at(1).toInt()};
}
