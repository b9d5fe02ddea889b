// Fights with skills: what the role has learned and where it stands in the skill bar, which skill automatic battle takes
// next, the own casts, and what the server tells of all casts, buffs and warnings. The server decides every rule.
//
//     SkillController& skills = SkillController::getInstance();
//     if (const int next = skills.getCanUseSkill()) skills.hangUpUseSkill(next);
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "core/config/SkillConfig.h"
#include "core/scene/SceneVo.h"
#include "core/scene/Services.h"
#include "core/system/Session.h"

namespace google::protobuf {
class Message;
}
namespace msg {
class s10407;
class s10408;
class s10409;
class s10413;
class s10416;
class s10430;
class s10440;
class s10460;
class s10461;
class s10462;
}
class BaseObject;
class Monster;
class Role;

class SkillController final : public Ctrl<SkillController>, public SkillService {
public:
    SkillController();

    // --- Learned skills. EVENT_SKILL_UPDATE tells of changes, with the bid that a skill has turned into, or 0.
    struct Learned {
        int bid = 0;
        bool enabled = true;  // counts as learned
        double ready = 0;  // Clock::now() when the cool-down ends that came with it
    };
    std::vector<Learned> skills;  // in the server's order
    // enabled: the server has it.
    struct Shown {
        int bid;
        bool enabled;
    };
    std::vector<Shown> activitySkills, passiveSkills;  // of the career, whether learned or not
    const Learned* getSkill(int bid) const;
    bool isLearnedSkill(int bid) const;
    double getSkillCD(int bid) const;  // seconds that are left of what came with the skills
    static const SkillRow* getSkillConfig(int bid);  // a line in the log for an unknown one
    void c10430();
    void c10431(int bid);  // learns it
    void c10432(int bid);  // turns it into another one
    void c10434(int bid);

    // --- The six places of the skill bar. EVENT_SKILL_SLOT_UPDATE tells of changes.
    struct Slot {
        int no = 0, skill_bid = 0;
        bool is_open = false;
    };
    std::vector<Slot> equipSkills;  // six of them, once the server has told
    int getEquipSkillPos(int bid) const;  // from 1; 0: in none
    bool isEquipSkill(int bid) const { return getEquipSkillPos(bid) != 0; }
    void c10460();
    void c10461(const std::vector<Slot>& slots);  // `no` and `skill_bid` of those that change

    // --- What automatic battle, quests and the attack button cast; 0: nothing is ready
    int getCanUseSkill() const;
    int getCommonUseSkill() const;
    void hangUpUseSkill(int bid);  // through the gate of the skill bar
    void updateHangUpSkill() override;
    std::vector<int> hangUpSkills, commonUseSkills;  // the best first
    static int commonAttackSkill();  // the role's first stroke, also while it is transformed

    // --- Casts
    // On the selection, or on the nearest enemy; out of its reach the role runs there first. While the role attacks, the
    // skill waits for the end: as the very next one with `isNext`. False: it is refused.
    bool roleUseSkill(int skillId, bool isNext) override;
    // Tells why a cast is refused. Automatic battle asks many times a second: the same reason shows again only after the
    // player has pressed a skill, or after a cast.
    void refuse(const std::string& text);
    void playerAsks() { refusal_.clear(); }
    static bool isInRuneTower();
    static bool isCanUseTransformSkill();  // the scene allows transformations
    static bool dungeonCanUseTransform(int bid);  // so does the dungeon; true for all other skills
    static int cdOf(const SkillRow& skill);  // milliseconds, with what potentials and talents change
    void clearComboSkill() override;
    void clearSkillBar() override;
    void setSkillPanelState(int state) override;
    void settingHideSkill(bool hides);  // the shows of skills
    bool noSkillCdMode = false;  // for developers: nothing cools down

    // --- Fights
    std::map<int, int64_t> hurtStatistics;  // HP that the own role has lost in this fight, by skill
    bool takeDeadTarget(int64_t id, const std::string& srvId) override;
    void clearSkillTimer() override;
    void showHpChange(SceneObject& figure, int code, int64_t value) override;
    void clearHurtText() override;
    void c10406(int type, int64_t id, const std::string& srvId = "");  // the own pet's target
    void c10412();
    void c10418(int64_t npcId, Cell cell);  // a dash to an NPC

private:
    using Who = std::pair<int64_t, std::string>;  // figure id and server
    void followSkills();  // the messages, by the files that handle them
    void followResults();

    void s10430(const msg::s10430& d);
    void s10460(const msg::s10460& d);
    void s10461(const msg::s10461& d);
    void s10462(const msg::s10462& d);
    void turnInto(int bid, int newBid);
    void skillsChanged(int newBid = 0);
    void slotsChanged();
    void lockRuneTowerSkill(bool locks);
    int firstReady(const std::vector<int>& bids) const;

    bool useSkill(int bid);
    bool isCanUseSkill(const Role& role, const SkillRow* skill);
    SceneObject* chooseTarget(const SkillRow& skill);  // nothing: the cast is refused
    bool sendAttack(Role& role, const SkillRow& skill, SceneObject* target);
    bool sprint(Role& role, const SkillRow& skill, SceneObject& target, float distance);
    void send(
        Role& role, int bid, const google::protobuf::Message& request, SceneObject* target = nullptr, const Cell* destination = nullptr);
    void playVirtual(const Role& role, int bid, const Monster& target, const Cell* destination);
    void played(Role& role, const SkillRow& skill, SceneObject* target, const Cell* destination = nullptr);

    void s10407(const msg::s10407& d);
    void s10408(const msg::s10408& d);
    void s10409(const msg::s10409& d);
    void s10413(const msg::s10413& d);
    void s10416(const msg::s10416& d);
    void s10440(const msg::s10440& d);
    void showWarning(const SkillRow& skill, Cell cell);
    void flashRed(Weak<BaseObject> figure, double seconds, double left);
    void markDead(int64_t id, const std::string& srvId);

    bool runeTowerLocks_ = false;
    std::string refusal_;  // the last one that the player has read
    std::map<std::pair<Who, int>, Cell> warningPos_;  // the cells announced for casts, by caster and skill
    std::map<Who, double> deadTargets_;  // monsters that died before they were placed, and when
};
