// The registry of figures, and the figures that are no players.
#include "core/config/Hooks.h"
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/figure/Npc.h"
#include "core/figure/Pet.h"
#include "core/figure/Sprite.h"
#include "core/system/GlobalManager.h"
#include "engine/ui/Label.h"
#include "tests/SceneWorld.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

// Fixture for figures on the map, with helpers that write server messages as text. Tests push
// these messages and then ask the registry what stands there, what still waits for its turn and
// what has gone.
struct Entities : SceneWorld {
    // Keeps the order of the registry, so the tests can compare the order of appearance as well as
    // the ids.
    static std::vector<int64_t> monsters() {
        std::vector<int64_t> ids;
        for (Monster& monster : registry().getMonsters()) ids.push_back(monster.id);
        return ids;
    }
    // Gives just the fields of one monster, to be wrapped in "mons { }" or "mon { }" by the
    // caller. The life is part of the last argument, so a caller that passes its own has to name
    // hp there.
    static std::string monster(int64_t id, Cell cell, const std::string& more = "hp: 100") {
        return fmt::format("id: {} bid: 30001 x: {} y: {} hp_max: 100 mspd: 100 {}", id, cell.x, cell.y, more);
    }
    // Unlike monster(), this is a complete message that can be joined to others as it is. Further
    // fields of the role go into the last argument.
    static std::string player(int64_t rid, Cell cell, const std::string& more = "") {
        return fmt::format(
            "s10303 {{ roles {{ rid: {} srv_id: 's_1' name: '八戒' career: 2 lev: 80 x: {} y: {} hp: 500 hp_max: 500 mspd: 280 {} }} }}",
            rid, cell.x, cell.y, more);
    }
};

// Stands in for the quests, which may overrule whether an element shows. It registers itself on
// construction, and tests change the two sets to change its answers.
struct Quests : QuestService {
    Quests() { provide(); }
    int displayOfElem(int bid) const override { return display(bid); }
    int displayOfNpc(int bid) const override { return display(bid); }
    void setTaskArrowVisible(bool) override {}
    void clearSelectTask() override {}
    void removeCheckAttackTimer() override {}
    void reload() override {}
    // 1 shows, -1 hides, and 0 leaves the decision to the element's own row. A bid in both sets is
    // shown, because that set is asked first.
    int display(int bid) const { return shown.contains(bid) ? 1 : hidden.contains(bid) ? -1 : 0; }
    std::set<int> shown, hidden;
};

}  // namespace

TEST_F(Entities, AreUsedOneAfterTheOtherUnlessTheServerForgets) {
    enter();
    // The empty answer leaves the first use without a reply, as if the server had forgotten it. A
    // second use is held back after one second, and goes through once ten more have passed, so a
    // lost reply can't block the player for good.
    practice.answerOnce("c10321", "");
    scene().c10321(5, 2, {});
    scene().c10320(6, 2);
    run(1);
    EXPECT_TRUE(requests<msg::c10320>().empty());
    run(10);
    scene().c10320(6, 2);
    run(1);
    EXPECT_EQ(requests<msg::c10320>().size(), 1u);
}

// --- The queue

TEST_F(Entities, AppearOneByOneInTheirOrderUnlessTheyLeaveOrDieBefore) {
    Skills skills;
    enter();
    // Of the five monsters below, 2 leaves before its turn, 3 arrives without life and 4 has been
    // reported dead, so 1 and 5 are the ones to appear. The report is used up by that, or a later
    // monster with the same id would be kept away too.
    skills.dead = {4};
    push(fmt::format("s10301 {{ mons {{ {} }} mons {{ {} }} mons {{ {} }} mons {{ {} }} mons {{ {} }} }}", monster(1, {40, 30}),
        monster(2, {41, 30}), monster(3, {42, 30}, "hp: 0"), monster(4, {43, 30}), monster(5, {44, 30})));
    push("s10311 { mon_aid: 2 }");
    run(0.05);
    EXPECT_THAT(monsters(), ElementsAre(1));
    run(0.2);
    EXPECT_THAT(monsters(), ElementsAre(1, 5));
    EXPECT_TRUE(skills.dead.empty()) << "a report of a death counts once";

    // Who stands already only moves.
    Monster* first = registry().getMonsterById(1);
    place(fmt::format("s10301 {{ mons {{ {} }} }}", monster(1, {60, 20})));
    EXPECT_THAT(monsters(), ElementsAre(1, 5));
    // The same pointer means that the standing figure was moved, not replaced, so whatever refers
    // to it stays valid.
    EXPECT_EQ(registry().getMonsterById(1), first);
    EXPECT_EQ(first->getGridPos(), (Cell{60, 20}));
}

TEST_F(Entities, AppearAsTheServerHasThemByThen) {
    enter();
    // All of this arrives at once, while the figures still wait. The later messages must change
    // the waiting data: player 7 gets a new place, life and mode, player 8 is hidden, monster 1
    // moves and monster 2 is dropped. If they were applied to standing figures alone, they would
    // be lost.
    push(player(7, {52, 30}) + player(8, {53, 30}) +
        fmt::format("s10301 {{ mons {{ {} }} mons {{ {} }} }}", monster(1, {40, 30}), monster(2, {41, 30})) +
        "s10306 { rid: 7 srv_id: 's_1' x: 60 y: 20 } s10213 { rid: 7 srv_id: 's_1' change_list { code: 3 val: 40 } } s10218 { rid: 7 "
        "srv_id: 's_1' type: 5 id: 2 } s10336 { rid: 8 srv_id: 's_1' hidden: 1 } s10312 { mon_aid: 1 x: 45 y: 25 } s10354 { mon_aid: 2 }");
    EXPECT_EQ(registry().getPlayers().size(), 1) << "the others wait for their turns";
    run(0.3);
    ASSERT_TRUE(registry().getPlayerById(7, "s_1") && registry().getPlayerById(8, "s_1"));
    EXPECT_EQ(registry().getPlayerById(7, "s_1")->getGridPos(), (Cell{60, 20}));
    EXPECT_EQ(registry().getPlayerById(7, "s_1")->getCurHp(), 40);
    EXPECT_EQ(registry().getPlayerById(7, "s_1")->getInfo()->mode_ex_type, 5);
    EXPECT_FALSE(registry().getPlayerById(8, "s_1")->isVisible());
    ASSERT_THAT(monsters(), ElementsAre(1));
    EXPECT_EQ(registry().getMonsterById(1)->getGridPos(), (Cell{45, 25}));
}

TEST_F(Entities, WaitWhileAllAreHidden) {
    enter();
    place(player(7, {52, 30}) + player(8, {53, 30}, "hidden: 1"));
    registry().setAllEntityVisible(false);
    // Arrives while everything is hidden, so it stays in the queue and is not counted below. It
    // appears shortly after the figures are shown again.
    place(player(9, {54, 30}));
    EXPECT_EQ(registry().getPlayers().size(), 3) << "two others and the own role";
    EXPECT_FALSE(registry().getPlayerById(7, "s_1")->isVisible() || role().isVisible());
    registry().setAllEntityVisible(true);
    run(0.1);
    EXPECT_TRUE(registry().getPlayerById(7, "s_1")->isVisible() && role().isVisible());
    EXPECT_FALSE(registry().getPlayerById(8, "s_1")->isVisible()) << "it has a reason of its own";
    EXPECT_TRUE(registry().getPlayerById(9, "s_1"));
}

TEST_F(Entities, ThatTheTablesDoNotKnowShowTheirId) {
    enter();
    place(
        "s10301 { mons { id: 1 bid: 99001 x: 40 y: 30 hp: 5 hp_max: 5 } elems { id: 2 bid: 99002 x: 41 y: 30 } } s10315 { npcs { id: 3 "
        "bid: 99003 x: 42 y: 30 } }");
    // Looks for a shown label with this text anywhere below the figure. The search calls itself
    // for the children, which a plain lambda can't do, hence the std::function. A missing figure
    // counts as not saying it.
    const auto says = [](SceneObject* figure, const std::string& text) {
        std::function<bool(const Node&)> below = [&](const Node& node) {
            const auto* label = dynamic_cast<const Label*>(&node);
            return (label && label->text() == text && label->isShown()) ||
                std::ranges::any_of(node.children(), [&](const auto& child) { return below(*child); });
        };
        return figure && below(*figure);
    };
    EXPECT_TRUE(says(registry().getMonsterById(1), "99001"));
    EXPECT_TRUE(says(registry().getElemById(2), "99002"));
    EXPECT_TRUE(says(registry().getNpcObjById(3), "99003"));
    // Exactly one line for each unknown bid: it must be reported, but not again and again.
    for (const char* bid : {"99001", "99002", "99003"}) EXPECT_EQ(logged(std::string("配置： ") + bid), 1) << bid;
}

TEST_F(Entities, LeaveBeginnersAloneUntilTheirFourthLevel) {
    // Set before entering, so the others are hidden from the moment they appear.
    own().roleBaseVo.lev = 3;
    enter();
    place(player(7, {52, 30}, "pet_bid: 10000") + player(8, {53, 30}, "hidden: 1"));
    Player* other = registry().getPlayerById(7, "s_1");
    ASSERT_TRUE(other && other->getPet());
    EXPECT_FALSE(other->isVisible() || other->getPet()->isVisible());
    // The fourth level brings back the other player together with the pet. Player 8 stays away
    // because the server has hidden it, which is a separate reason.
    push("s10201 { rid: 1 srv_id: 's_1' career: 1 lev: 4 }");
    EXPECT_TRUE(other->isVisible() && other->getPet()->isVisible());
    EXPECT_FALSE(registry().getPlayerById(8, "s_1")->isVisible());
}

TEST_F(Entities, InACrowdThoseInFrontKeepTheirLabelsAndAllKeepTheirNames) {
    enter();
    const auto who = [](int rid, int x, int y) { return player(rid, {x, y}, "guild_name: '花果山'"); };
    // Players 7, 8 and 9 stand within a few cells of each other, and 7 counts as the one in front.
    // Player 10 is fourteen columns from the nearest of them and so outside the crowd.
    place(who(7, 60, 30) + who(8, 61, 31) + who(9, 60, 32) + who(10, 75, 30));
    run(1);
    const auto shown = [](int rid, const char* label) { return registry().getPlayerById(rid, "s_1")->find(label)->opacity(); };
    EXPECT_EQ(shown(7, "factionName"), 255);
    EXPECT_EQ(shown(8, "factionName"), 0) << "it stands behind";
    EXPECT_EQ(shown(10, "factionName"), 255) << "nobody is near";
    for (const int rid : {7, 8, 9, 10}) EXPECT_GT(shown(rid, "nameLable"), 0);

    // Being the chosen target outweighs standing in front: 8 gets its labels back, and now 7 has
    // to give way.
    registry().getPlayerById(8, "s_1")->isManualSelected = true;
    GetMap()->showSelected(registry().getPlayerById(8, "s_1"));
    run(1);
    EXPECT_EQ(shown(8, "factionName"), 255) << "the target has all";
    EXPECT_EQ(shown(7, "factionName"), 0);
}

TEST_F(Entities, AreReplacedByThoseOfTheMapsFileForDevelopers) {
    elems = R"([{"aId": 5, "bid": 10003, "x": 40, "y": 30}, {"aId": 6, "bid": 10005, "x": 60, "y": 30}])";
    enter();
    place("s10302 { npcs { id: 1 bid: 10001 x: 50 y: 30 } elems { id: 2 bid: 10003 x: 52 y: 30 } }");
    // Counts the visible elements among the nodes of the map itself, so it doesn't matter which
    // list of the registry holds them.
    const auto shown = [] {
        return std::ranges::count_if(
            role().parent()->children(), [](const auto& node) { return dynamic_cast<Elem*>(node.get()) && node->isVisible(); });
    };
    EXPECT_EQ(shown(), 1);
    // The second round shows that calling it again replaces the two elements of the file instead
    // of adding two more, and that the server's figures stay hidden.
    for (int times = 0; times < 2; ++times) {
        GM::showMapDataObjects(kMap);
        run(0.5);
        EXPECT_EQ(shown(), 2);
        EXPECT_FALSE(registry().getNpcObjById(1)->isVisible());
    }
    // For another map the elements shown before go, and none take their place.
    GM::showMapDataObjects(12345);
    EXPECT_EQ(shown(), 0);
}

// --- Look-ups

TEST_F(Entities, AreFoundByIdByKindAndWhileTheyWait) {
    enter();
    // The ids overlap on purpose: two players share rid 7 on different servers, and an NPC and a
    // monster share id 12. A look-up has to go by the server or the kind as well as by the number.
    place(player(7, {52, 30}) +
        "s10303 { roles { rid: 7 srv_id: 's_2' name: '沙僧' career: 1 x: 53 y: 30 hp: 5 hp_max: 5 } }"
        "s10318 { elems { id: 11 bid: 10001 type: 1 x: 20 y: 20 } } s10315 { npcs { id: 12 bid: 10002 x: 42 y: 30 } npcs { id: 13 bid: "
        "10002 x: 43 y: 30 } }");
    push("s10301 { mons { id: 12 bid: 30001 x: 9 y: 9 hp: 5 hp_max: 5 } elems { id: 15 bid: 10005 type: 1 x: 9 y: 9 } }");  // these wait
    const EntityManager& all = registry();
    EXPECT_EQ(all.getPlayerById(7, "s_2")->vo()->name, "沙僧");
    EXPECT_FALSE(all.getPlayerById(7, "s_3"));
    EXPECT_EQ(all.getElemByMapId(99901), all.getElemById(11));
    EXPECT_EQ(all.getNpcObjByBid(10002)->id, 12) << "the first of equal ones";
    EXPECT_EQ(all.getObjectData(ObjectType::NPC, 12)->x, 42);
    // The monster is still waiting, and its data can be found all the same. The x of 9 tells it
    // from the NPC with the same id, which stands at 42.
    EXPECT_EQ(all.getObjectData(ObjectType::MONSTER, 12)->x, 9);
    EXPECT_FALSE(all.getObjectData(ObjectType::ELEM, 12));
    EXPECT_EQ(all.getElemDataByBid(10005)->id, 15);
    EXPECT_EQ(all.getElemDataByMapId(99903)->id, 15);
    // Types without such an object, among them a negative and a very large one, must give null and
    // not reach outside the lists.
    for (const int type : {-1, 0, 8, 11, 1000}) EXPECT_FALSE(all.getObjectById(type, 12)) << type;

    // Removal needs the server as well: the namesake by number on the other server stays.
    push("s10304 { rid: 7 srv_id: 's_2' }");
    EXPECT_FALSE(all.getPlayerById(7, "s_2"));
    EXPECT_TRUE(all.getPlayerById(7, "s_1"));
}

// --- They go

TEST_F(Entities, MayGoWhileTheirListIsWalked) {
    enter();
    std::string all;
    for (int id = 1; id <= 6; ++id) all += fmt::format("s10310 {{ mon {{ {} }} }}", monster(id, {40 + id, 30}));
    place(all);
    std::vector<int64_t> met;
    // Removes one that was already met, the one at hand and one still to come. The walk must go on
    // with 3, skip 4 because it is gone by then, and neither repeat nor miss any of the others.
    for (Monster& monster : registry().getMonsters()) {
        // The id is noted before anything is removed, and the reference is not used again once its
        // monster has gone.
        met.push_back(monster.id);
        if (monster.id == 2)
            registry().removeEntity(ObjectType::MONSTER, 1), registry().removeEntity(ObjectType::MONSTER, 2),
                registry().removeEntity(ObjectType::MONSTER, 4);
    }
    EXPECT_THAT(met, ElementsAre(1, 2, 3, 5, 6));
    run(0.1);
    EXPECT_THAT(monsters(), ElementsAre(3, 5, 6));
}

TEST_F(Entities, TakeTheirCompanyAndTheSelectionWithThem) {
    enter();
    place(player(7, {52, 30}, "pet_bid: 10000"));
    Player* other = registry().getPlayerById(7, "s_1");
    ASSERT_TRUE(other && other->getPet());
    GetMap()->showSelected(other);
    push("s10309 { role_ids { rid: 7 srv_id: 's_1' } }");
    EXPECT_EQ(registry().getPets().size(), 0);
    EXPECT_FALSE(GetMap()->getSelected());

    // A pet that leaves before its turn does not come.
    place(player(8, {52, 30}));
    // The second message names no pet, which takes back the first one while that pet still waits.
    push("s10324 { rid: 8 srv_id: 's_1' pet_bid: 10000 } s10324 { rid: 8 srv_id: 's_1' }");
    run(0.5);
    EXPECT_EQ(registry().getPets().size(), 0);
}

TEST_F(Entities, AllButTheOwnRoleStayBehindOnTheirMap) {
    enter();
    role().vo()->pet_bid = 10000;
    role().refreshStatus();
    place(player(7, {52, 30}) + fmt::format("s10310 {{ mon {{ {} }} }}", monster(1, {40, 30})));
    Role* const figure = &role();
    // A weak pointer becomes null when its pet is destroyed. This is how the test knows that the
    // old pet went with its map and that the one found at the end is a new one.
    const Weak<Pet> pet = role().getPet();
    ASSERT_TRUE(pet);
    enter({10, 10});
    EXPECT_EQ(GetRole(), figure);
    EXPECT_FALSE(pet);
    EXPECT_TRUE(role().isBelow(*GetMap()) && role().isVisible());
    EXPECT_EQ(registry().getPlayers().size(), 1);
    EXPECT_TRUE(monsters().empty());
    run(0.5);
    EXPECT_TRUE(role().getPet()) << "it has followed";
}

// --- Drops

TEST_F(Entities, DropsLieInASpiralAroundTheirPlace) {
    struct Case {
        const char* name;
        std::function<bool(Cell)> open;
        std::vector<Cell> cells;
    };
    // Five drops share one place and look for free cells around it. The rock blocks the second
    // cell of the spiral, so the later ones move up and {49, 22} joins at the end. On the island
    // no other cell is open, and all five stay in the middle.
    const Case cases[] = {
        {"open ground", [](Cell) { return true; }, {{50, 20}, {51, 18}, {53, 19}, {52, 21}, {51, 23}}},
        {"a rock",
            [](Cell c) {
                return !(c == Cell{51, 18});
            },
            {{50, 20}, {53, 19}, {52, 21}, {51, 23}, {49, 22}}},
        {"an island",
            [](Cell c) {
                return c == Cell{50, 20};
            },
            {{50, 20}, {50, 20}, {50, 20}, {50, 20}, {50, 20}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // Cells blocked by the case before would otherwise still count.
        blocked.clear();
        for (int x = 0; x < kWidth; ++x)
            for (int y = 0; y < kHeight; ++y)
                if (!c.open({x, y})) blocked.insert({x, y});
        enter({50, 40});
        place(
            "s10325 { drop { id: 5 x: 50 y: 20 item { id: 1 bid: 22000 } item { id: 2 bid: 22000 } item { id: 3 bid: 22000 } item { id: 4 "
            "bid: 22000 } item { id: 5 bid: 22000 } } }");
        std::vector<Cell> cells;
        for (Drop& drop : registry().getDrops()) {
            cells.push_back(drop.getInfo()->gridPos);
            // The figure has to stand on the cell that was written into its data, since either of
            // them may be asked for the place.
            EXPECT_EQ(drop.getGridPos(), drop.getInfo()->gridPos);
        }
        EXPECT_EQ(cells, c.cells);
    }
}

TEST_F(Entities, DropsAreInFlightUntilTheLastOneHasLandedOrGone) {
    Battle battle;
    enter({50, 40});
    push("s10325 { drop { id: 5 x: 50 y: 20 item { id: 1 bid: 22000 } item { id: 2 bid: 22000 } item { id: 3 bid: 22000 } } }");
    run(0.3);
    EXPECT_TRUE(registry().dropMoveing());
    // No picking up begins while drops are in the air. It begins once for the whole heap after the
    // last landing, not once for each drop.
    EXPECT_EQ(battle.pickUps, 0);
    // Taken in mid-flight, this drop must leave the count of those in the air, or the heap would
    // never be finished.
    push("s10326 { code: 1 id: 5 item_id: 2 type: 2 }");
    EXPECT_EQ(registry().getDrops().size(), 2);
    run(0.5);
    EXPECT_FALSE(registry().dropMoveing());
    EXPECT_EQ(battle.pickUps, 1);

    // Into the box of a panel that is not there, and to the role: both leave the map.
    push("s10326 { code: 1 id: 5 item_id: 1 type: 1 } s10326 { code: 1 id: 5 item_id: 3 type: 0 }");
    // The registry lets go of them at once, while their figures may still be moving on the map.
    // The look at the map's nodes half a second later covers these.
    EXPECT_EQ(registry().getDrops().size(), 0);
    run(0.5);
    EXPECT_FALSE(GetMap()->find<Drop>("")) << "nothing of them is left";

    // One that is taken before its turn never appears, and nothing waits for it.
    push("s10325 { drop { id: 6 x: 50 y: 20 item { id: 1 bid: 22000 } } } s10326 { code: 1 id: 6 item_id: 1 type: 2 }");
    EXPECT_FALSE(registry().dropMoveing());
    run(0.5);
    EXPECT_EQ(registry().getDrops().size(), 0);
}

// --- Hiding

TEST_F(Entities, MonstersButNoBossesHideTheirBodies) {
    enter();
    // Set before any monster is there, so the setting has to reach newcomers too.
    registry().updateMonsterHide(true);
    place(fmt::format("s10301 {{ mons {{ {} }} mons {{ id: 2 bid: 40001 x: 45 y: 30 hp: 9 hp_max: 9 }} }}", monster(1, {40, 30})));
    // Looks at the body alone. The monster itself stays visible, so what else belongs to it can
    // still be seen.
    const auto shown = [](int64_t id) { return registry().getMonsterById(id)->getFigure()->isVisible(); };
    EXPECT_FALSE(shown(1));
    EXPECT_TRUE(shown(2) && registry().getMonsterById(1)->isVisible());
    registry().updateMonsterHide(false);
    EXPECT_TRUE(shown(1));
}

// --- The next target

TEST_F(Entities, TargetsAreCycledByModeAndKind) {
    struct Case {
        const char* name;
        int mode;
        std::vector<int64_t> picks;
    };
    // In peace the choice begins with 2, goes on to 1 and 4 and then starts over. In fight mode
    // player 7 comes before these. Monster 3 at x 90 is never picked, and an unknown mode picks
    // nobody, which is noted as 0.
    const Case cases[] = {
        {"peace: no players", RoleMode::Peace, {2, 1, 4, 2}},
        {"fight: players first", RoleMode::Fight, {7, 2, 1, 4, 7}},
        {"unknown mode", 3, {0, 0}},
    };
    enter();
    place(player(7, {52, 30}) +
        fmt::format("s10301 {{ mons {{ {} }} mons {{ id: 2 bid: 40001 x: 45 y: 30 hp: 9 hp_max: 9 }} mons {{ {} }} mons {{ {} }} }}",
            monster(1, {40, 30}), monster(3, {90, 30}), monster(4, {55, 33})));
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // Each choice goes on from the current target, so one left over from the case before would
        // shift the whole row.
        GetMap()->showSelected(nullptr);
        own().roleBaseVo.mode = c.mode;
        std::vector<int64_t> picks;
        for (size_t i = 0; i < c.picks.size(); ++i) {
            registry().chooseObj();
            picks.push_back(GetMap()->getSelected() ? GetMap()->getSelected()->id : 0);
        }
        EXPECT_EQ(picks, c.picks);
    }
}

// --- Elements

TEST_F(Entities, QuestsDecideWhichElementsShow) {
    table("elem", R"({"1": {"bid": 1, "type": 3, "resId": 8530}, "2": {"bid": 2, "type": 3, "resId": 8530, "isShow": 0}})");
    struct Case {
        const char* name;
        int bid;
        std::set<int> shown, hidden;
        bool visible;
    };
    const Case cases[] = {
        {"by itself", 1, {}, {}, true},
        {"hidden by itself", 2, {}, {}, false},
        {"a quest shows it", 2, {2}, {}, true},
        {"a quest hides it", 1, {}, {1}, false},
        {"both: shown", 1, {1}, {1}, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Quests quests;
        enter();
        // Filled before the element arrives, so its first appearance already follows the quests.
        quests.shown = c.shown;
        quests.hidden = c.hidden;
        place(fmt::format("s10318 {{ elems {{ id: 5 bid: {} x: 40 y: 30 }} }}", c.bid));
        Elem* elem = registry().getElemById(5);
        ASSERT_TRUE(elem);
        EXPECT_EQ(elem->isVisible(), c.visible);
        // Turns the quests' answer into the opposite of what the case expects. An element that
        // showed is now hidden by a quest and the other way round, so the update has to change
        // every one of them.
        quests.shown = c.visible ? std::set<int>{} : std::set{c.bid};
        quests.hidden = c.visible ? std::set{c.bid} : std::set<int>{};
        registry().updateTaskElemVisible();
        run(0.3);
        EXPECT_EQ(elem->isVisible(), !c.visible);
    }
}

TEST_F(Entities, PlantsGrowAndCountTheirTimeDown) {
    table("elem", R"({"1": {"bid": 1, "type": 3, "name": "药田", "resId": 8530, "isShowName": 1}})");
    enter();
    // The time at key 14 is a point in time. It lies 63 seconds after the start of the practice
    // clock, which the label tells as 1 minute 3 seconds.
    place(fmt::format(
        "s10318 {{ elems {{ id: 5 bid: 1 x: 40 y: 30 misc {{ key: 11 val: 2 }} misc {{ key: 12 val: 3 }} misc {{ key: 14 val: {} }} }} }}",
        1'530'000'000 + 63));
    Elem* elem = registry().getElemById(5);
    ASSERT_TRUE(elem);
    EXPECT_EQ(elem->size(), (Size{100, 110}));
    const auto texts = [&] {
        std::vector<std::string> found;
        for (const auto& child : elem->children())
            if (auto* label = dynamic_cast<Label*>(child.get())) found.push_back(label->text());
        return found;
    };
    EXPECT_THAT(texts(), ElementsAre("成熟", "1分3秒后消失"));
    // Each message changes single entries of the element. The new end is four seconds after the
    // start and the test runs for five, so the countdown must stop at zero and not go below it.
    push(
        "s10343 { id: 5 misc { key: 13 val: 9 } } s10343 { id: 5 misc { key: 12 val: 0 } } s10343 { id: 5 misc { key: 14 val: 1530000004 } "
        "}");
    run(5);
    EXPECT_THAT(texts(), ElementsAre("药田", "0分0秒后消失"));
}

// --- Company

TEST_F(Entities, PetsFollowTheirPlayers) {
    enter();
    place(player(7, {52, 30}, "pet_bid: 10000"));
    Player* other = registry().getPlayerById(7, "s_1");
    ASSERT_TRUE(other && other->getPet());
    const auto distance = [&] { return (other->getPet()->position() - other->position()).length(); };
    // Distances are in pixels. While its player walks the pet may fall behind somewhat, so the
    // limit after the walk is twice as wide.
    EXPECT_LT(distance(), 60);
    push("s10306 { rid: 7 srv_id: 's_1' x: 70 y: 30 }");
    run(3);
    EXPECT_LT(distance(), 120);
    // A jump across the map, too far to catch up with on foot in half a second.
    other->setPosition(MapPoint::getPixelPoint({5, 5}));
    run(0.5);
    EXPECT_LT(distance(), 60) << "it was lost, and is back at once";
}

TEST_F(Entities, TheFairyStaysNearAndCollectsWhatTheBagCanHold) {
    // Lets the fairy collect things of bid 22000 and nothing else, so the first of the four drops
    // below is to be left alone.
    struct Rules : PickUpRules {
        Rules() { provide(); }
        bool isAutoPick(const SceneObject& drop) const override { return drop.getInfo()->bid == 22000; }
    } rules;
    Hooks::freeBagCells.provide(*this, [] { return 2; });
    enter();
    role().updateShow({{Look::Fairy, 1}});
    auto* fairy = role().getSprite();
    ASSERT_TRUE(fairy);
    const Vec2 home = role().position() + Vec2{0, 200};
    // Its own movement is stopped first, so that it really starts from the far place and has to
    // come back by itself.
    fairy->stopActions();
    fairy->setPosition(home + Vec2{1500, 0});
    run(0.5);
    EXPECT_EQ(fairy->position(), home);

    push(
        "s10325 { drop { id: 5 x: 70 y: 20 item { id: 1 bid: 22580 } item { id: 2 bid: 22000 } item { id: 3 bid: 22000 } item { id: 4 bid: "
        "22000 } } }");
    run(1);
    forget();
    // Called twice in a row, this must not ask twice for the same things. Three drops are allowed,
    // but the bag has two free cells, so two requests are right.
    fairy->playPickAction();
    fairy->playPickAction();
    run(0.8);
    EXPECT_EQ(requests<msg::c10326>().size(), 2u);
    role().updateShow({{Look::Fairy, 0}});
    EXPECT_FALSE(role().getSprite());
    // Time goes on after the fairy has gone, so that anything it had still under way would show up
    // here if it reached for the removed figure.
    run(2);
}
