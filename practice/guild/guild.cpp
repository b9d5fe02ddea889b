// Guilds: who founds, joins and leaves them, and what their officers decide.
#include "practice/guild/Guilds.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/guild/FactionController.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/guild/GuildWar.h"
#include "practice/social/Chat.h"
#include "practice/social/Friends.h"

using Player = Practice::Player;
using GameConfig::FactionJobName;

namespace {

// Keeps the guilds of the server and their members, applications, funds and skills, and answers
// the requests about them. Membership stands in two places, the guild's member list and the role's
// own record; Guilds::join, leave and setGuild change them together, and Guilds::of trusts the
// record. After a change tellMembers sends fresh lists a moment later, so the answer to the
// request comes first. Where one of the server's own people leads, timers stand in for the
// officer, and they test everything again when they fire. The guilds are made on first use by
// Guilds::all.
constexpr int kPeople = 200, kSeekers = 5000;  // numbers of somebody: members from the start, and those who look for a guild
// The limit on applications holds for those that live makes up; ask does not look at it.
constexpr int kPage = 10, kNameMost = 7, kAimMost = 60, kHistoryMost = 50, kApplysMost = 20;
constexpr int kCoin = 5, kContrib = 9, kMinute = 60;
constexpr int kFeatureLev = 33;  // from there a role can have a guild
constexpr double kThinks = 6, kLives = 40;  // seconds: until an officer answers, and between two things that people do
constexpr int kGuildSign = 20, kFundOfSign = 100;
// A smaller number is a higher rank, and the checks of rights compare these numbers directly.
// Apprentice stands apart because apprentices have places of their own, see most.
enum Position { Leader = 1, Deputy, Elder, Captain, Elite, Member, Apprentice = 9 };
// Indexed by position, so the first entry is a filler. Read it through hasSeat, which keeps the
// lower ranks from running past the end.
constexpr int kSeats[] = {0, 1, 2, 4, 6, 8};  // of each high position

constexpr const char* kAims[] = {"齐天大圣的故里，来的都是兄弟。每晚一同打首领、吃宴席！",
    "水帘洞中酒正浓，寻志同道合的道友，一起闯荡三界。", "以桃会友，以武会友，不问出身，只看义气。",
    "凌霄之上，唯我独尊。只收勤勉的修行者。", "月下清修，闲来组队，新人也有人带。"};

// Who was invited, and is let in at once.
struct Invited {
    // Pairs of guild and role, in that order. An entry lasts until the role joins some guild; then
    // Guilds::join removes what the role has from other guilds as well.
    std::set<std::pair<int64_t, int64_t>> roles;
};

// Full places grow with the level: with 50 at first and 10 more per level, level 3 has 50 + 10 * 2
// = 70. Apprentices come on top, unless the caller asks for full places alone.
int most(const msg::KeptGuild& guild, bool withApprentices = true) {
    const int normal = guildValue("normal_max_init").toInt() + guildValue("normal_max_increase").toInt() * (guild.info().lev() - 1);
    return normal + (withApprentices ? guildValue("learner_max_init").toInt() : 0);
}

int countOf(const msg::KeptGuild& guild, auto fits) { return static_cast<int>(std::ranges::count_if(guild.members(), fits)); }
int countAt(const msg::KeptGuild& guild, int position) {
    return countOf(guild, [=](const auto& one) { return one.position() == position; });
}
// Ranks below Elite have no limit, and that test must come first because the table ends with
// Elite. Elder has four seats, so a fifth elder is turned down.
bool hasSeat(const msg::KeptGuild& guild, int position) { return position > Elite || countAt(guild, position) < kSeats[position]; }
// Null while nobody holds the rank, as in a guild that has just been made and has no members yet.
const msg::GuildMember* leaderOf(const msg::KeptGuild& guild) {
    const auto found = std::ranges::find(guild.members(), static_cast<int>(Leader), &msg::GuildMember::position);
    return found == guild.members().end() ? nullptr : &*found;
}
// Decides whether timers answer applications. In guilds led by a player they wait for an officer.
bool isLedBySomebody(const msg::KeptGuild& guild) { return leaderOf(guild) && isSomebody(leaderOf(guild)->rid()); }

// Writes the guild's side alone and does not look for the role in other lists. For a player's role
// setGuild has to follow; Guilds::join does both.
void add(Practice& practice, msg::KeptGuild& guild, const msg::SceneRole& who, int position) {
    msg::GuildMember& one = *guild.add_members();
    introduce(one, who);
    one.set_position(position);
    one.set_enter_day(practice.time());
}

// The five that stand from the start.
void begin(Practice& practice, msg::KeptGuilds& all) {
    for (int i = 1; i <= kPeople; ++i) {
        const msg::SceneRole who = somebody(i);
        // People without a guild are passed over; the others bring the number and name from which
        // their guild is made.
        if (!who.guild_id()) continue;
        auto guild = std::ranges::find(*all.mutable_guilds(), who.guild_id(), [](const auto& one) { return one.info().gid(); });
        if (guild == all.mutable_guilds()->end()) {
            auto& info = *all.add_guilds()->mutable_info();
            info.set_gid(who.guild_id());
            info.set_gsrv_id("1");
            info.set_name(who.guild_name());
            info.set_aim(kAims[(who.guild_id() - 1) % std::ssize(kAims)]);
            // Taken anew, since adding to the list can make the old iterator invalid.
            guild = all.mutable_guilds()->end() - 1;
        }
        // Ranks are given further down, once the whole guild is known and can be sorted by power.
        add(practice, *guild, who, Member);
        // A made-up contribution for the first week: level 40 gives 120.
        guild->mutable_members(guild->members_size() - 1)->set_contrib_weekly(who.lev() * 3);
    }
    std::ranges::sort(*all.mutable_guilds(), {}, [](const auto& guild) { return guild.info().gid(); });
    for (auto& guild : *all.mutable_guilds()) {
        // The guild with number 1 starts at level 5 and number 5 at level 1. Higher numbers would
        // fall to 0 or less, so the stored level is held at 1.
        const int lev = 6 - static_cast<int>(guild.info().gid());
        guild.mutable_info()->set_lev(std::max(lev, 1));
        // Must follow set_lev, whose value picks the row. The fund starts at three fifths of the
        // price of the next level.
        guild.mutable_info()->set_fund(GetConfig("guildStage")[guild.info().lev()]["needFund"].toInt64() * 3 / 5);
        // Levels below 4 let newcomers in without asking. The two highest guilds want
        // applications, and with the limits below also level and power: level 5 asks for role
        // level 100, level 4 for 80.
        guild.mutable_info()->set_limit_select(lev < 4);
        guild.mutable_info()->set_lev_limit(lev > 3 ? lev * 20 : 1);
        guild.mutable_info()->set_power_limit(lev > 3 ? guildValue("power_limit_min").toInt64() * lev : 1);
        // Without this the first refresh would see another week and clear the contributions just
        // given.
        guild.set_week(practice.day() / 7);
        std::ranges::sort(*guild.mutable_members(), std::greater(), &msg::GuildMember::power);
        int at = 0;
        // From the strongest down: one leader, one deputy, and half the seats of the other high
        // ranks, 2 + 3 + 4. That makes eleven officers at most and leaves seats that players can
        // apply for.
        for (int position = Leader; position <= Elite; ++position)
            for (int seat = position > Deputy ? kSeats[position] / 2 : 1; seat > 0 && at < guild.members_size(); --seat)
                guild.mutable_members(at++)->set_position(position);
    }
    // Founded guilds count on from here, the first being 1001, well apart from the small numbers
    // used above.
    all.set_last_id(1000);
}

// Closes the gaps by moving later entries forward, so a pointer into the list may show another
// entry or none afterwards.
void drop(auto& list, auto fits) { list.erase(std::remove_if(list.begin(), list.end(), fits), list.end()); }

// What its members have become since, and what the list tells of it.
void refresh(Practice& practice, msg::KeptGuild& guild) {
    // Call this before reading the counts, the leader's name or the power in info: they are worked
    // out here and are stale after a change of members.
    const int week = practice.day() / 7;
    int64_t power = 0;
    for (auto& one : *guild.mutable_members()) {
        // A new week empties everybody's weekly contribution. The stored week is updated after the
        // loop, otherwise the members after the first would keep theirs.
        if (guild.week() != week) one.clear_contrib_weekly();
        // The server's own people are left as they were added. A role that can no longer be found
        // also keeps what was last known of it.
        if (const auto who = isSomebody(one.rid()) ? std::nullopt : knownPerson(practice, one.rid())) introduce(one, *who);
        // Players are online when they are here. The others take turns by ten-minute spans, away
        // in one of three: role 5000 at time 1200 gives (5 + 2) % 3 = 1, online; at 2400 it gives
        // (5 + 4) % 3 = 0, away.
        one.set_is_online(
            isSomebody(one.rid()) ? (one.rid() / 1000 + practice.time() / 600) % 3 != 0 : practice.player(one.rid()) != nullptr);
        // Summed after the member was brought up to date, so the order of guilds follows present
        // strength.
        power += one.power();
    }
    guild.set_week(week);
    auto& info = *guild.mutable_info();
    info.set_role_count(guild.members_size());
    info.set_role_max(most(guild));
    info.set_head_name(leaderOf(guild) ? leaderOf(guild)->name() : "");
    info.set_power_sum(power);
}

// The strongest first.
std::vector<msg::KeptGuild*> ranked(Practice& practice) {
    // The result points into the stored list, so no guild may be added or dropped while it is in
    // use. Joining members is fine, as c11407 does.
    std::vector<msg::KeptGuild*> guilds;
    for (auto& guild : *Guilds::all(practice).mutable_guilds()) refresh(practice, guild), guilds.push_back(&guild);
    // Stable, so guilds of equal power keep their stored order and do not change places from one
    // request to the next.
    std::ranges::stable_sort(guilds, std::greater(), [](const auto* guild) { return guild->info().power_sum(); });
    for (size_t i = 0; i < guilds.size(); ++i) guilds[i]->mutable_info()->set_view_seq(static_cast<int>(i) + 1);
    return guilds;
}

msg::GuildEntry listed(const msg::KeptGuild& guild) {
    const msg::s11405& info = guild.info();
    msg::GuildEntry entry;
    entry.set_gid(info.gid());
    entry.set_gsrv_id(info.gsrv_id());
    entry.set_name(info.name());
    entry.set_view_seq(info.view_seq());
    // The plain rank at first; c11401 replaces it with the seat in the war where the guild has
    // one.
    entry.set_seq(info.view_seq());
    entry.set_power_sum(info.power_sum());
    entry.set_role_count(info.role_count());
    entry.set_role_max(info.role_max());
    entry.set_aim(info.aim());
    entry.set_lev(info.lev());
    entry.set_head_name(info.head_name());
    entry.set_power_limit(info.power_limit());
    entry.set_lev_limit(info.lev_limit());
    return entry;
}

// The role's own record says where it belongs; who sees it hears of it.
void setGuild(Practice& practice, int64_t rid, const msg::KeptGuild* guild, int position = 0) {
    // Works for roles that are away, too: the record is written in any case, and just the messages
    // need the player to be here.
    auto* all = practice.stateOf<msg::s10208>(rid);
    if (!all) return;  // one of the server's own people
    // No guild gives an empty info, and its zero and empty values wipe the old guild from the
    // record. This is how leaving works.
    const msg::s11405 info = guild ? guild->info() : msg::s11405();
    msg::s10201& base = *all->mutable_base();
    base.set_gid(info.gid());
    base.set_gsrv_id(info.gsrv_id());
    base.set_guild_name(info.name());
    base.set_guild_position(position);
    Player* player = practice.player(rid);
    if (!player) return;
    player->send(base);
    msg::s10331 seen;
    seen.set_rid(rid);
    seen.set_srv_id(base.srv_id());
    seen.set_guild_id(info.gid());
    seen.set_guild_srv_id(info.gsrv_id());
    seen.set_guild_name(info.name());
    // Those around him get the short message with the guild's name, he himself got the whole
    // record above.
    RoleRecord::of(*player).tellOthers(seen);
}

// Its members see who has come or gone, once whoever asked for it has the answer.
void tellMembers(Practice& practice, const msg::KeptGuild& changed) {
    // Keeps the number instead of the reference, since the guild may be dissolved before the timer
    // fires. What is sent is read at that moment, so changes made right after this call are
    // included.
    practice.after(0.1, [&practice, gid = changed.info().gid()] {
        msg::KeptGuild* guild = Guilds::find(practice, gid);
        if (!guild) return;
        refresh(practice, *guild);
        msg::s11406 all;
        *all.mutable_members() = guild->members();
        Guilds::tell(practice, *guild, guild->info());
        Guilds::tell(practice, *guild, all);
    });
}

bool isInAny(Practice& practice, int64_t rid) {
    // For a player who is here his own record decides. Others are looked for in the member lists,
    // which also covers the server's own people.
    if (Player* player = practice.player(rid)) return Guilds::of(*player);
    return std::ranges::any_of(*Guilds::all(practice).mutable_guilds(), [rid](auto& guild) { return Guilds::member(guild, rid); });
}

// Applications that are answered. The other officers see it, too.
void dropApplys(Practice& practice, msg::KeptGuild& guild, auto fits) {
    const int before = guild.applys_size();
    drop(*guild.mutable_applys(), fits);
    // Nothing removed, nothing sent. That matters because withdraw runs through all the guilds
    // whenever somebody comes or goes.
    if (guild.applys_size() == before) return;
    msg::s11403 rest;
    *rest.mutable_applys() = guild.applys();
    for (Player* player : practice.players()) {
        if (Guilds::of(*player) != &guild || !Guilds::may(*player, "look_apply")) continue;
        player->send(rest);
        // With the last application gone the officers' notice is put out as well; an unset
        // has_notice means none.
        if (!guild.applys_size()) player->send(msg::s11418());
    }
}
void withdraw(Practice& practice, int64_t rid) {  // what it has applied for, once it comes or goes
    // Takes applications of both kinds, for membership and for a seat, as it looks at the role
    // alone. That is why appointments call it as well.
    for (auto& guild : *Guilds::all(practice).mutable_guilds())
        dropApplys(practice, guild, [rid](const auto& one) { return one.rid() == rid; });
}

// The record is emptied before the applications are withdrawn, so an officer who leaves no longer
// counts among those who get the shortened list. Take what you need from the member first; the
// entry is gone after the first step.
void leave(Practice& practice, msg::KeptGuild& guild, int64_t rid) {
    drop(*guild.mutable_members(), [rid](const auto& one) { return one.rid() == rid; });
    setGuild(practice, rid, nullptr);
    withdraw(practice, rid);
    tellMembers(practice, guild);
}

// Officers see that somebody has applied.
void announce(Practice& practice, msg::KeptGuild& guild) {
    // Kept in the guild besides being sent, so an officer who comes online later still learns of
    // it through c11418.
    guild.set_has_notice(true);
    for (Player* player : practice.players())
        if (Guilds::of(*player) == &guild && Guilds::may(*player, "look_apply")) player->send("s11418 { has_notice: 1 }");
}

// Keeps one entry per role and kind: position 0 asks for membership, another number for a seat.
// Asking again renews the entry, so a wish for Elder followed by one for Captain leaves just the
// latter.
msg::GuildApply& apply(msg::KeptGuild& guild, const msg::SceneRole& who, int position = 0) {
    const auto known = std::ranges::find_if(
        *guild.mutable_applys(), [&](const auto& one) { return one.rid() == who.rid() && !one.position() == !position; });
    msg::GuildApply& one = known == guild.mutable_applys()->end() ? *guild.add_applys() : *known;
    introduce(one, who);
    one.set_rsrv_id(who.srv_id());
    one.set_position(position);
    return one;
}

bool meetsLimits(const msg::KeptGuild& guild, const msg::SceneRole& who) {
    return who.lev() >= guild.info().lev_limit() && who.power() >= guild.info().power_limit();
}

void welcome(Practice& practice, const msg::KeptGuild& guild, int64_t rid) {  // who has applied, and waits
    if (Player* there = practice.player(rid)) there->say("您已成为帮派【" + guild.info().name() + "】的一员");
}

void tellPosition(Practice& practice, int64_t rid, int position) {
    if (Player* there = practice.player(rid)) there->say("您已成为帮派的" + FactionJobName(position));
}

// What c11402 and c11407 need to choose their answer; Applied means that the decision is still to
// come.
enum Outcome { Refused, Applied, Joined };

// A role applies. Where somebody of the server's own leads, an officer soon answers.
Outcome ask(Player& player, msg::KeptGuild& guild) {
    // The caller must have made sure that the role has no guild; this looks at the places and
    // limits alone.
    Practice& practice = player.practice();
    const msg::SceneRole who = seenAs(player);
    const int64_t gid = guild.info().gid(), rid = who.rid();
    const bool isInvited = practice.state<Invited>().roles.contains({gid, rid});
    // An invitation lifts the limits on level and power, but a full guild turns away invited
    // people, too.
    if (guild.members_size() >= most(guild) || (!isInvited && !meetsLimits(guild, who))) return Refused;
    if (isInvited || guild.info().limit_select() == 1) {
        Guilds::join(practice, guild, who);
        return Joined;
    }
    apply(guild, who);
    announce(practice, guild);
    if (isLedBySomebody(guild))
        practice.after(kThinks, [&practice, gid, rid] {
            // Much can happen while the officer thinks: the guild dissolved or filled up, the role
            // taken in elsewhere, the application withdrawn or rejected. Any of these ends the
            // matter quietly.
            msg::KeptGuild* wanted = Guilds::find(practice, gid);
            const auto still = knownPerson(practice, rid);
            if (!wanted || !still || isInAny(practice, rid) || wanted->members_size() >= most(*wanted) ||
                std::ranges::find(wanted->applys(), rid, &msg::GuildApply::rid) == wanted->applys().end())
                return;
            // Uses the role as it is now, not as it was when it applied.
            Guilds::join(practice, *wanted, *still);
            welcome(practice, *wanted, rid);
        });
    return Applied;
}

std::string refusalOfName(Practice& practice, const std::string& name) {
    // Counts characters, not bytes, so seven Chinese characters fit. The same rules serve
    // founding, renaming and the early check in c11414.
    const size_t length = characterCount(name);
    if (!length) return "请输入帮派名称";
    if (length > kNameMost) return fmt::format("帮派名称最多{}个字", kNameMost);
    if (name != trimText(name) || GM::filterSensitiveWords(name)) return "该名称不可用，请另取一个";
    const auto& guilds = Guilds::all(practice).guilds();
    // The guild's own present name counts as taken, too, so a renaming has to bring a different
    // one.
    return std::ranges::any_of(guilds, [&](const auto& guild) { return guild.info().name() == name; }) ? "已有同名的帮派" : "";
}

// What the server's people do by themselves: they apply to the guild of an officer, and invite a role that has none.
void live(Player& player) {
    Practice& practice = player.practice();
    RoleRecord& role = RoleRecord::of(player);
    msg::KeptGuild* guild = Guilds::of(player);
    if (!guild) {
        auto& guilds = *Guilds::all(practice).mutable_guilds();
        // The first suitable guild in stored order, not the strongest: one of the server's people
        // must lead it, the role must meet its limits, and a place must be free.
        const auto open = std::ranges::find_if(guilds,
            [&](const auto& one) { return isLedBySomebody(one) && meetsLimits(one, seenAs(player)) && one.members_size() < most(one); });
        // The day's count is raised last in the chain, so it is used up only when an invitation is
        // really sent. The recommendation of c11433 shares this count, so a role gets one of the
        // two a day.
        if (role.base().lev() < kFeatureLev || open == guilds.end() || player.timesToday("guild invitation")++) return;
        // With this entry, ask lets the role in at once when it accepts through c11402.
        practice.state<Invited>().roles.insert({open->info().gid(), role.base().rid()});
        msg::s11421 invitation;
        invitation.set_role_name(leaderOf(*open)->name());
        invitation.set_gname(open->info().name());
        invitation.set_gid(open->info().gid());
        invitation.set_gsrv_id(open->info().gsrv_id());
        return player.send(invitation);
    }
    // From here the player has a guild. Newcomers turn up if he may approve them, fewer than
    // twenty applications wait, and a place is free.
    if (!Guilds::may(player, "approve_member") || guild->applys_size() >= kApplysMost || guild->members_size() >= most(*guild)) return;
    // Up to twenty draws to find somebody suitable; if none fits, the next call of live tries
    // again.
    for (int i = 0; i < 20; ++i) {
        // Drawn around the officer's own level: at 50 the draw lies roughly from 20 to 60, and
        // what falls under 33 is raised to 33. The numbers start at 5000, clear of the members
        // from the start.
        const msg::SceneRole who = somebody(
            kSeekers + practice.random(0, 500), std::max(kFeatureLev, role.base().lev() + practice.random(-30, 10)));
        if (who.guild_id() || isInAny(practice, who.rid()) || !meetsLimits(*guild, who)) continue;
        // Where no approval is needed the seeker is a member right away, as a player would be in
        // ask.
        if (guild->info().limit_select() == 1) return Guilds::join(practice, *guild, who);
        apply(*guild, who);
        return announce(practice, *guild);
    }
}

bool hasSigned(Player& player) { return player.timesToday("guild sign") > 0; }

// Who an officer decides about: a member below him. Else the reason why not.
std::string refusalOf(Player& player, std::string_view right, int64_t rid) {
    // After an empty result the caller may use the guild and the member without further tests.
    msg::KeptGuild* guild = Guilds::of(player);
    const msg::GuildMember* who = guild ? Guilds::member(*guild, rid) : nullptr;
    if (!who) return "对方不在帮派中";
    if (!Guilds::may(player, right)) return "权限不足";
    // Strictly lower in rank, so equals are out of reach, and so is the officer himself.
    return who->position() > RoleRecord::of(player).base().guild_position() ? "" : "不能对职位不低于自己的成员操作";
}

// Filled before any check, so that a refusal also tells the client whom it is about.
template <class Answer> Answer about(const auto& request) {
    Answer answer;
    answer.set_rid(request.rid());
    answer.set_rsrv_id(request.rsrv_id());
    return answer;
}

void giveSkills(Player& player) {
    auto& skills = player.state<msg::s11426>();
    // Adds up equal attributes across the skills: one that gives 100 and another that gives 50 of
    // the same code become a single entry of 150.
    std::map<int, int64_t> sums;
    for (const auto& skill : skills.skills())
        for (const Value& attr : FactionController::skillRow(skill.bid(), skill.lev())["attr"].items())
            sums[attr.at(0).toInt()] += attr.at(1).toInt64();
    // Built anew from the levels each time; adding to the old sums would count them twice.
    skills.clear_attrs();
    for (const auto& [code, value] : sums) {
        auto* attr = skills.add_attrs();
        attr->set_code(code);
        attr->set_val(value);
    }
    player.send(skills);
}

}  // namespace

msg::KeptGuilds& Guilds::all(Practice& practice) {
    auto& all = practice.state<msg::KeptGuilds>();
    // An empty list counts as not yet begun, so the guilds come into being with the first call,
    // wherever it comes from.
    if (!all.guilds_size()) begin(practice, all);
    return all;
}

msg::KeptGuild* Guilds::find(Practice& practice, int64_t gid) {
    auto& guilds = *all(practice).mutable_guilds();
    const auto found = std::ranges::find(guilds, gid, [](const auto& guild) { return guild.info().gid(); });
    // A role without a guild has number 0 in its record; that must give null even though the list
    // was searched.
    return gid && found != guilds.end() ? &*found : nullptr;
}

// Goes by the number in the role's record, not by the member lists, which is why setGuild must
// accompany each change of members.
msg::KeptGuild* Guilds::of(Player& player) { return find(player.practice(), RoleRecord::of(player).base().gid()); }

msg::GuildMember* Guilds::member(msg::KeptGuild& guild, int64_t rid) {
    const auto found = std::ranges::find(*guild.mutable_members(), rid, &msg::GuildMember::rid);
    return found == guild.mutable_members()->end() ? nullptr : &*found;
}

// 0 stands for no such guild as well as for a guild without a leader.
int64_t Guilds::leader(Practice& practice, int64_t gid) {
    const msg::KeptGuild* guild = find(practice, gid);
    return guild && leaderOf(*guild) ? leaderOf(*guild)->rid() : 0;
}

// The one way into a guild, for founders, applicants, invited roles and seekers alike. It does not
// test whether there is room or whether the role is free; callers do that, and timers do it again
// before they call.
void Guilds::join(Practice& practice, msg::KeptGuild& guild, const msg::SceneRole& who) {
    // Apprentices are left out of the count. Once the full places are taken, newcomers become
    // apprentices, while the total with apprentices is what callers compare to see whether the
    // guild is full.
    const int position = countOf(guild, [](const auto& one) { return one.position() != Apprentice; }) < most(guild, false) ? Member
                                                                                                                           : Apprentice;
    // The first member of an empty guild leads it; founding relies on this.
    add(practice, guild, who, guild.members_size() ? position : static_cast<int>(Leader));
    withdraw(practice, who.rid());
    std::erase_if(practice.state<Invited>().roles, [&](const auto& one) { return one.second == who.rid(); });
    // The new member is already in the list, so a size of 1 means that the guild has just been
    // founded.
    note(practice, guild, guild.members_size() > 1 ? who.name() + "加入了帮派" : who.name() + "创建了帮派");
    // The newest member is the last in the list, and its position there is the one decided above.
    setGuild(practice, who.rid(), &guild, guild.members().rbegin()->position());
    tellMembers(practice, guild);
}

void Guilds::tell(Practice& practice, const msg::KeptGuild& guild, const google::protobuf::Message& message) {
    for (Player* player : practice.players())
        if (of(*player) == &guild) player->send(message);
}

void Guilds::note(Practice& practice, msg::KeptGuild& guild, const std::string& what) {
    auto* one = guild.add_historys();
    one->set_time(practice.time());
    one->set_msg(what);
    // One entry comes in and at most one goes out, so the history stays at fifty with the oldest
    // dropped first.
    if (guild.historys_size() > kHistoryMost) guild.mutable_historys()->erase(guild.historys().begin());
}

// True also means that the player has a guild. The handlers count on that when they use Guilds::of
// without a test afterwards.
bool Guilds::may(Player& player, std::string_view right) {
    return of(player) && hasGuildRight(RoleRecord::of(player).base().guild_position(), right);
}

void Guilds::earn(Player& player, int contrib) {
    msg::KeptGuild* guild = of(player);
    if (!guild) return;
    // Must come before the gain is added: in a new week this clears the old contributions, and
    // done later it would take the new one along.
    refresh(player.practice(), *guild);
    // The same amount goes to the guild's fund and to the member's week. What the player himself
    // can spend is not touched; c11452 gives that apart.
    guild->mutable_info()->set_fund(guild->info().fund() + contrib);
    if (auto* own = member(*guild, player.role().rid())) own->set_contrib_weekly(own->contrib_weekly() + contrib);
    tellMembers(player.practice(), *guild);
}

// False without a guild, since there is nobody who could have silenced him.
bool Guilds::isSilenced(Player& player) {
    msg::KeptGuild* guild = of(player);
    const auto* own = guild ? member(*guild, player.role().rid()) : nullptr;
    return own && own->is_banned();
}

void Guilds::dress(Practice& practice, msg::SceneRole& somebody) {
    // Writes the guild and rank from the member lists over what the person brought along. Somebody
    // in no list is left unchanged.
    for (auto& guild : *all(practice).mutable_guilds())
        if (const auto* one = member(guild, somebody.rid())) {
            somebody.set_guild_id(guild.info().gid());
            somebody.set_guild_srv_id(guild.info().gsrv_id());
            somebody.set_guild_name(guild.info().name());
            somebody.set_guild_position(one->position());
        }
}

// The number goes around: with three such members, 7 % 3 = 1 picks the second, so the same number
// gives the same person while the list stays as it is.
msg::SceneRole Guilds::fellow(Practice& practice, const msg::KeptGuild& guild, int number) {
    std::vector<int64_t> people;
    for (const auto& one : guild.members())
        if (isSomebody(one.rid())) people.push_back(one.rid());
    const auto who = people.empty() ? std::nullopt : personOf(practice, people[static_cast<size_t>(number) % people.size()]);
    // A guild of players alone still gets a face: somebody with that number stands in.
    return who.value_or(somebody(number));
}

// --- Founding and joining

PRACTICE(c11400) {
    RoleRecord& role = RoleRecord::of(player);
    Practice& practice = player.practice();
    const Value& token = guildValue("create_item");
    if (role.base().gid()) return player.refuse<msg::s11400>("您已有帮派");
    if (role.base().lev() < kFeatureLev) return player.refuse<msg::s11400>("等级不足");
    if (const std::string why = refusalOfName(practice, request.guild_name()); !why.empty()) return player.refuse<msg::s11400>(why);
    // Tried last, when nothing else can refuse. The token is taken first, and coins are paid only
    // when there is none.
    if (!role.takeItem(token.at(0).toInt(), token.at(1).toInt()) && !role.pay(kCoin, guildValue("create_coin").toInt64()))
        return player.refuse<msg::s11400>("铜钱不足");
    auto& all = Guilds::all(practice);
    // Numbers go up and are not given out again, so an old invitation or chat link cannot lead to
    // a newer guild.
    all.set_last_id(all.last_id() + 1);
    msg::KeptGuild& guild = *all.add_guilds();
    guild.mutable_info()->set_gid(all.last_id());
    guild.mutable_info()->set_gsrv_id(player.role().srv_id());
    guild.mutable_info()->set_name(request.guild_name());
    guild.mutable_info()->set_lev(1);
    guild.mutable_info()->set_aim("欢迎加入" + request.guild_name() + "！");
    // The guild is still empty here, so join makes the founder its leader and writes the first
    // line of its history.
    Guilds::join(practice, guild, seenAs(player));
    player.grant<msg::s11400>("帮派创建成功");
}

PRACTICE(c11414) {
    // Asks about a name without taking it. Founding and renaming check again, as somebody else may
    // be quicker.
    if (const std::string why = refusalOfName(player.practice(), request.guild_name()); !why.empty())
        return player.refuse<msg::s11414>(why);
    player.grant<msg::s11414>("");
}

PRACTICE(c11401) {
    const auto guilds = ranked(player.practice());
    msg::s11401 answer;
    answer.set_page(request.page());
    // Pages count from 0 and this is the number of the last one: ten guilds give 0, eleven give 1.
    answer.set_total_page((static_cast<int>(guilds.size()) - 1) / kPage);
    // One page past the end is allowed and comes back empty; numbers further out are brought back
    // to that.
    const int page = std::clamp(request.page(), 0, answer.total_page() + 1);
    for (const auto* guild : guilds | std::views::drop(page * kPage) | std::views::take(kPage)) {
        *answer.add_guilds() = listed(*guild);
        // Guilds with a seat in the war show it in place of their rank, and one of them on the
        // page is enough to set the mark for the whole answer.
        if (const int seat = GuildWar::seatOf(player.practice(), guild->info().gid())) {
            answer.set_is_war_before(1);
            answer.mutable_guilds(answer.guilds_size() - 1)->set_seq(seat);
        }
    }
    player.send(answer);
}

PRACTICE(c11408) {
    msg::s11408 answer;
    // Finds parts of names, and an empty search text matches every guild. The guilds come in order
    // of power.
    for (const auto* guild : ranked(player.practice()))
        if (guild->info().name().find(request.guild_name()) != std::string::npos) *answer.add_guilds() = listed(*guild);
    player.send(answer);
}

PRACTICE(c11402) {
    msg::s11402 answer;
    answer.set_gid(request.gid());
    msg::KeptGuild* guild = Guilds::find(player.practice(), request.gid());
    if (Guilds::of(player)) return player.refuse("您已有帮派", answer);
    if (!guild) return player.refuse("该帮派已解散", answer);
    if (RoleRecord::of(player).base().lev() < kFeatureLev)
        return player.refuse("等级不足", answer);  // a link in the chat offers it to anybody
    switch (ask(player, *guild)) {
        // ask gives one result for two reasons. Whether the guild is full tells them apart.
        case Refused: return player.refuse(guild->members_size() >= most(*guild) ? "该帮派人数已满" : "未达到该帮派的入帮要求", answer);
        case Applied: return player.grant("申请已发送，请等待审批", answer);
        case Joined: break;
    }
    // Code 2 marks that the role is in already, unlike the granted answer above, which announces
    // an application.
    answer.set_code(2);
    answer.set_msg("成功加入帮派【" + guild->info().name() + "】");
    player.send(answer);
}

PRACTICE(c11407) {
    if (Guilds::of(player)) return player.refuse<msg::s11407>("您已有帮派");
    msg::s11407 answer;
    for (auto* guild : ranked(player.practice())) {
        // Applies everywhere it can, strongest guild first, until one takes the role at once.
        // Where several applications wait, the first to be accepted withdraws the rest through
        // Guilds::join.
        const Outcome outcome = ask(player, *guild);
        if (outcome == Joined) {
            answer.set_code(2);
            answer.set_msg("成功加入帮派【" + guild->info().name() + "】");
            return player.send(answer);
        }
        if (outcome == Applied) answer.add_gid(guild->info().gid());
    }
    answer.gid_size() ? player.grant("申请已发送，请等待审批", answer) : player.refuse("没有符合条件的帮派", answer);
}

PRACTICE(c11420) {
    Practice& practice = player.practice();
    msg::KeptGuild* guild = Guilds::of(player);
    const auto who = personOf(practice, request.rid());
    if (!guild) return player.refuse<msg::s11420>("您还没有帮派");
    if (!Guilds::may(player, "invite")) return player.refuse<msg::s11420>("权限不足");
    if (!who) return player.refuse<msg::s11420>("对方不在线");
    // Both are asked: the guild the person shows, and the lists, which hold good for somebody who
    // is not here as a player.
    if (who->guild_id() || isInAny(practice, who->rid())) return player.refuse<msg::s11420>("对方已有帮派");
    if (guild->members_size() >= most(*guild)) return player.refuse<msg::s11420>("帮派人数已满");
    if (Friends::isBlack(practice, player.role().rid(), who->rid())) return player.refuse<msg::s11420>("对方拒绝接收您的邀请");
    const int64_t gid = guild->info().gid(), rid = who->rid();
    // Noted before anything is sent, so that the answer through c11402 finds it and skips approval
    // and limits.
    practice.state<Invited>().roles.insert({gid, rid});
    // A player decides for himself. Somebody without a player here accepts after six seconds, if
    // the guild still exists and no other has been quicker.
    if (Player* other = practice.player(rid)) {
        msg::s11421 invitation;
        invitation.set_role_name(player.role().name());
        invitation.set_gname(guild->info().name());
        invitation.set_gid(gid);
        invitation.set_gsrv_id(guild->info().gsrv_id());
        other->send(invitation);
    } else
        practice.after(kThinks, [&practice, gid, rid] {
            msg::KeptGuild* wanted = Guilds::find(practice, gid);
            if (const auto guest = personOf(practice, rid); wanted && guest && !isInAny(practice, rid))
                Guilds::join(practice, *wanted, *guest);
        });
    player.grant<msg::s11420>("邀请已发送");
}

PRACTICE(c11433) {
    Practice& practice = player.practice();
    const msg::SceneRole who = seenAs(player);
    // The count stands last, so a role that is too low or has a guild does not use up its one time
    // for the day.
    if (practice.isChatQuiet || who.guild_id() || who.lev() < guildValue("lev_send_recommand").toInt() ||
        player.timesToday("guild invitation")++)
        return;
    // Strongest first, and the first guild that fits is recommended. No invitation is noted, so
    // the role still has to apply.
    for (const auto* guild : ranked(practice)) {
        if (!isLedBySomebody(*guild) || !meetsLimits(*guild, who)) continue;
        msg::s11433 answer;
        answer.set_name(guild->info().name());
        answer.set_gid(guild->info().gid());
        answer.set_gsrv_id(guild->info().gsrv_id());
        return player.send(answer);
    }
}

PRACTICE_AFTER(c10200) {
    // A member's return changes who is online, so the others get a fresh list.
    if (const msg::KeptGuild* guild = Guilds::of(player)) tellMembers(player.practice(), *guild);  // who is back
    player.every(kLives, [&player] {
        if (!player.practice().isChatQuiet) live(player);
    });
}

// --- The own guild

PRACTICE(c11405) {
    // The result is not needed, but the call is: it brings every guild up to date and gives out
    // the ranks that info carries.
    ranked(player.practice());
    const msg::KeptGuild* guild = Guilds::of(player);
    player.send(guild ? guild->info() : msg::s11405());
}

PRACTICE(c11406) {
    msg::s11406 answer;
    if (msg::KeptGuild* guild = Guilds::of(player)) {
        // Makes levels, names and online marks current before they are copied into the answer.
        refresh(player.practice(), *guild);
        *answer.mutable_members() = guild->members();
    }
    player.send(answer);
}

PRACTICE(c11409) {
    msg::KeptGuild* guild = Guilds::of(player);
    Practice& practice = player.practice();
    if (!guild) return player.refuse<msg::s11409>("您还没有帮派");
    const bool isLeader = RoleRecord::of(player).base().guild_position() == Leader;
    // A leader can go only as the last member; otherwise the guild would be left without one.
    if (isLeader && guild->members_size() > 1) return player.refuse<msg::s11409>("请先将帮主之位传给他人");
    Guilds::note(practice, *guild, player.role().name() + "离开了帮派");
    leave(practice, *guild, player.role().rid());
    // Removes the guild if that was its last member. The pointer to the guild must not be used
    // after this.
    drop(*Guilds::all(practice).mutable_guilds(), [](const auto& one) { return !one.members_size(); });
    player.grant<msg::s11409>("您已离开帮派");
}

PRACTICE(c11415) {
    if (!Guilds::may(player, "change_aim")) return player.refuse<msg::s11415>("权限不足");
    if (characterCount(request.guild_msg()) > kAimMost || GM::filterSensitiveWords(request.guild_msg()))
        return player.refuse<msg::s11415>("宗旨过长或含有敏感词");
    Guilds::of(player)->mutable_info()->set_aim(request.guild_msg());
    tellMembers(player.practice(), *Guilds::of(player));
    player.grant<msg::s11415>("");
}

PRACTICE(c11416) {
    msg::s11416 answer;
    if (Guilds::may(player, "look_history")) *answer.mutable_historys() = Guilds::of(player)->historys();
    player.send(answer);
}

PRACTICE(c11417) {
    if (!Guilds::may(player, "upgrade_guild")) return player.refuse<msg::s11417>("权限不足");
    msg::KeptGuild& guild = *Guilds::of(player);
    auto& info = *guild.mutable_info();
    const Value& stages = GetConfig("guildStage");
    // The row of the present level holds the price of the step up: from level 2 to 3 the guild
    // pays what row 2 says.
    const int64_t price = stages[info.lev()]["needFund"].toInt64();
    // The table sets the highest level: without a row for the next one the guild cannot rise.
    // Tested before the fund is touched.
    if (!stages[info.lev() + 1]) return player.refuse<msg::s11417>("帮派已达最高等级");
    if (info.fund() < price) return player.refuse<msg::s11417>("帮派资金不足");
    info.set_fund(info.fund() - price);
    info.set_lev(info.lev() + 1);
    Guilds::note(player.practice(), guild, fmt::format("帮派升至{}级", info.lev()));
    tellMembers(player.practice(), guild);
    player.grant<msg::s11417>(fmt::format("帮派升至{}级", info.lev()));
}

PRACTICE(c11432) {
    Practice& practice = player.practice();
    if (!Guilds::may(player, "guild_broadcast")) return player.refuse<msg::s11432>("权限不足");
    msg::KeptGuild& guild = *Guilds::of(player);
    // Seconds still to wait: with a pause of 10 minutes and the last call 240 seconds ago, 600 -
    // 240 leaves 360. A guild that has not called before has 0 there and may call at once.
    const int64_t wait = guild.recruited() + guildValue("recruit_cd_minu").toInt() * kMinute - practice.time();
    if (guild.recruited() && wait > 0) return player.refuse<msg::s11432>(fmt::format("{}秒后可再次招募", wait));
    guild.set_recruited(practice.time());
    msg::s11010 call;
    *call.mutable_said() = saidBy(seenAs(player), GameConfig::ChatChannel::world);
    *call.mutable_said()->add_msg() = partOf(GameConfig::ChatEvent::text, "帮派【" + guild.info().name() + "】正在招募成员！");
    *call.mutable_said()->add_msg() = partOf(
        GameConfig::ChatEvent::factionrecurit, "【申请加入】", {std::to_string(guild.info().gid()), guild.info().gsrv_id()});
    // Goes to all players who are here, members too. The link carries the guild's number, which
    // c11402 needs to apply.
    for (Player* other : practice.players()) other->send(call);
    player.grant<msg::s11432>("招募信息已发布");
}

PRACTICE(c11451) {
    msg::s11451 answer;
    answer.set_is_today_sign(hasSigned(player));
    player.send(answer);
}

PRACTICE(c11452) {
    RoleRecord& role = RoleRecord::of(player);
    if (!Guilds::of(player)) return player.refuse<msg::s11452>("您还没有帮派");
    if (role.base().lev() < guildValue("sign_lev_min").toInt()) return player.refuse<msg::s11452>("等级不足");
    if (hasSigned(player)) return player.refuse<msg::s11452>("今日已签到");
    // Asked before the day is marked as signed, so a full bag costs the player nothing and he can
    // try again.
    if (!role.freeCells()) return player.refuse<msg::s11452>("背包空间不足，请先整理背包");
    ++player.timesToday("guild sign");
    const Value& gift = guildValue("sign_add_item");
    role.gain({itemOf(gift.at(0).toInt(), gift.at(1).toInt(), true)});
    // Two different gains: 20 contribution for the player to spend, and 100 for the guild's fund
    // and his weekly count.
    role.addAsset(kContrib, kGuildSign);
    Guilds::earn(player, kFundOfSign);
    player.grant<msg::s11452>("签到成功");
}

PRACTICE(c11455) {
    msg::KeptGuild* guild = Guilds::of(player);
    Practice& practice = player.practice();
    if (!guild || RoleRecord::of(player).base().guild_position() != Leader) return player.refuse<msg::s11455>("只有帮主可以修改帮派名称");
    if (const std::string why = refusalOfName(practice, request.guild_name()); !why.empty()) return player.refuse<msg::s11455>(why);
    // The item is taken after the name has passed, so a refused name does not use it up.
    if (!RoleRecord::of(player).takeItem(guildValue("guild_name_item").toInt(), 1)) return player.refuse<msg::s11455>("帮派改名符不足");
    guild->mutable_info()->set_name(request.guild_name());
    Guilds::note(practice, *guild, "帮派更名为" + request.guild_name());
    // Every role's record holds a copy of the guild's name, so each must be written again, also
    // for members who are away.
    for (const auto& one : guild->members()) setGuild(practice, one.rid(), guild, one.position());
    tellMembers(practice, *guild);
    player.grant<msg::s11455>("");
}

PRACTICE_AFTER(c10232) {  // a new name
    if (const msg::KeptGuild* guild = Guilds::of(player)) tellMembers(player.practice(), *guild);
}
// Looks the role up among known persons to learn its guild. The list itself is made a moment later
// by tellMembers, so the online mark is taken after the leaving has gone on.
PRACTICE_LEAVE {
    const auto who = knownPerson(player.practice(), player.role().rid());
    if (const msg::KeptGuild* guild = who ? Guilds::find(player.practice(), who->guild_id()) : nullptr)
        tellMembers(player.practice(), *guild);
}

// --- Applications

PRACTICE(c11403) {
    msg::s11403 answer;
    if (Guilds::may(player, "look_apply")) {
        *answer.mutable_applys() = Guilds::of(player)->applys();
        // One mark for the whole guild: when an officer has looked, it is out for the others as
        // well.
        Guilds::of(player)->set_has_notice(false);
    }
    player.send(answer);
}

PRACTICE(c11418) {
    msg::s11418 answer;
    // The right is tested first, since without a guild there is nothing to read the mark from.
    answer.set_has_notice(Guilds::may(player, "look_apply") && Guilds::of(player)->has_notice());
    player.send(answer);
}

PRACTICE(c11404) {
    const auto answer = about<msg::s11404>(request);
    if (!Guilds::may(player, "approve_member")) return player.refuse("权限不足", answer);
    Practice& practice = player.practice();
    msg::KeptGuild& guild = *Guilds::of(player);
    const auto who = knownPerson(practice, request.rid());
    // The list the officer sees may be old. The role must still be known, free, and among the
    // applicants, or somebody could be added who never asked.
    if (!who || isInAny(practice, request.rid()) ||
        std::ranges::find(guild.applys(), request.rid(), &msg::GuildApply::rid) == guild.applys().end())
        return player.refuse("该申请已失效", answer);
    if (guild.members_size() >= most(guild)) return player.refuse("帮派人数已满", answer);
    Guilds::join(practice, guild, *who);
    welcome(practice, guild, request.rid());
    player.grant(who->name() + "加入了帮派", answer);
}

PRACTICE(c11410) {
    if (!Guilds::may(player, "approve_member")) return player.refuse<msg::s11410>("权限不足");
    // Rejects everything that waits, wishes for seats included. dropApplys tells the other
    // officers.
    dropApplys(player.practice(), *Guilds::of(player), [](const auto&) { return true; });
    player.grant<msg::s11410>("");
}

PRACTICE(c11419) {
    if (!Guilds::may(player, "approve_member")) return player.refuse<msg::s11419>("权限不足");
    Practice& practice = player.practice();
    msg::KeptGuild& guild = *Guilds::of(player);
    msg::s11419 answer;
    // A copy on purpose: join withdraws the new member's applications and so shortens the list
    // that would be walked through.
    const auto applys = guild.applys();
    for (const auto& one : applys) {
        const auto who = knownPerson(practice, one.rid());
        // Wishes for a seat come from members and are passed over here. The room is tested for
        // each one, as those let in before him may have filled the guild.
        if (one.position() || !who || isInAny(practice, one.rid()) || guild.members_size() >= most(guild)) continue;
        Guilds::join(practice, guild, *who);
        welcome(practice, guild, one.rid());
        auto* role = answer.add_apply_roles();
        role->set_rid(one.rid());
        role->set_rsrv_id(one.rsrv_id());
    }
    answer.apply_roles_size() ? player.grant("已全部通过", answer) : player.refuse("没有可以通过的申请", answer);
}

PRACTICE(c11431) {
    msg::s11431 answer;
    answer.set_limit_select(request.limit_select());
    // A role without a guild has position 0, which would pass as higher than a deputy, so the
    // guild has to be tested, too.
    if (RoleRecord::of(player).base().guild_position() > Deputy || !Guilds::of(player)) return player.refuse("权限不足", answer);
    Guilds::of(player)->mutable_info()->set_limit_select(request.limit_select());
    tellMembers(player.practice(), *Guilds::of(player));
    player.grant("", answer);
}

PRACTICE(c11434) {
    if (!Guilds::of(player) || RoleRecord::of(player).base().guild_position() != Leader)
        return player.refuse<msg::s11434>("只有帮主可以修改申请条件");
    auto& info = *Guilds::of(player)->mutable_info();
    // Brought into range instead of refused, and the answer carries the values that were stored.
    // At 1 a limit shuts out practically nobody.
    info.set_power_limit(std::clamp<int64_t>(request.power_limit(), 1, guildValue("power_limit_max").toInt64()));
    info.set_lev_limit(std::clamp(request.lev_limit(), 1, GameConfig::RoleMaxLev));
    tellMembers(player.practice(), *Guilds::of(player));
    msg::s11434 answer;
    answer.set_power_limit(info.power_limit());
    answer.set_lev_limit(info.lev_limit());
    player.grant("", answer);
}

// --- Members

PRACTICE(c11411) {
    const auto answer = about<msg::s11411>(request);
    if (const std::string why = refusalOf(player, "kick_member", request.rid()); !why.empty()) return player.refuse(why, answer);
    Practice& practice = player.practice();
    msg::KeptGuild& guild = *Guilds::of(player);
    // Copied now, because leave removes the member it is read from.
    const std::string name = Guilds::member(guild, request.rid())->name();
    leave(practice, guild, request.rid());
    Guilds::note(practice, guild, name + "被逐出了帮派");
    if (Player* gone = practice.player(request.rid())) gone->say("您已被逐出帮派");
    player.grant(name + "已被逐出帮派", answer);
}

PRACTICE(c11412) {
    auto answer = about<msg::s11412>(request);
    answer.set_position(request.position());
    Practice& practice = player.practice();
    const int own = RoleRecord::of(player).base().guild_position(), position = request.position();
    if (const std::string why = refusalOf(player, "change_position", request.rid()); !why.empty()) return player.refuse(why, answer);
    // Unknown positions are out. An officer can give only ranks below his own, so an elder can
    // make captains but not elders; the leader may give any, his own included.
    if (FactionJobName(position).empty() || (position <= own && own != Leader)) return player.refuse("无法任命该职位", answer);
    msg::KeptGuild& guild = *Guilds::of(player);
    // The leader's seat is left out of this test: it is still taken by the one who is handing it
    // over.
    if (position != Leader && !hasSeat(guild, position)) return player.refuse("该职位人数已满", answer);
    if (position == Leader) {
        // The old leader steps down to Member before the new one is named, so the guild does not
        // have two. His record is changed as well, since his rights are read from there.
        Guilds::member(guild, player.role().rid())->set_position(Member);
        setGuild(practice, player.role().rid(), &guild, Member);
    }
    auto& who = *Guilds::member(guild, request.rid());
    who.set_position(position);
    setGuild(practice, request.rid(), &guild, position);
    Guilds::note(practice, guild, who.name() + "成为" + FactionJobName(position));
    // A wish for a seat is settled by this, even when another one was given.
    withdraw(practice, request.rid());
    tellMembers(practice, guild);
    tellPosition(practice, request.rid(), position);
    player.grant("任命成功", answer);
}

PRACTICE(c11413) {
    auto answer = about<msg::s11413>(request);
    answer.set_type(request.type());
    if (const std::string why = refusalOf(player, "chat_ban", request.rid()); !why.empty()) return player.refuse(why, answer);
    // Silencing costs coins, lifting it with type 0 is free. The payment is tried after the rights
    // were checked, so a refused officer pays nothing.
    if (request.type() && !RoleRecord::of(player).pay(kCoin, guildValue("chat_ban_coin").toInt64()))
        return player.refuse("铜钱不足", answer);
    Guilds::member(*Guilds::of(player), request.rid())->set_is_banned(request.type() == 1);
    tellMembers(player.practice(), *Guilds::of(player));
    player.grant(request.type() ? "已禁言" : "已解除禁言", answer);
}

PRACTICE(c11422) {
    msg::s11422 answer;
    if (const msg::KeptGuild* guild = Guilds::of(player))
        for (const auto& one : guild->members()) {
            // Officers end with Elite; members and apprentices are not listed.
            if (one.position() > Elite) continue;
            auto* admin = answer.add_admins();
            admin->set_position(one.position());
            admin->set_name(one.name());
        }
    player.send(answer);
}

// Where somebody of the server's own leads, a free seat is soon given.
PRACTICE(c11423) {
    msg::KeptGuild* guild = Guilds::of(player);
    Practice& practice = player.practice();
    const int position = request.position(), own = RoleRecord::of(player).base().guild_position();
    if (!guild) return player.refuse<msg::s11423>("您还没有帮派");
    // Only upwards, and not to the leader's seat: a captain, 4, can ask for 2 or 3, a plain member
    // for 2 to 5.
    if (position <= Leader || position > Elite || position >= own) return player.refuse<msg::s11423>("无法申请该职位");
    if (!hasSeat(*guild, position)) return player.refuse<msg::s11423>("该职位人数已满");
    // Kept apart from applications for membership by its position, so c11419 does not take it for
    // a newcomer.
    apply(*guild, seenAs(player), position);
    announce(practice, *guild);
    if (isLedBySomebody(*guild))
        practice.after(kThinks, [&practice, gid = guild->info().gid(), rid = player.role().rid(), position] {
            msg::KeptGuild* still = Guilds::find(practice, gid);
            auto* who = still ? Guilds::member(*still, rid) : nullptr;
            // By then the member may have left or the seat may be taken; in both cases nothing
            // happens.
            if (!who || !hasSeat(*still, position)) return;
            // The list and the role's record are both changed, here and in setGuild. Withdrawing
            // in between touches only applications, so the pointer to the member stays good.
            who->set_position(position);
            withdraw(practice, who->rid());
            setGuild(practice, who->rid(), still, position);
            Guilds::note(practice, *still, who->name() + "成为" + FactionJobName(position));
            tellMembers(practice, *still);
            tellPosition(practice, rid, position);
        });
    player.grant<msg::s11423>("申请已发送，请等待审批");
}

// --- Skills

PRACTICE(c11426) { giveSkills(player); }

PRACTICE(c11427) {
    RoleRecord& role = RoleRecord::of(player);
    auto& skill = entryOf(*player.state<msg::s11426>().mutable_skills(), request.bid());
    // The row of the present level tells what the next step asks for, in role level and
    // contribution.
    const Value& now = FactionController::skillRow(request.bid(), skill.lev());
    msg::s11427 answer;
    answer.set_bid(request.bid());
    // Refusals carry the level as it is; after success it is set again to the new one.
    answer.set_lev(skill.lev());
    if (!Guilds::of(player)) return player.refuse("您还没有帮派", answer);
    if (!FactionController::skillRow(request.bid(), skill.lev() + 1)) return player.refuse("该技能已达最高等级", answer);
    if (role.base().lev() < now["roleLevMin"].toInt()) return player.refuse("等级不足", answer);
    // Paid as the last condition, when the next level is known to exist and the role is high
    // enough.
    if (!role.pay(kContrib, now["contrib"].toInt64())) return player.refuse("帮贡不足", answer);
    skill.set_lev(skill.lev() + 1);
    answer.set_lev(skill.lev());
    // Sends the new sums after the level has risen; the role is then updated so that its own
    // attributes can follow.
    giveSkills(player);
    role.update();
    player.grant("技能升级成功", answer);
}

GIVES_ATTRS(Other) {
    // Read from the levels themselves, not from the sums giveSkills keeps, so it is right even
    // before the client has asked for its skills.
    for (const auto& skill : player.state<msg::s11426>().skills()) attrs.add(FactionController::skillRow(skill.bid(), skill.lev())["attr"]);
}

// Gives coins for exactly one founding at the price c11400 asks, and some contribution for skills.
// Roles that start below the level for signing in get neither.
NEW_ROLE {
    if (role.base().lev() < guildValue("sign_lev_min").toInt()) return;
    role.addAsset(kCoin, guildValue("create_coin").toInt64());
    role.addAsset(kContrib, 3000);
}
