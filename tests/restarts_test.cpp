// What a restart of the practice server leaves of the contests: who takes part, what was paid, and the rewards.
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MarryConfig.h"
#include "crossserver.pb.h"
#include "daily.pb.h"
#include "dungeon.pb.h"
#include "email.pb.h"
#include "engine/host/Files.h"
#include "factionbattle.pb.h"
#include "icefire.pb.h"
#include "peakedness.pb.h"
#include "marry.pb.h"
#include "practice/RoleRecord.h"
#include "practice/contests/IceFire.h"
#include "practice/contests/WorldServer.h"
#include "practice/events/Activities.h"
#include "practice/events/CrossServer.h"
#include "practice/events/Daily.h"
#include "practice/events/Payments.h"
#include "practice/guild/GuildWar.h"
#include "practice/guild/Guilds.h"
#include "practice/server/Companion.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Fields.h"
#include "rechargeact.pb.h"
#include "tests/Game.h"
#include "threepk.pb.h"
#include "worldserver.pb.h"

using namespace GameConfig;

namespace {

// A practice server of its own, which is started again over the same stored states, and who plays there.
struct Restarts : testing::Test, Game {
    Restarts() { begin(); }
    // Removes the stored states only after the server that uses them has ended. As no server is
    // left, start then begins at the fixed time. The role joins a guild, because several of the
    // contests are fought for one.
    void begin() {  // with nothing stored
        hero.reset();
        server.reset();
        Files::remove(folder + "/server");
        start();
        Guilds::join(*server, *Guilds::all(*server).mutable_guilds(0), seenAs(role()));
    }
    // The time must be read while the old server exists. Both are reset by hand, the hero first as
    // it plays on that server, because a plain assignment would build the new server over the same
    // folder before the old one had ended.
    void start(int64_t later = 0) {  // seconds after it has ended
        const int64_t time = server ? server->time() + later : 1'530'000'000;
        hero.reset();
        server.reset();
        server = std::make_unique<Practice>(Practice::Settings{.store = folder + "/server", .time = time});
        server->isChatQuiet = true;
        hero = std::make_unique<Companion>(*server, "悟净", 360);
        server->step(2);
    }
    Practice::Player& role() { return hero->player(); }
    bool isOn(int map) { return placeOf(role()).map == map; }
    // An activity without an entry for today counts as 0.
    int64_t done(int activity) {  // today
        const auto& list = role().state<msg::KeptDaily>().today().list();
        const auto one = std::ranges::find(list, activity, &msg::DailyProgress::id);
        return one == list.end() ? 0 : one->proc();
    }
    int64_t mails(const char* title) { return std::ranges::count(role().state<msg::KeptMails>().list(), title, &msg::Mail::title); }

    // Members are destroyed in reverse order, so the hero goes before the server that it refers
    // to.
    std::unique_ptr<Practice> server;
    std::unique_ptr<Companion> hero;
};

}  // namespace

TEST_F(Restarts, LeaveWhoFightsOnTheFieldAndRewardThemOnce) {
    using namespace ActivityIconId;
    // In each contest, rewards comes to 1 once the role has been rewarded. The guild war has to
    // bring both its mail and the day's progress, so 1 is subtracted: 1 + 1 - 1 = 1. With one of
    // the two missing it would give 0.
    const struct {
        const char* name;
        int activity, map;
        std::function<void()> enter;
        int fightsAfter, lasts;  // seconds
        std::function<int64_t()> rewards;
    } contests[] = {
        {"the guild war", factionbattlesrv, Fields::kWar, [&] { hero->send<msg::c11753>(); }, 60, 900,
            [&] { return mails("跨服帮战奖励") + done(Daily::War) - 1; }},
        {"the league", factionbattle, Fields::kLeague, [&] { hero->send<msg::c11703>(); }, 60, 480, [&] { return done(Daily::League); }},
        {"the defence", factionprotect, Fields::kDefence, [&] { hero->send<msg::c11720>(); }, 60, 360, [&] { return done(Daily::Defence); }},
        {"the guild's boss", factionCampBoss, Fields::kDen, [&] { hero->send<msg::c11444>(); }, 40, 300,
            [&] { return done(Daily::GuildBoss); }},
        {"the feast", factionDinner, Fields::kCourt, [&] { hero->send<msg::c11460>(); }, 60, 300, [&] { return done(Daily::GuildFeast); }},
        {"the three realms", kRealmsActivity, Fields::kRealms, [&] { hero->send<msg::c12272>(); }, 10, 480,
            [&] { return mails("三界斗法排名奖励"); }},
        {"ice and fire", icefire, IceFire::kBattle, [&] { hero->send<msg::c12250>(); }, 130, 360, [&] { return done(Daily::IceFire); }},
    };
    // Each contest is played four times: begun anew without a restart, interrupted for 5 seconds,
    // and away until it is over, just so or by hours.
    for (const auto& contest : contests)
        for (const int later : {0, 5, contest.lasts, 7200}) {  // 0: testers begin it anew instead
            SCOPED_TRACE(fmt::format("{}, after {} seconds", contest.name, later));
            begin();
            beginActivity(*server, contest.activity, contest.activity == factionbattlesrv ? 91 : 0);
            server->step(1);
            contest.enter();
            server->step(contest.fightsAfter);
            ASSERT_TRUE(isOn(contest.map));
            // The role is slain and without health when the server stops, so the checks below also
            // show that nobody is left dead or in a fighting mode.
            Fields::slain(*server, placeOf(role()).copy, seenAs(role()));
            RoleRecord::of(role()).setHp(0, "牛魔王");
            if (later) start(later);
            else beginActivity(*server, contest.activity);
            // This binds only the restart after 5 seconds, when the contest still runs. The other
            // cases may have sent the role home.
            EXPECT_TRUE(later != 5 || isOn(contest.map));
            // The bool counts as 0 or 1: no reward yet if the contest goes on, and at most one if
            // it ended meanwhile.
            EXPECT_LE(contest.rewards(), later > 5);
            // A contest that is over gets a minute to settle its rewards. One that still runs
            // needs its full length besides, for ice and fire 360 + 60 seconds.
            server->step(later > 5 ? 60 : contest.lasts + 60);
            EXPECT_FALSE(isOn(contest.map));
            EXPECT_FALSE(RoleRecord::of(role()).isDead());
            EXPECT_FALSE(RoleRecord::of(role()).base().mode_ex_type());
            EXPECT_EQ(contest.rewards(), 1);
            // The rewards have been given by now, and one more restart must not repeat them.
            start(5);
            EXPECT_EQ(contest.rewards(), 1);
        }
}

TEST_F(Restarts, LeaveFoesToWhoEntersAgain) {
    const std::pair<int, std::function<void()>> contests[] = {
        {ActivityIconId::factionCampBoss, [&] { hero->send<msg::c11444>(); }}, {kRealmsActivity, [&] { hero->send<msg::c12272>(); }}};
    for (const auto& [activity, enter] : contests) {
        begin();
        beginActivity(*server, activity);
        server->step(1);
        enter();
        server->step(35);
        // The role leaves before the restart, so nobody is on the field when the server comes
        // back, and the foes must still be there on its return.
        Fields::goHome(role());
        start(5);
        enter();
        server->step(5);
        EXPECT_FALSE(Land::of(role()).peopleNear(placeOf(role()).cell, 1000).empty()) << activity;
        // A restart must not pass for a victory. For the three realms this holds anyway, as the
        // guild's boss has no part in it.
        EXPECT_FALSE(done(Daily::GuildBoss)) << "the boss lives";
    }
}

TEST_F(Restarts, CountNoVictoryTwice) {
    // The sum of both counters, so that a victory counts wherever it is kept.
    const auto victories = [this] {
        return server->state<msg::KeptKingPalace>().win_times() + server->state<msg::KeptKingPalace>().ended_times();
    };
    KingPalace::king(*server);
    const int before = victories();
    GuildWar::goTo(*server, 7);
    // One restart would show a victory counted twice, and three also show one that is added anew
    // at each start.
    for (int i = 0; i < 3; ++i) start(5);
    EXPECT_EQ(victories(), before + 1);
}

// What had no result does not count.
TEST_F(Restarts, GiveBackFightsAndRunsThatTheyBreakOff) {
    beginActivity(*server, kPeakActivity);
    hero->send<msg::c12280>();
    server->step(10);
    ASSERT_TRUE(isOn(Fields::kPeak));
    ASSERT_EQ(role().today<msg::KeptPeakDay>().fight_cnt(), 1);
    start(5);
    EXPECT_FALSE(isOn(Fields::kPeak));
    // The fight had been counted on entering, so the count has to go back from 1 to 0.
    EXPECT_EQ(role().today<msg::KeptPeakDay>().fight_cnt(), 0);

    constexpr int kDungeon = 20000;
    const int ticket = DungConfig::getDataByBid(kDungeon)["enterCost"].at(0).toInt();
    RoleRecord::of(role()).addItem(ticket, 1);
    // The runs left and the tickets held, which are the two things that an entry uses up.
    const auto left = [&] { return std::pair(Dungeons::runsOf(role(), kDungeon).left, RoleRecord::of(role()).itemNum(ticket)); };
    const auto before = left();
    Dungeons::enter({&role()}, {}, kDungeon);
    server->step(5);
    ASSERT_TRUE(Dungeons::isFought(role()));
    // Money for the inspiration, which is bought twice below.
    RoleRecord::of(role()).addAsset(2, 1000);
    for (int i = 0; i < 2; ++i) hero->send<msg::c11152>([](auto& r) { r.set_type(1); });
    const int inspired = Dungeons::inspired(role());
    EXPECT_GT(inspired, 0);
    const auto paid = left();
    EXPECT_NE(paid, before);
    start(5);
    // Only the run comes back at once. The ticket does not, and the next entry goes without one
    // instead.
    EXPECT_EQ(left().first, before.first);
    // The first entry after the restart takes the run but no ticket and still has the inspiration.
    // That uses up what was owed, so the second starts with an inspiration of 0.
    for (const int holds : {1, 0}) {
        Dungeons::enter({&role()}, {}, kDungeon);
        EXPECT_TRUE(!holds || left() == paid) << "the second entry is free";
        EXPECT_EQ(Dungeons::inspired(role()), holds * inspired);
        Dungeons::leave(role());
        // Makes up for the ticket that the following entry takes.
        RoleRecord::of(role()).addItem(ticket, 1);
    }
}

TEST_F(Restarts, GiveBackNoMoreRunsThanWerePaid) {
    constexpr int kDungeon = 20000;
    const int ticket = DungConfig::getDataByBid(kDungeon)["enterCost"].at(0).toInt();
    RoleRecord::of(role()).addItem(ticket, 10);
    // Both kinds of money are added up, so it does not matter from which of them a price is taken.
    const auto held = [&] {
        RoleRecord& own = RoleRecord::of(role());
        return std::pair(own.itemNum(ticket), own.asset(2) + own.asset(3));
    };
    // In the first round just one of the two merged runs has been paid, so entering costs a ticket
    // and 6 of the money. In the second round nothing is owed, and the expected change is 0 for
    // both.
    for (const int unpaid : {1, 0}) {  // of two merged ones
        Dungeons::enter({&role()}, {}, kDungeon);
        server->step(5);
        start(5);
        // Asks for one run more in the same entry, which makes it a merged one.
        entryOf(*role().state<msg::s11167>().mutable_list(), DungConfig::getDataByBid(kDungeon)["type"].toInt()).set_ext_cnt(1);
        const auto before = held();
        Dungeons::enter({&role()}, {}, kDungeon);
        ASSERT_TRUE(Dungeons::isFought(role()));
        EXPECT_EQ(held(), std::pair(before.first - unpaid, before.second - 6 * unpaid));
        server->step(5);
        start(5);
    }
}

TEST_F(Restarts, KeepWhatWasPaidWhileTheRoleWasAway) {
    // Both are read before the hero leaves, as the order below needs the rid of a role that is
    // away.
    const int64_t gold = RoleRecord::of(role()).asset(2), rid = hero->rid();
    hero->leave();
    server->step(1);
    // The order is written straight into the server's state, as the role is not there to place it.
    // The body sent next is the encoded form of {"orderId":"7"}.
    server->state<OpenOrders>()["7"] = {.rid = rid, .rmb = 98};
    EXPECT_EQ(server->answer("POST", "/pay", "info=%7B%22orderId%22%3A%227%22%7D").status, 200);
    start(5);
    // 98 bring 980 gold at ten to one. Extras for a first payment may come on top, hence no exact
    // sum.
    EXPECT_GE(RoleRecord::of(role()).asset(2), gold + 980);
}

TEST_F(Restarts, BringWhatActivitiesOweThatWereOverMeanwhile) {
    using namespace ActivityIconId;
    RoleRecord::of(role()).addAsset(2, 10'000);
    for (const int activity : {crossCloudShop, dailycloudShop, groupBuy, smashEgg, flowerRank}) beginActivity(*server, activity);
    server->step(2);
    // The role takes part while the activities run, so that each of them owes it something when
    // the server stops.
    hero->send<msg::c14167>([](auto& r) { r.set_id(5); });
    hero->send<msg::c13697>([](auto& r) { r.set_type(1); });
    hero->send<msg::c14106>([](auto& r) { r.set_agroup_id(3); });
    hero->send<msg::c14141>([](auto& r) { r.add_id_list(1), r.add_id_list(2), r.add_id_list(3); });
    countForFlowerRank(*server, hero->rid(), 1314);
    // The first start comes an hour later and has to deliver what is owed. The second finds the
    // same stored states, and the exact counts of 3 and 1 show that nothing is sent twice.
    for (int i = 0; i < 2; ++i) {
        start(3600);
        EXPECT_TRUE(server->state<msg::KeptCrossCloudShop>().awards_size());
        EXPECT_EQ((*server->state<msg::KeptCloudShops>().mutable_all())[""].last().roles_size(), 3);
        EXPECT_EQ(mails("跨服团购"), 3);
        EXPECT_EQ(mails("砸金蛋"), 1);
        EXPECT_GE(mails("跨服鲜花榜"), 1);
    }
}

TEST_F(Restarts, LetAWeddingGoOnWithoutGivingItsPresentsAgain) {
    // The wedding is written into the state with the hero as one of the pair, and it begins at the
    // server's present time, so the hall can be entered two seconds later.
    msg::KeptWedding& wedding = *server->state<msg::KeptWeddings>().add_list();
    wedding.set_one(hero->rid());
    wedding.set_other(somebody(5).rid());
    wedding.set_begin(server->time());
    // The first item of the wedding's reward serves as the measure for the presents.
    const int present = Reward::list(MarryConfig::getMiscCnfByKey("marry_wedding_award")).at(0).bid;
    const auto presents = [&] { return RoleRecord::of(role()).itemNum(present); };
    server->step(2);
    hero->send<msg::c13032>();
    server->step(2);
    ASSERT_TRUE(isOn(Fields::kWedding));
    start(5);
    EXPECT_TRUE(isOn(Fields::kWedding));
    // Counted after the restart, so that the rise below comes from the part of the wedding that
    // follows it.
    const int64_t before = presents();
    server->step(600);
    const int64_t after = presents();
    EXPECT_GT(after, before);
    // The presents have been given by now. Another restart and ten more minutes must leave their
    // number as it is.
    start(5);
    server->step(600);
    EXPECT_EQ(presents(), after);
}

TEST_F(Restarts, LeaveVisitorsInTheOtherServersCapital) {
    beginActivity(*server, ActivityIconId::plunder);
    server->step(1);
    hero->send<msg::c12271>([](auto& r) { r.set_srv_id("2"); });
    // Five seconds are short enough for the plunder to go on, so the visitor stays in the capital
    // of server 2. The two hours below outlast it, and the role must no longer be found there.
    start(5);
    EXPECT_EQ(WorldServer::serverAt(placeOf(role())), "2");
    start(7200);
    EXPECT_EQ(WorldServer::serverAt(placeOf(role())), "") << "the plunder is over";
}
