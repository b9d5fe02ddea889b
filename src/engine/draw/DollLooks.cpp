/*
 * Turns the numbers of sets, monsters, people, mounts, pets, wings and things into descriptions of
 * how they look, and paints such looks as pictures. The lookups build plain values from fixed
 * tables or from arithmetic on the number, and an unknown number still gets some figure. A
 * player's clothes, weapon and charm are computed apart, yet match because all three go through
 * the same lookOf, styleOf and formOf. For a picture, the parts are added to a Sculpture, the
 * view's scale and the place of the feet are settled, and put draws the result into the Canvas.
 */
#include "engine/draw/DollLooks.h"

#include <algorithm>
#include <iterator>

#include "engine/draw/DollBones.h"

namespace art {

namespace {

constexpr Color kCloths[] = {{62, 118, 196}, {196, 62, 58}, {72, 150, 110}, {120, 82, 176}, {234, 226, 210}, {54, 58, 78}, {222, 146, 54},
    {60, 160, 176}, {160, 52, 96}, {146, 174, 80}};
constexpr Color kSilks[] = {{230, 112, 152}, {112, 170, 224}, {150, 206, 150}, {176, 128, 214}, {250, 244, 236}, {208, 54, 62},
    {250, 186, 96}, {96, 196, 190}, {86, 84, 150}, {244, 168, 196}};

// What players wear comes in eight fashions of colour. Clothes, weapon and charm of one look match.
struct Style {
    Color cloth, trim, metal, light;
};
// The order is part of the look: styleOf picks the row by the number, from look 21 for the first
// to 28 for the last, and round again from 29.
constexpr Style kStyles[] = {
    {{150, 206, 240}, {244, 250, 255}, {176, 222, 250}, {120, 215, 255}},  // frost
    {{224, 84, 36}, {255, 206, 96}, {255, 170, 84}, {255, 120, 50}},  // fire
    {{66, 60, 146}, {200, 190, 252}, {198, 166, 250}, {170, 120, 255}},  // the river of stars
    {{52, 148, 110}, {240, 228, 180}, {150, 232, 184}, {110, 250, 170}},  // jade
    {{242, 138, 172}, {255, 240, 236}, {255, 176, 204}, {255, 140, 190}},  // peach blossom
    {{48, 50, 68}, {240, 196, 92}, {240, 204, 116}, {255, 216, 110}},  // ink and gold
    {{176, 34, 44}, {250, 226, 190}, {236, 110, 100}, {255, 80, 70}},  // cinnabar
    {{238, 238, 246}, {140, 164, 206}, {226, 234, 250}, {226, 240, 255}},  // moonlight
};
constexpr int kFirstFashion = 21, kStyleCount = int(std::size(kStyles));
// Adding 64 keeps the sum from going negative for looks below 21, and as a multiple of 8 it
// changes nothing for the rest. Look 21 gives 64 % 8 = 0, frost; look 5 gives 48 % 8 = 0, frost
// again; look 31 gives 74 % 8 = 2, the river of stars. With a number of rows that doesn't divide
// 64, look 21 would no longer fall on the first.
const Style& styleOf(int look) { return kStyles[(look + 64 - kFirstFashion) % kStyleCount]; }
// The same eight, then again in the next form.
template <class Form, size_t N> Form formOf(const Form (&forms)[N], int look) {
    // Eight looks in a row share a form. Look 21 gives 64 / 8 = 8, and 8 % 4 = 0, the first of
    // four; look 29 gives 72 / 8 = 9, the second; look 5 gives 48 / 8 = 6, the third. The 64 adds
    // 8 whole steps, which drop out as long as N divides 8, as it does for the lists of four here.
    return forms[size_t(look + 64 - kFirstFashion) / kStyleCount % N];
}

// What a set's number says of a player's look; 0: the career's own. The careers' turns, 1 to 4, have looks between the fashions'.
int lookOf(int id) {
    // Looks 21 and 22 are frost and fire in the first form, 31 is the river of stars in the
    // second, and 34 is ink and gold in the second.
    constexpr int kTurns[] = {21, 31, 22, 34};
    const int look = id % FASHIONS;
    // The remainders 1 to 4 are swapped for the turns' looks, and the rest pass through, 0
    // included. That 0 is what playerOf, weaponOf and charmOf test for to keep the career's own
    // things.
    return look >= 1 && look <= int(std::size(kTurns)) ? kTurns[look - 1] : look;
}

// A number below 0 counts as 0, and larger ones go round: 12 gives the third of ten colours. The
// list must not be empty, as count is the divisor.
Color pick(const Color* list, size_t count, int number) { return list[static_cast<size_t>(std::max(number, 0)) % count]; }

// The second value is isPerson, by which addFigurine chooses the half to draw. The person of a
// beast keeps its defaults, as the animal of a demon or folk does below.
Figurine beast(int set, const Animal& animal) { return {set, false, {}, animal}; }
Figurine demon(int set, const Person& person, Arm arm, Color metal = {214, 224, 236}) {
    return {set, true, person, {}, {.arm = arm, .metal = metal}};
}

Figurine folk(int set, const Person& person, Arm arm = Arm::None, Charm charm = Charm::None, Color metal = {214, 224, 236}) {
    return {set, true, person, {}, {.arm = arm, .charm = charm, .metal = metal}};
}

// Each row's first number is the set that monsterOf searches for. An unknown number picks a row by
// its position, so adding, removing or moving rows can change what unknown monsters look like.
const std::vector<Figurine>& monsters() {
    // Built at the first call and kept until the program ends, so the reference handed out stays
    // valid. The language lets this first build happen once, even when several threads arrive
    // together.
    static const std::vector<Figurine> all = {
        demon(35001,
            {.kin = Kin::Ape,
                .cloth = {226, 150, 60},
                .trim = {240, 200, 90},
                .skin = {196, 140, 78},
                .hair = {150, 96, 50},
                .cut = Cut::Wrap,
                .hairdo = Hair::None,
                .size = 0.84f,
                .tail = true},
            Arm::Staff),
        demon(35002, {.cloth = {190, 176, 120}, .trim = {214, 80, 60}, .cut = Cut::Armour, .hat = Hat::Helmet}, Arm::Spear),
        beast(35003, {.beast = Beast::Crane, .coat = {250, 250, 255}, .other = {60, 60, 76}, .size = 1.2f}),
        beast(35004, {.beast = Beast::Mouse, .coat = {170, 140, 112}, .size = 1.5f}),
        beast(35005, {.beast = Beast::Wolf, .coat = {124, 130, 146}, .size = 1.5f}),
        beast(35006, {.beast = Beast::Snake, .coat = {106, 186, 84}, .other = {226, 236, 160}, .size = 1.5f}),
        demon(35007,
            {.cloth = {110, 84, 70},
                .trim = {150, 44, 40},
                .under = {150, 140, 130},
                .skin = {226, 180, 140},
                .cut = Cut::Coat,
                .hairdo = Hair::Short,
                .hat = Hat::Band,
                .beard = 1},
            Arm::Saber),
        demon(35008,
            {.kin = Kin::Mouse, .cloth = {84, 96, 84}, .trim = {196, 160, 90}, .skin = {150, 142, 140}, .hairdo = Hair::None, .size = 0.9f},
            Arm::Rake),
        demon(35009,
            {.kin = Kin::Boar,
                .cloth = {122, 74, 84},
                .trim = {190, 150, 80},
                .skin = {214, 160, 150},
                .cut = Cut::Wrap,
                .hairdo = Hair::Tufts,
                .girth = 1.3f},
            Arm::Axe),
        demon(35010,
            {.kin = Kin::Bear,
                .cloth = {150, 50, 46},
                .trim = {230, 180, 80},
                .skin = {86, 74, 78},
                .cut = Cut::Armour,
                .hairdo = Hair::None,
                .size = 1.06f,
                .girth = 1.35f},
            Arm::Axe),
        demon(35011,
            {.kin = Kin::Deer,
                .lady = true,
                .cloth = {214, 150, 96},
                .trim = {250, 236, 200},
                .skin = {232, 184, 130},
                .cut = Cut::Gown,
                .hairdo = Hair::None},
            Arm::Staff),
        demon(35012,
            {.kin = Kin::Ape,
                .cloth = {70, 110, 150},
                .trim = {230, 90, 60},
                .skin = {92, 120, 150},
                .hair = {240, 240, 240},
                .cut = Cut::Rags,
                .hairdo = Hair::Tufts,
                .size = 1.02f,
                .girth = 1.25f},
            Arm::None),
        beast(35013, {.beast = Beast::Scorpion, .coat = {140, 96, 72}, .other = {210, 150, 84}, .size = 1.35f}),
        beast(35014, {.beast = Beast::Golem, .coat = {150, 148, 152}, .other = {110, 150, 84}, .size = 1.25f}),
        beast(35015, {.beast = Beast::Tiger, .coat = {242, 166, 72}, .size = 1.55f}),
        beast(35016, {.beast = Beast::Crystal, .coat = {120, 150, 176}, .other = {130, 220, 255}, .size = 1.25f}),
        demon(35017,
            {.kin = Kin::Wolf,
                .cloth = {86, 70, 110},
                .trim = {200, 190, 200},
                .skin = {138, 142, 158},
                .cut = Cut::Armour,
                .hairdo = Hair::None,
                .tail = true},
            Arm::Saber),
        demon(35018,
            {.kin = Kin::Shrimp,
                .cloth = {70, 130, 170},
                .trim = {230, 200, 120},
                .skin = {240, 130, 96},
                .cut = Cut::Armour,
                .hairdo = Hair::None},
            Arm::Spear),
        beast(35019, {.beast = Beast::Crab, .coat = {226, 92, 66}, .other = {250, 200, 150}, .size = 1.5f}),
        demon(35020,
            {.kin = Kin::Fish,
                .cloth = {50, 90, 130},
                .trim = {90, 210, 200},
                .skin = {96, 170, 170},
                .hair = {214, 70, 60},
                .cut = Cut::Wrap,
                .hairdo = Hair::Tufts,
                .girth = 1.1f},
            Arm::Blades, {150, 230, 230}),
        demon(35021,
            {.kin = Kin::Skull, .cloth = {104, 96, 110}, .trim = {150, 60, 56}, .skin = {232, 226, 206}, .cut = Cut::Rags, .hairdo = Hair::None},
            Arm::Saber),
        demon(35022,
            {.kin = Kin::Skull,
                .cloth = {70, 90, 90},
                .trim = {190, 150, 80},
                .skin = {232, 226, 206},
                .cut = Cut::Tunic,
                .hairdo = Hair::None,
                .hat = Hat::Band},
            Arm::Bow),
        beast(35023, {.beast = Beast::Bat, .coat = {96, 70, 110}, .other = {190, 80, 90}, .size = 1.4f}),
        beast(35024, {.beast = Beast::Ghost, .coat = {180, 206, 240}, .other = {220, 236, 255}, .size = 1.25f}),
        demon(35025,
            {.kin = Kin::Skull,
                .cloth = {84, 66, 116},
                .trim = {120, 220, 190},
                .skin = {232, 226, 206},
                .hair = {210, 210, 220},
                .cut = Cut::Robe,
                .hairdo = Hair::None,
                .hat = Hat::Gauze,
                .beard = 2},
            Arm::Staff, {120, 240, 200}),
        demon(35026,
            {.lady = true, .cloth = {236, 236, 246}, .trim = {150, 170, 200}, .skin = {226, 230, 240}, .cut = Cut::Gown, .hairdo = Hair::Loose},
            Arm::Fan),
        beast(35027, {.beast = Beast::Fox, .coat = {248, 240, 236}, .other = {250, 180, 190}, .light = {90, 190, 230}, .size = 1.6f}),
        demon(35030,
            {.kin = Kin::Bull,
                .cloth = {70, 60, 84},
                .trim = {226, 90, 60},
                .skin = {120, 100, 150},
                .cut = Cut::Armour,
                .hairdo = Hair::None,
                .girth = 1.3f,
                .cape = true},
            Arm::Saber, {250, 160, 110}),
        beast(35031, {.beast = Beast::Flower, .coat = {226, 70, 120}, .other = {250, 226, 160}, .size = 1.3f}),
        beast(35032, {.beast = Beast::Eagle, .coat = {246, 196, 80}, .other = {190, 110, 50}, .size = 1.35f}),
        demon(35033,
            {.kin = Kin::Bull,
                .cloth = {150, 44, 40},
                .trim = {240, 190, 84},
                .skin = {110, 76, 66},
                .cut = Cut::Armour,
                .hairdo = Hair::None,
                .girth = 1.45f,
                .cape = true},
            Arm::Blades, {240, 214, 150}),
        beast(35034, {.beast = Beast::Hydra, .coat = {76, 150, 130}, .other = {230, 220, 160}, .size = 1.15f}),
        demon(35035,
            {.kin = Kin::Lizard,
                .cloth = {90, 44, 110},
                .trim = {250, 190, 90},
                .skin = {130, 190, 130},
                .cut = Cut::Robe,
                .hairdo = Hair::None,
                .hat = Hat::Crown,
                .girth = 1.2f,
                .cape = true},
            Arm::Staff, {220, 130, 255}),
        demon(35036,
            {.kin = Kin::Ape,
                .cloth = {236, 180, 70},
                .trim = {206, 50, 44},
                .skin = {206, 146, 76},
                .hair = {170, 104, 50},
                .cut = Cut::Armour,
                .hairdo = Hair::None,
                .hat = Hat::Feathers,
                .cape = true,
                .tail = true},
            Arm::Staff, {250, 206, 120}),
        demon(35037,
            {.lady = true,
                .cloth = {246, 246, 255},
                .trim = {190, 60, 90},
                .skin = {240, 236, 246},
                .hair = {60, 50, 84},
                .cut = Cut::Gown,
                .hairdo = Hair::Loose,
                .hat = Hat::Crown},
            Arm::Sword, {220, 200, 255}),
        demon(35038,
            {.kin = Kin::Bull,
                .cloth = {58, 64, 86},
                .trim = {110, 220, 196},
                .skin = {104, 116, 138},
                .cut = Cut::Armour,
                .hairdo = Hair::None,
                .size = 1.06f,
                .girth = 1.35f},
            Arm::Spear, {170, 236, 220}),
        beast(35039, {.beast = Beast::Lion, .coat = {240, 180, 90}, .other = {206, 60, 46}, .size = 1.5f}),
        demon(35040, {.cloth = {214, 56, 48}, .trim = {250, 206, 110}, .cut = Cut::Wrap, .hairdo = Hair::Buns, .size = 0.84f}, Arm::Spear,
            {255, 150, 60}),
        demon(40050, {.cloth = {62, 118, 196}, .trim = {238, 188, 92}, .cut = Cut::Coat, .hairdo = Hair::Tail, .cape = true}, Arm::Sword,
            {176, 222, 250}),
        demon(40051, {.lady = true, .cloth = {230, 112, 152}, .trim = {252, 220, 160}, .cut = Cut::Gown, .hairdo = Hair::Buns}, Arm::Fan,
            {250, 226, 232}),
    };
    return all;
}

// Which of them stand for the monsters by their own numbers.
constexpr int kSets[][2] = {
    {30001, 35001},
    {30002, 35002},
    {30003, 35003},
    {30101, 35004},
    {30102, 35005},
    {30103, 35006},
    {30104, 35007},
    {30105, 35008},
    {30106, 35009},
    {30107, 35010},
    {30108, 35011},
    {30201, 35012},
    {30202, 35013},
    {30203, 35014},
    {30204, 35015},
    {30205, 35016},
    {30301, 35017},
    {30302, 35007},
    {30303, 35018},
    {30304, 35019},
    {30305, 35020},
    {30401, 35021},
    {30402, 35022},
    {30403, 35023},
    {30404, 35024},
    {30405, 35025},
    {30406, 35015},
    {30407, 35026},
    {30501, 35027},
    {30502, 35001},
    {30503, 35032},
    {40001, 35030},
    {40002, 35031},
    {40003, 35033},
    {40004, 35034},
    {40005, 35035},
    {40006, 35036},
    {40011, 35037},
    {31050, 35021},
    {31051, 35013},
    {31052, 35020},
    {31053, 35040},
    {31054, 35016},
    {31055, 35015},
    {31056, 35012},
    {31057, 35017},
    {31058, 35007},
    {31059, 35018},
    {31060, 35019},
    {31061, 35020},
    {31062, 35026},
    {31063, 35018},
    {31064, 35024},
    {31065, 35001},
    {31066, 35012},
    {31067, 35021},
    {31068, 35021},
    {31069, 35022},
    {31070, 35025},
    {31071, 35014},
    {31072, 35023},
    {31073, 35016},
    {31074, 35025},
    {31075, 35015},
    {31076, 35014},
    {31077, 35024},
    {31078, 35022},
    {31079, 35038},
    {31080, 35024},
    {31081, 35016},
    {31082, 35021},
    {31091, 35039},
    {31092, 35027},
    {39000, 35007},
    {39001, 35030},
    {39002, 35025},
    {39003, 35038},
    {39100, 35004},
    {39101, 35015},
    {39102, 35010},
    {39103, 35030},
    {39104, 35017},
    {39110, 35027},
    {39111, 35015},
    {39112, 35008},
    {39113, 35033},
    {39114, 35030},
    {39120, 35019},
    {39121, 35039},
    {39122, 35040},
    {39123, 35034},
    {39124, 35015},
    {39130, 35032},
    {39131, 35020},
    {39132, 35033},
    {39133, 35013},
    {39134, 35036},
    {39201, 35020},
    {39202, 35033},
    {39203, 35022},
    {39204, 35025},
    {39205, 35026},
    {39206, 35035},
    {39301, 35014},
    {39302, 35015},
    {39303, 35012},
    {39304, 35034},
    {39400, 35021},
    {39401, 35034},
    {39402, 35034},
    {39403, 35035},
    {39404, 35036},
    {39501, 35026},
    {39502, 35025},
    {39503, 35017},
    {39504, 35027},
    {39505, 35011},
    {39506, 35039},
    {39507, 35039},
    {39508, 35032},
    {39600, 35039},
    {39601, 35040},
    {39602, 35039},
    {39603, 35034},
    {39701, 35011},
    {39702, 35038},
    {39703, 35009},
    {39704, 35015},
    {39711, 35003},
    {39712, 35039},
    {39713, 35015},
    {39714, 35034},
    {38001, 35008},
    {38002, 35033},
    {38003, 35030},
    {38004, 35013},
    {38005, 35039},
    {38006, 35010},
    {38007, 35026},
    {38011, 35002},
    {38012, 35015},
    {38013, 35035},
    {38021, 35026},
    {38022, 35037},
    {38031, 35020},
    {38032, 35018},
    {38041, 35024},
    {38042, 35025},
    {38051, 35012},
    {38052, 35035},
    {38061, 35002},
    {38062, 35033},
    {38063, 35034},
    {38071, 35014},
    {38072, 35034},
    {38091, 35017},
    {38092, 35031},
    {38081, 35021},
    {38082, 35035},
    {38101, 35014},
    {38102, 35033},
    {40016, 35007},
    {40018, 35011},
    {47001, 35016},
    {47002, 35016},
    {47003, 35016},
    {80101, 35016},
    {80102, 35021},
    {80103, 35025},
    {80121, 35030},
    {80122, 35008},
    {80123, 35033},
    {80124, 35034},
    {80125, 35035},
    {80126, 35035},
    {80127, 35033},
    {91145, 35001},
    {99980, 35036},
    {99982, 35037},
};

// Works as monsters does, and here too the place of a row matters to unknown numbers. The rows are
// all made by folk, so isPerson holds for each.
const std::vector<Figurine>& npcs() {
    constexpr Color white{240, 240, 246}, black{38, 34, 48};
    static const std::vector<Figurine> all = {
        folk(10501, {.cloth = {244, 240, 232}, .trim = {120, 160, 210}, .hair = white, .cut = Cut::Robe, .beard = 2}, Arm::Brush),
        folk(10502,
            {.cloth = {70, 110, 170},
                .trim = {240, 190, 84},
                .skin = {226, 170, 130},
                .cut = Cut::Armour,
                .hat = Hat::Helmet,
                .girth = 1.2f,
                .beard = 1,
                .cape = true},
            Arm::Sword),
        folk(10503, {.cloth = {96, 150, 90}, .trim = {230, 190, 90}, .skin = {140, 190, 150}, .cut = Cut::Armour, .hat = Hat::Horns},
            Arm::Axe),
        folk(10504, {.cloth = {170, 80, 60}, .trim = {230, 190, 90}, .skin = {226, 140, 120}, .cut = Cut::Armour, .hat = Hat::Horns},
            Arm::Spear),
        folk(10505,
            {.cloth = {200, 50, 48}, .trim = {244, 200, 96}, .under = {250, 240, 220}, .cut = Cut::Robe, .hairdo = Hair::None, .hat = Hat::Lotus},
            Arm::Staff, Charm::None, {250, 206, 120}),
        folk(10506, {.cloth = {150, 110, 80}, .trim = {226, 200, 150}, .cut = Cut::Rags, .hairdo = Hair::Short, .girth = 1.25f, .beard = 1},
            Arm::None, Charm::Gourd, {206, 132, 62}),
        folk(10507, {.lady = true, .cloth = {180, 150, 230}, .trim = {255, 226, 170}, .cut = Cut::Gown, .hairdo = Hair::Buns}, Arm::None,
            Charm::Lotus, {255, 180, 206}),
        folk(10511,
            {.cloth = {140, 90, 60},
                .trim = {236, 190, 90},
                .hair = {200, 200, 206},
                .cut = Cut::Robe,
                .hat = Hat::Gauze,
                .girth = 1.2f,
                .beard = 2}),
        folk(10512, {.lady = true, .cloth = {250, 180, 196}, .trim = {250, 240, 220}, .cut = Cut::Gown, .hairdo = Hair::Long}, Arm::Fan,
            Charm::None, {255, 230, 236}),
        folk(10513,
            {.kin = Kin::Boar,
                .cloth = {54, 60, 84},
                .trim = {220, 170, 80},
                .skin = {240, 190, 180},
                .cut = Cut::Coat,
                .hairdo = Hair::None,
                .hat = Hat::Band,
                .girth = 1.45f},
            Arm::Rake),
        folk(10514, {.cloth = {110, 140, 150}, .trim = {90, 80, 80}, .cut = Cut::Tunic, .hairdo = Hair::Short, .hat = Hat::Band}),
        folk(10515,
            {.cloth = {210, 150, 70}, .trim = {150, 60, 50}, .hair = white, .cut = Cut::Robe, .hat = Hat::Gauze, .size = 0.8f, .beard = 2},
            Arm::Staff),
        folk(10516,
            {.kin = Kin::Ape,
                .cloth = {240, 184, 70},
                .trim = {200, 50, 44},
                .skin = {206, 146, 76},
                .hair = {170, 104, 50},
                .cut = Cut::Wrap,
                .hairdo = Hair::None,
                .hat = Hat::Band,
                .tail = true},
            Arm::Staff, Charm::None, {250, 206, 120}),
        folk(10517, {.cloth = {120, 96, 60}, .trim = {210, 170, 110}, .cut = Cut::Coat, .hat = Hat::Straw, .beard = 1}, Arm::Bow),
        folk(10518, {.cloth = {226, 180, 90}, .trim = {90, 130, 190}, .cut = Cut::Armour, .hat = Hat::Helmet, .cape = true}, Arm::Staff),
        folk(10521, {.cloth = {110, 60, 120}, .trim = {240, 200, 100}, .cut = Cut::Robe, .hat = Hat::Gauze, .beard = 2}, Arm::None,
            Charm::Scroll, {250, 236, 200}),
        folk(10522, {.cloth = {240, 190, 60}, .trim = {200, 60, 50}, .cut = Cut::Robe, .hat = Hat::Crown, .girth = 1.1f, .beard = 1}),
        folk(10523, {.cloth = {80, 110, 120}, .trim = {230, 226, 210}, .hair = {170, 170, 180}, .cut = Cut::Robe, .beard = 2}, Arm::Fan),
        folk(10524,
            {.cloth = {226, 200, 120},
                .trim = {110, 70, 50},
                .skin = {250, 220, 170},
                .cut = Cut::Armour,
                .hat = Hat::Helmet,
                .girth = 1.15f,
                .beard = 2,
                .cape = true},
            Arm::Blades),
        folk(10525,
            {.cloth = {60, 62, 76},
                .trim = {220, 170, 80},
                .skin = {130, 100, 90},
                .cut = Cut::Armour,
                .hat = Hat::Helmet,
                .girth = 1.2f,
                .beard = 1,
                .cape = true},
            Arm::Spear),
        folk(10526,
            {.cloth = {96, 150, 110}, .trim = {236, 226, 190}, .hair = {120, 120, 130}, .cut = Cut::Robe, .hat = Hat::Gauze, .beard = 1},
            Arm::None, Charm::Gourd, {120, 190, 110}),
        folk(10527,
            {.cloth = {130, 84, 60},
                .trim = {90, 70, 66},
                .skin = {220, 160, 120},
                .cut = Cut::Wrap,
                .hairdo = Hair::Short,
                .hat = Hat::Band,
                .girth = 1.3f,
                .beard = 1},
            Arm::Axe),
        folk(10528, {.cloth = {60, 80, 130}, .trim = {200, 60, 56}, .cut = Cut::Tunic, .hat = Hat::Gauze}, Arm::Saber),
        folk(10529, {.cloth = {170, 60, 60}, .trim = {250, 210, 120}, .cut = Cut::Coat, .beard = 1, .cape = true}, Arm::None, Charm::Scroll,
            {250, 230, 190}),
        folk(10530, {.cloth = {236, 236, 240}, .trim = {90, 160, 200}, .cut = Cut::Armour, .hairdo = Hair::Tail}, Arm::Staff),
        folk(10531, {.cloth = {110, 140, 120}, .trim = {200, 180, 130}, .cut = Cut::Tunic, .hat = Hat::Straw}, Arm::Staff),
        folk(10532, {.cloth = {150, 120, 90}, .trim = {200, 180, 130}, .cut = Cut::Tunic, .hat = Hat::Straw, .beard = 1}, Arm::Axe),
        folk(10533,
            {.lady = true, .cloth = {250, 250, 255}, .trim = {240, 200, 110}, .cut = Cut::Gown, .hairdo = Hair::Long, .hat = Hat::Veil},
            Arm::None, Charm::Lotus, {255, 220, 230}),
        folk(10534,
            {.cloth = {70, 90, 130},
                .trim = {190, 150, 90},
                .skin = {150, 170, 190},
                .hair = {206, 70, 56},
                .cut = Cut::Tunic,
                .hairdo = Hair::Tufts,
                .hat = Hat::Band,
                .girth = 1.15f,
                .beard = 2},
            Arm::Blades),
        folk(10535, {.cloth = {120, 96, 170}, .trim = {240, 226, 180}, .hair = black, .cut = Cut::Robe, .beard = 2}, Arm::Brush),
    };
    return all;
}

}  // namespace

// Builds the clothes for a set number. An even number of hundreds means a lady and an odd one a
// man, so 100 is his and 200 hers; lookOf reads the rest.
Person playerOf(int id) {
    const bool lady = id / 100 % 2 == 0;
    const int look = lookOf(id);
    Person p;
    p.lady = lady;
    // These are the career's own clothes. What isn't set here keeps Person's defaults. Cloth and
    // trim are overwritten below when the number names a fashion, while a lady's under stays the
    // same in every look.
    if (lady) p.hairdo = Hair::Buns, p.cut = Cut::Gown, p.cloth = kSilks[0], p.trim = {252, 220, 160}, p.under = {255, 244, 246};
    else p.hairdo = Hair::Tail, p.cloth = kCloths[0], p.trim = {238, 188, 92};
    if (!look) return p;
    constexpr Cut kMen[] = {Cut::Coat, Cut::Armour, Cut::Robe, Cut::Tunic}, kLadies[] = {Cut::Gown, Cut::Robe, Cut::Armour, Cut::Tunic};
    constexpr Hat kHats[] = {Hat::None, Hat::Band, Hat::Crown, Hat::None, Hat::Feathers};
    p.cut = formOf(lady ? kLadies : kMen, look);
    p.cloth = styleOf(look).cloth;
    p.trim = styleOf(look).trim;
    // The hat goes by 5 and the hair by 3, neither of which fits evenly into the 8 colours, so two
    // looks of one fashion can still differ. In frost, look 21 gives 21 % 5 = 1, a band, and look
    // 29 gives 4, feathers.
    p.hat = kHats[look % 5];
    // Where the look can't be divided by 3, a lady has long hair and a man a tail. Where it can,
    // they change over: the man has it long and the lady wears buns. Look 22 is the first case, 21
    // the second.
    p.hairdo = lady == (look % 3 != 0) ? Hair::Long : lady ? Hair::Buns : Hair::Tail;
    // Depends on the cut, so it has to come after formOf. For a man in frost, look 21 is a coat
    // and has a cape, while look 37 is a robe and has none.
    p.cape = p.cut == Cut::Armour || p.cut == Cut::Coat;
    return p;
}

// Uses the same look and the same test for a lady as playerOf, so a weapon matches the clothes
// whose number leaves the same look. 300 and 100 are a man's, 400 and 200 a lady's.
Weapon weaponOf(int id) {
    const int look = lookOf(id);
    const bool lady = id / 100 % 2 == 0;
    if (!look && lady) return {.arm = Arm::Fan, .metal = {250, 226, 232}, .grip = {214, 92, 132}};
    if (!look) return {};
    constexpr Arm kMen[] = {Arm::Sword, Arm::Saber, Arm::Spear, Arm::Axe}, kLadies[] = {Arm::Fan, Arm::Ring, Arm::Bow, Arm::Brush};
    const Style& style = styleOf(look);
    // The form gives the kind and the style its colours: look 29 is a saber for a man and a ring
    // for a lady, both in frost. The light makes addArm lay a bright line along a blade, and size
    // 1.12 makes the blade 12 percent longer than at size 1.
    return {.arm = formOf(lady ? kLadies : kMen, look), .metal = style.metal, .grip = style.cloth, .light = style.light, .size = 1.12f};
}

Weapon charmOf(int id) {
    const int look = lookOf(id);
    const bool lady = id / 100 % 2 == 0;
    Weapon w{.arm = Arm::None,
        .charm = lady ? Charm::Lotus : Charm::Gourd,
        .metal = lady ? Color{255, 170, 196} : Color{206, 132, 62},
        .grip = {150, 70, 60}};
    if (!look) return w;
    constexpr Charm kMen[] = {Charm::Case, Charm::Shield, Charm::Scroll, Charm::Mirror},
                    kLadies[] = {Charm::Bell, Charm::Lantern, Charm::Umbrella, Charm::Flute};
    w.charm = formOf(lady ? kLadies : kMen, look);
    // The body lies two fifths of the way from the cloth to the metal. In frost that is about
    // {160, 212, 244}, from {150, 206, 240} and {176, 222, 250}.
    w.metal = mix(styleOf(look).cloth, styleOf(look).metal, 0.4f);
    w.grip = styleOf(look).trim;
    return w;
}

// Goes in three steps: kSets translates a monster's number into a set, the table is searched for
// that set, and failing that a row is borrowed and recoloured. A set's own number works as well,
// as with 40050, which has no row in kSets.
Figurine monsterOf(int id) {
    // The loop runs on with the new id after a match. That changes nothing while no set is also a
    // first number in kSets; if one were, a later row would translate it again.
    for (const auto& [bid, set] : kSets)
        if (bid == id) id = set;
    const auto& all = monsters();
    for (const Figurine& look : all)
        if (look.set == id) return look;
    // Copies a row, so the shared table stays as it is. The product wraps in 32 bits and spreads
    // neighbouring numbers over the rows, and the same number gets the same row each time. The
    // copy keeps the borrowed row's set.
    Figurine other = all[static_cast<uint32_t>(id) * 2654435761u % all.size()];
    other.person.cloth = pick(kCloths, std::size(kCloths), id);
    // The coat moves two fifths toward the new colour, where the cloth is replaced outright, so an
    // animal still shows something of its own colour.
    other.animal.coat = mix(other.animal.coat, pick(kCloths, std::size(kCloths), id), 0.4f);
    return other;
}

// Searches by the number itself, without the translation monsterOf has, and borrows a row for
// unknown ones in the same way. The animal half needs no new colour, as the table holds people
// alone.
Figurine npcOf(int id) {
    const auto& all = npcs();
    for (const Figurine& look : all)
        if (look.set == id) return look;
    Figurine other = all[static_cast<uint32_t>(id) * 2654435761u % all.size()];
    other.person.cloth = pick(kCloths, std::size(kCloths), id);
    return other;
}

// Mounts have no set numbers: their place in the table is their number, starting at 1. The rows
// name no fields, so {0, 0, 0, 0} fills the light, with alpha 0, to reach the size behind it.
Animal mountOf(int id) {
    constexpr Animal kMounts[] = {
        {Beast::Dog, {240, 190, 110}, {255, 246, 226}},
        {Beast::Ox, {96, 80, 100}, {210, 196, 180}},
        {Beast::Unicorn, {244, 242, 250}, {180, 170, 240}},
        {Beast::Tiger, {242, 166, 72}, {250, 244, 234}, {0, 0, 0, 0}, 1.6f},
        {Beast::Qilin, {84, 176, 166}, {250, 206, 110}},
        {Beast::Lion, {240, 180, 90}, {190, 90, 50}, {0, 0, 0, 0}, 1.55f},
        {Beast::Carp, {240, 106, 70}, {255, 244, 236}, {0, 0, 0, 0}, 1.3f},
        {Beast::Turtle, {84, 140, 110}, {190, 200, 150}, {0, 0, 0, 0}, 1.3f},
        {Beast::Cloud, {255, 255, 255}, {196, 214, 240}},
        {Beast::Disc, {240, 120, 160}, {255, 220, 120}},
        {Beast::Blade, {206, 224, 244}, {150, 60, 50}},
        {Beast::Leaf, {110, 190, 90}, {150, 110, 60}},
    };
    // 1 is the dog and 12 the leaf; 13 starts over at the dog, and 0 or less counts as 1.
    Animal mount = kMounts[static_cast<size_t>(std::max(id - 1, 0)) % std::size(kMounts)];
    mount.saddled = true;
    return mount;
}

// Searches the babies by number first and takes everything else from pets by position. Without
// that order 51 would land on (51 - 1) % 16 = 2, the wolf, instead of the baby in red.
Figurine petOf(int id) {
    constexpr Color fire{255, 150, 60};
    // The rows are found by position and their set numbers aren't compared, so the row with set n
    // must stay the nth.
    static const Figurine pets[] = {
        demon(1, {.cloth = {226, 60, 56}, .trim = {250, 206, 110}, .cut = Cut::Wrap, .hairdo = Hair::Buns, .size = 0.86f}, Arm::Ring, fire),
        beast(2, {.beast = Beast::Mouse, .coat = {250, 248, 252}, .other = {255, 214, 224}, .size = 1.2f}),
        beast(3, {.beast = Beast::Wolf, .coat = {70, 72, 90}, .other = {220, 224, 236}, .size = 1.2f}),
        demon(4,
            {.cloth = {110, 60, 50}, .trim = {200, 160, 90}, .skin = {190, 110, 80}, .cut = Cut::Wrap, .hairdo = Hair::None, .size = 1.05f},
            Arm::Spear, fire),
        beast(5, {.beast = Beast::Fox, .coat = {250, 140, 70}, .size = 1.25f}),
        beast(6, {.beast = Beast::Crane, .coat = {70, 120, 190}, .other = {240, 210, 120}, .size = 1.3f}),
        beast(7, {.beast = Beast::Lion, .coat = {214, 60, 50}, .other = {250, 206, 110}, .size = 1.2f}),
        beast(8, {.beast = Beast::Crane, .coat = {255, 255, 255}, .other = {90, 100, 130}, .size = 1.05f}),
        demon(9,
            {.kin = Kin::Ape,
                .cloth = {150, 200, 240},
                .trim = {255, 255, 255},
                .skin = {240, 248, 255},
                .cut = Cut::Wrap,
                .hairdo = Hair::None,
                .size = 1.05f},
            Arm::Staff, {190, 230, 255}),
        beast(10, {.beast = Beast::Turtle, .coat = {100, 160, 120}, .other = {200, 210, 160}}),
        beast(11, {.beast = Beast::Lion, .coat = {120, 180, 170}, .other = {70, 110, 150}, .size = 1.15f}),
        beast(12, {.beast = Beast::Qilin, .coat = {130, 190, 240}, .other = {255, 220, 130}, .size = 0.74f}),
        demon(13,
            {.cloth = {240, 120, 50}, .trim = {200, 44, 40}, .hair = {196, 60, 40}, .cut = Cut::Wrap, .hairdo = Hair::Tufts, .size = 0.84f},
            Arm::Spear, fire),
        demon(14, {.lady = true, .cloth = {110, 190, 230}, .trim = {250, 240, 210}, .cut = Cut::Gown, .hairdo = Hair::Buns, .size = 0.88f},
            Arm::Staff, {170, 230, 250}),
        demon(15,
            {.kin = Kin::Ape,
                .cloth = {236, 180, 70},
                .trim = {206, 50, 44},
                .skin = {206, 146, 76},
                .cut = Cut::Wrap,
                .hairdo = Hair::None,
                .hat = Hat::Band,
                .size = 0.8f,
                .tail = true},
            Arm::Staff, {250, 206, 120}),
        beast(16, {.beast = Beast::Tiger, .coat = {246, 180, 90}, .size = 1.15f}),
    };
    static const Figurine babies[] = {
        folk(51, {.cloth = {236, 80, 66}, .trim = {252, 214, 110}, .cut = Cut::Wrap, .hairdo = Hair::Tufts, .size = 0.62f, .girth = 1.25f},
            Arm::None, Charm::Bell, {250, 206, 110}),
        folk(52, {.cloth = {250, 196, 80}, .trim = {206, 56, 46}, .cut = Cut::Coat, .hairdo = Hair::Buns, .size = 0.66f, .girth = 1.25f},
            Arm::None, Charm::Orb, {255, 220, 110}),
        folk(53,
            {.cloth = {92, 150, 226},
                .trim = {255, 226, 140},
                .cut = Cut::Coat,
                .hairdo = Hair::Knot,
                .hat = Hat::Band,
                .size = 0.72f,
                .girth = 1.15f},
            Arm::None, Charm::Scroll, {250, 236, 200}),
        folk(61,
            {.lady = true, .cloth = {255, 170, 190}, .trim = {255, 244, 220}, .cut = Cut::Wrap, .hairdo = Hair::Buns, .size = 0.62f, .girth = 1.25f},
            Arm::None, Charm::Lotus, {255, 196, 214}),
        folk(62,
            {.lady = true,
                .cloth = {150, 214, 190},
                .trim = {250, 240, 210},
                .cut = Cut::Gown,
                .hairdo = Hair::Tufts,
                .size = 0.66f,
                .girth = 1.15f},
            Arm::None, Charm::Flute, {210, 240, 200}),
        folk(63,
            {.lady = true,
                .cloth = {190, 150, 240},
                .trim = {255, 230, 160},
                .cut = Cut::Gown,
                .hairdo = Hair::Buns,
                .hat = Hat::Crown,
                .size = 0.72f},
            Arm::None, Charm::Lantern, {255, 220, 150}),
    };
    for (const Figurine& baby : babies)
        if (baby.set == id) return baby;
    constexpr int kFirst = 5;  // the fox that new players are shown: set 22200
    // 17 starts over at the first pet, and 54, which is no baby, gives (54 - 1) % 16 = 5, the
    // crane with set 6.
    return pets[static_cast<size_t>((id > 0 ? id : kFirst) - 1) % std::size(pets)];
}

// Shape and colours go round at different lengths, 5 and 6, so a pair of them doesn't come back
// before number 31, and every five numbers add 0.06 to the size. Number 7 has look 6: shape 1, the
// first colours, size 1.06. 0 and less count as 1.
Wings wingsOf(int id) {
    constexpr Color kPairs[][2] = {{{244, 248, 255}, {150, 190, 240}}, {{120, 200, 255}, {70, 90, 190}}, {{190, 240, 230}, {90, 180, 180}},
        {{255, 214, 110}, {255, 130, 60}}, {{190, 250, 214}, {40, 170, 120}}, {{240, 80, 50}, {255, 180, 80}}};
    const int look = std::max(id - 1, 0);
    return {look % 5, kPairs[look % 6][0], kPairs[look % 6][1], 1 + 0.06f * static_cast<float>(look / 5)};
}

// An odd number gives the blue one, an even number the pink one. paintWorn passes the whole set,
// so 20501 is blue.
Animal fairyOf(int id) {
    if (id % 2) return {.beast = Beast::Fairy, .coat = {170, 210, 250}, .other = {90, 110, 200}};
    return {.beast = Beast::Fairy, .coat = {255, 190, 214}, .other = {200, 90, 130}};
}

// Tries exact numbers first, then the range of plants, and then makes something up from the
// number, so a row in kKnown wins over the other two rules.
Object thingOf(int id) {
    struct Known {
        int id;
        Object object;
    };
    constexpr Known kKnown[] = {
        {8510, {Thing::Step, {110, 220, 255}}},
        {8511, {Thing::Crystal, {226, 230, 240}, 1.8f}},
        {8512, {Thing::Crystal, {230, 60, 56}, 1.8f}},
        {8513, {Thing::Crystal, {60, 130, 236}, 1.8f}},
        {8520, {Thing::Step, {255, 255, 255}, 1.3f}},
        {8530, {Thing::PeachTree, {250, 150, 150}, 1.3f}},
        {8531, {Thing::Lingzhi, {196, 80, 60}, 1.3f}},
        {8532, {Thing::Jar, {110, 170, 190}, 1.3f}},
        {8533, {Thing::Chest, {190, 70, 60}, 1.3f}},
        {8534, {Thing::Pill, {250, 190, 70}, 1.2f}},
        {8535, {Thing::Thunder, {180, 200, 255}, 1.2f}},
        {8536, {Thing::Rice, {236, 190, 90}, 1.3f}},
        {8537, {Thing::Shoots, {200, 160, 110}, 1.3f}},
        {8538, {Thing::Herb, {140, 200, 110}, 1.3f}},
        {8539, {Thing::Hive, {230, 170, 70}, 1.3f}},
        {8540, {Thing::Lantern, {230, 70, 60}, 1.2f}},
        {8541, {Thing::Ore, {230, 120, 200}, 1.2f}},
        {8542, {Thing::Talisman, {200, 50, 46}, 1.3f}},
        {8543, {Thing::Peony, {230, 80, 130}, 1.3f}},
        {8562, {Thing::Ore, {110, 200, 240}, 1.3f}},
        {20530, {Thing::Pill, {90, 210, 150}, 2.4f}},
        {20531, {Thing::Pill, {240, 140, 190}, 2.4f}},
        {20532, {Thing::Pill, {255, 196, 70}, 2.4f}},
    };
    for (const Known& known : kKnown)
        if (known.id == id) return known.object;
    if (id >= 8550 && id <= 8561) {  // what is planted: three kinds, each in four stages
        constexpr Thing kPlants[] = {Thing::Peony, Thing::Lingzhi, Thing::PeachTree};
        constexpr Color kColors[] = {{240, 110, 150}, {214, 90, 70}, {250, 150, 150}};
        // Four numbers in a row are one plant growing up. 8557 is 7 past 8550: kind 1, stage 3, a
        // lingzhi of size 0.55 + 0.32 * 3 = 1.51.
        const int kind = (id - 8550) / 4, stage = (id - 8550) % 4;
        // Stage 0 is the same green shoot for all three kinds. Their own colour comes in at stage
        // 1, with the herb, and their own form at stage 2.
        if (stage == 0) return {Thing::Shoots, {140, 190, 110}, 0.6f};
        return {stage == 1 ? Thing::Herb : kPlants[kind], kColors[kind], 0.55f + 0.32f * static_cast<float>(stage)};
    }
    // The id is made unsigned before the remainder is taken, so a negative one can't give a
    // negative Thing. This counts on the enum starting at 0 and having COUNT last.
    return {static_cast<Thing>(static_cast<uint32_t>(id) % static_cast<uint32_t>(Thing::COUNT)), pick(kCloths, std::size(kCloths), id)};
}

// --- Portraits

Figurine figurineOf(const Person& person, const Weapon& weapon) { return {0, true, person, {}, weapon}; }
// Career 2 is the lady, with sets 200 and 400; any other number gives the man's 100 and 300.
Figurine playerOfCareer(int career) { return figurineOf(playerOf(career == 2 ? 200 : 100), weaponOf(career == 2 ? 400 : 300)); }
Figurine figurineOf(const Animal& animal) { return {0, false, {}, animal}; }

// Builds one half or the other, by isPerson. A weapon goes on after the body with the same person
// and pose, which addWeapon needs to find the hands. An animal returns before that, so a weapon in
// its Figurine isn't drawn.
void addFigurine(Sculpture& to, const Figurine& f, const DollPose& pose) {
    if (!f.isPerson) return addAnimal(to, f.animal, pose);
    addPerson(to, f.person, pose);
    if (f.weapon.arm != Arm::None || f.weapon.charm != Charm::None) addWeapon(to, f.weapon, f.person, pose);
}

// As large as it fits into a part of the picture; gives the place of its feet.
static Vec2 fit(const Sculpture& clay, Sculpture::View& view, int w, int h, float part) {
    // Draws once to measure. The pixels of this trial are taken as units of the sculpture, so
    // view.scale must be 1 on entry. left and top tell where the drawing begins, counted from the
    // feet.
    int left = 0, top = 0;
    const Bitmap small = clay.draw(view, left, top);
    // The tighter side decides. A trial of 30 by 60 in a picture of 100 by 100 with part 0.9 gives
    // 3 for the width and 1.5 for the height, and 1.5 stays in the caller's view for the drawing
    // that follows.
    view.scale = std::min(w * part / small.width, h * part / small.height);
    // Puts the feet where the middle of the drawing meets the middle of the picture. With left -15
    // and top -55 in that example, the middle is 25 above the feet, which go to y 50 + 25 * 1.5 =
    // 87.5.
    return {w / 2.f - (left + small.width / 2.f) * view.scale, h / 2.f - (top + small.height / 2.f) * view.scale};
}

// Lays the drawing over what the canvas already holds, with its feet at the given place. The feet
// may lie outside the canvas, as they do far below a portrait of the head; the loops clip what
// doesn't fit.
static void put(Canvas& canvas, const Sculpture& clay, const Sculpture::View& view, Vec2 feet) {
    int left = 0, top = 0;
    const Bitmap drawn = clay.draw(view, left, top);
    const int x0 = int(std::lround(feet.x)) + left, y0 = int(std::lround(feet.y)) + top;
    for (int y = std::max(0, -y0); y < drawn.height && y0 + y < canvas.height(); ++y)
        for (int x = std::max(0, -x0); x < drawn.width && x0 + x < canvas.width(); ++x) {
            const Color c = drawn.at(x, y);
            // The pixel's alpha goes in as the strength and the colour itself is made opaque, or
            // the alpha would count twice.
            if (c.a) canvas.at(x0 + x, y0 + y).over({c.r, c.g, c.b, 255}, c.a / 255.f);
        }
}

// Shows one thing to wear by itself, with the set's hundreds as its family. Each branch builds the
// clay, and some turn the view; scaling and drawing are shared at the end. An unknown family, or
// number 0 for wings, mounts and pets, returns false before the canvas is touched.
bool paintWorn(Canvas& canvas, int set) {
    Sculpture clay;
    Sculpture::View view{.turn = 68, .pitch = 9};
    const int family = set / 100, number = set % 100;
    if (family == 1 || family == 2) {
        Person clothes = playerOf(set);
        clothes.empty = true;
        addPerson(clay, clothes, {Move::Stand, 0.2f});
    } else if (family == 3 || family == 4) {
        // addArm builds along z, so this leans the weapon about 41 degrees from upright toward y.
        // It takes the place of the grip that addWeapon gets from the bones.
        clay.frame = Frame::along({}, {0, 0.66f, 0.75f}, {0, 1, 0});
        view.turn = 12;
        addArm(clay, weaponOf(set));
    } else if (family == 5 || family == 6) {
        const Weapon charm = charmOf(set);
        if (charm.charm == Charm::Case || charm.charm == Charm::Shield || charm.charm == Charm::Flute)
            view.turn = 150;  // made to be seen from the side
        clay.frame = Frame{}.turned(0, 0, -10);
        addCharm(clay, charm);
    } else if (family == 200 && number) {
        view.turn = 90;
        addWings(clay, wingsOf(number), {Move::Stand, 0});
    } else if (family == 205) addAnimal(clay, fairyOf(set), {});
    else if (family == 210 && number) addAnimal(clay, mountOf(number), {});
    else if (family == 221 && number) addFigurine(clay, petOf(number), {});
    else return false;
    // The weapon and charm branches leave their own frame set, so it goes back to the default
    // before anything is drawn.
    clay.frame = {};
    // fit writes the scale into view, so it has to come before put, which uses both. The 0.9
    // leaves a margin of a twentieth on each side in the tighter direction.
    const Vec2 feet = fit(clay, view, canvas.width(), canvas.height(), 0.9f);
    put(canvas, clay, view, feet);
    return true;
}

// Paints a figure standing, on a ground tinted by its own colour or on nothing. People are framed
// by fixed measures, so a head of the usual height sits at the same place in each portrait of a
// kind. Animals are shown whole through fit, whatever portrait asks for.
Bitmap paintPortrait(int w, int h, const Figurine& figurine, Portrait portrait, bool ground) {
    Canvas canvas(w, h);
    const Color own = figurine.isPerson ? figurine.person.cloth : figurine.animal.coat;
    if (ground) {
        const Color far = mix(own, {20, 26, 44, 255}, 0.72f), near = mix(own, {244, 226, 190, 255}, 0.35f);
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x) {
                // The bright centre is at the middle across and two fifths down. At a lower corner
                // dx is near 0.5 and dy near 0.6, so the distance is 0.78 * 1.7 = 1.33 before the
                // cloud is added, and the clamp holds the sum to 1, the far colour.
                const float dx = (x + 0.5f) / w - 0.5f, dy = (y + 0.5f) / h - 0.4f;
                // x and y are divided by w and h, so the cloud keeps its shape in a picture of
                // another size with the same proportions. The set shifts it, so that figures of
                // different sets show different parts of it.
                float d = std::sqrt(dx * dx + dy * dy) * 1.7f + (cloud(x * 90.f / w, y * 150.f / h + figurine.set * 31.f) - 0.5f) * 0.5f;
                canvas.at(x, y).over(mix(near, far, std::clamp(d, 0.f, 1.f)), 1);
            }
    }
    Sculpture clay;
    const DollPose pose{Move::Stand, 0.2f};
    addFigurine(clay, figurine, pose);
    Sculpture::View view{.turn = 68, .pitch = 9};
    float x = w / 2.f, y = 0;  // where the feet are
    if (figurine.isPerson) {
        // The head's middle is about 71 above the ground, a whole figure 96 high.
        const float middle = 71;
        // For the head, 43 units fill the shorter side and the head's middle goes 54 percent down.
        // At 86 by 86 the scale is 2 and the feet lie at 46.4 + 142 = 188.4, far below the edge.
        // Half puts the feet 28 - 4 = 24 units below the edge, and a whole figure has them 4 above
        // it.
        if (portrait == Portrait::Head) view.scale = std::min(w, h) / 43.f, y = h * 0.54f + middle * view.scale;
        else if (portrait == Portrait::Half) view.scale = std::min(w / 58.f, h / 70.f), y = h - 4 * view.scale + 28 * view.scale;
        else view.scale = std::min(w / 60.f, h / 104.f), y = h - 4 * view.scale;
    } else {
        const Vec2 feet = fit(clay, view, w, h, 0.91f);
        x = feet.x, y = feet.y;
    }
    put(canvas, clay, view, {x, y});
    // At a height of 200 these are the last 10 rows, fading from 9.5 / 11 = 0.86 to 0.5 / 11 =
    // 0.05. Below a height of 20, h / 20 is 0 and no row is faded.
    if (portrait == Portrait::Half && !ground)  // it ends softly below
        for (int j = std::max(0, h - h / 20); j < h; ++j)
            for (int i = 0; i < w; ++i) {
                Pixel& p = canvas.at(i, j);
                const float k = (h - j - 0.5f) / (h / 20 + 1.f);
                // Colour shrinks along with the alpha, as it must where it is stored already
                // multiplied by it.
                p = {p.r * k, p.g * k, p.b * k, p.a * k};
            }
    return canvas.bitmap();
}

}  // namespace art
