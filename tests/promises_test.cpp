// What skills, potentials, talents and buffs promise: their tables tell the same as their texts, and the server keeps it.
#include <cmath>
#include <regex>

#include "chapter.pb.h"
#include "core/config/BuffConfig.h"
#include "core/config/CareerConfig.h"
#include "core/config/ChapterConfig.h"
#include "core/config/ItemConfig.h"
#include "core/network/Neter.h"
#include "core/system/GetConfig.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "ctrl/world/SkillController.h"
#include "practice/RoleRecord.h"
#include "practice/contests/IceFire.h"
#include "practice/role/Boons.h"
#include "practice/server/Companion.h"
#include "practice/world/Fighter.h"
#include "practice/world/Skills.h"
#include "skill.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

constexpr int kStroke = 10000, kSweep = 10300, kStrokes = 10500, kPierce = 10600, kShield = 10800, kFreeze = 11100, kMeteors = 20600,
              kLast = 71000;
constexpr int kWolf = 30001, kWilds = 10401;

// The role beside a beast that hardly falls; nothing is left to chance.
struct Promises : testing::Test, Game {
    // The beast is summoned after the role has had time to arrive, and the listener is set before
    // the first cast. Cool-downs are stopped because damageOf() casts the same skill again after a
    // tenth of a second.
    Promises() {
        enter(60);
        const Cell wilds{196, 147};
        Land::enter(player(), kWilds, &wilds);
        run(2);
        prey = Land::of(player()).summon(kWolf, wilds, 60)->look.id();
        EventManager::onMessage<msg::s10408>(*this, [this](const msg::s10408& d) {
            if (d.user_id() == rid && d.user_type() == ObjectType::PLAYER) blows.push_back(d);
        });
        stopCooling(player());
        steady();
    }
    // Looks the beast up by its id each time, without a check: the role must be in the land where
    // it was summoned, and the beast alive.
    Land::Beast& beast() { return *Land::of(player()).beast(prey); }
    // Without good and bad luck. To be called after each change of the role.
    void steady() {
        RoleRecord& role = record();
        // Has to come first, as it recalculates the attributes and would undo the values set
        // below. That is also why a test calls steady() again after it has changed talents or
        // potentials.
        role.update();
        msg::s10203& own = *role.all.mutable_info();
        // Equal bounds leave no spread: each blow starts from exactly 10,000. The huge hit rate
        // rules out misses, the negative rates rule out critical and lucky blows.
        own.set_atk_min(10'000);
        own.set_atk_max(10'000);
        own.set_hitrate(1'000'000);
        own.set_critrate(-1000);
        own.set_luckrate(-1000);
        own.set_arcana_atk(0);
        own.set_mag_ap(0);
        // Full mana, so that a row of casts doesn't fail for want of it.
        own.set_mp(own.mp_max());
    }
    // What one cast takes from the beast.
    int64_t damageOf(int skill, double life = 1) {
        // So much life that no blow kills it, and a known share of it: a life of 0.2 leaves 20
        // million of 100 million, for skills that look at how weak the target is.
        beast().look.set_hp_max(100'000'000);
        beast().look.set_hp(static_cast<int64_t>(life * 100'000'000));
        // On the beast's own cell, so that the distance never decides whether a skill reaches it.
        placeOf(player()).cell = {beast().look.x(), beast().look.y()};
        blows.clear();
        Neter::send<msg::c10401>([&](auto& r) { r.set_skill_bid(skill), r.set_target_type(ObjectType::MONSTER), r.set_target_id(prey); });
        run(0.1);
        // Takes the first loss of life told for the beast and ignores later ones, such as further
        // hits of the same skill. The result is 0 if the cast was refused or did no harm.
        for (const msg::s10408& blow : blows)
            for (const msg::SkillTarget& target : blow.target_infos())
                for (const msg::SkillChange& change : target.target_change())
                    if (target.target_id() == prey && change.code() == 1) return change.val();
        return 0;
    }
    // Finds the skill's entry or adds one, then appends the stage without looking for an earlier
    // entry of it. Call it once for each skill and stage.
    void raise(int skill, int stage, int lev) {
        auto& all = *player().state<msg::KeptPotentials>().mutable_list();
        auto found = std::ranges::find(all, skill, &msg::SkillPotential::skill_bid);
        msg::SkillPotential& potential = found == all.end() ? *all.Add() : *found;
        potential.set_skill_bid(skill);
        potential.add_list()->set_index(stage);
        potential.mutable_list()->rbegin()->set_lev(lev);
    }
    int64_t prey = 0;
    std::vector<msg::s10408> blows;
};

}  // namespace

// --- The texts

namespace {

// What the tables give at a level, as texts count it.
double valueOf(const Value& talent, int lev) {
    // Only the first attribute counts; a talent without any is measured by its first effect. Rates
    // are kept in tenths of a per cent: 10 a level make 50 at level 5, which the text calls 5.
    if (const Value& attr = talent["attr"].at(0)) {
        const bool isRate = GetConfig("gameData")["role_attr"][attr.at(0).toInt()]["showType"].toInt() == 1;
        return lev * attr.at(1).toDouble() / (isRate ? 10 : 1);
    }
    return lev * talent["effects"].at(0).toDouble();
}

// The last number of a text: "对气血低于30%的目标，伤害提升4%" promises 4.
double numberIn(const std::string& text) {
    // Digits and dots together, so that 2.5 is one number. The last match is taken because
    // conditions come before the promise, and a text without numbers gives 0.
    static const std::regex number("[0-9.]+");
    std::string last;
    for (std::sregex_iterator at(text.begin(), text.end(), number), end; at != end; ++at) last = at->str();
    return last.empty() ? 0 : std::stod(last);
}

// Drops tags, which could otherwise stand between a word and its number: "造成<b>180</b>%" becomes
// "造成180%".
std::string plain(const std::string& markup) { return std::regex_replace(markup, std::regex("<[^>]*>"), ""); }

}  // namespace

TEST(Texts, PromiseWhatTheTablesGive) {
    Game game;
    // The cut comes as negative milliseconds, while the texts name positive seconds: -4000 becomes
    // 4.
    const auto cutOf = [](int skill, const std::map<int, int>& potentials, const std::map<int, int>& talents) {
        return -ChapterConfig::getSkillCDCut(skill, potentials, talents) / 1000.0;
    };
    const Value& cuts = GetConfig("talent")["skillTalent"];
    // Stops at the first number without a row, so the talents must be numbered from 1 without a
    // gap.
    for (int id = 1; CareerConfig::getTalentDataById(id).row; ++id) {
        const Value talent = CareerConfig::getTalentDataById(id).row;
        // The two texts of a talent speak of different skills, so each is paired with the one
        // whose cut it is compared with.
        for (int lev = 1; lev <= talent["levMax"].toInt(); ++lev)
            for (const auto& [desc, skill] : {std::pair("desc", id == 13 ? kFreeze : kShield), {"desc2", id == 13 ? 21100 : 20800}}) {
                // A talent that has a row for this skill among the cuts promises seconds of
                // cool-down; the others promise an attribute or an effect.
                const double given = cuts[skill][id].size() ? cutOf(skill, {}, {{id, lev}}) : valueOf(talent, lev);
                // Levels count from 1 and the list from 0: the text of level 1 is entry 0.
                EXPECT_DOUBLE_EQ(numberIn(talent["list"].at(static_cast<size_t>(lev) - 1)[desc].text()), given) << id << " " << lev;
            }
    }
    for (const auto& [skill, row] : GetConfig("taskPage")["potential"].entries())
        for (const PotentialStage& stage : ChapterConfig::getPotentialBySkill(Value(skill).toInt()))
            for (int lev = 1; lev <= stage.topLev(); ++lev) {
                const Effects effects = stage.effects(lev);
                // A stage without effects is one that shortens the cool-down, and is asked for at
                // this stage and level alone, without talents.
                const double given = effects.all.empty() ? cutOf(Value(skill).toInt(), {{stage.index, lev}}, {})
                                                         : effects.all.begin()->second;
                EXPECT_NEAR(numberIn(stage.desc(lev)), given, 1e-6) << skill << " " << stage.index << " " << lev;
            }
    for (const auto& [bid, row] : GetConfig("skill").entries()) {
        const SkillRow& skill = *SkillConfig::getSkillByBid(Value(bid).toInt());
        std::smatch force;
        // Has to be a named string that lives as long as the match, which only points into it.
        const std::string text = plain(skill.descNormal);
        // Skills whose text has no such phrase are passed over. "造成180%攻击伤害" asks for a force of
        // 180.
        if (std::regex_search(text, force, std::regex("造成([0-9]+)%攻击伤害"))) { EXPECT_EQ(skill.force, std::stoi(force[1])) << text; }
    }
}

// --- Blows

TEST_F(Promises, RaiseBlowsAndSpareTheRole) {
    // Measured while the beast still has its defence: a stroke has to get through that at all.
    const double stroke = static_cast<double>(damageOf(kStroke));
    ASSERT_GT(stroke, 0);
    const auto talents = [this](int id, int lev) { (*record().transfer.mutable_talents())[id] = lev; };
    struct Case {
        const char* what;
        std::function<void()> arrange;
        int skill;
        double life, times;  // of what a stroke does to a healthy beast
    };
    // Defence makes heavy blows do a little more than their share: hence a beast without any.
    beast().defence = 0;
    // The yardstick for all cases, so it must be taken before the first of them gives the role a
    // potential or talent.
    const double plain = static_cast<double>(damageOf(kStroke));
    const auto nothing = [] {};
    // The cases build on one another: what one arranges stays for the next, so their order
    // matters. Two talents for the same skill add up, 1 + 0.1 + 0.3, while the one against beasts
    // multiplies what the one for strokes gives, 1.2 * 1.2 = 1.44. The potential against weak
    // beasts counts at a fifth of their life, but not at half.
    const Case cases[] = {
        {"the skill's own force", nothing, kSweep, 1, 1.8},
        {"another's", nothing, kPierce, 1, 2.6},
        {"a potential", [&] { raise(kSweep, 1, 10); }, kSweep, 1, 1.8 * 1.3},
        {"which serves no other skill", nothing, kPierce, 1, 2.6},
        {"one against weak beasts", [&] { raise(kStrokes, 3, 5); }, kStrokes, 0.2, 2.4 * 1.2},
        {"and only these", nothing, kStrokes, 0.5, 2.4},
        {"a talent for strokes", [&] { talents(2, 10); }, kStroke, 1, 1.2},
        {"for skills that hit many", [&] { talents(8, 5); }, kPierce, 1, 2.6 * 1.1},
        {"for one skill", [&] { talents(5, 10); }, kStrokes, 1, 2.4 * (1 + 0.1 + 0.3)},
        {"against beasts", [&] { talents(9, 10); }, kStroke, 1, 1.2 * 1.2},
    };
    for (const Case& one : cases) {
        one.arrange();
        steady();
        EXPECT_NEAR(static_cast<double>(damageOf(one.skill, one.life)) / plain, one.times, 0.01) << one.what;
    }
    // The rest compares strokes with each other and not with the yardstick, which was taken
    // without defence.
    beast().defence = 20'000;
    beast().buffs = {};  // a passive skill may have left one
    const int64_t guarded = damageOf(kStroke);
    beast().buffs.add(200013, practice.now());
    const int64_t pierced = damageOf(kStroke);
    EXPECT_GT(pierced, guarded) << "a buff takes some of its defence";
    talents(1, 10);
    // Sets the attack back to 10,000, so the gain below can't come from a higher attack.
    steady();
    EXPECT_GT(damageOf(kStroke), pierced);
}

TEST_F(Promises, ShieldsHoldAsLongAsTheyTell) {
    // Asks strike() for the damage directly instead of waiting for the beast to attack. Both
    // fighters are made anew at each call, so that the shield, talents and life of that moment
    // count. With a fixed attack and no defence, the ratio to the first bite is the share that
    // gets through.
    const auto bite = [this] {
        const SkillRow& skill = *SkillConfig::getSkillByBid(80001);
        Fighter wolf = Fighter::of(beast(), practice.now()), own = Fighter::of(player(), Fighter::Beast);
        wolf.strength.set_atk_min(100'000);
        wolf.strength.set_atk_max(100'000);
        wolf.strength.set_hitrate(1'000'000);
        own.strength.set_def(0);
        return static_cast<double>(strike(practice, wolf, own, skill).damage);
    };
    const double plain = bite();
    const auto shield = [this] {
        Neter::send<msg::c10401>([](auto& r) { r.set_skill_bid(kShield); });
        run(0.1);
    };
    shield();
    EXPECT_NEAR(bite() / plain, 0.7, 0.01);
    // With the tenth of a second after the cast this makes 7.6 seconds, and the next wait makes
    // 8.2: the shield has to end between them.
    run(7.5);
    EXPECT_NEAR(bite() / plain, 0.7, 0.01);
    run(0.6);
    EXPECT_NEAR(bite() / plain, 1, 0.01);
    raise(kShield, 1, 10);
    (*record().transfer.mutable_talents())[17] = 5;
    EXPECT_NEAR(bite() / plain, 1, 0.01) << "they are of use with the shield";
    raise(kShield, 3, 10);
    const int64_t most = record().all.info().hp_max();
    // Half the life leaves room to heal. The shield should give back a tenth of the maximum, and
    // 59 instead of 60 per cent allows for rounding.
    record().setHp(most / 2);
    shield();
    EXPECT_GE(record().hp(), most * 59 / 100) << "it heals, too";
    // The potential and the talent raise what the shield takes off from 30 to 45 per cent.
    EXPECT_NEAR(bite() / plain, 0.55, 0.01);
    // A fifth of the life counts as weak. The passive skill's 15 per cent are added to the
    // shield's 45, which leaves 0.4; multiplied, they would leave 0.4675.
    record().all.mutable_info()->set_hp(most / 5);
    record().base().set_career_sub(2);
    EXPECT_NEAR(bite() / plain, 0.4, 0.01) << "the passive skill of the second turn";
}

// --- Buffs

TEST_F(Promises, BuffsBurnAndHold) {
    damageOf(kMeteors);  // another career's: the role has not learned it
    EXPECT_TRUE(blows.empty());
    teachSkill(player(), kMeteors);
    damageOf(kMeteors);
    // Read after the blow itself, so that only the burning is counted.
    const int64_t before = beast().look.hp();
    run(2.5);
    EXPECT_EQ(before - beast().look.hp(), 2 * 2000) << "a fifth of the attack each second";
    // Four seconds more bring only two more burns: the buff ends after the fourth, 2000 each from
    // an attack of 10,000.
    run(4);
    EXPECT_EQ(before - beast().look.hp(), 4 * 2000);

    raise(kFreeze, 3, 10);  // it never fails
    damageOf(kFreeze);
    EXPECT_TRUE(beast().buffs.hold(practice.now()));
    // Held at 2.9 seconds after the cast and free at 3.2, as the tenth within damageOf() counts
    // too.
    run(2.8);
    EXPECT_TRUE(beast().buffs.hold(practice.now()));
    run(0.3);
    EXPECT_FALSE(beast().buffs.hold(practice.now()));

    std::vector<int> flights;
    EventManager::onMessage<msg::s10329>(*this, [&flights](const msg::s10329& d) { flights.push_back(d.code()); });
    // Given to the role directly, without an attacker. The first try to fly comes at once and is
    // refused with 0; the second, 3.1 seconds later, succeeds with 1.
    player().state<FightBuffs>().add(200010, practice.now());
    for (int i = 0; i < 2; ++i) {
        Neter::send<msg::c10329>([](auto& r) { r.set_map_bid(kWilds), r.set_x(196), r.set_y(147), r.set_is_free(1); });
        run(3.1);
    }
    EXPECT_EQ(flights, (std::vector{0, 1})) << "who is held can't fly away";
}

TEST_F(Promises, HoldBetweenPlayersToo) {
    Companion bajie(practice, "八戒", 60);
    for (Practice::Player* one : {&player(), &bajie.player()}) Land::enter(*one, IceFire::kBattle);
    run(2);
    Practice::Player& other = bajie.player();
    // Both on one open cell, so that each skill reaches.
    placeOf(player()).cell = placeOf(other).cell = Land::of(other).openNear({60, 60}, 1);
    teachSkill(player(), kMeteors);
    raise(kFreeze, 3, 10);
    RoleRecord& victim = RoleRecord::of(other);
    // Fills the victim's life before each cast, so that it survives and what is missing afterwards
    // is the damage of this cast alone.
    const auto cast = [&](int skill) {
        victim.all.mutable_info()->set_hp_max(10'000'000);
        victim.all.mutable_info()->set_hp(10'000'000);
        Neter::send<msg::c10401>([&](auto& r) {
            r.set_skill_bid(skill), r.set_target_type(ObjectType::PLAYER), r.set_target_id(bajie.rid()), r.set_target_srv_id("1");
        });
        run(0.1);
    };
    cast(kFreeze);
    // heard() hands over what has come and forgets it. These two calls drop earlier messages, so
    // that the counts below hold only the answers to the step and the cast.
    bajie.heard<msg::s10405>();
    bajie.heard<msg::s10307>();
    const Cell here = placeOf(other).cell;
    bajie.send<msg::c10306>([&](auto& r) { r.set_x(here.x + 4), r.set_y(here.y); });
    bajie.send<msg::c10401>([](auto& r) { r.set_skill_bid(kShield); });
    EXPECT_EQ(bajie.heard<msg::s10307>().size(), 1u) << "it can't go away";
    EXPECT_EQ(bajie.heard<msg::s10405>().size(), 1u) << "nor cast";
    // The hold is over 3.1 seconds after the cast, so the same shield is no longer refused.
    run(3);
    bajie.send<msg::c10401>([](auto& r) { r.set_skill_bid(kShield); });
    EXPECT_TRUE(bajie.heard<msg::s10405>().empty());

    // Whoever has been held can't be held again for a while. The second cast comes 3.1 seconds
    // after the first and fails to hold; the third, at 8.2 seconds, holds.
    const auto isHeld = [&] { return other.state<FightBuffs>().hold(practice.now()); };
    cast(kFreeze);
    EXPECT_FALSE(isHeld()) << "nobody is held for ever";
    run(5);
    cast(kFreeze);
    EXPECT_TRUE(isHeld());

    constexpr int64_t kLife = 10'000'000;
    // Counted in thousandths, so a tenth of the damage returns to the caster. Its own life is set
    // to a round number first to make the loss readable.
    victim.all.mutable_info()->set_bounce(100);
    record().all.mutable_info()->set_hp_max(kLife);
    record().all.mutable_info()->set_hp(kLife);
    cast(kMeteors);
    EXPECT_EQ(kLife - record().hp(), (kLife - victim.hp()) / 10) << "what a skill does comes back";
    // Forgets earlier changes, so that only those during the next 4.5 seconds are counted.
    bajie.heard<msg::s10409>();
    run(4.5);
    // Four burns of the buff on this victim; messages that change nothing don't count as one.
    EXPECT_EQ(std::ranges::count_if(bajie.heard<msg::s10409>(),
                  [&](const msg::s10409& d) { return d.buff_bid() == 200012 && d.target_id() == bajie.rid() && d.target_change_size(); }),
        4);
}

// --- Shapes, and what always counts

TEST_F(Promises, ABoughtShapeOutlastsThatOfASkill) {
    constexpr int kShape = 99980, kMonkey = 91145, kScroll = 22730;
    // The skill needs no target. steady() comes first for the mana, as the skill is cast twice.
    const auto cast = [this] {
        steady();
        Neter::send<msg::c10401>([](auto& r) { r.set_skill_bid(kLast); });
        run(1);
    };
    // What the client shows, not what the server keeps; 0 is the role's own shape.
    const auto shape = [] { return RoleController::getInstance().getAnimateByKey(Look::Transform); };
    Land::enter(player(), kWilds);  // where no beast is near
    run(2);
    hold(kScroll, 1);
    cast();
    EXPECT_EQ(shape(), kShape);
    auto& bag = RoleBagController::getInstance();
    // The scroll is used while the skill's shape is still on, and replaces it at once.
    bag.c10510("bag", bag.getBagItemByBid(kScroll)->id);
    run(1);
    EXPECT_EQ(shape(), kMonkey);
    EXPECT_TRUE(isShown("ButtonSkill1")) << "with the role's own skills";
    run(30);
    EXPECT_EQ(shape(), kMonkey);
    // The later shape covers the bought one without ending it: when the skill's is over, the
    // scroll's is back.
    cast();
    EXPECT_EQ(shape(), kShape);
    run(20);
    EXPECT_EQ(shape(), kMonkey);
    // Some 622 seconds after the scroll was used. It was still at work after 52, so its end lies
    // between the two.
    run(570);
    EXPECT_EQ(shape(), 0);
}

TEST_F(Promises, TalentsAndPassiveSkillsRaiseAttributes) {
    record().setLev(360);
    record().base().set_career_sub(2);
    // Time for the server to notice the new turn and teach its skills, which nothing here asks
    // for.
    run(3);
    EXPECT_TRUE(SkillController::getInstance().isLearnedSkill(70020));
    EXPECT_FALSE(SkillController::getInstance().isLearnedSkill(70030));
    record().base().set_career_sub(4);
    run(3);
    record().update();
    // A copy, since the record itself goes on changing and is compared with this.
    const msg::s10203 before = record().all.info();
    const int64_t speed = record().attr(9);
    EXPECT_GE(speed, 14) << "from a passive skill";
    // Each request raises a talent by one level, so naming 11 twice makes two. They go through the
    // client's controller and not into the record, as a player would do it.
    for (const int talent : {11, 11, 25}) TransferController::getInstance().c10666(talent);
    run(0.2);
    EXPECT_EQ(record().attr(9), speed + 2);
    EXPECT_GE(record().all.info().def(), before.def() + 100);
    // Takes the talents back, and the defence must return to exactly what it was.
    TransferController::getInstance().c10667();
    run(0.2);
    EXPECT_EQ(record().all.info().def(), before.def());
}

TEST(PassiveSkills, WorkAsSoonAsAScriptureHasTaughtThem) {
    Game game;
    game.enter(140);
    EXPECT_TRUE(SkillController::getInstance().isLearnedSkill(70010));
    EXPECT_EQ(Boons::of(game.player())["manaAtRest"], 50);
    EXPECT_EQ(Boons::of(game.player())["guardWhenWeak"], 0);
    const int64_t speed = game.record().attr(9);
    game.record().setLev(240);
    // No update() is called here: the boon and the 14 of attribute 9 have to arrive by themselves
    // after the level has changed.
    game.run(3);
    EXPECT_EQ(Boons::of(game.player())["guardWhenWeak"], 15);
    EXPECT_EQ(game.record().attr(9), speed + 14);
}

TEST_F(Promises, LifeManaAndEquipmentComeAsTold) {
    constexpr int kImmortal = 19, kFinds = 23, kCalm = 27;
    record().base().set_career_sub(4);
    record().pools.Clear();
    // Refers to the message inside the record, so what update() and the passing of time do to it
    // can be read here.
    msg::s10203& own = *record().all.mutable_info();
    // Returns what one stroke gives back to the role. It starts at half its life because a full
    // one could gain nothing, and the critical rate is set after steady(), which would reset it.
    // At 1000 the blow is surely critical and heals 2 per cent of the maximum.
    const auto strikes = [&](int64_t criticals) {
        steady();
        own.set_critrate(criticals);
        own.set_hp(own.hp_max() / 2);
        damageOf(kStroke);
        return own.hp() - own.hp_max() / 2;
    };
    EXPECT_EQ(strikes(-1000), 0);
    EXPECT_EQ(strikes(1000), std::llround(static_cast<double>(own.hp_max()) * 0.02));

    // So much in a second: far from all beasts, after some rest.
    const auto mana = [&] {
        own.set_mp(0);
        run(1);
        return static_cast<double>(own.mp());
    };
    // Each second brings 3 and a hundredth of the maximum, rounded down: 53 for a maximum of 5000.
    const double plain = 3.0 + static_cast<double>(own.mp_max() / 100);
    Land::enter(player(), 10402);
    run(2);
    // As if the role had fought just now, so that the first measurement is without the bonus for
    // rest. Six seconds later the passive skill adds half, and the talent then another half of the
    // plain amount.
    record().lastFight = practice.time();
    EXPECT_NEAR(mana(), plain, 1);
    run(6);
    EXPECT_NEAR(mana(), plain * 1.5, 1);
    (*record().transfer.mutable_talents())[kCalm] = 5;
    EXPECT_NEAR(mana(), plain * 2, 1);

    own.set_hp(own.hp_max() / 10);
    // Life doesn't come back by itself, so the 300 below are the talent's alone.
    run(1);
    EXPECT_EQ(own.hp(), own.hp_max() / 10);
    (*record().transfer.mutable_talents())[kImmortal] = 2;
    run(1);
    EXPECT_EQ(own.hp(), own.hp_max() / 10 + 300);

    // Fells 3000 beasts in one go and counts their drops; 600 pieces of equipment among 2000 give
    // 30. Old drops are cleared first, so that the second call doesn't count those of the first.
    // With no drops at all it would be 0 / 0, and the comparison would fail.
    const auto pieces = [this] {  // per cent of what falls
        Land& land = *Land::find(practice, kWilds);
        Land::enter(player(), kWilds);
        land.drops().clear();
        for (int i = 0; i < 3000; ++i)
            if (Land::Beast* beast = land.summon(kWolf, placeOf(player()).cell, 60))
                beast->isCalled = true, land.hurt(*beast, beast->look.hp(), &player());
        double all = 0, equipment = 0;
        for (const Land::Drop& drop : land.drops())
            for (const msg::DropItem& item : drop.group.item()) ++all, equipment += ItemConfig::infoOf(item.bid()).type <= 16;
        return 100 * equipment / all;
    };
    const double before = pieces();
    (*record().transfer.mutable_talents())[kFinds] = 10;
    // The talent adds ten points to the share, not a tenth of it. Drops are random, hence the wide
    // margin.
    EXPECT_NEAR(pieces() - before, 10, 3);
}

// --- Cool-downs

TEST(CoolDowns, AreTheSameForClientAndServer) {
    for (const int career : {1, 2}) {
        Game game;
        game.enter(360);
        RoleRecord& role = game.record();
        role.base().set_career(career);
        // The career was set in the server's record only; the client has to be told, as it counts
        // cool-downs for itself.
        game.push(fmt::format("s10201 {{ lev: 360 career: {} career_sub: 4 }}", career));
        auto& kept = game.player().state<msg::KeptPotentials>();
        const int talents[] = {5, 13, 18};
        // Sixteen combinations for each career; 0 stands for no stages or no talents at all.
        for (const int lev : {0, 1, 4, 10})
            for (const int talentLev : {0, 1, 5, 15}) {
                // Both are emptied each round, or the entries of earlier levels would pile up. The
                // index stage - 1 below also relies on a fresh list.
                kept.clear_list();
                role.transfer.clear_talents();
                for (const int id : talents)
                    if (talentLev)
                        (*role.transfer.mutable_talents())[id] = std::min(
                            talentLev, CareerConfig::getTalentDataById(id).row["levMax"].toInt());
                for (const int skill : ChapterConfig::getCanUplvSkillsByCareer(career)) {
                    auto& potential = *kept.add_list();
                    potential.set_skill_bid(skill);
                    for (int stage = 1; stage <= 3 && lev; ++stage) {
                        potential.add_list()->set_index(stage);
                        potential.mutable_list(stage - 1)->set_lev(lev);
                    }
                }
                // The levels were written into the server's state behind the client's back, so it
                // has to ask for both before the two counts can be compared.
                TransferController::getInstance().c10665();
                ChapterController::getInstance().c10657();
                game.run(0.1);
                for (const int skill : ChapterConfig::getCanUplvSkillsByCareer(career)) {
                    const SkillRow& row = *SkillConfig::getSkillByBid(skill);
                    EXPECT_EQ(SkillController::cdOf(row), Boons::coolDownOf(game.player(), row)) << skill << " " << lev << " " << talentLev;
                }
            }
    }
}

// The client casts again as soon as its own count is over.
TEST(CoolDowns, EndWithPotentialsAndTalents) {
    Game game;
    game.enter(60);
    auto& potential = *game.player().state<msg::KeptPotentials>().add_list();
    potential.set_skill_bid(kShield);
    potential.add_list()->set_index(2);
    potential.mutable_list(0)->set_lev(10);
    (*game.record().transfer.mutable_talents())[18] = 5;
    int casts = 0;
    EventManager::onMessage<msg::s10408>(game, [&](const msg::s10408& d) { casts += d.skill_bid() == kShield; });
    // Each pause follows its cast. The second cast comes after 4.1 seconds and counts; the third,
    // 3.1 seconds later, is refused. The last pause only gives the answer time to arrive.
    for (const double pause : {4.0, 3.0, 0.0}) {
        Neter::send<msg::c10401>([](auto& r) { r.set_skill_bid(kShield); });
        game.run(pause + 0.1);
    }
    EXPECT_EQ(casts, 2) << "after four of fifteen seconds, but not after three";
}
