// The guilds of the server, and the way into one. UI id 490 shows them in a window.
#include "controls/RankList.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {

// Pages through the guilds and takes the player into one. guilds_ asks for a page through c11401,
// and the answer comes back as an event to add. From there showRow fills the rows and hands them
// to tabber_, whose choice goes to choose. That keeps the guild in chosen_, from which the apply
// button takes the ids it sends. Both ways of applying share ask_, so the answer to either one
// releases it. FactionJoin is the frame that holds the list.
constexpr int kIcon = 104;

// The groups of the league, by four guilds each; nothing for those below.
std::string groupOf(int seq) {
    // Indexes are texts of the "faction" table. With the battle servers open there are four
    // groups, else two: seq 6 gives at = 1, so text 65 or 51, while seq 9 gives at = 2, which is
    // text 50 or nothing.
    constexpr int kOwn[] = {50, 51}, kBetweenServers[] = {64, 65, 50, 51};
    const bool isOn = Hooks::isBattleSrvOpen();
    const int at = seq <= 4 ? 0 : (seq - 1) / 4;
    // A seq below 1 has no group while the battle servers are open. Otherwise it falls into the
    // first one, because at is 0 for whatever is not above 4.
    if (isOn && seq < 1) return "";
    return at < (isOn ? 4 : 2) ? Language::get("faction", isOn ? kBetweenServers[at] : kOwn[at]) : "";
}

}  // namespace

class FactionList final : public UIer {
public:
    FactionList() : UIer("BangPaiXiTong.JiaRuBangPai_Main") {
        getControl<ListView>("ListView_1").setScrollBar(false);
        getControl<ListView>("ListView_2").setScrollBar(false);
        on(EVENT_FACTION_LIST_INFO, &FactionList::add);
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kIcon) showRedPoint();
        });
        setControlTouch("ButtonShenQingRuBang", [this] {
            // Without a chosen guild the tap does nothing. The server id goes along with gid.
            if (chosen_) ask_([this] { faction_.c11402(chosen_->gid(), chosen_->gsrv_id()); });
        });
        setControlTouch("ButtonYiJianShenQing", [this] { ask_([this] { faction_.c11407(); }); });
        setControlTouch("ButtonChuangJianBangPai", [this] { UIManager::addPanel(*this, create("faction.FactionCreate")); });
        on([this](const msg::s11402&) { ask_.answered(); });
        on([this](const msg::s11407&) { ask_.answered(); });
        getControl("Row_AnNiu").setVisible(!RoleController::getInstance().isInFaction());
        showRedPoint();
        // Comes last, so that the handler for EVENT_FACTION_LIST_INFO is in place before the first
        // page is wanted.
        guilds_.show(0);
    }

private:
    void showRedPoint() { GM::updateRedPoint(&getControl("ButtonYiJianShenQing"), faction_.redPoint(FactionController::NoFaction)); }

    void add(const FactionListInfo& info) {
        if (info.type != 1) return;
        // Set before the rows are added, since showRow reads it to decide between group and power.
        isWarBefore_ = info.is_war_before;
        // The server counts pages from 0 and guilds_ from 1: page 0 goes in as 1, and the callback
        // of guilds_ takes the 1 off again before it asks.
        guilds_.add(0, info.page + 1, info.total_page + 1, info.list);
        getControl("TextKong").setVisible(info.list.empty());
    }

    void showRow(Node& row, const msg::GuildEntry& guild) {
        setText(row, "TextName", guild.name());
        const bool hasMedal = guild.view_seq() <= 3;
        auto& medal = getControl<Image>(row, "ImageRank");
        medal.setVisible(hasMedal);
        // The first three places get a medal in place of the number. A view_seq below 1 also
        // counts as one of them and is raised to 1, so that the path names icon 1.
        if (hasMedal) medal.setPicture(fmt::format("UIImages/common_ranking_icon_{}.png", std::max(guild.view_seq(), 1)));
        getControl(row, "TextRank").setVisible(!hasMedal);
        setText(row, "TextRank", std::to_string(guild.view_seq()));
        const std::string group = isWarBefore_ ? groupOf(guild.seq()) : "";
        setText(row, "TextBangZhuName", group.empty() ? std::to_string(guild.power_sum()) : group);
        // The count is cut to the maximum: 52 members of 50 show as 50/50.
        setText(row, "TextRenShu", fmt::format("{}/{}", std::min(guild.role_count(), guild.role_max()), guild.role_max()));
        // choose reads the guild back from the row, so the data goes in before tabber_ gets the
        // row.
        row.setData(guild);
        tabber_.addBtn(row);
    }

    void choose(Node& row) {
        // chosen_ holds a guild of its own, so the apply button does not depend on the row still
        // being there. The reference is good until the next choice.
        const msg::GuildEntry& guild = chosen_.emplace(*row.data<msg::GuildEntry>());
        auto& aim = getControl<ListView>("ListView_2");
        aim.clear();
        auto text = std::make_unique<RichText>(escapeMarkup(guild.aim()), 20);
        text->setWidth(aim.size().width);
        aim.push(std::move(text));
        const auto& role = RoleController::getInstance();
        // Without isMet the label keeps its colour. With it the value turns green when the player
        // meets the limit and red when not; a limit that is met exactly counts as met.
        const auto show = [this](const char* panel, const std::string& value, std::optional<bool> isMet = {}) {
            auto& label = getControl<Label>(getControl(panel), "Text");
            label.setText(value);
            if (isMet) label.setTextColor(*isMet ? GameConfig::GREEN : GameConfig::RED);
        };
        show("PanelMingzi", guild.name());
        show("PanelDengji", std::to_string(guild.lev()));
        show("PanelBangZhu", guild.head_name());
        show("PanelZhanLi", std::to_string(guild.power_limit()), role.roleInfoVo.power >= guild.power_limit());
        show("PanelDengji1", RoleController::getTextLev(guild.lev_limit()), role.roleBaseVo.lev >= guild.lev_limit());
    }

    FactionController& faction_ = FactionController::getInstance();
    Tabber tabber_{this, &FactionList::choose};
    // Stands after tabber_, which showRow uses. The row "ImageCell" is taken out of the layout as
    // the pattern for the guilds.
    RankList<msg::GuildEntry> guilds_{getControl<ListView>("ListView_1"), takeRow<Button>("ImageCell"),
        [this](Node& row, const msg::GuildEntry& guild) { showRow(row, guild); },
        [](int, int page) { FactionController::getInstance().c11401(page - 1); }};
    std::optional<msg::GuildEntry> chosen_;
    AskOnce ask_{*this};
    bool isWarBefore_ = false;
};

class FactionJoin final : public UIer {
public:
    FactionJoin() : UIer("BangPaiXiTong.JiaRuBangPai") {
        getControl("Panel_LieBiao").add(create("faction.FactionList", {}, this))->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
    }
};

WINDOW("faction.FactionList", FactionList)
WINDOW("faction.FactionJoin", FactionJoin)
