// Marriages of the practice server: proposals, who has whom, and the titles of couples.
#include "practice/social/Marriages.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/MarryConfig.h"
#include "couple.pb.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Festivals.h"
#include "practice/role/Titles.h"
#include "practice/social/Chat.h"
#include "practice/social/Friends.h"
#include "practice/social/Mails.h"

using Player = Practice::Player;

namespace {

// kLev binds both partners, save for the server's own people. kGold is an asset number; c13001
// also counts the asset after it when a price allows that.
constexpr int kGold = 2, kLev = 152;
constexpr int kForBoth = 2;  // of what a proposal brings: for whom, a sex or this
constexpr double kThinks = 3, kLooks = 20, kFalls = 120;  // kFalls: so long after it came in, a role is proposed to

// To a role: by whom, and for which grade.
struct Proposals {
    // One entry for each suitor, so asking again replaces the grade instead of adding a second
    // proposal.
    std::map<int64_t, int> from;
};

int needed(const char* key) { return MarryConfig::getMiscCnfByKey(key).toInt(); }
// 0 means unmarried, but also that nothing is kept of this person. For the server's own people
// refusal therefore looks at obj_name as well.
int64_t partnerOf(Practice& practice, int64_t rid) {
    const auto* kept = practice.stateOf<msg::KeptMarriage>(rid);
    return kept ? kept->obj() : 0;
}

// From one of the server's own people to the player they married, since they have no KeptMarriage
// of their own. Entries can outlive the marriage, so a reader has to check them.
auto& spouses(Practice& practice) { return *practice.state<msg::KeptWeddings>().mutable_spouses(); }

// The role's own record names the spouse; who sees it hears of it.
void setSpouse(Practice& practice, int64_t rid, const std::string& name) {
    auto* all = practice.stateOf<msg::s10208>(rid);
    if (!all) return;  // one of the server's own people
    // The name is stored for somebody who is away too; the messages below are for a player who is
    // in.
    all->mutable_base()->set_obj_name(name);
    Player* player = practice.player(rid);
    if (!player) return;
    player->send(all->base());
    msg::s13005 seen;
    seen.set_rid(rid);
    seen.set_srv_id(all->base().srv_id());
    seen.set_obj_name(name);
    RoleRecord::of(*player).tellOthers(seen);
    // This sends what KeptMarriage holds at the moment, so marry and part change that record
    // before they call setSpouse.
    Marriages::tell(*player);
    Couples::changed(*player);
}

// What a bride price brings.
void reward(Player& player, int grade) {
    const Value& row = MarryConfig::getBridePrice(grade);
    std::vector<Reward> rewards;
    // The fourth value of an award says whom it is for: a sex, or kForBoth.
    for (const Value& one : row["award"].items())
        if (const int sex = one.at(3).toInt(); sex == kForBoth || sex == player.role().sex()) rewards.push_back(Reward::of(one));
    RoleRecord::of(player).gainAll(rewards);
    giveTitle(player, row["title"].toInt());
}

void tellWorld(Practice& practice, int64_t one, int64_t other, int grade) {
    msg::s13004 news;
    // The two places are told apart by career alone. refusal demands different careers, so a
    // couple with one partner of career 1 fills both.
    for (const int64_t rid : {one, other}) {
        const auto who = knownPerson(practice, rid);
        *(who->career() == 1 ? news.mutable_boy() : news.mutable_girl()) = Marriages::describe(*who);
    }
    news.set_grade(grade);
    for (Player* player : practice.players()) player->send(news);
}

// Why these two can't marry. Couples may do so again, in any grade.
std::string refusal(Player& player, int64_t rid, int grade) {
    Practice& practice = player.practice();
    const auto who = knownPerson(practice, rid);
    const auto& own = player.state<msg::KeptMarriage>();
    if (!who || !MarryConfig::getBridePrice(grade)) return "无法向对方提亲";
    // Leaves early for a couple, so level, career and intimacy aren't asked again when they repeat
    // the marriage.
    if (own.obj() == rid) return "";
    if (own.obj()) return "您已有仙侣";
    // The first test finds married players, the second those whose spouse is known only by name.
    if (partnerOf(practice, rid) || !who->obj_name().empty()) return "对方已有仙侣";
    if (RoleRecord::of(player).base().lev() < kLev || (who->lev() < kLev && !isSomebody(rid)))  // the server's people never rise
        return fmt::format("双方等级达到{}级方可结婚", kLev);
    if (who->career() == player.role().career()) return "只能向异性仙友提亲";
    if (Friends::intimacy(player, rid) < needed("marry_intimacy")) return fmt::format("双方亲密度需达到{}", needed("marry_intimacy"));
    return "";
}

bool pay(Player& player, int grade) {
    const Value& row = MarryConfig::getBridePrice(grade);
    RoleRecord& role = RoleRecord::of(player);
    // With is_bind the price goes through payGold, otherwise it must come from kGold alone. c13001
    // checks the purse by the same distinction before a proposal goes out.
    return row["is_bind"].toInt() ? role.payGold(row["price"].toInt()) : role.pay(kGold, row["price"].toInt());
}

// That nothing came of it. Who is away finds a mail.
void tellSuitor(Practice& practice, int64_t rid, const std::string& why) {
    if (Player* suitor = practice.player(rid)) suitor->refuse<msg::s13001>(why);
    else Mails::send(practice, rid, "提亲未成", why);
}

void wed(Practice& practice, int64_t one, int64_t other, int grade) {
    Marriages::marry(practice, one, other, grade);
    for (const auto& [own, partner] : {std::pair(one, other), std::pair(other, one)}) {
        Player* player = practice.player(own);
        if (!player) continue;
        // The exchange empties the list before anybody is told. A proposal by the new partner
        // vanishes silently, while the other suitors hear that they came too late.
        for (const auto& [from, wanted] : std::exchange(player->state<Proposals>().from, {}))  // both may have asked: one pays
            if (from != partner) tellSuitor(practice, from, player->role().name() + "已与他人结为仙侣");
    }
    // Paid out for each marriage, a repeated one included, according to the grade just chosen and
    // not the highest so far.
    for (const int64_t rid : {one, other})
        if (Player* player = practice.player(rid)) reward(*player, grade);
    Festivals::married(practice, one, other, grade);
    tellWorld(practice, one, other, grade);
}

void tellProposal(Player& player, int64_t from, int grade) {
    msg::s13002 news;
    *news.mutable_from() = Marriages::describe(*knownPerson(player.practice(), from));
    news.set_grade(grade);
    player.send(news);
}

// One of the server's people who is close to the role asks for its hand.
void fall(Player& player) {
    // At most one such proposal a day, and none to a married player or while chat is quiet.
    if (player.practice().isChatQuiet || player.state<msg::KeptMarriage>().obj() || player.timesToday("suitor")) return;
    for (const int64_t rid : Friends::of(player)) {
        // refusal is asked as if the player were the suitor, with grade 1, so level, career and
        // intimacy must fit before a friend asks.
        if (!isSomebody(rid) || !Friends::isOnline(player.practice(), rid) || !refusal(player, rid, 1).empty()) continue;
        ++player.timesToday("suitor");
        // Stored like a player's proposal, so that c13003 can find it when the answer comes.
        player.state<Proposals>().from[rid] = 1;
        return tellProposal(player, rid, 1);
    }
}

}  // namespace

msg::MarryRole Marriages::describe(const msg::SceneRole& who) {
    msg::MarryRole role;
    introduce(role, who);
    return role;
}

// Empty for an unmarried player, and also if the partner's id is no longer known.
std::optional<msg::SceneRole> Marriages::partner(Player& player) {
    const int64_t rid = player.state<msg::KeptMarriage>().obj();
    return rid ? knownPerson(player.practice(), rid) : std::nullopt;
}
Player* Marriages::partnerHere(Player& player) { return player.practice().player(player.state<msg::KeptMarriage>().obj()); }

void Marriages::marry(Practice& practice, int64_t one, int64_t other, int grade) {
    for (const auto& [own, obj] : {std::pair(one, other), std::pair(other, one)}) {
        auto* kept = practice.stateOf<msg::KeptMarriage>(own);
        // The server's own people have only this entry; grade, time and weddings are kept on the
        // player's side.
        if (!kept) spouses(practice)[own] = obj;
        if (!kept) continue;
        // The time moves only with a new partner, so a repeated marriage doesn't put off the
        // anniversary.
        if (kept->obj() != obj) kept->set_time(practice.time());
        kept->set_obj(obj);
        // A lower grade doesn't take away a higher one: grade 3 followed by grade 1 stays 3. The
        // weddings of both add up.
        kept->set_grade(std::max(kept->grade(), grade));
        kept->set_weddings(kept->weddings() + MarryConfig::getBridePrice(grade)["times"].toInt());
        setSpouse(practice, own, knownPerson(practice, obj)->name());
    }
}

// Writes the marriage straight into the records, without the payment, rewards and messages of wed.
// Both the player's KeptMarriage and the entry in spouses are needed, as dress compares them.
void Marriages::begin(Player& player, RoleRecord& role, const msg::SceneRole& with) {
    constexpr int kGrade = 2;
    auto& kept = player.state<msg::KeptMarriage>();
    kept.set_obj(with.rid());
    kept.set_grade(kGrade);
    kept.set_time(player.practice().time());
    kept.set_weddings(1);
    spouses(player.practice())[with.rid()] = player.role().rid();
    role.base().set_obj_name(with.name());
    role.titles.add_titles()->set_bid(MarryConfig::getBridePrice(kGrade)["title"].toInt());
    Couples::begin(player, role);
}

void Marriages::part(Player& player) {
    Practice& practice = player.practice();
    // obj is read before the loop clears the record it comes from.
    const int64_t own = player.role().rid(), obj = player.state<msg::KeptMarriage>().obj();
    Weddings::cancel(practice, own);
    for (const int64_t rid : {own, obj})
        if (auto* kept = practice.stateOf<msg::KeptMarriage>(rid)) {
            // The titles already claimed go too, so they can be earned anew in a later marriage.
            kept->Clear();
            Couples::part(practice, rid);
            setSpouse(practice, rid, "");
        }
}

void Marriages::dress(Practice& practice, msg::SceneRole& somebody) {
    // part leaves the entry in spouses, so it counts only while the player's own record still
    // names this person.
    const auto spouse = spouses(practice).find(somebody.rid());
    if (spouse != spouses(practice).end() && partnerOf(practice, spouse->second) == somebody.rid())  // it may be over
        somebody.set_obj_name(practice.accounts().find(spouse->second)->name());
}

void Marriages::tell(Player& player) {
    const auto& kept = player.state<msg::KeptMarriage>();
    msg::s13000 state;
    // Without a partner the state goes out with no obj, which also serves as the news that a
    // marriage has ended.
    if (const auto who = partner(player)) {
        *state.mutable_obj() = describe(*who);
        state.set_grade(kept.grade());
        state.set_time(kept.time());
        state.set_weddings(kept.weddings());
    }
    if (const msg::KeptWedding* wedding = Weddings::of(player.practice(), player.role().rid())) {
        state.mutable_wedding()->set_begin(wedding->begin());
        for (const int64_t rid : wedding->guests())
            if (const auto who = knownPerson(player.practice(), rid)) *state.mutable_wedding()->add_guests() = describe(*who);
    }
    player.send(state);
}

PRACTICE(c13000) { Marriages::tell(player); }

// --- Proposals

// The server's own people agree, and so does the partner each time.
PRACTICE(c13001) {
    if (const std::string why = refusal(player, request.rid(), request.grade()); !why.empty()) return player.refuse<msg::s13001>(why);
    Practice& practice = player.practice();
    const Value& row = MarryConfig::getBridePrice(request.grade());
    const RoleRecord& role = RoleRecord::of(player);
    // Only a check; nothing is taken yet. With a price of 500, 200 in kGold and 300 in the next
    // asset are enough if is_bind is set, and too little otherwise.
    if (role.asset(kGold) + (row["is_bind"].toInt() ? role.asset(kGold + 1) : 0) < row["price"].toInt())
        return player.refuse<msg::s13001>("元宝不足");
    if (!Friends::isOnline(practice, request.rid())) return player.refuse<msg::s13001>("对方不在线，请稍后再来提亲");
    player.grant<msg::s13001>("聘礼已送出，请静候佳音");
    if (Player* other = practice.player(request.rid())) {
        // Stored before the other is told, since c13003 answers from this entry. The suitor pays
        // only once the other agrees.
        other->state<Proposals>().from[player.role().rid()] = request.grade();
        return tellProposal(*other, player.role().rid(), request.grade());
    }
    // Ids and grade are captured by value, because the suitor may be gone when the answer is due.
    practice.after(kThinks, [&practice, own = player.role().rid(), rid = request.rid(), grade = request.grade()] {
        Player* suitor = practice.player(own);
        if (!suitor) return;
        // Things may have changed during the wait, such as a marriage to somebody else. Asked
        // before pay, so that a refused suitor loses nothing.
        if (const std::string why = refusal(*suitor, rid, grade); !why.empty()) return tellSuitor(practice, own, why);
        if (!pay(*suitor, grade)) return suitor->say("元宝不足，提亲未成");
        sayInPrivate(*suitor, *knownPerson(practice, rid), "我愿意！执子之手，与子偕老。#001");
        wed(practice, own, rid, grade);
    });
}

PRACTICE(c13003) {
    Practice& practice = player.practice();
    auto& proposals = player.state<Proposals>().from;
    const auto proposal = proposals.find(request.rid());
    if (proposal == proposals.end()) return player.refuse<msg::s13003>("该提亲已失效");
    // Copied before the erase, which makes the iterator invalid. Erasing first also means that a
    // proposal can be answered only once, whatever comes of it.
    const int grade = proposal->second;
    proposals.erase(proposal);
    Player* suitor = practice.player(request.rid());
    if (!request.is_agree()) {
        tellSuitor(practice, request.rid(), player.role().name() + "婉拒了您的提亲");
        return player.grant<msg::s13003>("您婉拒了对方的提亲");
    }
    // Checked again from the side of the one who was asked, as a proposal can have waited for
    // long.
    if (const std::string why = refusal(player, request.rid(), grade); !why.empty()) return player.refuse<msg::s13003>(why);
    // The server's own people pay nothing. A player must be in and able to pay, and this is the
    // last condition, so the price is taken only if the wedding follows.
    if (!isSomebody(request.rid()) && (!suitor || !pay(*suitor, grade))) {
        tellSuitor(practice, request.rid(), suitor ? "元宝不足，提亲未成" : player.role().name() + "答应了您的提亲，可您不在线，请再次提亲");
        return player.refuse<msg::s13003>(suitor ? "对方元宝不足，提亲未成" : "对方已经离线");
    }
    player.grant<msg::s13003>("恭喜你们喜结良缘！");
    wed(practice, player.role().rid(), request.rid(), grade);
}

PRACTICE_AFTER(c10200) {
    constexpr int64_t kYear = 365 * 86400;
    constexpr int kAnniversary = 33885;  // a title
    // Due once 31536000 seconds have passed since the time of the marriage, and looked at only
    // when the player comes in.
    if (const auto& kept = player.state<msg::KeptMarriage>(); kept.obj() && player.practice().time() >= kept.time() + kYear)
        giveTitle(player, kAnniversary);
    // Puts the entry in spouses back from the player's own record, so that dress can find it.
    if (const int64_t obj = player.state<msg::KeptMarriage>().obj(); isSomebody(obj)) spouses(player.practice())[obj] = player.role().rid();
    // Proposals that can't be shown now stay in the list and get another chance at the next login.
    for (const auto& [from, grade] : player.state<Proposals>().from)
        if (Friends::isOnline(player.practice(), from) && refusal(player, from, grade).empty()) tellProposal(player, from, grade);
    // Taken once at login and captured by value, so that looks every 20 measure the 120 from the
    // same moment.
    const double since = player.practice().now();
    player.every(kLooks, [&player, since] {
        if (player.practice().now() >= since + kFalls) fall(player);
    });
}

PRACTICE_AFTER(c10232) {  // a new name
    // The name belongs in the spouse's record, which changes even if that spouse is away. For the
    // server's own people setSpouse does nothing.
    if (const int64_t obj = player.state<msg::KeptMarriage>().obj()) setSpouse(player.practice(), obj, player.role().name());
}

// --- Titles

PRACTICE(c13080) {
    msg::s13080 answer;
    *answer.mutable_bids() = player.state<msg::KeptMarriage>().titles();
    player.send(answer);
}

PRACTICE(c13081) {
    msg::s13081 answer;
    // Set before the checks, so that a refusal names the title as well.
    answer.set_bid(request.bid());
    auto& kept = player.state<msg::KeptMarriage>();
    const auto& rows = MarryConfig::getTitles().items();
    const auto row = std::ranges::find(rows, request.bid(), [](const Value& one) { return one["bid"].toInt(); });
    if (row == rows.end() || !kept.obj()) return player.refuse("无法领取该称号", answer);
    // Titles are counted in the marriage record, so this holds for the present marriage and not
    // for ever.
    if (std::ranges::count(kept.titles(), request.bid())) return player.refuse("您已领取过该称号", answer);
    const msg::HeartLock& lock = player.state<msg::s13050>().lock();
    // A lock that isn't active counts as level 0, which still meets a row that asks for 0.
    const int lev = lock.is_active() ? MarryConfig::getHeartLockLev(lock.stage(), lock.lev()) : 0;
    const int baby = (*row)["baby"].toInt();
    // All the row's demands must be met together; a baby of 0 means that none is asked for.
    const bool isMet = lev >= (*row)["heart_locket_lev"].toInt() && Friends::intimacy(player, kept.obj()) >= (*row)["intimacy"].toInt() &&
        (!baby || std::ranges::count(player.state<msg::s13074>().babies(), baby, &msg::Baby::bid));
    if (!isMet) return player.refuse("尚未达到领取条件", answer);
    kept.add_titles(request.bid());
    giveTitle(player, request.bid());
    player.grant("称号领取成功", answer);
}
