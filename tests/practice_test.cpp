// The practice server, as the file of a feature uses it.
#include "core/config/GameConfig.h"
#include "ctrl/RoleBagController.h"
#include "ctrl/RoleController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

namespace {

// A feature that only roles of one level have.
constexpr int kLevel = 357, kFeather = 21000, kFeathers = 7;
int wings = 0;

}  // namespace

GIVES_ATTRS(Wings) {
    if (role.base().lev() != kLevel) return;
    attrs.add(1, 1000 * wings);
    attrs.add(Value::parseJson("[[38, 100]]"));              // a tenth more HP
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
    EXPECT_NEAR(role.powerFrom(RoleRecord::Wings), before.base_hp_max() / 20 + 7, 1);
    EXPECT_EQ(role.powerFrom(RoleRecord::Pets), 0);

    wings = 1;
    role.update();
    game.run();
    EXPECT_EQ(RoleController::getInstance().roleInfoVo.hp_max, before.hp_max() + 1100);
    EXPECT_EQ(RoleController::getInstance().roleInfoVo.power, before.power() + 550);
}
