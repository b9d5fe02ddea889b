// Where runes come from: the tower that opens slots and types of them, and the hunt.
#include <gmock/gmock.h>

#include "controls/RuneIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/system/GlobalManager.h"
#include "ctrl/contests/IceFireController.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "ctrl/world/SceneController.h"
#include "engine/ui/Button.h"
#include "practice/RoleRecord.h"
#include "practice/items/Runes.h"
#include "practice/role/Ranks.h"
#include "practice/world/Land.h"
#include "rune.pb.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr int kHall = 516, kHunt = 413, kResults = 382, kClear = 321, kOpened = 429;
constexpr int kToken = 33130, kGold = 2;

bool isOpen(int uiId) { return UIManager::getRunningUILayer(uiId); }

struct RuneTower : testing::Test, Game {
    RuneController& runes = RuneController::getInstance();
    RuneTower() { enter(70); }

    // The progress is set back to 0 first, so the given floor counts even where the role had
    // already come further.
    void stand(int floor) {  // has come so far
        player().state<msg::s12325>().set_tower_id(0);
        passRuneTower(player(), floor);
        run();
    }
    std::string chosen() { return text("FNT_CengShu"); }
    bool mayChallenge() { return shown<Button>("Button_TiaoZhan").isTouchable(); }
    // Wins by force: after the entry, each round strikes the beasts near the player for their full
    // health, then lets a second pass so that new ones can appear. It ends when the dungeon does,
    // or after 60 rounds, so a fight that can't be won fails the checks rather than hanging.
    void climb() {  // through the next floor
        tap("Button_TiaoZhan");
        run(5);
        for (int i = 0; i < 60 && DungController::getInstance()._isInDung; ++i) {
            // Looked up anew in each round, as the player may have been moved to another land
            // meanwhile.
            Land& land = Land::of(player());
            for (Land::Beast* beast : land.beastsNear(placeOf(player()).cell, 1000)) land.hurt(*beast, beast->look.hp(), &player());
            run(1);
        }
        run(2);
    }
};

struct RuneHunts : testing::Test, Game {
    RuneController& runes = RuneController::getInstance();
    RuneHunts() {
        enter(200);
        open(kHunt);
    }
    // Sets exact amounts rather than adding: gold is changed by the difference to what is held.
    // The call is qualified because this method hides the one from Game.
    void hold(int64_t tokens, int64_t gold) {
        Game::hold(kToken, tokens);
        record().addAsset(kGold, gold - record().asset(kGold));
        run();
    }
    std::string caption() { return textOf(*shown("Button_YiCi").find("Text_YiCi")); }
};

}  // namespace

// --- The tower

TEST_F(RuneTower, AFloorIsWonAndOpensWhatItPromises) {
    // The next floor is 14, shown as 4, the last digit. It opens slot 2, which the checks after
    // the climb look for.
    stand(13);
    const int64_t essence = record().asset(15);
    const size_t held = runes.runeBagList.size();
    const int home = SceneController::getInstance().sceneBid;
    open(kHall);
    EXPECT_EQ(chosen(), "4");
    EXPECT_EQ(text("Text_JieSuoShuoMing"), "开启符文槽");
    EXPECT_EQ(shown("JiangL2").find<RichText>("")->plainText(), "380");
    climb();
    EXPECT_TRUE(isOpen(kOpened));
    EXPECT_EQ(text("Text_Ring"), "开启符文槽");
    EXPECT_EQ(runes.curRuneTowerId, 14);
    EXPECT_TRUE(runes.runeList.contains(2));
    EXPECT_EQ(record().asset(15), essence + 380);
    EXPECT_EQ(runes.runeBagList.size(), held + 2);

    tap("ButtonContinue");  // back to the tower, and up again
    run(0.5);
    EXPECT_EQ(chosen(), "5");
    climb();
    // A floor that opens something ends with one window, any other with a different one. 15 is of
    // the second sort.
    EXPECT_TRUE(isOpen(kClear)) << "it opens nothing";
    run(3);  // what came counts up
    // What the second floor alone gave: the whole gain less the 380 of the first. The leading
    // space keeps a longer number with the same last digits from matching.
    const std::string gained = fmt::format(" {}", record().asset(15) - essence - 380);
    EXPECT_TRUE(std::ranges::any_of(shown<ListView>("ListView_Show").items(), [&](const Node* line) {
        const Node* value = line->find("Panel_Show");
        return value && !value->children().empty() && textOf(*value->children()[0]).ends_with(gained);
    })) << "it tells of the essence";
    EXPECT_EQ(runes.curRuneTowerId, 15);
    // Leaving from the result window brings the player home and opens the hall again, from which
    // the next climb starts.
    tap("ButtonClose");
    run(3);
    EXPECT_EQ(SceneController::getInstance().sceneBid, home);
    ASSERT_TRUE(isOpen(kHall));

    climb();
    // This time the way leads back into the tower's hall, and the hall itself is closed. So
    // nothing may reopen it at home.
    tap("ButtonContinue");
    run(0.5);
    tap("ButtonClose");  // that of the hall
    run(3);
    EXPECT_EQ(SceneController::getInstance().sceneBid, home);
    EXPECT_FALSE(isOpen(kHall)) << "the player has just closed it";
}

TEST_F(RuneTower, OnlyTheNextFloorCanBeChallenged) {
    stand(13);
    open(kHall);
    auto& tower = shown<ListView>("ScrollViewTower");
    EXPECT_EQ(tower.percent(), 0) << "no higher floor comes into the middle";
    EXPECT_TRUE(mayChallenge());
    EXPECT_FALSE(isShown("imagePass"));
    // Floors 4 to 1 lie a third of the way apart, with 4 at 0 percent. From 60 the list settles on
    // the nearest, 2 at 66.7 percent.
    tower.scrollToPercent(60, 0.1);  // between two floors
    run(2);
    EXPECT_EQ(chosen(), "2");
    EXPECT_FALSE(mayChallenge());
    EXPECT_TRUE(isShown("imagePass"));
    EXPECT_FALSE(tower.isScrolling()) << "it comes to rest";
    EXPECT_NEAR(tower.percent(), 100 * 2 / 3.0, 0.5);
    // The roof stands for no floor of its own, so the choice goes back to 4, the highest that can
    // be reached.
    tower.content().children().back()->tap();  // the roof
    run(2);
    EXPECT_EQ(chosen(), "4");
}

TEST_F(RuneTower, AFloorWonWhileTheConnectionDroppedCounts) {
    // The floor is won on the server while the client hears nothing. After reconnecting it must
    // know both the floor and what the floor opens.
    loseAnswer(*this, [&] { passRuneTower(player(), 34); });
    EXPECT_EQ(runes.curRuneTowerId, 34);
    EXPECT_TRUE(Hooks::isFunctionOpenById(184)) << "the hunt";
}

TEST_F(RuneTower, EndsAtItsTop) {
    stand(108);
    open(kHall);
    EXPECT_EQ(chosen(), "8");
    EXPECT_FALSE(mayChallenge());
    EXPECT_TRUE(isShown("imagePass"));
    requests<msg::c12324>();
    // Asked of the controller directly, since the button can't be touched at the top.
    runes.c12324();
    run();
    EXPECT_EQ(toast(), "您已登上塔顶");

    EXPECT_TRUE(isShown("Panel_JieDuanMuBiao"));
    shown<ListView>("ScrollViewTower").scrollToPercent(60, 0.1);
    run(2);
    EXPECT_FALSE(isShown("Panel_JieDuanMuBiao")) << "all places are open: this floor brings none";
}

TEST_F(RuneTower, ANewPartRisesOnce) {
    stand(18);
    // Loaded without the wait of open(), so that the state just after opening can be seen: neither
    // the reward nor the challenge is there until the tower has risen.
    UIManager::loadUILayer(kHall);
    run(0.1);
    EXPECT_FALSE(isShown("FileNode_Reward"));
    EXPECT_FALSE(mayChallenge());
    run(6);
    EXPECT_EQ(chosen(), "1");
    EXPECT_TRUE(mayChallenge());
    UIManager::closeRunningUILayer(kHall);
    run();
    // The rise has been seen, so this time the reward is there without the six seconds.
    open(kHall);
    EXPECT_TRUE(isShown("FileNode_Reward"));
}

TEST_F(RuneTower, NeedsRoomForRunes) {
    stand(11);
    for (const int left : {6, 7}) {
        // Fills the bag until six places are free. In the second round that is already so, nothing
        // is added, and the next line takes one rune out to make seven.
        gainRunes(player(), std::vector(static_cast<size_t>(runes.freePlaces() - 6), 1101));
        if (left == 7) player().state<msg::s12300>().mutable_list()->RemoveLast(), runes.c12300();
        run();
        open(kHall);
        requests<msg::c12324>();
        Node& challenge = shown("Button_TiaoZhan");
        challenge.tap();
        challenge.tap();
        run(0.1);
        // Six free places are too few and seven are enough. The comparison with a bool expects 0
        // or 1 requests, so it also checks that two taps send just one.
        EXPECT_EQ(requests<msg::c12324>().size(), left == 7) << left;
        if (left == 6) {
            EXPECT_THAT(asked(), HasSubstr("符文背包已满"));
            // The question is closed, or it would still stand before the second round.
            tap("ButtonNo");
        }
        run();
    }
}

TEST_F(RuneTower, IsFoughtByTheAutomaticBattle) {
    open(kHall);
    const int next = RuneConfig::getNextRuneTower(runes.curRuneTowerId);
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button_TiaoZhan"))) << "a role of this level is strong enough";
    tap("Button_TiaoZhan");
    run(5);
    EXPECT_EQ(SceneController::getInstance().sceneBid, 30900);
    // Unlike climb(), the test strikes no beast here: the battle must be won by itself within 200
    // rounds.
    for (int i = 0; i < 200 && DungController::getInstance()._isInDung; ++i) run(1);
    EXPECT_EQ(runes.curRuneTowerId, next);
}

TEST_F(RuneTower, CountsForRankingsAndTheBattlefield) {
    open(kHunt);
    EXPECT_FALSE(isOpen(kHunt));
    EXPECT_EQ(toast(), "通关镇妖塔4层后开启");
    EXPECT_EQ(logged("rune.RuneGetBaseUI"), 1);
    // Floor 34 is the fourth of the third class, the one named by the toast above. It opens the
    // hunt, counts as 34 in the ranking and puts the battlefield's next reward at 31.
    stand(34);
    EXPECT_EQ(doneForRank(player(), GameConfig::RankType::RuneTower), 34);
    EXPECT_EQ(IceFireController::getInstance().nextReward(0)["runeMin"].toInt(), 31);
    EXPECT_TRUE(Hooks::isFunctionOpenById(184)) << "the hunt";
}

// --- The hunt

TEST_F(RuneHunts, AreFreeAfterAWhile) {
    EXPECT_EQ(caption(), "免费寻符");
    // Without tokens and gold the draw can only be the free one.
    hold(0, 0);
    requests<msg::c12318>();
    tap("Button_YiCi");
    shown("Button_YiCi").tap();
    run(1);
    ASSERT_EQ(requests<msg::c12318>().size(), 1);
    ASSERT_TRUE(isOpen(kResults));
    EXPECT_EQ(shown("Panel_FuWen").children().size(), 1);
    UIManager::closeRunningUILayer(kResults);
    run();
    EXPECT_EQ(caption(), "寻符一次");
    // The wait is just under three minutes after the draw, so 180 more seconds bring the free one
    // back.
    EXPECT_THAT(text("Text_DaoJiShi"), HasSubstr("00:02:"));
    run(180);
    EXPECT_EQ(caption(), "免费寻符");
    EXPECT_EQ(text("Text_DaoJiShi"), "本次免费");
}

// The results open under the finger, with the same buttons.
TEST_F(RuneHunts, ADoubleTapDrawsOnce) {
    hold(20, 0);
    Node& button = shown("Button_ShiCi");
    // By the second touch the results may already lie under the finger. Ten draws cost 8 tokens,
    // so 12 are left; a second set would leave 4.
    touch(button), run(0.15), touch(button), run(1);
    EXPECT_TRUE(isOpen(kResults));
    EXPECT_EQ(record().itemNum(kToken), 12);
}

TEST_F(RuneHunts, CostTokensOrGold) {
    // Puts the next free draw far ahead, so that the single draws below have to be paid for.
    player().state<msg::s12300>().set_drop_cd(practice.time() + 10'000);
    runes.c12300();
    run();
    open(kHunt);
    // Ten draws take 8 tokens, and each missing one costs 150 gold: with 3 tokens, 5 are missing,
    // which makes 750. With 149 gold the price is still asked, but nothing is drawn and the gold
    // stays.
    const struct {
        int tokens, gold;
        const char *button, *price;
        size_t runes;
    } cases[] = {
        {8, 0, "Button_ShiCi", "", 10},
        {3, 750, "Button_ShiCi", "750", 10},
        {0, 150, "Button_YiCi", "150", 1},
        {0, 149, "Button_YiCi", "150", 0},
    };
    for (const auto& now : cases) {
        SCOPED_TRACE(now.price);
        hold(now.tokens, now.gold);
        const size_t held = runes.runeBagList.size();
        tap(now.button);
        run();
        // An empty price marks a draw paid in tokens alone, which is made without a question.
        if (*now.price) {
            EXPECT_THAT(asked(), HasSubstr(now.price));
            shown<CheckBox>("CheckBoxTips").setChecked(false);
            tap("ButtonYes");
        }
        run(1);
        EXPECT_EQ(runes.runeBagList.size(), held + now.runes);
        EXPECT_EQ(isOpen(kResults), now.runes > 0);
        EXPECT_EQ(record().itemNum(kToken), 0);
        EXPECT_EQ(record().asset(kGold), now.runes ? 0 : now.gold);
        UIManager::closeRunningUILayer(kResults);
        run();
    }
}

TEST_F(RuneHunts, RecordsStandInOrderAndUnknownRunesStayOut) {
    auto& records = shown<ListView>("ListView_MingDan");
    const size_t before = records.items().size();
    push("s12319 { list { name: 'A' rune_id: 1101 } list { name: '<b>' rune_id: 2201 } list { name: 'C' rune_id: 999999 } }");
    run();
    // Three records come in, but the one with the unknown rune is left out. The others are added
    // in reverse, so the first of the push stands at the end. The name "<b>" must appear as
    // written and not be read as markup.
    ASSERT_EQ(records.items().size(), before + 2);
    EXPECT_EQ(textOf(*records.item(before)), "<b>获得了长生");
    EXPECT_EQ(textOf(*records.item(before + 1)), "A获得了破军");
    EXPECT_TRUE(records.isAtEnd());
}

TEST_F(RuneHunts, ResultsSpreadOverTheWindow) {
    const auto places = [this] {
        std::vector<int> found;
        for (const auto& icon : shown("Panel_FuWen").children()) found.push_back(static_cast<int>(icon->position().x));
        return found;
    };
    push("s12318 { code: 1 rune_id: [1101, 999999] rune_pieces: 8 }");
    run(1);
    // The unknown rune gets no place, so the remaining one stands in the middle at 550. Three
    // spread around the same middle, 510 apart.
    EXPECT_THAT(places(), ElementsAre(550));
    // Without an amount for it in the answer the panel stays hidden; the second push has 15.
    EXPECT_FALSE(isShown("Panel_RongHeShi"));
    push("s12318 { code: 1 rune_id: [1101, 2101, 3101] rune_pieces: 8 rune_compose_st: 15 }");
    run(1);
    EXPECT_THAT(places(), ElementsAre(40, 550, 1060));
    EXPECT_EQ(text("Text_RongHeShiShuLiang"), "15");
}

TEST_F(RuneHunts, AFullBagLeadsToResolving) {
    // Takes up each free place, so even the free draw is turned into a question and no results
    // open.
    gainRunes(player(), std::vector(static_cast<size_t>(runes.freePlaces()), 1101));
    run();
    tap("Button_YiCi");
    run();
    EXPECT_THAT(asked(), HasSubstr("符文背包已满"));
    EXPECT_FALSE(isOpen(kResults));
    tap("ButtonYes");
    run();
    EXPECT_TRUE(isOpen(131));
}
