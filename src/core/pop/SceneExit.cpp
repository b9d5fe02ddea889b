#include "core/pop/SceneExit.h"

namespace {

std::map<int, std::pair<Life, std::function<void()>>> exits;

}  // namespace

void SceneExit::define(const Owner& feature, int mode, std::function<void()> leave) { exits[mode] = {feature.life(), std::move(leave)}; }

void SceneExit::leave(int mode) {
    if (const auto exit = exits.find(mode); exit != exits.end() && !exit->second.first.over()) exit->second.second();
}
