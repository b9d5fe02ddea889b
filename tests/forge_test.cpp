// Forging what the role wears: strengthening, the requests of all kinds with their red dots, and what the practice server makes of them.
#include <gmock/gmock.h>

#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/BaseWindow.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "dungeon.pb.h"
#include "equip.pb.h"
#include "tests/Forging.h"
#include "tests/LostAnswer.h"

using Red = EquipController::Red;

namespace {

// These are codes of assets, for addAsset and asset, while the next line has bids of items, for
// hold and addItem.
constexpr int kCopper = 5, kSoul = 22;
constexpr int kAttackGem = 20000, kRefineSand = 20742, kSuitStone = 20720, kPerfectStone = 20721, kWashStone = 23400, kRingStone = 20751;

}  // namespace

TEST_F(Forging, StrengtheningGoesOnWhileThereIsCopper) {
    // addAsset adds to what is there, so the present amount is taken off to end at exactly
    // 440,000: four strokes of 110,000 each.
    record().addAsset(kCopper, 110'000 * 4 - record().asset(kCopper));
    open(kForge, Tag{1, 1}, at(EquipPos::Hand));
    tap("ButtonQiangHua");
    run(0.5);
    EXPECT_EQ(at(EquipPos::Hand).strengthen_exp, 1125);
    EXPECT_EQ(shown<ProgressBar>("LoadingBarJinDu").caption().text(), "1125/1632");
    EXPECT_EQ(record().asset(kCopper), 330'000);

    tap("ButtonZiDong");
    run(0.1);
    EXPECT_EQ(shown<Button>("ButtonZiDong").title(), "停止强化");
    // After the single stroke 330,000 is left, enough for three more. The run then ends by itself,
    // and the button gets its old title back.
    run(3);
    EXPECT_EQ(at(EquipPos::Hand).strengthen_level, 2);  // 4500 of 1632 + 1697 + 1764
    EXPECT_EQ(text("TextDengJi1"), "+2");
    EXPECT_EQ(text("Text_YongYou"), "拥有：0") << "with the ways to get more";
    EXPECT_EQ(shown<Button>("ButtonZiDong").title(), "自动强化");
}

TEST_F(Forging, AnAutomaticRunIsOneWhateverIsTappedMeanwhile) {
    record().addAsset(kCopper, 1'000'000'000);
    wear(EquipPos::HeadWear, kHelmet, 3);
    open(kForge, Tag{1, 1}, at(EquipPos::HeadWear));
    // The automatic button is tapped five times, and each tap turns the run on or off, so an odd
    // number leaves it on. The taps on the other button in between must not start a second run.
    for (int i = 0; i < 5; ++i) tap("ButtonZiDong"), tap("ButtonQiangHua");  // it is on in the end
    run(0.5);
    // Asking for the requests also takes them away, so dropping the result here makes the next
    // count cover only the two seconds that follow.
    requests<msg::c11301>();
    run(2);
    EXPECT_LE(requests<msg::c11301>().size(), 10u);
    tap("ButtonZiDong");
    run(0.1);
    requests<msg::c11301>();
    run(1);
    EXPECT_TRUE(requests<msg::c11301>().empty());

    // The answer to the first stroke never comes. The run must end then and show its start title
    // again, instead of waiting for good.
    loseAnswer(*this, [&] { tap("ButtonZiDong"); });
    EXPECT_EQ(shown<Button>("ButtonZiDong").title(), "自动强化");
}

TEST_F(Forging, AnAutomaticRunEndsWhenThePlayerTurnsAway) {
    record().addAsset(kCopper, 1'000'000'000);
    const std::vector<std::pair<const char*, std::function<void()>>> ways = {
        {"another piece", [this] { shown<ListView>("ListViewQiangHuaLieBiao").items()[2]->tap(); }},
        {"another tab",
            [] {
                EventManager::dispatch(EVENT_UI_CALLBACK, TabWish{2, kForge});
            }},
        {"closed", [] { UIManager::closeAllRunningUILayer(); }},
    };
    for (const auto& [name, turnAway] : ways) {
        open(kForge, Tag{1, 1}, at(EquipPos::Hand));
        tap("ButtonZiDong");
        run(1);
        // This makes sure that the run was really going. Without it the silence checked below
        // would prove nothing.
        EXPECT_GT(requests<msg::c11301>().size(), 2u) << name;
        turnAway();
        run(0.1);
        // What was sent up to the turning away is thrown out, so that the second after it must be
        // empty of requests.
        requests<msg::c11301>();
        run(1);
        EXPECT_TRUE(requests<msg::c11301>().empty()) << name;
    }
}

TEST_F(Forging, EveryKindIsDoneOrRefused) {
    wear(EquipPos::HeadWear, kHelmet, 3);
    wear(EquipPos::Ring1, kRing, 2);
    // The id is kept once and for all, as the helmet stays the same piece through all cases, while
    // its contents are read anew by `now` at each call.
    const int64_t helmet = at(EquipPos::HeadWear).id;
    const auto suit = [](int type) { return EquipConfig::getEquipSuitId(type, 5, 8); };
    const auto& now = [this]() -> const BagItem& { return at(EquipPos::HeadWear); };
    // The loop goes on after a match, so the last fitting bid wins. It stays 0 if none fits.
    int gem = 0;  // that fits into the first hole
    for (int bid : {20000, 20050, 20100, 20150})
        if (EquipConfig::getGemDataById(bid)["type"].toInt() == EquipConfig::getGemPosType(5, 1)) gem = bid;
    const int sand = EquipConfig::getJewelRefineCostData(EquipPos::HeadWear).at(1)["item_bid"].toInt();

    // `ask` is called twice for each case, first without the material, when `isDone` must be
    // false, and then with 40 of it, when it must be true.
    struct Case {
        const char* name;
        int material;
        std::function<void()> ask;
        std::function<bool()> isDone;
    };
    // The order matters, since each case builds on the piece as the one before left it: a gem must
    // be set before it can be raised or refined, and the second suit needs the first.
    const std::vector<Case> cases = {
        {"set a gem", gem, [&] { forge.c11302(helmet, 1, gem); }, [&] { return now().jewels.size() == 1 && now().jewels[0].bid == gem; }},
        {"raise it", gem, [&] { forge.c11304(helmet, 1); }, [&] { return now().jewels[0].bid == gem + 1; }},
        {"refine it", sand, [&] { forge.c11315(helmet, sand, 5); },
            [&] { return now().jinglian_jewel.lev == 2 && now().jinglian_jewel.exp == 392; }},
        {"the first suit", kSuitStone, [&] { forge.c11360(helmet, 1, suit(1)); }, [&] { return now().taozhuang_id == suit(1); }},
        {"the second suit", kPerfectStone, [&] { forge.c11360(helmet, 2, suit(2)); }, [&] { return now().taozhuang_id == suit(2); }},
        {"a better ring", kRingStone, [&] { record().base().set_career_sub(1), forge.c11386(EquipPos::Ring1); },
            [&] { return at(EquipPos::Ring1).bid == kRing + 6; }},
    };
    const int64_t power = record().all.info().power();
    for (const Case& one : cases) {
        hold(one.material, 0);
        one.ask();
        run();
        EXPECT_FALSE(one.isDone()) << one.name;
        EXPECT_THAT(toast(), testing::HasSubstr("不足")) << one.name;
        record().addItem(one.material, 40);
        one.ask();
        run();
        EXPECT_TRUE(one.isDone()) << one.name << ": " << toast();
    }
    // The power was read before the first case, so this asks that the successful forging as a
    // whole counts towards it.
    EXPECT_GT(record().all.info().power(), power);
    // The loop stops at the level before the last. If the data ended at level 10, lev would stop
    // at 9, as there is no 11.
    int lev = 1;
    while (EquipConfig::getJewelRefineData(EquipPos::HeadWear, lev + 2)) ++lev;
    auto& refining = *serverAt(EquipPos::HeadWear).mutable_jinglian_jewel();
    refining.set_lev(lev);
    // Only one point is missing to the next level, so one of the five stones offered is enough and
    // four remain.
    refining.set_exp(EquipConfig::getJewelRefineData(EquipPos::HeadWear, lev)["exp"].toInt() - 1);
    hold(sand, 5);
    forge.c11315(helmet, sand, 5);
    run();
    EXPECT_EQ(now().jinglian_jewel.lev, lev + 1);
    EXPECT_EQ(record().itemNum(sand), 4) << "the top takes no more than it needs";
    // The hole holds gem + 1 since the case that raised it. With none of that kind in the bag, a
    // count of 1 after the exchange can only be the gem that was taken out.
    hold(gem + 1, 0);
    forge.c11302(helmet, 1, gem);
    run();
    EXPECT_EQ(record().itemNum(gem + 1), 1) << "the former one comes back";
    forge.c11303(helmet, 1);
    run();
    EXPECT_TRUE(now().jewels.empty());
}

// A piece that goes gives back what was set into it; a ring that rises leaves its suit behind, as the preview shows.
TEST_F(Forging, NothingIsLostWithThePiece) {
    constexpr int kPink = 10047;
    msg::BagItem blade = itemOf(kPink, 1);
    for (int hole : {1, 2}) {
        auto* gem = blade.add_jewels();
        gem->set_pos(hole);
        gem->set_bid(kAttackGem + 8);
    }
    record().gain({blade});
    // The blade was just gained and stands last in the bag, so the id is read from the end. `held`
    // already includes the blade, which is why one less is expected later.
    const int64_t id = record().bag().items().rbegin()->id(), held = record().itemNum(kPink);
    const int64_t gems = record().itemNum(kAttackGem + 8);
    forge.c11376(id);
    run();
    EXPECT_EQ(record().itemNum(kPink), held - 1);
    EXPECT_EQ(record().itemNum(kAttackGem + 8), gems + 2);

    // The ring is worn with a suit already on it, so that the 0 at the end shows the suit being
    // dropped by the rise and not merely missing.
    wear(EquipPos::Ring1, kRing, 2, EquipConfig::getEquipSuitId(1, 16, 5));
    record().base().set_career_sub(1);
    record().addItem(kRingStone, 40);
    forge.c11386(EquipPos::Ring1);
    run();
    EXPECT_EQ(at(EquipPos::Ring1).bid, kRing + 6);
    EXPECT_EQ(at(EquipPos::Ring1).taozhuang_id, 0);
}

TEST_F(Forging, KingEquipmentIsRatedWithItsOwnersLevel) {
    constexpr int kKing = 10047;
    wear(EquipPos::Weapon, kKing, 0);
    // The score stored with the item must not be lower than what the client works out for the same
    // piece. The latter depends on the level, so the server has to rate the piece again when the
    // level changes.
    const auto isRatedWhole = [this] {
        return at(EquipPos::Weapon).total_score >= static_cast<int64_t>(EquipController::getEquipScore(kKing, &at(EquipPos::Weapon)));
    };
    EXPECT_TRUE(isRatedWhole());
    record().setLev(340);
    run();
    EXPECT_TRUE(isRatedWhole()) << at(EquipPos::Weapon).total_score;
}

TEST_F(Forging, WashingKeepsLockedLinesAndCountsFreeOnesByTheDay) {
    record().addAsset(2, 1000);
    const int64_t id = at(EquipPos::Weapon).id;
    // Before c11307 has unlocked the place, a wash is refused whatever it would cost.
    forge.c11309(id);
    run();
    EXPECT_EQ(toast(), "该部位尚未解锁洗炼");
    forge.c11307(EquipPos::Weapon);
    forge.c11308(id);
    forge.c11309(id, EquipController::WithRed);
    run();
    EXPECT_EQ(toast(), "洗炼材料不足");
    record().addItem(23402, 10);
    forge.c11309(id, EquipController::WithRed);
    run();
    const auto quality = [](const ItemAttr& attr) { return EquipConfig::getEquipWashAttrQuality(attr.attr_code, attr.attr_value); };
    // A wash of the WithRed kind promises at least one line of quality 4, whichever line that is.
    EXPECT_TRUE(std::ranges::any_of(at(EquipPos::Weapon).wash_attrs, [&](const ItemAttr& attr) { return quality(attr) == 4; }));
    const ItemAttr first = at(EquipPos::Weapon).wash_attrs[0];
    // Locks are numbered from 1, so lock 1 keeps the line at index 0. Both its code and its value
    // must come through the wash unchanged.
    forge.tempLockList[EquipPos::Weapon] = {1};
    forge.c11309(id, EquipController::Plain, {1});
    run();
    EXPECT_EQ(at(EquipPos::Weapon).wash_attrs[0].attr_code, first.attr_code);
    EXPECT_EQ(at(EquipPos::Weapon).wash_attrs[0].attr_value, first.attr_value);
    // There are three free washes a day, and two have been granted so far, one WithRed and one
    // Plain: 3 - 2 = 1. The refused ones took none.
    EXPECT_EQ(forge.washFreeLeftTime, 1);

    forge.tempLockList[EquipPos::Weapon] = {2};  // not yet known to the server
    // The server's counts for the day are emptied before the event, because the event makes the
    // client ask again and it must then hear of three.
    player().today<msg::KeptCounts>().Clear();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run();
    EXPECT_EQ(forge.washFreeLeftTime, 3);
    EXPECT_THAT(forge.tempLockList[EquipPos::Weapon], testing::ElementsAre(2));

    washed(EquipPos::Weapon, 4, {{1, 100}, {3, 100}, {6, 80}, {7, 80}});
    record().addItem(23400, 9999);
    // New lines come by chance, so one wash proves little. The four codes are gathered in a set
    // after each of thirty washes, and a repeated code would leave fewer than four.
    for (int i = 0; i < 30; ++i) {
        forge.c11309(id, EquipController::Plain, {1});
        run();
        std::set<int> codes;
        for (const ItemAttr& attr : at(EquipPos::Weapon).wash_attrs) codes.insert(attr.attr_code);
        ASSERT_EQ(codes.size(), 4u) << "no line repeats another";
    }
}

TEST_F(Forging, SoulsBelongToThePlace) {
    // -1 is no place, so a match further down shows that the event really came, and with the right
    // place.
    int unlocked = -1;
    EventManager::on(*this, EVENT_CASTSOUL_UNLOCK, [&](const int& pos) { unlocked = pos; });
    // This pays for the helmet's step from level 1 to 2 but not for the next one, which is what
    // the shortage below relies on.
    record().addAsset(kSoul, 130);
    player().state<msg::KeptDungeons>().set_mystery_floor(1);
    forge.c11383();
    run(4);
    EXPECT_TRUE(forge._soulData.at(EquipPos::HeadWear).canOpen);
    EXPECT_FALSE(forge._soulData.at(EquipPos::Wrist).canOpen);  // behind the second floor of the mystery dungeon
    player().state<msg::KeptDungeons>().set_mystery_floor(2);
    // The floor was changed on the server only. The client keeps its own copy of which places can
    // open, so it has to ask again to see the change.
    forge.c11383();
    run();
    EXPECT_TRUE(forge._soulData.at(EquipPos::Wrist).canOpen);
    EXPECT_FALSE(forge._soulData.at(EquipPos::Hand).canOpen);
    EXPECT_TRUE(forge.isRed({Red::CastSoul}));
    // Being able to open a place isn't the same as having opened it: a cast is refused until
    // c11380 has gone through.
    forge.c11381(EquipPos::HeadWear);
    run();
    EXPECT_EQ(toast(), "该部位尚未开启铸魂");
    forge.c11380(EquipPos::HeadWear);
    run();
    EXPECT_EQ(unlocked, EquipPos::HeadWear);
    EXPECT_TRUE(forge.isHaveOpened());
    forge.c11381(EquipPos::HeadWear);
    run();
    EXPECT_EQ(forge._soulData.at(EquipPos::HeadWear).lev, 2);
    EXPECT_EQ(at(EquipPos::HeadWear).cast_soul_lev, 2);
    forge.c11381(EquipPos::HeadWear);
    // Red dots aren't counted at once, so the runs before they are checked are longer than an
    // answer alone would need.
    run(4);
    EXPECT_EQ(toast(), "器魂不足");
    EXPECT_EQ(forge._soulData.at(EquipPos::HeadWear).lev, 2);
    EXPECT_FALSE(forge._castSoulRedPoint.contains(EquipPos::HeadWear));
    practice.cut();  // the dots go on after that
    run(10);
    record().addAsset(kSoul, 1000);
    run(4);
    EXPECT_TRUE(forge._castSoulRedPoint.contains(EquipPos::HeadWear));
    // An answer that lists no places must empty what the client knew, instead of leaving the old
    // entries.
    push("s11383 {}");
    EXPECT_TRUE(forge._soulData.empty());
}

TEST_F(Forging, APlaceIsOpenedByATapAndTheSoulShownIsCast) {
    record().addAsset(kSoul, 10'000);
    openPage(1, 3);
    EXPECT_FALSE(shown<Button>("Btn_ZhuHun").isTouchable());  // nothing is open yet
    EXPECT_TRUE(requests<msg::c11380>().empty());

    // Only the next request gets this refusal. The tap after it reaches the server as usual, so a
    // refusal must not block the place from being asked for again.
    player().practice().answerOnce("c11380", "s11380 { code: 0 pos: 2 msg: '稍后再试' }");
    tapRow(0);
    run(0.5);
    EXPECT_FALSE(shown<Button>("Btn_ZhuHun").isTouchable());  // refused
    tapRow(0);
    tapRow(0);  // twice, but opened once
    run(0.5);
    EXPECT_EQ(text("TextZhuangBeiDengJi"), "一阶1级");
    EXPECT_EQ(toast(), "头饰铸魂位已开启");

    // The answer for the necklace comes while the helmet is shown. It must open the necklace in
    // the data without changing which place the cast button works for.
    tapRow(1);  // the necklace; the player turns away before the answer comes
    tapRow(0);
    run(0.5);
    EXPECT_TRUE(forge._soulData.at(EquipPos::NeckLace).isOpened);
    requests<msg::c11381>();
    tap("Btn_ZhuHun");
    run(0.5);
    EXPECT_EQ(requests<msg::c11381>().at(0).pos(), EquipPos::HeadWear);
    EXPECT_EQ(text("TextZhuangBeiDengJi"), "一阶2级");
    EXPECT_EQ(text("ShuXingNum1"), "1%");
    EXPECT_EQ(text("ShuXingNum2"), "1.5%");

    // The cases follow the label from level to stage: below level 20 the step is from level to
    // level, at 20 it is from stage 1 to 2 with its own button, and at the very end there is no
    // next value at all.
    struct Case {
        int rank, lev;
        const char *label, *now, *next;
        bool isLast;
    };
    for (const Case& one : {Case{1, 19, "当前等级", "19", "20", false}, Case{1, 20, "当前阶数", "1", "2", false},
             Case{10, EquipConfig::getCastSoulCnf(2, 10)["maxLev"].toInt(), "当前等级", "", "", true}}) {
        push(fmt::format("s11381 {{ code: 1 pos: 2 rank: {} lev: {} }}", one.rank, one.lev));
        run(0.1);
        EXPECT_EQ(text("Text_DengJI"), one.label);
        EXPECT_EQ(isShown("YiManJi"), one.isLast);
        EXPECT_EQ(isShown("HuoNum"), !one.isLast);
        EXPECT_EQ(isShown("Btn_ShengJie"), one.lev > 19);
        EXPECT_EQ(isShown("DengJiNum2"), !one.isLast);
        // At the last level the numbers are replaced by the sign that it is full, so there is
        // nothing to compare.
        if (one.isLast) continue;
        EXPECT_EQ(text("DengJiNum1"), one.now);
        EXPECT_EQ(text("DengJiNum2"), one.next);
    }
}

TEST_F(Forging, AnAnswerThatWasLostWithTheConnectionIsMadeUpFor) {
    record().addAsset(kSoul, 1000);
    forge.c11307(EquipPos::Weapon);
    openPage(1, 3);
    tapRow(0);
    run(0.5);
    tap("Btn_ZhuHun");
    forge.c11309(at(EquipPos::Weapon).id);
    // The connection is renewed before anything has run, so the answers to the cast and the wash
    // are still outstanding. Both results must show up afterwards: soul level 2, and two free
    // washes left of three.
    Neter::reconnect();
    run(8);
    EXPECT_EQ(text("TextZhuangBeiDengJi"), "一阶2级");
    EXPECT_EQ(forge.washFreeLeftTime, 2);
}

TEST_F(Forging, TheProtectingSoulRisesToItsLastLevel) {
    record().addAsset(kSoul, 1'000'000);
    // Levels are counted from 1 until the config knows no more, so `top` is the last one that
    // exists. The soul starts one below it and needs a single rise.
    int top = 0;
    while (EquipConfig::getProtectSoulCnf(top + 1)) ++top;
    record().souls.set_soullev(top - 1);
    UIManager::loadUILayer(kForge, Tag{1, 3});
    tap("Btn_PeiYang");  // before the server has told the level
    run(0.5);
    EXPECT_EQ(text("Text_DengJi"), fmt::format("Lv.{}", top - 1));
    EXPECT_TRUE(isShown("HuoNumNeed"));
    tap("Btn_ShiZhuangChuan");
    run(0.5);
    EXPECT_EQ(text("Text_DengJi"), fmt::format("Lv.{}", top));
    EXPECT_FALSE(isShown("HuoNumNeed"));
    EXPECT_EQ(text("Num1_2"), "已满级");
    EXPECT_FALSE(shown<Button>("Btn_ShiZhuangChuan").isBright());
}

TEST_F(Forging, LocksSetThePriceOfWashingAndWhatItAsks) {
    const auto line = [this](int number) -> Node& { return shown(fmt::format("PanelXiLian{}", number)); };
    // Tapping turns a lock on or off, so the same call with the same number also takes the lock
    // away again.
    const auto tick = [&](int number) { line(number).find<CheckBox>("CheckBoxSuo")->tap(), run(0.1); };
    const auto canLock = [&](int number) { return line(number).find("RowSuo")->isShown(); };
    record().addItem(23402, 20);
    washed(EquipPos::Weapon, 4, {{1, 16000}, {3, 100}, {6, 80}, {7, 80}});  // the first one red
    openPage(1, 2);
    EXPECT_FALSE(isShown("PanelXiLian1"));  // the place is locked
    tapRow(0);
    run(0.5);
    EXPECT_EQ(line(1).find<Label>("TextShuXing")->text(), "气血+16000");

    // The red first line isn't locked yet and would be lost, so the tap brings a question and
    // sends nothing until it is answered.
    tap("ButtonXiLian");
    run(0.5);
    EXPECT_THAT(asked(), testing::HasSubstr("橙色或更高品质"));
    EXPECT_TRUE(requests<msg::c11309>().empty());
    tap("ButtonNo");
    for (int number : {1, 2, 3}) tick(number);
    EXPECT_FALSE(canLock(4));  // one at least is washed
    // Three locks are the most, and the lock of the fourth line is hidden while they are set.
    // Taking one away brings it back, whichever line it was.
    tick(3);
    EXPECT_TRUE(canLock(4));
    tick(4);
    EXPECT_TRUE(line(4).find<CheckBox>("CheckBoxSuo")->isChecked());
    tick(4);

    // Paying with gold and adding a material exclude each other, so the material can be picked
    // only after the box is cleared again.
    tap("CheckBoxYuanBao");
    tap("ButtonAdd");
    run(0.1);
    EXPECT_EQ(toast(), "已选择元宝洗炼，请先取消勾选");
    tap("CheckBoxYuanBao");
    tap("ButtonAdd");
    run(0.3);
    shown<ListView>("ListViewCaiLiao").items()[1]->tap();
    run(0.1);
    EXPECT_THAT(text("TextZhuFu"), testing::HasSubstr("消耗8个"));
    tick(1);
    EXPECT_THAT(text("TextZhuFu"), testing::HasSubstr("消耗3个"));
    tick(1);
    shown("ButtonXiLian").tap();  // nothing good would go
    shown("ButtonXiLian").tap();  // but what the first tap brings might
    run(0.2);
    const auto sent = requests<msg::c11309>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].type(), EquipController::WithRed);
    EXPECT_THAT(sent[0].lock_seqs(), testing::ElementsAre(1, 2));
    EXPECT_EQ(line(1).find<Label>("TextShuXing")->text(), "气血+16000");
    EXPECT_TRUE(isShown("TextBianHua"));
    EXPECT_EQ(text("TextCiShu"), "2");
    // Each score is compared with the one before it: from 0 to 130 gives ↑130, and from 130 to 110
    // gives ↓20. The first row only brings the score down to 0 as a known start.
    for (const auto& [score, change] : {std::pair(0, "↓"), {130, "↑130"}, {110, "↓20"}}) {
        serverAt(EquipPos::Weapon).set_wash_score(score);
        record().changed(serverAt(EquipPos::Weapon), "eqm");
        run();
        EXPECT_THAT(text("TextBianHua"), testing::StartsWith(change));
    }

    // Without its lock the red line is at stake again, so the wash asks first. The answer is given
    // after layer 305 has closed and must still send exactly one request.
    tick(1);
    run(0.5);
    tap("ButtonXiLian");
    UIManager::closeRunningUILayer(305);  // the question outlasts it
    run(0.1);
    tap("ButtonYes");
    EXPECT_EQ(requests<msg::c11309>().size(), 1u);
}

TEST_F(Forging, ASuitIsForgedOnWhatIsGoodEnough) {
    // `suit` is what the piece wears already and `kind` is the page that is opened, 1 for the
    // first suit and 2 for the second. The two together decide the title and whether the button
    // can be used.
    struct Case {
        const char* name;
        int kind, bid, stars, suit;
        bool canForge;
        const char *state, *title;
    };
    // All rows but the first use the same helmet, so the differences come only from stars, worn
    // suit and page. The second suit needs both two stars and the first suit, and each has a row
    // where it alone is missing.
    const std::vector<Case> cases = {
        {"too early a stage", 1, 11215, 3, 0, false, "此装备没有套装", ""},
        {"fit for the first", 1, 11227, 1, 0, true, "可打造普通套装", "普通：5阶·紫电战盔"},
        {"too few stars for the second", 2, 11227, 1, 1105, false, "需要2星橙色以上装备", "普通：5阶·紫电战盔"},
        {"the first one is missing", 2, 11227, 2, 0, false, "需先打造普通套装", "完美：5阶·紫电战盔"},
        {"fit for the second", 2, 11227, 2, 1105, true, "可提升为完美套装", "完美：5阶·紫电战盔"},
        {"has the first", 1, 11227, 2, 1105, false, "可提升为完美套装", "普通：5阶·紫电战盔"},
        {"has the second", 1, 11227, 2, 1205, false, "", "完美：5阶·紫电战盔"},
    };
    for (const Case& one : cases) {
        wear(EquipPos::HeadWear, one.bid, one.stars, one.suit);
        openPage(3, one.kind);
        EXPECT_EQ(text("TextXuanZhong"), one.title) << one.name;
        EXPECT_EQ(shown<ListView>("listview").item(1)->childTagged(1)->find<Label>("TextTips")->text(), one.state) << one.name;
        EXPECT_EQ(shown<Button>("ScaleButtonQiangHua").isTouchable(), one.canForge) << one.name;
        UIManager::closeAllRunningUILayer();
    }
}

TEST_F(Forging, TheStoneThatASuitLacksIsSoldOrTellsWhereItIsFound) {
    for (const int stone : {kPerfectStone, kSuitStone}) {
        hold(stone, 0);
        // For the perfect stone the helmet must already wear the first suit, 1105. Otherwise the
        // forging would be refused for that reason and not for the missing stone.
        wear(EquipPos::HeadWear, 11227, 2, stone == kSuitStone ? 0 : 1105);
        openPage(3, stone == kSuitStone ? 1 : 2);
        tap("ScaleButtonQiangHua");
        run(0.5);
        EXPECT_EQ(isShown("Text_ShuLiang"), stone == kSuitStone) << "the shop has it";
        EXPECT_EQ(UIManager::getRunningUILayer(335) != nullptr, stone == kPerfectStone);
        UIManager::closeAllRunningUILayer();
    }
}

TEST_F(Forging, APlaceIsAskedForOnceHoweverSlowTheServerIs) {
    for (const int page : {2, 3}) {
        openPage(1, page);
        run(0.5);
        // The server stays silent, so the first request is still open when the second tap comes,
        // and that tap must not send another.
        practice.silent = true;
        tapRow(0), run(0.5), tapRow(0), run(0.5);
        practice.silent = false;
        EXPECT_EQ(page == 2 ? requests<msg::c11307>().size() : requests<msg::c11380>().size(), 1u) << page;
        // Once an answer is lost for good, the place must not stay blocked by the request that was
        // waiting for it.
        loseAnswer(*this, [this] { tapRow(0); });
        EXPECT_TRUE(page == 2 || shown("Btn_ZhuHun").isTouchable()) << "the connection comes back before the answer is given up";
    }
}

TEST_F(Forging, SuitsTakeTheirMaterialsAndFollowTheRing) {
    wear(EquipPos::Ring1, kRing, 2);
    hold(kSuitStone, 0);
    openPage(3, 1);
    tap("buttonCell2");
    run(0.5);
    shown<ListView>("listview").item(2)->childTagged(2)->tap();  // after the necklace
    tap("ScaleButtonQiangHua");
    run(0.5);
    EXPECT_TRUE(requests<msg::c11360>().empty());
    EXPECT_TRUE(UIManager::getRunningUILayer(335));  // where to get the stones
    UIManager::closeRunningUILayer(335);

    EventManager::dispatch(EVENT_UI_CALLBACK, TabWish{1, kForge});
    // The ring changes while the suit tab is away. On return the tab must read the ring afresh,
    // show stage 6, and forge the suit that belongs to it.
    wear(EquipPos::Ring1, kRing + 6, 2);  // the next stage, on another tab
    record().addItem(kSuitStone, 40);
    EventManager::dispatch(EVENT_UI_CALLBACK, TabWish{3, kForge});
    run(0.5);
    EXPECT_EQ(text("TextTaoZhuangMing"), "普通：6阶套装");
    // Nothing runs between the taps, so both come before the answer, yet only one request may go
    // out.
    for (int taps = 0; taps < 2; ++taps) shown("ScaleButtonQiangHua").tap();
    run(0.5);
    EXPECT_EQ(requests<msg::c11360>().size(), 1);
    EXPECT_EQ(at(EquipPos::Ring1).taozhuang_id, 2106);
    EXPECT_EQ(text("TextChuanDaiNum"), "1/2");
    EXPECT_TRUE(isShown("ImageYiDuanZao"));
}

TEST_F(Forging, RedDotsTellWhatCanBeDoneNow) {
    auto& money = RoleController::getInstance().roleAssetsVo;
    auto& base = RoleController::getInstance().roleBaseVo;
    // These pieces are built by hand and never enter the bag: the checks judge the item they are
    // given, together with the role's money, materials and career. One point is missing to the
    // next level, yet the stroke costs the full price.
    const BagItem fresh{.id = 1, .bid = 11227, .pos = EquipPos::HeadWear, .strengthen_exp = 1631, .chuanqi_star = 1};  // stage 5, orange
    BagItem full = fresh, poor = fresh, perfect = fresh, ring{.id = 2, .bid = kRing, .pos = EquipPos::Ring1},
            late{.id = 3, .bid = kHelmet, .pos = EquipPos::HeadWear};
    full.strengthen_level = 25;
    poor.chuanqi_star = 0;
    perfect.taozhuang_id = 1105, perfect.chuanqi_star = 2;
    hold(kSuitStone, 0);
    // This is one coin short of a stroke, and the exact price two lines later is enough. The piece
    // at level 25 gets no dot even then, as it can't rise further.
    money.coin_bind = 109'999;
    EXPECT_FALSE(EquipController::checkStrengthen(fresh));
    money.coin_bind = 110'000;
    EXPECT_TRUE(EquipController::checkStrengthen(fresh));
    EXPECT_FALSE(EquipController::checkStrengthen(full));
    // Everything else is fulfilled for these four, so the missing materials alone keep their dots
    // off. The same checks turn true below once the materials are given.
    EXPECT_FALSE(EquipController::checkSuit1(fresh) || EquipController::checkSuit2(perfect) || EquipController::checkEquipRefine(late) ||
        EquipController::checkRingStageUp(ring));
    give({kSuitStone, kPerfectStone, kRingStone, 20744, 20746});
    EXPECT_TRUE(EquipController::checkSuit1(fresh));
    // Each fails for its own reason although the stones are there: `poor` has no star, `perfect`
    // wears the first suit already, and `fresh` lacks the first suit that the second builds on.
    EXPECT_FALSE(EquipController::checkSuit1(poor) || EquipController::checkSuit1(perfect) || EquipController::checkSuit2(fresh));
    EXPECT_TRUE(EquipController::checkSuit2(perfect));
    EXPECT_TRUE(EquipController::checkEquipRefine(late));
    EXPECT_FALSE(EquipController::checkEquipRefine(fresh));  // only from stage 7 on
    base.career_sub = 0;
    EXPECT_FALSE(EquipController::checkRingStageUp(ring));
    base.career_sub = 1;
    EXPECT_TRUE(EquipController::checkRingStageUp(ring));
}

TEST_F(Forging, ItsDotStandsOnTheMainScreenAndAmongTheWaysToPower) {
    record().addAsset(kCopper, 1'000'000);
    // The wait lets the dots be counted again after the copper has changed, and the same is needed
    // after it is taken away.
    run(6);
    const auto isOffered = [](const char* name) {
        return std::ranges::any_of(
            ForceUpController::getInstance().getDueList(), [name](const Value& row) { return row["name"].text() == name; });
    };
    EXPECT_TRUE(forge.isRed({Red::Strengthen}));
    EXPECT_TRUE(isOffered("装备强化"));
    // Adding the negative of what is held leaves exactly nothing, so the dot and the entry in the
    // list must both go.
    record().addAsset(kCopper, -record().asset(kCopper));
    run(6);
    EXPECT_FALSE(forge.isRed({Red::Strengthen}));
    EXPECT_FALSE(isOffered("装备强化"));
}
