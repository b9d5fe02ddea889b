// The maps of the practice server, as a client sees them that speaks the plain protocol.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "practice/world/Land.h"
#include "role.pb.h"
#include "skill.pb.h"
#include "task.pb.h"

using namespace GameConfig;

namespace {

// Runs the practice server step by step without a window and talks to it in messages, as a player
// who came with nothing but the protocol. A visit owns a server of its own, enters a map and is
// set down on cells directly; then time is stepped forward and what was heard is read. Reading
// takes the messages away, so a test often reads once to drop old ones before the part that
// matters. Time and chance come from the steps and the seed, which makes a run repeatable.
struct World {
    explicit World(uint64_t seed) : practice({.seed = seed}) {}
    Practice practice;
};
// World stands first among the bases because bases are built in that order: Companion is handed
// the practice server, which has to exist by then. Land, cell and record are looked up through the
// player, so they follow him to another map.
struct Visit : World, Companion {
    explicit Visit(uint64_t seed = 1, int lev = 60) : World(seed), Companion(World::practice, "悟空", lev) {
        constexpr Cell kNearBeastsAndPortals{52, 192};
        // Dropped, so that later counts hold people of the new map alone.
        heard<msg::s10303>();  // of the map that it was on
        Land::enter(player(), 99901, &kNearBeastsAndPortals);
        run(0.1);
    }
    void run(double seconds) {
        // Steps of 0.05 seconds, as in 0.1 * 20 = 2. The half rounds to the nearest count, so a
        // product that falls a hair short does not lose a step.
        for (int i = 0; i < static_cast<int>(seconds * 20 + 0.5); ++i) practice.step(0.05);
    }
    Land& land() { return Land::of(player()); }
    Cell cell() { return placeOf(player()).cell; }
    // Sets the place without a move message, so no rule of walking is applied. The time is set
    // along with it, because the next move is judged by how long he has stood here.
    void stand(Cell at) { placeOf(player()).cell = at, placeOf(player()).since = practice.now(); }
    const MapPlace& nearTo(int type, int mapBid = 0) {  // stands beside the first thing of a kind
        for (const MapPlace& at : land().map().elems) {
            const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(at.bid);
            // A mapBid of 0 takes the first of that type, wherever it leads.
            if (row->type != type || (mapBid && row->mapBid != mapBid)) continue;
            stand({at.x, at.y});
            return at;
        }
        // Ends the test at once instead of letting it go on from a wrong place.
        throw std::runtime_error("there is none");
    }
    template <class Request> static Request use(int64_t id) {
        Request request;
        request.set_id(id);
        return request;
    }
};

// These tests need the real tables, so the search path is changed and the config read again. Both
// are undone afterwards, since other tests of the same program share them.
struct Lands : testing::Test {
    // Kept before the constructor's body runs, thus before the path is replaced.
    std::vector<std::string> search = Files::searchPaths();
    Lands() {
        Files::setSearchPaths({SOURCE_DIR "/res"});
        reloadConfig();
        Logger::setLevel(Logger::Warn);
    }
    ~Lands() override {
        Files::setSearchPaths(search);
        reloadConfig();
        Logger::setLevel(Logger::Debug);
    }
};

}  // namespace

TEST_F(Lands, AreFullOfLifeAndTheSameForASeed) {
    Visit first, second, other(2);
    // All three stand on the same cell for a minute, so the seed is the only difference between
    // them.
    for (Visit* visit : {&first, &second, &other}) visit->stand({105, 157}), visit->run(60);
    // Kept in a variable, because it is used several times below and can be heard just once.
    const auto moves = first.heard<msg::s10306>();
    const auto textOf = [](const std::vector<msg::s10306>& all) {
        std::string text;
        for (const msg::s10306& move : all) text += move.ShortDebugString();
        return text;
    };
    EXPECT_EQ(textOf(moves), textOf(second.heard<msg::s10306>()));
    EXPECT_NE(textOf(moves), textOf(other.heard<msg::s10306>()));
    size_t people = 0, rides = 0, wings = 0;
    for (const msg::s10303& come : first.heard<msg::s10303>())
        for (const msg::SceneRole& role : come.roles()) {
            // Counts arrivals, not persons: who leaves and comes back is counted again.
            ++people;
            for (const msg::Show& look : role.animate())
                rides += look.key() == Look::Mount && look.val(), wings += look.key() == Look::Wing && look.val();
        }
    EXPECT_GE(people, 15u);
    EXPECT_GE(rides, 3u);
    EXPECT_GE(wings, 3u);
    EXPECT_GE(moves.size(), 50u) << "they walk";
    EXPECT_GE(first.heard<msg::s10312>().size(), 5u) << "and beasts wander";
    // Nobody may be sent onto a cell that is closed to walking.
    for (const msg::s10306& move : moves) EXPECT_TRUE(first.land().isOpen({move.x(), move.y()}));
}

TEST_F(Lands, BeastsAreSlainLeaveSomethingAndComeBack) {
    Visit visit;
    visit.stand({105, 157});
    visit.run(1);
    Land::Beast* beast = visit.land().beastNear(visit.cell(), 100);
    ASSERT_TRUE(beast);
    // The id outlasts the death: it is asked for right after and again when the beast has come
    // back.
    const int64_t id = beast->look.id();
    for (int i = 0; i < 20 && visit.land().drops().empty(); ++i) {  // not everybody has something
        // Full health again, so that the same beast can be slain anew until it leaves something,
        // at most 20 times.
        beast->look.set_hp(beast->look.hp_max());
        visit.land().hurt(*beast, beast->look.hp_max());
    }
    // A slain beast is no longer found by its id, though its record still exists.
    EXPECT_FALSE(visit.land().beast(id));
    visit.run(2.1);
    EXPECT_EQ(visit.heard<msg::s10330>().back().attr(0).val(), 0);
    EXPECT_FALSE(visit.heard<msg::s10311>().empty());

    ASSERT_FALSE(visit.land().drops().empty());
    // A copy, since the group leaves the list once its item has been picked up.
    const msg::DropGroup group = visit.land().drops()[0].group;
    msg::c10326 wish;
    wish.set_id(group.id());
    wish.set_item_id(group.item(0).id());
    const Cell far{10, 10}, near{group.x(), group.y()};
    RoleRecord& role = RoleRecord::of(visit.player());
    const int64_t before = role.itemNum(group.item(0).bid());
    const int volume = role.base().bag_volume();
    // Four wishes in all. From afar: refused. With no room in the bag: refused without a word.
    // With room: given. Once more: no answer, which leaves three.
    visit.stand(far), visit.send(wish);
    visit.stand(near);
    // All pieces of that item are taken away first. Otherwise the find could join their stack and
    // would need no free cell. It also makes the final count exactly 1.
    role.takeItem(group.item(0).bid(), before);  // which it would join
    role.base().set_bag_volume(0), visit.send(wish);
    role.base().set_bag_volume(volume), visit.send(wish), visit.send(wish);
    const auto answers = visit.heard<msg::s10326>();
    ASSERT_EQ(answers.size(), 3u) << "what is gone is not given twice";
    EXPECT_EQ(answers[0].code() + answers[1].code(), 0);
    EXPECT_EQ(answers[1].msg(), "") << "a full bag is asked for again and again";
    EXPECT_EQ(answers[2].code(), 1);
    EXPECT_EQ(role.itemNum(group.item(0).bid()), 1);

    visit.stand({105, 157});
    // Drops the earlier arrivals, so that the id found below belongs to a beast that has come
    // back.
    visit.heard<msg::s10301>();
    visit.run(45);
    const auto come = visit.heard<msg::s10301>();
    EXPECT_TRUE(std::ranges::any_of(come, [id](const msg::s10301& m) { return std::ranges::count(m.mons(), id, &msg::SceneMon::id) > 0; }));
}

TEST_F(Lands, HuntsBringMaterialsOfEachMapAndEquipmentForEveryPlace) {
    Visit visit;
    std::set<int> materials;
    std::map<int, std::set<int>> places;  // by map
    for (const int map : {10401, 10501, 10601, 10701, 10801, 11001}) {
        Land::enter(visit.player(), map);
        // A radius this large takes in the whole map.
        const auto beasts = visit.land().beastsNear({}, 1000);
        for (int i = 0; i < 600; ++i) {
            // The strokes go round in turn, so each kind of beast on the map gets its share of the
            // 600.
            Land::Beast& beast = *beasts[static_cast<size_t>(i) % beasts.size()];
            visit.stand({beast.look.x(), beast.look.y()});
            // One point of health and one of damage make every stroke a kill, even on a beast that
            // was slain a round before.
            beast.look.set_hp(1);
            visit.land().hurt(beast, 1);
        }
        for (const Land::Drop& drop : visit.land().drops())
            for (const msg::DropItem& item : drop.group.item()) {
                const ItemInfoVo& info = ItemConfig::infoOf(item.bid());
                EXPECT_EQ(ItemConfig::getExpByLev(1, item.bid()), 0) << info.name << " would be worth hundreds of beasts";
                // A set for each map: many blades still count as one place, and eight different
                // places are asked for.
                if (ItemConfig::isEquipItem(item.bid())) places[map].insert(EquipTypePos(info.type));
                else materials.insert(item.bid());
            }
        EXPECT_GE(places[map].size(), 8U) << map;
    }
    EXPECT_GE(materials.size(), 35U);
    for (const int half : {20440, 20441}) EXPECT_TRUE(materials.contains(half)) << "of a pass";
}

TEST_F(Lands, AHunterIsLedToWhatHisQuestWants) {
    constexpr int kQuest = 10016, kMouse = 30101;
    Visit visit(1, 15);
    Land::enter(visit.player(), 99902);
    auto& tasks = visit.player().state<msg::KeptTasks>();
    // Without a quest first, so that the two answers can be compared.
    tasks.clear_tasks();
    const auto herd = [&] {
        auto beasts = visit.land().beastsNear({}, 1000);
        std::erase_if(beasts, [](const Land::Beast* beast) { return beast->look.bid() != kMouse; });
        return beasts;
    };
    // Beside a mouse, so that mice would be the nearest prey if any were left alive.
    visit.stand({herd()[0]->look.x(), herd()[0]->look.y()});
    for (Land::Beast* mouse : herd()) visit.land().hurt(*mouse, mouse->look.hp());
    // The answer names a single beast of the map; its kind is looked up by that id.
    const auto led = [&] {
        visit.send<msg::c11105>();
        const int64_t id = visit.heard<msg::s11105>().at(0).mon_id();
        return std::ranges::find(visit.land().map().mons, id, &MapPlace::aId)->bid;
    };
    EXPECT_NE(led(), kMouse) << "he hunts whatever lives";
    msg::Task& quest = *tasks.add_tasks();
    quest.set_bid(kQuest);
    quest.set_status(TaskState::Running);
    // All mice are still dead, yet the quest outweighs the living beasts nearby.
    EXPECT_EQ(led(), kMouse) << "one will soon be back";
}

TEST_F(Lands, BeastsBiteUntilOneDiesOrLeaves) {
    Visit visit(1, 1);
    RoleRecord& role = RoleRecord::of(visit.player());
    // Looked up again every second, because beasts move and the nearest may be another one by
    // then.
    const auto standBeside = [&] {
        const Land::Beast* beast = visit.land().beastNear({105, 157}, 100);
        visit.stand({beast->look.x(), beast->look.y()});
    };
    // Both fights below end after a set time at the latest, so a beast that never bites fails the
    // test instead of hanging it.
    const int64_t most = role.hp();
    while (role.hp() >= most / 2 && visit.practice.now() < 60) standBeside(), visit.run(1);
    EXPECT_LT(role.hp(), most / 2);
    EXPECT_FALSE(visit.heard<msg::s10214>().empty()) << "it fights";
    visit.stand(visit.land().bornCell());
    visit.run(8);
    EXPECT_EQ(role.hp(), most) << "the pool heals";

    while (!role.isDead() && visit.practice.now() < 200) standBeside(), visit.run(1);
    ASSERT_TRUE(role.isDead());
    // Told once, although he is still standing among the beasts.
    EXPECT_EQ(visit.heard<msg::s10210>().size(), 1u);
    msg::c10211 revival;
    revival.set_method(1);
    visit.send(revival);
    EXPECT_FALSE(role.isDead());
    // He wakes at the place for revival, not where he fell.
    EXPECT_EQ(visit.cell(), visit.land().reliveCell());
}

TEST_F(Lands, BelieveOnlyMovesThatArePossible) {
    struct Case {
        const char* name;
        double seconds;
        Cell step;
        bool ok;
    };
    // Distance is weighed against time: 30 cells are too many for 0.3 seconds and fine for 5. The
    // last case has time enough but ends outside of the map.
    const Case cases[] = {{"a step", 0.3, {3, 0}, true}, {"a leap", 0.3, {30, 0}, false}, {"a long walk", 5, {30, 0}, true},
        {"off the map", 5, {0, -500}, false}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Visit visit;
        const Cell from{189, 33}, to = from + c.step;  // in the open
        visit.stand(from);
        // The time runs from the stand above and is what the server allows for the move.
        visit.run(c.seconds);
        msg::c10306 move;
        move.set_x(to.x);
        move.set_y(to.y);
        visit.send(move);
        EXPECT_EQ(visit.cell(), c.ok ? to : from);
        // A refused move is answered with a correction, while an accepted one passes in silence.
        EXPECT_EQ(visit.heard<msg::s10307>().size(), c.ok ? 0u : 1u);
    }
}

TEST_F(Lands, PortalsLeadToEachOther) {
    Visit visit;
    // Drops the news of the first map, so that the single one below is that of the portal.
    visit.heard<msg::s10300>();
    const MapPlace& portal = visit.nearTo(ElemType::Passageway, 99902);
    visit.stand({10, 10});
    visit.send(Visit::use<msg::c10320>(portal.aId));
    EXPECT_EQ(visit.heard<msg::s10320>().at(0).code(), 0) << "too far away";
    visit.stand({portal.x, portal.y});
    visit.send(Visit::use<msg::c10320>(portal.aId));
    ASSERT_EQ(visit.heard<msg::s10300>().size(), 1u);
    EXPECT_EQ(visit.land().mapId(), 99902);
    // Has to be read before nearTo, which moves the player onto the portal.
    const Cell arrived = visit.cell();
    const MapPlace& back = visit.nearTo(ElemType::Passageway, 99901);
    // Arriving within reach of the way back, about 2.67 cells, could send him home again. Beyond
    // 12 he would not see where he came from.
    EXPECT_GT(MapPoint::getDistance(arrived, {back.x, back.y}), 80.0f / 30) << "not on the portal back";
    EXPECT_LT(MapPoint::getDistance(arrived, {back.x, back.y}), 12);
}

TEST_F(Lands, ThingsAreCollectedInTheirTimeAndGrowAgain) {
    Visit visit;
    const MapPlace& chest = *std::ranges::find(visit.land().map().elems, 20023, &MapPlace::bid);
    visit.stand({chest.x, chest.y});
    // Starts collecting, waits and finishes; the answer to the finish tells whether it worked.
    const auto result = [&](double seconds) {
        visit.send(Visit::use<msg::c10320>(chest.aId));
        visit.run(seconds);
        visit.send(Visit::use<msg::c10321>(chest.aId));
        return visit.heard<msg::s10321>().at(0).code();
    };
    EXPECT_EQ(result(1), 0) << "too soon";
    EXPECT_EQ(result(5.1), 1);
    // The emptied chest is announced once. After the wait further down it is announced again as a
    // new arrival.
    EXPECT_EQ(visit.heard<msg::s10319>().size(), 1u);
    EXPECT_EQ(result(5.1), 0) << "it is empty";
    visit.run(30);
    EXPECT_FALSE(visit.heard<msg::s10318>().empty());
    EXPECT_EQ(result(5.1), 1);
}

TEST_F(Lands, AttackAndDefenceCountAndOnlyOwnKillsTeach) {
    const struct {
        int lev;
        int least, most;
    } cases[] = {{1, 2, 9}, {60, 1, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.lev);
        Visit visit(1, c.lev);
        RoleRecord& role = RoleRecord::of(visit.player());
        // Reading empties the list, so this counts what was learnt since the last call.
        const auto learnt = [&] { return visit.heard<msg::s10243>().size(); };
        Land::Beast* beast = visit.land().beastNear({105, 157}, 100);
        ASSERT_TRUE(beast);
        const auto strike = [&] {
            // Beside the beast each time, as it may have moved since the last stroke.
            visit.stand({beast->look.x(), beast->look.y()});
            msg::c10401 stroke;
            stroke.set_skill_bid(10000);
            stroke.set_target_type(ObjectType::MONSTER);
            stroke.set_target_id(beast->look.id());
            visit.send(stroke);
        };
        int strokes = 0;
        for (; beast->isAlive() && strokes < 50; ++strokes) strike();
        EXPECT_GE(strokes, c.least);
        EXPECT_LE(strokes, c.most);
        EXPECT_EQ(learnt(), 1u);

        // Brings the slain beast back for one more blow. This one names no player, so nobody
        // learns from it.
        beast->look.set_hp(1);
        visit.land().hurt(*beast, 1);
        EXPECT_EQ(learnt(), 0u) << "somebody else's";
        beast->look.set_hp(1);
        role.setHp(0);
        strike();
        EXPECT_TRUE(beast->isAlive()) << "the dead don't fight";
        // Now the kill is credited to the player, but he is dead, and that alone keeps him from
        // learning.
        visit.land().hurt(*beast, 1, &visit.player());
        EXPECT_EQ(learnt(), 0u) << "nor learn";
    }
}

// Who stands still, or fights, is not hidden by the server's people.
TEST_F(Lands, PeopleKeepClearOfPlayersAndTheirBeasts) {
    Visit visit;
    // Kept over both places, so those met at the first are still watched at the second.
    std::set<int64_t> people;
    for (const Cell at : {Cell{105, 157}, visit.land().bornCell()}) {
        visit.stand(at);
        visit.run(10);  // who was there leaves
        int near = 0;
        for (int i = 0; i < 60; ++i) {
            visit.run(1);
            for (const msg::s10303& come : visit.heard<msg::s10303>())
                for (const msg::SceneRole& role : come.roles()) people.insert(role.rid());
            // Adds one for each person and second within 5 cells, so somebody who lingers counts
            // many times. Two in a whole minute leaves room for a passer-by.
            for (int64_t rid : people) near += MapPoint::getDistance(*visit.land().cellOf({rid, "1"}), at) < 5;
        }
        EXPECT_LE(near, 2) << "whoever was on a way that leads past";
    }
    // Without enough people around, the counts above would be low for no good reason.
    EXPECT_GE(people.size(), 10u);
}

TEST_F(Lands, TheServersPeopleAreWhoTheyAre) {
    Visit visit;
    visit.run(20);
    const auto come = visit.heard<msg::s10303>();
    ASSERT_FALSE(come.empty());
    const msg::SceneRole& seen = come[0].roles(0);
    msg::c10209 question;
    question.set_rid(seen.rid());
    // Asks for the details of somebody seen on the map; name and power have to match what was
    // shown there.
    visit.send(question);
    const auto answers = visit.heard<msg::s10209>();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].player_info().name(), seen.name());
    EXPECT_EQ(answers[0].player_info().power(), seen.power());

    std::set<std::string> names;
    for (int i = 1; i <= 100; ++i) names.insert(somebody(i, 45).name());
    EXPECT_EQ(names.size(), 100u);
    EXPECT_EQ(somebody(7, 45).lev(), 45);
    // Equal byte for byte: the same number and level give the same person each time, and the rid
    // alone is enough to find him again.
    EXPECT_EQ(somebody(7, 45).SerializeAsString(), personOf(visit.practice, somebody(7, 45).rid())->SerializeAsString());
}
