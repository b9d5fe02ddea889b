// The own role: who it is, and what is known of it.
#pragma once

#include <cstdint>
#include <string>

#include "core/role/RoleVo.h"
#include "core/system/Session.h"

class RoleController final : public Ctrl<RoleController> {
public:
    int64_t rid = 0;
    std::string srv_id;                        // "" until a role enters the game
    RoleBaseVo roleBaseVo;

    void setRoleInfo(int64_t id, const std::string& server) { rid = id, srv_id = server; }
    bool isRole(int64_t id, const std::string& server) const { return id == rid && server == srv_id; }
    void c10200();                             // asks for the role's data
};
