#include "core/Controller.h"

#include "core/patch/Backdoor.h"
#include "core/system/GetConfig.h"
#include "core/system/autoconfig.h"
#include "engine/host/UserDefault.h"

namespace {

std::map<std::string_view, std::function<void()>>& known() {
    static std::map<std::string_view, std::function<void()>> loaders;
    return loaders;
}

void load(const auto& names) {
    for (std::string_view name : names)
        if (auto found = known().find(name); found != known().end()) found->second();
}

}  // namespace

bool Controller::define(std::string_view name, std::function<void()> load) { return known().emplace(name, std::move(load)).second; }

void Controller::reloadUpdatedRequires() {
    autoconfig::load();
    reloadConfig("language/cn");
    Backdoor::loadConfig();
    if (UserDefault::get("PLATSDK") == "OPEN") autoconfig::PLATSDK = true;
}

void Controller::preloadRequires() {
    reloadUpdatedRequires();
    load(kPreload);
}

void Controller::delayLoadRequires() { load(kDelayed); }
