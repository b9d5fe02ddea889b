// What the player sees when the role rises a level, is paid time for, or is close to death.
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Role.h"
#include "core/pop/MainUI.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "core/system/SoundController.h"
#include "ctrl/role/RoleController.h"
#include "engine/node/Action.h"

namespace {

// Plays the level and paid-time effects on the own figure and blinks the warning at the screen's
// edges. A level rise runs as a chain: the upper animation adds the number when it starts and
// tells the main UI when it ends. Effects and the warning image are handed over to the figure or
// the main UI. Only a weak pointer to the image stays here, beside a flag that says whether the
// warning is on.
constexpr int kLevelEffect = 8199, kLevelGround = 8200;
constexpr int kWarningBlinks = 6;
constexpr double kWarningTime = 3;

std::unique_ptr<FrameAnimator> effect(int id, Vec2 at, const FramePlay& play) {
    auto made = FrameAnimator::create(id);
    made->setPosition(at);
    made->play(play);
    return made;
}

// The new level drops onto the figure and rises away.
std::unique_ptr<Label> levelNumber(int lev) {
    auto number = std::make_unique<Label>(std::to_string(lev));
    TextStyle style = number->style();
    style.font = "font/VIPNew.fnt";
    number->setStyle(style);
    number->setPosition(50, 350);
    number->setScale(2);
    // Longer numbers are shown smaller: level 7 ends at 1.5, level 42 at 1.2, level 100 and above
    // at 1.
    const float scale = lev < 10 ? 1.5f : lev < 100 ? 1.2f : 1;
    // The steps take .2, .6, .1 and .5 seconds, so the number removes itself after 1.4 seconds.
    number->run(Act::sequence(Act::together(Act::moveTo(.2, {50, 235}), Act::scaleTo(.2, scale)), Act::delay(.6), Act::moveBy(.1, {0, -3}),
        Act::together(Act::moveBy(.5, {0, 20}), Act::fadeOut(.5)), Act::remove()));
    return number;
}

}  // namespace

void RoleController::upLvEffect() {
    if (!GameConfig::RoleLvUpEffectSwitch || !role) return;
    const auto tellMainUI = [](bool shown) {
        EventManager::dispatch(EVENT_MAINUI_EFFECT_MANAGE, {GameConfig::MainUiEffectOrder::RoleLevelUp, shown});
    };
    tellMainUI(true);
    role->add(effect(kLevelGround, {50, -10}, {.loop = 0, .removeSelf = true}), -2);
    // The level is copied now, so a further rise before the animation starts does not change this
    // number.
    const auto showNumber = [figure = role, lev = roleBaseVo.lev] {
        if (figure) figure->add(levelNumber(lev), 1000);
    };
    role->add(effect(kLevelEffect, {50, 100},
                  {.loop = 0, .removeSelf = true, .onComplete = [tellMainUI] { tellMainUI(false); }, .onStart = showNumber}),
        -1);
    SoundController::getInstance().playEffect("role_uplevel");
    TimerTool::addDelay(*role, .3, [] {
        if (GameMap* map = GetMap()) map->mapQuake(5);
    });
}

void RoleController::vipTimeEffect() {
    const int id = GetConfig("vip")["misc"]["addTimeEffect"].toInt();
    if (role && id) role->addToFontLayer(effect(id, {40, 20}, {.loop = 0, .removeSelf = true}));
}

void RoleController::showAttackWarning(bool repeatForever) {
    MainUI* screen = GetMainUI();
    // While a warning is on, further calls change nothing, not even from a short one to an endless
    // one.
    if (isShowAttackWarning_ || !screen) return;
    isShowAttackWarning_ = true;
    // The hidden image is used again. A new one is made only when the weak pointer is empty.
    if (!attackWarning_) {
        auto warning = std::make_unique<Image>("UIImages/fight_warning.png");
        warning->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
        attackWarning_ = warning.get();
        screen->addNode(std::move(warning), GameConfig::UILevel::MESSAGE);
    }
    attackWarning_->setVisible(true);
    attackWarning_->stopActions();
    auto blink = Act::blink(kWarningTime, kWarningBlinks);
    // The short form blinks 6 times in 3 seconds and then clears the flag through
    // stopAttackWarning; the endless form needs that call from elsewhere.
    if (repeatForever) attackWarning_->run(Act::forever(std::move(blink)));
    else attackWarning_->run(Act::sequence(std::move(blink), Act::call([this] { stopAttackWarning(); })));
}

void RoleController::stopAttackWarning() {
    // Cleared even when the image is gone, or no later warning could show.
    isShowAttackWarning_ = false;
    if (!attackWarning_) return;
    attackWarning_->stopActions();
    attackWarning_->setVisible(false);
}
