// What opens as the role advances.
#include "chapter.pb.h"
#include "core/config/GameConfig.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "ctrl/growth/PetController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "ctrl/start/ForceUpController.h"
#include "ctrl/start/GameGuideController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/story/TaskController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// Follows features as they open and close with level, quest, chapter and guild. A test puts its
// own rows into the table before it enters, then raises the level or pushes messages. It checks
// what the Hooks answer, in which order the unlock events come, and what the player sees: hidden
// or locked buttons, and the shows that wait in a queue and end with an icon flying to its button.
// The last two tests use the game's own data, for the guide to more power and the guide to the
// first pet.
struct Features : testing::Test, Game {
    std::vector<int> unlocked;
    Features() {
        EventManager::on(*this, EVENT_NEWFUNCTION_UNLOCK, [this](const FeatureUnlock& unlock) { unlocked.push_back(unlock.openId); });
    }
    NewFunctionManager& features() { return NewFunctionManager::getInstance(); }
    bool isOpen(int openId) { return Hooks::isFunctionOpenById(openId); }
    void rows(std::string_view list) {
        // Braces are doubled because fmt would take single ones as places to fill. Every such
        // table also closes window 308 below level 30 and holds two shows with the same condition,
        // one for each of two careers.
        table("openFeatures",
            fmt::format(R"({{"data": [{}], "block": {{"308": {{"lev": 30}}}}, "show": [
        {{"id": 1, "showCond": [2, 9], "showCareer": 1}}, {{"id": 2, "showCond": [2, 9], "showCareer": 2}}]}})",
                list));
    }
    void rise(int lev) {
        // A changed copy is sent as the server would send it, and the features are looked at again
        // when it arrives.
        msg::s10201 base = record().base();
        base.set_lev(lev);
        player().send(base);
        run();
    }
};

}  // namespace

TEST_F(Features, ThatShipHaveTheirPictures) {
    // Without a call of rows() this reads the table that comes with the game.
    for (const Feature& row : OpenFeaturesConfig::getOpenList()) {
        SCOPED_TRACE(row.id);
        EXPECT_FALSE(row.screenEffect && row.icon.empty()) << "its opening shows one";
        const Feature::Step last = row.ex.empty() ? Feature::Step() : row.ex.back();
        EXPECT_FALSE(row.showType == Feature::ShowLock && last.uiId && last.control.starts_with("Button"))
            << "a large lock hides a tab's caption";
    }
}

TEST_F(Features, OpenAndCloseAtTheirLevelsAndAreToldInTheirOrder) {
    rows(R"({"id": 1, "openId": 7, "openLv": 42, "closeLv": 50, "ex": [[0, "MapName"]], "showType": 2},
            {"id": 2, "openId": 8, "openLv": 43, "ex": [[0, "Button_GuaJi"]], "showType": 1, "lockTips": "未到时候"},
            {"id": 3, "openId": 8, "openLv": 90, "ex": [[308, "Button2"]], "showType": 1},
            {"id": 4, "openId": 9, "openLv": 41, "ex": [[308, "Button3"]], "showType": 1})");
    EXPECT_TRUE(Hooks::isFunctionOpenById(7)) << "nobody has said otherwise";
    enter(40);
    run(1);
    EXPECT_FALSE(isOpen(7) || isOpen(8) || isOpen(9));
    EXPECT_TRUE(isOpen(12345)) << "without a row";
    EXPECT_FALSE(isShown("MapName"));
    // A showType of 2 hides the control until its feature opens, while 1 leaves it there under a
    // lock that tells the row's lockTips when tapped.
    tap("FeatureLock");
    EXPECT_EQ(toast(), "未到时候");

    rise(43);
    // One step from 40 to 43 opens three at once. They are told by their levels, 41, 42 and 43,
    // not by their rows, and 8 is told for its first row while the other waits for 90.
    EXPECT_EQ(unlocked, (std::vector{9, 7, 8}));
    run(3);
    EXPECT_TRUE(isShown("MapName"));
    EXPECT_FALSE(isShown("FeatureLock"));
    EXPECT_TRUE(Hooks::isFuncOpen(UiMap(308), "Button2")) << "it shares its number with one that is open";

    // closeLv is the first level without the feature, so 50 already closes it.
    rise(50);
    EXPECT_FALSE(isOpen(7) || isShown("MapName"));
}

TEST_F(Features, WaitForMainQuestChapterGuildAndTheWindowsLevel) {
    rows(R"({"id": 1, "openId": 1, "taskBianhao": 1, "ex": [[0, "A"]]}, {"id": 2, "openId": 2, "taskBianhao": 2, "ex": [[0, "B"]]},
            {"id": 3, "openId": 3, "chapterType": 1, "sessionIndex": 1002, "ex": [[0, "C"]]}, {"id": 4, "openId": 4, "condEx": [[1, 0]], "ex": [[0, "D"]]})");
    EXPECT_TRUE(isOpen(1));
    enter(1);
    run(1);
    EXPECT_TRUE(isOpen(1));
    EXPECT_FALSE(isOpen(2) || isOpen(3) || isOpen(4));
    // Level 1 is below the 30 that window 308 asks for. Window 78 has no such entry, so its
    // buttons are open.
    EXPECT_FALSE(Hooks::isFuncOpen(UiMap(308), "Button1"));
    EXPECT_TRUE(Hooks::isFuncOpen(UiMap(78), "Button1"));

    // The next main quest comes; its features open when it is handed in.
    push("s10603 { bid: 10001 } s10602 { task { bid: 10002 } }");
    EXPECT_FALSE(isOpen(2));
    push("s10603 { bid: 10002 } s10611 { code: 1 bid: 10002 }");
    EXPECT_EQ(unlocked, std::vector{2});

    // The state of the chapter comes first, so that it is already there when the event is heard.
    push("s10655 { page_type: 1 list { index: 1002 status: 3 } }");
    EventManager::dispatch(EVENT_CHAPTER_NEW_OPEN, ChapterController::Show{1, 1002});
    EXPECT_TRUE(isOpen(3));
    msg::s10201 base = record().base();
    base.set_gid(5);
    player().send(base);
    run();
    EXPECT_TRUE(isOpen(4)) << "at once";
}

TEST_F(Features, ArePresentedOnceAndAnnouncedBefore) {
    rows(R"({"id": 1, "openId": 1, "openLv": 60, "preLvMin": 41, "preLvMax": 999}, {"id": 2, "openId": 2, "openLv": 70, "preLvMin": 37, "preLvMax": 999},
            {"id": 3, "openId": 3, "openLv": 10, "preLvMin": 1, "preLvMax": 999})");
    enter(45);
    run(1);
    ASSERT_TRUE(features().getNewFuncPreview());
    // At 45 both waiting rows may be announced. The one with the lower preLvMin, 37 against 41,
    // wins, though it opens later, at 70 instead of 60. The third row has been open since level
    // 10.
    EXPECT_EQ(features().getNewFuncPreview()->openId, 2);
    EXPECT_EQ(features().isExitInShowList(NewFunctionManager::FeatureOpened, 9), 1) << "that of the role's career";
    GameGuideController::getInstance().featureShown(1);
    EXPECT_EQ(features().isExitInShowList(NewFunctionManager::FeatureOpened, 9), 0);
}

TEST_F(Features, AreShownOneAfterTheOtherAndFlyToTheirButtons) {
    // The screenEffect picks the kind of show: 1 a window with text, 2 that of a chapter's skill,
    // 3 a model. The second row has openId 9 because the condition of the shows in rows() names 9;
    // the last has 4, finds no show and leaves the queue without one.
    rows(R"({"id": 1, "openId": 1, "openLv": 42, "ex": [[0, "MapName"]], "showType": 2, "screenEffect": 1, "icon": "common_icon_qianghua2.png", "funcDetail": "强化装备", "btnEffect": 1},
            {"id": 2, "openId": 9, "openLv": 42, "ex": [[0, "Button_GuaJi"]], "showType": 2, "screenEffect": 3, "icon": "common_icon_chibang2.png"},
            {"id": 3, "openId": 3, "openLv": 42, "chapterType": 1, "sessionIndex": 1001, "ex": [[0, "Textmap"]], "showType": 1, "screenEffect": 2},
            {"id": 4, "openId": 4, "openLv": 42, "ex": [[0, "Button_GuaJi"]], "showType": 1, "screenEffect": 3})");
    enter(41);
    run(1);
    rise(42);
    // All four open at 42, so here the order of the rows decides.
    EXPECT_EQ(unlocked, (std::vector{1, 9, 3, 4}));
    EXPECT_EQ(text("Text_MiaoShu"), "强化装备");
    tap("Button_QueDing");
    run(.5);
    // The button must stay hidden until the icon lands, which is between 0.5 and 1.1 seconds after
    // the tap.
    EXPECT_FALSE(isShown("MapName")) << "its icon is on the way";
    run(.6);
    EXPECT_TRUE(isShown("MapName"));
    EXPECT_TRUE(shown("MapName").child("openEffect"));

    run(1.2);
    EXPECT_TRUE(isShown("Panel_MoXing"));
    EXPECT_TRUE(GameGuideController::getInstance().isFeatureShown(1));
    run(6);  // closes by itself, and flies
    EXPECT_TRUE(isShown("Button_GuaJi"));

    run(1.2);
    EXPECT_TRUE(ChapterController::getInstance().playChapterSkilling);
    run(8);  // to a button of the skill bar
    run(1.2);
    EXPECT_TRUE(features().functionList.empty()) << "the last one had nothing to show";
    EXPECT_FALSE(isShown("FeatureLock"));
}

TEST_F(Features, TakeTurnsWithTheShowsOfSkills) {
    rows(R"({"id": 1, "openId": 1, "openLv": 42, "ex": [[0, "MapName"]], "showType": 2, "screenEffect": 1, "icon": "a.png"},
            {"id": 2, "openId": 2, "openLv": 43, "ex": [[0, "Button_GuaJi"]], "showType": 2, "screenEffect": 1, "icon": "a.png"})");
    enter(41);
    run(1);
    rise(42);
    // Comes while the window of the feature is open, so the skill has to wait for it. Further down
    // it is the other way round, and the second feature waits until the skill's show has ended.
    push("s10655 { page_type: 1 list { index: 1001 status: 3 lev: 1 } }");
    EXPECT_TRUE(isShown("Text_MiaoShu"));
    EXPECT_FALSE(isShown("BtnUnlockSkill"));
    tap("Button_QueDing");
    run(2.5);  // flies to its button
    EXPECT_TRUE(isShown("BtnUnlockSkill"));
    rise(43);
    EXPECT_FALSE(isShown("Text_MiaoShu"));
    run(9);
    EXPECT_TRUE(isShown("Text_MiaoShu"));
}

TEST_F(Features, WaitWhileSomethingIsInTheWay) {
    rows(R"({"id": 1, "openId": 1, "openLv": 42, "closeLv": 44, "ex": [[0, "MapName"]], "showType": 2, "screenEffect": 1, "icon": "a.png"},
            {"id": 2, "openId": 2, "openLv": 43, "ex": [[0, "Button_GuaJi"]], "showType": 2})");
    enter(41);
    run(1);
    // An open window holds the queue back. What a feature allows does not wait for that: number 2
    // is open at once, and only its button comes later.
    UIManager::loadUILayer(78);
    rise(43);
    rise(44);  // the first one has closed again
    EXPECT_TRUE(isOpen(2));
    // The first feature has closed again but keeps its place in the queue. It is dropped without a
    // show when its turn comes.
    EXPECT_EQ(features().functionList.size(), 2);
    UIManager::closeAllRunningUILayer();
    run(.1);
    EXPECT_TRUE(features().functionList.empty());
    EXPECT_TRUE(isShown("Button_GuaJi"));
    EXPECT_FALSE(isShown("MapName") || isShown("Text_MiaoShu"));
}

TEST_F(Features, ThatGiveMorePowerAreAllInTheGuide) {
    enter(430);
    // Unlike in rise(), the record itself is changed and not a copy, so the server's later answers
    // agree with what was sent.
    record().base().set_career_sub(TransferController::kMeridianTurn);
    player().send(record().base());
    TransferController::getInstance().c10665();
    hold(20000, 1);
    run(10);
    std::set<int> listed;
    for (const Value& way : ForceUpController::getInstance().getWays()) listed.insert(way["id"].toInt());
    // Each way in the function table must be among those the guide lists for this far advanced
    // role. A failure names the one left out.
    for (const auto& [id, way] : GetConfig("function").entries()) EXPECT_TRUE(listed.contains(way["id"].toInt())) << way["name"].text();
}

TEST_F(Features, TheGuideToTheFirstPetEndsWithIt) {
    constexpr int kFirst = 10000;
    enter(60);
    hold(20600, 1);
    push("s10901 { id: 12 }");
    for (const char* control : {"BtnChongWu", "Button2", "Button_jinjie"}) {
        run(1);
        // The middle of a control is right only after the layout, so this comes before size and
        // position are read.
        Stage::layOut();
        EXPECT_TRUE(GuideManager::isGuideStart()) << control;
        const Node& node = shown(control);
        const Vec2 middle = node.toScreen({node.size().width / 2, node.size().height / 2});
        // Touches the screen at that point instead of using tap(), so the touch goes the way a
        // finger's would while the guide is up. The three controls must come in this order, as
        // each opens the way to the next.
        Stage::touch(Touch::Begin, middle), Stage::touch(Touch::End, middle);
    }
    run(1);
    EXPECT_FALSE(GuideManager::isGuideStart());
    EXPECT_TRUE(PetController::getInstance().getPet(kFirst));
}
