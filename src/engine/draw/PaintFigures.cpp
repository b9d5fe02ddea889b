/*
 * Paints people, beasts, mounts, wings and smileys from text sketches and brush strokes. For
 * people and beasts a Look decides the rest: small helpers pick from its race, robe colour and
 * variant the head, the dress, the weapon and the colour that "tint" stands for. Each paint
 * function makes a Canvas of its own, lays the parts down from back to front and returns a Bitmap,
 * so the order of its calls is what hides one part behind another. Motion comes from a phase or
 * frame number passed in; nothing is remembered here between calls.
 */
#include "engine/draw/PaintFigures.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/draw/PaintMotifs.h"

namespace art {

namespace {

// A head fills a box of 80 x 80, the face around (40, 42). `back` lies behind the shoulders, `face` takes the skin and
// the features, which shift a little when the head turns, `front` hair and hat.
struct Head {
    // Each part is text for sketch(), measured in the same box, so the four fit together when
    // drawn with the same Place. A part may go past the box, as long hair does, and an empty one
    // draws nothing.
    std::string_view back, face, features, front;
};

// Ears and face are one layer. Their outlines unite, so a single bevel and ink line runs around
// all three.
constexpr std::string_view SKIN = "skin e 20 44 4 6 e 60 44 4 6 M21 36 Q20 18 40 17 Q60 18 59 36 Q60 56 48 64 Q40 69 32 64 Q20 56 21 36";
// "m" makes the second eye, but the glints are set one by one: at 30.6 and 47.4 both sit 1 to the
// left of their pupils at 31.6 and 48.4. Mirrored, they would face each other, and the light would
// seem to come from two sides.
constexpr std::string_view MAN = "white- M24 45 Q31 39 38 45 Q31 49 24 45 m ink- o 31.6 44.4 3 m white- o 30.6 43.2 1 o 47.4 43.2 1 ink- t 2.6 23 43.5 31 39.5 39 45 m t 3.4 22 37 30 33 38 38 m brown- t 1.4 40 48 41.6 53.5 38.6 54 red- t 2.2 34 59 40 60.4 46 59";
// Here, too, the glints are not mirrored: 30.2 and 47.4 are both 1.2 to the left of the pupils.
// They have to follow the "ink-" layer, as later layers cover earlier ones.
constexpr std::string_view WOMAN = "pink- e 27 53 4.4 2.2 m white- M24 45 Q31 37.5 38 45.5 Q31 50.5 24 45 m ink- e 31.4 44.6 3.2 3.8 m white- o 30.2 43 1.3 o 47.4 43 1.3 ink- t 2.8 21.5 42 31 38 39 45 m t 1.8 24 35.5 31 32.8 37 35 m red- e 40 29 1.5 2.6 brown- t 1 40 50 41 53 39.4 53.6 red- M36 58.6 Q40 56.8 44 58.6 Q40 62.6 36 58.6";
constexpr std::string_view OLD = "white- M25 45 Q31 41 37 45 Q31 48 25 45 m ink- o 31.4 44.8 2.4 m white- t 4.6 21 39 30 34 38 39 m brown- t 1.4 24 51 30 52.5 35 51 m t 1.5 40 48 42 54 38 54.6";

// Indexed by the number of the Race, so the entries must stand in the order of that enum, and a
// new race needs its entry at the same position. In these sketches "tint" is the robe colour for a
// person and the fur for a beast, see hideOf().
constexpr Head HEADS[] = {
    // Hero
    {"ink M15 52 Q8 10 40 9 Q72 10 65 52 L60 68 L20 68", SKIN, MAN,
     "ink M19 47 Q15 14 40 13 Q65 14 61 47 Q58 32 50 25 Q46 32 34 25 Q24 32 19 47 t 5 20 36 15 54 19 74 m ink e 40 6 9 8 gold r 32 9 16 6 2 s 2.4 24 8 56 5 red- o 40 12 2"},
    // Lady
    {"ink M13 44 Q6 6 40 7 Q74 6 67 44 L72 92 L8 92", SKIN, WOMAN,
     "ink M18 50 Q12 12 40 12 Q68 12 62 50 Q60 30 40 19 Q20 30 18 50 ink e 20 10 9 11 -30 e 60 10 9 11 30 e 40 3 10 8 gold t 3 20 18 40 11 60 18 gold p 5 40 13 6 3 pink p 6 62 20 8 4.4 gold- o 62 20 2.2 gold s 1.2 18 24 16 40 red o 16 42 2.2"},
    // Monk
    {"", SKIN, MAN, "gold M16 32 Q14 6 40 2 Q66 6 64 32 Q40 22 16 32 red M20 27 L26 8 L33 24 M35 23 L40 3 L45 23 M47 24 L54 8 L60 27 gold- o 40 15 3 o 27 18 2 o 53 18 2 red t 5 17 30 13 50 15 74 m"},
    // Elder
    {"white M15 50 Q8 10 40 9 Q72 10 65 50 L60 72 L20 72", SKIN, OLD,
     "white M19 44 Q17 14 40 13 Q63 14 61 44 Q56 28 40 24 Q24 28 19 44 e 40 6 8 7 jade r 33 9 14 5 2 white M25 53 Q40 58 55 53 Q56 80 40 100 Q24 80 25 53 white- t 5 40 56 30 57 25 68 m red- t 2 36 60 40 61 44 60"},
    // Officer
    {"ink M18 50 Q12 14 40 12 Q68 14 62 50", SKIN, MAN,
     "black M19 34 Q20 6 40 5 Q60 6 61 34 Q40 26 19 34 black r -6 22 26 7 3 r 60 22 26 7 3 gold r 19 27 42 5 2 jade o 40 25 4 ink t 4 36 56 29 58 27 66 m t 5 40 63 39 74 40 86"},
    // Warrior
    {"red t 10 40 6 50 -8 66 -4", SKIN, MAN,
     "tint M16 50 Q12 8 40 7 Q68 8 64 50 L58 64 L55 44 Q56 30 40 28 Q24 30 25 44 L22 64 gold M18 32 Q40 20 62 32 L62 38 Q40 26 18 38 gold M40 2 L47 18 L40 30 L33 18 red o 40 20 3.4"},
    // Ape
    {"tint M8 46 Q4 4 40 4 Q76 4 72 46 L66 74 L14 74", "tint o 14 42 9 m skin- o 14 42 5 m tint M13 44 Q10 9 40 9 Q70 9 67 44 Q66 70 40 73 Q14 70 13 44 skin M19 40 Q20 25 32 28 Q40 36 48 28 Q60 25 61 40 Q64 62 40 69 Q16 62 19 40",
     "sun- e 30 42 6 5 m ink- o 31 42 2.8 m red- t 3.4 21 36 30 33 38 39 m brown- o 38 51 1.3 m brown- t 2 30 59 40 62 50 59", "gold M11 27 Q40 8 69 27 L68 33 Q40 15 12 33 gold p 4 40 15 8 4 red o 40 15 3"},
    // Boar
    {"tint M16 30 Q2 18 2 36 Q4 54 18 50 m", "tint M14 44 Q12 12 40 12 Q68 12 66 44 Q64 72 40 73 Q16 72 14 44",
     "white- e 29 37 5 4 m ink- o 30 37 2.6 m ink- t 4 22 31 30 28 37 33 m pink e 40 54 15 10 wine- e 34 54 2.8 4 m bone M24 62 Q18 58 19 48 Q24 52 29 60 m", "ink M28 16 L33 2 L37 12 L41 -2 L45 12 L50 3 L53 16"},
    // Bull
    {"bone t 14 22 26 0 20 2 -4 m", "tint M14 28 L4 38 L16 42 m tint M18 40 Q16 14 40 14 Q64 14 62 40 L56 62 Q40 80 24 62",
     "sun- M22 36 L36 40 L28 44 m ink- o 31 40.6 2 m ink- t 4 20 32 30 32 38 39 m pink e 40 62 14 9 ink- e 35 61 2.6 3.2 m gold o 40 71 6 h o 40 71 3.6", "red M32 12 Q40 -4 48 12 L44 24 L40 14 L36 24"},
    // Fox
    {"tint M8 2 L14 40 L36 20 m pink- M13 12 L17 32 L28 22 m", "tint M10 36 Q40 4 70 36 L60 54 L40 76 L20 54 white- M14 42 Q30 48 40 74 L22 54 m",
     "sun- M20 38 Q30 33 36 43 Q26 46 20 38 m ink- e 29 40 1.6 4 m ink- t 3 18 36 28 33 37 42 m ink- e 40 70 5 4 red- e 40 28 2 4.4", ""},
    // Tiger
    {"tint o 16 18 11 m white- o 16 18 6 m", "tint M40 9 Q73 10 70 42 Q66 73 40 75 Q14 73 10 42 Q7 10 40 9 white- M40 48 Q62 44 57 63 Q48 73 40 72 Q32 73 23 63 Q18 44 40 48",
     "sun- e 27 37 6 5 m ink- o 28 37 2.6 m ink- t 4 19 31 27 29 36 35 m ink- t 5 12 46 24 47 m t 5 15 58 24 57 m M35 49 L45 49 L40 55 t 2 40 54 34 60 28 58 m", "ink- t 5 31 12 34 22 m t 6 40 10 40 27 t 4 34 26 40 28 46 26"},
    // Dragon
    {"gold t 7 26 20 14 6 16 -10 m t 5 18 8 6 4 2 -4 m leaf M12 30 L-2 26 L6 40 L-4 48 L12 56 m", "tint M16 38 Q16 14 40 13 Q64 14 64 38 L58 58 Q40 78 22 58 tint3- M28 56 Q40 50 52 56 Q40 74 28 56",
     "sun- M20 38 Q30 32 37 41 Q27 46 20 38 m ink- e 30 39 1.8 3.6 m ink- t 4 18 34 29 30 38 37 m ink- e 35 56 2 1.5 m white t 3 28 60 10 64 2 80 m", "white M30 68 Q40 72 50 68 L46 86 L40 96 L34 86 gold t 4 22 26 40 19 58 26"},
    // Fish
    {"tint2 M14 30 L-4 20 L4 40 L-6 52 L14 56 m", "tint M10 44 Q10 10 40 10 Q70 10 70 44 Q70 72 40 72 Q10 72 10 44 tint3- M18 54 Q40 46 62 54 Q58 70 40 70 Q22 70 18 54",
     "white o 24 34 10 m ink- o 25 35 5 m white- o 23 33 1.8 o 53 33 1.8 wine- t 4 24 58 40 63 56 58", "tint2 M28 14 L34 -4 L40 8 L46 -4 L52 14"},
    // Bird
    {"tint t 12 18 30 4 18 -4 22 m t 10 18 44 2 42 -6 50 m", "tint M14 44 Q10 8 40 8 Q70 8 66 44 Q62 70 40 70 Q18 70 14 44 white- M22 30 Q40 18 58 30 Q56 50 40 52 Q24 50 22 30",
     "sun- o 28 37 6 m ink- o 29 37 3 m ink- t 4 18 32 28 29 37 35 m gold M29 45 Q40 38 51 45 Q48 66 38 76 Q40 62 29 45", "red t 8 38 10 30 -4 20 -6 t 8 42 10 42 -8 52 -12 t 7 46 10 54 0 64 0"},
    // Skeleton
    {"iron M12 40 Q8 4 40 4 Q72 4 68 40 L64 60 L16 60", "bone M18 38 Q16 13 40 12 Q64 13 62 38 Q62 50 54 53 L52 70 L28 70 L26 53 Q18 50 18 38",
     "ink- e 30 39 7 8 m M40 46 L44 54 L36 54 glow o 30 40 3 o 50 40 3 red- o 30 40 2.4 m ink- r 33 60 2 10 0 r 39 60 2 10 0 r 45 60 2 10 0", "iron M15 32 Q14 6 40 5 Q66 6 65 32 Q40 20 15 32 gold r 37 0 6 24 2"},
    // Ghost
    {"tint M6 60 Q0 2 40 0 Q80 2 74 60 L70 92 L10 92", "ink M18 42 Q18 14 40 13 Q62 14 62 42 Q60 66 40 70 Q20 66 18 42",
     "glow e 30 41 6 3 e 50 41 6 3 white- M23 38 Q32 36 37 44 Q28 46 23 38 m tint3- t 3 31 56 40 59 49 56", "tint M6 60 Q0 2 40 0 Q80 2 74 60 Q70 22 40 12 Q10 22 6 60 gold t 3 14 40 40 15 66 40"},
    // Spider
    {"ink t 5 20 40 0 24 -10 44 m t 5 20 50 -2 50 -8 70 m t 5 22 30 6 8 -6 10 m", "tint M14 44 Q12 12 40 12 Q68 12 66 44 Q62 72 40 74 Q18 72 14 44",
     "red o 28 38 6 m o 36 27 3.6 m o 22 27 3 m white- o 26 36 1.6 o 50 36 1.6 bone M31 58 Q28 72 36 78 Q38 68 36 58 m", "tint3- t 3 30 16 40 20 50 16"},
    // Rock
    {"grey M14 24 L2 14 L6 36 m", "grey M16 20 L30 8 L52 10 L66 24 L68 50 L56 68 L34 74 L16 62 L10 42 tint2- M16 20 L30 8 L36 20 L24 34 M68 50 L56 68 L50 54",
     "glow o 29 40 6 o 51 40 6 sun- M21 36 L36 41 L27 46 m ink- M28 56 L52 56 L47 63 L33 63", "leaf M24 12 Q30 -2 40 8 Q52 -4 58 14 Q42 18 24 12"},
};
// Catches an entry too many or too few, but not two that have changed places.
static_assert(std::size(HEADS) == size_t(Race::COUNT));

// The upper body under a head, down to y = 150.
constexpr std::string_view ROBE = "skin r 33 56 14 16 4 tint M30 67 Q14 69 9 84 L12 160 L68 160 L71 84 Q66 69 50 67 white M31 66 L40 92 L49 66 L54 68 L43 102 L37 102 L26 68 gold- s 1.6 26 69 38 103 s 1.6 54 69 42 103 "
                                  "wine r 12 132 56 12 2 gold r 32 130 16 16 4 jade o 40 138 4.5 tint M17 71 Q-4 78 -9 116 Q-8 142 16 146 Q32 140 40 124 L40 109 Q26 112 17 104 Q23 92 24 78 m "
                                  "tint2- t 3 -4 118 8 124 26 120 m t 2.4 2 132 14 134 28 128 m tint3 M28 110 L40 108 L40 125 L31 134 Q27 122 28 110 m skin e 40 115 5.5 7";
// One text in several pieces. Each piece but the last ends with a blank, because adjoining
// literals are joined without one and its last number would run into the next word. paintFigure()
// compares against this text to give the wearer a wider hem.
constexpr std::string_view GOWN = "skin r 34 56 12 18 4 M24 76 Q40 66 56 76 L50 96 L30 96 tint M25 71 Q12 74 10 92 L16 120 L8 160 L72 160 L64 120 L70 92 Q68 74 55 71 L50 92 Q40 100 30 92 "
                                  "tint3- M25 71 L30 92 Q40 100 50 92 L55 71 L60 74 L52 98 Q40 106 28 98 L20 74 gold- t 2 28 98 40 105 52 98 pink r 17 114 46 11 3 gold o 40 119 5 pink t 5 38 124 33 144 36 160 t 5 42 124 48 144 45 160 "
                                  "tint M19 72 Q0 78 -6 108 Q-14 136 -12 154 Q6 158 18 140 L30 118 Q22 114 18 106 Q24 92 25 78 m tint2- t 3 -2 116 2 134 10 146 m tint3 M-13 148 Q4 154 17 138 L21 142 Q6 162 -13 156 m "
                                  "gold t 2.4 27 77 40 86 53 77 red o 40 87 2.6";
// Later layers cover earlier ones: bands over the breastplate, shoulder pieces over its rim, then
// sleeves, cuffs and the belt. The neck begins at y = 58, above the chin, so the head drawn
// afterwards overlaps it and leaves no gap.
constexpr std::string_view ARMOUR = "skin r 32 58 16 14 4 tint M26 70 Q40 78 54 70 L68 84 L66 160 L14 160 L12 84 tint2- t 3 22 92 40 98 58 92 t 3 22 104 40 110 58 104 t 3 22 140 40 146 58 140 "
                                    "gold M26 70 Q2 68 -6 92 Q6 102 18 96 Q20 82 30 76 m gold- t 3 -2 90 8 94 17 90 m tint M-6 96 L-14 138 L8 142 L14 98 m gold M-15 130 L9 134 L7 146 L-17 142 m gold o 40 92 9 red o 40 92 5 wine r 13 116 54 12 2 gold r 30 113 20 18 5 red o 40 122 5";

// Fur goes by variant, and the modulo keeps any variant inside the table. An ape with variant 0
// has a colour of its own. Tigers and foxes are orange unless the variant is a multiple of 3:
// variant 4 gives orange, variant 3 gives FUR[3].
Color skinOf(const Look& look) {
    static constexpr Color FUR[] = {{196, 128, 58}, {150, 104, 84}, {122, 150, 94}, {104, 128, 172}, {164, 82, 72}, {176, 160, 120}, {132, 96, 156}, {92, 150, 150}};
    if (look.race == Race::Ape && look.variant == 0) return {206, 142, 60};
    if (look.race == Race::Tiger || look.race == Race::Fox) return look.variant % 3 ? Color{232, 150, 62} : FUR[look.variant % std::size(FUR)];
    return FUR[look.variant % std::size(FUR)];
}

// Depends on the order of Race: whatever comes after Warrior counts as a beast and takes its tint
// from skinOf() instead of the robe.
bool isPerson(Race race) { return race <= Race::Warrior; }

Color hideOf(const Look& look) { return isPerson(look.race) ? look.robe : skinOf(look); }

// Separate from drawHead(), because this part has to be drawn before the body that covers it.
void drawBackHair(Canvas& c, const Look& look, const Place& place) { sketch(c, HEADS[size_t(look.race)].back, place, hideOf(look)); }

// Draws the face, then the features or, from behind, hair that covers the face, and the front part
// last in both cases, so that hats and horns stay on top. The hair at the back is not included;
// drawBackHair() has to come earlier.
void drawHead(Canvas& c, const Look& look, const Place& place, Vec2 turn = {}, bool fromBehind = false) {
    const Head& head = HEADS[size_t(look.race)];
    Color tint = hideOf(look);
    sketch(c, head.face, place, tint);
    if (fromBehind) {
        sketch(c, isPerson(look.race) ? "ink M17 44 Q14 10 40 10 Q66 10 63 44 Q60 68 40 70 Q20 68 17 44" : "tint M14 44 Q12 12 40 11 Q68 12 66 44 Q62 70 40 72 Q18 70 14 44", place, tint);
        // The same outline once more in white, which covers the dark hair just drawn.
        if (look.race == Race::Elder) sketch(c, "white M17 44 Q14 10 40 10 Q66 10 63 44 Q60 68 40 70 Q20 68 17 44", place, tint);
    } else {
        Place shifted = place;
        // turn counts sketch units and is scaled here, but it is neither mirrored nor rotated with
        // the place. For a figure facing left the caller has to reverse its sign.
        shifted.at += turn * place.scale;
        sketch(c, head.features, shifted, tint);
    }
    sketch(c, head.front, place, tint);
}

// Fox and spider are asked for first, ahead of the general rule for beasts. Under that rule, which
// the warrior shares, variants that leave 2 on division by 3 wear the robe and the others armour.
std::string_view dressOf(const Look& look) {
    if (look.race == Race::Lady || look.race == Race::Fox || look.race == Race::Spider) return GOWN;
    if (look.race == Race::Warrior || look.race >= Race::Ape) return look.variant % 3 == 2 ? ROBE : ARMOUR;
    return ROBE;
}

// Returns the name under which paintMotif() is asked for the weapon. Races without one of their
// own choose by variant: 7 leaves 1 on division by 3, a sword.
std::string_view weaponOf(const Look& look) {
    switch (look.race) {
        case Race::Ape: return "staff";
        case Race::Boar: return "rake";
        case Race::Bull: return "spear";
        case Race::Monk: return "whisk";
        case Race::Elder: return "whisk";
        case Race::Officer: return "fan";
        case Race::Lady: return "sword";
        case Race::Fox: return "fan";
        default: return look.variant % 3 == 0 ? "saber" : look.variant % 3 == 1 ? "sword" : "axe";
    }
}

}  // namespace

// Every career but 2 gets the hero.
Look lookOfCareer(int career) { return career == 2 ? Look{Race::Lady, {226, 112, 150}, 0} : Look{Race::Hero, {62, 124, 188}, 0}; }

// id % 6 goes through the six persons, which must come first in Race. Adding id / 6 to the tint
// number sets people of the same race 7 apart instead of 6: ids 1, 7 and 13 get 1, 8 and 15.
Look lookOfPerson(uint32_t id) { return {Race(id % 6), tintOfNumber(id / 6 + id), id / 7}; }

Look lookOfMonster(uint32_t id) {
    // The product wraps at 32 bits and its upper 20 are kept, which scatters neighbouring ids. Id
    // 1 gives h = 648055, and h / 31 = 20905 leaves variant 1. As 24 is a multiple of both 3 and
    // 8, the remainders that choose dress, weapon and fur stay evenly spread. Changing a number
    // here changes the look of existing monsters.
    uint32_t h = id * 2654435761u >> 12;
    return {Race(int(Race::Ape) + h % (int(Race::COUNT) - int(Race::Ape))), tintOfNumber(h / 13), h / 31 % 24};
}

Bitmap paintHead(int w, int h, const Look& look, bool ground) {
    Canvas c(w, h);
    // Counting 92 units for a box of 80 leaves room around the head for hair and hats.
    float s = std::min(w, h) / 92.f;
    if (ground) {
        Color far = mix(look.robe, {20, 26, 44, 255}, 0.72f), near = mix(look.robe, {244, 226, 190, 255}, 0.35f);
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x) {
                // Distance from a point above the middle blends the light colour into the dark
                // one, roughened by the cloud. The cloud is read twice as densely downwards as
                // across, which draws it out sideways, and the variant shifts it, so different
                // variants get different grounds.
                float dx = (x + 0.5f) / w - 0.5f, dy = (y + 0.5f) / h - 0.36f, d = std::sqrt(dx * dx + dy * dy) * 1.7f;
                d += (cloud(x / s * 0.9f, y / s * 1.8f + look.variant * 31.f) - 0.5f) * 0.55f;
                c.at(x, y).over(mix(near, far, std::clamp(d, 0.f, 1.f)), 1);
            }
    }
    Place place{{w / 2.f, h * 0.52f}, s};
    drawBackHair(c, look, place);
    sketch(c, dressOf(look), place, look.robe);
    drawHead(c, look, place);
    return c.bitmap();
}

Bitmap paintHalfBody(int w, int h, const Look& look) {
    Canvas c(w, h);
    float s = std::min(w / 124.f, h / 152.f);
    // The sketch's middle, y = 40, goes 110 units above the lower edge, which puts y = 150 exactly
    // on that edge. The width of 124 units leaves room for sleeves that reach past the box on both
    // sides.
    Place place{{w / 2.f, h - 110 * s}, s};
    Place arm{{w / 2.f + 30 * s, h - 92 * s}, s * 0.9f, -8};          // slung over the shoulder
    Path aura;
    aura.ellipse({w / 2.f, h - 96 * s}, 44 * s, 50 * s);
    c.soft(aura, 16 * s, fade(mix(look.robe, {255, 244, 214, 255}, 0.6f), 0.28f));
    // Comes before hair and body, so only what sticks out beyond them remains visible.
    paintMotif(c, weaponOf(look), arm, look.robe);
    drawBackHair(c, look, place);
    sketch(c, dressOf(look), place, look.robe);
    drawHead(c, look, place);
    for (int y = std::max(0, h - int(14 * s)); y < h; ++y)   // the picture ends softly
        for (int x = 0; x < w; ++x) {
            Pixel& p = c.at(x, y);
            // k is 1 at 14 units above the lower edge and 0.5 at 7. Colour is premultiplied, so
            // all four channels shrink together.
            float k = std::clamp((h - y) / (14 * s), 0.f, 1.f);
            p = {p.r * k, p.g * k, p.b * k, p.a * k};
        }
    return c.bitmap();
}

// Drawn to the right and mirrored; seen from behind when facing away.
Bitmap paintFigure(const Look& look, Pose pose, int facing, float phase, Part part) {
    Canvas c(FIGURE_WIDTH, FIGURE_HEIGHT);
    // Directions are eighths of a circle: 0 looks right, 2 to the front, 4 left, and 5 to 7 show
    // the back. The mask brings other numbers into this range, -1 becoming 7.
    facing &= 7;
    bool left = facing >= 3 && facing <= 5, behind = facing >= 5, profile = facing == 0 || facing == 4;
    // A phase from 0 to 1 takes swing through one full wave, there and back, and a leap once up to
    // 6 and down again.
    float swing = std::sin(phase * 6.2832f), lift = pose == Pose::Leap ? std::sin(phase * 3.1416f) * 6 : 0;
    float stride = pose == Pose::Walk ? swing * 9 : pose == Pose::Strike ? 7 : pose == Pose::Leap ? 10 : 0;
    // abs() makes a walking body dip twice per cycle, once for each step.
    float bob = pose == Pose::Walk ? std::abs(swing) * 2 : pose == Pose::Stand ? swing * 0.9f : 0;
    float side = left ? -1.f : 1.f;
    // The origin is on the ground between the feet, so the body has negative y. Parts are
    // described facing right, and the mirror does the rest.
    Place at{{FIGURE_WIDTH / 2.f, FIGURE_HEIGHT / 2.f + 50 - lift}, 1, 0, left};
    // The figure tips over about its feet, which throws the body to one side, and the shift by 34
    // brings it back towards the middle. Both carry side, because a Place does not mirror its
    // turn.
    if (pose == Pose::Fallen) at.turn = -84 * side, at.at += {34 * side, -8};
    // The path is placed before it is filled, so bevel and outline count in canvas pixels, and the
    // light still comes from above when the figure lies on the ground. The outline is 1.1 whatever
    // the finish brings along.
    auto put = [&](const Path& path, Finish finish) {
        Path placed;
        placed.add(path, at);
        c.fill(placed, finish.with(std::max(1.f, finish.bevel), 1.1f));
    };
    Finish robe = material(look.robe, 2), dark = material(mix(look.robe, {24, 20, 44, 255}, 0.5f), 1.5f), boot = material({44, 40, 56}, 1.5f), skin = material(isPerson(look.race) ? Color{246, 206, 170} : skinOf(look), 1.5f);
    // An angle in radians, with 0 hanging straight down. A strike goes from -1.9, raised behind
    // the shoulder, to 0.7, low in front; a walking arm swings between 0 and 1.
    float arm = pose == Pose::Strike ? -1.9f + 2.6f * phase : pose == Pose::Walk ? 0.5f - swing * 0.5f : 0.45f;
    Vec2 shoulder{9, -44 + bob}, hand = shoulder + Vec2{std::sin(arm + 0.25f) * 17 + 2, std::cos(arm) * 17};
    Vec2 otherHand{-13 - stride * 0.5f, -29 + bob};

    auto drawWeapon = [&] {
        // The weapon sweeps from -60 to 70 degrees with the same phase as the arm, so blade and
        // hand move together.
        float angle = pose == Pose::Strike ? -60 + 130 * phase : -8;
        paintMotif(c, weaponOf(look), {at(hand), 0.62f, at.turn + angle * side, left}, look.robe);
    };
    // Sleeve and hand come after the weapon, so the hand closes over the grip. Only Part::Whole
    // includes the weapon.
    auto drawArm = [&] {
        if (part == Part::Whole) drawWeapon();
        put(Path().brush({shoulder, shoulder + (hand - shoulder) * 0.5f + Vec2{2, 2}, hand}, 8, 9, 9), robe);
        put(Path().circle(hand, 3.4f), skin);
    };
    // The weapon alone, on a canvas of full size and at the same spot, lines up with a figure
    // drawn without it.
    if (part == Part::Weapon) {
        drawWeapon();
        return c.bitmap();
    }
    Place head = at;
    // at() yields a point on the canvas, so the head follows a leap, a fall and the mirror. Turn
    // and mirror come along with the copy of `at`; only the scale is its own.
    head.at = at({profile ? 2.f : 0.f, -66 + bob});
    head.scale = 0.52f;
    drawBackHair(c, look, head);
    // Seen from behind, the weapon arm is on the far side and has to be drawn before the body.
    // From the front it is drawn last.
    if (behind) drawArm();
    if (pose == Pose::Sit) {                                 // astride, both legs to the fore
        put(Path().brush({{-3, -22}, {9, -18}, {11, -7}}, 9, 8, 7), dark);
        put(Path().ellipse({14, -5}, 6, 3.4f), boot);
    } else {
        // The sign moves the legs against each other: a stride of 9 puts the feet at 14 and -14,
        // one of -9 at -4 and 4, so they pass each other while walking.
        for (float foot : {-1.f, 1.f}) {
            put(Path().brush({{4 * foot, -22}, {(5 + stride * 0.4f) * foot, -12}, {(5 + stride) * foot, -3}}, 8, 7, 7), dark);
            put(Path().ellipse({(5 + stride) * foot + 2, -2}, 6, 3.4f), boot);
        }
    }
    put(Path().brush({{-9, -43 + bob}, {-14, -36 + bob}, otherHand}, 8, 9, 8), robe);
    put(Path().circle(otherHand, 3.2f), skin);
    // A sitting figure gets a shorter robe, so that the legs show.
    float flare = dressOf(look) == GOWN ? 18 : 13, hem = pose == Pose::Sit ? -17 : -11;
    // Only the shoulder points take bob while the hem stays down, so the cloth stretches a little
    // and the feet keep their place.
    put(Path().move({-9, -49 + bob}).line({9, -49 + bob}).curve({13, -40}, {10, -30}, {flare + stride * 0.3f, hem}).bend({0, hem + 5}, {-flare - stride * 0.3f, hem}).curve({-10, -30}, {-13, -40}, {-9, -49 + bob}).close(), robe);
    put(Path().box(-10, -31 + bob * 0.5f, 20, 5, 1.5f), material({226, 166, 62}, 1));
    if (!behind) put(Path().polygon({{-5, -49 + bob}, {0, -38 + bob}, {5, -49 + bob}}), material({244, 240, 232}, 1));
    // The features shift by 9 in profile, by 5 at an angle and not at all from the front. From
    // behind they are not drawn, so the value has no effect there.
    drawHead(c, look, head, {profile ? 9 * side : facing == 2 ? 0.f : 5 * side, 2}, behind);
    if (!behind) drawArm();
    // Red moves towards alpha, not towards 1, because premultiplied colour may not exceed it.
    // Green and blue drop to three quarters.
    if (pose == Pose::Hurt)
        for (int y = 0; y < c.height(); ++y)
            for (int x = 0; x < c.width(); ++x)
                if (Pixel& p = c.at(x, y); p.a > 0) p = {p.r + (p.a - p.r) * 0.45f, p.g * 0.75f, p.b * 0.75f, p.a};
    return c.bitmap();
}

Bitmap paintMount(uint32_t id, bool walks, int facing, float phase) {
    Canvas c(FIGURE_WIDTH, FIGURE_HEIGHT);
    bool left = facing >= 3 && facing <= 5;
    float swing = std::sin(phase * 6.2832f), stride = walks ? swing * 8 : 0, bob = walks ? std::abs(swing) * 2 : swing * 0.8f;
    // The same ground point as in paintFigure(), so mount and rider share one coordinate system.
    Place at{{FIGURE_WIDTH / 2.f, FIGURE_HEIGHT / 2.f + 50}, 1, 0, left};
    Color coat = tintOfNumber(id), mane = mix(coat, {255, 246, 220, 255}, 0.6f);
    auto put = [&](const Path& path, Color color, float bevel = 2) {
        Path placed;
        placed.add(path, at);
        c.fill(placed, material(color, bevel));
    };
    Color far = mix(coat, {20, 16, 40, 255}, 0.35f);
    // The far legs are darker, come before the body that hides their tops, and swing against the
    // near ones: the hind foot goes to -21 - stride here and to -25 + stride there.
    put(Path().brush({{-22, -30}, {-24 - stride, -14}, {-21 - stride, -2}}, 10, 7, 6).brush({{18, -30}, {20 + stride, -14}, {17 + stride, -2}}, 10, 7, 6), far);
    put(Path().brush({{-30, -40 + bob}, {-46, -46 + bob + swing * 3}, {-52, -30 + bob}}, 5, 10, 2), mane);
    put(Path().ellipse({-4, -36 + bob}, 31, 15).brush({{18, -40 + bob}, {30, -54 + bob}, {34, -64 + bob}}, 20, 15, 13), coat);
    put(Path().brush({{-26, -30}, {-28 + stride, -14}, {-25 + stride, -2}}, 12, 8, 7).brush({{13, -30}, {15 - stride, -14}, {12 - stride, -2}}, 12, 8, 7), coat);
    put(Path().ellipse({-23 + stride, -2}, 6, 3.4f).ellipse({14 - stride, -2}, 6, 3.4f), {50, 44, 60}, 1);
    put(Path().ellipse({40, -68 + bob}, 14, 9, 24), coat);
    put(Path().brush({{20, -46 + bob}, {22, -62 + bob}, {32, -76 + bob}}, 4, 11, 3), mane);
    // Ids divisible by 3 get a branched horn, the others a pointed ear. The two strokes of the
    // horn form one path, so no outline separates them.
    if (id % 3 == 0) put(Path().brush({{34, -75 + bob}, {40, -92 + bob}, {52, -98 + bob}}, 4, 4, 1).brush({{39, -88 + bob}, {34, -98 + bob}}, 3, 2.4f, 1), {226, 190, 110}, 1);
    else put(Path().polygon({{30, -74 + bob}, {33, -88 + bob}, {39, -76 + bob}}), coat, 1);
    put(Path().circle({43, -71 + bob}, 2.6f), {255, 255, 255}, 1);
    put(Path().circle({43.6f, -71 + bob}, 1.3f), {20, 16, 30}, 1);
    put(Path().box(-18, -53 + bob, 26, 12, 4), {156, 34, 44});
    put(Path().box(-20, -43 + bob, 30, 4, 2).brush({{50, -66 + bob}, {34, -58 + bob}, {8, -50 + bob}}, 1.4f, 1.4f, 1.4f), {226, 166, 62}, 1);
    return c.bitmap();
}

Bitmap paintWings(uint32_t id, int facing, float phase) {
    Canvas c(FIGURE_WIDTH, FIGURE_HEIGHT);
    float flap = std::sin(phase * 6.2832f) * 9;
    Vec2 back{FIGURE_WIDTH / 2.f, FIGURE_HEIGHT / 2.f + 6};
    bool side = facing == 0 || facing == 4;
    for (float k : {-1.f, 1.f}) {
        // Facing right skips the wing with k > 0, facing left the one with k < 0, so the wing
        // behind the figure's back remains.
        if (side && (facing == 0) == (k > 0)) continue;      // the far one is hidden
        // k also flips the angle, since a Place leaves the turn unmirrored; that way both wings
        // rise and fall together.
        paintMotif(c, "wing", {back + Vec2{k * 33, -16}, 0.95f, k * (flap - 8), k < 0}, tintOfNumber(id));
    }
    return c.bitmap();
}

Bitmap paintSmiley(int size, uint32_t id, int frame) {
    // Eyes go by id % 6 and mouths by id / 6 % 6, so ids 0 to 35 give each pair once. Id 10 has
    // eyes 4 and mouth 1 and, as 10 % 7 is 3, the drop as well.
    static constexpr std::string_view EYES[] = {
        "ink- e 27 34 4 6 m", "ink- t 4 20 36 27 30 34 36 m", "red- M27 40 L18 31 Q20 25 27 29 Q34 25 36 31 m", "ink- s 3.4 21 30 33 37 m s 3.4 21 39 33 36 m",
        "white- o 27 34 8 m ink- o 28 35 4 m", "ink- s 4 21 35 34 35 m",
    };
    static constexpr std::string_view MOUTHS[] = {
        "wine- M24 50 Q40 56 56 50 Q52 68 40 68 Q28 68 24 50 pink- e 40 64 7 4", "wine- t 4 28 54 40 61 52 54", "wine- t 4 28 60 40 53 52 60", "wine- e 40 57 6 8",
        "wine- t 4 28 56 40 58 54 51", "white- r 26 51 28 10 4 ink- s 1.4 33 51 33 61 s 1.4 40 51 40 61 s 1.4 47 51 47 61",
    };
    Canvas c(size, size);
    float s = size / 84.f, beat = frame % 2 ? 1 : -1;
    // Even frames move the face one unit up and tilt it by -4 degrees, odd ones do the opposite,
    // so two frames are enough for a wobble. At 84 units across, the circle of 68 has room for it.
    Place place{{size / 2.f, size / 2.f + beat * s}, s, beat * 4};
    sketch(c, "sun o 40 40 34", place);
    sketch(c, EYES[id % std::size(EYES)], place);
    sketch(c, MOUTHS[id / 6 % std::size(MOUTHS)], place);
    if (id % 3 == 0) sketch(c, "pink- e 17 47 6 4 m", place);
    if (id % 7 == 3) sketch(c, frame % 2 ? "water M66 30 Q74 44 66 48 Q58 44 66 30" : "water M66 34 Q74 48 66 52 Q58 48 66 34", place);
    return c.bitmap();
}

}  // namespace art
