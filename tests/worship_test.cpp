// The worship of the kings, at the statues of the server's guild leaders and those of other servers.
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/BarrageManager.h"
#include "core/pop/IconMenu.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/guild/KingWorshipController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "practice/guild/GuildWar.h"
#include "practice/guild/Guilds.h"
#include "practice/server/Companion.h"
#include "practice/world/Fields.h"
#include "tests/Game.h"

namespace {

// The first opening lasts from second 180 to 780, and the second one begins at 180 + 900 = 1080;
// the tests name their moments as offsets from these.
constexpr double kBegin = 3 * 60, kMinutes = 10 * 60,
                 kRound = 15 * 60;  // seconds after the start of the server; the next opening is for all servers
constexpr int kEntry = 560, kInfo = 529;

struct Worshippers : testing::Test, Game {
    Worshippers() {
        practice.isChatQuiet = true;
        enter(120);
        // Day 4 is the first on which the worship is open; the first test sets it back to 3 to be
        // refused.
        OpenDays::set(player(), 4);
        run(0.5);
    }
    KingWorshipController& worship = KingWorshipController::getInstance();
    static int map() { return SceneController::getInstance().sceneBid; }
    void runTo(double second) { run(second - practice.now()); }
    // Goes the way a player does, through the entry window, and leaves 3 seconds for the change of
    // map. It asserts nothing, since the first test also uses it to be turned away.
    void go(double second = kBegin + 2) {
        runTo(second);
        open(kEntry);
        tap("Button_QianWang");
        run(3);
    }
    // Collects the statues depth first, in the order of the children, so an index here is also an
    // index into worship_roles of the message. Without a map the list is empty.
    std::vector<Node*> statues() {
        std::vector<Node*> found;
        const auto search = [&found](auto& self, Node& node) -> void {
            if (auto* window = dynamic_cast<UIer*>(&node); window && window->layerName() == "kingWorship.WorshipObj")
                found.push_back(&node);
            for (const auto& child : node.children()) self(self, *child);
        };
        if (GetMap()) search(search, *GetMap());
        return found;
    }
    // Looks inside the given button, because the flower and the egg button each have a text of
    // this name. Gives what is left and the total, such as "1/2".
    std::string left(const char* button) { return textOf(*shown(button).find("Text_CiShu")); }
    std::string cd(const char* button) { return textOf(*shown(button).find("CDText")); }
};

}  // namespace

TEST_F(Worshippers, GoThereFromTheFourthDayOn) {
    runTo(kBegin - 10);
    open(kEntry);
    EXPECT_EQ(text("Title_DengJi"), "110级");
    tap("Button_QianWang");
    EXPECT_EQ(toast(), "王者膜拜尚未开启");
    // On day 3 the opening at 180 has begun, yet go() must lead only to a toast, and the activity
    // and its icon stay away.
    OpenDays::set(player(), 3);
    go();
    EXPECT_EQ(toast(), "开服第4天开启王者膜拜");
    EXPECT_FALSE(DailyController::getInstance().isActOpen(GameConfig::ActivityIconId::kingWorship));
    EXPECT_FALSE(IconMenu::get()->getIconByName("BtnWangZheMoBai"));
    OpenDays::set(player(), 4);
    const int home = map();
    go();
    EXPECT_EQ(map(), Fields::kWorship);
    EXPECT_EQ(statues().size(), 3U);
    EXPECT_FALSE(isShown("ButtonSkill1"));  // other buttons stand there
    EXPECT_FALSE(isShown("PanelTask"));
    tap("Button_TuiChu");  // without a question
    run(3);
    EXPECT_EQ(map(), home);
    EXPECT_TRUE(isShown("ButtonSkill1"));
    EXPECT_TRUE(isShown("PanelTask"));
    EXPECT_FALSE(isShown("Button_SongHua"));
    EXPECT_TRUE(statues().empty());
    // 302 seconds is well before 780, so the icon of the worship must remain while that of the
    // other activity is missing.
    runTo(5 * 60 + 2);  // another activity begins, for which the role is too young
    EXPECT_TRUE(IconMenu::get()->getIconByName("BtnWangZheMoBai"));
    EXPECT_FALSE(IconMenu::get()->getIconByName("BtnSanJieDouFa"));
}

TEST_F(Worshippers, BringFlowersAndEggsToTheSelectedStatue) {
    go();
    const auto inOrder = statues();  // what stands in front is drawn last
    tap("Button_SongHua");
    EXPECT_EQ(toast(), "请先点击一座帮主雕像");
    EXPECT_TRUE(requests<msg::c14002>().empty());
    ASSERT_EQ(inOrder.size(), 3U);
    inOrder[1]->tap();
    ASSERT_TRUE(worship._currSelect);
    EXPECT_EQ(worship._currSelect->seq(), worship._worshipInfo.worship_roles(1).seq());
    for (int i = 0; i < 2; ++i) tap("Button_SongHua");  // too fast: one counts
    run(0.5);
    EXPECT_EQ(left("Button_SongHua"), "1/2");
    EXPECT_EQ(cd("Button_SongHua"), "10");
    EXPECT_TRUE(shown<Button>("Button_SongHua").isGrey());
    run(10.5);
    EXPECT_EQ(cd("Button_SongHua"), "");
    EXPECT_FALSE(shown<Button>("Button_SongHua").isGrey());
    tap("Button_SongHua");
    // Eggs have their own count and wait: right after a flower one is still taken, which leaves 2
    // of 3.
    tap("Button_RengJiDan");
    run(0.5);
    EXPECT_EQ(left("Button_SongHua"), "0/2");
    EXPECT_EQ(cd("Button_SongHua"), "");  // none is left to wait for
    EXPECT_TRUE(shown<Button>("Button_SongHua").isGrey());
    EXPECT_EQ(left("Button_RengJiDan"), "2/3");
    EXPECT_EQ(textOf(*shown("Panel_Zuo").find("Text_MoBai")), "0/2");
    const int64_t exp = worship._worshipInfo.exp_radio();
    run(5);
    EXPECT_EQ(player().state<msg::KeptWorship>().exp(), exp);
    EXPECT_NE(text("Text_JingYan_0"), "0");

    player().state<msg::KeptWorship>().set_flower_cnt(1);
    player().send(worship._worshipInfo);  // told anew: in place of the former
    run(0.5);
    // Were the second message added to the first, six statues would stand here.
    EXPECT_EQ(statues().size(), 3U);
    shown("worshipOperate").find("Button_ShouQi")->tap();
    run(0.5);
    EXPECT_LT(shown("Panel_Zuo").position().x, -200);
}

TEST_F(Worshippers, ReadAndWriteComments) {
    Companion bajie(practice, "<b>八戒", 120);
    go();
    statues().at(0)->tap();
    open(kInfo);
    EXPECT_EQ(text("Text_NiCheng"), worship._currSelect->head_name());
    EXPECT_TRUE(shown<ListView>("ListView_PingLun").items().empty());
    tap("Button_DianPing");
    EXPECT_EQ(toast(), "请先输入内容");
    // These are 21 characters, of which the field keeps 20; the limit counts characters, not
    // bytes, of which each takes three in UTF-8.
    shown<TextField>("TextField_ShuRu").setText("一二三四五六七八九十一二三四五六七八九十一");
    EXPECT_EQ(characterCount(shown<TextField>("TextField_ShuRu").text()), 20U);
    shown<TextField>("TextField_ShuRu").setText("<font size='90'>好");
    tap("Button_DianPing");
    run(0.5);
    ASSERT_EQ(shown<ListView>("ListView_PingLun").items().size(), 1U);
    // The tag must be found in the shown text as it was typed, not be taken as markup.
    EXPECT_NE(textOf(*shown<ListView>("ListView_PingLun").item(0)->children().back()).find("<font size='90'>好"), std::string::npos);
    EXPECT_EQ(shown<TextField>("TextField_ShuRu").text(), "");
    EXPECT_EQ(text("Text_DianPing"), "点评(300)");
    tap("Button_KuaiJieDianPing");
    // The ready-made comments share the wait of the typed ones: the tap is refused, but the panel
    // still closes.
    shown<ListView>("ListView_KuaiJie").item(0)->tap();
    EXPECT_EQ(toast(), "稍后才能再次点评");
    EXPECT_FALSE(isShown("Panel_KuaiJieShuRu"));

    const int64_t leader = worship._currSelect->head_rid();
    bajie.send<msg::c14001>();
    run(1);
    // The companion's wait is its own, so its comment is accepted while the player still has to
    // wait.
    bajie.send<msg::c14003>([&](auto& r) { r.set_msg("不过如此"), r.set_rid(leader), r.set_srv_id("1"); });
    run(0.5);
    tap("Button_Guan");
    open(kInfo);
    const auto& lines = shown<ListView>("ListView_PingLun").items();
    ASSERT_EQ(lines.size(), 2U);
    EXPECT_NE(textOf(*lines[0]->children().front()).find("<b>八戒"), std::string::npos);  // the latest first
}

TEST_F(Worshippers, WriteAManifestoOnTheirOwnStatue) {
    FactionController::getInstance().c11400("斗战盟");
    // The guild must exist before the next line, which dereferences Guilds::of(player()). The
    // victory is set before the opening at 180, whose list of leaders is then to hold the player.
    run();
    KingPalace::won(practice, GuildWar::known(*Guilds::of(player())));
    runTo(kBegin + 2);
    UIManager::closeAllRunningUILayer();  // that tell of the victory
    worship.c14001();
    run(3);
    const auto& leaders = worship._worshipInfo.worship_roles();
    const auto own = std::ranges::find(leaders, rid, &msg::WorshipRole::head_rid);
    ASSERT_NE(own, leaders.end());
    EXPECT_EQ(own->guild_name(), "斗战盟");
    // Roles and statues share their order, so the place in the message gives the statue to tap.
    statues().at(static_cast<size_t>(own - leaders.begin()))->tap();
    EXPECT_TRUE(worship.isMe());
    EXPECT_EQ(textOf(*shown("Button_PingLun").find("Text_PingLun")), "宣言");
    open(kInfo);
    tapBeside();  // the news of the palace
    tap("Button_KuaiJieDianPing");
    // On the own statue a ready-made phrase becomes the manifesto and does not go into the list of
    // comments.
    shown<ListView>("ListView_KuaiJie").item(1)->tap();
    run(0.5);
    EXPECT_EQ(text("Text_XuanYan"), "凌霄宝殿，吾帮坐镇！");
    EXPECT_TRUE(shown<ListView>("ListView_PingLun").items().empty());
    tap("Button_Guan");
    open(kInfo);
    EXPECT_EQ(text("Text_XuanYan"), "凌霄宝殿，吾帮坐镇！");  // also when it opens again
}

TEST_F(Worshippers, MeetTheLeadersOfAllServersUntilItEnds) {
    const int home = map();
    go();
    tap("Button_DanMu");
    EXPECT_FALSE(BarrageManager::isBarrageVisible());
    statues().at(0)->tap();
    runTo(kBegin + kMinutes - 29.5);
    EXPECT_TRUE(isShown("Text_Miao"));  // on the exit
    open(kInfo);
    tap("Button_WanFaJieShao");
    EXPECT_TRUE(isShown("GuiZeShuoMing"));
    runTo(kBegin + kMinutes + 4);
    EXPECT_FALSE(isShown("GuiZeShuoMing"));
    EXPECT_EQ(map(), home);
    EXPECT_FALSE(isShown("Text_Miao"));

    go(kBegin + kRound + 2);
    EXPECT_EQ(map(), Fields::kWorldWorship);
    EXPECT_EQ(statues().size(), 5U);
    // Nothing of the first round may carry over: no selection, the barrage is visible again, and
    // the flowers are back at two.
    EXPECT_FALSE(worship._currSelect);
    EXPECT_TRUE(BarrageManager::isBarrageVisible());
    EXPECT_EQ(text("Text_DanMuKaiGuan"), "弹幕开");
    EXPECT_EQ(left("Button_SongHua"), "2/2");
    practice.cut();
    // After the cut the role must stand on the same map 8 seconds later, with five statues, not
    // ten.
    run(8);
    EXPECT_EQ(map(), Fields::kWorldWorship);
    EXPECT_EQ(statues().size(), 5U);
    EXPECT_TRUE(isShown("Button_SongHua"));
}
