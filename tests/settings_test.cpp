// What the player sets up, and the marks of what was opened today.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/figure/Drop.h"
#include "core/figure/Sprite.h"
#include "core/item/Services.h"
#include "core/patch/ServerInfo.h"
#include "core/scene/EntityManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/SoundController.h"
#include "core/system/SystemUtils.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/start/LoginController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/start/SetController.h"
#include "ctrl/world/SceneController.h"
#include "engine/host/UserDefault.h"
#include "practice/RoleRecord.h"
#include "set.pb.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

// Each test starts inside the game with an empty record of saved settings: the constructor enters,
// lets a second pass and drains sent(). Without that drain, whatever the login itself saved would
// turn up in the first check of a test.
struct Settings : testing::Test, Game {
    Settings() {
        enter(60);
        run(1);
        sent();
    }
    static SetController& settings() { return SetController::getInstance(); }
    void open(int tab = 1) {
        UIManager::loadUILayer(25, Tag{tab});
        run(.5);
    }
    void loginAgain() {
        LoginController::getInstance().backLogin();
        run(1);
        reenter();
    }
    // Kept apart from loginAgain() because some tests have already left for the start scene by
    // themselves. The login has to run before c10102 names the role, and three more seconds pass
    // before a test looks at the scene.
    void reenter() {
        LoginController::getInstance().login("wukong", ServerInfo::all_srvs.at(0));
        run();
        LoginController::getInstance().c10102(rid, "1");
        run(3);
    }
    // What was saved since the last call, as "4=1".
    std::vector<std::string> sent() {
        std::vector<std::string> all;
        // Flattens all the requests into one list, so a check sees the order of the values but not
        // how they were split among requests.
        for (const auto& request : requests<msg::c10917>())
            for (const auto& value : request.list()) all.push_back(fmt::format("{}={}", value.key(), value.val()));
        return all;
    }
    void tick(const char* box) {  // wherever its list is scrolled to
        Stage::scene()->find(box)->tap();
        run();
    }
    static bool isTicked(const char* box) { return Stage::scene()->find<CheckBox>(box)->isChecked(); }
    static int hidden(int type) { return EntityManager::getInstance().getHideTag(type); }
    // The percentage is a share of the slider's width, not of its value: on a slider 200 wide, 25
    // touches at 50. The layout is brought up to date first, since the point comes from the size
    // and place on the screen. All three phases use the same point, so the knob jumps there rather
    // than being pulled.
    void drag(const char* name, float percent) {
        Stage::layOut();
        const auto& slider = shown<Slider>(name);
        const Vec2 to = slider.toScreen(Vec2{slider.size().width * percent / 100, slider.size().height / 2});
        for (const auto phase : {Touch::Begin, Touch::Move, Touch::End}) Stage::touch(phase, to);
        run();
    }
};

}  // namespace

TEST_F(Settings, HoldAtOnceAndAfterTheNextLogin) {
    open();
    tick("CheckBox4");
    EXPECT_EQ(toast(), "已开启屏蔽全部玩家");
    EXPECT_EQ(hidden(ObjectType::PLAYER), 1);
    tick("CheckBox32");
    // Boxes 4 and 32 exclude each other, and the hide tag tells them apart: 1 for the first, 2 for
    // the second.
    EXPECT_FALSE(isTicked("CheckBox4")) << "only one of them";
    EXPECT_EQ(hidden(ObjectType::PLAYER), 2);
    tick("CheckBox5");
    tick("CheckBox34");
    EXPECT_TRUE(Stage::scene()->find("Button_DiRen")->isVisible());
    EXPECT_THAT(sent(), ElementsAre()) << "all together, when the window closes";
    tap("ButtonClose");
    // The values come in the order of their keys, not of the taps (4, 32, 5, 34). Key 4 is sent as
    // 0 because it was switched on and then pushed out by 32; 33 is sent although no box of that
    // number was tapped.
    EXPECT_THAT(sent(), ElementsAre("4=0", "5=1", "32=1", "33=0", "34=1"));

    loginAgain();
    EXPECT_EQ(hidden(ObjectType::PLAYER), 2);
    EXPECT_TRUE(hidden(ObjectType::MONSTER) && isShown("Button_DiRen"));
    // Makes 4 and 32 both set, a state that ticking the boxes doesn't leave behind. Key 999 shows
    // that a value needn't be a mere 0 or 1. After c10916 the tag has to be 1, so 4 goes before
    // 32.
    settings().c10917({{4, 1}, {999, 10501}}, true);
    EXPECT_EQ(settings().getSetValById(999), 10501);
    settings().c10916();
    run();
    EXPECT_EQ(hidden(ObjectType::PLAYER), 1) << "the first of several";
}

TEST_F(Settings, SoundFollowsItsSliderAndStartsAnewWithEachRole) {
    const auto& sound = SoundController::getInstance();
    open();
    tap("CheckBox1");
    EXPECT_EQ(shown<Slider>("Slider1").percent(), 0);
    EXPECT_EQ(sound.bgVolume(), 0);
    // Ticking the box again brings the music back at .6, neither silent nor at full volume.
    tap("CheckBox1");
    EXPECT_FLOAT_EQ(sound.bgVolume(), .6f);
    tap("CheckBox2");
    // Box and slider follow each other both ways: moving the slider off zero leaves its box
    // ticked, moving it to zero unticks it. The volume is compared with some tolerance because it
    // comes from a touched point.
    drag("Slider2", 25);
    EXPECT_TRUE(isTicked("CheckBox2"));
    EXPECT_NEAR(sound.effectVolume(), .25, .02);
    drag("Slider1", 0);
    EXPECT_FALSE(isTicked("CheckBox1"));
    drag("SliderPlayerCount", 37.5);
    // Label and stored string are joined, so "1111" means that both hold "11". The scene
    // controller must have the same number, or the choice would be shown and stored but not
    // applied.
    EXPECT_EQ(text("TextCount") + UserDefault::get("PlayerCount"), "1111");
    EXPECT_EQ(SceneController::getInstance().scenePlayerCount, 11);

    enter(60);  // another role
    // Changing the role alone keeps the music at the 0 set by the last drag. Only the way back to
    // the login sets both volumes to 1 again.
    EXPECT_EQ(SoundController::getInstance().bgVolume(), 0) << "the same session";
    LoginController::getInstance().backLogin();
    run(1);
    EXPECT_EQ(Sound::volume(Sound::Music), 1);
    EXPECT_EQ(Sound::volume(Sound::Effect), 1);
}

TEST_F(Settings, FeaturesHearTheirsNowAndWithEachChange) {
    std::vector<std::string> heard;
    {
        Owner feature;
        // The callback is called once while registering, with the present value and byPlayer
        // false, hence the first "true false". The player's change then gives "false true", and
        // the one pushed by the server "true false".
        settings().onSetting(feature, 23, [&](bool on, bool byPlayer) { heard.push_back(fmt::format("{} {}", on, byPlayer)); });
        settings().playerSets(23, false);
        push("s10916 { list { key: 23 val: 1 } }");
    }
    // The value changes once more, but the owner went with the block above and its callback with
    // it, so the list stays at three entries.
    settings().playerSets(23, false);
    EXPECT_THAT(heard, ElementsAre("true false", "false true", "true false"));
}

TEST_F(Settings, DecideWhatIsPickedUpAndSold) {
    // A small item table makes the outcome depend on nothing but type and quality. In the drop
    // below, the ids of the items differ from their bids; the cases compare bids.
    table("item",
        R"({"34202": {"bid": 34202, "type": 620}, "1": {"bid": 1, "type": 15, "quality": 0}, "2": {"bid": 2, "type": 1, "quality": 0},
                      "3": {"bid": 3, "type": 1, "quality": 1}, "4": {"bid": 4, "type": 200}, "5": {"bid": 5, "type": 1, "quality": 2}})");
    push(
        "s10325 { drop { id: 5 x: 70 y: 20 item { id: 1 bid: 34202 } item { id: 2 bid: 1 } item { id: 3 bid: 2 } item { id: 4 bid: 3 } "
        "item { id: 5 bid: 4 } } }");
    run(1);
    const struct {
        SetController::Changes on;
        std::vector<int> picked;
    } cases[] = {{{}, {34202}}, {{{11, 1}}, {34202, 2}}, {{{12, 1}}, {34202, 1, 3}}, {{{15, 1}}, {34202, 1}}, {{{17, 1}}, {34202, 4}}};
    for (const auto& c : cases) {
        // Sets all four back first, otherwise the switch of the previous case would still count in
        // this one.
        settings().c10917({{11, 0}, {12, 0}, {15, 0}, {17, 0}});
        settings().c10917(c.on);
        std::vector<int> picked;
        for (const Drop* drop : Sprite::getAutoPickDrops()) picked.push_back(drop->getInfo()->bid);
        EXPECT_THAT(picked, testing::UnorderedElementsAreArray(c.picked));
    }

    push(
        "s10511 { bags { bag_code: 'bag' items { id: 11 bid: 1 quantity: 1 } items { id: 12 bid: 2 quantity: 1 } items { id: 13 bid: 3 "
        "quantity: 1 } items { id: 15 bid: 5 quantity: 1 } } }");
    // Throws away earlier sales, so that the count below covers only what switching on key 20 sets
    // off.
    requests<msg::c10538>();
    push("s10916 { list { key: 20 val: 1 } }");
    const auto sales = requests<msg::c10538>();
    ASSERT_EQ(sales.size(), 1u);
    ASSERT_EQ(sales[0].bag_items_size(), 2);
    // The sum spares a check of the order: no other pair of these four ids gives 25. Id 11 stays
    // for its type and id 15 for its quality of 2.
    EXPECT_EQ(sales[0].bag_items(0).id() + sales[0].bag_items(1).id(), 12 + 13);
}

TEST_F(Settings, WhatWasOpenedTodayIsNewAgainAfterMidnight) {
    EXPECT_TRUE(Hooks::isDailyFirstOpen(DailyRedIds::Invest));
    settings().c10920(1, DailyRedIds::Invest);
    // Nothing has run since the call, so the mark is set on the client without waiting for an
    // answer. After the new login it has to come from what the server kept.
    EXPECT_FALSE(Hooks::isDailyFirstOpen(DailyRedIds::Invest)) << "at once";
    loginAgain();
    EXPECT_FALSE(Hooks::isDailyFirstOpen(DailyRedIds::Invest));
    EXPECT_TRUE(Hooks::isDailyFirstOpen(DailyRedIds::MonthCard));
    int told = 0;
    EventManager::on(*this, EVENT_DAILY_RED_UPDATE, [&] { ++told; });
    // The server's list is emptied before midnight is announced, so that the answer to it already
    // belongs to the new day. The old mark holds until that answer arrives, and listeners are told
    // once, not twice.
    player().today<msg::s10920>().clear_red_point_list();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    EXPECT_FALSE(Hooks::isDailyFirstOpen(DailyRedIds::Invest)) << "until the new list has come";
    run();
    EXPECT_TRUE(Hooks::isDailyFirstOpen(DailyRedIds::Invest));
    EXPECT_EQ(told, 1);
}

TEST_F(Settings, AMidnightJustBeforeTheConnectionDropsIsLearnedWithTheNextOne) {
    constexpr int kToMidnight = 8 * 3600 + 3;
    settings().c10920(1, DailyRedIds::Invest);
    // Lets the mark reach the server before it falls silent; the day must end with something to
    // forget.
    run();
    // The order matters: silence first, so that the client gets no answer about the new day, then
    // midnight on both sides, then 1.2 seconds for the client to notice it. Silence ends only
    // after the cut, which leaves the next connection as the one way to learn of it.
    practice.silent = true;
    player().endDay();
    GM::TimeDifference += kToMidnight;
    run(1.2);
    practice.cut();
    practice.silent = false;
    run(5);
    EXPECT_TRUE(Hooks::isDailyFirstOpen(DailyRedIds::Invest));
}

TEST_F(Settings, RemindersAreSavedWithinAValidTime) {
    open(3);
    // A reference to the live record, so later checks see what has been saved since; the size is
    // copied to compare with.
    const auto& kept = player().state<msg::s10252>();
    const int all = kept.pop_msg_list_size();
    tap("ButtonClose");
    EXPECT_EQ(requests<msg::c10253>().size(), 1u);
    EXPECT_EQ(kept.pop_msg_list_size(), all) << "nothing is lost";

    open(3);
    // The slider spans the day, so 50 stands for 12:00 and 99 lies after the end time. A refused
    // start leaves the old text in place.
    drag("Slider_Kai", 99);
    EXPECT_EQ(toast(), "开始时间不能晚于结束时间");
    EXPECT_EQ(text("Text_Kai"), "08:00");
    drag("Slider_Kai", 50);
    EXPECT_EQ(text("Text_Kai"), "12:00");
    const auto boxOf = [this](const char* list, size_t row) { return shown<ListView>(list).item(row)->find<CheckBox>("CheckBox"); };
    // The level alone would be enough for VIP3, but the state is expired, so the reminder must
    // still be refused.
    RoleController::getInstance().roleBaseVo.vip_lv = 9;
    VipController::getInstance()._data.vipState = VipController::Expired;
    const auto box = [&] {
        const ListView& activities = shown<ListView>("ListView_HuoDong");
        // Looks for the row by its label, as its place depends on the table. The box is fetched
        // anew at each use.
        size_t row = 0;
        while (activities.item(row)->find<Label>("Text_Vip")->text() != "VIP3") ++row;
        return boxOf("ListView_HuoDong", row);
    };
    box()->tap();
    run();
    EXPECT_FALSE(box()->isChecked());
    EXPECT_EQ(asked(), "该提醒需要达到VIP3才能开启，是否前往提升VIP等级？");
    boxOf("ListView_ShouLing", 1)->tap();
    run();
    EXPECT_EQ(toast(), "提醒设置成功");
    UIManager::closeAllRunningUILayer();
    run();
    EXPECT_EQ(kept.begin_hour(), 12);
    const auto isOn = [](const msg::PopMsg& reminder) { return reminder.is_active() != 0; };
    // One active reminder means that the refused one wasn't saved along with the boss.
    EXPECT_EQ(std::ranges::count_if(kept.pop_msg_list(), isOn), 1);
    EXPECT_GT(std::ranges::find_if(kept.pop_msg_list(), isOn)->pmsg_id(), 1000) << "the boss";
    // Days count from Sunday as 1, so 3 is Tuesday.
    EXPECT_EQ(SetController::getOpenTimeByList({1, 3}), "每周日、周二");
}

TEST_F(Settings, SpendingGoldIsConfirmedWhereThePlayerWantsIt) {
    settings().createGoldNotEnoughTips();
    // Asked twice on purpose: a second window must not lie under the first, which a single "no"
    // proves.
    settings().createGoldNotEnoughTips();
    run();
    EXPECT_EQ(asked(), "元宝不足，是否前往充值？");
    tap("ButtonNo");
    EXPECT_FALSE(isShown("ButtonNo")) << "there was only one";
    settings().createGoldNotEnoughTips();
    tap("ButtonNo");
    int confirmed = 0, refused = 0;
    const auto spend = [&] {
        // 50 is the key of the setting that decides about the question, 300 the price shown in it.
        // With the setting off, the first callback is called at once.
        settings().createGoldSecondConfirmTips(
            50, 300, [&] { ++confirmed; }, [&] { ++refused; });
        run();
    };
    spend();
    EXPECT_EQ(confirmed, 1) << "without a question";
    settings().c10917({{50, 1}});
    spend();
    EXPECT_EQ(text("Text_JiaGe"), "300");
    tap("ButtonNo");
    spend();
    tap("ButtonYes");
    // Two confirmed and one refused: 2 * 10 + 1.
    EXPECT_EQ(confirmed * 10 + refused, 21);
}

TEST_F(Settings, TheContactAndTheRoleAreCopied) {
    struct Clipboard : Device {
        // Writes into a string of the test, because the device itself is handed over and owned
        // elsewhere. It has to be taken out again before that string ends.
        explicit Clipboard(std::string& text) : text(text) {}
        bool setClipboard(const std::string& copied) override { return text = copied, true; }
        std::string& text;
    };
    std::string copied;
    Device::use(std::make_unique<Clipboard>(copied));
    UserDefault::set("ChooseServerName", "花果山");
    practice.answerWebOnce("getGM", {.status = 200, .body = R"({"err_code": 200, "msg": "稍后再试"})"});
    open(4);
    EXPECT_EQ(toast(), "稍后再试");
    EXPECT_EQ(text("Text_LianXi"), "");
    // With no contact loaded, the first tap only fetches it, this time with success; the second
    // tap copies it.
    tap("Button_FuZhi");
    EXPECT_EQ(text("Text_LianXi"), "huaguoshan_yuanlao");
    tap("Button_FuZhi");
    EXPECT_EQ(copied + toast(), "huaguoshan_yuanlao复制成功");
    open(1);
    tap("ButtonCopy");
    EXPECT_EQ(copied, fmt::format("1|{}|花果山|悟空", rid));
    Device::use(nullptr);

    Hooks::isClosedTest.provide(*this, [] { return true; });
    open(4);
    EXPECT_FALSE(isShown("Text_LianXi") || isShown("Button4"));
}

TEST_F(Settings, ChangingTheRoleSavesAndLeavesAlsoWithoutTheWindow) {
    UIManager::loadUILayer(87);
    run();
    tick("CheckBox7");
    tick("ButtonRole");
    // Checked before any time passes: the change is sent at the moment of leaving, not by a later
    // closing of the window.
    EXPECT_THAT(sent(), ElementsAre("7=1"));
    run(1);
    EXPECT_EQ(scene(), "StartScene");
    reenter();
    EXPECT_TRUE(settings().getSetInfoById(7));
    // The same way out with no window open, where there is no button to start it.
    settings().c10207();
    run(1);
    EXPECT_EQ(scene(), "StartScene");
}
