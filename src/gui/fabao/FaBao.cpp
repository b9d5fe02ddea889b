/*
 * Looks up a treasure's table row by its bid and derives from it what the windows draw: the item
 * that begins its kind, attributes scaled by star and level, and the model. Souls bring their own
 * values and are just put into words. The state that windows hand on in their Args is unpacked
 * here too, with a stand-by built from the table.
 */
#include "gui/fabao/FaBao.h"

#include "core/config/GameDataConfig.h"
#include "core/figure/Talisman.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"

const Value& FaBaoVo::row() const { return GetConfig("fabao")["fabao"][bid]; }

// Follows activeCondition back from treasure to treasure until one has no predecessor, and takes
// the activeItem of that one. The chain in the table must therefore end somewhere.
int FaBaoVo::material() const {
    const Value& before = row()["activeCondition"].at(0);
    return before ? FaBaoVo{.bid = before.toInt()}.material() : row()["activeItem"].at(0).toInt();
}

Value FaBaoVo::attrs() const {
    constexpr double kWhole = 10000, kEachLevel = .01;
    // The entry for the star is in ten-thousandths, and each level adds a hundredth of the result:
    // an entry of 12000 at level 20 gives 1.2 * 1.2 = 1.44, so a base of 105 becomes 151 once
    // floored.
    const double times = row()["max_star_per"].at(static_cast<size_t>(star)).toDouble() / kWhole * (1 + kEachLevel * lev);
    std::vector<Value> attrs;
    for (const Value& attr : row()["baseAddSoulAttr"].items())
        attrs.push_back(Value::list({AttrLines::codeOf(attr), std::floor(AttrLines::valueOf(attr) * times)}));
    return Value::list(std::move(attrs));
}

std::vector<AttrLines::Line> FaBaoVo::soulLines() const {
    std::vector<AttrLines::Line> lines;
    for (const Soul& soul : souls) {
        const Value& attr = GameDataConfig::getGameInfo("role_attr", soul.code);
        // A ratio of 1250 reads as 12.50%.
        lines.push_back({attr["elemDesc"].text(), GameDataConfig::formatAttrNum(attr, static_cast<double>(soul.value)),
            fmt::format("（{:.2f}%）", soul.ratio / 100.)});
    }
    return lines;
}

void FaBaoVo::show(Node& panel) const {
    panel.removeChildren();
    if (row()) panel.make<Talisman>(bid, Vec2{panel.size().width / 2, panel.size().height / 2});
}

FaBaoState FaBaoState::of(const Args& args) {
    if (const auto* state = args.find<FaBaoState>()) return *state;
    FaBaoState state;
    // Just the bid is set: level, star and money stay 0, and ask stays empty, so callers must test
    // it before use.
    for (const auto& [bid, row] : GetConfig("fabao")["fabao"].entries()) state.treasures.push_back({.bid = row["bid"].toInt()});
    return state;
}

void FaBaoState::showMoney(UIer& window) const {
    const char* labels[] = {"DaoQiNum1", "FaQiNum1", "XianQiNum1"};
    for (size_t i = 0; i < money.size(); ++i) window.setText(labels[i], std::to_string(money[i]));
}
