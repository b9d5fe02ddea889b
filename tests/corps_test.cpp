// The corps of the peak duel, as the players who are in it see them.
#include <gtest/gtest.h>

#include "ctrl/RoleController.h"
#include "ctrl/TopDuelController.h"
#include "practice/Corps.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "tests/Game.h"

namespace {

struct TopDuelCorps : testing::Test, Game {
    TopDuelCorps() { enter(250); }
    TopDuelController& duel() { return TopDuelController::getInstance(); }
    const msg::s12220& info() { return duel().topDuelInfo; }
    int64_t own() { return RoleController::getInstance().roleBaseVo.rid; }
    void found() {
        record().addAsset(2, 10'000);
        duel().c12215("三圣", 3);
        run();
    }
};

}  // namespace

TEST_F(TopDuelCorps, ChangesReachEveryMember) {
    found();
    EXPECT_EQ(info().corps_name(), "三圣");
    EXPECT_TRUE(duel().isCorpsLeader());

    Companion bajie(practice, "八戒", 250);
    bajie.send<msg::c12217>([&](auto& r) { r.set_type(1), r.set_corps_id(info().corps_id()); });
    bajie.send<msg::c12217>([&](auto& r) { r.set_type(1), r.set_corps_id(info().corps_id()); });
    run();
    ASSERT_EQ(duel().corpsApplicants.size(), 1U) << "who applies twice waits once";
    duel().c12218(TopDuelController::Application, bajie.rid(), "1", true, 0);
    run();
    EXPECT_TRUE(duel().corpsApplicants.empty());
    ASSERT_EQ(info().members_size(), 2);
    EXPECT_EQ(bajie.heard<msg::s12220>().back().corps_name(), "三圣");

    duel().c12216("四圣");
    run();
    EXPECT_EQ(bajie.heard<msg::s12220>().back().corps_name(), "四圣");
    duel().c12230(bajie.rid(), "1");
    run();
    EXPECT_FALSE(duel().isCorpsLeader());
    EXPECT_EQ(info().members(0).rid(), bajie.rid()) << "the leader stands first";
    bajie.send<msg::c12233>([](auto&) {});
    run();
    EXPECT_EQ(info().corps_id(), 0);
}
