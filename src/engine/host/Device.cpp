/*
 * Answers for the desktop what the program asks about its machine, out of SDL, POSIX calls and
 * files under /proc. One Device is current at a time and is reached through current(). Leaving
 * goes through an SDL_QUIT event; a wanted restart is only noted until relaunch() replaces the
 * process after the main loop.
 */
#include "engine/host/Device.h"

#include <fstream>

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <SDL.h>

#include "engine/base/Format.h"
#include "engine/base/Logger.h"

namespace {

// Set by restart() and read by relaunch(), so it has to outlive the main loop.
bool restartWanted = false;

std::unique_ptr<Device>& device() {
    static std::unique_ptr<Device> current = std::make_unique<Device>();
    return current;
}

}  // namespace

Device::Platform Device::platform() const {
#if defined(__ANDROID__)
    return Platform::Android;
#elif defined(_WIN32)
    return Platform::Windows;
#else
    return Platform::Other;
#endif
}

DeviceInfo Device::info() {
    DeviceInfo info;
    utsname system{};
    uname(&system);
    info.model = "PC";
    info.system = std::string(system.sysname) + " " + system.release;
    info.instructionSet = system.machine;
    info.memory = std::to_string(SDL_GetSystemRAM());
    std::ifstream processors("/proc/cpuinfo");
    // Stops at the first match, as the line comes again for each core; without one, processor
    // stays empty.
    for (std::string line; info.processor.empty() && std::getline(processors, line);)
        if (line.starts_with("model name")) info.processor = trimText(line.substr(line.find(':') + 1));
    return info;
}

std::vector<std::string> Device::addresses() {
    // IPv6 addresses are gathered apart and appended, so IPv4 comes first whatever the order of
    // the interfaces.
    std::vector<std::string> found, wide;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return {};
    for (ifaddrs* one = all; one; one = one->ifa_next) {
        if (!one->ifa_addr || !(one->ifa_flags & IFF_UP) || (one->ifa_flags & IFF_LOOPBACK)) continue;
        char text[INET6_ADDRSTRLEN] = {};
        if (one->ifa_addr->sa_family == AF_INET) {
            inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text);
            found.emplace_back(text);
        } else if (one->ifa_addr->sa_family == AF_INET6) {
            inet_ntop(AF_INET6, &reinterpret_cast<sockaddr_in6*>(one->ifa_addr)->sin6_addr, text, sizeof text);
            wide.emplace_back(text);
        }
    }
    freeifaddrs(all);
    found.insert(found.end(), wide.begin(), wide.end());
    return found;
}

double Device::usedMemory() {
    std::ifstream pages("/proc/self/statm");
    double total = 0, resident = 0;
    // Both counts are in pages: 25600 resident pages of 4096 bytes give 100 MB.
    pages >> total >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

bool Device::setClipboard(const std::string& text) { return SDL_SetClipboardText(text.c_str()) == 0; }

std::string Device::clipboard() {
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Device::exit() {
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
}

void Device::restart() {
    restartWanted = true;
    exit();
}

bool Device::call(const std::string& className, const std::string& method, const std::vector<std::string>&, std::string&) {
    Logger::debug("The desktop has no", className, method);
    return false;
}

Device& Device::current() { return *device(); }

// The old Device is destroyed here, so a reference kept from current() must not be used
// afterwards.
void Device::use(std::unique_ptr<Device> wanted) { device() = wanted ? std::move(wanted) : std::make_unique<Device>(); }

void Device::relaunch() {
    if (!restartWanted) return;
    std::ifstream given("/proc/self/cmdline", std::ios::binary);
    std::vector<std::string> words;
    for (std::string word; std::getline(given, word, '\0');) words.push_back(word);
    std::vector<char*> arguments;
    // The pointers lead into words, so words must be complete before the first is taken.
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    // Marks the descriptors from 3 up to be closed by a successful execv; 0 to 2 stay open for the
    // new program.
    close_range(3, ~0U, CLOSE_RANGE_CLOEXEC);  // connections end here
    execv("/proc/self/exe", arguments.data());
    // Reached only when execv failed, as it does not return otherwise.
    Logger::error("The program could not be started again");
}
