/*
 * Builds a clothed figure out of simple solids (tubes, balls, skirts, caps) and painted marks.
 * `addPerson` works out the bones for the pose and hands them, with the person's looks, to a
 * `Maker`, whose part methods add to one shared sculpture. The parts are tied together by
 * `to.frame`: coordinates are read in whatever frame was set last, so a part sets its own before
 * adding and trusts no frame left by another. The face, the marks of kin, the hair and the hat set
 * none and must be called through `head()`. Hair and loose cloth trail by the bones' `drift`, and
 * an empty person leaves only what he wears.
 */
#include <algorithm>

#include "engine/draw/DollBones.h"
#include "engine/draw/Paint.h"

namespace art {

namespace {

const Color INK{34, 28, 42}, WHITE{250, 250, 252}, RED{190, 44, 48}, GOLD{236, 186, 78}, LIP{206, 76, 82};

// A larger `t` moves further from the given colour: boots take 0.62 and end up mostly dark,
// whereas a brow at 0.1 stays close to the hair.
Color darker(Color c, float t = 0.35f) { return mix(c, {24, 18, 48, 255}, t); }
Color lighter(Color c, float t = 0.35f) { return mix(c, {255, 250, 236, 255}, t); }

// Keeps references only, so sculpture, person and bones must outlive it. Points taken from
// `b.hand`, `b.foot` and the like, or passed through `b.hips(...)`, belong to the empty frame
// `{}`; plain numbers belong to the frame of the part.
struct Maker {
    Sculpture& to;
    const Person& who;
    const Bones& b;
    // Half-axes and centre of an ellipsoid: the top of the skull is at z = 12 + 14.4 = 26.4, the
    // front at y = 0.5 + 14 = 14.5. Eyes, caps and marks scale with it, but most numbers of hair,
    // hats and snouts are placed by hand around these values and would not follow a change.
    Vec3 skull{13.6f, 14, 14.4f}, middle{0, 0.5f, 12};  // of the head, in its own frame

    // Also serves as fur, scales or bone for the other kins, so a change here reaches hands, neck,
    // head and ears together.
    Clay skin() const { return {who.skin, 0.05f, who.kin == Kin::Human ? 0.6f : 0.12f}; }

    void legs() {
        // These two cuts show the legs. Humans still wear boots with them, the other kins go on
        // feet of their own skin.
        const bool bare = who.cut == Cut::Wrap || who.cut == Cut::Rags;
        const Clay trousers = bare ? skin() : Clay{darker(who.under, who.lady ? 0.1f : 0.25f)};
        const Clay boots{bare && who.kin != Kin::Human ? who.skin : darker(who.trim, 0.62f), 0.2f};
        for (int i = 0; i < 2; ++i) {
            to.frame = {};
            to.tube({mix(b.hip[i], b.knee[i], 0.18f), b.knee[i], b.foot[i]}, {4.4f * who.girth, 3.9f, 3.2f}, trousers);
            // `ahead` is the hips' forward direction with its share along the shin taken out, so
            // the foot stays at a right angle to the shin when the leg swings. The shin must not
            // run straight along `b.hips.y`, or no direction is left.
            Vec3 shin = (b.knee[i] - b.foot[i]).unit(), ahead = (b.hips.y - shin * b.hips.y.dot(shin)).unit();
            to.tube({mix(b.foot[i], b.knee[i], 0.55f), b.foot[i]}, {4.1f, 4.2f}, boots);
            // From 1.4 behind the ankle to 4.6 before it, so heel and toes differ and the foot
            // shows where the figure faces.
            to.tube({b.foot[i] + ahead * -1.4f, b.foot[i] + ahead * 4.6f}, {3.9f, 3.3f}, boots, {.flat = 0.85f, .across = b.hips.x});
        }
    }

    void arms() {
        const bool wide = who.cut == Cut::Robe || who.cut == Cut::Gown;
        const bool bare = who.cut == Cut::Rags || (who.cut == Cut::Wrap);
        const Clay sleeve = bare ? skin() : Clay{who.cloth}, cuff{who.trim, 0.4f};
        to.frame = {};
        for (int i = 0; i < 2; ++i) {
            // The narrow sleeve stops 16 percent of the forearm short of the hand and leaves room
            // for the hand's ball.
            const Vec3 wrist = mix(b.hand[i], b.elbow[i], 0.16f), down{0, 0, -1};
            if (wide) {
                // The sleeve opens towards the hand and hangs from the forearm.
                const Vec3 fore = (b.hand[i] - b.elbow[i]).unit(), end = mix(b.hand[i], b.elbow[i], 0.42f);
                // Down, without its share along the forearm, is the side to which the sleeve sags;
                // drift pulls it backwards. A level forearm gives a length of 1.25 without drift.
                // One that hangs straight down leaves only the added 0.25, which is under 0.45, so
                // the next line lets the sleeve sag to the back instead of using an unsteady
                // direction.
                Vec3 below = (down - fore * down.dot(fore)) + b.hips.y * (-b.drift * 0.02f) + down * 0.25f;
                if (below.length() < 0.45f) below = b.hips.y * -1;
                below = below.unit();
                // The middle line moves 4 along `below` while the radius grows to 7.8, so the
                // extra width goes to the hanging side and the forearm stays inside the sleeve.
                to.tube({b.shoulder[i], b.elbow[i] + below * 0.6f, end + below * 4}, {4.6f, 4.8f, 7.8f}, sleeve,
                    {.flat = 0.5f, .across = below});
                // The border is a little wider than the sleeve's 7.8, otherwise it would vanish in
                // the cloth.
                to.tube({end + below * 4 - fore * 0.4f, end + below * 4.2f + fore * 0.6f}, {7.9f, 8.3f}, {who.trim},
                    {.flat = 0.5f, .across = below});
                // The wide sleeve ends 42 percent before the hand; without this piece of forearm
                // the hand would float in the opening.
                if (!who.empty) to.tube({end, b.hand[i]}, {2.6f, 2.8f}, skin());
            } else {
                to.tube({b.shoulder[i], b.elbow[i], wrist}, {4.4f * who.girth, 3.7f * who.girth, 3.1f}, sleeve);
                // On bare arms the cuff is a bracelet that only humans wear.
                if (!bare || who.kin == Kin::Human) to.tube({mix(wrist, b.elbow[i], 0.5f), wrist}, {3.9f, 3.8f}, cuff);
            }
            if (!who.empty) to.ball(b.hand[i], 3.5f, skin());
            if (who.cut == Cut::Armour) {
                // Shoulder plates turn with the chest, and arm 0 is the one on its +x side. The
                // frame has to go back to `{}` afterwards, because the next arm's joints are given
                // there.
                to.frame = b.chest;
                float side = i ? -1.f : 1.f;
                to.ball({side * 11.5f * who.girth, 0, 18}, {6.2f, 6.6f, 4.6f}, {who.trim, 0.7f});
                to.ball({side * 13 * who.girth, 0, 14.6f}, {5, 5.8f, 3.6f}, {who.cloth, 0.6f});
                to.frame = {};
            }
        }
    }

    void trunk() {
        // Girth counts for men only here: a lady's waist and chest are fixed. With girth 1 a man
        // gets waist 7 and chest 9.6, which the trunk turns into 7.84 at the hips and 6.34 at the
        // neck.
        const float g = who.girth, waist = who.lady ? 5.9f : 7 * g, chest = who.lady ? 8 : 9.6f * g;
        const Clay cloth{who.cloth, who.cut == Cut::Armour ? 0.5f : 0.f};
        to.frame = {};
        // Hips and chest may lean differently, so the points of both are brought into the empty
        // frame, where one tube can join them.
        Vec3 hips = b.hips({0, 0, 0}), middle = b.hips({0, 0, 7}), breast = b.chest({0, 0, 9}), neck = b.chest({0, 0, 18});
        // Rings of the trunk stand level: good enough for all that moves upright, and tubes take over for the rest.
        to.tube({hips, middle, breast, neck}, {waist * 1.12f, waist, chest, chest * 0.66f}, cloth, {.flat = 0.78f, .across = b.chest.x});
        // Joins the chest frame to the head frame, so it has to come before `to.frame` changes to
        // the chest.
        if (!who.empty) to.tube({b.chest({0, 0, 17}), b.head({0, 0.5f, 1})}, {3.6f, 3.4f}, skin());
        to.frame = b.chest;
        if (who.cut == Cut::Armour) {
            to.tube({{-7 * g, 3.5f, 13}, {0, 7.8f * g, 12}, {7 * g, 3.5f, 13}}, {1.3f, 1.6f, 1.3f}, {who.trim, 0.8f});
            to.ball({0, 7.6f * g, 7.5f}, {4.2f, 1.9f, 4.2f}, {lighter(who.trim, 0.25f), 1});
        } else if (who.cut != Cut::Rags) {
            // The collar crosses before the chest.
            for (float side : {-1.f, 1.f})
                to.tube({{side * 5.2f, 0.5f, 19.5f}, {side * 3.4f, 6.2f, 14}, {-side * 1.8f, 7.3f * g, 6}}, {1.2f, 1.5f, 1.2f},
                    {side > 0 ? who.trim : who.under}, {.flat = 0.6f, .across = {0, 0, 1}});
        }
        to.frame = b.hips;
        // The belt has to clear the trunk: for a man of girth 1 its upper edge is 7 * 1.12 + 0.5 =
        // 8.34 wide around a waist of 7.
        to.skirt({{{0, 0, 9}, waist * 1.12f + 0.5f, waist * 0.95f + 0.4f}, {{0, 0, 4.4f}, waist * 1.2f + 0.6f, waist * 1.02f + 0.5f}},
            {who.cut == Cut::Wrap ? RED : who.trim, 0.3f});
        if (!who.lady && who.cut != Cut::Rags) to.ball({0, waist * 1.02f, 6.7f}, {2.5f, 1.2f, 2.5f}, {lighter(who.trim, 0.45f), 1});
    }

    void skirts() {
        struct Hem {
            float length, width;
            int folds;
        };
        // The last entry holds for the tunic and for every cut not named before it. The wrap has
        // no folds.
        const Hem hem = who.cut == Cut::Gown ? Hem{31, 17, 9}
            : who.cut == Cut::Robe           ? Hem{29, 13, 7}
            : who.cut == Cut::Coat           ? Hem{24, 12.5f, 6}
            : who.cut == Cut::Armour         ? Hem{14, 13, 8}
            : who.cut == Cut::Wrap           ? Hem{11, 10.5f, 0}
            : who.cut == Cut::Rags           ? Hem{9, 9, 5}
                                             : Hem{17, 12, 6};
        // Wider than the 5.9 and 7 of `trunk()`, so that the top of the skirt lies outside the
        // body.
        const float g = who.girth, waist = who.lady ? 6.4f : 7.6f * g;
        // Cloth falls to the ground whatever the hips do, is pushed out by the legs and lags behind.
        Vec3 start = b.hips({0, 0, 6}), down = mix(b.hips.z * -1, {0, 0, -1}, 0.55f).unit();
        const bool low = b.hips.origin.z < 22;  // sitting or lying
        // `back` is how far the hem trails, more for longer cloth. `reach` is how much of a step
        // the hem follows: a robe of 29 takes 0.97 of it, armour of 14 only 0.47, and a gown of 31
        // is capped at 1, since no hem goes further than the foot.
        const float length = low ? hem.length * 0.55f : hem.length, back = b.drift * length / 30, reach = std::min(length / 30, 1.f);
        // The z axis points against the fall of the cloth, hence the negative heights below; y
        // stays ahead.
        to.frame = Frame::along(start, down * -1, b.hips.y);
        // As long as the legs need.
        float most = hem.width * 0.9f * g - back * 0.6f, least = -hem.width * 0.9f * g - back;
        // The hem is widened to hold both feet with some room. A robe of girth 1 without drift
        // starts at 11.7 to either side; a foot 12 ahead counts as 11.6 and pushes `most` to 17.1,
        // one 8 behind pushes `least` to -12.2. Low figures count their feet as 0, because
        // stretched legs would tear the hem far out.
        for (Vec3 foot : b.foot) {
            const float at = low ? 0 : (foot - start).dot(to.frame.y) * reach;
            most = std::max(most, at + 5.5f), least = std::min(least, at - 4.5f);
        }
        // The hem becomes an ellipse around its own centre: 17.1 and -12.2 give `middle` 2.4 and
        // `deep` 14.7. After the loop `most` is at least 5.5 and `least` at most -4.5, so `deep`
        // never falls below 5.
        const float middle = (most + least) / 2, deep = (most - least) / 2;
        // The middle ring takes only 0.36 of the hem's shift at 0.45 of its length, so the cloth
        // curves out towards the leading leg. The extra 0.8 makes it belly a little.
        to.skirt({{{0, 0, 0}, waist, waist * 0.82f},
                     {{0, middle * 0.36f, -length * 0.45f}, (waist + hem.width * g) / 2 + 0.8f, (waist + deep) / 2 + 0.8f},
                     {{0, middle, -length}, hem.width * g, deep}},
            {who.cut == Cut::Armour ? darker(who.cloth, 0.2f) : who.cloth, 0, 0,
                who.lady ? lighter(who.cloth, 0.3f) : darker(who.cloth, 0.16f), -1},
            hem.folds, 0.075f);
        // The border starts at 0.91 of the length and lies just outside the skirt. Folds and their
        // depth must be the same as above, or the cloth would push through it.
        to.skirt({{{0, middle * 0.92f, -length * 0.91f}, hem.width * 0.97f * g + 0.5f, deep * 0.96f + 0.5f},
                     {{0, middle, -length - 0.6f}, hem.width * g + 0.9f, deep + 0.9f}},
            {who.trim}, hem.folds, 0.075f);
        // Still in the skirt's frame, so the ends follow its length and trail with it.
        if (who.cut == Cut::Robe || who.cut == Cut::Gown || who.cut == Cut::Tunic) {
            // The ends of the sash.
            for (float side : {-1.f, 1.f})
                to.tube({{side * 1.5f, waist * 0.85f + 0.8f, 1}, {side * 2.4f, waist * 0.95f + 2.2f, -length * 0.3f},
                            {side * 3, waist * 0.9f + 3.4f - back * 0.3f, -length * 0.62f}},
                    {1.2f, 1.5f, 1.9f}, {who.lady ? lighter(who.trim) : RED}, {.flat = 0.3f});
        }
        // The scarf hangs from the elbows, whose points are in the empty frame, so the skirt's
        // frame must be dropped first.
        if (who.lady && who.cut == Cut::Gown) {
            // A scarf of silk, from the arms over the back.
            to.frame = {};
            // `tip` is added to an elbow: the loose ends fall 13 straight down whatever the body
            // does, and only drift moves them back.
            Vec3 behind = b.chest({0, -12 - b.drift * 0.4f, 8}), tip{0, -b.drift * 0.8f, -13};
            to.tube({b.elbow[0] + tip + b.hips.x * 7, b.elbow[0] + b.hips.x * 2, behind, b.elbow[1] - b.hips.x * 2,
                        b.elbow[1] + tip - b.hips.x * 7},
                {1, 2, 2.5f, 2, 1}, {lighter(who.trim, 0.4f), 0.2f}, {.flat = 0.22f, .across = {0, 0, 1}});
        }
    }

    void cape() {
        to.frame = b.chest;
        const float d = b.drift * 0.9f;
        const Color outer = mix(who.trim, who.cloth, 0.35f);
        // Each point lower down takes more of the drift, so the cape streams in a curve while the
        // neck holds still. A drift of 10 makes `d` 9 and moves the lower three points back by
        // 2.7, 9 and 13.5.
        to.tube({{0, -5, 17}, {0, -8.5f - d * 0.3f, 4}, {0, -10 - d, -12}, {0, -11 - d * 1.5f, -23}}, {6.5f, 10, 12.5f, 13.5f},
            {darker(outer, 0.15f)}, {.flat = 0.14f});
        // The first point comes again at the end to close the collar into a ring.
        to.tube({{-8, 0.5f, 18}, {0, 5.4f, 16.5f}, {8, 0.5f, 18}, {0, -7, 18.5f}, {-8, 0.5f, 18}}, {2.4f, 2.6f, 2.4f, 2.6f, 2.4f}, {outer});
    }

    // --- The head

    Vec3 onFace(float around, float up, float out = 1.03f) const {
        // Angles are in degrees: 0, 0 is straight ahead, positive `around` goes to +x and positive
        // `up` to the crown. `out` lifts the point off the skin, so `onFace(0, 0)` is at y = 0.5 +
        // 14 * 1.03 = 14.92 where the skull ends at 14.5.
        const float a = around * 0.0174533f, u = up * 0.0174533f;
        return middle + Vec3{std::sin(a) * std::cos(u) * skull.x, std::cos(a) * std::cos(u) * skull.y, std::sin(u) * skull.z} * out;
    }

    // `side` is -1 or 1 and mirrors the eye: subtracting it from `around` moves towards the nose,
    // adding it moves outwards.
    void eye(float around, float up, float side, bool fierce) {
        const Clay ink{INK, 0, 1}, white{WHITE, 0, 1},
            iris{who.kin == Kin::Human ? mix(who.hair, {84, 130, 200, 255}, 0.62f) : Color{236, 150, 30}, 0, 1};
        // A lady keeps her tall eyes even if she is fierce, but not her brows: the tilt below asks
        // for `fierce` first.
        const float w = who.lady ? 20.f : 18.f, h = who.lady ? 30.f : fierce ? 19.f : 25.f;
        // White, ink, iris and glint sit on shells that grow from 1.012 to 1.034 of the skull,
        // each over the one before. A new layer needs a size of its own between its neighbours.
        to.mark(middle, skull * 1.012f, around, up, w, h, white);
        to.mark(middle, skull * 1.022f, around - side * 1.2f, up, w * 0.78f, h * 0.94f, ink);
        to.mark(middle, skull * 1.027f, around - side * 1.2f, up - h * 0.18f, w * 0.56f, h * 0.46f, iris);
        to.mark(middle, skull * 1.034f, around - side * 3.4f, up + h * 0.2f, w * 0.3f, h * 0.27f, white);
        // Lashes and brows: from the nose outwards and up or down.
        const float tilt = fierce ? 5.f : who.lady ? -1.5f : 1.5f;
        // The tilt lowers the inner end and raises the outer one. Fierce eyes, with 5, drop by 2.5
        // at the nose and rise by 5 outside, which gives the scowl; the brow does the same more
        // strongly.
        to.tube({onFace(around - side * w * 0.52f, up + h * 0.36f - tilt * 0.5f), onFace(around, up + h * 0.54f),
                    onFace(around + side * w * 0.62f, up + h * 0.3f + tilt)},
            {0.35f, 0.75f, 0.3f}, {INK, 0, 1, {}, 0, false});
        to.tube({onFace(around - side * w * 0.5f, up + h * 0.72f - tilt), onFace(around + side * 2, up + h * 0.86f),
                    onFace(around + side * w * 0.66f, up + h * 0.72f + tilt * 0.8f)},
            {0.5f, who.lady ? 0.5f : 0.85f, 0.2f}, {darker(who.hair, 0.1f), 0, 1, {}, 0, false});
    }

    void face() {
        // Foxes and deer keep the mild look of humans.
        const bool fierce = who.kin != Kin::Human && who.kin != Kin::Fox && who.kin != Kin::Deer;
        for (float side : {-1.f, 1.f}) eye(side * 25, -7, side, fierce);
        // Other kins get only eyes here; their muzzles and beaks come from `kin()`.
        if (who.kin != Kin::Human) return;
        const float smile = who.lady ? 8.f : 9.f;
        to.tube({onFace(-smile, -32), onFace(0, -35.5f), onFace(smile, -32)}, {0.2f, who.lady ? 0.75f : 0.5f, 0.2f},
            {who.lady ? LIP : darker(LIP, 0.25f), 0, 1, {}, 0, false});
        to.mark(middle, skull * 1.015f, 0, -20, 4.5f, 3, {mix(who.skin, {214, 120, 90, 255}, 0.4f), 0, 1});
        for (float side : {-1.f, 1.f})
            to.mark(middle, skull * 1.01f, side * 42, -25, 16, 8, {mix(who.skin, {255, 120, 110, 255}, who.lady ? 0.5f : 0.2f), 0, 1});
        if (who.lady) to.mark(middle, skull * 1.02f, 0, 27, 5, 8, {RED, 0, 1});
        // 0 is no beard, 2 the long one, any other value the short one: its tip ends at z = -17 *
        // 0.35, about -6, instead of -17.
        if (who.beard) {
            const Clay hair{who.hair};
            const float long_ = who.beard == 2 ? 1.f : 0.35f;
            to.tube({{0, 12, 2.5f}, {0, 13.4f, -4 * long_}, {0, 12 - b.drift * 0.2f, -17 * long_}},
                {who.beard == 2 ? 5.2f : 4.4f, 4.8f, 0.8f}, hair, {.flat = 0.5f});
            for (float side : {-1.f, 1.f})
                to.tube({{0, 14.2f, 6}, {side * 4.5f, 13.5f, 4.5f}, {side * 7, 12.5f, who.beard == 2 ? -3.f : 2.f}}, {1, 1.4f, 0.4f}, hair);
        }
    }

    void hairdo() {
        const Clay hair{who.hair, 0.2f};
        // Hair lies outside the eyes' outermost layer at 1.034 and inside the caps of the hats,
        // the closest of which is at 1.08.
        const Vec3 shell = skull * 1.07f;
        if (who.hairdo == Hair::None) return;
        // The hairline: open to the face, down at the sides and the back.
        const bool parted = who.lady;
        // The function gives, for each angle around the head, the height in degrees down to which
        // the hair reaches.
        to.cap(
            middle, shell,
            [&](float around) {
                float a = std::abs(around);
                // A lady's line stands at 40 in the middle and sinks to about 18 at the temples,
                // which makes the parting. The others get a wave between 19 and 33.
                float front = parted ? 18 + 22 * std::exp(-a * a / 300) : 26 + 7 * std::sin(a * 0.22f);
                // The pieces meet without a step: from 44 to 70 degrees the line slides from
                // `front` to -40, then sinks slowly to about -58 at the back. A lady's hair at 57
                // degrees is halfway, at 18 - 58 / 2 = -11.
                return a < 44 ? front : a < 70 ? front + (-40 - front) * (a - 44) / 26 : -40 - (a - 70) * 0.16f;
            },
            hair);
        const float d = b.drift * 0.55f;
        // Hats that leave no room for hair on the crown. Under them the knot, the buns and the bun
        // of long hair are left out, but hair down the back stays. A new hat that closes over the
        // top belongs in this list.
        const bool covered = who.hat == Hat::Straw || who.hat == Hat::Helmet || who.hat == Hat::Gauze || who.hat == Hat::Lotus ||
            who.hat == Hat::Veil;
        // The middle strand is at 0.3 and not 0, so the fringe falls to one side.
        if (!who.lady && who.hairdo != Hair::Short)  // strands over the forehead
            for (float side : {-1.f, 0.3f, 1.f})
                to.tube(
                    {{side * 3.5f, 11.5f, 24}, {side * 8, 15, 19}, {side * 10.5f, 12.8f, 12.5f}}, {2.6f, 2.4f, 0.4f}, hair, {.flat = 0.5f});
        for (float side : {-1.f, 1.f})  // and before the ears
            to.tube({{side * 13, 6, 16}, {side * 14.4f, 6.5f, 8}, {side * 13, 7 - d * 0.4f, who.lady ? -6.f : 0.f}}, {3.2f, 2.7f, 0.5f},
                hair, {.flat = 0.55f, .across = {0, 1, 0}});
        switch (who.hairdo) {
            case Hair::Knot:
                if (covered) break;
                to.ball({0, -2, 29.5f}, {5.4f, 5.4f, 5.6f}, hair);
                to.tube({{0, -2, 25}, {0, -2, 27}}, {5, 5.2f}, {who.trim, 0.8f});
                to.tube({{-9, -2, 29}, {9, -2, 29}}, {0.9f, 0.9f}, {GOLD, 1});
                break;
            case Hair::Tail:  // bound high, falling over the back
                to.tube({{0, -5, 25}, {0, -7, 29}}, {3.6f, 3.2f}, {who.trim, 0.7f});
                to.tube({{0, -7, 29}, {0, -16 - d * 0.5f, 28}, {0, -21 - d, 12}, {0, -20 - d * 1.6f, -6}, {0, -17 - d * 2, -16}},
                    {3.4f, 5.4f, 6.2f, 4.6f, 0.5f}, hair, {.flat = 0.6f});
                break;
            case Hair::Long:
                if (!covered) {
                    to.ball({0, -3, 28.5f}, {4.6f, 4.6f, 4.4f}, hair);
                    to.tube({{0, -3, 25}, {0, -3, 26.8f}}, {4.6f, 4.8f}, {who.trim, 0.8f});
                }
                // Long hair is loose hair with a bun on top, so it goes on into the next case.
                [[fallthrough]];
            case Hair::Loose:
                to.tube({{0, -7, 17}, {0, -13.5f - d * 0.3f, 4}, {0, -14.5f - d, -14}, {0, -13 - d * 1.7f, -27}}, {11.5f, 11.5f, 9.5f, 4},
                    hair, {.flat = 0.42f});
                break;
            case Hair::Buns:
                for (float side : {-1.f, 1.f}) {
                    // Leaves only the loop, not the switch: the hair down the back below is still
                    // added under a hat.
                    if (covered) break;
                    to.ball({side * 10.5f, -3, 27}, {6, 5.4f, 6}, hair);
                    to.tube({{side * 8.8f, -2.6f, 23.6f}, {side * 9.4f, -2.8f, 25}}, {4.6f, 4.8f}, {who.trim, 0.7f});
                    to.tube({{side * 14.5f, -3, 26}, {side * 17, -3 - d * 0.3f, 18}, {side * 16.5f, -3 - d, 9}}, {0.8f, 0.9f, 1.1f}, {RED});
                }
                to.tube({{0, -7, 17}, {0, -13.5f - d * 0.3f, 4}, {0, -14 - d, -16}, {0, -12 - d * 1.7f, -30}}, {11, 10.5f, 8, 2.5f}, hair,
                    {.flat = 0.42f});
                if (who.hat == Hat::None) to.ball({0, 11.5f, 25.5f}, {2.3f, 1.4f, 2.3f}, {lighter(who.trim), 1});
                break;
            case Hair::Tufts:
                for (float side : {-1.f, 0.f, 1.f}) to.tube({{side * 5, 3, 24}, {side * 8, -2, 32}}, {4, 0.5f}, hair);
                break;
            // Short hair ends here, with only the cap and the locks before the ears.
            default: break;
        }
    }

    void hat() {
        const Clay gold{GOLD, 1}, red{RED, 0.4f};
        switch (who.hat) {
            case Hat::Crown:
                to.skirt({{{0, 0.5f, 22}, 12.2f, 12.4f}, {{0, 0.5f, 27.5f}, 12.8f, 13}}, gold);
                // Steps of 30 are exact in a float, so the middle spike really meets `a == 0` and
                // gets its greater height. With a step that is not exact the test could miss.
                for (float a = -60; a <= 60; a += 30)
                    to.tube({{std::sin(a * 0.01745f) * 12.5f, std::cos(a * 0.01745f) * 13, 27},
                                {std::sin(a * 0.01745f) * 13.5f, std::cos(a * 0.01745f) * 14, a == 0 ? 36.f : 32.f}},
                        {2.2f, 0.4f}, gold);
                to.ball({0, 13.8f, 26.5f}, 2, red);
                break;
            case Hat::Helmet:
                // Open for 50 degrees to each side of the nose, then down to -34 over ears and
                // neck. At 1.16 it clears the hair at 1.07.
                to.cap(middle, skull * 1.16f, [](float a) { return std::abs(a) < 50 ? 24.f : -34.f; }, {who.cloth, 0.9f});
                to.skirt({{{0, 0.5f, 18.2f}, 15.2f, 15.6f}, {{0, 0.5f, 21.5f}, 14.6f, 15}}, gold);
                to.tube({{0, 0.5f, 28}, {0, 0.5f, 36}}, {2.2f, 0.7f}, gold);
                to.tube({{0, 0.5f, 36}, {0, -4 - b.drift * 0.3f, 41}, {0, -11 - b.drift * 0.6f, 36}}, {1.6f, 3.4f, 0.6f}, red);
                break;
            case Hat::Lotus:  // five leaves of a monk's crown
                // Again a step that hits 0 exactly, for the one golden leaf. `across` is the
                // direction along the rim at each leaf, {1, 0, 0} at the front, so the leaves lie
                // flat around the head.
                for (float a = -72; a <= 72; a += 36) {
                    float s = std::sin(a * 0.01745f), c = std::cos(a * 0.01745f);
                    to.tube({{s * 12.5f, c * 13, 20}, {s * 14.5f, c * 15, 26}, {s * 13.2f, c * 13.6f, 33}}, {3.6f, 4.4f, 0.5f},
                        a == 0 ? gold : red, {.flat = 0.3f, .across = {c, -s, 0}});
                }
                to.skirt({{{0, 0.5f, 17.5f}, 14.6f, 15}, {{0, 0.5f, 21}, 14.4f, 14.8f}}, gold);
                to.cap(middle, skull * 1.08f, [](float a) { return std::abs(a) < 60 ? 34.f : -30.f; }, {darker(who.cloth, 0.1f)});
                break;
            case Hat::Gauze:  // an official's
                to.cap(middle, skull * 1.12f, [](float a) { return std::abs(a) < 60 ? 26.f : 4.f; }, {{40, 36, 50}, 0.3f});
                to.ball({0, -3, 27}, {9, 7.5f, 7}, {{40, 36, 50}, 0.3f});
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 11, -7, 17}, {side * 27, -7, 18.5f}}, {1.6f, 3.2f}, {{40, 36, 50}, 0.3f},
                        {.flat = 0.3f, .across = {0, 0, 1}});
                to.ball({0, 15.4f, 20.5f}, 2.2f, {{96, 200, 170}, 1});
                break;
            case Hat::Straw:
                to.skirt({{{0, 0, 31}, 0.6f, 0.6f}, {{0, 0, 25.5f}, 12, 12}, {{0, 0, 18.5f}, 25, 25}},
                    {{222, 184, 112}, 0, 0, {188, 142, 76}, 5});
                break;
            case Hat::Band:
                to.skirt({{{0, 0.5f, 17}, 14.9f, 15.4f}, {{0, 0.5f, 20}, 14.6f, 15}}, gold);
                to.ball({0, 15.6f, 18.8f}, {2.6f, 1.4f, 2.8f}, red);
                break;
            case Hat::Feathers:  // the king's long plumes
                to.skirt({{{0, 0.5f, 19}, 14.8f, 15.3f}, {{0, 0.5f, 24}, 13.8f, 14.4f}}, gold);
                to.tube({{0, 14.8f, 23}, {0, 15.5f, 30}}, {3.6f, 0.5f}, gold, {.flat = 0.5f});
                to.ball({0, 15.8f, 21.8f}, 2, red);
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 5, 6, 25}, {side * 9, 0, 42}, {side * 16, -14 - b.drift * 0.5f, 50}, {side * 20, -30 - b.drift, 42}},
                        {1.2f, 1.6f, 1.5f, 0.4f}, {{210, 60, 52}, 0.2f, 0, {242, 200, 96}, 8});
                break;
            case Hat::Horns:
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 8, 3, 23}, {side * 16, 4, 28}, {side * 19, 3, 38}}, {3.2f, 2.6f, 0.4f}, {{232, 222, 196}, 0.6f});
                break;
            case Hat::Veil:
                to.tube({{0, -3, 27}, {0, -16, 20}, {0, -17 - b.drift * 0.5f, -4}, {0, -15 - b.drift, -26}}, {9, 15, 15, 14}, {WHITE},
                    {.flat = 0.16f});
                to.skirt({{{0, 0.5f, 21}, 14, 14.6f}, {{0, 0.5f, 25}, 13, 13.6f}}, gold);
                to.ball({0, 14.8f, 25}, {2.6f, 1.6f, 3.6f}, gold);
                break;
            case Hat::None: break;
        }
    }

    // What is not human about a head: ears, snouts, beaks.
    void kin() {
        const Clay fur = skin(), pale{lighter(who.skin, 0.6f)}, pink{{236, 150, 150}}, dark{INK, 0.4f};
        // `from` and `tip` are given for the +x side and mirrored. The inner ear lies further
        // forward and stops at 0.7 of the way: a fox's ear runs from z 21 to 37, its lining from
        // 22 to 32.2.
        auto ears = [&](Vec3 from, Vec3 tip, float wide, const Clay& inner) {
            for (float side : {-1.f, 1.f}) {
                to.tube({{side * from.x, from.y, from.z}, {side * tip.x, tip.y, tip.z}}, {wide, 0.8f}, fur, {.flat = 0.5f});
                to.tube({{side * from.x, from.y + wide * 0.35f, from.z + 1},
                            {side * (from.x + (tip.x - from.x) * 0.7f), tip.y + wide * 0.3f, from.z + (tip.z - from.z) * 0.7f}},
                    {wide * 0.55f, 0.4f}, inner, {.flat = 0.4f});
            }
        };
        // The ball is centred half a length before y = 11 and reaches one and a half lengths. For
        // a fox with length 6 the muzzle ends at 20, and the dark nose at 19.5 still sticks out of
        // it.
        auto snout = [&](float length, float wide, const Clay& clay, float drop = 0) {
            to.ball({0, 11 + length * 0.5f, 6.5f - drop}, {wide, length, wide * 0.8f}, clay);
            to.ball({0, 11 + length * 1.42f, 8.4f - drop}, {wide * 0.42f, wide * 0.3f, wide * 0.3f}, dark);
        };
        switch (who.kin) {
            case Kin::Ape:
                // Two overlapping patches make the bare face. At 1.008 they stay beneath the eyes,
                // which begin at 1.012.
                to.mark(middle, skull * 1.008f, -20, -6, 54, 66, {{250, 206, 170}});
                to.mark(middle, skull * 1.008f, 20, -6, 54, 66, {{250, 206, 170}});
                to.ball({0, 11.5f, 5.5f}, {7, 5, 5}, {{250, 206, 170}});
                to.mark({0, 11.5f, 5.5f}, {7.1f, 5.1f, 5.1f}, 0, -14, 90, 14, {darker(RED, 0.3f), 0, 1});
                for (float side : {-1.f, 1.f}) to.ball({side * 15, 0, 12}, {3, 2.4f, 5}, {{250, 206, 170}});
                break;
            case Kin::Boar:
                ears({9, 0, 21}, {19, 5, 22}, 5.5f, pink);
                to.ball({0, 13, 7}, {7.4f, 6.5f, 6}, fur);
                to.ball({0, 18.6f, 7.4f}, {5.6f, 1.8f, 4.6f}, pink);
                // The comma keeps nostril and tusk in one loop body, so both are mirrored by
                // `side`.
                for (float side : {-1.f, 1.f})
                    to.ball({side * 2, 20.2f, 7.4f}, {1, 0.5f, 1.6f}, dark),
                        to.tube({{side * 6, 15, 4}, {side * 8.5f, 18, 9}}, {1.4f, 0.3f}, {WHITE, 0.6f});
                break;
            case Kin::Bull:
                ears({12, 0, 17}, {23, 2, 15}, 4, pink);
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 9, 0, 22}, {side * 20, 1, 25}, {side * 23, 2, 37}}, {4.2f, 3.4f, 0.5f}, {{236, 226, 200}, 0.7f});
                to.ball({0, 12.5f, 5}, {8.4f, 6.5f, 6.4f}, pale);
                for (float side : {-1.f, 1.f}) to.ball({side * 3.4f, 18, 6.4f}, {1.4f, 0.8f, 1.6f}, dark);
                to.tube({{-2.6f, 18.4f, 3.6f}, {0, 19.6f, 0.8f}, {2.6f, 18.4f, 3.6f}}, {0.8f, 0.9f, 0.8f}, {GOLD, 1});
                break;
            case Kin::Fox:
            case Kin::Wolf:
                ears({8, 0, 21}, {12, -1, 37}, 5.6f, pale);
                snout(6, 4.6f, who.kin == Kin::Fox ? pale : fur);
                for (float side : {-1.f, 1.f}) to.tube({{side * 11, 6, 6}, {side * 19, 4, 2}}, {4, 0.4f}, pale, {.flat = 0.5f});
                break;
            case Kin::Tiger:
                for (float side : {-1.f, 1.f})
                    to.ball({side * 10.5f, -1, 24}, {4.4f, 2.4f, 4.4f}, fur), to.ball({side * 10.5f, 0.8f, 24}, {2.6f, 1.6f, 2.6f}, pale);
                snout(4, 6, pale);
                for (float side : {-1.f, 0.f, 1.f})
                    to.mark(middle, skull * 1.012f, side * 9, 40, 4.5f, side == 0 ? 26 : 18, dark, side * 12);
                for (float side : {-1.f, 1.f})
                    to.mark(middle, skull * 1.012f, side * 62, -6, 20, 4.5f, dark),
                        to.mark(middle, skull * 1.012f, side * 62, -20, 16, 4.5f, dark);
                break;
            case Kin::Bear:
            case Kin::Mouse: {
                const float wide = who.kin == Kin::Mouse ? 7.2f : 4.8f;
                for (float side : {-1.f, 1.f})
                    to.ball({side * 12, -1, 24}, {wide, 2, wide}, fur),
                        to.ball({side * 12, 0.9f, 24}, {wide * 0.65f, 1.4f, wide * 0.65f}, pink);
                snout(who.kin == Kin::Mouse ? 6.f : 4.5f, who.kin == Kin::Mouse ? 4.f : 5.4f, pale);
                if (who.kin == Kin::Mouse)
                    for (float side : {-1.f, 1.f}) to.tube({{side * 2, 18, 7}, {side * 13, 17, 9}}, {0.35f, 0.2f}, dark);
                break;
            }
            case Kin::Deer:
                ears({11, 0, 18}, {22, 0, 22}, 4, pink);
                snout(6, 4.4f, pale);
                for (float side : {-1.f, 1.f}) {
                    to.tube({{side * 5, -1, 25}, {side * 10, -3, 36}, {side * 8, -2, 46}}, {1.7f, 1.4f, 0.5f}, {{176, 130, 84}, 0.2f});
                    to.tube({{side * 9.6f, -3, 34}, {side * 17, 0, 41}}, {1.3f, 0.4f}, {{176, 130, 84}, 0.2f});
                }
                break;
            case Kin::Shrimp:
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 4, 12, 19}, {side * 12, 18, 34}, {side * 22, 4 - b.drift * 0.4f, 44}}, {1.1f, 0.8f, 0.3f}, fur),
                        to.tube({{side * 8, 9, 20}, {side * 10, 12, 25}}, {2, 3}, fur);
                to.tube({{0, 10, 20}, {0, 24, 24}}, {4.2f, 0.4f}, {darker(who.skin, 0.2f), 0.5f});
                break;
            case Kin::Fish:
                for (float side : {-1.f, 1.f})
                    to.tube(
                        {{side * 13, 0, 11}, {side * 24, -4, 17}}, {6, 1}, {lighter(who.skin), 0.3f}, {.flat = 0.2f, .across = {0, 0, 1}});
                to.tube(
                    {{0, 6, 25}, {0, -3, 34}, {0, -15, 24}}, {2, 6, 1}, {lighter(who.skin), 0.3f}, {.flat = 0.2f, .across = {0, 1, 0.6f}});
                to.ball({0, 12, 4}, {6.5f, 3.5f, 3}, pale);
                break;
            case Kin::Bird:
                to.tube({{0, 11, 9}, {0, 19, 7.5f}, {0, 22, 2.5f}}, {5, 3.8f, 0.5f}, {{242, 178, 62}, 0.6f});
                for (float k : {-1.f, 0.f, 1.f})
                    to.tube({{k * 3, 2, 25}, {k * 8, -8, 36}, {k * 11, -18, 38}}, {3.4f, 3, 0.4f}, {who.trim, 0.2f}, {.flat = 0.5f});
                break;
            case Kin::Skull: {
                const Clay hole{{36, 26, 44}, 0, 1}, fire{{255, 110, 70}, 0, 1};
                for (float side : {-1.f, 1.f}) {
                    // `face()` has already put ordinary eyes here, up to 1.034. The sockets at
                    // 1.04 have to lie over them, and the glow at 1.05 over the sockets.
                    to.mark(middle, skull * 1.04f, side * 26, -6, 30, 32, hole);
                    to.mark(middle, skull * 1.05f, side * 26, -8, 11, 11, fire);
                }
                to.mark(middle, skull * 1.04f, 0, -24, 9, 12, hole);
                to.ball({0, 7.5f, 1.5f}, {8, 7, 4.6f}, fur);
                // Five dark lines, from x -4 to 4, divide the jaw into teeth.
                for (float x = -4; x <= 4; x += 2) to.tube({{x, 14, 4}, {x, 14.4f, 0}}, {0.35f, 0.35f}, hole);
                break;
            }
            case Kin::Lizard:
                snout(7, 6, pale, 1);
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 6, 2, 23}, {side * 9, -8, 33}, {side * 8, -16, 35}}, {2.6f, 2, 0.4f}, {GOLD, 0.7f});
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 5, 18, 7}, {side * 14, 20, 10}, {side * 18, 14 - b.drift * 0.3f, 2}}, {0.8f, 0.7f, 0.3f}, {who.trim});
                break;
            // A spirit gets nothing more, so its face is the eyes alone: `face()` gave it no mouth
            // either.
            case Kin::Spirit:
            case Kin::Human: break;
        }
    }

    void head() {
        to.frame = b.head;
        to.ball(middle, skull, skin());
        // Ears of the other kins, where they have them, are made in `kin()`.
        if (who.kin == Kin::Human)
            for (float side : {-1.f, 1.f}) to.ball({side * 13.6f, 0, 10}, {2, 2.4f, 3.4f}, skin());
        face();
        kin();
        hairdo();
        hat();
    }

    void tail() {
        to.frame = b.hips;
        const float d = b.drift;
        const bool bushy = who.kin == Kin::Fox || who.kin == Kin::Wolf;
        // The radii must match the four points one for one. They are spelled out as vectors
        // because a bare list in braces cannot stand in a choice with `?`. A fox's or wolf's tail
        // swells to 6.5 and closes to a tip; the others stay thin.
        to.tube({{0, -5, 2}, {3, -15, -2}, {6, -23 - d * 0.5f, 8}, {4, -25 - d, 20}},
            bushy ? std::vector<float>{2, 5.5f, 6.5f, 0.8f} : std::vector<float>{2, 1.8f, 1.6f, 1.2f},
            {who.skin, 0, 0, bushy ? lighter(who.skin, 0.8f) : who.skin, bushy ? 0.6f : 0.f});
    }
};

}  // namespace

// Adds one person to the sculpture, in the pose given. For an empty one legs, boots and the whole
// head with its hat are skipped here, while `trunk()` and `arms()` leave out neck and hands
// themselves; cape and tail do not depend on it.
void addPerson(Sculpture& to, const Person& person, const DollPose& pose) {
    const Bones bones = bonesOf(pose, person);
    Maker maker{to, person, bones};
    if (!person.empty) maker.legs();
    maker.skirts();
    maker.trunk();
    maker.arms();
    if (person.cape) maker.cape();
    if (person.tail) maker.tail();
    if (!person.empty) maker.head();
    // What the caller adds next must not be read in the frame of the last part.
    to.frame = {};
}

}  // namespace art
