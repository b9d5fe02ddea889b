/*
 * Takes the player from the first picture to the start window. begin() waits for the SDK if there
 * is one, signIn() gets an account from the SDK, from GM or from the register window, and
 * fetchServers() loads the server list before showStart(). A failed SDK login or server request
 * ends in a dialog whose callback tries the same step again. window_ is the window in use and
 * start_ the start window; isRoleUI() compares the two, and the windows of a role are replaced by
 * that rule.
 */
#include "scenes/StartScene.h"

#include "core/patch/ServerInfo.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/App.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SDKInterface.h"
#include "core/system/SystemUtils.h"
#include "core/system/autoconfig.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Format.h"
#include "engine/host/Web.h"
#include "engine/ui/Layout.h"

namespace {

// 4 << 20 is 4,194,304 bytes, the limit given for the answer with the server list.
constexpr int64_t kLongestList = 4 << 20;

std::string text(int number) { return Language::get("update", number); }

}  // namespace

StartScene::StartScene() {
    add(Layout::build("DengLuXiTong.ChangJing"));
    provide();
    after(0, [this] { begin(); });  // dialogs need the scene to be on the screen
}

// The landscape covers the screen, whatever its shape, and is never stretched.
void StartScene::sizeChanged() {
    // The larger ratio wins: a 1000 x 500 picture on a 1280 x 720 screen has 1.28 and 1.44, and
    // becomes 1440 x 720, cut off at the sides but with no gap.
    if (auto* back = find("Image_Back")) back->setScale(std::max(size().width / back->size().width, size().height / back->size().height));
}

void StartScene::setInfo(const std::string& line) {
    if (auto* label = find<Label>("Text_Info")) label->setText(line);
    if (auto* band = find("Image_Info")) band->setVisible(!line.empty());
}

// --- Signing in

void StartScene::begin() {
    if (!SDKInterface::isOn()) return signIn();
    setInfo(text(4));
    // Weak, because the SDK may answer after the scene has gone.
    SDKInterface::setSDKInitCallback([self = Weak<StartScene>(this)] {
        if (self) self->signIn();
    });
    SDKInterface::setIOSSDKInitCallback();
    SDKInterface::callInit();
    // Covers an SDK that is already initialised when callInit() returns.
    if (SDKInterface::callGetSDKInitStatus()) signIn();
}

void StartScene::signIn() {
    if (SDKInterface::isOn()) return signInWithSDK();
    if (!GM::getAccount().empty()) return fetchServers();
    setInfo("");
    show("login.Register", Args(std::function<void()>([this] { fetchServers(); })));
}

void StartScene::signInWithSDK() {
    setInfo(text(8));
    SDKInterface::callLogin("", [self = Weak<StartScene>(this)](const SDKLogin& login) {
        if (!self) return;
        // State 0 without an account counts as a failure too.
        if (login.state == 0 && !login.account.empty()) {
            GM::setAccount(login.account);
            return self->fetchServers();
        }
        // The reason comes from outside, so it is escaped before the dialog can read it as markup.
        // The code stands in for a missing message.
        const std::string reason = escapeMarkup(login.errorMsg.empty() ? login.errorCode : login.errorMsg);
        SysDialogNewBox::show({.msg = fill(text(11), reason),
            .callback =
                [self] {
                    if (self) self->signInWithSDK();
                },
            .hideClose = true});  // nothing else is left on the screen
    });
}

void StartScene::callSDKLoginOut() {
    SDKInterface::callLoginOut();
    signInWithSDK();
}

// --- The servers

void StartScene::fetchServers() {
    if (SystemUtils::getRealNetStatus() == Device::Offline) return retryFetching(text(7));
    setInfo(text(5));
    Web::start(*this, {.url = "http://" + autoconfig::GATEWAY_HOST + "/servers", .limit = kLongestList}, [this](const WebAnswer& answer) {
        // The body is read only if the answer is ok; a failure of either gives the same message.
        if (!answer.ok() || !ServerInfo::read(answer.body)) return retryFetching(text(6));
        if (ServerInfo::all_srvs.empty()) return retryFetching("暂时没有开放的服务器，请稍后再试！");
        showStart();
    });
}

void StartScene::retryFetching(const std::string& reason) {
    setInfo("");
    SysDialogNewBox::show({.msg = reason,
        .callback =
            [self = Weak<StartScene>(this)] {
                if (self) self->fetchServers();
            },
        .hideClose = true});
}

// --- The windows

void StartScene::show(const char* module, const Args& args) {
    // Only a role's window is removed here. The start window stays, since it hears the login.
    if (isRoleUI()) window_->removeUI(false);
    auto window = UIer::create(module, args);
    // Set before the check: if the module makes no window, window_ is empty and isRoleUI() says
    // false.
    window_ = window.get();
    if (!window) return;
    UIer* shown = add(std::move(window), 10);
    if (!shown->binding()) shown->bind({});
}

void StartScene::showStart() {
    LoginController::getInstance().hangUp();
    setInfo("");
    if (start_) start_->removeUI(false);
    // The flag is static and outlives the scene: the first start window gets true, later ones
    // false.
    show("login.StartGame", Args(!std::exchange(GoRoleManager, true)));
    // show() has just put the new window in window_; from here isRoleUI() is false for it.
    start_ = window_;
}

void StartScene::showRoleUI() {
    if (start_) start_->setVisible(false);
    show(LoginController::getInstance().getRoleList().empty() ? "rolemanager.CreateRole" : "rolemanager.ChooseRole");
}

void StartScene::showCreateRole() { show("rolemanager.CreateRole"); }

bool StartScene::isRoleUI() const { return window_ && window_.get() != start_.get(); }

void StartScene::closeRoleUI() {
    if (isRoleUI()) window_->removeUI(false);
    window_ = start_;
}

SCENE(StartScene)
