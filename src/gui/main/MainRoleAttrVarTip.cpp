/*
 * Shows risen attributes as a column of coloured lines, each of which fades in, stays, fades out
 * and removes itself. Each call first clears the lines of the last one. Rises without a config row
 * are dropped, which is also how the lower attack bound is left out.
 */
#include "gui/main/MainRoleAttrVarTip.h"

#include "core/config/GameDataConfig.h"
#include "engine/node/Action.h"
#include "engine/ui/Label.h"

namespace {

constexpr float kLine = 30;
constexpr double kBetween = 0.12, kStay = 1.4, kFade = 0.4;

// Of the attack the upper end counts for both.
const Value& rowOf(std::string_view atom) {
    // Static, because a reference to it is returned and has to outlive the call.
    static const Value none;
    if (atom == "atk_min") return none;
    return GameDataConfig::getGameInfoByAtom("role_attr", atom == "atk_max" ? "atk_total" : atom);
}

}  // namespace

void MainRoleAttrVarTip::addAttrVarByMap(const std::vector<RoleAttrRise>& rises) {
    removeChildren();  // newer ones count
    int line = 0;
    for (const RoleAttrRise& rise : rises) {
        const Value& row = rowOf(rise.atom);
        if (!row) continue;
        // Both values are cast first, so the subtraction itself is done in double.
        const std::string number = GameDataConfig::formatAttrNum(
            row, static_cast<double>(rise.newValue) - static_cast<double>(rise.oldValue));
        auto* text = make<Label>(row["elemDesc"].text() + " +" + number, 22, Color::hex("7CE8B4"));
        text->setOutline(2, Color::hex("0D1523"));
        text->setAnchor(0, 0.5f);
        text->setPosition(0, -kLine * static_cast<float>(line) - 16);
        text->setOpacity(0);
        text->run(
            Act::sequence(Act::delay(kBetween * line), Act::together(Act::fadeIn(0.15), Act::ease(Act::moveBy(0.2, {0, 16}), Ease::Out)),
                Act::delay(kStay), Act::together(Act::fadeOut(kFade), Act::moveBy(kFade, {0, 20})), Act::remove()));
        // Counted only for lines that are shown, so a dropped attribute leaves no gap in place or
        // time.
        ++line;
    }
}
