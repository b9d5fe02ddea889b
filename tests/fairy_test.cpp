// Guardian fairies, against the practice server.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/figure/Sprite.h"
#include "core/item/ItemTips.h"
#include "core/pop/MainEvents.h"
#include "core/system/GlobalManager.h"
#include "ctrl/growth/FairyController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/world/SceneController.h"
#include "email.pb.h"
#include "fairy.pb.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::UnorderedElementsAre;

namespace {

// Leads a guardian fairy through its life against a practice server: used from the bag, worn for a
// time, prolonged, exchanged, taken off, expired and renewed. A test acts through requests of the
// controllers or through taps, then calls run() so that the answer arrives before it looks. Checks
// are made on both sides, in the client's FairyController and bag and in the server's record().
// Times are seconds of the practice server's clock, which comeBack() moves on by the time spent
// away.
constexpr int kBag = 311, kRenewal = 355, kExpFairy = 22580, kGuard = 22581, kOther = 22582, kBetter = 18, kMapShop = 20, kRenewalTip = 30;
constexpr int64_t kDay = 86400;

struct Fairies : testing::Test, Game {
    FairyController& fairies = FairyController::getInstance();
    RoleBagController& bag = RoleBagController::getInstance();
    Fairies() {
        enter(60);
        // Starts with none of the three in the bag, so that later counts tell only what the test
        // itself brought about.
        for (int bid : {kExpFairy, kGuard, kOther}) hold(bid, 0);
        run();
    }
    // Only for a bid that the bag holds at that moment, as the pointer is followed at once.
    const BagItem& item(int bid) { return *bag.getBagItemByBid(bid); }
    void use(int bid) {
        hold(bid, 1);
        // The bag must have heard of the item first, since the request needs its id.
        run();
        bag.c10510(GameConfig::BagCode::Bag, item(bid).id, 1);
        run();
    }
    int64_t now() const { return practice.time(); }
    // Half a day is added to round to the nearest day. Otherwise the seconds spent in run() would
    // turn 10 days into 9.
    int64_t days() const { return (fairies._curFairyTime - now() + kDay / 2) / kDay; }
    std::vector<std::string> buttons(const BagItem& of) {
        ItemTips{.bid = of.bid, .item = of, .uiId = kBag}.show();
        run(0.5);
        return rows("ListView_Button", {"Text_MuBan"});
    }
};

}  // namespace

TEST_F(Fairies, AccompanyTheRoleUntilTheyAreTakenOff) {
    const msg::s10203 before = record().all.info();
    use(kGuard);
    EXPECT_EQ(fairies._curFairy, 2);
    EXPECT_EQ(days(), 10);
    EXPECT_EQ(record().itemNum(kGuard), 0);
    ASSERT_TRUE(GetRole()->getSprite());
    EXPECT_EQ(record().all.info().def(), before.def() + 50);
    EXPECT_EQ(record().all.info().be_hurt(), before.be_hurt() + 200);
    EXPECT_EQ(record().all.info().power(), before.power() + 600 + 500) << "its score, and its defence";

    use(kGuard);  // another one of the same prolongs its stay
    EXPECT_EQ(days(), 20);

    use(kExpFairy);
    EXPECT_EQ(fairies._curFairy, 1);
    EXPECT_EQ(days(), 30);
    ASSERT_EQ(record().itemNum(kGuard), 1) << "the former one is back";
    // Its 20 days went back into the bag with it. Asking for more than 19 leaves room for the time
    // that has run since.
    EXPECT_GT(item(kGuard).expire_ts, now() + 19 * kDay);

    fairies.c10584();
    run();
    EXPECT_EQ(fairies._curFairy, 0);
    EXPECT_FALSE(GetRole()->getSprite());
    EXPECT_EQ(record().itemNum(kExpFairy), 1);
    EXPECT_EQ(record().all.info().power(), before.power());
    fairies.c10584();
    run();
    EXPECT_EQ(toast(), "尚未佩戴精灵");
}

TEST_F(Fairies, KeepTheirTimeInTheBag) {
    use(kGuard);
    fairies.c10584();
    run();
    comeBack(4 * kDay);
    // Fetched again after coming back, not through the fixture's reference. The name hides now(),
    // hence practice.time() below.
    RoleBagController& now = RoleBagController::getInstance();
    now.c10510(GameConfig::BagCode::Bag, now.getBagItemByBid(kGuard)->id, 1);
    run();
    EXPECT_EQ(FairyController::getInstance()._curFairy, 2);
    // The time runs on in the bag: of 10 days, 4 passed away from the game and 6 are left, give or
    // take a minute.
    EXPECT_NEAR(static_cast<double>(FairyController::getInstance()._curFairyTime - practice.time()), 6. * kDay, 60);
}

TEST_F(Fairies, BringMoreExperienceFromBeasts) {
    const auto gain = [this] {
        const int64_t before = record().asset(1);
        record().addHuntExp(100);
        return record().asset(1) - before;
    };
    const int64_t without = gain();
    use(kExpFairy);
    EXPECT_EQ(gain(), without + 50);
}

TEST_F(Fairies, AreNotTakenOffIntoAFullBag) {
    use(kGuard);
    // Makes the bag just as large as what lies in it, so no place is free for the fairy.
    record().base().set_bag_volume(record().bag().items_size());
    fairies.c10584();
    run();
    EXPECT_EQ(toast(), "背包空间不足，请先整理背包");
    EXPECT_EQ(fairies._curFairy, 2);

    // Taking off is refused for want of room, but the end of its time is not: the fairy goes, and
    // comes by mail instead of into the bag.
    player().state<msg::s10583>().set_expire_ts(now());
    run(2);
    EXPECT_EQ(fairies._curFairy, 0) << "its time is over";
    EXPECT_EQ(record().itemNum(kGuard), 0);
    EXPECT_EQ(player().state<msg::KeptMails>().list().rbegin()->items(0).bid(), kGuard);
}

TEST_F(Fairies, LeaveWhenTheirTimeIsOverAndCanBeRenewed) {
    use(kGuard);
    player().state<msg::s10583>().set_expire_ts(now() + 2);
    run(1);
    EXPECT_EQ(fairies._curFairy, 2);
    run(3);
    EXPECT_EQ(fairies._curFairy, 0);
    EXPECT_FALSE(GetRole()->getSprite());
    ASSERT_TRUE(NewTipsManager::getInstance().isTipsOpen(kRenewalTip));
    bag.c10510(GameConfig::BagCode::Bag, item(kGuard).id, 1);
    run();
    EXPECT_EQ(toast(), "道具已过期");

    // Leaves 287, one less than the 288 a renewal costs, whatever the role had before. The first
    // try fails, and one more makes it just enough, down to 0.
    record().addAsset(2, 288 - record().asset(2) - 1);
    run();
    tap("Button_Yes");
    run(0.5);
    EXPECT_EQ(text("Text_Name"), "守护小白昙");
    EXPECT_THAT(text("Text_ShiJian"), EndsWith("（已到期）"));
    fairies.c10582(item(kGuard).id);
    run();
    EXPECT_EQ(toast(), "元宝不足");
    record().addAsset(2, 1);
    run();
    tap("Button_XuFei");
    run(0.5);
    EXPECT_EQ(toast(), "续费成功");
    EXPECT_EQ(fairies._curFairy, 2);
    EXPECT_EQ(days(), 10);
    EXPECT_EQ(record().itemNum(kGuard), 0);
    EXPECT_EQ(record().asset(2), 0);
    EXPECT_FALSE(isShown("Button_XuFei"));
}

TEST_F(Fairies, ThatLeftWhileThePlayerWasAwayAreOfferedAgain) {
    use(kGuard);
    comeBack(11 * kDay);
    run(3);
    EXPECT_EQ(FairyController::getInstance()._curFairy, 0);
    EXPECT_TRUE(NewTipsManager::getInstance().isTipsOpen(kRenewalTip));
    // The offer hangs on the expired fairy in the bag, so it must close once the server has taken
    // that away.
    loseAnswer(*this, [this] { record().takeItem(kGuard, 1); });
    EXPECT_FALSE(NewTipsManager::getInstance().isTipsOpen(kRenewalTip));
}

TEST_F(Fairies, AreHandledInTheBag) {
    hold(kGuard, 1);
    run();
    open(kBag);
    EXPECT_THAT(buttons(item(kGuard)), ElementsAre("装  备"));
    use(kGuard);
    // The worn fairy has no place in the bag and so no id, which is how the tips are given it
    // here. In the same way c10582 with 0 below renews the worn one, from 10 days to 20.
    const BagItem worn{.bid = kGuard, .expire_ts = fairies._curFairyTime};
    EXPECT_THAT(buttons(worn), UnorderedElementsAre("续  费", "卸  下"));
    EXPECT_THAT(buttons({.id = 7, .bid = kGuard, .quantity = 1, .expire_ts = 5}), UnorderedElementsAre("续  费", "出  售"));
    fairies.c10582(0);
    run();
    EXPECT_EQ(days(), 20);
}

// A newcomer enters a map where a fairy serves, buys it and puts it on, each with one tap.
TEST_F(Fairies, AreOfferedOnTheirMaps) {
    NewTipsManager& tips = NewTipsManager::getInstance();
    SceneController::getInstance().sceneBid = 20101;
    // Sends just the event of a scene change, with the map set by hand above. Inside this test it
    // hides the fixture's enter().
    const auto enter = [] { EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = 1, .lastMode = 1}); };
    enter();
    run(0.5);
    ASSERT_TRUE(tips.isTipsOpen(kMapShop));
    tap("Button_Yes");
    run(0.5);
    EXPECT_TRUE(UIManager::getRunningUILayer(70));
    UIManager::closeAllRunningUILayer();
    ShopController::getInstance().c12541(1003, 1);
    run(1);
    ASSERT_TRUE(tips.isTipsOpen(kBetter, item(kGuard).id));
    tap("Button_Yes");
    run(1);
    EXPECT_EQ(fairies._curFairy, 2);
    // With a fairy worn, the same map offers nothing more.
    enter();
    EXPECT_FALSE(tips.isTipsOpen(kMapShop) || tips.isTipsOpen(19));
}
