// Opens a window on each of its tabs, one after the other.
#pragma once

#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "tests/Game.h"

inline void openTabs(Game& game, int uiId, const std::function<void(int tab)>& look = {}) {
    std::vector<int> tabs;
    for (const Value& tab : GetConfig("ui")["popup"][uiId]["tabs"].items()) tabs.push_back(tab.at(0).toInt());
    if (tabs.empty()) tabs = {1};
    for (const int tab : tabs) {
        UIManager::loadUILayer(uiId, Tag{tab});
        game.run(3 * Game::kStep);
        if (look) look(tab);
    }
    UIManager::closeAllRunningUILayer();
}
