/*
 * Fills the status strip by drawing each value once where it can be had at once and then renewing
 * it by timer or event. The same network changes that choose the signal picture also decide
 * whether the rest of a split build is fetched. Progress of that download is shown in a label that
 * hangs on the main UI and not on the strip, so the strip holds it only weakly.
 */
#include "gui/main/StatusStrip.h"

#include "core/config/GameConfig.h"
#include "core/patch/Updator.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "core/system/SystemUtils.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {

constexpr double kClock = 1, kBattery = 600;  // seconds
constexpr int kFetchLevel = 5;  // at which mobile data may be used
// Codes that show the picture for no signal. A code that is neither one of these nor wifi nor
// mobile leaves the last picture standing.
constexpr int kOffline[] = {Device::Offline, 60013, 60020};

int batteryLevel() {
    const double charge = SystemUtils::getBatteryLevel();
    // Gives 1 to 4, one step for each quarter passed: 0.6 gives 3, and exactly 0.25 still gives 1.
    return 1 + (charge > 0.25) + (charge > 0.5) + (charge > 0.75);
}

}  // namespace

StatusStrip::StatusStrip(UIer& screen) : screen_(screen) {
    every(0, [this](double) { screen_.setText("FPS", fmt::format("FPS:{:.0f}", GM::getFPS())); });
    const auto showTime = [this](double = 0) { screen_.setText("Time", GM::getCurrentTime()); };
    showTime();
    every(kClock, showTime);

    // Shows the last level known, which showBattery keeps in GameConfig, until a reading or an
    // event brings a new one.
    showBattery(GameConfig::CurrentBattery);
    if (GM::isIOS()) {
        showBattery(batteryLevel());
        every(kBattery, [this](double) { showBattery(batteryLevel()); });
    } else
        EventManager::registerSystem(*this, "BETTERY_CHANGED", [this](const SystemEvent& event) {
            // A level of 0, also the fallback for a field that cannot be read, is ignored.
            if (const int level = static_cast<int>(parseWhole(event.field(2), 0))) showBattery(level);
        });

    networkChanged(SystemUtils::getRealNetStatus());
    EventManager::registerSystem(*this, "CORE_NETWORK_REFRESH",
        [this](const SystemEvent& event) { networkChanged(static_cast<int>(parseWhole(event.field(1), 0))); });
    on(EVENT_HEART_BEAT_TIME, &StatusStrip::showPing);
    on(EVENT_UPDATOR_PROGRESS, &StatusStrip::showSplitUpdate);
    for (const auto& ended : {EVENT_UPDATOR_STOP, EVENT_UPDATOR_COMPLETE})
        on(ended, [this] {
            if (download_) download_->removeFromParent();
        });
}

void StatusStrip::showBattery(int level) {
    GameConfig::CurrentBattery = level;
    // The cells go out from the first on: level 4 shows all three, level 3 cells 2 and 3, level 2
    // cell 3 alone, and level 1 none.
    for (int cell = 1; cell <= 3; ++cell) screen_.getControl(fmt::format("battery{}", cell)).setVisible(level > 4 - cell);
}

void StatusStrip::networkChanged(int code) {
    const bool isWifi = code == Device::Wifi, isMobile = code == Device::Mobile;
    if ((isWifi || isMobile) && Updator::isSplitVersion() && !Updator::isConfigChecked())
        Updator::checkDownloadConfig([life = life(), isWifi](int64_t) {
            // The answer may come after the strip is gone, so the callback holds its life instead
            // of the strip itself.
            if (life.over()) return;
            if (!isWifi && Updator::isDownloading()) Updator::stop();
            const auto& role = RoleController::getInstance();
            // On wifi it starts unless a download already runs. On mobile data a running one has
            // just been stopped, and it starts again only if something is left and the role is
            // exactly at kFetchLevel.
            if (isWifi ? !Updator::isDownloading() : !Updator::isDownloaded() && role.roleInit && role.roleBaseVo.lev == kFetchLevel)
                Updator::start();
        });
    auto& signal = screen_.getControl<Image>("Signal");
    if (isWifi) signal.setPicture("UIImages/main_wifi_green.png");
    else if (isMobile) signal.setPicture("UIImages/mian_tubiao_xinhao.png");
    else if (std::ranges::find(kOffline, code) != std::end(kOffline)) signal.setPicture("UIImages/mian_tubiao_meixinhao.png");
}

void StatusStrip::showPing(const int& delay) {
    auto& ping = screen_.getControl<Label>("Text_MS");
    ping.setText(fmt::format("{}ms", delay <= 0 ? 20 : std::min(delay, 1000)));
    // The colour goes by the measured delay, not by the number shown: 200 is green, 201 yellow,
    // 501 red. A delay of 1500 reads as 1000ms.
    ping.setTextColor(delay > 500 ? GameConfig::RED : delay > 200 ? GameConfig::YEYYLOW : GameConfig::GREEN);
}

void StatusStrip::showSplitUpdate(const UpdatorProgress& progress) {
    // Made with the first progress that finds a main UI; until then progress goes unshown.
    if (!download_ && GetMainUI()) {
        download_ = GetMainUI()->add(std::make_unique<Label>("", 22, GameConfig::PURE_RED), GameConfig::UILevel::TIPS);
        download_->setName("SplitUpdate");
        download_->bind({.top = 19});
    }
    if (download_)
        download_->setText(
            fmt::format("分包资源下载：{}%", progress.totalProgress > 0 ? progress.curProgress * 100 / progress.totalProgress : 0));
}
