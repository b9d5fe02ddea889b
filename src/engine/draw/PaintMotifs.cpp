/*
 * Draws small pictures, called motifs, from a fixed table of drawing strings, and works out which
 * motif and which colour belong to a name or a number. A caller gets a motif name from motifOfName
 * or motifOfNumber and a colour from tintOfKind or tintOfNumber, then hands both to paintMotif,
 * which looks the name up again and passes its drawing to sketch. The motif name is the only link
 * between these steps, so the word table and the number lists must spell it exactly as the motif
 * table does. paintSmiley stands apart: it puts a face together from strings of its own and
 * returns a finished bitmap. The tables are constants and nothing is remembered between calls, so
 * the functions may be called in any order and give the same answer for the same input.
 */
#include "engine/draw/PaintMotifs.h"

#include <array>

namespace art {

namespace {

// One row of the motif table. Rows are filled by position, so the order of the members must stay
// name, turn, art unless every row changes with it. The views point at string literals, which live
// as long as the program, so they can be handed out freely.
struct Motif {
    // The key for both paintMotif and motifOfName, compared letter for letter and with case. It
    // must be unique, because each search stops at the first row that fits and a second row of the
    // same name would never be reached. It must not end in a digit or an underscore either:
    // motifOfName cuts those off before comparing, so a row called "orb2" would be compared with
    // "orb" and missed.
    std::string_view name;
    // Added to the turn the caller asks for, in the same unit as Place::turn. It lets a long thing
    // be drawn straight along the box, where its numbers are easy to write, and still appear
    // slanted: the sword has 42, the bow 30, the cuff -12. Zero leaves the drawing as it is
    // written.
    float turn;
    // The drawing, read by sketch. Long drawings are split over several literals, which the
    // language joins with nothing in between, so each piece but the last has to end in a space. In
    // "spear" one piece ends in "L40 " and the next begins with "25"; without the space the two
    // numbers would run together as "L4025". Some drawings name tint, tint2 or tint3, as "robe"
    // does; others, such as "sword", name only colours of their own. The coordinates stay close to
    // the range 0 to 80.
    std::string_view art;
};

// Weapons stand upright in the box and are turned when drawn.
constexpr Motif MOTIFS[] = {
    // arms
    {"sword", 42,
        "steel~ M40 2 L45.5 13 L44 52 L36 52 L34.5 13 white- M40 6 L40 51 L37 51 L36 14 "
        "gold M24 50 Q40 56 56 50 Q54 60 45 59 L35 59 Q26 60 24 50 red r 37 58 6 14 2 gold o 40 74 4.5"},
    {"saber", 40,
        "steel~ M34 54 Q28 26 44 2 Q56 26 46 54 white- M44 7 Q34 28 38 53 L35 53 Q31 28 44 7 "
        "gold r 29 53 22 6 3 wood r 36 58 8 15 3 gold o 40 75 4 red t 4 42 75 48 76 46 79"},
    {"staff", 40,
        "red~ r 36.5 8 7 64 3 gold r 34.5 2 11 15 3 r 34.5 63 11 15 3 gold- r 35.5 24 9 2.5 1 r 35.5 53 9 2.5 1 gleam r 38 5 1.5 8 0"},
    {"rake", 40,
        "wood r 37.5 20 5 58 2 gold r 12 15 56 8 3 steel~ M15 16 L17 1 L20 16 M26 16 L28 1 L31 16 M37 16 L40 1 L43 16 M49 16 L52 1 L54 16 "
        "M60 16 L63 1 L65 16"},
    {"spear", 40,
        "wood r 38 24 4 54 2 red t 12 40 24 32 33 30 41 t 12 40 24 48 33 50 41 steel~ M40 0 L48 15 L42 27 L38 27 L32 15 white- M40 4 L40 "
        "25 L35 15"},
    {"crescent", 40,
        "wood r 38 14 4 54 2 steel~ M20 18 Q40 -6 60 18 Q40 8 20 18 M30 62 L50 62 L54 77 L26 77 gold r 35 14 10 6 3 r 35 60 10 5 2"},
    {"bow", 30,
        "wood~ t 7 30 4 54 22 58 40 54 58 30 76 white- s 1.4 31 6 31 74 steel M6 40 L15 34 L15 46 wood~ s 2.4 14 40 62 40 red t 6 58 40 68 "
        "36 t 6 58 40 68 44"},
    {"whisk", 35,
        "white~ t 16 42 30 26 50 22 76 t 16 42 30 42 52 40 79 t 16 42 30 56 50 58 76 gold r 36 20 9 12 4 wood r 38 0 5 22 2 gold o 40.5 3 "
        "4"},
    {"axe", 38, "wood r 37 6 6 72 3 steel~ M43 8 Q62 2 70 12 Q74 28 66 42 Q58 32 43 32 M37 12 L24 15 L24 26 L37 28 gold r 34.5 12 11 17 3"},
    {"hammer", 40, "wood r 36.5 30 7 47 3 iron~ r 16 6 48 27 6 gold r 24 4 6 31 2 r 50 4 6 31 2"},
    {"hook", 20, "steel~ t 9 40 60 42 28 56 10 68 24 58 36 wood r 35 56 9 20 3 gold r 31 54 17 5 2"},

    {"brush", 40,
        "wood~ r 36.5 2 7 46 3 gold r 34 44 12 9 2 white M33 53 L47 53 Q51 64 40 79 Q29 64 33 53 iron M33 66 L47 66 Q45 73 40 79 Q35 73 33 "
        "66"},

    // worn
    {"bracer", 18,
        "tint M18 16 Q40 8 62 16 L56 66 Q40 72 24 66 gold M17 14 Q40 6 63 14 L62 23 Q40 15 18 23 M23 60 Q40 66 57 60 L56 68 Q40 74 24 68 "
        "gold p 4 40 40 13 5 red o 40 40 4.5"},
    {"necklace", 0, "gold t 5 14 10 18 36 40 50 62 36 66 10 o 24 42 3.5 o 56 42 3.5 gold o 40 58 12 tint o 40 58 8.5 gleam o 37 55 2.5"},
    {"ring", 0,
        "gold o 40 50 24 h o 40 50 16 gold M27 25 L34 14 L46 14 L53 25 L40 34 tint M29 22 L35 11 L45 11 L51 22 L40 31 tint3- M35 11 L45 11 "
        "L40 20"},
    {"amulet", 0,
        "red t 4 40 0 40 16 jade~ M40 14 Q62 16 60 38 Q58 56 40 58 Q22 56 20 38 Q18 16 40 14 h o 40 32 6 tint3- t 3 26 40 32 50 44 52 gold "
        "o 40 60 4 red t 7 40 62 34 79 t 7 40 62 40 80 t 7 40 62 46 79"},
    {"helmet", 0,
        "red t 8 40 14 48 2 62 8 tint M14 50 Q12 14 40 12 Q68 14 66 50 L60 68 L50 62 L50 46 L30 46 L30 62 L20 68 gold M12 44 Q40 32 68 44 "
        "L68 52 Q40 40 12 52 gold M40 6 L46 26 L40 38 L34 26 red o 40 27 4"},
    {"hairpin", 44,
        "gold t 5 40 16 41 40 40 79 pink~ p 6 40 16 15 8 gold o 40 16 5 pink- o 29 24 2 gold s 1.5 48 24 52 36 s 1.5 44 26 46 42 red o 52 "
        "39 3.4 o 46 45 3.4"},
    {"armour", 0,
        "tint M24 12 Q40 24 56 12 L62 30 L57 46 L67 71 Q40 80 13 71 L23 46 L18 30 tint3- t 3 19 58 40 63 61 58 t 3 16 66 40 71 64 66 gold "
        "M20 42 Q40 49 60 42 L61 51 Q40 58 19 51 tint2 M24 8 L19 34 Q8 38 2 28 Q6 9 24 8 M56 8 L61 34 Q72 38 78 28 Q74 9 56 8 gold t 4 3 "
        "29 10 36 20 33 t 4 60 33 70 36 77 29 gold o 40 32 8 red o 40 32 4.4"},
    {"robe", 0,
        "tint M28 8 L52 8 L76 34 L66 46 L58 38 L64 76 L16 76 L22 38 L14 46 L4 34 tint2- M34 8 L46 8 L42 76 L38 76 tint3 M28 8 L35 8 L44 40 "
        "L37 44 M52 8 L45 8 L40 24 L44 28 gold r 22 41 36 7 2 o 40 44 5"},
    {"belt", 0,
        "wine~ M6 30 Q40 46 74 30 L74 48 Q40 64 6 48 gold M27 30 L53 30 L57 46 L53 62 L27 62 L23 46 jade o 40 46 9 gold o 14 42 3.5 o 66 "
        "42 3.5 red t 8 30 60 26 78 t 8 50 60 54 78"},
    {"trousers", 0,
        "tint M20 12 L60 12 L68 72 L47 74 L40 36 L33 74 L12 72 gold r 18 8 44 9 3 tint3- M11 64 L34 66 L33 74 L11 72 M46 66 L69 64 L69 72 "
        "L47 74"},
    {"boots", 0,
        "tint M30 6 L56 6 L54 42 Q72 48 72 62 L72 66 L26 66 L30 42 white M25 64 L74 64 L72 74 L26 74 gold M28 4 L58 4 L57 15 L29 15 gold- "
        "t 4 52 44 60 50 68 52"},
    {"mask", 0,
        "white~ M14 12 Q40 2 66 12 Q70 48 40 76 Q10 48 14 12 h M20 32 Q30 24 36 36 Q28 40 20 32 h M60 32 Q50 24 44 36 Q52 40 60 32 red- t "
        "6 20 24 30 19 36 26 t 6 60 24 50 19 44 26 t 5 30 58 40 62 50 58 gold- M40 8 L44 18 L40 28 L36 18"},
    {"sachet", 0,
        "red t 4 40 0 40 16 tint M32 18 L48 18 Q70 44 58 60 Q40 70 22 60 Q10 44 32 18 gold r 29 15 22 7 3 gold- p 5 40 44 10 5 red t 6 40 "
        "62 32 79 t 6 40 62 40 80 t 6 40 62 48 79"},
    {"pendant", 0,
        "red t 4 40 0 40 14 jade~ o 40 34 22 h o 40 34 9 jade- o 26 24 2 o 54 24 2 o 26 44 2 o 54 44 2 gold o 40 58 4 gold t 3 40 60 28 76 "
        "t 3 40 60 52 76 jade~ o 28 75 4.5 o 52 75 4.5 o 40 73 5"},
    {"seal", 0,
        "jade~ r 14 46 52 26 3 red- r 17 67 46 7 1 gold r 11 41 58 8 2 jade~ M20 42 Q20 12 40 10 Q60 12 60 42 h e 40 30 9 8 gold- t 3 24 "
        "34 28 20 38 15 red t 5 46 32 62 40 66 58 o 66 60 3.4"},
    {"crown", 0,
        "gold~ M10 26 L24 42 L40 12 L56 42 L70 26 L64 66 L16 66 red o 40 12 5 o 10 26 4 o 70 26 4 tint o 40 54 6 red o 24 56 3.5 o 56 56 "
        "3.5"},
    {"shield", 0,
        "gold M40 4 Q56 14 72 14 Q72 56 40 76 Q8 56 8 14 Q24 14 40 4 tint M40 12 Q54 20 65 21 Q63 52 40 68 Q17 52 15 21 Q26 20 40 12 gold "
        "p 8 40 38 16 7 red o 40 38 5"},
    {"wing", 0,
        "tint M12 66 Q4 30 34 8 Q28 22 44 14 Q36 26 56 22 Q46 32 68 34 Q54 40 74 50 Q56 50 66 64 Q42 60 12 66 tint3- t 4 18 60 22 34 36 18 "
        "t 3 24 60 32 40 50 28 t 3 30 60 42 48 60 42 gold o 16 64 5"},
    {"saddle", 0,
        "wine~ M12 30 Q40 44 68 24 Q72 40 64 58 L48 50 L44 66 L28 66 L26 50 Q12 50 12 30 gold t 6 10 31 40 46 70 22 gold o 36 70 6 h o 36 "
        "70 3"},

    // more to wear, to hold and to feed
    {"skirt", 0,
        "tint M27 14 L53 14 L73 66 Q56 76 40 72 Q24 76 7 66 tint2- t 3 35 18 25 44 20 69 t 3 40 18 40 44 40 70 t 3 45 18 55 44 60 69 "
        "tint3- M9 60 Q24 70 40 66 Q56 70 71 60 L73 66 Q56 76 40 72 Q24 76 7 66 gold r 25 8 30 9 3 red t 5 40 16 33 34 36 50 t 5 40 16 46 "
        "34 44 50"},
    {"shoes", 0,
        "tint M6 42 Q6 26 26 32 L44 42 Q64 36 74 52 Q76 64 64 64 L12 64 Q4 58 6 42 ink- M12 42 Q14 36 25 39 L36 46 Q22 52 12 48 white M8 "
        "62 L75 62 L72 71 L11 71 gold p 5 58 52 8 3.4 gold- t 2.4 30 54 40 50 48 52 red o 73 48 5"},
    {"cuff", -12,
        "tint e 40 44 34 27 h e 40 39 24 15 gold e 40 47 34 27 h e 40 43 33 25 tint3- t 4 10 50 22 64 40 67 jade o 40 66 8 gold o 22 61 4 "
        "o 58 61 4 gleam o 38 63 2.4"},
    {"earring", 0,
        "gold o 22 12 7 m gold r 20.5 17 3 16 1 m tint M22 30 Q44 54 22 74 Q0 54 22 30 m tint3- M22 36 Q30 50 22 60 Q12 52 22 36 m gold o "
        "22 33 4 m"},
    {"beads", 0,
        "tint o 40 11 8 o 58 17 8 o 69 31 8 o 67 48 8 o 54 60 8 o 26 60 8 o 13 48 8 o 11 31 8 o 22 17 8 gold o 40 64 7 red t 7 40 66 33 80 "
        "t 7 40 66 47 80 gleam o 38 8 2 o 56 14 2 o 20 14 2 o 10 28 2 o 67 28 2"},
    {"collar", 0,
        "tint e 40 32 35 24 h e 40 27 25 14 gold- o 12 40 3.6 o 24 50 3.6 o 56 50 3.6 o 68 40 3.6 gold M32 58 Q32 48 40 48 Q48 48 48 58 "
        "L51 70 L29 70 gold- r 28 66 24 4 1 red o 40 73 4"},
    {"beastarmour", 0,
        "tint M6 42 Q20 10 46 12 Q70 14 76 34 L72 54 L58 48 L54 70 L38 70 L34 52 L22 56 L18 68 L6 64 tint3- M16 36 Q28 18 46 18 Q60 20 66 "
        "30 Q44 26 16 36 gold t 5 7 44 30 34 54 34 75 42 gold p 4 42 35 11 5 red o 42 35 4.4 gold- o 14 58 3 o 46 62 3 o 66 46 3"},
    {"horseshoe", 0,
        "tint s 14 18 8 10 34 18 56 40 68 62 56 70 34 62 8 gold r 10 2 17 9 3 r 53 2 17 9 3 ink- o 13 24 2.6 o 15 42 2.6 o 27 60 2.6 o 53 "
        "60 2.6 o 65 42 2.6 o 67 24 2.6"},
    {"flute", 42,
        "jade~ r 35 2 10 76 4 gold r 34 6 12 5 1 r 34 68 12 5 1 ink- o 40 20 2.4 o 40 32 2.4 o 40 41 2.4 o 40 50 2.4 o 40 59 2.4 red t 5 "
        "45 70 58 66 64 78"},
    {"hay", 0,
        "leaf t 9 36 56 22 34 8 20 t 9 38 56 30 28 22 6 t 9 40 56 41 28 40 2 t 9 42 56 52 28 58 6 t 9 44 56 60 34 74 18 leaf t 11 38 48 28 "
        "66 18 77 t 11 40 48 40 66 40 79 t 11 42 48 52 66 62 77 red~ r 26 46 28 9 3 sun- e 8 22 3 5 -40 e 23 9 3 5 -20 e 40 5 3 5 e 58 9 3 "
        "5 20 e 72 20 3 5 40"},
    {"fruit", 0,
        "red~ M40 26 Q52 14 66 22 Q80 42 62 66 Q50 78 40 70 Q30 78 18 66 Q0 42 14 22 Q28 14 40 26 wood t 5 40 28 40 16 47 6 leaf M43 17 "
        "Q56 2 70 12 Q60 26 43 17 gleam e 22 38 5 10 20"},
    {"meat", 0,
        "white t 11 48 48 60 60 68 68 o 74 64 6 o 66 73 6 brown~ M10 18 Q26 0 46 10 Q66 24 58 48 Q52 60 40 57 Q12 54 7 38 Q4 26 10 18 "
        "gleam t 6 16 30 22 18 34 14"},
    {"card", 8,
        "gold r 13 3 54 74 5 tint r 17 7 46 66 3 tint3- o 40 34 17 tint- p 8 40 34 16 8 white- o 40 34 5 paper- r 22 56 36 11 2 ink- t 2 "
        "27 61 40 61 53 61 gold- o 22 12 2.5 o 58 12 2.5"},
    {"ticket", -16,
        "tint M4 20 L76 20 L76 32 Q66 40 76 48 L76 60 L4 60 L4 48 Q14 40 4 32 paper- r 18 27 44 26 2 red- p 5 50 40 9 4 ink- t 3 23 34 36 "
        "34 t 3 23 41 38 41 t 3 23 48 34 48"},

    // what the smith and the tailor need
    {"ore", 0,
        "iron M8 66 L5 44 L20 24 L42 15 L62 26 L75 48 L70 67 Q40 76 8 66 tint M20 42 L31 29 L43 40 L37 54 L24 54 M49 33 L60 32 L66 47 L53 "
        "52 M39 62 L50 55 L60 62 L49 69 tint3- M20 42 L31 29 L33 44 M49 33 L60 32 L54 42 gleam o 30 35 2 o 55 36 2"},
    {"bar", 0,
        "tint2 M62 30 L73 18 L79 46 L70 62 tint M17 30 L62 30 L70 62 L9 62 tint3 M17 30 L29 18 L73 18 L62 30 gold- r 32 40 15 12 2 gleam t "
        "3 16 36 14 46 12 56"},
    {"silk", 0,
        "tint r 6 12 68 26 12 tint2 e 66 25 8 13 tint3- o 66 25 4.5 tint M10 34 L58 34 L60 68 Q48 60 35 69 Q22 76 8 67 tint3- t 4 20 38 18 "
        "54 20 69 t 4 46 38 48 50 46 62 gold- t 2.4 10 60 22 67 35 61 48 53 59 60 gold p 4 33 48 9 4"},
    {"hide", 0,
        "tint M28 8 Q40 15 52 8 L58 20 L75 17 L68 36 L64 50 L75 66 L58 66 L46 60 L40 77 L34 60 L22 66 L5 66 L16 50 L12 36 L5 17 L22 20 "
        "tint3- M30 24 Q40 28 50 24 L56 42 L49 55 L31 55 L24 42 tint2- t 4 33 31 38 36 36 46 t 4 48 32 44 38 46 48"},
    {"fang", 0, "red t 4 8 12 30 5 62 10 bone~ M24 16 L52 16 Q62 48 32 78 Q38 46 24 16 gold r 21 7 34 12 4 gleam t 4 33 24 39 38 38 54"},
    {"horn", 0,
        "bone~ M9 56 Q10 40 26 36 Q50 30 66 3 Q78 36 57 58 Q36 79 17 75 Q7 70 9 56 brown- t 3 27 37 34 54 31 74 t 3 40 32 50 46 50 64 t "
        "2.5 54 22 62 32 64 46 gold M8 54 Q12 40 25 36 Q34 54 29 76 L17 76 Q7 70 8 54"},
    {"scale", 0,
        "tint M40 5 Q73 13 71 44 Q62 66 40 77 Q18 66 9 44 Q7 13 40 5 tint3- M40 9 Q60 20 57 42 Q50 57 40 63 Q30 57 23 42 Q20 20 40 9 "
        "tint2- t 3 40 14 40 36 40 60 t 2.5 30 22 31 38 34 52 t 2.5 50 22 49 38 46 52 gold- t 3 12 47 24 63 40 72 56 63 68 47"},

    // carved and bound
    {"rune", 0,
        "iron M22 5 L58 5 L75 38 L58 75 L22 75 L5 38 tint M26 12 L54 12 L67 38 L54 68 L26 68 L13 38 tint3- t 6 40 18 40 40 40 63 t 6 25 30 "
        "40 41 55 30 t 6 27 54 40 44 53 54 white- o 40 41 4"},
    {"spirit", 0,
        "glow o 40 44 26 tint M40 2 Q50 16 62 21 Q77 36 68 57 Q58 77 40 77 Q22 77 12 57 Q3 36 18 21 Q30 16 40 2 tint3 o 40 47 19 white- o "
        "34 40 6 tint2- t 5 26 52 40 62 54 50"},
    {"hourglass", 0,
        "sky M20 12 L60 12 Q60 30 45 40 Q60 50 60 68 L20 68 Q20 50 35 40 Q20 30 20 12 tint M27 24 L53 24 Q50 32 40 39 Q30 32 27 24 M24 67 "
        "Q28 54 40 50 Q52 54 56 67 gold r 14 3 52 10 3 r 14 67 52 10 3"},
    {"compass", 0, "gold o 40 40 35 tint o 40 40 28 tint3- o 40 40 20 red M40 14 L47 40 L33 40 white M40 66 L47 40 L33 40 gold o 40 40 4.4"},

    // drinks, food, medicine
    {"pill", 0, "tint o 40 42 27 tint3- e 32 30 11 6 -30 gold- t 3 18 50 40 62 62 50 gleam o 29 28 3"},
    {"pills", 0, "tint o 27 50 18 o 56 52 16 o 42 26 17 gleam o 21 43 3 o 50 46 3 o 36 19 3"},
    {"bottle", 0,
        "white M32 18 L48 18 L48 28 Q68 38 66 58 Q64 76 40 76 Q16 76 14 58 Q12 38 32 28 tint M15 48 Q40 40 65 48 L65 62 Q40 70 15 62 red "
        "M30 4 L50 4 L48 20 L32 20 gold t 3 28 21 40 24 52 21 gleam t 4 24 40 21 48 22 58"},
    {"vial", 0,
        "sky M33 14 L47 14 L47 34 L66 66 Q64 76 54 76 L26 76 Q16 76 14 66 L33 34 tint M29 44 L51 44 L64 67 Q62 74 54 74 L26 74 Q18 74 16 "
        "67 wood r 31 4 18 13 3 gleam o 32 62 3 o 44 54 2.4 o 48 66 3"},
    {"gourd", 0,
        "tint M40 14 Q54 14 54 26 Q54 34 48 37 Q66 42 66 58 Q66 77 40 77 Q14 77 14 58 Q14 42 32 37 Q26 34 26 26 Q26 14 40 14 brown t 5 40 "
        "16 40 6 50 2 red t 7 27 38 40 42 53 38 t 5 53 38 64 42 62 54 gleam t 5 24 52 22 60 26 68 o 33 24 2.5"},
    {"jar", 0,
        "brown~ M24 20 L56 20 Q74 36 68 58 Q62 76 40 76 Q18 76 12 58 Q6 36 24 20 red M28 30 L52 30 L56 62 L24 62 gold- M40 34 L50 46 L40 "
        "58 L30 46 red M22 12 L58 12 L62 24 L18 24 gold t 4 18 24 40 28 62 24"},
    {"peach", 0,
        "pink~ M40 14 Q56 2 68 24 Q78 54 40 76 Q2 54 12 24 Q24 2 40 14 red- t 3 40 16 33 34 38 52 leaf M36 68 Q14 80 6 62 Q22 54 36 68 M44 "
        "68 Q66 80 74 62 Q58 54 44 68 gleam e 24 28 6 4 -40"},
    {"ginseng", 0,
        "wood~ M32 28 Q40 22 48 28 Q58 38 50 50 Q62 54 68 72 Q52 64 46 60 L42 78 L36 60 Q28 66 12 72 Q18 54 30 50 Q22 38 32 28 leaf M40 26 "
        "Q22 24 16 8 Q34 6 40 26 M40 26 Q58 24 64 8 Q46 6 40 26 M40 26 Q32 12 40 0 Q48 12 40 26 red o 40 12 4"},
    {"lingzhi", 0,
        "bark M36 40 Q36 60 28 76 L44 76 Q48 60 44 40 wine~ M8 40 Q10 14 40 12 Q70 14 72 40 Q56 50 40 44 Q24 50 8 40 gold- t 3 14 38 40 26 "
        "66 38 t 3 22 26 40 18 58 26"},
    {"herb", 0,
        "leaf~ M40 76 Q12 60 16 22 Q36 34 40 76 M40 76 Q68 60 64 22 Q44 34 40 76 M40 76 Q26 36 40 4 Q54 36 40 76 tint3- t 2 40 70 40 40 40 "
        "14 t 2 38 70 28 50 20 30 t 2 42 70 52 50 60 30"},
    {"bun", 0,
        "white~ M10 54 Q12 20 40 18 Q68 20 70 54 Q56 66 40 66 Q24 66 10 54 grey- t 2 40 20 36 32 28 40 t 2 40 20 44 32 52 40 t 2 40 20 40 "
        "34 40 42 red o 40 20 4 wood r 8 58 64 12 4"},
    {"zongzi", 0,
        "leaf~ M40 6 Q48 8 74 62 Q72 72 62 72 L18 72 Q8 72 6 62 Q32 8 40 6 leaf- M40 6 L50 72 L22 72 white s 2.5 16 46 64 52 s 2.5 12 58 "
        "70 60 red t 4 40 50 32 58 34 68"},

    // money and treasure
    {"coin", 0,
        "gold~ o 40 40 32 gold- o 40 40 26 h o 40 40 23 ink- r 31 31 18 18 1 gold- r 33 33 14 14 0 h r 34 34 12 12 0 gold- t 4 40 18 40 27 "
        "t 4 40 53 40 62 t 4 18 40 27 40 t 4 53 40 62 40"},
    {"coins", 0,
        "gold~ o 28 30 20 gold- r 21 23 14 14 1 h r 23 25 10 10 0 gold~ o 54 36 18 gold- r 48 30 12 12 1 h r 50 32 8 8 0 gold~ o 38 58 20 "
        "gold- r 31 51 14 14 1 h r 33 53 10 10 0"},
    {"ingot", 0,
        "gold~ M4 34 Q12 36 22 44 Q22 20 40 20 Q58 20 58 44 Q68 36 76 34 Q72 66 56 68 L24 68 Q8 66 4 34 gold- e 40 36 17 13 gleam t 4 30 "
        "30 36 25 44 25 gleam t 3 14 48 18 58 26 63"},
    {"silver", 0,
        "steel~ M4 34 Q12 36 22 44 Q22 20 40 20 Q58 20 58 44 Q68 36 76 34 Q72 66 56 68 L24 68 Q8 66 4 34 steel- e 40 36 17 13 red- r 33 50 "
        "14 14 2 gleam t 4 30 30 36 25 44 25"},
    {"gem", 0,
        "tint M22 12 L58 12 L74 32 L40 74 L6 32 tint3- M22 12 L40 12 L30 32 L6 32 tint2- M50 32 L74 32 L40 74 gleam M24 15 L36 15 L30 24"},
    {"crystal", 0,
        "tint2 M14 40 L22 30 L30 42 L26 74 L16 72 M52 48 L62 34 L70 46 L64 72 L52 74 tint M40 4 L54 22 L50 74 L30 74 L26 22 tint3- M40 4 "
        "L40 72 L30 72 L27 23 gleam t 3 34 22 34 44"},
    {"pearl", 0, "halo o 40 40 33 white~ o 40 40 26 tint- t 6 20 50 40 64 60 50 gleam e 31 29 8 5 -35"},
    {"shard", 12,
        "tint M20 10 L48 4 L68 30 L56 50 L62 70 L34 76 L28 52 L10 38 tint3- M20 10 L48 4 L38 30 L28 52 L10 38 tint2- M56 50 L62 70 L34 76 "
        "L42 50"},
    {"feather", 35,
        "tint M40 2 Q64 22 54 50 L48 46 L50 56 L44 54 L40 62 L36 54 L30 56 L32 46 L26 50 Q16 22 40 2 white- t 3 40 8 40 40 40 79"},
    {"token", 0,
        "red t 4 40 0 40 12 gold M22 12 L58 12 L62 22 L58 64 L40 74 L22 64 L18 22 tint M27 20 L53 20 L55 26 L52 58 L40 65 L28 58 L25 26 "
        "gold- M40 26 L48 40 L40 54 L32 40 h o 40 40 4 gold o 40 12 4"},
    {"medal", 0, "red M22 4 L38 4 L46 40 L32 44 M58 4 L42 4 L34 40 L48 44 gold o 40 52 24 tint o 40 52 17 gold- p 5 40 52 13 6"},
    {"trophy", 0,
        "gold~ M20 8 L60 8 Q60 40 44 48 L44 58 L56 64 L56 72 L24 72 L24 64 L36 58 L36 48 Q20 40 20 8 gold~ t 5 20 14 4 18 10 34 26 38 t 5 "
        "60 14 76 18 70 34 54 38 red- p 5 40 26 11 5 gleam t 3 27 14 28 26 32 36"},
    {"key", 40, "gold~ o 40 18 16 h o 40 18 8 gold~ r 37 33 6 42 2 r 42 58 12 6 1 r 42 68 9 6 1 red o 40 18 3"},
    {"chest", 0,
        "wood~ r 8 34 64 38 4 wine~ M8 36 Q10 12 30 12 L50 12 Q70 12 72 36 gold r 6 33 68 6 2 r 16 13 7 60 1 r 57 13 7 60 1 gold r 31 29 "
        "18 20 4 ink- o 40 37 3 r 38.7 37 2.6 7 0"},
    {"chestopen", 0,
        "halo e 40 30 26 20 wine~ M6 24 Q12 4 30 4 L50 4 Q68 4 74 24 L66 34 L14 34 ink e 40 40 28 8 gold o 28 36 8 o 44 34 9 o 54 38 6 "
        "wood~ r 8 40 64 32 4 gold r 6 39 68 5 2 r 16 40 7 33 1 r 57 40 7 33 1 r 32 40 16 15 3"},
    {"gift", 0,
        "red~ r 12 32 56 42 3 gold r 34 32 12 42 0 wine~ r 7 20 66 15 3 gold r 33 20 14 15 0 gold t 8 40 20 24 2 18 16 40 20 t 8 40 20 56 "
        "2 62 16 40 20 o 40 19 5"},
    {"bag", 0,
        "tint M28 22 L52 22 Q76 46 66 66 Q58 76 40 76 Q22 76 14 66 Q4 46 28 22 tint M26 8 Q40 14 54 8 L51 24 L29 24 gold t 6 26 23 40 27 "
        "54 23 gold o 40 52 12 ink- r 36 48 8 8 0"},
    {"envelope", 0,
        "red~ r 16 4 48 72 4 wine~ M16 8 Q16 4 20 4 L60 4 Q64 4 64 8 L64 22 Q40 42 16 22 gold o 40 34 10 red- r 37 31 6 6 0 gold- t 2 22 "
        "62 40 68 58 62"},
    {"firework", 0,
        "red~ r 32 30 16 46 3 gold r 30 30 20 7 2 r 30 62 20 7 2 gold t 3 40 30 36 20 40 12 glow p 8 40 14 18 5 sun p 8 40 12 12 4"},
    {"lantern", 0,
        "gold t 3 40 0 40 12 red~ e 40 36 30 24 gold- t 2 28 14 20 36 28 58 t 2 52 14 60 36 52 58 t 2 40 12 40 36 40 60 gold r 28 10 24 7 "
        "2 r 28 55 24 7 2 red~ t 7 40 62 34 79 t 7 40 62 40 80 t 7 40 62 46 79 gleam e 24 26 5 8 20"},
    {"drum", 0,
        "wood r 12 22 56 36 5 red~ M10 26 Q10 58 22 66 L58 66 Q70 58 70 26 paper e 40 24 31 13 gold t 3 9 25 40 40 71 25 gold- o 18 46 2.5 "
        "o 32 51 2.5 o 48 51 2.5 o 62 46 2.5 wood s 4 52 4 40 20 o 52 4 4"},
    {"bell", 0,
        "gold~ M34 10 L46 10 Q64 18 64 44 L70 62 L10 62 L16 44 Q16 18 34 10 gold~ o 40 8 6 h o 40 8 3 gold- r 13 52 54 4 1 r 20 32 40 3 1 "
        "red- o 40 43 4 brown o 40 67 6"},
    {"tripod", 0,
        "red t 5 40 10 34 2 42 -2 iron~ M20 60 L12 78 L22 78 L28 64 M60 60 L68 78 L58 78 L52 64 gold M10 30 L70 30 Q72 64 40 66 Q8 64 10 "
        "30 gold r 6 24 68 9 3 gold t 5 12 26 6 10 18 8 t 5 68 26 74 10 62 8 tint- o 40 48 8 gold- o 40 48 4"},
    {"lamp", 0,
        "glow o 40 24 16 fire M40 4 Q52 20 48 30 Q40 38 32 30 Q28 20 40 4 sun- M40 16 Q46 24 44 30 Q40 33 36 30 Q34 24 40 16 gold~ M12 36 "
        "L68 36 Q62 54 46 56 L46 64 L58 72 L22 72 L34 64 L34 56 Q18 54 12 36"},
    {"mirror", 0, "gold~ o 40 32 27 sky o 40 32 20 gleam M28 36 L44 18 L50 22 L32 42 gold~ r 36 57 8 20 3 red t 6 40 76 46 79"},
    {"fan", 0,
        "tint M40 70 L6 30 Q40 -6 74 30 tint3- M40 70 L20 20 L28 15 M40 70 L36 12 L44 12 M40 70 L52 15 L60 20 gold- t 2 9 33 40 4 71 33 "
        "wood r 37 62 6 15 2 red t 5 40 76 34 79"},
    {"fanleaf", 20,
        "leaf~ M40 56 Q4 46 14 18 Q28 -2 40 4 Q52 -2 66 18 Q76 46 40 56 tint3- t 2 40 54 40 30 40 8 t 2 40 50 26 36 20 20 t 2 40 50 54 36 "
        "60 20 wood r 37 54 6 23 2 red t 6 40 76 48 78"},
    {"umbrella", 20,
        "wood r 38.5 20 3 56 1 tint M4 40 Q8 8 40 6 Q72 8 76 40 Q64 32 58 40 Q48 32 40 40 Q32 32 22 40 Q16 32 4 40 gold o 40 6 4 tint3- t "
        "2 40 8 28 20 23 38 t 2 40 8 52 20 57 38"},

    // paper
    {"scroll", 0,
        "paper~ r 16 14 48 52 1 ink- t 3 24 28 54 28 t 3 24 36 50 36 t 3 24 44 54 44 red- r 46 50 10 10 1 wood~ r 8 6 64 11 4 r 8 62 64 11 "
        "4 gold r 5 7 7 9 2 r 68 7 7 9 2 r 5 63 7 9 2 r 68 63 7 9 2"},
    {"rolled", 42,
        "paper r 28 6 24 68 10 tint r 26 28 28 24 2 gold r 30 0 20 9 3 r 30 71 20 9 3 red t 5 26 40 40 46 54 40 t 5 54 40 62 48 60 58"},
    {"talisman", 8,
        "sun~ r 22 4 36 72 2 red- t 4 40 10 30 18 50 24 32 32 t 4 30 38 40 34 50 38 t 4 40 34 40 52 30 62 t 4 30 48 50 48 t 4 40 52 50 62 "
        "o 30 14 2 o 50 14 2"},
    {"book", 0,
        "tint2 r 14 8 54 66 3 paper r 18 10 50 60 1 tint r 10 6 52 66 3 paper- r 40 12 14 36 1 ink- t 3 47 17 47 30 t 3 43 35 51 35 t 3 47 "
        "35 47 43 white- s 1.6 17 12 17 66 s 1.6 11 20 17 20 s 1.6 11 40 17 40 s 1.6 11 58 17 58"},
    {"books", 0,
        "wine~ r 12 54 56 16 3 paper r 56 57 12 10 1 tint r 16 38 56 16 3 paper r 60 41 12 10 1 jade r 10 22 54 16 3 paper r 52 25 12 10 1 "
        "gold- r 18 22 5 16 0 r 24 38 5 16 0 r 20 54 5 16 0"},
    {"letter", 0, "paper~ r 6 18 68 46 3 paper~ M6 20 L40 46 L74 20 L74 18 L6 18 red o 40 44 8 gold- p 5 40 44 5 2"},
    {"map", 0,
        "paper~ M6 14 L28 8 L52 16 L74 8 L74 64 L52 72 L28 64 L6 72 brown- t 2 28 9 28 64 t 2 52 16 52 71 leaf- M12 56 L22 38 L30 52 L36 "
        "46 L46 60 red- t 3 38 30 48 36 58 28 s 4 56 22 66 32 s 4 66 22 56 32"},
    {"calendar", 0,
        "paper r 10 14 60 58 4 red~ M10 30 L10 18 Q10 14 14 14 L66 14 Q70 14 70 18 L70 30 iron r 22 6 6 16 2 r 52 6 6 16 2 jade- s 7 24 50 "
        "36 62 57 39"},
    {"tablet", 0, "jade~ r 18 6 44 68 8 gold- r 24 13 32 54 4 h r 26 15 28 50 3 gold- t 3 40 20 40 60 t 3 32 30 48 30 t 3 32 44 48 44"},

    // nature and spirit
    {"flame", 0,
        "glow e 40 48 22 26 fire~ M42 2 Q46 20 60 32 Q72 56 54 72 Q40 80 26 72 Q8 58 22 36 Q24 46 32 44 Q28 20 42 2 sun- M42 30 Q56 46 50 "
        "62 Q40 74 30 62 Q26 50 36 48 Q36 38 42 30"},
    {"soulfire", 0,
        "glow e 40 48 22 26 tint M42 2 Q46 20 60 32 Q72 56 54 72 Q40 80 26 72 Q8 58 22 36 Q24 46 32 44 Q28 20 42 2 tint3- M42 30 Q56 46 50 "
        "62 Q40 74 30 62 Q26 50 36 48 Q36 38 42 30 ink- e 34 56 3 5 e 47 56 3 5"},
    {"drop", 0, "water M40 4 Q66 40 62 56 Q56 76 40 76 Q24 76 18 56 Q14 40 40 4 gleam t 5 26 48 26 60 36 68"},
    {"wave", 0,
        "water M4 70 Q6 26 38 14 Q66 10 70 34 Q60 24 50 32 Q44 42 56 50 Q70 54 76 44 L76 70 white t 6 8 56 20 28 42 18 66 24 white- o 66 "
        "34 4 o 58 28 3 t 4 20 62 32 46 40 42 t 4 40 66 50 58 66 60"},
    {"cloud", 0,
        "white~ M12 62 Q-2 52 12 42 Q8 24 28 26 Q34 8 52 18 Q70 18 66 36 Q82 44 70 60 Q40 68 12 62 tint- t 3.4 12 50 22 56 30 48 24 41 19 "
        "46 t 3.4 36 42 48 46 52 36 42 31 38 37"},
    {"whirl", 0,
        "tint t 9 10 40 14 16 40 8 66 18 70 44 t 8 70 42 66 66 40 74 18 62 20 42 t 7 20 44 24 24 42 22 58 32 56 50 tint3 t 6 54 48 46 60 "
        "34 56 32 44 42 40"},
    {"thunder", 0, "glow M44 6 L20 44 L38 44 L30 74 L62 32 L44 32 sun M46 2 L18 46 L36 46 L28 78 L64 32 L45 32 L58 2"},
    {"ice", 0,
        "sky s 6 40 4 40 76 s 6 9 22 71 58 s 6 71 22 9 58 white s 4 30 12 40 22 50 12 s 4 30 68 40 58 50 68 s 4 10 36 22 30 20 16 s 4 70 "
        "36 58 30 60 16 s 4 10 44 22 50 20 64 s 4 70 44 58 50 60 64 water o 40 40 7"},
    {"sunburst", 0, "sun p 12 40 40 37 23 fire o 40 40 19 sun- o 40 40 14"},
    {"moon", 0, "halo o 38 40 32 sun M50 4 Q12 10 12 42 Q16 76 54 76 Q30 62 32 40 Q34 18 50 4 white p 5 60 26 9 4 p 5 64 54 6 2.6"},
    {"star", 0, "gold p 5 40 42 36 17 sun- p 5 40 42 24 11 gleam t 4 22 34 34 32"},
    {"emptystar", 0, "tint- p 5 40 42 36 17 tint3- p 5 40 42 24 11"},
    {"stars", 0, "tint p 4 32 38 30 8 p 4 62 18 14 4 p 4 60 62 14 4 tint3- p 4 32 38 16 5"},
    {"mountain", 0,
        "tint2 M4 70 L24 26 L34 42 L50 10 L76 70 tint M26 70 L50 10 L76 70 white- M50 10 L60 34 L53 30 L48 38 L42 30 M24 26 L30 38 L24 36 "
        "L19 38 white t 7 4 68 22 58 40 68 t 7 34 70 54 60 76 68"},
    {"pine", 0, "bark t 9 36 76 44 50 36 22 leaf e 40 20 24 11 e 24 38 18 9 e 56 44 19 9 leaf- e 38 16 16 5"},
    {"bamboo", 0,
        "leaf~ r 24 2 9 24 2 r 24 27 9 24 2 r 24 52 9 26 2 r 44 10 8 22 2 r 44 33 8 22 2 r 44 56 8 22 2 leaf~ M52 30 Q68 22 76 34 Q62 38 "
        "52 30 M33 24 Q14 14 4 26 Q20 34 33 24 M52 54 Q66 50 72 62 Q58 64 52 54"},
    {"rocks", 0,
        "tint M6 74 Q2 56 16 50 Q18 34 32 38 Q38 14 54 20 Q68 24 66 44 Q80 52 74 74 tint3- M32 38 Q38 14 54 20 Q46 30 46 46 L32 50 M16 50 "
        "Q22 44 30 50 L24 60 L10 62 tint2- M54 52 L66 44 Q80 52 74 74 L58 74 M30 60 L40 54 L44 74 L26 74"},
    {"bush", 0,
        "leaf o 20 58 16 o 58 58 18 o 40 46 20 o 32 64 14 o 48 66 13 leaf- o 34 40 9 o 18 54 7 o 56 52 8 pink- o 30 52 2.6 o 48 46 2.6 o "
        "60 62 2.6 o 18 64 2.6"},
    {"deadtree", 0,
        "bark t 12 38 78 42 56 34 36 40 14 t 6 38 46 22 32 14 12 t 6 38 42 54 30 66 20 t 4 24 34 12 32 4 24 t 4 52 32 56 18 54 8"},
    {"coral", 0,
        "pink t 12 40 78 40 50 40 26 t 9 40 58 22 44 20 20 t 9 40 52 60 40 62 16 t 6 24 42 12 34 8 24 t 6 56 42 70 36 74 26 pink- o 40 24 "
        "5 o 20 18 4 o 62 14 4 o 8 22 3 o 74 24 3"},
    {"lotus", 0,
        "leaf e 40 66 34 9 pink~ M40 66 Q4 60 4 32 Q28 36 40 66 M40 66 Q76 60 76 32 Q52 36 40 66 pink~ M40 66 Q14 44 24 18 Q40 32 40 66 "
        "M40 66 Q66 44 56 18 Q40 32 40 66 pink~ M40 66 Q24 36 40 8 Q56 36 40 66 gold- o 40 60 4"},
    {"pinwheel", 0,
        "wood r 38 36 4 42 2 tint~ M40 34 L40 3 Q66 8 57 26 M40 34 L71 34 Q66 60 48 51 M40 34 L40 65 Q14 60 23 42 M40 34 L9 34 Q14 8 32 17 "
        "gold o 40 34 5"},
    {"flower", 0,
        "tint e 40 20 13 16 e 21 34 13 16 -72 e 28 57 13 16 -144 e 52 57 13 16 144 e 59 34 13 16 72 tint3- o 40 40 14 gold o 40 40 8"},
    {"rose", 0,
        "leaf t 5 40 44 42 62 36 79 M40 64 Q56 54 64 62 Q54 74 40 64 red~ o 40 28 24 wine- t 4 24 34 30 14 48 16 54 30 t 4 34 36 32 24 44 "
        "22 48 34 t 4 28 42 40 48 54 38"},
    {"bouquet", 0,
        "leaf t 10 40 60 22 40 6 34 t 10 40 60 58 40 74 34 t 9 40 60 40 30 40 6 red~ p 8 20 30 13 10 pink p 8 60 30 13 10 red~ p 8 40 20 "
        "14 11 pink p 8 30 44 11 8.5 red~ p 8 51 45 11 8.5 gold o 20 30 4 o 60 30 4 o 40 20 4.4 o 30 44 3.4 o 51 45 3.4 paper M22 52 L58 "
        "52 L47 78 L33 78 gold r 31 62 18 5 2"},
    {"heart", 0, "red~ M40 24 Q50 2 68 12 Q88 32 40 74 Q-8 32 12 12 Q30 2 40 24 gleam e 22 24 7 5 -40"},
    {"heartlock", 0, "red~ M40 24 Q50 2 68 12 Q88 32 40 74 Q-8 32 12 12 Q30 2 40 24 gold o 40 36 9 r 36 40 8 16 2 ink- o 40 36 4"},
    {"knot", 0,
        "red~ M40 4 L62 26 L40 48 L18 26 h M40 14 L52 26 L40 38 L28 26 red~ t 5 18 26 6 14 20 12 30 22 t 5 62 26 74 14 60 12 50 22 gold o "
        "40 26 5 o 40 51 4 red~ t 8 40 54 33 79 t 8 40 54 47 79 t 8 40 54 40 79"},

    // creatures
    {"paw", 0,
        "tint M40 36 Q60 38 62 58 Q60 72 48 68 Q40 64 32 68 Q20 72 18 58 Q20 38 40 36 tint e 16 34 8 11 -20 e 32 18 8 12 -8 e 50 18 8 12 8 "
        "e 65 34 8 11 20"},
    {"egg", 0,
        "tint M40 4 Q64 20 66 48 Q64 76 40 76 Q16 76 14 48 Q16 20 40 4 gold- t 5 17 44 28 36 40 46 52 36 63 44 tint3- o 40 24 5 o 28 60 4 "
        "o 52 60 4 gleam e 28 24 5 9 30"},
    {"eggbroken", 0,
        "halo e 40 40 26 18 tint M14 46 L24 54 L32 44 L40 54 L48 44 L56 54 L66 46 Q66 76 40 76 Q14 76 14 46 tint M26 8 Q52 -2 62 26 L52 30 "
        "L46 22 L38 30 L32 20 L20 24 Q20 14 26 8 sun p 5 40 40 9 4"},
    {"fish", -20,
        "tint M8 40 Q28 12 56 34 L74 18 Q70 40 74 60 L56 46 Q28 68 8 40 tint3- t 4 18 42 34 52 50 44 tint2- M30 24 Q40 10 48 24 white o 22 "
        "36 4.5 ink- o 21 36 2"},
    {"dragon", 0,
        "tint t 17 12 68 26 48 12 30 32 14 54 18 66 34 gold t 5 22 52 14 32 32 20 tint M46 12 Q66 4 74 22 L78 30 Q70 40 58 38 Q46 34 46 12 "
        "gold t 6 54 12 44 2 32 4 t 6 60 10 58 -2 46 -2 white o 63 21 4 ink- o 64 21 2 fire t 9 58 40 70 54 56 66 40 60 red t 3 76 32 80 "
        "42 72 48"},
    {"phoenix", 0,
        "fire~ t 12 34 40 14 54 4 78 t 12 36 42 28 60 22 79 t 12 38 42 44 62 42 79 red M26 30 Q36 14 52 22 Q74 12 78 2 Q78 34 54 44 Q36 50 "
        "26 30 sun- t 4 48 34 64 26 72 14 red o 24 22 10 gold M16 22 L6 26 L17 29 gold t 4 24 14 26 6 34 4 white o 22 21 3 ink- o 21 21 "
        "1.4"},
    {"horse", 0,
        "tint M24 76 Q18 48 30 34 L14 42 Q6 40 8 32 L30 12 L34 2 L42 12 Q70 24 66 76 tint2 M42 10 Q74 14 74 72 L60 76 Q64 42 42 24 red t 4 "
        "12 34 28 36 36 16 gold o 28 36 3.5 white o 30 20 3.5 ink- o 30 20 1.8"},
    {"tiger", 0,
        "tint o 18 18 10 o 62 18 10 tint M40 8 Q72 10 70 42 Q66 72 40 74 Q14 72 10 42 Q8 10 40 8 white M40 50 Q60 46 56 62 Q48 72 40 70 "
        "Q32 72 24 62 Q20 46 40 50 ink- t 5 40 10 40 26 t 4 30 14 34 22 t 4 50 14 46 22 t 5 12 42 24 46 t 5 68 42 56 46 t 5 14 54 24 54 t "
        "5 66 54 56 54 sun o 27 37 6 o 53 37 6 ink- o 28 37 3 o 52 37 3 M34 50 L46 50 L40 57"},
    {"butterfly", 0,
        "tint M38 40 Q20 4 6 14 Q2 42 38 42 M42 40 Q60 4 74 14 Q78 42 42 42 tint2 M38 42 Q10 46 16 66 Q32 70 40 46 M42 42 Q70 46 64 66 Q48 "
        "70 40 46 tint3- o 18 24 5 o 62 24 5 ink t 7 40 24 40 44 40 66 ink- t 2 40 26 32 14 28 12 t 2 40 26 48 14 52 12"},
    {"turtle", 0,
        "jade e 70 40 8 7 e 20 62 8 6 e 58 62 8 6 tint M6 50 Q10 18 38 18 Q66 18 70 50 Q38 62 6 50 tint2- M38 22 L52 30 L48 44 L28 44 L24 "
        "30 gold t 4 6 50 38 58 70 50 ink- o 73 38 1.8"},
    {"skull", 0,
        "bone~ M40 6 Q70 6 70 38 Q68 52 58 54 L56 72 L24 72 L22 54 Q12 52 10 38 Q10 6 40 6 ink- e 27 37 9 10 e 53 37 9 10 M40 46 L45 56 "
        "L35 56 ink- r 32 62 2.5 10 0 r 39 62 2.5 10 0 r 46 62 2.5 10 0 red- o 27 38 3 o 53 38 3"},
    {"demon", 0,
        "bone t 12 22 24 6 18 8 0 t 12 58 24 74 18 72 0 tint M40 14 Q68 16 66 44 L56 66 L40 76 L24 66 L14 44 Q12 16 40 14 sun- M20 34 L36 "
        "42 L24 45 M60 34 L44 42 L56 45 ink- M26 54 Q40 60 54 54 L48 64 L32 64 white- M30 55 L35 56 L32 63 M50 55 L45 56 L48 63 tint2- t 5 "
        "18 30 28 28 38 38 t 5 62 30 52 28 42 38"},

    // signs
    {"swords", 0,
        "steel~ M8 4 L18 8 L58 56 L52 62 L12 14 M72 4 L62 8 L22 56 L28 62 L68 14 white- M8 4 L56 58 L52 62 L12 14 gold s 6 46 66 64 50 s 6 "
        "34 66 16 50 red s 6 58 62 70 74 s 6 22 62 10 74 gold o 72 76 4 o 8 76 4"},
    {"fist", 0,
        "skin M16 34 Q16 20 26 20 L56 20 Q68 22 68 38 L66 54 Q62 66 50 68 L50 78 L28 78 L28 66 Q14 60 16 34 brown- t 3 28 22 28 40 t 3 40 "
        "22 40 40 t 3 52 22 52 40 t 4 18 42 40 44 54 42 red r 25 68 28 9 2"},
    {"palm", 0,
        "glow o 40 40 26 gold M24 76 L20 46 L8 34 Q10 26 18 30 L24 36 L22 12 Q26 4 31 12 L33 32 L36 6 Q41 -1 45 6 L46 32 L51 10 Q57 4 59 "
        "12 L57 36 L62 26 Q69 22 70 30 L62 56 L56 76 red- o 40 50 8 h o 40 50 5"},
    {"slash", 0, "glow t 14 8 66 44 52 72 10 tint t 16 6 70 46 56 74 8 tint3- t 6 14 66 46 50 70 16 tint t 9 6 46 30 34 44 8"},
    {"claws", 0,
        "tint t 11 14 6 24 36 18 76 t 13 36 2 46 36 38 78 t 11 58 6 66 36 58 76 tint3- t 3 16 14 24 36 20 66 t 4 38 10 46 36 40 70 t 3 60 "
        "14 66 36 60 66"},
    {"eye", 0, "tint M4 40 Q40 2 76 40 Q40 78 4 40 white M12 40 Q40 12 68 40 Q40 68 12 40 tint2 o 40 40 16 ink- o 40 40 8 gleam o 35 34 4"},
    {"rings", 0, "tint o 40 40 34 h o 40 40 28 tint3 o 40 40 22 h o 40 40 17 gold p 4 40 40 15 5"},
    {"yinyang", 0,
        "white o 40 40 34 ink M40 6 C85 6 85 74 40 74 C18 74 18 40 40 40 C62 40 62 6 40 6 ink- o 40 23 5 white- o 40 57 5 gold o 40 40 36 "
        "h o 40 40 33"},
    {"formation", 0,
        "tint o 40 40 36 h o 40 40 32 tint3- r 30 11 20 4 1 r 30 65 20 4 1 r 11 30 4 20 1 r 65 30 4 20 1 r 32 18 16 3 1 r 32 59 16 3 1 r "
        "18 32 3 16 1 r 59 32 3 16 1 tint p 8 40 40 18 13 tint3 o 40 40 8"},
    {"meteor", 0,
        "glow t 24 66 14 30 50 fire t 22 76 2 50 24 28 52 t 10 54 2 34 22 20 40 t 10 78 26 58 46 40 60 sun- t 8 62 16 40 36 28 52 brown o "
        "26 54 17 bark- o 20 50 4 o 30 60 5 o 32 48 3"},
    {"arrows", 0,
        "wood s 3 14 70 62 16 s 3 6 54 44 10 s 3 30 76 72 34 steel M70 6 L66 22 L56 12 M52 0 L49 15 L39 7 M80 26 L75 40 L66 32 tint t 6 8 "
        "76 20 62 t 6 2 60 12 48 t 6 24 80 36 70"},
    {"bolts", 0,
        "tint M28 4 L8 40 L22 40 L14 76 L42 30 L28 30 L40 4 M62 10 L44 42 L56 42 L48 74 L74 34 L62 34 L72 10 tint3- M29 8 L14 37 L24 37 "
        "M63 14 L50 39 L58 39"},
    {"spiral", 0, "tint t 10 40 40 50 34 48 22 32 20 20 34 24 56 46 64 66 50 70 22 tint3- o 40 40 5"},
    {"lightorb", 0, "glow o 40 40 30 tint o 40 40 24 tint3- o 37 36 15 white- o 34 32 7 sun t 4 4 52 40 62 76 26"},
    {"buddha", 0,
        "halo o 40 30 32 gold o 40 22 14 gold M10 70 Q14 40 40 38 Q66 40 70 70 Q40 80 10 70 gold- o 40 8 7 M26 48 L54 48 L46 62 L34 62 "
        "ink- t 2 33 23 37 24 t 2 43 23 47 24 red- o 40 17 2"},

    // signs of the interface
    {"lock", 0, "steel M22 40 Q20 8 40 8 Q60 8 58 40 L49 40 Q51 17 40 17 Q29 17 31 40 gold r 12 36 56 38 6 ink- o 40 50 6 r 37.5 50 5 14 1"},
    {"people", 0, "tint2 o 56 24 11 M36 64 Q38 38 56 38 Q74 38 76 64 tint o 30 26 14 M4 72 Q6 42 30 42 Q54 42 56 72"},
    {"person", 0, "tint o 40 24 17 M8 74 Q10 44 40 44 Q70 44 72 74"},
    {"gear", 0, "steel p 8 40 40 36 26 o 40 40 28 h o 40 40 12 gold o 40 40 13 h o 40 40 9"},
    {"bubble", 0,
        "white M12 10 L68 10 Q76 12 76 20 L76 48 Q74 56 68 56 L40 56 L22 74 L24 56 L12 56 Q4 54 4 48 L4 20 Q6 12 12 10 tint- o 24 33 5 o "
        "40 33 5 o 56 33 5"},
    {"clock", 0,
        "gold~ o 40 40 34 paper o 40 40 27 ink- s 4 40 40 40 20 s 4 40 40 53 47 red- o 40 40 4 ink- o 40 17 2 o 63 40 2 o 40 63 2 o 17 40 "
        "2"},
    {"flag", 0,
        "wood r 14 4 6 74 2 tint M20 8 Q40 0 52 12 Q62 18 74 10 L68 30 L74 48 Q60 54 50 46 Q38 38 20 46 gold- o 44 28 7 gold o 17 4 4"},
    {"target", 0,
        "red o 40 40 34 h o 40 40 26 red o 40 40 18 h o 40 40 11 red o 40 40 5 steel s 4 44 36 72 8 gold M62 8 L72 0 L72 8 L80 8 L70 18"},
    {"magnifier", 0, "gold o 32 32 27 h o 32 32 20 sky o 32 32 20 gleam t 5 20 30 26 20 36 18 wood s 9 54 54 72 72"},
    {"bars", 0, "tint r 8 52 12 22 2 r 26 38 12 36 2 r 44 22 12 52 2 r 62 6 12 68 2"},
    {"wifi", 0, "tint t 9 6 32 40 12 74 32 t 9 18 46 40 32 62 46 o 40 62 8"},
    {"cart", 0,
        "wood M8 30 L70 30 L62 58 L18 58 gold r 4 26 70 6 2 gold o 26 66 10 o 56 66 10 brown- o 26 66 5 o 56 66 5 red M20 10 Q40 2 58 10 "
        "L64 26 L14 26"},
    {"anvil", 0,
        "iron M6 30 L58 30 L74 24 L74 34 Q60 46 50 46 L50 56 L62 62 L62 72 L18 72 L18 62 L30 56 L30 46 Q10 44 6 30 fire r 16 22 32 8 2 "
        "wood s 5 40 18 66 6 steel r 26 2 18 17 3"},
    {"hall", 0,
        "red r 16 40 48 28 0 gold- r 18 42 4 26 0 r 30 42 4 26 0 r 46 42 4 26 0 r 58 42 4 26 0 ink- r 35 48 10 20 0 jade M2 40 Q16 34 20 "
        "24 L60 24 Q64 34 78 40 Q60 42 40 42 Q20 42 2 40 jade M14 24 Q24 18 28 8 L52 8 Q56 18 66 24 gold t 4 24 8 40 5 56 8 paper r 10 68 "
        "60 7 1"},
    {"gate", 0,
        "glow e 40 46 18 24 iron M6 76 L6 24 L18 20 L18 76 M74 76 L74 24 L62 20 L62 76 jade M0 26 Q14 20 18 8 L62 8 Q66 20 80 26 L62 26 "
        "L18 26 tint o 40 48 19 tint3- o 40 48 11 gold r 16 26 48 5 1"},
    {"portal", 0, "glow o 40 40 30 tint o 40 40 32 h o 40 40 24 tint3 t 7 24 40 32 24 50 26 54 40 44 52 34 46 white- o 40 40 5"},
    {"tower", 0,
        "red r 26 16 28 12 0 r 22 34 36 14 0 r 18 54 44 18 0 ink- r 36 20 8 8 0 r 36 38 8 10 0 r 35 58 10 14 0 jade M16 18 Q28 12 40 2 Q52 "
        "12 64 18 M12 36 Q22 32 26 27 L54 27 Q58 32 68 36 M8 56 Q18 52 22 47 L58 47 Q62 52 72 56 gold o 40 3 3 r 12 72 56 5 1"},
    {"chat", 0,
        "tint M10 8 L50 8 Q60 10 60 20 L60 34 Q58 42 50 44 L30 44 L16 56 L18 44 L10 44 Q2 42 2 34 L2 20 Q4 10 10 8 sun M36 30 L70 30 Q78 "
        "32 78 40 L78 54 Q76 62 70 62 L66 62 L68 74 L52 62 L36 62 Q28 60 28 54 L28 40 Q30 32 36 30 brown- o 42 46 3.5 o 53 46 3.5 o 64 46 "
        "3.5"},
    {"board", 0,
        "gold r 6 40 20 34 2 r 30 20 20 54 2 r 54 50 20 24 2 red p 5 40 11 11 5 white- t 4 40 32 40 48 t 3 13 50 20 50 t 3 61 60 68 60"},
    {"speaker", 0, "gold M6 30 L24 30 L50 10 L50 70 L24 50 L6 50 white t 5 58 28 64 40 58 52 t 5 66 20 76 40 66 60"},
    {"house", 0,
        "paper r 16 38 48 34 0 brown r 34 48 12 24 0 r 20 44 9 9 0 r 51 44 9 9 0 tint M2 40 Q18 30 24 12 L56 12 Q62 30 78 40 gold t 5 20 "
        "12 40 9 60 12"},
    {"dice", -12, "white r 12 12 56 56 12 red o 27 27 6 o 53 27 6 o 40 40 6 o 27 53 6 o 53 53 6"},
    {"cloudride", 0,
        "white M8 60 Q-4 48 12 42 Q16 26 32 32 Q42 18 56 30 Q74 26 72 44 Q84 54 68 62 Q38 72 8 60 sky- t 4 12 50 24 56 32 46 24 39 18 45 t "
        "4 44 50 58 52 60 40 49 35 45 43 gold t 5 8 66 40 74 74 66 t 4 22 72 44 78 64 71"},
};

// One row of the table that leads from a piece of a name to a motif. Several words may lead to the
// same motif, as "libao", "jiangli" and "haoli" all lead to "gift". The place of a row in the
// table matters as much as its content, since the first word found in a name decides.
struct Word {
    // The word is looked for anywhere inside a name, so a short one catches a lot: "dan" is also
    // found in "danger". It must not be empty, because an empty word is found in every name and
    // would hide all rows after it. The motif has to be the name of a row in MOTIFS; nothing
    // checks this, and a misspelt one would be returned by motifOfName and then draw nothing in
    // paintMotif.
    std::string_view word, motif;
};

// Longer and more special words come first.
constexpr Word WORDS[] = {
    {"bangdingyuanbao", "silver"},
    {"bangyuan", "silver"},
    {"yuanbao", "ingot"},
    {"tongbi", "coin"},
    {"tongqian", "coin"},
    {"jinbi", "coins"},
    {"coin", "coin"},
    {"gold", "ingot"},
    {"wuqi", "sword"},
    {"yushan", "fan"},
    {"nishang", "robe"},
    {"jianxia", "swords"},
    {"faling", "bell"},
    {"huwan", "bracer"},
    {"xianglian", "necklace"},
    {"jiezhi", "ring"},
    {"yupei", "amulet"},
    {"toukui", "helmet"},
    {"kuijia", "armour"},
    {"yaodai", "belt"},
    {"kuzi", "trousers"},
    {"xiezi", "boots"},
    {"mianju", "mask"},
    {"xiangnang", "sachet"},
    {"huanpei", "pendant"},
    {"fazan", "hairpin"},
    {"yinxi", "seal"},
    {"yuxi", "seal"},
    {"xinsuo", "heartlock"},
    {"aixin", "heart"},
    {"hongbao", "envelope"},
    {"libao", "gift"},
    {"jiangli", "gift"},
    {"haoli", "gift"},
    {"fudai", "bag"},
    {"baoxiang", "chest"},
    {"chest_open", "chestopen"},
    {"chest", "chest"},
    {"zakai", "eggbroken"},
    {"jindan", "egg"},
    {"choujidan", "eggbroken"},
    {"zhenxi", "gem"},
    {"yanhua", "firework"},
    {"huodong", "lantern"},
    {"mobai_hua", "bouquet"},
    {"xianhua", "bouquet"},
    {"songhua", "bouquet"},
    {"hunshi", "crystal"},
    {"jinghun", "soulfire"},
    {"zuoqihun", "soulfire"},
    {"jingpo", "lightorb"},
    {"jinghua", "crystal"},
    {"anxi", "soulfire"},
    {"rongheshi", "tablet"},
    {"suipian", "shard"},
    {"lianshenshi", "gem"},
    {"shenshi", "gem"},
    {"fuwenkong", "rings"},
    {"fuwen", "tablet"},
    {"jianyu", "gate"},
    {"yumao", "feather"},
    {"qianlizhi", "star"},
    {"jifen", "medal"},
    {"zhuzhan", "shield"},
    {"xunzhang", "medal"},
    {"rongyu", "medal"},
    {"lingpai", "token"},
    {"banggong", "token"},
    {"jingshu", "scroll"},
    {"meizi", "flower"},
    {"qianghua", "anvil"},
    {"duanzao", "anvil"},
    {"juese", "person"},
    {"chongwu", "paw"},
    {"zuoqi", "horse"},
    {"chibang", "wing"},
    {"chenghao", "crown"},
    {"zhuanzhi", "crown"},
    {"bossguishu", "crown"},
    {"dianfeng", "mountain"},
    {"xunbao", "chest"},
    {"zhanli", "fist"},
    {"zhandouli", "fist"},
    {"paiming", "trophy"},
    {"paihang", "board"},
    {"chengjiu", "trophy"},
    {"caicai", "chat"},
    {"shouchong", "sword"},
    {"chongzhi", "ingot"},
    {"chongji", "ingot"},
    {"shangcheng", "cart"},
    {"yungou", "bag"},
    {"tuangou", "people"},
    {"qianggou", "bag"},
    {"goumai", "bag"},
    {"xiangou", "hourglass"},
    {"jingji", "swords"},
    {"lianmeng", "flag"},
    {"fuben", "gate"},
    {"kaishi", "drum"},
    {"xianta", "hall"},
    {"lianlu", "tripod"},
    {"icon_dabao", "demon"},
    {"icon_lingqi", "gourd"},
    {"icon_shenshou", "flame"},
    {"boss", "demon"},
    {"monster", "demon"},
    {"richang", "calendar"},
    {"rili", "calendar"},
    {"denglu", "calendar"},
    {"qiandao", "calendar"},
    {"jijin", "coins"},
    {"zhaocai", "coins"},
    {"zajin", "egg"},
    {"tixian", "envelope"},
    {"shijiebei", "trophy"},
    {"wangzhe", "crown"},
    {"duanwu", "zongzi"},
    {"liwu", "gift"},
    {"yaoqing", "letter"},
    {"youjian", "letter"},
    {"xinxi", "letter"},
    {"jindouyun", "cloudride"},
    {"guaji", "swords"},
    {"duizhang", "crown"},
    {"xiaoren", "person"},
    {"haoyou", "people"},
    {"zudui", "people"},
    {"bangpai", "hall"},
    {"xianmeng", "hall"},
    {"chuansong", "portal"},
    {"ditu", "map"},
    {"mudidi", "flag"},
    {"mubiao", "target"},
    {"qizi", "flag"},
    {"lingxing", "star"},
    {"biaoji", "flag"},
    {"hudie", "butterfly"},
    {"denglong", "lantern"},
    {"dengmi", "lantern"},
    {"jiehun", "knot"},
    {"hunli", "heart"},
    {"xinhun", "knot"},
    {"meirishou", "gift"},
    {"huanhua", "mask"},
    {"shuxing", "bars"},
    {"xinhao", "bars"},
    {"wifi", "wifi"},
    {"yueliang", "moon"},
    {"hun", "soulfire"},
    {"feng", "rings"},
    {"jinyong", "lock"},
    {"ziyuan", "crystal"},
    {"shuang", "stars"},
    {"jingyan", "book"},
    {"exp", "book"},
    {"xing", "star"},
    {"shezhi", "gear"},
    {"xiufu", "gear"},
    {"gonggao", "scroll"},
    {"zhanghao", "person"},
    {"touzi", "dice"},
    {"dengdai", "yinyang"},
    {"beibao", "bag"},
    {"renwu", "scroll"},
    {"liaotian", "chat"},
    {"pinglun", "chat"},
    {"jineng", "palm"},
    {"shichang", "cart"},
    {"fuli", "gift"},
    {"huoyan", "flame"},
    {"yuehua", "moon"},
    {"fabao", "gourd"},
    {"jiejing", "crystal"},
    {"dan", "pill"},
    {"shi", "gem"},
};

// The list for every kind that motifOfNumber does not name in a case of its own. It holds 45
// motifs, so number 0 and number 45 both give "pill". The order is part of the result: inserting
// or moving an entry gives other pictures to the numbers behind it, and even adding one at the end
// changes numbers from 45 on, because the divisor becomes 46.
constexpr std::string_view TREASURES[] = {
    "pill",
    "gourd",
    "peach",
    "scroll",
    "pearl",
    "bottle",
    "gem",
    "feather",
    "talisman",
    "lotus",
    "crystal",
    "token",
    "book",
    "ginseng",
    "jar",
    "chest",
    "shard",
    "herb",
    "seal",
    "lamp",
    "lingzhi",
    "bag",
    "vial",
    "key",
    "mirror",
    "rolled",
    "egg",
    "bell",
    "drum",
    "tripod",
    "medal",
    "pills",
    "flower",
    "pendant",
    "fanleaf",
    "tablet",
    "soulfire",
    "coins",
    "firework",
    "umbrella",
    "horse",
    "paw",
    "books",
    "letter",
    "wing",
};
// Thirty motifs for MotifKind::Gear. Thirty is a multiple of the ten colours in TINTS, so if the
// same number chooses both the motif and the colour, each motif always comes in one colour:
// numbers 0, 30 and 60 all give "sword" with the first tint. "pendant" and "wing" are in TREASURES
// too, so those two pictures can turn up for both kinds.
constexpr std::string_view GEAR[] = {
    "sword",
    "armour",
    "boots",
    "ring",
    "helmet",
    "necklace",
    "belt",
    "staff",
    "bracer",
    "amulet",
    "fan",
    "trousers",
    "saber",
    "robe",
    "mask",
    "spear",
    "hairpin",
    "shield",
    "whisk",
    "crown",
    "rake",
    "sachet",
    "axe",
    "pendant",
    "bow",
    "crescent",
    "wing",
    "saddle",
    "hammer",
    "hook",
};
// Thirty-two motifs, a power of two, so only the lowest five bits of the number decide: 4, 36 and
// 100 all give "ice". Numbers that differ only in higher bits look the same here.
constexpr std::string_view SKILLS[] = {
    "slash",
    "flame",
    "thunder",
    "whirl",
    "ice",
    "palm",
    "sword",
    "meteor",
    "lotus",
    "claws",
    "sunburst",
    "wave",
    "formation",
    "dragon",
    "fist",
    "moon",
    "phoenix",
    "bolts",
    "shield",
    "yinyang",
    "mountain",
    "staff",
    "lightorb",
    "arrows",
    "cloud",
    "spiral",
    "buddha",
    "swords",
    "eye",
    "stars",
    "bell",
    "feather",
};
// Thirteen motifs, all of them also in SKILLS but none in SPELL_SKILLS. Keeping the two lists
// apart means that a blade skill and a spell skill never share a picture, whatever their numbers
// are; check the other list before adding to this one.
constexpr std::string_view BLADE_SKILLS[] = {
    "slash", "swords", "thunder", "whirl", "sunburst", "sword", "meteor", "shield", "claws", "dragon", "bolts", "moon", "formation"};
// As long as BLADE_SKILLS, so one number falls on the same position in both: 100 gives position 9,
// which is "cloud" here and "dragon" there. "fan" and "butterfly" are not in SKILLS, so a number
// asked for as a plain skill never shows them.
constexpr std::string_view SPELL_SKILLS[] = {
    "fan", "feather", "lotus", "ice", "phoenix", "wave", "stars", "butterfly", "flame", "cloud", "lightorb", "spiral", "yinyang"};
// Twelve motifs. "rings" and "drop" appear in none of the three skill lists; the other ten are
// shared with SKILLS, so a rune and a skill can have the same shape and then differ only by the
// colour the caller gives.
constexpr std::string_view RUNES[] = {
    "formation", "yinyang", "rings", "stars", "lightorb", "eye", "flame", "drop", "thunder", "mountain", "whirl", "ice"};

// Ten colours for things told apart by a number alone, read only through tintOfNumber. The number
// of entries also decides how many pairs of motif and colour one number can reach: with the 45
// treasures the pairs repeat after 90 numbers, with the 13 blade skills after 130, with the 30
// pieces of gear after only 30. A length that shares no factor with the lists gives the most
// variety.
constexpr Color TINTS[] = {
    {82, 156, 226},
    {196, 84, 214},
    {236, 138, 52},
    {70, 178, 128},
    {222, 72, 78},
    {232, 190, 70},
    {92, 200, 214},
    {236, 118, 168},
    {122, 108, 224},
    {150, 186, 74},
};

// Takes the array by reference so that N is deduced from the list itself; a list can grow without
// a count being kept anywhere, and a bare pointer would not compile. The remainder brings any
// 32-bit number into range, so no number has to be checked first. An array cannot have length
// zero, so the division always has a valid divisor. The view returned refers to a literal and
// outlives the call.
template <size_t N> std::string_view pick(const std::string_view (&list)[N], uint32_t number) { return list[number % N]; }

}  // namespace

// Looks the motif up by its exact name and sketches it at the given place. A name that is not in
// the table, the empty one from motifOfName included, ends the loop without drawing or reporting
// anything, so the canvas stays as it was. A caller that needs a picture in every case has to make
// sure of the name beforehand.
void paintMotif(Canvas& canvas, std::string_view motif, const Place& place, Color tint, bool dyed) {
    // A plain walk through the table with one comparison per row, done anew at each call. That
    // suits pictures painted once and kept; code that paints every frame pays for the search each
    // time, and more for motifs near the end such as "dice" or "cloudride".
    for (const Motif& m : MOTIFS)
        if (m.name == motif) {
            // A copy, because the place belongs to the caller and may serve for the next motif as
            // well. Adding to the original is ruled out by its const, and if it were allowed the
            // turns of successive motifs would pile up.
            Place turned = place;
            // Added, not set, so that the caller's own turn is kept: a place turned by 10 draws
            // the sword at 10 + 42 = 52 and a motif with turn 0 at 10. Only the turn changes; the
            // rest of the place goes on as it came.
            turned.turn += m.turn;
            // Leaves the function with the first row that fits. The tint and the dyed flag go
            // through untouched; this function neither blends the colour nor decides which parts
            // of the drawing take it.
            return sketch(canvas, m.art, turned, tint, dyed);
        }
}

// Finds a motif for a name in two passes: first the name without its closing number, compared as a
// whole with the motif names, then any known word inside it. The views returned come from the
// tables and not from the argument, so they stay valid after the caller's string is gone. Both
// passes mind upper and lower case, and all table entries are in lower case, so "Sword" finds
// nothing.
std::string_view motifOfName(std::string_view name) {
    // Cuts digits and underscores off the end only: in "coins_12" the last other character is at
    // index 4, so the first five characters, "coins", remain. Digits further inside stay, so
    // "ring2_blue" keeps its full length and equals no motif. For an empty name, or one such as
    // "1024" made only of these characters, find_last_not_of gives npos, and npos + 1 wraps round
    // to 0. That makes plain empty instead of reading out of range.
    const std::string_view plain = name.substr(0, name.find_last_not_of("_0123456789") + 1);
    // Has to run before the words, because a motif name may contain a word that leads elsewhere.
    // "coins" is a motif of its own, but the word "coin" is found inside it; with the passes the
    // other way round "coins_2" would become a single coin. In the same way "chestopen" would
    // become a closed chest.
    for (const Motif& m : MOTIFS)
        if (m.name == plain) return m.name;
    // The first word found wins, wherever in the name it stands, so a word must come before any
    // shorter word it contains. "shuxing_2" gives "bars" because "shuxing" is tried before "xing",
    // which would give "star". "zuoqihun" gives "soulfire" because it comes before "zuoqi", which
    // would give "horse". Before adding a word, look for rows above that are part of it, as they
    // would catch it first, and for longer words below that contain it, as it would catch those.
    for (const Word& w : WORDS)
        if (name.find(w.word) != name.npos) return w.motif;
    // An empty view says that the name is unknown. It can be tested with empty(), and it is
    // harmless if passed on to paintMotif, since no motif has an empty name. A caller that wants
    // some picture all the same can choose one with motifOfNumber.
    return {};
}

// Gives a steady picture to things that have only a number: the same kind and number lead to the
// same motif on every call, with nothing stored. Number 100, for example, is "fan" as gear (100 %
// 30 = 10), "ice" as a skill (100 % 32 = 4), "lightorb" as a rune (100 % 12 = 4) and "crystal" as
// a treasure (100 % 45 = 10). Different numbers can share a picture, so it does not identify a
// thing by itself.
std::string_view motifOfNumber(MotifKind kind, uint32_t number) {
    // Every branch returns, the default included, so no value of kind can run off the end of the
    // function. A new list needs both a kind and a case here.
    switch (kind) {
        case MotifKind::Gear: return pick(GEAR, number);
        case MotifKind::Skill: return pick(SKILLS, number);
        case MotifKind::BladeSkill: return pick(BLADE_SKILLS, number);
        case MotifKind::SpellSkill: return pick(SPELL_SKILLS, number);
        case MotifKind::Rune: return pick(RUNES, number);
        // Catches the treasure motifs and also any kind without a case above. A kind added to the
        // enum later therefore compiles and shows treasures until it gets its own case, so the
        // omission would be seen only in the pictures.
        default: return pick(TREASURES, number);
    }
}

// Here the position has a meaning, unlike in TINTS: the number is a grade counted from 0, and the
// first six colours, indexes 0 to 5, are fixed to the qualities. New colours belong after those
// six, since an entry put among them would shift every quality behind it.
Color tintOfKind(uint32_t number) {
    // White to pink are the qualities.
    static constexpr Color COLORS[] = {{214, 222, 234}, {72, 146, 232}, {170, 88, 226}, {240, 140, 44}, {222, 58, 56}, {246, 118, 172},
        {76, 178, 92}, {236, 192, 66}, {78, 204, 214}, {86, 82, 186}};
    // Numbers from 10 on start again at the front, so 13 gives index 3, the orange {240, 140, 44},
    // the same as quality 3. A number beyond the known grades thus gets a valid colour but one
    // that looks like a lower grade. The divisor follows the table because std::size counts it.
    return COLORS[number % std::size(COLORS)];
}

// For colours that should only differ, not tell a rank; use tintOfKind where the colour is to show
// quality. Number 27 gives index 7, {236, 118, 168}. Neighbouring numbers get different colours,
// and numbers ten apart get the same one.
Color tintOfNumber(uint32_t number) { return TINTS[number % std::size(TINTS)]; }

// Paints one of two frames of a small face. The id chooses one of 6 eyes and one of 6 mouths,
// which makes 36 faces, and each of them exists with and without the drop of water, so 72 in all;
// the whole pattern repeats after 252 ids. Only whether the frame is odd or even matters, so two
// calls, for instance with 0 and 1, give the full movement. Each call paints from the start and
// keeps nothing, so a caller that shows the face again and again does well to keep the bitmaps.
Bitmap paintSmiley(int size, uint32_t id, int frame) {
    // Chosen by id % 6. A further row would move id 6 from row 0 to the new row 6, and many later
    // ids with it. The 6 in the choice of the mouth below is the length of this table written out
    // by hand and has to change together with it. Like the mouths, these drawings name only fixed
    // colours and never tint, which is why the sketch calls below give no colour.
    static constexpr std::string_view EYES[] = {
        "ink- e 27 34 4 6 m",
        "ink- t 4 20 36 27 30 34 36 m",
        "red- M27 40 L18 31 Q20 25 27 29 Q34 25 36 31 m",
        "ink- s 3.4 21 30 33 37 m s 3.4 21 39 33 36 m",
        "white- o 27 34 8 m ink- o 28 35 4 m",
        "ink- s 4 21 35 34 35 m",
    };
    // Chosen by id / 6, so the mouth stays the same while the eyes go through one full round: ids
    // 0 to 5 have row 0, ids 6 to 11 row 1, ids 30 to 35 row 5, and id 36 comes back to row 0.
    // This table may grow without touching any number, but ids from 36 on would then get other
    // mouths.
    static constexpr std::string_view MOUTHS[] = {
        "wine- M24 50 Q40 56 56 50 Q52 68 40 68 Q28 68 24 50 pink- e 40 64 7 4",
        "wine- t 4 28 54 40 61 52 54",
        "wine- t 4 28 60 40 53 52 60",
        "wine- e 40 57 6 8",
        "wine- t 4 28 56 40 58 54 51",
        "white- r 26 51 28 10 4 ink- s 1.4 33 51 33 61 s 1.4 40 51 40 61 s 1.4 47 51 47 61",
    };
    Canvas c(size, size);
    // The f in 84.f matters: with whole numbers, any size below 84 would divide to 0 and the face
    // would have no extent. Size 84 gives 1, size 42 gives 0.5. The beat is 1 on odd frames and -1
    // on even ones; a negative odd frame leaves a remainder of -1, which also counts as true and
    // gives 1.
    float s = size / 84.f, beat = frame % 2 ? 1 : -1;
    // One place for all parts, so that the face moves as a whole and the features never slide off
    // the head. At size 84 the middle lies at (42, 41) on even frames and (42, 43) on odd ones,
    // and the last value goes from -4 to 4 along with it. The shift is multiplied by s to keep the
    // movement in proportion at small sizes. Dividing by 2.f keeps the half of an odd size: 25
    // gives 12.5.
    Place place{{size / 2.f, size / 2.f + beat * s}, s, beat * 4};
    // The head goes first because the eyes and the mouth lie inside its outline; sketched later,
    // it would cover them.
    sketch(c, "sun o 40 40 34", place);
    sketch(c, EYES[id % std::size(EYES)], place);
    // Read from left to right, this is (id / 6) % 6. Taking id % 6 here as well would tie each
    // mouth to one pair of eyes and leave 6 faces instead of 36. Example: id 24 has eyes 24 % 6 =
    // 0 and mouth 24 / 6 = 4, and since 24 % 3 = 0 and 24 % 7 = 3 it gets both additions below.
    sketch(c, MOUTHS[id / 6 % std::size(MOUTHS)], place);
    // Because 6 is a multiple of 3, this test depends on the eyes alone: it holds exactly for the
    // eyes of row 0 and row 3. The pink marks are therefore a fixed part of those two and add no
    // further faces.
    if (id % 3 == 0) sketch(c, "pink- e 17 47 6 4 m", place);
    // Holds for ids 3, 10, 17 and so on. Seven shares no factor with 36, so over a long run of ids
    // the drop meets every pairing of eyes and mouth. The two drawings are the same shape, with
    // the second coordinates 4 higher on even frames. The whole face shifts the other way on those
    // frames, so the drop moves against the head instead of being fixed to it.
    if (id % 7 == 3) sketch(c, frame % 2 ? "water M66 30 Q74 44 66 48 Q58 44 66 30" : "water M66 34 Q74 48 66 52 Q58 48 66 34", place);
    // The canvas is local and ends with this call, so the picture leaves as a Bitmap returned by
    // value. All sketching has to be done before this line.
    return c.bitmap();
}

}  // namespace art
