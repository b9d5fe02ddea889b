/*
 * Keeps the one running guide and passes questions and news to its handlers. The guide lives as
 * long as its owner, so it also stops without a call of end; then canShowUILayer allows everything
 * and news is dropped.
 */
#include "core/pop/GuideManager.h"

#include "core/system/EventManager.h"
#include "engine/base/Logger.h"

namespace {

struct Running {
    Life owner;
    GuideManager::Guide guide;
} running;

// Called on a copy: the guide may end itself, or start the next one, while it answers.
template <class Result, class... Args> Result ask(std::function<Result(Args...)> handler, Result absent, Args... args) {
    return GuideManager::isGuideStart() && handler ? handler(args...) : absent;
}
void tell(std::function<void(std::string_view)> handler, std::string_view what) {
    if (!GuideManager::isGuideStart()) return;
    if (GuideManager::OpenPrint) Logger::debug("引导：", what);
    if (handler) handler(what);
}

}  // namespace

// Replaces a running guide silently: neither its `ended` nor the event is triggered.
void GuideManager::start(const Owner& owner, Guide guide) { running = {owner.life(), std::move(guide)}; }

void GuideManager::end() {
    if (!isGuideStart()) return;
    // Emptied before `ended` is called, so a guide started from there is not wiped out afterwards.
    const Running ended = std::exchange(running, {});
    if (ended.guide.ended) ended.guide.ended();
    EventManager::dispatch(EVENT_GUIDE_END);
}

bool GuideManager::isGuideStart() { return !running.owner.over(); }
bool GuideManager::canShowUILayer(int uiId) { return ask(running.guide.canShow, true, uiId); }
void GuideManager::doAction(std::string_view module) { tell(running.guide.windowOpened, module); }
void GuideManager::nextGuide(std::string_view control) { tell(running.guide.pressed, control); }
