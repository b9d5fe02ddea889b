// A split build ships the first maps only. This fetches the rest, beside the game or before it goes on. The file
// split.json, which only such a build has, lists the packs:
//
//     {"packs": [{"name": "east_sea.zip", "size": 73400320, "md5": "..."}]}
#pragma once

#include <cstdint>
#include <functional>

// What comes with EVENT_UPDATOR_PROGRESS, in bytes.
struct UpdatorProgress {
    int64_t curProgress, totalProgress;
};

class Updator {
public:
    static bool isSplitVersion();
    static bool isConfigChecked();  // the size was asked for in this run
    static bool isDownloaded();  // all that the list names, or nothing to fetch at all
    static bool isDownloading();

    static void checkDownloadConfig(const std::function<void(int64_t bytes)>& handler);  // still to download
    // Ends in EVENT_UPDATOR_COMPLETE, at once when nothing is left to fetch; or in EVENT_UPDATOR_STOP.
    static void start();
    static void stop();
    static void reset();  // nothing counts as fetched any more
    static void usePacks();  // puts what was fetched behind the other search paths
};
