// The own role: its records, fights, death, titles, fashions and weapons, as the server tells of them.
#include <gmock/gmock.h>

#include "core/config/CareerConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/config/StrongConfig.h"
#include "core/config/TitleConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Npc.h"
#include "core/message/Message.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/role/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/TitleController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/host/Files.h"
#include "practice/RoleRecord.h"
#include "tests/SceneWorld.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

// What the main screen is told of the role.
struct Display : RoleDisplay, RechargeService, GainDisplay {
    // Each provide() registers this object for one of the three services, so whatever the client
    // reports to them ends up in told.
    Display() { RoleDisplay::provide(), RechargeService::provide(), GainDisplay::provide(); }
    void setPower(int64_t power) override { told.push_back("power " + std::to_string(power)); }
    void showPowerRise(int64_t rise, int64_t from) override { told.push_back(fmt::format("rise {} from {}", rise, from)); }
    void playBloogBagEffect(int64_t hp) override { told.push_back("healed " + std::to_string(hp)); }
    void checkIsOpenFRTips() override { told.push_back("first recharge"); }
    void itemShow(const std::vector<Gain>& gains, int) override { add("item", gains); }
    void itemGetMsgShow(const std::vector<Gain>& gains) override { add("line", gains); }
    // Writes one entry for each gain, such as "item 34210 x40". The first word tells which of the
    // two displays was used.
    void add(const char* kind, const std::vector<Gain>& gains) {
        for (const Gain& gain : gains) told.push_back(fmt::format("{} {} x{}", kind, gain.bid, gain.quantity));
    }
    // Hands over the entries and leaves none, so each check sees only what came since the last
    // one.
    std::vector<std::string> take() { return std::exchange(told, {}); }
    std::vector<std::string> told;
};

// Answers as the dungeon would. Only inside changes during a test; reliveCd is the 10 that a
// countdown shows when the role dies within.
struct InDungeon : DungeonService {
    InDungeon() { provide(); }
    bool isInDungeon() const override { return inside; }
    int getCurDungeonType() const override { return 0; }
    int reliveCd() const override { return 10; }
    bool enterAuto() const override { return true; }
    bool inside = false;
};

// Records the role's events as text, in the order in which they are dispatched. The tests compare
// whole lists, so a superfluous event fails as well as a missing one.
struct RoleTest : SceneWorld {
    Display display;
    std::vector<std::string> events;
    // Windows and the blinking warning become children of this screen, where the tests look for
    // them.
    MainUI* main = Stage::scene()->make<MainUI>();

    RoleTest() {
        run(2 * kStep);  // connected
        // The event is taken as auto because the events differ in type; the listener ignores their
        // arguments and notes just the name.
        const auto count = [this](
                               auto event, const char* name) { EventManager::on(*this, event, [this, name] { events.push_back(name); }); };
        count(EVENT_ROLE_INIT, "init"), count(EVENT_ROLE_BASE_CHANGE, "base"), count(EVENT_ROLE_INFO_CHANGE, "info");
        count(EVENT_ROLE_ASSETS_CHANGE, "assets"), count(EVENT_ROLE_ASSETS_CHANGE_DELAY, "assets later"),
            count(EVENT_ROLE_EXPERIENCE_UP, "experience");
        // The event carries the level before; the new one is read from the record, which must
        // therefore be filled before the event goes out.
        EventManager::on(*this, EVENT_ROLE_LEVEL_UP,
            [this](int before) { events.push_back(fmt::format("level {} to {}", before, own().roleBaseVo.lev)); });
        EventManager::on(*this, EVENT_ROLE_FACTION_CHANGE, [this](int64_t guild) { events.push_back("guild " + std::to_string(guild)); });
        EventManager::on(*this, EVENT_ROLE_VIP_CHANGE, [this](int vip) { events.push_back("vip " + std::to_string(vip)); });
        // Keeps the state of the latest red point event, whichever page it is for.
        EventManager::on(*this, EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) { redPoint = tips.state; });
    }
    std::vector<std::string> take() { return std::exchange(events, {}); }
    // Drops what happened earlier, so the result holds only the events of these messages.
    std::vector<std::string> after(std::string_view messages) {
        take();
        push(messages);
        return take();
    }
    // The ids of all hints that are due now, in the order of the controller.
    static std::vector<int> hints() {
        std::vector<int> ids;
        for (const Value& row : ForceUpController::getInstance().getDueList()) ids.push_back(row["id"].toInt());
        return ids;
    }
    bool redPoint = false;
};

// A role of its own on the practice server.
struct RolePlays : RoleTest {
    // Goes the way of a real player: login, creating a role, entering with it, then asking for
    // each record that the tests read.
    void logIn(int career = 1) {
        const std::string key = practice.server("1")["server_key"].text();
        msg::c10100 login;
        // Argument 3 is the MD5 sum of arguments 1, 2 and 4 joined, followed by the server's key:
        // "wukong", "7" and "x" make "wukong7x". Changing one of them means changing the sum.
        for (const auto& [number, text] :
            std::map<int, std::string>{{1, "wukong"}, {2, "7"}, {3, md5Text("wukong7x" + key)}, {4, "x"}, {6, "1"}}) {
            auto* arg = login.add_login_args();
            arg->set_key(number);
            arg->set_val(text);
        }
        Neter::send(login);
        msg::c10101 create;
        create.set_name("悟空");
        create.set_sex(1);
        create.set_career(career);
        create.set_realm(1);
        Neter::send(create);
        msg::c10102 enterGame;
        enterGame.set_srv_id("1");
        // Reads the id of the role that was requested just before, so the practice server must
        // have created it by now.
        enterGame.set_rid(practice.accounts().roles("wukong", "1").at(0)->rid());
        Neter::send(enterGame);
        own().c10200();
        RoleBagController::getInstance().c10511({"bag"});
        own().c11341(), own().c11354(), own().c10241();
        TitleController::getInstance().c12801();
        run(0.1);
        // A failure here returns from logIn only, and the scene is not entered.
        ASSERT_TRUE(own().roleInit);
        enter();
    }
};

}  // namespace

// --- Records

TEST_F(RoleTest, TheFullRecordFillsAllAndComesAgainAfterAReconnection) {
    const char* full = R"(s10208 {
        base { rid: 7 srv_id: 's_3' name: '八戒' career: 2 career_sub: 3 lev: 85 gid: 12 exp_max: 9000000000000 slave_status { key: 9 val: 1 } }
        msrv_id: 's_1' assets { gold: 55 void_origin: 9 } info { power: 5000000000000 hp_max: 700 atk_speed: 1500 crit_resist: 3 }
        animate { key: 20 val: 4 } buffs { bid: 100001 multiple: 2 end_time: 99 } world_lev: 93 hp_pool_rate: 60 pet_bid: 5 hidden: 1 })";
    // The first full record only announces itself; there is nothing yet that could have changed.
    EXPECT_THAT(after(full), ElementsAre("init"));
    const RoleController& role = own();
    EXPECT_TRUE(role.roleInit);
    EXPECT_EQ(role.roleBaseVo.objId, "s_3,7");
    // This and the power below don't fit into 32 bits.
    EXPECT_EQ(role.roleBaseVo.exp_max, 9'000'000'000'000);
    EXPECT_EQ(role.roleInfoVo.power, 5'000'000'000'000);
    EXPECT_DOUBLE_EQ(role.roleInfoVo.use_atk_speed, 1200);
    // Values can be read by name, and an unknown name counts as 0, so the sum is 3 + 9.
    EXPECT_EQ(role.roleInfoVo["crit_resist"] + role.roleAssetsVo["void_origin"] + role.roleAssetsVo["no such"], 3 + 9);
    EXPECT_EQ(role.roleOtherVo.buffs.at(0).multiple, 2);
    EXPECT_TRUE(role.isRole(7, "s_3") && !role.isRole(7, "s_4") && role.isInFaction());
    // Career 2 and sub career 3 are written as one number, 23.
    EXPECT_EQ(role.getCurCareer(), 23);
    EXPECT_EQ(role.getRoleTransformCareer(), 99902);
    // The rank title 4 counts ten times; the second look is missing and must give 0.
    EXPECT_EQ(role.getAnimateByKey(Look::RankTitle) * 10 + role.getAnimateByKey(Look::FactionClassics), 40);
    EXPECT_EQ(role.getWorldExpAdd(), 78);
    // Three texts joined: "370" alone, "Lv.370" with the prefix, and for 600 the 230 levels beyond
    // 370, counted separately.
    EXPECT_EQ(role.getTextLev(370) + role.getTextLev(370, true) + role.getTextLev(600, true), "370Lv.370巅峰230");

    // The address is kept to show that later records fill the same object, so those who hold a
    // pointer to it see the new values.
    const RoleBaseVo* kept = &role.roleBaseVo;
    push("s10201 { rid: 7 lev: 85 name: '八戒' }");
    EXPECT_EQ(role.roleBaseVo.msrv_id, "s_1");  // the base record alone does not carry it
    EXPECT_EQ(role.roleBaseVo.objId, "7");
    // A field that the message lacks falls back to 0; the record is replaced and not merged. Only
    // msrv_id above is carried over.
    EXPECT_EQ(role.roleBaseVo.gid, 0);
    // After a reconnection assets and info are told as well, because listeners may have missed
    // changes. The level is still 85 and gives no event.
    EXPECT_THAT(after(full), ElementsAre("init", "assets", "info"));
    EXPECT_EQ(kept->gid, 12);
}

TEST_F(RoleTest, ALevelRisesOnlyWhenItDiffers) {
    // An empty record, so that the first message counts as the first fill and not as a rise.
    own().roleBaseVo = {};
    // The rows build on each other: each message is compared with what the one before has left.
    const struct {
        const char* message;
        std::vector<std::string> events;
    } cases[] = {
        {"s10201 { lev: 10 }", {"base"}},  // the first one only fills the record
        {"s10201 { lev: 10 }", {"base"}}, {"s10201 { lev: 12 gid: 5 vip_lv: 2 }", {"level 10 to 12", "guild 5", "vip 2", "base"}},
        {"s10208 { base { lev: 20 gid: 5 vip_lv: 2 } }", {"init"}},
        {"s10201 { lev: 20 gid: 5 vip_lv: 2 }", {"base"}},  // the full record has told it already
        {"s10201 { lev: 21 vip_lv: 2 }", {"level 20 to 21", "guild 0", "base"}},
        {"s10208 { base { lev: 22 vip_lv: 3 } }", {"init", "assets", "info", "vip 3", "level 21 to 22"}},  // while the connection was lost
    };
    // Special events come before "base", so a listener of "base" finds them told. A field left out
    // counts as well: without gid the role has lost its guild, which gives "guild 0".
    for (const auto& c : cases) EXPECT_EQ(after(c.message), c.events) << c.message;
}

TEST_F(RoleTest, GainsAreStoredShownAndToldLaterOnce) {
    own().roleAssetsVo = {};
    // Bound coins below 10000 are no item; ingots are a line; nobody knows code 77.
    EXPECT_THAT(after("s10204 { asset_list { key: 5 val: 5000 diff: 5000 } asset_list { key: 77 val: 1 diff: 1 } asset_list { key: 1 val: "
                      "40 diff: 40 } asset_list { key: 2 val: 3 diff: 3 } }"),
        ElementsAre("assets"));
    // Stored although nothing was shown for it.
    EXPECT_EQ(own().roleAssetsVo.coin_bind, 5000);
    // Both in one number: 40 experience times ten, and 3 ingots.
    EXPECT_EQ(own().roleAssetsVo.exp * 10 + own().roleAssetsVo.gold, 403);
    // The 5000 bound coins and the unknown code leave no entry.
    EXPECT_THAT(display.take(), ElementsAre("item 34210 x40", "line 34201 x3"));
    run(1);
    EXPECT_THAT(after("s10204 { asset_list { key: 5 val: 20000 diff: 15000 } asset_list { key: 2 val: 0 diff: -3 } asset_list { key: 12 "
                      "val: 8 diff: 8 } }"),
        ElementsAre("experience", "assets"));
    // A gain of 15000 coins is above the limit and is shown. The loss of 3 ingots is no gain and
    // appears nowhere.
    EXPECT_THAT(display.take(), ElementsAre("item 34202 x15000", "line 34212 x8"));
    run(10);
    // The log was emptied before the second message, so the single entry covers everything that
    // was still waiting since then.
    EXPECT_THAT(take(), ElementsAre("assets later"));
    // This message sets the experience to its total of 77; the added 37 is not put on top.
    EXPECT_THAT(after("s10243 { exp: 77 exp_add: 37 exp_rate: 50 }"), ElementsAre("assets"));
    EXPECT_EQ(own().roleAssetsVo.exp, 77);
    // Other parts ask through these hooks, which must see the same record: 20000 bound coins and
    // level 100.
    EXPECT_EQ(Hooks::roleAsset(5) + Hooks::roleLevel(), 20000 + 100);
}

TEST_F(RoleTest, PowerShowsItsRisesUnlessTheyAreHeld) {
    std::vector<std::string> rises;
    // Collects each attribute with its difference, to compare the rises and not the absolute
    // values.
    EventManager::on(*this, EVENT_ROLE_INFO_CHANGE_EFFECT, [&](const std::vector<RoleAttrRise>& list) {
        for (const RoleAttrRise& rise : list) rises.push_back(fmt::format("{} {}", rise.atom, rise.newValue - rise.oldValue));
    });
    // Without this the first message would be compared with the values from entering and could
    // count as a rise.
    own().roleInfoVo = {};
    EXPECT_THAT(after("s10203 { power: 100 def: 5 }"), ElementsAre("info"));
    EXPECT_THAT(display.take(), IsEmpty());  // the first fill is no rise
    EXPECT_THAT(after("s10203 { power: 130 def: 9 hitrate: 2 }"), ElementsAre("info"));
    // Just the attributes that grew, each with its own difference; hitrate starts from 0, as it
    // had not been sent before.
    EXPECT_THAT(rises, ElementsAre("power 30", "def 4", "hitrate 2"));
    push("s10203 { power: 90 }");
    // The rise to 130 was still in the log from before. A fall brings no effect, only the new
    // value.
    EXPECT_THAT(display.take(), ElementsAre("rise 30 from 100", "power 90"));
    own().setPowerChangeState(true);
    // While held, nothing is shown, but the value from before the hold, 90, is remembered.
    push("s10203 { power: 95 } s10203 { power: 97 } s10203 { power: 120 }");
    EXPECT_THAT(display.take(), IsEmpty());
    own().freePower();
    // The second call finds nothing held, so the rise from 90 to 120 is shown once, as a single
    // one.
    own().freePower();
    EXPECT_THAT(display.take(), ElementsAre("rise 30 from 90"));
    own().setPowerChangeState(true);
    push("s10203 { power: 130 }");
    // Ending the hold this way drops the rise to 130 without showing it. The next rise still
    // starts at 130, since the record itself has followed.
    own().setPowerChangeState(false);  // what was held back is forgotten
    push("s10203 { power: 150 }");
    own().setPowerChangeState(true);
    push("s10203 { power: 160 }");
    own().freePower();
    // The first entry is the open rise from 130 to 150, the second the held one from 150 to 160
    // that freePower lets out.
    EXPECT_THAT(display.take(), ElementsAre("rise 20 from 130", "rise 10 from 150"));
}

TEST_F(RoleTest, AWindowRedrawsOnceForManyChanges) {
    struct Page : Owner {};
    auto page = std::make_unique<Page>();
    int drawn = 0;
    // Handed to both events below, so that changes of either kind share one pending redraw.
    const Refresh refresh(*page, [&] { ++drawn; });
    EventManager::on(*page, EVENT_ROLE_INFO_CHANGE, refresh);
    EventManager::on(*page, EVENT_ROLE_ASSETS_CHANGE, refresh);
    // Queued together and handled in one run: four events, but a single drawing.
    practice.push("s10203 { power: 1 } s10202 {} s10203 { power: 2 } s10202 {}");
    run(0.1);
    EXPECT_EQ(drawn, 1);
    push("s10202 {}");
    run(0.1);
    EXPECT_EQ(drawn, 2);
    // Leaves a redraw waiting while its page is destroyed. The count must stay at 2, and the
    // callback must not run for an owner that is gone.
    EventManager::dispatch(EVENT_ROLE_ASSETS_CHANGE);
    page.reset();
    run(0.1);
    EXPECT_EQ(drawn, 2);
}

TEST_F(RoleTest, AttributesAreWorthMoreToTheStrong) {
    // The same attribute can be worth a different amount depending on the role's own attack and
    // health, which the first two numbers set.
    const struct {
        int64_t attack, health;
        RoleController::Attributes args;
        int64_t power;
    } cases[] = {
        {0, 0, {}, 0},
        {3000, 100'000, {{"hp_max", 1000}, {"atk_total", 50}, {"critrate", 10}}, 3000},
        {50'000, 0, {{"critrate", 1}, {"hurt", 1}, {"luckrate", 1}}, 750},
        {0, 1'000'000, {{"be_hurt", 1}, {"cri_defense", 1}, {"block", 1}}, 1300},
        {0, 0, {{"atk_speed", 1000}, {"mspd", 500}, {"evasion", 10}}, 80},
        {0, 0, {{"atk_speed", 1100}, {"hp_max", 3}}, 3001},
        {3000, 0, {{"atk_total_per", 100}}, 1500},
    };
    for (const auto& c : cases) {
        // Splits the attack so that both parts add up to it whatever the remainder: 50000 becomes
        // 16666 and 33334.
        own().roleInfoVo.base_atk_min = c.attack / 3;
        own().roleInfoVo.base_atk_max = c.attack - c.attack / 3;
        own().roleInfoVo.base_hp_max = c.health;
        EXPECT_EQ(own().getPowerByArgs(c.args), c.power);
    }
}

// --- In the scene

TEST_F(RoleTest, ChangeListsReachTheFigureAndTheRecord) {
    enter();
    // Someone else in the scene, to show later that a list reaches the figure it names.
    place("s10303 { roles { rid: 9 srv_id: 's_1' name: '沙僧' career: 1 lev: 30 x: 51 y: 30 hp: 500 hp_max: 500 } }");
    // Health and mana can each come under two codes. In the first row 5 gives 40 mana although 7
    // with 50 comes later, and in the second 3 gives 700 health against the 900 of 8. In the third
    // row only 7 and 8 are there, and they count. Code 6 changes no value but plays the healing
    // effect.
    const struct {
        const char* changes;
        int64_t hp, hpMax, mp, mpMax;
        std::vector<std::string> told;
    } cases[] = {
        {"change_list { code: 5 val: 40 } change_list { code: 7 val: 50 } change_list { code: 4 val: 90 } change_list { code: 1 val: 3 }",
            1000, 1000, 40, 90, {}},
        {"change_list { code: 3 val: 700 } change_list { code: 6 val: 800 } change_list { code: 8 val: 900 }", 700, 1000, 40, 90,
            {"healed 800"}},
        {"change_list { code: 8 val: 650 } change_list { code: 7 val: 55 } change_list { code: 2 val: 1200 }", 650, 1200, 55, 90, {}},
    };
    for (const auto& c : cases) {
        push(fmt::format("s10213 {{ rid: 1 srv_id: 's_1' {} }}", c.changes));
        // Reads the role's record; the rows follow each other, so values that a list leaves out
        // stay as before.
        EXPECT_THAT((std::vector{own().roleInfoVo.hp, own().roleInfoVo.hp_max, own().roleInfoVo.mp, own().roleInfoVo.mp_max}),
            ElementsAre(c.hp, c.hpMax, c.mp, c.mpMax))
            << c.changes;
        EXPECT_EQ(display.take(), c.told);
    }
    // The first list carried level 3 for the own role, which must not be taken from there.
    EXPECT_EQ(own().roleBaseVo.lev, 100);
    // The second message names a figure that doesn't exist and has to be passed over.
    push(
        "s10213 { rid: 9 srv_id: 's_1' change_list { code: 1 val: 31 } change_list { code: 3 val: 20 } } s10213 { rid: 404 change_list { "
        "code: 3 val: 1 } }");
    const Player* other = registry().getPlayerById(9, "s_1");
    // For others the level does come from the list: 31 times 1000, and 20 health.
    EXPECT_EQ(other->getInfo()->lev * 1000 + other->getCurHp(), 31'020);
}

TEST_F(RoleTest, NewLooksMergeByKeyAlsoBeforeTheFigureStands) {
    // One look that will be replaced and one that is raised before the figure stands.
    own().roleOtherVo.animate = {{Look::Weapon, 300}, {Look::RankTitle, 1}};
    push("s10219 { type: 1 rid: 1 srv_id: 's_1' animate { key: 20 val: 2 } animate { key: 4 val: 33801 } }");  // no figure yet
    enter();
    push("s10219 { type: 1 rid: 1 srv_id: 's_1' animate { key: 10 val: 321 } }");
    // Known keys keep their place with the new value, and the new key 4 goes to the end; the
    // comparison depends on this order.
    const Appearances expected{{Look::Weapon, 321}, {Look::RankTitle, 2}, {Look::Title, 33801}};
    EXPECT_EQ(own().roleOtherVo.animate, expected);
    // The record and the figure hold their own lists, so both are checked.
    for (const Appearance& look : expected) EXPECT_EQ(appearanceOf(role().getInfo()->animate, look.key), look.val) << look.key;

    // Both messages arrive together, so the change finds a player who is still waiting to be
    // built.
    push(
        "s10303 { roles { rid: 9 srv_id: 's_1' name: '沙僧' career: 1 lev: 30 x: 51 y: 30 hp: 5 hp_max: 5 animate { key: 11 val: 100 } } }"
        "s10219 { type: 1 rid: 9 srv_id: 's_1' animate { key: 11 val: 121 } }");
    run(1);
    EXPECT_EQ(appearanceOf(registry().getPlayerById(9, "s_1")->getInfo()->animate, Look::Cloth), 121);
}

// A figure is built some time after its message. Whatever is told about it in between must be
// applied to the waiting data, otherwise it would appear dead, with its old name and speed.
TEST_F(RoleTest, WhoWaitsToAppearIsAliveRenamedAndFasterByThen) {
    enter();
    push(
        "s10303 { roles { rid: 9 srv_id: 's_1' name: '沙僧' career: 1 x: 51 y: 30 hp_max: 500 mspd: 200 status: 2 } }"
        "s10212 { rid: 9 srv_id: 's_1' hp: 300 hp_max: 600 } s10233 { rid: 9 srv_id: 's_1' name: '悟净' } s10205 { rid: 9 srv_id: 's_1' "
        "role_attrs { attr_code: 13 attr_val: 320 } }");
    // Proves that all four messages came before the figure; without this the checks below would
    // say nothing about waiting.
    EXPECT_FALSE(registry().getPlayerById(9, "s_1"));
    run(1);
    const Player* other = registry().getPlayerById(9, "s_1");
    ASSERT_TRUE(other);
    EXPECT_FALSE(other->isDead() || other->isDeath());
    // Both values in one number: 300 times 1000, and the raised maximum of 600.
    EXPECT_EQ(other->getCurHp() * 1000 + other->maxHp, 300'600);
    EXPECT_EQ(other->getMoveSpeed(), 320);
    EXPECT_EQ(other->getInfo()->name, "悟净");
}

TEST_F(RoleTest, AnotherCareerBringsAnotherBody) {
    enter();
    // A new career can come with the full record or with the base record alone, and both have to
    // change the body.
    for (const auto& [message, career] : {std::pair("s10208 { base { rid: 1 srv_id: 's_1' career: 2 } info { hp: 9 hp_max: 9 } }", 2),
             {"s10201 { rid: 1 srv_id: 's_1' career: 1 }", 1}}) {
        // Noted anew in each round. Another id means that the sprite was built again and not
        // merely told its new career.
        const int before = role().getFigure()->getBodySprite(FigureType::FBODY)->id();
        push(message);
        EXPECT_EQ(role().getInfo()->career, career);
        EXPECT_NE(role().getFigure()->getBodySprite(FigureType::FBODY)->id(), before) << message;
    }
}

// A message belongs to a change within ordinary maps. Entering or leaving a special one, or having
// no mode before, changes the fight mode silently.
TEST_F(RoleTest, AModeChangeIsSaidInOrdinaryMapsOnly) {
    const struct {
        int last, current;
        bool says;
    } cases[] = {{SceneMode::normal, SceneMode::normalHangUp, true}, {SceneMode::dungeon, SceneMode::normal, false},
        {SceneMode::normal, SceneMode::worldboss, false}, {-1, SceneMode::normal, false}};
    for (const auto& c : cases) {
        EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = c.current, .lastMode = c.last});
        // A mark that no server answer uses: if it is still the last message, nothing was said.
        Message::showMsg("-");
        push("s10216 { mode: 1 }");
        EXPECT_EQ(Message::last() != "-", c.says) << c.last << " " << c.current;
    }
    EXPECT_EQ(own().roleBaseVo.mode, 1);
}

TEST_F(RoleTest, WhomTheRoleMaySelectDependsOnItsKind) {
    enter();
    // What the monsters are compared with: realm 2, guild 5 of s_1, and side 1 of type 5. The rows
    // below match or miss one of these at a time.
    own().roleBaseVo.realm = 2;
    own().roleBaseVo.gid = 5;
    own().roleBaseVo.gsrv_id = "s_1";
    own().roleBaseVo.mode_ex_type = 5;
    own().roleBaseVo.mode_ex_id = 1;
    // Two kinds of monster, as their type decides how the realm is read: type 1 may be selected
    // unless it is of the own realm, type 7 only if it is.
    table("mon", R"({"1": {"bid": 1, "type": 1}, "7": {"bid": 7, "type": 7}})");
    // The server is part of an owner's or a guild's identity. The same number from s_2 is a
    // stranger and can be selected.
    const struct {
        const char* monster;
        bool can, dead = false;
    } monsters[] = {
        {"bid: 1", true},
        {"bid: 1", false, true},
        {"bid: 1 invincible: 1", false},
        {"bid: 1 master_rid: 1 master_srv_id: 's_1'", false},
        {"bid: 1 master_rid: 1 master_srv_id: 's_2'", true},
        {"bid: 1 slave_status { key: 40 val: 1 }", false},
        {"bid: 1 mode_ex_type: 3 mode_ex_id: 1", false},
        {"bid: 1 mode_ex_type: 5 mode_ex_id: 1", false},
        {"bid: 1 mode_ex_type: 5 mode_ex_id: 2 gid: 5 gsrv_id: 's_1'", true},  // sides go before guilds
        {"bid: 1 realm: 2", false},
        {"bid: 1 realm: 3", true},
        {"bid: 7 realm: 2", true},
        {"bid: 7 realm: 3", false},
        {"bid: 1 gid: 5 gsrv_id: 's_1'", false},
        {"bid: 1 gid: 5 gsrv_id: 's_2'", true},
    };
    int64_t id = 100;
    // Each row gets a new id, so no monster inherits the state of the one before.
    for (const auto& c : monsters) {
        place(fmt::format("s10310 {{ mon {{ id: {} x: 52 y: 30 hp: 10 hp_max: 10 {} }} }}", ++id, c.monster));
        Monster* monster = registry().getMonsterById(id);
        ASSERT_TRUE(monster);
        // Set after placing, since the message gives all of them health.
        monster->setIsDead(c.dead);
        EXPECT_EQ(own().canSelect(monster), c.can) << c.monster;
    }

    table("npc", R"({"3": {"bid": 3, "name": "土地"}})");
    // Seen from a role at (50, 30), the reach is 20 fields across and 15 down, both included: 70
    // and 45 are still in, 71 and 46 are not.
    const struct {
        int x, y;
        bool can;
    } npcs[] = {{70, 45, true}, {71, 30, false}, {50, 46, false}};
    for (const auto& c : npcs) {
        place(fmt::format("s10315 {{ npcs {{ id: {} bid: 3 x: {} y: {} }} }}", ++id, c.x, c.y));
        Npc* npc = registry().getNpcObjById(id);
        ASSERT_TRUE(npc);
        EXPECT_EQ(own().canSelect(npc), c.can) << c.x << " " << c.y;
        // The first row is within reach, so there the refusal comes from being hidden alone.
        npc->setVisible(false);
        EXPECT_FALSE(own().canSelect(npc));
    }
    // Neither the role itself nor a null target can be selected, and null must not be
    // dereferenced.
    EXPECT_FALSE(own().canSelect(&role()) || own().canSelect(nullptr));
}

TEST_F(RoleTest, TheNearestIsChosenAndTheFirstOfEquals) {
    enter();
    int told = -1;
    EventManager::on(*this, EVENT_ROLE_SELECT_TARGET_RETURN, [&](int type) { told = type; });
    // With true the search is silent: no message when nothing is found, and no event when
    // something is.
    EXPECT_EQ(own().selectTarget(true), nullptr);
    EXPECT_NE(Message::last(), "找不到目标");
    EXPECT_EQ(own().selectTarget(), nullptr);
    EXPECT_EQ(Message::last(), "找不到目标");
    // Placed at distances 5, 3 and 3 from the role. Of the two equals the one that came first, 22,
    // has to win.
    place(
        "s10310 { mon { id: 21 bid: 1 x: 55 y: 30 hp: 9 hp_max: 9 } } s10310 { mon { id: 22 bid: 1 x: 53 y: 30 hp: 9 hp_max: 9 } } s10310 "
        "{ mon { id: 23 bid: 1 x: 50 y: 33 hp: 9 hp_max: 9 } }");
    EXPECT_EQ(own().selectTarget(true), registry().getMonsterById(22));
    EXPECT_EQ(GetMap()->getSelected(), registry().getMonsterById(22));
    EXPECT_EQ(told, -1);
    // A dead monster is skipped, which leaves 23 as the nearest.
    registry().getMonsterById(22)->setIsDead(true);
    EXPECT_EQ(own().selectTarget(), registry().getMonsterById(23));
    // Without the argument the kind of the target is told to the listeners.
    EXPECT_EQ(told, ObjectType::MONSTER);
    // Hidden monsters are no targets either, although 21 and 23 are still alive.
    registry().updateMonsterHide(true);
    EXPECT_EQ(own().selectTarget(true), nullptr);
}

TEST_F(RoleTest, AFightIsToldOnceAndLittleHealthBlinksUntilItEnds) {
    enter();
    std::vector<bool> fights;
    EventManager::on(*this, EVENT_ROLE_FIGHT_STATE_CHANGE, [&](bool fighting) { fights.push_back(fighting); });
    // The image blinks, so at a given moment it can be invisible. A running action therefore
    // counts as a warning too.
    const auto warning = [this] {
        for (const auto& child : main->children())
            if (auto* image = dynamic_cast<Image*>(child.get()); image && image->path() == "UIImages/fight_warning.png")
                return image->hasAction(0) || image->isVisible();
        return false;
    };
    // The single warning is still there after 2 seconds and gone after 4.
    own().showAttackWarning(false);  // once
    run(2);
    EXPECT_TRUE(warning());
    run(2);
    EXPECT_FALSE(warning());
    role().setFighting(true);
    // Repeating the state is no change, so the list at the end has one true only.
    role().setFighting(true);
    // With 150 health left during a fight, the warning lasts until the fight is over.
    push("s10213 { rid: 1 srv_id: 's_1' change_list { code: 3 val: 150 } }");
    own().showAttackWarning(false);  // does not end the lasting one
    // Far longer than a single warning takes, so what is still seen must be the lasting one.
    run(8);
    EXPECT_TRUE(warning());
    push("s10214 { code: 1 }");
    EXPECT_FALSE(warning());
    EXPECT_THAT(fights, ElementsAre(true, false));
}

TEST_F(RoleTest, TheMountComesBackWhereTheSceneLetsItRide) {
    // Stands in for the mount's controller and counts the requests to ride.
    struct Rides : RideService {
        Rides() { provide(); }
        void c12602() override { ++mounted; }
        void c12603() override {}
        int mounted = 0;
    } rides;
    enter();
    // A mount is needed, a scene that allows riding and no fight. The rows after the first each
    // fail at one or more of these.
    const struct {
        int mount, mode;
        bool fights;
        int mounted;
    } cases[] = {{40001, SceneMode::normal, false, 1}, {0, SceneMode::normal, false, 0}, {40001, SceneMode::dungeon, false, 0},
        {40001, SceneMode::festivalboss, true, 0}};
    for (const auto& c : cases) {
        own().mountBid = c.mount;
        scene().sceneMode = c.mode;
        own().showFightingText(c.fights);
        // Reset just before the call, so that a request caused by the preparations doesn't count.
        rides.mounted = 0;
        own().checkRideMount(true);
        EXPECT_EQ(rides.mounted, c.mounted) << c.mount << " " << c.mode;
    }
}

// --- Windows that the server opens

TEST_F(RoleTest, AnotherPlayersRecordReachesItsWindow) {
    // One type serves both windows; each check reads only the field that belongs to the message of
    // its window.
    struct Window : UIer {
        explicit Window(const Args& args) : name(args.get<msg::PlayerInfo>().name()), seconds(args.get<msg::s10245>().time()) {}
        std::string name;
        int64_t seconds;
    };
    // Points the two window numbers at the types defined here, before the messages that open them
    // arrive.
    table("uiMap", R"({"441": "test.Player", "314": "test.Away"})");
    UIer::define("test.Player", detail::makeWindow<Window>);
    UIer::define("test.Away", detail::makeWindow<Window>);
    push("s10209 { player_info { rid: 9 name: '沙僧' } } s10245 { time: 3600 }");
    ASSERT_TRUE(UIManager::getRunningUILayer("test.Player") && UIManager::getRunningUILayer("test.Away"));
    // The cast is valid because both names were defined with Window just above.
    EXPECT_EQ(static_cast<Window*>(UIManager::getRunningUILayer("test.Player"))->name, "沙僧");
    EXPECT_EQ(static_cast<Window*>(UIManager::getRunningUILayer("test.Away"))->seconds, 3600);
}

// --- Death

TEST_F(RoleTest, EachSceneHasItsOwnDeath) {
    // Keeps the seconds that it is opened with, so that a row can tell 10 from 5.
    struct Countdown : UIer {
        explicit Countdown(const Args& args) : seconds(args.get<int>()) {}
        int seconds;
    };
    table("uiMap", R"({"497": "test.Countdown", "475": "test.WorldBoss"})");
    UIer::define("test.Countdown", detail::makeWindow<Countdown>);
    UIer::define("test.WorldBoss", [](const Args&) { return std::make_unique<UIer>(); });
    // Gives the notices that have no type yet a plain window; those that are already defined keep
    // theirs.
    for (const char* notice : {"roledead.RoleDeadBossHell", "roledead.RoleDeadBossThree", "roledead.RoleDeathGrowTips"})
        if (!UIer::isDefined(notice)) UIer::define(notice, [](const Args&) { return std::make_unique<UIer>(); });
    enter();
    Battle battle;
    InDungeon dungeon;
    // The kind of map decides first. Among the world bosses the map number chooses the notice, and
    // in ordinary maps a notice comes only when the list of ways to revive isn't empty. The
    // countdown takes 10 from the dungeon the role is in, otherwise 5.
    const struct {
        const char* what;
        int mapType, map;
        bool inDungeon;
        const char* types;
        std::string opens;
        bool guideEnds;
    } cases[] = {
        {"a dungeon's own time", SceneMode::dungeon, kMap, true, "type_list: 1", "test.Countdown 10", false},
        {"a dungeon that is over", SceneMode::dungeon, kMap, false, "type_list: 1", "test.Countdown 5", false},
        {"a duel", SceneMode::topduel, kMap, false, "", "test.Countdown 5", false},
        {"underworld", SceneMode::worldboss, 40600, false, "", "roledead.RoleDeadBossHell", true},
        {"relic", SceneMode::worldboss, 40700, false, "", "roledead.RoleDeadBossThree", true},
        {"ridge", SceneMode::worldboss, 42900, false, "", "roledead.RoleDeathGrowTips", true},
        {"another boss", SceneMode::worldboss, kMap, false, "", "test.WorldBoss", true},
        {"the wide world", SceneMode::normal, kMap, false, "type_list: 1 type_list: 2", "roledead.RoleDeathGrowTips", true},
        {"no way back", SceneMode::normal, kMap, false, "", "", false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        scene().sceneBid = c.map;
        dungeon.inside = c.inDungeon;
        // Fight and guide are started again in each round, as a death stops the one and can end
        // the other.
        battle.running = true;
        battle.stops = 0;
        GuideManager::start(*this, {.canShow = [](int) { return true; }});
        push(fmt::format("s10210 {{ map_type: {} {} }}", c.mapType, c.types));
        std::string opened;
        // Joins the names of all living windows, so a second one opened by mistake would show in
        // the text.
        for (const auto& child : main->children())
            if (auto* window = dynamic_cast<UIer*>(child.get()); window && window->isAlive()) {
                opened += window->layerName();
                if (auto* countdown = dynamic_cast<Countdown*>(window)) opened += " " + std::to_string(countdown->seconds);
                // Closed at once, so that the next round doesn't find it again.
                window->removeUI(false);
            }
        EXPECT_EQ(opened, c.opens);
        EXPECT_EQ(GuideManager::isGuideStart(), !c.guideEnds);
        EXPECT_EQ(battle.stops, 1);
        GuideManager::end();
        run(0.1);
    }
    // Told once over all nine deaths.
    EXPECT_THAT(display.take(), ElementsAre("first recharge"));
}

TEST_F(RoleTest, ADeathDuringLoadingWaitsForTheFigureAndARefusedRevivalCanBeAMistake) {
    int revived = 0;
    EventManager::on(*this, EVENT_ROLE_REVIVE, [&] { ++revived; });
    table("uiMap", R"({"497": "test.Countdown"})");
    UIer::define("test.Countdown", [](const Args&) { return std::make_unique<UIer>(); });
    // The role has no figure yet, so the death is kept and its window opens only after entering.
    push("s10210 { map_type: 6 }");
    EXPECT_FALSE(UIManager::getRunningUILayer("test.Countdown"));
    enter();
    EXPECT_TRUE(UIManager::getRunningUILayer("test.Countdown"));

    // In the second row the server refuses, but the figure has 300 health: it wasn't dead after
    // all and stands up with its own 300, not with the 7 of the answer. In the third row 100 are
    // too few for that, and the role stays dead.
    const struct {
        int64_t hp;
        const char* answer;
        int revived;
        int64_t left;
    } cases[] = {{0, "s10211 { code: 1 hp: 500 }", 1, 500}, {300, "s10211 { hp: 7 }", 1, 300}, {100, "s10211 {}", 0, 100}};
    for (const auto& c : cases) {
        role().updateHP({.value = 0});
        run(0.1);
        ASSERT_TRUE(role().isDeath());
        // Written past updateHP, so the role is still in its death while its health says something
        // else.
        role().curHp = c.hp;
        revived = 0;
        push(c.answer);
        EXPECT_EQ(revived, c.revived) << c.hp;
        EXPECT_EQ(role().getCurHp(), c.left);
        EXPECT_EQ(role().isDeath(), !c.revived);
        // Brings the role back for the next row, which has to die anew.
        role().relive(1000);
    }
}

TEST_F(RoleTest, ARoleThatIsRevivedBeforeItsFigureComesSeesNoDeath) {
    table("uiMap", R"({"497": "test.Countdown"})");
    UIer::define("test.Countdown", [](const Args&) { return std::make_unique<UIer>(); });
    // The revival comes while the death is still waiting for the figure and has to cancel it, or
    // the countdown would open for a living role.
    push("s10210 { map_type: 6 } s10211 { code: 1 hp: 500 }");
    enter();
    EXPECT_FALSE(UIManager::getRunningUILayer("test.Countdown"));
}

// --- Titles

TEST_F(RoleTest, TitlesListTheShownOneFirstThenTheOwnedThenTheOthers) {
    TitleController& titles = TitleController::getInstance();
    EXPECT_EQ(titles.allTitleList.size(), 83u);
    // Each of the four types has its count from the start, also with no title owned.
    EXPECT_THAT(titles.typeOwnNum, ElementsAre(Pair(1, 0), Pair(2, 0), Pair(3, 0), Pair(4, 0)));
    push("s12801 { titles { bid: 33826 } titles { bid: 33801 } titles { bid: 99999 } }");
    // Sorted by number and not as sent. A title that the table doesn't know is kept in this list.
    EXPECT_THAT(titles.titleList, ElementsAre(33801, 33826, 99999));
    // A refusal shows its text and chooses nothing.
    push("s12802 { code: 0 bid: 33826 msg: '不可' }");
    EXPECT_EQ(titles.chooseTitleBid, 0);
    EXPECT_EQ(Message::last(), "不可");

    std::vector<std::string> told;
    // Registered only now, so the first list and the refusal are not among the three names at the
    // end.
    EventManager::on(*this, EVENT_NETWORK_TITLE, [&](const ServerMessage& message) { told.push_back(message.GetTypeName()); });
    push("s12802 { code: 1 bid: 33826 }");
    EXPECT_THAT(titles.titleList, ElementsAre(33826, 33801, 99999));
    // The shown title comes first, then the other owned one, then the rest of the type by number.
    EXPECT_EQ(std::vector(titles.typeList[1].begin(), titles.typeList[1].begin() + 4), (std::vector{33826, 33801, 33825, 33827}));
    // The unknown 99999 belongs to no type and isn't counted.
    EXPECT_EQ(titles.typeOwnNum[1], 2);
    EXPECT_EQ(titles.allTitleList.size(), 83u);
    EXPECT_THAT(titles.getAchiveTitleGroupList().at(0).group, ElementsAre(33826, 33801));
    EXPECT_EQ(titles.getTitleGoupList().at(3).group.size(), 10u);
    push("s12803 { code: 1 }");
    // Without a shown title the order by number is back.
    EXPECT_THAT(titles.titleList, ElementsAre(33801, 33826, 99999));
    push("s12801 { titles { bid: 33826 } }");
    EXPECT_THAT(told, ElementsAre("msg.s12802", "msg.s12803", "msg.s12801"));
}

TEST_F(RoleTest, ARankTitleIsHintedWhenPowerAndItemsAreThere) {
    table("touxian", R"({"data": {"1": {"powerMin": 100, "costItem": []}, "2": {"powerMin": 200, "costItem": [[23200, 5], [1, 99]]}}})");
    TitleController& titles = TitleController::getInstance();
    // The next rank is the one after now. Rank 1 needs 100 power and no items, rank 2 needs 200
    // and 5 of item 23200. After rank 2 there is none, whatever the role has.
    const struct {
        int now;
        int64_t power, seals;
        bool open, due;
    } cases[] = {{0, 99, 9, true, false}, {0, 100, 0, true, true}, {0, 100, 0, false, false}, {1, 200, 4, true, false},
        {1, 200, 5, true, true}, {2, 900, 9, true, false}};
    for (const auto& c : cases) {
        own().roleOtherVo.animate = {{Look::RankTitle, c.now}};
        own().roleInfoVo.power = c.power;
        RoleBagController::getInstance().roleBagList[1] = {.id = 1, .bid = 23200, .quantity = c.seals};
        // Refers to the row of the loop, so it has to be replaced before anything asks again after
        // the loop; this happens below.
        Hooks::isFunctionOpenById.provide(*this, [&](int id) { return id == 104 && c.open; });
        EXPECT_EQ(titles.getTouxianRedPoint(), c.due) << c.now << " " << c.power << " " << c.seals;
    }
    // The answer comes before the new looks.
    own().roleOtherVo.animate = {{Look::RankTitle, 0}};
    Hooks::isFunctionOpenById.provide(*this, [](int) { return true; });
    push("s12810 { code: 0 msg: '未能晋升' }");
    EXPECT_THAT(hints(), IsEmpty());
    // The looks still say rank 0, so the hint must go by the rank in the answer. Power 900 and 9
    // seals remain from the last row and are enough for rank 2.
    push("s12810 { code: 1 touxian: 1 }");
    EXPECT_THAT(hints(), ElementsAre(15));
    EXPECT_TRUE(redPoint);
    // The top rank has no successor. The second number is the largest int, where adding one for
    // the next rank would overflow.
    for (const char* top : {"2", "2147483647"}) {
        push(fmt::format("s12810 {{ code: 1 touxian: {} }}", top));
        EXPECT_THAT(hints(), IsEmpty()) << top;
        EXPECT_FALSE(redPoint) << top;
    }
}

// --- Fashions and weapons

TEST_F(RoleTest, FashionAnswersChangeWhatTheirCodeSays) {
    int news = 0, firsts = 0;
    EventManager::on(*this, EVENT_ROLE_FASHION_UPDATE, [&] { ++news; });
    EventManager::on(*this, EVENT_ROLE_FASHION_ACT, [&] { ++firsts; });
    // Played in order, each on the state before. Code 0 replaces everything, 1 merges the list, 2
    // takes the level and 3 what is worn; fields that don't belong to a code are ignored, and code
    // 8 changes nothing.
    const struct {
        const char* message;
        std::map<int, int> active;
        std::set<int> worn;
        int lev, puts;
    } cases[] = {
        {"code: 0 list { id: 1 num: 1 } list { id: 2 num: 3 } wear: 1 lev: 4 exp: 5 is_hide: 1", {{1, 1}, {2, 3}}, {1}, 4, 0},
        {"code: 1 list { id: 3 num: 1 } list { id: 4 num: 1 } list { id: 2 num: 4 } wear: 9 lev: 9", {{1, 1}, {2, 4}, {3, 1}, {4, 1}}, {1},
            4, 2},
        {"code: 2 lev: 5 exp: 1 wear: 9", {{1, 1}, {2, 4}, {3, 1}, {4, 1}}, {1}, 5, 0},
        {"code: 3 wear: 3 wear: 4 lev: 9", {{1, 1}, {2, 4}, {3, 1}, {4, 1}}, {3, 4}, 5, 0},
        {"code: 8 wear: 9 lev: 9", {{1, 1}, {2, 4}, {3, 1}, {4, 1}}, {3, 4}, 5, 0},
        {"code: 0 list { id: 2 num: 1 }", {{2, 1}}, {}, 0, 0},
    };
    for (const auto& c : cases) {
        push(fmt::format("s11341 {{ {} }}", c.message));
        EXPECT_EQ(own().activeFashionLs, c.active) << c.message;
        EXPECT_EQ(own().wearFashionLs, c.worn) << c.message;
        EXPECT_EQ(own().fashionLev, c.lev) << c.message;
        // Each new fashion is put on with a request: 3 and 4 are new in the second row, while 2
        // only rises from 3 to 4.
        EXPECT_EQ(requests<msg::c11343>().size(), static_cast<size_t>(c.puts)) << c.message;
    }
    // Six updates, one for each message, and two first activations.
    EXPECT_EQ(news * 10 + firsts, 62);
}

TEST_F(RoleTest, AFashionItemIsHintedForTheRoleThatCanStillUseIt) {
    // Item 24400 serves career 1 until its fashion has reached 5, and is nothing for career 2. The
    // last item belongs to no fashion.
    const struct {
        int career, item, active;
        bool due;
    } cases[] = {
        {1, 24400, 0, true}, {1, 24400, 4, true}, {1, 24400, 5, false}, {2, 24400, 0, false}, {2, 25001, 0, true}, {1, 34201, 0, false}};
    for (const auto& c : cases) {
        own().roleBaseVo.career = c.career;
        own().activeFashionLs = {{10000, c.active}};
        // Emptied first, so that only the item of this row can cause the hint.
        RoleBagController::getInstance().roleBagList.clear();
        push(fmt::format("s10500 {{ bags {{ bag_code: 'bag' items {{ id: 1 bid: {} quantity: 1 }} }} }}", c.item));
        EXPECT_EQ(own().fashionRedPoint, c.due) << c.career << " " << c.item << " " << c.active;
        EXPECT_EQ(redPoint, c.due);
    }
    // The bag holds 34201 by now, which activates nothing.
    EXPECT_FALSE(own().getFashionRedPoint(121));
}

TEST_F(RoleTest, AWeaponIsHintedWhenTheBagHoldsItsNextLevel) {
    // One weapon with two materials. The last level has no experience to reach, which marks it as
    // the highest.
    table("godWeapon", R"([{"item": [23100, 23101], "list": [{"maxExp": 100}, {"maxExp": 200}, {"maxExp": 0}]}])");
    Hooks::isFuncOpen.provide(*this, [](std::string_view, std::string_view button) { return button != "Closed"; });
    RoleBagController::getInstance().roleBagList = {
        {1, {.id = 1, .bid = 23100, .quantity = 4}}, {2, {.id = 2, .bid = 23101, .quantity = 1}}};  // 10 and 50 each: 90
    own().updateRoleWeaponRedPoint();
    EXPECT_FALSE(own().wadpondRedPoint || own().godWeaponMap);  // not before the server has told
    // The bag is worth 90, so 10 of 100 and 110 of 200 are just enough, while 9 and 109 lack one.
    // At the highest level nothing is due.
    const struct {
        int lev, exp;
        bool due;
    } cases[] = {{0, 9, false}, {0, 10, true}, {1, 109, false}, {1, 110, true}, {2, 0, false}};
    for (const auto& c : cases) {
        push(fmt::format("s11354 {{ list {{ type: 1 lev: {} exp: {} }} }}", c.lev, c.exp));
        EXPECT_EQ(own().wadpondRedPoint, c.due) << c.lev << " " << c.exp;
        EXPECT_EQ(hints(), c.due ? std::vector{14} : std::vector<int>());
    }
    push("s11354 { list { type: 1 exp: 10 } }");
    Hooks::isFuncOpen.provide(*this, [](std::string_view, std::string_view button) { return button != "Button3"; });
    // The same weapon is still due, but its button is closed, so the red point that the push
    // before had set must go out.
    push("s11354 { list { type: 1 exp: 10 } }");
    EXPECT_TRUE(own().isGodWeaponDue(1));
    EXPECT_FALSE(own().wadpondRedPoint || redPoint);
}

TEST_F(RoleTest, FreePointsAreHintedFromThirtyAndUrgedFromSixty) {
    own().roleBaseVo.lev = 100;
    // The red point needs 30 points and an open button. The hint, 7, needs 60 and comes even when
    // the button is closed.
    const struct {
        int points;
        bool open, red;
        std::vector<int> hints;
    } cases[] = {{29, true, false, {}}, {30, true, true, {}}, {60, true, true, {7}}, {60, false, false, {7}}, {0, true, false, {}}};
    for (const auto& c : cases) {
        Hooks::isFuncOpen.provide(*this, [&](std::string_view, std::string_view button) { return button != "Dian" || c.open; });
        push(fmt::format("s10241 {{ point: {} lists {{ code: 28 val: 3 }} }}", c.points));
        EXPECT_EQ(own().roleAddPointRed, c.red) << c.points;
        EXPECT_EQ(redPoint, c.red);
        EXPECT_EQ(hints(), c.hints);
    }
    int spent = 0;
    own().c10242({{28, 5}}, *this, [&] { ++spent; });
    // Without a code the answer is a refusal: the callback isn't run, but it stays for the success
    // that follows.
    push("s10242 { msg: '不足' }");
    EXPECT_EQ(spent, 0);
    // The first success uses up the callback; the second finds none.
    push("s10242 { code: 1 } s10242 { code: 1 }");
    EXPECT_EQ(spent, 1);
    // The owner is a temporary that is gone before the answer, so its callback must not run.
    own().c10242({{28, 5}}, Owner(), [&] { ++spent; });  // its window has closed
    push("s10242 { code: 1 }");
    EXPECT_EQ(spent, 1);
    own().c10242({{28, 5}}, *this, [&] { ++spent; });
    push("s10242 { msg: '不足' }");
    // A new request without a callback replaces the one that was refused, and its success must not
    // be credited to the earlier caller.
    own().c10242({{28, 1}});  // another one's points
    push("s10242 { code: 1 }");
    EXPECT_EQ(spent, 1);
}

// --- Tables

TEST_F(RoleTest, CareersAnswerForTheOwnOneAndNeverFail) {
    own().roleBaseVo.career = 2;
    // Four answers joined into one text, so a wrong one anywhere shows.
    EXPECT_EQ(CareerConfig::getCareerName(2, 0) + CareerConfig::getCareerName(0, 1) + CareerConfig::getCareerName(3, 0) +
            CareerConfig::getCareerImg(2, 9),
        "玲珑鬼谷");
    // Only career 1 has a value, 150; career 0 and -1 must give 0 instead of failing.
    EXPECT_EQ(CareerConfig::getCareerSubLev(1) * 1000 + CareerConfig::getCareerSubLev(0) + CareerConfig::getCareerSubLev(-1), 150'000);
    // Numbers outside the tables give an empty result that can be tested, below the first entry as
    // well as beyond the last.
    EXPECT_FALSE(CareerConfig::getCareerConf(0, 0) || CareerConfig::getMeridianById(99) || CareerConfig::getTalentDataById(0).row ||
        CareerConfig::getTalentDataById(31).row);
    // Type 1 names talents 1, 2, 9 and 3. Number 9 doesn't exist and is left out; the others
    // follow their sort value, which puts 2 before 3 before 1.
    table("talent", R"({"data": [{"sort": 3}, {"sort": 1}, {"sort": 2}], "type": {"1": [1, 2, 9, 3]}})");
    std::vector<int> ids;
    for (const TalentRow& talent : CareerConfig::getTalentDataByType(1)) ids.push_back(talent.id);
    EXPECT_THAT(ids, ElementsAre(2, 3, 1));
    EXPECT_THAT(CareerConfig::getTalentDataByType(4), IsEmpty());
    // Each grade is one digit of the sum: 1, 2, 5 and 5.
    EXPECT_EQ(StrongConfig::getGrade(1, 4041) * 1000 + StrongConfig::getGrade(10, 4040) * 100 + StrongConfig::getGrade(95, 5069) * 10 +
            StrongConfig::getGrade(600, 0),
        1255);
}

// Walks through the real tables instead of test rows, so a new row whose item is missing is
// reported here with its place.
TEST_F(RoleTest, WhatTheRolesTablesNameAreItems) {
    // An expectation and not an assertion, so one run lists all wrong rows.
    const auto check = [](int bid, const std::string& where) { EXPECT_TRUE(ItemConfig::getItemByBid(bid)) << bid << " of " << where; };
    for (const auto& [code, row] : GetConfig("gameData")["role_assets"].entries()) check(row["itemBid"].toInt(), "currency " + code);
    for (const auto& [id, row] : GetConfig("fashion")["data"].entries()) check(row["actItem"].toInt(), "fashion " + id);
    for (const auto& [id, row] : GetConfig("fairy")["data"].entries()) check(row["itemBid"].toInt(), "fairy " + id);
    for (const auto& [bid, row] : TitleConfig::getAllTitleInfo().entries()) EXPECT_TRUE(ItemConfig::isTitleItem(row["bid"].toInt())) << bid;
    for (const Value& weapon : GetConfig("godWeapon").items())
        for (const Value& bid : weapon["item"].items()) check(bid.toInt(), weapon["name"].text());
    // A cost is a pair, and its first element is the item.
    for (const auto& [rank, row] : GetConfig("touxian")["data"].entries())
        for (const Value& cost : row["costItem"].items()) check(cost.at(0).toInt(), "rank title " + rank);
    for (const Value& row : GetConfig("strong")["asset"].items()) check(row["bid"].toInt(), row["name"].text());
}

// --- With the server

TEST_F(RolePlays, FeedsWeaponsAndPutsOnFashions) {
    logIn();
    RoleBagController& bag = RoleBagController::getInstance();
    const int material = GetConfig("godWeapon").at(0)["item"].at(0).toInt();
    const int64_t had = bag.getBagItemNumByBid(material), health = own().roleInfoVo.hp_max;
    ASSERT_TRUE(own().isGodWeaponDue(1));
    // Ten separate requests of one piece each; together they fill the first level and use up
    // exactly ten.
    for (int i = 0; i < 10; ++i) own().c11355(material, 1);
    run(0.1);
    EXPECT_EQ(own().getGodWeapon(1).lev, 1);
    EXPECT_EQ(bag.getBagItemNumByBid(material), had - 10);
    EXPECT_GT(own().roleInfoVo.hp_max, health);

    // The row gives both the item that activates the fashion and the look that must then be seen
    // on the role.
    const FashionRow& sword = *RoleFashionConfig::getFashion(10000);
    record().addItem(sword.actItem, 1);
    own().c11342(sword.actItem, 1);
    run(0.2);
    EXPECT_EQ(own().activeFashionLs[10000], 1);
    EXPECT_TRUE(own().wearFashionLs.contains(10000));  // a new one is worn at once
    EXPECT_EQ(own().getAnimateByKey(Look::Weapon), sword.resId);
    own().c11343(10000, RoleController::TakeOff);
    run(0.1);
    EXPECT_THAT(own().wearFashionLs, IsEmpty());
    // Taking it off removes the look but not the fashion itself.
    EXPECT_EQ(own().getAnimateByKey(Look::Weapon), 0);
}

TEST_F(RolePlays, RisesDiesRevivesAndIsRenamed) {
    logIn(2);
    // Drops the events of logging in, so that the list below starts with the gain.
    take();
    record().addExp(120);
    // The 120 are exactly the first level's worth: the role rises, 0 remain, and the new
    // attributes follow as the last event.
    run(0.1);
    EXPECT_THAT(take(), ElementsAre("assets", "level 1 to 2", "base", "info"));
    EXPECT_EQ(own().roleAssetsVo.exp, 0);
    EXPECT_EQ(own().leftRolePoint, 5);
    const int64_t power = own().roleInfoVo.power;
    own().c10242({{30, 5}});
    run(0.1);
    EXPECT_EQ(own().leftRolePoint, 0);
    EXPECT_GT(own().roleInfoVo.power, power);

    record().setHp(0, "牛魔王");
    run(0.1);
    EXPECT_TRUE(role().isDeath());
    // This revival is paid for: 990 bound ingots are left, and the role stands up with full
    // health.
    own().c10211(2);
    run(0.1);
    EXPECT_FALSE(role().isDeath());
    EXPECT_EQ(own().roleAssetsVo.gold_bind, 990);
    EXPECT_EQ(role().getCurHp(), own().roleInfoVo.hp_max);

    record().addAsset(5, 1'000'000);
    // Returns what one filling costs, measured on the server's record and not on the client's
    // copy, so the price must have arrived there within the run.
    const auto fill = [this](int num) {
        const int64_t before = record().asset(5);
        own().c10552(1, num);
        run(0.1);
        return before - record().asset(5);
    };
    const int64_t price = fill(1);
    EXPECT_GT(price, 0);
    // Three at once cost three times as much as one, without a discount or a surcharge.
    EXPECT_EQ(fill(3), 3 * price);

    own().c10232("斗战胜佛", false);
    run(0.1);
    EXPECT_EQ(own().roleBaseVo.name, "斗战胜佛");
    // The first renaming went through; this one is refused, so the old name has to stay.
    own().c10232("弼马温", false);  // the second one has its price
    run(0.1);
    EXPECT_EQ(own().roleBaseVo.name, "斗战胜佛");
    // Sent twice in a row: the first promotion succeeds and the second fails for lack of power,
    // which leaves rank 1 and the message checked below.
    for (int i = 0; i < 2; ++i) TitleController::getInstance().c12810();  // strong enough for the first only
    run(0.1);
    EXPECT_EQ(Message::last(), "战力不足，无法晋升");
    EXPECT_EQ(own().getAnimateByKey(Look::RankTitle), 1);
}
