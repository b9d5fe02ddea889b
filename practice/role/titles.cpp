/*
 * Gives players the titles they have earned and takes back those whose time is up. After c10200
 * followTitles() runs every two seconds: it drops ended titles first, then holds the goals of the
 * configuration against what the player has reached. The titles live in the RoleRecord, and each
 * change to the list is sent to the client and followed by update().
 */
#include "practice/role/Titles.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/TitleConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/role/Chapters.h"
#include "practice/role/Feats.h"

using Player = Practice::Player;

namespace {

constexpr double kLooks = 2;  // seconds

msg::Title* find(RoleRecord& role, int bid) {
    auto& titles = *role.titles.mutable_titles();
    const auto found = std::ranges::find(titles, bid, &msg::Title::bid);
    return found == titles.end() ? nullptr : &*found;
}

void takeEnded(Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    auto& titles = *role.titles.mutable_titles();
    const int64_t now = player.practice().time();
    const auto ended = std::remove_if(
        titles.begin(), titles.end(), [now](const msg::Title& one) { return one.end_time() && one.end_time() <= now; });
    if (ended == titles.end()) return;
    titles.erase(ended, titles.end());
    // The shown title may be among those just removed; its look has to go with it.
    if (role.titles.show_bid() && !find(role, role.titles.show_bid())) {
        role.titles.set_show_bid(0);
        role.show(GameConfig::Look::Title, 0);
    }
    player.send(role.titles);
    role.update();
}

}  // namespace

void giveTitle(Player& player, int bid, int64_t end) {
    RoleRecord& role = RoleRecord::of(player);
    msg::Title* owned = find(role, bid);
    // An end of 0 means for good. A title held for good, or at least as long as offered, stays
    // untouched, so repeated calls send nothing. One ending at 500 ignores 400 but accepts 600 or
    // 0.
    if (owned && (!owned->end_time() || (end && owned->end_time() >= end))) return;
    if (!owned) owned = role.titles.add_titles();
    owned->set_bid(bid);
    owned->set_end_time(end);
    player.send(role.titles);
    role.update();
}

void followTitles(Player& player) {
    takeEnded(player);
    // Counted after takeEnded(), so that only titles gained below make a difference.
    const int before = RoleRecord::of(player).titles.titles_size();
    for (const auto& [key, row] : TitleConfig::getAllTitleInfo().entries()) {
        const int bid = row["bid"].toInt();
        if (!row["goal"] || find(RoleRecord::of(player), bid) || !isReached(player, row["goal"])) continue;
        giveTitle(player, bid);
        player.say(fmt::format("恭喜获得称号“{}”", row["name"].text()));
    }
    // Another pass runs only if this one gave something, so it ends once no further goal is
    // reached.
    if (RoleRecord::of(player).titles.titles_size() != before) followTitles(player);  // some count titles
}

PRACTICE_AFTER(c10200) {
    finishedChapters(player);  // somebody new gets a quest, and hears of that
    player.silently([&player] { followTitles(player); });  // its client asks for them later
    player.send(RoleRecord::of(player).all.info());
    player.every(kLooks, [&player] { followTitles(player); });
}
