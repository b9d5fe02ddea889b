/*
 * Holds loaded pictures by path, together with the lives of the owners who asked for them.
 * loadImage() adds entries and starts a timer, whose sweep() counts the seconds without an owner
 * and releases what is due. changeScene() and removeAllUnused() release by other rules, but an
 * entry with a living owner stays in all cases.
 */
#include "core/system/ResCacheManager.h"

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/TimerTool.h"
#include "engine/base/Logger.h"
#include "engine/host/TestAndroid.h"
#include "engine/ui/Layout.h"

namespace {

constexpr double kSweep = 1;  // seconds between two looks at what may go
constexpr double kAfterScene = 30;  // the new scene has taken by then what it shares with the old one

using namespace GameConfig::ClearType;

struct Kept {
    PictureRef picture;
    int clearType;
    std::vector<Life> owners;
    double unused = 0;  // seconds without an owner

    bool isOwned() {
        // Owners do not sign off; those whose life is over are dropped whenever this is asked.
        std::erase_if(owners, [](const Life& owner) { return owner.over(); });
        return !owners.empty();
    }
    bool isDue() const {
        switch (clearType) {
            case IMMEDIATELY: return true;
            case DELAY_HALF_M: return unused >= 30;
            case DELAY_FIVE_M: return unused >= 5 * 60;
            case DELAY_THIRTY_M: return unused >= 30 * 60;
            default: return false;  // something else ends it
        }
    }
};

std::map<std::string, Kept, std::less<>> kept;
Owner program;
Timer sweeping, afterScene;

template <class Test> void release(Test test) {
    for (auto at = kept.begin(); at != kept.end();) {
        if (at->second.isOwned() || !test(at->second)) {
            ++at;
            continue;
        }
        // The entry's own reference goes first, since it would count as a use and keep the picture
        // loaded.
        at->second.picture.reset();
        Pictures::removeUnused(at->first);
        at = kept.erase(at);
    }
}

void sweep(double elapsed) {
    // An owner who comes back sets the count to 0, so the delay always runs from the last one's
    // end.
    for (auto& [path, entry] : kept) entry.unused = entry.isOwned() ? 0 : entry.unused + elapsed;
    if (!TestAndroid::keepsPictures) release([](const Kept& entry) { return entry.isDue(); });
    if (kept.empty()) TimerTool::remove(sweeping);
}

}  // namespace

void ResCacheManager::loadImage(Owner& owner, std::string_view path, int clearType, std::function<void(PictureRef)> callback) {
    Pictures::load(owner, std::string(path), false,
        [path = std::string(path), clearType, callback = std::move(callback), life = owner.life()](const PictureRef& picture) {
            // One entry serves all who load this path: owners add up, and the latest clearType
            // replaces the earlier one.
            Kept& entry = kept[path];
            entry.picture = picture;
            entry.clearType = clearType;
            entry.owners.push_back(life);
            if (!sweeping) sweeping = TimerTool::add(program, kSweep, sweep);
            if (callback) callback(picture);
        });
}

void ResCacheManager::removeAllUnused() {
    release([](const Kept& entry) { return entry.clearType != NEVER; });
    removeUnusedTextures();
}

void ResCacheManager::removeUnusedTextures() { Pictures::removeUnused(); }

void ResCacheManager::reload() {
    reloadConfig();
    Layout::reload();
    Pictures::reload();
}

void ResCacheManager::changeScene() {
    // This type is never due by itself. An entry without an owner now gets 30 seconds from this
    // change; one still owned keeps its type until a later change.
    for (auto& [path, entry] : kept)
        if (entry.clearType == CHNAGE_SCENE_AND_DELAY && !entry.isOwned()) entry.clearType = DELAY_HALF_M, entry.unused = 0;
    // Two changes in quick succession thus lead to one clean-up, 30 seconds after the second.
    TimerTool::remove(afterScene);
    afterScene = TimerTool::addDelay(program, kAfterScene, removeUnusedTextures);
}

void ResCacheManager::dumpResCached() {
    for (auto& [path, entry] : kept)
        Logger::debug("缓存资源:", path, "清理方式", entry.clearType, "引用", entry.isOwned() ? entry.owners.size() : 0);
}

void ResCacheManager::dumpTextureCached() { Logger::debug("缓存图片:", Pictures::report()); }
