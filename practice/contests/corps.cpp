/*
 * Keeps the teams of up to three for a seasonal contest: founding, applying, inviting, leading,
 * leaving, ranking and the season's rewards. Nearly everything reaches the list through all(),
 * which fills it with the server's own corps on first use and closes a season that is over before
 * anybody reads it. Applications wait in the corps and invitations in the invited player's state;
 * both pass refusal() and end in join(), which clears what else was waiting for that role. The
 * first member is the leader, so a corps must not be without members once it is founded. After a
 * change the members who are present get a fresh record.
 */
#include "practice/contests/Corps.h"

#include <algorithm>

#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "practice/RoleRecord.h"
#include "practice/contests/Contests.h"
#include "practice/events/Activities.h"
#include "practice/guild/Guilds.h"
#include "practice/social/Friends.h"
#include "practice/social/Mails.h"

using Player = Practice::Player;

namespace {

constexpr int kFull = 3, kNameMost = 4, kApplicantsMost = 20, kInvitationsMost = 10;
constexpr int kFromLev = 200;
// Scores fall evenly with the id: 5200 - 85 = 5115 for corps 1, down to 5200 - 5100 = 100 for
// corps 60.
constexpr int kOthers = 60, kFullOnes = 8, kBest = 5200, kStep = 85;  // the server's own corps, and their scores
constexpr int kFirstMember = 33'000, kFirstSeeker = 34'000;  // numbers of people
constexpr int kRanked = 50, kRankedFromTier = 3, kOwnServer = 3;  // every third corps is from here
constexpr int kFightsForGoal = 20;
constexpr double kThinks = 3, kApplies = 20, kInvites = 60;
// Ten names times six kinds give exactly the 60 different names that all() needs; raising kOthers
// needs more of either, or the index runs past the end.
constexpr const char* kNames[] = {"逍遥", "青莲", "醉月", "踏雪", "凌波", "御风", "听雨", "紫霄", "玄冰", "赤焰"};
constexpr const char* kKinds[] = {"战队", "盟", "阁", "三杰", "宫", "会"};

const Value& rules() { return Corps::kContest.rows("confData"); }
// The bare list, without the work that all() does. What all() itself calls has to use this one, or
// it would call itself without end.
msg::KeptCorpsList& kept(Practice& practice) { return practice.state<msg::KeptCorpsList>(); }
// The order of the members carries the lead: c12230 hands it over by a swap, and the corps must
// have at least one member.
int64_t leaderOf(const msg::KeptCorps& corps) { return corps.members(0); }
bool isFull(const msg::KeptCorps& corps) { return corps.members_size() >= kFull; }
bool isMember(const msg::KeptCorps& corps, int64_t rid) { return std::ranges::count(corps.members(), rid); }

// The server's own corps have the ids 1 to kOthers because they are added first; corps of players
// start at 0.
int64_t firstScores(int64_t id) { return id <= kOthers ? kBest - kStep * id : 0; }

msg::KeptCorps& add(Practice& practice, const std::string& name, int icon) {
    msg::KeptCorpsList& all = kept(practice);
    msg::KeptCorps& corps = *all.add_corps();
    // Ids go on counting and aren't used again after a corps is disbanded, so an old invitation
    // can't lead into a later corps. The new corps has no members yet; the caller must add one
    // before the leader is asked for.
    all.set_last_id(all.last_id() + 1);
    corps.set_corps_id(all.last_id());
    corps.set_name(name);
    corps.set_icon(icon);
    return corps;
}

std::vector<const msg::KeptCorps*> ranking(Practice& practice) {
    std::vector<const msg::KeptCorps*> ranks;
    const auto tier = [](const msg::KeptCorps& corps) { return Corps::kContest.danByScore(corps.scores())["group"].toInt(); };
    for (const msg::KeptCorps& corps : kept(practice).corps())
        if (tier(corps) >= kRankedFromTier) ranks.push_back(&corps);
    // The sort is stable, so with equal scores the corps that is earlier in the list stays in
    // front. The result points into the list and holds just until a corps is removed.
    std::ranges::stable_sort(ranks, std::greater(), [](const auto* corps) { return corps->scores(); });
    if (ranks.size() > kRanked) ranks.resize(kRanked);
    return ranks;
}
int rankOf(const std::vector<const msg::KeptCorps*>& ranks, const msg::KeptCorps* corps) {
    const auto own = std::ranges::find(ranks, corps);
    // Places count from 1, and 0 means not ranked. A null corps gives 0 as well, which c12225 uses
    // for players without one.
    return own == ranks.end() ? 0 : static_cast<int>(own - ranks.begin()) + 1;
}

// For who has fought often enough in the season that is over; once, also when he stays away for the next ones.
void rewardSeason(Practice& practice, int64_t rid, int rank, int dan) {
    auto* own = practice.stateOf<msg::KeptDuel>(rid);
    const auto who = knownPerson(practice, rid);
    if (!own || !who || own->total_fight_cnt() < kFightsForGoal) return;
    // Clearing the count is what makes the reward come once: endSeason() pays the members of all
    // corps, and when seasonOf() later tries again for the same role, 0 fights are too few.
    own->clear_total_fight_cnt();
    Mails::send(practice, rid, "巅峰对决赛季奖励",
        fmt::format("上赛季您的段位为{}，奖励请查收！", Corps::kContest.dan(dan)["danName"].text()),
        Contests::seasonGoal(Corps::kContest, who->career(), rank, dan));
}

// All begin anew.
void endSeason(Practice& practice) {
    // The ranking has to be taken before the scores are set back below, as it is made from them.
    // Members are paid whether or not they are present, by the place and tier of their corps.
    const auto ranks = ranking(practice);
    for (const msg::KeptCorps& corps : kept(practice).corps())
        for (const int64_t rid : corps.members())
            rewardSeason(practice, rid, rankOf(ranks, &corps), Contests::danOf(Corps::kContest, corps.scores()));
    for (msg::KeptCorps& corps : *kept(practice).mutable_corps()) corps.set_scores(firstScores(corps.corps_id()));
}

// All corps, those of the server's people from the beginning on.
msg::KeptCorpsList& all(Practice& practice) {
    msg::KeptCorpsList& list = kept(practice);
    // Starts at kOthers when the list holds anything, so the loop runs just for an empty one.
    for (int i = list.corps_size() ? kOthers : 0; i < kOthers; ++i) {
        // The name index turns fastest: i = 23 takes name 3 and kind 2, "踏雪阁". The icons go round
        // in the same way, starting with 1.
        msg::KeptCorps& corps = add(practice, std::string(kNames[i % std::size(kNames)]) + kKinds[i / std::size(kNames)],
            1 + i % static_cast<int>(Corps::kContest.rows("CorpsIconData").size()));
        corps.set_scores(firstScores(corps.corps_id()));
        // The first eight are full. After them the size goes round with i: 9 gives one member, 10
        // gives two and 11 gives three, so many have room for a player.
        const int members = i < kFullOnes ? kFull : 1 + i % kFull;
        // Each member has his own number, i * 3 + member from kFirstMember on. Levels sink with
        // the corps and within it: 320, 317 and 314 in the first one, but not below kFromLev.
        for (int member = 0; member < members; ++member)
            corps.add_members(somebody(kFirstMember + i * kFull + member, std::max(320 - i * 2 - member * 3, kFromLev)).rid());
    }
    const int season = Contests::season(practice, Corps::kContest);
    // A kept season of 0 means that the list is new, with nothing to reward. The new season is set
    // after endSeason(), which still works on the old scores.
    if (list.season() && list.season() != season) endSeason(practice);
    list.set_season(season);
    return list;
}

// --- Who is in

void tellInvitations(Player& player) {
    auto& invitations = *player.state<msg::KeptDuel>().mutable_invitations();
    // Invitations of corps that no longer exist are dropped here, before the list is shown. So
    // disband() needs to refresh just the players who are present; the others are cleaned at their
    // next look.
    const auto isGone = [&](const msg::CorpsInvitation& one) { return !Corps::find(player.practice(), one.corps_id()); };
    invitations.erase(std::remove_if(invitations.begin(), invitations.end(), isGone), invitations.end());
    msg::s12226 waiting;
    *waiting.mutable_info_list() = invitations;
    player.send(waiting);
}

void tellApplicants(Practice& practice, const msg::KeptCorps& corps) {
    // When the leader isn't present nothing is sent; the applicants stay in the corps, and he can
    // ask for them with c12219.
    Player* leader = practice.player(leaderOf(corps));
    if (!leader) return;
    msg::s12219 waiting;
    for (const int64_t rid : corps.applicants())
        if (const auto who = knownPerson(practice, rid)) introduce(*waiting.add_info_list(), *who);
    leader->send(waiting);
}

// Doesn't check anything itself: the caller must know from refusal(), or from having just founded
// the corps, that there is room and that the role is in no other one.
void join(Practice& practice, msg::KeptCorps& corps, int64_t rid) {
    corps.add_members(rid);
    for (msg::KeptCorps& other : *all(practice).mutable_corps()) {
        auto& waiting = *other.mutable_applicants();
        const auto rest = std::remove(waiting.begin(), waiting.end(), rid);
        // The role may have applied to several corps. Its applications vanish from all of them,
        // this one included, and just the leaders whose list changed are told.
        if (rest == waiting.end()) continue;
        waiting.erase(rest, waiting.end());
        tellApplicants(practice, other);
    }
    if (auto* own = practice.stateOf<msg::KeptDuel>(rid)) own->clear_invitations();
    if (Player* player = practice.player(rid)) tellInvitations(*player);
    // Comes last, when the role is already a member, so that he gets the new record together with
    // the others.
    Corps::tell(practice, corps);
}

void disband(Practice& practice, int64_t id) {
    auto& list = *all(practice).mutable_corps();
    // The id must be in the list. References to the corps are dead from here on, so a caller has
    // to copy what it still needs, as c12233 does with the members.
    list.erase(std::ranges::find(list, id, &msg::KeptCorps::corps_id));
    for (Player* player : practice.players())
        if (player->state<msg::KeptDuel>().invitations_size()) tellInvitations(*player);
}

// Not for the leader: taking out the first member would silently make the next one leader. Both
// callers turn him away before.
void leave(Practice& practice, msg::KeptCorps& corps, int64_t rid) {
    auto& members = *corps.mutable_members();
    members.erase(std::remove(members.begin(), members.end(), rid), members.end());
    Corps::tell(practice, corps);
    // Corps::tell() goes through the members and no longer reaches him, so he gets his record, now
    // without a corps, on his own.
    if (Player* player = practice.player(rid)) player->send(Corps::recordOf(*player));
}

// Why that role can't join; "" when it can.
std::string refusal(Practice& practice, const msg::KeptCorps* corps, int64_t rid) {
    // Asked again whenever a waiting request is decided, because level, room and membership may
    // have changed since it was made. An empty answer also proves that the corps isn't null.
    const auto who = knownPerson(practice, rid);
    if (!corps) return "该战队已解散";
    if (!who) return "找不到该玩家";
    if (who->lev() < kFromLev) return fmt::format("{}级才能加入战队", kFromLev);
    if (Corps::of(practice, rid)) return "已有战队，不能再加入";
    return isFull(*corps) ? "该战队已满员" : "";
}

void apply(Practice& practice, msg::KeptCorps& corps, int64_t rid) {
    // A repeated application isn't added twice, and from 20 on nothing is added; the leader is
    // shown the list in any case.
    if (!std::ranges::count(corps.applicants(), rid) && corps.applicants_size() < kApplicantsMost) corps.add_applicants(rid);
    tellApplicants(practice, corps);
    // With a player as leader the application waits for his answer in c12218.
    if (!isSomebody(leaderOf(corps))) return;
    // Takes the id along instead of the corps, which may be disbanded while he thinks; it is
    // looked up and checked anew. Four of the five draws agree.
    practice.after(kThinks, [&practice, id = corps.corps_id(), rid] {  // one of its people decides, and mostly agrees
        msg::KeptCorps* wanted = Corps::find(practice, id);
        Player* player = practice.player(rid);
        if (!wanted || !refusal(practice, wanted, rid).empty()) return;
        const bool isTaken = practice.random(1, 5) > 1;
        if (player) player->say(fmt::format("战队【{}】{}了您的申请", wanted->name(), isTaken ? "通过" : "拒绝"));
        if (isTaken) join(practice, *wanted, rid);
    });
}

void invite(Practice& practice, const msg::KeptCorps& corps, int64_t rid) {
    // One of the server's people answers by himself after a while, with the same chance as in
    // apply(). A player gets an entry that waits until he answers.
    if (isSomebody(rid))
        return practice.after(kThinks, [&practice, id = corps.corps_id(), rid] {
            msg::KeptCorps* own = Corps::find(practice, id);
            if (!own || !refusal(practice, own, rid).empty()) return;
            const bool comes = practice.random(1, 5) > 1;
            if (Player* leader = practice.player(leaderOf(*own)))
                leader->say(personOf(practice, rid)->name() + (comes ? "加入了您的战队" : "拒绝了您的邀请"));
            if (comes) join(practice, *own, rid);
        });
    auto& waiting = *practice.stateOf<msg::KeptDuel>(rid)->mutable_invitations();
    // One invitation for each corps and ten in all; a repeated one just shows him his list again.
    if (std::ranges::find(waiting, corps.corps_id(), &msg::CorpsInvitation::corps_id) == waiting.end() && waiting.size() < kInvitationsMost) {
        msg::CorpsInvitation& one = *waiting.Add();
        one.set_name(knownPerson(practice, leaderOf(corps))->name());
        one.set_corps_name(corps.name());
        one.set_corps_id(corps.corps_id());
    }
    if (Player* player = practice.player(rid)) tellInvitations(*player);
}

// The corps that the player leads; others are told that they don't.
msg::KeptCorps* ledBy(Player& player) {
    // The refusal is already said here, so callers that get null just send their negative answer.
    msg::KeptCorps* corps = Corps::of(player.practice(), player.role().rid());
    if (corps && leaderOf(*corps) == player.role().rid()) return corps;
    player.say("只有战队队长可以操作");
    return nullptr;
}

std::string refusalOfName(Practice& practice, const std::string& name) {
    // Counts characters, not bytes, since a Chinese character takes several bytes in UTF-8.
    const size_t length = characterCount(name);
    if (!length || length > kNameMost) return fmt::format("战队名字须为1至{}个字", kNameMost);
    if (name != trimText(name) || GM::filterSensitiveWords(name)) return "该名字不可用，请另取一个";
    const auto& others = all(practice).corps();
    // The list includes the player's own corps, so renaming it to its present name is refused too.
    return std::ranges::find(others, name, &msg::KeptCorps::name) == others.end() ? "" : "已有同名的战队";
}

bool pay(Player& player, const char* price) { return RoleRecord::of(player).payGold(rules()[price].toInt64()); }

}  // namespace

// --- For others

msg::KeptCorps* Corps::find(Practice& practice, int64_t id) {
    // Passing through all() means that a season that is over is closed before anybody sees the
    // corps. The pointer holds until the corps is disbanded.
    auto& list = *all(practice).mutable_corps();
    const auto found = std::ranges::find(list, id, &msg::KeptCorps::corps_id);
    return found == list.end() ? nullptr : &*found;
}

msg::KeptCorps* Corps::of(Practice& practice, int64_t rid) {
    auto& list = *all(practice).mutable_corps();
    // The first match is enough, as refusal() keeps a role from joining a second corps.
    const auto found = std::ranges::find_if(list, [rid](const msg::KeptCorps& corps) { return isMember(corps, rid); });
    return found == list.end() ? nullptr : &*found;
}

msg::KeptDuel& Corps::seasonOf(Player& player) {
    // all() has to come first: it may end the season and pay the members. Then the reward below
    // finds their count at 0 and goes just to those who were in no corps.
    const int season = all(player.practice()).season();
    auto& own = player.state<msg::KeptDuel>();
    if (own.season() == season) return own;
    rewardSeason(player.practice(), player.role().rid(), 0, 1);  // who was in no corps in the end
    // A copy, because Clear() wipes the whole state and invitations are meant to outlast the
    // season.
    const auto invitations = own.invitations();
    own.Clear();
    own.set_season(season);
    *own.mutable_invitations() = invitations;
    return own;
}

msg::s12220 Corps::recordOf(Player& player) {
    Practice& practice = player.practice();
    const msg::KeptDuel& season = seasonOf(player);
    const auto& today = player.today<msg::KeptDuelDay>();
    msg::s12220 record;
    // Tier 1 stands for a player without a corps and is replaced below when he has one.
    record.set_dan_id(1);
    if (const msg::KeptCorps* corps = of(practice, player.role().rid())) {
        record.set_corps_id(corps->corps_id());
        record.set_corps_name(corps->name());
        record.set_icon(corps->icon());
        record.set_dan_id(Contests::danOf(kContest, corps->scores()));
        record.set_scores(corps->scores());
        for (const int64_t rid : corps->members()) {
            const auto who = knownPerson(practice, rid);
            if (!who) continue;
            msg::CorpsMember& member = *record.add_members();
            introduce(member, *who);
            member.set_is_leader(rid == leaderOf(*corps));
            *member.mutable_animates() = who->animate();
        }
    }
    record.set_is_open(isRunning(practice, kDuelActivity));
    // With 3 free fights, 2 bought and 4 fought, 1 is left; it doesn't go below 0.
    record.set_surplus_cnt(std::max(rules()["free_times"].toInt() + today.bought() - today.fight_cnt(), 0));
    record.set_win_cnt(season.win_cnt());
    record.set_total_fight_cnt(season.total_fight_cnt());
    record.set_fight_cnt(today.fight_cnt());
    record.set_get_exp(season.get_exp());
    record.set_exploit_val(season.exploit_val());
    for (const int fights : {1, 5, 10}) Contests::addState(record.mutable_fight_cnt_rws(), fights, today.fight_cnt(), today.claimed());
    for (const Value& row : kContest.rows("exploitRwData").items())
        Contests::addState(record.mutable_exploit_rws(), row["exploit"].toInt(), season.exploit_val(), season.claimed());
    return record;
}

// Looks for the nearest scores among corps made up of the server's people alone. The first eight
// are full and no player leads them, so they stay as they are and there is one to be found.
const msg::KeptCorps& Corps::rival(Practice& practice, int64_t scores) {
    const msg::KeptCorps* best = nullptr;
    // The draw blurs the comparison so that the same scores don't bring the same rival each time:
    // with a best distance of 40, a corps at 70 takes over when the draw is above 30.
    for (const msg::KeptCorps& corps : all(practice).corps())
        if (std::ranges::all_of(corps.members(), isSomebody) &&
            (!best || std::abs(corps.scores() - scores) < std::abs(best->scores() - scores) + practice.random(-60, 60)))
            best = &corps;
    return *best;
}

std::string Corps::serverOf(const msg::KeptCorps& corps) {
    // Corps led by players, and those with an id divisible by 3, are from server 1. The others
    // spread over 2 to 8: id 10 gives 2 + 3 = 5, id 9 gives 1.
    return isSomebody(leaderOf(corps)) && corps.corps_id() % kOwnServer ? std::to_string(2 + corps.corps_id() % 7) : "1";
}

void Corps::tell(Practice& practice, const msg::KeptCorps& corps) {
    // Each member gets a record of his own, since it also holds his personal counts and claims.
    for (const int64_t rid : corps.members())
        if (Player* player = practice.player(rid)) player->send(recordOf(*player));
}

// --- Requests

PRACTICE(c12220) { player.send(Corps::recordOf(player)); }

PRACTICE(c12215) {
    Practice& practice = player.practice();
    // The first reason that applies is told. Payment comes after all checks, so a refused request
    // costs nothing.
    const std::string why = player.role().lev() < kFromLev ? fmt::format("{}级才能创建战队", kFromLev)
        : Corps::of(practice, player.role().rid())         ? "您已有战队"
                                                           : refusalOfName(practice, request.name());
    if (!why.empty()) return player.refuse<msg::s12215>(why);
    if (!pay(player, "create_corps_gold")) return player.refuse<msg::s12215>("元宝不足");
    // The founder is the first to join and thereby leads. The icon is forced into the range from 1
    // to the number of icons.
    join(practice,
        add(practice, request.name(), std::clamp(request.icon(), 1, static_cast<int>(Corps::kContest.rows("CorpsIconData").size()))),
        player.role().rid());
    player.grant<msg::s12215>();
}

PRACTICE(c12216) {
    msg::KeptCorps* corps = ledBy(player);
    if (!corps) return player.send(msg::s12216());
    if (const std::string why = refusalOfName(player.practice(), request.name()); !why.empty()) return player.refuse<msg::s12216>(why);
    if (!pay(player, "change_name_gold")) return player.refuse<msg::s12216>("元宝不足");
    corps->set_name(request.name());
    Corps::tell(player.practice(), *corps);
    msg::s12216 answer;
    answer.set_name(request.name());
    player.grant("", answer);
}

PRACTICE(c12217) {
    Practice& practice = player.practice();
    const bool applies = request.type() == 1;
    // Whoever asks, rid is the role that would join, so one refusal() serves both directions.
    const int64_t rid = applies ? player.role().rid() : request.rid();
    msg::KeptCorps* corps = applies ? Corps::find(practice, request.corps_id()) : ledBy(player);
    player.send(msg::s12217());
    // An inviter who leads no corps was already told so by ledBy(); for an applicant, refusal()
    // has words for a corps that is gone.
    if (!corps && !applies) return;
    const bool isBlack = corps && Friends::isBlack(practice, player.role().rid(), applies ? leaderOf(*corps) : rid);
    const std::string why = !isBlack ? refusal(practice, corps, rid) : applies ? "对方拒绝接收您的申请" : "对方拒绝接收您的邀请";
    player.say(!why.empty() ? why : applies ? "申请已发送" : "邀请已发送");
    if (why.empty()) applies ? apply(practice, *corps, rid) : invite(practice, *corps, rid);
}

PRACTICE(c12218) {
    Practice& practice = player.practice();
    const bool isApplication = request.type() == 1;
    const int64_t rid = isApplication ? request.rid() : player.role().rid();
    msg::KeptCorps* corps = isApplication ? ledBy(player) : Corps::find(practice, request.corps_id());
    bool isAsked = false;
    // The waiting entry is removed whatever the answer is. Whether there was one decides the rest:
    // nobody joins by an answer to something that wasn't asked.
    const auto settle = [&](auto& waiting, auto fits) {
        const auto rest = std::remove_if(waiting.begin(), waiting.end(), fits);
        isAsked = rest != waiting.end();
        waiting.erase(rest, waiting.end());
    };
    if (!isApplication)
        settle(*player.state<msg::KeptDuel>().mutable_invitations(),
            [&](const msg::CorpsInvitation& one) { return one.corps_id() == request.corps_id(); });
    else if (corps) settle(*corps->mutable_applicants(), [rid](int64_t one) { return one == rid; });
    // A "no" needs no reason. Without a corps nothing more is said about a missing entry, as
    // ledBy() has already spoken for an application.
    const std::string why = !request.answer() ? "" : isAsked ? refusal(practice, corps, rid) : corps ? "该请求已失效" : "";
    if (isAsked && request.answer() && why.empty()) join(practice, *corps, rid);
    else if (Player* other = practice.player(rid); isApplication && isAsked && other)
        other->say(fmt::format("战队【{}】拒绝了您的申请", corps->name()));
    player.reply<msg::s12218>(isAsked && why.empty(), why);
    if (!isApplication) tellInvitations(player);
}

PRACTICE_AFTER(c10232) {  // a new name
    if (const msg::KeptCorps* corps = Corps::of(player.practice(), player.role().rid())) Corps::tell(player.practice(), *corps);
}

PRACTICE(c12219) {
    const msg::KeptCorps* corps = Corps::of(player.practice(), player.role().rid());
    if (corps && leaderOf(*corps) == player.role().rid()) tellApplicants(player.practice(), *corps);
    else player.send(msg::s12219());
}

PRACTICE(c12226) { tellInvitations(player); }

PRACTICE(c12229) {
    const auto& list = all(player.practice()).corps();
    msg::s12229 page;
    page.set_total_num(list.size());
    // Places count from 1 and a page has at most 50 rows: start 51 with 20 wanted gives 51 to 70,
    // or fewer at the end of the list.
    for (int i = std::max(request.start_index(), 1); i < request.start_index() + std::min(request.num(), 50) && i <= list.size(); ++i) {
        const msg::KeptCorps& corps = list[i - 1];
        msg::CorpsEntry& entry = *page.add_corps_list();
        entry.set_corps_id(corps.corps_id());
        entry.set_corps_name(corps.name());
        entry.set_leader_name(knownPerson(player.practice(), leaderOf(corps)).value_or(msg::SceneRole()).name());
        entry.set_dan_id(Contests::danOf(Corps::kContest, corps.scores()));
        entry.set_num(corps.members_size());
    }
    player.send(page);
}

PRACTICE(c12230) {
    msg::KeptCorps* corps = ledBy(player);
    const bool isDone = corps && isMember(*corps, request.rid());
    if (isDone) {
        // The chosen member changes places with the leader at the front, which is all that the
        // lead consists of. The applicants are sent afterwards, so they reach the new leader.
        std::iter_swap(corps->mutable_members()->begin(), std::ranges::find(*corps->mutable_members(), request.rid()));
        Corps::tell(player.practice(), *corps);
        tellApplicants(player.practice(), *corps);
    }
    player.reply<msg::s12230>(isDone);
}

PRACTICE(c12231) {
    msg::KeptCorps* corps = ledBy(player);
    // The leader can't send himself away; he has to hand over the lead or disband.
    const bool isDone = corps && request.rid() != player.role().rid() && isMember(*corps, request.rid());
    if (isDone) {
        if (Player* other = player.practice().player(request.rid())) other->say(fmt::format("您被请离了战队【{}】", corps->name()));
        leave(player.practice(), *corps, request.rid());
    }
    player.reply<msg::s12231>(isDone);
}

PRACTICE(c12232) {
    msg::KeptCorps* corps = Corps::of(player.practice(), player.role().rid());
    // This keeps every corps led: the first member can't leave while the others stay.
    if (corps && leaderOf(*corps) == player.role().rid()) return player.refuse<msg::s12232>("请先转移队长或解散战队");
    if (corps) leave(player.practice(), *corps, player.role().rid());
    player.reply<msg::s12232>(corps);
}

PRACTICE(c12233) {
    msg::KeptCorps* corps = ledBy(player);
    if (corps) {
        // Copied, because the corps is destroyed by disband(), while its members still have to be
        // told. The pointer is afterwards just compared with null.
        const std::vector<int64_t> members(corps->members().begin(), corps->members().end());
        disband(player.practice(), corps->corps_id());
        for (const int64_t rid : members)
            if (Player* other = player.practice().player(rid)) {
                if (other != &player) other->say("您的战队已解散");
                other->send(Corps::recordOf(*other));
            }
    }
    player.reply<msg::s12233>(corps);
}

PRACTICE(c12234) {
    Practice& practice = player.practice();
    constexpr int kGuildFriends = 8;
    msg::s12234 candidates;
    const auto offer = [&](const msg::SceneRole& who) {
        // Leaves out the player himself and those whom refusal() would turn away for their level
        // or their corps.
        if (who.rid() != player.role().rid() && who.lev() >= kFromLev && !Corps::of(practice, who.rid()))
            introduce(*candidates.add_mem(), who);
    };
    if (request.type() == 1) {
        for (const int64_t rid : Friends::of(player))
            if (const auto who = knownPerson(practice, rid)) offer(*who);
    } else if (const msg::KeptGuild* guild = Guilds::of(player))
        for (const msg::GuildMember& member : guild->members())
            if (const auto who = knownPerson(practice, member.rid()); who && candidates.mem_size() < kGuildFriends) offer(*who);
    player.send(candidates);
}

PRACTICE(c12225) {
    Practice& practice = player.practice();
    const msg::KeptCorps* own = Corps::of(practice, player.role().rid());
    // ranking() reads the bare list. Corps::of() before it has gone through all(), so a season
    // that is over is already closed.
    const auto ranks = ranking(practice);
    msg::s12225 page;
    page.set_my_rank_num(rankOf(ranks, own));
    page.set_my_scores(own ? own->scores() : 0);
    for (int i = std::max(request.start_index(), 1);
         i < request.start_index() + std::min(request.num(), 50) && i <= static_cast<int>(ranks.size()); ++i) {
        const msg::KeptCorps& corps = *ranks[static_cast<size_t>(i - 1)];
        msg::TopDuelRank& row = *page.add_rank_list();
        row.set_rank_num(i);
        row.set_msrv_id("srv_" + Corps::serverOf(corps));
        row.set_name(corps.name());
        row.set_scores(corps.scores());
        for (const int64_t rid : corps.members()) {
            const auto who = knownPerson(practice, rid);
            if (!who) continue;
            if (rid == leaderOf(corps)) row.set_leader_name(who->name());
            // The power of a corps is the sum over the members that are known.
            row.set_power(row.power() + who->power());
        }
    }
    player.send(page);
}

// Somebody wants to join the player's corps while it has room, and some corps invites who has none.
PRACTICE_AFTER(c10200) {
    player.every(kApplies, [&player] {
        Practice& practice = player.practice();
        msg::KeptCorps* corps = Corps::of(practice, player.role().rid());
        // Just for a corps that the player leads, with room and fewer than three waiting, so that
        // the list doesn't fill up by itself. Its leader is a player, so apply() leaves the
        // decision to him.
        if (!corps || isFull(*corps) || leaderOf(*corps) != player.role().rid() || corps->applicants_size() >= kFull) return;
        apply(practice, *corps,
            somebody(kFirstSeeker + practice.random(0, 500), std::max(kFromLev, player.role().lev() + practice.random(-20, 10))).rid());
    });
    player.after(kInvites, [&player] {
        Practice& practice = player.practice();
        // The count stands last, so it is raised just for a player who could join, and he is
        // invited this way at most once a day.
        if (player.role().lev() < kFromLev || Corps::of(practice, player.role().rid()) || player.timesToday("corps invitation")++) return;
        const auto& list = all(practice).corps();
        // Takes the first corps in the list that has room and is led by one of the server's
        // people, as they don't invite by themselves otherwise.
        const auto open = std::ranges::find_if(
            list, [](const msg::KeptCorps& corps) { return !isFull(corps) && isSomebody(leaderOf(corps)); });
        if (open != list.end()) invite(practice, *open, player.role().rid());
    });
}

// Testers lead one of two, in a season that has gone well so far.
NEW_ROLE {
    if (role.base().lev() < 360) return;
    msg::KeptCorpsList& list = all(player.practice());
    msg::KeptCorps& corps = add(player.practice(), fmt::format("西行{}", list.corps_size() - kOthers + 1), 2);
    corps.set_scores(480);
    corps.add_members(role.base().rid());
    corps.add_members(somebody(kFirstSeeker + 501 + list.corps_size(), 340).rid());
    auto& season = player.state<msg::KeptDuel>();
    season.set_season(list.season());
    season.set_total_fight_cnt(12);
    season.set_win_cnt(8);
    season.set_exploit_val(330);
}
