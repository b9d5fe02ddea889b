/*
 * Answers questions about skill chapters, skill potentials and scriptures from the taskPage,
 * talent and look tables. Chapters are found by walking the pages and comparing their `type` and
 * `index` fields, and a miss gives a shared empty Value. Potentials are parsed into PotentialStage
 * objects, which getPotentialBySkill keeps for later calls. The lists for a career build on each
 * other: all taught skills, then those with a potential, then their bare ids.
 */
#include "core/config/ChapterConfig.h"

#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"

namespace {

// Joins two tables by position: the skill's own entry gives name, text and effect, and the
// `potentialStage` entry at the same place gives conditions and level costs, which all skills
// share. Stage numbers are the place plus 1, so reordering either list pairs the wrong halves.
struct Potential {
    Potential() = default;
    explicit Potential(const Value& row) {
        for (const Value& own : row["stages"].items()) {
            const size_t place = stages.size();
            stages.emplace_back(static_cast<int>(place) + 1, GetConfig("taskPage")["potentialStage"].at(place), own);
        }
    }
    std::vector<PotentialStage> stages;
};

std::vector<PotentialLevel::Cost> costs(const Value& rows) {
    std::vector<PotentialLevel::Cost> all;
    for (const Value& row : rows.items()) all.push_back({row.at(0).toInt(), row.at(1).toInt64()});
    return all;
}

}  // namespace

// A row without a `rate` counts as 100 per cent, so it needs no books.
PotentialLevel::PotentialLevel(const Value& row)
    : rate(row["rate"].toInt(100)), assets(costs(row["assets"])), itemCost(costs(row["itemCost"])) {
    for (const Value& book : row["item"].items()) item.push_back({book.at(0).toInt(), book.at(1).toInt(), book.at(2).toInt()});
}

PotentialStage::PotentialStage(int number, const Value& stage, const Value& own)
    : index(number), name(own["name"].text()), desc_(own["desc"].text()), effect_(own["effect"].text()), step_(own["step"].toDouble()) {
    // Rows come in two shapes. With three entries they are kind, stage, level; with two they are
    // kind, level, and the stage becomes 0. So [k, 2, 5] asks for level 5 of stage 2, and [k, 5]
    // for level 5 alone.
    for (const Value& row : stage["cond"].items()) {
        const int kind = row.at(0).toInt();
        cond.push_back(row.size() > 2 ? Cond{kind, row.at(1).toInt(), row.at(2).toInt()} : Cond{kind, 0, row.at(1).toInt()});
    }
    for (const Value& row : stage["list"].items()) list.emplace_back(row);
}

// The value grows linearly from 0 and {:g} drops trailing zeros: with a step of 0.5, level 3 shows
// 1.5 and level 4 shows 2.
std::string PotentialStage::desc(int lev) const { return fill(desc_, fmt::format("{:g}", lev * step_)); }

Effects PotentialStage::effects(int lev) const {
    Effects effects;
    if (!effect_.empty()) effects.all[effect_] = lev * step_;
    return effects;
}

const Value& ChapterConfig::getChapterInfoByType(int type) {
    static const Value none;
    for (const Value& page : GetConfig("taskPage")["page"].items())
        if (page["type"].toInt() == type) return page;
    return none;
}

const Value& ChapterConfig::getChapterInfoByIndex(int type, int index) {
    static const Value none;
    for (const Value& chapter : getChapterInfoByType(type)["list"].items())
        if (chapter["index"].toInt() == index) return chapter;
    return none;
}

// The `skill` list has one entry for each career, and careers count from 1: career 3 reads entry
// 2.
int ChapterConfig::getSkill(const Value& chapter, int career) { return chapter["skill"].at(static_cast<size_t>(career) - 1).toInt(); }

std::string ChapterConfig::getSkillButton(const Value& chapter) {
    constexpr int kToButton = 2;
    const Value& action = chapter["flyAction"];
    return action.at(0).toInt() == kToButton ? action.at(1).text() : "";
}

std::vector<ChapterConfig::Taught> ChapterConfig::getSkillsByCareer(int career) {
    std::vector<Taught> skills;
    // Keeps type and index with each skill, the pair that getChapterInfoByIndex takes to find the
    // chapter again.
    for (const Value& page : GetConfig("taskPage")["page"].items())
        for (const Value& chapter : page["list"].items())
            if (const int bid = getSkill(chapter, career)) skills.push_back({bid, page["type"].toInt(), chapter["index"].toInt()});
    return skills;
}

std::vector<ChapterConfig::Taught> ChapterConfig::getAllSkillWithPotential(int career) {
    std::vector<Taught> skills = getSkillsByCareer(career);
    std::erase_if(skills, [](const Taught& skill) { return getPotentialBySkill(skill.skillBid).empty(); });
    return skills;
}

std::vector<int> ChapterConfig::getCanUplvSkillsByCareer(int career) {
    std::vector<int> bids;
    for (const Taught& skill : getAllSkillWithPotential(career)) bids.push_back(skill.skillBid);
    return bids;
}

const std::vector<PotentialStage>& ChapterConfig::getPotentialBySkill(int bid) {
    // Static because callers get references to the parsed stages, and getPotentialStage returns a
    // pointer to one of them; a local object would leave those dangling.
    static TableRows<Potential> rows;
    static const std::vector<PotentialStage> none;
    const Potential* potential = rows.find(GetConfig("taskPage")["potential"], bid);
    return potential ? potential->stages : none;
}

const PotentialStage* ChapterConfig::getPotentialStage(int bid, int index) {
    for (const PotentialStage& stage : getPotentialBySkill(bid))
        if (stage.index == index) return &stage;
    return nullptr;
}

// Sums one `cd` value for each potential stage and each talent. An entry holds the whole amount
// for its level, so lower levels are not added up: stage 2 at level 3 reads only the third entry
// of the second stage's list.
int ChapterConfig::getSkillCDCut(int bid, const std::map<int, int>& potentials, const std::map<int, int>& talents) {
    int cut = 0;
    // Tables list the levels from 1 on.
    const auto add = [&cut](const Value& levels, int lev) {
        // Level 0 means not learned and must be skipped, since 0 - 1 as a size_t would be a huge
        // index.
        if (lev > 0) cut += levels.at(static_cast<size_t>(lev) - 1)["cd"].toInt();
    };
    for (const auto& [stage, lev] : potentials)
        if (stage > 0) add(GetConfig("taskPage")["skillPotential"][bid].at(static_cast<size_t>(stage) - 1), lev);
    for (const auto& [talent, lev] : talents) add(GetConfig("talent")["skillTalent"][bid][talent], lev);
    return cut;
}

const Value& ChapterConfig::getLookClassList() { return GetConfig("look")["class"]; }
const Value& ChapterConfig::getLookChapterByClass(int classId) { return getLookClassList()[classId]; }

// Scriptures are filed under their class, so an id alone means a search through all classes; the
// first match is returned.
const Value& ChapterConfig::getLookChapterById(int id) {
    static const Value none;
    for (const auto& [classId, row] : getLookClassList().entries())
        for (const Value& one : row["list"].items())
            if (one["id"].toInt() == id) return one;
    return none;
}
