// The pages of the forging window for gems and for the stage of rings.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/EquipConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "ctrl/role/RoleController.h"
#include "equip.pb.h"
#include "tests/Forging.h"

namespace {

// Drives the forging window through setting gems, refining them and raising a ring, against a
// practice server. A test first changes the server's record, lets time run so that the client
// hears of it, then taps controls by name and compares labels, toasts, sent requests and the piece
// itself. The answer to a tap needs run() to arrive, so checks on its outcome come after one. The
// gem tests share helpers of their own fixture, while the ring test uses just what that fixture
// inherits.
constexpr int kCopper = 5, kRingStone = 20751;
constexpr int kTopRing = 15263;  // stage 11

}  // namespace

struct GemPages : Forging {
    // gem + n stands for the same gem n levels up, which works as long as the ids of a type follow
    // one another by level.
    const int gem = gemFor(1);  // of level 1, for the first hole of a helmet
    // Looks among four gems for the first whose type fits the given hole of position 5, and
    // returns 0 when none does.
    static int gemFor(int hole) {
        for (int bid : {20000, 20050, 20100, 20150})
            if (EquipConfig::getGemDataById(bid)["type"].toInt() == EquipConfig::getGemPosType(5, hole)) return bid;
        return 0;
    }
    // Replaces the gems and the refining of a worn piece on the server, then announces the piece
    // and lets the client take it in. An empty list takes out every gem, and the defaults put
    // refining back to nothing.
    void set(int pos, std::initializer_list<ItemJewel> gems, int refineLev = 0, int64_t exp = 0) {
        msg::BagItem& piece = serverAt(pos);
        piece.clear_jewels();
        for (const ItemJewel& one : gems) {
            auto& jewel = *piece.add_jewels();
            jewel.set_pos(one.pos);
            jewel.set_bid(one.bid);
        }
        piece.mutable_jinglian_jewel()->set_lev(refineLev);
        piece.mutable_jinglian_jewel()->set_exp(exp);
        record().changed(piece, "eqm");
        run();
    }
    // Rows carry the position of their piece as tag. A missing row is recorded as a failure, yet
    // the test goes on.
    void choose(int pos) {
        for (Node* row : shown<ListView>("ListViewZhuangBei").items())
            if (row->tag() == pos) return row->tap();
        ADD_FAILURE() << "not listed: " << pos;
    }
};

TEST_F(GemPages, AGemIsSetRaisedAndTakenOut) {
    wear(EquipPos::HeadWear, kHelmet, 3);
    // The counts come out even: one of four is set, three raise it to gem + 1, and the three of
    // gem + 1 raise it to gem + 2.
    record().addItem(gem, 4);
    record().addItem(gem + 1, 3);
    record().addAsset(kCopper, 100'000'000);
    run();
    openPage(2, 1);
    choose(EquipPos::HeadWear);
    run();
    const auto setInFirst = [this] { return EquipController::gemIn(at(EquipPos::HeadWear), 1); };
    ASSERT_EQ(shown<ListView>("ListViewBaoShi").items().size(), 2u);
    // Looks the row up anew at each tap, so it hits whatever stands first at that moment.
    const auto setFirstListed = [this] { shown<ListView>("ListViewBaoShi").items()[0]->find("ButtonXiangQian")->tap(); };
    setFirstListed();  // the best one
    run(0.2);
    setFirstListed();  // tapped twice: the other one has come under the finger
    run(0.5);
    EXPECT_EQ(setInFirst(), gem + 1);
    setFirstListed();
    run(0.5);
    EXPECT_EQ(setInFirst(), gem);

    tap("ImageBaoShiKong1");
    run(0.5);
    tap("ButtonShengJi");
    run(0.5);
    for (int level = 2; level <= 3; ++level) {
        tap("ButtonShengJi");  // with three more
        run(0.5);
        EXPECT_EQ(setInFirst(), gem + level - 1);
    }
    // Drops the requests sent so far, so that the check below sees new ones alone.
    requests<msg::c11304>();
    tap("ButtonShengJi");  // there are none left: it tells where to get more
    run(0.5);
    EXPECT_TRUE(requests<msg::c11304>().empty());

    UIManager::closeAllRunningUILayer();
    EXPECT_FALSE(isShown("ButtonShengJi")) << "a way is followed: the panel goes with its window";
    openPage(2, 1);
    choose(EquipPos::HeadWear);
    run();
    tap("ImageBaoShiKong1");
    run(0.5);
    tap("ButtonQuXia");
    run(0.5);
    EXPECT_EQ(setInFirst(), 0);
    EXPECT_FALSE(isShown("ButtonQuXia"));  // gone with the gem
    tap("ImageBaoShiKong6");
    EXPECT_EQ(toast(), "VIP8开启此孔");
}

TEST_F(GemPages, RefiningCountsInWholeHundredthsAndActsOnWhatIsShown) {
    openPage(2, 3);  // the weapon is of stage 3
    EXPECT_EQ(toast(), "7阶装备才可精炼");
    for (int tap = 0; tap < 2; ++tap) {
        // Without this the toast of the round before could pass for a new one.
        Message::resetList();
        run(0.5);
        choose(EquipPos::Weapon);
        EXPECT_EQ(toast(), "7阶装备才可精炼") << "each time";
    }
    EXPECT_EQ(text("TextMeiYou"), "请选择7阶及以上的装备");
    EXPECT_FALSE(isShown("Btn_ShengJi") || isShown("Text_BaiFenBi"));

    wear(EquipPos::HeadWear, kHelmet, 3);
    set(EquipPos::HeadWear, {{1, gem + 3}}, 2, 100);
    record().addItem(20744, 30);
    record().addItem(20746, 2);
    run();
    choose(EquipPos::HeadWear);
    run(0.5);
    const auto& attrs = shown<ListView>("ListView_ShuXing");
    const auto textOf = [&attrs](size_t row, const char* label) { return attrs.items().at(row)->find<Label>(label)->text(); };
    const int64_t sum = EquipConfig::getEquipGemAdd(gem + 3).at(0)["value"].toInt64();
    // Refining level 2 adds 5%, the next one 9%. For a sum of 1000 that shows 1050 and ↑40; in
    // floating point 0.09 - 0.05 falls just short of 0.04 and would be cut to 39.
    EXPECT_EQ(textOf(0, "Text_Value"), std::to_string(sum * 105 / 100));
    EXPECT_EQ(textOf(0, "Text_Next"), fmt::format("↑{}", sum * 4 / 100));  // not one less
    EXPECT_EQ(textOf(1, "Text_Value") + textOf(1, "Text_Next"), "5%↑4%");

    tap("Btn_ZiDong");  // with the best material of those held
    const auto asked = requests<msg::c11315>();
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0].item_bid(), 20746);
    EXPECT_EQ(asked[0].num(), 2);
    run(1);
    const auto& now = at(EquipPos::HeadWear).jinglian_jewel;
    EXPECT_GT(now.lev, 2);
    EXPECT_EQ(text("Text_dengji"), fmt::format("精炼{}级", now.lev));
    EXPECT_EQ(text("Text_BaiFenBi"),
        fmt::format("{}/{}", now.exp, EquipConfig::getJewelRefineData(EquipPos::HeadWear, now.lev)["exp"].toInt64()));
    EXPECT_THAT(text("Text_title"), testing::HasSubstr(ItemConfig::infoOf(20746).name));  // still chosen, though used up

    set(EquipPos::HeadWear, {{1, gem + 3}}, 30);
    run(6);  // the bar runs through all levels
    EXPECT_EQ(text("Text_BaiFenBi"), "MAX");
    EXPECT_EQ(textOf(0, "Text_Next"), "");
    set(EquipPos::HeadWear, {}, 30);
    EXPECT_EQ(text("TextBaoShiKong"), "该装备没有镶嵌宝石");
    EXPECT_TRUE(attrs.items().empty());
    wear(EquipPos::HeadWear, 11227, 3);  // of stage 5
    EXPECT_FALSE(isShown("Btn_ShengJi"));
}

TEST_F(GemPages, ARingRisesUntilTheLastStage) {
    wear(EquipPos::Ring1, kRing, 2);
    record().addItem(kRingStone, 200);
    openPage(1, 4);
    const auto preview = [this] { return shown("ImageZhuangBeiYuLan").find<ItemIcon>("ButtonFrame")->bid(); };
    EXPECT_EQ(text("Jieshu1") + text("Jieshu2"), "5阶6阶");
    // The ring of the next stage has an id 6 higher, so one rise by the double tap below ends at
    // kRing + 6.
    EXPECT_EQ(preview(), kRing + 6);
    EXPECT_EQ(text("TextTips2"), "一转后方可升阶");
    RoleController::getInstance().roleBaseVo.career_sub = 1;
    record().base().set_career_sub(2);
    record().addItem(kRingStone, 1);  // the page follows the bag
    run();
    EXPECT_FALSE(isShown("TextTips2"));
    tap("buttonJinJie");
    tap("buttonJinJie");  // tapped twice: one stage
    run(0.5);
    EXPECT_EQ(at(EquipPos::Ring1).bid, kRing + 6);
    EXPECT_EQ(text("Jieshu1"), "6阶");

    wear(EquipPos::Ring1, kTopRing, 2);
    run();
    EXPECT_TRUE(isShown("Image_shengjie"));
    EXPECT_FALSE(isShown("Jieshu1") || isShown("TextTips2"));
    // With no next stage the preview falls back to the ring itself.
    EXPECT_EQ(preview(), kTopRing);
}
