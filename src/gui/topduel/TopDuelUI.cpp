// The fourth tab of the arena's window: the own corps in the peak duel, its dan, today's rewards, and the search for opponents.
#include "controls/Countdown.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/social/TeamController.h"
#include "engine/base/Format.h"
#include "gui/arena/ContestPages.h"
#include "gui/topduel/CorpsParts.h"

namespace {

// Draws the tab from the controller's topDuelInfo and its matching state, in three parts that can
// be refreshed apart: the corps, the record with its rewards, and the match button. Controller
// events choose which part to redraw, and taps only send requests or open other windows. The
// constructor first sets up the events, then draws what is known, and asks for fresh data last.
constexpr int kUi = 522, kRewards = 576, kMyCorps = 577;  // windows
constexpr int kRanks = 3;  // a tab
constexpr int kBuyFight = 52201;  // a notice
constexpr int kFightsADay = 10, kStars = 5;
// Numbers of texts: Match, Matching and IsMatching count on from 1 and are 2, 3 and 4, so
// inserting a word among them would shift the rest.
enum Words { OnlyLeader = 1, Match, Matching, IsMatching, Found = 7, MyCorps = 8, JoinFirst = 16, FirstTier = 17 };
std::string word(int number) { return Language::get("topduel", number); }

}  // namespace

class TopDuelUI final : public UIer {
public:
    TopDuelUI() : UIer("DianFengDuiJue.DuiJue_jiemianxin") {
        setControlTouch("Button_wanfashuoming", [this] { add("topduel.TopDuelPlayTips"); });
        setControlTouch(
            "Button_zhandui", [this] { info().corps_id() ? void(UIManager::loadUILayer(kMyCorps)) : add("topduel.TopDuelCorpsCreate"); });
        setControlTouch("Button_paiming", [] { UIManager::loadUILayer(kRewards, Tag{kRanks}); });
        setControlTouch("Button_duijuejiangli", [] { UIManager::loadUILayer(kRewards); });
        setControlTouch("Button_jiacishu", [this] {
            // Takes the price from the config for the question. The callback captures the
            // controller rather than this tab, since the answer may come after the tab has closed.
            SysDialogNewBox::show({.msgId = kBuyFight,
                .params = {duel_.kContest.rows("confData")["buy_need_gold"].toText()},
                .callback = [&duel = duel_] { duel.c12227(); }});
        });
        setControlTouch(match_, &TopDuelUI::match);
        for (int i = 1; i <= TopDuelController::kCorpsFull; ++i)
            setControlTouch(getControl(place(i), "Image_xiaoren"), [this] { add("topduel.TopDuelCorpsApply"); });
        on(EVENT_TOPDUEL_INFO, [this] {
            showCorps();
            showRecord();
        });
        // A claimed reward or a bought fight leaves the members alone, so only the record is drawn
        // again.
        on(EVENT_TOPDUEL_REWARD, &TopDuelUI::showRecord);
        on(EVENT_TOPDUEL_BUY_COUNT, &TopDuelUI::showRecord);
        on(EVENT_TOPDUEL_MATCHING, &TopDuelUI::showMatching);
        showCorps();
        showRecord();
        showMatching();
        duel_.c12220();
    }

private:
    const msg::s12220& info() const { return duel_.topDuelInfo; }
    Node& place(int number) { return getControl(fmt::format("Panel_{}", number)); }
    void add(std::string_view panel) { UIManager::addPanel(*this, create(panel)); }

    void showCorps() {
        // Each place has three looks: Panel_weijiaru without a corps, Panel_yijiaru with a member,
        // and neither of them when the corps has a free place there.
        const bool isIn = info().corps_id();
        getControl("Image_duizhang").setVisible(isIn);
        getControl("Image_ditu").setVisible(isIn);
        getControl("Image_zuoweijiaru").setVisible(!isIn);
        showCorpsFlag(getControl<Image>("Image_ditu"), info().icon());
        setText(getControl("Button_zhandui"), "Text", word(isIn ? MyCorps : Found));
        for (int i = 1; i <= TopDuelController::kCorpsFull; ++i) {
            const bool isTaken = isIn && i <= info().members_size();
            getControl(place(i), "Panel_weijiaru").setVisible(!isIn);
            getControl(place(i), "Panel_yijiaru").setVisible(isTaken);
            // Places count from 1 and members from 0; isTaken also keeps the index inside the
            // list.
            if (isTaken) showCorpsMember(place(i), info().members(i - 1));
        }
    }

    void showRecord() {
        // The divisor is at least 1, so no fights give 0% instead of a division by zero. The
        // division drops the fraction: 2 wins in 3 fights show 66%.
        setText("Text_shenglv", fmt::format("{}%", 100 * info().win_cnt() / std::max(info().total_fight_cnt(), 1)));
        setText("Text_canyushu", std::to_string(info().total_fight_cnt()));
        setText("Text_jingyan", getShortNum(info().get_exp(), true));
        setText("Text_shengyucishu", std::to_string(info().surplus_cnt()));
        const int dan = info().dan_id();
        showDan(*this, duel_.kContest, getControl<Image>("Image_duanweibg"), dan, info().scores());
        // A dan without a tier in the config leaves the name as it is. Tier 3 reads text 19.
        if (const int tier = duel_.kContest.dan(dan)["group"].toInt()) setText("Text_duanweimingzi", word(FirstTier + tier - 1));
        // Dans come in groups of five, one star more each: dan 8 gives (8 - 1) % 5 + 1 = 3, so
        // stars 4 and 5 are grey. Dan 0 greys all of them.
        for (int star = 1; star <= kStars; ++star)
            getControl<Image>(fmt::format("Image_xing{}", star)).setGrey(!dan || (dan - 1) % kStars + 1 < star);
        // The bar ends at 10 fights, so further ones do not push it beyond its last goal.
        chests_.show(std::min(info().fight_cnt(), kFightsADay), joinGoals(duel_.kContest, duel_.fight_cnt_rws));
        GM::updateRedPoint(&getControl("Button_duijuejiangli"), duel_.hasExploitReward());
        match_.setEnabled(info().is_open() == 1);
    }

    // The checks run from the corps to the search to the team, and the first that fails tells its
    // reason and sends nothing.
    void match() {
        const auto& team = TeamController::getInstance();
        if (!info().corps_id()) return Message::showMsg(word(JoinFirst));
        if (duel_.isTopDuelMatching) return Message::showMsg(word(IsMatching));
        if (team.isTeamCreated() && !team.isTeamLeader()) return Message::showMsg(word(OnlyLeader));
        // A created team with a count of at most 1 goes by c12210. The leader of a larger team and
        // a role without a team both go by c12212.
        team.isTeamCreated() && team.getTeammateCount() <= 1 ? duel_.c12210() : duel_.c12212();
    }

    void showMatching() {
        // Stops the former countdown first, or two of them would write to the same button after a
        // second event.
        TimerTool::remove(matching_);
        // Captured by value in the countdown below, because that goes on running after this method
        // has returned.
        const auto tell = [this](std::string_view text) { setText(match_, "Text", text); };
        if (!duel_.isTopDuelMatching) return tell(word(Match));
        // Counted from the server's clock; an end that has already passed gives 0, not a negative
        // number.
        const int left = static_cast<int>(std::max<int64_t>(duel_.matchingEnds - GM::getCurServerTime(), 0));
        // Nothing happens when the count runs out: the caption changes back only when
        // showMatching() finds isTopDuelMatching cleared.
        matching_ = countDown(
            *this, left, [tell](int now) { tell(fmt::format("{}({})", word(Matching), now)); }, [] {});
    }

    TopDuelController& duel_ = TopDuelController::getInstance();
    Button& match_ = getControl<Button>("Button_pipei");
    GoalBar chests_{getControl("Bar_JiangLi"),
        {.uiId = kUi, .claim = [this](int fights) { duel_.c12214(TopDuelController::JoinReward, fights); }}, GoalBar::ByValue};
    Timer matching_;
};

WINDOW("topduel.TopDuelUI", TopDuelUI)
