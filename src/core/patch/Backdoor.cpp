/*
 * Tells which branding pictures exist and what the configuration file sets. The pictures are
 * looked up on disk at each call, while the options come from a map that loadConfig fills and the
 * getters only read. Until loadConfig has read a file, option hands out an empty Value and the
 * getters turn that into their defaults.
 */
#include "core/patch/Backdoor.h"

#include "core/system/autoconfig.h"
#include "engine/base/Logger.h"
#include "engine/base/Value.h"
#include "engine/host/Files.h"

namespace {

std::map<std::string, Value> options;

// Uses find because operator[] would add an entry for each name asked for. The reference points
// into the map or to the static none, so it outlives the call.
const Value& option(const std::string& name) {
    static const Value none;
    const auto found = options.find(name);
    return found == options.end() ? none : found->second;
}

}  // namespace

bool Backdoor::hasSplash() { return Files::exists(splashPath); }
bool Backdoor::hasLogo() { return Files::exists(logoPath); }
bool Backdoor::hasBG() { return Files::exists(bgPath); }
bool Backdoor::hasLoading() { return Files::exists(loadingPath); }
bool Backdoor::hasBoyPath() { return Files::exists(boyPath); }
bool Backdoor::hasGirlPath() { return Files::exists(girlPath); }

void Backdoor::loadConfig() {
    const auto text = Files::read(gameConfigPath);
    if (!text) return;
    std::string error;
    const Value file = Value::parseJson(*text, &error);
    // Returns before anything is applied, so a broken file leaves the earlier settings as they
    // were.
    if (!file.isMap()) return Logger::error("the branding file can't be read:", error);
    autoconfig::apply(file);
    for (const auto& [name, value] : file.entries()) options[name] = value;
}

std::string Backdoor::getBoyFashion() { return option("BOY_FASHION").toText(); }
std::string Backdoor::getGirlFashion() { return option("GIRL_FASHION").toText(); }
std::string Backdoor::getFirstMapName() { return option("FIRST_MAP_NAME").toText(); }
bool Backdoor::getHideLeftTop() { return option("HIDE_LEFT_TOP").toBool(); }
bool Backdoor::getHideTalk() { return option("HIDE_TALK").toBool(); }
bool Backdoor::getHideChapter() { return option("HIDE_CHAPTER").toBool(); }
bool Backdoor::getHideChooseServer() { return option("HIDE_CHOOSE_SERVER").toBool(); }
bool Backdoor::getHidePaySystem() { return option("HIDE_PAY_SYSTEM").toBool(); }
std::string Backdoor::getVersionContent() { return option("VERSION_CONTENT").toText(); }

std::optional<double> Backdoor::getCameraHeight() {
    const Value& height = option("CAMERA_HEIGHT");
    return height ? std::optional(height.toDouble()) : std::nullopt;
}

std::optional<Color> Backdoor::getMainIconColor() {
    const Value& color = option("MAIN_ICON_COLOR");
    if (color.size() < 3) return {};
    // Clamped before the cast: 300 becomes 255, where uint8_t alone would wrap it to 44.
    const auto part = [&](size_t at) { return static_cast<uint8_t>(std::clamp(color.at(at).toInt(), 0, 255)); };
    return Color{part(0), part(1), part(2)};
}

std::optional<int> Backdoor::getMainIconOpacity() {
    const Value& opacity = option("MAIN_ICON_OPACITY");
    return opacity ? std::optional(std::clamp(opacity.toInt(), 0, 255)) : std::nullopt;
}
