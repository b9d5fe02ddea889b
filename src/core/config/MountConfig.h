// The mounts.
#pragma once

#include <string>

class MountConfig {
public:
    static std::string getMountNameByStage(int64_t stage);            // of the mount that comes with a stage
};
