// Runs through the dungeons: their waves and floors, what happens in them, and how they end.
#include "practice/Dungeons.h"

#include <cmath>

#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Clock.h"
#include "practice/Daily.h"
#include "practice/Land.h"
#include "practice/RoleRecord.h"
#include "practice/Tasks.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kGold = 2, kGoldBind = 3, kCoinBind = 5, kHonour = 13;
constexpr int kBeforeFirst = 3, kBetween = 2, kBetweenFloors = 5, kSiege = 20;        // seconds between waves; kSiege: in the shrine
constexpr double kLooks = 0.5;
constexpr int kBoss = 4, kTowerPlace = 9;                    // types of monsters and of elements
constexpr int kTowers = 3, kTowerReach = 12;
constexpr int64_t kTowerIds = 1'000'000;
constexpr int kDropChance = 25, kTeamBonus = 10;             // per cent; the latter for every companion
constexpr int kInspiration = 105060, kHelpHonour = 800;      // a buff; and for who helps without a run left
constexpr int kGradeTime[] = {40, 55, 70, 85};               // per cent of the time, up to which each grade can be had

constexpr int kWilds = 30800, kPalace = 26000, kPalaceMap = 31000;
constexpr std::pair<int, int> kMaps[] = {
    {DungeonType::demon, 30100}, {DungeonType::silkhole, 30200}, {DungeonType::shrine, 30300}, {DungeonType::mystery, 30400}, {DungeonType::pet, 30550},
    {DungeonType::trial, 30600}, {DungeonType::chapterSoul, 30700}, {DungeonType::privateboss, 30100}, {DungeonType::thunderTemple, 30950}, {45, 30700},
};

// Lines of the side panel that say what is to be slain, or follow the run.
enum Line { Slain = 1, Gained = 3, Bosses = 4, Chapter = 5, Team = 8, Waves = 15, FloorText = 16, Floors = 17 };

struct Wave { int line = 0, kind = 0, mon = 0, goal = 0; };

struct Run {
    int bid = 0, type = 0, floor = 1, firstFloor = 1;
    int map = 0, runs = 1;                                   // merged ones count as so many
    std::vector<Wave> waves;
    size_t wave = 0;                                         // that is on, or comes next
    int killed = 0;                                          // of it
    int64_t begin = 0, end = 0, next = 0;                    // next: when the wave comes; 0 while it is on
    bool isNewFloor = false, isOver = false, isPassed = false;
    int grade = 0;                                           // that was told last
    std::vector<msg::SceneRole> people;
    std::set<int64_t> helpers;                               // players without a run left
    int64_t exp = 0;
    msg::s11103 result;
    msg::s11160 drops;
    // In the shrine
    int towersLeft = 0, bosses = 0;
    std::vector<msg::SceneMon> towers;

    const Value& row() const { return DungConfig::getDataByBid(bid); }
    const Wave& now() const { return waves[wave % waves.size()]; }
    bool isEndless() const { return type == DungeonType::demon; }
    bool hasFloors() const { return waves[0].kind == Floors; }
};
struct Runs { std::map<int, Run> all; int last = 0; };

Run* find(Practice& practice, int copy) {
    auto& all = practice.state<Runs>().all;
    const auto run = all.find(copy);
    return run == all.end() ? nullptr : &run->second;
}
Run* runOf(Player& player) { return find(player.practice(), placeOf(player).copy); }
std::vector<Player*> playersIn(Practice& practice, int copy) {
    std::vector<Player*> players = practice.players();
    std::erase_if(players, [copy](Player* player) { return placeOf(*player).copy != copy; });
    return players;
}
void tell(Practice& practice, int copy, const google::protobuf::Message& message) {
    for (Player* player : playersIn(practice, copy)) player->send(message);
}
void say(Player& player, std::string_view text) {
    msg::s11000 said;
    said.set_type(1);
    said.set_msg(std::string(text));
    player.send(said);
}
bool payGold(RoleRecord& role, int64_t price) { return role.pay(kGoldBind, price) || role.pay(kGold, price); }

std::vector<Wave> wavesOf(const Value& row, int boss) {
    std::vector<Wave> waves;
    for (const Value& line : row["sideShow"].at(1).items()) {
        const int kind = line.at(1).toInt();
        const Value& args = line.at(2);
        const auto add = [&](int mon, int goal) { waves.push_back({line.at(0).toInt(), kind, mon, goal}); };
        if (kind == Slain) add(args.at(0).toInt(), args.at(1).toInt());
        else if (kind == Bosses) add(boss, args.at(1).toInt());
        else if (kind == Chapter) add(args.at(2).toInt(), 1);
        else if (kind == Waves)
            for (const Value& wave : args.items()) add(wave.at(1).toInt(), wave.at(3).toInt());
        else if (kind == Floors)
            for (const Value& floor : args.items()) add(floor.at(2).toInt(), floor.at(3).toInt());
    }
    std::erase_if(waves, [](const Wave& wave) { return wave.goal <= 0 || !ObjectsConfig::getConfigByBid<MonsterRow>(wave.mon); });
    return waves;
}

int mapOf(const Run& run) {
    const auto known = std::ranges::find(kMaps, run.type, &std::pair<int, int>::first);
    return run.type == DungeonType::palace ? kPalaceMap + run.bid - kPalace : known == std::end(kMaps) ? kWilds : known->second;
}

// --- What the players see

msg::s11158 sideOf(const Run& run) {
    msg::s11158 side;
    for (const Value& line : run.row()["sideShow"].at(1).items()) {
        auto* told = side.add_list();
        told->set_line(line.at(0).toInt());
        const auto mine = std::ranges::find(run.waves, told->line(), &Wave::line);
        switch (line.at(1).toInt()) {
            case Slain:
            case Bosses: told->add_val(mine - run.waves.begin() < static_cast<long>(run.wave) ? mine->goal : told->line() == run.now().line ? run.killed : 0); break;
            case Waves:
            case Floors: told->add_val(static_cast<int64_t>(run.wave % run.waves.size()) + 1), told->add_val(run.killed); break;
            case FloorText: told->add_val(run.floor); break;
            case Gained: told->add_val(run.exp); break;
            case Team: told->add_val(kTeamBonus * (static_cast<int64_t>(run.people.size() + run.helpers.size()))); break;
            default: told->add_val(0);
        }
    }
    return side;
}

// The shrine's next wave, and the towers that are left.
msg::s11164 siegeOf(const Run& run, int64_t now) {
    msg::s11164 siege;
    siege.set_tower_num(run.towersLeft);
    siege.set_next_sec(static_cast<int>(std::max<int64_t>(run.next - now, 0)));
    return siege;
}

// --- Grades: every wave has its share of the time

int64_t until(const Run& run, int grade) {
    const int64_t time = (run.end - run.begin) * static_cast<int64_t>(run.wave + 1) / static_cast<int64_t>(run.waves.size());
    return grade > static_cast<int>(std::size(kGradeTime)) ? run.end : run.begin + time * kGradeTime[grade - 1] / 100;
}
int gradeAt(const Run& run, int64_t now) {
    int grade = 1;
    while (grade <= static_cast<int>(std::size(kGradeTime)) && now > until(run, grade)) ++grade;
    return grade;
}
// Only some dungeons tell the grade while they are fought.
std::optional<msg::s11155> judgement(const Run& run, bool isNew) {
    const int wave = static_cast<int>(run.wave) + 1;
    if (run.next || !DungConfig::getBox("evaluate")[run.bid][run.floor][wave]) return {};
    msg::s11155 judged;
    judged.set_dung_bid(run.bid);
    judged.set_floor(run.floor);
    judged.set_wave(wave);
    judged.set_score(run.grade);
    judged.set_sec(until(run, run.grade));
    judged.set_type(isNew);
    return judged;
}
