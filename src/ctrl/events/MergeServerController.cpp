/*
 * Runs the events that follow a server merge: recharge rewards, the carnival and the cloud shop,
 * with one dot for each tab and a common one on the main screen. Replies fill the stored state,
 * then send an event and check the tab's dot again. Full replies replace what is known, while
 * answers to claims add to it. At midnight the data that depends on the day is asked for again.
 */
#include "ctrl/events/MergeServerController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/MainUIConfig.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/AllHappy.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

MergeServerController::MergeServerController() {
    on([this](const msg::s14161& d) { openMergeServerDays = d.num(); });
    on([this](const msg::s14162& d) {
        constexpr int kCloudRed = 197;
        days.date = d.time();
        for (const Value& tab : MainUIConfig::getEntriesOf(578))  // what is over has no page left that could put out its dot
            if (const int page = tab["page"].toInt(); redPointInfo[page] && !getMergeActivityTime(tab["aId"].toInt()))
                setRedPoint(page, false);
        showCloudShop();
        // The cloud shop has a dot of its own, outside redPointInfo, and this reply lights it
        // while the shop runs.
        if (getMergeActivityTime(MergeServerID::cloudShop) > 0) EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kCloudRed, true});
    });
    for (const auto event : {cloudShop.events.status, cloudShop.events.info, EVENT_FUNCTION_OPEN_INIT})
        on(event, &MergeServerController::showCloudShop);

    // --- Recharges
    const auto rechargesChanged = [this] {
        checkMergeTotalRed();
        EventManager::dispatch(EVENT_MERGE_TOTAL_RECHARGE);
    };
    on([this, rechargesChanged](const msg::s12586& d) {
        if (d.class_() != MergeServerID::rechargeReward) return;
        mergeTotalRecharge = d.gold_acc();
        // Type 0 starts afresh with the tiers and forgets the old claims. For other types the
        // claims in the reply join those already known, so clearing has to come before the insert.
        if (d.type() == 0) mergeTotalList = d.reward(), mergeTotalGet.clear();
        mergeTotalGet.insert(d.list().begin(), d.list().end());
        rechargesChanged();
    });
    on([this, rechargesChanged](const msg::s12587& d) {
        // The answer names the claimed tier by its gold, the same key that the tier list uses.
        if (!d.code() || d.type() != MergeServerID::rechargeReward) return;
        mergeTotalGet.insert(d.gold());
        rechargesChanged();
    });

    // --- The carnival
    on([this](const msg::s13675& d) {
        if (d.type() == MergeServerID::happy) happyInfo = d;
    });
    on([this](const msg::s13676& d) {
        // The update changes happyInfo in place, so it has to wait for the first s13675; until
        // then the points in this message are passed over too.
        if (d.type() != MergeServerID::happy || !happyInfo) return;
        personNumPoint = d.point();
        AllHappy::update(*happyInfo, d);
        EventManager::dispatch(EVENT_MERGE_HAPPY_UPDATE, d);
        checkMergeDonateRedPoint();
    });
    on([this](const msg::s13677& d) {
        // Own rewards can be claimed several at once and come as a list, those for all together
        // one at a time as a point.
        if (d.activity_type() == Own) personRewardList.insert(d.score().begin(), d.score().end());
        else if (d.activity_type() == World) worldRewardList.insert(d.point());
        else return;  // of an activity that speaks the same message
        EventManager::dispatch(EVENT_MERGE_DONATE_GET_REWARD_REFRESH);
        checkMergeDonateRedPoint();
    });
    on([this](const msg::s13678& d) {
        totalNumPoint = d.merge_score_cnt();
        personNumPoint = d.personal_score();
        // Unlike the answer to a claim, this reply holds all that was taken, so both sets are
        // replaced.
        personRewardList = {d.already_taken_lists().begin(), d.already_taken_lists().end()};
        worldRewardList = {d.already_take_world_list().begin(), d.already_take_world_list().end()};
        EventManager::dispatch(EVENT_MERGE_DONATE_REFRESH);
        checkMergeDonateRedPoint();
    });
    on([this](const msg::s13679& d) {
        // Only the common total moves here; the player's own points and claims stay.
        totalNumPoint = d.cnt();
        EventManager::dispatch(EVENT_MERGE_DONATE_WORLD_NUM_REFRESH);
        checkMergeDonateRedPoint();
    });

    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        c14162();
        c14161();
        c13650();
        c12553();
        // The carnival's state is asked for only while it runs.
        if (getMergeActivityTime(MergeServerID::happy) > 0) c13675(), c13678();
    });
}

// The first row of the event's schedule names in its third column which variant of the table
// applies today.
const Value& MergeServerController::rowsOf(const char* key, int id) const { return days.table()[key][days.rows(id).at(0).at(2).toInt()]; }

void MergeServerController::setRedPoint(int tab, bool isDue) {
    constexpr int kRed = 192;
    redPointInfo[tab] = isDue;
    // The common dot stays lit while any tab is due: putting out tab 2 leaves it on if tab 7 is
    // still lit.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, std::ranges::any_of(redPointInfo, &std::pair<const int, bool>::second)});
}

void MergeServerController::showCloudShop() {
    // The button is built anew from the current time left, so the same call shows and hides it.
    EventIcon{.button = "BtnHeFuXingYunYunGou",
        .isShown = getMergeActivityTime(MergeServerID::cloudShop) > 0,
        .end = cloudShop.end(),
        .over = Language::get("rechargeAct", 32)}
        .show();
}

void MergeServerController::checkMergeTotalRed() {
    // With 500 recharged and tier 100 claimed, tier 500 lights the dot and tier 1000 doesn't yet.
    setRedPoint(2, std::ranges::any_of(mergeTotalList, [this](const msg::GoldReward& tier) {
        return tier.gold() <= mergeTotalRecharge && !mergeTotalGet.contains(tier.gold());
    }));
}

// --- The carnival

const Value& MergeServerController::worldGoals() { return GetConfig("mergeServerOpen")["mergeScore"][100]; }

// Counts the goals reached, so with goals 100, 200 and 300 and a total of 250 it gives 2, and 0
// before the first.
int MergeServerController::getCompleteMaxIndex() const {
    return static_cast<int>(
        std::ranges::count_if(worldGoals().items(), [this](const Value& goal) { return goal["num"].toInt() <= totalNumPoint; }));
}

// Claims are stored under the goal's own number, so num must be exactly that of a goal.
bool MergeServerController::getDonateRewardState(int num) const { return num <= totalNumPoint && !worldRewardList.contains(num); }

// Gives the counts of personal boxes that are reached and not yet claimed, in the table's order;
// empty if there are none. Their form fits the score list of c13677.
std::vector<int> MergeServerController::getPersonRewardList() const {
    std::vector<int> due;
    for (const Value& box : rowsOf("mergePersonScore", MergeServerID::happy).items())
        if (const int cnt = box["cnt"].toInt(); cnt <= personNumPoint && !checkPersonReward(cnt)) due.push_back(cnt);
    return due;
}

void MergeServerController::checkMergeDonateRedPoint() {
    constexpr int kGift = 1;
    // Only goals of type 1 are something to claim; reaching another kind must not light the dot.
    const auto isGiftDue = [this](const Value& goal) { return goal["type"].toInt() == kGift && getDonateRewardState(goal["num"].toInt()); };
    // While the carnival runs, the day's first opening is news even with no gift due.
    const bool isNews = getMergeActivityTime(MergeServerID::happy) > 0 &&
        (SetController::getInstance().isDailyFirstOpen(DailyRedIds::MergeDonate) || std::ranges::any_of(worldGoals().items(), isGiftDue));
    // Personal boxes are looked at separately, so one that is due lights tab 7 without a common
    // gift.
    setRedPoint(7, isNews || !getPersonRewardList().empty());
}

// --- Requests

void MergeServerController::c14161() { Neter::send<msg::c14161>(); }
void MergeServerController::c14162() { Neter::send<msg::c14162>(); }
void MergeServerController::c12586() {
    Neter::send<msg::c12586>([](auto& r) { r.set_class_(MergeServerID::rechargeReward); });
}
void MergeServerController::c12587(int gold) {
    Neter::send<msg::c12587>([&](auto& r) { r.set_gold(gold), r.set_type(MergeServerID::rechargeReward); });
}
void MergeServerController::c13675() {
    Neter::send<msg::c13675>([](auto& r) { r.set_activity_type(MergeServerID::happy); });
}
void MergeServerController::c13678() {
    Neter::send<msg::c13678>([](auto& r) { r.set_activity_type(MergeServerID::happy); });
}
// Serves both kinds of claim: the answer is read from score for Own and from point for World.
void MergeServerController::c13677(int type, int point, const std::vector<int>& score) {
    Neter::send<msg::c13677>(
        [&](auto& r) { r.set_activity_type(type), r.set_point(point), r.mutable_score()->Add(score.begin(), score.end()); });
}

CONTROLLER(MergeServerController)
OPENING(MergeServerController, c14162)
OPENING(MergeServerController, c14161)
OPENING(MergeServerController, c13695)
ACTIVITY(MergeServerID::seriesLogin, MergeServerController, c12553)
ACTIVITY(MergeServerID::rechargeReward, MergeServerController, c12586)
ACTIVITY(MergeServerID::collectWord, MergeServerController, c13650)
ACTIVITY(MergeServerID::cloudShop, MergeServerController, c13695)
ACTIVITY(MergeServerID::happy, MergeServerController, c13675)
ACTIVITY(MergeServerID::happy, MergeServerController, c13678)
