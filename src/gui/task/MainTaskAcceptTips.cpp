// Why a quest can't go on, and what the role may do until it can.
#include "core/config/ChapterConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/scene/Pathfinding.h"
#include "ctrl/story/TaskLogic.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"

using namespace GameConfig;

namespace {

constexpr int kQuests = 300, kOpenTab = 2, kBountyNpc = 10020;

// Makes the sentence for the kind of menu that was refused. An empty result means that no missing
// condition was found.
std::string reasonOf(const TaskMenu& menu, const TaskRow& row) {
    const std::string lev = TaskLogic::getTaskLev(row.lev);
    switch (menu.menuType) {
        // A text of the quest's own goes before the sentence built from its name and level.
        case TaskMenuType::Level: return row.desc.sn.empty() ? fmt::format("“{}”需要达到{}级。", row.name, lev) : row.desc.sn;
        case TaskMenuType::CommitItem:
            return fmt::format(
                "包裹中没有可以上交的物品。击败妖怪，便有机会得到{}阶以上、{}色以上的装备。", row.ex(1), ColorMap::name(row.ex(2)));
        // Every other kind is taken for a missing chapter, which is named by its title.
        default: {
            const TaskRow::Condition* missing = TaskLogic::checkTaskCondition(row);
            return missing ? fmt::format("需要先获得{}。",
                                 ChapterConfig::getChapterInfoByIndex(missing->chapterType, missing->index)["titleTask"].text())
                           : "";
        }
    }
}

}  // namespace

class MainTaskAcceptTips final : public UIer {
public:
    explicit MainTaskAcceptTips(const Args& args) : UIer("RenWuXiTong.WuFaJieQu") {
        const auto menu = args.get<TaskMenu>();
        // A quest the table doesn't know leaves the layout's text as it is.
        if (const TaskRow* row = TaskConfig::getTaskByBid(menu.taskBid)) setText("Text_YuanYin", reasonOf(menu, *row));
        const auto bounties = TaskLogic::getTasksByType(TaskType::Reward);
        // The bounty is settled when the window opens, and 0 stands for none. With one, the role
        // is guided on in it; without one, it sets out for the NPC, whose map is looked up at the
        // tap.
        setControlTouch("Button_ShangJin", [this, bid = bounties.empty() ? 0 : bounties.front()->bid] {
            close();
            if (bid) return TaskLogic::getInstance().autoGuide(bid);
            const int map = SceneController::getInstance().getSceneObjMapId(ObjectType::NPC, kBountyNpc);
            Pathfinding::getInstance().start({.mapId = map, .type = ObjectType::NPC, .bid = kBountyNpc, .canFly = true});
        });
        setControlTouch("Button_ZhiXian", [this] {
            close();
            UIManager::loadUILayer(kQuests, Tag{kOpenTab});
        });
        setControlTouch("Button_GuaJi", [this] {
            close();
            HangUpController::getInstance().startHangUp(HangUpType::Attack);
        });
        // Bounties and side quests are offered for a missing level alone, and side quests just
        // when there are some. The button for hanging up isn't touched, so it stays for the other
        // reasons too.
        const bool isLevel = menu.menuType == TaskMenuType::Level;
        getControl("Button_ShangJin").setVisible(isLevel);
        getControl("Button_ZhiXian").setVisible(isLevel && !TaskLogic::getTasksByType(TaskType::Other).empty());
    }
};

WINDOW("task.MainTaskAcceptTips", MainTaskAcceptTips)
