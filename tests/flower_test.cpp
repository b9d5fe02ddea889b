// Flowers: giving, receiving, kisses, and how they rain.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/MainUI.h"
#include "core/pop/PlayerActions.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/FlowerController.h"
#include "ctrl/social/FriendsController.h"
#include "ctrl/start/SetController.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Particles.h"
#include "flower.pb.h"
#include "practice/RoleRecord.h"
#include "practice/role/Ranks.h"
#include "practice/server/Companion.h"
#include "practice/social/Friends.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// These are ids of UI layers, the ones that open, isOpen and closeRunningUILayer take.
constexpr int kGive = 200, kReceived = 201, kGiven = 202;
// These are item bids. In the tests kOne reads as 1朵鲜花, and kNine as 9朵鲜花 and counts for nine
// points wherever flowers are added up.
constexpr int kOne = 23311, kNine = 23312, kNinetyNine = 23313, kMost = 23314;

struct Flowers : testing::Test, Game {
    // Every test of this fixture starts with the player already in the game at level 60, so a test
    // of a newcomer can't use it.
    Flowers() { enter(60); }

    // The companion asks first and the player's own controller then answers. The run between them
    // lets the request arrive before it is accepted, and the last run lets both sides learn of the
    // friendship.
    void befriend(Companion& other) {
        other.send<msg::c11600>([this](auto& r) { r.add_list()->set_rid(rid); });
        run(1);
        FriendsController::getInstance().c11602(other.rid(), "1", true);
        run(1);
    }
    static OtherPlayer playerOf(Companion& other) { return {.rid = other.rid(), .srv_id = "1", .name = other.player().role().name()}; }
    static bool isOpen(int uiId) { return UIManager::getRunningUILayer(uiId); }
    // Only direct children of the main UI that are Particles count. The expected numbers are
    // effects and not gifts: a single bouquet of nine gives 2.
    static int raining() {  // effects on the screen
        int count = 0;
        for (const auto& child : GetMainUI()->children()) count += dynamic_cast<Particles*>(child.get()) != nullptr;
        return count;
    }
    // This shows a gift without any sender: the server message is made up and pushed. The sender's
    // name follows from the number, so 3 becomes 友3, and `more` is pasted in as further fields of
    // the message. Doubled braces are how fmt writes a single one.
    void come(int bid, int64_t from, const char* more = "") {
        push(fmt::format("s10971 {{ item_bid: {} rid: {} srv_id: '1' name: '友{}' {} }}", bid, from, from, more)), run();
    }
};

}  // namespace

TEST_F(Flowers, BringFriendsCloser) {
    Companion bajie(practice, "八戒", 100);
    befriend(bajie);
    hold(kNine, 2);
    run();
    open(kGive);
    EXPECT_EQ(text("playerName"), "八戒");
    tap("ButtonXianHua");
    EXPECT_THAT(rows("ListView_XianHua", {"Name"}), testing::Contains("9朵鲜花（2）"));
    // Items count from zero, so this is the second kind of bouquet, the nine flowers.
    shown<ListView>("ListView_XianHua").items()[1]->tap();
    EXPECT_FALSE(isShown("PanelMask"));
    EXPECT_EQ(text("Text_QinMiDu"), "9点亲密度");
    // Nothing runs between the two taps, so the second comes before any answer. Of the two
    // bouquets held one must remain, which shows that only one gift went out.
    shown("Button_1").tap(), shown("Button_1").tap();  // too fast
    run(1);
    EXPECT_EQ(record().itemNum(kNine), 1);
    EXPECT_EQ(bajie.heard<msg::s10971>().at(0).name(), "悟空");
    EXPECT_EQ(FriendsController::getInstance().getIntimacy(bajie.rid(), "1"), 9);
    EXPECT_EQ(doneForRank(player(), RankType::SendFlowers), 9);
    EXPECT_EQ(doneForRank(bajie.player(), RankType::GetFlowers), 9);
    EXPECT_EQ(RoleRecord::of(bajie.player()).asset(MoneyCodeMap("charm")), 9);
    EXPECT_FALSE(isOpen(kGive));
    EXPECT_THAT(text("Text_HeYu"), HasSubstr("八戒"));
    EXPECT_EQ(raining(), 2);
    // The button leads back to giving, with the same flowers still chosen and the count brought
    // down to the one that is left.
    tap("Button_1");  // again
    run(0.5);
    EXPECT_EQ(text("flowerName"), "9朵鲜花");
    EXPECT_EQ(text("Num"), "(剩余:1)");
    run(8);
    EXPECT_EQ(raining(), 0);

    bajie.send<msg::c10972>([this](auto& r) { r.set_rid(rid); });
    run();
    EXPECT_THAT(toast(), HasSubstr("八戒收到您的鲜花"));
    bajie.leave();
    run();
    // The friend has left by now, so the gift is refused and the last bouquet stays in the bag.
    tap("Button_1");
    run(0.5);
    EXPECT_EQ(toast(), "对方不在线，无法赠送鲜花");
    EXPECT_EQ(record().itemNum(kNine), 1);
}

TEST_F(Flowers, AreBoughtForStrangers) {
    Companion bajie(practice, "八戒", 100);
    open(kGive);
    tap("Button_1");
    EXPECT_EQ(toast(), "请先选择要赠送的仙友");
    // With none of either kind in the bag, a gift has to be bought, and the two kinds differ in
    // whether that is possible.
    hold(kOne, 0);
    hold(kMost, 0);
    record().addAsset(MoneyCodeMap("gold"), 2000);
    run();
    // The price is checked against what the client knew before, so this has to be read after the
    // run that brings the added gold.
    const int64_t gold = RoleController::getInstance().roleAssetsVo.gold;
    PlayerActions::run(PlayerActions::flower_gift, playerOf(bajie));
    run(0.5);
    tap("Button_1");
    EXPECT_THAT(asked(), HasSubstr("不是您的好友"));
    tap("ButtonYes");
    run();
    EXPECT_EQ(toast(), "道具不足") << "single flowers aren't sold";
    // Two questions follow each other here: the first because the receiver is no friend, the
    // second about the price. Each needs its own ButtonYes before the flowers go.
    open(kGive, playerOf(bajie), kMost);
    tap("Button_1");
    run(0.2);
    tap("ButtonYes");
    run(0.2);
    EXPECT_THAT(asked(), HasSubstr("999元宝"));
    tap("ButtonYes");
    run(1);
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, gold - 999);
    EXPECT_EQ(bajie.heard<msg::s10974>().at(0).to_name(), "八戒");
    EXPECT_EQ(raining(), 2);
    EXPECT_EQ(text("Text_Ming1"), "悟空");
    EXPECT_EQ(text("Text_Ming2"), "八戒");
    EXPECT_EQ(FriendsController::getInstance().getIntimacy(bajie.rid(), "1"), 0);
    // The black list is written straight into the companion's state on the server. The request
    // then goes through the controller without the window and is refused there.
    bajie.player().state<msg::KeptFriends>().add_black()->set_rid(rid);
    FlowerController::getInstance().c10970(bajie.rid(), "1", kMost, true);
    run();
    EXPECT_EQ(toast(), "对方拒绝接收您的鲜花");
}

TEST_F(Flowers, ToAnotherServerAreThankedForFromThere) {
    const msg::SceneRole who = somebody(6203, 60);
    // The friend shares the number of the receiver but lives on this server. If friends were
    // matched by rid alone, the gift to server 2 would raise this one's intimacy, which must stay
    // 0.
    player().state<msg::KeptFriends>().add_friends()->set_rid(who.rid());  // one from here, with the same number
    hold(kNine, 1);
    msg::s10975 given;
    int letters = 0;
    EventManager::onMessage<msg::s10975>(*this, [&](const msg::s10975& d) { given = d; });
    EventManager::onMessage<msg::s11012>(*this, [&](const msg::s11012&) { ++letters; });
    FlowerController::getInstance().c10970(who.rid(), "2", kNine, false);
    run(6);
    EXPECT_EQ(given.srv_id(), "2");
    EXPECT_EQ(letters, 0);
    EXPECT_EQ(Friends::intimacy(player(), who.rid()), 0);
}

TEST_F(Flowers, ThatCameShowOneByOne) {
    // All five arrive before any window is dealt with, so they have to wait and come up in the
    // order of arrival.
    for (int i = 1; i <= 5; ++i) come(kOne, i);
    // The greeting is read before the tap, because the tap puts the window away. The runs around
    // it give the window time to open and the next one time to follow.
    const auto next = [this](const char* button) {
        run(0.5);
        const std::string greeting = text("Text_HeYu");
        tap(button);
        run(0.5);
        return greeting;
    };
    EXPECT_THAT(next("Text_MoMo"), HasSubstr("友1"));
    EXPECT_THAT(next("Button_HuiWen"), HasSubstr("友2"));
    EXPECT_EQ(requests<msg::c10972>().at(0).rid(), 2);
    EXPECT_THAT(next("Button_HuiZeng"), HasSubstr("友3"));
    EXPECT_EQ(text("playerName"), "友3");
    EXPECT_FALSE(isOpen(kReceived));
    push("s10975 { code: 1 item_bid: 23312 rid: 3 srv_id: '1' name: '友3' }");  // given back: the next may come
    run(0.5);
    EXPECT_FALSE(isOpen(kGive));
    UIManager::closeRunningUILayer(kGiven);
    EXPECT_THAT(next("Button_HuiZeng"), HasSubstr("友4"));
    // Closing everything at once must not drop the gifts that still wait: the fifth comes up
    // afterwards.
    UIManager::closeAllRunningUILayer();
    EXPECT_THAT(next("Text_MoMo"), HasSubstr("友5"));
    EXPECT_FALSE(isOpen(kReceived));

    come(kOne, 6, "kf: 1");
    tap("Button_HuiWen");  // nobody kisses strangers of other servers
    EXPECT_TRUE(isOpen(kReceived));
    // The name holds something that looks like markup. It must appear in the greeting letter for
    // letter.
    push("s10971 { item_bid: 23311 rid: 7 srv_id: '9' name: '<b>远客' }");
    run();
    tap("Text_MoMo");
    run(0.5);
    EXPECT_EQ(text("Text_HeYu"), "来自远方的<b>远客赠送给您1朵鲜花，愿情谊长存！");
}

TEST_F(Flowers, RainInTurns) {
    // Three rains are asked for in one go and take turns. After 11 seconds it is the turn of the
    // nameless second one, so no names are shown; two seconds later the third has begun with its
    // own.
    push(
        "s10974 { item_bid: 23313 from_name: '甲' to_name: '乙' } s10974 { item_bid: 23311 } s10974 { item_bid: 23314 from_name: '丙' "
        "to_name: '丁' }");
    run(11);
    EXPECT_EQ(raining(), 2);
    EXPECT_FALSE(isShown("Text_Ming1"));
    run(2);
    EXPECT_EQ(raining(), 2);
    EXPECT_EQ(text("Text_Ming1"), "丙");
    run(12);
    EXPECT_EQ(raining(), 0);
    // While this is true no rain falls, though the window for received flowers still opens. It is
    // global, so it is set back at the end or later tests would see no rain.
    IsOpenFlowerEffect = true;  // the player wants none
    come(kNine, 1);
    EXPECT_EQ(raining(), 0);
    EXPECT_TRUE(isOpen(kReceived));
    IsOpenFlowerEffect = false;
}

TEST_F(Flowers, AreSentByALinkInTheChat) {
    // The parts between the bars are the kind of link, the rid, the server and the name. The
    // player's own rid is refused before any window opens.
    ChatLinks::hrefFunc(fmt::format("13|{}|1|悟空", rid));
    EXPECT_EQ(toast(), "不能给自己赠送鲜花");
    EXPECT_FALSE(isOpen(kGive));
    ChatLinks::hrefFunc("13|77|1|八戒");
    run(0.5);
    EXPECT_EQ(text("playerName"), "八戒");
}

TEST(FlowersForNewcomers, ComeSoonAfterLevelTen) {
    Game game;
    game.practice.isChatQuiet = false;
    game.enter(10);
    game.run(100);
    ASSERT_TRUE(UIManager::getRunningUILayer(kReceived));
    EXPECT_EQ(doneForRank(game.player(), RankType::GetFlowers), 9);
    game.tap("Button_HuiWen");
    game.run(0.5);
    EXPECT_EQ(game.toast(), "您送出了一个香吻");
}
