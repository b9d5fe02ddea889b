// The figures of the map, made of clay: people and demons on two legs, beasts, birds and stranger things, and what they
// carry, wear on their backs and ride. All parts of one figure fit each other in every movement and from every side.
#pragma once

#include "engine/draw/Sculpt.h"

namespace art {

enum class Move { Stand, Walk, Sit, Ride, RideWalk, Hurt, Fall, Slash, Upward, Thrust, Spin, Smash, Cast, Throw, Leap, Flip, Glide, COUNT };

struct DollPose {
    Move move = Move::Stand;
    float phase = 0;  // 0 to 1 through the movement
};

enum class Kin { Human, Ape, Boar, Bull, Fox, Wolf, Tiger, Bear, Mouse, Deer, Shrimp, Fish, Bird, Skull, Lizard, Spirit };
enum class Hair { None, Knot, Tail, Long, Buns, Loose, Short, Tufts };
enum class Hat { None, Crown, Helmet, Lotus, Gauze, Straw, Band, Feathers, Horns, Veil };
enum class Cut { Tunic, Armour, Robe, Gown, Coat, Wrap, Rags };

// Somebody on two legs.
struct Person {
    Kin kin = Kin::Human;
    bool lady = false;
    Color cloth{72, 128, 196}, trim{226, 184, 92}, under{240, 236, 226}, skin{250, 214, 180}, hair{38, 34, 48};
    Cut cut = Cut::Tunic;
    Hair hairdo = Hair::Knot;
    Hat hat = Hat::None;
    float size = 1, girth = 1;
    int beard = 0;  // 0 none, 1 short, 2 long
    bool cape = false, tail = false;
    bool empty = false;  // only the clothes, as an item shows them
};

enum class Arm { None, Sword, Saber, Spear, Staff, Fan, Axe, Rake, Blades, Brush, Bow, Ring };
enum class Charm { None, Gourd, Lantern, Shield, Flute, Scroll, Lotus, Orb, Umbrella, Mirror, Bell, Case };
struct Weapon {
    Arm arm = Arm::Sword;
    Charm charm = Charm::None;  // what the other hand holds, instead
    Color metal{214, 224, 236}, grip{146, 52, 44}, light{0, 0, 0, 0};  // light: it shines by itself
    float size = 1;
};

enum class Beast {
    Wolf,
    Dog,
    Tiger,
    Fox,
    Deer,
    Boar,
    Bear,
    Mouse,
    Horse,
    Unicorn,
    Ox,
    Lion,
    Qilin,
    Crane,
    Eagle,
    Bat,
    Snake,
    Hydra,
    Crab,
    Scorpion,
    Spider,
    Golem,
    Crystal,
    Flower,
    Ghost,
    Fairy,
    Cloud,
    Disc,
    Blade,
    Leaf,
    Carp,
    Turtle,
    COUNT
};
struct Animal {
    Beast beast = Beast::Wolf;
    Color coat{140, 140, 150}, other{236, 232, 220}, light{0, 0, 0, 0};
    float size = 1;
    bool saddled = false;
    bool onlyHead = false;  // what of a mount lies before its rider
};

struct Wings {
    int shape = 0;  // feathers, butterfly, bat, light, leaves
    Color color{236, 244, 255}, other{150, 190, 240};
    float size = 1;
    bool half = false;  // only the left one
};

enum class Thing {
    Chest,
    Jar,
    PeachTree,
    Lingzhi,
    Pill,
    Thunder,
    Rice,
    Shoots,
    Herb,
    Hive,
    Ore,
    Talisman,
    Peony,
    Flag,
    Step,
    Lantern,
    Censer,
    Crystal,
    COUNT
};
struct Object {
    Thing thing = Thing::Chest;
    Color color{190, 120, 60};
    float size = 1;  // of a plant: how far it has grown
};

// Each adds to what is there. A figure stands with its feet at the origin.
void addPerson(Sculpture& to, const Person& person, const DollPose& pose);
void addWeapon(
    Sculpture& to, const Weapon& weapon, const Person& wearer, const DollPose& pose);  // in the right or, a charm, in the left hand
void addArm(Sculpture& to, const Weapon& weapon);  // where `to.frame` is: along z, from the hand
void addCharm(Sculpture& to, const Weapon& weapon);  // around the hand; z is up
void addWings(Sculpture& to, const Wings& wings, const DollPose& pose);  // their root at the origin
void addAnimal(Sculpture& to, const Animal& animal, const DollPose& pose);
void addThing(Sculpture& to, const Object& object, float phase);
constexpr float SADDLE = 52;  // its height on a mount of size 1

}  // namespace art
