// The attributes that have just risen, one below the other, for a moment.
#pragma once

#include <vector>

#include "ctrl/role/RoleController.h"
#include "engine/node/Node.h"

class MainRoleAttrVarTip final : public Node {
public:
    void addAttrVarByMap(const std::vector<RoleAttrRise>& rises);
};
