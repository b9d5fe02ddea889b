// The panel beside the map while guilds of two servers fight: what both sides have.
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "guildwar.pb.h"

namespace {

// The panel lives on messages alone: s11753 brings all values of both sides, and s11755 then
// changes single values of one side. Both end in show(), which picks the label by side and kind of
// score. Nothing is requested or drawn at opening, so the layout's own texts stand until a message
// comes.
constexpr int kSides = 2;
constexpr int kTheirs = 15, kOurs = 16;  // texts
// The numbers are compared with code() in s11755: Players is 1, Resources 2 and Points 3. Their
// order must stay as it is.
enum Score { Players = 1, Resources, Points };

}  // namespace

class FactionBattleSrvScore final : public UIer {
public:
    FactionBattleSrvScore() : UIer("KuaFuBangZhan.BangZhanZuoCeLan") {
        on([this](const msg::s11753& d) {
            const int own = RoleController::getInstance().roleBaseVo.mode_ex_id;
            // The labels belong to fixed sides and only the words change: for a player of side 2,
            // label 2 gets the text for the own side and label 1 the other.
            for (int side = 1; side <= kSides; ++side)
                setText(fmt::format("Text_zhenying{}", side), Language::get("factionbattle", side == own ? kOurs : kTheirs));
            for (const msg::WarSide& side : d.guilds()) {
                show(side.faction_id(), Resources, side.res_quanlity());
                show(side.faction_id(), Players, side.role_num());
                show(side.faction_id(), Points, side.res_point());
            }
        });
        on([this](const msg::s11755& d) {
            // Codes go on unchecked, since show() does nothing for one it doesn't know.
            for (const msg::WarScore& info : d.infos()) show(d.faction_id(), info.code(), info.val());
        });
    }

private:
    void show(int side, int score, int64_t value) {
        // Keeps a side that the layout lacks from asking for a control such as Text_renshu3.
        if (side < 1 || side > kSides) return;
        if (score == Players) setText(fmt::format("Text_renshu{}", side), std::to_string(value));
        if (score == Points) setText(fmt::format("Text_ziyuanshu{}", side), std::to_string(value));
        if (score != Resources) return;
        // Only resources have a goal, and so a bar. With 300 of 1200 the text reads 300/1200 and
        // the bar stands at 25 percent. The fallback of 1 prevents a division by zero when the
        // goal is missing.
        const int most = GetConfig("KfGuildWar")["conf"]["win_res_quanlity"].toInt(1);
        setText(fmt::format("Text_dianshu{}", side), fmt::format("{}/{}", value, most));
        getControl<ProgressBar>(fmt::format("Bar_{}", side)).setPercent(100.0F * static_cast<float>(value) / static_cast<float>(most));
    }
};

WINDOW("factionbattlesrv.FactionBattleSrvScore", FactionBattleSrvScore)
