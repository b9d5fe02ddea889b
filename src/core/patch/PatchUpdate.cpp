/*
 * Brings the game's resources up to the newest version. The path runs from check, which asks for
 * the version number, through versionArrived, which compares it with the installed one, and
 * updatePatchs, which fetches the list of patches, to download, which hands the missing ones to
 * loader_ and turns its events into status texts. setPaths has to run earlier, because it stores
 * the folder into which the patches are unpacked and puts it at the head of the search paths.
 */
#include "core/patch/PatchUpdate.h"

#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResCacheManager.h"
#include "core/system/autoconfig.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/base/Value.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"

namespace {

constexpr size_t kMostDigits = 5;  // of a version
constexpr int kMostLongAnswers = 3;

std::string target() { return GM::isAndroid() ? "android" : GM::isIOS() ? "ios" : "win32"; }

std::string serviceUrl(const std::string& host, const std::string& path) {
    return fmt::format("http://{}/{}/diff/{}/{}", host, autoconfig::DIFF_DIR_NAME, target(), path);
}

std::string percent(int64_t part, int64_t whole) {
    return fill("%.2f%%", whole > 0 ? 100.0 * static_cast<double>(part) / static_cast<double>(whole) : 0.0);
}

void usePatches(const std::string& folder) {
    std::vector<std::string> paths = Files::searchPaths();
    // The folders of both channels go out before one is put in, so repeated calls do not pile up
    // entries, and a repeat for the same folder leaves the list unchanged.
    std::erase_if(paths, [](const std::string& path) { return path.starts_with(Files::writablePath() + "patchs/"); });
    paths.insert(paths.begin(), {folder + "Script/", folder + "Res/"});
    // Compared before the new list is set; afterwards the two would be equal and reload would not
    // run.
    const bool isOther = paths != Files::searchPaths();
    Files::setSearchPaths(paths);
    if (isOther) ResCacheManager::reload();  // nothing of the other channel stays
}

// The patches above `current` and up to `newest`, the oldest first.
std::vector<PackLoader::Pack> select(const Value& files, int current, int newest) {
    // The map sorts by number, so 9 comes before 10, which the text keys would reverse.
    std::map<int, PackLoader::Pack> found;
    for (const auto& [key, file] : files.entries()) {
        const auto version = static_cast<int>(parseWhole(key, -1));
        if (version <= current || version > newest) continue;
        const std::string name = fmt::format("patch_{}.zip", version);
        found[version] = {version, name, PatchUpdate::archiveUrl("pack/" + name + "?ver=99"), file["size"].toInt64(), file["md5"].text()};
    }
    std::vector<PackLoader::Pack> packs;
    for (auto& [version, pack] : found) packs.push_back(std::move(pack));
    return packs;
}

}  // namespace

void PatchUpdate::setPaths(const ServerInfo::Server& server) {
    const std::string folder = Files::writablePath() + (server.is_pre_update ? "patchs/pre/" : "patchs/normal/");
    Files::makeFolder(folder);
    UserDefault::set("patchs_path", folder);
    usePatches(folder);
    // Comes after the search paths, so that it loads with the patch folder in place.
    autoconfig::load();
}

void PatchUpdate::restorePaths() {
    const std::string folder = UserDefault::get("patchs_path");
    // A stored folder outside the present writable path is left alone.
    if (folder.starts_with(Files::writablePath())) usePatches(folder);
}

std::string PatchUpdate::archiveUrl(const std::string& path) { return serviceUrl(ServerInfo::host_app_dowload, path); }

std::string PatchUpdate::sizeText(int64_t bytes) {
    double kilobytes = static_cast<double>(bytes) / 1024;
    if (kilobytes > 15360) kilobytes *= 0.7;
    return kilobytes > 1024 ? fill("%.2fMB", kilobytes / 1024) : fill("%.2fKB", kilobytes);
}

void PatchUpdate::check(const ServerInfo::Server& server) {
    status(Language::get("update", 23));
    if (checking_) return;
    if (GM::isWin()) Logger::info("no patches are made for this platform: asking for those of", target());
    preRelease_ = server.is_pre_update;
    askVersion();
}

void PatchUpdate::askVersion() {
    checking_ = true;
    const std::string file = preRelease_ ? "pre_version.info" : "version.info";
    Web::get(*this, serviceUrl(ServerInfo::host_diff, fmt::format("{}?time={}", file, Clock::time())), [this](const WebAnswer& answer) {
        const std::string text = answer.ok() ? trimText(answer.body) : "";
        if (text.empty()) return events_.fails(Language::get("update", 12));
        // Cleared first, because versionArrived may ask again and set it anew; the other order
        // would clear it while that request runs.
        checking_ = false;
        versionArrived(text);
    });
}

void PatchUpdate::versionArrived(const std::string& text) {
    // A page of a network that wants a sign-in first, for example.
    if (text.size() > kMostDigits && ++longAnswers_ < kMostLongAnswers) return askVersion();
    // At most five digits, so 99999 is the largest and fits an int. A longer text gets this far
    // once longAnswers_ has reached 3, and counts as -1 like one that is no number.
    const auto newest = text.size() > kMostDigits ? -1 : static_cast<int>(parseWhole(text, -1));
    if (newest < 0) return events_.fails(Language::get("update", 12));
    // A server with an older version counts as current too: nothing is taken back.
    if (newest <= autoconfig::RESVERSION) return events_.current();
    updatePatchs(autoconfig::RESVERSION, newest);
}

void PatchUpdate::updatePatchs(int current, int newest) {
    status(Language::get("update", 13));
    Web::get(*this, serviceUrl(ServerInfo::host_diff, fmt::format("pack/patchs.list?time={}", Clock::time())),
        [this, current, newest](const WebAnswer& answer) {
            if (answer.ok()) Files::write(Files::writablePath() + "downloaded/patchs.list", answer.body);
            auto packs = select(Value::parseLiteral(answer.ok() ? answer.body : "")["files"], current, newest);
            if (packs.empty()) {
                Logger::warn("no list of patches, or none from", current, "to", newest, answer.error);
                return status(Language::get("update", 14));
            }
            status(Language::get("update", 15));
            download(std::move(packs));
        });
}

void PatchUpdate::download(std::vector<PackLoader::Pack> packs) {
    PackLoader::Events events;
    events.starts = [this](const auto& pack) { status(fill(Language::get("update", 16), pack.version)); };
    events.loads = [this](int64_t sofar, int64_t total) {
        // The global fill is named outright: with three arguments, lookup through std::string
        // would also bring in std::fill.
        status(::fill(Language::get("update", 21), percent(sofar, total), sizeText(total)));
    };
    events.checks = [this] { status(Language::get("update", 24)); };
    // This event gives the total first, while percent takes the part first.
    events.unpacks = [this](int total, int done) { status(fill(Language::get("update", 20), percent(done, total))); };
    events.unpacked = [](const auto& pack) { Logger::info("patched to version", pack.version); };
    events.failed = [this](const auto& pack, bool download) {
        status(::fill(Language::get("update", 17), Language::get("update", download ? 18 : 19), pack.version));
    };
    events.done = [this] {
        // Reloads first, so that whoever hears of the patch finds the new files.
        ResCacheManager::reload();
        events_.patched();
    };
    loader_.start(std::move(packs), UserDefault::get("patchs_path"), std::move(events));
}
