/*
 * Turns lists of attributes into lines of name, value and rise, and sets them out as rows with
 * aligned columns. `of` pairs present values with the next ones; `gains` first works out the
 * differences and passes them through `of` as if they were next values. `show` then builds a row
 * for each line and places the columns by their widest text.
 */
#include "controls/AttrLines.h"

#include <algorithm>
#include <map>

#include "core/config/GameDataConfig.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"

namespace {

constexpr float kGap = 22;  // between two columns

std::string textOf(int code, double value) { return GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), value); }

}  // namespace

std::vector<AttrLines::Line> AttrLines::of(const Value& attrs, const Value& next) {
    std::vector<Line> lines;
    std::map<int, double> rises;
    for (const Value& attr : next.items()) rises[codeOf(attr)] = valueOf(attr);
    for (const Value& attr : attrs.items()) {
        const int code = codeOf(attr);
        // Taking the code out leaves in `rises` just what `attrs` lacks, for the loop below.
        const auto rise = rises.extract(code);
        lines.push_back(
            {GameDataConfig::getGameDat("role_attr", code), textOf(code, valueOf(attr)), rise ? "↑" + textOf(code, rise.mapped()) : ""});
    }
    // Goes by `next`, not by `rises`, to keep the list's order. With [1, 400] now and [1, 500],
    // [2, 30] next, attribute 2 gets a line with 0 and ↑30.
    for (const Value& attr : next.items())  // what is new with it
        if (const int code = codeOf(attr); rises.contains(code))
            lines.push_back({GameDataConfig::getGameDat("role_attr", code), textOf(code, 0), "↑" + textOf(code, valueOf(attr))});
    return lines;
}

std::vector<AttrLines::Line> AttrLines::gains(const Value& attrs, const Value& next) {
    std::map<int, double> gains;
    for (const Value& attr : next.items()) gains[codeOf(attr)] = valueOf(attr);
    // A code that `next` lacks starts from 0 and turns negative, so the next line drops it. An
    // empty `next` thus leaves no gains.
    for (const Value& attr : attrs.items()) gains[codeOf(attr)] -= valueOf(attr);
    std::erase_if(gains, [](const auto& gain) { return gain.second <= 0; });
    return of(attrs, listOf(gains));
}

void AttrLines::show(Node& box, const Value& attrs, const Value& next) { show(box, of(attrs, next)); }

void AttrLines::show(Node& box, const std::vector<Line>& lines) {
    auto* list = dynamic_cast<ListView*>(&box);
    list ? list->clear() : box.removeChildren();
    std::vector<std::unique_ptr<Node>> rows;
    float names = 0, values = 0, nexts = 0;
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
        nexts = std::max(nexts, write("Text_Next", line.next));
    }
    // A second pass, since the widths are known only after the last line. Names 60 and values 80
    // wide put the values at 82 and the rises at 184.
    for (auto& row : rows) {
        auto *value = row->find<Label>("Text_Value"), *next = row->find<Label>("Text_Next");
        if (value) value->bind({.left = names + kGap});
        if (next) next->bind({.left = names + values + 2 * kGap});
        row->setWidth(names + values + 2 * kGap + nexts);
        list ? list->push(std::move(row)) : box.add(std::move(row));
    }
}
