// The practice server, as the file of a feature uses it.
#include "chat.pb.h"
#include "core/config/GameConfig.h"
#include "core/config/SkillConfig.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "skill.pb.h"
#include "task.pb.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using namespace GameConfig;

namespace {

// A feature that only roles of one level have, and whose source gives them nothing else yet.
constexpr int kLevel = 157, kFeather = 21000, kFeathers = 7;
// The source below reads this on each recalculation, so a test that changes it must call update()
// before the role shows it. It outlives a test, hence the reset at the start.
int wings = 0;

}  // namespace

GIVES_ATTRS(DanSoul) {
    // Keeps the roles of other tests, which enter at levels such as 60, free of these attributes.
    if (role.base().lev() != kLevel) return;
    attrs.add(1, 1000 * wings);
    // Attribute 38 counts in thousandths: 100 of 1000 is a tenth, and it also raises the 1000 that
    // a wing adds.
    attrs.add(Value::parseJson("[[38, 100]]"));  // a tenth more HP
    // Goes straight into the power, beside what the attributes are worth.
    attrs.power += 7;
}

NEW_ROLE {
    if (role.base().lev() == kLevel) role.addItem(kFeather, kFeathers);
}

TEST(Practice, AFeatureGivesTheRoleWhatItDeclares) {
    wings = 0;
    Game game;
    game.enter(kLevel);
    RoleRecord& role = RoleRecord::of(game.player());
    const msg::s10203 before = role.all.info();
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(kFeather), kFeathers);
    EXPECT_NEAR(before.hp_max(), before.base_hp_max() * 11 / 10, 1);
    // A point of HP is worth half a point of power. With a base of 10,000 the tenth is 1000 HP, so
    // 500 power, and the 7 make it 507.
    EXPECT_NEAR(role.powerFrom(RoleRecord::DanSoul), before.base_hp_max() / 20 + 7, 1);
    EXPECT_EQ(role.powerFrom(RoleRecord::SpiritWeapons), 0);

    wings = 1;
    // Recalculates the attributes; the run that follows brings the result to the client, whose own
    // figures are compared.
    role.update();
    game.run();
    // The wing's 1000 HP are raised by the tenth to 1100, worth 550 power. The fixed 7 are in both
    // sums and cancel out.
    EXPECT_EQ(RoleController::getInstance().roleInfoVo.hp_max, before.hp_max() + 1100);
    EXPECT_EQ(RoleController::getInstance().roleInfoVo.power, before.power() + 550);
}

// --- What goes on after a lost connection

struct LostConnection : testing::Test, Game {
    LostConnection() {
        practice.isChatQuiet = false;
        enter(60);
    }
    void lose(double seconds = 8) {
        practice.cut();
        run(seconds);
    }
    // The value under key 1 of the client's own looks, or 0 without such an entry, so that callers
    // can use it as a yes or no.
    int64_t formShown() const {
        const auto& looks = RoleController::getInstance().roleOtherVo.animate;
        const auto form = std::ranges::find(looks, 1, &Appearance::key);
        return form == looks.end() ? 0 : form->val;
    }
};

TEST_F(LostConnection, LeavesTheRoleItsStrengthSkillsAndCompany) {
    lose();
    msg::s10203& info = *record().all.mutable_info();
    info.set_mp(0);
    record().setLev(200);
    auto& quests = player().state<msg::KeptTasks>();
    quests.clear_tasks();
    quests.add_done(10048);  // the last chapter's
    // Emptied again after the level has changed, so that only mana gained during the wait below
    // can satisfy the check.
    info.set_mp(0);
    int learned = 0, lines = 0;
    // Both counters start after the loss, so that messages from before it can't make them pass.
    EventManager::onMessage<msg::s10431>(*this, [&learned](const auto&) { ++learned; });
    EventManager::onMessage<msg::s11010>(*this, [&lines](const auto&) { ++lines; });
    run(20);
    EXPECT_GT(info.mp(), 0);
    EXPECT_GT(learned, 0);
    EXPECT_GT(lines, 0);
}

TEST_F(LostConnection, DoesNotKeepTheRoleTransformed) {
    const int form = SkillConfig::getSkillExInfoByCareer(10).skills.back();
    msg::c10402 cast;
    cast.set_skill_bid(form);
    Neter::send(cast);
    run();
    // Without a form at this point the last check would hold for nothing.
    ASSERT_TRUE(formShown());
    lose(25);
    EXPECT_FALSE(formShown());
}

// Titles, mounts and pets that have changed meanwhile, and spells that are over.
TEST_F(LostConnection, ShowsTheRoleAsItIsByNow) {
    // This reference is read again after the loss, so the client has to keep the same figure and
    // bring it up to date.
    const Role& role = *GetRole();
    record().show(Look::Transform, 30001);
    run();
    GetRole()->setBuffStatus(BuffStatus::FBuffStatusDisappear, 1);
    ASSERT_TRUE(role.isTransForm() && role.isDisappear());
    loseAnswer(*this, [this] {
        // The first element names its type because bare braces give the list none. The 0 ends the
        // transformation.
        for (const auto& [key, val] : {std::pair(Look::Transform, 0), {Look::Mount, 40001}, {Look::Title, 33801}}) record().show(key, val);
        record().all.set_pet_bid(10001);
        record().base().set_name("齐天大圣");
    });
    EXPECT_FALSE(role.isTransForm() || role.isDisappear());
    EXPECT_TRUE(role.hasMount());
    EXPECT_EQ(appearanceOf(role.vo()->animate, Look::Title), 33801);
    EXPECT_EQ(role.vo()->pet_bid, 10001);
    EXPECT_EQ(role.vo()->name, "齐天大圣");
}

// --- Requests that no client sends

namespace {

// The same number in all fields, also of what the request contains, and a server's name in the texts.
void fill(google::protobuf::Message& request, int64_t number) {
    using Field = google::protobuf::FieldDescriptor;
    const auto& look = *request.GetReflection();
    for (int i = 0; i < request.GetDescriptor()->field_count(); ++i) {
        const Field* field = request.GetDescriptor()->field(i);
        const bool isList = field->is_repeated();
        // The nearest value that fits: INT64_MAX becomes INT32_MAX, where plain truncation would
        // make it -1.
        const auto whole = static_cast<int32_t>(std::clamp<int64_t>(number, INT32_MIN, INT32_MAX));
        // Lists get one element. The recursion ends only because no request contains its own type;
        // fields of other types keep their defaults.
        if (field->cpp_type() == Field::CPPTYPE_MESSAGE)
            fill(isList ? *look.AddMessage(&request, field) : *look.MutableMessage(&request, field), number);
        else if (field->cpp_type() == Field::CPPTYPE_INT32)
            isList ? look.AddInt32(&request, field, whole) : look.SetInt32(&request, field, whole);
        else if (field->cpp_type() == Field::CPPTYPE_INT64)
            isList ? look.AddInt64(&request, field, number) : look.SetInt64(&request, field, number);
        else if (field->cpp_type() == Field::CPPTYPE_STRING)
            isList ? look.AddString(&request, field, "1") : look.SetString(&request, field, "1");
    }
}

}  // namespace

// Each comes twice, from a role that is well, and from one that is dead. The sanitizers see what goes wrong.
TEST(Practice, NoRequestBringsItDown) {
    Game game;
    Companion bajie(game.practice, "八戒", 360);
    int kinds = 0;
    // Both extremes, two small numbers, and the role's own id, which names somebody who exists.
    for (const int64_t number : {INT64_MIN, int64_t{-1}, int64_t{1}, bajie.rid(), INT64_MAX})
        for (int kind = 10100; kind < 15000; ++kind) {
            const auto request = Protoer::create(fmt::format("c{}", kind));
            if (!request) continue;
            ++kinds;
            fill(*request, number);
            for (int i = 0; i < 2; ++i) {
                // A request may end the role's game, and the next one should still come from a
                // playing role.
                if (!bajie.player().isPlaying()) bajie.comeBack();
                bajie.send(*request);
                game.practice.step(0.01);
            }
            // The count runs on through all five numbers. Killed after request 100 and woken after
            // 150, the role sends those between as a dead one, unless a request changes that.
            if (kinds % 100 == 0) RoleRecord::of(bajie.player()).setHp(0);
            if (kinds % 100 == 50) RoleRecord::of(bajie.player()).wake();
        }
    // Guards against a loop that finds nothing to send: over five numbers, this takes more than
    // 500 kinds of request.
    EXPECT_GT(kinds, 2500);
}
