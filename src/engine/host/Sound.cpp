/*
 * Plays music, effects and one voice through SDL_mixer, with all its data in a single State. The
 * device is opened by the first sound that needs it. Effects pass through play() and load(), which
 * keeps the loaded chunks by name, while music has one piece at a time. Channel 0 belongs to
 * playVoice() and playFile(). Volumes and switches can be set without a device, as open() applies
 * them.
 */
#include "engine/host/Sound.h"

#include <unordered_set>

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/TestAndroid.h"

namespace {

constexpr int CHANNELS = 24;  // sounds at a time; the first channel is the voice's
constexpr size_t CACHE_BYTES = 24 << 20;  // of effects kept in memory

// Missing lasts until close(), so that a device without sound isn't tried again for each effect.
enum class DeviceState { NotTried, Open, Missing };

struct State {
    DeviceState device = DeviceState::NotTried;
    std::unordered_map<std::string, Mix_Chunk*> effects;  // nothing: missing
    size_t bytes = 0;
    int searchVersion = 0;
    bool paused = false;
    Mix_Chunk* recording = nullptr;  // of the player's, played once
    Mix_Music* music = nullptr;
    std::string musicName;
    // Indexed by Sound::Kind, which starts at 1, so place 0 is unused.
    float volume[3] = {0, 1, 1};  // by kind
    bool on[3] = {false, true, true};
    std::unordered_set<std::string> missing;  // as they were told to the log
    std::function<void(Sound::Kind, const std::string&)> listener;
};
State& state = *new State;  // the mixer may still play while the program ends

// The mixer's error is added only if a file was found but could not be loaded.
void tellMissing(const std::string& what, const std::string& file) {
    if (state.missing.insert(what).second) Logger::info("Missing:", what, file.empty() ? "" : Mix_GetError());
}

// From 0 to 1 onto the mixer's 0 to 128: 0.5 gives 64, and a kind that is off gives 0 while its
// volume is kept.
int mixerVolume(Sound::Kind kind) { return state.on[kind] ? static_cast<int>(std::lround(state.volume[kind] * MIX_MAX_VOLUME)) : 0; }

void applyVolumes() {
    if (state.device != DeviceState::Open) return;
    Mix_VolumeMusic(mixerVolume(Sound::Music));
    // Sets every channel, so the voice follows the volume of the effects.
    Mix_Volume(-1, mixerVolume(Sound::Effect));
}

bool open() {
    if (state.device == DeviceState::NotTried) {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0) {
            state.device = DeviceState::Open;
            Mix_AllocateChannels(CHANNELS);
            // Keeps channel 0 out of the choice when an effect asks for any free channel with -1.
            Mix_ReserveChannels(1);
            applyVolumes();
        } else {
            state.device = DeviceState::Missing;
            Logger::info("No sound:", Mix_GetError());
            SDL_QuitSubSystem(SDL_INIT_AUDIO);  // the next try may find another driver
        }
    }
    return state.device == DeviceState::Open;
}

// The first kind that exists wins. The path noted for testers is the resource path, such as
// "music/a.ogg", while the caller gets the full one.
std::string find(std::string_view folder, std::string_view name) {
    for (const char* kind : {".ogg", ".mp3", ".wav"})
        if (const std::string path = fmt::format("{}/{}{}", folder, name, kind); Files::exists(path)) {
            TestAndroid::TEST_AUDIO_CACHE_PATH.insert(path);
            return Files::fullPath(path);
        }
    return "";
}

bool isPlaying(Mix_Chunk* effect) {
    for (int channel = 0; channel < CHANNELS; ++channel)
        if (Mix_Playing(channel) && Mix_GetChunk(channel) == effect) return true;
    return false;
}

// Chunks that still play must stay, because the mixer reads their memory. Names remembered as
// missing go too, so they are looked up again.
void forgetIdleEffects() {
    std::erase_if(state.effects, [](auto& entry) {
        if (entry.second && isPlaying(entry.second)) return false;
        if (entry.second) {
            state.bytes -= entry.second->alen;
            Mix_FreeChunk(entry.second);
        }
        return true;
    });
}

Mix_Chunk* load(const std::string& name) {
    // After a change of the search paths a name may lead to another file, so what was found before
    // is dropped, except for effects that are playing.
    if (std::exchange(state.searchVersion, Files::searchVersion()) != Files::searchVersion()) forgetIdleEffects();
    // The entry is made empty before the look-up, so a missing effect is searched for only once.
    auto [entry, isNew] = state.effects.try_emplace(name);
    if (!isNew) return entry->second;
    std::string file = find("sound", name);
    Mix_Chunk* effect = file.empty() ? nullptr : Mix_LoadWAV(file.c_str());
    if (!effect) {
        tellMissing("sound/" + name, file);
        return nullptr;
    }
    if (state.bytes + effect->alen > CACHE_BYTES) forgetIdleEffects();
    state.bytes += effect->alen;
    // Stored by name and not through `entry`: forgetIdleEffects() also erases empty entries, and
    // this one was still empty.
    return state.effects[name] = effect;
}

void play(const std::string& name, int channel) {
    if (state.listener) state.listener(Sound::Effect, name);
    // An effect asked for while paused or off is dropped, not played later. The listener has heard
    // of it by then.
    if (!state.on[Sound::Effect] || state.paused || !open()) return;
    if (Mix_Chunk* effect = load(name)) Mix_PlayChannel(channel, effect, 0);
}

void stopMusic() {
    if (state.music) Mix_FreeMusic(std::exchange(state.music, nullptr));
    state.musicName.clear();
}

}  // namespace

void Sound::playMusic(std::string_view name) {
    if (name == state.musicName) return;
    if (state.listener) state.listener(Music, std::string(name));
    stopMusic();
    // Set before the file is looked for, so asking again for missing music returns at once.
    state.musicName = name;
    if (name.empty() || !open()) return;
    std::string file = find("music", name);
    state.music = file.empty() ? nullptr : Mix_LoadMUS(file.c_str());
    if (!state.music) return tellMissing("music/" + state.musicName, file);
    // Starts even if music is off, then at volume 0, so that switching it on makes the running
    // piece audible.
    Mix_PlayMusic(state.music, -1);
    if (state.paused) Mix_PauseMusic();
}

void Sound::playEffect(std::string_view name) { play(std::string(name), -1); }

void Sound::playVoice(std::string_view name) {
    stopVoice();
    play(std::string(name), 0);
}

void Sound::playFile(const std::string& path) {
    stopVoice();
    if (state.listener) state.listener(Effect, path);
    if (!open()) return;
    // Does not ask for `paused`, unlike play(), so a recording can be heard while the rest waits.
    if ((state.recording = Mix_LoadWAV(path.c_str()))) Mix_PlayChannel(0, state.recording, 0);
}

void Sound::stopVoice() {
    // The channel is halted before the chunk that it may be playing is freed.
    if (state.device == DeviceState::Open) Mix_HaltChannel(0);
    if (state.recording) Mix_FreeChunk(std::exchange(state.recording, nullptr));
}

void Sound::stopAll() {
    stopVoice();
    if (state.device == DeviceState::Open) Mix_HaltChannel(-1);
    stopMusic();
}

void Sound::pauseAll() {
    // Remembered besides pausing the mixer, because that reaches only what plays now; play() and
    // playMusic() look at it for later sounds.
    state.paused = true;
    if (state.device != DeviceState::Open) return;
    Mix_Pause(-1);
    Mix_PauseMusic();
}

void Sound::resumeAll() {
    state.paused = false;
    if (state.device != DeviceState::Open) return;
    Mix_Resume(-1);
    Mix_ResumeMusic();
}

void Sound::setVolume(Kind kind, float volume) {
    state.volume[kind] = std::clamp(volume, 0.f, 1.f);
    applyVolumes();
}

float Sound::volume(Kind kind) { return state.volume[kind]; }

void Sound::setOn(Kind kind, bool on) {
    state.on[kind] = on;
    applyVolumes();
}

void Sound::listen(std::function<void(Kind, const std::string&)> listener) { state.listener = std::move(listener); }

void Sound::close() {
    // With all channels halted, no effect counts as playing, so forgetIdleEffects() frees every
    // chunk before the mixer closes.
    stopAll();
    if (state.device == DeviceState::Open) {
        forgetIdleEffects();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    state.missing.clear();
    state.paused = false;
    state.device = DeviceState::NotTried;
}
