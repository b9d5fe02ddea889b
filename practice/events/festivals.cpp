// The festival: more experience, drops and rewards at certain times, bosses that are called, gifts for logins, recharges and weddings,
// and what its items are exchanged for.
#include "practice/events/Festivals.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MarryConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/config/TitleConfig.h"
#include "core/system/GetConfig.h"
#include "openserver.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/OpenDays.h"
#include "practice/events/OpenGoals.h"
#include "practice/events/Payments.h"
#include "practice/items/ItemUses.h"
#include "practice/social/Mails.h"
#include "rechargeact.pb.h"

using namespace GameConfig::ActivityIconId;
using Player = Practice::Player;

namespace {

// kBoss is compared with a monster row's type; the other two are bids.
constexpr int kPinwheel = 35011, kFestivalBoss = 39600, kBoss = 4;
constexpr int kGrades = 3;  // of weddings

// For the middle of the activity.
msg::s12511 doubleHours(const Practice& practice) {
    // The bonus starts a minute after the activity and lasts eight: a begin of 1000 gives 1060 to
    // 1540. multi is what is added to the ordinary single experience, so 1 means double.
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
    if (types.empty()) return types;
    // Sorted so that the choice depends only on the day and the set of types, not on the order in
    // which the table yields them.
    std::ranges::sort(types);
    // Moves on by two each day and wraps around. With 5 types, day 7 gives 14 % 5 = 4, so the
    // fifth and the first are doubled. If there is just one type, it is returned twice.
    const size_t at = static_cast<size_t>(practice.day()) * 2 % types.size();
    return {types[at], types[(at + 1) % types.size()]};
}

// --- Seven days

const msg::s12553& loginRewards() {
    // Parsed once and shared. The rewards must stay in the order of their days without gaps,
    // because claiming takes day N from position N - 1.
    static const auto all = given<msg::s12553>(R"(s12553 { activity_type: 105
        reward { day: 1 items { bid: 35011 num: 10 bind: 1 } items { bid: 22625 num: 5 bind: 1 } } reward { day: 2 items { bid: 35012 num: 1 bind: 1 } items { bid: 21100 num: 5 bind: 1 } }
        reward { day: 3 items { bid: 35011 num: 15 bind: 1 } items { bid: 35005 num: 1 bind: 1 } } reward { day: 4 items { bid: 22617 num: 2 bind: 1 } items { bid: 23121 num: 5 bind: 1 } }
        reward { day: 5 items { bid: 35012 num: 2 bind: 1 } items { bid: 22618 num: 1 bind: 1 } } reward { day: 6 items { bid: 35011 num: 30 bind: 1 } items { bid: 35007 num: 1 bind: 1 } }
        reward { day: 7 items { bid: 35009 num: 1 bind: 1 } items { bid: 22619 num: 1 bind: 1 } } })");
    return all;
}

// Those of the events after an opening and after a merge stand in their tables.
const Value& loginRows(Player& player, int event) {
    // Whatever is not the opening's event is looked up in the merge table, so callers check the
    // event with isOfLogins first.
    return event == GameConfig::openServerID::seriesLogin ? GetConfig("open")["openLogin"]
                                                          : GetConfig("mergeServerOpen")["mergeLogin"][OpenDays::group(player, event)];
}

msg::s12553 loginRewards(Player& player, int event) {
    // The seven days carry their items in the answer. For the opening and merge events only the
    // day numbers are filled in.
    msg::s12553 all = event == dailySeven ? loginRewards() : msg::s12553();
    all.set_activity_type(event);
    if (event != dailySeven)
        for (const Value& row : loginRows(player, event).items()) all.add_reward()->set_day(row["day"].toInt());
    return all;
}

bool isOfLogins(Player& player, int event) {
    return event == dailySeven ||
        ((event == GameConfig::openServerID::seriesLogin || event == GameConfig::MergeServerID::seriesLogin) &&
            OpenDays::isOn(player, event));
}

// Whoever asks has logged in today. The events of an opening or a merge are for grown roles.
bool isGrown(Player& player) {
    constexpr int kLev = 100;
    return RoleRecord::of(player).base().lev() >= kLev;
}
// Reading the days is also what records today's login, so this must be called before a claim is
// judged. A day is added once with state 1, which means its reward is due; claiming sets it to 2.
auto& loginDays(Player& player, int event) {
    constexpr int kDay = 24 * 3600;
    auto& kept = (*player.state<msg::KeptLogins>().mutable_events())[event];
    const int64_t begin = event == dailySeven ? beginOf(player.practice(), dailySeven) : 0;
    // A new run of the seven days has another begin and starts from an empty record. The other
    // events keep 0 here and are not reset this way.
    if (kept.begin() != begin) kept.Clear(), kept.set_begin(begin);
    // Days count from 1: two days and three hours after the begin it is day 3.
    const int today = event == dailySeven ? static_cast<int>((player.practice().time() - begin) / kDay) + 1 : OpenDays::day(player, event);
    // Below the grown level, days of the opening and merge events are not noted, so they can't be
    // claimed later either.
    if ((event == dailySeven || isGrown(player)) &&
        std::ranges::none_of(kept.days(), [today](const msg::DayState& day) { return day.day() == today; })) {
        msg::DayState& day = *kept.add_days();
        day.set_day(today);
        day.set_state(1);
    }
    return *kept.mutable_days();
}

void tellLogins(Player& player, int event) {
    if (!isOfLogins(player, event)) return;
    msg::s12553 answer = loginRewards(player, event);
    *answer.mutable_list() = loginDays(player, event);
    player.send(answer);
}

// --- Exchanges and gifts

const msg::s10572& offers() {
    // An offer without limit_num reads as 0, which the exchange takes as unlimited. The ids also
    // key the daily counters, so a changed id would start its count anew.
    static const auto all = given<msg::s10572>(R"(s10572 { type: 119
        data { id: 1 bid: 35012 num: 1 cost_list { bid: 35011 num: 10 } limit_num: 3 lv_min: 1 lv_max: 999 } data { id: 2 bid: 35007 num: 1 cost_list { bid: 35011 num: 30 } limit_num: 2 lv_min: 1 lv_max: 999 }
        data { id: 3 bid: 35005 num: 1 cost_list { bid: 35011 num: 15 } limit_num: 5 lv_min: 1 lv_max: 999 } data { id: 4 bid: 35009 num: 1 cost_list { bid: 35011 num: 60 } limit_num: 1 lv_min: 100 lv_max: 999 }
        data { id: 5 bid: 22618 num: 1 cost_list { bid: 35011 num: 20 } limit_num: 3 lv_min: 70 lv_max: 999 } data { id: 6 bid: 21100 num: 2 cost_list { bid: 35011 num: 4 } lv_min: 1 lv_max: 999 }
        data { id: 7 bid: 22625 num: 2 cost_list { bid: 35011 num: 3 } lv_min: 1 lv_max: 999 } data { id: 8 bid: 23312 num: 1 cost_list { bid: 24000 num: 2 } lv_min: 1 lv_max: 999 }
        data { id: 9 bid: 23313 num: 1 cost_list { bid: 24001 num: 2 } lv_min: 1 lv_max: 999 } data { id: 10 bid: 23350 num: 3 cost_list { bid: 24003 num: 3 } lv_min: 1 lv_max: 999 } })");
    return all;
}

// The gifts stand in the order of the grades, grade 1 at index 0. There must be as many lists as
// kGrades, since the loop writes a type into each. The type comes from the marriage table and
// appears in the mail.
const msg::s13075& weddingGifts() {
    static const msg::s13075 all = [] {
        auto gifts = given<msg::s13075>(R"(s13075 { list { items { bid: 35011 num: 10 bind: 1 } items { bid: 24000 num: 2 bind: 1 } }
            list { items { bid: 35005 num: 2 bind: 1 } items { bid: 24001 num: 2 bind: 1 } items { bid: 35012 num: 1 bind: 1 } }
            list { items { bid: 35009 num: 1 bind: 1 } items { bid: 24003 num: 3 bind: 1 } items { bid: 22619 num: 2 bind: 1 } } })");
        for (int grade = 1; grade <= kGrades; ++grade)
            gifts.mutable_list(grade - 1)->set_type(MarryConfig::getBridePrice(grade)["type"].text());
        return gifts;
    }();
    return all;
}

// One each day of the festival, and one after the server's opening.
auto& anyRecharge(Player& player, int event) { return event == rechargeReward ? player.today<msg::s12512>() : player.state<msg::s12512>(); }
bool isOfRecharge(Player& player, int event) {
    return event == rechargeReward ? isRunning(player.practice(), event)
                                   : event == GameConfig::openServerID::minRecharge && OpenDays::isOn(player, event);
}

msg::s12512 rechargeGift(Player& player, int event) {
    static const auto all = given<msg::s12512>(
        "s12512 { items { bid: 35007 num: 1 bind: 1 } items { bid: 35011 num: 20 bind: 1 } items { bid: 22618 num: 1 bind: 1 } items { "
        "bid: 22625 num: 10 bind: 1 } }");
    // A copy, because the event and the status differ between players while the parsed gift is
    // shared.
    msg::s12512 gift = all;
    gift.set_activity_type(event);
    gift.set_status(anyRecharge(player, event).status());
    return gift;
}

// Registered while the program starts and run for each payment. One payment can make both gifts
// due.
const bool payments = onPayment([](Player& player, const Payment&) {
    for (const int event : {rechargeReward, GameConfig::openServerID::minRecharge}) {
        auto& gift = anyRecharge(player, event);
        // Any status but 0 is left alone, so a second recharge doesn't reopen a gift already
        // taken.
        if (!isOfRecharge(player, event) || gift.status()) continue;
        gift.set_status(1);
        player.send(rechargeGift(player, event));
    }
});

// Who has celebrated weddings of all grades while an event runs wins its title. `grade` 0: it does not run. True: this was the last one.
bool raceForTitle(Practice& practice, int64_t rid, msg::KeptTitleRace& race, int grade, int title) {
    // Only different grades count: weddings of grades 1, 3 and 3 leave two entries, and the title
    // still needs grade 2.
    if (grade && !std::ranges::count(race.grades(), grade)) race.add_grades(grade);
    // has_title keeps the title from being given again at later weddings.
    if (race.grades_size() < kGrades || race.has_title()) return false;
    race.set_has_title(true);
    // Stored by role id, so the title also reaches somebody offline. The id must belong to a
    // player and not to one of the server's people, which married checks beforehand. Those online
    // are sent their titles at once.
    practice.stateOf<msg::s12801>(rid)->add_titles()->set_bid(title);
    Mails::send(practice, rid, TitleConfig::getTitleInfoByBid(title)["name"].text(), "恭喜您完成全部档次的提亲，获得独享绝版称号！");
    if (Player* player = practice.player(rid)) {
        player->send(RoleRecord::of(*player).titles);
        RoleRecord::of(*player).update();
    }
    return true;
}

// The list holds a boy and a girl for each couple, whatever order the two come in. Nothing is
// added if either is unknown or the same two names are already there, as when a pair wins in two
// separate weddings.
void addCouple(Practice& practice, int64_t one, int64_t other, google::protobuf::RepeatedPtrField<msg::Couple>& couples) {
    auto he = knownPerson(practice, one), she = knownPerson(practice, other);
    // Sex 0 belongs in the girl's slot. Only the first person is looked at, and the other takes
    // what remains.
    if (he && !he->sex()) std::swap(he, she);
    if (!he || !she ||
        std::ranges::any_of(couples, [&](const msg::Couple& c) { return c.boy().name() == he->name() && c.girl().name() == she->name(); }))
        return;
    msg::Couple& couple = *couples.Add();
    couple.mutable_boy()->set_name(he->name());
    couple.mutable_girl()->set_name(she->name());
}

// --- Riddles: whether they are still to come

msg::s13641 riddlePhase(const Practice& practice) {
    enum { Coming, Open, Over };
    msg::s13641 phase;
    // Coming means that the next begin still falls before the end of the whole show. Otherwise no
    // more riddles follow and the phase is over.
    const bool isOpen = isRunning(practice, dailyLanternRiddle),
               isComing = beginOf(practice, dailyLanternRiddle) < endOf(practice, dailyLanternRiddleShow);
    phase.set_status(isOpen ? Open : isComing ? Coming : Over);
    // The moment of the next change: the end while open, the begin while coming, 0 when over. The
    // timer below compares it to notice that the phase has moved on.
    phase.set_end_ts(isOpen ? endOf(practice, dailyLanternRiddle) : isComing ? beginOf(practice, dailyLanternRiddle) : 0);
    return phase;
}

}  // namespace

// --- What changes elsewhere

int Festivals::expTimes(Practice& practice) {
    const msg::s12511 hours = doubleHours(practice);
    // The start belongs to the hours and the close doesn't. The activity must be running as well,
    // since the hours are derived from its begin.
    const bool isNow = isRunning(practice, doubleExp) && hours.start_hour() <= practice.time() && practice.time() < hours.close_hour();
    // The two bonuses don't add up: during these hours the carnival is not asked, and outside them
    // it can double on its own.
    return isNow ? 1 + hours.multi() : 1 + Carnival::isExpDoubled(practice);
}

// Several reasons may hold at once, but the answer is still a plain yes, so a dungeon isn't
// doubled twice. The opening and the festival share the day's pair of types; the carnival decides
// by itself.
bool Festivals::isDoubled(Player& player, int dungeonType) {
    Practice& practice = player.practice();
    const bool isOpening = OpenDays::isOn(player, GameConfig::openServerID::doubleDungeon);
    return Carnival::isDoubled(practice, dungeonType) ||
        ((isOpening || isRunning(practice, dailyDungDouble)) && std::ranges::count(doubledDungeons(practice), dungeonType));
}

// What a called boss may have besides: wings, or a red piece that the role can wear and has not long outgrown.
static int rarity(Player& player) {
    constexpr int kRed = 4, kRedChance = 25, kWings = 21650, kWingChance = 8;  // per cent
    const msg::s10201& base = RoleRecord::of(player).base();
    // One roll settles everything: 1 to 25 is a red piece, 26 to 33 wings, and 34 to 100 nothing.
    const int luck = player.practice().random(1, 100);
    if (luck > kRedChance) return luck <= kRedChance + kWingChance ? kWings : 0;
    std::vector<int> pieces;
    for (const auto& [id, row] : ItemConfig::getCnfItem().entries()) {
        const int from = row["condition"]["lv"].toInt(), career = row["condition"]["career"].toInt();
        // A role of level 200 can get pieces for levels 100 to 200. A career of 0 in the table
        // suits everybody.
        if (row["quality"].toInt() == kRed && ItemConfig::isEquipItem(row["bid"].toInt()) && base.lev() / 2 <= from && from <= base.lev() &&
            (!career || career == base.career()))
            pieces.push_back(row["bid"].toInt());
    }
    // If no red piece fits, the result is 0 and not the wings. The upper bound is size - 1 because
    // both ends can be drawn.
    return pieces.empty() ? 0 : pieces[static_cast<size_t>(player.practice().random(0, static_cast<int>(pieces.size()) - 1))];
}

// Goals, boss drops and the herd record are handled first, because they don't depend on the drop
// activity. Only the pinwheels at the end do, and the early return cuts off just those.
void Festivals::slain(Player& player, const Land::Beast& beast) {
    constexpr int kFromBoss = 3, kChance = 20;  // one of so many others has one
    // The row may be missing, in which case the beast is treated as no boss.
    const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(beast.look.bid());
    const bool isBoss = row && row->type == kBoss;
    OpenGoals::slain(player, beast.look.bid(), isBoss);
    if (isFestivalBoss(beast.look.bid())) {
        std::vector<int> drops{35007, 22618, 20721};
        // Only the boss called with an item may have something rare; those on the festival's own
        // maps leave the three fixed drops.
        if (const int rare = beast.look.bid() == kFestivalBoss ? rarity(player) : 0) drops.push_back(rare);
        Land::of(player).drop({beast.look.x(), beast.look.y()}, drops, &player);
    }
    bossSlain(player, beast);
    if (!isRunning(player.practice(), dailyDropDouble)) return;
    // A boss leaves three pinwheels on the ground. For other beasts the clock replaces a roll: a
    // kill in a second divisible by 20 puts one straight into the bag.
    if (isBoss) Land::of(player).drop({beast.look.x(), beast.look.y()}, std::vector<int>(kFromBoss, kPinwheel), &player);
    else if (player.practice().time() % kChance == 0) RoleRecord::of(player).gain({itemOf(kPinwheel, 1, true)});
}

// Items that call a boss last until the calling activity ends. Other items get 0.
int64_t Festivals::expiryOf(const Practice& practice, int itemBid) {
    return GetConfig("daily")["callBoss"][itemBid] ? nextEndOf(practice, GameConfig::ActivityIconId::callBoss) : 0;
}

namespace {

// An empty text means success, and any other is the reason for refusing. The boss is marked as
// called only after it is known to stand.
std::string callBoss(Player& player, const msg::BagItem& item, int64_t count) {
    constexpr int kNear = 4;
    if (count > 1) return "每次只能召唤一个BOSS";
    Land& land = Land::of(player);
    const auto& maps = GetConfig("daily")["callBoss"][item.bid()].items();
    if (!isRunning(player.practice(), GameConfig::ActivityIconId::callBoss)) return "召唤活动尚未开始";
    // Each calling item has its own list of maps, and the player must be on one of them.
    if (std::ranges::none_of(maps, [&land](const Value& map) { return map.toInt() == land.mapId(); })) return "请前往世界BOSS地图召唤";
    // The boss takes the level of the role that calls it.
    Land::Beast* boss = land.summon(kFestivalBoss, land.openNear(placeOf(player).cell, kNear), RoleRecord::of(player).base().lev());
    if (!boss) return "此处无法召唤";
    boss->isCalled = true;
    return "";
}
// An item belongs to this use if the callBoss table has a row for it, so a new one needs only a
// row there.
[[maybe_unused]] const bool callsBoss = ItemUses::add(
    [](const ItemInfoVo& info) { return static_cast<bool>(GetConfig("daily")["callBoss"][info.bid]); }, callBoss);

}  // namespace

void Festivals::married(Practice& practice, int64_t one, int64_t other, int grade) {
    // Grades run from 1 to 3. Anything else is dropped here, before the grade serves as an index.
    if (grade < 1 || grade > kGrades) return;
    OpenGoals::married(practice, one, other);
    const msg::MarryTier& tier = weddingGifts().list(grade - 1);
    bool isFestival = false, isOpening = false;  // one of them wins the title
    for (const int64_t rid : {one, other}) {
        auto* grades = practice.stateOf<msg::KeptWeddingGifts>(rid);
        if (!grades) continue;  // one of the server's people
        // Each partner gets the gift once for each grade. The grade is noted before the mail goes
        // out, so another wedding of that grade sends none.
        if (isRunning(practice, onlyYou) && !std::ranges::count(grades->gifts(), grade)) {
            grades->add_gifts(grade);
            Mails::send(practice, rid, "只羡鸳鸯", "恭喜您完成" + tier.type() + "的婚礼，特送上真情告白豪礼！", Reward::list(tier.items()));
        }
        Player* player = practice.player(rid);
        // The race is run for both partners even if the first has already won, because |=
        // evaluates its right side regardless. With || the second could miss a grade or the title.
        isFestival |= raceForTitle(practice, rid, *grades->mutable_festival(), isRunning(practice, dailyMarry) ? grade : 0,
            GetConfig("daily")["misc"]["marryTitle"].toInt());
        // Whether the opening event is on can be asked only of a player who is online. For a
        // partner who is offline the grade is 0, and this wedding adds nothing to that race.
        isOpening |= raceForTitle(practice, rid, *grades->mutable_opening(),
            player && OpenDays::isOn(*player, GameConfig::openServerID::marryRank) ? grade : 0,
            GetConfig("open")["misc"]["marryOpenTitle"].toInt());
    }
    // The couple is listed once if at least one of the two has just won.
    if (isFestival) addCouple(practice, one, other, *practice.state<msg::s13076>().mutable_list());
    if (isOpening) addCouple(practice, one, other, *practice.state<msg::s13070>().mutable_list());
}

// --- What the pages ask for

PRACTICE(c12511) { player.send(doubleHours(player.practice())); }

PRACTICE(c13652) {
    msg::s13652 answer;
    for (const int type : doubledDungeons(player.practice())) answer.add_list(type);
    player.send(answer);
}

// Those of the days after the opening.
PRACTICE(c13653) {
    msg::s13653 answer;
    // Outside the opening event the answer still goes out, with an empty list.
    if (OpenDays::isOn(player, GameConfig::openServerID::doubleDungeon))
        for (const int type : doubledDungeons(player.practice())) answer.add_list(type);
    player.send(answer);
}

PRACTICE(c13641) { player.send(riddlePhase(player.practice())); }
PRACTICE_AFTER(c10200) {
    // Holds the last end_ts the timer has seen. It starts from the present phase, so nothing is
    // sent until that changes.
    auto told = std::make_shared<int64_t>(riddlePhase(player.practice()).end_ts());
    player.every(1, [&player, told] {
        const msg::s13641 phase = riddlePhase(player.practice());
        if (std::exchange(*told, phase.end_ts()) != phase.end_ts()) player.send(phase);
    });
    player.every(1, [&player, wasGrown = isGrown(player)]() mutable {
        // After the exchange wasGrown holds the new value. Only the tick in which the role reaches
        // the level gets past this line: earlier the second test stops it, later the first one.
        if (std::exchange(wasGrown, isGrown(player)) || !wasGrown) return;
        // Telling the logins also records today, so the day of growing up counts without another
        // login.
        for (const int event : {GameConfig::openServerID::seriesLogin, GameConfig::MergeServerID::seriesLogin}) tellLogins(player, event);
    });
}

PRACTICE(c12553) { tellLogins(player, request.activity_type()); }

PRACTICE(c12554) {
    const int event = request.activity_type();
    if (!isOfLogins(player, event)) return player.say("活动已结束");
    auto& days = loginDays(player, event);
    // Only a day in state 1 is found. A day already taken and a day never recorded both give code
    // 0.
    const auto day = std::ranges::find_if(days, [&](const msg::DayState& one) { return one.day() == request.day() && one.state() == 1; });
    msg::s12554 answer;
    answer.set_type(event);
    answer.set_day(request.day());
    answer.set_code(day != days.end());
    if (day != days.end()) {
        // Marked as taken before the reward is granted, so a repeated request finds nothing due.
        day->set_state(2);
        RoleRecord::of(player).gainAll(event == dailySeven
                ? Reward::list(loginRewards().reward(request.day() - 1).items())
                : OpenDays::rewards(player, loginRows(player, event).at(static_cast<size_t>(request.day()) - 1)["items"]));
    }
    player.send(answer);
    // Tells the two failures apart: the message is for a day without a login, while a reward
    // already taken gets just the code 0.
    if (std::ranges::none_of(days, [&](const msg::DayState& one) { return one.day() == request.day(); })) player.say("当日尚未登录");
}

PRACTICE(c12512) {
    if (isOfRecharge(player, request.activity_type())) player.send(rechargeGift(player, request.activity_type()));
}

PRACTICE(c12514) {
    const int event = request.activity_type();
    if (!isOfRecharge(player, event)) return player.say("活动已结束");
    auto& gift = anyRecharge(player, event);
    // Status 0 means no recharge yet, and 2 means that the gift has been taken.
    if (gift.status() != 1) return player.say(gift.status() ? "您已领取过该奖励" : "充值任意金额后即可领取");
    gift.set_status(2);
    RoleRecord::of(player).gainAll(Reward::list(rechargeGift(player, event).items()));
    // Doubled braces are how fmt writes a single one, so for event 105 the text reads s12514 {
    // activity_type: 105 }.
    player.send(fmt::format("s12514 {{ activity_type: {} }}", event));
}

PRACTICE(c10572) {
    if (request.type() != dailyExchange) return;
    // A copy of the shared offers, to which this player's counts of today are added.
    msg::s10572 answer = offers();
    *answer.mutable_list() = player.today<msg::s10572>().list();
    for (const msg::ExchangeOffer& offer : offers().data())
        entryOf(*answer.mutable_list(), offer.id());  // also what was not exchanged today
    player.send(answer);
}

PRACTICE(c10573) {
    const auto offer = std::ranges::find(offers().data(), request.id(), &msg::ExchangeOffer::id);
    if (offer == offers().data().end() || !isRunning(player.practice(), dailyExchange)) return player.say("活动已结束");
    auto& made = entryOf(*player.today<msg::s10572>().mutable_list(), request.id());
    const msg::ItemCost& cost = offer->cost_list(0);
    // With limit_num 3 the third exchange passes, as num is 2 then, and the fourth is refused. A
    // limit of 0 skips the test.
    if (offer->limit_num() && made.num() >= offer->limit_num()) return player.say("兑换次数已用完");
    // Taking the items is the last test, so no earlier refusal costs anything. The exchange is
    // counted only once it has been paid for.
    if (!RoleRecord::of(player).takeItem(cost.bid(), cost.num())) return player.say("兑换所需的道具不足");
    made.set_num(made.num() + 1);
    RoleRecord::of(player).gainAll({Reward::of(*offer)});
    msg::s10573 answer;
    answer.set_id(request.id());
    answer.set_type(dailyExchange);
    player.send(answer);
}

PRACTICE(c13075) { player.send(weddingGifts()); }

// Those who have the title of an event, and some of the server's people, from that number on.
template <class All> static void tellCouples(Player& player, int first) {
    constexpr int kPeople = 20;
    // A copy: the couples added below are only shown and don't enter the stored list.
    All answer = player.practice().state<All>();
    std::vector<std::string> boys, girls;
    // Both ends are included, so 21 people are sorted by sex. They are then paired until the
    // shorter list runs out: 9 boys and 12 girls make 9 couples.
    for (int i = first; i <= first + kPeople; ++i) (somebody(i).sex() ? boys : girls).push_back(somebody(i).name());
    for (size_t i = 0; i < std::min(boys.size(), girls.size()); ++i) {
        msg::Couple& couple = *answer.add_list();
        couple.mutable_boy()->set_name(boys[i]);
        couple.mutable_girl()->set_name(girls[i]);
    }
    player.send(answer);
}

PRACTICE(c13076) { tellCouples<msg::s13076>(player, 900); }
// Starts at 940 because the other page uses 900 to 920, so the two pages don't draw on the same
// people.
PRACTICE(c13070) { tellCouples<msg::s13070>(player, 940); }

// Some to try it with.
NEW_ROLE {
    constexpr int kCall = 35012;
    if (role.base().lev() < 70) return;
    role.addItem(kPinwheel, 60);
    role.addItem(kCall, 2);
}
