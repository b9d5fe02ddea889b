// What a run has loaded, by path, for the tool that packs small builds.
#pragma once

#include <set>
#include <string>

namespace TestAndroid {

inline std::set<std::string> TEST_MAP_CACHE_PATH, TEST_ANIMATION_CACHE_PATH, TEST_AUDIO_CACHE_PATH;
inline void setMapCache(const std::string& path) { TEST_MAP_CACHE_PATH.insert(path); }

}  // namespace TestAndroid
