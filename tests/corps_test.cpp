// The corps of the peak duel, as the players who are in it see them.
#include <gtest/gtest.h>

#include "core/pop/MainUI.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/role/RoleController.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "tests/Game.h"

namespace {

// Fixture for a role of level 250. The role itself acts through its controller or its windows,
// while each Companion is another player on the same practice server who sends requests and keeps
// the messages heard. Most checks read info(), the client's copy of the corps, so run() has to
// stand between an action and its check.
struct TopDuelCorps : testing::Test, Game {
    TopDuelCorps() { enter(250); }
    TopDuelController& duel() { return TopDuelController::getInstance(); }
    const msg::s12220& info() { return duel().topDuelInfo; }
    int64_t own() { return RoleController::getInstance().roleBaseVo.rid; }
    void found() {
        // Founding a corps costs gold, so the role gets plenty first.
        record().addAsset(2, 10'000);
        duel().c12215("三圣", 3);
        run();
    }
    void apply(Companion& who) {
        // The corps id is read from the client's copy when the request is made, so found() and its
        // answer must come before.
        who.send<msg::c12217>([&](auto& r) { r.set_type(1), r.set_corps_id(info().corps_id()); });
    }
    void take(Companion& who) {
        apply(who);
        // The application must have arrived before it can be accepted. The role has to lead the
        // corps for this to work.
        run();
        duel().c12218(TopDuelController::Application, who.rid(), "1", true, 0);
        run();
    }
    // The notices of the main screen with that id.
    static std::vector<Node*> icons(int id) {
        // All icons with the id are gathered, not just the first, so that tests can tell one from
        // two. The nodes belong to the list; ask again after a change instead of keeping them.
        std::vector<Node*> found;
        for (Node* icon : GetMainUI()->find<ListView>("ListView_TuBiao")->items())
            if (icon->tag() == id) found.push_back(icon);
        return found;
    }
};

// The first is the id of a window; the other two are tags of icons on the main screen.
constexpr int kMyCorps = 577, kApplicationsIcon = 9, kInvitationIcon = 10;

}  // namespace

TEST_F(TopDuelCorps, ChangesReachEveryMember) {
    found();
    EXPECT_EQ(info().corps_name(), "三圣");
    EXPECT_TRUE(duel().isCorpsLeader());

    Companion bajie(practice, "八戒", 250);
    apply(bajie);
    apply(bajie);
    run();
    ASSERT_EQ(duel().corpsApplicants.size(), 1U) << "who applies twice waits once";
    duel().c12218(TopDuelController::Application, bajie.rid(), "1", true, 0);
    run();
    EXPECT_TRUE(duel().corpsApplicants.empty());
    ASSERT_EQ(info().members_size(), 2);
    // The new member, too, gets the whole record and not just an answer to the application.
    EXPECT_EQ(bajie.heard<msg::s12220>().back().corps_name(), "三圣");

    // The price may come out of either of two assets, so their sum is compared.
    const auto gold = [this] { return record().asset(2) + record().asset(3); };
    const int64_t before = gold();
    duel().c12216("四圣");
    run();
    EXPECT_LT(gold(), before);
    EXPECT_EQ(bajie.heard<msg::s12220>().back().corps_name(), "四圣");
    // The leadership goes to the other member, and the role loses it in the same step.
    duel().c12230(bajie.rid(), "1");
    run();
    EXPECT_FALSE(duel().isCorpsLeader());
    EXPECT_EQ(info().members(0).rid(), bajie.rid()) << "the leader stands first";
    // Now bajie leads and can dissolve the corps. A corps id of 0 means that the role has none.
    bajie.send<msg::c12233>([](auto&) {});
    run();
    EXPECT_EQ(info().corps_id(), 0);
}

TEST_F(TopDuelCorps, IsFoundedAndRenamed) {
    record().addAsset(2, 10'000);
    UIManager::addTipLayer(UIer::create("topduel.TopDuelCorpsCreate"));
    // The name is an ordinary blank and a wide one. Both count as nothing, so the name is refused
    // as missing.
    shown<TextField>("TextField_Name").setText(" 　");
    tap("Button_chuangjian");
    EXPECT_EQ(toast(), "请输入战队名字");
    tap("Button_genghuan");
    // The third picture is chosen here; it comes back as icon 3 in the record.
    shown("Image_ditu3").tap();
    run();
    // The blanks around the name are cut off before it is sent.
    shown<TextField>("TextField_Name").setText(" 三圣 ");
    tap("Button_chuangjian");
    run();
    EXPECT_FALSE(isShown("TextField_Name"));
    EXPECT_EQ(info().corps_name(), "三圣");
    EXPECT_EQ(info().icon(), 3);

    open(kMyCorps);
    EXPECT_EQ(text("Text_zhanduiming"), "三圣");
    tap("Button_tichu");
    EXPECT_EQ(toast(), "战队里还没有其他队员");
    // Renaming uses the same field and button as founding, but changes the corps that exists.
    tap("Button_3");
    shown<TextField>("TextField_Name").setText("四圣");
    tap("Button_chuangjian");
    run();
    EXPECT_EQ(text("Text_zhanduiming"), "四圣");
}

TEST_F(TopDuelCorps, IsLedOnItsPage) {
    Companion bajie(practice, "八戒", 250), wujing(practice, "悟净", 240);
    // Either of the two may become the leader below, and renaming costs gold, so both get some.
    for (Companion* one : {&bajie, &wujing}) RoleRecord::of(one->player()).addAsset(2, 1000);
    found();
    take(bajie);
    take(wujing);
    open(kMyCorps);
    EXPECT_EQ(textOf(*shown("Panel_1").find("Text_mingzi")), RoleController::getInstance().roleBaseVo.name) << "the leader stands first";
    EXPECT_FALSE(isShown("Button_tuichu"));

    const auto member = [&](int place) { return info().members(place).rid(); };
    // The test doesn't rely on the order of the members behind the leader. It notes the ids by
    // place before anything changes and finds out later which companion each one is.
    const int64_t last = member(2), second = member(1);
    // Puts a button on the members' pictures; the expulsion is sent only after the question is
    // answered with yes.
    tap("Button_tichu");
    shown("Image_teammate3").find("Button")->tap();
    run();
    tap("ButtonYes");
    run();
    EXPECT_EQ(info().members_size(), 2);
    EXPECT_TRUE(shown("Panel_3").find("Image_kongque")->isShown());
    // The expelled player hears of it as a record without a corps.
    EXPECT_EQ((last == bajie.rid() ? bajie : wujing).heard<msg::s12220>().back().corps_id(), 0);

    tap("Button_zhuanyi");
    // The third place is empty by now, so it must not be offered for the handover.
    EXPECT_FALSE(isShown("Image_teammate3"));
    shown("Image_teammate2").find("Button")->tap();
    run();
    tap("ButtonYes");
    run();
    EXPECT_FALSE(isShown("Image_teammate2"));
    // Having given up the lead, the role can no longer dissolve the corps but can leave it.
    EXPECT_FALSE(isShown("Button_jiesan"));
    ASSERT_TRUE(isShown("Button_tuichu"));
    Companion& leader = second == bajie.rid() ? bajie : wujing;
    // The new name must appear in the window that is already open.
    leader.send<msg::c12216>([](auto& r) { r.set_name("天蓬"); });
    run();
    EXPECT_EQ(text("Text_zhanduiming"), "天蓬");
    tap("Button_tuichu");
    // The corps is dissolved while the question about leaving is still on the screen. The window
    // closes, and the late yes must change nothing more.
    leader.send<msg::c12233>();  // meanwhile
    run();
    EXPECT_FALSE(UIManager::getRunningUILayer(kMyCorps));
    tap("ButtonYes");
    run();
    EXPECT_EQ(info().corps_id(), 0);
}

TEST_F(TopDuelCorps, ShowsWhatItKnowsOfUnknownDansAndFlags) {
    found();
    open(kMyCorps);
    // A copy of the real record is altered and delivered as if the server had sent it. An unknown
    // dan gives an empty text, and a flag of -5 must not keep the rest of the page from being
    // filled.
    msg::s12220 record = info();
    record.set_dan_id(99);
    record.set_icon(-5);
    record.set_scores(77);
    EventManager::deliver(record);
    EXPECT_EQ(text("Text_jifen"), "77");
    EXPECT_EQ(text("Text_duanwei"), "");
    EXPECT_TRUE(shown("Panel_1").find("Panel_yijiaru")->isShown());
}

TEST_F(TopDuelCorps, AreListedAndJoined) {
    constexpr int kArena = 522;
    open(kArena, Tag{TopDuelController::TopDuel});
    tap("Image_xiaoren");
    run(2);
    auto& list = shown<ListView>("ListView_1");
    ASSERT_GE(list.items().size(), 5U) << "the first pages are full corps only";
    EXPECT_FALSE(list.isAtEnd());
    EXPECT_EQ(textOf(*list.item(0)->find("Text_xuhao")), "1");
    // Forgets the pages asked for so far. The 30 jumps to the end could each ask for another one;
    // the limit of 12 shows that the asking stops.
    requests<msg::c12229>();
    for (int i = 0; i < 30; ++i) {
        list.jumpToPercent(100);
        run(.5);
    }
    const auto pages = requests<msg::c12229>();
    ASSERT_FALSE(pages.empty());
    EXPECT_LE(pages.size(), 12U) << "nothing is asked for after the last one";
    tap("CheckBox_1");
    run(2);
    EXPECT_EQ(list.items().size(), 60U);

    // The first corps is full. The client knows this from the list and answers by itself, without
    // a request.
    shown("ListView_1").find("Button_shenqing")->tap();
    EXPECT_EQ(toast(), "该战队已满员");
    EXPECT_TRUE(requests<msg::c12217>().empty());
    // The tenth has room: one request goes out, and the button is locked against a second.
    list.item(9)->find("Button_shenqing")->tap();
    EXPECT_EQ(requests<msg::c12217>().size(), 1U);
    EXPECT_FALSE(list.item(9)->find("Button_shenqing")->isTouchable());
    for (int i = 0; i < 20 && !info().corps_id(); ++i) {  // some refuse
        // Tries the corps with ids 10, 13, 16 and so on up to 67, giving each four seconds to
        // answer, until one takes the role.
        duel().c12217(TopDuelController::Application, own(), "1", 10 + 3 * i);
        run(4);
    }
    EXPECT_GT(info().corps_id(), 0);
    tap("Button_chuangjian");
    EXPECT_TRUE(isShown("TextField_Name"));
    EXPECT_FALSE(isShown("CheckBox_1"));
}

TEST_F(TopDuelCorps, LeadersAnswerEachApplicantOnce) {
    found();
    Companion bajie(practice, "八戒", 250), wujing(practice, "悟净", 240);
    // Three applications by two players: they share one icon, and the window behind it has one row
    // for each player.
    apply(bajie);
    apply(wujing);
    apply(bajie);
    run();
    ASSERT_EQ(icons(kApplicationsIcon).size(), 1U);
    icons(kApplicationsIcon)[0]->tap();
    run();
    auto& list = shown<ListView>("ListView");
    ASSERT_EQ(list.items().size(), 2U) << "also who came while the icon stood";
    list.item(0)->find("Button_yes")->tap();
    // The answer locks both buttons at once, before the server has replied, so nobody gets a yes
    // and a no.
    EXPECT_FALSE(list.item(0)->find("Button_no")->isTouchable());
    run();
    EXPECT_EQ(info().members_size(), 2);
    // Applies again while the window is open: the row is already there, so neither the list nor
    // the main screen gets another.
    apply(wujing);
    run();
    EXPECT_EQ(list.items().size(), 2U);
    EXPECT_TRUE(icons(kApplicationsIcon).empty()) << "the window shows them";
    requests<msg::c12218>();
    // Clearing refuses those who are still waiting. bajie was accepted above, so the only refusal
    // goes to wujing.
    tap("Button_qingkong");
    const auto refusals = requests<msg::c12218>();
    ASSERT_EQ(refusals.size(), 1U);
    EXPECT_EQ(refusals[0].rid(), wujing.rid());
    EXPECT_FALSE(isShown("Button_qingkong"));
    EXPECT_EQ(info().members_size(), 2) << "who was taken stays";
}

TEST_F(TopDuelCorps, InviteAndAreInvited) {
    found();
    open(kMyCorps);
    tap("Button_yaoqing");
    run();
    auto& list = shown<ListView>("ListView");
    ASSERT_FALSE(list.items().empty()) << "friends";
    // Drops earlier requests, so that only the invitation from the tap is counted.
    requests<msg::c12217>();
    list.item(0)->find("Button_yaoqing")->tap();
    EXPECT_EQ(requests<msg::c12217>().size(), 1U);
    EXPECT_FALSE(list.item(0)->find("Button_yaoqing")->isTouchable());
    run(4);
    tap("Button_faction");
    // The page for the faction is filled by its own request, of type 2.
    EXPECT_EQ(requests<msg::c12234>().back().type(), 2);

    // The role gives up its corps before it is invited to another; the window of the old one
    // closes with it.
    duel().c12233();
    run();
    EXPECT_FALSE(UIManager::getRunningUILayer(kMyCorps));
    push("s12226 { info_list { name: '八戒' corps_name: '天蓬' corps_id: 4711 } }");
    // The same invitation once more, with the same corps id, must not add a second icon.
    push("s12226 { info_list { name: '八戒' corps_name: '天蓬' corps_id: 4711 } }");
    ASSERT_EQ(icons(kInvitationIcon).size(), 1U) << "also when it is asked for again";
    icons(kInvitationIcon)[0]->tap();
    run();
    EXPECT_EQ(asked(), "八戒邀请您加入战队天蓬，是否同意？");
    tap("ButtonNo");
    const auto answers = requests<msg::c12218>();
    ASSERT_EQ(answers.size(), 1U);
    // The refusal carries the id from the invitation, so the server can tell which one is meant;
    // answer 0 is no.
    EXPECT_EQ(answers[0].corps_id(), 4711);
    EXPECT_EQ(answers[0].answer(), 0);
}

TEST_F(TopDuelCorps, AreJoinedByInvitationAndThenByNoOther) {
    Companion bajie(practice, "八戒", 250), wujing(practice, "悟净", 250);
    // Both found a corps of their own and invite the role. In this request, type 2 together with
    // the role's id and server makes it an invitation; type 1 in apply() is the other direction.
    for (Companion* one : {&bajie, &wujing}) {
        RoleRecord::of(one->player()).addAsset(2, 1000);
        one->send<msg::c12215>([&](auto& r) { r.set_name(one == &bajie ? "天蓬" : "流沙"), r.set_icon(1); });
        one->send<msg::c12217>([&](auto& r) { r.set_type(2), r.set_rid(own()), r.set_srv_id("1"); });
    }
    run();
    // Two invitations still share one icon. The first to come, from bajie, is the one asked about.
    ASSERT_EQ(icons(kInvitationIcon).size(), 1U);
    icons(kInvitationIcon)[0]->tap();
    run();
    tap("ButtonYes");
    run();
    EXPECT_EQ(info().corps_name(), "天蓬");
    EXPECT_EQ(bajie.heard<msg::s12220>().back().members_size(), 2);
    EXPECT_TRUE(icons(kInvitationIcon).empty()) << "the other one is void";
    // Leaving makes the role free to be invited again.
    duel().c12232();
    run();
    wujing.send<msg::c12217>([&](auto& r) { r.set_type(2), r.set_rid(own()), r.set_srv_id("1"); });
    run();
    EXPECT_EQ(icons(kInvitationIcon).size(), 1U);
    wujing.send<msg::c12233>();
    run();
    EXPECT_TRUE(icons(kInvitationIcon).empty()) << "there is no such corps any more";
    bajie.send<msg::c12217>([&](auto& r) { r.set_type(2), r.set_rid(own()), r.set_srv_id("1"); });
    run();
    EXPECT_EQ(icons(kInvitationIcon).size(), 1U);
    // Founding a corps of one's own voids an open invitation just as joining one does.
    found();
    EXPECT_TRUE(icons(kInvitationIcon).empty());
}
