// How far roles have come, by the names that tables give it.
#include "practice/role/Feats.h"

#include <algorithm>

#include "achieve.pb.h"
#include "core/config/AchieveConfig.h"
#include "core/config/EquipConfig.h"
#include "openserver.pb.h"
#include "pet.pb.h"
#include "practice/RoleRecord.h"
#include "practice/guild/Guilds.h"
#include "practice/role/Achieves.h"
#include "practice/role/Chapters.h"
#include "ride.pb.h"
#include "task.pb.h"
#include "wing.pb.h"

using Player = Practice::Player;

namespace {

// Adds up what levelOf gives for each piece in the equipment store; with nothing worn the sum is
// 0.
int64_t worn(Player& player, const auto& levelOf) {
    int64_t sum = 0;
    for (const msg::BagItem& piece : RoleRecord::of(player).store(GameConfig::BagCode::Equip)->items()) sum += levelOf(piece);
    return sum;
}
// Gem levels are added, not gems counted: one of level 3 and one of level 5 make 8.
int64_t gemsIn(const msg::BagItem& piece) {
    int64_t sum = 0;
    for (const msg::ItemJewel& gem : piece.jewels()) sum += EquipConfig::getGemDataById(gem.bid())["lev"].toInt();
    return sum;
}
// Without a guild each of these feats is 0, so the callbacks can rely on having one.
int64_t ofGuild(Player& player, const auto& what) {
    const msg::KeptGuild* guild = Guilds::of(player);
    return guild ? what(*guild) : 0;
}

// Feats that are read from state at the moment of asking. The mount packs two values into one
// number: stage 3 with level 5 gives 305, so a goal of 300 asks for stage 3. This orders them
// rightly while levels stay below 100.
const struct {
    std::string_view name;
    // A plain function pointer, so the entries cannot capture anything and get all they need from
    // the player. Days and beasts are read as achieve.cpp last stored them, while the achievements
    // are worked out anew.
    int64_t (*count)(Player& player);
} kRecords[] = {
    {"lev", [](Player& p) -> int64_t { return RoleRecord::of(p).base().lev(); }},
    {"power", [](Player& p) -> int64_t { return RoleRecord::of(p).all.info().power(); }},
    {"tasks", [](Player& p) -> int64_t { return p.state<msg::KeptTasks>().done_size(); }},
    {"titles", [](Player& p) -> int64_t { return RoleRecord::of(p).titles.titles_size(); }},
    {"fashions", [](Player& p) -> int64_t { return RoleRecord::of(p).fashion.list_size(); }},
    {"days", [](Player& p) -> int64_t { return (*p.state<msg::KeptAchieves>().mutable_done())[AchieveConfig::Days]; }},
    {"beasts", [](Player& p) -> int64_t { return (*p.state<msg::KeptAchieves>().mutable_done())[AchieveConfig::Beasts]; }},
    {"mount", [](Player& p) -> int64_t { return p.state<msg::s12601>().stage() * 100 + p.state<msg::s12601>().lev(); }},
    {"pets", [](Player& p) -> int64_t { return p.state<msg::s10701>().pets_size(); }},
    {"petStage",
        [](Player& p) -> int64_t {
            // The best single pet counts, not the sum: stages 2 and 4 give 4, and no pets give 0.
            int64_t most = 0;
            for (const msg::PetImage& pet : p.state<msg::s10701>().pets()) most = std::max<int64_t>(most, pet.stage());
            return most;
        }},
    {"strengthen", [](Player& p) { return worn(p, [](const msg::BagItem& piece) { return piece.strengthen_level(); }); }},
    {"gems", [](Player& p) { return worn(p, gemsIn); }},
    {"achieves", [](Player& p) -> int64_t { return reachedAchieves(p); }},
    {"scriptures", [](Player& p) -> int64_t { return finishedChapters(p); }},
    {"wing", [](Player& p) -> int64_t { return p.state<msg::s13901>().lev(); }},
    {"weapons", [](Player& p) -> int64_t { return std::ranges::count_if(RoleRecord::of(p).weapons.list(), &msg::GodWeapon::lev); }},
    {"guild", [](Player& p) { return ofGuild(p, [](const auto&) { return 1; }); }},
    {"guildLev", [](Player& p) { return ofGuild(p, [](const auto& guild) { return guild.info().lev(); }); }},
    {"members", [](Player& p) { return ofGuild(p, [](const auto& guild) { return guild.members_size(); }); }},
    {"leader",
        [](Player& p) {
            return ofGuild(p, [&p](const auto& guild) {
                // Gives 1 or 0, so a goal asks for 1. Both must hold for the same member: position
                // 1 and the role's own rid.
                return std::ranges::any_of(
                    guild.members(), [&p](const msg::GuildMember& one) { return one.position() == 1 && one.rid() == p.role().rid(); });
            });
        }},
};

}  // namespace

// A name not counted before starts at 0. Names that stand in kRecords are of no use here, because
// featOf finds the record first and never reads the count.
void countFeat(Player& player, const std::string& what, int64_t amount) {
    (*player.state<msg::KeptFeats>().mutable_done())[what] += amount;
}

int64_t featOf(Player& player, const std::string& what) {
    const auto record = std::ranges::find_if(kRecords, [&what](const auto& one) { return one.name == what; });
    // Records go before counts, so a name in both places is answered by the record.
    if (record != std::end(kRecords)) return record->count(player);
    auto& done = *player.state<msg::KeptFeats>().mutable_done();
    // A total that is put together when asked: 2, 1 and 4 of the three kinds give 7. Features
    // count the kinds, and an amount counted under this name itself would not show.
    if (what == "hunts") return done["hunt1"] + done["hunt2"] + done["hunt3"];
    // An unknown name gives 0 and not an error, so a goal with a misspelt name simply stays
    // unreached while it asks for more than 0.
    return done[what];
}
