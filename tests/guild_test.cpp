// The guild: the way into it, its members and their rights, applications, the store, skills and red packets.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/item/ItemTips.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/MainUI.h"
#include "core/pop/PlayerActions.h"
#include "core/system/GetConfig.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "practice/RoleRecord.h"
#include "practice/guild/Guilds.h"
#include "practice/server/Companion.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

namespace {

// Plays a role's life in a guild against the practice server: finding or founding one, its
// officers' rights, the store, skills, red packets and what remains after a lost connection.
// Requests go out through the controller or by tapping, run() brings the answers, and then the
// client's view is held against the server's record. Companions stand for other players on the
// same server, so that a change by one can be seen by another. Where the practice server would
// hardly give the wanted data, as with similar ids, messages are pushed as text instead.
constexpr int kFaction = 346, kJoin = 490, kRedPacks = 473;
constexpr int kCoin = 5, kContrib = 9, kStoreScore = 14;

FactionController& faction() { return FactionController::getInstance(); }
const RoleBaseVo& own() { return RoleController::getInstance().roleBaseVo; }
bool isOpen(int uiId) { return UIManager::getRunningUILayer(uiId); }

struct Guild : testing::Test, Game {
    Guild() { enter(120); }

    // Founds a guild the ordinary way and returns the server's own copy, which tests may change
    // directly. The founding has to succeed, since the result is used without a check: the role
    // must be able to pay, and the name must be free and of at most 7 characters.
    msg::KeptGuild& found(const char* name = "斗战盟") {  // its leader is the role
        faction().c11400(name);
        run();
        return *Guilds::of(player());
    }
    // The position is kept twice on the server, with the guild's member and with the role, and
    // both have to agree. The role's base is then sent, because the client learns of its new
    // position from that.
    void setPosition(int position) {
        Guilds::member(*Guilds::of(player()), player().role().rid())->set_position(position);
        record().base().set_guild_position(position);
        player().send(record().base());
        run();
    }
};

}  // namespace

TEST_F(Guild, IsJoinedFromTheList) {
    open(kFaction);  // without a guild it leads to the list
    EXPECT_FALSE(isOpen(kFaction));
    ASSERT_TRUE(isOpen(kJoin));
    auto& list = shown<ListView>("ListView_1");
    ASSERT_EQ(list.items().size(), 5u);
    requests<msg::c11402>();
    tap("ButtonShenQingRuBang");  // nothing chosen
    run();
    EXPECT_TRUE(requests<msg::c11402>().empty());

    tap("ImageCell");
    EXPECT_EQ(textOf(*shown("PanelMingzi").find("Text")), textOf(*list.item(0)->find("TextName")));
    for (int i = 0; i < 2; ++i) shown("ButtonShenQingRuBang").tap();  // one application
    run(0.5);
    EXPECT_EQ(requests<msg::c11402>().size(), 1u);
    // This guild lets the role in at once, so the answer swaps the windows without an officer.
    EXPECT_NE(own().gid, 0);
    EXPECT_FALSE(isOpen(kJoin));
    EXPECT_TRUE(isOpen(kFaction));
    EXPECT_TRUE(faction().checkFactionIsAlike(own().rid, own().srv_id));
}

TEST_F(Guild, OpensItsWindowWhenAnOfficerLetsTheRoleIn) {
    // With this limit guild 1 doesn't let the role in at once; the approval comes within the 8
    // seconds run below.
    Guilds::find(practice, 1)->mutable_info()->set_power_limit(1);
    open(kJoin);
    faction().c11402(1, "1");
    run();
    EXPECT_EQ(toast(), "申请已发送，请等待审批");
    EXPECT_TRUE(isOpen(kJoin));
    run(8);
    EXPECT_EQ(own().gid, 1);
    EXPECT_FALSE(isOpen(kJoin));
    EXPECT_TRUE(isOpen(kFaction));
}

TEST_F(Guild, IsFoundedForCoinsOrAToken) {
    const int64_t price = guildValue("create_coin").toInt64(), coins = record().asset(kCoin);
    ASSERT_GE(coins, price);
    // The second name has eight characters, one more than allowed. A refusal must cost nothing,
    // which the check after the loop holds.
    const struct {
        const char *name, *told;
    } refused[] = {{"花果山", "已有同名的帮派"}, {"一二三四五六七八", "帮派名称最多7个字"}, {"", "请输入帮派名称"}};
    for (const auto& [name, told] : refused) {
        faction().c11400(name);
        run();
        EXPECT_EQ(toast(), told);
    }
    EXPECT_EQ(record().asset(kCoin), coins);
    open(kJoin);
    tap("ButtonChuangJianBangPai");
    shown<TextField>("Input_Name").setText("斗战盟");
    tap("ButtonYes");
    run(0.5);
    EXPECT_EQ(own().guild_name, "斗战盟");
    EXPECT_EQ(own().guild_position, 1);
    EXPECT_EQ(record().asset(kCoin), coins - price);
    EXPECT_FALSE(isShown("Input_Name"));
    EXPECT_TRUE(isOpen(kFaction));

    // The role has no such token, so the answer is an offer to buy it at 188.
    tap("Button_GaiMing");  // another name takes a token, which is on sale
    shown<TextField>("Input_Name").setText("齐天盟");
    tap("ButtonYes");
    run(0.5);
    EXPECT_EQ(text("Text_JiaGe"), "188");
    UIManager::closeAllRunningUILayer();

    faction().c11409();  // alone, the leader may go: the guild is no more
    run(0.5);
    EXPECT_EQ(own().gid, 0);
    EXPECT_FALSE(isOpen(kFaction));
    hold(23153, 1);
    found("再来盟");
    EXPECT_EQ(own().guild_name, "再来盟");
    // The coins are still those left after the first founding: the token was used in their stead.
    EXPECT_EQ(record().asset(kCoin), coins - price);
    EXPECT_EQ(record().itemNum(23153), 0);
}

TEST_F(Guild, IsKnownThoughTheAnswerGotLost) {
    open(kJoin);
    // The server still founds the guild but its answers don't go out. After the cut the client has
    // to find out what it missed.
    practice.silent = true;
    faction().c11400("斗战盟");
    run(0.5);
    practice.silent = false;
    practice.cut();
    run(15);
    EXPECT_EQ(own().guild_name, "斗战盟");
    EXPECT_EQ(faction().factionInfo.name(), "斗战盟");
    EXPECT_FALSE(isOpen(kJoin));
}

TEST_F(Guild, OfPlayersLivesByItsLeader) {
    const int64_t gid = found().info().gid();
    // A second player on the same practice server, who keeps what it hears until heard() takes it
    // out.
    Companion bajie(practice, "八戒", 120);
    bajie.send<msg::c11402>([&](auto& r) { r.set_gid(gid), r.set_gsrv_id("1"); });
    run(0.5);
    EXPECT_TRUE(faction().redPoint(FactionController::Applications));
    open(kFaction);
    tap("Button_ShenQing");
    run(0.3);
    // Looking at the list puts the red point out, though the application is still undecided.
    EXPECT_FALSE(faction().redPoint(FactionController::Applications));
    tap("ButtonCaoZuo");
    run(0.5);
    EXPECT_EQ(bajie.player().state<msg::s10208>().base().gid(), gid);
    EXPECT_TRUE(isShown("TextKong"));
    ASSERT_TRUE(faction().checkFactionIsAlike(bajie.rid(), "1"));

    faction().c11413(bajie.rid(), "1", 1);  // silenced in the guild's channel, and nowhere else
    run();
    // Throws away earlier chat lines, so that a line found after the next run would have to come
    // from the attempt below.
    bajie.heard<msg::s11010>();
    bajie.send<msg::c11010>([](auto& r) { r.set_channel(GameConfig::ChatChannel::faction); });
    run();
    EXPECT_TRUE(bajie.heard<msg::s11010>().empty());

    faction().c11412(bajie.rid(), "1", 1);  // the lead goes over, and the new leader expels the old one
    run(0.5);
    EXPECT_EQ(own().guild_position, 6);
    bajie.send<msg::c11411>([&](auto& r) { r.set_rid(own().rid), r.set_rsrv_id("1"); });
    run(0.5);
    EXPECT_EQ(own().gid, 0);
    EXPECT_FALSE(isOpen(kFaction)) << "it is no member's any more";
    EXPECT_TRUE(faction().factionMemberList.empty());
    EXPECT_EQ(faction().factionInfo.lev(), 0);
    EXPECT_FALSE(faction().redPoint(FactionController::SignOn) && faction().redPoint(FactionController::SkillUp));
}

TEST_F(Guild, PageFollowsWhoComesAndGoes) {
    const int64_t gid = found().info().gid();
    Companion bajie(practice, "八戒", 120);
    open(kFaction);
    // Joins on the server directly, without an application, so the open page has to follow from
    // what the server sends.
    Guilds::join(practice, *Guilds::find(practice, gid), seenAs(bajie.player()));
    run(0.5);
    EXPECT_EQ(shown<ListView>("ListView").items().size(), 2u);
    EXPECT_EQ(faction().factionInfo.role_count(), 2);
    bajie.leave();
    run(0.5);
    EXPECT_FALSE(
        std::ranges::find(faction().factionMemberList, bajie.rid(), [](const auto& one) { return one.role.rid(); })->role.is_online());
    bajie.comeBack();
    Companion shaseng(practice, "沙僧", 120);
    shaseng.send<msg::c11402>([&](auto& r) { r.set_gid(gid), r.set_gsrv_id("1"); });
    run(0.5);
    EXPECT_TRUE(faction().redPoint(FactionController::Applications));

    PlayerActions::run(PlayerActions::appoint, {.rid = bajie.rid(), .srv_id = "1", .name = "八戒"});
    // The menu of positions is open by now and has to outlive the change of land, since its first
    // row is tapped afterwards.
    Land::enter(player(), 10402);  // a quest walks on through the portal
    run(3);
    shown<ListView>("ListView_1").item(0)->tap();  // the lead is not handed over by a slip
    run(0.3);
    EXPECT_EQ(asked(), "确定将帮主之位传给八戒吗？");
    tap("ButtonYes");
    run(0.5);
    EXPECT_EQ(own().guild_position, 6);
    EXPECT_FALSE(faction().redPoint(FactionController::Applications)) << "they are another one's matter now";

    // The role is expelled between the question and its answer, so the yes comes when there is no
    // guild left to quit.
    tap("Button_TuiChu");
    run(0.3);
    bajie.send<msg::c11411>([&](auto& r) { r.set_rid(own().rid), r.set_rsrv_id("1"); });
    run(0.5);
    EXPECT_FALSE(isOpen(kFaction));
    tap("ButtonYes");  // the question is still there
    run(0.5);
    EXPECT_EQ(toast(), "您还没有帮派");
}

TEST_F(Guild, PagesOfAllMembersFollowItsOfficers) {
    msg::KeptGuild& guild = found();
    Companion bajie(practice, "八戒", 120);
    Guilds::join(practice, guild, seenAs(bajie.player()));
    // The fund and the item below pay for the level and the new name, which the leader couldn't
    // change otherwise.
    guild.mutable_info()->set_fund(1'000'000'000);
    hold(guildValue("guild_name_item").toInt(), 1);
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"position", [&] { faction().c11412(bajie.rid(), "1", 3); }},
        {"silence", [&] { faction().c11413(bajie.rid(), "1", 1); }},
        {"aim", [] { faction().c11415("同去取经"); }},
        {"level", [] { faction().c11417(); }},
        {"entry", [] { faction().c11431(1); }},
        {"limits", [] { faction().c11434(100, 50); }},
        {"name", [] { faction().c11455("取经人"); }},
    };
    run(0.5);
    for (const auto& [what, change] : changes) {
        // heard() empties its list, so both messages must have come since the last round. The
        // first pair comes from joining, the later ones from the requests at the end of the loop.
        const std::string before = bajie.heard<msg::s11405>().back().ShortDebugString() +
            bajie.heard<msg::s11406>().back().ShortDebugString();
        change();
        run(0.5);
        const auto info = bajie.heard<msg::s11405>();
        const auto members = bajie.heard<msg::s11406>();
        ASSERT_FALSE(info.empty()) << what << toast();
        // Both messages are joined because a change may show in just one of them.
        EXPECT_NE(info.back().ShortDebugString() + members.back().ShortDebugString(), before) << what;
        bajie.send<msg::c11405>();
        bajie.send<msg::c11406>();
        run(0.5);
    }
    EXPECT_LT(guild.info().fund(), 1'000'000'000) << "the level has its price";
}

TEST_F(Guild, OldInvitationsAndRequestsBringNobodyBack) {
    msg::KeptGuild& guild = found();
    // The limit is above bajie's 120, so he can't come in by himself and the invitation alone
    // opens the door.
    guild.mutable_info()->set_lev_limit(300);
    Companion bajie(practice, "八戒", 120);
    // Sends the same request each time and tells whether he is in this very guild afterwards, so
    // the call before and the one after his expulsion can be compared.
    const auto joins = [&] {
        bajie.send<msg::c11402>([&](auto& r) { r.set_gid(guild.info().gid()), r.set_gsrv_id("1"); });
        run(0.5);
        return Guilds::of(bajie.player()) == &guild;
    };
    faction().c11420(bajie.rid(), "1");
    run(0.5);
    EXPECT_TRUE(joins());
    bajie.send<msg::c11423>([](auto& r) { r.set_position(5); });
    run(0.5);
    EXPECT_EQ(guild.applys_size(), 1);
    faction().c11411(bajie.rid(), "1");
    run(0.5);
    EXPECT_EQ(guild.applys_size(), 0) << "he would come in again with his position";
    // The invitation was good for one entry: the same request now meets the limit again.
    EXPECT_FALSE(joins());
}

TEST_F(Guild, WhatWasPaidWhileTheConnectionDroppedIsKnown) {
    found();
    const int bid = GetConfig("guildSkill")["allSkillBids"].at(0).toInt();
    practice.silent = true;
    faction().c11427(bid);
    faction().c11452();
    run(0.5);
    practice.cut();  // and with it the answers
    practice.silent = false;
    // The client must not know yet, otherwise the checks after coming back would prove nothing.
    ASSERT_EQ(faction().skillLev(bid), 0);
    run(10);
    EXPECT_EQ(faction().skillLev(bid), 1);
    EXPECT_TRUE(faction().isSignOn());
}

TEST_F(Guild, IsStillThereTheNextDay) {
    found();
    faction().c11452();
    run(0.5);
    EXPECT_TRUE(faction().isSignOn());
    EXPECT_EQ(faction().factionInfo.fund(), 100);
    comeBack(86400);
    EXPECT_EQ(own().guild_name, "斗战盟");
    EXPECT_EQ(faction().factionInfo.name(), "斗战盟");
    EXPECT_FALSE(faction().isSignOn());
    EXPECT_TRUE(faction().redPoint(FactionController::SignOn));
}

TEST_F(Guild, MenuOfAMemberOffersWhatTheOwnPositionMayDo) {
    Guilds::join(practice, *Guilds::find(practice, 2), seenAs(player()));
    run();
    // 6 is a common member who may do none of this, 4 may only expel, and 2 may do all three.
    const struct {
        int position;
        bool appoints, silences, expels;
    } cases[] = {{6, false, false, false}, {4, false, false, true}, {2, true, true, true}};
    for (const auto& [position, appoints, silences, expels] : cases) {
        setPosition(position);
        open(kFaction);
        auto& list = shown<ListView>("ListView");
        list.jumpToPercent(100);
        run();
        list.item(list.items().size() - 2)->tap();  // a common member; the last may be the role
        run(0.3);
        std::string entries;
        for (const std::string& entry : rows("ListView_1", {"Text1"})) entries += entry + "|";
        EXPECT_EQ(entries.find("任  命") != entries.npos, appoints) << position << entries;
        EXPECT_EQ(entries.find("禁  言") != entries.npos, silences) << position;
        EXPECT_EQ(entries.find("逐  出") != entries.npos, expels) << position;
        UIManager::closeAllRunningUILayer();
        // The menu may outlast the windows, and the next round needs one made for its own
        // position.
        if (PlayerActions::menu) PlayerActions::menu->removeUI(false);
        run();
    }
}

TEST_F(Guild, ApplicationsOfSimilarIdsAreKeptApart) {
    found();
    open(kFaction);
    tap("Button_ShenQing");
    run(0.3);
    // rid and server written one after the other give 123 both for 1 with 23 and for 12 with 3, so
    // a key without a separator would mix them up. The third entry is the first person again,
    // asking for a position.
    push(
        "s11403 { applys { rid: 1 rsrv_id: '23' name: '甲' lev: 100 } applys { rid: 12 rsrv_id: '3' name: '乙' lev: 100 } applys { rid: 1 "
        "rsrv_id: '23' name: '甲' lev: 100 position: 3 } }");
    run();
    EXPECT_EQ(rows("ListView_1", {"TextName", "TextZhiWu"}), (std::vector<std::string>{"甲 申请入帮", "乙 申请入帮", "甲 申请长老"}));
    tap("ButtonCaoZuo");
    EXPECT_EQ(textOf(*shown<ListView>("ListView_1").item(0)->find("TextCaoZuo")), "已同意");
    push("s11404 { code: 1 rid: 12 rsrv_id: '3' }");
    run();
    EXPECT_EQ(rows("ListView_1", {"TextName", "TextZhiWu"}), (std::vector<std::string>{"甲 申请入帮", "甲 申请长老"}));
    // Taking someone in settles his wish to join, not his wish for a position, so that row stays.
    push("s11419 { code: 1 apply_roles { rid: 1 rsrv_id: '23' } }");  // all were taken in
    run();
    EXPECT_EQ(rows("ListView_1", {"TextName", "TextZhiWu"}), (std::vector<std::string>{"甲 申请长老"}));
}

TEST_F(Guild, ListTellsTheGroupOfTheLeague) {
    open(kJoin);
    // Within one server there are two leagues, ending at places 4 and 8; between servers there are
    // four, ending at 4, 8, 12 and 16. Beyond them, or without an earlier war, the row shows the
    // power, 777.
    const struct {
        bool isBetweenServers, wasWar;
        int seq;
        const char* told;
    } cases[] = {{false, true, 4, "天级联赛"}, {false, true, 8, "地级联赛"}, {false, true, 9, "777"}, {false, false, 1, "777"},
        {true, true, 4, "神级联赛"}, {true, true, 8, "仙级联赛"}, {true, true, 12, "天级联赛"}, {true, true, 16, "地级联赛"},
        {true, true, 17, "777"}, {true, false, 1, "777"}};
    for (const auto& [isBetweenServers, wasWar, seq, told] : cases) {
        // Holds the hook for one round: it ends with the loop body, so the next case starts
        // without it.
        Owner war;
        if (isBetweenServers) Hooks::isBattleSrvOpen.provide(war, [] { return true; });
        UIManager::closeRunningUILayer(kJoin);
        // view_seq is the rank shown, while seq picks the league. The 55 members are shown as 50,
        // the most there may be.
        practice.answerOnce("c11401",
            fmt::format(
                "s11401 {{ is_war_before: {} guilds {{ name: '天宫' seq: {} power_sum: 777 role_count: 55 role_max: 50 view_seq: 4 }} }}",
                wasWar ? 1 : 0, seq));
        open(kJoin);
        EXPECT_EQ(rows("ListView_1", {"TextRank", "TextBangZhuName", "TextRenShu"}), std::vector{fmt::format("4 {} 50/50", told)}) << seq;
    }
}

TEST_F(Guild, RedDotsLightTheIconOfMembersOnly) {
    // Keeps the last state sent for id 104, so it tells whether the icon is lit.
    struct Icon : Listening<Owner> {
        bool isLit = false;
        Icon() {
            on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
                if (tips.id == 104) isLit = tips.state;
            });
        }
    } icon;
    using F = FactionController;
    faction().setRedPoint(F::NoFaction, false);
    // A red point meant for members doesn't light the icon while the role has no guild; the one
    // for having none does.
    faction().setRedPoint(F::League, true);
    EXPECT_FALSE(icon.isLit);
    faction().setRedPoint(F::NoFaction, true);
    EXPECT_TRUE(icon.isLit);
    found();
    run();
    EXPECT_FALSE(faction().redPoint(F::NoFaction));
    faction().setRedPoint(F::League, true);
    EXPECT_TRUE(icon.isLit);

    // Five of the material are too few. Each count gets some seconds, as the red point doesn't
    // follow the bag at once.
    for (const auto& [held, isDue] : {std::pair(5, false), {6, true}}) {
        hold(23150, held);
        run(6);
        EXPECT_EQ(faction().redPoint(F::BossMaterial), isDue) << held;
    }
}

TEST_F(Guild, StoreTakesAndGivesEquipmentForPoints) {
    msg::KeptGuild& guild = *Guilds::find(practice, 3);
    Guilds::join(practice, guild, seenAs(player()));
    run();
    open(kFaction, Tag{2});
    ASSERT_GT(guild.items_size(), 0);
    const auto held = RoleBagController::getInstance().getFactionBoxList();
    ASSERT_FALSE(held.empty());
    const int64_t points = record().asset(kStoreScore);
    const int bid = held.front()->bid;
    ItemTips{.bid = bid, .item = *held.front(), .uiId = 34602}.show();  // as a touch on it does
    run(0.3);
    shown<ListView>("ListView_Button").item(0)->find("Button_MuBan")->tap();
    run(0.5);
    // A copy, because the piece leaves the guild's store further down while its id is still
    // needed.
    const msg::BagItem given = *guild.items().rbegin();
    const int64_t worth = FactionController::storeScore(given)["donateScore"].toInt64();
    EXPECT_EQ(given.bid(), bid);
    EXPECT_EQ(record().asset(kStoreScore), points + worth);
    EXPECT_EQ(shown<ListView>("ListView_JiLu").items().size(), 1u);

    faction().c11437(given.id(), 1);
    run(0.5);
    EXPECT_EQ(record().asset(kStoreScore), points);
    EXPECT_EQ(record().itemNum(bid), 1);
    EXPECT_TRUE(std::ranges::find(record().bag().items(), bid, &msg::BagItem::bid)->bind()) << "it isn't sold on";
    faction().c11437(given.id(), 1);  // somebody was faster
    run(0.5);
    EXPECT_EQ(toast(), "该物品已被他人兑换");
    EXPECT_EQ(record().asset(kStoreScore), points);

    faction().c11438({guild.items(0).id()});  // for officers
    run();
    EXPECT_EQ(toast(), "权限不足");
}

TEST_F(Guild, SkillsAreLearntForContribution) {
    found();
    open(kFaction, Tag{3});
    const int64_t power = RoleController::getInstance().roleInfoVo.power, contrib = record().asset(kContrib);
    ASSERT_TRUE(faction().redPoint(FactionController::SkillUp));
    tap("Button_ShengJi");
    run(0.5);
    EXPECT_EQ(faction().skillLev(1), 1);
    // The first level costs 40.
    EXPECT_EQ(record().asset(kContrib), contrib - 40);
    EXPECT_GT(RoleController::getInstance().roleInfoVo.power, power);
    EXPECT_EQ(text("Text_DengJi"), "Lv.1");
    // Adding the negative of what is held leaves exactly 0, so no skill can be paid for.
    record().addAsset(kContrib, -record().asset(kContrib));
    run(6);
    EXPECT_FALSE(faction().redPoint(FactionController::SkillUp));
}

TEST_F(Guild, RedPacketsAreSharedAmongMembers) {
    msg::KeptGuild& guild = found();
    Companion bajie(practice, "八戒", 120);
    Guilds::join(practice, guild, seenAs(bajie.player()));
    record().base().set_vip_lv(4);
    Companion shaseng(practice, "沙僧", 120);
    Guilds::join(practice, guild, seenAs(shaseng.player()));
    const int64_t gold = record().asset(2);
    faction().c11479(50, 2, "<b>恭喜</b>");
    run(0.5);
    EXPECT_EQ(record().asset(2), gold - 50);
    // With the first 50 that makes 1950 today, so 51 more would come to 2001, one above the limit.
    player().timesToday("red packet gold") += 1900;
    faction().c11479(51, 2, "");
    run(0.5);
    EXPECT_EQ(record().asset(2), gold - 50) << "2000 a day";
    EXPECT_TRUE(faction().redPoint(FactionController::RedPacks));
    const auto pack = bajie.heard<msg::s11483>().at(0).red_list(0);
    for (int i = 0; i < 2; ++i)
        bajie.send<msg::c11477>(
            [&](auto& r) { r.set_id(pack.id()), r.set_rid(pack.rid()), r.set_srv_id("1"), r.set_timeout(pack.timeout()); });
    run(0.5);
    const auto opened = bajie.heard<msg::s11477>();
    ASSERT_EQ(opened.size(), 2u);
    EXPECT_GT(opened[0].gold(), 0);
    EXPECT_EQ(opened[1].list_size(), 1) << "a second time it only shows";

    open(kRedPacks);
    // The tags of the greeting are shown as plain text, and one of two shares is left.
    EXPECT_EQ(rows("ListView", {"Text_ZhuFu", "Text_ShengYu"}), std::vector<std::string>{"<b>恭喜</b> 剩余1/2"});
    tap("Button_Kai");
    run(0.5);
    // 50 were paid and the role gets the share the other one left: gold - 50 + (50 - first share).
    EXPECT_EQ(record().asset(2), gold - opened[0].gold());
    EXPECT_FALSE(faction().redPoint(FactionController::RedPacks));
    EXPECT_EQ(shaseng.heard<msg::s11483>().back().red_list(0).left(), 0) << "nothing is left for him";
}

TEST_F(Guild, EachDayHasItsOwnRedPackets) {
    open(kRedPacks);
    practice.answerOnce("c11480", "s11480 { times: 7 gold: 70 }");
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run(0.5);
    EXPECT_EQ(text("Text_ShengYuCiShu"), "今日还可发7个红包，共70元宝");
}

TEST_F(Guild, ASecondTapGivesNoOtherRedPacket) {
    found();
    record().base().set_vip_lv(4);
    player().send(record().base());
    run();
    open(kRedPacks);
    tap("Button_Fa");
    run(0.3);
    tap("ButtonYes");
    // The question goes at once, before any answer, so a second tap finds no button.
    EXPECT_FALSE(isShown("ButtonYes"));
    run(10);
    ASSERT_EQ(Guilds::of(player())->packs_size(), 1);
    EXPECT_EQ(Guilds::of(player())->packs(0).takers_size(), 0) << "the guild has no other members";
}

TEST_F(Guild, RedPacketsOfSimilarIdsAreKeptApart) {
    found();
    // Here id and timeout give 123 both ways, 1 with 23 and 12 with 3. Status 2 lights the red
    // point, so setting the first packet to 3 must leave it lit for the second.
    push(
        "s11482 { red_list { id: 1 timeout: 23 rid: 4 srv_id: '5' status: 2 } red_list { id: 12 timeout: 3 rid: 4 srv_id: '5' status: 2 } "
        "}");
    run();
    push("s11483 { red_list { id: 1 timeout: 23 rid: 4 srv_id: '5' status: 3 } }");
    run();
    EXPECT_TRUE(faction().redPoint(FactionController::RedPacks));
    push("s11483 { red_list { id: 12 timeout: 3 rid: 4 srv_id: '5' status: 1 } }");  // another one's, not given yet
    run();
    EXPECT_FALSE(faction().redPoint(FactionController::RedPacks));
    // s11483 adds to what is known while s11482 replaces it, so the empty one also drops packet
    // 13.
    push("s11483 { red_list { id: 13 rid: 4 srv_id: '5' status: 2 } } s11482 {}");
    EXPECT_FALSE(faction().redPoint(FactionController::RedPacks)) << "the whole list has it no more";
}

TEST_F(Guild, CallsForMembersWithALink) {
    found();
    Companion bajie(practice, "八戒", 120);
    faction().c11432();
    run(0.5);
    const auto lines = bajie.heard<msg::s11010>();
    ASSERT_EQ(lines.size(), 1u);
    const auto* link = ChatLinks::find(lines[0].said().msg(), GameConfig::ChatEvent::factionrecurit);
    ASSERT_TRUE(link);
    // Builds the text that a click on the link hands over: the event and both arguments, parted by
    // bars.
    const std::string href = fmt::format("{}|{}|{}", static_cast<int>(GameConfig::ChatEvent::factionrecurit), link->arg(0), link->arg(1));
    ChatLinks::hrefFunc(href);
    EXPECT_EQ(toast(), "您已在该帮派中");
    faction().c11409();
    run(0.5);
    requests<msg::c11402>();
    ChatLinks::hrefFunc(href);
    run();
    EXPECT_EQ(requests<msg::c11402>().size(), 1u);
}

TEST_F(Guild, PeopleApplyToAnOfficerAndInviteWhoHasNone) {
    // Lets the practice server's people speak up, which brings first an invitation and, once the
    // role leads the guild, applications.
    practice.isChatQuiet = false;
    run(45);
    EXPECT_NE(asked().find("邀请您加入帮派"), std::string::npos);
    tap("ButtonYes");
    run(0.5);
    EXPECT_NE(own().gid, 0);
    setPosition(1);
    Guilds::of(player())->mutable_info()->set_limit_select(0);
    run(45);
    EXPECT_TRUE(faction().redPoint(FactionController::Applications));
    EXPECT_GT(Guilds::of(player())->applys_size(), 0);
}

TEST_F(Guild, FeastTakesSpokenAnswersWhileItRuns) {
    EXPECT_FALSE(Hooks::answerDinner("孙悟空"));
    // end_ts lies far ahead, so the feast counts as running; the empty message below ends it.
    push("s11486 { end_ts: 2000000000 }");
    run();
    EXPECT_TRUE(Hooks::answerDinner("孙悟空"));
    push("s11486 {}");
    run();
    EXPECT_FALSE(Hooks::answerDinner("孙悟空"));
}
