// Sees how far the roles have come with their achievements, and rewards them.
#include "practice/role/Achieves.h"

#include <algorithm>

#include "achieve.pb.h"
#include "practice/RoleRecord.h"
#include "practice/role/Ranks.h"
#include "task.pb.h"

using Player = Practice::Player;

namespace {

enum Status { Early, Reached, Claimed };
// Of the beasts slain since the server's start.
struct Counted {
    // Where the role's count stood at the last look, so that the next one adds just the
    // difference.
    int slain = 0;
};

// What the role's records tell. The most that it ever had counts.
void look(Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    auto& done = *player.state<msg::KeptAchieves>().mutable_done();
    const std::pair<int, int64_t> now[] = {
        {AchieveConfig::Level, role.base().lev()},
        {AchieveConfig::Power, role.all.info().power()},
        {AchieveConfig::Tasks, player.state<msg::KeptTasks>().done_size()},
        {AchieveConfig::Titles, role.titles.titles_size()},
        {AchieveConfig::Fashions, role.fashion.list_size()},
    };
    // A value that falls takes nothing back: with 5000 kept and a power of 4000 now, 5000 stays,
    // and what was reached remains reached.
    for (const auto& [type, value] : now) done[type] = std::max<int64_t>(done[type], value);
    // The counter is raised with each look, but a day is added just while it still stands at zero,
    // so many looks on one day count once.
    if (!player.timesToday("achieveLogin")++) ++done[AchieveConfig::Days];
    // With 5 beasts at the last look and 8 now, 3 are added and 8 is remembered. Adding the whole
    // count would count the same beasts again each second.
    done[AchieveConfig::Beasts] += role.slain - std::exchange(player.state<Counted>().slain, role.slain);
}

// Goes through the table twice: the first pass sums the points, the second lists each row with its
// progress and status.
msg::s10995 achievesOf(Player& player) {
    look(player);
    auto& kept = player.state<msg::KeptAchieves>();
    auto& done = *kept.mutable_done();
    const auto& rows = AchieveConfig::getAll();
    msg::s10995 all;
    for (const Value& row : rows)
        if (done[row["type"].toInt()] >= row["proc"].toInt64()) all.set_point(all.point() + row["point"].toInt());
    // The ranking is told the gain alone: when the points rise from 120 to 150 it gets 30, and 0
    // on a call that finds nothing new.
    countForRank(player, GameConfig::RankType::Achieve, all.point() - std::exchange(done[AchieveConfig::Points], all.point()));
    for (const Value& row : rows) {
        auto* one = all.add_list();
        // The id is the place in the table, from 1 on. Claims are kept by it and c10997 looks rows
        // up by it, so rows put in between would shift what has been claimed.
        one->set_id(all.list_size());
        one->set_proc(done[row["type"].toInt()]);
        one->set_status(std::ranges::count(kept.claimed(), one->id()) ? Claimed : one->proc() >= row["proc"].toInt64() ? Reached : Early);
    }
    return all;
}

}  // namespace

// Claimed ones count too, so collecting a reward does not lower the number.
int reachedAchieves(Player& player) {
    const msg::s10995 all = achievesOf(player);
    return static_cast<int>(std::ranges::count_if(all.list(), [](const auto& one) { return one.status() != Early; }));
}

void countForAchieve(Player& player, AchieveConfig::Type type, int64_t amount) {
    (*player.state<msg::KeptAchieves>().mutable_done())[type] += amount;
}

PRACTICE(c10995) { player.send(achievesOf(player)); }

PRACTICE_AFTER(c10200) {
    // The closure owns the last list that the client was told. Once a second it builds a new one,
    // compares row by row in serialized form, and sends just the rows that differ.
    player.every(1, [&player, told = achievesOf(player)]() mutable {
        const msg::s10995 all = achievesOf(player);
        msg::s10995 changes;
        changes.set_point(all.point());
        for (int i = 0; i < all.list_size(); ++i)
            if (i >= told.list_size() || all.list(i).SerializeAsString() != told.list(i).SerializeAsString())
                *changes.add_list() = all.list(i);
        told = all;
        // A change of points travels only along with a changed row.
        if (changes.list_size()) player.send(changes);
    });
}

PRACTICE(c10997) {
    // Built anew, so that the claim is judged by the present state and not by what the client was
    // last shown.
    const msg::s10995 all = achievesOf(player);
    RoleRecord& role = RoleRecord::of(player);
    msg::s10997 answer;
    answer.set_id(request.id());
    if (request.id() < 1 || request.id() > all.list_size() || all.list(request.id() - 1).status() != Reached)
        return player.refuse("尚不能领取该成就的奖励", answer);
    if (!role.freeCells()) return player.refuse("背包空间不足，请先整理背包", answer);
    // Noted before the list is sent again below, so that this list already shows the row as
    // claimed and a second request is refused.
    player.state<msg::KeptAchieves>().add_claimed(request.id());
    role.gainAll(AchieveConfig::getRewards(request.id(), role.base().career()));
    player.send(achievesOf(player));
    player.grant("领取成功", answer);
}
