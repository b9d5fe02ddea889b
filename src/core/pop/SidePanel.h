// The panel on the left side of the main screen, with the quest tracker, the team or what an event of the scene shows, as others use it.
#pragma once

#include "core/system/Service.h"

class SidePanel : public Service<SidePanel> {  // by MainTaskPanel
public:
    virtual void showTabPanel(int tab) = 0;  // a GameConfig::MainLeftBtn
    virtual bool isTaskListOpen() const = 0;  // its area is folded out
    virtual void showTaskList() = 0;  // both at once, without a slide
    virtual void hideTaskList() = 0;
};
