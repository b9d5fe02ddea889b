// The guild's page: what it is, who belongs to it, and what the role may do there.
#include <algorithm>

#include "controls/Tabber.h"
#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/common/PlayerMenu.h"

namespace {

constexpr int kIcon = 104, kList = 490, kRedPacks = 473;

}  // namespace

class FactionInfoBaseUI final : public UIer {
public:
    FactionInfoBaseUI() : UIer("BangPaiXiTong.XinXi"), row_(takeRow<Button>("Button_Hang")) {
        opens("Button_GaiMing", "faction.FactionRename");
        opens("Button_ZongZhi", "faction.FactionAim");
        opens("Button_ShenQing", "faction.FactionMemberApply");
        opens("Button_LiShi", "faction.FactionHistory");
        opens("Button_ZhiWei", "faction.FactionPositions");
        setControlOpen("Button_HongBao", kRedPacks);
        setControlOpen("Button_LieBiao", kList);
        // Signing in, upgrading and recruiting share one ask_, and the answer to each reports back
        // to it below. Another request sent this way needs its own answered() as well, or ask_
        // would not learn that it is over.
        setControlTouch("Button_QianDao", [this] { ask_([this] { faction_.c11452(); }); });
        setControlTouch("Button_ShengJi", [this] { ask_([this] { faction_.c11417(); }); });
        setControlTouch("Button_ZhaoMu", [this] { ask_([this] { faction_.c11432(); }); });
        setControlTouch("Button_TuiChu", [this] {
            // Leaving waits for a yes. The callback fetches the controller itself and does not
            // hold the window, which may be gone by then.
            SysDialogNewBox::show(
                {.msg = "确定离开帮派吗？", .type = SysDialogNewBox::YesNo, .callback = [] { FactionController::getInstance().c11409(); }});
        });
        on([this](const msg::s11452&) { ask_.answered(); });
        on([this](const msg::s11417&) { ask_.answered(); });
        on([this](const msg::s11432&) { ask_.answered(); });

        // Several events lead to the same redrawing of the upper part. The handler for red dots
        // copies this object, as the local ends with the constructor.
        const Refresh info(*this, [this] { showInfo(); });
        on(EVENT_FACTION_INFO_DETAIL, info);
        on(EVENT_ROLE_BASE_CHANGE, info);
        on(EVENT_FACTION_SIGN_ON, info);
        on(EVENT_MAINUI_RED_TIPS, [info](const MainUIRedTips& tips) {
            // The event also comes for other icons, which do not concern this page.
            if (tips.id == kIcon) info();
        });
        // The list of members is redrawn apart from the rest, so a change of the guild's funds,
        // say, does not sort and fill it again.
        const Refresh members(*this, [this] { showMembers(); });
        for (const auto& changed :
            {EVENT_FACTION_MEMBERS, EVENT_FACTION_KICK_MEMBER, EVENT_FACTION_MEMBER_JOB_CHANGE, EVENT_FACTION_FORBID_TALK})
            on(changed, members);

        // The order of adding gives each button its index, which showMembers() turns into a key:
        // career, level, position, power and the week's contribution, from 0 to 4. The start is 2,
        // the position.
        for (int i = 1; i <= 5; ++i) sorts_.addBtn(getControl(fmt::format("Button_{}", i)));
        sorts_.focusOn(2);
        // Shows what the controller already holds, then asks for fresh data, whose arrival redraws
        // the page through the events above.
        showInfo();
        shownAgain();
    }

    void shownAgain() override {
        faction_.c11405();
        faction_.c11406();
    }

private:
    // The handler keeps the bare pointer to the module's name, so it has to be a literal or
    // something else that lasts.
    void opens(std::string_view button, const char* module) {
        setControlTouch(button, [this, module] { UIManager::addPanel(*this, create(module)); });
    }
    // The label has the same name in each row, so it is looked up within the row and not in the
    // whole window.
    void say(const char* row, const std::string& text) { setText(getControl(row), "Text", text); }

    void showInfo() {
        using F = FactionController;
        const msg::s11405& info = faction_.factionInfo;
        const RoleBaseVo& own = RoleController::getInstance().roleBaseVo;
        const Value& stages = GetConfig("guildStage");
        // A level without a row after it is the highest. Then there is no further goal for the
        // fund, and no upgrade to offer.
        const bool hasNext = static_cast<bool>(stages[info.lev() + 1]);
        setText("Text_Name", info.name());
        say("Row_DengJi", fmt::format("{}级", info.lev()));
        say("Row_PaiMing", std::to_string(info.view_seq()));
        say("Row_BangZhu", info.head_name());
        say("Row_RenShu", fmt::format("{}/{}", info.role_count(), info.role_max()));
        // The goal stands in the row of the current level: with a fund of 500 and a needFund of
        // 2000 it reads 500/2000, and at the highest level just 500.
        say("Row_ZiJin",
            hasNext ? fmt::format("{}/{}", info.fund(), stages[info.lev()]["needFund"].toInt64()) : std::to_string(info.fund()));
        say("Row_ZhiWei", GameConfig::FactionJobName(own.guild_position));
        auto& aim = getControl<ListView>("ListView_ZongZhi");
        aim.clear();
        // The aim is written by players, so it is escaped before it becomes rich text. The list is
        // emptied first, or each refresh would add another copy.
        auto text = std::make_unique<RichText>(escapeMarkup(info.aim()), 20);
        text->setWidth(aim.size().width);
        aim.push(std::move(text));

        // Renaming depends on being first in the guild, while the buttons below follow rights that
        // the controller looks up.
        getControl("Button_GaiMing").setVisible(own.guild_position == 1);
        getControl("Button_ShengJi").setVisible(hasNext && faction_.hasRight("upgrade_guild"));
        getControl("Button_ZongZhi").setVisible(faction_.hasRight("change_aim"));
        getControl("Button_ShenQing").setVisible(faction_.hasRight("look_apply"));
        getControl("Button_LiShi").setVisible(faction_.hasRight("look_history"));
        getControl("Button_ZhaoMu").setVisible(faction_.hasRight("guild_broadcast"));
        auto& sign = getControl<Button>("Button_QianDao");
        sign.setEnabled(!faction_.isSignOn() && own.lev >= guildValue("sign_lev_min").toInt());
        // Having signed in goes before the level. If the least level is 30, a role at 25 reads
        // "30级签到" on a disabled button.
        sign.setTitle(faction_.isSignOn()                       ? "已签到"
                : own.lev >= guildValue("sign_lev_min").toInt() ? "签  到"
                                                                : fmt::format("{}级签到", guildValue("sign_lev_min").toInt()));
        for (const auto& [button, red] : {std::pair("Button_QianDao", F::SignOn), {"Button_ShenQing", F::Applications},
                 {"Button_HongBao", F::RedPacks}, {"Button_ShengJi", F::Upgrade}})
            GM::updateRedPoint(&getControl(button), faction_.redPoint(red));
    }

    // The index can be ignored, because showMembers() asks the tabs for it. That way a redraw
    // after an event keeps the chosen order.
    void sort(int) { showMembers(); }
    void showMembers() {
        // Index 2 has no case of its own and falls to the default, the position. Each key is
        // widened to int64_t, so that one function can return them all.
        const auto keyOf = [by = sorts_.curIndex()](const FactionMember& one) -> int64_t {
            switch (by) {
                case 0: return one.careerSort;
                case 1: return one.role.lev();
                case 3: return one.role.power();
                case 4: return one.role.contrib_weekly();
                default: return one.factionJobSort;
            }
        };
        // A copy is sorted, which leaves the controller's own order alone. Sorting is descending
        // and stable: members with equal keys stay in the order the controller has them.
        auto members = faction_.factionMemberList;
        std::ranges::stable_sort(members, std::greater(), keyOf);
        // The last argument tells whose row it is by the role's id together with its server's, as
        // the id alone may not be unique across servers.
        getControl<ListView>("ListView")
            .fill(
                *row_, members,
                [this](Node& row, const FactionMember& one) {
                    const msg::GuildMember& who = one.role;
                    auto& name = getControl<Label>(row, "Text_Name");
                    name.setText(who.name() + (who.is_banned() ? "（禁言）" : ""));
                    name.setTextColor(who.is_online() ? GameConfig::WHITE : GameConfig::GREY);
                    setText(row, "Text_ZhiYe", CareerConfig::getCareerName(who.career(), who.career_sub()));
                    RoleController::showRoleLev(&getControl<Label>(row, "Text_DengJi"), who.lev());
                    setText(row, "Text_ZhiWei", GameConfig::FactionJobName(who.position()));
                    setText(row, "Text_ZhanLi", getShortNum(who.power()));
                    setText(row, "Text_GongXian", std::to_string(who.contrib_weekly()));
                    // The member is captured by value, since it is part of the local copy that
                    // ends with this method. The row is held by reference and gives the menu its
                    // place.
                    setControlTouch(row, [this, &row, who] { showMenu(row, who); });
                },
                [](const FactionMember& one) { return std::pair(one.role.rid(), one.role.srv_id()); });
    }

    // What the own position lets it do with the member comes last.
    void showMenu(const Node& row, const msg::GuildMember& who) {
        using P = PlayerActions;
        const auto& own = RoleController::getInstance();
        // There is no menu for oneself.
        if (own.isRole(who.rid(), who.srv_id())) return;
        std::vector<int> list{P::chat, P::check_info, P::add_friend, P::invite_team};
        // A larger number is a lower position, so these entries appear just for members below the
        // role: at 2 it may act on a 3, but not on another 2 or on the 1. Each entry needs its
        // right besides.
        if (who.position() > own.roleBaseVo.guild_position) {
            if (faction_.hasRight("change_position")) list.push_back(P::appoint);
            // One entry serves both ways: a silenced member can be given speech back, another can
            // be silenced.
            if (faction_.hasRight("chat_ban")) list.push_back(who.is_banned() ? P::reban_talk : P::ban_talk);
            if (faction_.hasRight("kick_member")) list.push_back(P::expel);
        }
        // The menu is placed at the middle of the row's upper edge, converted to the screen's
        // coordinates because it is not part of the list.
        PlayerMenu::show({.rid = who.rid(),
                             .srv_id = who.srv_id(),
                             .name = who.name(),
                             .lev = who.lev(),
                             .career = who.career(),
                             .face_id = who.face_id(),
                             .is_online = who.is_online() == 1},
            row.toScreen({row.size().width / 2, row.size().height}), 0, std::move(list));
    }

    FactionController& faction_ = FactionController::getInstance();
    std::unique_ptr<Node> row_;
    // Calls sort() on this window when another button is chosen. The buttons themselves are added
    // in the constructor.
    Tabber sorts_{this, &FactionInfoBaseUI::sort};
    AskOnce ask_{*this};
};

WINDOW("faction.FactionInfoBaseUI", FactionInfoBaseUI)
