// Skill chapters and their show, potentials, and the windows that tell of skills.
#include "chapter.pb.h"
#include "core/config/GameConfig.h"
#include "core/pop/MainUI.h"
#include "core/skill/SkillTip.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/story/TaskController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillBar.h"
#include "ctrl/world/SkillController.h"
#include "gui/common/SkillPotential.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::Test;
using Started = std::vector<std::pair<int, int>>;

namespace {

// Covers what the client does when a chapter, skill or potential changes: the show over the main
// screen, the potentials with their books, and the windows that list them. Most changes are pushed
// as server messages, so a test can pick a chapter or level freely; some go through real requests
// to see the server's own answer. Shows run one at a time and hand control back to the quests when
// they end, which the fixture records in place of the real quests.
constexpr int kSweep = 10300, kStrokes = 10500;  // skills
constexpr int kGoodBook = 22617, kDearBook = 22618, kPoints = 8;
// Long enough for one show to play and fly off untouched; waiting this long returns the screen to
// rest.
constexpr double kShowTakes = 8;

// Takes the place of the quests towards the chapters: begin registers it, and from then on each
// request to go on with a quest is noted as type and index, in the order of arrival.
struct Quests : ChapterQuests {
    void begin() { provide(); }
    void resumeTask(int type, int index) override { resumed.emplace_back(type, index); }
    Started resumed;
};

struct Chapters : Test, Game {
    // The recorder is registered after the role has entered, so nothing that happens while logging
    // in is noted.
    Chapters() { enter(60), quests.begin(); }
    static ChapterController& chapters() { return ChapterController::getInstance(); }
    static SkillController& skills() { return SkillController::getInstance(); }
    static Node* show() { return GetMainUI()->find("XinJiNeng"); }
    // Announces a chapter as finished. The text in more goes into the message as it stands, which
    // lets a test add a step or a higher level.
    void done(int index, const std::string& more = "lev: 1", int type = 1) {
        push(fmt::format("s10655 {{ page_type: {} list {{ index: {} status: 3 {} }} }}", type, index, more));
    }
    void setPotential(int stage, int lev) { push(fmt::format("s10658 {{ code: 1 skill_bid: {} index: {} lev: {} }}", kSweep, stage, lev)); }
    Quests quests;
};

}  // namespace

// --- The show

TEST_F(Chapters, ShowTheirSkillsOneAfterTheOther) {
    // Both come in one message, so the second has to wait in a queue until the first show is over.
    push("s10655 { page_type: 1 list { index: 1001 status: 3 lev: 1 } list { index: 1005 status: 3 lev: 1 } }");
    run(1);
    EXPECT_TRUE(chapters().playChapterSkilling);
    EXPECT_EQ(text("skillName"), "疾风连斩");

    tap("BtnUnlockSkill");
    run(.1);
    EXPECT_TRUE(isShown("SkillLock3"));  // until the skill has arrived
    run(2.5);
    EXPECT_FALSE(isShown("SkillLock3"));
    // The quest goes on after its own show, not after the whole queue: at this point the second
    // show is already running.
    EXPECT_EQ(quests.resumed, (Started{{1, 1001}}));
    EXPECT_EQ(text("skillName"), "剑心通明");
    run(kShowTakes);  // flies by itself
    EXPECT_EQ(quests.resumed, (Started{{1, 1001}, {1, 1005}}));
    EXPECT_FALSE(chapters().playChapterSkilling);
    EXPECT_FALSE(show());
}

TEST_F(Chapters, HideTheQuickTipsWhileTheyAreShown) {
    auto& tips = NewTipsManager::getInstance();
    // Removes tips that entering may have left, so that the panel's state depends on the two added
    // here.
    for (int kind = 0; kind < 30; ++kind) tips.removeTips(kind, 0, true);
    tips.addTips(12, {});
    EXPECT_TRUE(isShown("KuaiJieTiShi"));
    done(1001);
    run(1);
    // A tip that arrives during the show must not bring the panel back; it appears with the first
    // one afterwards.
    tips.addTips(13, {});
    EXPECT_FALSE(isShown("KuaiJieTiShi"));
    run(kShowTakes);
    EXPECT_TRUE(isShown("KuaiJieTiShi"));
}

TEST_F(Chapters, QuestsGoOnHoweverAShowEnds) {
    done(1001);
    run(5.3);  // on its way
    // Destroys the show from outside in mid-flight, as a change of screen might. The playing flag,
    // the lock and the waiting quest must still be settled, or the game would stay blocked.
    show()->parent()->removeFromParent();
    run();
    EXPECT_FALSE(chapters().playChapterSkilling);
    EXPECT_FALSE(isShown("SkillLock3"));
    EXPECT_EQ(quests.resumed.size(), 1);

    bool isUnlocked = false;
    GetMainUI()->find("PanelActivity2")->parent()->parent()->parent()->removeFromParent();  // no icons: nowhere to fly to
    run();
    // With no icon to fly to, the show must end at once, yet still call the callback and resume
    // the quest.
    chapters().addShow({1, 1005, [&] { isUnlocked = true; }});
    run();
    EXPECT_FALSE(chapters().playChapterSkilling);
    EXPECT_TRUE(isUnlocked);
    EXPECT_EQ(quests.resumed.size(), 2);
}

TEST_F(Chapters, AreNotAllShown) {
    // A small table of its own replaces the real one: chapter 1 shows a skill and flies to a
    // button, chapter 2 has no skill to show.
    write("config/taskPage.json",
        R"({"page": [{"type": 1, "list": [{"index": 1, "showType": 2, "skill": [10300], "flyAction": [2, "ButtonSkill2"]}, {"index": 2, "unlockType": 2, "flyAction": [1]}]}]})");
    struct Case {
        const char* name;
        int index;
        const char* more;
        bool isShown;
    };
    for (const Case& c : {Case{"done step by step", 1, "lev: 1 proc: 3", false}, {"at once", 1, "lev: 1", true},
             {"raised", 1, "lev: 2", false}, {"unknown", 77, "lev: 1", false}, {"only a shine", 2, "", true}}) {
        SCOPED_TRACE(c.name);
        done(c.index, c.more);
        run();
        EXPECT_EQ(chapters().playChapterSkilling, c.isShown);
        // Whether or not there is a show, the chapter counts as obtained, even one that the table
        // doesn't know.
        EXPECT_TRUE(chapters().isObtainChapter(1, c.index));
        // Lets a show that did start run out, so that it can't be taken for the next row's.
        run(kShowTakes);
        EXPECT_FALSE(chapters().playChapterSkilling);
    }
    SceneController::getInstance().sceneMode = GameConfig::SceneMode::dungeon;
    done(1);
    run();
    EXPECT_FALSE(show());
    SceneController::getInstance().sceneMode = GameConfig::SceneMode::normal;
    // The mode was set by hand, so the event that tells of the change has to be sent by hand too.
    // It is what starts the show that was held back in the dungeon.
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {GameConfig::SceneMode::normal, GameConfig::SceneMode::dungeon});
    EXPECT_TRUE(show());
}

TEST(ChaptersOfANewcomer, TeachWithTheirLastQuest) {
    // Uses Game directly because the fixture would enter at level 60 and replace the quests, while
    // this test needs a low role and the real ones.
    Game game;
    game.enter(9);
    game.run(3);
    const auto& chapters = ChapterController::getInstance();
    EXPECT_FALSE(chapters.playChapterSkilling);  // what it had already
    EXPECT_EQ(chapters.getCurChapterByType(1)->proc, 7);
    EXPECT_EQ(game.shown("ButtonChapter").find<Label>("Num")->text(), "87%");
    EXPECT_FALSE(SkillController::getInstance().isLearnedSkill(kStrokes));
    // The three requests carry the quest forward in this order, each after a second for the answer
    // to the one before. The skill is unknown until the last of them.
    TaskController::getInstance().c10610(10008, 1);
    game.run(1);
    TaskController::getInstance().c10638(10008, 1);
    game.run(1);
    TaskController::getInstance().c10611(10008, 1);
    game.run(3);
    EXPECT_EQ(game.text("skillName"), "疾风连斩");
    EXPECT_TRUE(SkillController::getInstance().isLearnedSkill(kStrokes));
}

// --- Potentials

TEST_F(Chapters, PotentialsTellWhenTheyCanBeRaised) {
    struct Case {
        const char* name;
        int first, second;
        int64_t points;
        bool isFirstDue, isSecondDue;
    };
    // The first potential at 3 opens the second, while at 10 it has nothing left to raise. The
    // last row holds levels outside the range, 99 and -4, which must count as not due rather than
    // break the lookup.
    for (const Case& c :
        {Case{"new", 0, 0, 300, true, false}, {"poor", 0, 0, 3, false, false}, {"the next one opens", 3, 0, 300, true, true},
            {"at the top", 10, 1, 300, false, true}, {"above all", 99, -4, 300, false, false}}) {
        SCOPED_TRACE(c.name);
        // Set on the client's side alone, since the dots are worked out from what it believes the
        // role has.
        RoleController::getInstance().roleAssetsVo.skill_point = c.points;
        setPotential(1, c.first);
        setPotential(2, c.second);
        run();
        EXPECT_EQ(chapters().isPotentialDue(kSweep, 1), c.isFirstDue);
        EXPECT_EQ(chapters().isPotentialDue(kSweep, 2), c.isSecondDue);
    }
    setPotential(2, 4);
    run();
    // Negative, as it is added to the cooldown to shorten it. It comes from the second potential
    // at level 4.
    EXPECT_EQ(chapters().getSkillCDCut(kSweep), -1200);
}

TEST_F(Chapters, BooksRaiseTheChances) {
    setPotential(1, 6);  // 65 %, with 2 books each
    run();
    RoleRecord& role = record();
    SkillPotential choice;
    choice.chooseSkill(kSweep);
    EXPECT_EQ(choice.successRate(), 65);

    role.addItem(kGoodBook, 2);
    run();
    // Two books just cover the need, and recommending asks for more than that, so the switch falls
    // back to off and a toast says why.
    choice.setRecommends(true);  // exactly enough is no recommendation
    EXPECT_FALSE(choice.recommends());
    EXPECT_EQ(toast(), "背包中没有合适的技能书");
    choice.useBook(0);  // of which there are none
    EXPECT_FALSE(choice.book());
    choice.useBook(1);
    // The two books add 75 to 65. The sum is not cut off at 100, which is how one can tell that a
    // book is more than enough.
    EXPECT_EQ(choice.successRate(), 140);

    // A third good book makes the lesser choice sufficient, so picking the dearer one now calls
    // for a question.
    role.addItem(kGoodBook, 1);
    role.addItem(kDearBook, 2);
    run();
    choice.useBook(2);
    choice.upgrade();  // a lesser one would do
    run(.5);
    EXPECT_NE(asked(), "");
    // Nothing may be sent while the question is open; the books go with the request that follows
    // the confirmation.
    EXPECT_TRUE(requests<msg::c10658>().empty());
    tap("ButtonYes");
    run();
    const auto sent = requests<msg::c10658>();
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(sent[0].bid(), kDearBook);
    EXPECT_EQ(sent[0].num(), 2);
}

TEST_F(Chapters, PotentialsAreRaisedInTheirTab) {
    open(39, Tag{2});
    EXPECT_EQ(text("Text_JingJie"), "剑势（0/10级）");
    // The answer to the raise gets lost, and the page must still arrive at level 1, not stay at 0
    // or go up twice.
    loseAnswer(*this, [this] { tap("Button_ShengJi"); });
    EXPECT_EQ(text("Text_JingJie"), "剑势（1/10级）");
    EXPECT_EQ(text("Text_YongYouNum"), "290");
    record().addAsset(kPoints, -100);  // an attempt that has failed
    run();
    EXPECT_EQ(text("Text_YongYouNum"), "190");

    // A locked stage can be chosen and its button tapped; the refusal is the server's.
    tap("Panel_JieDuan2");  // locked: the server refuses
    tap("Button_ShengJi");
    run(.5);
    EXPECT_EQ(toast(), "该潜能尚未开启");
    // Raises the first potential on the server behind the client's back. The next attempt may
    // succeed or fail by chance, so the test checks only that this refusal is gone.
    player().state<msg::KeptPotentials>().mutable_list(0)->mutable_list(0)->set_lev(3);  // what it asks for
    tap("Button_ShengJi");
    run(.5);
    EXPECT_NE(toast(), "该潜能尚未开启");

    // Emptied on the client, then the tab is opened again: it must cope with having no skill to
    // select.
    skills().skills.clear();  // a role that has learned nothing
    open(39, Tag{2});
    EXPECT_FALSE(isShown("Button_ShengJi"));
    EXPECT_TRUE(isShown("Text_Wu"));
}

// --- Windows

TEST_F(Chapters, SkillsArePutIntoTheBar) {
    open(39);
    tap("Btn_Lan2");  // the first skill, which stands in the first place
    run(.5);
    // The two skills trade places: the one moved to place 2 doesn't push the other out of the bar,
    // which is found in place 1.
    EXPECT_EQ(skills().getEquipSkillPos(kSweep), 2);
    EXPECT_EQ(skills().getEquipSkillPos(kStrokes), 1);

    // Selects a passive skill, which the bar must refuse.
    shown("Row_BeiDong").children()[0]->tap();
    tap("Btn_Lan2");
    EXPECT_EQ(toast(), "请先选择一个已学会的主动技能");
}

TEST_F(Chapters, TipsTellWhenASkillUnlocks) {
    // The answers below are registered under this owner, so it is declared first and lives as long
    // as the test needs them.
    const Owner features;
    Hooks::mountSkill.provide(features, [](int) { return SkillUnlock{.stage = 3, .isDone = true}; });
    Hooks::wingSkill.provide(features, [](int) { return SkillUnlock{.lev = 20}; });
    Hooks::danSoulSkill.provide(features, [](int) { return SkillUnlock{.stage = 2, .lev = 5, .isDone = true}; });
    Hooks::hasPetSkill.provide(features, [](int pet, int) { return pet == 10001; });
    struct Case {
        SkillTip tip;
        std::string line;
        bool isDone;
    };
    // The features' own answers decide for mounts, wings and spirits; for a stage it is the
    // comparison, so 2 of 3 is open and 3 of 3 done. A pet that the role lacks and a tip that
    // shows its level get no unlock line.
    for (const Case& c : {Case{{.skillType = SkillTip::Mount}, "3阶解锁", true}, {{.skillType = SkillTip::Wing}, "翅膀20级解锁", false},
             {{.skillType = SkillTip::Pet, .petBid = 10001, .lockStage = 7}, "鲲鹏达到7阶解锁", true},
             {{.skillType = SkillTip::Pet, .petBid = 5}, "", false},
             {{.skillType = SkillTip::Stage, .curStage = 2, .unLockStage = 3}, "三阶解锁", false},
             {{.skillType = SkillTip::Stage, .curStage = 3, .unLockStage = 3}, "三阶解锁", true},
             {{.skillType = SkillTip::DanSoul}, "丹魂2阶5级解锁", true}, {{.showLev = true}, "", false}}) {
        SCOPED_TRACE(fmt::format("{} {}", c.tip.skillType, c.line));
        SkillTip tip = c.tip;
        tip.skillBid = 60301;
        tip.show();
        run(.5);
        const auto& lines = shown<ListView>("ListView_Xia").items();
        // The description is the first line; a condition, where there is one, makes the second.
        ASSERT_EQ(lines.size(), c.line.empty() ? 1 : 2);
        EXPECT_EQ(isShown("Text_ShiJian"), !tip.showLev);
        if (c.line.empty()) continue;
        // The cast to a reference throws if the line is another kind of control, so a changed
        // layout fails here instead of reading wrong memory.
        const auto& line = dynamic_cast<RichText&>(*lines[1]);
        EXPECT_EQ(line.plainText(), c.line);
        EXPECT_EQ(line.defaults().color, c.isDone ? GameConfig::GREEN : GameConfig::RED);
    }
}

TEST_F(Chapters, LeadToTheirSkillsAndQuests) {
    open(312, 1);
    EXPECT_EQ(text("Text_ZhuangTai"), "已获得");
    UIManager::loadUILayer(313, 1, 1005);  // the one that the role works on
    run(.5);
    // Both windows are open and have texts of the same name, so the search is kept to this panel.
    // The reference also shows that the page updates itself when the message below comes.
    Node& stage = shown("Panel_Zuo");
    EXPECT_EQ(stage.find<Label>("Text_JingShu")->text(), "圆觉经");
    EXPECT_EQ(stage.find<Label>("Text_ZhuangTai")->text(), "进度 7/12");
    push("s10655 { page_type: 1 list { index: 1005 status: 3 lev: 2 } }");
    EXPECT_EQ(stage.find<Label>("Text_ZhuangTai")->text(), "已获得");
    tap("Button_QianWang");
    run(.5);
    EXPECT_TRUE(isShown("Btn_Lan2"));  // the skills
    // A chapter that isn't in the table opens no window and leaves exactly one line in the log.
    EXPECT_FALSE(UIManager::loadUILayer(313, 1, 77));
    EXPECT_EQ(logged("没有加载到"), 1);
}

TEST_F(Chapters, PotentialsAreRaisedBesideThemToo) {
    open(312, 3);
    EXPECT_EQ(text("TextCurSkillPotent"), "剑势（0/10）");
    EXPECT_EQ(text("Text15"), "/10");
    // The same raise from the other window, again with a lost answer: both ways have to recover.
    loseAnswer(*this, [this] { tap("ButtonUpgrade"); });
    EXPECT_EQ(text("TextCurSkillPotent"), "剑势（1/10）");
    tap("Button_qianli2");
    EXPECT_EQ(text("TextCondNum1") + text("TextCondNum2"), "203");
    // At level 10 there is no next level to describe, but the description of the current one must
    // stay.
    setPotential(1, 10);
    tap("Button_qianli1");
    EXPECT_FALSE(isShown("PanelNextLevel"));  // the top
    EXPECT_TRUE(isShown("TextCurDesc"));
}
