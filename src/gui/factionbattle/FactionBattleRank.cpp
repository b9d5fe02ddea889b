// UI id 412: the record of a match in the guild league. When the match is over, it leads out of the field.
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/guild/FactionBattleController.h"
#include "ctrl/role/RoleController.h"
#include "gui/factionbattle/BattleRow.h"

namespace {

// The guilds' names and points are drawn at opening from the controller's _infoList, while the
// fighters are asked for with c11715 and come with EVENT_FACTION_BATTLE_RANK. The own row and the
// rows of the list then go through the same setItemInfo(), so they can't differ in form. The
// handler is registered before the request goes out.
constexpr int kNoRank = 9;  // a text
constexpr int kMedals = 3, kAtOnce = 5;  // rows of the list

}  // namespace

class FactionBattleRank final : public UIer {
public:
    // The first row of the layout is taken as a pattern and kept in row_; each row of the list is
    // a clone of it.
    FactionBattleRank() : UIer("BangPaiXiTong.LianSai_ZhanJi"), row_(takeRow<Image>("Image_Diban1")) {
        on(EVENT_FACTION_BATTLE_RANK, [this](const msg::s11715& d) {
            setItemInfo(own_, d.my_info());
            own_.setVisible(true);
            refreshList({d.tops().begin(), d.tops().end()});
        });
        setControlTouch("Button_tuichu", [this] {
            league_.c11704();
            close();
        });
        own_.setVisible(false);  // until the server has told it
        league_.c11715();
        initInfo();
        // Read once, at opening: whether the way out is offered depends on _isClear at that
        // moment.
        getControl("Button_tuichu").setVisible(league_._isClear);
    }

private:
    static int ownSide() { return RoleController::getInstance().roleBaseVo.mode_ex_id; }

    // The own guild stands first whatever its side number. For a player of side 2, entry 2 fills
    // Text_name1 and entry 1 fills Text_name2.
    void initInfo() {
        for (const auto& [side, guild] : league_._infoList) {
            setText(side == ownSide() ? "Text_name1" : "Text_name2", guild.guild_name);
            setText(side == ownSide() ? "Text_point1" : "Text_point2", std::to_string(guild.point));
        }
    }

    void setItemInfo(Node& row, const msg::BattleRank& d) {
        const int rank = d.rank_num();
        // The fighter's side may be absent from _infoList. The result is compared with end()
        // before its use below, and the guild's name then stays empty.
        const auto side = league_._infoList.find(d.mode_ex_id());
        const Value& awards = GetConfig("guildWar")["rankAward"];
        // Ranks count from 1 and the table from 0, so rank 1 reads entry 0. Rank 0 stands for no
        // rank and must not reach the table: 0 - 1 turned into size_t would be a huge index.
        const int honor = rank > 0 ? awards.at(static_cast<size_t>(rank - 1))["gwHonor"].toInt() : 0;
        showBattleRow(row,
            {.rank = rank ? std::to_string(rank) : Language::get("factionbattle", kNoRank),
                .hasMedal = rank >= 1 && rank <= kMedals,
                .name = d.role_name(),
                .guild = side == league_._infoList.end() ? "" : side->second.guild_name,
                .kills = d.kill_num(),
                .points = d.point(),
                .reward = honor ? std::to_string(honor) : ""});
        // Set for each row, so a fighter without honour shows neither the number nor its picture.
        getControl(row, "Image_rongyu").setVisible(honor > 0);
    }

    void refreshList(std::vector<msg::BattleRank> tops) {
        // Stable, so fighters of equal rank keep the order in which the message lists them.
        std::ranges::stable_sort(tops, {}, &msg::BattleRank::rank_num);
        // Counted before the call, because tops is moved into the lambda there. The order in which
        // arguments are evaluated isn't fixed, so tops.size() among them might see an emptied
        // vector.
        const int count = static_cast<int>(tops.size());
        getControl<ListView>("ListView_1")
            .fill(
                count,
                [this, tops = std::move(tops)](int at) {
                    const msg::BattleRank& one = tops[static_cast<size_t>(at)];
                    auto row = row_->cloneAs<Image>();
                    // Blue marks the player's own side and red the other, whichever numbers the
                    // sides have.
                    row->setPicture(one.mode_ex_id() == ownSide() ? "UIImages/bangpai_tab_lan.png" : "UIImages/bangpai_tab_hong.png");
                    setItemInfo(*row, one);
                    return row;
                },
                nullptr, kAtOnce, kAtOnce);
    }

    FactionBattleController& league_ = FactionBattleController::getInstance();
    std::unique_ptr<Image> row_;
    // Refers to a node of the layout that the base class has loaded by then; the row isn't owned
    // here.
    Node& own_ = getControl("Image_Diban2");
};

WINDOW("factionbattle.FactionBattleRank", FactionBattleRank)
