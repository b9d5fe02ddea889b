/*
 * Decides what follows when the role meets an NPC, and builds the talk window. showNpcLayer tries
 * the outcomes in order: the window of functions, an opened UI, a dungeon request, and last the
 * talk through createNpcTalk. The earlier ones have effects of their own, so their order matters.
 */
#include "ctrl/story/NpcPath.h"

#include "core/Controller.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/story/TaskLogic.h"

using namespace GameConfig;

namespace {
constexpr int kSkillGuide = 37, kFunctions = 229, kTalk = 315;
constexpr int kHasFunctions = 7;  // NpcRow::npcType
}

void NpcPath::showNpcLayer(int64_t npcId, int npcBid) {
    const NpcRow* npc = ObjectsConfig::getConfigByBid<NpcRow>(npcBid);
    const auto isOpen = [](int uiId) { return UIManager::getRunningUILayer(UiMap(uiId)); };
    if (!npc || ChapterController::getInstance().playChapterSkilling || isOpen(kSkillGuide) || isOpen(kTalk)) return;
    if (npc->npcType == kHasFunctions) {
        UIManager::loadUILayer(kFunctions, npcId, npcBid);
        return;
    }
    const auto tasks = TaskLogic::getTasksByNpcBid(npcBid);
    const TaskRecord* chosen = TaskLogic::getSelectNpcTask(tasks);
    // An NPC with isFun set talks about the chosen quest only if checkIsTalk agrees; for others a
    // chosen quest is enough.
    const bool isAboutTask = chosen && (!npc->isFun || TaskLogic::checkIsTalk(*chosen));
    const int taskBid = isAboutTask ? chosen->bid : 0;
    const bool hasOpened = npc->isFun && !isAboutTask && TaskLogic::checkIsOpenUi(npcBid);
    // No dungeon is looked up when an isFun NPC already has a quest to talk about.
    const TaskRecord* dungeon = npc->isFun && isAboutTask ? nullptr : TaskLogic::checkCanEnter(tasks);
    // The short circuit matters: entersDungeon sends a request, so it must not run once a window
    // has opened, and a successful entry suppresses the talk.
    if (!hasOpened && !(dungeon && entersDungeon(dungeon->row())) && TaskLogic::checkCreateTalk(isAboutTask ? chosen : nullptr))
        createNpcTalk(npcId, npcBid, taskBid);
    if (auto* battle = AutoBattle::get()) battle->stopHangUp("npc对话停止挂机");
}

void NpcPath::createNpcTalk(int64_t npcId, int npcBid, int taskBid) {
    const std::string& module = UiMap(kTalk);
    auto window = UIer::create(module, Args(npcId, npcBid, taskBid));
    if (!window || !GetMainUI()) return;
    window->playOpenSound();
    // Must come before addNode, which takes ownership and leaves window empty.
    UIManager::setRunningUILayer(module, *window);
    GetMainUI()->addNode(std::move(window), UILevel::DIALOG);
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GuideTriggerType::NpcTask, npcBid, taskBid);
    GuideManager::doAction(module);
}

// Dungeons of some types need no talk.
bool NpcPath::entersDungeon(const TaskRow& task) {
    const int type = DungConfig::getDataByBid(task.progressTarget)["type"].toInt();
    auto* dungeons = DungeonService::get();
    // False lets the caller go on to the talk; true means the request has been sent.
    if (!dungeons || (type != DungeonType::random && type != DungeonType::boss && type != DungeonType::ghost)) return false;
    dungeons->c11100(task.progressTarget, task.ex(1));
    return true;
}

CONTROLLER(NpcPath)
