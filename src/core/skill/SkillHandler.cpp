#include "core/skill/SkillHandler.h"

#include <map>

#include "core/Controller.h"
#include "core/figure/BaseObject.h"
#include "core/scene/map/GameMap.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"

namespace {

std::map<std::string, SkillHandler::Maker, std::less<>>& scripts() {
    static std::map<std::string, SkillHandler::Maker, std::less<>> all;
    return all;
}

void leaveShadow(const BaseObject& figure, const SkillHandler::Shadows& shadows) {
    const Figure* body = figure.getFigure();
    GameMap* map = GetMap();
    if (!body || !map || !body->isShown()) return;
    auto shadow = body->afterimage();
    shadow->setPosition(figure.position() + body->position() - Vec2{figure.size().width * figure.anchor().x, 0});
    shadow->setOpacity(shadows.originOpacity);
    shadow->run(Act::sequence(Act::fadeOut(shadows.fadeOutTime), Act::remove()));
    map->addElement(std::move(shadow), figure.z() - 1);
}

}  // namespace

std::optional<Cell> SkillPlay::destination() const {
    for (const KeyVal& change : user_change)
        if (change.key == MoveTo) return Cell{static_cast<int>(change.val / 10000), static_cast<int>(change.val % 10000)};
    return {};
}

bool SkillHandler::define(std::string_view name, Maker maker) {
    scripts()[std::string(name)] = std::move(maker);
    return true;
}

void SkillHandler::executeScript(SkillPlay play) {
    const auto found = scripts().find(play.scriptName);
    if (found == scripts().end()) return Logger::error("找不到技能脚本:", play.scriptName);
    SkillScript& script = *playing_.emplace_back(found->second(std::move(play)));
    script.start();
    // A script may end, or start others, while it runs: its memory goes later.
    if (!sweep_) sweep_ = every(1, [this](double) {
        std::erase_if(playing_, [](const auto& s) { return !s->isAlive(); });
        if (playing_.empty()) TimerTool::remove(sweep_);
    });
}

void SkillHandler::clearSkillTimer() {
    for (const auto& script : playing_) script->end();
}

void SkillHandler::shadowEffect(BaseObject& followTarget, const Shadows& shadows) {
    TimerTool::addCountdown(followTarget, shadows.createDelay, shadows.count, [figure = &followTarget, shadows](double, bool) { leaveShadow(*figure, shadows); });
}

CONTROLLER(SkillHandler)
