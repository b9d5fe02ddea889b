// Marriage: proposals, titles and weddings.
#include <gmock/gmock.h>

#include "core/config/MarryConfig.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/scene/EntityManager.h"
#include "couple.pb.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TitleController.h"
#include "ctrl/social/FriendsController.h"
#include "ctrl/social/MarryController.h"
#include "ctrl/world/SceneController.h"
#include "email.pb.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "practice/social/Friends.h"
#include "practice/social/Marriages.h"
#include "practice/world/Fields.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using GameConfig::SceneMode::marry;
using testing::HasSubstr;

namespace {

// The first two are asset codes for asset() and addAsset(), the third an item id for hold() and
// itemNum(). Passing one where the other belongs compiles, since both are plain ints.
constexpr int kGold = 2, kBoundGold = 3, kLock = 23351;

// Fixture for the marriage tests. Game plays the role's side with windows, taps and time, while a
// Companion speaks for another player through raw messages. What the client believes is read from
// MarryController, what the server keeps from record() and player().state. Requests need a run()
// before their effect can be checked.
struct Marriage : testing::Test, Game {
    Marriage() {
        enter(200);
        run(1);
        // addAsset adds to what is there, so the difference is passed to reach a fixed balance: a
        // role holding 300 gets 4700 more and ends at 5000. The prices below are checked against
        // these two sums.
        record().addAsset(kGold, 5000 - record().asset(kGold));
        record().addAsset(kBoundGold, 1000 - record().asset(kBoundGold));
        // Starting from none lets a later count of 1 be put down to the proposal.
        hold(kLock, 0);
    }
    static MarryController& marriage() { return MarryController::getInstance(); }
    static int mode() { return SceneController::getInstance().sceneMode; }

    void agree() {  // in the dialog that is open
        tap("ButtonYes");
        run(0.5);
    }
    // Goes the player's way: choose the grade in window 244, press the button, confirm, then leave
    // four seconds for the answer. No partner is picked here, so it falls to the one the window
    // offers. Grade is part of the button's name and has to be one that exists there.
    void propose(int grade) {
        open(244);
        tap("Button_Dang" + std::to_string(grade));
        tap("Button_TiQin");
        run(0.5);
        agree();
        run(4);
    }
    // The companion requests the friendship and the role accepts it, with a second after each
    // message so that the request has arrived before it is answered. The 99 intimacy is then added
    // directly, because friendship by itself doesn't make a proposal acceptable.
    void befriend(Companion& who) {
        who.send<msg::c11600>([this](auto& r) { r.add_list()->set_rid(rid); });
        run(1);
        FriendsController::getInstance().c11602(who.rid(), "1", true);
        run(1);
        Friends::addIntimacy(who.player(), rid, 99);
    }
    // Sends the proposal as the companion's own client would. Whether it is accepted as valid is
    // left to the caller: a good one turns up in marriage().proposals, a refused one as s13001 at
    // the companion.
    void ask(Companion& who, int grade = 2) {  // for the role's hand
        who.send<msg::c13001>([&](auto& r) { r.set_rid(rid), r.set_srv_id("1"), r.set_grade(grade); });
        run(1);
    }
    void bookNow() {
        open(247);
        run(0.5);
        tap("Button_Shi1");
        run(1);
    }
    // The order matters: grade 2 brings a wedding where grade 1 brings none, the booking needs
    // that wedding, and c13032 can lead in only once a time is booked. The last three seconds are
    // for the change of scene.
    void goToOwnWedding() {
        propose(2);
        bookNow();
        run(2);
        marriage().c13032();
        run(3);
    }
};

}  // namespace

// What pages rely on when they put rows side by side.
TEST(MarryTable, HoldsTogether) {
    EXPECT_EQ(MarryConfig::getMiscCnfByKey("marry_love_box_first_award").at(0).toInt(), 22662);  // one entry, no list of them
    // Here the entry is itself a list, so the id lies one level deeper than in the row above.
    EXPECT_EQ(MarryConfig::getMiscCnfByKey("marry_dung_award").at(0).at(0).toInt(), 23350);
    for (const Value& group : MarryConfig::getMarryBabyGroupList().items())
        for (const Value& baby : group["group"].items()) {
            const int bid = baby["bid"].toInt();
            // A baby that isn't active from the start must name another that exists, or it could
            // not be unlocked.
            EXPECT_TRUE(baby["first_active"].toInt() == 1 || MarryConfig::getBabyDataByBid(baby["unlock_bid"].toInt())) << bid;
            for (const Value& skill : baby["skills"].items()) EXPECT_GT(MarryConfig::getSkillUnLockStage(bid, skill.toInt()), 0) << bid;
            // Stage 0 is the yardstick for the loop below, so without it there is no point in
            // going on with this test.
            ASSERT_TRUE(MarryConfig::getBabyStageData(bid, 0)) << bid;
            // The row is fetched anew for each stage and the loop ends at the first stage that has
            // none. Attributes are compared by position: if stage 0 lists codes A, B, then stage 1
            // must not list B, A, or a page pairing them by index would show the wrong growth.
            for (int stage = 1; const Value& row = MarryConfig::getBabyStageData(bid, stage); ++stage)
                for (size_t i = 0; i < row["attr"].size(); ++i)
                    EXPECT_EQ(row["attr"].at(i)["code"], MarryConfig::getBabyStageData(bid, 0)["attr"].at(i)["code"]) << bid;
        }
}

TEST_F(Marriage, BeginsWithAProposalToAFriend) {
    open(243);
    tap("Button_3");
    EXPECT_EQ(toast(), "结为仙侣后方可预约婚礼");
    propose(1);
    ASSERT_TRUE(marriage().isMarry());
    // The windows are closed first so that 243 is opened afresh after the marriage.
    UIManager::closeAllRunningUILayer();
    open(243);
    EXPECT_TRUE(shown("Button_2").find("Image_Gou")->isVisible());
    EXPECT_FALSE(shown("Button_3").find("Image_Gou")->isVisible()) << "this bride price brings no wedding";
    // A copy, not a reference: the marriage data changes with the later proposals, and the partner
    // is compared with this first state.
    const msg::MarryRole obj = marriage().marriage.obj();
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.obj_name, obj.name());
    EXPECT_EQ(GetRole()->vo()->obj_name, obj.name());  // over its head
    // Grade 1 costs 199 bound gold and leaves 801; the plain gold is untouched until the grade 3
    // proposal takes 1314 of it.
    EXPECT_EQ(record().asset(kBoundGold), 1000 - 199);
    EXPECT_EQ(record().itemNum(kLock), 1);
    EXPECT_TRUE(marriage().isMarryObj(obj.rid(), obj.srv_id()));
    EXPECT_EQ(FriendsController::getInstance().getFriendList().front().rid, obj.rid());
    EXPECT_EQ(marriage().marriage.weddings(), 0);

    propose(3);  // the partner again, for a wedding
    EXPECT_EQ(record().asset(kGold), 5000 - 1314);
    EXPECT_EQ(marriage().marriage.grade(), 3);
    EXPECT_EQ(marriage().marriage.weddings(), 1);
    EXPECT_EQ(marriage().marriage.obj().rid(), obj.rid());

    open(244);  // and in a lower grade, for what festivals give for each
    tap("Button_Dang1");
    tap("Button_TiQin");
    run(0.5);
    // The confirmation goes through loseAnswer, and still the price may be taken just once more:
    // 1000 - 2 * 199 = 602. The grade stays at 3, since a cheaper proposal doesn't lower it.
    loseAnswer(*this, [&] { agree(); });
    run(4);
    EXPECT_EQ(record().asset(kBoundGold), 1000 - 2 * 199);
    EXPECT_EQ(marriage().marriage.grade(), 3);
    EXPECT_FALSE(isShown("Button_TiQin"));  // another tap would pay again
}

TEST_F(Marriage, IsOfferedByOthersToo) {
    Companion zixia(practice, "紫霞", 200, 2);
    Practice::Player* she = practice.player(zixia.rid());
    // Read before the first proposal, so the check at the end covers the refused ones as well.
    const int64_t gold = RoleRecord::of(*she).asset(kGold);
    ask(zixia);
    EXPECT_THAT(zixia.heard<msg::s13001>().at(0).msg(), HasSubstr("亲密度"));
    befriend(zixia);
    ask(zixia);
    // Exactly one: the attempt made before the friendship has left nothing behind.
    ASSERT_EQ(marriage().proposals.size(), 1u);
    open(246);
    EXPECT_THAT(text("Text_Name"), HasSubstr("紫霞"));
    tap("Button_WanJu");
    run(1);
    EXPECT_FALSE(marriage().isMarry());
    EXPECT_FALSE(isShown("Button_WanJu"));
    ask(zixia);
    open(246);
    tap("Button_DaYing");
    run(1);
    EXPECT_EQ(marriage().marriage.obj().name(), "紫霞");
    // Grade 2 costs 520 gold, and she has paid it once although she asked three times. Neither the
    // invalid proposal nor the declined one has cost her anything in the end.
    EXPECT_EQ(RoleRecord::of(*she).asset(kGold), gold - 520);
    EXPECT_EQ(zixia.heard<msg::s13000>().back().obj().rid(), player().role().rid());

    zixia.leave();  // the marriage outlasts her visit
    run(1);
    // Asks the server again, so the name below comes from a fresh answer while she is away.
    MarryController::getInstance().c13000();
    run(1);
    EXPECT_EQ(marriage().marriage.obj().name(), "紫霞");
}

TEST_F(Marriage, IsAnsweredToOneSuitorAtATime) {
    Companion zixia(practice, "紫霞", 200, 2), baigu(practice, "白骨", 200, 2), yutu(practice, "玉兔", 200, 2);
    for (Companion* one : {&zixia, &baigu, &yutu}) {
        befriend(*one);
        ask(*one);
    }
    open(246);
    tap("Button_WanJu");
    // A second tap straight after the first must not refuse the next suitor unseen. Three
    // proposals therefore become two, and the window moves on to the second name.
    tap("Button_WanJu");
    run(1);
    ASSERT_EQ(marriage().proposals.size(), 2u);
    EXPECT_THAT(text("Text_Name"), HasSubstr("白骨"));
    // The red dot stays as long as somebody is waiting for an answer.
    EXPECT_TRUE(marriage().hasRed(MarryController::Steps));
    tap("Button_DaYing");
    run(1);
    EXPECT_EQ(marriage().marriage.obj().name(), "白骨");
    EXPECT_TRUE(marriage().proposals.empty());  // the third has come too late
    EXPECT_THAT(yutu.heard<msg::s13001>().back().msg(), HasSubstr("已与他人结为仙侣"));
    EXPECT_FALSE(isShown("Button_DaYing"));
}

TEST_F(Marriage, IsPaidByOneIfBothHaveAsked) {
    Companion zixia(practice, "紫霞", 200, 2);
    befriend(zixia);
    RoleRecord::of(zixia.player()).addAsset(kGold, 5000);
    ask(zixia);
    // Now each has a proposal with the other. She accepts the role's, which marries them and must
    // also clear her own from the role's list.
    Neter::send<msg::c13001>([&](auto& r) { r.set_rid(zixia.rid()), r.set_srv_id("1"), r.set_grade(2); });
    run(1);
    zixia.send<msg::c13003>([this](auto& r) { r.set_rid(rid), r.set_srv_id("1"), r.set_is_agree(1); });
    run(1);
    EXPECT_TRUE(marriage().isMarry());
    EXPECT_TRUE(marriage().proposals.empty());
    const int64_t gold = RoleRecord::of(zixia.player()).asset(kGold);
    // Sent past the controller, whose list is already empty, as a late yes to her older proposal.
    // The server has to ignore it, or she would pay for a marriage that exists.
    Neter::send<msg::c13003>([&](auto& r) { r.set_rid(zixia.rid()), r.set_srv_id("1"), r.set_is_agree(1); });
    run(1);
    EXPECT_EQ(RoleRecord::of(zixia.player()).asset(kGold), gold);
}

TEST_F(Marriage, TellsASuitorThatTheGoldIsWanting) {
    Companion zixia(practice, "紫霞", 200, 2);
    befriend(zixia);
    ask(zixia);
    RoleRecord& she = RoleRecord::of(zixia.player());
    // Emptied after the proposal was accepted as valid, so the shortage comes to light only when
    // the role says yes.
    she.addAsset(kGold, -she.asset(kGold));
    // Takes out what she has heard so far, so that at(0) below is the message caused by the yes.
    zixia.heard<msg::s13001>();
    marriage().c13003(marriage().proposals.at(0).from(), true);
    run(1);
    EXPECT_FALSE(marriage().isMarry());
    EXPECT_EQ(zixia.heard<msg::s13001>().at(0).msg(), "元宝不足，提亲未成");
}

// Each of the server's people has one spouse, whom trial roles bring along.
TEST_F(Marriage, WithTheServersPeopleIsForOnePlayerOnly) {
    // Keeps the four players present together; were each to go at the end of its turn, a spouse
    // could be handed out again without the test noticing.
    std::deque<std::unique_ptr<Companion>> players;
    std::set<int64_t> spouses;
    for (const int career : {1, 2})
        for (const char* name : {"金角", "银角"}) {
            Companion& one = *players.emplace_back(std::make_unique<Companion>(practice, name + std::to_string(career), 360, career));
            const int64_t spouse = one.player().state<msg::KeptMarriage>().obj();
            EXPECT_TRUE(spouse && Friends::isOnline(practice, spouse));
            spouses.insert(spouse);
        }
    // The set drops duplicates, so 4 means that two careers times two names gave four different
    // spouses.
    EXPECT_EQ(spouses.size(), 4u);

    // Looks from 7100 upwards for somebody of the other career who is online. The loop has no
    // upper end and relies on there being such a person.
    int number = 7100;
    while (somebody(number).career() == player().role().career() || !Friends::isOnline(practice, somebody(number, 20).rid())) ++number;
    const int64_t taken = players[0]->player().state<msg::KeptMarriage>().obj(), young = somebody(number, 20).rid();
    // The friendships are written straight into the kept state with ample intimacy, so a refusal
    // can't come from either being missing.
    for (const int64_t friendly : {taken, young}) {
        msg::KeptFriend& link = *player().state<msg::KeptFriends>().add_friends();
        link.set_rid(friendly);
        link.set_intimacy(999);
    }
    marriage().c13001(taken, "1", 1);
    run(4);
    EXPECT_EQ(toast(), "对方已有仙侣");
    // Has the role's career and, by the copy below, the same friends, so the two compete on equal
    // terms.
    Companion rival(practice, "六耳", 200, player().role().career());
    *rival.player().state<msg::KeptFriends>().mutable_friends() = player().state<msg::KeptFriends>().friends();
    marriage().c13001(young, "1", 1);
    run(1);
    // Comes a second after the role's proposal, inside the four seconds that proposals are given
    // here. The earlier one must win and the later suitor must be told why.
    rival.send<msg::c13001>([&](auto& r) { r.set_rid(young), r.set_srv_id("1"), r.set_grade(1); });
    run(4);
    EXPECT_TRUE(marriage().isMarry()) << toast();
    EXPECT_EQ(rival.heard<msg::s13001>().back().msg(), "对方已有仙侣");
}

TEST_F(Marriage, IsOfferedByTheServersPeople) {
    practice.isChatQuiet = false;
    // Nobody sends a proposal in this test; within this time one has to come by itself.
    run(150);
    ASSERT_EQ(marriage().proposals.size(), 1u);
    marriage().c13003(marriage().proposals[0].from(), true);
    run(1);
    EXPECT_TRUE(marriage().isMarry());
    EXPECT_EQ(record().asset(kGold), 5000);  // who asks pays
}

TEST_F(Marriage, ReachesAWeddingWithACeremony) {
    propose(2);
    open(247);
    // The booking is tapped through loseAnswer and must still stand afterwards: the list of times
    // is gone and the wedding has a beginning.
    loseAnswer(*this, [this] { tap("Button_Shi1"); });
    EXPECT_FALSE(isShown("ListView_ShiJian"));
    ASSERT_GT(marriage().marriage.wedding().begin(), 0);
    open(248);
    tap("ButtonTongYi");
    run(1);
    EXPECT_EQ(marriage().marriage.wedding().guests_size(), 1);
    EXPECT_TRUE(marriage().isOpenMarryEnter());
    marriage().c13032();
    run(3);
    ASSERT_EQ(mode(), marry);
    tap("Button_YiShi");
    run(0.5);
    EXPECT_EQ(toast(), "吉时未到，请稍候");
    // marryOpenTime() is the time left until the opening, so one second more is just past it and
    // the same button now works.
    run(marriage().marryOpenTime() + 1);
    tap("Button_YiShi");
    run(1);
    EXPECT_TRUE(marriage().isCeremony());
    EXPECT_FALSE(GetRole()->isVisible());  // an actor plays the role
    EXPECT_FALSE(marriage().isMarryCanMove());
    // A break in the middle of the ceremony: after ten seconds the client must be back in the
    // scene with the ceremony still running and the role still hidden.
    practice.cut();
    run(10);
    EXPECT_EQ(mode(), marry);
    EXPECT_TRUE(marriage().isCeremony());
    EXPECT_FALSE(GetRole()->isVisible());
    run(45);  // nobody tells that it ends
    EXPECT_TRUE(marriage().isMarryCanMove());
    EXPECT_TRUE(GetRole()->isVisible());
    const msg::MarryRole obj = marriage().marriage.obj();
    const Player* partner = EntityManager::getInstance().getPlayerById(obj.rid(), obj.srv_id());
    // The pointer is used next, and a partner who isn't in the scene would make it null.
    ASSERT_TRUE(partner);
    EXPECT_TRUE(partner->isVisible());
}

TEST_F(Marriage, IsCelebratedByGuestsWhoComeLate) {
    constexpr int kFirework = 23301;
    Companion bajie(practice, "八戒", 200);
    befriend(bajie);
    const int64_t held = RoleRecord::of(bajie.player()).itemNum(kFirework);
    propose(2);
    bookNow();
    bajie.leave();
    // Both currencies are summed, so the price of 10 is checked without caring which of them it is
    // taken from.
    const auto gold = [this] { return record().asset(kGold) + record().asset(kBoundGold); };
    const int64_t before = gold();
    // He is away when invited; the invitation has to be kept and reach him once on his return.
    marriage().c13022(bajie.rid(), "1");
    run(1);
    EXPECT_EQ(gold(), before - 10);
    bajie.comeBack();
    run(1);
    EXPECT_EQ(bajie.heard<msg::s13031>().size(), 1u);
    bajie.send<msg::c13032>();
    run(1);
    EXPECT_EQ(RoleRecord::of(bajie.player()).itemNum(kFirework), held + 2);
    // By now the booked time is over, so the booking is cleared, yet the wedding itself isn't used
    // up.
    comeBack(900);
    run(1);
    EXPECT_EQ(marriage().marriage.wedding().begin(), 0);
    EXPECT_EQ(marriage().marriage.weddings(), 1);  // the couple itself has not come
}

TEST_F(Marriage, IsFeastedWithFireworksAndRedPackets) {
    goToOwnWedding();
    ASSERT_EQ(mode(), marry);
    msg::s13033 scene = marriage().scene;
    // Two swaps bring the couple back to where it was. The first pass shows the role in the
    // other's place, the second in its own, and both times it must count as one of the couple.
    for (int i = 0; i < 2; ++i) {  // it is the groom's, and the bride's
        scene.mutable_boy()->Swap(scene.mutable_girl());
        player().send(scene);
        run();
        EXPECT_TRUE(isShown("Button_YiShi")) << scene.girl().name();
        msg::s13031 invitation;
        *invitation.mutable_boy() = scene.boy();
        *invitation.mutable_girl() = scene.girl();
        player().send(invitation);
        run();
        shown<ListView>("ListView_TuBiao").item(0)->tap();
        EXPECT_THAT(asked(), HasSubstr("您的婚礼")) << scene.girl().name();
        tap("ButtonNo");
    }
    hold(23301, 1);
    marriage().c13023(23301);
    run(1);
    EXPECT_EQ(record().itemNum(23301), 0);
    const int64_t gold = record().asset(kGold);
    marriage().c13036(99);
    run(1);
    EXPECT_EQ(record().asset(kGold), gold - 99);
    // Read again because sending the packet may have moved the balance; the size of a share isn't
    // fixed, so any gain will do.
    const int64_t before = record().asset(kBoundGold);
    tap("Button_QiangHongBao");
    run(1);
    EXPECT_GT(record().asset(kBoundGold), before);
    EXPECT_FALSE(isShown("Button_QiangHongBao"));  // one share each
    tap("Button_XiYan");
    run(25);
    EXPECT_EQ(marriage().scene.food(), 1);
    tap("Button_TuiChu");
    run(3);
    EXPECT_NE(mode(), marry);
}

TEST_F(Marriage, SendsItsGiftsAfterACoupleThatHasLeft) {
    goToOwnWedding();
    tap("Button_HongBao");
    EXPECT_TRUE(isShown("ButtonList"));
    marriage().c13010();
    run(3);
    EXPECT_FALSE(isShown("ButtonList"));
    // Time goes on at the server after the couple has left. The gifts must come as one mail,
    // neither lost nor doubled.
    practice.step(600);
    EXPECT_EQ(std::ranges::count(player().state<msg::KeptMails>().list(), "婚礼贺礼", &msg::Mail::title), 1);
}

// The server's people marry, too.
TEST_F(Marriage, OfOthersShowsAnIcon) {
    EXPECT_FALSE(marriage().isOpenMarryEnter());
    practice.isChatQuiet = false;
    // Runs up to 605 on the server's clock, whatever entering has used: at 5 it would run 600.
    run(605 - practice.now());
    ASSERT_TRUE(marriage().isOpenMarryEnter());
    ASSERT_TRUE(IconMenu::get()->getIconByName("ButtonHunLi"));
    shown("ButtonHunLi").tap();  // invitations may lie above it
    run(3);
    EXPECT_EQ(mode(), marry);
    run(marriage().marryOpenTime() + 30);
    EXPECT_TRUE(marriage().isCeremony());
    // A copy taken during the ceremony, sent again below after the role has left. Arriving late,
    // it must neither hold the role in place nor bring back the wedding's buttons.
    const msg::s13033 late = marriage().scene;
    marriage().c13010();  // whoever leaves can walk
    run(3);
    push("s13033 { " + late.ShortDebugString() + " }");
    run(1);
    EXPECT_TRUE(marriage().isMarryCanMove());
    EXPECT_FALSE(isShown("Button_XiYan"));
    run(700);
    EXPECT_FALSE(marriage().isOpenMarryEnter());
    // Begin and end are the same moment five seconds ahead, so the icon shows now and must go by
    // the client's own clock.
    push(fmt::format("s13030 {{ begin: {0} end: {0} }}", practice.time() + 5));
    EXPECT_TRUE(isShown("ButtonHunLi"));
    run(7);  // nobody tells that it ends
    EXPECT_FALSE(isShown("ButtonHunLi"));

    // Counts the invitations in the icon list by their tag, 12. The empty s13030 below says that
    // no wedding is on, which has to remove them.
    const auto invitations = [] { return std::ranges::count(Stage::scene()->find<ListView>("ListView_TuBiao")->items(), 12, &Node::tag); };
    push("s13031 { boy { name: '牛郎' } girl { name: '织女' } }");
    EXPECT_EQ(invitations(), 1);
    push("s13030 {}");
    EXPECT_EQ(invitations(), 0);
}

TEST_F(Marriage, EarnsTitles) {
    propose(1);
    const Value& row = MarryConfig::getTitles().at(0);
    // Server and client each keep this state, so it is set on one side and pushed to the other;
    // with one of them missing, the dot and the claim would disagree.
    auto& lock = *player().state<msg::s13050>().mutable_lock();
    lock.set_is_active(1), lock.set_stage(2), lock.set_lev(0);
    push("s13050 { lock { is_active: 1 stage: 2 lev: 0 } }");
    const int64_t obj = marriage().marriage.obj().rid();
    // Brings the intimacy to one below what the first title asks. If it asked 500 and there were
    // 99, 400 would be added, making 499; the single point added next reaches it.
    Friends::addIntimacy(player(), obj, row["intimacy"].toInt() - 1 - Friends::intimacy(player(), obj));
    run(1);
    EXPECT_FALSE(marriage().hasRed(MarryController::Titles));
    Friends::addIntimacy(player(), obj, 1);
    run(1);
    EXPECT_TRUE(marriage().hasRed(MarryController::Titles));
    open(243, Tag{5});
    tap("Button_BianQiang");
    run(1);
    EXPECT_EQ(toast(), "称号领取成功");
    EXPECT_FALSE(marriage().hasRed(MarryController::Titles));
    EXPECT_TRUE(shown("Image_Yiwancheng").isShown());
}
