// What guilds win in the war, and for their places on the own server. The leader gives the guild's reward to a member from here.
#include "controls/RewardIcons.h"
#include "controls/Tabber.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/guild/FactionBattleSrvController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {

// Two tabs show rewards from the table KfGuildWar, one for the war and one for places on the own
// server. Both lists are built once at opening by showList(); changing tabs only switches their
// panels. kind_ remembers the open tab and decides what the button for giving rewards refers to,
// while the red points on the tabs come from FactionController.
constexpr int kGuild = 346, kAllot = 562;  // windows
constexpr int kPlace = 21, kNothing = 14;  // texts
// These values do several duties: they are compared with the tabs' tags and with is_kf() in
// s11757, and go to canAllot() and to the window kAllot. They can't be renumbered here alone.
constexpr int kOfWar = 1, kOfServer = 0;

}  // namespace

class FactionBattleSrvReward final : public UIer {
public:
    FactionBattleSrvReward() : UIer("KuaFuBangZhan.KuaFuJiangLi") {
        // The news may concern either tab. The points are redrawn in any case, the button only
        // when the news is about the open tab.
        on(EVENT_FACTION_BATTLE_SRV_REWARD_STATE, [this](const msg::s11757& d) {
            showDots();
            if (d.is_kf() == kind_) showButton();
        });
        setControlTouch("Button_fenpei", [this] { UIManager::loadUILayer(kAllot, kind_); });
        // The two tables differ in how they name a place and in the keys of their rewards, so both
        // are passed in. A row of the war has two lists, for the guild and for its members; a row
        // of the own server has one.
        showList(getControl("Panel_kuafu"), GetConfig("KfGuildWar")["kfRankRw"], [](const Value& row) { return row["rank_show"].text(); },
            {{"ListView_bangpai", "guild_rw"}, {"ListView_geren", "member_rw"}});
        showList(getControl("Panel_danfu"), GetConfig("KfGuildWar")["localRankRw"],
            [](const Value& row) { return fill(Language::get("factionbattle", kPlace), row["rankNum"].toInt()); },
            {{"ListView_bangpai", "guildRw"}});
        for (const char* tab : {"btnGroup1", "btnGroup"}) kinds_.addBtn(getControl(tab));
        kinds_.focusOn(0);
        showDots();
    }

private:
    // The rows for the server's level.
    void showList(Node& panel, const Value& table, const std::function<std::string(const Value&)>& placeOf,
        const std::vector<std::pair<const char*, const char*>>& lists) {
        const int lev = RoleController::getInstance().roleOtherVo.world_lev;
        std::vector<Value> rows;
        // Both bounds belong to the row: one from 40 to 59 is taken at level 59 and left out at
        // 60.
        for (const Value& row : table.items())
            if (row["worldLvMin"].toInt() <= lev && lev <= row["worldLvMax"].toInt()) rows.push_back(row);
        // The pattern row is taken out of the panel and belongs to this function, so it is gone
        // when the function ends. The list must have made its own copies by then.
        const auto row = getControl(panel, "Image_1").detach();
        row->setVisible(true);
        // The lambda refers to placeOf and lists, which the constructor passes as temporaries. It
        // must therefore run within this call and not later.
        getControl<ListView>(panel, "ListView_5").fill(*row, rows, [&](Node& line, const Value& one) {
            setText(line, "Text_paiming", placeOf(one));
            for (const auto& [list, key] : lists) {
                Node& place = getControl(line, list);
                const auto rewards = Reward::list(one[key]);
                // An empty list gets a word in the colour of the place's text, so the row doesn't
                // look unfilled.
                if (rewards.empty())
                    place.make<Label>(Language::get("common", kNothing), 22, getControl<Label>(line, "Text_paiming").textColor());
                else RewardIcons::in(place, rewards, kGuild);
            }
        });
    }

    // kind_ must be set before showButton(), which asks canAllot() for that kind.
    void choose(Node& tab) {
        kind_ = tab.tag();
        getControl("Panel_kuafu").setVisible(kind_ == kOfWar);
        getControl("Panel_danfu").setVisible(kind_ == kOfServer);
        showButton();
    }
    void showButton() {
        // One answer decides both whether the button can be pressed and whether it has a red
        // point.
        const bool isDue = FactionBattleSrvController::getInstance().canAllot(kind_);
        auto& button = getControl<Button>("Button_fenpei");
        button.setEnabled(isDue);
        GM::updateRedPoint(&button, isDue);
    }
    // Each tab has its own red point whichever is open, so a reward waiting behind the other tab
    // is seen as well.
    void showDots() {
        const auto& guild = FactionController::getInstance();
        GM::updateRedPoint(&getControl("btnGroup1"), guild.redPoint(FactionController::WarRewards));
        GM::updateRedPoint(&getControl("btnGroup"), guild.redPoint(FactionController::PlaceRewards));
    }

    int kind_ = kOfWar;
    Tabber kinds_{this, &FactionBattleSrvReward::choose};
};

WINDOW("factionbattlesrv.FactionBattleSrvReward", FactionBattleSrvReward)
