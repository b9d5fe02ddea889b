/*
 * Fetches the packs named in split.json that are not yet on the device and reports the progress as
 * events. Which packs are done is kept in UserDefault as a comma-separated list, so missing can
 * work out the rest at any time, also after a restart. A run goes from start through the shared
 * loader to keep for each pack and to complete at the end, which opens the folder to the search
 * paths.
 */
#include "core/patch/Updator.h"

#include "core/patch/PackLoader.h"
#include "core/patch/PatchUpdate.h"
#include "core/system/EventManager.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/base/Value.h"
#include "engine/draw/Picture.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"

namespace {

bool configChecked = false;

PackLoader& loader() {
    static PackLoader packs;
    return packs;
}

std::string folder() { return Files::writablePath() + "split/"; }

std::vector<PackLoader::Pack> missing() {
    const std::vector<std::string> fetched = splitText(UserDefault::get("DownloadedPatchs"), ',');
    const Value list = Value::parseJson(Files::read("split.json").value_or("{}"));
    std::vector<PackLoader::Pack> packs;
    for (const Value& row : list["packs"].items()) {
        const std::string& name = row["name"].text();
        // A skipped name counts as neither missing nor to be downloaded, so it adds nothing to the
        // size and does not hold up isDownloaded.
        if (!Files::isInside(name) || std::ranges::find(fetched, name) != fetched.end()) continue;
        packs.push_back({0, name, PatchUpdate::archiveUrl("split/" + name), row["size"].toInt64(), row["md5"].text()});
    }
    return packs;
}

// Noted pack by pack, so that an interrupted run goes on with the rest: "a.zip" becomes
// "a.zip,b.zip". A comma within a name would split it in two.
void keep(const PackLoader::Pack& pack) {
    const std::string fetched = UserDefault::get("DownloadedPatchs");
    UserDefault::set("DownloadedPatchs", fetched.empty() ? pack.name : fetched + "," + pack.name);
    EventManager::dispatch(EVENT_UPDATOR_PACKAGE_COMPLETE);
}

void complete() {
    UserDefault::set("IsDownloaded", "true");
    // The folder must be among the search paths before the pictures are reloaded, or they would
    // not be found there.
    Updator::usePacks();
    Pictures::reload();  // many had a stand-in until now
    EventManager::dispatch(EVENT_UPDATOR_COMPLETE);
}

}  // namespace

bool Updator::isSplitVersion() { return Files::exists("split.json"); }
bool Updator::isConfigChecked() { return configChecked; }
bool Updator::isDownloaded() { return UserDefault::get("IsDownloaded") == "true" && missing().empty(); }  // a newer build may name more
bool Updator::isDownloading() { return loader().isRunning(); }

void Updator::checkDownloadConfig(const std::function<void(int64_t)>& handler) {
    configChecked = true;
    int64_t bytes = 0;
    for (const PackLoader::Pack& pack : missing()) bytes += pack.size;
    handler(bytes);
}

void Updator::start() {
    if (isDownloading()) return;
    PackLoader::Events events;
    events.loads = [](int64_t sofar, int64_t total) { EventManager::dispatch(EVENT_UPDATOR_PROGRESS, {sofar, total}); };
    events.unpacked = keep;
    events.failed = [](const PackLoader::Pack& pack, bool) {
        Logger::error("the rest of the resources can't be fetched:", pack.name);
        EventManager::dispatch(EVENT_UPDATOR_STOP);
    };
    events.done = complete;
    loader().start(missing(), folder(), std::move(events));
}

void Updator::stop() {
    if (!isDownloading()) return;
    loader().stop();
    EventManager::dispatch(EVENT_UPDATOR_STOP);
}

void Updator::reset() {
    Logger::info("remove split directory!");
    // The loader has to stop first, since it works in the folder that is removed below.
    loader().stop();
    configChecked = false;
    UserDefault::set("IsDownloaded", "false");
    UserDefault::set("DownloadedPatchs", "");
    Files::remove(folder());
}

void Updator::usePacks() {
    const auto& paths = Files::searchPaths();
    // Can be called repeatedly: the folder is added only if it is not yet in the list.
    if (isSplitVersion() && std::ranges::find(paths, folder()) == paths.end()) Files::addSearchPath(folder());
}
