// Plays the shows of skills on the figures of the scene. What a skill shows is a script; a script is a class of its own:
//
//     class NormalScript final : public SkillScript {
//         using SkillScript::SkillScript;
//         void start() override { ... call end() when it is over ... }
//     };
//     SKILL_SCRIPT(NormalScript)
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/scene/SceneVo.h"
#include "core/system/Session.h"

class BaseObject;

struct SkillPlay {
    std::string scriptName;
    Weak<BaseObject> attacker;
    std::vector<Weak<BaseObject>> targets = {};
    int skillBid = 0;
    std::vector<KeyVal> user_change = {};                    // what happens to the attacker: see Change
    std::optional<Cell> fixedPoint = {};                     // announced for the cast
    int delayPlayType = 0;                                   // 0 all of it, 1 an own cast as it is sent, 2 the result of such a cast

    enum Change { LoseHp = 1, MoveTo = 11 };                 // MoveTo: the cell as x * 10000 + y
    std::optional<Cell> destination() const;
};

class SkillScript : public Listening<Owner> {
public:
    explicit SkillScript(SkillPlay play) : play_(std::move(play)) {}
    virtual void start() = 0;
    void end() { endLife(); }                                // no timer or event reaches it any more

protected:
    SkillPlay play_;
};

class SkillHandler final : public Ctrl<SkillHandler> {
public:
    void executeScript(SkillPlay play);                      // an unknown script plays nothing, with one line in the log
    void clearSkillTimer();                                  // ends whatever plays

    // Leaves `count` fading pictures of the figure behind it, one every `createDelay` seconds.
    struct Shadows { int count = 6; double fadeOutTime = 0.4; int originOpacity = 200; double createDelay = 0.1; };
    void shadowEffect(BaseObject& followTarget, const Shadows& shadows);

    using Maker = std::function<std::unique_ptr<SkillScript>(SkillPlay)>;
    static bool define(std::string_view name, Maker maker);

private:
    std::vector<std::unique_ptr<SkillScript>> playing_;
    Timer sweep_;
};

#define SKILL_SCRIPT(Name) [[maybe_unused]] static const bool script##Name = SkillHandler::define(#Name, [](SkillPlay play) { return std::make_unique<Name>(std::move(play)); });
