// Opens and closes the windows of the running game by UI id or module name.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/pop/UIer.h"

class UIManager {
public:
    // The new window, or nothing: an unknown id, a guide that does not allow it, or a window that declines.
    static UIer* loadUILayer(int uiId, const Args& args = {});
    template <class First, class... More>
    requires(!std::is_same_v<std::decay_t<First>, Args>) static UIer* loadUILayer(int uiId, First&& first, More&&... more) {
        return loadUILayer(uiId, Args(std::forward<First>(first), std::forward<More>(more)...));
    }

    static bool closeRunningUILayer(std::string_view module);
    static bool closeRunningUILayer(int uiId) { return closeRunningUILayer(moduleOf(uiId)); }
    static void closeAllRunningUILayer(std::string_view except = "");
    static UIer* getRunningUILayer(std::string_view module);
    static UIer* getRunningUILayer(int uiId) { return getRunningUILayer(moduleOf(uiId)); }
    static std::vector<std::pair<std::string, UIer*>> getAllRunningUILayer();
    // Makes a panel that was opened otherwise known under a name.
    static void setRunningUILayer(std::string_view module, UIer& window);
    static bool isMainUI();  // true when at least one window is open
    static bool canShowMainUI(std::string_view module);
    static void mainUiVisible(bool visible);

    // The chat panel slides in, to that GameConfig::ChatChannel where one is given, or out. It is made by the first call.
    static void showChatUI(bool visible, int channel = 0);

    // In the middle of the screen, above the windows; no dimmed background, not recorded.
    static Node* addTipLayer(std::unique_ptr<Node> node, int uiLevel = 300);
    // A panel that belongs to the window of its opener, a page or another panel: it lies over that window and ends with it,
    // and what opens later lies over both.
    static Node* addPanel(UIer& opener, std::unique_ptr<UIer> panel);

    // Puts a blurred picture of the screen, as it is now, behind the node's children.
    static void bgBlurEffect(Node& parent);

    static bool isNumberOfWindow(int uiId);  // the window map has a module for it
    static std::string moduleOf(int uiId);  // "" for none
};
