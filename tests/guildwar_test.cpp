// The war of the guilds between servers, from its pairings to the king palace, which its winner holds.
#include "core/config/GameConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Role.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/skill/BuffController.h"
#include "core/system/GlobalManager.h"
#include "ctrl/guild/FactionBattleController.h"
#include "ctrl/guild/FactionBattleSrvController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/guild/KingPalaceController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/world/SceneController.h"
#include "email.pb.h"
#include "factionbattle.pb.h"
#include "gui/gm/GmCommands.h"
#include "guildwar.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/guild/GuildWar.h"
#include "practice/guild/Guilds.h"
#include "practice/server/Companion.h"
#include "practice/world/Fields.h"
#include "role.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

constexpr int kCrystal = 92222;  // near the red side's camp
// The numbers go into the console command as they are, from Drawn as 1 to Over2 as 7, so the order
// must stay that of the war. Each of the two battles has its own ready, fight and over.
enum Phase { Drawn = 1, Ready1, Fight1, Over1, Ready2, Fight2, Over2 };

// The role always joins the first guild, whatever it had before. The tests change what the
// practice server keeps and then read the controllers and windows of the client, so time has to
// run between the two for the messages to arrive.
struct GuildWars : testing::Test, Game {
    GuildWars() {
        enter(220);
        msg::KeptGuild& guild = *Guilds::all(practice).mutable_guilds(0);
        Guilds::join(practice, guild, seenAs(player()));
        run(1);
    }
    // The own guild gets a new leader.
    void lead() {
        msg::KeptGuild& guild = *Guilds::of(player());
        // Everybody else gets position 6, so the guild has exactly one leader. The position is
        // kept twice, in the guild's list and in the role's base, and the base must also be sent,
        // or the client would go on with the old one.
        for (auto& one : *guild.mutable_members()) one.set_position(one.rid() == player().role().rid() ? 1 : 6);
        record().base().set_guild_position(1);
        player().send(record().base());
        run(0.5);
    }
    void goTo(Phase phase) {  // as a tester does in the console
        // goTo(Ready1) sends "-kfbz 2".
        c11016(fmt::format("-kfbz {}", int{phase}));
        run(1.5);
    }
    void openTab(int tab) {
        // With all other windows closed, what a test finds by name belongs to this page and not to
        // one it had opened before.
        UIManager::closeAllRunningUILayer();
        open(346, Tag{4, tab});
    }
    // Goes only as far as Ready1: the role stands in its camp afterwards, and the fight itself
    // needs goTo(Fight1).
    void fightOn() {
        goTo(Ready1);
        openTab(5);
        tap("Button_JiaRuZhanChang");
        run(3);
    }
    static FactionBattleSrvController& war() { return FactionBattleSrvController::getInstance(); }
    static int map() { return SceneController::getInstance().sceneBid; }
    // 1 or 2 during a battle. The labels of a side end in this number, and 3 - side() gives the
    // other side.
    static int side() { return RoleController::getInstance().roleBaseVo.mode_ex_id; }
    // Looks among the entities the client knows, so it is null unless the crystal has been shown
    // to it; the tests check that first.
    static Elem* crystal() { return EntityManager::getInstance().getElemByBid(kCrystal); }
};

}  // namespace

TEST_F(GuildWars, AreFoughtFromTheirPageToTheRecord) {
    const int home = map();
    EXPECT_FALSE(war().isSrvBattle);
    goTo(Drawn);
    EXPECT_TRUE(war().isSrvBattle && war().attend);
    EXPECT_TRUE(NewTipsManager::getInstance().isTipsOpen(28));
    NewTipsManager::getInstance().removeTips(28);
    // After the connection is back the client learns of the war anew, which must not bring back an
    // invitation the player has closed.
    practice.cut();
    run(5);
    EXPECT_FALSE(NewTipsManager::getInstance().isTipsOpen(28)) << "who has closed it is not asked again";
    openTab(5);
    Node& best = shown("Image_shenji");
    EXPECT_EQ(best.find<Label>("Text_1")->text(), Guilds::of(player())->info().name());
    // "虚位以待" stands in a place without a guild, so here the fourth place must be taken too.
    EXPECT_NE(best.find<Label>("Text_4")->text(), "虚位以待");
    tap("Button_JiaRuZhanChang");  // too early
    run(0.5);
    EXPECT_EQ(toast(), "战场尚未开放");
    fightOn();
    ASSERT_EQ(map(), Fields::kWar);
    EXPECT_TRUE(isShown("Text_Word"));  // the pictures that explain it
    EXPECT_FALSE(NewTipsManager::getInstance().isTipsOpen(28));  // it has followed the invitation
    UIManager::closeAllRunningUILayer();
    run(0.5);
    EXPECT_EQ(text(fmt::format("Text_zhenying{}", side())), "我方资源：");
    EXPECT_TRUE(isShown("Btn_BangZhanDiTu"));

    // The target {0, 0} lies outside the camp, so before the fight the limit answers with a cell
    // near the role, at most 12 away in each direction. Once the camp is open it answers Cell().
    const Cell camp = GetRole()->getGridPos(), held = CampSrvService::get()->moveLimit({0, 0});
    EXPECT_LE(std::max(std::abs(held.x - camp.x), std::abs(held.y - camp.y)), 12);
    // Status 2 is Ready1, with its end two seconds ahead. No message of the fight follows within
    // the three seconds, so the client has to open the camp by its own clock.
    push(fmt::format("s11753 {{ status: 2 ready_time: {} }}", GM::getCurServerTime() + 2));
    run(3);
    EXPECT_EQ(CampSrvService::get()->moveLimit({0, 0}), Cell()) << "it opens on time";
    goTo(Fight1);
    EXPECT_EQ(CampSrvService::get()->moveLimit({0, 0}), Cell());

    // The role is put near the crystal instead of walking there. It enters with the copy it
    // already has, and so stays in the same battle.
    placeOf(player()).cell = {82, 148};
    Land::enter(player(), Fields::kWar, &placeOf(player()).cell, placeOf(player()).copy);
    run(2);
    ASSERT_TRUE(crystal());
    GetRole()->moveToElement(crystal());
    run(5);
    // 8511 is the look of a crystal nobody holds; side 1 makes it 8512 and side 2 makes it 8513.
    EXPECT_EQ(crystal()->getInfo()->res_id, 8511 + side());
    EXPECT_TRUE(CampSrvService::get()->isOwnElem(*crystal()));
    EXPECT_FALSE(Fields::mayTake(player(), kCrystal));
    run(5);
    // A crystal that is held brings resources as time passes, so after five more seconds the own
    // side has left 0.
    EXPECT_NE(text(fmt::format("Text_dianshu{}", side())), "0/2000");

    goTo(Over1);
    run(6);  // the banner closes by itself
    // Position 0 means that the text begins with "（1", the first digit of the countdown, so the
    // check does not hang on the exact second.
    EXPECT_EQ(text("Text_tuichushijian").find("（1"), 0U);
    EXPECT_EQ(shown("Image_Diban2").find<Label>("Text_name")->text(), player().role().name());
    EXPECT_EQ(shown("Image_Diban2").find<Label>("Text_point")->text(), "1");
    EXPECT_EQ(text("Text_reward"), "600");
    tap("Button_tuichu");
    run(3);
    EXPECT_EQ(map(), home);
    // The mark of the battle must go from the role's base too, not only the map.
    EXPECT_FALSE(record().base().mode_ex_type());
}

TEST_F(GuildWars, WinnersHoldThePalaceAndTheirLeaderGivesTheRewards) {
    lead();
    goTo(Ready1);
    war().c11753();
    run(3);
    ASSERT_EQ(map(), Fields::kWar);
    goTo(Fight1);
    // The five crystals are taken directly on the server, without walking to them, which gives the
    // own side all of them and with them the battle.
    for (const int thing : {92220, 92221, 92222, 92223, 92224}) Fields::taken(player(), thing);
    goTo(Over1);
    run(2);
    goTo(Ready2);
    // The role has not left the first field, so the request has to take it from one battle to the
    // next.
    war().c11753();  // straight from the first battle into the second
    run(3);
    ASSERT_TRUE(crystal());
    EXPECT_EQ(crystal()->getInfo()->res_id, 8511);  // which begins with new crystals
    goTo(Fight2);
    for (const int thing : {92220, 92221, 92222, 92223, 92224}) Fields::taken(player(), thing);
    run(5);
    msg::KeptFighter& gone = *practice.state<msg::KeptWar>().mutable_all(0)->add_fighters();  // a role that was removed
    // No role stands behind this rid, yet it is among the fighters when the war ends and the
    // rewards are reckoned. The rest of the test shows that such an entry does no harm.
    gone.set_rid(4711), gone.set_side(1);
    goTo(Over2);
    EXPECT_EQ(KingPalace::king(practice).gid(), record().base().gid());
    EXPECT_EQ(GuildWar::leaders(practice, true).at(0).rid(), player().role().rid());
    run(40);  // all are home again
    EXPECT_TRUE(isShown("Text_ShuoMing"));  // the news
    tap("Button_QianWang");
    run(0.5);
    EXPECT_EQ(text("Text_MingZi"), player().role().name());
    EXPECT_TRUE(isShown("Text_srvtips"));
    EXPECT_FALSE(isShown("Text_Button1"));

    openTab(6);
    run(0.5);
    EXPECT_TRUE(FactionController::getInstance().redPoint(FactionController::WarRewards));
    tap("Button_fenpei");
    run(0.5);
    const auto members = rows("ListView", {"Text_ZhiWei"});
    EXPECT_EQ(members.size(), static_cast<size_t>(Guilds::of(player())->members_size()));
    EXPECT_EQ(members.at(0), "帮主");
    // Counts what the server keeps for the role, whether or not the client has fetched its mail.
    const auto mails = [this] { return player().state<msg::KeptMails>().list_size(); };
    const int before = mails();
    // The first row is the leader, as checked above, so the leader rewards itself and the mail
    // lands in the list that is counted.
    shown<ListView>("ListView").items()[0]->find("Button_yaoqing")->tap();
    run(0.5);
    EXPECT_EQ(toast(), "奖励分配成功");
    EXPECT_EQ(mails(), before + 1);
    EXPECT_FALSE(FactionController::getInstance().redPoint(FactionController::WarRewards));
    EXPECT_FALSE(shown<Button>("Button_fenpei").isTouchable());
    // The button is locked by now, so the request is sent directly to see that the server refuses
    // as well.
    war().c11758(1, player().role().rid(), player().role().srv_id());  // a second time gives nothing
    run(0.5);
    EXPECT_EQ(mails(), before + 1);
}

TEST_F(GuildWars, TakeTheLeaguesPlace) {
    openTab(5);
    EXPECT_FALSE(isShown("Image_shenji"));  // there is no such tab
    // Which of the three is shown depends on how the league stands, so one of them is enough.
    EXPECT_TRUE(isShown("Image_ZiGe_DiBan") || isShown("Button_JinRu") || isShown("ListView"));
    // The war opens by itself 15 minutes after the start; this runs what is left until second 902,
    // without the console.
    run(std::max(15 * 60 + 2 - practice.now(), 0.0));  // by the schedule
    EXPECT_TRUE(war().isSrvBattle);
    openTab(5);
    EXPECT_EQ(text("Text_Name_1"), Guilds::of(player())->info().name());  // before the pairings are drawn
    EXPECT_NE(text("Text_Name_16"), "");
    EXPECT_FALSE(shown<Button>("Button_JiaRuZhanChang").isTouchable());
    open(490);
    EXPECT_NE(rows("ListView_1", {"TextBangZhuName"}).at(0).find("联赛"), std::string::npos);
}

TEST_F(GuildWars, TableClearsPlacesThatNobodyHasAnyMore) {
    // These pushes switch the war on for the client alone, so the table shows just what the test
    // sends.
    push("s11750 { can_kf: 1 } s11751 { status: 1 }");
    openTab(5);
    // Each pair fills two places in a row. The first pair has one guild, so its second place shows
    // "虚位以待", and the next pair still begins at the third place.
    push("s11752 { status: 2 shen_battles { guilds { gname: '甲' } } shen_battles { guilds { gname: '乙' } guilds { gname: '丙' } } }");
    const auto places = [this] {
        std::string all;
        for (const char* place : {"Text_1", "Text_2", "Text_3", "Text_4"}) all += shown("Image_shenji").find<Label>(place)->text() + " ";
        return all;
    };
    EXPECT_EQ(places(), "甲 虚位以待 乙 丙 ");
    // A message without pairs leaves the table as it was.
    push("s11752 { status: 0 guilds { seq: 1 gname: '丁' } }");
    EXPECT_EQ(places(), "甲 虚位以待 乙 丙 ");
    // Now there is one pair where there were two: places three and four must lose 乙 and 丙 and not
    // keep them from the message before.
    push("s11752 { status: 4 shen_battles { guilds { gname: '丙' } guilds { gname: '甲' } } }");
    EXPECT_EQ(places(), "丙 甲 虚位以待 虚位以待 ");
}

TEST_F(GuildWars, ResultShowsItsRankingWithoutTheSides) {
    open(561, [] {
        msg::s11756 result;
        // The ranks come in disorder, and the rows must follow seq: 1, 3, 5 with contributions of
        // 100, 300 and 500.
        for (const int seq : {5, 1, 3}) {
            auto* row = result.add_ranks();
            row->set_seq(seq);
            row->set_role_name("道友");
            row->set_contrib(100 * seq);
        }
        return result;
    }());
    EXPECT_EQ(rows("ListView_1", {"Text_name", "Text_reward"}), (std::vector<std::string>{"道友 100", "道友 300", "道友 500"}));
    EXPECT_FALSE(isShown("Image_Diban2"));
    run(16);
    EXPECT_FALSE(isShown("ListView_1"));
    // A result that closes by itself after its time must not send c11754.
    EXPECT_TRUE(requests<msg::c11754>().empty());
}

TEST_F(GuildWars, PalaceTellsWhatItsStreakBrings) {
    lead();
    KingPalace::won(practice, GuildWar::known(*Guilds::of(player())));
    run(0.5);
    open(417);
    EXPECT_EQ(text("TextLianSheng"), fmt::format("{}连胜", practice.state<msg::KeptKingPalace>().win_times()));
    tap("Button_LingQu");  // a lazy week
    run(0.5);
    EXPECT_EQ(toast(), "本周帮贡达到200方可领取俸禄");
    // Exactly 200 is enough: the limit is reached, not passed.
    Guilds::earn(player(), 200);
    run(1.5);
    EXPECT_TRUE(KingPalaceController::getInstance()._redPoint[KingPalaceController::SalaryDue]);
    const int64_t gold = record().asset(3);
    tap("Button_LingQu");
    run(0.5);
    EXPECT_EQ(record().asset(3), gold + 200);
    EXPECT_FALSE(shown<Button>("Button_LingQu").isTouchable());
    shown("Panel_You").find("Button1")->tap();
    run(0.5);
    // Changes the position in the role's base only, not in the guild's list as lead() does.
    const auto become = [this](int position) {
        record().base().set_guild_position(position);
        player().send(record().base());
        run(0.5);
    };
    become(6);
    EXPECT_FALSE(shown<Button>("Button_FenPei").isTouchable());
    // The button is already locked for position 6, so the request goes out directly to show that
    // the server checks the position too.
    KingPalaceController::getInstance().c13803(player().role().rid(), "1");
    run(0.5);
    EXPECT_EQ(toast(), "只有王者帮派的帮主可以分配奖励");
    become(1);
    tap("Button_FenPei");
    run(0.5);
    shown<ListView>("ListView").items()[0]->find("Button_yaoqing")->tap();
    run(0.5);
    EXPECT_EQ(toast(), "奖励分配成功");
    EXPECT_FALSE(shown<Button>("Button_FenPei").isTouchable());

    msg::KeptWarGuild other;
    other.set_gid(90001);
    other.set_name("凌霄宝阁");
    // Another winner ends the reign, and with it the own guild's claim to the salary, even for its
    // leader.
    KingPalace::won(practice, other);
    UIManager::closeAllRunningUILayer();
    open(417);
    EXPECT_FALSE(shown<Button>("Button_LingQu").isTouchable());
    shown("Panel_You").find("Button2")->tap();
    run(0.5);
    EXPECT_EQ(text("Text_LianSheng").find("【凌霄宝阁】终结了"), 0U);
}

TEST_F(GuildWars, PrizesThatNobodyHasGivenAwayAreTheLeaders) {
    lead();
    const auto prizes = [this] { return std::ranges::count(player().state<msg::KeptMails>().list(), "连胜奖励", &msg::Mail::title); };
    msg::KeptWarGuild other;
    other.set_gid(90001);
    // A prize falls to the leader when the next victory is recorded. The first win of the own
    // guild gives 0 mails, its second gives 1 for the first, and the win of the other guild gives
    // 2. When the other guild wins again, the prize left over is not the own guild's, so it stays
    // at 2.
    for (const auto& [winner, due] :
        {std::pair(GuildWar::known(*Guilds::of(player())), 0), {GuildWar::known(*Guilds::of(player())), 1}, {other, 2}, {other, 2}}) {
        KingPalace::won(practice, winner);
        EXPECT_EQ(prizes(), due);
    }
}

TEST_F(GuildWars, WhoLosesTheConnectionComesBackIntoTheBattle) {
    goTo(Ready1);
    war().c11753();
    run(3);
    practice.cut();
    run(8);
    ASSERT_EQ(map(), Fields::kWar);
    EXPECT_EQ(text(fmt::format("Text_zhenying{}", side())), "我方资源：");
    goTo(Fight1);
    record().setHp(0, "八戒");
    run(1);
    EXPECT_TRUE(isShown("Text_DaoJiShi"));
    // Nobody asks for a revival here: the role must be alive again by itself when the countdown is
    // over.
    run(8);
    EXPECT_FALSE(record().isDead());
    // The role was in the battle when it left, so its return has to clear both the place and the
    // mark of a war that has ended meanwhile.
    comeBack(1200);  // the war is long over
    EXPECT_NE(map(), Fields::kWar);
    EXPECT_FALSE(record().base().mode_ex_type());
}

TEST_F(GuildWars, PlayersOfTwoGuildsMeetAndAreRewardedWhileTheyAreAway) {
    Companion rival(practice, "八戒", 220), stranger(practice, "沙僧", 30);
    // The rival gets the second guild while the own role is in the first; the stranger joins
    // neither, and its request must not bring it to the field.
    Guilds::join(practice, *Guilds::all(practice).mutable_guilds(1), seenAs(rival.player()));
    goTo(Ready1);
    war().c11753();
    war().c11753();  // a fast finger
    rival.send<msg::c11753>();
    stranger.send<msg::c11753>();
    run(3);
    ASSERT_EQ(map(), Fields::kWar);
    // The same copy and different sides together mean that the two guilds were paired against each
    // other.
    EXPECT_EQ(placeOf(rival.player()).copy, placeOf(player()).copy);
    EXPECT_NE(RoleRecord::of(rival.player()).base().mode_ex_id(), side());
    EXPECT_NE(placeOf(stranger.player()).map, Fields::kWar);
    goTo(Fight1);
    // Puts the rival on the own cell, so that distance cannot be the reason when foesNear leaves
    // it out.
    placeOf(rival.player()).cell = placeOf(player()).cell;
    const auto foes = [&] { return Land::of(player()).foesNear(player(), placeOf(player()).cell, 3).size(); };
    ASSERT_EQ(foes(), 1U);  // none of the own side
    const int64_t rid = rival.player().role().rid();
    RoleRecord::of(rival.player()).setHp(0);
    rival.send<msg::c10211>([](auto& r) { r.set_method(2); });
    run(0.5);
    EXPECT_EQ(foes(), 0U) << "who has just revived is protected";
    const BuffEffect* shown = BuffController::getInstance().getBuffEffect(rid, "1");
    EXPECT_TRUE(shown && shown->getBuffInfo(GameConfig::BuffBidConst::Protect1));
    run(5);
    // The second revival comes while the first protection still runs. The ten seconds then count
    // from the later revival and are not added to the rest of the first: 10.5 seconds on, the
    // rival is a foe again.
    RoleRecord::of(rival.player()).setHp(0);
    rival.send<msg::c10211>([](auto& r) { r.set_method(2); });
    run(10.5);
    EXPECT_TRUE(std::ranges::any_of(Land::of(player()).foesNear(player(), placeOf(player()).cell, 3), &Land::Foe::player))
        << "for ten seconds";
    // The rival leaves before the end, so its mails are looked up by the rid that was noted while
    // it was there.
    rival.leave();
    goTo(Over1);
    goTo(Over2);
    EXPECT_EQ(practice.stateOf<msg::KeptMails>(rid)->list().rbegin()->title(), "跨服帮战奖励");
}

TEST_F(GuildWars, EndAsTheyStandWhenTestersBeginALeague) {
    goTo(Ready1);
    war().c11753();
    run(3);
    goTo(Fight1);
    // The league begins in the middle of a fight. The war has to finish with the standing it has,
    // send its rewards and let the fighters go after the result has been shown.
    beginActivity(practice, ActivityIconId::factionbattle);
    run(Fields::kShowsResult + 5);
    EXPECT_NE(map(), Fields::kWar);
    EXPECT_FALSE(record().base().mode_ex_type());
    EXPECT_EQ(player().state<msg::KeptMails>().list().rbegin()->title(), "跨服帮战奖励");
}

TEST_F(GuildWars, CountOnlyWhoIsThere) {
    Companion rival(practice, "八戒", 220);
    Guilds::join(practice, *Guilds::all(practice).mutable_guilds(1), seenAs(rival.player()));
    goTo(Ready1);
    war().c11753();
    rival.send<msg::c11753>();
    run(3);
    goTo(Fight1);
    // Reads the number of the other side: for side 1 that is Text_renshu2, for side 2 it is
    // Text_renshu1.
    const auto foes = [this] { return text(fmt::format("Text_renshu{}", 3 - side())); };
    EXPECT_EQ(foes(), "9");
    rival.leave();
    run(2);
    EXPECT_EQ(foes(), "8");
    EXPECT_TRUE(isShown("Text_Word"));  // nobody has closed the pictures
    goTo(Over1);
    EXPECT_FALSE(isShown("Text_Word"));
}

TEST_F(GuildWars, DotsOfRewardsFollowTheLeaderAndEndWithTheWar) {
    const auto hasDots = [] {
        const auto& guild = FactionController::getInstance();
        return guild.redPoint(FactionController::WarRewards) && guild.redPoint(FactionController::PlaceRewards);
    };
    const auto hasTitle = [] { return FactionController::getInstance().redPoint(FactionController::LeagueReward); };
    // Enough honor for a title of the league, so its dot is lit before the war and has to come
    // back after it.
    player().state<msg::KeptGuildFields>().set_honor(20000);
    FactionBattleController::getInstance().c11710();
    lead();
    EXPECT_TRUE(hasTitle());
    goTo(Over2);
    EXPECT_FALSE(hasTitle()) << "the league's page is away";
    EXPECT_TRUE(hasDots());
    // Only the position changes, while the rewards are still there to be given; the dots must go
    // out for a member and light up again for the leader.
    record().base().set_guild_position(6);
    player().send(record().base());
    run(0.5);
    EXPECT_FALSE(hasDots());
    lead();
    EXPECT_TRUE(hasDots());
    run(340);
    EXPECT_FALSE(war().isSrvBattle);  // and the page with the rewards is gone
    EXPECT_FALSE(hasDots());
    EXPECT_TRUE(hasTitle());
}

TEST_F(GuildWars, WhoWasAwayAtTheirEndKnowsOfIt) {
    lead();
    goTo(Over2);
    ASSERT_TRUE(war().isSrvBattle);
    ASSERT_FALSE(KingPalaceController::getInstance()._redPoint[KingPalaceController::RewardDue]);
    const msg::KeptWarGuild own = GuildWar::known(*Guilds::of(player()));
    practice.cut();
    // The end of the war and the victory in the palace both happen while the connection is cut.
    // The client cannot have heard of either and must learn of them when it is back.
    practice.step(340);
    KingPalace::won(practice, own);
    run(10);
    EXPECT_FALSE(war().isSrvBattle);
    EXPECT_TRUE(KingPalaceController::getInstance()._redPoint[KingPalaceController::RewardDue]);
}

TEST_F(GuildWars, CallNobodyWhoseConnectionWasLostWhileTheyEnded) {
    goTo(Ready1);
    ASSERT_TRUE(war().attend && NewTipsManager::getInstance().isTipsOpen(28));
    practice.cut();
    // Called on the server itself, since a console command could not get there over the lost
    // connection.
    GuildWar::goTo(practice, Over2);
    run(10);
    EXPECT_FALSE(war().attend || NewTipsManager::getInstance().isTipsOpen(28));
}

TEST_F(GuildWars, SalaryIsNotOfferedAgainWhenItsAnswerGotLost) {
    lead();
    KingPalace::won(practice, GuildWar::known(*Guilds::of(player())));
    Guilds::earn(player(), 200);
    auto& palace = KingPalaceController::getInstance();
    palace.c13805();
    run(0.5);
    EXPECT_TRUE(palace._redPoint[KingPalaceController::SalaryDue]);
    practice.answerOnce("c13802", "");  // the salary came, its answer did not
    // Marks the salary as drawn today, so the server stands as if it had paid although the client
    // got an empty answer.
    ++player().timesToday("king salary");
    palace.c13802();
    run(0.5);
    // Empties the list of recorded requests, so the count below holds only what the second attempt
    // causes.
    requests<msg::c13805>();
    palace.c13802();
    run(0.5);
    EXPECT_EQ(requests<msg::c13805>().size(), 1U) << "who is refused asks what is left";
    EXPECT_FALSE(palace._redPoint[KingPalaceController::SalaryDue]);
}
