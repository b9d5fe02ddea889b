/*
 * Sets the program up, tells who plays on what device, and carries out leaving, restarting and the
 * download of the split pack. A restart travels as a system event: restartGame closes the network
 * and raises it, and the handler that init registered calls App::restart, so init must have run
 * before. The platform tests build on each other: what is neither iOS nor Android counts as
 * Windows, and therefore as a test build.
 */
#include "core/system/GlobalManager.h"

#include "core/config/Hooks.h"
#include "core/network/Neter.h"
#include "core/patch/Backdoor.h"
#include "core/patch/PatchUpdate.h"
#include "core/patch/ServerInfo.h"
#include "core/patch/Updator.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/App.h"
#include "core/system/EventManager.h"
#include "core/system/Language.h"
#include "core/system/ResCacheManager.h"
#include "core/system/SDKInterface.h"
#include "core/system/SoundController.h"
#include "core/system/SystemUtils.h"
#include "core/system/TimerTool.h"
#include "core/system/autoconfig.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/node/Stage.h"

namespace {

constexpr const char* kRestart = "CORE.GOBACKTOROLEMANAGER";
constexpr const char* kBackKey = "CORE.BACK_PRESSED";
constexpr double kMegabyte = 1 << 20;

// Owns the handlers that must last as long as the program, whatever windows and sessions come and
// go.
Owner program;
// Weak, so it empties itself when the dialog is gone, and callExit can then show a new one.
Weak<SysDialogNewBox> exitDialog;

Device::Platform platform() { return Device::current().platform(); }

}  // namespace

void GM::init() {
    PatchUpdate::restorePaths();
    Updator::usePacks();
    autoconfig::load();
    Backdoor::loadConfig();
    // Until this is set again, getCurServerTime gives the device's own time.
    TimeDifference = 0;
    Button::setClickSound([] { SoundController::getInstance().playClickSound(); });
    Hooks::isPayHidden.provide(program, [] { return isCheckingVersion() && Backdoor::getHidePaySystem(); });
    static bool started = false;
    // exchange returns the old value, so the handler is registered by the first init alone.
    // Registered again, it would restart the app several times for one event.
    if (!std::exchange(started, true)) EventManager::registerSystem(program, kRestart, [](const SystemEvent&) { App::restart(); });
    if (autoconfig::PLATSDK) {
        Logger::debug("开启 Plat SDK");
        SDKInterface::init();
    }
}

// --- Who plays, on what

std::string GM::getAccount() {
    // On Windows a configured account goes before the saved one, so setAccount does not change the
    // answer there.
    return isWin() && !autoconfig::GAME_ACCOUNT.empty() ? autoconfig::GAME_ACCOUNT : UserDefault::get("Account");
}
void GM::setAccount(std::string_view account) { UserDefault::set("Account", account); }

bool GM::isIOS() { return platform() == Device::Platform::IPhone || platform() == Device::Platform::IPad; }
bool GM::isAndroid() { return platform() == Device::Platform::Android; }
bool GM::isWin() { return !isIOS() && !isAndroid(); }
bool GM::isIPhoneX() {
    static const bool is = SystemUtils::getDeviceModelName() == "iPhone X";
    return is;
}
bool GM::isTest() { return isWin() || autoconfig::COREPLAT == "zor_test"; }
bool GM::isCheckingVersion() { return isIOS() && autoconfig::PLATSDK && SDKInterface::is_vertify == "0"; }

std::string GM::getAppVersion() {
    const std::string version = SystemUtils::getAppVersion();
    return version.empty() ? "0" : version;
}

// The last four digits are the minor part: 1023456 becomes "102.3456", 20005 becomes "2.5" and 123
// becomes "0.123". Kind 1 pads to six digits instead, 000123. From ten million on the result is
// empty.
std::string GM::formatVersion(int number, int kind) {
    if (kind == 1) return fill("%06d", number);
    if (number <= 0) return "0.0";
    if (number < 10'000) return fill("0.%d", number);
    return number < 10'000'000 ? fill("%d.%d", number / 10'000, number % 10'000) : "";
}

double GM::getFPS() { return App::frameRate(); }

std::string GM::getCurrentTime() {
    const std::tm time = Clock::local(Clock::time());
    return fill("%02d:%02d", time.tm_hour, time.tm_min);
}

int64_t GM::getCurServerTime() { return Clock::time() + TimeDifference; }

std::string GM::getSrvName(std::string_view serverId) {
    const ServerInfo::Server* server = ServerInfo::find(serverId);
    return server ? server->srv_name : "";
}

// Looks at the outer braces and does not parse: "{x}" passes, while an array or a text with a
// space in front does not.
bool GM::isJsonString(std::string_view text) { return text.size() > 1 && text.front() == '{' && text.back() == '}'; }

// --- Leaving and starting again

void GM::callExit() {
    // Here the request goes to the SDK's package, and the dialog below is not shown, whatever the
    // call returns.
    if (isAndroid() && autoconfig::PLATSDK) {
        std::string result;
        const bool ok = Device::current().call(SDKInterface::packagename, "CallExit", {}, result);
        return Logger::debug("退出请求：", ok, result);
    }
    if (!exitDialog) exitDialog = SysDialogNewBox::show({.msg = "确定退出游戏", .type = SysDialogNewBox::YesNo, .callback = App::quit});
}

// The handler lasts as long as the node. If several live nodes have one, the check in callExit
// still keeps it to one dialog.
void GM::enableBackPress(Node& node) {
    if (!isAndroid()) return;
    Logger::debug("监听返回键");
    EventManager::registerSystem(node, kBackKey, [](const SystemEvent&) { callExit(); });
}

void GM::receiveMemoryWarning() { ResCacheManager::removeAllUnused(); }

void GM::removeAllAndRestartGame() {
    TimerTool::removeAll();
    restartGame();
}

// The controllers, the figures and all that they wait for end with the session.
void GM::restartGame() {
    // Closed first, because the event's handlers run at once and the restart begins before
    // dispatchSystem returns.
    Neter::close();
    EventManager::dispatchSystem(kRestart);
}

void GM::removeCachedResources() {
    SysDialogNewBox::show({.msg = Language::get("update", 28),
        .type = SysDialogNewBox::YesNo,
        .title = Language::get("update", 29),
        .callback =
            [] {
                // Runs when the player agrees. The files go first, then the record of the
                // download, and the resources are reloaded before the restart, so that they no
                // longer come from what was deleted.
                Files::remove(Files::writablePath() + "patchs/");
                Files::remove(Files::writablePath() + "downloaded/");
                if (!isWin()) Files::remove(Files::writablePath() + "Res/");
                resetSplitDownloadedState();
                ResCacheManager::reload();
                restartGame();
            },
        .hideClose = true});
}

void GM::resetSplitDownloadedState() { Updator::reset(); }

void GM::downloadSplitPack(Node* host, std::function<void()> callback) {
    if (!host || !host->isAlive() || !callback) return;
    // Where there is nothing to fetch, the callback runs before this returns; callers must be
    // ready for that.
    if (isCheckingVersion() || Updator::isConfigChecked() || !Updator::isSplitVersion() || Updator::isDownloaded()) return callback();
    Updator::checkDownloadConfig([&](int64_t bytes) {
        if (bytes <= 0) return callback();
        auto loading = UIer::create("LoadingUI");
        // Taken before the window is moved to the host. It stays empty if the window could not be
        // made, and progress is then ignored.
        Weak<Node> screen = loading.get();
        if (loading) host->add(std::move(loading), 100)->setPosition(host->fromScreen(Stage::center()));
        // These handlers belong to the host and end with it, so a download that outlives the
        // screen does not reach it.
        EventManager::on(*host, EVENT_UPDATOR_PROGRESS, [screen](const UpdatorProgress& progress) {
            if (!screen) return;
            const auto sofar = static_cast<double>(progress.curProgress), total = static_cast<double>(progress.totalProgress);
            if (auto* bar = screen->find<ProgressBar>("LoadingBar"))
                bar->setPercent(total > 0 ? static_cast<float>(sofar / total * 100) : 0);
            if (auto* tips = screen->find<Label>("TextTips"))
                tips->setText(fill(Language::get("splitdownload", 8), sofar / kMegabyte * .5, total / kMegabyte * .5));
        });
        EventManager::on(
            *host, EVENT_UPDATOR_COMPLETE, [callback] { callback(); }, true);
        EventManager::on(
            *host, EVENT_UPDATOR_STOP, [] { SysDialogNewBox::show({.msg = Language::get("update", 27)}); }, true);
        // Started last, so that its first progress, and even an immediate end, finds the handlers
        // in place.
        Updator::start();
    });
}
