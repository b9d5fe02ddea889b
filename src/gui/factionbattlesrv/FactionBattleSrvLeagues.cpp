// The war between servers in the guild's window: first the sixteen guilds that take part, then who meets whom, and the way in.
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/guild/FactionBattleSrvController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"

namespace {

// Both windows send c11751 at opening and get the answer as EVENT_FACTION_BATTLE_SRV_INFO, and the
// status in it decides which of them uses it. With status 0 the first window names the guilds that
// take part; with any other the second shows the pairs of four leagues. Each registers its handler
// before asking.
constexpr int kPalace = 417;  // a window
constexpr int kNobody = 2, kTonight = 5, kOtherDay = 14;  // texts
constexpr int kSaturday = 6;

const std::string& word(int number) { return Language::get("factionbattle", number); }

}  // namespace

class FactionBattleSrvMain final : public UIer {
public:
    FactionBattleSrvMain() : UIer("KuaFuBangZhan.BangZhanQian") {
        on(EVENT_FACTION_BATTLE_SRV_INFO, [this](const msg::s11751& d) {
            // A status other than 0 belongs to the table of battles, and this window then leaves
            // its names as they are.
            if (d.status()) return;
            // The guild's seq chooses the label. find is used so that a number without a label is
            // passed over.
            for (const msg::WarGuild& guild : d.guilds())
                if (auto* name = find<Label>(fmt::format("Text_Name_{}", guild.seq()))) name->setText(guild.gname());
        });
        // The day comes from the server's time turned into a local date, not from the device's
        // clock. tm_wday counts from Sunday as 0, so Saturday is 6. The text is chosen once, at
        // opening.
        setText("Text_ShiJian_RiQi", word(Clock::local(GM::getCurServerTime()).tm_wday == kSaturday ? kTonight : kOtherDay));
        setControlOpen("Button_WangZheShenDian", kPalace);
        getControl<Button>("Button_JiaRuZhanChang").setEnabled(false);  // there is nothing to join yet
        FactionBattleSrvController::getInstance().c11751();
    }
};

class FactionBattleSrvVSTable final : public UIer {
public:
    FactionBattleSrvVSTable() : UIer("KuaFuBangZhan.BangZhanShi") {
        // war is a reference to the controller, so the button's lambda, which captures it, still
        // reaches the controller itself after this constructor has ended.
        auto& war = FactionBattleSrvController::getInstance();
        on(EVENT_FACTION_BATTLE_SRV_INFO, [this](const msg::s11751& d) {
            // The counterpart of the test in the other window: status 0 brings no pairs to show.
            if (!d.status()) return;
            show("Image_shenji", d.shen_battles());
            show("Image_xianji", d.xian_battles());
            show("Image_tianji", d.tian_battles());
            show("Image_diji", d.di_battles());
        });
        setControlTouch("Button_JiaRuZhanChang", [&war] { war.c11753(); });
        setControlOpen("Button_WangZheShenDian", kPalace);
        GM::updateRedPoint(&getControl("Button_JiaRuZhanChang"), war.attend);
        war.c11751();
    }

private:
    // Fills the four places of one league, and is called once for each of the four leagues. Places
    // without a guild get the text kNobody, so names from an earlier answer don't remain.
    void show(std::string_view league, const google::protobuf::RepeatedPtrField<msg::WarBattle>& battles) {
        constexpr int kPlaces = 4;
        Node& panel = getControl(league);
        for (int place = 0; place < kPlaces; ++place) {
            // Two battles of two sides make four places: place 2 is battle 1, side 0, and goes to
            // Text_3.
            const int battle = place / 2, side = place % 2;
            // The battle's index is tested first, because guilds_size() may be read only from a
            // battle that exists.
            const bool isKnown = battle < battles.size() && side < battles[battle].guilds_size();
            setText(panel, fmt::format("Text_{}", place + 1), isKnown ? battles[battle].guilds(side).gname() : word(kNobody));
        }
    }
};

WINDOW("factionbattlesrv.FactionBattleSrvMain", FactionBattleSrvMain)
WINDOW("factionbattlesrv.FactionBattleSrvVSTable", FactionBattleSrvVSTable)
