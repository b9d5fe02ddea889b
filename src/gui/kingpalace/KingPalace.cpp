// UI id 417, the king palace: whose guild holds it, who leads that guild, and what it gets. While there is no war between servers, its
// victories count: what they bring (418), and what it brings to end them (420).
#include "controls/Goals.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/role/RoleModelUtil.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/guild/KingPalaceController.h"
#include "engine/base/Format.h"

namespace {

// The windows draw on the palace controller, which keeps the last s13801 and the state of salary
// and rewards. The main page and the page of victories show what is known, request c13801 and draw
// again when the answer or a red tip comes. The page of ended streaks reads the stored message a
// single time, and the notice lives on the message it was opened with.
constexpr int kUi = 417, kGuild = 346, kStreak = 418, kStreakEnd = 420;  // windows
constexpr int kIcon = 120;
constexpr int kWins = 1, kNobody = 10, kTooLazy = 11;  // texts

const std::string& word(int number) { return Language::get("kingpalace", number); }
KingPalaceController& palace() { return KingPalaceController::getInstance(); }
void openWar(bool isBetweenServers) { UIManager::loadUILayer(kGuild, Tag{4, isBetweenServers ? 5 : 3}); }

}  // namespace

class KingPalaceUI final : public BaseWindow {
public:
    // Only the frame: its single page is KingFactionUI, named here as it is registered at the end.
    explicit KingPalaceUI(const Args& args) : BaseWindow(kUi, args) { navList = {{1, "kingpalace.KingFactionUI"}}; }
};

class KingFactionUI final : public UIer {
public:
    KingFactionUI() : UIer("WangZheShenDian.WangZheShenDian") {
        // During a war between servers the parts about victories give way to a hint. isWar_ is
        // initialised before this body runs, so it can be used here.
        for (const char* part : {"Button1_Lan", "Button2_Lan", "Image_bg", "TextLianSheng"}) getControl(part).setVisible(!isWar_);
        getControl("Text_srvtips").setVisible(isWar_);
        setControlOpen("Button1", kStreak);
        setControlOpen("Button2", kStreakEnd);
        setControlTouch("Button_ChaKan", [isWar = isWar_] { openWar(isWar); });
        // The button is also enabled for a member who has contributed too little. That touch sends
        // nothing and names the contribution needed instead.
        setControlTouch("Button_LingQu", [] {
            if (palace()._salaryState == KingPalaceController::Due) palace().c13802();
            else Message::showMsg(fill(word(kTooLazy), values()["limit_draw_contrib"].toInt()));
        });
        RewardIcons::in(getControl("ListViewTQ"), Reward::list(values()["show_items"]), kUi);
        RewardIcons::in(getControl("ListViewFL"), Reward::list(values()["show_salary_award"]), kUi);
        // The event is shared by many icons; only tips for icon 120 concern the palace.
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kIcon) refresh();
        });
        on(EVENT_KING_PALACE_INFO, [this](const msg::s13801& d) {
            setFactionInfo(d);
            refresh();
        });
        // Sets the buttons from the state already known, so they are right before the answer
        // comes. Names and figure follow with EVENT_KING_PALACE_INFO.
        refresh();
        palace().c13801();
    }

private:
    static const Value& values() { return GetConfig("guildKing")["valueConf"]; }

    // Shows the guild and its leader; gid 0 means that nobody holds the palace. It can run
    // repeatedly, as the info event may come more than once.
    void setFactionInfo(const msg::s13801& d) {
        const bool isHeld = d.gid() != 0;
        setText("TextMing", isHeld ? d.name() : word(kNobody));
        setText("Text_MingZi", isHeld ? d.head_name() : word(kNobody));
        setText("TextLianSheng", fill(word(kWins), d.win_times()));
        Node &figure = getControl("PanelPlayer"), &name = getControl("Text_MingZi");
        // Both are emptied before the early return, so that a former leader vanishes when the
        // palace falls vacant and a repeated message does not stack a second figure on the first.
        figure.removeChildren();
        name.removeChildren();
        if (!isHeld) return;
        constexpr float kTitleGap = 8;
        Appearances looks;
        for (const msg::Show& look : d.animates()) {
            const bool isTitle = look.key() == GameConfig::Look::RankTitle;
            // The rank title is passed to the figure as 0 and drawn as an icon beside the name
            // instead, so it does not appear twice. Other looks go through unchanged.
            looks.push_back({look.key(), isTitle ? 0 : look.val()});
            if (!isTitle || !look.val()) continue;
            auto* title = name.make<Image>(ResPathManager::getTouXianIcon(static_cast<int>(look.val())));
            title->setAnchor(1, 0.5f);
            // Anchored at its right edge, so the icon ends 8 to the left of the name, whatever its
            // width.
            title->setPosition(-kTitleGap, name.size().height / 2);
        }
        auto* leader = figure.add(RoleModelUtil::getBigModelByAnimates(d.career(), looks));
        leader->setScale(0.8f);
        leader->bind({});
    }

    // Called for red tips as well as for new info, since the salary can change without the holder
    // changing.
    void refresh() {
        const auto& state = palace();
        // Both conditions are needed: the guild must hold the palace, and the salary must be due
        // or withheld for lack of contribution. In other states the button is disabled.
        const bool canTake = state.isOfKings() &&
            (state._salaryState == KingPalaceController::Due || state._salaryState == KingPalaceController::TooLazy);
        getControl<Button>("Button_LingQu").setEnabled(canTake);
        GM::updateRedPoint(&getControl("Button_LingQu"), state._redPoint[KingPalaceController::SalaryDue]);
        // During a war between servers the red point on the victories is held back, as they do not
        // count then.
        GM::updateRedPoint(&getControl("Button1"), !isWar_ && state._redPoint[KingPalaceController::RewardDue]);
    }

    // Read once and fixed while the page is open, so the hidden parts, the red point and the way
    // to the war agree with each other.
    const bool isWar_ = Hooks::isBattleSrvOpen();
};

class KingFactionWinStreak final : public UIer {
public:
    KingFactionWinStreak() : UIer("WangZheShenDian.LianShengJiangLi") {
        setControlTouch("Button_FenPei", [this] { UIManager::addPanel(*this, create("kingpalace.KingFactionAssigned")); });
        // Red tips redraw this page too, because they can change whether there is a reward to give
        // away.
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == kIcon) show();
        });
        on(EVENT_KING_PALACE_INFO, [this](const msg::s13801&) { show(); });
        show();
        palace().c13801();
    }

private:
    // Builds the rows anew from the table at each call, then the line above them: "【guild】" with
    // its victories, or the text for nobody when gid is 0.
    void show() {
        const int times = palace().palace.win_times();
        std::vector<Goal> goals;
        for (const Value& row : GetConfig("guildKing")["winStreak"].items())
            goals.push_back(
                {.num = row["times"].toInt(), .rewards = Reward::list(row["award"]), .text = fill(word(kWins), row["times"].toInt())});
        rows_.show(goals);
        setText("Text_LianSheng",
            palace().palace.gid() ? fmt::format("【{}】{}", palace().palace.name(), fill(word(kWins), times)) : word(kNobody));
        // Button and red point follow the same condition, so the point shows exactly when the
        // button can be used.
        getControl<Button>("Button_FenPei").setEnabled(palace().canAllot());
        GM::updateRedPoint(&getControl("Button_FenPei"), palace().canAllot());
    }
    // Bound to this window's controls, which works because the base class has loaded the layout
    // before members are initialised.
    GoalRows rows_{*this, {.uiId = kStreak}};
};

class KingFactionWinEnd final : public UIer {
public:
    // Built entirely from the table and the last known s13801. It sends no request and listens to
    // no event, so it keeps its content until it is opened again.
    KingFactionWinEnd() : UIer("WangZheShenDian.LianShengZhongJie") {
        std::vector<Goal> goals;
        for (const Value& row : GetConfig("guildKing")["endStreak"].items())
            goals.push_back({.num = row["times"].toInt(),
                .rewards = Reward::list(row["award"]),
                .text = fmt::format("终结{}", fill(word(kWins), row["times"].toInt()))});
        rows_.show(goals);
        const msg::s13801& last = palace().palace;
        // With ended_times at 0 no streak has been broken yet, and a fixed text is shown;
        // otherwise the line names the winner, the beaten guild and the length of its streak.
        setText("Text_LianSheng",
            last.ended_times() ? fmt::format("【{}】终结了【{}】的{}", last.name(), last.ended_name(), fill(word(kWins), last.ended_times()))
                               : "尚无连胜被终结");
        // Here the state of the war is asked at the touch and not when the window opens.
        setControlTouch("Button_FenPei", [] { openWar(Hooks::isBattleSrvOpen()); });
    }

private:
    GoalRows rows_{*this, {.uiId = kStreakEnd}};
};

// The own guild has won. Opened with msg::s13807.
class KingFactionNoticeTips final : public UIer {
public:
    explicit KingFactionNoticeTips(const Args& args) : UIer("WangZheShenDian.ZhuangBeiBaoXiang") {
        const auto notice = args.get<msg::s13807>();
        setDialog();
        // The guild's name stands inside markup and is escaped, so that characters in it cannot
        // change the format.
        getControl<RichText>("Text_ShuoMing")
            .setText(fmt::format("恭喜<font color='#FFDC9A'>【{}】</font>取得{}，执掌王者神殿！<br/>本帮成员每日可领取俸禄",
                escapeMarkup(notice.name()), fill(word(kWins), notice.win_times())));
        RewardIcons::in(getControl("Row_BaoXiang"), Reward::list(GetConfig("guildKing")["valueConf"]["show_salary_award"]), kUi);
        setControlTouch("Button_QianWang", [this] {
            // The notice closes itself first, then the palace opens in its place.
            close();
            UIManager::loadUILayer(kUi);
        });
    }
};

WINDOW("kingpalace.KingPalaceUI", KingPalaceUI)
WINDOW("kingpalace.KingFactionUI", KingFactionUI)
WINDOW("kingpalace.KingFactionWinStreak", KingFactionWinStreak)
WINDOW("kingpalace.KingFactionWinEnd", KingFactionWinEnd)
WINDOW("kingpalace.KingFactionNoticeTips", KingFactionNoticeTips)
