/*
 * Answers questions about runes and the tower from two tables, `rune` and `runeDrop`. Runes are
 * reached by an id built from type, quality and level, so a change of level means building another
 * id. The tips about locked slots and types first find the floor that opens them, then take its
 * name from the tower rows.
 */
#include "core/config/RuneConfig.h"

#include <ranges>

#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "engine/base/Format.h"

namespace {

constexpr int kHighestLevel = 50;

const Value& drop(std::string_view part) { return GetConfig("runeDrop")[part]; }
const Value& nth(std::string_view part, int number) { return drop(part).at(static_cast<size_t>(number) - 1); }  // counted from 1

// Both checks are needed: floor 0 means that no floor opens the slot, and a floor without a row
// has no name to show. Floor 34 fills in its row's name and the numeral for 4.
std::string posTip(int pos, int text) {
    const int floor = RuneConfig::getRunePosCost(pos);
    const Value& row = RuneConfig::getTowerData(floor);
    return floor && row ? ::fill(Language::get("rune", text), row["name"].text(), numToChar(floor % 10)) : "";
}

}  // namespace

const Value& RuneConfig::getRuneInfoById(int id) { return GetConfig("rune")[id]; }

// The `exp` of a row is a running total, so the level 1 row of the same type and quality is taken
// off.
int64_t RuneConfig::getCanAddExp(const Value& rune) {
    return rune["exp"].toInt64() - getRuneById(rune["type"].toInt(), rune["qly"].toInt(), 1)["exp"].toInt64();
}

// Climbs from the rune's own level while the difference between the running totals is covered by
// `exp`. With totals of 100, 250 and 500, a level 1 rune given 200 reaches level 2, as 150 is
// covered and 400 is not. The 50 left over is not reported.
const Value& RuneConfig::getExpCanUpLevData(int id, int64_t exp) {
    const Value& from = getRuneInfoById(id);
    const Value* reached = &from;
    for (int lev = from["lev"].toInt(); lev <= kHighestLevel; ++lev) {
        const Value& row = getRuneById(from["type"].toInt(), from["qly"].toInt(), lev);
        // A gap in the levels is stepped over and does not end the climb.
        if (!row) continue;
        if (row["exp"].toInt64() - from["exp"].toInt64() > exp) break;
        reached = &row;
    }
    return *reached;
}

int RuneConfig::getRunePosCost(int pos) { return nth("pos", pos).toInt(); }
int RuneConfig::getTypeFloor(int type) { return nth("lock", type).toInt(); }
std::string RuneConfig::getRuneTowerPosTip(int pos) { return posTip(pos, 17); }
std::string RuneConfig::getNextRunePosTip(int slots) { return posTip(slots + 1, 18); }

std::string RuneConfig::getRuneUnlockStr(int id) {
    const int floor = getTypeFloor(getRuneInfoById(id)["type"].toInt());
    return floor ? ::fill(Language::get("rune", 5), getTowerData(floor)["name"].text(), floor % 10) : Language::get("rune", 25);
}

const Value& RuneConfig::getAllType() { return drop("rune_all_type"); }
const Value& RuneConfig::getRuneDrop(int boxBid) { return drop("typeList")[boxBid]; }
const Value& RuneConfig::getRuneList() { return drop("rune_show"); }
const Value& RuneConfig::getExchangeList() { return drop("exchange"); }
// `kind` counts from 0, unlike slots and types, which go through nth.
const Value& RuneConfig::getRuneGetCostByType(int kind) { return drop("look").at(static_cast<size_t>(kind)); }

const Value& RuneConfig::getRuneComposeDataById(int id) { return drop("runeCompose")[id]; }

// A recipe is left out when its product has no row in `rune`; a group stays in the list even if it
// ends up empty.
std::vector<RuneConfig::ComposeGroup> RuneConfig::getRuneComposeGroup() {
    std::vector<ComposeGroup> groups;
    for (const Value& row : drop("runeGroupCompose").items()) {
        ComposeGroup& group = groups.emplace_back(ComposeGroup{row["major_name"].toText(), {}});
        for (const Value& id : row["ids"].items())
            if (const Value& recipe = getRuneComposeDataById(id.toInt()); getRuneInfoById(recipe["rune_id"].toInt()))
                group.group.push_back(recipe);
    }
    return groups;
}

// --- The tower

const Value& RuneConfig::getTowerData(int floor) { return drop("tower")[floor]; }
bool RuneConfig::getBtnConNoShow(int floor) { return drop("rune_tower_hide")[floor].toBool(); }

int RuneConfig::getNextRuneTower(int floor) {
    const Value& row = getTowerData(floor);
    if (!row) return 0;
    const int next = row["nextId"].toInt();
    return getTowerData(next) ? next : floor;
}

std::string RuneConfig::getRuneTowerName(int64_t floor) {
    // Reads the table directly, since getTowerData takes an int and would narrow the 64-bit floor.
    const Value& row = drop("tower")[floor];
    return row ? ::fill(Language::get("rune", 32), row["name"].text(), floor % 10) : std::to_string(floor);
}

std::vector<RuneConfig::Floor> RuneConfig::getCurRuneTowerData(int floor) {
    enum Show { Types = 1, Slots, Both };
    std::vector<Floor> floors;
    // The part shown is that of the next floor: if 18 leads to 21, class 2 is listed. At the top
    // the floor itself decides, and an unknown floor gives 0, which is raised to class 1.
    for (const Value& id : std::views::reverse(drop("towerClass")[std::max(getNextRuneTower(floor) / 10, 1)].items())) {
        const Value& row = getTowerData(id.toInt());
        const int title = row["showTitle"].toInt(), show = row["showType"].toInt();
        Floor& made = floors.emplace_back(
            Floor{.floor = id.toInt(), .showFloor = id.toInt() % 10, .rewardTitle = {}, .rewardText = {}, .reward = {}, .conf = row});
        // A positive title is put into text 9 as a numeral, 0 takes text 8 and a negative one text
        // 10.
        made.rewardTitle = title > 0 ? ::fill(Language::get("rune", 9), numToChar(title)) : Language::get("rune", title ? 10 : 8);
        if (show >= Types && show <= Both) made.rewardText = Language::get("rune", show == Types ? 12 : show == Slots ? 11 : 13);
        // `showArge` holds types first and slots second, but slots are added first, so they lead
        // the rewards when a floor opens both.
        if (show == Slots || show == Both)
            for (const Value& slot : row["showArge"].at(1).items()) made.reward.push_back({false, slot.toInt()});
        if (show == Types || show == Both)
            for (const Value& type : row["showArge"].at(0).items()) made.reward.push_back({true, type.toInt()});
    }
    return floors;
}
