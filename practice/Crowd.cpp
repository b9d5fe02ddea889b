// Who the people are whom the practice server plays itself.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/RoleFashionConfig.h"
#include "core/system/GetConfig.h"
#include "practice/Land.h"

namespace Look = GameConfig::Look;

namespace {

// The first half of a name, before a word from kMen or kWomen: 18 times 12 names for men and 18
// times 10 for women.
constexpr const char* kStyles[] = {"逍遥", "青莲", "醉月", "踏雪", "凌波", "御风", "听雨", "紫霄", "玄冰", "赤焰", "白衣", "无尘", "沧海", "碧落", "忘川", "扶摇", "流云", "惊鸿"};
constexpr const char* kMen[] = {"剑客", "散人", "道人", "书生", "行者", "真人", "居士", "狂刀", "公子", "游侠", "小将", "樵夫"};
constexpr const char* kWomen[] = {"仙子", "琴师", "灵狐", "药女", "舞姬", "女侠", "圣女", "丫头", "织娘", "司音"};
constexpr const char* kGuilds[] = {"花果山", "水帘洞", "蟠桃会", "凌霄阁", "广寒宫"};
constexpr int kWeapon = 121, kCloth = 132, kOffHand = 142;   // types of fashions
constexpr int kSpeed = 280;

// The length comes from the array's type, so a list can grow without a change here. Both bounds of
// random count, hence the minus one.
template <class T, size_t n>
T pick(Practice& practice, const T (&list)[n]) { return list[practice.random(0, static_cast<int>(n) - 1)]; }

// The id of a row of a table's section; 0 where it has none.
int anyRow(Practice& practice, const Value& section, auto accepts) {
    std::vector<int> ids;
    for (const auto& [id, row] : section.entries())
        if (accepts(row)) ids.push_back(row["bid"].toInt());
    // Sorted so that the choice depends on the ids and the random number, not on the order in
    // which the section hands out its rows.
    std::ranges::sort(ids);
    return ids.empty() ? 0 : ids[static_cast<size_t>(practice.random(0, static_cast<int>(ids.size()) - 1))];
}

int fashion(Practice& practice, int type, int career) {
    // The 0 stands for wearing nothing and keeps the list from being empty. It is as likely as any
    // one look: with three looks for the career it comes once in four times.
    std::vector<int> looks{0};
    for (int id : RoleFashionConfig::getFashionByType(type))
        if (const FashionRow* row = RoleFashionConfig::getFashion(id); row && row->career == career) looks.push_back(row->resId);
    return looks[static_cast<size_t>(practice.random(0, static_cast<int>(looks.size()) - 1))];
}

}  // namespace

int clothOf(Practice& practice, int career) { return fashion(practice, kCloth, career); }

int mountOf(Practice& practice) {
    // Rows with another rideType are passed over; without a fitting row the answer is 0.
    return anyRow(practice, GetConfig("mount")["mountData"], [](const Value& row) { return row["rideType"].toInt() == 2; });
}

// Draws everything anew from the server's random numbers; the rid is merely written down. Two
// calls with one rid give two different people, so the caller has to keep the result.
msg::SceneRole somebody(Practice& practice, int64_t rid) {
    const auto chance = [&](int percent) { return practice.random(1, 100) <= percent; };
    const auto all = [](const Value&) { return true; };
    const int career = practice.random(1, 2), lev = practice.random(70, 320);
    msg::SceneRole role;
    role.set_rid(rid);
    role.set_srv_id("1");
    role.set_msrv_id("1");
    role.set_name(std::string(pick(practice, kStyles)) + (career == 1 ? pick(practice, kMen) : pick(practice, kWomen)));
    role.set_sex(career == 1);
    role.set_career(career);
    role.set_lev(lev);
    role.set_realm(practice.random(1, 3));
    // Life and power follow from the level alone: level 100 has 8500 life and 100000 power.
    role.set_hp_max(500 + 80 * lev);
    role.set_hp(role.hp_max());
    role.set_mspd(kSpeed);
    role.set_power(1000LL * lev);
    if (chance(40)) role.set_vip_lv(practice.random(1, 9));
    if (chance(60)) {
        const int guild = practice.random(1, static_cast<int>(std::size(kGuilds)));
        role.set_guild_id(guild);
        role.set_guild_srv_id("1");
        // Guild ids count from 1, the list from 0.
        role.set_guild_name(kGuilds[guild - 1]);
    }
    if (chance(30)) role.set_pet_bid(anyRow(practice, GetConfig("petData")["baseData"], all));

    const auto wears = [&role](int key, int64_t value) {
        // The pickers answer 0 for nothing found or nothing worn, and then no entry is added to
        // the looks.
        if (!value) return;
        auto* look = role.add_animate();
        look->set_key(key);
        look->set_val(value);
    };
    wears(Look::Weapon, fashion(practice, kWeapon, career));
    wears(Look::Cloth, clothOf(practice, career));
    wears(Look::OffHand, fashion(practice, kOffHand, career));
    if (chance(50)) wears(Look::Wing, anyRow(practice, GetConfig("wing")["wingData"], all));
    if (chance(35)) wears(Look::Title, anyRow(practice, GetConfig("title")["titleData"], all));
    if (chance(40)) wears(Look::RankTitle, practice.random(1, 6));
    return role;
}
