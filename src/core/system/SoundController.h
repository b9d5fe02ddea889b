// The sounds of the game by what they are for.
#pragma once

#include <string>
#include <string_view>

#include "core/system/Session.h"
#include "engine/host/Sound.h"

class SoundController final : public Ctrl<SoundController> {
public:
    void playClickSound() { playEffect("ui_click"); }
    void playEffect(std::string_view name) { Sound::playEffect(name); }
    void playSoundById(std::string_view id) { Sound::playEffect(id); }
    void playSuccessSound() { playEffect("ui_success"); }
    void playFailSound() { playEffect("ui_fail"); }

    // The shouts of the own role, by its career (1 or 2).
    void playHanSheng(int career) { playEffect("hansheng_" + std::to_string(career)); }
    void playSkillHanSheng(int career) { playEffect("skill_hansheng_" + std::to_string(career)); }

    // One at a time: voices.
    void playNpcSound(int npc) { playOnceSound("npc_" + std::to_string(npc)); }
    void playOnceSound(std::string_view name) { Sound::playVoice(name); }
    void stopOnceSound() { Sound::stopVoice(); }

    void playMusic(std::string_view name) { Sound::playMusic(name); }
    void setBackgroundSound(std::string_view soundId) { background_ = soundId; }  // of the current map
    void playBackgroundSound() { Sound::playMusic(background_); }

    void stopAllSound() { Sound::stopAll(); }
    void pauseAllSound() { Sound::pauseAll(); }
    void resumeAllSound() { Sound::resumeAll(); }

    // Kind 1 is music, 2 effects; volumes from 0 to 1.
    void setSoundVolume(int kind, float volume) {
        if (isKind(kind)) Sound::setVolume(Sound::Kind(kind), volume);
    }
    void settingSound(int kind, bool on) {
        if (isKind(kind)) Sound::setOn(Sound::Kind(kind), on);
    }
    float bgVolume() const { return Sound::volume(Sound::Music); }
    float effectVolume() const { return Sound::volume(Sound::Effect); }

private:
    static bool isKind(int kind) { return kind == Sound::Music || kind == Sound::Effect; }
    std::string background_;
};
