// The score of a match in the guild league, over the map while it is fought.
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "ctrl/guild/FactionBattleController.h"
#include "ctrl/role/RoleController.h"

namespace {

// Draws names, points and bars of both guilds and the holder of the book from
// FactionBattleController, at opening and again with each s11706. The message only gives the
// signal; the values come from the controller, which must have taken them in first.
constexpr int kRecord = 412;  // a window

}  // namespace

class FactionBattleScore final : public UIer {
public:
    FactionBattleScore() : UIer("BangPaiXiTong.LianSai_BiFen") {
        bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
        setControlOpen("Button_ZhanKuang", kRecord);
        on([this](const msg::s11706&) { show(); });
        show();
    }

private:
    void show() {
        const auto& league = FactionBattleController::getInstance();
        // The fallback of 1 keeps the division below from a zero when win_point is missing from
        // the table.
        const int own = RoleController::getInstance().roleBaseVo.mode_ex_id, most = GetConfig("guildWar")["conf"]["win_point"].toInt(1);
        for (const auto& [side, guild] : league._infoList) {
            // Side numbers become own and other, so the own guild keeps its place on the screen on
            // either side.
            const std::string which = side == own ? "Wo" : "Di";
            setText("Text_" + which, guild.guild_name);
            setText("Num_" + which, std::to_string(guild.point));
            // The bar shows the way to victory: 150 points of 600 fill 25 percent. The casts keep
            // the division from dropping its fraction.
            getControl<ProgressBar>("Bar_" + which).setPercent(100.0F * static_cast<float>(guild.point) / static_cast<float>(most));
        }
        setText("Text_JingShu", "经书：" + (league.holder.empty() ? "无人持有" : league.holder));
    }
};

WINDOW("factionbattle.FactionBattleScore", FactionBattleScore)
