// An attribute on the pages of the marriage, and by how much the next step raises it: the layout JieHunXiTong.ShuXingHang.
#pragma once

#include "controls/AttrLines.h"
#include "core/config/GameDataConfig.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/ListView.h"

inline void showAttrRow(Node& row, const Value& attr, const Value& next) {
    const int code = AttrLines::codeOf(attr);
    const auto write = [&, code](const char* name, double value) {
        control<Label>(row, name).setText(GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), value));
    };
    control<Label>(row, "Name").setText(GameDataConfig::getGameDat("role_attr", code) + "：");
    write("Num1", AttrLines::valueOf(attr));
    if (next) write("Num2", AttrLines::valueOf(next) - AttrLines::valueOf(attr));
    for (const char* name : {"Image_30", "Num2"}) control<Node>(row, name).setVisible(static_cast<bool>(next));
}

// One row for each; the rows of two steps list the same attributes in the same order.
inline void showAttrRows(ListView& list, const Node& row, const Value& attrs, const Value& next) {
    size_t at = 0;
    list.fill(row, attrs.items(), [&](Node& line, const Value& attr) { showAttrRow(line, attr, next.at(at++)); });
}
