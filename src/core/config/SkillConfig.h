// The skills of players, pets, divine weapons and monsters, and what the careers do with them. Unknown ids give nothing.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "core/config/Effects.h"
#include "engine/base/Geometry.h"

// One effect of a skill's show.
struct SkillEffect {
    explicit SkillEffect(const Value& row);
    int res = 0;  // a frame set
    double delay = 0;  // seconds
    float scale = 1;
    int layer = 0;  // 1: flat on the ground
    std::array<Vec2, 8> dirPoint{};  // from the caster, by the direction it faces; of those that are drawn
};

struct SkillRow {
    SkillRow() = default;
    explicit SkillRow(const Value& row);
    enum Kind { Active = 1, Support, Passive, AlwaysPassive, Once, Combo };
    int bid = 0, type = Active, lev = 1, resId = 0;  // resId: its icon
    int group = 0;  // the bid that all stages and levels of one skill share
    std::string name, desc, descNormal;  // rich texts

    int cd = 0, costMp = 0;  // cd: milliseconds
    int distance = 0;  // cells that it reaches; 0: any
    enum Needs { NoEnemy = 0, Enemy = 1, Master = 2 };  // Master: of the pet that casts it
    int effectTarget = Enemy;
    enum Aim { Direction = 0, Figure = 1, Ground = 2 };
    int selectTarget = Figure;
    enum Action { Stays = 0, DashesTo = 1, DashesPast = 2 };
    int userAction = Stays;
    std::vector<int> supportSprint;  // skills that carry the caster near a far target
    // Cells; reach 0: any.
    struct SprintDis {
        int least, reach;
    };
    std::optional<SprintDis> supportSprintDis;  // nothing: it has no sprint
    bool noGcd = false;  // the public cool-down does not concern it
    int comboGroup = 0;
    bool defaultAttack = false;  // a stroke of the common attack
    int nextUseBid = 0;  // the next stroke
    int delayPlay = 0;  // 1: an own cast plays when its result comes; others: as it is sent, and again
    int targets = 1;  // how many it hits
    int force = 100;  // per cent of the attack that it does as damage, in all of its hits together
    int buff = 0, buffChance = 100;  // that it leaves on them; per cent
    Effects boons;  // of who has it, in fights
    Value attr;  // of who has it: attributes by their codes

    struct Stroke {  // what the caster does and shows
        int attackType, res;  // a GameConfig::ActionType; a frame set
        int location;  // 1 head, 2 middle, 3 feet
        float scale;
        std::string soundId;
    };
    std::vector<Stroke> attackEffects;
    std::vector<SkillEffect> hitEffects;  // on each target; their delays are those of the hits
    std::string script = "NormalScript";  // which shows `effects`: see core/skill/SkillHandler.h
    std::vector<SkillEffect> effects;

    enum { NoWarning = 0, MarksGround = 1, Flashes = 2 };
    int isWarning = NoWarning;
    // x, y: cells beside the announced one.
    struct Warning {
        int res = 0;
        double time = 3;
        float scale = 1;
        int layer = 0;
        int x = 0, y = 0;
    };
    Warning warningEffect;
};

// The skills of a career on one of its turns.
struct CareerSkills {
    CareerSkills() = default;
    explicit CareerSkills(const Value& row);
    int common_attack_skill = 0;  // the first stroke
    std::vector<int> skills, passive_skills;
    std::vector<int> hang_up_skills, pvp_hang_up_skills;  // of automatic battle, the best first; pvp_: against players
    std::vector<int> common_use_skills;  // that the attack button casts first
};

struct SkillTips {
    SkillTips() = default;
    explicit SkillTips(const Value& row);
    int targetType = 0;  // a GameConfig::ObjectType that it is for; 0: any
    std::string jingshu, desc;
};

// What a place of the skill bar holds at first, and the chapter that teaches it.
struct SkillSlotRow {
    int skillBid, chapterType, chapterIndex;
};

class SkillConfig {
public:
    static const SkillRow* getSkillByBid(int bid);
    // By career * 10 + turns; 99901 and 99902 are those of transformed roles.
    static const CareerSkills& getSkillExInfoByCareer(int career);
    static const std::vector<SkillSlotRow>& getCareerSkillSlot(int career);  // of career 1 or 2: six
    static const SkillTips* getSkillTipsByBid(int group);
    static const std::string& getSkillDescByBid(int bid);
};
