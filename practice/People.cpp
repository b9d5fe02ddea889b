// Who the people are whom the practice server plays itself.
#include <algorithm>
#include <functional>
#include <random>

#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/config/SoulConfig.h"
#include "core/system/GetConfig.h"
#include "couple.pb.h"
#include "practice/RoleRecord.h"
#include "practice/guild/Guilds.h"
#include "practice/social/Marriages.h"
#include "practice/world/Land.h"

namespace Look = GameConfig::Look;

namespace {

constexpr const char* kStyles[] = {"逍遥", "青莲", "醉月", "踏雪", "凌波", "御风", "听雨", "紫霄", "玄冰", "赤焰", "白衣", "无尘", "沧海",
    "碧落", "忘川", "扶摇", "流云", "惊鸿"};
constexpr const char* kMen[] = {"剑客", "散人", "道人", "书生", "行者", "真人", "居士", "狂刀", "公子", "游侠", "小将", "樵夫"};
constexpr const char* kWomen[] = {"仙子", "琴师", "灵狐", "药女", "舞姬", "女侠", "圣女", "丫头", "织娘", "司音"};
constexpr const char* kGuilds[] = {"花果山", "水帘洞", "蟠桃会", "凌霄阁", "广寒宫"};
constexpr int kWeapon = 121, kCloth = 132, kOffHand = 142;  // types of fashions
// The id is kFirstRid + number * kLevels + level: number 12 at level 150 is 900'012'150. Levels
// must stay below 1000, or they would spill into the number.
constexpr int64_t kFirstRid = 900'000'000, kLevels = 1000;  // an id tells number and level

using Dice = std::function<int(int least, int most)>;
// Lets the pickers below work with the server's random numbers as well as with a person's own,
// which somebody makes from the number.
Dice diceOf(Practice& practice) {
    return [&practice](int least, int most) { return practice.random(least, most); };
}

// The id of a row of a table's section; 0 where it has none.
int anyRow(const Dice& dice, const Value& section, auto accepts) {
    std::vector<int> ids;
    for (const auto& [id, row] : section.entries())
        if (accepts(row)) ids.push_back(row["bid"].toInt());
    // The order of the rows must not matter here: the same number has to give the same person at
    // each call.
    std::ranges::sort(ids);
    return ids.empty() ? 0 : ids[static_cast<size_t>(dice(0, static_cast<int>(ids.size()) - 1))];
}

int fashion(const Dice& dice, int type, int career) {
    // The 0 means nothing worn; it also keeps the list from being empty when no fashion suits the
    // career.
    std::vector<int> looks{0};
    for (int id : RoleFashionConfig::getFashionByType(type))
        if (const FashionRow* row = RoleFashionConfig::getFashion(id); row && row->career == career) looks.push_back(row->resId);
    return looks[static_cast<size_t>(dice(0, static_cast<int>(looks.size()) - 1))];
}

}  // namespace

int clothOf(Practice& practice, int career) { return fashion(diceOf(practice), kCloth, career); }

int mountOf(Practice& practice) {
    return anyRow(diceOf(practice), GetConfig("mount")["mountData"], [](const Value& row) { return row["rideType"].toInt() == 2; });
}

// Number and level decide everything, so nobody has to be stored and personOf can make the same
// person again from the id. The order of the throws is part of that: one more in the middle
// changes all that is thrown after it, for every person.
msg::SceneRole somebody(int number, int lev) {
    std::mt19937_64 source(static_cast<uint64_t>(number));
    // A plain remainder, because the numbers of mt19937_64 are fixed by the standard, while those
    // of its distributions may differ between libraries. Both bounds are included, and most must
    // not be below least.
    const Dice dice = [&source](
                          int least, int most) { return least + static_cast<int>(source() % static_cast<uint64_t>(most - least + 1)); };
    const auto chance = [&](int percent) { return dice(1, 100) <= percent; };
    const auto all = [](const Value&) { return true; };
    // The usual level is thrown even when one is given, so that the throws after it stay the same.
    // Thus a person made with level 0 and remade from the id with its real level is equal.
    const int career = dice(1, 2), usual = dice(70, 320);
    lev = std::clamp(lev ? lev : usual, 1, GameConfig::RoleMaxLev);
    // Neighbouring numbers have different names.
    const size_t first = static_cast<size_t>(number) * 7 % std::size(kStyles),
                 round = static_cast<size_t>(number) / std::size(kStyles) + first;
    const msg::s10203 nature = natureOf(lev);
    msg::SceneRole role;
    role.set_rid(kFirstRid + number * kLevels + lev);
    role.set_srv_id("1");
    role.set_msrv_id("1");
    role.set_name(std::string(kStyles[first]) + (career == 1 ? kMen[round % std::size(kMen)] : kWomen[round % std::size(kWomen)]));
    role.set_sex(career == 1);
    role.set_career(career);
    role.set_lev(lev);
    role.set_realm(dice(1, 3));
    role.set_hp_max(nature.hp_max());
    role.set_hp(role.hp_max());
    role.set_mspd(static_cast<int>(nature.mspd()));
    // Between 100 and 160 per cent of what the level gives.
    role.set_power(nature.power() * dice(100, 160) / 100);
    if (chance(40)) role.set_vip_lv(dice(1, 9));
    if (chance(60)) {
        const int guild = dice(1, static_cast<int>(std::size(kGuilds)));
        role.set_guild_id(guild);
        role.set_guild_srv_id("1");
        role.set_guild_name(kGuilds[guild - 1]);
    }
    if (chance(30)) role.set_pet_bid(anyRow(dice, GetConfig("petData")["baseData"], all));

    const auto wears = [&role](int key, int64_t value) {
        // A 0 from the pickers adds no entry.
        if (!value) return;
        auto* look = role.add_animate();
        look->set_key(key);
        look->set_val(value);
    };
    wears(Look::Weapon, fashion(dice, kWeapon, career));
    wears(Look::Cloth, fashion(dice, kCloth, career));
    wears(Look::OffHand, fashion(dice, kOffHand, career));
    if (chance(50)) wears(Look::Wing, anyRow(dice, GetConfig("wing")["wingData"], all));
    if (chance(35))
        wears(Look::Title, anyRow(dice, GetConfig("title")["titleData"], [](const Value& row) { return row["isShow"].toBool(); }));
    if (chance(40)) wears(Look::RankTitle, dice(1, 6));
    // The level is tested first, so lower levels make no throw here. These lines stand last, so a
    // level changes no earlier throw.
    if (lev > 180 && chance(60)) wears(Look::Talisman, SoulConfig::getSpiritDataByBid(dice(1, 4))["resId"].toInt());
    if (lev > 200 && chance(60)) wears(Look::DanSoul, anyRow(dice, GetConfig("dan")["danShow"], all));
    return role;
}

// Works from the kept record alone, so it also serves roles that are not playing. It sets no
// position; the overload for players adds that.
static msg::SceneRole seenAs(const msg::s10208& all) {
    const msg::s10201& base = all.base();
    msg::SceneRole role;
    role.set_rid(base.rid());
    role.set_srv_id(base.srv_id());
    role.set_msrv_id(all.msrv_id());
    role.set_name(base.name());
    role.set_sex(base.sex());
    role.set_career(base.career());
    role.set_career_sub(base.career_sub());
    role.set_lev(base.lev());
    role.set_realm(base.realm());
    role.set_face_id(base.face_id());
    role.set_vip_lv(base.vip_lv());
    role.set_status(base.status());
    role.set_mode(base.mode());
    role.set_mode_ex_type(base.mode_ex_type());
    role.set_mode_ex_id(base.mode_ex_id());
    role.set_hp(all.info().hp());
    role.set_hp_max(all.info().hp_max());
    role.set_mspd(static_cast<int>(all.info().mspd()));
    role.set_power(all.info().power());
    role.set_pet_bid(all.pet_bid());
    role.set_guild_id(base.gid());
    role.set_guild_srv_id(base.gsrv_id());
    role.set_guild_name(base.guild_name());
    role.set_guild_position(base.guild_position());
    role.set_obj_name(base.obj_name());
    role.set_crime(static_cast<int>(all.assets().crime()));
    *role.mutable_animate() = all.animate();
    for (const msg::RoleBuff& buff : all.buffs())
        if (const BuffRow* row = BuffConfig::getBuffByBid(buff.bid()); row && !row->casterbuff.empty()) role.add_buff_bids(buff.bid());
    return role;
}

msg::SceneRole seenAs(Practice::Player& player) {
    msg::SceneRole role = seenAs(RoleRecord::of(player).all);
    // A baby that is shown takes the place of the pet, as both use the one field.
    if (const int baby = player.state<msg::s13074>().show_bid()) role.set_pet_bid(baby);
    const Place& place = placeOf(player);
    role.set_x(place.cell.x);
    role.set_y(place.cell.y);
    role.set_dir(place.dir);
    return role;
}

// The lower bound itself is excluded: levels start at 1, so number 0 begins one above it.
bool isSomebody(int64_t rid) { return rid > kFirstRid && rid <= kFirstRid + INT32_MAX; }

bool areInOneGuild(const msg::SceneRole& one, const msg::SceneRole& other) {
    // Guild 0 is none, so two people without a guild are not in one. The server counts too, since
    // an id alone does not name a guild across servers.
    return one.guild_id() && one.guild_id() == other.guild_id() && one.guild_srv_id() == other.guild_srv_id();
}

std::optional<msg::SceneRole> personOf(Practice& practice, int64_t rid) {
    if (Practice::Player* player = practice.player(rid)) return seenAs(*player);
    if (!isSomebody(rid)) return {};
    // Takes the id apart again: 900'012'150 gives number 12 and level 150. What guilds and
    // marriages add cannot follow from the number, so it is put on afterwards.
    msg::SceneRole who = somebody(static_cast<int>((rid - kFirstRid) / kLevels), static_cast<int>((rid - kFirstRid) % kLevels));
    Guilds::dress(practice, who);
    Marriages::dress(practice, who);
    return who;
}

std::optional<msg::SceneRole> personNamed(Practice& practice, const std::string& name) {
    constexpr int kTalkers = 400, kAll = 1000;
    for (Practice::Player* player : practice.players())
        if (player->role().name() == name) return seenAs(*player);
    // A name cannot be turned back into a number, so up to 1000 people, 400 to 1399, are made and
    // compared, and the first match wins. Players come before them.
    for (int number = kTalkers; number < kTalkers + kAll; ++number)
        if (const msg::SceneRole who = somebody(number); who.name() == name) return who;
    return {};
}

std::optional<msg::SceneRole> knownPerson(Practice& practice, int64_t rid) {
    // Whoever plays now or is one of the server's people is taken first; the kept record is the
    // fallback, and one without a base counts as unknown.
    if (const auto there = personOf(practice, rid)) return there;
    const auto* all = practice.stateOf<msg::s10208>(rid);
    return all && all->has_base() ? std::optional(seenAs(*all)) : std::nullopt;
}
