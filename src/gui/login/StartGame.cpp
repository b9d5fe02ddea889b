// The start window: shows the chosen server, brings the client up to date, and logs in.
#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/patch/Backdoor.h"
#include "core/patch/PatchUpdate.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/WarningUI.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SDKInterface.h"
#include "core/system/autoconfig.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/node/Stage.h"
#include "gui/login/StartScreen.h"

namespace {

// Leads from the choice of a server to the role screen. play first has the resources checked where
// the build has a resource version, and enterServer then sends the login; the answer arrives as
// EVENT_LOGIN_NETWORK in listenNetWorkMsg. The window hides itself during these steps and while
// another window stands in its place, so each way back has to make it visible again. The chosen
// server is also kept in UserDefault, where ChooseServer and the next start read it.
constexpr const char* kGreenDot = "UIImages/chuangjianjuese_icon_lvdian.png";
constexpr const char* kGreyDot = "UIImages/chuangjianjuese_icon_huidian.png";

// Gives a number that counts from 1. The server chosen last comes first, whatever its status, then
// the first one with the status Normal, then number 1.
int initialServer() {
    const auto& servers = ServerInfo::all_srvs;
    const auto indexOf = [&](auto field, const std::string& value) {
        const auto found = std::ranges::find(servers, value, field);
        // 0 means not found, which the if below takes as false; a server at place 2 of the vector
        // gives 3.
        return found == servers.end() ? 0 : static_cast<int>(found - servers.begin()) + 1;
    };
    if (const int last = indexOf(&ServerInfo::Server::srv_id, UserDefault::get("ChooseServerID"))) return last;
    return std::max(indexOf(&ServerInfo::Server::status, GameConfig::ServerStatus::Normal), 1);
}

}  // namespace

class StartGame final : public UIer {
public:
    // Without a server there is nothing to start.
    static std::unique_ptr<UIer> make(const Args& args) {
        // The constructor needs at least one server: the clamp in setChooseServer would have an
        // upper limit below its lower one, and server() would read from an empty list.
        return ServerInfo::all_srvs.empty() ? nullptr : std::make_unique<StartGame>(args);
    }

    explicit StartGame(const Args& args) : UIer("DengLuXiTong.DengLu") {
        on(EVENT_LOGIN_NETWORK, &StartGame::listenNetWorkMsg);
        setControlTouch("Button_Enter", &StartGame::play);
        setControlTouch("Button_Server", &StartGame::openChooseServer);
        setControlTouch("ButtonNotice", &StartGame::openNoticeDialog);
        setControlTouch("ButtonAccount", &StartGame::switchAccount);
        setControlTouch("ButtonFixed", GM::removeCachedResources);
        // The notice and server buttons can be hidden only while a version is being checked;
        // otherwise the Backdoor settings for them have no effect.
        getControl("Column_Notice").setVisible(!GM::isCheckingVersion() || !Backdoor::getHideNotice());
        getControl("Button_Server").setVisible(!GM::isCheckingVersion() || !Backdoor::getHideChooseServer());
        getControl<Label>("Text_VersionContent").setText(Backdoor::getVersionContent());
        showLogo();
        setChooseServer(initialServer());
        if (args.get<bool>(0, true)) openNoticeDialog();
    }

private:
    void showLogo() {
        const char* picture = Backdoor::hasLogo() ? Backdoor::logoPath : "UIImages/custom/logo.png";
        const bool has = Files::exists(picture);
        getControl("Logo").setVisible(has);
        if (has) getControl<Image>("Logo").setPicture(picture);
        else getControl<Label>("Text_Logo").setText(autoconfig::GAME_NAME);  // a build without art
    }

    const ServerInfo::Server& server() const { return ServerInfo::all_srvs[chooseServer_ - 1]; }
    void setInfo(const std::string& text) {
        if (auto* screen = StartScreen::get()) screen->setInfo(text);
    }

    void setChooseServer(int index) {
        chooseServer_ = std::clamp(index, 1, static_cast<int>(ServerInfo::all_srvs.size()));
        getControl<Label>("Text_Server").setText(server().srv_name);
        getControl<Image>("Image_Zhuangtai").setPicture(server().status == GameConfig::ServerStatus::Normal ? kGreenDot : kGreyDot);
        // Compared before the new id is stored below; after that the two would be equal and the
        // role of the former server would stay. ChooseServer would then show that role beside the
        // new server.
        if (server().srv_id != UserDefault::get("ChooseServerID")) {
            UserDefault::set("RoleID", "");
            UserDefault::set("RoleInfo", "");
            // The largest int stands for an age not known yet, so LoadingUI does not take the
            // server for a newly opened one.
            ServerInfo::openDays = INT_MAX;
        }
        UserDefault::set("ChooseServerID", server().srv_id);
        UserDefault::set("ChooseServerHost", server().host);
        UserDefault::set("ChooseServerName", server().srv_name);
    }

    // Takes this window's place until the player has made a choice there.
    void openInstead(const char* module, Args args) {
        auto window = UIer::create(module, args);
        // When the other window cannot be made or has no place to stand, this one stays visible
        // and usable.
        if (!window || !parent()) return;
        UIer* shown = parent()->add(std::move(window), z());
        // A window that brings no binding of its own gets the empty one.
        if (!shown->binding()) shown->bind({});
        setVisible(false);
    }
    void openChooseServer() {
        // The callback holds only a weak reference, as this window may be gone before the player
        // chooses. Closing the list returns the number it was opened with; then nothing is set
        // again and the window just reappears.
        openInstead("login.ChooseServer", Args(chooseServer_, std::function<void(int)>([self = Weak<StartGame>(this)](int index) {
            if (!self) return;
            if (index != self->chooseServer_) self->setChooseServer(index);
            self->setVisible(true);
        })));
    }
    void switchAccount() {
        // Without an SDK the account is typed into the Register window. With one, the scene is
        // asked to log out there, and this window stays hidden meanwhile.
        if (!SDKInterface::isOn())
            return openInstead("login.Register", Args(std::function<void()>([self = Weak<StartGame>(this)] {
                if (self) self->setVisible(true);
            })));
        setVisible(false);
        if (auto* screen = StartScreen::get()) screen->callSDKLoginOut();
    }
    void openNoticeDialog() {
        if (GM::isCheckingVersion()) return;
        const std::string& text = ServerInfo::notice;
        auto notice = UIer::create("notice.Notice", text.empty() ? Args() : Args(text));
        if (!notice) return;
        notice->addAlertBackground();
        add(std::move(notice), 10)->bind({});
    }

    void play() {
        // The login waits for the update check here: update_ calls enterServer through its
        // callback current when nothing is to be fetched, and restarts the game after a patch.
        // setPaths comes before check, with the same server.
        if (autoconfig::RESVERSION && !GM::isCheckingVersion()) {
            setVisible(false);
            PatchUpdate::setPaths(server());
            update_.check(server());
            return;
        }
        // The camera height is taken over only during a version check, and only if a value is
        // given.
        if (const auto height = GM::isCheckingVersion() ? Backdoor::getCameraHeight() : std::nullopt)
            GameConfig::MAP_CAMERA_HEIGHT = static_cast<int>(*height);
        enterServer();
    }

    void enterServer() {
        if (GM::isWin())
            Stage::setTitle(::fill("%s - %s - %s", autoconfig::GAME_NAME, GM::formatVersion(autoconfig::RESVERSION, 1), GM::getAccount()));
        setInfo(Language::get("update", 9));
        // Done on the first pass of this window only. When play runs again after a failed
        // connection, entered_ is already true and the session is not started anew.
        if (!std::exchange(entered_, true)) {
            Session::restart();  // nothing of a former role stays
            Controller::preloadRequires();
        }
        // A stopped server gets no login. The message names the hour and minute of maintain_ts in
        // the local time of the device, such as 14 and 30.
        if (server().status == GameConfig::ServerStatus::Stop) {
            setInfo("");
            const std::tm end = Clock::local(server().maintain_ts);
            SysDialogNewBox::show(
                {.msg = fill(Language::get("update", 22), end.tm_hour, end.tm_min), .type = SysDialogNewBox::NoButton, .hideClose = true});
            return;
        }
        setVisible(false);  // no other account or server until the answer
        LoginController::getInstance().login(GM::getAccount(), server());
    }

    void listenNetWorkMsg(const LoginNetwork& answer) {
        if (answer.kind == LoginNetwork::Roles) {
            auto& login = LoginController::getInstance();
            // Compared before setRoleList replaces the old list, or the two would be equal each
            // time. The order counts too: the ids 7, 9 and then 9, 7 are not the same list.
            const bool known = std::ranges::equal(answer.roles, login.getRoleList(), {}, &LoginRoleVo::rid, &LoginRoleVo::rid);
            login.setRoleList(answer.roles);
            // After a short loss of the connection, what was chosen and typed stays.
            if (auto* screen = StartScreen::get(); screen && !(known && screen->isRoleUI())) screen->showRoleUI();
        } else {
            // Answers other than Roles bring the player back to this window. A failed connection
            // offers to run play again from the start; the others only show the text of the
            // server.
            if (auto* screen = StartScreen::get()) screen->closeRoleUI();
            setVisible(true);
            if (answer.kind == LoginNetwork::ConnectFalse) WarningUI::show(Language::get("update", 10), [this] { play(); });
            else SysDialogNewBox::show({.msg = answer.msg});
        }
        setInfo("");
    }
    int chooseServer_ = 1;
    bool entered_ = false;
    // The callbacks tie the update to this window: its texts go to the info line, and a failure
    // shows a dialog whose callback tries again.
    PatchUpdate update_{{
        .status = [this](const std::string& text) { setInfo(text); },
        .current = [this] { enterServer(); },
        .fails =
            [this](const std::string& text) {
                SysDialogNewBox::show({.msg = text, .callback = [this] { update_.retry(); }, .hideClose = true});
            },
        .patched = GM::restartGame,
    }};
};

WINDOW("login.StartGame", StartGame)
