// What couples of the practice server share: heart lock, love box, the runs of their dungeon, and babies. One of the server's own
// people keeps a lock level with the player's, and is as generous as the player.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/MarryConfig.h"
#include "couple.pb.h"
#include "practice/RoleRecord.h"
#include "practice/social/Friends.h"
#include "practice/social/Marriages.h"
#include "practice/social/Teams.h"
#include "practice/world/Dungeons.h"

using Player = Practice::Player;

namespace {

// kGold is the currency handed to pay(), kHeartLock the item that c13051 consumes, and kDungeon
// the dungeon whose remaining runs tellRuns reports.
constexpr int kGold = 2, kHeartLock = 23351, kDungeon = 23000;
// Counted in seconds, like practice.time(). giveBox grants the full 30 days, while begin() starts
// a role with half of it, 15 days.
constexpr int64_t kBoxLasts = 30 * 86400;
constexpr double kThinks = 3, kWantsBox = 400, kWantsRun = 700;  // seconds, the latter two after the player came in

int misc(const char* key) { return MarryConfig::getMiscCnfByKey(key).toInt(); }
// Folds stage and level within the stage into one running number, so that locks can be compared.
// An inactive lock counts as 0, which callers read as "no lock".
int levOf(const msg::HeartLock& lock) { return lock.is_active() ? MarryConfig::getHeartLockLev(lock.stage(), lock.lev()) : 0; }
int64_t spouseOf(Player& player) { return player.state<msg::KeptMarriage>().obj(); }
// Delayed callbacks ask this again before they act, because the marriage may have ended while they
// waited. It reads the record of `rid` alone and is false if there is none.
bool areMarried(Practice& practice, int64_t rid, int64_t spouse) {
    const auto* kept = practice.stateOf<msg::KeptMarriage>(rid);
    return kept && kept->obj() == spouse;
}

// --- The heart lock

msg::HeartLock& ownLock(Player& player) { return *player.state<msg::s13050>().mutable_lock(); }
// A spouse with a kept record has a lock of their own, and that one counts. A spouse without one
// mirrors the player's level, and without a spouse the result is 0.
int spouseLev(Player& player) {
    const int64_t spouse = spouseOf(player);
    if (const auto* kept = player.practice().stateOf<msg::s13050>(spouse)) return levOf(kept->lock());
    return spouse ? levOf(ownLock(player)) : 0;
}

// The inverse of levOf: getHeartLockLev(stage, 0) is the running level at which the stage begins,
// and only the rest is stored. If a stage began at 20, level 24 would be kept as that stage with
// lev 4. The experience is left alone, so a caller that spends some must set it itself.
void setLev(msg::HeartLock& lock, int lev) {
    const int stage = MarryConfig::getHeartLockStage(lev);
    lock.set_is_active(1);
    lock.set_stage(stage);
    lock.set_lev(lev - MarryConfig::getHeartLockLev(stage, 0));
}

// Works on a copy, so the spouse's level is worked out afresh for each send and never ends up in
// the player's kept state.
void tellLock(Player& player) {
    msg::s13050 answer = player.state<msg::s13050>();
    answer.set_obj_lev(spouseLev(player));
    player.send(answer);
}
// Both gain by it.
void lockRisen(Player& player) {
    // The attributes of a marriage depend on both levels, so the partner's record has to be
    // recomputed as well. partnerHere gives null when the partner has no Player here, and that one
    // is skipped.
    for (Player* one : {&player, Marriages::partnerHere(player)}) {
        if (!one) continue;
        RoleRecord::of(*one).update();
        tellLock(*one);
    }
}

// --- The love box

void tellBox(Player& player) {
    // The daily flag isn't part of the kept box. It is filled into a copy from today's counter, so
    // it needs no resetting when the day changes.
    msg::s13055 answer = player.state<msg::s13055>();
    answer.mutable_own()->set_is_daily_taken(player.timesToday("lovebox"));
    player.send(answer);
}
// A box whose end equals the present second is already over. The delayed check in c13057 uses the
// exact opposite, `<=`, and the two must stay in step.
bool hasBox(Player& player) { return player.state<msg::s13055>().own().end_time() > player.practice().time(); }

// `to` gets one from `from`, and both know until when it lasts.
void giveBox(Practice& practice, int64_t from, int64_t to) {
    // The end is written twice: as the receiver's own end_time, which hasBox reads, and as the
    // giver's obj_end, which c13058 reads to refuse a second purchase. It counts from now and
    // doesn't add to time left over. The first award opens again, but the daily counter is
    // untouched, so a daily award taken today stays taken.
    const int64_t end = practice.time() + kBoxLasts;
    if (auto* box = practice.stateOf<msg::s13055>(to)) {
        box->mutable_own()->set_end_time(end);
        box->mutable_own()->set_is_first_taken(0);
    }
    if (auto* giver = practice.stateOf<msg::s13055>(from)) giver->set_obj_end(end);
    for (const int64_t rid : {from, to})
        if (Player* player = practice.player(rid)) tellBox(*player);
    if (Player* player = practice.player(to)) player->say("您的仙侣送给您一个爱情宝匣");
}

// --- Runs of the dungeon

void giveRun(Practice& practice, int64_t one, int64_t other) {
    // Each of the two is handled alone: one without a kept record gains nothing, and one without a
    // Player here gains the run but isn't told.
    for (const int64_t rid : {one, other}) {
        if (auto* runs = practice.stateOf<msg::KeptCoupleRuns>(rid)) {
            // A count from another day is stale and starts over: 2 from yesterday becomes 1, 2
            // from today becomes 3. This must come before set_day, since the comparison needs the
            // old day.
            runs->set_num(runs->day() == practice.day() ? runs->num() + 1 : 1);
            runs->set_day(practice.day());
        }
        if (Player* player = practice.player(rid)) Couples::tellRuns(*player);
    }
}
// What is left of the buyer's own daily quota. The clamp keeps it from going below 0, so callers
// may test it as a yes or no.
int runsToBuy(Player& player) { return spouseOf(player) ? std::max(misc("marry_dung_buy_times") - player.timesToday("couplerun"), 0) : 0; }

// Who is close enough to be asked along, of the other sex.
int64_t closestFriend(Player& player) {
    // Drops friends who can't be found, are offline or have the player's own career, then takes
    // the one with the highest intimacy. Among equals the first in the list wins, and 0 means
    // nobody is left.
    std::vector<int64_t> friends = Friends::of(player);
    std::erase_if(friends, [&player](int64_t rid) {
        const auto who = personOf(player.practice(), rid);
        return !who || !Friends::isOnline(player.practice(), rid) || who->career() == player.role().career();
    });
    const auto closest = std::ranges::max_element(friends, {}, [&player](int64_t rid) { return Friends::intimacy(player, rid); });
    return closest == friends.end() ? 0 : *closest;
}

// --- The babies

msg::Baby* find(Player& player, int bid) {
    // A baby counts as activated exactly when it is in this list, so null means "not yet
    // activated".
    auto& babies = *player.state<msg::s13074>().mutable_babies();
    const auto baby = std::ranges::find(babies, bid, &msg::Baby::bid);
    return baby == babies.end() ? nullptr : &*baby;
}

// Gives the reason if it can't be had yet. The token is only taken from who needs it.
std::string activate(Player& player, int bid) {
    // An empty string means success, and success may already have cost the token. Call it once, as
    // the last check before the baby is added.
    const Value& row = MarryConfig::getBabyDataByBid(bid);
    if (!row) return "没有这样的仙娃";
    if (find(player, bid)) return "该仙娃已激活";
    // Babies that aren't had from the start depend on another one having reached a given stage,
    // and cost nothing here.
    if (row["first_active"].toInt() != 1) {
        const msg::Baby* before = find(player, row["unlock_bid"].toInt());
        return before && before->stage() >= row["unlock_stage"].toInt() ? "" : "尚未达到激活条件";
    }
    // The lower of the two locks decides. With locks of 24 and 10 and a row that asks for 20, the
    // 10 falls short and the token is taken; with 24 and 20 the `||` stops before takeItem.
    const int lev = std::min(levOf(ownLock(player)), spouseLev(player));
    return lev >= row["heart_locket_lev"].toInt() || RoleRecord::of(player).takeItem(row["cost"].toInt(), 1)
        ? ""
        : "同心锁等级不足，也没有激活所需的道具";
}

void tellCompanion(Player& player) {
    msg::s10324 seen;
    seen.set_rid(player.role().rid());
    seen.set_srv_id(player.role().srv_id());
    // The shown companion comes from seenAs and not from a parameter, so c13073 stores its choice
    // before calling this.
    seen.set_pet_bid(seenAs(player).pet_bid());
    RoleRecord::of(player).tellAll(seen);
}

}  // namespace

// --- What others ask

void Couples::begin(Player& player, RoleRecord& role) {
    // Meant for a fresh record: the babies are appended without a look at what is there, so a
    // second call would list both twice.
    setLev(ownLock(player), 24);
    auto& box = player.state<msg::s13055>();
    box.mutable_own()->set_end_time(player.practice().time() + kBoxLasts / 2);
    for (const auto& [bid, stage] : {std::pair(30001, 5), {30101, 1}}) {
        msg::Baby& baby = *player.state<msg::s13074>().add_babies();
        baby.set_bid(bid);
        baby.set_stage(stage);
    }
    for (const auto& [bid, count] : {std::pair(misc("marry_stone_bid"), 60), {misc("marry_love_crystallzation"), 30}})
        role.addItem(bid, count);
}

// The attributes are recomputed first, then the client gets the lock, the box and the runs anew,
// as all three depend on the spouse.
void Couples::changed(Player& player) {
    RoleRecord::of(player).update();
    tellLock(player);
    tellBox(player);
    tellRuns(player);
}

void Couples::part(Practice& practice, int64_t rid) {
    // Box and bought runs end with the marriage, while the heart lock and the babies stay. `rid`
    // must have kept records, because both pointers are dereferenced directly.
    practice.stateOf<msg::s13055>(rid)->Clear();
    practice.stateOf<msg::KeptCoupleRuns>(rid)->Clear();
}

int Couples::runsBought(Player& player) {
    const auto& runs = player.state<msg::KeptCoupleRuns>();
    // Runs bought on another day count as 0, so nothing has to clear the record at midnight.
    return runs.day() == player.practice().day() ? runs.num() : 0;
}

void Couples::tellRuns(Player& player) {
    msg::s13066 left;
    // Two answers go out together: the runs still left, never shown below 0, and how many more may
    // be bought today.
    left.set_times(std::max(Dungeons::runsOf(player, kDungeon).left, 0));
    player.send(left);
    msg::s13067 more;
    more.set_times(runsToBuy(player));
    player.send(more);
}

void Couples::hideBaby(Player& player) {
    auto& babies = player.state<msg::s13074>();
    // With no baby shown there is nothing to change, and the client isn't bothered with a message.
    if (!babies.show_bid()) return;
    babies.set_show_bid(0);
    player.send(babies);
}

msg::HeartLocket Couples::lockOf(Player& player, const msg::SceneRole& who) {
    constexpr int kRisesEvery = 4;  // levels of the server's people
    msg::HeartLocket seen;
    // The order matters: a kept record gives the true level, even if that is 0. Next comes a
    // spouse without one, who mirrors the player. Others who carry a partner's name get a level
    // made from their own: 70 / 4 gives 17, and below 4 it is 0, which leaves the lock inactive.
    if (const auto* kept = player.practice().stateOf<msg::s13050>(who.rid())) seen.set_lev(levOf(kept->lock()));
    else if (who.rid() == spouseOf(player)) seen.set_lev(spouseLev(player));
    else if (!who.obj_name().empty()) seen.set_lev(who.lev() / kRisesEvery);
    seen.set_is_active(seen.lev() > 0);
    return seen;
}

GIVES_ATTRS(Marriage) {
    // The own lock gives one bonus, and the pair of levels gives another. All activated babies add
    // theirs, whether shown or not, but a skill counts only once its baby has reached the stage
    // that unlocks it.
    const int lev = levOf(ownLock(player));
    attrs.add(MarryConfig::getHeartLockAttr(lev));
    attrs.add(MarryConfig::getCoupleAttr(lev, spouseLev(player)));
    for (const msg::Baby& baby : player.state<msg::s13074>().babies()) {
        attrs.add(MarryConfig::getBabyStageData(baby.bid(), baby.stage())["attr"]);
        for (const Value& skill : MarryConfig::getBabyDataByBid(baby.bid())["skills"].items())
            if (MarryConfig::getSkillUnLockStage(baby.bid(), skill.toInt()) <= baby.stage())
                attrs.add(MarryConfig::getSkillAttr(skill.toInt()));
    }
}

// --- The heart lock

PRACTICE(c13050) { tellLock(player); }

PRACTICE(c13051) {
    // Asked before the item is taken, so an active lock doesn't use up a second one.
    if (ownLock(player).is_active()) return player.refuse<msg::s13051>("同心锁已激活");
    if (!RoleRecord::of(player).takeItem(kHeartLock, 1)) return player.refuse<msg::s13051>("没有同心锁，与仙侣成婚后可获得");
    setLev(ownLock(player), 1);
    player.grant<msg::s13051>("同心锁激活成功");
    lockRisen(player);
}

PRACTICE(c13052) {
    msg::HeartLock& lock = ownLock(player);
    msg::s13052 answer;
    // The answer is filled with the lock as it stands, so that refusals carry the present state
    // too. It is filled again after the rise.
    const int before = levOf(lock);
    *answer.mutable_lock() = lock;
    if (!before) return player.refuse("请先激活同心锁", answer);
    if (before >= MarryConfig::getHeartLockTop()) return player.refuse("同心锁已达到最高等级", answer);
    // The number comes from the client: 0 or less becomes 1, and 500 becomes 100. A negative one
    // would otherwise lower the experience.
    const int num = std::clamp(request.num(), 1, 100);
    if (!RoleRecord::of(player).takeItem(misc("marry_stone_bid"), num)) return player.refuse("姻缘石不足", answer);
    int lev = before;
    int64_t exp = lock.exp() + num * misc("marry_stone_exp");
    // Each level's need is paid from the pool until it no longer suffices or the table gives no
    // need above 0. With 35 points and needs of 10 and 20, the lock rises twice and 5 remain.
    for (int64_t need; (need = MarryConfig::getHeartLockExp(lev)) > 0 && exp >= need; ++lev) exp -= need;
    setLev(lock, lev);
    // At the top there is nothing to save for, so the rest is dropped.
    lock.set_exp(lev < MarryConfig::getHeartLockTop() ? exp : 0);
    *answer.mutable_lock() = lock;
    player.grant("", answer);
    // Mere experience changes neither attributes nor what the partner sees; the answer above has
    // already shown it.
    if (lev > before) lockRisen(player);
}

// --- The love box

PRACTICE(c13055) { tellBox(player); }

PRACTICE(c13056) {
    enum { First = 1, Daily };
    msg::s13056 answer;
    answer.set_type(request.type());
    if (!hasBox(player)) return player.refuse("您还没有爱情宝匣", answer);
    msg::LoveBox& box = *player.state<msg::s13055>().mutable_own();
    // A reference to today's counter, so the assignment further down is what marks the daily award
    // as taken.
    int& daily = player.timesToday("lovebox");
    // An unknown type ends in `true` and is refused here. That is why the code below may treat
    // whatever isn't First as Daily.
    if (request.type() == First ? box.is_first_taken() : request.type() == Daily ? daily : true)
        return player.refuse("该奖励已经领取过了", answer);
    std::vector<Reward> rewards;
    if (request.type() == First)
        box.set_is_first_taken(1), rewards = {Reward::of(MarryConfig::getMiscCnfByKey("marry_love_box_first_award"))};
    else daily = 1, rewards = Reward::list(MarryConfig::getMiscCnfByKey("marry_love_box_daily_award"));
    RoleRecord::of(player).gainAll(rewards);
    player.grant("领取成功", answer);
    tellBox(player);
}

PRACTICE(c13057) {
    if (!spouseOf(player)) return player.refuse<msg::s13057>("您还没有仙侣");
    if (hasBox(player)) return player.refuse<msg::s13057>("您已有爱情宝匣");
    if (!Friends::isOnline(player.practice(), spouseOf(player))) return player.refuse<msg::s13057>("您的仙侣不在线");
    player.grant<msg::s13057>("已向仙侣发出请求");
    // A partner with a Player here is asked and decides for themselves. The timer below answers
    // for a spouse who is online without one.
    if (Player* spouse = Marriages::partnerHere(player)) return spouse->send(msg::s13059());
    // Captures numbers instead of the Player, who may be gone in three seconds. Marriage and box
    // are both checked again, since either can change meanwhile. The spouse is the giver, so `own`
    // receives the box.
    player.practice().after(kThinks, [&practice = player.practice(), own = player.role().rid(), spouse = spouseOf(player)] {
        if (areMarried(practice, own, spouse) && practice.stateOf<msg::s13055>(own)->own().end_time() <= practice.time())
            giveBox(practice, spouse, own);
    });
}

PRACTICE(c13058) {
    if (!spouseOf(player)) return player.refuse<msg::s13058>("您还没有仙侣");
    // Looks at the end kept on the giver's side, before any gold is taken.
    if (player.state<msg::s13055>().obj_end() > player.practice().time()) return player.refuse<msg::s13058>("您的仙侣已有爱情宝匣");
    if (!RoleRecord::of(player).pay(kGold, misc("marry_love_box_gold"))) return player.refuse<msg::s13058>("元宝不足");
    player.grant<msg::s13058>("购买成功，您的仙侣收到了爱情宝匣");
    giveBox(player.practice(), player.role().rid(), spouseOf(player));
}

// --- The dungeon

PRACTICE(c13062) {
    if (!spouseOf(player)) return player.refuse<msg::s13062>("单身玩家无法购买副本次数");
    if (!runsToBuy(player)) return player.refuse<msg::s13062>("今日可购买的次数已用完");
    if (!RoleRecord::of(player).payGold(misc("marry_dung_gold"))) return player.refuse<msg::s13062>("元宝不足");
    // Counted before giveRun, because that sends runsToBuy to the client and would otherwise show
    // one too many.
    ++player.timesToday("couplerun");
    player.grant<msg::s13062>("购买成功，双方各增加1次副本次数");
    if (Player* spouse = Marriages::partnerHere(player)) spouse->say("您的仙侣购买了一次仙侣副本，双方各增加1次");
    giveRun(player.practice(), player.role().rid(), spouseOf(player));
}

PRACTICE(c13063) {
    if (!spouseOf(player)) return player.refuse<msg::s13063>("您还没有仙侣");
    if (!Friends::isOnline(player.practice(), spouseOf(player))) return player.refuse<msg::s13063>("您的仙侣不在线");
    Player* spouse = Marriages::partnerHere(player);
    int& bought = player.timesToday("spouserun");  // by one of the server's people
    // A spouse with a Player here is bound by their own quota. For one without, the player's
    // "spouserun" counter stands in, with the same limit.
    if (spouse ? !runsToBuy(*spouse) : bought >= misc("marry_dung_buy_times")) return player.refuse<msg::s13063>("您的仙侣今日已购买过了");
    player.grant<msg::s13063>("已向仙侣发出请求");
    if (spouse) return spouse->send(msg::s13064());
    // Counted when asked and not when granted, so several requests within the delay can't pass the
    // limit. The count stays used even if the marriage ends before the timer fires.
    ++bought;
    player.practice().after(kThinks, [&practice = player.practice(), own = player.role().rid(), spouse = spouseOf(player)] {
        if (!areMarried(practice, own, spouse)) return;
        if (Player* asker = practice.player(own)) asker->say("您的仙侣购买了一次仙侣副本，双方各增加1次");
        giveRun(practice, own, spouse);
    });
}

PRACTICE(c13065) {
    enum { Spouse = 1, Friend };
    // Any type other than Spouse means the closest friend, who was already filtered for being
    // online.
    const int64_t rid = request.type() == Spouse ? spouseOf(player) : closestFriend(player);
    if (!rid) return player.refuse<msg::s13065>(request.type() == Spouse ? "您还没有仙侣" : "没有可以邀请的异性好友");
    if (!Friends::isOnline(player.practice(), rid)) return player.refuse<msg::s13065>("您的仙侣不在线");
    if (const std::string why = Teams::invite(player, rid); !why.empty()) return player.refuse<msg::s13065>(why);
    player.grant<msg::s13065>("邀请已发送");
}

PRACTICE(c13066) { Couples::tellRuns(player); }
PRACTICE(c13067) { Couples::tellRuns(player); }

// --- The babies

PRACTICE(c13074) { player.send(player.state<msg::s13074>()); }

PRACTICE(c13071) {
    msg::s13071 answer;
    answer.set_bid(request.bid());
    // May consume the token, so nothing after it refuses.
    if (const std::string why = activate(player, request.bid()); !why.empty()) return player.refuse(why, answer);
    msg::Baby& baby = *player.state<msg::s13074>().add_babies();
    baby.set_bid(request.bid());
    baby.set_stage(1);
    answer.set_stage(1);
    player.grant("仙娃激活成功", answer);
    RoleRecord::of(player).update();
}

PRACTICE(c13072) {
    msg::s13072 answer;
    answer.set_bid(request.bid());
    msg::Baby* baby = find(player, request.bid());
    if (!baby) return player.refuse("请先激活仙娃", answer);
    answer.set_stage(baby->stage());
    // The row of the next stage must exist, but the price stands in the row of the present one:
    // going from 2 to 3 needs a row for 3 and costs the cost_num of 2.
    if (!MarryConfig::getBabyStageData(baby->bid(), baby->stage() + 1)) return player.refuse("仙娃已达到最高阶", answer);
    if (!RoleRecord::of(player).takeItem(
            misc("marry_love_crystallzation"), MarryConfig::getBabyStageData(baby->bid(), baby->stage())["cost_num"].toInt()))
        return player.refuse("仙缘结晶不足", answer);
    baby->set_stage(baby->stage() + 1);
    answer.set_stage(baby->stage());
    player.grant("升阶成功", answer);
    RoleRecord::of(player).update();
}

// It walks in the pet's place.
PRACTICE(c13073) {
    enum { Show = 1, Hide };
    msg::s13073 answer;
    answer.set_bid(request.bid());
    answer.set_type(request.type());
    if (!find(player, request.bid())) return player.refuse("请先激活仙娃", answer);
    // 0 means no baby is shown, and any type but Show leads there.
    player.state<msg::s13074>().set_show_bid(request.type() == Show ? request.bid() : 0);
    player.grant(request.type() == Show ? "幻化成功" : "已取消幻化", answer);
    tellCompanion(player);
}

// The role's own record names its pet.
PRACTICE_AFTER(c10302) {
    const int baby = player.state<msg::s13074>().show_bid();
    // Sent after the regular answer so that the baby replaces the pet named in it. Only the player
    // gets this one.
    if (!baby) return;
    msg::s10324 seen;
    seen.set_rid(player.role().rid());
    seen.set_srv_id(player.role().srv_id());
    seen.set_pet_bid(baby);
    player.send(seen);
}

// One of the server's people has wishes, too.
PRACTICE_AFTER(c10200) {
    if (player.practice().isChatQuiet) return;
    // `isDue` and `message` are copied into the timer, which outlives this call.
    const auto wish = [&player](double when, const char* what, auto isDue, const auto& message) {
        player.after(when, [&player, what, isDue, message] {
            // Judged when the timer fires, not at login. The counter comes last, so a wish that
            // isn't due leaves the day's single chance unused for a later login.
            if (!isSomebody(spouseOf(player)) || !isDue() || player.timesToday(what)++) return;
            player.send(message);
        });
    };
    // Due when the player's spouse has no running box, going by the end kept on the giver's side.
    wish(
        kWantsBox, "boxwish", [&player] { return player.state<msg::s13055>().obj_end() <= player.practice().time(); }, msg::s13059());
    wish(
        kWantsRun, "runwish", [&player] { return runsToBuy(player) > 0; }, msg::s13064());
}
