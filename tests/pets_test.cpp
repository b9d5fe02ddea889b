// The pets: what they eat, how they grow, and what the player sees of it.
#include <gmock/gmock.h>

#include "core/config/EquipConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/PetConfig.h"
#include "core/item/ItemTips.h"
#include "core/network/Neter.h"
#include "core/skill/SkillTip.h"
#include "ctrl/growth/PetController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/NewTipsManager.h"
#include "engine/ui/ListView.h"
#include "pet.pb.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

namespace {

constexpr int kNezha = 10000, kCrane = 10007, kYearBeast = 10002, kPill = 20650, kFood = 23050;

PetController& pets() { return PetController::getInstance(); }

// A piece of equipment of that quality for a career.
int pieceOf(int quality, int career, int from = 1, int to = 14) {
    // Gives the first match in the order of the table and 0 when there is none, so callers that
    // depend on a piece should check for it. Pieces with a lasting bonus are passed over, since
    // the pets are not to eat them.
    for (const auto& [id, row] : ItemConfig::getCnfItem().entries()) {
        const ItemInfoVo& info = ItemConfig::infoOf(row["bid"].toInt());
        if (row["type"].toInt() >= from && row["type"].toInt() <= to && info.quality == quality && info.condition.career == career &&
            !EquipConfig::getEquipForeverAdd(info.bid))
            return info.bid;
    }
    return 0;
}

}  // namespace

// Starts with no pet; unlock() gets the first one the way a player does, with its item.
struct Pets : testing::Test, Game {
    Pets() { enter(60); }
    void unlock() {
        hold(20600, 1);
        hold(20606, 0);  // which brings another one
        pets().c10703(kNezha);
        run(0.5);
    }
    void clearBag() {
        // The first entry is copied before it is taken, because taking it changes the list it
        // stands in. The whole stack goes at once, and the loop ends when the bag is empty.
        while (!record().bag().items().empty()) {
            const msg::BagItem item = record().bag().items(0);
            record().takeItem(item.bid(), item.quantity());
        }
        // Lets the client hear of the empty bag before a test puts something new into it.
        run(0.2);
    }
};

TEST_F(Pets, ComeWithTheirItemAndWalkBesideTheRole) {
    EXPECT_EQ(record().all.pet_bid(), 0) << "not from the first day";
    const int64_t power = record().all.info().power();
    // Asked for without the item, so the server or the client has to refuse with a message.
    pets().c10703(kNezha);
    run(0.5);
    EXPECT_EQ(toast(), "解锁所需道具不足");
    unlock();
    EXPECT_EQ(text("Text_mingzi"), "哪吒");
    EXPECT_EQ(record().itemNum(20600), 0);
    EXPECT_EQ(pets()._petShow, kNezha);
    EXPECT_EQ(record().all.pet_bid(), kNezha);
    EXPECT_GT(record().all.info().power(), power);
    EXPECT_EQ(pets()._fightNum, record().powerFrom(RoleRecord::Pets));
    // The first stage brings the first skill; the second one comes with the fourth stage.
    EXPECT_TRUE(Hooks::hasPetSkill(kNezha, 60100));
    EXPECT_FALSE(Hooks::hasPetSkill(kNezha, 60200));
}

TEST_F(Pets, GrowFromOnePoolAndLearn) {
    hold(20600, 1);
    hold(20606, 0);
    hold(kFood, 100);
    open(366, Tag{2});
    // The label is kept across the unlocking and looked at again, so the row must be changed in
    // place and not built anew.
    const Node& firstSkill = *shown<ListView>("ListView_jineng").item(0)->children()[0];
    EXPECT_TRUE(firstSkill.find("Text_jiesuo")->isVisible());
    tap("Button_jinjie");
    run(0.5);
    EXPECT_FALSE(firstSkill.find("Text_jiesuo")->isVisible()) << "it comes with the pet";
    std::vector<int64_t> food;
    for (const BagItem* item : RoleBagController::getInstance().getBagByType(PetConfig::kFood)) food.push_back(item->id);
    pets().c10705(food);
    run(0.5);
    // 100 pieces of food give 1000, ten each, into the pool that the pets share.
    EXPECT_EQ(pets()._stageExp, 1000);
    EXPECT_EQ(record().itemNum(kFood), 0);
    tapBeside();  // the new pet is on show
    // The three steps cost 150 + 300 + 450 = 900 of the 1000, which leaves the 100 checked below,
    // too little for a fifth stage.
    for (int stage = 2; stage <= 4; ++stage) {  // 150, 300 and 450
        tap("Button_jinjie");
        tap("Button_jinjie");  // twice, but raised once
        run(1);
        EXPECT_EQ(pets().getPet(kNezha)->stage, stage);
        EXPECT_TRUE(pets().isUnlockable(PetConfig::getDataByBid(kCrane))) << "for which the second stage is enough";
    }
    EXPECT_EQ(pets()._stageExp, 100);
    EXPECT_TRUE(pets().hasSkill(kNezha, 60200)) << "comes with the fourth stage";
    EXPECT_EQ(toast(), "宠物领悟了新的技能");
    tap("Button_jinjie");
    EXPECT_EQ(toast(), "进阶经验不足，请先喂养宠物");
    EXPECT_FALSE(pets().isUnlockable(PetConfig::getDataByBid(kYearBeast)));
}

TEST_F(Pets, TellWhichOfThemWalksBesideTheRole) {
    // Two pets are known, and the second walks beside the role, so the window has to open with
    // that one.
    push("s10702 { pets { bid: 10000 stage: 1 } pets { bid: 10007 stage: 1 } } s10707 { code: 1 bid: 10007 }");
    open(366);
    EXPECT_NE(text("Text_mingzi"), "哪吒");
    tap("Button2");
    run(0.5);
    const auto marked = [this] {
        std::vector<std::string> names;
        // Collects the names of the rows that show the mark, so a mark left behind on the former
        // pet would be seen as well.
        for (Node* row : shown<ListView>("ListView_4").items())
            if (row->find("Image_ShangZhen")->isVisible()) names.push_back(textOf(*row->find("Text_Name")));
        return names;
    };
    for (Node* row : shown<ListView>("ListView_4").items())
        if (textOf(*row->find("Text_Name")).ends_with("哪吒")) row->tap();
    run();
    // The pets were merely pushed to the client, so the answer to the change is laid ready by
    // hand.
    practice.answerOnce("c10707", "s10707 { code: 1 bid: 10000 }");
    tap("Button_waiguan");
    run(0.5);
    EXPECT_THAT(marked(), testing::ElementsAre(testing::EndsWith("哪吒")));
    tap("Button1");
    EXPECT_EQ(text("Text_mingzi"), "哪吒");
}

TEST_F(Pets, AreKnownThoughTheAnswerWasLostWithTheConnection) {
    hold(20600, 1);
    open(366, Tag{2});
    pets().c10703(kNezha);
    // The connection goes right after the request, before its answer can arrive. After coming
    // back, the client has to ask for its pets anew.
    Neter::reconnect();
    run(8);
    EXPECT_EQ(record().itemNum(20600), 0);
    EXPECT_TRUE(pets().getPet(kNezha));
}

TEST_F(Pets, SwallowNoMoreThanTheTopLevelTakes) {
    unlock();
    // Sets the number of pills and feeds the whole stack through its one id.
    const auto swallow = [this](int64_t count) {
        hold(kPill, count);
        run(0.5);
        pets().c10706({RoleBagController::getInstance().getBagItemByBid(kPill)->id});
        run(0.5);
    };
    // 300 - 101 - 144 = 55, which leaves the pet at level 3 with 55 towards the next.
    swallow(3);  // 300: 101 and 144 are the first levels
    EXPECT_EQ(pets()._petLv, 3);
    EXPECT_EQ(pets()._levExp, 55);
    EXPECT_EQ(text("Text_Lv"), "Lv.1  →  Lv.3");
    // Goes straight into the server's record, to stand one step below the top without feeding
    // through 99 levels.
    player().state<msg::s10701>().set_lev(99);
    player().state<msg::s10701>().set_lev_exp(0);
    const int64_t need = PetConfig::getLevDataByLev(99)["expMax"].toInt64();
    swallow(900);
    EXPECT_EQ(pets()._petLv, 100);
    // A pill is worth 100, and the division rounds up: a need of 1234 would take 13 pills. The
    // rest of the 900 has to stay in the bag.
    EXPECT_EQ(record().itemNum(kPill), 900 - (need + 99) / 100);
    EXPECT_FALSE(pets()._redPoint[PetController::Swallow]) << "it can't rise, whatever the bag holds";
}

TEST_F(Pets, TellWhenThereIsEnoughToSwallow) {
    clearBag();
    push("s10701 { lev: 1 }");
    // Nine pills are worth 900, far more than the 101 of the first level, and still raise no mark.
    // It waits for the tenth.
    for (const auto& [count, isDue] : {std::pair(9, false), {10, true}}) {
        hold(kPill, count);
        run(0.5);
        pets().checkSwallowRed();
        EXPECT_EQ(pets()._redPoint[PetController::Swallow], isDue) << count;
    }
    // Nothing but the level is pushed here, so the mark has to be looked at again with it and not
    // just when the bag changes.
    push("s10701 { lev: 100 }");
    EXPECT_FALSE(pets()._redPoint[PetController::Swallow]) << "the bag was known before the level";
}

TEST_F(Pets, SwallowByThemselvesWhatIsOfNoUse) {
    clearBag();
    // The careers used here are 1 and 2, so 3 minus one gives the other.
    const int career = record().base().career(), other = 3 - career;
    struct Case {
        const char* what;
        int bid;
        bool isEaten;
        int washed = 0, stars = 0;
    };
    // The first case alone is to be eaten. The others differ from it in one respect each that
    // spares them: career, quality, a wash, a star or the kind of piece.
    const Case cases[] = {{"another career's", pieceOf(2, other), true}, {"better than nothing", pieceOf(2, career, 5), false},
        {"orange", pieceOf(3, other), false}, {"washed", pieceOf(2, other), false, 1}, {"legendary", pieceOf(2, other), false, 0, 1},
        {"a necklace", pieceOf(2, 0, 15, 15), false}};
    // With nothing worn, even a plain piece of the own career is an improvement and must be kept.
    RoleBagController::getInstance().roleEquipList.clear();
    int64_t id = 90000;
    std::vector<int64_t> expected;
    for (const Case& c : cases) {
        // pieceOf() gives 0 when the tables have no such piece, and the case would then prove
        // nothing.
        ASSERT_TRUE(c.bid) << c.what;
        BagItem item{.id = ++id, .bid = c.bid, .quantity = 1, .chuanqi_star = c.stars};
        if (c.washed) item.wash_attrs = {{1, 5}};
        // Put straight into the client's bag, since the choice is made there; the server does not
        // know these ids.
        RoleBagController::getInstance().roleBagList[id] = item;
        if (c.isEaten) expected.push_back(id);
    }
    // Drops what was asked before, so that the count below belongs to the two calls.
    requests<msg::c10706>();
    pets().autoSwallowEquip();
    pets().autoSwallowEquip();  // nothing is asked for twice
    run(0.2);
    const auto asked = requests<msg::c10706>();
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(asked[0].is_auto(), 1);
    EXPECT_EQ(std::vector<int64_t>(asked[0].item_ids().begin(), asked[0].item_ids().end()), expected);
}

TEST_F(Pets, FindPlainPiecesAmongWhatWasHunted) {
    clearBag();
    requests<msg::c10706>();
    const int bid = pieceOf(2, 3 - record().base().career());
    // Of thirty equal pieces some turn out legendary, so the number eaten is not fixed and is held
    // between bounds below.
    record().addItem(bid, 30);
    run();
    pets().autoSwallowEquip();
    run(0.5);
    const auto asked = requests<msg::c10706>();
    int swallowed = 0;
    // The pieces may be spread over several requests, so their ids are added up.
    for (const msg::c10706& request : asked) swallowed += request.item_ids_size();
    EXPECT_GT(swallowed, 10);
    EXPECT_EQ(record().itemNum(bid), 30 - swallowed);
    EXPECT_LT(swallowed, 27) << "legendary ones are spared";
}

TEST_F(Pets, SumUpWhatTheySwallowedUntilItIsRead) {
    constexpr int kTip = 7;
    // Two pieces for 40 and then one for 5 have to add up to 3 pieces and +45, from the level
    // before the first message to that of the last.
    push("s10706 { code: 1 lev: 2 is_auto: 1 item_ids: 1 item_ids: 2 add_exp: 40 }");
    ASSERT_TRUE(NewTipsManager::getInstance().isTipsOpen(kTip));
    // Closing the hint is not reading it, so the sum has to survive.
    NewTipsManager::getInstance().removeTips(kTip);  // closed unread
    push("s10706 { code: 1 lev: 4 is_auto: 1 item_ids: 3 add_exp: 5 }");
    ASSERT_TRUE(NewTipsManager::getInstance().isTipsOpen(kTip)) << "it comes again";
    run(0.5);
    tap("Button_Yes");
    run(0.5);
    EXPECT_EQ(text("Text_ShuLiang"), "3件");
    EXPECT_EQ(text("Text_JingYan"), "+45");
    EXPECT_EQ(text("Text_DengJi"), "Lv.1  →  Lv.4");
    // Now the sum was shown, and closing its window lets the next one start from nothing.
    tapBeside();
    push("s10706 { code: 1 lev: 4 is_auto: 1 item_ids: 4 add_exp: 5 }");
    run(0.5);
    tap("Button_Yes");
    run(0.5);
    EXPECT_EQ(text("Text_ShuLiang"), "1件") << "what was read is not counted again";
}

TEST_F(Pets, ShowTheirSkillsLockedOnesFirst) {
    unlock();
    open(366, Tag{3});
    EXPECT_EQ(text("TextName"), "守护之灵");
    EXPECT_EQ(text("Text_ShiJian"), "20秒");
    EXPECT_EQ(text("TextJiezhi"), "哪吒7阶解锁");
    // The skill on show changes its state, but its row must not jump away while the window is
    // open. The second pet is unknown to the tables.
    push("s10702 { pets { bid: 10000 stage: 7 skill_bids: [60100, 60200, 60300] } pets { bid: 77 stage: 1 } }");
    run(0.2);
    EXPECT_EQ(text("TextJiezhi"), "已解锁") << "in its place";
    EXPECT_EQ(pets().getPet(77), nullptr) << "the tables lack it";
}

TEST_F(Pets, AreFedInTheirWindows) {
    unlock();
    tapBeside();  // the new pet
    clearBag();
    hold(kPill, 2);
    hold(pieceOf(3, record().base().career(), 5), 1);  // better than what is worn there
    hold(20640, 1);
    // Without anything worn there, the piece above counts as better and must not be picked by the
    // button for everything.
    RoleBagController::getInstance().roleEquipList.clear();
    open(366);
    EXPECT_EQ(text("Text_lv"), "Lv.1");
    tap("Button_tunshi");
    run(0.5);
    ASSERT_EQ(shown<ListView>("ListView_WuPin").items().size(), 2u);
    tap("Button_QuanXuan");
    // The two pills alone make the 200; the list holds the piece as well, but it stays unselected.
    EXPECT_EQ(text("Text_HeJi"), "可获得宠物经验：200") << "the good piece is spared";
    tap("Button_QueDing");
    tap("Button_QueDing");
    run(5);
    // 200 pays the 101 of the first level, and the 99 left are short of the 144 for the next.
    EXPECT_EQ(pets()._petLv, 2);
    EXPECT_EQ(record().itemNum(kPill), 0);
    open(366);
    EXPECT_EQ(text("Text_lv"), "Lv.2");

    const int64_t power = pets()._fightNum;
    tap("Button_hunshi");
    run(1);
    tap("Btn_Up");
    run(0.5);
    EXPECT_EQ(record().itemNum(20640), 0);
    EXPECT_GT(pets()._fightNum, power);
}
