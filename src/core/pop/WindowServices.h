// What the window framework tells the features that are built on top of it. Whether the feature behind a control is
// open is asked through Hooks::isFuncOpen.
#pragma once

#include <string_view>

#include "core/system/Service.h"

// The unlocking of features.
class UnlockService : public Service<UnlockService> {  // by NewFunctionManager
public:
    virtual void checkNewFuncByName(std::string_view module) = 0;  // locks or hides what is not open yet in that open window
    virtual void checkNewFunction() = 0;  // a window has closed: a waiting unlock shows if nothing else is in its way
};

// The chat panel, which UIManager::showChatUI makes and moves.
class ChatPanel : public Service<ChatPanel> {  // by ChatUINew
public:
    virtual void slide(bool shows, int channel) = 0;  // channel 0: the one that it shows
};

// The quick tips in the corner of the main screen.
class QuickTipService : public Service<QuickTipService> {  // by NewTipsManager
public:
    virtual void checkOpenUI(int uiId) = 0;  // that window was opened: its tips are settled
};
