// The branding override: pictures and a configuration file in the folder backdoor/, all optional. The file sets the
// game's title, may set any build setting again, and has options for the time when a store reviews the game.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

class Backdoor {
public:
    static constexpr const char* splashPath = "backdoor/splash.png";
    static constexpr const char* logoPath = "backdoor/logo.png";
    static constexpr const char* bgPath = "backdoor/bg.jpg";
    static constexpr const char* loadingPath = "backdoor/loading.jpg";
    static constexpr const char* boyPath = "backdoor/boy.png";
    static constexpr const char* girlPath = "backdoor/girl.png";
    static constexpr const char* gameConfigPath = "backdoor/game_config.json";

    static bool hasSplash();
    static bool hasLogo();
    static bool hasBG();
    static bool hasLoading();
    static bool hasBoyPath();
    static bool hasGirlPath();

    // Reads the file again. Without one, all values stay; what the file leaves out stays too.
    static void loadConfig();

    // What the file has set; off, or nothing, until then. All but the version text count in review mode only
    // (GM::isCheckingVersion).
    static std::string getBoyFashion();
    static std::string getGirlFashion();
    static std::string getFirstMapName();
    static bool getHideLeftTop();
    static bool getHideNotice() { return getHideLeftTop(); }  // one option for both
    static bool getHideTalk();
    static bool getHideChapter();
    static bool getHideChooseServer();
    static bool getHidePaySystem();
    static std::optional<double> getCameraHeight();
    static std::optional<Color> getMainIconColor();
    static std::optional<int> getMainIconOpacity();
    static std::string getVersionContent();
};
