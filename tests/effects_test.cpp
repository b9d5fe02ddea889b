// What players are told that attributes and skills do for them takes effect on the practice server.
#include <regex>

#include <gmock/gmock.h>

#include "core/config/CareerConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/SkillConfig.h"
#include "core/system/GetConfig.h"
#include "pet.pb.h"
#include "practice/RoleRecord.h"
#include "practice/growth/Pets.h"
#include "practice/role/Buffs.h"
#include "practice/server/Companion.h"
#include "practice/social/Friends.h"
#include "practice/world/Fighter.h"
#include "ride.pb.h"
#include "tests/Game.h"
#include "wing.pb.h"

// Raises one attribute at a time in one of two equal fighters and compares the damage with that of
// the equal pair. An attribute that the formula ignored would leave the share near 1 and fail
// under its own name.
TEST(Effects, EveryAttributeOfFightsCounts) {
    using Strength = msg::s10203;
    Practice practice;
    // Single strikes depend on chance, so 2000 of them are added up to make two sums comparable.
    const auto damage = [&practice](const Strength& by, const Strength& at) {
        int64_t sum = 0;
        for (int i = 0; i < 2000; ++i) sum += Blows::strike(practice, by, at, {.isSkill = true}).damage;
        return sum;
    };
    Strength plain = natureOf(100);
    // The rates must be above zero on both sides, because a resistance shows no effect where there
    // is nothing to resist: crit_resist needs a critrate to work against. The fields are set by
    // name through reflection, which demands that they exist and are of type int64.
    for (const char* rate : {"critrate", "luckrate", "arcana_atk", "penetrate"})
        plain.GetReflection()->SetInt64(&plain, Strength::descriptor()->FindFieldByName(rate), 100);
    const int64_t usual = damage(plain, plain);
    const struct {
        const char* attribute;
        int64_t value;
        bool isDefence;
    } cases[] = {{"atk_max", 1000, false}, {"hitrate", 2000, false}, {"critrate", 200, false}, {"cri_dmg", 2000, false},
        {"mag_ap", 500, false}, {"arcana_atk", 500, false}, {"penetrate", 500, false}, {"hurt", 200, false}, {"luckrate", 200, false},
        {"luck_dmg", 2000, false}, {"def", 1000, true}, {"evasion", 2000, true}, {"arcana_def", 100, true}, {"pene_resist", 100, true},
        {"block", 200, true}, {"immunity", 200, true}, {"be_hurt", 200, true}, {"crit_resist", 100, true}, {"cri_defense", 500, true}};
    for (const auto& c : cases) {
        Strength more = plain;
        const auto* field = Strength::descriptor()->FindFieldByName(c.attribute);
        // The value is added to what the plain fighter has, so critrate goes from 100 to 300.
        more.GetReflection()->SetInt64(&more, field, more.GetReflection()->GetInt64(more, field) + c.value);
        const double share = static_cast<double>(c.isDefence ? damage(plain, more) : damage(more, plain)) / static_cast<double>(usual);
        // A defence should lower the damage, so its share is turned around: if damage falls to 0.8
        // of the usual, 1 / 0.8 = 1.25 is compared. The margin of one percent keeps out what
        // chance alone may bring.
        EXPECT_GT(c.isDefence ? 1 / share : share, 1.01) << c.attribute;
    }
}

// What skills, talents and buffs add to blows, by the names in their tables.
TEST(Effects, ThoseWithNamesCountWhereTheyBelong) {
    const Game game;
    Practice practice;
    const auto damage = [&practice](const Fighter& by, const Fighter& at) {
        int64_t sum = 0;
        for (int i = 0; i < 2000; ++i) sum += strike(practice, by, at, *SkillConfig::getSkillByBid(10300)).damage;
        return static_cast<double>(sum);
    };
    const struct {
        const char* name;
        bool isDefence, isOnlyForBosses;
    } cases[] = {{"critical", false, false}, {"criticalDamage", false, false}, {"ignoredShare", false, false},
        {"damageToBosses", false, true}, {"guardFromBosses", true, true}};
    // Each name is tried against a beast and a boss, since an effect meant for bosses must also do
    // nothing elsewhere.
    for (const auto& c : cases)
        for (const auto kind : {Fighter::Beast, Fighter::Boss}) {
            Fighter own{.strength = natureOf(100)}, foe{.kind = kind, .strength = natureOf(100)};
            // Gives the effects something to act on: critical hits that criticalDamage can raise,
            // and a defence as high as the attack that ignoredShare can pass by.
            own.strength.set_critrate(300);
            foe.strength.set_def(own.strength.atk_max());
            // The effect under test always sits on "own". For a defence "own" is therefore the one
            // struck, and the value is turned around so that a larger one is better in both cases.
            const auto fight = [&] { return c.isDefence ? 1 / damage(foe, own) : damage(own, foe); };
            const double usual = fight();
            own.effects.all[c.name] = 50;
            // Compares two truths, so it fails both when an effect is missing and when it works
            // where it shouldn't. For damageToBosses against a beast the right side is false, and
            // the ratio must stay at 1.05 or below.
            EXPECT_EQ(fight() / usual > 1.05, kind == Fighter::Boss || !c.isOnlyForBosses) << c.name << " " << kind;
        }
}

// "主人攻击提升2%" stands for {"code": 40, "value": 20}.
TEST(Effects, SkillsTellWhatTheyAdd) {
    const Game game;
    int told = 0;
    for (const auto& [key, row] : GetConfig("skill").entries()) {
        const int bid = row["bid"].toInt();
        // Rows outside this range of bids, or without attributes, promise nothing that can be
        // compared here.
        if (bid < 60'000 || bid >= 74'000 || !row["attr"]) continue;
        const Value& attr = row["attr"].at(0);
        // The text is kept in a variable because the match below points into it and would dangle
        // if the string were a temporary.
        const std::string text(row["descNormal"].text()),
            value = GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", attr["code"].toInt()), attr["value"].toDouble());
        std::smatch number;
        // Takes the first number that directly follows a ">", the end of a markup tag, with its
        // percent sign if there is one: ">2%<" gives "2%".
        ASSERT_TRUE(std::regex_search(text, number, std::regex(">([0-9]+%?)"))) << text;
        EXPECT_EQ(number[1], value) << text;
        ++told;
    }
    // Guards against a loop that passes because it found nothing to compare.
    EXPECT_GT(told, 60);
}

// "普攻伤害提升20%"
TEST(Effects, TurnsStrengthenPlainStrokes) {
    Game game;
    for (int turn = 1; turn <= 4; ++turn) {
        const std::string text(CareerConfig::getCareerConf(1, turn)["careerText"].at(0).text());
        const SkillRow* stroke = SkillConfig::getSkillByBid(SkillConfig::getSkillExInfoByCareer(10 + turn).common_attack_skill);
        // Force is a percentage of the plain blow, so 120 has to be told as 20%. The brackets
        // around the number keep "20%" from being found inside "120%".
        EXPECT_THAT(text, testing::HasSubstr(fmt::format(">{}%<", stroke->force - 100))) << turn;
    }
}

// A second role on the practice server, with its record at hand. The tests change its state
// directly and call update() where attributes have to be worked out again. The order counts: Game
// with its server is built first, then the companion, then the reference to its record.
struct Companions : testing::Test, Game {
    Companion bajie{practice, "八戒", 60};
    RoleRecord& role = RoleRecord::of(bajie.player());
};

TEST_F(Companions, GrowWithTheSkillsOfPetsMountsAndWings) {
    // Reads the attribute, applies the change, has the record work out its attributes again and
    // returns the difference. Gains of earlier steps are part of the starting value, so each call
    // measures its own change.
    const auto gains = [this](int code, auto change) {
        const int64_t before = role.attr(code);
        change();
        role.update();
        return role.attr(code) - before;
    };
    constexpr int kPetDamage = 16, kLife = 38, kAttack = 40, kDefence = 41, kEvasion = 42;
    msg::s10701& pets = bajie.player().state<msg::s10701>();
    auto& pet = *pets.add_pets();
    pet.set_bid(10000);
    EXPECT_EQ(gains(kAttack, [&] { pet.add_skill_bids(60200); }), 20);
    EXPECT_EQ(gains(kPetDamage, [&] { pet.add_skill_bids(60400); }), 150);

    msg::s12601& mount = bajie.player().state<msg::s12601>();
    // Returns the change instead of making it, because gains() has to read the attribute first.
    // The stage is copied into the inner function and the mount is referred to.
    const auto raise = [&mount](int stage) { return [&mount, stage] { mount.set_stage(stage), mount.set_lev(1); }; };
    EXPECT_EQ(gains(kLife, raise(3)), 10);
    EXPECT_EQ(gains(kDefence, raise(7)), 10);
    msg::s13901& wings = bajie.player().state<msg::s13901>();
    // Wings that the companion may already have would be counted in the starting value, so they
    // are cleared and the attributes updated before measuring.
    wings.clear_lev();
    role.update();
    EXPECT_EQ(gains(kEvasion, [&] { wings.set_lev(1); }), 1);
    EXPECT_EQ(gains(kLife, [&] { wings.set_lev(70); }), 10);
}

TEST_F(Companions, AreFasterOnAMount) {
    msg::s12601& mount = bajie.player().state<msg::s12601>();
    mount.set_stage(1), mount.set_lev(1), mount.set_bid(40001);
    role.update();
    // Measured after the mount's own attributes are counted, so the 60 comes from riding alone.
    // Getting off must bring back exactly this value.
    const int64_t onFoot = role.all.info().mspd();
    bajie.send<msg::c12602>();
    EXPECT_EQ(role.all.info().mspd(), onFoot + 60);
    bajie.send<msg::c12603>();
    EXPECT_EQ(role.all.info().mspd(), onFoot);
}

TEST_F(Companions, AreHealedByTheirPetsAndAttributes) {
    auto& pet = *bajie.player().state<msg::s10701>().add_pets();
    pet.set_bid(10000);
    pet.add_skill_bids(60300);
    role.all.set_pet_bid(10000);
    const int64_t most = role.all.info().hp_max();
    role.setHp(most / 2);
    run(1.5);
    // One healing by the pet within the 1.5 seconds: a twentieth of the full life on top of half
    // of it.
    EXPECT_EQ(role.hp(), most / 2 + most / 20);
    // Without the pet and with an empty pool, hp_reg is the one source left of those tested here.
    // Two helpings of 7 in ten seconds make the 14 below.
    role.all.set_pet_bid(0);
    role.all.mutable_info()->set_hp_reg(7);
    role.pools.set_hp_pool_val(0);
    const int64_t before = role.hp();
    run(10);
    EXPECT_EQ(role.hp(), before + 14);
    for (const int64_t left : {1'000'000, 0}) {
        role.pools.set_hp_pool_val(left);
        run(1.1);
        EXPECT_EQ(hasBuff(bajie.player(), GameConfig::BuffBidConst::Hp), left > 0) << "the pool's icon";
    }
}

// "气血+4000,攻击+200,打怪经验加成+1%"
TEST_F(Companions, GrowWithTheirClosestFriendship) {
    constexpr int kLife = 1, kAttack = 3, kExperience = 51;
    const int64_t life = role.attr(kLife), attack = role.attr(kAttack);
    const Companion wujing(practice, "沙僧", 60);
    // Two friends are kept, but intimacy grows with the first alone. The attributes must follow
    // that closest friendship.
    for (const int64_t rid : {wujing.rid(), int64_t{1}}) bajie.player().state<msg::KeptFriends>().add_friends()->set_rid(rid);
    for (int lev = 1; lev <= 20; ++lev) {
        const Value& level = GetConfig("sns")["snsData"][lev];
        // Adds just what is missing to the level's threshold: if a level needs 300 and 100 are
        // there, 200 are added. Each level is thus tested at its lowest value.
        Friends::addIntimacy(bajie.player(), wujing.rid(), level["intimacy"].toInt() - Friends::intimacy(bajie.player(), wujing.rid()));
        // Life and attack are told as gains over the values from before. Experience is kept in
        // tenths of a percent, so 10 is told as 1%.
        EXPECT_EQ(fmt::format("气血+{},攻击+{},打怪经验加成+{}%", role.attr(kLife) - life, role.attr(kAttack) - attack,
                      role.attr(kExperience) / 10),
            level["desc"].text());
    }
}

TEST_F(Companions, FightPlayersAndBeastsWithWhatCountsAgainstThem) {
    constexpr int kSparedByBeasts = 55;
    auto& washed = *role.store(GameConfig::BagCode::Equip)->mutable_items(0)->add_wash_attrs();
    washed.set_attr_code(kSparedByBeasts);
    washed.set_attr_value(100);
    role.update();
    msg::s10203& own = *role.all.mutable_info();
    own.set_pvp_dmg(70), own.set_pvp_def(60), own.set_bounce(50), own.set_stun(3000);
    // Gives what the kind of opponent adds to the role's own hurt and be_hurt. Against beasts that
    // is the 100 from the washed equipment, against players the pvp values 70 and 60, and neither
    // may leak into the other.
    const auto with = [&](bool isAgainstBeast) {
        const msg::s10203 strength = Blows::strengthOf(role, isAgainstBeast);
        return std::pair(strength.hurt() - own.hurt(), strength.be_hurt() - own.be_hurt());
    };
    EXPECT_EQ(with(true), std::pair(int64_t{0}, int64_t{100}));
    EXPECT_EQ(with(false), std::pair(int64_t{70}, int64_t{60}));
    // Bounce counts in thousandths: 1000 * 50 / 1000 = 50.
    EXPECT_EQ(Blows::thrownBack(role, 1000), 50);
    int dazed = 0;
    for (int i = 0; i < 1000; ++i) dazed += Blows::isDazed(bajie.player(), {});
    // A stun of 3000 in ten thousand should daze about 300 times in 1000 tries. The standard
    // deviation is about 14.5, so a tolerance of 60 is some four of them and chance rarely breaks
    // the test.
    EXPECT_NEAR(dazed, 300, 60);
}

TEST_F(Companions, FindMoreCopperWithTheirEquipment) {
    constexpr int kCopper = 5, kCopperAdd = 50;
    auto& washed = *role.store(GameConfig::BagCode::Equip)->mutable_items(0)->add_wash_attrs();
    washed.set_attr_code(kCopperAdd);
    washed.set_attr_value(100);
    role.update();
    const int64_t before = role.asset(kCopper);
    role.addHuntCopper(1000);
    // The attribute counts in thousandths: 100 adds a tenth, so 1000 copper bring 1100.
    EXPECT_EQ(role.asset(kCopper), before + 1100);
}
