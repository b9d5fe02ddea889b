// Friends, enemies and black lists, of players and of the server's own people.
#include "practice/social/Friends.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/social/Chat.h"
#include "practice/social/Marriages.h"
#include "practice/world/Land.h"

using Links = google::protobuf::RepeatedPtrField<msg::KeptFriend>;

namespace {

// The numbers go out as the type of s11603 and s11604, and c11604 asks by them; 0 is left free
// there for all lists together.
enum List { AllFriends = 1, Black, Recent, Enemies };
// Sent as the code of s11609. Name carries its news as text, the others as a number.
enum Change { Name = 2, Level = 4, Online = 9, Killed = 11 };
// isFull only tells whether kMost is reached; befriend adds without asking, so its callers ask
// first. kRecent is applied in talked, kProposed in propose.
constexpr int kMost = 30, kRecent = 30, kProposed = 8;
constexpr int kLev = 10, kCompany = 6000;  // from which level on people come, and the first number of those who do
constexpr int kVisits = 4;  // so many come by themselves
constexpr double kThinks = 2.5, kLooks = 20, kNextVisit = 600, kNextLetter = 240;
constexpr int kProposesAgain = 10;
constexpr int kGold = 2;
constexpr const char* kLetters[] = {
    "在忙什么呢？#003", "晚上一起打副本吧！", "刚得了一件好宝贝#001", "道友，好久不见，近来可好？", "蟠桃熟了，快来尝尝#008"};

// Holds the item that pays for a trace, the price in gold without that item, and how long a trace
// lasts.
const Value& traceTable() { return GetConfig("sns")["misc"]["trace"]; }

// What visit and c11605 remember of a player between calls. The zeros matter: the first visit is
// due at once, the first letter is still to be timed, and nothing has been proposed yet.
struct Company {
    double nextVisit = 0, nextLetter = 0;
    int64_t proposed = 0;
    size_t letters = 0;
};

// Null for those of whom nothing is kept, such as the server's own people. Loops over both sides
// of a friendship skip a null side, so they serve both kinds of friend.
msg::KeptFriends* keptOf(Practice& practice, int64_t rid) { return practice.stateOf<msg::KeptFriends>(rid); }

// Points into the list itself, so changes made through it are kept. Use it before anything is
// removed from the same list, since removal can shift the entries.
msg::KeptFriend* find(Links& links, int64_t rid) {
    const auto found = std::ranges::find(links, rid, &msg::KeptFriend::rid);
    return found == links.end() ? nullptr : &*found;
}

// Keeps one entry per person: who is already there gets only a new time, while intimacy and
// track_time stay. An enemy who kills again thus remains traced.
msg::KeptFriend& add(Links& links, int64_t rid, int64_t time) {
    msg::KeptFriend* link = find(links, rid);
    if (!link) link = links.Add();
    link->set_rid(rid);
    link->set_time(time);
    return *link;
}

void remove(Links& links, int64_t rid) {
    // remove_if moves the entries that stay to the front and erase cuts off the rest; an rid that
    // isn't there changes nothing.
    links.erase(std::remove_if(links.begin(), links.end(), [rid](const msg::KeptFriend& link) { return link.rid() == rid; }), links.end());
}
void remove(google::protobuf::RepeatedField<int64_t>& rids, int64_t rid) {
    rids.erase(std::remove(rids.begin(), rids.end(), rid), rids.end());
}

// As `own` sees that one; without an id, when nobody has it any more.
msg::FriendRole describe(Practice& practice, msg::KeptFriends& own, int64_t rid) {
    msg::FriendRole role;
    const auto who = knownPerson(practice, rid);
    // The rid of this empty role is 0, and by that tellAll leaves the person out.
    if (!who) return role;
    introduce(role, *who);
    role.set_realm(who->realm());
    const auto title = std::ranges::find(who->animate(), GameConfig::Look::RankTitle, &msg::Show::key);
    if (title != who->animate().end()) role.set_touxian(static_cast<int>(title->val()));
    role.set_is_online(Friends::isOnline(practice, rid));
    // Three lists are searched whichever one is being told, as the same person can be friend,
    // recent contact and enemy at once.
    if (const auto* link = find(*own.mutable_friends(), rid)) role.set_is_friend(1), role.set_intimacy(link->intimacy());
    if (const auto* link = find(*own.mutable_recent(), rid)) role.set_last_time(link->time());
    if (const auto* link = find(*own.mutable_enemies(), rid)) role.set_kill_time(link->time()), role.set_track_time(link->track_time());
    return role;
}

// Call it once the entry is in the list, because describe reads intimacy and times from there.
void tellJoined(Practice::Player& player, int list, int64_t rid) {
    msg::s11603 news;
    news.set_type(list);
    *news.mutable_role() = describe(player.practice(), player.state<msg::KeptFriends>(), rid);
    player.send(news);
}

// Only the client of `whom` is told, if that player is in; the kept lists are changed by part.
void tellLeft(Practice& practice, int64_t whom, int64_t rid) {
    msg::s11607 news;
    news.set_type(AllFriends);
    news.set_rid(rid);
    news.set_srv_id("1");
    if (const auto who = knownPerson(practice, rid)) news.set_srv_id(who->srv_id());
    if (Practice::Player* player = practice.player(whom)) player->send(news);
}

// False where nothing is kept, so the server's own people can take on any number of friends.
bool isFull(Practice& practice, int64_t rid) {
    const auto* kept = keptOf(practice, rid);
    return kept && kept->friends_size() >= kMost;
}

void befriend(Practice& practice, int64_t one, int64_t other) {
    // The first pass writes to the record of `one`, the second to that of `other`. A record
    // changes even when its player is away; only the news needs somebody to receive it.
    for (const auto& [own, added] : {std::pair(one, other), std::pair(other, one)}) {
        msg::KeptFriends* kept = keptOf(practice, own);
        if (!kept) continue;
        // Done on both sides, so if each had applied to the other, one agreement settles both
        // applications.
        remove(*kept->mutable_applicants(), added);
        add(*kept->mutable_friends(), added, practice.time());
        add(*kept->mutable_recent(), added, practice.time());
        if (Practice::Player* player = practice.player(own)) tellJoined(*player, AllFriends, added);
    }
}

// The intimacy goes with the entries, so friends who make up later start again from 0. Clients
// aren't told here; c11606 and c11608 do that.
void part(Practice& practice, int64_t one, int64_t other) {
    for (const auto& [own, gone] : {std::pair(one, other), std::pair(other, one)}) {
        if (msg::KeptFriends* kept = keptOf(practice, own)) remove(*kept->mutable_friends(), gone), remove(*kept->mutable_recent(), gone);
        // The one who is gone may have been the closest friend, on whom the attributes depend.
        if (Practice::Player* player = practice.player(own)) RoleRecord::of(*player).update();
    }
}

// The level that two friends have reached.
const Value& bondOf(int intimacy) {
    // The rows must follow each other without gaps and ask for rising intimacy, since the walk
    // stops at the first row that is missing or asks for more. If rows 1, 2 and 3 asked for 100,
    // 300 and 600, an intimacy of 300 would give row 2, and 99 would give row 0.
    const Value& levels = GetConfig("sns")["snsData"];
    int lev = 0;
    while (levels[lev + 1] && levels[lev + 1]["intimacy"].toInt() <= intimacy) ++lev;
    return levels[lev];
}

void apply(Practice& practice, int64_t from, int64_t to) {
    msg::KeptFriends* kept = keptOf(practice, to);
    if (!kept) return;
    // Whoever asks again moves to the end instead of standing there twice.
    remove(*kept->mutable_applicants(), from);
    kept->add_applicants(from);
    Practice::Player* player = practice.player(to);
    if (!player) return;
    msg::s11601 news;
    *news.add_list() = describe(practice, *kept, from);
    player->send(news);
}

// All who know the player, what has changed.
void tellNews(Practice::Player& player, Change code, int64_t val, const std::string& text = "") {
    msg::s11609 news;
    news.set_rid(player.role().rid());
    news.set_srv_id(player.role().srv_id());
    auto* change = news.add_list();
    change->set_code(code);
    change->set_val(val);
    change->set_text(text);
    for (Practice::Player* other : player.practice().players()) {
        // The other's lists decide, not the player's own: somebody who has the player as an enemy
        // hears the news even if the player has no entry for them. The black list doesn't count.
        auto& known = other->state<msg::KeptFriends>();
        const bool isKnown = find(*known.mutable_friends(), news.rid()) || find(*known.mutable_recent(), news.rid()) ||
            find(*known.mutable_enemies(), news.rid());
        if (other != &player && isKnown) other->send(news);
    }
}

// The server's own people make themselves known.
void visit(Practice::Player& player) {
    Practice& practice = player.practice();
    auto& kept = player.state<msg::KeptFriends>();
    auto& company = player.state<Company>();
    // Asked at each look, so a player who reaches kLev while in the game gets company without
    // coming in again.
    if (practice.isChatQuiet || RoleRecord::of(player).base().lev() < kLev) return;
    // The count stands in KeptFriends beside the lists, so kVisits limits the visits in all, while
    // nextVisit only spaces them out.
    if (kept.company() < kVisits && practice.now() >= company.nextVisit && !isFull(practice, player.role().rid())) {
        company.nextVisit = practice.now() + kNextVisit;
        kept.set_company(kept.company() + 1);
        // The count has just gone up, so the visitors are numbers 6005, 6009, 6013 and 6017, each
        // three levels above the player. They merely apply; the player still has to agree.
        apply(practice, somebody(kCompany + 4 * kept.company() + 1, RoleRecord::of(player).base().lev() + 3).rid(), player.role().rid());
    }
    // The first letter waits half the usual time, 120, from the first look that gets this far.
    if (!company.nextLetter) company.nextLetter = practice.now() + kNextLetter / 2;
    if (practice.now() < company.nextLetter) return;
    std::vector<int64_t> writers = Friends::of(player);
    // Friends::of gave a copy, so striking people from it leaves the friends as they are.
    std::erase_if(writers, [&practice](int64_t rid) { return !isSomebody(rid) || !Friends::isOnline(practice, rid); });
    // nextLetter isn't moved here, so a friend who can write is noticed at the very next look.
    if (writers.empty()) return;
    company.nextLetter = practice.now() + kNextLetter;
    // One counter picks both writer and text. With two writers and five texts, a count of 5 gives
    // writers[1] and kLetters[0], as 5 % 2 is 1 and 5 % 5 is 0.
    const size_t at = company.letters++;
    sayInPrivate(player, *personOf(practice, writers[at % writers.size()]), kLetters[at % std::size(kLetters)]);
}

}  // namespace

// That with the closest friend counts.
GIVES_ATTRS(Other) {
    // Without friends this stays 0 and row 0 of the levels is used. part and addIntimacy call
    // RoleRecord::update() where the maximum can fall or reach a new level.
    int closest = 0;
    for (const msg::KeptFriend& link : player.state<msg::KeptFriends>().friends()) closest = std::max(closest, link.intimacy());
    attrs.add(bondOf(closest)["attr"]);
}

// --- What others ask

std::vector<int64_t> Friends::of(Practice::Player& player) {
    std::vector<int64_t> all;
    for (const msg::KeptFriend& link : player.state<msg::KeptFriends>().friends()) all.push_back(link.rid());
    return all;
}

bool Friends::areFriends(Practice& practice, int64_t one, int64_t other) {
    if (isSomebody(one)) std::swap(one, other);  // of whom nothing is kept
    // Friendship is written on both sides, so one record is enough to answer. Between two of the
    // server's own people there is none, and the answer is false.
    msg::KeptFriends* kept = keptOf(practice, one);
    return kept && find(*kept->mutable_friends(), other);
}

// Goes one way: whether `by` has listed `rid`, not the reverse. c11600 asks in both directions and
// treats them differently.
bool Friends::isBlack(Practice& practice, int64_t rid, int64_t by) {
    msg::KeptFriends* kept = keptOf(practice, by);
    return kept && find(*kept->mutable_black(), rid);
}

// For the server's own people this follows from the id alone and doesn't change with time: 5000 /
// 1000 % 4 is 1, so online; 8000 / 1000 % 4 is 0, so not.
bool Friends::isOnline(Practice& practice, int64_t rid) { return isSomebody(rid) ? rid / 1000 % 4 != 0 : practice.player(rid) != nullptr; }

int Friends::intimacy(Practice::Player& player, int64_t rid) {
    const msg::KeptFriend* link = find(*player.state<msg::KeptFriends>().mutable_friends(), rid);
    return link ? link->intimacy() : 0;
}

void Friends::addIntimacy(Practice::Player& player, int64_t rid, int points) {
    Practice& practice = player.practice();
    // Each side keeps its own number and gets the points for itself; a side without a record or
    // without the link is passed over.
    for (const auto& [own, other] : {std::pair(player.role().rid(), rid), std::pair(rid, player.role().rid())}) {
        msg::KeptFriends* kept = keptOf(practice, own);
        msg::KeptFriend* link = kept ? find(*kept->mutable_friends(), other) : nullptr;
        if (!link) continue;
        // Read before the points are added, to be compared with the level afterwards.
        const int before = bondOf(link->intimacy())["lev"].toInt();
        link->set_intimacy(link->intimacy() + points);
        msg::s11615 news;
        news.set_rid(other);
        news.set_srv_id(knownPerson(practice, other)->srv_id());
        news.set_intimacy(link->intimacy());
        // Points count for somebody who is away too; only the message and the update need the
        // player.
        Practice::Player* there = practice.player(own);
        if (!there) continue;
        there->send(news);
        // The attributes depend on the level, so points gained within one level need no update.
        if (bondOf(link->intimacy())["lev"].toInt() > before) RoleRecord::of(*there).update();
    }
}

void Friends::talked(Practice& practice, int64_t one, int64_t other) {
    for (const auto& [own, partner] : {std::pair(one, other), std::pair(other, one)}) {
        msg::KeptFriends* kept = keptOf(practice, own);
        if (!kept) continue;
        add(*kept->mutable_recent(), partner, practice.time());
        // add lengthens the list by one at most, so one entry goes: the one whose time lies
        // furthest back.
        if (kept->recent_size() > kRecent)
            kept->mutable_recent()->erase(std::ranges::min_element(*kept->mutable_recent(), {}, &msg::KeptFriend::time));
    }
}

void Friends::killedBy(Practice::Player& player, const msg::SceneRole& killer) {
    auto& enemies = *player.state<msg::KeptFriends>().mutable_enemies();
    // Asked before add, after which the killer would be found in any case. It makes the item a
    // gift for the first kill only.
    const bool isKnown = find(enemies, killer.rid());
    add(enemies, killer.rid(), player.practice().time());
    if (!isKnown) {
        RoleRecord::of(player).addItem(traceTable()["itemBid"].toInt(), 1);  // to pay him back
        return tellJoined(player, Enemies, killer.rid());
    }
    // The player was told of this enemy at the first kill, so only the new time is sent.
    msg::s11609 news;
    news.set_rid(killer.rid());
    news.set_srv_id(killer.srv_id());
    auto* change = news.add_list();
    change->set_code(Killed);
    change->set_val(player.practice().time());
    player.send(news);
}

bool Friends::keepLine(Practice& practice, int64_t from, int64_t to, const msg::ChatSaid& said) {
    msg::KeptFriends* kept = keptOf(practice, to);
    // The recipient's own list decides. False tells the caller that nothing was stored.
    if (!kept || !find(*kept->mutable_friends(), from)) return false;
    auto* line = kept->add_lines();
    line->set_rid(from);
    line->set_srv_id(said.srv_id());
    *line->mutable_msg() = said.msg();
    line->set_mtime(said.srv_time());
    return true;
}

// --- The lists

// All lists, or that of a type; and what waits for the role.
static void tellAll(Practice::Player& player, int wanted = 0) {
    Practice& practice = player.practice();
    auto& kept = player.state<msg::KeptFriends>();
    msg::s11604 answer;
    const auto list = [&](int type, const Links& links) {
        // A wanted type of 0 stands for all four.
        if (wanted && wanted != type) return;
        // A list without people goes out as well, with its type and no roles.
        auto* told = answer.add_list();
        told->set_type(type);
        for (const msg::KeptFriend& link : links)
            if (const auto role = describe(practice, kept, link.rid()); role.rid()) *told->add_list() = role;
    };
    list(AllFriends, kept.friends());
    list(Black, kept.black());
    list(Recent, kept.recent());
    list(Enemies, kept.enemies());
    player.send(answer);
    // Sent whatever type is wanted, so asking for a single list also brings the applications and
    // the waiting lines.
    msg::s11601 applications;
    for (const int64_t rid : kept.applicants())
        if (const auto role = describe(practice, kept, rid); role.rid()) *applications.add_list() = role;
    if (applications.list_size()) player.send(applications);
    msg::s11612 lines;
    *lines.mutable_list() = {kept.lines().rbegin(), kept.lines().rend()};  // the newest first
    // Each line is handed over once, so the copy above has to be made before this.
    kept.clear_lines();
    if (lines.list_size()) player.send(lines);
}

PRACTICE(c11604) { tellAll(player, request.type()); }

PRACTICE_AFTER(c10200) {
    tellAll(player);  // after a lost connection, the client doesn't ask
    tellNews(player, Online, true);
    // visit keeps its own times, and this only sets how finely they are checked: a letter that has
    // fallen due can come up to 20 later.
    player.every(kLooks, [&player] { visit(player); });
}
PRACTICE_LEAVE { tellNews(player, Online, false); }
PRACTICE_AFTER(c10232) { tellNews(player, Name, 0, player.role().name()); }
NEW_LEVEL { tellNews(player, Level, role.base().lev()); }

// --- Friends

PRACTICE(c11600) {
    Practice& practice = player.practice();
    const int64_t own = player.role().rid();
    int sent = 0;
    for (const msg::FriendId& id : request.list()) {
        // These are passed over in silence; the player hears a refusal only if nobody else in the
        // request could be asked.
        if (id.rid() == own || !knownPerson(practice, id.rid()) || Friends::areFriends(practice, own, id.rid())) continue;
        if (Friends::isBlack(practice, id.rid(), own)) return player.refuse<msg::s11600>("对方在您的黑名单中");
        ++sent;
        if (isSomebody(id.rid()))
            practice.after(kThinks, [&practice, own, rid = id.rid()] {
                // Asked again because the list may have filled up, or the two become friends,
                // during the wait. The id is captured instead of the player, who may have left by
                // now.
                if (!isFull(practice, own) && !Friends::areFriends(practice, own, rid)) befriend(practice, own, rid);
            });
        else if (!Friends::isBlack(practice, own, id.rid())) apply(practice, own, id.rid());
    }
    if (sent) player.grant<msg::s11600>("好友申请已发送");
    else player.refuse<msg::s11600>("无法向对方发送好友申请");
}

PRACTICE(c11602) {
    Practice& practice = player.practice();
    auto& applicants = *player.state<msg::KeptFriends>().mutable_applicants();
    if (std::ranges::find(applicants, request.rid()) == applicants.end()) return player.refuse<msg::s11602>("该申请已失效");
    // Both limits are checked before the application is removed, so with a full list it stays and
    // can be accepted later.
    if (request.is_agree() && isFull(practice, player.role().rid())) return player.refuse<msg::s11602>("好友数量已达上限");
    if (request.is_agree() && isFull(practice, request.rid())) return player.refuse<msg::s11602>("对方的好友数量已达上限");
    remove(applicants, request.rid());
    if (!request.is_agree()) return player.grant<msg::s11602>("已拒绝对方的好友申请");
    befriend(practice, player.role().rid(), request.rid());
    player.grant<msg::s11602>("你们已成为好友");
}

PRACTICE(c11606) {
    const int64_t own = player.role().rid();
    if (!Friends::areFriends(player.practice(), own, request.rid())) return player.refuse<msg::s11606>("对方不是您的好友");
    // Parting would delete the entry that holds the couple's intimacy, which the titles of couples
    // ask for.
    if (player.state<msg::KeptMarriage>().obj() == request.rid()) return player.refuse<msg::s11606>("不能与自己的仙侣解除好友关系");
    part(player.practice(), own, request.rid());
    tellLeft(player.practice(), own, request.rid());
    tellLeft(player.practice(), request.rid(), own);
    player.grant<msg::s11606>("已解除好友关系");
}

// Somebody whom the role may come to know.
static void propose(Practice::Player& player, msg::s11605& answer, const msg::SceneRole& who) {
    // c11605 goes through all players, the asking one included, so that one is sorted out here.
    const bool isNew = who.rid() != player.role().rid() && !Friends::areFriends(player.practice(), player.role().rid(), who.rid()) &&
        !Friends::isBlack(player.practice(), who.rid(), player.role().rid());
    if (isNew && answer.list_size() < kProposed)
        *answer.add_list() = describe(player.practice(), player.state<msg::KeptFriends>(), who.rid());
}

PRACTICE(c11605) {
    enum Type { Found = 1, Fresh, Kept };
    auto& company = player.state<Company>();
    const int64_t now = player.practice().time();
    msg::s11605 answer;
    // If the last proposal was at 100, asking at 109 gives Kept and an empty list, and asking at
    // 110 gives Fresh. Kept leaves the time alone, so repeated asking doesn't prolong the wait.
    answer.set_type(company.proposed && now - company.proposed < kProposesAgain ? Kept : Fresh);
    if (answer.type() == Fresh) {
        company.proposed = now;
        // Players who are in come first; the server's own people get the places left over.
        for (Practice::Player* other : player.practice().players()) propose(player, answer, seenAs(*other));
        // Twice as many tries as places, because some people are offline or turned down by
        // propose. The list may still end up shorter than kProposed.
        for (int i = 0; i < 2 * kProposed; ++i) {
            // The level lies within 8 of the player's but not below kLev: at level 12, a draw of
            // -8 would give 4 and is raised to 10.
            const msg::SceneRole who = somebody(
                kCompany + player.practice().random(100, 900), std::max(kLev, player.role().lev() + player.practice().random(-8, 8)));
            if (Friends::isOnline(player.practice(), who.rid())) propose(player, answer, who);
        }
    }
    player.send(answer);
}

PRACTICE(c11610) {
    const auto who = personNamed(player.practice(), request.name());
    if (!who) return player.refuse<msg::s11610>("没有找到这位仙友");
    msg::s11605 answer;
    // The number that c11605 calls Found, as both answer with the same message.
    answer.set_type(1);
    *answer.add_list() = describe(player.practice(), player.state<msg::KeptFriends>(), who->rid());
    player.send(answer);
}

// --- The black list

PRACTICE(c11608) {
    Practice& practice = player.practice();
    const int64_t own = player.role().rid();
    const auto who = knownPerson(practice, request.rid());
    if (!who || request.rid() == own || request.rid() == player.state<msg::KeptMarriage>().obj())
        return player.refuse<msg::s11608>("无法将对方加入黑名单");
    // Has to come before part, after which the two are no longer friends and the other side would
    // not be told.
    if (Friends::areFriends(practice, own, request.rid())) tellLeft(practice, request.rid(), own);
    part(practice, own, request.rid());
    auto& kept = player.state<msg::KeptFriends>();
    remove(*kept.mutable_applicants(), request.rid());
    // Applications in both directions go, so neither can still be accepted into a friendship.
    if (auto* theirs = keptOf(practice, request.rid())) remove(*theirs->mutable_applicants(), own);
    add(*kept.mutable_black(), request.rid(), practice.time());
    msg::s11608 answer;
    *answer.mutable_role() = describe(practice, kept, request.rid());
    player.grant("已将" + who->name() + "加入黑名单", answer);
}

PRACTICE(c11611) {
    // Only the black list changes; the friendship and intimacy that c11608 took away don't come
    // back.
    remove(*player.state<msg::KeptFriends>().mutable_black(), request.rid());
    msg::s11611 answer;
    answer.set_code(1);
    answer.set_rid(request.rid());
    answer.set_srv_id(request.srv_id());
    player.send(answer);
}

// --- Enemies

PRACTICE(c11613) {
    RoleRecord& role = RoleRecord::of(player);
    msg::KeptFriend* enemy = find(*player.state<msg::KeptFriends>().mutable_enemies(), request.rid());
    if (!enemy) return player.refuse<msg::s11613>("对方不是您的仇人");
    if (!Friends::isOnline(player.practice(), request.rid())) return player.refuse<msg::s11613>("对方不在线，无法追踪");
    // The item is tried first, and gold only if it is lacking and the player agreed to buy. The
    // checks above come earlier so that nothing is paid for a target who can't be traced.
    const bool isPaid = role.takeItem(traceTable()["itemBid"].toInt(), 1) ||
        (request.is_buy() && role.pay(kGold, traceTable()["gold"].toInt()));
    if (!isPaid) return player.refuse<msg::s11613>(request.is_buy() ? "元宝不足" : "追踪符不足");
    // Counted from now, so a second trace sets a new end and doesn't add to what was left.
    enemy->set_track_time(player.practice().time() + traceTable()["seconds"].toInt());
    msg::s11613 answer;
    answer.set_rid(request.rid());
    answer.set_srv_id(request.srv_id());
    answer.set_end_time(enemy->track_time());
    player.grant("已锁定对方的行踪", answer);
}

// The server's own people wait for whoever comes after them on a map that suits them.
static bool flyTo(Practice::Player& player, int64_t rid) {
    Practice& practice = player.practice();
    if (Practice::Player* other = practice.player(rid))
        return Land::of(*other).isFree() && Land::enter(player, placeOf(*other).map, &placeOf(*other).cell);
    Land* land = Land::of(player).isFree() ? &Land::of(player) : nullptr;
    if (!land) return false;
    const msg::SceneRole who = *personOf(practice, rid);
    const Land::Key key{rid, who.srv_id()};
    // They join the map only if they aren't on it yet; a later flight there finds them where they
    // stand.
    if (!land->cellOf(key)) land->join(who, land->openNear(land->bornCell(), 10));
    const Cell* cell = land->cellOf(key);
    const Cell beside = cell ? land->openNear(*cell, 3) : land->bornCell();
    return Land::enter(player, land->mapId(), &beside);
}

PRACTICE(c11614) {
    const msg::KeptFriend* enemy = find(*player.state<msg::KeptFriends>().mutable_enemies(), request.rid());
    // The second in which the trace ends still counts. Flying doesn't use the trace up, so it can
    // be repeated until then.
    if (!enemy || enemy->track_time() < player.practice().time()) return player.refuse<msg::s11614>("请先追踪对方的行踪");
    if (!Friends::isOnline(player.practice(), request.rid())) return player.refuse<msg::s11614>("对方已下线");
    // When the target is a player, flyTo looks only at the target's land, so the player's own is
    // checked here.
    if (!Land::of(player).isFree() || !flyTo(player, request.rid())) return player.refuse<msg::s11614>("此刻无法前往对方所在之处");
    player.grant<msg::s11614>();
}

// Who begins at a high level has made friends, and an enemy, and may have married.
NEW_ROLE {
    constexpr int kHigh = 70, kMarried = 300, kKnown = 7, kEnemies = 3;
    if (role.base().lev() < kHigh) return;
    const int64_t now = player.practice().time();
    auto& kept = player.state<msg::KeptFriends>();
    const auto known = [&](int number) { return somebody(kCompany + 50 + number, role.base().lev() - 12 + 3 * number % 20).rid(); };
    const auto isMatch = [&](int number) {
        // The search starts at 7 + 3 + 1 = 11, beyond the numbers used for friends, enemies and
        // the black list. Number 11 is person 6061, with a level of lev - 12 + 33 % 20, one above
        // the role's.
        const auto who = personOf(player.practice(), known(number));
        return who->career() != role.base().career() && who->obj_name().empty() && Friends::isOnline(player.practice(), who->rid());
    };
    int closest = kKnown + kEnemies + 1;
    while (!isMatch(closest)) ++closest;
    for (int i = 0; i < kKnown; ++i) {
        // Numbers 0 to 5 and then the match become friends, with intimacy 0, 300, 1200 and so on
        // up to 7500, and 10800 for the match, who is thus the closest.
        add(*kept.mutable_friends(), known(i < kKnown - 1 ? i : closest), now).set_intimacy(i * i * 300);
        // The first three were last met now, one hour ago and two hours ago.
        if (i < 3) add(*kept.mutable_recent(), known(i), now - i * 3600);
    }
    if (role.base().lev() >= kMarried) Marriages::begin(player, role, *personOf(player.practice(), known(closest)));
    for (int i = 0; i < kEnemies; ++i) add(*kept.mutable_enemies(), known(kKnown + i), now - (i + 1) * 7200);
    add(*kept.mutable_black(), known(kKnown + kEnemies), now);
    role.addItem(traceTable()["itemBid"].toInt(), 5);
}
