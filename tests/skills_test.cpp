// Fights with skills: which cast asks the server for what, who is refused, what results do, and what there is to read of them.
#include "core/config/SkillConfig.h"
#include "core/message/Message.h"
#include "core/skill/HurtTextManager.h"
#include "core/skill/SkillHandler.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SkillBar.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/world/Land.h"
#include "practice/world/Skills.h"
#include "skill.pb.h"
#include "tests/SceneWorld.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

// kAttack is missing from the list that the fixture teaches: commonAttackSkill() returns it
// outside the 99980 look, and its chain goes on with 10100 and 10200. The others are learned
// through learn(). Which message a cast sends depends on the skill, so the tests tell casts apart
// by request type and skill bid.
constexpr int kAttack = 10000, kSweep = 10300, kStrokes = 10500, kPierce = 10600, kShield = 10800, kFreeze = 11100, kShape = 71000;

// Answers the game's questions about the current dungeon from two plain fields. Type 0 means
// outside, so a test enters by writing a type and leaves by writing 0. Nothing here announces the
// change: the test dispatches the matching event afterwards, so that the places are worked out
// anew.
struct Dungeon : DungeonService {
    Dungeon() { provide(); }
    bool isInDungeon() const override { return type != 0; }
    int getCurDungeonType() const override { return type; }
    int getCurDungeonBid() const override { return bid; }
    int reliveCd() const override { return 0; }
    bool enterAuto() const override { return false; }
    int type = 0, bid = 0;
};

// Puts a role on the map with the skill bar on the stage, strength for many casts and six learned
// skills. The window is created before enter() and learn(), so the pushes that fill the places
// come when there is a bar to show them.
struct SkillFights : SceneWorld {
    SkillFights() {
        skills();
        Stage::scene()->add(UIer::create("main.SkillShortcut"), 1)->bind({.right = 0, .bottom = 0});
        enter();
        // Both values are set, as a full store of 1000 keeps the other tests clear of the refusal
        // for lack of strength; the tests about that refusal lower mp themselves.
        own().roleInfoVo.mp = own().roleInfoVo.mp_max = 1000;
        // The tests that tap buttons rely on the places this gives: ButtonSkill2 casts kSweep and
        // ButtonSkill3 casts kStrokes, while ButtonSkill1 is the common attack.
        learn({kSweep, kStrokes, kPierce, kShield, kFreeze, kShape});
    }
    static SkillController& skills() { return SkillController::getInstance(); }
    static SkillBar& bar() { return *SkillBar::get(); }

    // Sends the list of skills and then an empty s10460 in one push. The text in arg is spliced
    // into each skill's entry, so one call can give all of them the same extra field, as the
    // cool-down test does with "args { type: 1 val: 10 }".
    void learn(const std::vector<int>& bids, const std::string& arg = "") {
        std::string list;
        for (const int bid : bids) list += fmt::format(" skills {{ bid: {} enabled: 1 {} }}", bid, arg);
        push("s10430 {" + list + " } s10460 {}");
    }
    // So many cells to the right of the role, and selected.
    Monster& monster(int distance, int64_t id = 5) {
        place(fmt::format(
            "s10301 {{ mons {{ id: {} bid: 30001 x: {} y: 30 hp: 500 hp_max: 500 mspd: 100 }} }}", id, role().getGridPos().x + distance));
        Monster* placed = registry().getMonsterById(id);
        EXPECT_TRUE(placed);
        // roleUseSkill() takes no target, so the selection made here is what the casts in these
        // tests aim at.
        GetMap()->showSelected(placed);
        return *placed;
    }
    // What flies over the figures, in the order of the labels.
    static std::vector<std::string> numbers() {
        std::vector<std::string> texts;
        // The lambda calls itself, so it needs a named std::function captured by reference; auto
        // could not be used inside its own initializer.
        const std::function<void(const Node&)> look = [&](const Node& node) {
            if (const auto* label = dynamic_cast<const Label*>(&node); label && label->style().font.ends_with(".fnt"))
                texts.push_back(label->style().font.substr(5) + " " + label->text());
            for (const auto& child : node.children()) look(*child);
        };
        look(*GetMap());
        return texts;
    }
};

}  // namespace

// --- Casts

TEST_F(SkillFights, EachKindOfSkillHasItsRequest) {
    monster(3);
    // Casts that follow each other closely are refused, as WhoCantCastIsTold shows, so 1.5 seconds
    // pass before each new kind is tried.
    const auto ready = [&] { run(1.5); };

    EXPECT_TRUE(skills().roleUseSkill(kStrokes, false));
    run(kStep);
    // requests() hands over what has arrived since it was last asked for that type. That is why
    // c10401 can be read again for kShield further down and must then hold one message, not two.
    auto onTarget = requests<msg::c10401>();
    ASSERT_EQ(onTarget.size(), 1);
    EXPECT_EQ(onTarget[0].target_id(), 5);

    ready();
    EXPECT_TRUE(skills().roleUseSkill(kFreeze, false));
    run(kStep);
    const auto onGround = requests<msg::c10402>();
    ASSERT_EQ(onGround.size(), 1);
    // A skill cast on the ground sends a cell instead of an id: the role's column 50 plus the
    // distance 3.
    EXPECT_EQ(onGround[0].x(), 53);

    ready();
    EXPECT_TRUE(skills().roleUseSkill(kSweep, false));
    run(kStep);
    const auto aside = requests<msg::c10403>();
    ASSERT_EQ(aside.size(), 1);
    // A sweep names neither target nor cell, only the side on which the selected monster stands.
    EXPECT_EQ(aside[0].dir(), ActionDir::FDirRight);

    ready();
    EXPECT_TRUE(skills().roleUseSkill(kShield, false));  // on itself, though an enemy is selected
    run(kStep);
    onTarget = requests<msg::c10401>();
    ASSERT_EQ(onTarget.size(), 1);
    EXPECT_EQ(onTarget[0].target_id(), role().id);

    ready();
    EXPECT_TRUE(skills().roleUseSkill(kPierce, false));  // past the monster
    run(kStep);
    const auto dash = requests<msg::c10417>();
    ASSERT_EQ(dash.size(), 1);
    // The dash goes from column 50 through the monster at 53 and ends at 57. The request already
    // carries the end, while the figure needs the following second to get there.
    EXPECT_EQ(dash[0].x(), 57);
    run(1);
    EXPECT_EQ(role().getGridPos().x, 57);

    // This request is called directly, without a cast. The message names only the npc in what is
    // checked here; the cell is where the role itself must stand one step later.
    skills().c10418(77, {55, 50});
    run(kStep);
    const auto toNpc = requests<msg::c10418>();
    ASSERT_EQ(toNpc.size(), 1);
    EXPECT_EQ(toNpc[0].npc_id(), 77);
    EXPECT_EQ(role().getRealGridPos(), (Cell{55, 50}));
}

// Thirteen cells are too far for the stroke, so a single cast gives two requests in order: first a
// dash with the skill 12000, then, once the role has arrived, the stroke that was asked for.
TEST_F(SkillFights, AFarMonsterIsReachedByASprint) {
    monster(13);
    EXPECT_TRUE(skills().roleUseSkill(kAttack, false));
    run(kStep);
    const auto sprint = requests<msg::c10417>();
    ASSERT_EQ(sprint.size(), 1);
    EXPECT_EQ(sprint[0].skill_bid(), 12000);
    run(1);  // the stroke follows
    const auto strokes = requests<msg::c10401>();
    ASSERT_EQ(strokes.size(), 1);
    EXPECT_EQ(strokes[0].skill_bid(), kAttack);
}

TEST_F(SkillFights, WhatIsPressedMeanwhileFollows) {
    monster(3);
    // The first tap casts kSweep at once and the third is kept until the role is free again. One
    // c10403 and one c10401 after two seconds show that the kept cast went out once and the
    // repeated one not at all.
    for (const char* button : {"ButtonSkill2", "ButtonSkill2", "ButtonSkill3"}) tap(button);  // the second press comes to nothing
    run(2);
    EXPECT_EQ(requests<msg::c10403>().size(), 1);
    EXPECT_EQ(requests<msg::c10401>().size(), 1);

    // The new monster takes the same id 5, so the near one has to go first.
    registry().removeEntity(ObjectType::MONSTER, 5);
    monster(13);
    EXPECT_TRUE(skills().roleUseSkill(kShield, false));
    // True means accepted, not yet cast: the attack waits for the shield and then needs a sprint
    // as well. The shield is casts[0], so the stroke is looked for at index 1; further strokes may
    // follow within the three seconds, hence ASSERT_GE.
    EXPECT_TRUE(skills().roleUseSkill(kAttack, false));
    run(3);
    EXPECT_EQ(requests<msg::c10417>().size(), 1) << "a sprint";
    const auto casts = requests<msg::c10401>();
    ASSERT_GE(casts.size(), 2) << "and the stroke after it";
    EXPECT_EQ(casts[1].skill_bid(), kAttack);
}

// Each row brings about one reason for a refusal. The cast must return false, and the toast must
// be the row's text, where "-" stands for a refusal without words: it is shown just before the
// cast and is still the latest toast if nothing else was said.
TEST_F(SkillFights, WhoCantCastIsTold) {
    monster(3);
    // Returns a function to be run later, when its case comes up. The key is captured by value
    // because the outer call has long returned by then.
    const auto status = [](int key) { return [key] { role().setBuffStatus(key, 1); }; };
    struct Case {
        const char* name;
        std::function<void()> before;
        int bid;
        std::string toast;
    };
    const Case cases[] = {
        {"without strength", [] { own().roleInfoVo.mp = 3; }, kStrokes, Language::get("roleskill", 6)},
        {"stunned", status(BuffStatus::FBuffStatusVertigo), kStrokes, fill(Language::get("roleskill", 8), "晕眩")},
        {"a skill that nobody knows", [] {}, 123, "-"},
        {"while it cools down", [] { bar().showCD(kStrokes, 5000); }, kStrokes, "-"},
        {"so soon after another one", [] { bar().showCD(kPierce, 0, SkillConfig::getSkillByBid(kPierce)); }, kStrokes, "-"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The causes of the former rows are undone before the next one: strength, stun and
        // cool-down. Otherwise a row could be refused for its predecessor's reason and show the
        // wrong toast.
        own().roleInfoVo.mp = 1000;
        role().setBuffStatus(BuffStatus::FBuffStatusVertigo, 0);
        bar().resetCDButton(kStrokes);
        run(1);
        Message::showMsg("-");
        c.before();
        EXPECT_FALSE(skills().roleUseSkill(c.bid, false));
        EXPECT_EQ(toast(), c.toast);
    }
    run(kStep);
    // Checked a step after the last case, so it also shows that a refused cast is not kept and
    // sent later.
    EXPECT_TRUE(requests<msg::c10401>().empty());
}

TEST_F(SkillFights, WhoMustNotBeStruckIsLeftAlone) {
    own().roleBaseVo.mode = RoleMode::Fight;
    // Makes kStrokes a skill against players for this test. The two players are refused for their
    // buffs, the monster at the end for being no player.
    table("skillDesc", R"({"10500": {"targetType": 1}})");
    struct Case {
        const char* name;
        const char* target;
        std::string toast;
    };
    // The text is left open on purpose: each case adds its buff and the two closing braces.
    const std::string player = "s10303 { roles { rid: 9 srv_id: 's_1' career: 1 lev: 100 x: 53 y: 30 hp: 9 hp_max: 9 crime: 1 ";
    const Case cases[] = {
        {"revived just now", "buff_bids: 100003", Language::get("dead", 1)},
        {"in automatic battle", "buff_bids: 100005", Language::get("hangup", 18)},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        place(player + c.target + " } }");
        GetMap()->showSelected(registry().getPlayerById(9, "s_1"));
        Message::showMsg("-");
        EXPECT_FALSE(skills().roleUseSkill(kStrokes, false));
        EXPECT_EQ(toast(), c.toast);
        // Both cases use the same rid and srv_id, so the player has to leave before the next one
        // comes with another buff.
        registry().removeEntity(ObjectType::PLAYER, 9, "s_1");
    }
    monster(3);
    EXPECT_FALSE(skills().roleUseSkill(kStrokes, false));
    EXPECT_EQ(toast(), Language::get("roleskill", 13)) << "a skill against players";
}

TEST_F(SkillFights, WhatOnlyThisClientKnowsIsFoughtHere) {
    Monster& shade = monster(3);
    shade.isVirtual = true;
    shade.vo()->beAtkHp = 200;
    EXPECT_TRUE(skills().roleUseSkill(kStrokes, false));
    // Read before any time has run: the loss of beAtkHp is taken off at once, 500 - 200 = 300. For
    // other monsters the hit points come with the server's result, and here no request goes out
    // even after a step.
    EXPECT_EQ(shade.getCurHp(), 300);
    run(kStep);
    EXPECT_TRUE(requests<msg::c10401>().empty());
}

TEST_F(SkillFights, AReasonIsToldOnceUntilThePlayerAsksAgain) {
    monster(3);
    own().roleInfoVo.mp = 0;
    int toasts = 0;
    // Counts a toast only if the cast replaced the marker "-"; the comparison adds 0 or 1.
    const auto ask = [&](auto cast) {
        Message::showMsg("-");
        cast();
        toasts += toast() != "-";
    };
    // Automatic battle tries again and again, so five attempts for one reason may give one toast.
    // A tap is the player's own question and gets the answer anew, which makes two.
    for (int i = 0; i < 5; ++i) ask([] { skills().hangUpUseSkill(kStrokes); });
    EXPECT_EQ(toasts, 1);
    ask([this] { tap("ButtonSkill3"); });
    EXPECT_EQ(toasts, 2);
}

TEST_F(SkillFights, TheAttackButtonStrikesThreeTimesInAChain) {
    bar().showCD(kStrokes, 60'000);  // else it would be cast instead
    monster(2);
    std::vector<int> strokes;
    // A second between the taps lets each stroke go out and be collected before the next. The
    // fourth one is there to show the chain starting over: 10000, 10100, 10200 and again 10000.
    for (int i = 0; i < 4; ++i) {
        tap("ButtonSkill1");
        run(1);
        for (const auto& stroke : requests<msg::c10401>()) strokes.push_back(stroke.skill_bid());
    }
    EXPECT_THAT(strokes, ElementsAre(10000, 10100, 10200, 10000));
}

// --- The bar

TEST_F(SkillFights, PlacesFollowWhatIsLearned) {
    // One character for each place, '1' for open. "110000" therefore means that the first two of
    // six places can be used.
    const auto open = [] {
        std::string places;
        for (const auto& slot : skills().equipSkills) places += slot.is_open ? '1' : '0';
        return places;
    };
    push("s10430 { skills { bid: 10300 enabled: 1 } skills { bid: 10500 } } s10460 {}");  // the second one is only listed
    EXPECT_EQ(open(), "100000");
    EXPECT_TRUE(isShown("SkillLock3"));
    // The skill was listed without enabled, so its place was closed; this answer opens it and
    // takes the lock off ButtonSkill3, without a new list.
    push("s10431 { code: 1 skill_bid: 10500 }");
    EXPECT_EQ(open(), "110000");
    EXPECT_FALSE(isShown("SkillLock3"));

    // The row names 71000, which is kShape. While the dungeon service reports a runetower, the
    // sixth place is closed although the skill is learned: "111110", and "111111" again outside.
    table("runeDrop", R"({"rune_tower_skill": {"1": 71000, "2": 71400}})");
    learn({kSweep, kStrokes, kPierce, kShield, kFreeze, kShape});
    Dungeon dungeon;
    // The type has to be written before the event, since the answer to it depends on what the
    // service says at that moment.
    dungeon.type = DungeonType::runetower;
    EventManager::dispatch(EVENT_DUNG_ENTER);
    EXPECT_EQ(open(), "111110");
    EXPECT_FALSE(skills().isCanUseTransformSkill());
    dungeon.type = 0;
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {SceneMode::normal, SceneMode::dungeon});
    EXPECT_EQ(open(), "111111");

    // Place numbers start at 1. There are six places, so number 9 fits none of them, and the two
    // valid entries must be taken over all the same.
    push("s10461 { ret_code: 1 slots { no: 1 skill_bid: 10600 } slots { no: 3 skill_bid: 10300 } slots { no: 9 skill_bid: 1 } }");
    EXPECT_EQ(skills().getEquipSkillPos(kPierce), 1);
    EXPECT_EQ(skills().getEquipSkillPos(kSweep), 3);
}

TEST_F(SkillFights, CoolDownsCountFromTheirArrival) {
    // Here the rest of the cool-down comes with the list and counts in seconds: 10 is still
    // running at once and over after 12. The s10462 below counts in milliseconds.
    learn({kSweep, kStrokes}, "args { type: 1 val: 10 }");
    EXPECT_TRUE(bar().isCD(kStrokes));
    run(12);
    EXPECT_FALSE(bar().isCD(kStrokes));
    push("s10460 {}");  // the places change, hours later
    EXPECT_FALSE(bar().isCD(kStrokes));

    push("s10462 { type: 1 skills { skill_bid: 10500 cd_ms: 8000 } }");
    run(3);
    // New places must neither end nor restart a running cool-down. Of 8 seconds, 3 + 4 = 7 have
    // passed at the next check, so it still runs, and after 9 it is over. Had it started again
    // here, it would last until second 11.
    push("s10460 {}");
    run(4);
    EXPECT_TRUE(bar().isCD(kStrokes));
    run(2);
    EXPECT_FALSE(bar().isCD(kStrokes));
    // The second, empty message lists no skill as cooling, which ends the cool-down that the first
    // one has just begun.
    push("s10462 { type: 1 skills { skill_bid: 10500 cd_ms: 8000 } } s10462 {}");
    EXPECT_FALSE(bar().isCD(kStrokes));
}

// A look of 99980 swaps the whole bar: ButtonSkill1 goes, ButtonSkill8 comes, and the common
// attack becomes 71100. The loop then goes to no look, back to 99980 and straight on to a
// different look, so both ways out of the shape are tried.
TEST_F(SkillFights, AnotherShapeHasAnotherBar) {
    EXPECT_TRUE(isShown("ButtonSkill1"));
    push("s10219 { type: 1 rid: 1 srv_id: 's_1' animate { key: 1 val: 99980 } }");
    EXPECT_FALSE(isShown("ButtonSkill1"));
    EXPECT_TRUE(isShown("ButtonSkill8"));
    EXPECT_EQ(SkillController::commonAttackSkill(), 71100);
    // Neither its end nor any other look keeps that bar.
    for (const int look : {0, 99980, 91145}) {
        push(fmt::format("s10219 {{ type: 1 rid: 1 srv_id: 's_1' animate {{ key: 1 val: {} }} }}", look));
        EXPECT_EQ(isShown("ButtonSkill1"), look != 99980) << look;
        EXPECT_EQ(SkillController::commonAttackSkill(), look == 99980 ? 71100 : kAttack) << look;
    }
}

// --- Results

TEST_F(SkillFights, ResultsCountWhateverThereIsToSeeOfThem) {
    Monster& wolf = monster(3);
    push(
        "s10408 { skill_bid: 10000 user_type: 1 user_id: 99 user_srv_id: 's_9' target_infos { target_type: 2 target_id: 5 target_hp: 300 "
        "target_change { code: 1 val: 200 } } }");
    EXPECT_EQ(wolf.getCurHp(), 300);
    push("s10408 { skill_bid: 4242 user_type: 3 user_id: 99 target_infos { target_type: 2 target_id: 5 target_hp: 0 } }");
    EXPECT_TRUE(wolf.isDeath());

    // A death that is told before the monster appears hides that one, and no later one.
    const auto dies = [this](int id) {
        push(fmt::format("s10408 {{ skill_bid: 10000 user_type: 1 user_id: 99 target_infos {{ target_type: 2 target_id: {} }} }}", id));
    };
    const auto comes = [this](int id) {
        place(fmt::format("s10301 {{ mons {{ id: {} bid: 30001 x: 40 y: 30 hp: 500 hp_max: 500 }} }}", id));
        return registry().getMonsterById(id) != nullptr;
    };
    // The early death is used up by the first appearance, so the same id may come back right after
    // it. If nothing appears, the notice lapses: thirty seconds later monster 7 is let in.
    dies(6);
    EXPECT_FALSE(comes(6));
    EXPECT_TRUE(comes(6));
    dies(7);
    run(30);
    EXPECT_TRUE(comes(7));
}

// One message sets hit points and strength outright and adds a buff that stops the role. No second
// message ends it: five seconds later the client has removed the buff and let the role move by
// itself.
TEST_F(SkillFights, ABuffHoldsItsFigureAsLongAsItLasts) {
    push("s10409 { target_type: 1 target_id: 1 target_srv_id: 's_1' target_hp: 900 target_mp: 70 buff_bid: 200010 }");
    EXPECT_EQ(role().getCurHp(), 900);
    EXPECT_EQ(own().roleInfoVo.mp, 70);
    EXPECT_FALSE(role().isCanMove());
    EXPECT_EQ(own().roleOtherVo.buffs.size(), 1);
    run(5);
    EXPECT_TRUE(role().isCanMove());
    EXPECT_TRUE(own().roleOtherVo.buffs.empty());
}

// Each pair in playChange is a code and a value. A loss of 100 over three delays gives 100 / 3
// rounded up, 34 for each label. Letters stand for words in the font and come before the number;
// the evasion shows its word without the value 7.
TEST_F(SkillFights, NumbersTellWhatHappened) {
    const Weak<BaseObject> wolf = &monster(3);
    struct Case {
        const char* name;
        HurtText text;
        std::vector<std::string> shown;
    };
    const Case cases[] = {
        {"shared among the hits", {.playChange = {{1, 100}}, .target = wolf, .attacker = &role(), .delayList = {0, 0.2, 0.4}},
            {"fight_attack.fnt 34", "fight_attack.fnt 34", "fight_attack.fnt 34"}},
        {"the own loss", {.playChange = {{1, 250}}, .target = &role(), .attacker = wolf, .isRole = true}, {"fight_attacked.fnt -250"}},
        {"the later word counts", {.playChange = {{12, 0}, {6, 0}, {1, 500}}, .target = wolf, .attacker = &role()},
            {"fight_attack.fnt A500"}},
        {"a gain alone", {.playChange = {{3, 120}}, .target = wolf}, {}},
        {"an evasion", {.playChange = {{5, 7}}, .target = wolf}, {"fight_attack.fnt B"}},
        {"the last of a kind", {.playChange = {{1, 40}, {1, 60}}, .target = wolf}, {"fight_attack.fnt 60"}},
        {"by a pet", {.playChange = {{1, 80}}, .target = wolf, .userType = 3}, {"fight_attack.fnt D80"}},
        {"arcane", {.playChange = {{15, 900}}, .target = wolf, .attacker = &role()}, {"fight_arcana.fnt D900"}},
        {"of a buff", {.playChange = {{1, 9}}, .target = wolf, .fontType = HurtTextManager::Dot}, {"fight_dot.fnt 9"}},
        {"of nobody", {.playChange = {{1, 9}}}, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        HurtTextManager::getInstance().showHurtText(c.text);
        // The last delay is 0.4, so at 0.45 all three shared numbers are up. After two more
        // seconds the labels must be gone, or they would be counted in the next case.
        run(0.45);
        EXPECT_EQ(numbers(), c.shown);
        run(2);
        EXPECT_THAT(numbers(), ElementsAre());
    }
}

// Plays each configured skill between two monsters and the role and takes the monsters away while
// it runs. The second s10413 aims far outside the map. The checks are that nothing breaks on the
// way and that no number is left hanging at the end.
TEST_F(SkillFights, FiguresMayGoWhileScriptsPlayOnThem) {
    int id = 100;
    for (const auto& [bid, row] : GetConfig("skill").entries()) {
        SCOPED_TRACE(bid);
        // The comma fixes the order: the nearer monster gets the lower id. After the first round
        // id is 102, so 102 at four cells casts and id - 1 = 101 at three cells is struck.
        monster(3, ++id), monster(4, ++id);
        push(fmt::format(
            "s10413 {{ type: 2 id: {0} skill_bid: {1} target_x: 52 target_y: 30 }} s10413 {{ type: 2 id: {0} skill_bid: {1} target_x: -9 "
            "target_y: 9999 }}"
            "s10408 {{ skill_bid: {1} user_type: 2 user_id: {0} user_hp: 5 user_change {{ code: 11 val: 520030 }} target_infos {{ "
            "target_type: 2 target_id: {2} target_hp: 9 target_change {{ code: 1 val: 5 }} }}"
            "target_infos {{ target_type: 1 target_id: 1 target_srv_id: 's_1' target_hp: 900 target_change {{ code: 1 val: 5 }} }} }}",
            id, bid, id - 1));
        run(0.1);
        // One figure goes a tenth of a second after the result, the other 0.3 seconds later, so
        // scripts lose first one end and then the other.
        registry().removeEntity(ObjectType::MONSTER, id - id % 2);
        run(0.3);
        registry().removeEntity(ObjectType::MONSTER, id - 1 + id % 2);
    }
    run(3);
    EXPECT_THAT(numbers(), ElementsAre());

    Monster& lost = monster(3);
    push("s10408 { skill_bid: 10600 user_type: 2 user_id: 5 user_hp: 5 user_change { code: 11 val: 99990030 } }");
    run(1);
    // The change would carry the monster off the map. It must stay three columns from the role
    // instead of taking that position.
    EXPECT_EQ(lost.getGridPos().x, role().getGridPos().x + 3) << "a dash beyond the map";
}

// --- With a server that plays along

TEST(SkillFightsInTheGame, BeastsFallToThem) {
    Game game;
    game.enter(60);
    const Cell wilds{196, 147};
    Land::enter(game.player(), 10401, &wilds);
    game.run(3);
    // At most 60 rounds of half a second, left as soon as the first asset has grown. Hit points
    // are filled up each time, so the role lasts until a beast falls.
    for (int i = 0; i < 60 && game.record().asset(1) == 0; ++i) {
        game.record().setHp(100'000);
        // Two of three taps are the common attack. The third goes through buttons 2 to 7: i = 0
        // gives 2, i = 3 gives 3, i = 15 gives 7, and i = 18 is back at 2.
        game.tap(fmt::format("ButtonSkill{}", i % 3 ? 1 : 2 + i / 3 % 6));
        game.run(0.5);
    }
    EXPECT_GT(game.record().asset(1), 0);

    auto& skills = SkillController::getInstance();
    // Only one place is named, yet two skills move: 10600 goes to the first place, and 10300,
    // which was there, takes the third that 10600 has left.
    skills.c10461({{1, 10600}});  // two skills change their places
    game.run(0.3);
    EXPECT_EQ(skills.getEquipSkillPos(10600), 1);
    EXPECT_EQ(skills.getEquipSkillPos(10300), 3);
    teachSkill(game.player(), 10020);
    game.run(0.3);
    EXPECT_TRUE(skills.isLearnedSkill(10020));
}
