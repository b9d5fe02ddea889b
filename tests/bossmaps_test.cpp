// The bosses of the practice server, through the client: the ways to them, their deaths and returns, and what a day allows.
#include "core/config/BossConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/scene/Pathfinding.h"
#include "core/system/GetConfig.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/DungController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/world/Bosses.h"
#include "tests/Game.h"

namespace {

// Runs a client and a practice server together in one test: requests go out through the
// controllers, time passes with run, and the result is read on both sides, from the client's boss
// list, map and toasts and from the server's record and Land. A request has no visible effect
// until run has let the answer come back, so the helpers end with a wait. Tests often write server
// state directly, such as anger, gold or a revived boss, to reach a situation without playing up
// to it.
constexpr int kPanther = 39101, kBull = 39202, kHome = 40100, kHell = 40600, kRelic = 40700, kRidge = 42900;
constexpr int kCard = 22710, kTicket = 30131, kGold = 2;
// Added to the practice clock, this has to carry a test into the next day, so it depends on the
// hour at which the practice server starts.
constexpr double kToMidnight = 8 * 3600;

struct BossMaps : testing::Test, Game {
    static BossController& bosses() { return BossController::getInstance(); }
    static int map() { return SceneController::getInstance().sceneBid; }
    // Entry may be refused, and nothing here reports that; callers compare map() afterwards. The
    // four seconds cover the answer and the change of scene.
    void go(int mapBid, int monBid = 0) {
        bosses().c10904(BossController::Enter, mapBid, monBid);
        run(4);
    }
    // Looks within 12 cells of the boss's configured place, on the land where the player is now.
    // Null therefore also comes back when the player stands on another map.
    Land::Beast* find(int monBid) {
        for (Land::Beast* beast : Land::of(player()).beastsNear(BossConfig::getCell(monBid), 12))
            if (beast->look.bid() == monBid) return beast;
        return nullptr;
    }
    // The ASSERT ends only this helper when the boss is missing; the calling test goes on. The
    // blow equals the boss's remaining hp, and the wait lets the news reach the client.
    void slay(int monBid) {
        Land::Beast* boss = find(monBid);
        ASSERT_TRUE(boss) << monBid;
        Land::of(player()).hurt(*boss, boss->look.hp(), &player());
        run(1.5);
    }
};

}  // namespace

TEST_F(BossMaps, ABossIsSoughtSlainAndReturns) {
    enter(90);
    Bosses::bringBack(practice, kPanther);
    run(0.5);
    const int home = map();
    const Cell from = placeOf(player()).cell;
    bosses().goToBoss(kPanther);
    // goToBoss just starts the journey. The loop waits in steps of one second and gives up after
    // 180, so a role that gets stuck fails the assertion below instead of hanging the test.
    const double begin = practice.now();
    while (bosses()._bossList.get(kPanther).isAlive && practice.now() < begin + 180) run(1);
    // Kept as a reference for the rest of the test: the later checks of isAlive and secondsLeft
    // see new values only because the list updates this entry in place.
    const BossState& state = bosses()._bossList.get(kPanther);
    ASSERT_FALSE(state.isAlive) << "the role has gone there and fought by itself";
    EXPECT_EQ(map(), kHome);
    EXPECT_EQ(state.kill.at(0).name, record().base().name());
    EXPECT_GE(state.secondsLeft(), 295);
    EXPECT_LE(state.secondsLeft(), 600);
    EXPECT_EQ(bosses()._dropBroadcastList.list().at(0).roleName, record().base().name());
    EXPECT_FALSE(find(kPanther));

    record().addItem(kCard, 1);
    // Counted after the card was added, so the comparison also holds for a role that owned some
    // before.
    const int64_t cards = record().itemNum(kCard);
    bosses().c10921(kCard, kPanther);
    run(1);
    EXPECT_TRUE(state.isAlive && find(kPanther)) << "the card has brought it back";
    EXPECT_EQ(record().itemNum(kCard), cards - 1);
    slay(kPanther);
    // The role has just shown that it fights by itself; left running, it could slay the returning
    // boss before the check sees it.
    HangUpController::getInstance().stopHangUp("");
    run(static_cast<double>(state.secondsLeft()) + 2);
    EXPECT_TRUE(state.isAlive && find(kPanther)) << "in its own time";

    bosses().c10904(BossController::Leave);
    run(4);
    EXPECT_EQ(map(), home);
    EXPECT_LT(MapPoint::getDistance(placeOf(player()).cell, from), 5);
}

TEST_F(BossMaps, WhoFellWhileTheConnectionWasLostIsKnown) {
    enter(90);
    Bosses::bringBack(practice, kPanther);
    run(1);
    practice.cut();
    // The fall comes after the cut, so no news of it can reach the client. It has to learn of the
    // death from what it receives after reconnecting, for which the ten seconds leave time.
    Bosses::fall(practice, kPanther, somebody(3));
    run(10);
    EXPECT_FALSE(bosses()._bossList.get(kPanther).isAlive);
}

TEST_F(BossMaps, NobodyIsLedOnToABossThatCostsAKill) {
    constexpr int kTiger = 39000, kDemon = 40001;  // both in the fields around the city
    enter(100);
    Land::enter(player(), 10402);
    run(4);
    for (const int boss : {kTiger, kDemon}) Bosses::bringBack(practice, boss);
    run(1);
    bosses().goToBoss(kTiger);
    // At most 100 rounds of two seconds, so 200 seconds for the way and the fight.
    for (int i = 0; i < 100 && bosses()._bossList.get(kTiger).isAlive; ++i) run(2);
    ASSERT_FALSE(bosses()._bossList.get(kTiger).isAlive);
    // Hang-up is deliberately not stopped here. A minute is time for the role to walk on to the
    // second boss, which would raise the count of kills from 1 to 2.
    run(60);
    EXPECT_TRUE(bosses()._bossList.get(kDemon).isAlive);
    EXPECT_EQ(bosses()._tired, 1);
}

TEST_F(BossMaps, WhoLeavesOnTheWayDoesNotWalkBack) {
    constexpr int kNeutral = 20101;
    enter(110);
    Land::enter(player(), kNeutral);
    run(4);
    // The walk must still be under way when the role leaves. If the path outlived the change of
    // map, it could lead the role back.
    Pathfinding::getInstance().start({.x = 110, .y = 100});
    bosses().c10904(BossController::Leave);
    run(4);
    EXPECT_NE(map(), kNeutral);
    EXPECT_FALSE(Pathfinding::getInstance().isFinding());
}

TEST_F(BossMaps, TheWaysInCostWhatTheTablesSay) {
    enter(460);
    // Takes away whatever gold the role has, so that the rows start from known sums.
    record().addAsset(kGold, -record().asset(kGold));
    // An empty refusal means that the entry succeeds. The rows depend on their order, since
    // entries into kRelic add up: the first takes one ticket (3 become 2), the second needs two
    // and pays for the missing one with 20 gold (30 become 10), and the third is refused whatever
    // the role holds. The refused try without tickets does not count.
    const struct {
        int map, vip, gold, tickets;
        std::string refusal;
        int goldLeft, ticketsLeft;
    } cases[] = {
        {40200, 0, 100, 0, "VIP1及以上才能进入", 100, 0},
        {40200, 1, 10, 0, "元宝不足", 10, 0},
        {40200, 1, 100, 0, "", 80, 0},
        {40200, 4, 0, 0, "", 0, 0},
        {10402, 4, 0, 0, "请自行前往该地图", 0, 0},
        {kRidge, 0, 0, 0, "", 0, 0},
        {kRelic, 0, 0, 0, "门票和元宝不足", 0, 0},
        {kRelic, 0, 0, 3, "", 0, 2},
        {kRelic, 0, 30, 1, "", 10, 0},  // the second entry costs two
        {kRelic, 0, 100, 9, "今日挑战次数已用完", 100, 9},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.map << " VIP " << c.vip << " gold " << c.gold);
        record().base().set_vip_lv(c.vip);
        // Adding the difference sets the gold to exactly c.gold, whatever the row before has left.
        record().addAsset(kGold, c.gold - record().asset(kGold));
        hold(kTicket, c.tickets);
        go(c.map);
        EXPECT_EQ(map() == c.map, c.refusal.empty());
        // The toast is compared only for refusals, because an older one may still be there after a
        // successful entry.
        EXPECT_TRUE(c.refusal.empty() || toast() == c.refusal) << toast();
        EXPECT_EQ(record().asset(kGold), c.goldLeft);
        EXPECT_EQ(record().itemNum(kTicket), c.ticketsLeft);
        // The comma keeps both calls under the if. The role has to be outside again before the
        // next row, or its map would already match.
        if (map() == c.map) bosses().c10904(BossController::Leave), run(4);
    }
    EXPECT_EQ(bosses().enterTimes, 0);
    // Asks for the map by the scene's own request instead of the boss controller's, which must not
    // get around the conditions of entry.
    SceneController::getInstance().c10329({40, 40}, kHell, true);
    run(3);
    EXPECT_NE(map(), kHell) << "nobody flies past the gate";
}

TEST_F(BossMaps, AngerEndsTheStayInTheUnderworld) {
    enter(300);
    const int home = map();
    go(kHell);
    ASSERT_EQ(map(), kHell);
    EXPECT_EQ(bosses()._mapCountList[kHell], 1);
    Bosses::bringBack(practice, kBull);
    run(1);
    slay(kBull);
    // Dies by the server's hand, with the boss's name as the killer. One second later the role is
    // still dead, after six more it has revived.
    record().setHp(0, "牛头阿傍");
    run(1);
    EXPECT_TRUE(record().isDead());
    run(6);
    EXPECT_FALSE(record().isDead()) << "by itself, where one revives";
    EXPECT_LT(MapPoint::getDistance(placeOf(player()).cell, Land::of(player()).reliveCell()), 5);
    // A reference into the server's state, used both to read the anger and to set it. It is still
    // read after two later entries, where it shows the reset to 0.
    auto& stay = player().state<msg::KeptHunt>();
    EXPECT_EQ(stay.anger(), 10);
    // A kill gave 10; a little over a minute of staying adds 1.
    run(61);
    EXPECT_EQ(stay.anger(), 11);
    // From 99 a kill worth 10 would lead to 109, so the 100 below shows the cap. Reaching it does
    // not throw the role out at once: it is still there after the kill and gone within the next 25
    // seconds.
    stay.set_anger(99);
    Bosses::bringBack(practice, kBull);
    run(1);
    slay(kBull);
    EXPECT_EQ(stay.anger(), 100);
    EXPECT_EQ(map(), kHell);
    run(25);
    EXPECT_EQ(map(), home);
    go(kHell);
    practice.cut();
    run(10);
    EXPECT_EQ(map(), home) << "who goes offline there is out";
    go(kHell);
    EXPECT_EQ(stay.anger(), 0);
    // Three entries were made: the first, the one ended by the lost connection, and the last.
    EXPECT_EQ(bosses()._mapCountList[kHell], 3);
}

TEST_F(BossMaps, TheWayFromTheUnderworldBeginsWithAQuestionThatHasTime) {
    constexpr int kDemon = 40001;
    enter(300);
    record().addItem(33100, 1);
    Bosses::bringBack(practice, kDemon);
    go(kHell);
    UIManager::loadUILayer(316, kDemon);
    run(0.5);
    tap("Button_qianwang");
    // Ten seconds without an answer must neither move the role nor take the question away, since
    // the button is tapped only afterwards.
    run(10);
    EXPECT_FALSE(UIManager::getRunningUILayer(316));
    EXPECT_EQ(map(), kHell);
    tap("ButtonYes");
    for (int i = 0; i < 60 && bosses()._bossList.get(kDemon).isAlive; ++i) run(2);
    EXPECT_EQ(map(), BossConfig::getBoss(kDemon)["mapBid"].toInt());
    EXPECT_FALSE(bosses()._bossList.get(kDemon).isAlive) << "the role has gone on into the fight";
}

TEST_F(BossMaps, KillsAreCountedUntilMidnight) {
    enter(460);
    go(kRidge);
    const Value& list = BossConfig::getRidge()["boss"];
    const int most = BossConfig::getMisc()["ancientMaxTired"].toInt();
    for (int i = 0; i < most; ++i) {
        // The index wraps around, as there may be more kills allowed than bosses in the list. This
        // is why each boss is brought back before it is slain.
        const int boss = list.at(static_cast<size_t>(i) % list.size()).toInt();
        Bosses::bringBack(practice, boss);
        run(1);
        slay(boss);
    }
    EXPECT_EQ(bosses()._ridgeTired, most);
    const int next = list.at(1).toInt();
    Bosses::bringBack(practice, next);
    run(1);
    // The same blow that felled the others must now leave the boss standing, because the server
    // refuses the damage once the count is used up.
    slay(next);
    EXPECT_TRUE(find(next)) << "strength is used up";
    EXPECT_FALSE(bosses().isCanAttackBoss(next));

    // The iterator is read again after the crystal is taken, so the client has to change the entry
    // in place rather than rebuild the list.
    const auto crystal = bosses()._ridgeList.find({1, 20611});
    ASSERT_NE(crystal, bosses()._ridgeList.end());
    const int standing = crystal->second.num();
    // Copies the first element of the map with this bid. The result is dereferenced without a
    // check, so the map must contain one.
    const MapPlace at = *std::ranges::find(Land::of(player()).map().elems, 20611, &MapPlace::bid);
    Land::of(player()).take(at, 60);
    run(1.5);
    EXPECT_EQ(crystal->second.num(), standing - 1);
    EXPECT_GT(crystal->second.next_flush(), practice.time());

    // Reconnecting on the same day keeps the count; reconnecting after midnight clears it. The
    // clock is moved while the connection is cut, so the new day has to be learned on return.
    for (const double away : {0.0, kToMidnight}) {
        practice.cut();
        practice.step(away);
        run(10);
        EXPECT_EQ(bosses()._ridgeTired, away ? 0 : most);
        EXPECT_EQ(bosses().isCanAttackBoss(next), away > 0);
    }
}

TEST_F(BossMaps, TheFirstPieceOfAWeekCanBeSold) {
    constexpr int kFloor = 40300, kBoss = 39122;
    enter(150);
    const Cell cell = BossConfig::getCell(kBoss);
    // Returns how many tradable, unbound items one kill drops. The role is put at the boss's own
    // cell so that find succeeds, older drops are cleared so that they don't count, and the blow
    // is dealt without slay, whose wait would give the drops time to be picked up.
    const auto free = [&] {
        Land::enter(player(), kFloor, &cell);
        Bosses::bringBack(practice, kBoss);
        run(2);
        Land::Beast& boss = *find(kBoss);
        Land::of(player()).drops().clear();
        Land::of(player()).hurt(boss, boss.look.hp(), &player());
        int count = 0;
        for (const Land::Drop& drop : Land::of(player()).drops())
            for (const msg::DropItem& item : drop.group.item()) count += ItemConfig::isCanTrade(item.bid()) && !item.bind();
        return count;
    };
    EXPECT_EQ(free(), 1);
    EXPECT_EQ(free(), 0);
    // A full week, 604800 seconds, makes the next kill count as a first one again.
    comeBack(7 * 86400);
    EXPECT_EQ(free(), 1);
}

TEST_F(BossMaps, PrivateBossesTakeTickets) {
    constexpr int kDungeon = 24000, kSpider = 39501, kToken = 30130;
    enter(100);
    hold(kToken, 0);
    record().base().set_vip_lv(0);
    // True when the role stands in a copy of its own, which is how an accepted entry shows.
    const auto fight = [this] {
        DungController::getInstance().c11100(kDungeon, kSpider);
        run(4);
        return placeOf(player()).copy > 0;
    };
    // Both the VIP level and the tickets are missing here; the toast below shows that the VIP
    // level is checked first.
    EXPECT_FALSE(fight());
    EXPECT_EQ(toast(), "VIP1及以上才能挑战");
    record().base().set_vip_lv(1);
    record().addItem(kToken, 3);
    EXPECT_TRUE(fight());
    EXPECT_EQ(record().itemNum(kToken), 2);
    const int sure = GetConfig("boss")["privateBoss"][kSpider]["musrDrop"].at(0).toInt();
    // Counted after the entry but before the wait, so the sure drop has to come from this fight.
    const int64_t held = record().itemNum(sure);
    for (int i = 0; i < 60 && DungController::getInstance()._isInDung; ++i) run(2);
    EXPECT_EQ(record().itemNum(sure), held + 1) << "the role has slain it by itself";
}
