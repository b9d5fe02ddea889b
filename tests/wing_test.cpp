// The wings, against the practice server.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/config/WingConfig.h"
#include "core/item/ItemTips.h"
#include "core/system/GlobalManager.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/WingController.h"
#include "ctrl/role/RoleController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"
#include "wing.pb.h"

using testing::ElementsAre;

namespace {

// kJade and kWhite are looks, while kJadeItem and kWhiteItem are the items that activate them and
// raise their stars. Calls about a look take the first kind, and calls about the bag or
// useStarUpItem take the second.
constexpr int kWings = 434, kFeather = 21200, kPhoenix = 21160, kJade = 10100, kJadeItem = 21650, kWhite = 10001, kWhiteItem = 21600;

// The tests change the server's side through hold, record and push, and read the client's side
// through wings, text and toast. In between, run has to pass the time in which requests and
// answers travel. Each test starts afresh at role level 60 with wings of level 1.
struct Wings : testing::Test, Game {
    WingController& wings = WingController::getInstance();
    // The server's own record of the wings, returned by reference so that begin can rewrite it in
    // place. The client's copy is wings.wingInfo, which learns of such a change only by a message.
    msg::s13901& kept() { return player().state<msg::s13901>(); }
    // Starts the wings over at a level and a career turn. The server's side is set first, and
    // c13901 then makes the client fetch it. Without that request the client would go on showing
    // the former level and looks.
    void begin(int lev, int turn = 0) {
        kept().Clear();
        kept().set_lev(lev);
        record().base().set_career_sub(turn);
        player().send(record().base());
        // Reaching level 60 brings a jade item, as NewWings shows, so the items are set to none
        // and each test counts from zero. Items outside this list stay in the bag across a second
        // begin.
        for (int bid : {kFeather, kPhoenix, 21161, kJadeItem, kWhiteItem}) hold(bid, 0);
        record().update();
        wings.c13901();
        run();
    }
    Wings() {
        enter(60);
        begin(1);
    }
    // The look in the data that the server keeps of the role, or 0 if there is no entry for wings.
    // It is compared with what the client believes to be worn.
    int64_t seen() {
        for (const auto& look : record().all.animate())
            if (look.key() == GameConfig::Look::Wing) return look.val();
        return 0;
    }
};

}  // namespace

TEST_F(Wings, AreFedWithOneOrWithAllThatIsHeld) {
    hold(kFeather, 20);
    open(kWings);
    run();
    EXPECT_EQ(text("Text_title"), "使用流云羽");
    EXPECT_EQ(text("Text_dengji"), "Lv.1");
    tap("Btn_ShengJi");
    run(1);
    // The record began without experience, so the single feather brought 20 of the 124 that level
    // 1 needs.
    EXPECT_EQ(text("Text_BaiFenBi"), "20/124");
    EXPECT_EQ(record().itemNum(kFeather), 19);

    const int64_t power = wings.wingInfo.power;
    tap("Btn_ZiDong");
    // The second tap comes before the first is answered. The empty toast below shows that it ends
    // without a complaint, although the first tap uses up all 19 feathers.
    tap("Btn_ZiDong");
    run(2);
    EXPECT_EQ(record().itemNum(kFeather), 0);
    EXPECT_EQ(wings.wingInfo.lev, 3);
    EXPECT_EQ(text("Text_dengji"), "Lv.3");
    EXPECT_GT(wings.wingInfo.power, power);
    EXPECT_EQ(text("BitmapFontLabel_1"), std::to_string(wings.wingInfo.power));
    EXPECT_EQ(toast(), "");

    // Reading the requests also takes them out, so the check below sees only what the next tap
    // sends.
    practice.requests<msg::c13902>();
    tap("Btn_ShengJi");
    run();
    EXPECT_TRUE(requests<msg::c13902>().empty()) << "it offers some instead";
}

// From level 99 only one level is left to gain. Of 500 feathers more than 300 must remain, and a
// further tap at the top must cost nothing.
TEST_F(Wings, TakeNoMoreThanReachesTheTop) {
    begin(99);
    hold(21161, 500);
    open(kWings);
    tap("Btn_ZiDong");
    run(2);
    EXPECT_EQ(wings.wingInfo.lev, 100);
    EXPECT_EQ(text("Text_BaiFenBi"), "MAX");
    const int64_t left = record().itemNum(21161);
    EXPECT_GT(left, 300);
    tap("Btn_ZiDong");
    run();
    EXPECT_EQ(toast(), "翅膀已升至最高级");
    EXPECT_EQ(record().itemNum(21161), left);
}

TEST_F(Wings, FillTheirPageWhenTheRecordComesLateAndWithoutAnyShown) {
    // An empty record leaves the page at level 0 when it opens. The next push has to fill the page
    // while it is already open.
    push("s13901 {}");
    open(kWings);
    push("s13901 { lev: 5 exp: 10 power: 700 }");
    EXPECT_EQ(text("Text_dengji"), "Lv.5");
    EXPECT_EQ(text("BitmapFontLabel_1"), "700");
    // The record named no worn look, so there is no name until s13904 tells of one.
    EXPECT_EQ(text("Text_Name"), "");
    push("s13904 { code: 1 bid: 10001 }");
    EXPECT_EQ(text("Text_Name"), "流光白翼");
}

// The four items are used up exactly: one activates the look, one brings star 1, and two bring
// star 2. That is why the page shows 1/2 after the third item, and why the red point goes out with
// the fourth.
TEST_F(Wings, AreActivatedRaisedByStarsAndWornWhereAllSeeThem) {
    hold(kJadeItem, 4);
    open(kWings, Tag{2}, kJade);
    EXPECT_EQ(text("Text_Name"), "翡翠灵翼");
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button_huodong")));
    tap("Btn_ShengXing");
    run(.5);  // a double tap only activates it
    EXPECT_EQ(toast(), "成功激活“翡翠灵翼”");
    EXPECT_EQ(wings.wingInfo.show_bid, kJade) << "the first ones are worn at once";
    EXPECT_EQ(seen(), kJade);
    EXPECT_EQ(RoleController::getInstance().getAnimateByKey(GameConfig::Look::Wing), kJade);
    tap("Btn_ShengXing");
    run();
    tap("Btn_ShengXing");
    run();
    EXPECT_EQ(wings.getWingStarData(kJade)->star, 1);
    EXPECT_EQ(text("Text_BaiFenBi"), "1/2");
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button_huodong"))) << "the last one completes the star";
    tap("Btn_ShengXing");
    run();
    EXPECT_EQ(wings.getWingStarData(kJade)->star, 2);
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button_huodong")));

    hold(kWhiteItem, 1);
    tap("Button_jichu");
    run();
    EXPECT_EQ(text("Text_Name"), "流光白翼");
    // This look needs a career turn, and the fixture began with turn 0, so the server refuses
    // although the item is held.
    wings.c13903(kWhite, 1);
    run();
    EXPECT_EQ(toast(), "转职阶数不足");
    begin(1, 1);
    EXPECT_FALSE(wings.isWingAct(kJade)) << "a new record leaves nothing of the former";
    // The second begin emptied the bag, so the item has to be given again.
    hold(kWhiteItem, 1);
    run();
    wings.useStarUpItem(kWhiteItem);
    run();
    EXPECT_TRUE(wings.isWingAct(kWhite));
    // A refused change must leave the worn look alone, so others still see kWhite.
    wings.c13904(10002);
    run();
    EXPECT_EQ(toast(), "尚未激活该翅膀");
    EXPECT_EQ(seen(), kWhite);
}

TEST_F(Wings, ListTheirLooksByTypeAndHideRareOnes) {
    // Keeps the order of the rows, since ElementsAre compares the order as well as the content.
    const auto bids = [](const std::vector<Value>& rows) {
        std::vector<int> all;
        for (const Value& row : rows) all.push_back(row["bid"].toInt());
        return all;
    };
    EXPECT_THAT(bids(WingConfig::getWingListByType(0)), ElementsAre(10001, 10002, 10003, 10004));
    EXPECT_THAT(bids(WingConfig::getWingListByType(1)), ElementsAre(10100, 10101));
    // The rare look 10102 is listed while its item is held. Further down the item is gone, but the
    // look is active, which is enough to list it.
    hold(21652, 1);
    run();
    EXPECT_THAT(bids(WingConfig::getWingListByType(1)), ElementsAre(10100, 10101, 10102));
    hold(21652, 0);
    push("s13901 { lev: 1 looks { bid: 10102 } looks { bid: 99999 } }");
    EXPECT_THAT(bids(WingConfig::getWingListByType(1)), ElementsAre(10100, 10101, 10102));
    EXPECT_FALSE(wings.isWingAct(99999)) << "the tables lack it";
    EXPECT_EQ(WingConfig::getWingStarPower(kWhite, 0), 18900);
    EXPECT_EQ(WingConfig::getWingBidByResId(20002), 10102);
    EXPECT_EQ(WingConfig::getWingSkillUnLockLev(1), 1);
}

// The list goes from three rows to two and back to three while the page stays open. A row that
// kept the look of an earlier filling would select the wrong one when tapped.
TEST_F(Wings, RareLooksThatComeAndGoLeaveEveryRowItsOwnLook) {
    constexpr int kRare = 10102, kRareItem = 21652;
    hold(kRareItem, 1);
    run(1);
    open(kWings, Tag{2}, kRare);
    EXPECT_EQ(text("Text_Name"), "瑶光仙翼");
    hold(kRareItem, 0);
    run(1);
    wings.c13901();
    run();
    EXPECT_EQ(shown<ListView>("ListView_chibang").items().size(), 2);
    EXPECT_EQ(text("Text_Name"), "翡翠灵翼") << "the chosen one is listed no more";
    hold(kRareItem, 1);
    run(1);
    wings.c13901();
    run();
    // Rows count from 0, so this is the third, which belongs to the rare look again.
    shown<ListView>("ListView_chibang").item(2)->tap();
    run();
    EXPECT_EQ(text("Text_Name"), "瑶光仙翼");
}

TEST_F(Wings, ACareerTurnTellsOfTheLookThatItUnlocks) {
    hold(kWhiteItem, 1);
    // Waits long enough for the red points to be worked out, so that the 0 below is a result and
    // not merely a value not yet set.
    run(6);
    EXPECT_EQ(wings.redPointInfo[WingController::StarUp], 0);
    record().base().set_career_sub(1);
    // Only the role's base is sent, with no new item or wing record, so the turn alone has to
    // bring the red point up to date.
    player().send(record().base());
    run();
    EXPECT_EQ(wings.redPointInfo[WingController::StarUp], 1);
}

TEST_F(Wings, AnActivationWhoseAnswerWasLostIsNotOfferedAgain) {
    hold(kJadeItem, 1);
    open(kWings, Tag{2}, kJade);
    // The server carries out the activation, but its answer does not arrive. The client has to
    // find out by itself that the look is active.
    loseAnswer(*this, [&] { tap("Btn_ShengXing"); });
    EXPECT_TRUE(wings.isWingAct(kJade));
    EXPECT_TRUE(isShown("Button_qiehuan"));
}

TEST_F(Wings, TakeFeathersThatAnActivatedLookOpens) {
    constexpr int kSecond = 21171;
    hold(kSecond, 2);
    run(1);
    AttrMediController& medicines = AttrMediController::getInstance();
    EXPECT_FALSE(medicines.isRedByTypeAndId(AttrMediController::Wing, 2));
    // Wearing down the record does not touch the two kSecond feathers, which begin does not empty.
    // What changes the red point below is therefore the activated look.
    begin(1, 1);
    hold(kWhiteItem, 1);
    run();
    wings.useStarUpItem(kWhiteItem);
    run(1);
    // Takes out the activation's request, so that at(0) below is the one for the star.
    requests<msg::c13903>();
    wings.useStarUpItem(kWhiteItem);
    EXPECT_EQ(requests<msg::c13903>().at(0).type(), 2) << "a star for what is there";
    EXPECT_TRUE(medicines.isRedByTypeAndId(AttrMediController::Wing, 2));
    const int64_t attack = record().all.info().atk_max();
    medicines.c10581(AttrMediController::Wing, 2);
    run();
    // One of the two feathers is used, which adds 15 to the attack, and the client's power must
    // follow the server's.
    EXPECT_EQ(record().itemNum(kSecond), 1);
    EXPECT_EQ(record().all.info().atk_max(), attack + 15);
    EXPECT_EQ(wings.wingInfo.power, record().powerFrom(RoleRecord::Wings));
}

TEST_F(Wings, TellAboutTheirItemsAndRaiseThemFromThere) {
    hold(kJadeItem, 1);
    run(6);
    // This copy keeps its quantity of 1 to the end. When the button is hidden after the
    // activation, the copy cannot be the reason.
    const BagItem item{.id = 1, .bid = kJadeItem, .quantity = 1};
    ItemTips{.bid = kJadeItem, .item = item, .uiId = 311}.show();
    run();
    EXPECT_EQ(text("Text_JiHuo"), "未激活");
    const Value& button = MainUIConfig::getItemTipButton(13).at(1);
    EXPECT_EQ(wings.redPointInfo[WingController::StarUp], 1);
    EXPECT_TRUE(ItemTipsButtons::isShown({.bid = kJadeItem, .item = item}, button));
    ItemTipsButtons::run({.bid = kJadeItem, .item = item}, button);
    run(1);
    EXPECT_TRUE(wings.isWingAct(kJade));
    EXPECT_FALSE(ItemTipsButtons::isShown({.bid = kJadeItem, .item = item}, button));
}

// Uses no Wings fixture, because that one enters at level 60 and writes a record itself. Here the
// role starts one level below, without wings.
TEST(NewWings, ComeWithTheirLevel) {
    Game game;
    game.enter(59);
    const auto lev = [] { return WingController::getInstance().wingInfo.lev; };
    EXPECT_EQ(lev(), 0);
    game.record().setLev(60);
    game.run();
    EXPECT_EQ(lev(), 1);
    EXPECT_EQ(game.record().itemNum(kJadeItem), 1);
    game.record().setLev(61);
    // Coming back a day later (86400 seconds) at level 61 must neither raise the wings nor give
    // the jade item a second time.
    game.comeBack(86400);
    EXPECT_EQ(lev(), 1);
    EXPECT_EQ(game.record().itemNum(kJadeItem), 1);
}
