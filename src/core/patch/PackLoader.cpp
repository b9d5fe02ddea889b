/*
 * Works through the packs in a chain of callbacks: load downloads the first one, check compares
 * its digest and unpacks it, then it leaves the list and load runs again until the list is empty.
 * On a failure, fail returns to load with the same pack still in front. The pending work hangs on
 * work_, so resetting that stops the chain.
 */
#include "core/patch/PackLoader.h"

#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/Web.h"

namespace {

constexpr int kMostFailures = 2;
constexpr int64_t kMostBytes = 2LL << 30;  // of an archive whose size is not told, and of what one unpacks to

}  // namespace

void PackLoader::start(std::vector<Pack> packs, std::string folder, Events events) {
    packs_ = std::move(packs);
    folder_ = std::move(folder);
    events_ = std::move(events);
    passed_ = total_ = 0;
    for (const Pack& pack : packs_) total_ += pack.size;
    failures_[0] = failures_[1] = 0;
    work_ = std::make_unique<Owner>();
    load();
}

void PackLoader::stop() { work_ = nullptr; }

std::string PackLoader::archive() const { return Files::writablePath() + "downloaded/" + packs_.front().name; }

void PackLoader::load() {
    if (packs_.empty()) {
        work_ = nullptr;
        return events_.done();
    }
    const Pack& pack = packs_.front();
    Files::remove(archive());
    events_.starts(pack);
    // The handler may have called stop; work_ would then be null below.
    if (!work_) return;
    // With packs of 100 and 50 bytes, 20 bytes into the second, this reports 120 of 150.
    const auto progress = [this](int64_t sofar, int64_t) { events_.loads(passed_ + sofar, total_); };
    Web::start(*work_, {.url = pack.url, .file = archive(), .limit = pack.size > 0 ? pack.size : kMostBytes, .progress = progress},
        [this, name = pack.name](const WebAnswer& answer) {
            if (answer.ok()) return check();
            Logger::warn("the download failed:", name, answer.error);
            fail(true);
        });
}

void PackLoader::check() {
    events_.checks();
    if (!work_) return;
    if (const std::string digest = Files::md5(archive()); digest != packs_.front().md5) {
        Logger::warn("wrong digest:", packs_.front().name, digest);
        return fail(false);
    }
    unzip(*work_, archive(), folder_, kMostBytes, events_.unpacks, [this](bool ok, const std::string&) {
        if (!ok) return fail(false);
        Files::remove(archive());
        // A copy, since erase destroys the element that the event still needs.
        const Pack pack = packs_.front();
        packs_.erase(packs_.begin());
        passed_ += pack.size;
        events_.unpacked(pack);
        if (work_) load();
    });
}

void PackLoader::fail(bool download) {
    Files::remove(archive());
    // Index 1 counts downloads, index 0 wrong digests and failed unpacking together.
    if (++failures_[download] <= kMostFailures) return load();
    work_ = nullptr;
    events_.failed(packs_.front(), download);
}
