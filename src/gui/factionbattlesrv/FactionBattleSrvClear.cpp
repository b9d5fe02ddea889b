// UI id 561: the record of a battle between guilds of two servers, with the way out. Opened with the result (msg::s11756) and the sides
// as they were told when the role entered (msg::s11753); without those it shows the ranking alone.
#include "controls/Countdown.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "ctrl/guild/FactionBattleSrvController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/factionbattle/BattleRow.h"

namespace {

// The record is drawn once, in the constructor, from the two messages in args; nothing is
// requested for it. The sorted ranks fill the list, and the same pass fills the separate own row
// when it meets the player. The button sends c11754 and closes the window, while the countdown
// after kStays seconds only closes it.
constexpr int kTheirs = 19, kOurs = 20, kCloses = 22;  // texts
constexpr int kBlue = 2, kMedals = 3, kStays = 15;  // kStays: seconds

}  // namespace

class FactionBattleSrvClear final : public UIer {
public:
    explicit FactionBattleSrvClear(const Args& args) : UIer("KuaFuBangZhan.BangZhanJieSuan"), row_(takeRow<Image>("Image_Diban1")) {
        const auto result = args.get<msg::s11756>();
        const auto entry = args.get<msg::s11753>(1);
        const auto& own = RoleController::getInstance();
        const auto word = [](int number) { return Language::get("factionbattle", number); };
        for (const msg::WarSide& side : entry.guilds()) {
            // The layout is addressed by side number, and only 1 and 2 are let through; another
            // number would ask for a label such as Text_name3.
            if (side.faction_id() != 1 && side.faction_id() != kBlue) continue;
            setText(fmt::format("Text_name{}", side.faction_id()), side.guild_name());
            setText(fmt::format("Text_mine{}", side.faction_id()), word(side.faction_id() == own.roleBaseVo.mode_ex_id ? kOurs : kTheirs));
        }
        // A copy, because the list is to be in order of seq and the message is const. Equal places
        // keep their order from the message.
        std::vector<msg::WarRank> ranks(result.ranks().begin(), result.ranks().end());
        std::ranges::stable_sort(ranks, {}, &msg::WarRank::seq);
        Node& ownRow = getControl("Image_Diban2");
        ownRow.setVisible(false);  // who came too late for a rank has none
        getControl<ListView>("ListView_1").setScrollBar(false);
        // The lambda refers to locals of this constructor, ownRow and own among them, so fill must
        // call it for every rank before it returns. The own row depends on that too: a player far
        // down the list is found only if all the rows are built.
        getControl<ListView>("ListView_1").fill(*row_, ranks, [&](Image& row, const msg::WarRank& one) {
            row.setPicture(one.faction_id() == kBlue ? "UIImages/bangpai_tab_lan.png" : "UIImages/bangpai_tab_hong.png");
            fill(row, one);
            // Role id and server are compared together, as the fighters come from two servers and
            // an id alone may not tell them apart.
            if (!own.isRole(one.rid(), one.srv_id())) return;
            ownRow.setVisible(true);
            fill(ownRow, one);
        });
        setControlTouch("Button_tuichu", [this] {
            FactionBattleSrvController::getInstance().c11754();
            close();
        });
        // Here ::fill is the global function that puts the seconds into the text; without the
        // colons the class's own fill(), which takes a row, would hide it. word is captured by
        // value, since the countdown runs on after the constructor has ended.
        countDown(
            *this, kStays, [this, word](int left) { setText("Text_tuichushijian", ::fill(word(kCloses), left)); }, [this] { close(); });
    }

private:
    // Used for the list and for the own row, so the player's line reads the same in both places.
    static void fill(Node& row, const msg::WarRank& one) {
        showBattleRow(row,
            {.rank = std::to_string(one.seq()),
                .hasMedal = one.seq() <= kMedals,
                .name = one.role_name(),
                .guild = one.guild_name(),
                .kills = one.kill_cnt(),
                .points = one.res_point(),
                .reward = std::to_string(one.contrib())});
    }
    std::unique_ptr<Image> row_;
};

WINDOW("factionbattlesrv.FactionBattleSrvClear", FactionBattleSrvClear)
