// Brings the resources up to date before a login: asks for the newest version, fetches the patches up to it and
// puts them in front of what the game shipped with. It shows nothing itself.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/patch/PackLoader.h"
#include "core/patch/ServerInfo.h"

class PatchUpdate : public Owner {
public:
    struct Events {
        std::function<void(const std::string&)> status;  // a line for the player
        std::function<void()> current;  // nothing to fetch: the game may go on
        std::function<void(const std::string& text)> fails;  // no version to be had; `retry` asks again
        std::function<void()> patched;  // all patches are in place: the game must start again
    };
    explicit PatchUpdate(Events events) : events_(std::move(events)) {}

    // Puts the patches of a server's channel in front of the search paths and reads the build settings again.
    static void setPaths(const ServerInfo::Server& server);
    // The same at the start of the program, with the channel of the last time.
    static void restorePaths();

    void check(const ServerInfo::Server& server);  // nothing while a check runs
    void retry() { askVersion(); }

    static std::string archiveUrl(const std::string& path);
    static std::string sizeText(int64_t bytes);

private:
    void askVersion();
    void versionArrived(const std::string& text);
    void updatePatchs(int current, int newest);
    void download(std::vector<PackLoader::Pack> packs);
    void status(const std::string& text) { events_.status(text); }

    Events events_;
    PackLoader loader_;
    bool checking_ = false, preRelease_ = false;
    int longAnswers_ = 0;
};
