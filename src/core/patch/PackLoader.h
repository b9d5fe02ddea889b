// Fetches archives of resources one after another: downloads each, checks its digest and unpacks it. A download may
// fail twice in all, a check too; the third failure of a kind ends the work.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Owner.h"

class PackLoader {
public:
    struct Pack {
        int version = 0;
        std::string name;  // of the archive
        std::string url;
        int64_t size = 0;
        std::string md5;
    };
    struct Events {
        std::function<void(const Pack&)> starts = [](const Pack&) {};
        std::function<void(int64_t sofar, int64_t total)> loads = [](int64_t, int64_t) {};  // bytes of all packs
        std::function<void()> checks = [] {};
        std::function<void(int total, int done)> unpacks = [](int, int) {};  // entries
        std::function<void(const Pack&)> unpacked = [](const Pack&) {};
        std::function<void(const Pack&, bool download)> failed;  // for good: the download, or else the check
        std::function<void()> done;
    };

    void start(std::vector<Pack> packs, std::string folder, Events events);
    void stop();  // without a call
    bool isRunning() const { return work_ != nullptr; }

private:
    void load();
    void check();
    void fail(bool download);
    std::string archive() const;

    std::vector<Pack> packs_;  // still to come, the current one first
    std::string folder_;
    Events events_;
    int64_t passed_ = 0, total_ = 0;
    int failures_[2] = {};
    std::unique_ptr<Owner> work_;  // what waits for the network or an archive ends with it
};
