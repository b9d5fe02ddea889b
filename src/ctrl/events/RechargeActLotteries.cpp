// Activities with windows of their own, and the donation: cloud shop, lantern riddles, prayer draw and golden eggs.
#include "core/config/ExchangeConfig.h"
#include "core/message/Message.h"
#include "ctrl/events/RechargeActController.h"
#include "login.pb.h"

namespace {

// The server leaves out what was never exchanged: the table says how many of that there are. 0: no limit.
void countExchange(msg::s14102& shop, int id) {
    auto& limits = *shop.mutable_exchange_limits();
    // In this list limit_num is what remains, not what was used.
    auto limit = std::ranges::find(limits, id, &msg::ExchangeLimit::exchange_id);
    if (limit == limits.end()) {
        // On the first exchange the entry starts with the table's full number and then runs into
        // the subtraction below: a limit of 5 is added as 5 and leaves as 4.
        const int most = ExchangeConfig::getGoods(id)["limitNum"].toInt();
        // Returns before adding, because an entry for unlimited goods would look as if none were
        // left.
        if (!most) return;
        limits.Add()->set_exchange_id(id);
        limit = std::prev(limits.end());
        limit->set_limit_num(most);
    }
    // Stops at 0: 1 becomes 0, and 0 stays 0.
    limit->set_limit_num(std::max(limit->limit_num() - 1, 0));
}

}  // namespace

void RechargeActController::followLotteries() {
    // The cloud shop's icon takes its countdown from the shop's state, so it is drawn again when
    // that changes. False keeps the other icons from sparkling, as the schedule did not change.
    for (const auto event : {EVENT_DAILY_CLOUD_SHOP_STATUS, EVENT_DAILY_CLOUD_SHOP_INFO}) on(event, [this] { showIcons(false); });

    // --- Lantern riddles
    on([this](const msg::s13636& d) {
        // The current question is kept as well as sent on, so that it can still be read after the
        // event has passed.
        dailyLanternQuesBid = d.ques_bid();
        dailyLanternQuesSeq = d.ques_seq();
        dailyLanternQuesNum = d.ques_num();
        dailyLanternQuesTs = d.ques_end_ts();
        EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_QUES, d);
    });
    on([this](const msg::s13637& d) {
        EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_INFO, d);
        c13638();
    });
    on([](const msg::s13638& d) { EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_RANK, d); });
    on([this](const msg::s13640& d) {
        dailyLanternRiddle = {d.confs().begin(), d.confs().end()};
        // Sorted by the first rank of each range, so the server's order does not matter; rows with
        // an equal first rank keep the order they came in.
        std::ranges::stable_sort(dailyLanternRiddle, {}, &msg::RankReward::rank_min);
    });
    on([](const msg::s13641& d) { EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_STATUS, d); });

    // --- Prayer draw
    on([this](const msg::s14102& d) { _prayDrawInfo = d; });
    on([](const msg::s14100& d) { EventManager::dispatch(EVENT_ACT_PRAY_DRAW_RECORD, d); });
    on([this](const msg::s14101& d) {
        // Without the state from s14102 there is no former score to compare with, so the answer is
        // dropped.
        if (d.code() != 1 || !_prayDrawInfo) return;
        // The packet carries the new total, so the gain must be worked out before the old one is
        // overwritten: 150 after 120 gives 30.
        prayScoreWon = d.score_cnt() - _prayDrawInfo->score_cnt();
        _prayDrawInfo->set_score_cnt(d.score_cnt());
        EventManager::dispatch(EVENT_ACT_PRAY_DRAW_ITEMGET, d);
    });
    on([this](const msg::s14103& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1 || !_prayDrawInfo) return;
        _prayDrawInfo->set_score_cnt(d.score_cnt());
        // The packet tells the new score but not what remains of the goods, so that is counted
        // down here.
        countExchange(*_prayDrawInfo, d.exchange_id());
        EventManager::dispatch(EVENT_ACT_PARY_DRAW_EXCHANGE, d);
    });

    // --- Golden eggs
    on([this](const msg::s14140& d) {
        dailySmashEggsEndTs = d.end_ts();
        dailySmashEggsNextRefreshTs = d.next_free_refresh_ts();
        dailySmashEggsRefreshNum = d.free_refresh_times();
        dailySmashEggsTotalAmashNum = d.break_times();
        dailySmashEggsList = d.eggs();
        dailySmashGetList = {d.reward().begin(), d.reward().end()};
        dailySmashShowItemList = d.show_items();
        dailySmashRewardList = d.egg_rewards();
        refreshGold = d.refresh_gold();
        breakGold = d.break_gold();
        EventManager::dispatch(EVENT_DAILY_REFRESH_EGGS);
        // Comes after the break count, the claims and the reward rows are set, since the dot is
        // worked out from all three.
        checkSmashEggRedPoint();
    });
    on([this](const msg::s14141& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        // Only the status of the broken eggs is taken over, matched by id; the other eggs stay as
        // they are.
        for (const msg::Egg& broken : d.eggs())
            for (msg::Egg& egg : dailySmashEggsList)
                if (egg.id() == broken.id()) egg.set_status(broken.status());
        // One packet can break several eggs. With 7 before and 3 in the packet the total is 10,
        // which may reach a goal, hence the check at the end.
        dailySmashEggsTotalAmashNum += d.eggs_size();
        EventManager::dispatch(EVENT_DAILY_SMASH_EGGS_REFRESH, d);
        checkSmashEggRedPoint();
    });
    on([this](const msg::s14142& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        // Fresh eggs replace the old ones, but the break count and the claims go on. No goal
        // changes its state, so the dot needs no check.
        dailySmashEggsList = d.eggs();
        dailySmashEggsRefreshNum = d.refresh_time();
        EventManager::dispatch(EVENT_DAILY_REFRESH_EGGS);
    });
    on([this](const msg::s14145& d) {  // which count it answers, only the order tells
        if (eggClaims_.empty()) return;
        const int count = eggClaims_.front();
        // Taken off before the code is looked at, because a refusal is an answer too. With 5 and
        // 10 waiting, a refused 5 must leave the queue, or the success that follows would mark 5
        // instead of 10.
        eggClaims_.pop_front();
        if (!d.code()) return Message::showMsg(d.msg());
        dailySmashGetList.insert(count);
        EventManager::dispatch(EVENT_DAILY_GET_REWARD_REFRESH, count);
        checkSmashEggRedPoint();
    });

    // If old counts stayed in the queue, the first answer on the new connection would be credited
    // to one of them.
    on([this](const msg::s10102&) { eggClaims_.clear(); });  // a new connection: what was under way on the former one stays unanswered

    // --- Donation
    on([this](const msg::s14155& d) {
        donateGroupId = d.group_id();
        ownRewardList = d.personal_reward();
        donateItem = d.donate_item();
        donateGold = d.donate_gold();
        worldDonateTime = d.world_donate_time();
        personalDonateTime = d.personal_donate_time();
        alreadyTakenLists = {d.already_taken_lists().begin(), d.already_taken_lists().end()};
        EventManager::dispatch(EVENT_DAILY_DONATE_REFRESH);
        checkDailyDonateRed();
    });
    on([this](const msg::s14156& d) {
        if (!d.code()) Message::showMsg(d.msg());
        else if (d.type() == DonateClaim) {
            // For a claim, cnt is the goal, which getDonateRewardState then treats as taken.
            alreadyTakenLists.insert(d.cnt());
            EventManager::dispatch(EVENT_DAILY_DONATE_GET_REWARD_REFRESH);
        } else {
            // A donation raises both counts by one at once, without waiting for s14157.
            ++personalDonateTime, ++worldDonateTime;
            EventManager::dispatch(EVENT_DAILY_DONATE_COMMIT_REFRESH);
        }
        checkDailyDonateRed();
    });
    on([this](const msg::s14157& d) {
        // The server's total replaces the local one, so donations of other players come in here
        // and nothing is counted twice.
        worldDonateTime = d.cnt();
        EventManager::dispatch(EVENT_DAILY_DONATE_WORLD_NUM_REFRESH);
        checkDailyDonateRed();
    });
}

int RechargeActController::checkRewardCellStatus(int count) const {
    // The claim is tested first, since a claimed goal is also a reached one. With 10 eggs broken
    // and 5 claimed, 5 gives 2, 10 gives 1 and 20 gives 0.
    return dailySmashGetList.contains(count) ? 2 : count <= dailySmashEggsTotalAmashNum ? 1 : 0;
}

// Gives only 1 or 0: unlike checkRewardCellStatus, it does not tell a claimed goal from one that
// is not reached.
int RechargeActController::getDonateRewardState(int goal) const { return goal <= worldDonateTime && !alreadyTakenLists.contains(goal); }

// Counts the goals reached, claimed or not. With goals of 10, 50 and 100 and 60 donations the
// result is 2. It is the place of the last reached goal, counted from 1, only if the goals are in
// rising order.
int RechargeActController::getCompleteMaxIndex(const Value& goals) const {
    return static_cast<int>(
        std::ranges::count_if(goals.items(), [this](const Value& goal) { return goal["num"].toInt() <= worldDonateTime; }));
}
