// The practice server, as the file of a feature uses it.
#include "chat.pb.h"
#include "core/config/GameConfig.h"
#include "core/config/SkillConfig.h"
#include "core/network/Neter.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "practice/RoleRecord.h"
#include "skill.pb.h"
#include "task.pb.h"
#include "tests/Game.h"

namespace {

// A feature that only roles of one level have, and whose source gives them nothing else yet.
constexpr int kLevel = 157, kFeather = 21000, kFeathers = 7;
int wings = 0;

}  // namespace

GIVES_ATTRS(DanSoul) {
    if (role.base().lev() != kLevel) return;
    attrs.add(1, 1000 * wings);
    attrs.add(Value::parseJson("[[38, 100]]"));  // a tenth more HP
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
    EXPECT_NEAR(role.powerFrom(RoleRecord::DanSoul), before.base_hp_max() / 20 + 7, 1);
    EXPECT_EQ(role.powerFrom(RoleRecord::SpiritWeapons), 0);

    wings = 1;
    role.update();
    game.run();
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
    info.set_mp(0);
    int learned = 0, lines = 0;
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
    ASSERT_TRUE(formShown());
    lose(25);
    EXPECT_FALSE(formShown());
}
