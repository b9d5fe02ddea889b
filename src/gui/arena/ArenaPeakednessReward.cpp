// UI id 530: what a season of the peak arena brings, by points and in the end.
#include "core/pop/BaseWindow.h"
#include "ctrl/contests/PeakednessController.h"
#include "gui/arena/ContestPages.h"

namespace {

// Shared by the frame and the two pages defined here, which all hand it to their base classes.
constexpr int kUi = 530;
constexpr int kViolets = 2;

PeakednessController& peak() { return PeakednessController::getInstance(); }

}  // namespace

// The frame holds only the tabs. Their pages are separate windows, found by the names under which
// WINDOW registers them, so a renamed page must be renamed here as well.
class ArenaPeakednessReward final : public BaseWindow {
public:
    explicit ArenaPeakednessReward(const Args& args) : BaseWindow(kUi, args) {
        navList = {
            {1, "arena.ArenaPeakednessExploitReward"}, {2, "arena.ArenaPeakednessSeasonGoal"}, {3, "arena.ArenaPeakednessMultipleRank"}};
    }
};

class ArenaPeakednessExploitReward final : public ExploitPage {
public:
    ArenaPeakednessExploitReward()
        : ExploitPage(PeakednessController::kContest, kUi, "功勋达到",
              [](int exploit) { peak().c12282(PeakednessController::ExploitReward, exploit); }) {
        // Both the points and the list of rewards are kept by the controller, so either event
        // draws the page anew from there.
        on(EVENT_PEAKEDNESS_GETREWARD, &ArenaPeakednessExploitReward::refreshList);
        on(EVENT_PEAKEDNESS_INFO, &ArenaPeakednessExploitReward::refreshList);
        // Shows at once what the controller already holds, without waiting for an event.
        refreshList();
    }

private:
    void refreshList() { show(peak().peakednessInfo.exploit_val(), peak().exploit_rws); }
};

class ArenaPeakednessSeasonGoal final : public SeasonGoalPage {
public:
    // The number of fights is read once, when the page is made. This class does not listen for
    // later changes.
    ArenaPeakednessSeasonGoal() : SeasonGoalPage(PeakednessController::kContest, kUi, peak().peakednessInfo.total_fight_cnt(), kViolets) {}
};

WINDOW("arena.ArenaPeakednessReward", ArenaPeakednessReward)
WINDOW("arena.ArenaPeakednessExploitReward", ArenaPeakednessExploitReward)
WINDOW("arena.ArenaPeakednessSeasonGoal", ArenaPeakednessSeasonGoal)
