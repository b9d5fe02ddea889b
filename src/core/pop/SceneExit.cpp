/*
 * Keeps one exit action per scene mode and runs it on leave, while goElsewhere puts a confirmation
 * before travel that starts on a hell map.
 */
#include "core/pop/SceneExit.h"

#include "core/config/BossConfig.h"
#include "core/pop/SysDialogNewBox.h"
#include "ctrl/world/SceneController.h"

namespace {

std::map<int, std::pair<Life, std::function<void()>>> exits;
// Weak: a closed dialog ends the asking by itself.
Weak<SysDialogNewBox> question;

}  // namespace

void SceneExit::define(const Owner& feature, int mode, std::function<void()> leave) { exits[mode] = {feature.life(), std::move(leave)}; }

void SceneExit::leave(int mode) {
    // A mode without an exit, or whose feature has ended, does nothing.
    if (const auto exit = exits.find(mode); exit != exits.end() && !exit->second.first.over()) exit->second.second();
}

void SceneExit::goElsewhere(std::function<void()> go) {
    constexpr int kLeavesHell = 31604;  // a notice
    if (BossConfig::isHellMap(SceneController::getInstance().sceneBid))
        question = SysDialogNewBox::show({.msgId = kLeavesHell, .callback = std::move(go)});
    else go();
}

bool SceneExit::isAsking() { return static_cast<bool>(question); }
