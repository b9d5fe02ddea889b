#include "controls/AttrLines.h"

#include <algorithm>
#include <map>

#include "core/config/GameDataConfig.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"

namespace {

constexpr float kGap = 22;                     // between two columns

std::string textOf(int code, double value) { return GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), value); }

std::vector<std::pair<int, double>> pairsOf(const Value& attrs) {
    std::vector<std::pair<int, double>> pairs;
    for (const Value& attr : attrs.items()) pairs.emplace_back(AttrLines::codeOf(attr), AttrLines::valueOf(attr));
    return pairs;
}

std::vector<AttrLines::Line> linesOf(const auto& attrs, const auto& next) {
    std::vector<AttrLines::Line> lines;
    std::map<int, double> rises(next.begin(), next.end());
    const auto add = [&](int code, double value) {
        const auto rise = rises.extract(code);
        lines.push_back({GameDataConfig::getGameDat("role_attr", code), textOf(code, value), rise ? "↑" + textOf(code, rise.mapped()) : ""});
    };
    for (const auto& [code, value] : attrs) add(code, static_cast<double>(value));
    for (const auto& [code, value] : next)     // what is new with it
        if (rises.contains(code)) add(code, 0);
    return lines;
}

}  // namespace

std::vector<AttrLines::Line> AttrLines::of(const Value& attrs, const Value& next) { return linesOf(pairsOf(attrs), pairsOf(next)); }
std::vector<AttrLines::Line> AttrLines::of(const std::map<int, int64_t>& attrs, const std::map<int, int64_t>& next) { return linesOf(attrs, next); }

void AttrLines::show(Node& box, const Value& attrs, const Value& next) { show(box, of(attrs, next)); }

void AttrLines::show(Node& box, const std::vector<Line>& lines) {
    box.removeChildren();
    std::vector<std::unique_ptr<Node>> rows;
    float names = 0, values = 0;
    for (const Line& line : lines) {
        rows.push_back(Layout::build("CommonUI.AttrLine"));
        const auto write = [&](const char* label, const std::string& text) {
            auto* shown = rows.back()->find<Label>(label);
            if (!shown) return 0.f;
            shown->setText(text);
            return shown->size().width;
        };
        names = std::max(names, write("Text_Name", line.name));
        values = std::max(values, write("Text_Value", line.value));
        write("Text_Next", line.next);
    }
    for (auto& row : rows) {
        auto *value = row->find<Label>("Text_Value"), *next = row->find<Label>("Text_Next");
        if (value) value->bind({.left = names + kGap});
        if (next) next->bind({.left = names + values + 2 * kGap});
        row->setWidth(names + values + 2 * kGap + (next ? next->size().width : 0));
        box.add(std::move(row));
    }
}
