// Runs through the dungeons: their waves and floors, what happens in them, and how they end.
#include "practice/world/Dungeons.h"

#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/config/RuneConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Clock.h"
#include "practice/RoleRecord.h"
#include "practice/events/Daily.h"
#include "practice/events/Points.h"
#include "practice/items/Runes.h"
#include "practice/items/SpiritStones.h"
#include "practice/role/Feats.h"
#include "practice/story/Tasks.h"
#include "practice/world/Bosses.h"
#include "practice/world/Land.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kExp = 1, kGold = 2, kGoldBind = 3, kCoinBind = 5, kHonour = 13;
constexpr int kBeforeFirst = 3, kBetween = 2, kBetweenFloors = 5, kSiege = 20;  // seconds between waves; kSiege: in the shrine
constexpr double kLooks = 0.5, kHintStays = 4;
constexpr int kComesBack = 600;  // seconds in which a lost player still finds the result
constexpr int kBoss = 4, kTowerPlace = 9;  // types of monsters and of elements
constexpr int kChooses = 15, kChoice = 5;  // a couple, at the end: seconds, and how many of what both may choose
// At most three towers stand in one shrine run. The reach is handed to beastNear as the distance
// within which a tower finds its target.
constexpr int kTowers = 3, kTowerReach = 12;
// A tower's id is this number plus the id of the place it stands on, so towers on different places
// get different ids.
constexpr int64_t kTowerIds = 1'000'000;
constexpr int kDropChance = 25, kTeamBonus = 10;  // per cent; the latter for every companion
constexpr int kSummoned = 38063;  // the shrine's boss
constexpr int kInspiration = 105060, kHelpHonour = 800;  // a buff; and for who helps without a run left
// Grade 1 is the best and ends at 40 per cent, grade 4 ends at 85. Whoever is later than that has
// grade 5, one more than this table has entries.
constexpr int kGradeTime[] = {40, 55, 70, 85};  // per cent of the time, up to which each grade can be had

constexpr int kClassicsSoul = 45;  // a type of dungeons
constexpr int kWilds = 30800, kPalace = 26000, kPalaceMap = 31000;
// Searched by mapOf. A type that is missing here ends up on kWilds, except the palace, whose map
// follows from its bid.
constexpr std::pair<int, int> kMaps[] = {
    {DungeonType::demon, 30100},
    {DungeonType::silkhole, 30200},
    {DungeonType::shrine, 30300},
    {DungeonType::mystery, 30400},
    {DungeonType::pet, 30550},
    {DungeonType::trial, 30600},
    {DungeonType::chapterSoul, 30650},
    {DungeonType::privateboss, 30100},
    {DungeonType::thunderTemple, 30950},
    {kClassicsSoul, 30650},
    {DungeonType::runetower, 30900},
    {DungeonType::marry, 30650},
};

// Lines of the side panel that say what is to be slain, or follow the run.
enum Line { Slain = 1, Gained = 3, Bosses = 4, Chapter = 5, Team = 8, Waves = 15, FloorText = 16, Floors = 17 };

// One group of monsters to be slain. line is the row of the side panel it counts for, and several
// waves may share one; goal says how many of mon are summoned and must fall.
struct Wave {
    int line = 0, kind = 0, mon = 0, goal = 0;
};

// One visit to a dungeon, by one player or a team. It waits while next is set, fights while next
// is 0, and is finished once isOver is true. The players' timers move it on through goOn, kills
// through slain. prepare fills it before anyone enters, and it lives in AllRuns until sweepUp
// removes it.
struct Run {
    Practice& practice;
    int copy;  // of its map
    int bid = 0, type = 0, floor = 1, firstFloor = 1;
    int map = 0, runs = 1;  // merged ones count as so many
    std::vector<Wave> waves;
    size_t wave = 0;  // that is on, or comes next
    int killed = 0;  // of it
    int64_t begin = 0, end = 0, next = 0;  // next: when the wave comes; 0 while it is on
    bool isNewFloor = false, isOver = false, isPassed = false;
    int grade = 0;  // that was told last
    std::vector<msg::SceneRole> people;
    int members = 1;  // players and people
    int lev = 0;  // of the youngest player
    std::set<int64_t> helpers, choosers;  // players without a run left, and those who may still choose a reward
    std::map<int64_t, int> choices;  // of a couple
    int64_t exp = 0;
    msg::s11103 result;
    std::map<int64_t, msg::s11103> results;  // as each player was told
    std::set<int64_t> awaited;  // players who have not heard of the end
    msg::s11160 drops;
    // In the shrine
    int towersLeft = 0, bosses = 0;
    std::vector<msg::SceneMon> towers;

    // Looked up anew at each call, because prepare may exchange bid for that of another floor.
    const Value& row() const { return DungConfig::getDataByBid(bid); }
    // The endless waves count on past the end of the list and start over: with 3 waves, index 4
    // gives the second one again. waves must not be empty, which prepare sees to.
    const Wave& now() const { return waves[wave % waves.size()]; }
    bool isEndless() const { return type == DungeonType::demon; }
    bool isForCouples() const { return type == DungeonType::marry; }
    // The other two kinds get grade 1 whenever they are passed.
    bool isGraded() const { return !isEndless() && !isForCouples(); }
    // In per cent: a team of three has 20.
    int bonus() const { return kTeamBonus * (members - 1); }
    // A finished run is kept for players who have not heard of its end, but no longer than
    // kComesBack seconds after its time limit.
    bool isAwaiting() const { return isOver && !awaited.empty() && practice.time() < end + kComesBack; }
    bool hasFloors() const { return waves[0].kind == Floors; }
    bool climbs() const { return hasFloors() && type == kClassicsSoul; }  // from floor to floor without being asked
    int64_t time() const { return row()["timeLimit"].toInt64(300); }
    // end is set once, on entering, while take moves begin at each new floor. Counting back from
    // end therefore still gives the beginning of the whole run.
    int64_t start() const { return end - time(); }  // of the first floor

    // The map must have been set and entered before, as take does; the result of find is used
    // without a check.
    Land& land() const { return *Land::find(practice, map, copy); }
    // Only players whose place has this run's copy number. Whoever has gone elsewhere no longer
    // gets its messages or rewards.
    std::vector<Player*> players() const {
        std::vector<Player*> players = practice.players();
        std::erase_if(players, [this](Player* player) { return placeOf(*player).copy != copy; });
        return players;
    }
    void tell(const google::protobuf::Message& message) const {
        for (Player* player : players()) player->send(message);
    }
};
// A map keeps its entries where they are when others come or go, so a Run pointer holds until that
// very run is erased. Copies are numbered from 1, which leaves 0 for places that belong to no run.
struct AllRuns {
    std::map<int, Run> all;
    int last = 0;
};

// Gives null for a copy without a run, and callers must expect that. The pointer must not be used
// after sweepUp, which may erase the run.
Run* find(Practice& practice, int copy) {
    auto& all = practice.state<AllRuns>().all;
    const auto run = all.find(copy);
    return run == all.end() ? nullptr : &run->second;
}
// The run is found through the player's place alone, so once a player has been moved out it can no
// longer be reached this way.
Run* runOf(Player& player) { return find(player.practice(), placeOf(player).copy); }

void addTo(auto& counts, int key, auto more) {  // so many more of something
    auto& entry = entryOf(counts, key);
    entry.set_num(entry.num() + more);
}

// Turns the panel's lines into one flat list, in the order in which they are fought. A line of
// Slain, Bosses or Chapter gives one wave, a line of Waves or Floors one for each of its entries.
// The monster for Bosses is not in the table but comes from the caller.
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
    // A wave without a goal or with an unknown monster would summon nothing, so no kill could ever
    // complete it and the run would stand still.
    std::erase_if(waves, [](const Wave& wave) { return wave.goal <= 0 || !ObjectsConfig::getConfigByBid<MonsterRow>(wave.mon); });
    return waves;
}

// Palace dungeons have a map each, at the same distance from the base as their bid: 26003 leads to
// 31003. All other types share one map per type.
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
        // The first wave that belongs to this line; lines that only follow the run have none, and
        // the cases below that need it are those of single waves.
        const auto mine = std::ranges::find(run.waves, told->line(), &Wave::line);
        switch (line.at(1).toInt()) {
            case Slain:
            case Bosses:
                // Finished waves show their full goal, the current one its kills so far, later
                // ones 0. In the second of three waves with 4 slain, the lines read goal, 4 and 0.
                told->add_val(mine - run.waves.begin() < static_cast<long>(run.wave) ? mine->goal
                        : told->line() == run.now().line                             ? run.killed
                                                                                     : 0);
                break;
            case Waves:
            // The wave's number is told from 1 and starts over with the list in endless dungeons.
            case Floors: told->add_val(static_cast<int64_t>(run.wave % run.waves.size()) + 1), told->add_val(run.killed); break;
            case FloorText: told->add_val(run.floor); break;
            case Gained: told->add_val(run.exp); break;
            case Team: told->add_val(run.bonus()); break;
            default: told->add_val(0);
        }
    }
    return side;
}

// The shrine's next wave, and the towers that are left.
msg::s11164 siegeOf(const Run& run) {
    msg::s11164 siege;
    siege.set_tower_num(run.towersLeft);
    // While a wave is on, next is 0 and the difference negative, so the client is told 0 seconds.
    siege.set_next_sec(static_cast<int>(std::max<int64_t>(run.next - run.practice.time(), 0)));
    return siege;
}

// --- Grades: every wave has its share of the time

int64_t until(const Run& run, int grade) {
    // The share grows with the waves: of 600 seconds and 3 waves, the second wave may use 400 in
    // all. Its grade 1 then lasts until 160 seconds after the start, grade 4 until 340, and grade
    // 5 until the end of the run.
    const int64_t share = run.time() * static_cast<int64_t>(run.wave + 1) / static_cast<int64_t>(run.waves.size());
    return grade > static_cast<int>(std::size(kGradeTime)) ? run.end : run.start() + share * kGradeTime[grade - 1] / 100;
}
// Takes the first grade whose limit has not passed; the limit's own second still counts for it. As
// the limits rise with the wave, the grade can get better again when a new wave begins.
int gradeNow(const Run& run) {
    int grade = 1;
    while (grade <= static_cast<int>(std::size(kGradeTime)) && run.practice.time() > until(run, grade)) ++grade;
    return grade;
}
// Only some dungeons tell the grade while they are fought.
std::optional<msg::s11155> judgement(const Run& run, bool isNew) {
    const int wave = static_cast<int>(run.wave) + 1;
    // Between waves there is nothing to judge. Callers must therefore have set next to 0 before
    // they expect an answer for a new wave.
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

// The grade is stored even if this dungeon does not show it, so that goOn sees a change only once.
// It has to be stored first, since judgement reads it.
void judge(Run& run, bool isNew) {
    run.grade = gradeNow(run);
    if (const auto judged = judgement(run, isNew)) run.tell(*judged);
}

// --- How a run goes on

// Around the middle of the map, and not where the players arrive.
Cell somewhere(const Run& run) {
    constexpr int kNear = 6, kFar = 14;
    const Land& land = run.land();
    const Cell middle = land.bornCell();
    // A cell must be at least 6 from the middle, open, and connected to it by a way, or the
    // monster could not be reached. After 60 failed tries the middle itself is used, so there is
    // always a cell.
    for (int tries = 0; tries < 60; ++tries) {
        const Cell there{middle.x + run.practice.random(-kFar, kFar), middle.y + run.practice.random(-kFar, kFar)};
        if (MapPoint::getDistance(there, middle) >= kNear && land.isOpen(there) && land.ways().isReachable(there, middle)) return there;
    }
    return middle;
}

// Each floor of the rune tower is five levels above the last one.
int levOfTower(int floor) { return 55 + 5 * ((floor / 10 - 1) * 8 + floor % 10); }

// Puts the wave's monsters on the map, and announces a boss to everyone in the run. An unknown
// monster is passed over.
void summon(const Run& run, int mon, int count) {
    const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(mon);
    if (!monster) return;
    // A boss for one player alone is as strong as its table says, the others are as their dungeon wants them. The endless waves suit
    // the players, who learn from them as much as from others of their level.
    const int lev = run.type == DungeonType::privateboss ? 0
        : run.type == DungeonType::runetower             ? levOfTower(run.floor)
        : run.isEndless()                                ? run.lev
                                                         : run.row()["lev"].toInt(monster->lev);
    // Each monster gets a cell of its own by chance, but all share one level. In the rune tower
    // floor 11 gives level 60 and floor 21 level 100.
    for (int i = 0; i < count; ++i) run.land().summon(mon, somewhere(run), lev);
    if (monster->type != kBoss) return;
    msg::s11109 hint;
    hint.set_msg(monster->name + "现身了！");
    for (Player* player : run.players()) {
        player->send(hint);
        // The empty message follows four seconds after the hint. slain sends the same one when a
        // boss falls earlier.
        player->after(kHintStays, [player] { player->send(msg::s11109()); });
    }
}

// All players and people come to the floor.
void take(const std::vector<Player*>& players, Run& run) {
    // The map has to be set first, because run.land() finds the land by it. This runs on entering
    // and again for each floor that is climbed to.
    run.map = mapOf(run);
    // Only begin and next are set anew here. end stays, so all the floors of a climb share one
    // time limit.
    run.begin = run.practice.time() + kBeforeFirst;
    run.next = run.begin + (run.type == DungeonType::shrine ? kSiege : 0);
    for (Player* player : players) Land::enter(*player, run.map, nullptr, run.copy);
    // The people join after the players have entered, when the land of this copy can be found.
    for (const msg::SceneRole& person : run.people) run.land().join(person, somewhere(run));
}

// Gives the reason why the player may not enter, or nothing if the level suffices. refusal and
// prepare answer in the same way.
std::string tooYoung(Player& player, const Value& row) {
    return RoleRecord::of(player).base().lev() < row["lev"].toInt() ? fmt::format("等级达到{}级方可进入", row["lev"].toInt()) : "";
}

msg::s11166 choiceOf(const Run& run) {
    msg::s11166 choice;
    for (const Value& item : run.row()["showReward"].items()) {
        auto* one = choice.add_items();
        one->set_item_bid(item.at(0).toInt());
        // A couple gets 5 for each merged run, so 10 for two; other choices are of single items.
        one->set_num(run.isForCouples() ? kChoice * run.runs : 1);
    }
    return choice;
}

// What one of the players has won; whoever has no connection at the end is told on coming back.
void reward(Run& run, Player& player) {
    const int64_t rid = player.role().rid();
    const int grade = run.result.evaluate();
    auto& kept = player.state<msg::KeptDungeons>();
    // A copy of what finish has put together for everyone. What is added below belongs to this
    // player and must not reach the others.
    msg::s11103 result = run.result;
    // Whether another floor can follow this one. In the mystery dungeon that takes grade 1, a next
    // floor in the table and a sufficient level; elsewhere only a floor that is left.
    const auto mayGoOn = [&] {
        const Value& nextFloor = DungConfig::getBox("demon")[run.floor + 1];
        if (run.type == DungeonType::mystery)
            return grade == 1 && nextFloor && tooYoung(player, DungConfig::getDataByBid(nextFloor["dungBid"].toInt())).empty();
        return run.hasFloors() && run.wave + 1 < run.waves.size();
    };
    // 1 means passed, 2 passed with a next floor open to this player.
    if (run.isPassed) result.set_is_pass(1 + mayGoOn());
    *result.mutable_drop() = run.drops.list();
    msg::DungeonSweep won;
    // A helper gets honour alone: no grade is kept, no task or feat counts, and the dungeon's own
    // rewards are left out.
    if (run.isPassed && run.helpers.contains(rid)) {
        RoleRecord::of(player).addAsset(kHonour, kHelpHonour);
        addTo(*won.mutable_assets(), kHonour, kHelpHonour);
    } else if (run.isPassed) {
        // Asked before keepGrade, which records this very pass.
        result.set_is_first_pass(!Dungeons::gradeOf(player, run.bid));
        Dungeons::keepGrade(player, run.bid, grade);
        won = Dungeons::reward(player, run.bid, grade, run.runs);
        // These items are handed over here, and noted in won as well so that the result lists
        // them.
        for (const int bid : Bosses::dropsOfPrivate(player, run.waves[0].mon)) {
            RoleRecord::of(player).addItem(bid, 1);
            addTo(*won.mutable_gain_list(), bid, 1);
        }
        Tasks::passed(player, run.bid);
        countFeat(player, "dungeons");
        earnPoints(player, Aim::Dungeon);
        if (run.type == DungeonType::demon) earnPoints(player, Aim::Abyss);
        if (run.type == DungeonType::trial) Daily::done(player, Daily::Trial), earnPoints(player, Aim::Trial);
        if (run.type == DungeonType::runetower) rewardRuneTower(player, run.floor, result);
        // The larger value is kept, so fighting a lower floor again does not close higher ones.
        // prepare lets a player begin at most one floor above it.
        if (run.type == DungeonType::mystery) kept.set_mystery_floor(std::max(kept.mystery_floor(), run.floor));
    }
    const msg::s11166 choice = choiceOf(run);
    // A player who was away when the choice was offered has none yet and gets the first item.
    // try_emplace leaves a choice that was made as it is.
    if (run.isPassed && run.isForCouples()) run.choices.try_emplace(rid, choice.items(0).item_bid());
    // For a couple this holds both players' choices. In other dungeons choices holds only what
    // finish filled in for players who had not chosen, as c11166 hands over a chosen item at once.
    if (const auto chosen = run.choices.find(rid); chosen != run.choices.end()) {
        // Doubled if both chose the same: 5 become 10.
        const int64_t num = int64_t{choice.items(0).num()} * (1 + run.result.is_same_choose());
        RoleRecord::of(player).addItem(chosen->second, num);
        addTo(*won.mutable_gain_list(), chosen->second, num);
    }
    for (const msg::DungeonItem& item : won.gain_list()) addTo(*result.mutable_drop(), item.item_bid(), item.num());
    result.mutable_asset()->MergeFrom(won.assets());
    addTo(*result.mutable_asset(), kExp, run.exp);
    if (run.isEndless()) {
        // The result carries the record as it was before this run, so it must be read before the
        // next line raises it.
        result.set_evil_exp(kept.record());
        kept.set_record(std::max(kept.record(), run.exp));
    }
    // From here the run need not be kept for this player any longer.
    run.awaited.erase(rid);
    // The run has been used up; with paid still set, a restart would give it back although it was
    // rewarded.
    kept.clear_paid();
    // What was sent is kept, and c10302 sends it again to a player who comes back instead of
    // rewarding twice.
    player.send(run.results[rid] = result);
}

// Ends a run once. It first settles everything the players share, the grade, the open choices and
// whether they match, and then rewards those present. The order matters, because reward reads all
// of it.
void finish(Run& run, bool isPassed) {
    // Set before anything else, since goOn and slain do nothing more to a run that is over.
    run.isOver = true;
    run.isPassed = isPassed;
    const int grade = isPassed && run.isGraded() ? gradeNow(run) : 1;
    run.result.set_dung_bid(run.bid);
    run.result.set_is_pass(isPassed);
    run.result.set_pass_time(static_cast<int>(std::max<int64_t>(run.practice.time() - run.start(), 0)));
    run.result.set_floor(run.floor);
    run.result.set_floor_start(run.firstFloor);
    // A failed run has grade 5, the one behind all the limits, however little time it took.
    run.result.set_evaluate(isPassed ? grade : static_cast<int>(std::size(kGradeTime)) + 1);
    // Whoever has not chosen gets the first one.
    for (const int64_t rid : run.choosers) run.choices[rid] = choiceOf(run).items(0).item_bid();
    run.choosers.clear();
    // A single choice matches nobody, so at least two are needed.
    const bool isSame = run.isForCouples() && run.choices.size() > 1 &&
        std::ranges::all_of(run.choices, [&run](const auto& one) { return one.second == run.choices.begin()->second; });
    run.result.set_is_same_choose(isSame);
    // Players who are away stay in awaited. c10302 calls reward for them when they return.
    for (Player* player : run.players()) reward(run, *player);
}

// Gives each player present the right to choose once; c11166 takes it away again.
void offerChoice(Run& run) {
    const msg::s11166 choice = choiceOf(run);
    for (Player* player : run.players()) run.choosers.insert(player->role().rid());
    // People who are no players cannot answer, so a couple's companion picks by chance at once.
    // Such a choice still counts when finish compares the two.
    if (run.isForCouples())
        for (const msg::SceneRole& person : run.people)
            run.choices[person.rid()] = choice.items(run.practice.random(0, choice.items_size() - 1)).item_bid();
    run.tell(choice);
}

// The wave lies slain.
void advance(Run& run) {
    // The last wave of a couple does not end the run. next now serves as the deadline of the
    // choice, and goOn finishes when it has passed or the player has chosen.
    if (run.isForCouples() && run.wave + 1 == run.waves.size()) {
        run.next = run.practice.time() + kChooses;
        return offerChoice(run);
    }
    // Endless waves end only by time. Floors that are not climbed by themselves end with each
    // floor, and the next one is a new run through Dungeons::enter.
    if (!run.isEndless() && (run.wave + 1 == run.waves.size() || (run.hasFloors() && !run.climbs()))) return finish(run, true);
    run.killed = 0;
    // For endless waves this grows past the size of the list, which now() allows for.
    ++run.wave;
    // After a climbed floor the 5 seconds here are followed by the 3 of take, so the next monsters
    // come about 8 seconds later.
    run.next = run.practice.time() + (run.climbs() ? kBetweenFloors : run.type == DungeonType::shrine ? kSiege : kBetween);
    run.isNewFloor = run.climbs();
    if (run.isNewFloor) {
        msg::s11104 result;
        result.set_dung_bid(run.bid);
        // The message names the floor just finished; the increment then makes the next one current
        // before take and summon use it.
        result.set_floor(run.floor++);
        result.set_next_time(run.next);
        *result.mutable_drop() = run.drops.list();
        addTo(*result.mutable_asset(), kExp, run.exp);
        run.tell(result);
        // wave has been raised already, so this is the choice after the first floor. It runs
        // beside the fight and does not stop it.
        if (run.wave == 1) offerChoice(run);
    }
    if (run.type == DungeonType::shrine) run.tell(siegeOf(run));
}

// What may fall to the players from that monster.
std::vector<int> dropsOf(const Run& run, int mon) {
    // The first source that has something counts: the shrine's own list for its summoned boss,
    // then the test bosses' table, then the rewards that the dungeon shows.
    std::vector<int> drops;
    if (mon == kSummoned)
        for (const Value& item : GetConfig("misc")["hall_boss_drop"].items()) drops.push_back(item.toInt());
    if (!drops.empty()) return drops;
    for (const Value& boss : DungConfig::getTestBossConf().items())
        if (boss["bid"].toInt() == run.bid)
            for (const Value& item : boss["dropItem"].items()) drops.push_back(item.toInt());
    if (drops.empty())
        for (const Value& reward : run.row()["showReward"].items()) drops.push_back(reward.at(0).toInt());
    return drops;
}

// A tower strikes the nearest beast.
void strike(const Run& run) {
    // Called from goOn while a wave is on. A blow may kill, and that may move the run on or end
    // it.
    for (const msg::SceneMon& tower : run.towers)
        if (Land::Beast* beast = run.land().beastNear({tower.x(), tower.y()}, kTowerReach))
            run.land().hurt(*beast, damageOf(natureOf(tower.lev()).atk_min(), beast->defence));
}

// Called by the timer of each player in the run, so it may run several times in one interval. Each
// step is therefore tied to the run's state, which changes at once, so a second call does not
// repeat a wave or an end.
void goOn(Run& run) {
    const int64_t now = run.practice.time();
    if (run.isOver) return;
    // Once a couple's choice has been offered, nothing else is looked at, and the time limit can
    // no longer turn the victory into a failure.
    if (run.isForCouples() && run.choosers.size() + run.choices.size() > 0) {
        if (run.choosers.empty() || now >= run.next) finish(run, true);
        return;
    }
    // When the time is up, only endless dungeons count as passed.
    if (now >= run.end) return finish(run, run.isEndless());
    if (!run.next) {
        strike(run);
        // isOver is asked again because strike may have ended the run. judge is called only on a
        // change, so the players are not told the same grade at every look.
        if (!run.isOver && run.grade != gradeNow(run)) judge(run, false);
    } else if (now >= run.next && std::exchange(run.isNewFloor, false)) take(run.players(), run);
    else if (now >= run.next) {
        // Marks the wave as on. This must come before judge, which tells nothing while next is
        // set, and slain counts no kills for the wave until then.
        run.next = 0;
        summon(run, run.now().mon, run.now().goal);
        judge(run, true);
        if (run.type == DungeonType::shrine) run.tell(siegeOf(run));
    }
}

// --- Who may enter, and what it costs

bool isOpen(const Value& row, int64_t time) {
    // Compares minutes since midnight, the end excluded: a range from 12:00 to 14:00 holds at 720
    // but not at 840. Each range has to begin and end on the same day.
    const std::tm now = Clock::local(time);
    const auto minutes = [](const Value& at) { return at.at(0).toInt() * 60 + at.at(1).toInt(); };
    const auto holds = [&](const Value& range) {
        return minutes(range.at(0)) <= now.tm_hour * 60 + now.tm_min && now.tm_hour * 60 + now.tm_min < minutes(range.at(1));
    };
    // A dungeon without times is open at all hours.
    return row["openTime"].empty() || std::ranges::any_of(row["openTime"].items(), holds);
}

int64_t goldOfMerge(const Value& row) {
    return GetConfig("misc")[row["type"].toInt() == DungeonType::marry ? "marry_compose_gold" : "compose_gold"].toInt64();
}

// Of that dungeon, that it has paid for before a restart.
int freeRuns(Player& player, int dungBid) {
    // owed holds the bid once for each run that is owed, so the count is the number of free runs.
    return static_cast<int>(std::ranges::count(player.state<msg::KeptDungeons>().owed(), dungBid));
}
// The first run costs nothing more than its entry.
int64_t goldFor(const Value& row, int runs, int free) { return goldOfMerge(row) * std::max(runs - std::max(free, 1), 0); }

// Gives the first reason why the player may not begin these runs. It is asked for every player
// before pay takes anything from one of them.
std::string refusal(Player& player, const Value& row, int runs) {
    if (std::string why = tooYoung(player, row); !why.empty()) return why;
    RoleRecord& role = RoleRecord::of(player);
    const int bid = row["bid"].toInt(), type = row["type"].toInt(), before = row["preBid"].toInt();
    const Value& cost = row["enterCost"];
    if (Dungeons::isFought(player)) return "正在其他副本之中";
    // Only the best grade in the dungeon before opens this one; a mere pass is not enough.
    if (before && Dungeons::gradeOf(player, before) != 1)
        return fmt::format("需先以S级评价通关{}", DungConfig::getDataByBid(before)["name"].text());
    if (!isOpen(row, player.practice().time())) return "开放时间为" + DungConfig::getDungOpenTime(bid);
    if (Dungeons::coolUntil(player, bid) > player.practice().time()) return "副本冷却中，请稍后再来";
    // A trial lets in players without enough runs left. pay then makes helpers of them.
    if (const auto left = Dungeons::runsOf(player, bid); left.isLimited && left.left < runs && type != DungeonType::trial)
        return "今日次数已用完";
    const int free = freeRuns(player, bid);
    // Owed runs need no entry items: of three runs with one owed, two are paid. More owed runs
    // than are begun make the product negative, which refuses nobody.
    if (role.itemNum(cost.at(0).toInt()) < cost.at(1).toInt64() * (runs - free))
        return fmt::format("{}不足", ItemConfig::infoOf(cost.at(0).toInt()).name);
    if (role.asset(kGold) + role.asset(kGoldBind) < goldFor(row, runs, free)) return "元宝不足";
    // Stands last, so that it is reached only when nothing else refuses. An owed run skips it.
    return type == DungeonType::privateboss && !free ? Bosses::payForPrivate(player) : "";
}

// What the run consists of, and on which floor it begins. Gives the reason if there is none to begin.
std::string prepare(Run& run, Player& leader, int floor, int npc) {
    // The steps build on each other: bid and floor must be settled before the waves are read, and
    // the waves before the floor is fitted to them.
    run.type = run.row()["type"].toInt();
    if (run.type == DungeonType::mystery) {  // its floors are dungeons of their own
        const auto& floors = DungConfig::getBox("demon").entries();
        const auto own = std::ranges::find_if(floors, [&run](const auto& one) { return one.second["dungBid"].toInt() == run.bid; });
        // The floor that was asked for counts only if it lies above the dungeon's own. That one is
        // its position in the table, counted from 1.
        run.floor = std::max(floor, own == floors.end() ? 1 : static_cast<int>(own - floors.begin()) + 1);
        if (run.floor > leader.state<msg::KeptDungeons>().mystery_floor() + 1) return "请先通关前一层";
        // From here row() gives the dungeon of that floor, not the one that was asked for.
        run.bid = DungConfig::getBox("demon")[run.floor]["dungBid"].toInt();
    }
    if (run.type == DungeonType::runetower) {
        // The floor that was asked for plays no part: it follows from the leader's progress. If
        // the next floor is the same as the present one, the top is reached.
        run.floor = RuneConfig::getNextRuneTower(runeTowerFloor(leader));
        if (run.floor == runeTowerFloor(leader)) return "您已登上塔顶";
    }
    // npc becomes the monster of a Bosses line. If it is unknown the wave is dropped, and a
    // dungeon with no other wave is refused.
    run.waves = wavesOf(run.row(), npc);
    if (run.waves.empty()) return "该副本尚未开启";
    if (run.hasFloors()) run.floor = std::clamp(floor, 1, static_cast<int>(run.waves.size()));
    const Run* last = runOf(leader);
    if (last && !last->isOver) return "您已身在副本之中";
    // A player goes on only straight from a passed run of the same type to exactly the next floor.
    // The finished run must still exist, as it is where this is read from.
    const bool goesOn = last && last->isPassed && last->type == run.type && last->floor + 1 == run.floor;
    if (run.hasFloors()) {
        // Whoever does not go on begins at the first floor, whatever the request says.
        if (!goesOn) run.floor = 1;
        run.wave = static_cast<size_t>(run.floor) - 1;
    }
    // Handed on from run to run. If floor is greater than this, enter knows that the visit has
    // been paid for.
    run.firstFloor = goesOn ? last->firstFloor : run.floor;
    run.runs = Dungeons::mergedRuns(leader, run.type);
    // Merging takes no more runs than are left: three with two left become two. At least one
    // remains even with none left; whether that player may enter is for refusal to say.
    if (const auto left = Dungeons::runsOf(leader, run.bid); left.isLimited) run.runs = std::clamp(run.runs, 1, std::max(left.left, 1));
    return "";
}

// --- Inspirations

struct Inspiration {
    // What a dungeon offers: the buff, how many inspirations in all, how many of them for copper,
    // and the price of one of each kind. A buff of 0 means that there are none.
    int buff = 0, most = 0, mostForCopper = 0;
    int64_t copper = 0, gold = 0;
};
Inspiration inspirationOf(int type) {
    const Value& misc = GetConfig("misc");
    const auto of = [&misc](const char* key) { return misc[key].toInt(); };
    if (type == DungeonType::demon) return {kInspiration, of("buff_cnt"), of("buff_coin_cnt"), of("buff_coin_cost"), of("buff_gold_cost")};
    if (type == DungeonType::thunderTemple) return {of("temple_buff"), of("temple_buff_cnt"), 0, 0, of("temple_buff_gold")};
    return {};
}

// Both kinds together, those for gold and those for copper.
int inspirationsOf(Player& player) {
    int all = 0;
    for (const msg::Inspired& kind : player.state<msg::s11153>().list()) all += kind.num();
    return all;
}

// The buff's multiple is the number of inspirations, so it must be sent again after each change.
void showInspirations(Player& player, int dungType) {
    RoleRecord& role = RoleRecord::of(player);
    entryOf(*role.all.mutable_buffs(), inspirationOf(dungType).buff).set_multiple(inspirationsOf(player));
    player.send(role.all);
}

// They end with the run.
void endInspirations(Player& player) {
    if (!inspirationsOf(player)) return;
    player.state<msg::s11153>().Clear();
    RoleRecord& role = RoleRecord::of(player);
    // Both buffs go, whichever dungeon it was, since the run may already be gone and its type with
    // it.
    const int kinds[] = {inspirationOf(DungeonType::demon).buff, inspirationOf(DungeonType::thunderTemple).buff};
    auto& buffs = *role.all.mutable_buffs();
    buffs.erase(std::remove_if(buffs.begin(), buffs.end(), [&](const msg::RoleBuff& buff) { return std::ranges::count(kinds, buff.bid()); }),
        buffs.end());
    player.send(role.all);
}

// --- What a run costs

void pay(Player& player, const Value& row, Run& run) {
    RoleRecord& role = RoleRecord::of(player);
    auto& kept = player.state<msg::KeptDungeons>();
    // Must be read before useRuns changes it.
    const auto left = Dungeons::runsOf(player, run.bid);
    // A helper uses up no run. reward later finds the player in helpers and gives honour instead
    // of the dungeon's rewards.
    const bool helps = left.isLimited && left.left < run.runs;
    if (helps) run.helpers.insert(player.role().rid());
    else Dungeons::useRuns(player, run.bid, run.runs);
    // paid and runs note what giveBack must return if the server restarts before the run ends. A
    // helper has used 0 runs but is noted all the same.
    kept.set_paid(run.bid);
    kept.set_runs(helps ? 0 : run.runs);
    // No more than are begun now; the rest stays owed. Each round of the loop strikes out one
    // entry, and as free is at most their count, each search finds one.
    const int free = std::min(freeRuns(player, run.bid), run.runs);
    auto& owed = *kept.mutable_owed();
    for (int i = 0; i < free; ++i) owed.erase(std::ranges::find(owed, run.bid));
    role.takeItem(row["enterCost"].at(0).toInt(), row["enterCost"].at(1).toInt64() * (run.runs - free));
    role.payGold(goldFor(row, run.runs, free));
    // Inspirations that giveBack set aside return only with an owed run of the same dungeon. They
    // are erased here so that they hold once.
    const auto inspired = kept.inspired().find(run.bid);
    if (!free || inspired == kept.inspired().end()) return;
    player.state<msg::s11153>() = inspired->second;
    kept.mutable_inspired()->erase(run.bid);
    showInspirations(player, run.type);
}

// A restart of the server has ended its run: that can be begun again, and costs nothing. What was bought for it still holds there.
void giveBack(Player& player) {
    auto& kept = player.state<msg::KeptDungeons>();
    if (!kept.paid()) return;
    // A negative number returns the runs that were used, none for a helper.
    Dungeons::useRuns(player, kept.paid(), -kept.runs());
    // At least one run is owed, so that a helper too may enter again without paying the entry.
    for (int i = 0; i < std::max(kept.runs(), 1); ++i) kept.add_owed(kept.paid());
    // Set aside before the caller ends the inspirations; pay puts them back.
    if (inspirationsOf(player)) (*kept.mutable_inspired())[kept.paid()] = player.state<msg::s11153>();
}

// --- Out

void goHome(Player& player) {
    auto& kept = player.state<msg::KeptDungeons>();
    // A player who leaves by choice gets nothing back after a restart.
    kept.clear_paid();
    // Must come before Land::enter, which changes the place by which runOf finds the run.
    if (const Run* run = runOf(player)) Dungeons::coolDown(player, run->bid);
    endInspirations(player);
    RoleRecord::of(player).wake();
    const Cell cell{kept.x(), kept.y()};
    // If the kept place cannot be entered, the player is put on map 0.
    if (!Land::enter(player, kept.map(), &cell)) Land::enter(player, 0);
}

// Runs that everybody has left.
void sweepUp(Practice& practice) {
    std::erase_if(practice.state<AllRuns>().all, [&practice](const auto& run) {
        // An unfinished run without players stays until its time is up, so that someone who lost
        // the connection can return. Nobody's timer calls goOn for it meanwhile; once the time is
        // over it is removed here without a result.
        const bool isEmpty = run.second.players().empty() && !run.second.isAwaiting() &&
            (run.second.isOver || practice.time() >= run.second.end);
        if (isEmpty) Land::close(practice, run.first);
        return isEmpty;
    });
}

}  // namespace

// Begins a run for the players, the first of whom leads and hears of a refusal, with people as
// companions who are no players. All checks come before pay, so a team that is refused as a whole
// has paid nothing there.
void Dungeons::enter(const std::vector<Player*>& players, const std::vector<msg::SceneRole>& people, int dungBid, int floor, int npc) {
    Player& leader = *players.at(0);
    Practice& practice = leader.practice();
    AllRuns& runs = practice.state<AllRuns>();
    Run run{.practice = practice, .copy = ++runs.last, .bid = dungBid};
    std::string why = prepare(run, leader, floor, npc);
    if (why.empty() && run.isForCouples() && players.size() + people.size() != 2) why = "两人组队方可进入仙侣副本";
    // Taken after prepare, which may have changed the bid.
    const Value& row = run.row();
    const bool goesOn = run.floor > run.firstFloor;  // which costs nothing more
    for (size_t i = 0; why.empty() && i < players.size(); ++i) {
        why = goesOn ? tooYoung(*players[i], row) : refusal(*players[i], row, run.runs);
        // The leader must know who is in the way, so a companion's reason carries that player's
        // name.
        if (i && !why.empty()) why = players[i]->role().name() + "：" + why;
    }
    if (!why.empty()) return leader.refuse<msg::s11100>(why);

    run.people = people;
    run.members = static_cast<int>(players.size() + people.size());
    // The endless waves are summoned at the level of the lowest player.
    run.lev = (*std::ranges::min_element(players, {}, [](Player* player) { return player->role().lev(); }))->role().lev();
    run.towersLeft = run.type == DungeonType::shrine ? kTowers : 0;
    for (Player* player : players) {
        run.awaited.insert(player->role().rid());
        // Before pay, which may put back the inspirations of an owed run; the other way round they
        // would be lost.
        endInspirations(*player);
        if (!goesOn) pay(*player, row, run);
        // The way back must be kept before take moves the player into the dungeon.
        keepPlace(player->state<msg::KeptDungeons>(), Bosses::wayBack(*player));
        player->send("s11100 { code: 1 }");
    }
    // run has been moved from here on, so only begun may be used.
    Run& begun = runs.all.emplace(run.copy, std::move(run)).first->second;
    take(players, begun);
    // Only now, as take has just set begin. The seconds before the first wave are not taken from
    // the time limit, save for the shrine's longer wait.
    begun.end = begun.begin + begun.time();
    // After take, because the finished run that the players came from has only now become empty.
    sweepUp(practice);
    if (begun.type != DungeonType::mystery || goesOn || begun.floor == 1) return;
    msg::s11107 start;
    start.set_dung_type(begun.type);
    start.set_start_floor(begun.floor);
    start.set_max_floor(static_cast<int>(DungConfig::getBox("demon").size()));
    leader.send(start);
}

// Called for a beast that has fallen in this copy. It shares out experience and drops, counts the
// kill and then tells the new state. Kills after the end of the run give nothing.
void Dungeons::slain(Practice& practice, int copy, const msg::SceneMon& beast, int64_t exp) {
    Run* run = find(practice, copy);
    if (!run || run->isOver) return;
    // 100 experience in two merged runs with a bonus of 20 per cent become 240, rounded down.
    exp = exp * run->runs * (100 + run->bonus()) / 100;
    // The run's sum is that of one player; each living one gets the whole amount, not a part of
    // it.
    run->exp += exp;
    addTo(*run->result.mutable_mon(), beast.bid(), 1);
    const auto* monster = ObjectsConfig::getConfigByBid<MonsterRow>(beast.bid());
    const bool isBoss = monster && monster->type == kBoss;
    if (isBoss) run->tell(msg::s10346()), run->tell(msg::s11109());
    for (Player* player : run->players())
        if (!RoleRecord::of(*player).isDead()) RoleRecord::of(*player).addHuntExp(exp);

    const std::vector<int> drops = dropsOf(*run, beast.bid());
    // A boss drops at 100 per cent. In the thunder temple each player's inspirations add to the
    // chance: three of them give 75 / 10, so 7 more.
    int chance = isBoss ? 100 : kDropChance;
    if (run->type == DungeonType::thunderTemple)
        for (Player* player : run->players()) chance += kDropChance * inspirationsOf(*player) / 10;
    if (!drops.empty() && practice.random(1, 100) <= chance) {
        const int item = drops[static_cast<size_t>(practice.random(0, static_cast<int>(drops.size()) - 1))];
        // If the item drawn stands for money, this kill drops nothing.
        if (!GameConfig::MoneyOfItem(item)) {
            addTo(*run->drops.mutable_list(), item, 1);
            // Each player gets the item, dead ones too. It goes to the bag only if
            // SpiritStones::drop has not taken it.
            for (Player* player : run->players())
                if (!SpiritStones::drop(*player, item, 1)) RoleRecord::of(*player).addItem(item, 1);
            run->tell(run->drops);
        }
    }
    // Only the wave's own monster counts, and only while the wave is on. The order of the
    // conditions matters, since the last but one raises killed. The side panel is sent afterwards,
    // because advance may change it.
    if (!run->next && beast.bid() == run->now().mon && ++run->killed >= run->now().goal) advance(*run);
    run->tell(sideOf(*run));
}

bool Dungeons::isFought(Player& player) {
    const Run* run = runOf(player);
    return run && !run->isOver;
}

// The extra damage in per cent, which only the demon dungeon gives for inspirations.
int Dungeons::inspired(Player& player) {
    const Run* run = runOf(player);
    return run && run->type == DungeonType::demon ? GetConfig("misc")["buff_hurt_per"].toInt() * inspirationsOf(player) : 0;
}

// --- Entering and leaving

PRACTICE(c11100) { Dungeons::enter({&player}, {}, request.dung_bid(), request.floor(), request.npc_id()); }

PRACTICE(c11101) { Dungeons::leave(player); }

void Dungeons::leave(Player& player) {
    Run* run = runOf(player);
    if (!run) return player.refuse<msg::s11101>("您不在副本之中");
    // Whoever leaves by choice does not wait for the result, so the run need not be kept for this
    // player.
    run->awaited.erase(player.role().rid());
    player.grant<msg::s11101>();
    // Before sweepUp, which can remove the run only once the player is out of it. run must not be
    // used after that.
    goHome(player);
    sweepUp(player.practice());
}

// Of the run that it was in nothing may be left, or its time may be over.
PRACTICE_AFTER(c10200) {
    Place& place = placeOf(player);
    const Run* last = runOf(player);
    // A player who has not heard of the result may still return to a finished run.
    const bool isAwaited = last && last->isAwaiting() && last->awaited.contains(player.role().rid());
    const bool isGone = !last || (!isAwaited && player.practice().time() >= last->end);
    auto& kept = player.state<msg::KeptDungeons>();
    const MapData* map = MapConfig::getMapGridDataById(place.map);
    if (kept.map() && isGone && map && map->type == SceneMode::dungeon) {
        // Copy 0 belongs to no run, so the player comes from before a restart and is owed one.
        // With another copy the run merely ran out, and nothing is given back.
        if (!place.copy) giveBack(player);
        kept.clear_paid();
        // Set after giveBack has read the old copy.
        place = {kept.map(), {kept.x(), kept.y()}};
        endInspirations(player);
    }
    // This timer is what moves runs on. It looks for the run anew at each turn, since the player
    // may have changed runs and the old one may be gone.
    player.every(kLooks, [&player] {
        if (Run* run = runOf(player)) goOn(*run);
    });
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    Run* run = runOf(player);
    if (!run) return;
    msg::s11102 entered;
    entered.set_dung_bid(run->bid);
    entered.set_floor(run->floor);
    entered.set_start_time(run->begin);
    entered.set_end_time(run->end);
    entered.set_cost_cnt(run->runs);
    player.send(entered);
    player.send(sideOf(*run));
    player.send(run->drops);
    player.send(player.state<msg::s11153>());
    // reward gives and sends the result the first time; if it was told before, the same message is
    // sent again and nothing is given twice.
    if (run->isOver) {  // whoever comes back to its end
        const auto told = run->results.find(player.role().rid());
        return told == run->results.end() ? reward(*run, player) : player.send(told->second);
    }
    if (const auto judged = judgement(*run, false)) player.send(*judged);
    // A choice that was offered but not yet made is shown again.
    if (run->choosers.contains(player.role().rid())) player.send(choiceOf(*run));
    if (run->type != DungeonType::shrine) return;
    player.send(siegeOf(*run));
    // The towers are kept in the run, so that a client which has just loaded the map learns of
    // those built before.
    msg::s10301 towers;
    for (const msg::SceneMon& tower : run->towers) *towers.add_mons() = tower;
    player.send(towers);
}

// --- What players do inside

PRACTICE(c11152) {
    Run* run = runOf(player);
    // Without a running dungeon the type is 0, which offers no buff. The first check below then
    // ends the call, so run is known to exist further down.
    const Inspiration offer = inspirationOf(run && !run->isOver ? run->type : 0);
    msg::s11152 answer;
    answer.set_type(request.type());
    auto& kinds = *player.state<msg::s11153>().mutable_list();
    const bool isForGold = request.type() == 1;
    // Merged runs cost as much as single ones together.
    const int64_t price = (isForGold ? offer.gold : offer.copper) * (run ? run->runs : 1);
    if (!offer.buff) return player.refuse("此处无法鼓舞", answer);
    if (inspirationsOf(player) >= offer.most) return player.refuse("鼓舞已达上限", answer);
    if (!isForGold && entryOf(kinds, 0).num() >= offer.mostForCopper) return player.refuse("铜钱鼓舞已达上限，请使用元宝", answer);
    RoleRecord& role = RoleRecord::of(player);
    // Pays as it checks, so it must stay behind all other refusals.
    if (isForGold ? !role.payGold(price) : !role.pay(kCoinBind, price)) return player.refuse(isForGold ? "元宝不足" : "铜钱不足", answer);
    addTo(kinds, request.type(), 1);
    showInspirations(player, run->type);
    player.grant("鼓舞成功", answer);
}

// In the shrine: a boss is summoned, the next wave called, or a tower put up.
PRACTICE(c11165) {
    enum Act { Summon = 1, NextWave };
    Run* run = runOf(player);
    if (!run || run->isOver || run->type != DungeonType::shrine) return;
    const Value& misc = GetConfig("misc");
    if (request.type() == Summon) {
        // Counted for the whole run, not for each player.
        if (run->bosses >= misc["hall_boss_max"].toInt()) return player.say("召唤BOSS的数量已达上限");
        if (!RoleRecord::of(player).payGold(misc["hall_boss_gold"].toInt64())) return player.say("元宝不足");
        ++run->bosses;
        return summon(*run, kSummoned, 1);
    }
    if (request.type() == NextWave) {
        // While a wave is on, next is 0 and stays so. Otherwise the wait ends now, and goOn
        // summons the wave at its next look.
        run->next = std::min(run->next, player.practice().time());
        return;
    }
    Land& land = Land::of(player);
    const MapPlace* place = land.thing(request.arg2());
    // A tower needs an element of the right type to stand on, and its own bid must be among those
    // that the settings allow.
    const auto* row = place ? ObjectsConfig::getConfigByBid<ElemRow>(place->bid) : nullptr;
    if (!run->towersLeft) return player.say("仙塔已全部建成");
    if (!row || row->type != kTowerPlace ||
        std::ranges::find(misc["hall_tower"].items(), Value(request.arg())) == misc["hall_tower"].items().end())
        return;
    --run->towersLeft;
    msg::s10301 built;
    msg::SceneMon& tower = *built.add_mons();
    tower.set_id(kTowerIds + request.arg2());
    tower.set_bid(request.arg());
    tower.set_x(place->x);
    tower.set_y(place->y);
    tower.set_lev(run->row()["lev"].toInt());
    tower.set_hp(1);
    tower.set_hp_max(1);
    tower.set_master_rid(player.role().rid());
    tower.set_master_srv_id(player.role().srv_id());
    // Kept for strike, which lets it fight, and for players whose client loads the map later.
    run->towers.push_back(tower);
    land.take(*place, static_cast<double>(run->time()));
    run->tell(built);
    run->tell(siegeOf(*run));
}

PRACTICE(c11166) {
    Run* run = runOf(player);
    if (!run) return;
    msg::s11166 choice = choiceOf(*run);
    const auto& items = choice.items();
    // The item is checked first, so a wrong one does not use up the right to choose. erase finds
    // the player only once, which keeps a second request from giving another item.
    if (std::ranges::find(items, request.item_bid(), &msg::DungeonItem::item_bid) == items.end() ||
        !run->choosers.erase(player.role().rid()))
        return;
    // For a couple the last open choice also lets goOn finish the run at its next look.
    if (run->isForCouples()) run->choices[player.role().rid()] = request.item_bid();  // it comes at the end
    else RoleRecord::of(player).addItem(request.item_bid(), 1);
    choice.add_choose(request.item_bid());
    player.send(choice);
}
