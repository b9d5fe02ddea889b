// What the windows before the game ask of the scene that they stand in.
#pragma once

#include <string>

#include "core/system/Service.h"

class StartScreen : public Service<StartScreen> {  // by StartScene
public:
    virtual void setInfo(const std::string& text) = 0;  // the line that says what is going on
    virtual void showStart() = 0;  // the start window, with a new stay in the game
    virtual void showRoleUI() = 0;  // the role choice; without a role yet, the creation
    virtual bool isRoleUI() const = 0;  // one of the two is shown
    virtual void showCreateRole() = 0;
    virtual void closeRoleUI() = 0;  // there is no connection for it any more
    virtual void callSDKLoginOut() = 0;  // and in again, perhaps as somebody else
};
