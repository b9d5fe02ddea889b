// What recharges bring after a server's opening: by the sum of all, and by that of each day since the role's creation.
#include <algorithm>

#include "controls/Goals.h"
#include "controls/RewardIcons.h"
#include "core/config/ItemConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "gui/activity/ActivityPage.h"
#include "gui/common/PrizePreview.h"

using namespace GameConfig;

namespace {

// Shows two recharge activities: one with a gift for each day and a grand prize for days reached,
// the other with tiers by the sum of all recharges. The daily page stores no state and draws from
// each s12589 message, which it requests on opening. The total page reads the sum and the claimed
// tiers from RechargeActController and draws again at its event. Both turn config rows into goals
// whose number, a day or an amount of gold, is what a claim sends back.
constexpr int kRecharge = 303;
OpenServerController& opening() { return OpenServerController::getInstance(); }

}  // namespace

class OpenDailyTotalRecharge final : public ActivityPage {
public:
    OpenDailyTotalRecharge() : ActivityPage("KaiFuKuangHuan.LeiJiChongZhi", 0) {
        setControlOpen("Button_ChongZhi", kRecharge);
        on(EVENT_BIG_TOTAL_RECHARGE, [this](const msg::s12589& d) { show(d); });
        countDown(GM::getCurServerTime() + opening().getOpenActivityTime2(openServerID::dailyTotalRecharge));
        // An empty message draws the whole page from the config at once. The request below then
        // brings the real state through the event; a claim uses the same call, but with the day
        // and 1.
        show({});
        opening().c12589(0, 0);
    }

private:
    static constexpr int kWindow = 520;
    static const Value& days() { return GetConfig("open")["bigSumChargeDay"]; }

    void show(const msg::s12589& d) {
        std::vector<Goal> goals;
        for (const Value& row : days().items()) {
            const int num = row["day"].toInt();
            // The message need not list every day. A missing one becomes a default RechargeDay, so
            // its row still appears, with 0 gold.
            const auto found = std::ranges::find(d.list(), num, &msg::RechargeDay::day);
            const msg::RechargeDay day = found == d.list().end() ? msg::RechargeDay() : *found;
            // The first argument is true for claimed days too, so the second is needed to tell
            // them from those that are due.
            goals.push_back({num, goalState(day.status() != OpenServerController::Early, day.status() == OpenServerController::Claimed),
                Reward::list(row["reward"]),
                fmt::format("{}<br/>({}/{})", fill(Language::get("openServer", 18), num, row["gold"].toInt64()), day.gold(),
                    row["gold"].toInt64())});
        }
        // Days that are over stand last.
        std::ranges::stable_partition(goals, [now = GM::getCurServerTime()](const Goal& goal) {
            return now < opening().roleDays.calcActivityOpenTime(openServerID::dailyTotalRecharge, goal.num + 1);
        });
        goals_.show(goals);
        showGrandPrize(d);
    }

    // The next one that is still to be reached, else the last.
    void showGrandPrize(const msg::s12589& d) {
        const auto& prizes = GetConfig("open")["bigSumChargeAcc"].items();
        // prizes.back() below needs at least one row.
        if (prizes.empty()) return;
        // A prize counts as reached if its day is in day_list. With prizes for days 1, 3 and 7 and
        // only 1 in the list, the one for day 3 is shown.
        const auto next = std::ranges::find_if(
            prizes, [&d](const Value& row) { return std::ranges::find(d.day_list(), row["day"].toInt()) == d.day_list().end(); });
        const Value& prize = next == prizes.end() ? prizes.back() : *next;
        setText("Text_Day", fill(Language::get("openServer", 1), prize["day"].toInt()));
        const auto icons = RewardIcons::in(getControl("ListView_Show"), Reward::list(prize["reward"]), kWindow);
        // The name is that of the first reward; without icons there is no front() to read, so the
        // text is emptied.
        setText("Text_Award", icons.empty() ? "" : ItemConfig::infoOf(icons.front()->bid()).name);
        highlightPrizes(icons, prize["showItem"], prize["showRes"].toInt());
        showPrizePreview(getControl("Panel_Show"), prize["res"], prize["img"].text());
    }

    GoalRows goals_{*this,
        {.uiId = kWindow,
            .claim = [](int day) { opening().c12589(day, 1); },
            .decorate =
                [](const Goal& goal, const auto& icons) {
                    // Days count from 1 and rows from 0, so day 1 reads row 0. The table must
                    // therefore hold the days in order and without gaps.
                    const Value& row = days().at(static_cast<size_t>(goal.num) - 1);
                    highlightPrizes(icons, row["showItem"], row["showRes"].toInt());
                }}};
};

// The controller's activity group chooses the table of tiers, with 0 in its place if there is
// none. tiers_ is a copy, so it can be reordered without touching the config. That happens once,
// before the first show(), so a row does not jump away when its gift is claimed.
class OpenServerTotalRecharge final : public UIer {
public:
    OpenServerTotalRecharge()
        : UIer("ChongZhiXiTong.LeiJiChongZhi"),
          tiers_(GetConfig("open")["sum"][opening().days.getOpenActivityGroup(openServerID::totalRecharge).value_or(0)].items()) {
        // What was claimed before stands last.
        std::ranges::stable_partition(tiers_, [this](const Value& tier) { return !acts_._serverTotalList.contains(tier["gold"].toInt()); });
        on(EVENT_OPEN_SERVER_TOTAL_RECHARGE, &OpenServerTotalRecharge::show);
        every(1, [this](double) { showTime(); });
        showTime();
        show();
        // A one-time request: the exchange reads the flag and clears it, so a later opening does
        // not scroll unless it is set again. It comes after show(), when the list has its rows.
        if (std::exchange(acts_.isScrollToBottom, false)) getControl<ListView>("ListView_LieBiao").scrollToPercent(100, 2);
        SetController::getInstance().c10920(1, DailyRedIds::OpenServerRecharge);
        acts_.checkServerTotal();
    }

private:
    static constexpr int kOfQuality = 9002, kItemSource = 439;

    void show() {
        const int64_t sum = acts_._serverTotalRecharge;
        std::vector<Goal> goals;
        for (const Value& tier : tiers_) {
            const int gold = tier["gold"].toInt();
            // A tier is reached at exactly its gold. The progress is capped: a sum of 500 reads
            // 100/100 for a tier of 100 and 500/1000 for one of 1000.
            goals.push_back({gold, goalState(sum >= gold, acts_._serverTotalList.contains(gold)), Reward::list(tier["item"]),
                fmt::format("累计充值{}元宝<br/>({}/{})", gold, std::min<int64_t>(sum, gold), gold)});
        }
        setText("Text_LeiJi", fmt::format("开服累计充值：{}元宝", sum));
        goals_.show(goals);
    }

    // Runs on opening and then every second. At 0 or below, a fixed text in red replaces the time.
    void showTime() {
        const int64_t left = opening().getOpenActivityTime(openServerID::totalRecharge);
        auto& time = getControl<Label>("TextTime");
        time.setText(left > 0 ? TimeUtils::sec2DayHourOrHourMinOrMinSec(left) : Language::get("rechargeAct", 6));
        if (left <= 0) time.setTextColor(RED);
    }

    RechargeActController& acts_ = RechargeActController::getInstance();
    std::vector<Value> tiers_;  // as they stand, while the page is open
    // The tier's gold is the goal's number: the claim sends it and decorate finds the tier by it,
    // so no two tiers may share an amount.
    GoalRows goals_{*this,
        {.uiId = kItemSource,
            .claim = [this](int gold) { acts_.c12587(gold, RechargeActController::kServerTotal); },
            .early = "充  值",
            .go = [] { EventManager::dispatch(EVENT_UI_CALLBACK, {.index = 1, .ui = kRecharge}); },
            .decorate =
                [this](const Goal& goal, const auto& icons) {
                    // Dereferenced below without a check against the end, which holds because the
                    // goals are built from these same tiers.
                    const auto tier = std::ranges::find(tiers_, goal.num, [](const Value& one) { return one["gold"].toInt(); });
                    // Only the first icon can get the quality effect, and only if the tier's first
                    // item is for the role; the flash goes to every icon.
                    if (!icons.empty() && Reward::of((*tier)["item"].at(0)).isForRole()) icons.front()->setQualityEffect(kOfQuality);
                    for (ItemIcon* icon : icons) icon->addFlashEffect();
                }}};
};

WINDOW("openserver.OpenDailyTotalRecharge", OpenDailyTotalRecharge)
WINDOW("openserver.OpenServerTotalRecharge", OpenServerTotalRecharge)
