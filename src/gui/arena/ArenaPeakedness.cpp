// The second tab of the arena's window: the own dan in the peak arena, today's rewards, and the search for an opponent.
#include "controls/Countdown.h"
#include "core/pop/AskOnce.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/contests/PeakednessController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/arena/ContestPages.h"
#include "gui/common/RoleFigure.h"

namespace {

constexpr int kUi = 522, kShop = 70, kRewards = 530, kLocalRanks = 531, kRules = 532;  // windows
constexpr int kHonourShelf = 5, kCrossRanks = 3;  // tabs
constexpr int kBuyFight = 52201;  // a notice
constexpr int kSearchSeconds = 30, kFightsADay = 10;
enum Words { Honour = 15, Search = 18, Searching = 19 };
std::string word(int number) { return Language::get("arena", number); }

}  // namespace

// The state of the contest lives in the controller; the window keeps only a search timer and the
// pending request. Taps send requests, and the controller's events call the narrowest redraw that
// suits them: show for everything, showMatch for the search button, showHonour for the purse.
class ArenaPeakedness final : public UIer {
public:
    ArenaPeakedness() : UIer("DianFengJingJi.DianFengJingJi") {
        setControlOpen("Button_wanfashuoming", kRules);
        // Looked up inside a panel, because the local and the cross-server panel both have
        // controls of the same name, such as Button_paihang.
        setControlTouch(getControl(local_, "Button_shangcheng"), [] { UIManager::loadUILayer(kShop, Tag{kHonourShelf}); });
        setControlTouch(getControl(local_, "Button_paihang"), [] { UIManager::loadUILayer(kLocalRanks); });
        setControlTouch(getControl(cross_, "Button_jingjijiangli"), [] { UIManager::loadUILayer(kRewards); });
        setControlTouch(getControl(cross_, "Button_paihang"), [] { UIManager::loadUILayer(kRewards, Tag{kCrossRanks}); });
        setControlTouch("Button_jiacishu", [this] {
            // The callback holds the controller rather than this, so it does not depend on the
            // window still being there when the player confirms.
            SysDialogNewBox::show({.msgId = kBuyFight,
                .params = {peak_.kContest.rows("confData")["buy_need_gold"].toText()},
                .callback = [&peak = peak_] { peak.c12289(); }});
        });
        // One button starts and ends the search. Ending is tested first and does not ask whether
        // the arena is open, so a search can still be called off after closing time.
        setControlTouch(match_, [this] {
            if (peak_.isPeakednessMatching) ask_([this] { peak_.c12281(); });
            else if (peak_.peakednessInfo.is_open() == 1) ask_([this] { peak_.c12280(); });
        });
        on([this](const msg::s12280&) { ask_.answered(); });
        on([this](const msg::s12281&) { ask_.answered(); });
        on(EVENT_PEAKEDNESS_INFO, &ArenaPeakedness::show);
        on(EVENT_PEAKEDNESS_GETREWARD, &ArenaPeakedness::show);
        on(EVENT_PEAKEDNESS_BUY_COUNT, &ArenaPeakedness::show);
        on(EVENT_PEAKEDNESS_MATCH_BEGIN, &ArenaPeakedness::showMatch);
        on(EVENT_PEAKEDNESS_MATCH_CANCLE, &ArenaPeakedness::showMatch);
        on(EVENT_ROLE_ASSETS_CHANGE, &ArenaPeakedness::showHonour);
        showRoleFigure(getControl("Panel_WoFang"));
        show();
        // Sent after the handlers are registered and the known state is drawn, so the window is
        // not blank while it waits.
        peak_.c12283();
    }

private:
    void show() {
        const msg::s12283& info = peak_.peakednessInfo;
        const Value& dan = peak_.kContest.dan(info.dan_id());
        local_.setVisible(!peak_.isCrossServer());
        cross_.setVisible(peak_.isCrossServer());
        // Both panels are filled though only one is visible, so the texts are right whichever is
        // shown.
        for (Node* panel : {&local_, &cross_}) {
            setText(*panel, "Text_canyushu", std::to_string(info.fight_cnt()));
            setText(*panel, "Text_jingyan", getShortNum(info.get_exp(), true));
        }
        // Whole-number division rounds down: 2 wins in 3 fights show 66%. The max avoids a
        // division by zero before the first fight, which then shows 0%.
        setText("Text_shenglv", fmt::format("{}%", 100 * info.win_cnt() / std::max(info.total_fight_cnt(), 1)));
        setText("Text_shengyucishu", std::to_string(info.surplus_cnt()));
        GM::updateRedPoint(&getControl("Button_jingjijiangli"), peak_.hasExploitReward());
        showHonour();

        setText("Text_mingzi", dan["danName"].text());
        showDan(*this, peak_.kContest, getControl<Image>("Image_duanwei"), info.dan_id(), info.scores());
        setText("Text_rongyujiangli", fill(word(Honour), dan["honor"].toInt()));
        const int status = info.dan_rw_status();
        // The dan's reward and the chests share the request c12282: its first argument tells them
        // apart, and the second is 0 here but the number of fights for a chest.
        showClaimButton(getControl<Button>("Button_lingqu"),
            {.state = goalState(status == ContestConfig::Due, status == ContestConfig::Claimed)},
            {.claim = [this](int) { peak_.c12282(PeakednessController::DanReward, 0); }, .early = "领  取"});
        // Fights beyond the tenth do not move the bar: 13 count as 10.
        chests_.show(std::min(info.fight_cnt(), kFightsADay), joinGoals(peak_.kContest, peak_.fight_cnt_rws));
        showMatch();
    }

    void showHonour() {
        for (Node* panel : {&local_, &cross_})
            setText(*panel, "Text_rongyu", std::to_string(RoleController::getInstance().roleAssetsVo.assist));
    }

    // A search ends by itself, unless the server has found somebody.
    void showMatch() {
        const bool isSearching = peak_.isPeakednessMatching;
        // Bright under the same conditions as those under which a tap does something.
        match_.setBright(isSearching || peak_.peakednessInfo.is_open() == 1);
        // show comes here with every update, and a running countdown must not start again: with 12
        // seconds left it goes on from 12.
        if (isSearching && searching_) return;
        TimerTool::remove(searching_);
        // Reached when a search has ended or none was running; the timer is already removed, so it
        // cannot write over the title.
        if (!isSearching) return match_.setTitle(word(Search));
        const auto tell = [this](int left) { match_.setTitle(fill(word(Searching), left)); };
        // At zero the window itself asks to end the search, without ask_, as no tap is involved.
        // The button reads 0 until the matching flag is cleared and an event brings showMatch
        // back, which restores the title.
        searching_ = countDown(*this, kSearchSeconds, tell, [this, tell] {
            tell(0);
            peak_.c12281();
        });
    }

    PeakednessController& peak_ = PeakednessController::getInstance();
    // References into the layout, which the base has loaded before these are initialised. They are
    // bound before the constructor's body runs, though declared below it.
    Node &local_ = getControl("Panel_danfu"), &cross_ = getControl("Panel_kuafu");
    Button& match_ = getControl<Button>("Button_pipei");
    GoalBar chests_{getControl("Bar_JiangLi"),
        {.uiId = kUi, .claim = [this](int fights) { peak_.c12282(PeakednessController::JoinReward, fights); }}, GoalBar::ByValue};
    Timer searching_;
    const AskOnce ask_{*this};  // or a second tap would end the search at once
};

WINDOW("arena.ArenaPeakedness", ArenaPeakedness)
