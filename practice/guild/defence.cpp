// The guild's defence: twelve waves of beasts run at four towers. It is lost with the last tower, or when too many of them have got in.
#include "chat.pb.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "factionbattle.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/guild/Defence.h"
#include "practice/guild/Guilds.h"
#include "practice/world/Fields.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

// Runs a guild's siege on its own copy of the defence map. The first member to enter creates it,
// and later ones find it by guild and begin of the activity. The players' timers call goOn, which
// takes one step a second: beasts run or strike, the state is sent, then loss, a cleared wave and
// the next wave are settled. finish fixes the number of beaten waves, from which victory and
// reward follow, and the players are sent home a while later. The copy number links the siege, its
// land and its players.
constexpr int kReady = 45, kWave = 19, kRest = 4;  // seconds until the first wave, between two, and at the least when one lies slain
constexpr int kPeople = 5;
constexpr int kBeast = 80102, kChief = 80103, kChiefWave = 3;  // the latter comes with each third wave
constexpr int64_t kTowerIds = 1'000'000;
// A strike takes 1 life, and a beast strikes at most once a step, so ten beasts at one tower need
// ten seconds to bring it down.
constexpr int kTowerLife = 100;
constexpr float kReach = 4;  // of a beast at a tower, in cells
constexpr int kStep = 3;  // cells a second

const Value& rules() { return GetConfig("guildProtect")["value"]; }
Cell cellOf(const Value& pair) { return {pair.at(0).toInt(), pair.at(1).toInt()}; }

using Siege = msg::KeptSiege;

Siege* find(Practice& practice, int copy) { return Fields::find<msg::KeptSieges>(practice, copy); }
// Nothing for a player on another map, whose copy number must not be taken for that of a siege.
Siege* siegeOf(Player& player) { return placeOf(player).map == Fields::kDefence ? find(player.practice(), placeOf(player).copy) : nullptr; }
// The result is dereferenced at once, so the land of this copy has to exist when it is called.
Land& landOf(Practice& practice, const Siege& siege) { return *Land::find(practice, Fields::kDefence, siege.copy()); }

// Number 0 stands for no argument.
void notice(Practice& practice, const Siege& siege, const Value& text, int number = 0) {
    msg::s11001 told;
    told.set_type(1);
    told.set_msg_id(text.toInt());
    if (number) told.add_arg(std::to_string(number));
    Fields::tell(practice, siege.copy(), told);
}

msg::s11723 stateOf(Practice& practice, const Siege& siege) {
    msg::s11723 state;
    state.set_wave(siege.wave());
    state.set_next_time(siege.next());
    // Counts with the same centre and radius as storm, so the beasts that decide over a loss are
    // the ones that run at the towers.
    state.set_mon_num(static_cast<int>(landOf(practice, siege).beastsNear(cellOf(rules()["invade_xy"]), 1000).size()));
    for (const msg::SceneMon& tower : siege.towers()) {
        auto* one = state.add_towers();
        one->set_id(tower.id());
        one->set_hp(static_cast<int>(tower.hp()));
    }
    return state;
}

// --- Before

std::string refusal(Player& player) {
    // The first reason found is returned; an empty text lets the role in.
    const RoleRecord& role = RoleRecord::of(player);
    const int lev = rules()["open_lv"].toInt();
    if (!role.all.base().gid()) return "请先加入帮派";
    if (role.all.base().lev() < lev) return fmt::format("等级达到{}级方可参加帮派守卫", lev);
    if (!isRunning(player.practice(), ActivityIconId::factionprotect)) return "帮派守卫尚未开启";
    const int64_t begin = beginOf(player.practice(), ActivityIconId::factionprotect);
    const Siege* siege = Fields::ofGuild<msg::KeptSieges>(player.practice(), role.all.base().gid(), begin);
    // Either the guild's siege is over, or the role has already had its reward for this begin. The
    // latter is kept with the role, so a change of guild doesn't open a second siege to it.
    return (siege && siege->over()) || player.state<msg::KeptGuildFields>().defended() == begin ? "本次帮派守卫已经结束" : "";
}

void sendWave(Practice& practice, Siege& siege) {
    Land& land = landOf(practice, siege);
    const Cell gate = cellOf(rules()["invade_xy"]);
    // Raised first, as the size depends on the new number: 4 beasts in wave 1, 5 in wave 2, 10 in
    // wave 12. In waves 3, 6, 9 and 12 the first of them is the chief.
    siege.set_wave(siege.wave() + 1);
    siege.set_next(practice.time() + kWave);
    for (int i = 0; i < 4 + siege.wave() / 2; ++i)
        land.summon(!i && siege.wave() % kChiefWave == 0 ? kChief : kBeast, land.openNear(gate, i % 5), siege.lev());
    notice(practice, siege, rules()["new_wave_msg_id"], siege.wave());
}

// People of the guild. After a restart of the server the beasts of the last wave come once more.
void fill(Player& player, int copy) {
    Practice& practice = player.practice();
    Siege& siege = *find(practice, copy);
    Land& land = landOf(practice, siege);
    for (int i = 0; i < kPeople; ++i) {
        const msg::SceneRole who = Fields::fighter(practice, siege.gid(), i, siege.lev());
        // Those who already stand on the land are not joined a second time.
        if (!land.cellOf({who.rid(), who.srv_id()})) land.join(who, Fields::placeIn(land, land.bornCell(), i));
    }
    if (!siege.wave() || siege.over()) return;
    // sendWave adds the 1 again, so the number stays: wave 5 goes to 4 and back to 5, with a fresh
    // 19 seconds until the next. A new siege, at wave 0, has returned above.
    siege.set_wave(siege.wave() - 1);
    sendWave(practice, siege);
}

Siege& join(Player& player) {
    Practice& practice = player.practice();
    const msg::s10201& base = RoleRecord::of(player).base();
    const int64_t begin = beginOf(practice, ActivityIconId::factionprotect);
    // Guild and begin together name a siege, so members share one, and the next time the activity
    // begins a new one is made.
    if (Siege* begun = Fields::ofGuild<msg::KeptSieges>(practice, base.gid(), begin)) return *begun;
    Siege& siege = *practice.state<msg::KeptSieges>().add_all();
    siege.set_copy(Fields::newCopy(practice));
    // The level of the first to enter holds for the whole siege: its beasts, its towers and the
    // guild's people.
    siege.set_lev(base.lev());
    siege.set_gid(base.gid());
    siege.set_begin(begin);
    // Who comes 10 seconds after the begin waits until second 45; who comes after 60 seconds waits
    // 4 from then on.
    siege.set_next(std::max(begin + kReady, practice.time() + kRest));
    for (const Value& place : rules()["tower_born_xy"].items()) {
        msg::SceneMon& tower = *siege.add_towers();
        // add_towers has already counted this tower, so the ids start at 1'000'001.
        tower.set_id(kTowerIds + siege.towers_size());
        tower.set_bid(rules()["tower_mon_bid"].toInt());
        tower.set_x(place.at(0).toInt());
        tower.set_y(place.at(1).toInt());
        tower.set_lev(base.lev());
        tower.set_hp(kTowerLife);
        tower.set_hp_max(kTowerLife);
        tower.set_gid(base.gid());  // whose own roles can't strike it
        tower.set_gsrv_id(base.gsrv_id());
    }
    // fill finds the siege by its copy and reads its guild and level, so these must be set before.
    fill(player, siege.copy());
    return siege;
}

// --- How it goes on

bool isWon(const Siege& siege) { return siege.beaten() >= GetConfig("guildProtect")["maxWaveNum"].toInt(); }

void reward(Player& player, const Siege& siege) {
    auto& kept = player.state<msg::KeptGuildFields>();
    // Holds the begin last rewarded, which makes further calls for the same siege harmless.
    // tellResult relies on it, as it runs again when the client loads the map of a siege that is
    // over.
    if (kept.defended() == siege.begin()) return;
    kept.set_defended(siege.begin());
    for (const Value& award : GetConfig("guildProtect")["award"].items())
        if (award["waveMin"].toInt() <= siege.beaten() && siege.beaten() <= award["waveMax"].toInt())
            for (const Value& asset : award["assets"].items())
                RoleRecord::of(player).addAsset(asset["code"].toInt(), asset["value"].toInt64());
    Daily::done(player, Daily::Defence);
}

// Who had lost the connection is told when it is back.
void tellResult(Player& player, const Siege& siege) {
    reward(player, siege);
    msg::s11724 over;
    over.set_is_win(isWon(siege));
    over.set_wave(siege.beaten());
    player.send(over);
}

void finish(Practice& practice, Siege& siege, int beaten) {
    // Both values are set before anything is told, because isWon and the reward read the beaten
    // waves.
    siege.set_over(practice.time());
    siege.set_beaten(beaten);
    notice(practice, siege, rules()[isWon(siege) ? "success_msg_id" : "fail_msg_id"]);
    for (Player* player : Fields::playersIn(practice, siege.copy())) tellResult(*player, siege);
}

// Each runs at the nearest tower, and strikes it.
void storm(Practice& practice, Siege& siege) {
    Land& land = landOf(practice, siege);
    for (Land::Beast* beast : land.beastsNear(cellOf(rules()["invade_xy"]), 1000)) {
        const Cell here{beast->look.x(), beast->look.y()};
        const auto distance = [here](const msg::SceneMon& tower) {
            // A fallen tower counts as 1e6 cells away, so it is the nearest only when none stands
            // any more. The check below then ends the step for all beasts.
            return tower.hp() ? MapPoint::getDistance(here, {tower.x(), tower.y()}) : 1e6F;
        };
        msg::SceneMon& tower = *std::ranges::min_element(*siege.mutable_towers(), {}, distance);
        if (!tower.hp()) return;
        beast->next = practice.now() + kWave;
        if (distance(tower) > kReach) {
            const std::vector<Cell> way = land.ways().findWay(here, {tower.x(), tower.y()});
            // Goes 3 cells along the way, or to its end if that is nearer: of 10 cells the one at
            // index 3 is taken, of 3 the one at index 2. A beast that runs doesn't strike in the
            // same step.
            if (way.size() > 1) land.lead(*beast, way[std::min<size_t>(kStep, way.size() - 1)]);
            continue;
        }
        // The beasts that follow in this step already see the new life, so once the tower falls
        // they turn to another.
        tower.set_hp(tower.hp() - 1);
        msg::s10330 life;
        life.set_mon_id(tower.id());
        auto* hp = life.add_attr();
        hp->set_code(3);
        hp->set_val(tower.hp());
        Fields::tell(practice, siege.copy(), life);
        if (tower.hp()) continue;
        msg::s10311 gone;
        gone.set_mon_aid(tower.id());
        Fields::tell(practice, siege.copy(), gone);
    }
}

void goOn(Practice& practice, Siege& siege) {
    const int64_t now = practice.time();
    // The timers of all players in the copy lead here. Without this mark, three players would make
    // the siege run three times as fast.
    if (siege.stepped() == now) return;
    siege.set_stepped(now);
    if (siege.over()) {
        if (now < siege.over() + Fields::kShowsResult) return;
        for (Player* player : Fields::playersIn(practice, siege.copy())) Fields::goHome(*player);
        return;
    }
    if (!siege.wave())
        for (const Value& notes : rules()["before_mon_notices"].items())
            if (siege.next() - now == notes.at(0).toInt()) notice(practice, siege, notes.at(1));
    // The strikes come before the state is taken, so that the lives sent and the check for a loss
    // include them.
    storm(practice, siege);
    const msg::s11723 state = stateOf(practice, siege);
    Fields::tell(practice, siege.copy(), state);
    const bool isLost = state.mon_num() >= rules()["fail_mon_num"].toInt() || std::ranges::none_of(siege.towers(), &msg::SceneMon::hp);
    // The wave under way doesn't count as beaten: a loss in wave 5 gives 4, one before the first
    // wave gives 0. Running out of time ends the siege in the same way.
    if (isLost || now >= endOf(practice, ActivityIconId::factionprotect)) return finish(practice, siege, std::max(siege.wave() - 1, 0));
    for (const Value& danger : rules()["dangerous_invade_notices"].items())
        if (const int many = danger.at(0).toInt(); state.mon_num() >= many && siege.warned() < many) {
            // Remembers the mark last warned of, and nothing here lowers it. With marks at 10 and
            // 20, falling to 8 beasts and climbing back to 12 brings no second warning.
            siege.set_warned(many);
            notice(practice, siege, danger.at(1));
        }
    const bool isLast = siege.wave() == GetConfig("guildProtect")["maxWaveNum"].toInt();
    if (siege.wave() && !state.mon_num()) {
        if (isLast) return finish(practice, siege, siege.wave());
        // A cleared wave can only shorten the wait: 14 seconds left become 4, while 3 stay 3. In
        // the next step no more than 4 are left, so the notice isn't repeated.
        if (siege.next() > now + kRest) {
            siege.set_next(now + kRest);
            notice(practice, siege, rules()["rest_notice_msg_id"], kRest);
        }
    }
    // The next wave comes on time even while earlier beasts live, so they add up towards the loss.
    // After the last wave none follows, and the siege goes on until it is cleared, lost or out of
    // time.
    if (now >= siege.next() && !isLast) sendWave(practice, siege);
}

void sweepUp(Practice& practice) {
    // The test ignores the siege it is given: what it asks is whether the activity still runs.
    Fields::sweepUp(practice, *practice.state<msg::KeptSieges>().mutable_all(),
        [&](const Siege&) { return !isRunning(practice, ActivityIconId::factionprotect); });
}

void missed(Player& player, int copy) {
    // Pays without sending the result, unlike tellResult.
    if (const Siege* siege = find(player.practice(), copy)) reward(player, *siege);
}

[[maybe_unused]] const bool isField = Fields::add(
    {.maps = {Fields::kDefence}, .isKnown = Fields::isOpen<msg::KeptSieges>, .fill = fill, .missed = missed});

}  // namespace

bool Defence::isFought(Player& player) {
    const Siege* siege = siegeOf(player);
    return siege && !siege->over();
}

void Defence::slain(Practice& practice, int copy, int64_t exp) {
    if (!find(practice, copy)) return;
    // The full exp goes to each player in the copy who is alive; it isn't shared out between them.
    for (Player* player : Fields::playersIn(practice, copy))
        if (!RoleRecord::of(*player).isDead()) RoleRecord::of(*player).addExp(exp);
}

PRACTICE(c11720) {
    // Who is already in a siege gets no answer at all, neither a refusal nor a second entry.
    if (siegeOf(player)) return;
    if (const std::string why = refusal(player); !why.empty()) return player.refuse<msg::s11720>(why);
    const Siege& siege = join(player);
    player.grant<msg::s11720>();
    Fields::go(player, Fields::kDefence, siege.copy(), landOf(player.practice(), siege).bornCell(), 0);
}

PRACTICE(c11721) {
    if (placeOf(player).map != Fields::kDefence) return;  // it was tapped twice
    player.grant<msg::s11721>();
    Fields::goHome(player);
}

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        // Looked up anew each second, since the role may enter or leave a siege while the timer
        // runs. Sweeping up doesn't depend on it and goes on for players elsewhere, too.
        if (Siege* siege = siegeOf(player)) goOn(player.practice(), *siege);
        sweepUp(player.practice());
    });
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    const Siege* siege = siegeOf(player);
    if (!siege) return;
    msg::s10301 towers;
    // Fallen towers are left out here, yet stateOf still lists them with a life of 0.
    for (const msg::SceneMon& tower : siege->towers())
        if (tower.hp()) *towers.add_mons() = tower;
    player.send(towers);
    player.send(stateOf(player.practice(), *siege));
    if (siege->over()) return tellResult(player, *siege);
    msg::s11722 times;
    // Once the waves have begun the start time is 0; before that it is the moment of the first
    // wave.
    times.set_start_time(siege->wave() ? 0 : siege->next());
    times.set_end_time(endOf(player.practice(), ActivityIconId::factionprotect));
    player.send(times);
}
