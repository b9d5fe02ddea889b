/*
 * Turns the skill tables into typed records and finds them by id, career or group. Each look-up
 * keeps its records in static stores, one for each table, and callers get pointers or references
 * into them. The constructors do the conversions: milliseconds become seconds, percentages become
 * factors, and many columns have a fallback. Descriptions join two tables, going from a skill to
 * its group and from there to the tips.
 */
#include "core/config/SkillConfig.h"

#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"

namespace {

std::vector<int> numbers(const Value& list) {
    std::vector<int> all;
    for (const Value& number : list.items()) all.push_back(number.toInt());
    return all;
}

template <class Row> std::vector<Row> rows(const Value& list) {
    std::vector<Row> all;
    for (const Value& row : list.items()) all.emplace_back(row);
    return all;
}

// A missing value counts as 100, so an effect without a `scale` is drawn at its own size; 150
// gives 1.5.
float percent(const Value& value) { return static_cast<float>(value.toDouble(100)) / 100; }

}  // namespace

SkillEffect::SkillEffect(const Value& row)
    : res(row["res"].toInt()), delay(row["delay"].toDouble() / 1000), scale(percent(row["scale"])), layer(row["layer"].toInt()) {
    // Directions without a point keep the zero offset, so the effect sits at the caster itself.
    for (size_t direction = 0; direction < dirPoint.size(); ++direction)
        if (const Value& point = row["dirPoint"][direction])
            dirPoint[direction] = {static_cast<float>(point.at(0).toDouble()), static_cast<float>(point.at(1).toDouble())};
}

// `resId` and `group` fall back to `bid`, which works because `bid` is declared before them in the
// struct and is therefore set first. Keep that order when moving members.
SkillRow::SkillRow(const Value& row)
    : bid(row["bid"].toInt()),
      type(row["type"].toInt(Active)),
      lev(row["lev"].toInt(1)),
      resId(row["resId"].toInt(bid)),
      group(row["group"].toInt(bid)),
      name(row["name"].text()),
      desc(row["desc"].text()),
      descNormal(row["descNormal"].text()),
      cd(row["cd"].toInt()),
      costMp(row["costMp"].toInt()),
      distance(row["distance"].toInt()),
      effectTarget(row["effectTarget"].toInt(Enemy)),
      selectTarget(row["selectTarget"].toInt(Figure)),
      userAction(row["userAction"].toInt()),
      supportSprint(numbers(row["supportSprint"])),
      noGcd(row["noGcd"].toBool()),
      comboGroup(row["comboGroup"].toInt()),
      defaultAttack(row["defaultAttack"].toInt() == 1),
      nextUseBid(row["nextUseBid"].toInt()),
      delayPlay(row["delayPlay"].toInt()),
      targets(row["targets"].toInt(1)),
      force(row["force"].toInt(100)),
      buff(row["buff"].toInt()),
      buffChance(row["buffChance"].toInt(100)),
      boons(row["effects"]),
      attr(row["attr"]),
      hitEffects(rows<SkillEffect>(row["hitEffects"])),
      isWarning(row["isWarning"].toInt()) {
    // Without two numbers the field stays unset, which says that the skill has no sprint; a pair
    // with reach 0 means something else.
    if (const Value& reach = row["supportSprintDis"]; reach.size() >= 2) supportSprintDis = {reach.at(0).toInt(), reach.at(1).toInt()};
    for (const Value& stroke : row["attackEffects"].items())
        attackEffects.push_back({stroke["attackType"].toInt(), stroke["res"].toInt(), stroke["location"].toInt(2), percent(stroke["scale"]),
            stroke["soundId"].text()});
    // Only the first entry of `locusbuff` is read, and it fills `effects`. The column named
    // `effects` goes into `boons` instead, so the two must not be mixed up.
    if (const Value& locus = row["locusbuff"].at(0)) {
        script = locus["script"].text("NormalScript");
        effects = rows<SkillEffect>(locus["effects"]);
    }
    const Value& warning = row["warningEffect"];
    // The time is in milliseconds, and 3000 stands in for a missing one, giving the same 3 seconds
    // as the member's default.
    warningEffect = {warning["res"].toInt(), warning["time"].toDouble(3000) / 1000, percent(warning["scale"]), warning["layer"].toInt(),
        warning["offest"].at(0).toInt(), warning["offest"].at(1).toInt()};
}

CareerSkills::CareerSkills(const Value& row)
    : common_attack_skill(row["common_attack_skill"].toInt()),
      skills(numbers(row["skills"])),
      passive_skills(numbers(row["passive_skills"])),
      hang_up_skills(numbers(row["hang_up_skills"])),
      pvp_hang_up_skills(numbers(row["pvp_hang_up_skills"])),
      common_use_skills(numbers(row["common_use_skills"])) {}

SkillTips::SkillTips(const Value& row) : targetType(row["targetType"].toInt()), jingshu(row["jingshu"].text()), desc(row["desc"].text()) {}

// Looks in `skill` first and in `skillCareer` only if that fails, so an id present in both gives
// the row of `skill`. The two tables need separate stores, as their ids could meet.
const SkillRow* SkillConfig::getSkillByBid(int bid) {
    static TableRows<SkillRow> active, passive;
    const SkillRow* row = active.find(GetConfig("skill"), bid);
    return row ? row : passive.find(GetConfig("skillCareer"), bid);
}

const CareerSkills& SkillConfig::getSkillExInfoByCareer(int career) {
    static TableRows<CareerSkills> careers;
    static const CareerSkills none;
    const CareerSkills* row = careers.find(GetConfig("skillEx")["career"], career);
    return row ? *row : none;
}

const std::vector<SkillSlotRow>& SkillConfig::getCareerSkillSlot(int career) {
    // A wrapper that can be built from a row, as the other records are, so that the slot list can
    // live in the same kind of store.
    struct Slots {
        Slots() = default;
        explicit Slots(const Value& row) {
            for (const Value& slot : row["list"].items()) all.push_back({slot.at(0).toInt(), slot.at(1).toInt(), slot.at(2).toInt()});
        }
        std::vector<SkillSlotRow> all;
    };
    static TableRows<Slots> careers;
    static const Slots none;
    const Slots* row = careers.find(GetConfig("skillEx")["slot"], career);
    return (row ? row : &none)->all;
}

const SkillTips* SkillConfig::getSkillTipsByBid(int group) {
    static TableRows<SkillTips> tips;
    return tips.find(GetConfig("skillDesc"), group);
}

// The tips are found by `group`, not by `bid`, so all levels of a skill share one text. If there
// are no tips or their text is empty, the skill's own `descNormal` is used; an unknown skill gives
// an empty string.
const std::string& SkillConfig::getSkillDescByBid(int bid) {
    static const std::string none;
    const SkillRow* skill = getSkillByBid(bid);
    const SkillTips* tips = skill ? getSkillTipsByBid(skill->group) : nullptr;
    return tips && !tips->desc.empty() ? tips->desc : skill ? skill->descNormal : none;
}
