/*
 * Keeps three kinds of state that depend on each other: the learned skills, the slots of the skill
 * bar, and the lists that automatic battle picks from. Requests here only send; the state follows
 * when the answer arrives. A change of skills runs through skillsChanged, which rebuilds the shown
 * lists and calls slotsChanged, which opens or closes slots and refreshes the hang-up lists.
 * Events go out last in each step, so listeners read finished state. Slots exist only after
 * s10460, and until then a change of skills leaves slots and hang-up lists alone.
 */
#include "ctrl/world/SkillController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/HurtTextManager.h"
#include "core/skill/SkillHandler.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillBar.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "skill.pb.h"

using namespace GameConfig;

namespace {

constexpr int kCdArg = 1;  // of a learned skill: seconds of cool-down that were left
// Dungeon bids in which dungeonCanUseTransform lets transform skills through; in other dungeons
// automatic battle leaves them out.
constexpr int kTransformDungeons[] = {11001, 11002, 11003, 10001};

// Goes by getCurCareer(), whereas the slots and the rune tower skill go by roleBaseVo.career. Keep
// the two apart when changing either.
const CareerSkills& ownSkills() { return SkillConfig::getSkillExInfoByCareer(RoleController::getInstance().getCurCareer()); }
bool isInShape() { return SkillBar::isShape(RoleController::getInstance().getAnimateByKey(Look::Transform)); }
int runeTowerSkill() { return GetConfig("runeDrop")["rune_tower_skill"][RoleController::getInstance().roleBaseVo.career].toInt(); }

}  // namespace

SkillController::SkillController() {
    provide();
    followSkills();
    followResults();
}

void SkillController::followSkills() {
    on(&SkillController::s10430);
    // With equal bids turnInto swaps a listed but disabled entry for an enabled one. In the other
    // cases the list stays as it is and listeners only get a refresh with bid 0.
    on([this](const msg::s10431& d) {
        if (d.code() == 1 && !isLearnedSkill(d.skill_bid()))
            turnInto(d.skill_bid(), d.skill_bid());  // it may be listed, but not yet learned
        else skillsChanged();
    });
    on([this](const msg::s10432& d) {
        if (d.skill_bid_new()) turnInto(d.skill_bid(), d.skill_bid_new());
    });
    // An unchanged bid is skipped as well as 0; otherwise turnInto would move the skill to the end
    // and drop its cool-down for nothing.
    on([this](const msg::s10434& d) {
        if (d.skill_bid_new() && d.skill_bid_new() != d.skill_bid()) turnInto(d.skill_bid(), d.skill_bid_new());
    });
    on(&SkillController::s10460);
    on(&SkillController::s10461);
    on(&SkillController::s10462);
    on(EVENT_ROLE_CAREER_NAME_CHANGE, [this] { skillsChanged(); });  // another turn has other skills
    on(EVENT_DUNG_ENTER, [this] {
        if (isInRuneTower()) lockRuneTowerSkill(true);
    });
    // The lock is lifted only on leaving dungeon mode altogether. A change from dungeon to dungeon
    // keeps it.
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        if (change.lastMode == SceneMode::dungeon && change.mode != SceneMode::dungeon) lockRuneTowerSkill(false);
    });
}

// --- Learned skills

void SkillController::c10430() { Neter::send<msg::c10430>(); }
void SkillController::c10431(int bid) {
    Neter::send<msg::c10431>([&](auto& r) { r.set_skill_bid(bid); });
}
void SkillController::c10432(int bid) {
    Neter::send<msg::c10432>([&](auto& r) { r.set_skill_bid(bid); });
}
void SkillController::c10434(int bid) {
    Neter::send<msg::c10434>([&](auto& r) { r.set_skill_bid(bid); });
}

void SkillController::s10430(const msg::s10430& d) {
    // The message replaces the whole list, so skills it no longer names disappear.
    skills.clear();
    for (const msg::LearnedSkill& skill : d.skills()) {
        // The seconds left become a moment on the local clock, so nothing has to count down. With
        // 12 seconds left at clock 100, `ready` is 112, and getSkillCD at 105 gives 7. Without
        // this argument `ready` is 0, which reads as no cool-down.
        const auto cd = std::ranges::find(skill.args(), kCdArg, &msg::SkillArg::type);
        skills.push_back({skill.bid(), skill.enabled() == 1, cd == skill.args().end() ? 0 : Clock::now() + static_cast<double>(cd->val())});
    }
    skillsChanged();
}

void SkillController::turnInto(int bid, int newBid) {
    // Both bids go before the new one is added, so a bid stands in the list only once even if the
    // server had already listed the new one. The new entry comes last, enabled and without
    // cool-down.
    std::erase_if(skills, [&](const Learned& skill) { return skill.bid == bid || skill.bid == newBid; });
    skills.push_back({newBid});
    skillsChanged(newBid);
}

void SkillController::skillsChanged(int newBid) {
    const auto shown = [this](const std::vector<int>& bids) {
        std::vector<Shown> all;
        // Being listed is enough here, even if the entry is not enabled; isLearnedSkill is
        // stricter.
        for (const int bid : bids) all.push_back({bid, getSkill(bid) != nullptr});
        return all;
    };
    activitySkills = shown(ownSkills().skills);
    passiveSkills = shown(ownSkills().passive_skills);
    // Empty means that s10460 has not come yet. It calls slotsChanged itself, so nothing is lost
    // by skipping this.
    if (!equipSkills.empty()) slotsChanged();  // what was just learned opens its place
    EventManager::dispatch(EVENT_SKILL_UPDATE, newBid);
}

// The pointer leads into `skills` and is valid only until that list changes, so use it at once and
// do not store it.
const SkillController::Learned* SkillController::getSkill(int bid) const {
    const auto found = std::ranges::find(skills, bid, &Learned::bid);
    return found == skills.end() ? nullptr : &*found;
}

bool SkillController::isLearnedSkill(int bid) const {
    const Learned* skill = getSkill(bid);
    return skill && skill->enabled;
}

// An unknown skill gives 0, the same as one that is ready. Ask getSkill first where the difference
// matters.
double SkillController::getSkillCD(int bid) const {
    const Learned* skill = getSkill(bid);
    return skill ? std::max(skill->ready - Clock::now(), 0.0) : 0;
}

const SkillRow* SkillController::getSkillConfig(int bid) {
    const SkillRow* skill = SkillConfig::getSkillByBid(bid);
    if (!skill) Logger::debug("读取技能配置出错：", bid);
    return skill;
}

// --- The places of the skill bar

void SkillController::c10460() { Neter::send<msg::c10460>(); }

// `equipSkills` stays untouched until s10461 confirms the change with code 1.
void SkillController::c10461(const std::vector<Slot>& slots) {
    Neter::send<msg::c10461>([&](auto& r) {
        for (const Slot& slot : slots) {
            auto* changed = r.add_slots();
            changed->set_no(slot.no);
            changed->set_skill_bid(slot.skill_bid);
        }
    });
}

// Starts from the career's default skills, numbered from 1, and then lays the server's choices
// over them. A message slot with number 3 overwrites index 2; numbers outside the career's slots
// are ignored.
void SkillController::s10460(const msg::s10460& d) {
    equipSkills.clear();
    for (const SkillSlotRow& slot : SkillConfig::getCareerSkillSlot(RoleController::getInstance().roleBaseVo.career))
        equipSkills.push_back({static_cast<int>(equipSkills.size()) + 1, slot.skillBid});
    for (const msg::SkillSlot& slot : d.slots())
        if (slot.no() >= 1 && slot.no() <= static_cast<int>(equipSkills.size()))
            equipSkills[static_cast<size_t>(slot.no()) - 1].skill_bid = slot.skill_bid();
    slotsChanged();
}

// Unlike s10460 this carries changes only, so slots that are not named keep their skill.
void SkillController::s10461(const msg::s10461& d) {
    if (d.ret_code() != 1) return;
    for (const msg::SkillSlot& slot : d.slots())
        if (slot.no() >= 1 && slot.no() <= static_cast<int>(equipSkills.size()))
            equipSkills[static_cast<size_t>(slot.no()) - 1].skill_bid = slot.skill_bid();
    slotsChanged();
}

// A place is open once the role has learned the skill that belongs there. The rune tower locks the one that holds its skill.
void SkillController::slotsChanged() {
    const auto& own = SkillConfig::getCareerSkillSlot(RoleController::getInstance().roleBaseVo.career);
    for (Slot& slot : equipSkills) {
        const auto place = static_cast<size_t>(slot.no) - 1;
        // Opening depends on the career's own skill for the place, not on the skill now standing
        // there: slot 2 opens with own[1] whatever was put into it. The tower's lock, by contrast,
        // looks at the skill in the slot, and an empty slot is never locked by it.
        slot.is_open = place < own.size() && isLearnedSkill(own[place].skillBid) &&
            !(runeTowerLocks_ && slot.skill_bid && slot.skill_bid == runeTowerSkill());
    }
    updateHangUpSkill();
    EventManager::dispatch(EVENT_SKILL_SLOT_UPDATE, equipSkills);
}

void SkillController::lockRuneTowerSkill(bool locks) {
    // The flag is stored even before there are slots, so it takes effect once s10460 has filled
    // them. A repeated call with the same value causes no refresh.
    if (std::exchange(runeTowerLocks_, locks) != locks && !equipSkills.empty()) slotsChanged();
}

int SkillController::getEquipSkillPos(int bid) const {
    const auto found = std::ranges::find(equipSkills, bid, &Slot::skill_bid);
    return found == equipSkills.end() ? 0 : found->no;
}

void SkillController::s10462(const msg::s10462& d) {
    SkillBar* bar = SkillBar::get();
    // Type 0 ends all cool-downs, in the list and on the bar. Other types only start the named
    // ones on the bar, in milliseconds, and leave `ready` as it is, so getSkillCD does not tell of
    // them.
    if (d.type() == 0)
        for (Learned& skill : skills) {
            skill.ready = 0;
            if (bar) bar->resetCDButton(skill.bid);
        }
    else if (bar)
        for (const msg::SkillCd& skill : d.skills()) bar->showCD(skill.skill_bid(), skill.cd_ms());
}

// --- What is cast without being chosen

void SkillController::updateHangUpSkill() {
    const Role* role = GetRole();
    if (!role) return;
    // In transformed shape both lists are the hang-up skills of the transformed career, taken over
    // unfiltered; firstReady still checks them against `skills`.
    if (role->isTransForm() && isInShape()) {
        hangUpSkills = commonUseSkills =
            SkillConfig::getSkillExInfoByCareer(RoleController::getInstance().getRoleTransformCareer()).hang_up_skills;
        return;
    }
    const CareerSkills& own = ownSkills();
    const SceneObject* target = GetMap() ? GetMap()->getSelected() : nullptr;
    // The list against players counts only while a player is selected and the career has such a
    // list. The result is a snapshot, so it must be worked out again when the selection changes.
    const bool fightsPlayer = target && target->getType() == ObjectType::PLAYER && !own.pvp_hang_up_skills.empty();
    const auto usable = [](const std::vector<int>& bids, auto accepts) {
        // Copying keeps the configured order, which firstReady takes as the ranking.
        std::vector<int> all;
        std::ranges::copy_if(bids, std::back_inserter(all), accepts);
        return all;
    };
    hangUpSkills = usable(fightsPlayer ? own.pvp_hang_up_skills : own.hang_up_skills, [this](int bid) {
        return isLearnedSkill(bid) && dungeonCanUseTransform(bid) && (!GM::isTransformSkill(bid) || isCanUseTransformSkill());
    });
    commonUseSkills = usable(own.common_use_skills, [this](int bid) { return isLearnedSkill(bid); });
}

// Takes the first skill that is listed, configured, off cool-down on the bar and affordable. With
// {7, 8}, costs of 50 and 20 and 30 mp, the result is 8. Without a bar the cool-down is not
// checked.
int SkillController::firstReady(const std::vector<int>& bids) const {
    for (const int bid : bids) {
        const SkillRow* skill = getSkill(bid) ? SkillConfig::getSkillByBid(bid) : nullptr;
        if (skill && !(SkillBar::get() && SkillBar::get()->isCD(bid)) && RoleController::getInstance().roleInfoVo.mp >= skill->costMp)
            return bid;
    }
    return 0;
}

int SkillController::getCanUseSkill() const { return firstReady(hangUpSkills); }
int SkillController::getCommonUseSkill() const { return firstReady(commonUseSkills); }

// Bid 0 does nothing, so the result of getCanUseSkill can be passed on unchecked.
void SkillController::hangUpUseSkill(int bid) {
    if (SkillBar::get() && bid) SkillBar::get()->useSkill(bid);
}

int SkillController::commonAttackSkill() {
    return SkillBar::get() ? SkillBar::get()->commonAttackSkill() : ownSkills().common_attack_skill;
}

bool SkillController::isInRuneTower() {
    const auto* dungeon = DungeonService::get();
    return dungeon && dungeon->isInDungeon() && dungeon->getCurDungeonType() == DungeonType::runetower;
}

bool SkillController::isCanUseTransformSkill() {
    return SceneController::getInstance().sceneMode != SceneMode::herotest && !isInRuneTower();
}

// Other skills, and any skill outside a dungeon, pass; only a transform skill inside a dungeon is
// held against the list.
bool SkillController::dungeonCanUseTransform(int bid) {
    const auto* dungeon = DungeonService::get();
    if (!GM::isTransformSkill(bid) || !dungeon || !dungeon->isInDungeon()) return true;
    return std::ranges::find(kTransformDungeons, dungeon->getCurDungeonBid()) != std::end(kTransformDungeons);
}

// --- For the floors below

void SkillController::clearComboSkill() { clearSkillBar(); }
void SkillController::clearSkillBar() {
    if (SkillBar::get()) SkillBar::get()->clear();
}
void SkillController::setSkillPanelState(int state) {
    constexpr int kNormal = 1;
    // Outside the transformed shape the panel goes to the normal state, whatever was asked for.
    if (SkillBar::get()) SkillBar::get()->setSkillPanelState(isInShape() ? state : kNormal);
}
void SkillController::settingHideSkill(bool hides) { SkillHandler::getInstance().setHideSkillEffect(hides); }
void SkillController::clearHurtText() { HurtTextManager::getInstance().clear(); }

void SkillController::clearSkillTimer() {
    SkillHandler::getInstance().clearSkillTimer();
    // A cell left here would become the fixed point of a later cast by the same caster and skill,
    // and a mark left behind could still count a monster as dead.
    warningPos_.clear();
    deadTargets_.clear();
}

CONTROLLER(SkillController)
OPENING(SkillController, c10430)
OPENING(SkillController, c10460)
