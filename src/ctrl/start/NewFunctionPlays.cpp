// Openings during play, one at a time: each is shown, flies to its button and unlocks it. However its show ends, the button opens
// and the next one follows.
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/GuideManager.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/scene/Services.h"
#include "core/system/SoundController.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"

using namespace GameConfig;

namespace {

constexpr int kUnlockWindow = 325, kShowWindow = 455;
constexpr double kFlies = 1, kPause = 1;
constexpr Vec2 kFrom{0, 72.64f};  // where the unlock window has the icon, from the middle of the screen
// The values of a row's screenEffect. play ends any other value at once too, but endNewFunction
// gives it the unlock sound and the pause.
enum Effect { AtOnce = 0, InWindow = 1, AsChapter = 2, Presented = 3 };

// The button of the main screen, whether it is in the icon menu or not.
Node* buttonOf(const std::string& name) {
    const auto* icons = IconMenu::get();
    if (icons && icons->isConfigIcon(name)) return icons->getIconByName(name);
    return GetMainUI() ? GetMainUI()->screen().find(name) : nullptr;
}

std::optional<Vec2> placeOf(const std::string& name) {
    if (auto* icons = IconMenu::get(); icons && icons->isConfigIcon(name)) {
        icons->updateUIMode(MainUIMode::Skill, false);
        return icons->getNewIconWPosition(name);
    }
    const Node* button = buttonOf(name);
    // The middle of the button in screen coordinates: a size of 80 by 60 asks for the point 40,
    // 30.
    return button ? std::optional(button->toScreen({button->size().width / 2, button->size().height / 2})) : std::nullopt;
}

}  // namespace

bool NewFunctionManager::checkFunctionOpenNow(const Feature& row) {
    if (!isFunctionOpen(&row, true)) {
        if (row.isOnMainScreen()) setMainIcon(row);  // it may have closed again
        return false;
    }
    EventManager::dispatch(EVENT_NEWFUNCTION_UNLOCK, FeatureUnlock{row.openId});
    // Compared by id, so a row that is checked twice before its turn plays once. The event above
    // still goes out each time, and the result true means open, not that the play is over.
    if (std::ranges::find(functionList, row.id, &Feature::id) == functionList.end()) functionList.push_back(row);
    playNext();
    return true;
}

bool NewFunctionManager::checkOpenCondition() const {
    const auto* dungeon = DungeonService::get();
    return !(dungeon && dungeon->isInDungeon()) && !UIManager::isMainUI() && !GuideManager::isGuideStart() &&
        !ChapterController::getInstance().playChapterSkilling;
}

void NewFunctionManager::checkNewFunction() {
    // isShown_ with an empty window_ means that the window of the current opening is gone. That
    // opening is still the first in functionList, because a played one leaves the queue only in
    // endNewFunction.
    if (isShown_ && !window_) isShown_ = false, playOpenFuncEffect(functionList.front());  // its window was the one that has closed
    else playNext();
}

void NewFunctionManager::playNext() {
    // canPlayNow_ is taken before play, since an AtOnce row ends within that call and gives it
    // back, and the loop goes on. A row with a show leaves it false, which stops the loop until
    // the pause in endNewFunction is over. The row is copied because its end erases it from the
    // queue.
    while (canPlayNow_ && !functionList.empty() && checkOpenCondition()) {
        const Feature row = functionList.front();
        canPlayNow_ = false;
        if (isFunctionOpen(&row, true)) play(row);
        else functionList.pop_front(), canPlayNow_ = true;  // closed again in the meantime
    }
}

bool NewFunctionManager::isShowing() const {
    // An empty queue while canPlayNow_ is false is the pause after the last show, and counts as
    // showing.
    return !canPlayNow_ && (functionList.empty() || functionList.front().screenEffect != AsChapter);
}

void NewFunctionManager::play(const Feature& row) {
    // Cleared first, so that a case that loads nothing is not taken for one with a window.
    window_ = nullptr;
    switch (row.screenEffect) {
        case InWindow:
            window_ = UIManager::loadUILayer(kUnlockWindow, row);
            if (!window_) break;
            window_->setZ(UILevel::TIPS + 1);
            if (Node* dim = window_->child("alertBackground"); dim && !row.hasBlock) dim->removeFromParent();
            break;
        case AsChapter:
            // The chapter may call back when this object is gone, hence the weak pointer and the
            // copied row.
            return ChapterController::getInstance().addShow({row.chapterType, row.sessionIndex, [self = Weak(this), row] {
                                                                 if (self) self->endNewFunction(row);
                                                             }});
        case Presented:
            if (const int position = isExitInShowList(FeatureOpened, row.openId)) window_ = UIManager::loadUILayer(kShowWindow, position);
            break;
        default: return endNewFunction(row);
    }
    isShown_ = static_cast<bool>(window_);
    // Where no window came, nothing would close later and move the queue on, so the icon flies
    // right away.
    if (!isShown_) playOpenFuncEffect(row);
}

// Taken by value: checkNewFunction passes the front of functionList, and endNewFunction erases
// that entry while it still reads the row.
void NewFunctionManager::playOpenFuncEffect(Feature row) {
    const auto place = row.ex.empty() || row.icon.empty() ? std::nullopt : placeOf(row.ex.front().control);
    // With nothing to fly, the opening must still end, or the button stays locked and the queue
    // stands still.
    if (!place) return endNewFunction(row);
    auto icon = std::make_unique<Image>();
    icon->setPicture("UIImages/" + row.icon, true);
    icon->setPosition(GetMainUI()->fromScreen(Stage::center() + kFrom));
    icon->run(Act::sequence(Act::ease(Act::moveTo(kFlies, GetMainUI()->fromScreen(*place)), Ease::In, 2.5f), Act::remove()));
    GetMainUI()->addNode(std::move(icon), UILevel::UI_POP);
    SoundController::getInstance().playEffect("guide_unlock");
    // The timer ends the opening, not the icon's action; both last kFlies, so the button unlocks
    // as the icon arrives.
    after(kFlies, [this, row] { endNewFunction(row); });
}

void NewFunctionManager::endNewFunction(const Feature& row) {
    const bool isAtOnce = row.screenEffect == AtOnce;
    if (row.isOnMainScreen()) setMainIcon(row, !isAtOnce);
    std::erase_if(functionList, [&row](const Feature& opening) { return opening.id == row.id; });
    // Asked before the pause: if a guide starts here, playNext finds it and waits, and
    // EVENT_GUIDE_END takes the queue up again.
    if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GuideTriggerType::NewFunction, row.openId);
    showButtonEffect(row);
    // An AtOnce row runs inside the loop of playNext, which goes on by itself once the flag is
    // back.
    if (isAtOnce) canPlayNow_ = true;
    else after(kPause, [this] { canPlayNow_ = true, ChapterController::getInstance().openChapterShow(), playNext(); });
}

void NewFunctionManager::showButtonEffect(const Feature& row) {
    constexpr int kSparkle = 9170;
    constexpr const char* kName = "openEffect";
    Node* button = row.btnEffect && !row.ex.empty() ? buttonOf(row.ex.front().control) : nullptr;
    if (!button) return;
    // Removed before the switch is asked, so that an old effect goes even when effects are off,
    // and two never lie on one button.
    if (Node* former = button->child(kName)) former->removeFromParent();
    if (!AllEffectSwitch) return;
    auto* effect = button->make<FrameAnimator>(kSparkle);
    effect->setName(kName);
    effect->bind({});
    effect->play({.loop = 1});
    effect->setVisible(isFunctionOpen(&row));
}

void NewFunctionManager::showFeatureOfItem(int bid) {
    if (const int position = isExitInShowList(ItemCame, bid)) showFeatureShow(position);
}

void NewFunctionManager::showFeatureShow(int position) { UIManager::loadUILayer(kShowWindow, position); }
