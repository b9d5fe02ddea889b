// An attribute of the own role as windows write it.
#pragma once

#include <string>

#include "core/config/GameDataConfig.h"
#include "ctrl/role/RoleController.h"

struct RoleAttr {
    std::string name, value, desc;

    // `code`: as in the table gameData, or -1 for the range of the attack.
    static RoleAttr of(int code) {
        const RoleController& role = RoleController::getInstance();
        const RoleInfoVo& info = role.roleInfoVo;
        if (code == -1)
            return {GameDataConfig::getAttackNameByCareer(role.roleBaseVo.career), fmt::format("{}-{}", info.atk_min, info.atk_max),
                GameDataConfig::getGameInfo("role_attr", 3)["desc"].text()};
        const Value& row = GameDataConfig::getGameInfo("role_attr", code);
        if (!row) return {std::to_string(code), "", ""};
        return {
            row["elemDesc"].text(), GameDataConfig::formatAttrNum(row, static_cast<double>(info[row["atom"].text()])), row["desc"].text()};
    }
};
