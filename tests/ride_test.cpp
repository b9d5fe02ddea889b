// The mounts and the attribute medicines, against the practice server.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/config/MountConfig.h"
#include "core/item/BagItem.h"
#include "core/network/Neter.h"
#include "core/system/GlobalManager.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/RideController.h"
#include "ctrl/role/RoleController.h"
#include "engine/ui/Widgets.h"
#include "medicine.pb.h"
#include "practice/RoleRecord.h"
#include "ride.pb.h"
#include "task.pb.h"
#include "tests/Game.h"

namespace {

// kLion is the look that is ridden, kLionItem the bag item that activates it; the two numbers are
// not interchangeable.
constexpr int kMounts = 58, kFood = 21100, kBlessing = 21101, kLion = 40012, kLionItem = 21051;

struct Rides : testing::Test, Game {
    RideController& ride = RideController::getInstance();
    // The practice server's own record, open to changes. The client sees them only after asking
    // with c12601.
    msg::s12601& mount() { return player().state<msg::s12601>(); }
    // Clearing first drops the looks and stars of an earlier call. Then the record is updated,
    // requested and awaited, in this order, so that rideInfo matches when the function returns.
    void begin(int stage, int lev = 1) {
        mount().Clear();
        mount().set_stage(stage);
        mount().set_lev(lev);
        mount().set_bid(MountConfig::getMountBidByStage(stage));
        record().update();
        ride.c12601();
        run();
    }
    Rides() {
        enter(60);
        begin(1);
    }
};

}  // namespace

TEST_F(Rides, AreTrainedOnceWithFoodAndAByAHandThatTapsTwice) {
    hold(kFood, 3);
    open(kMounts);
    const int64_t power = ride.rideInfo.power;
    for (int i = 0; i < 3; ++i) tap("Button_shiyong");
    run();
    // Each food brings 20, so three quick taps make 60 and none is lost or counted twice.
    EXPECT_EQ(ride.rideInfo.exp, 60);
    EXPECT_EQ(record().itemNum(kFood), 0);
    EXPECT_FALSE(isShown("Button_shiyong"));
    EXPECT_TRUE(isShown("Button_goumai"));

    hold(kFood, 1);
    run();
    tap("Button_shiyong");
    run();
    // The fourth food makes 80, which is exactly what level 1 takes: the level rises and no
    // experience is left over.
    EXPECT_EQ(ride.rideInfo.lev, 2);
    EXPECT_EQ(ride.rideInfo.exp, 0);
    EXPECT_GT(ride.rideInfo.power, power);
    EXPECT_EQ(text("Text_level"), "2");
}

TEST_F(Rides, GoOnByThemselvesUntilTheFoodIsGoneOrAStageIsDone) {
    hold(kFood, 4);
    open(kMounts);
    for (int taps = 0; taps < 2; ++taps) tap("Btn_ZuoQiXunYang");  // a double tap doesn't end it
    run(3);
    EXPECT_EQ(record().itemNum(kFood), 0);
    // The result is dropped on purpose: the call empties the log of requests, so the check below
    // sees only those sent in the next 2 seconds.
    practice.requests<msg::c12605>();
    run(2);
    EXPECT_TRUE(requests<msg::c12605>().empty()) << "the server's end stops it";

    // Level 9 is the last of a stage, so the next rise leads to stage 2, level 1. The hundred food
    // are more than it takes: the training must end at the new stage, not with the bag.
    begin(1, 9);
    hold(kFood, 100);
    run();
    tap("Btn_ZuoQiXunYang");
    run(8);
    EXPECT_EQ(ride.rideInfo.stage, 2);
    EXPECT_EQ(ride.rideInfo.lev, 1);
    EXPECT_EQ(ride.rideInfo.bid, 40002) << "the new mount is ridden at once";
    EXPECT_EQ(RoleController::getInstance().mountBid, 40002);
    EXPECT_EQ(text("Text_MingZi"), "青牛");
    EXPECT_TRUE(isShown("Image_shiyongzhong"));

    begin(1, 9);
    // Changed after begin(), which sets the look that belongs to the stage; hence the second
    // request.
    mount().set_bid(kLion);
    ride.c12601();
    run();
    tap("Btn_ZuoQiXunYang");
    run(8);
    EXPECT_EQ(ride.rideInfo.stage, 2);
    EXPECT_EQ(ride.rideInfo.bid, kLion) << "a look that was chosen stays";
}

// Stage 8, level 9 is the top. Both ways up have to refuse there without taking an item.
TEST_F(Rides, TakeNoMoreThanReachesTheTop) {
    begin(8, 9);
    hold(kFood, 100);
    hold(kBlessing, 2);
    open(kMounts);
    EXPECT_EQ(text("Text_BaiFenBi"), "MAX");
    EXPECT_FALSE(isShown("Row_XiaJie"));
    tap("Btn_ZuoQiXunYang");
    EXPECT_EQ(toast(), "坐骑已升至最高阶");
    tap("Button_zhufu");
    run();
    EXPECT_EQ(record().itemNum(kBlessing), 2);
    EXPECT_EQ(ride.rideInfo.stage, 8);
}

TEST_F(Rides, ShowTheNextStageButWearOnlyWhatIsReached) {
    begin(2);
    open(kMounts);
    // One stage ahead can be viewed, but it can't be worn, and there is no step to a later one.
    tap("Button_toright");
    EXPECT_EQ(text("FontStage"), "3");
    EXPECT_FALSE(isShown("Button_toright"));
    EXPECT_FALSE(isShown("Button_qiehuan"));
    // From the viewed stage 3 back over 2 to 1, whose look is 40001.
    tap("Button_toleft");
    tap("Button_toleft");
    // Gives the others' view a different mount first, so that the change to 40001 can be seen in
    // the loop below.
    record().show(GameConfig::Look::Mount, 40002);
    tap("Button_qiehuan");
    run();
    EXPECT_EQ(ride.rideInfo.bid, 40001);
    EXPECT_TRUE(isShown("Image_shiyongzhong"));
    for (const auto& look : record().all.animate()) {
        if (look.key() != GameConfig::Look::Mount) continue;
        EXPECT_EQ(look.val(), 40001) << "others see it at once";
    }
    // Sent past the window, which offers no button for it. The look must be refused and the
    // current one kept.
    ride.c12604(40005);
    run();
    EXPECT_EQ(toast(), "尚未激活该坐骑");
    EXPECT_EQ(ride.rideInfo.bid, 40001);
}

TEST_F(Rides, FillTheirPageWhenTheRecordComesLate) {
    // The window opens on an empty record and has to fill itself when the real one arrives.
    push("s12601 {}");
    open(kMounts);
    push("s12601 { stage: 3 lev: 2 exp: 10 bid: 40003 power: 700 }");
    EXPECT_EQ(text("FontStage"), "3");
    EXPECT_EQ(text("BitmapFontLabel_2"), "700");
    hold(kFood, 1);
    run();
    practice.requests<msg::c12605>();
    tap("Button_shiyong");
    run();
    // One tap, one request, although the page was filled twice.
    EXPECT_EQ(requests<msg::c12605>().size(), 1u);
}

TEST_F(Rides, AreActivatedAndRaisedByStarsWithTheirItem) {
    // Both counts are set, since the red point checked at the end depends on what the bag holds.
    hold(21050, 0);
    hold(kLionItem, 3);
    const int64_t power = ride.rideInfo.power;
    // The item passed along makes the page open on the mount that it activates.
    open(kMounts, Tag{2}, BagItem{.bid = kLionItem});
    EXPECT_EQ(text("Text_Name"), "九头狮");
    EXPECT_FALSE(isShown("Button_qiehuan"));
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button_huodong")));
    tap("Btn_ShengXing");
    run(0.6);
    // The first item activates the mount with no star, the second gives star 1, and the third is
    // only 1 of the 2 that the next star needs.
    ASSERT_TRUE(ride.getRideStarData(kLion));
    EXPECT_GT(ride.rideInfo.power, power);
    tap("Btn_ShengXing");
    run();
    EXPECT_EQ(ride.getRideStarData(kLion)->star, 1);
    tap("Btn_ShengXing");
    run();
    EXPECT_EQ(ride.getRideStarData(kLion)->star_progress, 1) << "the second star takes more";
    EXPECT_EQ(text("Text_BaiFenBi"), "1/2");
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button_huodong"))) << "nothing is left";
    tap("Button_qiehuan");
    run();
    EXPECT_EQ(ride.rideInfo.bid, kLion);

    // Set on the server's record directly, to reach the highest star without its items.
    mount().mutable_looks(0)->set_star(5);
    ride.c12601();
    run();
    EXPECT_EQ(text("Text_BaiFenBi"), "MAX");
    EXPECT_FALSE(isShown("Image_zhanli2"));
    tap("Button_jichu");
    run();
    EXPECT_EQ(text("Text_Name"), "犬神旺财");
    EXPECT_FALSE(isShown("Btn_ShengXing"));
    push("s12601 {}");
    EXPECT_FALSE(ride.getRideStarData(kLion)) << "what the record no longer has is gone";
}

TEST_F(Rides, AreActivatedOnceByAHandThatTapsTwice) {
    hold(kLionItem, 3);
    open(kMounts, Tag{2}, BagItem{.bid = kLionItem});
    tap("Btn_ShengXing");
    run(0.1);
    // Comes 0.1 seconds after the first tap. It must not be taken as a wish for a star, so two of
    // the three items remain.
    tap("Btn_ShengXing");
    run(1);
    ASSERT_TRUE(ride.getRideStarData(kLion));
    EXPECT_EQ(record().itemNum(kLionItem), 2);
}

TEST_F(Rides, AndMonsterSoulsAreKnownThoughTheAnswerWasLostWithTheConnection) {
    hold(kLionItem, 1);
    hold(21003, 1);
    AttrMediController::getInstance().c10580(AttrMediController::Mount);
    run(0.5);
    ride.c12607(kLion, 0);
    AttrMediController::getInstance().c10581(AttrMediController::Mount, 1);
    // The connection is renewed before anything runs, so the answers to both requests are lost.
    // The client has to ask again to learn what the server did.
    Neter::reconnect();
    run(8);
    EXPECT_TRUE(ride.getRideStarData(kLion));
    EXPECT_EQ(text("TextJinDu"), "1/10");
}

TEST_F(Rides, TakeMonsterSoulsUpToTheNumberOfTheirStage) {
    AttrMediController& medicines = AttrMediController::getInstance();
    constexpr int kSoul = 21003;
    // Each condition ends with a stage and the number allowed from there on. The last row that the
    // stage reaches counts, not the largest: with the rows reversed, stage 5 gives 10 instead of
    // 20. Reaching none gives 0.
    const struct {
        const char* conditions;
        int stage, most;
    } cases[] = {{"[[1, 0, 10], [2, 5, 20]]", 4, 10}, {"[[1, 0, 10], [2, 5, 20]]", 5, 20}, {"[[2, 5, 20], [1, 0, 10]]", 5, 10},
        {"[[2, 5, 20]]", 4, 0}};
    for (const auto& c : cases) {
        // Written into the client's copy only; begin(1) below puts a real record back.
        ride.rideInfo.stage = c.stage;
        EXPECT_EQ(medicines.getMaxLev(Value::parseJson(c.conditions), AttrMediController::Mount), c.most)
            << c.conditions << " at stage " << c.stage;
    }
    begin(1);
    hold(kSoul, 12);
    run(1);
    EXPECT_TRUE(medicines.isRedByType(AttrMediController::Mount));
    const int64_t health = record().all.info().hp_max();
    medicines.c10580(AttrMediController::Mount);
    run(0.5);
    EXPECT_EQ(textOf(*shown("ChongWuHunShi").find("Text_Title")), "兽魂");
    EXPECT_EQ(text("TextJinDu"), "0/10");
    // One tap more than the 10 that stage 1 allows. Of the 12 souls 2 are left, and the last tap
    // only brings the message.
    for (int i = 0; i < 11; ++i) tap("Btn_Up");
    run(1);
    EXPECT_EQ(toast(), "已达使用上限");
    EXPECT_EQ(text("TextJinDu"), "10/10");
    EXPECT_EQ(record().itemNum(kSoul), 2);
    EXPECT_GT(record().all.info().hp_max(), health);
    EXPECT_EQ(ride.rideInfo.power, record().powerFrom(RoleRecord::Mounts));
    EXPECT_FALSE(medicines.isRedByType(AttrMediController::Mount));

    auto& second = *shown<ListView>("ListViewItem").item(1);
    EXPECT_EQ(textOf(*second.find("Text_DengJi")), "未解锁");
    second.tap();
    EXPECT_EQ(text("Text_SuoDing"), "激活青牛后解锁");
    tap("Btn_Up");
    run();
    EXPECT_EQ(toast(), "尚未解锁");
    // A new level can change what the mounts are worth, so the client's power must follow the
    // record without a request from the test.
    record().setLev(90);
    run();
    EXPECT_EQ(ride.rideInfo.power, record().powerFrom(RoleRecord::Mounts));
}

// Uses Game directly, as the Rides fixture gives every role a mount at once.
TEST(NewRides, ComeWithTheQuestThatOpensThem) {
    Game game;
    game.enter(1);
    EXPECT_EQ(RideController::getInstance().rideInfo.stage, 0);
    EXPECT_EQ(RoleController::getInstance().mountBid, 0);

    auto& quests = game.player().state<msg::KeptTasks>();
    quests.clear_tasks();
    msg::Task& quest = *quests.add_tasks();
    // The quest is put into the server's state as finished, so only its reward has to be
    // requested.
    quest.set_bid(10013);
    quest.set_status(GameConfig::TaskState::Finish);
    Neter::send<msg::c10611>([](auto& r) { r.set_bid(10013); });
    game.run();
    EXPECT_EQ(RideController::getInstance().rideInfo.stage, 1);
    EXPECT_EQ(RoleController::getInstance().mountBid, 40001);
    EXPECT_GT(game.record().itemNum(kFood), 0);
    // The mount must be kept with the role and not just in the running session.
    game.comeBack(86400);
    EXPECT_EQ(RideController::getInstance().rideInfo.stage, 1);
}
