// Friends, enemies, applications and mails.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/SmallIcons.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/social/EmailController.h"
#include "ctrl/social/FriendsController.h"
#include "engine/ui/RichText.h"
#include "practice/RoleRecord.h"
#include "practice/role/Ranks.h"
#include "practice/server/Companion.h"
#include "practice/social/Friends.h"
#include "practice/social/Mails.h"
#include "practice/world/Land.h"
#include "team.pb.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Ids of UI layers. The tests open the first three themselves; kOffer is just looked up, since it
// is expected to appear on its own after a dungeon run.
constexpr int kWindow = 507, kApplications = 508, kIntimacy = 199, kOffer = 519;

// Tests here work from two sides: push() hands the client a server message written as protobuf
// text, and run() gives it time to be handled, while requests<>() returns what the client has
// sent. requests<>() also empties its record, so a second call shows just what came after the
// first.
struct Friendship : testing::Test, Game {
    FriendsController& friends() { return FriendsController::getInstance(); }
    Friendship() { enter(100); }

    // Gives the braced value of a message field, so the caller writes the field name before it
    // ("list " or "role "). The name follows from the id: role(5) is called 友5, which later checks
    // rely on. Further fields are pasted in as protobuf text, and the blank at the end lets
    // several values be joined.
    static std::string role(int64_t rid, const std::string& fields = "", int lev = 50) {
        return fmt::format("{{ rid: {} srv_id: '1' name: '友{}' career: 1 lev: {} {} }} ", rid, rid, lev, fields);
    }
    // Each inner list carries a type: 1 holds friends, 2 the blacklist, 3 recent contacts and 4
    // enemies.
    void know(const std::string& lists) { push("s11604 { " + lists + " }"), run(); }
    // Keeps the order of the list, so that ElementsAre checks the sorting as well as the members.
    static std::vector<int64_t> ids(const std::vector<FriendInfo>& list) {
        std::vector<int64_t> all;
        for (const FriendInfo& one : list) all.push_back(one.rid);
        return all;
    }
    // A line said by another role to the player; the plain rid among the arguments is the player's
    // own, from Game. The text lands between single quotes, so it must not hold a quote or a
    // backslash. The time is that of the practice server's clock, which makes it a line of today.
    std::string line(int64_t from, const std::string& text) {
        return fmt::format(
            "s11012 {{ said {{ flag: 1 rid: {} srv_id: '1' name: '友{}' to_rid: {} to_srv_id: '1' srv_time: {} msg {{ type: 1 msg: '{}' }} "
            "}} }} ",
            from, from, rid, practice.time(), text);
    }
    // Gives -1 when the role is not among the recent contacts, so a check for 0 also proves that
    // the contact is listed.
    int unread(int64_t from) {
        for (const FriendInfo& one : friends().getList(FriendsController::Recent))
            if (one.rid == from) return one.red_point;
        return -1;
    }
    std::vector<std::string> talk() {
        std::vector<std::string> all;
        collect(shown("ListView_ChatCell"), all);
        return all;
    }
    // Goes through the tree depth first, a node before its children, so lines come out in the
    // order of the cells. Taking just rich texts named "content" leaves out the other texts of a
    // cell.
    static void collect(const Node& node, std::vector<std::string>& all) {
        if (const auto* text = dynamic_cast<const RichText*>(&node); text && text->name() == "content") all.push_back(text->plainText());
        for (const auto& child : node.children()) collect(*child, all);
    }
    bool applicationsCall() const { return calls_; }

private:
    // The initializer subscribes and then returns false as the starting value. Members are
    // initialized before the constructor's body runs, so the listener is already there when
    // enter(100) is called. From then on the flag follows the visibility of icon 7.
    bool calls_ = [this] {
        EventManager::on(*this, EVENT_MAINUI_SMALLICON_UPDATE, [this](const SmallIcon& icon) {
            if (icon.id == 7) calls_ = icon.visible;
        });
        return false;
    }();
};

}  // namespace

// --- The lists

TEST_F(Friendship, FriendsStandInOrderAndFollowTheServer) {
    // Roles 2 and 3 are online and stand before role 1 despite its intimacy of 9000; between those
    // two the higher intimacy, 70 against 5, comes first. The two enemies share rid 8 and differ
    // in their server.
    know("list { type: 1 list " + role(1, "intimacy: 9000") + "list " + role(2, "is_online: 1 intimacy: 5") + "list " +
        role(3, "is_online: 1 intimacy: 70") +
        "}"
        "list { type: 4 list " +
        role(8, "kill_time: 5") + "list { rid: 8 srv_id: '2' name: '远' kill_time: 9 } }");
    EXPECT_THAT(ids(friends().getFriendList()), ElementsAre(3, 2, 1));
    // Role 1 gets a new name (code 2) and comes online (code 9), and role 2 rises to an intimacy
    // of 80. With all three online, intimacy alone decides: 9000, 80, 70.
    push(
        "s11609 { rid: 1 srv_id: '1' list { code: 2 text: '大圣' } list { code: 9 val: 1 } } s11607 { type: 4 rid: 8 srv_id: '1' } s11615 "
        "{ rid: 2 srv_id: '1' intimacy: 80 }");
    run();
    EXPECT_EQ(toast(), "您的好友大圣上线了");
    EXPECT_THAT(ids(friends().getFriendList()), ElementsAre(1, 2, 3));
    // A role is known by rid and server together: removing rid 8 of server 1 must leave its
    // namesake of server 2.
    EXPECT_EQ(friends().getList(FriendsController::Enemies).at(0).srv_id, "2");
    EXPECT_EQ(friends().getIntimacy(8, "2"), 0);
    // The cases fit one heart for each full 2000, with five at most: 9999 gives 4, and 50000 gives
    // 5 instead of 25.
    const struct { int intimacy, hearts; } cases[] = {{1999, 0}, {2000, 1}, {9999, 4}, {50000, 5}};
    for (const auto& c : cases) EXPECT_EQ(friends().getHeartByIntimacy(c.intimacy), c.hearts) << c.intimacy;
}

TEST_F(Friendship, AFullListAsksNobody) {
    std::string all;
    // Ids 1 to 29 make 29 friends, one below the limit of 30. With a place left, a request to two
    // roles still goes out whole.
    for (int i = 1; i < 30; ++i) all += "list " + role(i);
    know("list { type: 1 " + all + "}");
    friends().c11600({{77, "1"}, {78, "1"}});
    run();
    EXPECT_EQ(requests<msg::c11600>().at(0).list_size(), 2);
    push("s11603 { type: 1 role " + role(30) + "}");
    run();
    friends().c11600({{79, "1"}});
    run();
    // Empty because the check above has already taken out the first request. With role 30 added
    // the list is full, so the client shows the toast and sends nothing.
    EXPECT_TRUE(requests<msg::c11600>().empty());
    EXPECT_EQ(toast(), "好友数量已达上限");
}

TEST_F(Friendship, WhatWasSaidMeanwhileIsNotLost) {
    // Takes the place of the friends service by calling provide() while it is constructed. Until
    // isKnown is set it answers as if no friend list had arrived, which lets the test deliver chat
    // lines ahead of the list.
    struct Late : FriendsService {
        Late() { provide(); }
        bool isFriend(int64_t, const std::string&) const override { return isKnown; }
        bool isBlack(int64_t, const std::string&) const override { return false; }
        bool isListKnown() const override { return isKnown; }
        const FriendInfo* getFriendInfo(int64_t rid, const std::string&) const override {
            return isKnown && rid == bajie.rid ? &bajie : nullptr;
        }
        FriendInfo bajie{.rid = 5, .srv_id = "1", .name = "八戒"};
        bool isKnown = false;
    } late;
    // The newer line, with mtime 100, stands before the older one with 90. The check at the end
    // finds 一 first, so lines kept back must also be sorted by time.
    push(
        "s11612 { list { rid: 5 srv_id: '1' mtime: 100 msg { type: 1 msg: '二' } } list { rid: 5 srv_id: '1' mtime: 90 msg { type: 1 msg: "
        "'一' } } }");
    run();
    // Bound by reference, since the same cache is looked at again once the list is known.
    const auto& lines = ChatController::getInstance().getChatCacheByRid(5, "1");
    EXPECT_TRUE(lines.empty());
    // Must be set before the event goes out, or those who answer it would still be told that the
    // list is unknown.
    late.isKnown = true;
    EventManager::dispatch(EVENT_FRIEND_LIST_UPDATE);
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_THAT(lines[0]->msg, HasSubstr("一"));
}

TEST_F(Friendship, UnreadMarksOutlastTheLists) {
    know("list { type: 3 list " + role(5) + "list " + role(6) + "}");
    // The second list leaves out role 5, yet it must still be found among the recent contacts with
    // its 2 unread lines; -1 would mean that it was dropped.
    friends().setRecentlyRedPoint(5, "1", 2);
    know("list { type: 3 list " + role(6) + "}");
    EXPECT_EQ(unread(5), 2);
    EXPECT_EQ(unread(6), 0);
}

// --- Applications

TEST_F(Friendship, ApplicationsAreAnswered) {
    // Role 5 applies twice, and the two messages must leave two applications, not three. Level 380
    // is shown as 巅峰10, 370 less than the plain level, while 50 stays Lv.50.
    push("s11601 { list " + role(5) + "list " + role(6, "", 380) + "} s11601 { list " + role(5) + "}");
    run();
    ASSERT_EQ(friends().applyList.size(), 2u);
    EXPECT_TRUE(applicationsCall());
    open(kApplications);
    // Opening the window is enough to put out the icon, though both applications are still
    // unanswered.
    EXPECT_FALSE(applicationsCall());
    EXPECT_THAT(rows("ListView_LieBiao", {"TextLV", "TextZaiXian"}), testing::UnorderedElementsAre("Lv.50 游侠", "巅峰10 游侠"));
    tap("ButtonTongYi");
    run();
    EXPECT_EQ(requests<msg::c11602>().size(), 1u);
    EXPECT_EQ(shown<ListView>("ListView_LieBiao").items().size(), 1u);
    push("s11603 { type: 1 role " + role(6) + "} s11601 { list " + role(7) + "}");
    run();
    // Refuses what is in the list at the moment of the tap: the one left over from before and role
    // 7, which applied while the window stood open.
    tap("Button_QuanJuJue");
    run();
    const auto refused = requests<msg::c11602>();
    ASSERT_EQ(refused.size(), 2u);  // with the one that has come since
    EXPECT_EQ(refused[1].rid(), 7);
    EXPECT_FALSE(refused[1].is_agree());
    EXPECT_TRUE(friends().applyList.empty());

    // With this setting on, an application that arrives is not even kept.
    friends().setRefuseFriendInvite(true);
    push("s11601 { list " + role(5) + "}");
    run();
    EXPECT_TRUE(friends().applyList.empty());
}

TEST_F(Friendship, StrangersAreProposedAndFoundByName) {
    friends().c11605();
    run(1);
    ASSERT_TRUE(isShown("Button_HuanYiPi"));
    EXPECT_EQ(friends()._cdTime, 9);
    // A second player on the same practice server. It is created after the proposals were fetched,
    // so the search by name has to ask the server to find it.
    Companion bajie(practice, "八戒", 100);
    shown<TextField>("TextField_MingZi").setText("八戒");
    tap("Button_ChaZhao");
    run(1);
    EXPECT_EQ(rows("ListView_LieBiao", {"TextName"}).at(0), "八戒");
    tap("ButtonTongYi");
    run(1);
    EXPECT_EQ(bajie.heard<msg::s11601>().at(0).list(0).name(), "悟空");
    shown<TextField>("TextField_MingZi").setText("无此人");
    tap("Button_ChaZhao");
    run(1);
    EXPECT_EQ(toast(), "没有找到这位仙友");
}

// --- The window

TEST_F(Friendship, TheTalkStaysWithItsPartner) {
    // These ids belong to roles that the practice server knows, so lines can really be sent to
    // them. Their names in the lists still come from role(), as 友 and the id.
    const int64_t shaseng = somebody(5).rid(), bailong = somebody(6).rid(), bajie = somebody(7).rid();
    // The partner of this test, bailong, is second among the recent contacts, since last_time 9
    // stands before 8. A window that chose its first row instead of the requested role would show
    // shaseng and fail the check of the name.
    know("list { type: 1 list " + role(shaseng) + "list " + role(bailong) + "list " + role(bajie) + "} list { type: 3 list " +
        role(shaseng, "last_time: 9") + "list " + role(bailong, "last_time: 8") + "} list { type: 4 }");
    const std::string name = fmt::format("友{}", bailong);
    push(line(bailong, "从前"));
    run();
    EXPECT_EQ(unread(bailong), 1);
    for (int i = 0; i < 2; ++i) {  // the second time over the first
        PlayerActions::run(PlayerActions::chat, {.rid = bailong, .srv_id = "1"});
        run(0.5);
    }
    EXPECT_TRUE(ChatController::getInstance().isChattingFriend());
    EXPECT_EQ(text("Text_Name"), name);
    EXPECT_THAT(talk(), ElementsAre("从前"));
    EXPECT_EQ(unread(bailong), 0);
    // The new list no longer holds the partner of the open talk, who must stay selected all the
    // same.
    know("list { type: 3 list " + role(shaseng, "last_time: 9") + "}");  // after a lost connection
    EXPECT_EQ(text("Text_Name"), name);
    // Two changes at once: a line moves shaseng to the front, and a friend who is not being talked
    // with is removed. Neither may move the selection, though the rows shift under it.
    push(line(shaseng, "插话") + fmt::format("s11607 {{ type: 1 rid: {} srv_id: '1' }}", bajie));  // another one comes first now
    run(0.5);
    EXPECT_EQ(text("Text_Name"), name);
    // A line of the open partner joins the talk and is read at once. The one from shaseng did not
    // show up in the talk and counts as unread instead.
    push(line(bailong, "现在"));
    run();
    EXPECT_THAT(talk(), ElementsAre("从前", "现在"));
    EXPECT_EQ(unread(bailong), 0);
    EXPECT_EQ(unread(shaseng), 1);
    // Called for its side effect: it throws away what was recorded so far, so that at(0) below is
    // the line sent from the input.
    requests<msg::c11012>();
    Node& page = shown("HaoYouJieMian");  // the chat panel has such an input, too
    page.find<TextField>("TextField_ShuRu")->setText("你好");
    page.find("Button_FaSong")->tap();
    run();
    EXPECT_EQ(requests<msg::c11012>().at(0).rid(), bailong);
    // Typed but not sent. When the partner is then removed as a friend, the window turns to
    // someone else, and the text must not stay behind for that role.
    page.find<TextField>("TextField_ShuRu")->setText("这话只对你说");
    push(fmt::format("s11607 {{ type: 1 rid: {} srv_id: '1' }}", bailong));
    run(0.5);
    EXPECT_NE(text("Text_Name"), name);
    EXPECT_EQ(page.find<TextField>("TextField_ShuRu")->text(), "") << "nobody else shall get it";
    // Closing must end the chatting state; otherwise later lines would still be taken as read.
    // That is why the last line of shaseng counts as 1.
    UIManager::closeRunningUILayer(kWindow);
    run();
    EXPECT_FALSE(ChatController::getInstance().isChattingFriend());
    EXPECT_EQ(unread(shaseng), 0);
    ChatController::getInstance().say({.rid = shaseng, .srv_id = "1"}, "在吗");
    run();
    EXPECT_EQ(unread(shaseng), 0) << "the own line";
    push(line(shaseng, "在"));
    run();
    EXPECT_EQ(unread(shaseng), 1);
}

TEST_F(Friendship, HeartsBelongToTheRow) {
    // Neither friend is online, so intimacy decides the order: 友6 with 9000, then 友5 with 5000.
    // The latter is also a recent contact, and 5000 makes two hearts.
    know("list { type: 1 list " + role(5, "intimacy: 5000") + "list " + role(6, "intimacy: 9000") + "} list { type: 3 list " +
        role(5, "intimacy: 5000") + "} list { type: 4 }");
    open(kWindow);
    auto& list = *shown("Panel_Zuo").find<ListView>("listview");
    EXPECT_TRUE(list.item(1)->find("Image_HongXin_2")->isShown()) << "of a recent contact, too";
    tap("Button_LieBiao1");
    run(0.5);
    EXPECT_EQ(text("Text_Name"), "友6");
    // Touches the hearts of the second friend, not the row itself. The touch has to select that
    // row, so the hearts must not swallow it.
    touch(*list.item(2)->children()[1]->find("Panel_HongXin"));
    run(0.5);
    EXPECT_EQ(text("Text_Name"), "友5");
}

TEST_F(Friendship, LinesOfAnotherDayHaveTheirDate) {
    // After 31 days back the day of the month is the same again, so code that compared just that
    // number would take the line for one of today and leave out the date.
    const int64_t bajie = somebody(7).rid(), monthAgo = practice.time() - 31 * 86400;  // on the same day of the month
    know("list { type: 1 list " + role(bajie) + "} list { type: 3 list " + role(bajie) + "} list { type: 4 }");
    // Written out in full because line() stamps the present time.
    push(fmt::format(
        "s11012 {{ said {{ flag: 1 rid: {} srv_id: '1' to_rid: {} to_srv_id: '1' srv_time: {} msg {{ type: 1 msg: '早' }} }} }}", bajie,
        rid, monthAgo));
    run();
    open(kWindow);
    EXPECT_THAT(text("TextTime"), HasSubstr("2018-05-2"));
}

TEST_F(Friendship, OnlyFriendsAreTalkedWith) {
    // Role 6 is a recent contact but no friend, role 9 is on the blacklist, and the friend list is
    // empty. So each of the three tabs has its own reason for not showing an input.
    know("list { type: 1 } list { type: 2 list " + role(9) + "} list { type: 3 list " + role(6) + "} list { type: 4 }");
    open(kWindow);
    EXPECT_FALSE(isShown("Node_ShuRu"));
    EXPECT_EQ(text("Text_Null"), "对方还不是您的好友，加为好友后才能私聊");
    tap("Button_LieBiao2");
    run(0.5);
    EXPECT_EQ(text("Text_Null"), "对方在您的黑名单中，无法私聊");
    tap("Button_LieBiao1");
    run(0.5);
    EXPECT_EQ(text("Text_Null"), "请选择一位仙友聊天");
    EXPECT_FALSE(ChatController::getInstance().isChattingFriend());
    // This role is in none of the lists, so the name on the window can come just from the data
    // handed over here.
    PlayerActions::run(PlayerActions::chat, {.rid = 31, .srv_id = "1", .name = "忘川仙子"});  // as the guild's menu offers it
    run(0.5);
    EXPECT_EQ(text("Text_Name"), "忘川仙子");
    EXPECT_EQ(text("Text_Null"), "对方还不是您的好友，加为好友后才能私聊");
}

TEST_F(Friendship, EnemiesAreTracedAndReached) {
    const msg::SceneRole foe = somebody(3, 100);
    // Done on the server's side; the client learns of its new enemy through the messages handled
    // in run().
    Friends::killedBy(player(), foe);
    run();
    const int map = placeOf(player()).map;
    const int64_t gold = RoleController::getInstance().roleAssetsVo.gold;
    // With none of item 23330 at hand, the question below names a price of 20元宝, and the gold must
    // fall by exactly that.
    hold(23330, 0);
    run();
    open(kWindow);
    tap("Button_LieBiao4");
    run(0.5);
    EXPECT_EQ(text("Text_Name"), foe.name()) << "the last kill stands first";
    tap("Button_ZhuiZong");
    run(0.5);
    EXPECT_THAT(asked(), HasSubstr("20元宝"));
    tap("ButtonYes");
    run(1);
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, gold - 20);
    // Read one second after the confirmation, so the run(1) above and this number belong together.
    EXPECT_EQ(friends().getEnemyTraceTime(foe.rid(), "1"), 599);
    EXPECT_FALSE(UIManager::getRunningUILayer(kWindow));
    // The foe is reached without a change of map, and must be found in the same land as the
    // player.
    EXPECT_EQ(placeOf(player()).map, map);
    EXPECT_TRUE(Land::of(player()).cellOf({foe.rid(), foe.srv_id()}));
}

TEST_F(Friendship, IntimacyHasItsLevels) {
    // The cases stand at the thresholds. From 0 it takes 999 to the second level; 1998 is 1 short
    // of the third at 1999; from there 1345 more lead to 3344. The top level has no next one and
    // gets its own text.
    const struct {
        int intimacy;
        const char *name, *next;
    } cases[] = {
        {0, "萍水相逢", "再增加999点可达到“相见恨晚”"},
        {1998, "相见恨晚", "再增加1点可达到“志同道合”"},
        {1999, "志同道合", "再增加1345点可达到“患难与共”"},
        {4'000'000, "誓同生死", "已达到最高等级"},
    };
    for (const auto& c : cases) {
        open(kIntimacy, c.intimacy);
        EXPECT_EQ(text("Text_DengJi"), c.name);
        EXPECT_EQ(text("Text_XiaJi"), c.next);
    }
}

// --- Together

TEST_F(Friendship, TwoPlayersBecomeFriendsWriteAndPart) {
    // No message is pushed by hand in this test: both players go through the practice server, so
    // each step checks what the server tells either side.
    Companion bajie(practice, "八戒", 100);
    bajie.send<msg::c11600>([this](auto& r) { r.add_list()->set_rid(rid); });
    run(1);
    ASSERT_EQ(friends().applyList.size(), 1u);
    friends().c11602(bajie.rid(), "1", true);
    run(1);
    EXPECT_TRUE(friends().isFriend(bajie.rid(), "1"));
    EXPECT_EQ(bajie.heard<msg::s11603>().at(0).role().rid(), rid);
    EXPECT_TRUE(ChatController::getInstance().getChatCacheByRid(bajie.rid(), "1").back()->isAddFriendMsg);

    bajie.leave();
    run(1);
    EXPECT_FALSE(friends().getFriendInfo(bajie.rid(), "1")->is_online);
    // Written while the friend is away, so the server has to keep the line. It is handed over as
    // s11612 when the friend is back and asks for its lists with c11604.
    ChatController::getInstance().say({.rid = bajie.rid(), .srv_id = "1"}, "等你");
    run(1);
    bajie.comeBack();
    bajie.send<msg::c11604>();
    run(1);
    EXPECT_EQ(bajie.heard<msg::s11612>().at(0).list(0).msg(0).msg(), "等你");
    Friends::addIntimacy(player(), bajie.rid(), 120);
    run();
    EXPECT_EQ(friends().getIntimacy(bajie.rid(), "1"), 120);

    // The other side ends the friendship, and it must vanish here without any action of the
    // player. A line sent afterwards is refused by the server.
    bajie.send<msg::c11608>([this](auto& r) { r.set_rid(rid); });
    run(1);
    EXPECT_FALSE(friends().isFriend(bajie.rid(), "1"));
    ChatController::getInstance().say({.rid = bajie.rid(), .srv_id = "1"}, "为何");
    run(1);
    EXPECT_EQ(toast(), "对方拒绝接收您的消息");
}

TEST_F(Friendship, TeammatesAreOfferedInTheFirstDays) {
    Companion bajie(practice, "八戒", 100);
    bajie.send<msg::c11200>([](auto& r) { r.set_type(TeamType::demon), r.set_arge2(20000), r.set_can_auto_join(1); });
    run(0.5);
    // The team id is read from what the companion heard, so its team must have been founded in the
    // run before.
    Neter::send<msg::c11203>(
        [&](auto& r) { r.set_type(1), r.set_role_id(bajie.rid()), r.set_team_id(bajie.heard<msg::s11201>().at(0).team_id()); });
    run(0.5);
    // Plays a dungeon from entry to success with two pushed messages, and tells whether the offer
    // is open afterwards. The longer wait gives the offer time to appear.
    const auto endRun = [this](int dungeon) {
        push(fmt::format("s11102 {{ dung_bid: {} }}", dungeon));
        run();
        push("s11101 { code: 1 }");
        run(2);
        return UIManager::getRunningUILayer(kOffer) != nullptr;
    };
    EXPECT_FALSE(endRun(20200));
    ASSERT_TRUE(endRun(20000));
    EXPECT_THAT(rows("ListView_LieBiao", {"TextName"}), testing::Contains("八戒"));
    tap("Button_QuanBu");
    run(1);
    EXPECT_EQ(bajie.heard<msg::s11601>().size(), 1u);
    push("s12583 { num: 3 }");
    // False also requires that the former offer was closed by Button_QuanBu, since endRun merely
    // looks for an open layer.
    EXPECT_FALSE(endRun(20000));
}

// A plain TEST, because the fixture above enters at level 100 and this one has to start below 10.
TEST(FriendsOfNewcomers, ComeSoonAfterLevelTen) {
    Game game;
    game.practice.isChatQuiet = false;
    game.enter(9);
    game.run(45);
    EXPECT_TRUE(FriendsController::getInstance().applyList.empty());
    game.record().setLev(10);
    game.run(45);
    ASSERT_EQ(FriendsController::getInstance().applyList.size(), 1u);
    // Copied, because the application leaves the list once it is accepted.
    const FriendInfo first = FriendsController::getInstance().applyList[0].role;
    FriendsController::getInstance().c11602(first.rid, first.srv_id, true);
    game.run(150);
    // Becoming friends already puts one line into the talk, so the second has to be written by the
    // new friend.
    EXPECT_GE(ChatController::getInstance().getChatCacheByRid(first.rid, first.srv_id).size(), 2u) << "it writes";
}

// --- Mails

struct Mailbox : testing::Test, Game {
    Mailbox() { enter(60); }
    EmailController& mails() { return EmailController::getInstance(); }
};

TEST_F(Mailbox, MailsBringTheirItemsOnce) {
    // The tags in the title must be shown as they are and not be taken as markup.
    Mails::send(practice, rid, "<b>奖励</b>", "请查收", {{.bid = 21003, .num = 7}});
    hold(21003, 0);
    run();
    open(kWindow, Tag{2});
    EXPECT_EQ(rows("ListView_YouJian", {"Text_BiaoTi"}).at(0), "<b>奖励</b>");
    EXPECT_TRUE(mails().getEmailList().at(0).is_read());
    const int64_t id = mails().getEmailList().at(0).id();
    Button& take = shown<Button>("Button_LingQu");
    // Both taps come before any answer of the server, and a third claim follows by id. The bag
    // must still hold 7 pieces, not 14 or 21.
    take.tap();
    take.tap();
    run(0.5);
    EXPECT_EQ(toast(), "领取成功");
    mails().c10803({id});
    run();
    EXPECT_EQ(record().itemNum(21003), 7);
    const size_t count = mails().getEmailList().size();
    tap("Button_ShanChu");
    run(0.5);
    EXPECT_EQ(mails().getEmailList().size(), count - 1);
    tap("Button_ShanChuYiDu");  // not those with something in them
    run(0.5);
    // What is left after deleting the read mails still holds items, and each such mail counts for
    // the red point even though it may have been read.
    EXPECT_EQ(mails().getRedPointCount(), static_cast<int>(mails().getEmailList().size()));
    tap("Button_QuanBuLingQu");
    run();
    EXPECT_EQ(mails().getRedPointCount(), 0);
    comeBack(31 * 86400);
    EXPECT_TRUE(mails().getEmailList().empty());
}

TEST_F(Mailbox, OnlyReadAndEmptyOnesMakeRoom) {
    const auto count = [this](const char* title) {
        return std::ranges::count(mails().getEmailList(), title, [](const msg::Mail& mail) { return mail.title(); });
    };
    Mails::send(practice, rid, "旧信", "");
    for (int i = 0; i < 60; ++i) Mails::send(practice, rid, "奖励", "", {{.bid = 21003, .num = 1}});
    run();
    // Sixty further mails have come, but the old one is unread and so may not be pushed out. Once
    // all are read, the next mail takes its place, while those with items stay.
    EXPECT_EQ(count("旧信"), 1);
    for (const msg::Mail& mail : mails().getEmailList()) mails().c10802(mail.id());
    run();
    Mails::send(practice, rid, "新信", "");
    run();
    EXPECT_EQ(count("旧信"), 0);
    EXPECT_EQ(count("新信"), 1);
    open(kWindow, Tag{2});  // and is read
    Mails::send(practice, rid, "未读", "");
    run();
    tap("Button_ShanChuYiDu");
    run(0.5);
    EXPECT_EQ(count("新信"), 0);
    EXPECT_EQ(count("未读"), 1);
    comeBack(31 * 86400);
    // After the same 31 days that empty the mailbox in the test above, mails whose items were not
    // taken are still there.
    EXPECT_EQ(count("奖励"), 60);
}

TEST_F(Mailbox, WhatFindsNoRoomInTheBagWaitsThere) {
    constexpr int kBlade = 10047, kPlain = 10001;
    msg::BagItem blade = itemOf(kBlade, 1);
    blade.set_strengthen_level(40);
    blade.add_jewels()->set_bid(20002);
    hold(kBlade, 0);
    // Fills every free cell with a plain piece, so that the blade and one more piece find no room.
    // Both go into the same mail, which therefore has two items.
    record().addItem(kPlain, record().freeCells());
    record().gain({blade});
    record().addItem(kPlain, 1);
    run();
    EXPECT_EQ(record().freeCells(), 0);
    EXPECT_EQ(record().bag().items_size(), record().base().bag_volume());
    const msg::Mail mail = mails().getEmailList().at(0);
    EXPECT_EQ(mail.title(), "背包已满");
    EXPECT_EQ(mail.items_size(), 2);
    mails().c10803({mail.id()});
    run();
    EXPECT_EQ(toast(), "背包空间不足，请先整理背包");
    mails().c10804({mail.id()});  // what holds something can't be thrown away
    // Both pieces of the mail need a cell of their own, so two are freed before it is claimed
    // again.
    record().takeItem(kPlain, 2);
    mails().c10803({mail.id()});
    run();
    const auto piece = std::ranges::find(record().bag().items(), kBlade, &msg::BagItem::bid);
    ASSERT_NE(piece, record().bag().items().end());
    // The level and the jewel show that the mail kept the piece itself, and did not create a new
    // one from its item id.
    EXPECT_EQ(piece->strengthen_level(), 40);
    EXPECT_EQ(piece->jewels_size(), 1);
}

TEST_F(Mailbox, TheFirstOfTheDayIsRewarded) {
    countForRank(player(), RankType::dailyRecharge, 1'000'000);
    // The reward for the ranking is paid when the day changes, so the role has to come back a day
    // later to find it.
    comeBack(86400);
    run(1);
    EXPECT_EQ(mails().getEmailList().at(0).title(), "充值排行奖励");
    EXPECT_TRUE(EmailController::hasItems(mails().getEmailList()[0]));
}
