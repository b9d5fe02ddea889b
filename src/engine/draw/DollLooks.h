// How the figures of the game look, by the numbers of their frame sets: on the map, in windows and on icons.
#pragma once

#include "engine/draw/Dolls.h"
#include "engine/draw/Paint.h"

namespace art {

// Somebody with what he carries, or an animal.
struct Figurine {
    int set = 0;
    bool isPerson = true;
    Person person;
    Animal animal;
    Weapon weapon{.arm = Arm::None};
    float size() const { return isPerson ? person.size : animal.size; }
};

// Sets 100 to 149 and 200 to 249 dress players of career 1 and 2; 300, 400 and 500, 600 arm them. The first of each is
// the career's own, the others are fashions.
constexpr int FASHIONS = 50;
// From the 21st on, clothes, weapon and charm of one number match; eight styles of colour, then the next form.
Person playerOf(int set);
Weapon weaponOf(int set);
Weapon charmOf(int set);

// Unknown numbers look like one of the known, in other colours.
Figurine monsterOf(int set);  // 35001 ..., or a monster's own number: 30001 ..., 40001 ...
Figurine npcOf(int set);  // 10501 ...
Figurine petOf(int number);  // 1 to 16; babies: 51 to 53, 61 to 63
Animal mountOf(int number);  // 1 to 12
constexpr int MOUNTS_TO_SIT_ON = 8;  // the first ones; one stands on the others
Wings wingsOf(int number);
Animal fairyOf(int set);
Object thingOf(int set);

void addFigurine(Sculpture& to, const Figurine& figurine, const DollPose& pose);

// What an item shows that gives a figure this set: the clothes, the weapon, the wings, the animal alone. False: no such set.
bool paintWorn(Canvas& canvas, int set);

// From the front: the head, half the figure, or all of it. `ground`: before a painted background.
enum class Portrait { Head, Half, Whole };
Bitmap paintPortrait(int w, int h, const Figurine& figurine, Portrait portrait, bool ground);
Figurine figurineOf(const Person& person, const Weapon& weapon = {.arm = Arm::None});
Figurine figurineOf(const Animal& animal);
Figurine playerOfCareer(int career);  // as he sets out

}  // namespace art
