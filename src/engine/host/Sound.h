// Music and sound effects by name, from the folders "music" and "sound" of the resources (.ogg, .mp3, .wav).
// A missing one is told to the log once and is silent, as is everything on a device without sound.
#pragma once

#include <functional>
#include <string>
#include <string_view>

class Sound {
public:
    enum Kind { Music = 1, Effect = 2 };

    static void playMusic(std::string_view name);  // over and over; the one that plays already goes on
    static void playEffect(std::string_view name);  // once, beside the others
    static void playVoice(std::string_view name);  // once; ends the voice before it
    static void playFile(const std::string& path);  // the same with a file that the game has written
    static void stopVoice();
    static void stopAll();
    static void pauseAll();  // until they go on, only what playFile plays is heard
    static void resumeAll();

    static void setVolume(Kind kind, float volume);  // 0 to 1
    static float volume(Kind kind);
    static void setOn(Kind kind, bool on);  // off keeps the volume

    // Also tells `listener` of every sound asked for (tests); an empty one ends that.
    static void listen(std::function<void(Kind kind, const std::string& name)> listener);
    static void close();  // gives the device back; the next sound opens it again
};
