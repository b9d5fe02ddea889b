// The records of what stands in the scene. The scene protocol fills them from messages; figures keep them by
// pointer, so that a change made anywhere is seen by all.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/scene/map/MapPoint.h"

// What a figure wears and shows.
struct Appearance {
    int key = 0;  // GameConfig::Look
    int64_t val = 0;
    bool operator==(const Appearance&) const = default;
};
using Appearances = std::vector<Appearance>;
void mergeAppearances(Appearances& into, const Appearances& changes);  // by key; new keys are appended
int64_t appearanceOf(const Appearances& list, int key);  // 0 when absent

struct KeyVal {
    int key = 0;
    int64_t val = 0;
};

struct Buff {
    int bid = 0, multiple = 0;
    int64_t end_time = 0;  // server time in seconds; 0: as long as its kind lasts
};

// "", "0" and absent all name the home server.
bool sameServer(const std::string& a, const std::string& b);

struct SceneVo : std::enable_shared_from_this<SceneVo> {
    virtual ~SceneVo() = default;
    int64_t id = 0;
    std::string srv_id;
    int bid = 0;
    int x = 0, y = 0;
    int dir = 2;
    Cell cell() const { return {x, y}; }
};

struct PlayerVo : SceneVo {  // id is the role id
    std::string name, guild_name, obj_name, msrv_id;  // obj_name: the spouse
    int sex = 0, career = 1, career_sub = 0, lev = 0, realm = 0, face_id = 0, vip_lv = 0;
    int status = 0;  // 0 normal, 1 fighting, 2 dead
    int mode = 0, mode_ex_type = 0, mode_ex_id = 0;
    int64_t hp = 0, hp_max = 0, power = 0;
    int mspd = 0;
    double use_atk_speed = 1000;
    int hidden = 0, pet_bid = 0, crime = 0, guild_position = 0;
    int64_t guild_id = 0, team_id = 0;
    std::string guild_srv_id;
    Appearances animate;
    std::vector<int> buff_bids;
    std::vector<KeyVal> slave_status;  // buff status flags
};

struct MonsterVo : SceneVo {
    std::string name;
    int lev = 0, mspd = 0, invincible = 0, realm = 0, mode_ex_type = 0, mode_ex_id = 0;
    int64_t hp = 0, hp_max = 0, master_rid = 0, gid = 0;
    int64_t beAtkHp = 0;  // that one hit takes from a monster which only this client knows
    std::string master_srv_id, gsrv_id;
    Appearances animate;
    std::vector<int> buff_bids;
    std::vector<KeyVal> slave_status;
};

struct NpcVo : SceneVo {};

struct ElemVo : SceneVo {
    int type = 0;  // GameConfig::ElemType
    int res_id = 0;
    std::string name;
    std::vector<KeyVal> misc;
};

struct PetVo : SceneVo {
    std::string masterName;
};

struct DropVo : SceneVo {  // id is the drop group
    int map_bid = 0, bind = 0;
    int64_t num = 0, itemId = 0, remain_time = 0;  // bid is the item
    Vec2 startPos, endPos;  // map pixels
    Cell gridPos;
    bool autoPickUp = false;
};

struct DecorateVo : SceneVo {
    std::string type;  // "Effect" or "Particle"
    int resId = 0;
};
