// Particles over a part of a window, played over and over or once.
#pragma once

#include "engine/ui/Particles.h"

class ParticleNode : public Particles {
public:
    void setParticleFile(std::string_view source);  // a file ("particles/9903.json") or its id alone
    void circlePlay() { Particles::play(true); }  // until it is removed
    void play(float speed = 1) { Particles::play(false, speed); }  // once; then it goes
};
