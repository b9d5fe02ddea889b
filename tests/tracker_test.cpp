// The quest tracker, the talks, and the role that does quests by itself, as the player taps through them.
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/pop/SidePanel.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/story/NpcPath.h"
#include "ctrl/story/TaskLogic.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "dungeon.pb.h"
#include "practice/RoleRecord.h"
#include "task.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// Window ids, given to isOpen() and getRunningUILayer().
constexpr int kTalk = 315, kQuests = 300;

// Each test calls begin() first, then sets quests with tell() or plays those of the practice
// server, and taps through the tracker as a player would. Game supplies the client, the server and
// the clock: time passes only as far as a test lets it, so the number given to run() is part of
// what is tested.
struct Tracker : testing::Test, Game {
    TaskController& store() { return TaskController::getInstance(); }
    const TaskRecord* main() { return store().getCurMainTaskData(); }
    // The tracker names its rows after the quest's bid. row(0) belongs to no quest: it is the line
    // that counts the side quests which can be accepted.
    static std::string row(int bid) { return "Task" + std::to_string(bid); }
    static bool isOpen(int uiId) { return UIManager::getRunningUILayer(UiMap(uiId)); }
    // Sends the client a state as if the server had told it. The doubled braces are fmt's way to
    // write the single ones of the message text.
    void tell(int bid, int status, int value = 0) {
        push(fmt::format("s10602 {{ task {{ bid: {} status: {} curr_value: {} }} is_udp: 1 }}", bid, status, value));
    }
    // The practice server's own quests, or only these.
    void begin(int lev = 1, const char* tasks = nullptr) {
        // The table must be in place before enter(), so that the role already meets these quests
        // when it comes in.
        if (tasks) table("task", tasks);
        enter(lev);
        run(1);
    }

    // What stands before the player for a quest: the talk, or the window that it wants.
    void answer() {
        // Only the first button that shows is tapped, and the call ends there; what follows is
        // left to the next round of the caller.
        for (const char* button : {"ButtonLingQuJiangLi", "ButtonQueDing", "Button_ShiYong"})
            if (isShown(button)) return tap(button);
        // Unlike above, every button that shows is tapped, in this order, because one window can
        // need more than one tap before it is done.
        for (const char* button : {"Button_PeiDai", "Btn_JieSuoChuiLian", "Button_QuanXuan", "Button_TuiJian",
                 "Button_QueDing"})  // a title, a divine weapon, items, points
            if (isShown(button)) tap(button);
        run(1);
        // A window that is still up after its second is closed, so that one with none of these
        // buttons can't hold up play() for good. The last layer of the list is the one that goes.
        if (UIManager::isMainUI()) UIManager::getAllRunningUILayer().back().second->close();
    }

    // Guards play() against tapping the quest again while the role still walks, hunts or collects.
    // Other tests use it the other way round, to show that a tap has set nothing in motion.
    static bool isBusy() {
        return Pathfinding::getInstance().isFinding() || HangUpController::getInstance().isHangUping() || GetRole()->isMoving() ||
            GetRole()->isCollect();
    }

    // Taps on the quest, and on what it brings, until the next one has come. False: it does not get on.
    bool play(int bid) {
        // At most 400 rounds of a second or more each, so a quest that is stuck ends in false
        // instead of an endless loop. Success is seen at the start of a round, when the main quest
        // is no longer this one.
        for (int second = 0; second < 400; ++second) {
            if (main()->bid != bid) return true;
            if (DungeonService::get()->isInDungeon()) {
                // The continue also skips the measuring of leastHp below, so only wounds outside
                // of dungeons count.
                run(1);
                continue;  // it fights by itself
            }
            // When the chapter waits for its boss, the way on leads over the chapter's button and
            // not over the quest's row.
            const bool isBossDue = ChapterController::getInstance().getCurChapterByType(ChapterType::MainLine)->status ==
                ChapterStatus::Boss;
            if (UIManager::isMainUI()) answer();
            else if (!isBusy()) tap(isBossDue ? "ButtonChapter" : row(bid));
            run(1);
            const RoleRecord& role = record();
            // Multiplied before it is divided, since these are whole numbers: 599 of 1000 hp gives
            // 59, while 599 / 1000 would already be 0.
            leastHp = std::min(leastHp, 100 * role.hp() / role.all.info().hp_max());
        }
        return false;
    }
    // Kept over all calls of play() in a test, so it is the lowest value of the whole story and
    // not of one quest.
    int64_t leastHp = 100;  // per cent

    // Though the player taps on the quest each second, and what it wants takes longer.
    bool isDoneInAHurry(int lev, int bid) {
        // The quest is started by a request, not by a talk. If that fails, the status is not
        // Running, the loop below ends at once and the result is false.
        begin(lev);
        store().c10610(bid, 1);
        run(1);
        // There is no isBusy() here, unlike in play(): each tap comes while the last one is still
        // being carried out, and must not throw away what has been reached.
        for (int taps = 0; taps < 100 && store().getTaskDataByBid(bid)->status == TaskState::Running; ++taps) {
            if (UIManager::isMainUI()) answer();  // a new map is shown
            else tap(row(bid));
            run(1);
        }
        return store().getTaskDataByBid(bid)->status == TaskState::Finish;
    }
};

}  // namespace

// Talks, fights, things to collect, to use, to wear and to hand in, windows and places, over all maps of the story.
TEST_F(Tracker, LeadsANewcomerThroughTheMainLine) {
    begin();
    for (int bid = 10001; bid <= 10054; ++bid) {
        // The bids of the story are consecutive, so each quest must hand over to the next number.
        // ASSERT stops at the first gap, as the later quests could not be played anyway.
        ASSERT_EQ(main()->bid, bid);
        ASSERT_TRUE(play(bid)) << main()->row().name << " " << main()->status << " " << main()->curr_value;
    }
    EXPECT_EQ(main()->bid, 10999);  // the story goes on one day
    // At some moment the role must have lost more than 40 per cent; a story without any danger
    // would fail here.
    EXPECT_LT(leastHp, 60) << "the beasts are dangerous";
}

TEST_F(Tracker, SaysWhyAQuestCanNotGoOn) {
    // The role enters at level 1 and the quest asks for 15, so the tap has to give the reason,
    // made from the quest's name and lev, and must not send the role on its way.
    begin(1,
        R"({"10016": {"bid": 10016, "name": "田里的怪事", "type": 0, "lev": 15, "acceptNpc": 10002, "commitNpc": 10002, "progressCode": 92}})");
    tell(10016, TaskState::UnAccept);
    tap(row(10016));
    EXPECT_EQ(text("Text_YuanYin"), "“田里的怪事”需要达到15级。");
    EXPECT_FALSE(isBusy());
}

TEST_F(Tracker, HandsInFromAfarWhereTheQuestAllowsIt) {
    begin(30);
    tell(30002, TaskState::Finish, 10);
    // The result is dropped on purpose: requests() hands over what was sent since its last call,
    // so the next call sees only what the tap has caused.
    requests<msg::c10611>();
    tap(row(30002));
    const auto sent = requests<msg::c10611>();
    ASSERT_EQ(sent.size(), 1);
    // An npc_id of 0 means that no NPC takes part, which is why the role has no need to walk.
    EXPECT_EQ(sent[0].npc_id(), 0);
    EXPECT_FALSE(isBusy());
}

// The hunt belongs to the way that the quest leads, not to one that the player takes later.
TEST_F(Tracker, HuntsOnlyOnTheWayOfTheQuest) {
    begin(5);
    tell(10002, TaskState::Running);
    const auto walkToTheMonkeys = [this] {
        Pathfinding::getInstance().start({.mapId = SceneController::getInstance().sceneBid, .type = ObjectType::MONSTER, .bid = 30001});
        run(15);
    };
    // This tap ties a hunt to the way it starts. The walk that follows goes to beasts too, but
    // takes the place of that way, and so must arrive without a hunt.
    tap(row(10002));
    walkToTheMonkeys();
    EXPECT_FALSE(HangUpController::getInstance().isHangUping());
    tap(row(10002));
    // Two seconds are enough, because the role already stands among the beasts from the walk
    // before.
    run(2);
    EXPECT_TRUE(HangUpController::getInstance().isHangUping());
}

TEST_F(Tracker, WhoLooksAtGoodsHuntsNoMore) {
    constexpr int kDruggist = 10156, kShop = 70;
    begin(52);
    // The hunt runs without a quest, and no time passes before the checks, so it is the opening of
    // the goods that ends it.
    HangUpController::getInstance().startHangUp(HangUpType::Attack);
    NpcPath::getInstance().showNpcLayer(1, kDruggist);
    EXPECT_TRUE(isOpen(kShop));
    EXPECT_FALSE(HangUpController::getInstance().isHangUping());
}

TEST_F(Tracker, AnImpatientPlayerFreesPeople) { EXPECT_TRUE(isDoneInAHurry(20, 10020)); }
TEST_F(Tracker, AnImpatientPlayerPicksPeaches) { EXPECT_TRUE(isDoneInAHurry(3, 10003)); }

TEST_F(Tracker, CountsTheSideQuestsThatCanBeAccepted) {
    begin(17);
    const auto count = [this] { return shown(row(0)).find<RichText>("TaskContent")->plainText(); };
    EXPECT_EQ(count(), "共3个");
    push("s10605 { bid: 20001 }");  // withdrawn
    tell(20002, TaskState::Running);
    // Of the three quests one is withdrawn and one is running, which leaves 3 - 1 - 1 = 1. The
    // running one gets a row of its own instead.
    EXPECT_EQ(count(), "共1个");
    EXPECT_TRUE(isShown(row(20002)));
    push("s10605 { bid: 20003 }");
    // With the last one gone the line disappears; it does not stay with a count of 0.
    EXPECT_FALSE(isShown(row(0)));
}

TEST_F(Tracker, TalksEndWithTheWayAndNotBefore) {
    // Quest 1 leads to a dungeon and names no progressNpc. Quest 2 has a double reward (isDouble)
    // and a talk that goes on by itself (autoShow).
    begin(1,
        R"({"1": {"bid": 1, "name": "妖洞", "type": 0, "lev": 1, "acceptNpc": 10002, "commitNpc": 10002, "progressCode": 42, "progressTarget": 7,
                       "acceptTalk": [{"content": "去吧"}], "commitTalk": [{"content": "好"}]},
                 "2": {"bid": 2, "name": "双倍", "type": 0, "lev": 1, "acceptNpc": 10002, "commitNpc": 10002, "progressCode": 92, "isDouble": 1, "autoShow": 3,
                       "acceptTalk": [{"content": "去吧"}], "commitTalk": [{"content": "好"}]}})");
    tell(1, TaskState::Running);
    TaskLogic::getInstance().autoGuide(1);  // a dungeon without an NPC
    run(5);
    EXPECT_TRUE(isShown("ButtonJinRuFuBen"));
    tap("ButtonClose");

    // The question about the double reward holds up the countdown that takes the single one.
    tell(2, TaskState::Finish);
    requests<msg::c10611>();
    TaskLogic::getInstance().autoGuide(2);
    run(3);
    tap("ButtonJingYanFanBei");
    // Six seconds with the question open must send nothing, though after the refusal below four
    // seconds are enough for the request to go out by itself.
    run(6);
    EXPECT_TRUE(requests<msg::c10611>().empty());
    tap("ButtonNo");
    run(4);
    EXPECT_EQ(requests<msg::c10611>().size(), 1);
    EXPECT_FALSE(isOpen(kTalk));
}

TEST_F(Tracker, ATalkLosesNoneOfFourTapsASecond) {
    begin(1, R"({"2": {"bid": 2, "name": "双倍", "type": 2, "lev": 1, "acceptNpc": 10002, "commitNpc": 10002, "progressCode": 92,
                       "acceptTalk": [{"content": "去吧"}], "commitTalk": [{"content": "好"}, {"content": "收下"}]}})");
    tell(2, TaskState::Finish);
    TaskLogic::getInstance().autoGuide(2);
    run(3);
    // The closing talk has two lines: the first tap turns to the second line, the next takes the
    // reward. The taps are 0.15 s apart, closer than the 0.25 s of four taps a second, and both
    // must count.
    for (const char* button : {"ButtonQueDing", "ButtonLingQuJiangLi"}) tap(button), run(0.15);
    EXPECT_EQ(requests<msg::c10611>().size(), 1);
}

TEST_F(Tracker, AQuestionOfATalkEndsWithIt) {
    begin(1,
        R"({"2": {"bid": 2, "name": "双倍", "type": 2, "lev": 1, "acceptNpc": 10002, "commitNpc": 10002, "progressCode": 92, "isDouble": 1,
                       "acceptTalk": [{"content": "去吧"}], "commitTalk": [{"content": "好"}]}})");
    tell(2, TaskState::Finish);
    TaskLogic::getInstance().autoGuide(2);
    run(3);
    tap("ButtonJingYanFanBei");
    EXPECT_TRUE(isShown("ButtonYes"));
    UIManager::getRunningUILayer(kTalk)->close();  // as when the role has gone too far
    run();
    // Left open, the question would ask about a talk that is already gone.
    EXPECT_FALSE(isShown("ButtonYes"));
}

// At some NPCs a running quest leads straight into its dungeon.
TEST_F(Tracker, SomeDungeonsNeedNoTalk) {
    table("dungeon", R"({"7": {"bid": 7, "name": "魔窟", "type": 32}})");
    begin(1,
        R"({"1": {"bid": 1, "name": "魔窟", "type": 0, "lev": 1, "acceptNpc": 10002, "progressNpc": 10002, "commitNpc": 10002, "progressCode": 6, "progressTarget": 7,
                       "progressEx": [10002], "acceptTalk": [{"content": "去吧"}], "commitTalk": [{"content": "好"}]}})");
    tell(1, TaskState::Running);
    TaskLogic::getInstance().autoGuide(1);
    run(4);
    const auto sent = requests<msg::c11100>();
    ASSERT_EQ(sent.size(), 1u);
    // The quest's progressTarget 7 goes out as the dungeon, and its NPC 10002 as the one who lets
    // the role in.
    EXPECT_EQ(std::pair(sent[0].dung_bid(), sent[0].npc_id()), std::pair(7, 10002));
    EXPECT_FALSE(isOpen(kTalk));
}

// The world map presents a new map before the role passes to it.
TEST_F(Tracker, WaitsAtThePortalWhileANewMapIsShown) {
    begin(14);
    while (ChapterController::getInstance().playChapterSkilling) run(1);
    push("s10916 { list { key: 999 val: 99901 } }");
    ASSERT_EQ(main()->bid, 10014);
    store().c10610(10014, 1);
    run(1);
    tap(row(10014));
    // The way to the portal may take up to two minutes. The ASSERT after it keeps the test from
    // tapping a window that never came.
    for (int i = 0; i < 120 && !isOpen(317); ++i) run(1);
    ASSERT_TRUE(isOpen(317));
    // Fifteen seconds with the window open leave the role on its old map; only closing it lets the
    // role pass.
    run(15);
    EXPECT_EQ(SceneController::getInstance().sceneBid, 99901);
    tap("ButtonClose");
    run(5);
    EXPECT_EQ(SceneController::getInstance().sceneBid, 99902);
    // Nobody taps the quest again: behind the portal the role must finish its way alone.
    for (int i = 0; i < 60 && isBusy(); ++i) run(1);
    EXPECT_EQ(store().getTaskDataByBid(10014)->status, TaskState::Finish);
}

TEST_F(Tracker, ChapterStaysReadyWhileItsBarStillRises) {
    table("taskPage",
        R"({"page": [{"name": "降魔篇", "type": 1, "list": [{"index": 1005, "titleTask": "圆觉经", "mapBid": 10501, "task": [1, 2]}]}]})");
    begin();
    const auto tellChapter = [this](const char* how) { push(fmt::format("s10655 {{ page_type: 1 list {{ index: 1005 {} }} }}", how)); };
    const auto progress = [this] { return shown("ButtonChapter").find<Label>("Num")->text(); };
    tellChapter("status: 1");
    tellChapter("status: 1 proc: 1");
    // The chapter becomes ready while proc is still 1 of its two tasks, right after the step from
    // 0 to 1 has set the bar in motion.
    tellChapter("status: 2 proc: 1");
    const std::string ready = progress();
    // Time for the bar to come to rest. Its last step must not write the old progress over the
    // text of a chapter that is ready.
    run(3);
    EXPECT_EQ(progress(), ready);
}

TEST_F(Tracker, FliesWithAnItem) {
    begin(15);  // the quest waits on another map
    const auto fly = [this] {
        shown(row(main()->bid)).find("flyShoesBtn")->tap();
        run(4);
    };
    fly();
    EXPECT_EQ(toast(), "筋斗云符不足，无法飞行");
    // A refused flight does not turn into a walk.
    EXPECT_FALSE(isBusy());
    record().addItem(33100, 2);
    run();
    fly();
    EXPECT_TRUE(isOpen(kTalk));
    // Two were given and one flight takes one: 2 - 1 = 1.
    EXPECT_EQ(Hooks::bagItemNum(33100), 1);
}

TEST_F(Tracker, FliesForNothingAsAVip) {
    begin(15);
    constexpr int kTrial = 34130;
    record().addItem(kTrial, 1);
    // Using the trial item makes the role a VIP. No item 33100 is given in this test, so the
    // flight can't be paid with one.
    VipController::getInstance().c10947(kTrial);
    run(1);
    shown(row(main()->bid)).find("flyShoesBtn")->tap();
    run(4);
    EXPECT_TRUE(isOpen(kTalk));
}

TEST_F(Tracker, BountiesAreTakenFromTheirNpc) {
    begin(30);
    // The same NPC is asked twice. First its button offers a quest; once that is taken, the button
    // only says goodbye.
    NpcTalk::get()->createNpcTalk(1, 10020, 0);
    EXPECT_EQ(text("TextQueDing"), "接取任务");
    tap("ButtonQueDing");
    EXPECT_EQ(store().getTaskDataByTaskType(TaskType::Reward).size(), 1);
    NpcTalk::get()->createNpcTalk(1, 10020, 0);
    EXPECT_EQ(text("TextQueDing"), "再  见");  // one at a time
}

TEST_F(Tracker, MakesRoomForTheScenesOwnPanel) {
    begin(20);
    const auto enterScene = [this](int mode) {
        // The event is sent without moving the role, so the test covers only how the panel answers
        // to a mode.
        EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, SceneModeChange{mode, 0});
        run();
    };
    enterScene(SceneMode::prison);
    EXPECT_TRUE(isShown("Button_xiaochuzuie"));
    EXPECT_FALSE(isShown("ListTask"));
    enterScene(SceneMode::dungeon);
    // In the prison only the list gives way to another button; in a dungeon the whole panel goes.
    EXPECT_FALSE(isShown("PanelTask"));
    enterScene(SceneMode::normal);
    EXPECT_TRUE(isShown("ListTask"));
    EXPECT_FALSE(isShown("Button_xiaochuzuie"));
    // Checked before the tap, so that the window seen afterwards is known to come from it.
    EXPECT_FALSE(isOpen(kQuests));
    tap("Button1");  // the selected tab
    EXPECT_TRUE(isOpen(kQuests));
}
