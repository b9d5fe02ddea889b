/*
 * Drives the game in fixed steps: run() polls events, adds the time that has passed to a debt,
 * pays it off in calls of step() and then draws. Each step takes in network results before timers
 * and the stage move, so these see the newest state. Scenes are made by name from a registry, and
 * quit and restart merely set flags that are read at fixed points.
 */
#include "core/system/App.h"

#include <chrono>
#include <map>
#include <thread>

#include <SDL.h>

#include "core/network/Neter.h"
#include "core/system/EventManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/PoolManager.h"
#include "core/system/Session.h"
#include "core/system/TimerTool.h"
#include "engine/base/Logger.h"
#include "engine/draw/Picture.h"
#include "engine/host/Sound.h"
#include "engine/host/Steps.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"
#include "engine/node/Stage.h"
#include "engine/ui/TextField.h"

namespace {

constexpr int kMostSteps = 6;  // after a pause the game does not race to catch up

// Built on first use, since SCENE registers from static initialisers of other files.
std::map<std::string, std::function<std::unique_ptr<Node>()>>& scenes() {
    static std::map<std::string, std::function<std::unique_ptr<Node>()>> all;
    return all;
}

std::string sceneName;
double frameTime = App::kStep;  // of the last frames, in seconds
bool quitting = false;
bool restarting = false;

}  // namespace

bool App::define(const std::string& name, std::function<std::unique_ptr<Node>()> maker) {
    scenes()[name] = std::move(maker);
    return true;
}

bool App::isDefined(const std::string& name) { return scenes().contains(name); }

void App::EnterScene(const std::string& name) {
    auto found = scenes().find(name);
    if (found == scenes().end()) return Logger::error("there is no scene named", name);
    // Set before the maker runs, so a scene under construction already reads its own name. An
    // unknown name leaves the present scene alone.
    sceneName = name;
    Stage::setScene(found->second());
}

const std::string& App::CURRENT_SCENE_NAME() { return sceneName; }

// Controllers may be at work further up the call: the session ends between two steps.
void App::restart() { restarting = true; }

void App::step(double elapsed) {
    Web::step();
    Neter::step();
    Pictures::step();
    Steps::run();
    TimerTool::step(elapsed * timeScale);
    Stage::step(elapsed * timeScale);
    if (restarting) {
        // The old scene goes first, while the session that its nodes may use is still there; the
        // start scene comes last, when the new one is ready.
        restarting = false;
        Stage::setScene(nullptr);
        PoolManager::removeAll();
        Sound::stopAll();
        Session::restart();
        GM::init();  // with the settings and the branding of a patch that has come meanwhile
        EnterScene("StartScene");
    }
    Stage::endFrame();
    UserDefault::flush();
}

void App::quit() { quitting = true; }
double App::frameRate() { return 1 / frameTime; }

void App::run() {
    using Seconds = std::chrono::duration<double>;
    const auto now = [] { return std::chrono::steady_clock::now(); };
    auto last = now();
    double due = 0;
    while (!quitting) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            if (event.type == SDL_QUIT) quitting = true;
            else if (event.type == SDL_APP_DIDENTERFOREGROUND) EventManager::dispatch(EVENT_CORE_FOREGROUND);
            else if (event.type == SDL_KEYUP && event.key.keysym.sym == SDLK_AC_BACK) EventManager::dispatchSystem("CORE.BACK_PRESSED");
            else if (!TextField::handle(event)) Stage::handle(event);
        }
        const auto time = now();
        // The debt is at most six steps, 0.1 s, so a pause of 3 s costs only that. What is less
        // than a step is carried over: 0.04 s gives two steps and leaves about 0.007 s.
        due = std::min(due + Seconds(time - last).count(), kMostSteps * kStep);
        last = time;
        for (; due >= kStep && !quitting; due -= kStep) step();
        const bool drawn = Stage::draw();
        const double took = Seconds(now() - time).count();
        // A running mean in which each frame weighs a twentieth. No frame counts as shorter than a
        // step, so frameRate() does not exceed 60.
        frameTime += (std::max(took, kStep) - frameTime) / 20;
        // Sleeps when nothing was drawn or the frame was over at once, since the loop would
        // otherwise spin.
        if (!drawn || took < 0.001) std::this_thread::sleep_for(Seconds(0.004));
    }
}
