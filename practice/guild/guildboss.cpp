// The guild's boss: it rises soon after its den opens, and whoever came slays it together with the guild's people. What the members
// feed it makes it stronger, and what it drops better.
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "factionbattle.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/guild/Guilds.h"
#include "practice/world/Fields.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kReady = 30, kPeople = 6;  // kReady: seconds until it rises
constexpr int kLifeOfBosses = 12;  // it lives by as much as so many others
constexpr Cell kPlace{56, 46};
constexpr int kContrib = 9, kContribOfBoss = 300, kFundOfBoss = 50, kFood = 5;  // kFood: of its next meal, for each
constexpr int kDonorsMost = 30;

using Fight = msg::KeptBossFight;

const Value& levels() { return GetConfig("guildMap")["boss"]; }
// Levels count from 1 and rows from 0, so a level of 0 would turn into a huge index. bossOf and
// fill see to it that a level is set before it gets here.
const Value& levelRow(int lev) { return levels().at(static_cast<size_t>(lev - 1)); }
int food() { return GetConfig("guildMap")["values"]["boss_material_item"].toInt(); }

Fight* find(Practice& practice, int copy) { return Fields::find<msg::KeptBossFights>(practice, copy); }
// Null unless the player stands in the den, so callers use it both to get the fight and to ask
// whether the player is inside.
Fight* fightOf(Player& player) { return placeOf(player).map == Fields::kDen ? find(player.practice(), placeOf(player).copy) : nullptr; }
Land& landOf(Practice& practice, const Fight& fight) { return *Land::find(practice, Fields::kDen, fight.copy()); }

// --- Its level

msg::s11441& bossOf(msg::KeptGuild& guild) {
    // An unset level reads as 0, so the first look at a guild's boss writes level 1 into the
    // guild. That is why even plain readers need a mutable guild.
    auto& boss = *guild.mutable_boss();
    if (!boss.boss_lev()) boss.set_boss_lev(1);
    return boss;
}

msg::s11443 donorsOf(const msg::KeptGuild& guild) {  // the newest first
    msg::s11443 donors;
    // feed appends at the end, so the stored list runs oldest first and is turned round for the
    // client.
    donors.mutable_list()->Assign(guild.donors().rbegin(), guild.donors().rend());
    return donors;
}

// Adds the food to what the boss has and spends it level by level, then records the donor and
// tells the guild. If levels 1 and 2 need 100 and 200, 350 fed to a new boss leaves it at level 3
// with 50.
void feed(Practice& practice, msg::KeptGuild& guild, const std::string& name, int num) {
    msg::s11441& boss = bossOf(guild);
    const int top = static_cast<int>(levels().size());
    int64_t exp = boss.boss_exp() + num;
    const auto need = [&] { return levelRow(boss.boss_lev())["material"].toInt64(); };
    // The body runs before the level goes up, so the price taken is that of the level being left.
    for (; boss.boss_lev() < top && exp >= need(); boss.set_boss_lev(boss.boss_lev() + 1)) exp -= need();
    // This bites only at the top level, where the loop stops spending. The capped value is what
    // c11442 recognises as fully grown.
    boss.set_boss_exp(std::min(exp, need()));
    auto* donor = guild.add_donors();
    donor->set_name(name);
    donor->set_num(num);
    donor->set_time(practice.time());
    if (guild.donors_size() > kDonorsMost) guild.mutable_donors()->erase(guild.donors().begin());
    Guilds::tell(practice, guild, boss);
    Guilds::tell(practice, guild, donorsOf(guild));
}

// --- Before

std::string refusal(Player& player) {
    const msg::s10201& base = RoleRecord::of(player).base();
    const int lev = GetConfig("activityHelp")["helper"][int{Daily::GuildBoss}]["lev"].toInt();
    if (!Guilds::of(player)) return "请先加入帮派";
    if (base.lev() < lev) return fmt::format("等级达到{}级方可挑战帮派首领", lev);
    if (!isRunning(player.practice(), ActivityIconId::factionCampBoss)) return "帮派首领尚未现身";
    const int64_t begin = beginOf(player.practice(), ActivityIconId::factionCampBoss);
    const Fight* fight = Fields::ofGuild<msg::KeptBossFights>(player.practice(), base.gid(), begin);
    // The start time of the opening identifies it. A player already rewarded for this opening is
    // turned away too, even if the guild they are in now still has its fight.
    return (fight && fight->over()) || player.state<msg::KeptBossHunter>().begin() == begin ? "本次帮派首领挑战已经结束" : "";
}

// People of the guild, who feed the boss before the first fight. After a restart of the server it rises with the life that it had left.
void fill(Player& player, int copy) {
    Practice& practice = player.practice();
    Fight& fight = *find(practice, copy);
    msg::KeptGuild* guild = Guilds::find(practice, fight.gid());
    Land& land = landOf(practice, fight);
    for (int i = 0; i < kPeople; ++i) {
        const msg::SceneRole who = Fields::fighter(practice, fight.gid(), i, fight.lev());
        // Fighters who are already in the land are skipped, so filling again doesn't double them.
        if (land.cellOf({who.rid(), who.srv_id()})) continue;
        land.join(who, land.openNear(land.bornCell(), 2 + i % 4));
        if (!fight.boss_lev() && Guilds::member(*guild, who.rid())) feed(practice, *guild, who.name(), practice.random(5, 20));
    }
    // The level is fixed here, after the people have fed the boss, and food given later counts for
    // the next fight. A level that is set also tells a second fill not to feed again.
    if (!fight.boss_lev()) fight.set_boss_lev(bossOf(*guild).boss_lev());
    // An id from an earlier land would find no beast, and goOn would take that for a kill.
    // Cleared, it makes goOn summon the boss anew.
    fight.clear_boss();
}

// Call it only after refusal came back empty. The first to come opens the guild's fight for this
// opening and gives it their level; the others get the same fight.
Fight& join(Player& player) {
    Practice& practice = player.practice();
    const int64_t gid = Guilds::of(player)->info().gid(), begin = beginOf(practice, ActivityIconId::factionCampBoss);
    if (Fight* begun = Fields::ofGuild<msg::KeptBossFights>(practice, gid, begin)) return *begun;
    Fight& fight = *practice.state<msg::KeptBossFights>().add_all();
    fight.set_copy(Fields::newCopy(practice));
    fight.set_lev(RoleRecord::of(player).base().lev());
    fight.set_gid(gid);
    fight.set_begin(begin);
    // Whoever comes late still gets the full wait: with a start at 1000 and entry at 1200 it rises
    // at 1230.
    fight.set_rises(std::max(begin, practice.time()) + kReady);
    // It comes last, since fill finds the fight by its copy and reads its guild and level.
    fill(player, fight.copy());
    return fight;
}

// --- How it goes on

// The sooner it fell, the better the stage.
int stageOf(const Fight& fight, int64_t now) {
    // The first row that fits wins, so the rows must run from the longest time to the shortest.
    // With rows of 300 seconds for stage 3 and 120 for stage 2, a kill after 150 gives stage 2,
    // and one after 60 falls through to 1.
    for (const Value& row : GetConfig("guildMap")["bossStage"].items())
        if (now - fight.rises() >= row["sec"].toInt()) return row["stage"].toInt();
    return 1;
}

void dropLoot(Practice& practice, const Fight& fight) {
    std::vector<int> pieces;
    for (const Value& item : levelRow(fight.boss_lev())["showItems"].items())
        if (GetConfig("item")[item.toInt()]) pieces.push_back(item.toInt());
    if (pieces.empty()) return;
    Land& land = landOf(practice, fight);
    // Stage 1 gives six heaps and stage 3 four. Each holds one random piece and one food.
    const int heaps = 7 - stageOf(fight, fight.over());
    for (int i = 0; i < heaps; ++i)
        land.drop(
            land.openNear(kPlace, 1 + i), {pieces[static_cast<size_t>(practice.random(0, static_cast<int>(pieces.size()) - 1))], food()});
}

void reward(Player& player, const Fight& fight) {
    auto& last = player.state<msg::KeptBossHunter>();
    // The stored start makes this pay once for each opening, so finish, a reconnect and missed may
    // all call it. A lost fight still counts for the daily task, but brings nothing else.
    if (last.begin() == fight.begin()) return;
    last.set_begin(fight.begin());
    RoleRecord& role = RoleRecord::of(player);
    Daily::done(player, Daily::GuildBoss);
    if (!fight.is_won()) return;
    role.addExp(expOfLevel(role.base().lev()) / 20);
    role.addAsset(kContrib, kContribOfBoss);
    role.gain({itemOf(food(), kFood)});
    Guilds::earn(player, kFundOfBoss);
}

// Who had lost the connection is told when it is back.
void tellResult(Player& player, const Fight& fight) {
    reward(player, fight);
    msg::s11447 over;
    over.set_result(fight.is_won());
    player.send(over);
}

void finish(Practice& practice, Fight& fight, bool isWon) {
    // The end time goes in first: dropLoot works out the stage from it, and refusal and goOn read
    // it as the sign that the fight has ended.
    fight.set_over(practice.time());
    fight.set_is_won(isWon);
    if (isWon) dropLoot(practice, fight);
    for (Player* player : Fields::playersIn(practice, fight.copy())) tellResult(*player, fight);
    if (msg::KeptGuild* guild = Guilds::find(practice, fight.gid()); guild && isWon)
        Guilds::note(practice, *guild, fmt::format("帮派成员合力击败了{}级帮派首领", fight.boss_lev()));
}

// One step of the fight: wait, summon, watch the boss, finish, and at last send everyone home.
void goOn(Practice& practice, Fight& fight) {
    const int64_t now = practice.time();
    // Every player in the den calls this each second, but only the first call in a given second
    // does the work.
    if (fight.stepped() == now) return;
    fight.set_stepped(now);
    if (fight.over()) {
        if (now < fight.over() + Fields::kShowsResult) return;
        for (Player* player : Fields::playersIn(practice, fight.copy())) Fields::goHome(*player);
        return;
    }
    Land& land = landOf(practice, fight);
    if (!fight.boss() && now >= fight.rises()) {
        Land::Beast* boss = land.summon(levelRow(fight.boss_lev())["monBid"].toInt(), kPlace, fight.lev());
        // A boss of level 3 has 12 + 3 = 15 times the life of the summoned beast.
        boss->look.set_hp_max(boss->look.hp_max() * (kLifeOfBosses + fight.boss_lev()));
        boss->look.set_hp(fight.life() ? fight.life() : boss->look.hp_max());
        fight.set_boss(boss->look.id());
    }
    const Land::Beast* boss = land.beast(fight.boss());
    // Saved at each step, so that a boss summoned again goes on with the life it had left.
    if (boss) fight.set_life(boss->look.hp());
    // A boss that was summoned and can't be found any more has been slain. The id is tested too,
    // or the wait before it rises would count as a win. The kill is looked at before the closing
    // time, so one in the last second still wins.
    if (fight.boss() && !boss) finish(practice, fight, true);
    else if (!isRunning(practice, ActivityIconId::factionCampBoss)) finish(practice, fight, false);
}

void sweepUp(Practice& practice) {
    Fields::sweepUp(practice, *practice.state<msg::KeptBossFights>().mutable_all(),
        [&](const Fight&) { return !isRunning(practice, ActivityIconId::factionCampBoss); });
}

msg::s11448 stateOf(Player& player) {
    msg::s11448 state;
    state.set_is_open_boss(refusal(player).empty());
    return state;
}

void missed(Player& player, int copy) {
    if (const Fight* fight = find(player.practice(), copy)) reward(player, *fight);
}

[[maybe_unused]] const bool isField = Fields::add(
    {.maps = {Fields::kDen}, .isKnown = Fields::isOpen<msg::KeptBossFights>, .fill = fill, .missed = missed});

}  // namespace

PRACTICE(c11441) {
    msg::KeptGuild* guild = Guilds::of(player);
    player.send(guild ? bossOf(*guild) : msg::s11441());
}

PRACTICE(c11442) {
    msg::KeptGuild* guild = Guilds::of(player);
    msg::s11442 answer;
    if (!guild) return player.refuse("请先加入帮派", answer);
    // Run before the refusals and again after feeding, so that every answer carries the level and
    // food as they stand.
    const auto show = [&] { answer.set_boss_lev(bossOf(*guild).boss_lev()), answer.set_boss_exp(bossOf(*guild).boss_exp()); };
    show();
    RoleRecord& role = RoleRecord::of(player);
    // All the food the player holds is handed in at once.
    const int num = static_cast<int>(role.itemNum(food()));
    if (!num) return player.refuse("没有可以提交的首领精魄", answer);
    if (answer.boss_lev() == static_cast<int>(levels().size()) && answer.boss_exp() >= levelRow(answer.boss_lev())["material"].toInt64())
        return player.refuse("帮派首领已达最高等级", answer);
    role.takeItem(food(), num);
    feed(player.practice(), *guild, player.role().name(), num);
    Guilds::earn(player, num);
    show();
    player.grant(fmt::format("成功提交{}个首领精魄", num), answer);
}

PRACTICE(c11443) {
    const msg::KeptGuild* guild = Guilds::of(player);
    player.send(guild ? donorsOf(*guild) : msg::s11443());
}

PRACTICE(c11444) {
    if (fightOf(player)) return;
    if (const std::string why = refusal(player); !why.empty()) return player.refuse<msg::s11444>(why);
    // The land must be there before the player is sent to it, and join sees to that.
    const Fight& fight = join(player);
    player.grant<msg::s11444>();
    Fields::go(player, Fields::kDen, fight.copy(), landOf(player.practice(), fight).bornCell(), 0);
}

PRACTICE(c11445) {
    if (placeOf(player).map != Fields::kDen) return;  // it was tapped twice
    player.grant<msg::s11445>();
    Fields::goHome(player);
}

PRACTICE(c11448) { player.send(stateOf(player)); }

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        // Nothing else moves a fight on, so it stands still while nobody is in its den. The sweep
        // comes after, when this pointer is no longer needed, and the state last, so that it shows
        // a fight that has just ended.
        if (Fight* fight = fightOf(player)) goOn(player.practice(), *fight);
        sweepUp(player.practice());
        const msg::s11448 state = stateOf(player);
        if (Fields::isNews(player, ActivityIconId::factionCampBoss, state.is_open_boss())) player.send(state);
    });
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    Fight* fight = fightOf(player);
    if (!fight) return;
    msg::s11446 times;
    times.set_boss_ts(fight->rises());
    times.set_end_ts(endOf(player.practice(), ActivityIconId::factionCampBoss));
    player.send(times);
    if (fight->over()) tellResult(player, *fight);
}

NEW_ROLE {
    if (role.base().lev() >= GetConfig("activityHelp")["helper"][int{Daily::GuildBoss}]["lev"].toInt()) role.addItem(food(), 20);
}
