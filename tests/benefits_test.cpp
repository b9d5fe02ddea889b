// What VIP, cards, pills and titles promise, against the practice server.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/TaskConfig.h"
#include "core/config/TitleConfig.h"
#include "core/config/VipConfig.h"
#include "core/network/Neter.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TitleController.h"
#include "ctrl/role/VipController.h"
#include "gui/main/MainUIBuffs.h"
#include "practice/RoleRecord.h"
#include "practice/role/Ranks.h"
#include "practice/role/Titles.h"
#include "practice/role/Vip.h"
#include "tests/Game.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

constexpr int kPill = 34002, kBestPill = 34004;  // 1.5 and 3 times the experience

// Setting a test up enters with level 60 and runs for a while, so that each test starts from a
// settled client. The helpers read the client's controllers, while record() is the practice
// server's side; run() between the two lets the messages through.
struct Benefits : testing::Test, Game {
    static RoleController& own() { return RoleController::getInstance(); }
    static TitleController& titles() { return TitleController::getInstance(); }
    Benefits() {
        enter(60);
        run(3);
    }
    // The request names the item by its id in the bag and not by its bid, so the id is looked up
    // in the server's record. That works only after hold() has put the item there.
    void use(int bid, int64_t count = 1) {
        hold(bid, count);
        run();
        Neter::send<msg::c10510>([&](auto& r) {
            r.set_bag_code(GameConfig::BagCode::Bag);
            r.set_item_id(std::ranges::find(record().bag().items(), bid, &msg::BagItem::bid)->id());
            r.set_use_num(static_cast<int>(count));
        });
        run();
    }
    // The gain is read from the client, so 100 means no pill, 150 the one of 1.5 times and 300 the
    // best one.
    int64_t expOfHunt() {
        const int64_t before = own().roleAssetsVo.exp;
        record().addHuntExp(100);
        run();
        return own().roleAssetsVo.exp - before;
    }
    std::vector<std::pair<int, int64_t>> buffs() {  // that the player sees, with the seconds left
        std::vector<std::pair<int, int64_t>> all;
        for (const Buff& buff : shownBuffs()) all.emplace_back(buff.bid, buff.end_time - GM::getCurServerTime());
        return all;
    }
    // The table keeps the moment of the end, with 0 for titles that have none. An end at now + 600
    // gives 600.
    int64_t timeOf(int title) {  // left; 0: for good, -1: not owned
        const auto found = titles().titleTagTable.find(title);
        return found == titles().titleTagTable.end() ? -1 : found->second ? found->second - GM::getCurServerTime() : 0;
    }
};

}  // namespace

TEST_F(Benefits, PillsMultiplyTheExperienceOfHuntsForTheirTime) {
    EXPECT_EQ(expOfHunt(), 100);
    use(kPill, 2);
    EXPECT_EQ(expOfHunt(), 150);
    // The time away counts as well: two pills give 7200 seconds, of which 6600 are left.
    comeBack(600);
    run(1);
    ASSERT_EQ(buffs().size(), 1u);
    EXPECT_NEAR(static_cast<double>(buffs()[0].second), 2 * 3600 - 600, 5);
    EXPECT_EQ(expOfHunt(), 150);
    use(kPill);
    EXPECT_NEAR(static_cast<double>(buffs()[0].second), 3 * 3600 - 600, 5) << "one more hour";

    use(kBestPill);  // takes the place of the other
    EXPECT_THAT(buffs(), ElementsAre(Pair(200303, testing::Ge(3590))));
    EXPECT_EQ(expOfHunt(), 300);
    // The weaker pill is refused while the stronger one works, so it must still be in the bag.
    use(kPill);
    EXPECT_EQ(record().itemNum(kPill), 1) << "not wasted on less";
    // At most 3600 seconds were left, so this absence uses them up.
    comeBack(3600);
    run(1);
    EXPECT_THAT(buffs(), IsEmpty());
    EXPECT_EQ(expOfHunt(), 100);
}

TEST_F(Benefits, VipLendsStrengthTitlesAndQuestsWhileItLasts) {
    constexpr int kTrial = 34130, kWeek = 34131, kFirst = 33808, kSecond = 33809;
    const auto strength = [&] { return std::pair(own().roleInfoVo.hp_max, own().roleInfoVo.power); };
    const auto [life, power] = strength();
    hold(kTrial, 1), hold(kWeek, 1);
    VipController::getInstance().c10947(kTrial);
    run(1);
    const auto title = TitleConfig::getTitleInfoByBid(kFirst)["attr"].at(0)["value"].toInt64();
    // The title's life is added before the 6 percent: 1000 and a title of 100 would make 1166. The
    // tolerance leaves room for rounding.
    EXPECT_NEAR(static_cast<double>(own().roleInfoVo.hp_max), static_cast<double>(life + title) * 1.06, 2) << "VIP3";
    EXPECT_GT(own().roleInfoVo.power, power);
    EXPECT_NEAR(static_cast<double>(timeOf(kFirst)), 600, 2);
    titles().c12802(kFirst);
    // Three seconds more than the 600 of the trial, after which strength, title and look must all
    // be as before.
    run(603);
    EXPECT_EQ(strength(), std::pair(life, power));
    EXPECT_EQ(timeOf(kFirst), -1);
    EXPECT_EQ(own().getAnimateByKey(GameConfig::Look::Title), 0);

    VipController::getInstance().c10947(kWeek);
    run(1);
    addVipExp(player(), 100 + 150 + 300);
    run(1);
    EXPECT_EQ(own().roleBaseVo.vip_lv, 4);
    const auto isOfVip = [](const msg::RoleBuff& buff) { return BuffConfig::getBuffByBid(buff.bid())->name.starts_with("VIP"); };
    EXPECT_EQ(std::ranges::count_if(record().all.buffs(), isOfVip), 1) << "those of the former levels have gone";
    EXPECT_NEAR(static_cast<double>(timeOf(kSecond)), 30 * 86400, 2) << "a payment makes a week a month";
    EXPECT_EQ(TaskConfig::getMaxNumByTaskType(GameConfig::TaskType::Guild, 4),
        TaskConfig::getMaxNumByTaskType(GameConfig::TaskType::Guild, 0) + 1);

    // The record now holds two buffs of VIP, and entering again must bring them down to one.
    record().all.add_buffs()->set_bid(VipConfig::getVip(1)["buffId"].toInt());  // as roles have it since earlier days
    comeBack(1);
    EXPECT_EQ(std::ranges::count_if(record().all.buffs(), isOfVip), 1);
}

TEST_F(Benefits, TimeToHangUpIsUsedUpAndCardsBringMore) {
    constexpr int kCard = 22694;  // five hours
    constexpr int64_t kHour = 3600;
    // Whole division, so a part of an hour is dropped.
    const auto left = [&] { return own().offLineLeftTime / kHour; };
    const auto away = [&](int64_t hours) {
        record().awayTime = hours * kHour;
        own().c10246();
        run();
        const auto gains = shown<Label>("Text_ShiJian").text();
        tap("Button_QueDing");
        return gains;
    };
    EXPECT_EQ(left(), 10);
    use(kCard);
    EXPECT_EQ(left(), 15);
    EXPECT_THAT(away(12), testing::HasSubstr("12时"));
    EXPECT_EQ(left(), 3);
    // Twelve hours away, but just the three that were left are paid.
    EXPECT_THAT(away(12), testing::HasSubstr("3时"));
    EXPECT_EQ(left(), 0);
    // Five cards would make 25 hours from nothing, which is cut to 20. At that limit the next card
    // stays in the bag.
    use(kCard, 5);
    EXPECT_EQ(left(), 20) << "the most";
    use(kCard);
    EXPECT_EQ(record().itemNum(kCard), 1);
}

TEST_F(Benefits, TitlesCountAsLongAsTheyWereGivenFor) {
    constexpr int kTitle = 33808, kOther = 33809;
    const int64_t life = own().roleInfoVo.hp_max;
    // The shorter time is given last and must not replace the longer one: after 7 seconds the
    // title still counts, after 13 it is gone.
    for (const int seconds : {10, 5}) giveTitle(player(), kTitle, practice.time() + seconds);
    run(7);
    EXPECT_GT(own().roleInfoVo.hp_max, life) << "the longer time counts";
    run(6);
    EXPECT_EQ(timeOf(kTitle), -1);
    EXPECT_EQ(own().roleInfoVo.hp_max, life);
    // A title for good is not turned into a timed one by a later gift of 5 seconds.
    for (const int64_t end : {int64_t{0}, practice.time() + 5}) giveTitle(player(), kOther, end);
    run(1);
    EXPECT_EQ(timeOf(kOther), 0) << "for good";
}

TEST_F(Benefits, DeedsBringTheirTitles) {
    constexpr int kHunter = 33817;
    EXPECT_EQ(timeOf(kHunter), -1);
    record().slain += 1000;
    run(4);
    EXPECT_EQ(timeOf(kHunter), 0);
    EXPECT_EQ(toast(), "恭喜获得称号“降妖能手”");

    constexpr int kSendsMost = 33856;  // men, and only while they do
    countForRank(player(), GameConfig::RankType::SendFlowers, 10'000);
    run(31);
    // A finite time of at least a day; a title for good would read 0 here and fail.
    EXPECT_GE(timeOf(kSendsMost), 86'400);
}
