// People, demons and beasts, composed of parts: as a head, half a body, or a small figure for the map.
#pragma once

#include "engine/draw/Paint.h"

namespace art {

enum class Race { Hero, Lady, Monk, Elder, Officer, Warrior, Ape, Boar, Bull, Fox, Tiger, Dragon, Fish, Bird, Skeleton, Ghost, Spider, Rock, COUNT };

struct Look {
    Race race = Race::Hero;
    Color robe{72, 128, 196};
    uint32_t variant = 0;            // small differences between figures of one race
};

Look lookOfCareer(int career);
Look lookOfPerson(uint32_t id);
Look lookOfMonster(uint32_t id);

Bitmap paintHead(int w, int h, const Look& look, bool ground);       // `ground`: a painted background
Bitmap paintHalfBody(int w, int h, const Look& look);

enum class Pose { Stand, Walk, Strike, Hurt, Fallen, Sit, Leap };
enum class Part { Whole, Body, Weapon };                             // parts of one figure fit over each other
constexpr int FIGURE_WIDTH = 160, FIGURE_HEIGHT = 140;               // its feet stand 50 below the middle

// A figure on the map. `facing` runs clockwise from 0, right; `phase` from 0 to 1 through the movement.
Bitmap paintFigure(const Look& look, Pose pose, int facing, float phase, Part part = Part::Whole);
Bitmap paintMount(uint32_t id, bool walks, int facing, float phase);
Bitmap paintWings(uint32_t id, int facing, float phase);

// A face for the chat.
Bitmap paintSmiley(int size, uint32_t id, int frame);

}  // namespace art
