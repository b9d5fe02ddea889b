// The achievements: their window against the practice server.
#include <gmock/gmock.h>

#include "core/config/AchieveConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/AchieveController.h"
#include "practice/RoleRecord.h"
#include "practice/role/Achieves.h"
#include "tests/Game.h"

namespace {

// Claims achievements and raises their counters, then compares what the window shows with the
// role's record on the practice server. The fixture opens the window before each test. A claim or
// a new count reaches the client only through messages, so the tests run the game before they
// look.
constexpr int kWindow = 540, kSpirit = 22625, kLevel50 = 10, kLevel400 = 16;  // an item, and two achievements

struct Achieves : testing::Test, Game {
    AchieveController& achieves = AchieveController::getInstance();

    Achieves() {
        enter(60);
        run(1);
        open(kWindow);
    }
    Button& claim(size_t row) { return *shown<ListView>("ListView_LieBiao").item(row)->find<Button>("Button_LingQu"); }
    int64_t owned(int bid) { return record().itemNum(bid); }
};

}  // namespace

TEST_F(Achieves, AreClaimedOnce) {
    EXPECT_EQ(achieves.achieves.size(), AchieveConfig::getAll().size());
    EXPECT_TRUE(achieves.hasReward(2, 1));  // for level 50: the window opens there
    EXPECT_EQ(claim(0).title(), "领取");
    // Both are read before the claim, as the test checks only what it adds.
    const int64_t before = owned(kSpirit), gold = record().asset(3);
    claim(0).tap();
    run();
    EXPECT_EQ(owned(kSpirit), before + 1);
    EXPECT_EQ(record().asset(3), gold + 10);
    EXPECT_FALSE(achieves.hasReward(2, 1));
    EXPECT_EQ(claim(0).title(), "未达成");  // the claimed one is the last now
    EXPECT_EQ(claim(6).title(), "已领取");
    // One already claimed, one not reached and three ids outside the list get the same refusal,
    // and the count below shows that none of them paid.
    for (int id : {kLevel50, kLevel400, 0, -1, 999}) {
        achieves.c10997(id);
        run();
        EXPECT_EQ(toast(), "尚不能领取该成就的奖励") << id;
    }
    EXPECT_EQ(owned(kSpirit), before + 1);
}

TEST_F(Achieves, AddUpToPoints) {
    const int64_t points = achieves.point;
    countForAchieve(player(), AchieveConfig::Guesses, 5);  // two of them
    run(1.5);
    // Five guesses reach two steps at once, worth 50 and 100, so 150 points come together.
    EXPECT_EQ(achieves.point, points + 50 + 100);
    EXPECT_EQ(text("Text_DianShu"), std::to_string(achieves.point));
    EXPECT_TRUE(achieves.hasReward(5, 1));
    EXPECT_EQ(achieves.achieves[1].proc(), achieves.point);  // an achievement by itself, from 2000 on
}

TEST_F(Achieves, RewardEachCareerItsOwnWay) {
    // Achievement 1 gives career 1 the item 24400 and career 2 the item 24500.
    EXPECT_EQ(AchieveConfig::getRewards(1, 1).at(0).bid, 24400);
    EXPECT_EQ(AchieveConfig::getRewards(1, 2).at(0).bid, 24500);
    EXPECT_EQ(AchieveConfig::getRewards(9, 1).size(), 1u);  // no currency
    EXPECT_EQ(AchieveConfig::getAchieve(9)["proc"].toInt(), 11000);
}
