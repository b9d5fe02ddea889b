// The king palace. Its guild gets a salary each day, and a reward with every victory, which the leader gives to a member. Who ends a
// long streak is rewarded, too.
#include "core/config/OpenFeaturesConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/guild/GuildWar.h"
#include "practice/guild/Guilds.h"
#include "practice/social/Mails.h"

using Player = Practice::Player;

namespace {

constexpr int kLeader = 1;
constexpr double kAllAreHome = 30;  // seconds after the last battle
// The numbers go to the client as salary_state (None is 0, TooLazy is 3), so the order is part of
// the protocol.
enum Salary { None, Due, Taken, TooLazy };

// Everybody reads the state through here, so that a king is set before anyone asks for him. The
// list of guilds must not be empty by then.
msg::KeptKingPalace& palace(Practice& practice) {
    auto& kept = practice.state<msg::KeptKingPalace>();
    if (!kept.has_king()) {  // the strongest guild here, before the first war
        *kept.mutable_king() = GuildWar::known(Guilds::all(practice).guilds(0));
        kept.set_win_times(1);
    }
    return kept;
}

// A role without a guild has gid 0, which must never count as the king's.
bool isKings(Practice& practice, int64_t gid) { return gid && palace(practice).king().gid() == gid; }
bool isOfKings(Player& player) { return isKings(player.practice(), RoleRecord::of(player).base().gid()); }
bool isOpen(Player& player) {
    constexpr int kFeature = 352;
    // A feature that is not in the table counts as closed.
    const Feature* palace = OpenFeaturesConfig::getFeaturesByOpenId(kFeature);
    return palace && RoleRecord::of(player).base().lev() >= palace->openLv;
}
const Value& valueOf(std::string_view key) { return GetConfig("guildKing")["valueConf"][key]; }

// The row of the longest streak that was reached.
std::vector<Reward> rewardOf(std::string_view table, int times) {
    const Value* best = nullptr;
    // The last row that fits wins, not the greatest, so the table must list times in rising order.
    // With rows for 1, 3 and 5, a streak of 4 gets the row for 3. A streak below the first row
    // gets an empty list.
    for (const Value& row : GetConfig("guildKing")[table].items())
        if (row["times"].toInt() <= times) best = &row;
    return best ? Reward::list((*best)["award"]) : std::vector<Reward>();
}

Salary salaryOf(Player& player) {
    if (!isOfKings(player)) return None;
    // Asked before the contribution, so whoever was paid today stays Taken whatever the weekly sum
    // is.
    if (player.timesToday("king salary")) return Taken;
    const msg::GuildMember* member = Guilds::member(*Guilds::of(player), player.role().rid());
    return member && member->contrib_weekly() >= valueOf("limit_draw_contrib").toInt64() ? Due : TooLazy;
}

void tellState(Player& player) {
    const msg::KeptKingPalace& kept = palace(player.practice());
    msg::s13805 state;
    state.set_gid(kept.king().gid());
    state.set_gsrv_id(kept.king().srv_id());
    state.set_salary_state(salaryOf(player));
    state.set_has_reward(kept.has_reward());
    player.send(state);
}

void tellVictory(Player& player) {
    const msg::KeptKingPalace& kept = palace(player.practice());
    auto& known = player.state<msg::KeptKingNotice>();
    // known.won() is the time of the last victory this player was told of, so each one is told
    // once. While the palace is closed to him nothing is marked, and the notice can still come
    // later.
    if (!isOfKings(player) || !isOpen(player) || known.won() >= kept.won()) return;
    known.set_won(kept.won());
    msg::s13807 notice;
    notice.set_name(kept.king().name());
    notice.set_win_times(kept.win_times());
    player.send(notice);
}

}  // namespace

const msg::KeptWarGuild& KingPalace::king(Practice& practice) { return palace(practice).king(); }

void KingPalace::won(Practice& practice, const msg::KeptWarGuild& guild) {
    msg::KeptKingPalace& kept = palace(practice);
    // This has to come first: below, the streak and perhaps the king change, and has_reward is set
    // anew, so the old reward would be lost.
    if (kept.has_reward())  // of the victory before
        Mails::send(practice, Guilds::leader(practice, kept.king().gid()), "连胜奖励",
            fmt::format("本帮取得{}连胜，奖励尚未分配，现交由帮主。", kept.win_times()), rewardOf("winStreak", kept.win_times()));
    // A king with 3 wins goes on to 4. If he loses instead, the 3 picks the row of endStreak and
    // the new king starts at 1.
    if (isKings(practice, guild.gid())) kept.set_win_times(kept.win_times() + 1);
    else {
        // Rewards and words are made while kept still holds the beaten king and his streak.
        const auto rewards = rewardOf("endStreak", kept.win_times());
        const std::string words = fmt::format("您的帮派终结了【{}】的{}连胜！", kept.king().name(), kept.win_times());
        if (const msg::KeptGuild* own = Guilds::find(practice, guild.gid()); own && !rewards.empty())
            for (const msg::GuildMember& member : own->members())
                if (!isSomebody(member.rid())) Mails::send(practice, member.rid(), "连胜终结", words, rewards);
        // Copied before the king is overwritten. A victory of the same king leaves the last ended
        // streak as it was.
        kept.set_ended_name(kept.king().name());
        kept.set_ended_times(kept.win_times());
        *kept.mutable_king() = guild;
        kept.set_win_times(1);
    }
    kept.set_has_reward(true);
    kept.set_won(practice.time());
    for (Player* player : practice.players()) tellState(*player);
    // tellVictory looks at the state when the time is up, and skips those who have asked with
    // c13807 in the meantime.
    practice.after(kAllAreHome, [&practice] {
        for (Player* player : practice.players()) tellVictory(*player);
    });
}

PRACTICE(c13801) {
    const msg::KeptKingPalace& kept = palace(player.practice());
    const msg::SceneRole head = GuildWar::leaders(player.practice(), true).at(0);
    msg::s13801 answer;
    answer.set_gid(kept.king().gid());
    answer.set_name(kept.king().name());
    answer.set_head_name(head.name());
    answer.set_win_times(kept.win_times());
    answer.set_career(head.career());
    *answer.mutable_animates() = head.animate();
    answer.set_ended_name(kept.ended_name());
    answer.set_ended_times(kept.ended_times());
    tellState(player);  // first: the page reads it when the rest has come
    player.send(answer);
}

PRACTICE(c13802) {
    const Salary salary = salaryOf(player);
    if (salary != Due)
        return player.refuse<msg::s13802>(salary == Taken ? "今日俸禄已领取"
                : salary == TooLazy                       ? "本周帮贡不足"
                                                          : "只有王者帮派的成员可以领取俸禄");
    RoleRecord& role = RoleRecord::of(player);
    const auto rewards = Reward::list(valueOf("show_salary_award"));
    // Each reward is counted as one cell. The check stands before the day's counter, so a full bag
    // does not cost the salary.
    if (role.freeCells() < static_cast<int>(rewards.size())) return player.refuse<msg::s13802>("背包空间不足，请先整理背包");
    ++player.timesToday("king salary");
    role.gainAll(rewards);
    player.grant<msg::s13802>("俸禄领取成功");
    // Only after the counter was raised does salaryOf give Taken.
    tellState(player);
}

PRACTICE(c13803) {
    Practice& practice = player.practice();
    msg::KeptKingPalace& kept = palace(practice);
    msg::KeptGuild* guild = Guilds::of(player);
    // Past this check the role has a guild, which the use of *guild below relies on.
    if (!isOfKings(player) || RoleRecord::of(player).base().guild_position() != kLeader)
        return player.refuse<msg::s13803>("只有王者帮派的帮主可以分配奖励");
    if (!kept.has_reward()) return player.refuse<msg::s13803>("奖励已分配");
    if (!Guilds::member(*guild, request.rid())) return player.refuse<msg::s13803>("对方不在帮派中");
    // From here on a second request is refused. win_times still belongs to this victory, as only
    // won() changes it.
    kept.set_has_reward(false);
    Mails::send(practice, request.rid(), "连胜奖励", fmt::format("本帮取得{}连胜，帮主将奖励分配给了您。", kept.win_times()),
        rewardOf("winStreak", kept.win_times()));
    player.grant<msg::s13803>("奖励分配成功");
    for (Player* other : practice.players()) tellState(*other);
}

PRACTICE(c13805) { tellState(player); }
PRACTICE(c13807) { tellVictory(player); }

// Who has done enough for the guild learns that the salary is due, and who has grown up to the palace of its victory.
PRACTICE_AFTER(c10200) {
    // told and wasOpen start with the values of this moment, so only later changes are sent.
    player.every(1, [&player, told = salaryOf(player), wasOpen = isOpen(player)]() mutable {
        if (const Salary salary = salaryOf(player); std::exchange(told, salary) != salary) tellState(player);
        // exchange gives the old value and leaves the new one in wasOpen, so this holds only in
        // the second in which the palace opens.
        if (!std::exchange(wasOpen, isOpen(player)) && wasOpen) tellVictory(player);
    });
}
