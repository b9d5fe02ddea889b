// The records of the own role. They are made once a session and refilled in place, so that everybody may keep a
// reference. Fields are named as in the server's messages and in the table gameData, by whose names attributes and
// currencies are also reached: `roleAssetsVo.gold` and `roleAssetsVo["gold"]` are the same.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/scene/SceneVo.h"

namespace msg {
class s10201;
class s10202;
class s10203;
class s10208;
}

// One list for the fields, for their reader and for the look-up by name.
// clang-format off
#define ROLE_ATTRS(ATTR) \
    ATTR(power) ATTR(hp) ATTR(mp) ATTR(hp_max) ATTR(mp_max) ATTR(atk_min) ATTR(atk_max) ATTR(def) ATTR(hitrate) ATTR(evasion) ATTR(liliang) \
    ATTR(minjie) ATTR(tipo) ATTR(zhili) ATTR(atk_speed) ATTR(mspd) ATTR(critrate) ATTR(cri_dmg) ATTR(cri_defense) ATTR(mag_ap) \
    ATTR(hurt) ATTR(be_hurt) ATTR(pvp_dmg) ATTR(pvp_def) ATTR(luckrate) ATTR(luck_dmg) ATTR(arcana_atk) ATTR(arcana_def) \
    ATTR(penetrate) ATTR(pene_resist) ATTR(hp_reg) ATTR(atk_reg) ATTR(injure_dmg) ATTR(immunity) ATTR(stun) ATTR(stun_resist) \
    ATTR(block) ATTR(bounce) ATTR(pet_dmg) ATTR(base_hp_max) ATTR(base_atk_min) ATTR(base_atk_max) ATTR(crit_resist)
#define ROLE_ASSETS(ASSET) \
    ASSET(exp) ASSET(gold) ASSET(gold_bind) ASSET(gold_acc) ASSET(coin) ASSET(coin_bind) ASSET(crime) ASSET(experience) ASSET(kfa_honor) \
    ASSET(kfbf_feat) ASSET(charm) ASSET(fate) ASSET(rune_pieces) ASSET(rune_exp) ASSET(guild_contrib) ASSET(skill_point) \
    ASSET(gstore_score) ASSET(assist) ASSET(eqm_draw_score) ASSET(peak_draw_score) ASSET(spirit_essence) ASSET(spirit_pieces) \
    ASSET(spirit_stones) ASSET(virtual_soul) ASSET(dan_lingli) ASSET(rune_compose_st) ASSET(void_origin)
// clang-format on
#define ROLE_FIELD(name) int64_t name = 0;

struct RoleBaseVo {
    void readData(const msg::s10201& d);  // all but msrv_id
    static int levelOf(const msg::s10201& d);  // one that may be counted up to
    int64_t rid = 0, exp_max = 0, exp_total_nextlev = 0;
    std::string srv_id, msrv_id, name = "xx";  // msrv_id: the group of merged servers
    std::string objId;  // "srv_id,rid", or the rid alone on a single server
    int sex = 0, career = 0, career_sub = 0, lev = 0, realm = 0, face_id = 0, vip_lv = 0;
    int bag_volume = 0, store_volume = 0;
    int status = 0;  // 0 normal, 1 fighting, 2 dead
    int mode = 0, mode_ex_type = 0, mode_ex_id = 0;  // GameConfig::RoleMode; GameConfig::ModeEx and the side taken there
    std::vector<KeyVal> slave_status;  // buff status flags
    int64_t gid = 0;  // 0: in no guild
    std::string gsrv_id, guild_name, obj_name;  // obj_name: the spouse
    int guild_position = 0;  // 1 leads
};

struct RoleInfoVo {
    void readData(const msg::s10203& d);
    int64_t operator[](std::string_view atom) const;  // 0 for a name that is no field
    ROLE_ATTRS(ROLE_FIELD)
    double use_atk_speed = 0;  // of the own figure; 1000 is normal, as in atk_speed
};

struct RoleAssetsVo {
    void readData(const msg::s10202& d);
    int64_t operator[](std::string_view atom) const;
    bool set(std::string_view atom, int64_t amount);  // false: no such field
    ROLE_ASSETS(ROLE_FIELD)
};

struct RoleOtherVo {
    void readData(const msg::s10208& d);
    Appearances animate;
    std::vector<Buff> buffs;
    int world_lev = 0;
    int hp_pool_rate = 0, mp_pool_rate = 0;  // per cent, below which the pools are used
    int pet_bid = 0, hidden = 0;
};
#undef ROLE_FIELD
