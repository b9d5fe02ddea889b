// The records of the own role. They are made once a session and refilled in place, so that everybody may keep a
// reference. Attributes and currencies are also reached by the codes and field names of the table gameData.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/scene/SceneVo.h"

// Numbers under the field names of one section of the table gameData ("role_attr", "role_assets").
class NamedNumbers {
public:
    explicit NamedNumbers(const char* section) : section_(section) {}
    int64_t operator[](std::string_view atom) const;         // 0 when absent
    int64_t get(int code) const;
    void set(std::string_view atom, int64_t value);
    bool set(int code, int64_t value);                       // false: the table has no such code
    void clear() { values_.clear(); }
    const std::map<std::string, int64_t, std::less<>>& all() const { return values_; }

private:
    const char* section_;
    std::map<std::string, int64_t, std::less<>> values_;
};

struct RoleBaseVo {
    int64_t rid = 0, exp_max = 0, exp_total_nextlev = 0, gid = 0;
    std::string srv_id, name = "xx", msrv_id, gsrv_id, guild_name, obj_name, objId;
    int sex = 0, career = 0, career_sub = 0, face_id = 0, realm = 0, bag_volume = 0, store_volume = 0, lev = 0;
    int status = 0, mode = 0, mode_ex_id = 0, mode_ex_type = 0, vip_lv = 0, guild_position = 0;
    std::vector<KeyVal> slave_status;
};

struct RoleInfoVo {
    int64_t power = 0, hp = 0, mp = 0;
    double use_atk_speed = 1000;
    NamedNumbers attrs{"role_attr"};                         // hp_max, atk_min, def, mspd, ...
    int64_t operator[](std::string_view atom) const { return atom == "power" ? power : atom == "hp" ? hp : atom == "mp" ? mp : attrs[atom]; }
};

struct RoleAssetsVo {
    int64_t crime = 0;
    NamedNumbers assets{"role_assets"};                      // exp, gold, gold_bind, coin_bind, ...
    int64_t operator[](std::string_view atom) const { return atom == "crime" ? crime : assets[atom]; }
};

struct RoleOtherVo {
    Appearances animate;
    std::vector<int> buffs;
    int world_lev = 0, hp_pool_rate = 0, mp_pool_rate = 0, pet_bid = 0, hidden = 0;
};
