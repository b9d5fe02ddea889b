// The role fights by itself: what it takes, whom it chooses, where it looks for prey, and what ends or interrupts that.
#include "core/config/Hooks.h"
#include "core/figure/Drop.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SkillController.h"
#include "engine/host/Device.h"
#include "skill.pb.h"
#include "tests/SceneWorld.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Stands in as the quest service from its construction on. Only autoGuide leaves a trace: each
// call is kept in order as a pair of task and target, so a test can tell how often guidance was
// asked for and for which task.
struct Quests : QuestService {
    Quests() { provide(); }
    int displayOfElem(int) const override { return 0; }
    int displayOfNpc(int) const override { return 0; }
    void setTaskArrowVisible(bool) override {}
    void clearSelectTask() override {}
    void removeCheckAttackTimer() override {}
    void reload() override {}
    void autoGuide(int taskBid, int targetBid) override { guided.emplace_back(taskBid, targetBid); }
    std::vector<std::pair<int, int>> guided;
};

// Both fields are read anew at each query, so a test can change them between two fights without
// providing the service again.
struct Dungeon : DungeonService {
    Dungeon() { provide(); }
    bool isInDungeon() const override { return true; }
    int getCurDungeonType() const override { return 1; }
    int reliveCd() const override { return 0; }
    bool enterAuto() const override { return true; }
    AutoRule autoRule() const override { return rule; }
    bool autoCollect() const override { return collects; }
    AutoRule rule;
    bool collects = false;
};

struct HangUp : SceneWorld {
    static constexpr int kMonkey = 30001, kHerb = 20036;  // prey, and a thing to collect
    Quests quests;
    Joystick joystick;

    HangUp() {
        SkillController::getInstance();
        Stage::scene()->add(UIer::create("main.SkillShortcut"));
        enter();
        push("s10430 {} s10460 {}");  // no skill but the stroke
    }
    static HangUpController& battle() { return HangUpController::getInstance(); }
    // The selection is cleared first, since otherwise selected() could show what the map had
    // picked and not what the fight chose. The run() at the end gives the controller time for its
    // first choice, so selected() can be checked right after this call.
    void fight(int type = HangUpType::Attack, const std::optional<HangUpController::Task>& task = {}) {
        GetMap()->showSelected(nullptr);  // which the map has chosen by itself
        battle().startHangUp(type, task);
        run();
    }
    // So many cells to the right of the role.
    void monster(int64_t id, int distance, const std::string& more = "") {
        // Counted from the cell where the role stands now, so the same distance means another cell
        // after a walk. A negative distance lies to the left: with the role at x 50, -3 gives x
        // 47.
        const Cell at = role().getGridPos();
        // `more` is pasted in as further fields of the same monster, such as "master_rid: 9". The
        // doubled braces are how fmt writes a single one.
        place(fmt::format("s10301 {{ mons {{ id: {} bid: {} x: {} y: {} hp: 500 hp_max: 500 mspd: 100 {} }} }}", id, kMonkey,
            at.x + distance, at.y, more));
    }
    void drop(int64_t id, int distance) {
        const Cell at = role().getGridPos();
        place(fmt::format("s10325 {{ drop {{ id: {} x: {} y: {} item {{ id: 1 bid: 22000 }} }} }}", id, at.x + distance, at.y));
    }
    // 0 stands for no selection, so no monster in these tests may have the id 0.
    static int64_t selected() { return GetMap()->getSelected() ? GetMap()->getSelected()->id : 0; }
    // Casts in a row at the same target count once: 5, 5, 6, 5 gives 5, 6, 5. Reading also takes
    // the requests away, so a bare struck() serves to forget the strokes made so far.
    std::vector<int64_t> struck() {
        std::vector<int64_t> ids;
        for (const auto& cast : requests<msg::c10401>())
            if (ids.empty() || ids.back() != cast.target_id()) ids.push_back(cast.target_id());
        return ids;
    }
};

}  // namespace

// --- On, off, and waiting

TEST_F(HangUp, WaitsWhileThePlayerSteers) {
    // Listens before the first switch, so that the list checked at the end begins with the very
    // first change.
    std::vector<int> told;
    EventManager::on(*this, EVENT_HANGUP_STATE_UPDATE, [&](const int& status) { told.push_back(status); });
    battle().changeHangUp();
    run();
    EXPECT_EQ(text("Text_GuaJi"), "自动中");

    // The joystick must be held before the update. Otherwise the pause would end by itself, as it
    // does further down once the stick is let go.
    joystick.held = true;
    battle().updateHangUpStatus();
    EXPECT_EQ(toast(), Language::get("hangup", 1));
    EXPECT_EQ(text("Text_GuaJi"), "暂停中");
    monster(5, 3);
    run(4);
    EXPECT_THAT(struck(), IsEmpty()) << "for as long as the joystick is held";
    // Nothing but the release is needed: within two seconds the controller tells that it goes on
    // and strikes the monster that came during the pause.
    joystick.held = false;
    run(2);
    EXPECT_EQ(toast(), Language::get("hangup", 2));
    EXPECT_THAT(struck(), ElementsAre(5));

    // Switching while it is paused turns it off and does not resume it, hence temp followed by
    // normal at the end of the list.
    battle().updateHangUpStatus();
    battle().changeHangUp();
    EXPECT_EQ(text("Text_GuaJi"), "自动");
    // Time enough for a pause to end by itself, as it did above in two seconds. After switching
    // off it must not.
    run(3);
    EXPECT_FALSE(battle().isHangUping());
    EXPECT_THAT(told, ElementsAre(HangUpStatus::hangup, HangUpStatus::temp, HangUpStatus::hangup, HangUpStatus::temp, HangUpStatus::normal));
}

TEST_F(HangUp, StartsByItselfWhenThePhoneIsPutAside) {
    struct Phone : Device {
        Platform platform() const override { return Platform::Android; }
    };
    struct Case {
        const char* what;
        int mode;
        bool phone, starts;
    };
    const Case cases[] = {
        {"on a hunting ground", SceneMode::normalHangUp, true, true},
        {"elsewhere", SceneMode::normal, true, false},
        {"on the desktop", SceneMode::normalHangUp, false, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Only the platform differs from the usual device. It has to be in use before
        // autoStarHangUp() is called.
        if (c.phone) Device::use(std::make_unique<Phone>());
        enter({50, 30}, c.mode);
        // Entering may leave the state of the case before, so each case starts from a fight that
        // is surely off.
        battle().stopHangUp("");
        battle().autoStarHangUp();
        run(40);
        // The walk comes after 40 seconds, and 40 more pass without a start. The 25 after that
        // make 65 since the walk, and by then the first case must have begun. Had the walk not
        // started the time anew, the 80 seconds before the first check would have been enough.
        role().targetMove({.pos = {52, 30}});
        run(40);
        EXPECT_FALSE(battle().isHangUping()) << "a move starts the time anew";
        run(25);
        EXPECT_EQ(battle().isHangUping(), c.starts);
        Device::use({});
    }
}

// --- Targets and drops

TEST_F(HangUp, ChoosesItsTarget) {
    // `near` and `far` are further fields for monster 5, three cells away, and monster 6, five
    // cells away. A `bid` of 0 means a fight without a task, and a `chosen` of 0 that nothing may
    // be selected.
    struct Case {
        const char* what;
        const char *near, *far;
        int bid;
        int64_t chosen;
    };
    const Case cases[] = {
        {"the nearest", "", "", 0, 5},
        {"nobody's pet", "master_rid: 9", "", 0, 6},
        {"not who can't be hurt", "invincible: 1", "", 0, 6},
        {"the one of the quest", "", "", kMonkey, 5},
        {"none but that of the quest", "", "", 30002, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        enter();
        // The farther monster comes first, so taking whichever arrived first would not pass for
        // taking the nearest.
        monster(6, 5, c.far);
        monster(5, -3, c.near);
        // Both monsters are of kind 30001. A task for 30002 therefore leaves nothing to choose,
        // and the fight must not fall back on the nearest.
        fight(HangUpType::TaskMonster, c.bid ? std::optional(HangUpController::Task{c.bid, 3, 1}) : std::nullopt);
        EXPECT_EQ(selected(), c.chosen);
        battle().stopHangUp("");
    }
}

TEST_F(HangUp, PassesOverWhatItCannotReach) {
    // Only the border is blocked, x 55 to 61 and y 27 to 33. With the role at (50, 30), monster 5
    // stands at x 58 inside the ring and monster 6 at x 38 in the open.
    for (int x = 55; x <= 61; ++x)  // a walled yard
        for (int y = 27; y <= 33; ++y)
            if (x == 55 || x == 61 || y == 27 || y == 33) blocked.insert({x, y});
    enter();
    monster(5, 8);
    monster(6, -12);
    fight();
    // The first choice goes by distance alone, 8 cells against 12. That no way leads there shows
    // only afterwards, and then the target is given up for monster 6 without a single stroke at 5.
    EXPECT_EQ(selected(), 5);
    run(15);
    EXPECT_THAT(struck(), ElementsAre(6));
}

TEST_F(HangUp, PicksUpWhatLiesNear) {
    monster(5, -3);
    drop(1, 30);
    fight();
    EXPECT_EQ(selected(), 5) << "the drop is too far";
    battle().stopHangUp("");
    run(2);

    enter();
    monster(5, -3);
    // Near enough now: the drop is fetched first although the monster stands at 3 cells and the
    // drop at 8.
    drop(1, 8);
    fight();
    run(2);
    EXPECT_EQ(requests<msg::c10326>().size(), 1u);
    // Forgets earlier strokes, so that the next check speaks only of the time in which the answer
    // is awaited.
    struck();
    run(5);
    EXPECT_THAT(struck(), IsEmpty()) << "it waits for the answer";
    // No answer ever comes here. After 5 more seconds it was still waiting, and within these 6 it
    // must have given up and turned to the monster.
    run(6);
    EXPECT_THAT(struck(), ElementsAre(5)) << "but not for ever";

    enter();
    monster(5, -3);
    drop(1, 8);
    fight();
    run(2);
    // A refusal ends the waiting at once: the monster is struck within the two seconds below, well
    // before the waiting would have run out by itself.
    push("s10326 { code: 0 msg: '不属于你' id: 1 item_id: 1 }");
    EXPECT_EQ(toast(), "不属于你");
    struck();
    // Puts another text in the place of the refusal. If the same refusal were told a second time,
    // it would replace this one.
    Message::showMsg("其他");
    push("s10326 { code: 0 msg: '不属于你' id: 1 item_id: 1 }");
    EXPECT_EQ(toast(), "其他") << "a refusal is told once";
    run(2);
    EXPECT_THAT(struck(), ElementsAre(5));
}

TEST_F(HangUp, FightsOnWithAFullBag) {
    struct Tips : NewTips {
        Tips() { provide(); }
        void addBagFullTips() override { ++shown; }
        int shown = 0;
    } tips;
    // With no free cell the drop cannot be taken. The fight has to tell the player and leave it,
    // or it would stand between the drop and the monster for good.
    Hooks::freeBagCells.provide(*this, [] { return 0; });
    drop(1, 8);
    monster(5, -3);
    fight();
    run(1);
    EXPECT_GT(tips.shown, 0);
    EXPECT_THAT(struck(), ElementsAre(5));
}

// --- Quests

TEST_F(HangUp, EndsWithItsQuest) {
    // `task` is the quest fought for, `changed` and `status` are the update that comes in, and
    // `after` is how many seconds later the outcome is looked at.
    struct Case {
        const char* what;
        int task, changed, status;
        double after;
        bool ends;
    };
    const Case cases[] = {
        {"done", 10001, 10001, TaskState::Finish, 0, true},
        {"one more", 10001, 10001, TaskState::Running, 4, false},
        {"another quest", 10001, 10002, TaskState::Finish, 4, false},
        {"one with a show, at first", 10008, 10008, TaskState::Finish, 2.5, false},
        {"and after it", 10008, 10008, TaskState::Finish, 3.5, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Emptied for each case, because the size is compared with `ends`: one guidance if the
        // fight has ended, none if it goes on.
        quests.guided.clear();
        fight(HangUpType::TaskMonster, HangUpController::Task{kMonkey, 3, c.task});
        // An update counts only if it is for the fight's own task and says Finish. For 10001 the
        // end comes at once. For 10008 the fight still goes on after 2.5 seconds and is over after
        // 3.5.
        battle().processTaskUpdate(c.changed, c.status);
        run(c.after);
        EXPECT_EQ(battle().isHangUping(), !c.ends);
        EXPECT_EQ(quests.guided.size(), c.ends);
        battle().stopHangUp("");
    }
}

TEST_F(HangUp, CollectsForAQuest) {
    // Element 8 is nearer to the role, at x 51 against 53, but of another kind than the task
    // wants. Only 7 may be asked for.
    place(fmt::format("s10318 {{ elems {{ id: 7 bid: {} type: 3 x: 53 y: 30 }} elems {{ id: 8 bid: 1 type: 3 x: 51 y: 30 }} }}", kHerb));
    fight(HangUpType::TaskCollect, HangUpController::Task{kHerb, 1, 10001});
    run(2);
    const auto asked = requests<msg::c10320>();
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0].id(), 7);
    // The first answer lets the collecting begin and s10321 ends it. The 12 seconds between them
    // leave room for it to last.
    push("s10320 { code: 1 id: 7 }");
    run(12);
    push("s10321 { code: 1 id: 7 }");
    run(3);
    EXPECT_THAT(requests<msg::c10320>(), IsEmpty()) << "that was enough";
    EXPECT_TRUE(battle().isHangUping()) << "until the server says so";
}

TEST_F(HangUp, FindsBackToItsQuest) {
    fight(HangUpType::TaskMonster, HangUpController::Task{kMonkey, 3, 10001});
    // Interrupts the fight without a held joystick, so it resumes by itself within the two
    // seconds. Resuming a fight for a quest goes through the quest's guidance, once, with its task
    // and target.
    battle().updateHangUpStatus();
    run(2);
    EXPECT_THAT(quests.guided, ElementsAre(std::pair(10001, kMonkey)));
}

// --- Where no monster is in sight

TEST_F(HangUp, AsksForMonstersOutOfSight) {
    // The dead monster must not count as prey. Otherwise the controller would walk to it and never
    // ask the server.
    push("s10310 { mon { id: 9 bid: 30001 x: 1 y: 1 hp: 0 } }");  // one that is dead already
    fight();
    run(3);
    EXPECT_EQ(requests<msg::c11105>().size(), 3u) << "once a second";
    // The role walks toward the given cell and stops two cells short of it, at x 78 for 80.
    push("s11105 { map_bid: 77 has_mon: 1 pos_x: 80 pos_y: 30 mon_id: 5 }");
    run(5);
    EXPECT_EQ(role().getGridPos(), Cell(78, 30));
    push("s11105 { map_bid: 77 has_mon: 0 }");
    // Throws away the questions sent up to now, so that the check below sees only those after the
    // answer that nothing is left.
    requests<msg::c11105>();
    run(3);
    EXPECT_THAT(requests<msg::c11105>(), IsEmpty()) << "there is none";
}

TEST_F(HangUp, FollowsTheRulesOfADungeon) {
    Dungeon dungeon;
    // The birthplace has to differ from where enter() puts the role, at (50, 30), or going back
    // could not be told from standing still.
    own().setBornInfo({40, 30, 2});
    struct Case {
        const char* what;
        DungeonService::AutoRule rule;
        bool collects;
        Cell ends;
    };
    // The Chase rule names the middle and radius of the end area. At (50, 30) the role is 2 cells
    // from (52, 30) and so within the radius of 4, and it goes back to its birthplace. The herb at
    // x 59 is approached up to 2 cells, which gives x 57.
    const Case cases[] = {
        {"back to where it was born", {DungeonService::BackToBorn}, false, {40, 30}},
        {"to a place", {DungeonService::ToPlace, {60, 35}}, false, {60, 35}},
        {"out of the end area", {DungeonService::Chase, {52, 30}, 4}, false, {40, 30}},
        {"to what is left there", {}, true, {57, 30}},
        {"nowhere", {}, false, {50, 30}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        enter();
        // The herb lies there in each case. The last one thus also shows that it is left alone
        // when autoCollect() says no.
        place("s10318 { elems { id: 7 bid: 20036 type: 3 x: 59 y: 30 } }");
        dungeon.rule = c.rule, dungeon.collects = c.collects;
        fight();
        run(1.5);
        const Cell here = role().getGridPos();
        EXPECT_LE(MapPoint::getDistance(here, c.ends), 1.5f) << here.x << " " << here.y;
        battle().stopHangUp("");
        // Stopping the fight is not enough: a walk still under way would carry the role on into
        // the next case.
        Pathfinding::getInstance().stop(true);
    }

    // This area, x 87 to 93, is far from the role, so the chase itself is tested. Monster 6 then
    // appears on the role's own cell and the selection is cleared. By distance 6 would win, but
    // the chased one is kept.
    dungeon.rule = {DungeonService::Chase, {90, 30}, 3};
    enter();
    monster(5, 6);
    fight();
    run(2);
    monster(6, 0);  // nearer than the one that it has reached
    GetMap()->showSelected(nullptr);
    run(0.5);
    EXPECT_EQ(selected(), 5) << "the one that it chases";
    battle().stopHangUp("");

    // The area now has the birthplace as its middle, so going back there could not lead out of it.
    // The rule is reported in the log.
    dungeon.rule = {DungeonService::Chase, {40, 30}, 30};
    enter();
    fight();
    EXPECT_GT(logged("终点区域坐标不能为出生点"), 0);
}

TEST_F(HangUp, HuntsInSpecialScenes) {
    table("binghuo", R"({"allMonPoint": [[60, 30]]})");
    table("kfArenaValue", R"({"confData": {"hangup_point": [44, 30]}})");
    // `least` and `most` are the corners of a box in which the role must end, since it may stop a
    // cell beside its goal: the point (60, 30) from the table gives 59 to 61 and 29 to 31. Where
    // both equal `from`, the role must not move at all. The two factionboss cases start outside
    // and inside the same ground.
    struct Case {
        int mode;
        Cell from, least, most;
    };
    const Case cases[] = {
        {SceneMode::icefire, {50, 30}, {59, 29}, {61, 31}},
        {SceneMode::topduel, {50, 30}, {43, 29}, {45, 31}},
        {SceneMode::peakedness, {30, 16}, {22, 15}, {24, 17}},
        {SceneMode::threepk, {60, 30}, {62, 39}, {64, 41}},
        {SceneMode::factionboss, {50, 38}, {50, 40}, {62, 52}},
        {SceneMode::factionboss, {55, 45}, {55, 45}, {55, 45}},
        {SceneMode::bossisland, {50, 30}, {50, 30}, {50, 30}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.mode);
        enter(c.from, c.mode);
        scene().sceneBid = 41100;  // of the ice-fire scene only the battlefield
        fight();
        run(2.5);
        const Cell here = role().getGridPos();
        EXPECT_TRUE(here.x >= c.least.x && here.y >= c.least.y && here.x <= c.most.x && here.y <= c.most.y) << here.x << " " << here.y;
        battle().stopHangUp("");
        run(2);
    }
}

// --- With the whole game

struct HangUpPlay : testing::Test, Game {
    // Here the whole game answers and the tests push no messages by hand. It gets three seconds to
    // settle before the fight is switched on.
    HangUpPlay() {
        enter();
        run(3);
        HangUpController::getInstance().changeHangUp();
    }
};

TEST_F(HangUpPlay, ARoleLevelsItself) {
    int idle = 0, longest = 0;
    // Two minutes in rounds of two seconds. A round without a cast adds 2 to `idle` and any cast
    // sets it back to 0, so the limit of 15 allows at most 7 empty rounds in a row.
    for (int i = 0; i < 60; ++i) {
        run(2);
        // A cast may go out as any of these four messages. Reading them also takes them away, so
        // each round counts only its own.
        const size_t casts = requests<msg::c10401>().size() + requests<msg::c10402>().size() + requests<msg::c10403>().size() +
            requests<msg::c10417>().size();
        idle = casts ? 0 : idle + 2;
        longest = std::max(longest, idle);
    }
    EXPECT_GT(RoleController::getInstance().roleBaseVo.lev, 5);
    EXPECT_GT(requests<msg::c10326>().size(), 5u);
    EXPECT_GT(requests<msg::c11105>().size(), 0u) << "it has gone to monsters out of sight";
    EXPECT_LT(longest, 15) << "seconds without a stroke";
}

TEST_F(HangUpPlay, GoesOnAfterAReconnection) {
    run(10);
    int stops = 0;
    // Counts only the changes to off. Losing the connection must end the fight exactly once, and
    // it must be on again without anybody switching it.
    EventManager::on(*this, EVENT_HANGUP_STATE_UPDATE, [&](const int& status) { stops += status == HangUpStatus::normal; });
    practice.cut();
    run(10);
    EXPECT_EQ(stops, 1);
    EXPECT_TRUE(HangUpController::getInstance().isHangUping());
    // Drops the strokes from before, so that the last check proves new ones after the
    // reconnection.
    requests<msg::c10401>();
    run(10);
    EXPECT_GT(requests<msg::c10401>().size(), 0u);
}
