/*
 * Copies the server's role messages into the records and finds their numeric fields by name.
 * ROLE_ATTRS and ROLE_ASSETS are expanded here into the look-up tables and into the assignments of
 * readData, so a field added to a list reaches both.
 */
#include "core/role/RoleVo.h"

#include "role.pb.h"

namespace {

template <class Vo> using Fields = std::unordered_map<std::string_view, int64_t Vo::*>;

// FIELD(gold) becomes the pair of "gold" and &RoleAssetsVo::gold; the alias Vo in each function
// picks the record.
#define FIELD(name) {#name, &Vo::name},
const Fields<RoleInfoVo>& fieldsOf(const RoleInfoVo&) {
    using Vo = RoleInfoVo;
    static const Fields<Vo> fields{ROLE_ATTRS(FIELD)};
    return fields;
}
const Fields<RoleAssetsVo>& fieldsOf(const RoleAssetsVo&) {
    using Vo = RoleAssetsVo;
    static const Fields<Vo> fields{ROLE_ASSETS(FIELD)};
    return fields;
}
#undef FIELD

template <class Vo> int64_t valueOf(const Vo& vo, std::string_view atom) {
    const auto found = fieldsOf(vo).find(atom);
    return found == fieldsOf(vo).end() ? 0 : vo.*found->second;
}

template <class Record, class Shows> std::vector<Record> listOf(const Shows& shows) {
    std::vector<Record> list;
    for (const auto& show : shows) list.push_back({show.key(), show.val()});
    return list;
}

}  // namespace

// Message and record share the names: READ(gold) becomes gold = d.gold();
#define READ(name) name = d.name();

int RoleBaseVo::levelOf(const msg::s10201& d) {
    constexpr int kMost = 9999;  // far above what the tables know
    // A level of 12000 becomes 9999, and -1 becomes 0.
    return std::clamp(d.lev(), 0, kMost);
}

void RoleBaseVo::readData(const msg::s10201& d) {
    // clang-format off
    READ(rid) READ(exp_max) READ(exp_total_nextlev) READ(srv_id) READ(name) READ(sex) READ(career) READ(career_sub) READ(realm)
    READ(face_id) READ(vip_lv) READ(bag_volume) READ(store_volume) READ(status) READ(mode) READ(mode_ex_type) READ(mode_ex_id)
    READ(gid) READ(gsrv_id) READ(guild_name) READ(obj_name) READ(guild_position);
    // clang-format on
    lev = levelOf(d);
    slave_status = listOf<KeyVal>(d.slave_status());
    // Needs srv_id and rid read before: "s1" and 42 give "s1,42".
    objId = (srv_id.empty() ? "" : srv_id + ",") + std::to_string(rid);
}

void RoleInfoVo::readData(const msg::s10203& d) {
    ROLE_ATTRS(READ)
    const double speed = static_cast<double>(atk_speed);
    // The curve flattens towards 2000: 1000 gives 2000 * 1000 / 2000 = 1000, and 3000 gives 1500.
    // The test keeps the divisor from becoming 0 at -1000.
    use_atk_speed = speed > 0 ? 2000 * speed / (speed + 1000) : 0;
}

void RoleAssetsVo::readData(const msg::s10202& d) { ROLE_ASSETS(READ) }

void RoleOtherVo::readData(const msg::s10208& d) {
    READ(world_lev) READ(hp_pool_rate) READ(mp_pool_rate) READ(pet_bid) READ(hidden) animate = listOf<Appearance>(d.animate());
    // The record is refilled in place, so the buffs of the last message have to go first.
    buffs.clear();
    for (const msg::RoleBuff& buff : d.buffs()) buffs.push_back({buff.bid(), buff.multiple(), buff.end_time()});
}

#undef READ

int64_t RoleInfoVo::operator[](std::string_view atom) const { return valueOf(*this, atom); }
int64_t RoleAssetsVo::operator[](std::string_view atom) const { return valueOf(*this, atom); }

bool RoleAssetsVo::set(std::string_view atom, int64_t amount) {
    const auto found = fieldsOf(*this).find(atom);
    if (found == fieldsOf(*this).end()) return false;
    this->*found->second = amount;
    return true;
}
