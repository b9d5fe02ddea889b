// The guild's boss and its feast, with the people of the practice server.
#include "core/figure/Role.h"
#include "core/system/GetConfig.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "practice/RoleRecord.h"
#include "practice/guild/Guilds.h"
#include "practice/world/Fields.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// Both are compared with practice.now(), so the feast begins at second 120 and the boss at second
// 420; a test that waits for the boss has already passed the beginning of the feast.
constexpr double kFeast = 2 * 60, kBoss = 7 * 60;  // seconds after the start of the server
constexpr int kFood = 23150;

struct GuildFeasts : testing::Test, Game {
    GuildFeasts() {
        enter(220);
        // Only a role whose gid is 0 joins the first guild of the list; one that already has a
        // guild stays in it.
        if (!record().base().gid()) Guilds::join(practice, *Guilds::all(practice).mutable_guilds(0), seenAs(player()));
        run(1);
    }
    // Takes a point in time, not a duration: at second 1, runTo(122) runs 121 seconds. A moment
    // that has already passed gives 0 instead of a negative time.
    void runTo(double second) { run(std::max(second - practice.now(), 0.0)); }
    static FactionController& guild() { return FactionController::getInstance(); }
    static int map() { return SceneController::getInstance().sceneBid; }
    // The tab is the second part of the tag: 1 brings the boss, 2 the feast. The second that runs
    // here lets callers tap at once.
    void openPage(int tab) {
        open(346, Tag{4, tab});
        run(1);
    }
};

}  // namespace

TEST_F(GuildFeasts, BossIsFedAndGrows) {
    EXPECT_TRUE(guild().redPoint(FactionController::BossMaterial));  // it came with some
    hold(kFood, 30);
    openPage(1);
    const int64_t before = guild()._bossExp;
    tap("Button_TiJiao");
    run(1);
    EXPECT_EQ(guild()._bossExp, before + 30);
    EXPECT_EQ(record().itemNum(kFood), 0);
    EXPECT_EQ(shown<ListView>("ListView_JiLu").items().size(), 1U);
    hold(kFood, 800);  // more than the level needs
    run(1);
    // The 800 raise the level, yet the count reads before + 30 again: what the boss had already
    // eaten is carried into the new level, not set to 0.
    tap("Button_TiJiao");
    run(1);
    EXPECT_EQ(guild()._bossLev, 2);
    EXPECT_EQ(guild()._bossExp, before + 30);
    tap("Button_TiJiao");  // nothing is left
    run(1);
    EXPECT_EQ(toast(), "没有可以提交的首领精魄");
    EXPECT_EQ(guild()._bossLev, 2);
}

TEST_F(GuildFeasts, BossIsSlainFromItsPageToTheLoot) {
    const int home = map();
    guild().c11444();
    run(0.5);
    EXPECT_EQ(toast(), "帮派首领尚未现身");
    runTo(kBoss + 2);
    EXPECT_TRUE(guild().redPoint(FactionController::BossOpen));
    openPage(1);
    tap("Button_JinRu");
    run(3);
    ASSERT_EQ(map(), Fields::kDen);
    // -1 means that the fight is undecided; it becomes 1 when the boss is slain and 0 when its
    // time runs out.
    EXPECT_EQ(guild()._bossKill, -1);
    EXPECT_FALSE(isShown("Image_PingJia"));  // before it rises
    HangUpController::getInstance().startHangUp(HangUpType::Attack);
    run(35);
    EXPECT_TRUE(isShown("Image_PingJia"));
    practice.cut();  // and it is back in the fight
    run(10);
    ASSERT_EQ(map(), Fields::kDen);
    EXPECT_TRUE(isShown("Image_PingJia"));
    const int64_t contrib = record().asset(9);
    // Waits at most 80 * 3 = 240 seconds and stops at the first result, so the check below tells a
    // victory from a fight that never ended.
    for (int i = 0; i < 80 && guild()._bossKill == -1; ++i) run(3);
    ASSERT_EQ(guild()._bossKill, 1);
    run(1);
    EXPECT_GT(record().asset(9), contrib);
    EXPECT_TRUE(isShown("Text_Miao"));  // until it leaves by itself
    run(25);
    EXPECT_EQ(map(), home);
    guild().c11444();  // once each time
    run(0.5);
    EXPECT_EQ(toast(), "本次帮派首领挑战已经结束");
    guild().c11409();
    run(0.5);
    // The one fight belongs to the role and not to its guild, so a change of guild must not open
    // the den again.
    Guilds::join(practice, *Guilds::find(practice, 3), seenAs(player()));  // also with another guild
    guild().c11444();
    run(3);
    EXPECT_EQ(map(), home);
}

TEST_F(GuildFeasts, BossThatIsNotSlainInTimeEndsTheFight) {
    const int home = map();
    runTo(kBoss + 240);
    guild().c11444();
    run(3);
    ASSERT_EQ(map(), Fields::kDen);
    for (int i = 0; i < 40 && guild()._bossKill == -1; ++i) {
        // Full health every two seconds keeps the boss alive until its time is up. The pointer is
        // null while no beast is near, and the loop gives up after 40 * 2 = 80 seconds.
        if (Land::Beast* boss = Land::of(player()).beastNear({56, 46}, 1000)) boss->look.set_hp(boss->look.hp_max());
        run(2);
    }
    EXPECT_EQ(guild()._bossKill, 0);
    EXPECT_TRUE(UIManager::getRunningUILayer(347));
    run(8);
    EXPECT_EQ(map(), home);
}

TEST_F(GuildFeasts, FeastIsHeldFromItsPageToTheEnd) {
    const int home = map();
    runTo(kFeast + 2);
    openPage(2);
    tap("Button_GuiZe");
    run(1);
    tap("Button_know");
    run(0.5);
    tap("Button_JinRu");
    run(3);
    ASSERT_EQ(map(), Fields::kCourt);
    run(15);
    EXPECT_LE(MapPoint::getDistance(GetRole()->getGridPos(), {84, 19}), 3);  // it has walked to the tables

    for (int cup = 1; cup <= 4; ++cup) {
        // Six seconds pass between two cups, and after the fourth the button is locked.
        tap("Button_YinJiu");
        run(6);
        EXPECT_EQ(guild()._dinnerDrink, cup);
    }
    EXPECT_FALSE(shown<Button>("Button_YinJiu").isTouchable());

    // Once by the button, once in the guild's chat, and once wrong.
    const auto next = [this] {
        // A new question is known by its new endTime, not by its text. If none comes within 60
        // seconds, the old one is returned.
        const int64_t last = guild()._dinnerQuestion.endTime;
        for (int i = 0; i < 60 && guild()._dinnerQuestion.endTime == last; ++i) run(1);
        run(1);
        return guild()._dinnerQuestion.question;
    };
    // Gives the name of the first button that is right or wrong, as asked. Buttons count from 1,
    // so an answer at index 2 is Button_XuanXiang3.
    const auto optionOf = [](const Value& question, bool isRight) {
        const auto& options = question["options"].items();
        const auto found = std::ranges::find_if(
            options, [&](const Value& one) { return (one.text() == question["answer"].text()) == isRight; });
        return fmt::format("Button_XuanXiang{}", found - options.begin() + 1);
    };
    const Value first = next();
    tap(optionOf(first, true));
    run(1);
    EXPECT_EQ(guild()._dinnerProc, 1);
    EXPECT_FALSE(shown<Button>("Button_XuanXiang1").isTouchable());
    const Value second = next();
    ChatController::getInstance().say({.channel = ChatChannel::faction}, "大家好");  // talk is no answer
    run(4);
    ChatController::getInstance().say({.channel = ChatChannel::faction}, second["answer"].text());
    run(1);
    EXPECT_EQ(guild()._dinnerProc, 2);
    const Value third = next();
    // The wrong choice uses up the question: the right answer sent straight after it leaves the
    // count at 2.
    tap(optionOf(third, false));
    guild().c11487(third["answer"].text());  // too late
    run(1);
    EXPECT_EQ(guild()._dinnerProc, 2);
    UIManager::showChatUI(true, ChatChannel::faction);
    run(1);
    EXPECT_EQ(text("Text_Hint"), "在帮派频道说出答案即可作答");
    UIManager::showChatUI(false);

    // The feast lasts five minutes, from second 120 to 420, so this is three seconds after its
    // end; the guests are taken home within the next 26.
    runTo(kFeast + 5 * 60 + 3);
    EXPECT_EQ(text("Text_ZhuangTai"), "宴会已经结束，多谢赏光！");
    run(26);
    EXPECT_EQ(map(), home);
}
