// Openings during play. So far they all happen at once.
#include "core/pop/MainUI.h"
#include "core/scene/Services.h"
#include "core/system/GuideManager.h"
#include "core/system/UIManager.h"
#include "core/config/GameConfig.h"
#include "ctrl/NewFunctionManager.h"

// Returns whether the feature is open, not whether its opening has been dealt with. An open one is
// queued, and if checkOpenCondition fails it stays there until checkNewFunction is called again.
bool NewFunctionManager::checkFunctionOpenNow(const Feature& row) {
    if (!isFunctionOpen(&row, true)) {
        if (row.isOnMainScreen()) setMainIcon(row);          // it may have closed again
        return false;
    }
    EventManager::dispatch(EVENT_NEWFUNCTION_UNLOCK, FeatureUnlock{row.openId});
    functionList.push_back({row});
    if (checkOpenCondition()) checkNewFunction();
    return true;
}

bool NewFunctionManager::checkOpenCondition() const {
    const auto* dungeon = DungeonService::get();
    // Without a dungeon service the role counts as outside a dungeon.
    return !(dungeon && dungeon->isInDungeon()) && !UIManager::isMainUI() && !GuideManager::isGuideStart();
}

void NewFunctionManager::checkNewFunction() {
    if (functionList.empty() || !checkOpenCondition()) return;
    // Has to be a copy: endNewFunction erases the queue entry that a reference would point to.
    const Feature row = functionList.front().row;
    endNewFunction(row);
}

void NewFunctionManager::endNewFunction(const Feature& row) {
    const int openId = row.openId;
    if (row.isOnMainScreen()) setMainIcon(row, true);
    // Drops all entries with this id, so a feature queued twice is dealt with once.
    std::erase_if(functionList, [openId](const Opening& opening) { return opening.row.openId == openId; });
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GameConfig::GuideTriggerType::NewFunction, openId);
    // Goes on with the next entry after a pause; the chain ends when the queue is empty or the
    // conditions fail.
    after(1, [this] { checkNewFunction(); });
}

void NewFunctionManager::showFeatureOfItem(int bid) {
    // Position 0 means that no feature is tied to this item.
    if (const int position = isExitInShowList(ItemCame, bid)) showFeatureShow(position);
}

void NewFunctionManager::showFeatureShow(int position) {
    constexpr int kWindow = 455;
    if (UIManager::isNumberOfWindow(kWindow)) UIManager::loadUILayer(kWindow, position);
}
