/*
 * Reads the role's records anew on each call and keeps nothing of its own. For one skill,
 * potentialOf joins the stages kept in the player's state with the learned talents that the
 * skill's table names, and the fight effects, the cool-down and the list by skill all start from
 * that copy. passiveSkills settles which passive skills count. Their boons then go into the fight
 * effects and their attributes into the role's, so both follow the same choice.
 */
#include "practice/role/Boons.h"

#include <algorithm>

#include "core/config/CareerConfig.h"
#include "core/config/ChapterConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/role/Chapters.h"

namespace {

msg::SkillPotential potentialOf(Practice::Player& player, int skill) {
    msg::SkillPotential potential;
    const auto& kept = player.state<msg::KeptPotentials>().list();
    // A skill without a kept entry still gets an answer: an empty potential that carries just its
    // id.
    if (const auto found = std::ranges::find(kept, skill, &msg::SkillPotential::skill_bid); found != kept.end()) potential = *found;
    potential.set_skill_bid(skill);
    const auto& levels = RoleRecord::of(player).transfer.talents();
    // Talents that the role has not learned are left out, so the list holds no entry that the
    // role's own talents lack.
    for (const auto& [key, cuts] : GetConfig("talent")["skillTalent"][skill].entries())
        if (const int id = Value(key).toInt(); levels.contains(id)) {
            auto* talent = potential.add_talent_list();
            talent->set_id(id);
            talent->set_lev(levels.at(id));
        }
    return potential;
}

}  // namespace

std::vector<int> Boons::passiveSkills(Practice::Player& player) {
    const msg::s10201& base = RoleRecord::of(player).base();
    const std::vector<int> all = SkillConfig::getSkillExInfoByCareer(base.career() * 10 + base.career_sub()).passive_skills;
    // Whoever has no chapters yet gets them, and his first quest, when he enters.
    const std::vector<int> learned = player.state<msg::s10654>().page_size() ? skillsOfChapters(player) : std::vector<int>();
    std::vector<int> skills;
    // With a career_sub of 2 the places 0, 1 and 2 pass by their order alone; a later one needs a
    // finished chapter that taught it.
    for (int turn = 0; const int bid : all)
        if (turn++ <= base.career_sub() || std::ranges::count(learned, bid)) skills.push_back(bid);
    return skills;
}

Effects Boons::of(Practice::Player& player, int skill) {
    Effects all;
    for (const int bid : passiveSkills(player))
        if (const SkillRow* row = SkillConfig::getSkillByBid(bid)) all.add(row->boons);
    for (const auto& [id, lev] : RoleRecord::of(player).transfer.talents()) {
        const Value talent = CareerConfig::getTalentDataById(id).row;
        // An empty list makes the talent count whatever the skill. With skill 0, a talent bound to
        // certain skills stays out unless its list names 0.
        const Value& skills = talent["skills"];
        if (skills.empty() || std::ranges::count(skills.items(), Value(skill))) all.add(Effects(talent["effects"]), lev);
    }
    const msg::SkillPotential potential = potentialOf(player, skill);
    for (const msg::PotentialStage& stage : potential.list())
        if (const PotentialStage* row = ChapterConfig::getPotentialStage(skill, stage.index())) all.add(row->effects(stage.lev()));
    return all;
}

int Boons::coolDownOf(Practice::Player& player, const SkillRow& skill) {
    const msg::SkillPotential potential = potentialOf(player, skill.bid);
    std::map<int, int> stages, talents;
    for (const msg::PotentialStage& stage : potential.list()) stages[stage.index()] = stage.lev();
    for (const msg::TalentLev& talent : potential.talent_list()) talents[talent.id()] = talent.lev();
    // The cut is added, so a shortening one is negative: 5000 with -6000 ends at 0, not at -1000.
    return std::max(skill.cd + ChapterConfig::getSkillCDCut(skill.bid, stages, talents), 0);
}

std::vector<msg::SkillPotential> Boons::potentialsOf(Practice::Player& player) {
    std::vector<msg::SkillPotential> all;
    for (const int skill : ChapterConfig::getCanUplvSkillsByCareer(RoleRecord::of(player).base().career()))
        all.push_back(potentialOf(player, skill));
    return all;
}

GIVES_ATTRS(Other) {
    for (const int bid : Boons::passiveSkills(player))
        if (const SkillRow* row = SkillConfig::getSkillByBid(bid)) attrs.add(row->attr);
    for (const auto& [id, lev] : role.transfer.talents()) attrs.add(CareerConfig::getTalentDataById(id).row["attr"], lev);
}
