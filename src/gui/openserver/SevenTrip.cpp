// The journey of the first seven days: tasks for each day, whose points open the next one, and the prizes for all points.
#include <algorithm>

#include "controls/Goals.h"
#include "core/config/ChapterConfig.h"
#include "core/config/PetConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "engine/base/Format.h"
#include "gui/common/BigPrize.h"

namespace {

// Runs a window with one tab per day and a progress panel that stays beside them. SevenTripUI
// creates the panel once, gives every tab the same page class with the day as its argument, and
// locks the days that are not open yet. The day page lists tasks and the panel shows points and
// their prizes. All of them read the state from OpenServerController and redraw at events, and
// claims leave through c12532 with a kind and a number.
constexpr int kUi = 449, kRed = 138;
OpenServerController& opening() { return OpenServerController::getInstance(); }
const Value& table(const char* section) { return GetConfig("open")[section]; }

}  // namespace

class SevenTripUI final : public BaseWindow {
public:
    explicit SevenTripUI(const Args& args) : BaseWindow(kUi, args) {
        // Days count from 1 here and in _sevenTripRed, but tabBtns counts from 0, hence the day -
        // 1 in showDays().
        for (int day = 1; day <= static_cast<int>(tabBtns.size()); ++day) navList[day] = "openserver.SevenTripDay";
        getControl("PanelPage").add(create("openserver.SevenTripProcUI"));
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tip) {
            if (tip.id == kRed) showDays();
        });
        showDays();
        // The smaller of the two keeps the focus off locked days: with day 5 unfinished but only 3
        // days open, tab 3 is chosen.
        focusOn(std::min(opening().getOldDayUnfinishCell(), opening().getCurrentOpenDay()));
    }

private:
    Args pageArgs(int tab) override { return Args(tab); }
    void showDays() {
        const int last = opening().getCurrentOpenDay();
        for (int day = 1; day <= static_cast<int>(tabBtns.size()); ++day) {
            // The reason is made for every tab, but it matters only where day > last: with 3 days
            // open, the tabs from 4 on are locked. The points for a day stand at index day - 1.
            const std::string why = fill(
                Language::get("openServer", 35), day, day - 1, table("sevenPrevPoint").at(static_cast<size_t>(day) - 1).toInt());
            setRedPointVisible(day, opening()._sevenTripRed[day] > 0);
            NewFunctionManager::setLockStatus(
                *tabBtns[static_cast<size_t>(day) - 1], day > last, {.lockTips = why, .showType = Feature::SmallLock});
        }
    }
};

class SevenTripDay final : public UIer {
public:
    // The day is raised to at least 1 before 1 is taken off, since a negative index would turn
    // into a huge size_t.
    explicit SevenTripDay(const Args& args)
        : UIer("QuJingZhiLv.QuJingRenWu"), tasks_(table("sevenTripDay").at(static_cast<size_t>(std::max(args.get<int>(0, 1), 1)) - 1)) {
        on(EVENT_OPEN_SERVER_TRIP_INFO, &SevenTripDay::show);
        show();
    }

private:
    void show() {
        std::vector<Goal> goals;
        for (const Value& id : tasks_.items()) {
            const Value& task = table("sevenTrip")[id.toInt()];
            // A task that the controller does not know yet gets a default TripCell, so it is still
            // listed, with no progress.
            const auto known = opening()._sevenTripList.find(id.toInt());
            const msg::TripCell cell = known == opening()._sevenTripList.end() ? msg::TripCell() : known->second;
            // The reference points into the vector and holds only until the next emplace_back, so
            // the goal must be finished within this round.
            Goal& goal = goals.emplace_back(Goal{.num = id.toInt(),
                .state = goalState(cell.status() == OpenServerController::Due, cell.status() == OpenServerController::Claimed)});
            goal.rewards = Reward::list(task["items"]);
            goal.text = fmt::format("{}<br/><font size='18' color='#AFBAC0'>{}</font>  <font size='18' color='#FFDC9A'>+{}点</font>",
                task["desc"].text(), progress(task["goal"], cell.proc()), task["point"].toInt());
            // The link is copied into the action, which runs long after this loop. A link that
            // leads nowhere leaves go unset.
            if (const Value& link = task["link"]; GameLinkUtil::leadsAnywhere(link)) goal.go = [link] { GameLinkUtil::link(link); };
        }
        goals_.showDueFirst(goals);
    }

    // A mount's stage and level are one number.
    static std::string progress(const Value& goal, int64_t done) {
        // The hundreds are the stage and the rest is the level: 305 gives 3 and 5. Other tasks
        // show the progress against the second entry of their goal.
        constexpr int kStage = 100;
        if (goal.at(0).text() == "mount") return fill(Language::get("rank", 24), done / kStage, done % kStage);
        return fmt::format("{}/{}", done, goal.at(1).toInt64());
    }

    // Refers to the config's own list, which must therefore outlive the page.
    const Value& tasks_;
    GoalRows goals_{*this, {.uiId = kUi, .claim = [](int id) { opening().c12532(OpenServerController::Cell, id); }, .early = "前  往"}};
};

class SevenTripProcUI final : public UIer {
public:
    SevenTripProcUI() : UIer("QuJingZhiLv.QuJingJinDu") {
        // Only the points and the bar are redrawn at the event, so the prize that the player is
        // looking at stays.
        on(EVENT_OPEN_SERVER_TRIP_PROC, &SevenTripProcUI::show);
        show();
        // Picks the first prize above the current points: with 40 points and prizes at 20, 40 and
        // 60, that is the one at 60. If all are reached, the last is shown. The table has to be in
        // rising order for this.
        const auto next = std::ranges::find_if(prizes_, [](const Value& prize) { return prize["proc"].toInt() > opening()._sevenTripProc; });
        if (!prizes_.empty()) refreshRewardUI(next == prizes_.end() ? prizes_.back() : *next);
    }

private:
    enum Kind { Chapter = 1, Pet };

    void show() {
        constexpr int kDear = 9196;
        std::vector<Goal> goals;
        for (const Value& prize : prizes_) {
            const int points = prize["proc"].toInt();
            // The points double as the goal's number, by which look() finds the prize and a claim
            // names it.
            goals.push_back({.num = points,
                .state = goalState(points <= opening()._sevenTripProc, opening()._sevenTripProcList.contains(points)),
                .rewards = {{.bid = prize["showBid"].toInt(), .num = 1}},
                .effect = prize["showType"].toInt() == Pet ? kDear : 0});
        }
        setText("Text_huoyuedu", std::to_string(opening()._sevenTripProc));
        bar_.show(opening()._sevenTripProc, goals);
    }

    void look(int points) {
        const auto prize = std::ranges::find(prizes_, points, [](const Value& row) { return row["proc"].toInt(); });
        // A prize that can be claimed now does not change the preview; one not yet reached or
        // already claimed does.
        const bool isDue = points <= opening()._sevenTripProc && !opening()._sevenTripProcList.contains(points);
        if (prize != prizes_.end() && !isDue) refreshRewardUI(*prize);
    }

    // showArg depends on the kind: two numbers for a chapter, a single id for a pet. Any other
    // showType leaves the preview as it was.
    void refreshRewardUI(const Value& prize) {
        const Value& what = prize["showArg"];
        if (prize["showType"].toInt() == Chapter)
            showChapterPrize(*this, ChapterConfig::getChapterInfoByIndex(what.at(0).toInt(), what.at(1).toInt()), prize["showDesc"].text());
        if (prize["showType"].toInt() == Pet) showPetPrize(*this, PetConfig::getDataByBid(what.toInt()));
    }

    const std::vector<Value>& prizes_ = table("sevenTripProc").items();
    GoalBar bar_{getControl("Bar_JiangLi"),
        {.uiId = kUi,
            .look = [this](int points) { look(points); },
            .claim = [](int points) { opening().c12532(OpenServerController::Points, points); }},
        GoalBar::ByValue};
};

WINDOW("openserver.SevenTripUI", SevenTripUI)
WINDOW("openserver.SevenTripDay", SevenTripDay)
WINDOW("openserver.SevenTripProcUI", SevenTripProcUI)
