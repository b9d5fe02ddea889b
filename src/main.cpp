// The game: game [--size WIDTHxHEIGHT] [--play FILE]
#include <cstdio>
#include <memory>
#include <string>

#include <SDL.h>
#include <malloc.h>

#include "PlayScript.h"
#include "core/system/App.h"
#include "core/system/GlobalManager.h"
#include "core/system/Session.h"
#include "core/system/autoconfig.h"
#include "engine/base/Format.h"
#include "engine/host/Device.h"
#include "engine/host/Sound.h"
#include "engine/host/UserDefault.h"
#include "engine/node/Stage.h"

int main(int count, char** words) {
    // Without a graphics card each frame takes and frees some megabytes: the C library shall keep them for the next one.
    // The first setting alone would make it worse: it fixes the second one at 128 KB.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);

    Stage::Options options{.width = 1280, .height = 720, .window = true};
    std::string play;
    for (int i = 1; i < count; i += 2) {
        const std::string option = words[i], value = i + 1 < count ? words[i + 1] : "";
        const auto size = splitText(value, 'x');
        if (option == "--play" && !value.empty()) play = value;
        else if (option == "--size" && size.size() == 2 && parseWhole(size[0], 0) > 0 && parseWhole(size[1], 0) > 0) {
            options.width = static_cast<int>(parseWhole(size[0], 0));
            options.height = static_cast<int>(parseWhole(size[1], 0));
        } else {
            std::fprintf(stderr, "usage: %s [--size WIDTHxHEIGHT] [--play FILE]\n", words[0]);
            return 2;
        }
    }

    GM::init();
    options.title = autoconfig::GAME_NAME;
    if (!Stage::open(options)) return 1;
    App::EnterScene("StartScene");
    std::unique_ptr<PlayScript> script;
    if (!play.empty()) script = std::make_unique<PlayScript>(play);
    if (!script || !script->failed()) App::run();

    const bool failed = script && !script->finished();  // also when the game ended before its time
    Stage::setScene(nullptr);
    Session::restart();
    Stage::close();
    UserDefault::flush();
    Sound::close();
    SDL_Quit();
    Device::relaunch();  // only where the game asked for it
    return failed ? 1 : 0;
}
