// The quests: the store, the tables, and the practice server's main line from the first talk on.
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/story/TaskLogic.h"
#include "ctrl/world/SceneController.h"
#include "practice/RoleRecord.h"
#include "practice/story/Tasks.h"
#include "practice/world/Land.h"
#include "task.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// Drives both sides of a quest: the client's store is asked through store(), main() and status(),
// while slay() and work() change the practice server's record and land directly. Nothing is fought
// or walked as a player would; the outcome is put in place and run() lets the client hear of it.
struct Quests : testing::Test, Game {
    TaskController& store() { return TaskController::getInstance(); }
    const TaskRecord* main() { return store().getCurMainTaskData(); }
    // -99 means that the store doesn't hold the quest, which is how a quest handed in reads later
    // on.
    int status(int bid) { return store().getTaskDataByBid(bid) ? store().getTaskDataByBid(bid)->status : -99; }

    // Enters the map where the monster stands and deals the first one found its full hp in one
    // blow. Ids without a beast give null, so the pointer is tested before its look is read.
    void slay(int bid) {
        Land::enter(player(), SceneController::getInstance().getSceneObjMapId(ObjectType::MONSTER, bid));
        Land& land = Land::of(player());
        for (int64_t id = 1; id < 100'000; ++id)
            if (Land::Beast* beast = land.beast(id); beast && beast->look.bid() == bid)
                return land.hurt(*beast, beast->look.hp(), &player());
        const int lev = ObjectsConfig::getConfigByBid<MonsterRow>(bid)->lev;  // all of them lie slain
        // Reached only when the search found none. Experience and the kill are then credited
        // directly, so a quest for more kills than there are beasts can still finish.
        record().addExp(expOfBeast(lev));
        Tasks::slain(player(), bid);
    }

    // Does on the server what a running quest asks for.
    void work(const TaskRow& row) {
        const int kind = TaskConfig::getCodeClass(row.progressCode);
        // One deed per step: a target number of 3 calls slay() three times, and each call searches
        // anew because the earlier beast may be gone.
        for (int i = 0; i < row.progTargetNum; ++i) {
            if (kind == TaskCodeClass::Monster) slay(row.progressTarget);
            if (kind == TaskCodeClass::Elem) Tasks::collected(player(), row.ex(1));
        }
        if (kind == TaskCodeClass::Coordinate) {
            const Cell cell{row.ex(3), row.ex(4)};
            // The role enters right on the wanted cell, ex(3) and ex(4) of map ex(1), and run()
            // comes before the report so that the client can catch up first.
            Land::enter(player(), row.ex(1), &cell);
            run(1);
            store().c10626(row.bid);
        }
        if (row.progressCode == TaskContentType::UseItem || row.progressCode == TaskContentType::MoveAndUseItem)
            Tasks::used(player(), row.progressTarget);
        RoleRecord& role = record();
        if (row.progressCode == TaskContentType::EquipItem) *role.store(BagCode::Equip)->add_items() = itemOf(row.progressTarget, 1);
        // The same changes to title, points and weapon serve whichever of them the quest watches.
        // The role must own a weapon, as entry 0 is changed in place.
        if (row.progressCode == TaskContentType::Openui || row.progressCode == 149) {
            role.titles.set_show_bid(33813);
            role.points.add_lists()->set_code(28);
            role.weapons.mutable_list(0)->set_exp(1);
        }
        if (row.progressCode != TaskContentType::CommitItem) return;
        // A copy is walked, so the loop stays valid if handing an item in changes the role's own
        // bag. Each item is offered, wanted or not.
        const msg::Bag bag = role.bag();
        for (const msg::BagItem& item : bag.items()) store().c10612(row.bid, item.id());
    }
};

}  // namespace

// Every quest can be done: who gives it stands somewhere, and so does what it asks for.
TEST(QuestTables, NameOnlyWhatThereIs) {
    Game game;
    const auto isSomewhere = [](int type, int bid) { return SceneController::getInstance().getSceneObjMapId(type, bid) != 0; };
    for (const auto& [key, value] : GetConfig("task").entries()) {
        SCOPED_TRACE(key);
        const TaskRow& row = *TaskConfig::getTaskByBid(value["bid"].toInt());
        EXPECT_EQ(std::to_string(row.bid), key);
        EXPECT_TRUE(isSomewhere(ObjectType::NPC, row.acceptNpc) && isSomewhere(ObjectType::NPC, row.commitNpc));
        EXPECT_FALSE(row.acceptTalk.empty() || row.commitTalk.empty() || row.detailDesc.empty());
        for (const Reward& item : row.items) EXPECT_TRUE(ItemConfig::getItemByBid(item.bid)) << item.bid;
        switch (TaskConfig::getCodeClass(row.progressCode)) {
            case TaskCodeClass::Monster: EXPECT_TRUE(isSomewhere(ObjectType::MONSTER, row.progressTarget)); break;
            case TaskCodeClass::Elem:
                EXPECT_TRUE(isSomewhere(ObjectType::ELEM, row.ex(1)));
                EXPECT_EQ(ObjectsConfig::getConfigByBid<ElemRow>(row.ex(1))->type, ElemType::Collect) << "others are not collected";
                break;
            case TaskCodeClass::randomMonster:
                // ex() counts from 1, so the last index equals the size: with five values ex(3),
                // ex(4) and ex(5) are looked up.
                for (size_t at = 3; at <= row.progressEx.size(); ++at)
                    EXPECT_TRUE(isSomewhere(ObjectType::MONSTER, row.ex(at))) << row.ex(at);
                break;
            case TaskCodeClass::Coordinate: {
                const Land* land = Land::find(game.practice, row.ex(1));
                ASSERT_TRUE(land);
                EXPECT_TRUE(land->isOpen({row.ex(3), row.ex(4)}));
                break;
            }
            default: break;
        }
    }
}

TEST_F(Quests, LeadFromTheFirstTalkThroughTheWholeMainLine) {
    enter(1);
    run(1);
    std::set<int> codes;
    // Ends at quest 10999 or when no main quest is left; the check after the loop tells the two
    // apart.
    while (main() && main()->bid != 10999) {
        const TaskRow& row = main()->row();
        SCOPED_TRACE(row.bid);
        ASSERT_EQ(main()->status, TaskState::UnAccept);
        // Levels come from the quests and kills so far, so a row that asks for more than they give
        // stops the line here.
        ASSERT_LE(row.lev, RoleController::getInstance().roleBaseVo.lev);
        EXPECT_EQ(store().getMainTaskID(), row.taskBianhao);
        codes.insert(row.progressCode);
        const bool opensMap = row.progressCode == TaskContentType::ToMap && row.ex(1) != 10501;  // whose chapter ends with a boss
        EXPECT_FALSE(opensMap && Hooks::isMapLock(row.ex(1))) << "its chapter is done";
        store().c10610(row.bid, 1);
        run(0.2);
        // Talk quests need no deed: once accepted they must reach Finish by themselves.
        if (row.progressCode != TaskContentType::Talk) work(row);
        run(1);
        ASSERT_EQ(status(row.bid), TaskState::Finish);
        store().c10611(row.bid, 1);
        run(1);
        ASSERT_EQ(status(row.bid), -99);
    }
    ASSERT_TRUE(main());
    // A set counts a repeated code once, so the line has to ask for at least 15 different kinds of
    // progress.
    EXPECT_GE(codes.size(), 15u);
    EXPECT_LT(RoleController::getInstance().roleBaseVo.lev, 130);
}

TEST_F(Quests, OfAnAdvancedRoleBeginAtItsLevel) {
    enter(60);
    run(1);
    ASSERT_TRUE(main());
    // The row's level is exactly 60, so the role doesn't start again at the first talk.
    EXPECT_EQ(main()->row().lev, 60);
    EXPECT_FALSE(store().getTaskDataByTaskType(TaskType::Other).empty());
    EXPECT_EQ(store().getSortTaskList().front(), main());
}
