/*
 * Builds the root node of the game's interface and makes it reachable through GetMainUI. The main
 * screen is a child of its own and windows are added beside it, so hiding the screen leaves them
 * visible.
 */
#include "core/pop/MainUI.h"

#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"

namespace {

Weak<MainUI> running;
constexpr int kGreyPanelTag = 1025;
constexpr int kQuickUse = 9;  // the one window that may stay open without the grey panel

}  // namespace

MainUI* GetMainUI() { return running.get(); }

MainUI::MainUI() : Node(Stage::size()) {
    running = this;
    bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
    screen_ = make<Node>(size());
    screen_->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
    screen_->setName("MainUI");
}

void MainUI::addNode(std::unique_ptr<Node> node, int z) {
    if (!node) return Logger::error("MainUI:addLayer parentNode is null.");
    // Checked before the node is moved away below. Only windows on the level UI_POP make the
    // sound.
    if (auto* window = dynamic_cast<UIer*>(node.get()); window && z == GameConfig::UILevel::UI_POP) window->playOpenSound();
    add(std::move(node), z);
}

void MainUI::setScreenVisible(bool visible) { screen_->setVisible(visible); }
bool MainUI::isScreenVisible() const { return screen_->isVisible(); }

void MainUI::cleanGrayPannel() {
    Node* grey = screen_->childTagged(kGreyPanelTag);
    if (!grey) return;
    const auto windows = UIManager::getAllRunningUILayer();
    // The grey panel goes when no window is left, or just the quick-use one; with that and a
    // second window it stays.
    if (windows.empty() || (windows.size() == 1 && windows[0].first == UIManager::moduleOf(kQuickUse))) grey->removeFromParent();
}
