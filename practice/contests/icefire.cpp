// The ice-fire battlefield: who comes early waits, then all fight, each kill brings score, and each stage of score a reward.
#include "practice/contests/IceFire.h"

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "icefire.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/items/Runes.h"
#include "practice/social/Teams.h"
#include "practice/world/Bosses.h"
#include "practice/world/Land.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

// kBeastScore is what a slain foe that is no person brings; for persons the score is
// kill_base_score from the rules.
constexpr int kRivals = 50, kBeastScore = 20;
constexpr int64_t kShowsResult = 20;  // seconds before all are sent home
constexpr int64_t kForgotten = 3600;  // and after which nobody comes back for it
constexpr int64_t kWholeLevel = 10000;  // of a reward's expRatio

const Value& rules() { return GetConfig("binghuo")["conf"]; }
// prepare_last is in minutes: with 5, the fight begins 300 seconds after the opening.
int64_t fightFrom(const msg::KeptIceFire& battle) { return battle.begin() + rules()["prepare_last"].toInt() * 60; }
bool isThere(Player& player) { return placeOf(player).map == IceFire::kWaiting || placeOf(player).map == IceFire::kBattle; }

// The rivals' score grows with the time, that of some faster.
void rank(const Practice& practice, msg::KeptIceFire& battle) {
    const int64_t passed = std::max<int64_t>(practice.time() - fightFrom(battle), 0);
    int place = 1;
    for (int i = 1; i <= kRivals; ++i) place += passed / (10 + 4 * i) * rules()["kill_base_score"].toInt() > battle.result().score();
    battle.mutable_result()->set_rank(place);
}

void setMode(Player& player, int mode) {
    RoleRecord::of(player).base().set_mode(mode);
    msg::s10216 change;
    change.set_mode(mode);
    player.send(change);
}

// Serves both the entry and the change from waiting to fighting; the time alone chooses the map.
// The battle's begin must be set already, since fightFrom() counts from it.
void arrive(Player& player) {
    const bool fights = player.practice().time() >= fightFrom(player.state<msg::KeptIceFire>());
    if (fights) setMode(player, RoleMode::Fight);
    Land::enter(player, fights ? IceFire::kBattle : IceFire::kWaiting);
}

// Puts back the mode and the place that c12250 kept on the way in.
void goHome(Player& player) {
    const auto& battle = player.state<msg::KeptIceFire>();
    RoleRecord::of(player).wake();
    setMode(player, battle.mode());
    const Cell cell{battle.x(), battle.y()};
    Land::enter(player, battle.map(), &cell);
}

// The order of the cases matters: a finished battle waits to send the player home, then the
// closing of the activity is noticed, then the end of the waiting time, and only what remains
// refreshes the rank.
void goOn(Player& player) {
    if (!isThere(player)) return;
    auto& battle = player.state<msg::KeptIceFire>();
    const int64_t now = player.practice().time();
    if (battle.over() && now >= battle.over() + kShowsResult) goHome(player);
    else if (!battle.over() && !isRunning(player.practice(), ActivityIconId::icefire)) {
        // From here on the score stands still, for slain() returns once over is set. It is also
        // the time from which the 20 seconds run.
        battle.set_over(now);
        rank(player.practice(), battle);
        msg::s12254 over;
        *over.mutable_result() = battle.result();
        player.send(over);
        Daily::done(player, Daily::IceFire);
    } else if (placeOf(player).map == IceFire::kWaiting && now >= fightFrom(battle)) arrive(player);
    else if (const int before = battle.result().rank(); !battle.over()) {
        rank(player.practice(), battle);
        // The rivals' scores change with the time, so the rank is worked out each second, but sent
        // only when it is another.
        if (battle.result().rank() != before) player.send(battle.result());
    }
}

}  // namespace

void IceFire::slain(Player& player, bool isPerson) {
    auto& battle = player.state<msg::KeptIceFire>();
    if (battle.over()) return;
    auto& result = *battle.mutable_result();
    const int64_t before = result.score(), now = before + (isPerson ? rules()["kill_base_score"].toInt() : kBeastScore);
    result.set_score(now);
    result.set_kill_num(result.kill_num() + isPerson);
    // After the new score is set, so that the result goes out with the rank that belongs to it.
    rank(player.practice(), battle);
    player.send(result);
    for (const Value& stage : GetConfig("binghuo")["stageScore"].items()) {
        // Takes the first band whose runeMax is not below the player's floor, so the bands must be
        // listed with runeMax rising. A floor above the last band gets nothing for this stage.
        const auto band = std::ranges::find_if(
            stage.items(), [floor = runeTowerFloor(player)](const Value& one) { return floor <= one["runeMax"].toInt(); });
        if (band == stage.items().end()) continue;
        const Value& reward = *band;
        // Pays the stages that this very kill has reached: going from 180 to 230 pays those at 200
        // and 230, and not again the one at 180. That makes a list of claimed stages needless, and
        // one kill may pay several.
        if (reward["score"].toInt() <= before || reward["score"].toInt() > now) continue;
        RoleRecord& role = RoleRecord::of(player);
        role.gainAll(Reward::list(reward["items"]));
        for (const Value& asset : reward["assets"].items()) role.addAsset(asset.at(0).toInt(), asset.at(1).toInt());
        // A fixed part plus a share of what the level needs: of 2,000,000, an expRatio of 500
        // gives 100,000.
        role.addExp(reward["expBase"].toInt64() + role.base().exp_max() * reward["expRatio"].toInt64() / kWholeLevel);
    }
}

PRACTICE(c12250) {
    if (isThere(player)) return;
    if (!isRunning(player.practice(), ActivityIconId::icefire)) return player.send("s12250 { msg: '冰火战场尚未开启' }");
    RoleRecord& role = RoleRecord::of(player);
    if (role.base().lev() < rules()["open_lv"].toInt()) return player.send("s12250 { msg: '等级不足，无法进入冰火战场' }");
    auto& battle = player.state<msg::KeptIceFire>();
    const int64_t begin = beginOf(player.practice(), ActivityIconId::icefire);
    // Another opening starts from nothing; who comes back during the same one finds his score
    // again.
    if (battle.begin() != begin) battle.Clear();
    battle.set_begin(begin);
    // Kept anew at each entry and before arrive(), which changes the map and perhaps the mode.
    keepPlace(battle, Bosses::wayBack(player));
    battle.set_mode(role.base().mode());
    if (!Teams::of(player).empty()) Teams::leave(player);  // everybody fights for himself
    arrive(player);
}

PRACTICE(c12251) {
    if (isThere(player)) goHome(player);
}

PRACTICE_AFTER(c10200) {
    const auto& battle = player.state<msg::KeptIceFire>();
    // goOn() would send him home step by step, but this battle is long past. The daily task is
    // given here if the end was missed, and the place is set directly instead of through
    // Land::enter().
    if (isThere(player) && player.practice().time() >= battle.begin() + kForgotten) {  // that of another day: it wakes up at home
        if (!battle.over()) Daily::done(player, Daily::IceFire);
        RoleRecord::of(player).wake();
        setMode(player, battle.mode());
        placeOf(player) = {battle.map(), {battle.x(), battle.y()}};
    }
    player.every(1, [&player] { goOn(player); });
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    if (!isThere(player)) return;
    auto& battle = player.state<msg::KeptIceFire>();
    msg::s12252 times;
    // Those who wait see when the fight begins, those who fight see when it ends.
    times.set_end_time(placeOf(player).map == IceFire::kWaiting ? fightFrom(battle) : endOf(player.practice(), ActivityIconId::icefire));
    if (!battle.over()) player.send(times);
    rank(player.practice(), battle);
    player.send(battle.result());
}
