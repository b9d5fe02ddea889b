// One fighter's row in the record of a battle between guilds, on the layout BangPaiXiTong.LianSai_ZhanJiHang.
#pragma once

#include <string>

#include "engine/ui/Control.h"
#include "engine/ui/Widgets.h"

// Carries a fighter's values from either kind of battle to one drawing function, so the callers
// alone deal with their differing messages. Rank and reward are already text, because each caller
// decides what to show when there is none.
struct BattleRow {
    std::string rank;
    bool hasMedal = false;
    std::string name, guild;
    int64_t kills = 0, points = 0;
    std::string reward;
};

inline void showBattleRow(Node& row, const BattleRow& one) {
    const auto tell = [&row](const char* label, const std::string& text) { control<Label>(row, label).setText(text); };
    control(row, "Text_xuhao").setVisible(!one.hasMedal);
    control(row, "BitmapFontLabel_xuhao").setVisible(one.hasMedal);
    // Both labels get the rank and only their visibility differs. It is set both ways for each
    // row, so nothing remains from what the row showed before.
    for (const char* rank : {"Text_xuhao", "BitmapFontLabel_xuhao"}) tell(rank, one.rank);
    tell("Text_name", one.name);
    tell("Text_bangpai", one.guild);
    tell("Text_kill", std::to_string(one.kills));
    tell("Text_point", std::to_string(one.points));
    tell("Text_reward", one.reward);
}
