// For testers: what a run has loaded, by path, for the tool that packs small builds; and what can be stopped to see its part in a fault.
#pragma once

#include <set>
#include <string>

namespace TestAndroid {

inline std::set<std::string> TEST_MAP_CACHE_PATH, TEST_ANIMATION_CACHE_PATH, TEST_AUDIO_CACHE_PATH;
inline void setMapCache(const std::string& path) { TEST_MAP_CACHE_PATH.insert(path); }

inline bool keepsPictures = false;  // unused ones, too
inline bool stopsScene = false;  // its figures stand still
void dumpTimer();  // into the log: how many run, by their intervals

}  // namespace TestAndroid
