/*
 * Fills the screen with a picture, a tip and a progress bar, and goes away when the scene is
 * ready. The bar can be driven in two ways: by start, whose timer calls update, or from outside
 * through setPercent. Only update moves curPercent_, and only update calls dispose here, which
 * removes the window and then sends EVENT_LOADING_UI_END.
 */
#include "gui/login/LoadingUI.h"

#include "controls/CustomLoadingBar.h"
#include "core/config/RuleConfig.h"
#include "core/patch/Backdoor.h"
#include "core/patch/ServerInfo.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "engine/base/Clock.h"
#include "engine/node/Stage.h"

namespace {

constexpr int kTipsRule = 216;
constexpr float kSpeed = 2;  // per cent a step

// The first match wins: the picture for a version check, the one for a server's first days, a
// running festival's, then one of the numbered pictures. StartGame sets openDays to INT_MAX for a
// newly chosen server, which keeps the second case out.
std::string choosePicture() {
    if (GM::isCheckingVersion() && Backdoor::hasLoading()) return Backdoor::loadingPath;
    const Value& opening = GetConfig("dailyOpen")["misc"];
    if (opening["open_days"] && ServerInfo::openDays <= opening["open_days"].toInt()) return opening["open_loading"].text();
    const int64_t now = GM::getCurServerTime();
    const auto& festivals = GetConfig("daily")["date"].at(0).items();
    // Searched from the end, so of two festivals that overlap the later row wins.
    const auto festival = std::find_if(festivals.rbegin(), festivals.rend(),
        [now](const Value& row) { return row["startTime"].toInt64() <= now && now <= row["endTime"].toInt64(); });
    if (festival != festivals.rend()) return (*festival)["pic"].text();
    return fmt::format("UIImages/custom/loading{}.jpg", Random::index(2));
}

std::string chooseTip() {
    const auto& tips = RuleConfig::getDescById(kTipsRule).items();
    return tips.empty() ? "" : tips[static_cast<size_t>(Random::index(static_cast<int>(tips.size())) - 1)]["desc"].text();
}

}  // namespace

LoadingUI::LoadingUI() : UIer("BaseSystem.LayerLoading") {
    getControl<Image>("ImageGround").setPicture(choosePicture(), true);
    auto* bar = getControl("Image_Bar").make<CustomLoadingBar>();
    // setPercent finds the bar by this name.
    bar->setName("LoadingBar");
    bar->bind({.left = 4, .right = 4, .top = 5, .bottom = 5});
    setTips(chooseTip());
    sizeChanged();
}

// It covers the screen, also when it stands in a small node somewhere on it.
void LoadingUI::entered() {
    if (size() == Stage::size()) return;
    setSize(Stage::size());
    setPosition(parent()->fromScreen(Stage::center()));
}

// The picture covers the screen, whatever its shape, and keeps its own: a wide screen leaves out some of the sky.
void LoadingUI::sizeChanged() {
    auto* ground = find<Image>("ImageGround");
    if (!ground || !ground->picture()) return;
    const Size own = ground->picture()->size;
    // The larger factor leaves no gap: a picture of 1000 x 750 on a screen of 1600 x 900 gives 1.6
    // and 1.2, so it becomes 1600 x 1200 and 300 of its height fall outside.
    const float scale = std::max(size().width / own.width, size().height / own.height);
    ground->setSize(own.width * scale, own.height * scale);
}

void LoadingUI::start() {
    // A second timer would fill the bar twice as fast.
    if (!updateTimer_) updateTimer_ = every(0, [this](double) { update(); });
}

void LoadingUI::update() {
    // Fifty steps lead from 0 to 100; after that the full bar stays until the scene exists and is
    // ready.
    if (curPercent_ < 100) return setPercent(curPercent_ += kSpeed);
    if (SceneReady::get() && SceneReady::get()->isReady()) dispose();
}

void LoadingUI::setPercent(float percent) { getControl<ProgressBar>("LoadingBar").setPercent(percent); }
void LoadingUI::setTips(std::string_view text) { getControl<Label>("TextTips").setText(text); }

void LoadingUI::dispose() {
    removeUI(false);
    EventManager::dispatch(EVENT_LOADING_UI_END);
}

WINDOW("LoadingUI", LoadingUI)
