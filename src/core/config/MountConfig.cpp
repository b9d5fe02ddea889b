#include "core/config/MountConfig.h"

#include "core/system/GetConfig.h"

std::string MountConfig::getMountNameByStage(int64_t stage) {
    for (const auto& [id, row] : GetConfig("mount")["mountData"].entries())
        if (stage > 0 && row["stage"].toInt64() == stage) return row["name"].text();
    return "";
}
