// Plays the shows of skills on the figures of the scene: the caster's stroke, its effects, a dash, and what it does to its
// targets. Where the effects show is the matter of the skill's script. The ten scripts stand in SkillScripts.cpp.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/config/SkillConfig.h"
#include "core/scene/SceneVo.h"
#include "core/system/Session.h"

class BaseObject;

// Codes of the changes that the server tells of a fighter.
namespace SkillChange {
inline constexpr int LoseHp = 1, GainHp = 3, Evade = 5, Critical = 6, LoseMp = 7, Immune = 9, Lucky = 12, Block = 13, Arcana = 15;
inline constexpr int MoveTo = 11;  // the cell as x * 10000 + y
}

struct SkillPlay {
    Weak<BaseObject> attacker;
    std::vector<Weak<BaseObject>> targets = {};
    struct Result {
        int64_t hp;
        std::vector<KeyVal> changes;
    };
    std::vector<Result> targetInfos = {};  // what the server tells of each target
    int skillBid = 0;  // an unknown one shows nothing; its results count all the same
    std::string scriptName = {};  // "": the skill's own
    std::vector<KeyVal> user_change = {};  // what happens to the attacker
    std::optional<Cell> fixedPoint = {};  // announced for the cast
    enum Kind { Whole = 0, AsSent = 1, Answer = 2 };  // AsSent: an own cast before its result; Answer: that result
    int delayPlayType = Whole;
    int userType = 0;  // the server's: 3 is a pet
    bool showsEffects = true;  // on the map; the stroke has its own
    std::optional<Cell> destination() const;  // of the attacker; nothing beyond the map
};

class SkillHandler final : public Ctrl<SkillHandler> {
public:
    void executeScript(SkillPlay play);
    void clearSkillTimer();  // ends whatever plays
    void setHideSkillEffect(bool hides) { hides_ = hides; }  // strokes, dashes and numbers still show
    static bool getHpChangeType(const std::vector<KeyVal>& changes);  // HP was gained

    // Leaves `count` fading pictures of the figure behind it, one every `createDelay` seconds.
    struct Shadows {
        int count = 6;
        double fadeOutTime = 0.4;
        int originOpacity = 200;
        double createDelay = 0.1;
    };
    void shadowEffect(BaseObject& followTarget, const Shadows& shadows);

    // Shows one effect of a skill, the `number`th, when it is due.
    using Script = void (*)(const SkillPlay& play, const SkillRow& skill, size_t number);
    static bool define(std::string_view name, Script script);

private:
    using Shared = std::shared_ptr<const SkillPlay>;
    void stroke(const Shared& play, const SkillRow& skill);
    void dash(BaseObject& figure, Cell cell, int action);
    void showEffects(const Shared& play, const SkillRow& skill, Script script);
    void showHits(const Shared& play, const SkillRow* skill);
    void later(double delay, std::function<void()> cue);
    void step(double elapsed);

    struct Cue {
        double at;
        uint64_t number;
        std::function<void()> call;
    };
    static bool isLater(const Cue& a, const Cue& b) { return a.at != b.at ? a.at > b.at : a.number > b.number; }
    std::vector<Cue> cues_;  // a heap, the next one first
    struct Dash {
        Weak<BaseObject> figure;
        Vec2 from, to;
        double seconds, time;
    };
    std::vector<Dash> dashes_;
    double now_ = 0;
    uint64_t lastCue_ = 0;
    bool hides_ = false;
    Timer steps_;
};

#define SKILL_SCRIPT(Name)                                                                \
    static void Name(const SkillPlay& play, const SkillRow& skill, size_t number);        \
    [[maybe_unused]] static const bool script##Name = SkillHandler::define(#Name, &Name); \
    static void Name([[maybe_unused]] const SkillPlay& play, const SkillRow& skill, size_t number)
