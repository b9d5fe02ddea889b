// The scene before the game: signs the player in, learns which servers there are, and holds the start window, the
// role choice and the role creation.
#pragma once

#include "core/pop/UIer.h"
#include "gui/login/StartScreen.h"

class StartScene final : public Listening<Node>, public StartScreen {
public:
    StartScene();
    void setInfo(const std::string& text) override;
    void showStart() override;
    void showRoleUI() override;
    bool isRoleUI() const override;
    void showCreateRole() override;
    void closeRoleUI() override;
    void callSDKLoginOut() override;

protected:
    void sizeChanged() override;

private:
    void begin();
    void signIn();
    void signInWithSDK();
    void fetchServers();
    void retryFetching(const std::string& text);
    void show(const char* module, const Args& args = {});

    Weak<UIer> window_;  // the start window, or one of a role
    Weak<UIer> start_;  // stays behind the windows of a role: it hears the login
    static inline bool GoRoleManager = false;  // the player has been here before: no notice by itself
};
