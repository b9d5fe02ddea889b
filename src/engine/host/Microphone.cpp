/*
 * Records from the default capture device into SDL's queue and builds a WAV file in memory from
 * it. start() opens the device without a callback, so SDL gathers samples until stop() drains the
 * queue and closes the device. Bytes given to useFile() take the device's place.
 */
#include "engine/host/Microphone.h"

#include <cstring>

#include <SDL.h>

#include "engine/base/Logger.h"

namespace {

constexpr int kRate = 16000;  // samples a second
constexpr uint32_t kSampleBytes = 2, kHeaderBytes = 44;
// 20 seconds, or 640000 bytes. The queue gives its oldest bytes first, so a longer recording loses
// its end.
constexpr uint32_t kMostBytes = 20 * kRate * kSampleBytes;
SDL_AudioDeviceID device = 0;
std::string heard;  // in place of the device

template <class T> void put(std::string& out, T number) { out.append(reinterpret_cast<const char*>(&number), sizeof number); }
template <class T> T numberAt(const std::string& bytes, size_t at) {
    T number{};
    std::memcpy(&number, bytes.data() + at, sizeof number);
    return number;
}

}  // namespace

bool Microphone::start() {
    // Ends a recording that still runs and drops its sound.
    stop();
    if (!heard.empty()) return true;
    SDL_AudioSpec wanted{};
    wanted.freq = kRate;
    wanted.format = AUDIO_S16LSB;
    wanted.channels = 1;
    wanted.samples = 1024;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    // No changes to the wanted format are allowed, so SDL converts, and the fixed values in the
    // header hold.
    device = SDL_OpenAudioDevice(nullptr, 1, &wanted, nullptr, 0);
    if (!device) {
        Logger::info("No microphone:", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    // SDL opens devices paused.
    SDL_PauseAudioDevice(device, 0);
    return true;
}

std::string Microphone::stop() {
    if (!device) return heard;
    SDL_PauseAudioDevice(device, 1);
    std::string sound(std::min(SDL_GetQueuedAudioSize(device), kMostBytes), '\0');
    sound.resize(SDL_DequeueAudio(device, sound.data(), static_cast<uint32_t>(sound.size())));
    SDL_CloseAudioDevice(std::exchange(device, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    if (sound.empty()) return "";

    std::string wav = "RIFF";
    // Counts all that follows the first 8 bytes: 32000 bytes of sound give 32036.
    put(wav, static_cast<uint32_t>(sound.size()) + kHeaderBytes - 8);
    wav += "WAVEfmt ";
    put<uint32_t>(wav, 16);
    put<uint16_t>(wav, 1);  // plain samples
    put<uint16_t>(wav, 1);  // one channel
    put<uint32_t>(wav, kRate);
    put<uint32_t>(wav, kRate * kSampleBytes);
    put<uint16_t>(wav, kSampleBytes);
    put<uint16_t>(wav, 8 * kSampleBytes);
    wav += "data";
    put(wav, static_cast<uint32_t>(sound.size()));
    return wav + sound;
}

void Microphone::useFile(const std::string& wav) { heard = wav; }

double Microphone::seconds(const std::string& wav) {
    if (wav.size() <= kHeaderBytes || !wav.starts_with("RIFF")) return 0;
    // Offset 28 holds the bytes a second that stop() wrote: 32000, so 64044 bytes last 2 seconds.
    const auto bytesASecond = numberAt<uint32_t>(wav, 28);
    return bytesASecond ? static_cast<double>(wav.size() - kHeaderBytes) / bytesASecond : 0;
}
