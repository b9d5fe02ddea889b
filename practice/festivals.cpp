// The festival: more experience, drops and rewards at certain times, bosses that are called, gifts for logins, recharges and weddings,
// and what its items are exchanged for.
#include "practice/Festivals.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"
#include "practice/Activities.h"
#include "practice/Chat.h"
#include "practice/Mails.h"
#include "practice/Payments.h"
#include "practice/RoleRecord.h"
#include "rechargeact.pb.h"

using namespace GameConfig::ActivityIconId;
using Player = Practice::Player;

namespace {

// Changes ordinary play while an activity runs. The Festivals functions are called by other
// features for experience, dungeons, kills, called bosses and weddings, while the PRACTICE
// handlers answer the client's requests. Fixed rewards and prices are message texts parsed once
// into static objects. What a player has done is kept in player.state or player.today, and is laid
// over a copy of the fixed message before that is sent. Login days and the recharge gift are
// marked 1 when earned and 2 when taken, and the mark changes before the goods are given.
constexpr int kPinwheel = 35011, kFestivalBoss = 39600, kBoss = 4;
constexpr int kGrades = 3;                                   // of weddings

// For the middle of the activity.
msg::s12511 doubleHours(const Practice& practice) {
    // The window opens 60 seconds after the activity begins and lasts 480: a begin of 1000 gives
    // 1060 to 1540. The multi of 1 is the extra share, which expTimes turns into a factor of 2.
    constexpr int kLater = 60, kSeconds = 480;
    msg::s12511 hours;
    hours.set_multi(1);
    hours.set_start_hour(beginOf(practice, doubleExp) + kLater);
    hours.set_close_hour(hours.start_hour() + kSeconds);
    return hours;
}

// Two others each day.
std::vector<int> doubledDungeons(const Practice& practice) {
    std::vector<int> types;
    for (const auto& [type, name] : GetConfig("misc")["dung_type_name"].entries()) types.push_back(static_cast<int>(Value(type).toInt()));
    // The pick below goes by position, so the order has to come from the type numbers and not from
    // how the table lists them.
    std::ranges::sort(types);
    // Moves on two positions a day and wraps at the end: with five types, day 2 gives position 4
    // and then position 0.
    const size_t at = static_cast<size_t>(practice.day()) * 2 % types.size();
    return {types[at], types[(at + 1) % types.size()]};
}

// --- Seven days

const msg::s12553& loginRewards() {
    // The rewards stand in the order of their days without a gap, because c12554 reads them by
    // position: day 3 is reward(2).
    static const auto all = given<msg::s12553>(R"(s12553 { activity_type: 105
        reward { day: 1 items { bid: 35011 num: 10 bind: 1 } items { bid: 22625 num: 5 bind: 1 } } reward { day: 2 items { bid: 35012 num: 1 bind: 1 } items { bid: 21100 num: 5 bind: 1 } }
        reward { day: 3 items { bid: 35011 num: 15 bind: 1 } items { bid: 35005 num: 1 bind: 1 } } reward { day: 4 items { bid: 22617 num: 2 bind: 1 } items { bid: 23121 num: 5 bind: 1 } }
        reward { day: 5 items { bid: 35012 num: 2 bind: 1 } items { bid: 22618 num: 1 bind: 1 } } reward { day: 6 items { bid: 35011 num: 30 bind: 1 } items { bid: 35007 num: 1 bind: 1 } }
        reward { day: 7 items { bid: 35009 num: 1 bind: 1 } items { bid: 22619 num: 1 bind: 1 } } })");
    return all;
}

// Whoever asks has logged in today.
auto& loginDays(Player& player) {
    constexpr int kDay = 24 * 3600;
    auto& kept = player.state<msg::KeptSevenDays>();
    const int64_t begin = beginOf(player.practice(), dailySeven);
    // Another begin means another run of the activity. Without the clearing, days collected in the
    // earlier run would count as collected in this one.
    if (kept.begin() != begin) kept.Clear(), kept.set_begin(begin);
    // Days are spans of 24 hours from the begin, not calendar days: 100000 seconds after it is 1 +
    // 1, day 2.
    const int today = static_cast<int>((player.practice().time() - begin) / kDay) + 1;
    // Each day is entered once, with state 1 for a reward that waits. Adding it again would reopen
    // a day that c12554 has already set to 2.
    if (std::ranges::none_of(kept.days(), [today](const msg::DayState& day) { return day.day() == today; })) {
        msg::DayState& day = *kept.add_days();
        day.set_day(today);
        day.set_state(1);
    }
    return *kept.mutable_days();
}

// --- Exchanges and gifts

const msg::s10572& offers() {
    // An offer without limit_num reads as 0, which c10573 takes as no limit; offers 6 and 7 are
    // such. The counts of what a player has exchanged are not in here but in player.today.
    static const auto all = given<msg::s10572>(R"(s10572 { type: 119
        data { id: 1 bid: 35012 num: 1 cost_list { bid: 35011 num: 10 } limit_num: 3 lv_min: 1 lv_max: 999 } data { id: 2 bid: 35007 num: 1 cost_list { bid: 35011 num: 30 } limit_num: 2 lv_min: 1 lv_max: 999 }
        data { id: 3 bid: 35005 num: 1 cost_list { bid: 35011 num: 15 } limit_num: 5 lv_min: 1 lv_max: 999 } data { id: 4 bid: 35009 num: 1 cost_list { bid: 35011 num: 60 } limit_num: 1 lv_min: 100 lv_max: 999 }
        data { id: 5 bid: 22618 num: 1 cost_list { bid: 35011 num: 20 } limit_num: 3 lv_min: 70 lv_max: 999 } data { id: 6 bid: 21100 num: 2 cost_list { bid: 35011 num: 4 } lv_min: 1 lv_max: 999 }
        data { id: 7 bid: 22625 num: 2 cost_list { bid: 35011 num: 3 } lv_min: 1 lv_max: 999 } })");
    return all;
}

// The position is the grade less one, so there must be as many entries as kGrades. The type is
// also put into the text of the wedding mail.
const msg::s13075& weddingGifts() {
    static const auto all = given<msg::s13075>(R"(s13075 {
        list { type: '一见钟情' items { bid: 35011 num: 10 bind: 1 } items { bid: 24000 num: 2 bind: 1 } }
        list { type: '两情相悦' items { bid: 35005 num: 2 bind: 1 } items { bid: 24001 num: 2 bind: 1 } items { bid: 35012 num: 1 bind: 1 } }
        list { type: '三生三世' items { bid: 35009 num: 1 bind: 1 } items { bid: 24003 num: 3 bind: 1 } items { bid: 22619 num: 2 bind: 1 } } })");
    return all;
}

// The items come from the fixed message and the status from the player's record of today, so the
// record needs to hold nothing but the status.
msg::s12512 rechargeGift(Player& player) {
    static const auto all = given<msg::s12512>("s12512 { activity_type: 109 items { bid: 35007 num: 1 bind: 1 } items { bid: 35011 num: 20 bind: 1 } items { bid: 22618 num: 1 bind: 1 } items { bid: 22625 num: 10 bind: 1 } }");
    msg::s12512 gift = all;
    gift.set_status(player.today<msg::s12512>().status());
    return gift;
}

// Registers the listener while the program loads. The first payment while the activity runs sets
// status 1; later ones stop at the status, so paying again after collecting does not open the gift
// a second time.
const bool payments = onPayment([](Player& player, const Payment&) {
    auto& gift = player.today<msg::s12512>();
    if (!isRunning(player.practice(), rechargeReward) || gift.status()) return;
    gift.set_status(1);
    player.send(rechargeGift(player));
});

// --- Riddles: whether they are still to come

msg::s13641 riddlePhase(const Practice& practice) {
    enum { Coming, Open, Over };
    msg::s13641 phase;
    // While the riddles are not open, they still count as coming if their begin lies before the
    // end of the show: begin 500 and show end 900 give Coming, begin 1000 gives Over.
    const bool isOpen = isRunning(practice, dailyLanternRiddle), isComing = beginOf(practice, dailyLanternRiddle) < endOf(practice, dailyLanternRiddleShow);
    phase.set_status(isOpen ? Open : isComing ? Coming : Over);
    // The time at which the phase ends: the close while open, the begin while coming, and 0 when
    // nothing follows. The watcher started after c10200 notices a new phase by this number alone.
    phase.set_end_ts(isOpen ? endOf(practice, dailyLanternRiddle) : isComing ? beginOf(practice, dailyLanternRiddle) : 0);
    return phase;
}

}  // namespace

// --- What changes elsewhere

int Festivals::expTimes(const Practice& practice) {
    const msg::s12511 hours = doubleHours(practice);
    // The close itself is outside: with a window from 1060 to 1540, second 1539 still counts
    // double and 1540 does not. Outside it the factor is 1, so callers can multiply without
    // asking.
    const bool isNow = isRunning(practice, doubleExp) && hours.start_hour() <= practice.time() && practice.time() < hours.close_hour();
    return isNow ? 1 + hours.multi() : 1;
}

bool Festivals::isDoubled(const Practice& practice, int dungeonType) {
    return isRunning(practice, dailyDungDouble) && std::ranges::count(doubledDungeons(practice), dungeonType);
}

// Handles both kinds of extra loot. What a festival boss leaves does not depend on
// dailyDropDouble, so it is dropped before that activity is asked about.
void Festivals::slain(Player& player, const Land::Beast& beast) {
    constexpr int kFromBoss = 3, kChance = 20;               // one of so many others has one
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(beast.look.bid());
    // A beast without a row in the table counts as an ordinary one.
    const bool isBoss = row && row->type == kBoss;
    if (isFestivalBoss(beast.look.bid())) Land::of(player).drop({beast.look.x(), beast.look.y()}, {35007, 22618, 20721});
    bossSlain(player, beast);
    if (!isRunning(player.practice(), dailyDropDouble)) return;
    // A boss leaves three pinwheels on the ground where it stood. From others a pinwheel goes
    // straight to the role, when the clock's second divides by 20; kills within the same second
    // therefore have the same luck.
    if (isBoss) Land::of(player).drop({beast.look.x(), beast.look.y()}, std::vector<int>(kFromBoss, kPinwheel));
    else if (player.practice().time() % kChance == 0) RoleRecord::of(player).gain({itemOf(kPinwheel, 1, true)});
}

// Gives an empty string on success and otherwise the reason to show. The item selects the list of
// maps on which it may be used; nothing is taken from the bag here.
std::string Festivals::callBoss(Player& player, int item) {
    constexpr int kNear = 4;
    Land& land = Land::of(player);
    const auto& maps = GetConfig("daily")["callBoss"][item].items();
    // The name is written in full because inside this function a bare callBoss would mean the
    // function itself and not the activity.
    if (!isRunning(player.practice(), GameConfig::ActivityIconId::callBoss)) return "召唤活动尚未开始";
    if (std::ranges::none_of(maps, [&land](const Value& map) { return map.toInt() == land.mapId(); })) return "请前往世界BOSS地图召唤";
    // The boss gets the level of the role that calls it, and a place within 4 cells. A null result
    // means that none appeared.
    Land::Beast* boss = land.summon(kFestivalBoss, land.openNear(placeOf(player).cell, kNear), RoleRecord::of(player).base().lev());
    if (!boss) return "此处无法召唤";
    boss->isCalled = true;
    return "";
}

// Works for players who are offline too, since it goes by role id and sends mails. Gifts and
// titles are separate: each activity keeps its own list of grades, and a grade counts once in
// each.
void Festivals::married(Practice& practice, int64_t one, int64_t other, int grade) {
    if (grade < 1 || grade > kGrades) return;
    const msg::MarryTier& tier = weddingGifts().list(grade - 1);
    for (const int64_t rid : {one, other}) {
        auto* grades = practice.stateOf<msg::KeptWeddingGifts>(rid);
        if (!grades) continue;                               // one of the server's people
        if (isRunning(practice, onlyYou) && !std::ranges::count(grades->gifts(), grade)) {
            grades->add_gifts(grade);
            Mails::send(practice, rid, "只羡鸳鸯", "恭喜您完成" + tier.type() + "的婚礼，特送上真情告白豪礼！", Reward::list(tier.items()));
        }
        if (isRunning(practice, dailyMarry) && !std::ranges::count(grades->titles(), grade)) grades->add_titles(grade);
        // Grades are within 1 to 3 and entered once, so the size alone shows that none is lacking:
        // with 1 and 3 noted, a wedding of grade 2 makes it 3. has_title keeps a later wedding
        // from giving the title twice.
        if (grades->titles_size() < kGrades || grades->has_title()) continue;
        grades->set_has_title(true);
        practice.stateOf<msg::s12801>(rid)->add_titles()->set_bid(GetConfig("daily")["misc"]["marryTitle"].toInt());
        Mails::send(practice, rid, "神仙眷侣", "恭喜您完成全部档次的提亲，获得独享绝版称号！");
        // The title is already in the kept state; a player who is online also has to be sent the
        // list and have the role worked out anew.
        if (Player* player = practice.player(rid)) {
            player->send(RoleRecord::of(*player).titles);
            RoleRecord::of(*player).update();
        }
    }
    const auto *first = practice.stateOf<msg::KeptWeddingGifts>(one), *second = practice.stateOf<msg::KeptWeddingGifts>(other);
    // One holder of the title is enough for the pair to be listed. A missing state counts as not
    // having it.
    if ((!first || !first->has_title()) && (!second || !second->has_title())) return;
    auto he = knownPerson(practice, one), she = knownPerson(practice, other);
    // The boy is the one whose sex is not 0, so the two change places when the first is 0. The
    // order in which the ids were passed does not matter.
    if (he && !he->sex()) std::swap(he, she);
    auto& couples = *practice.state<msg::s13076>().mutable_list();
    // The list belongs to the whole server and knows couples by their names; the same pair
    // marrying again adds no second entry.
    if (!he || !she || std::ranges::any_of(couples, [&](const msg::Couple& c) { return c.boy().name() == he->name() && c.girl().name() == she->name(); })) return;
    msg::Couple& couple = *couples.Add();
    couple.mutable_boy()->set_name(he->name());
    couple.mutable_girl()->set_name(she->name());
}

// --- What the pages ask for

PRACTICE(c12511) { player.send(doubleHours(player.practice())); }

PRACTICE(c13652) {
    msg::s13652 answer;
    for (const int type : doubledDungeons(player.practice())) answer.add_list(type);
    player.send(answer);
}

PRACTICE(c13641) { player.send(riddlePhase(player.practice())); }
PRACTICE_AFTER(c10200) {
    // Shared, because the time last told must outlive this handler and be changed from within the
    // repeated call.
    auto told = std::make_shared<int64_t>(riddlePhase(player.practice()).end_ts());
    player.every(1, [&player, told] {
        const msg::s13641 phase = riddlePhase(player.practice());
        // The exchange stores the new time and gives back the old one, so the client hears once
        // per change and not every second.
        if (std::exchange(*told, phase.end_ts()) != phase.end_ts()) player.send(phase);
    });
}

PRACTICE(c12553) {
    if (request.activity_type() != dailySeven) return;
    // Asking is what enters today: loginDays adds the day before the list is copied into the
    // answer.
    msg::s12553 answer = loginRewards();
    *answer.mutable_list() = loginDays(player);
    player.send(answer);
}

PRACTICE(c12554) {
    if (request.activity_type() != dailySeven) return;
    auto& days = loginDays(player);
    // Finds a day that was logged in and not yet collected. A day already at state 2 is not found,
    // so asking twice gives nothing twice.
    const auto day = std::ranges::find_if(days, [&](const msg::DayState& one) { return one.day() == request.day() && one.state() == 1; });
    msg::s12554 answer;
    answer.set_type(dailySeven);
    answer.set_day(request.day());
    // The answer goes out in either case, with code 1 for success and 0 for failure. The toast at
    // the end is for a day without an entry; one already collected gets just the 0.
    answer.set_code(day != days.end());
    if (day != days.end()) {
        day->set_state(2);
        RoleRecord::of(player).gainAll(Reward::list(loginRewards().reward(request.day() - 1).items()));
    }
    player.send(answer);
    if (std::ranges::none_of(days, [&](const msg::DayState& one) { return one.day() == request.day(); })) toast(player, "当日尚未登录");
}

PRACTICE(c12512) {
    if (request.activity_type() == rechargeReward) player.send(rechargeGift(player));
}

PRACTICE(c12514) {
    if (request.activity_type() != rechargeReward) return;
    auto& gift = player.today<msg::s12512>();
    // Status 0 means nothing was paid yet and 2 that the gift is gone; each has its own text.
    if (gift.status() != 1) return toast(player, gift.status() ? "您已领取过该奖励" : "充值任意金额后即可领取");
    gift.set_status(2);
    RoleRecord::of(player).gainAll(Reward::list(rechargeGift(player).items()));
    player.send("s12514 { activity_type: 109 }");
}

PRACTICE(c10572) {
    if (request.type() != dailyExchange) return;
    // The offers are copied and the list in the copy is replaced by this player's counts of today.
    msg::s10572 answer = offers();
    *answer.mutable_list() = player.today<msg::s10572>().list();
    player.send(answer);
}

PRACTICE(c10573) {
    // The id comes from the client, so it is matched with the offers before an entry is fetched
    // for it.
    const auto offer = std::ranges::find(offers().data(), request.id(), &msg::ExchangeOffer::id);
    if (offer == offers().data().end() || !isRunning(player.practice(), dailyExchange)) return toast(player, "活动已结束");
    auto& made = entryOf(*player.today<msg::s10572>().mutable_list(), request.id());
    const msg::ItemCost& cost = offer->cost_list(0);
    // Must come before takeItem, which already takes the price. Offer 4 costs 60 pinwheels and has
    // a limit of 1: the second try ends here with the pinwheels untouched.
    if (offer->limit_num() && made.num() >= offer->limit_num()) return toast(player, "兑换次数已用完");
    if (!RoleRecord::of(player).takeItem(cost.bid(), cost.num())) return toast(player, "兑换所需的道具不足");
    made.set_num(made.num() + 1);
    RoleRecord::of(player).gainAll({Reward::of(*offer)});
    msg::s10573 answer;
    answer.set_id(request.id());
    answer.set_type(dailyExchange);
    player.send(answer);
}

PRACTICE(c13075) { player.send(weddingGifts()); }

PRACTICE(c13076) {
    constexpr int kFirst = 900, kLast = 920;                 // of the server's people
    // A copy, so the made-up couples added below follow the real ones in the answer and never
    // enter the kept list.
    msg::s13076 answer = player.practice().state<msg::s13076>();
    std::vector<std::string> boys, girls;
    for (int i = kFirst; i <= kLast; ++i) (somebody(i).sex() ? boys : girls).push_back(somebody(i).name());
    // Pairs them by position until the shorter list ends. From 900 to 920 there are 21 people, so
    // at least one stays without a partner.
    for (size_t i = 0; i < std::min(boys.size(), girls.size()); ++i) {
        msg::Couple& couple = *answer.add_list();
        couple.mutable_boy()->set_name(boys[i]);
        couple.mutable_girl()->set_name(girls[i]);
    }
    player.send(answer);
}

// Some to try it with.
NEW_ROLE {
    constexpr int kCall = 35012;
    if (role.base().lev() < 70) return;
    role.addItem(kPinwheel, 60);
    role.addItem(kCall, 2);
}
