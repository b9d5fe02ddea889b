// The node that holds the main screen and, beside it, every window, tip panel and dialog of the running game.
// What the main screen shows (head, icons, skill bar, ...) are its parts, each a module of gui/main.
#pragma once

#include "core/pop/UIer.h"

class MainUI : public Node {
public:
    MainUI();

    Node& getParentNode() { return *this; }  // for windows
    Node& screen() { return *screen_; }  // for the main screen's own parts
    void addNode(std::unique_ptr<Node> node, int z);
    void setScreenVisible(bool visible);  // the main screen alone; windows are not affected
    bool isScreenVisible() const;
    void cleanGrayPannel();

    bool initMainUI = false;  // the main scene has built it
    Weak<Node> cover;  // the loading window, as long as it hides all of this
    bool isInFront() const { return initMainUI && !cover; }

private:
    Node* screen_ = nullptr;
};

// What EVENT_MAINUI_EFFECT_MANAGE tells: `kind` is a GameConfig::MainUiEffectOrder.
struct MainUIEffect {
    int kind = 0;
    bool shown = false;
};
// What EVENT_MAINUI_RED_TIPS tells: the red dot of a main screen's button, by its row in the table redTipsMain.
struct MainUIRedTips {
    int id = 0;
    bool state = false;
    std::string text = {};
};

MainUI* GetMainUI();  // nothing outside the game
