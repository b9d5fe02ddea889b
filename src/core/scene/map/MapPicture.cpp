/*
 * Paints the ground and the things of a map from a plan in text. read checks the plan and turns it
 * into rows of marks, highest row first, and a list of things sorted from far to near. tile and
 * small both go through paint: it builds Fields for the area and its surroundings, asks groundAt
 * for the colour of each pixel, and then lays the things over it. Chance and borders are worked
 * out from places in the whole map and not in the tile, so that neighbouring tiles fit together.
 */
#include "core/scene/map/MapPicture.h"

#include <charconv>

#include "core/scene/map/MapPoint.h"
#include "core/scene/map/MapThings.h"
#include "engine/base/Value.h"
#include "engine/draw/Paint.h"

namespace {

constexpr int kCell = MapPoint::kCell;

// How a kind of ground meets its neighbours.
enum class Edge : uint8_t { Ragged, Straight, Low, High };

// One kind of ground: the mark that stands for it in the plan, and three shades that the painting
// mixes.
struct Soil {
    char mark;
    Edge edge;
    Color deep, base, bright;
};
// In the order in which they cover each other.
constexpr Soil kSoils[] = {
    {'g', Edge::Ragged, {62, 98, 52}, {102, 140, 70}, {158, 182, 102}},  // grass
    {'m', Edge::Ragged, {86, 124, 56}, {132, 164, 82}, {192, 206, 124}},  // meadow
    {'o', Edge::Ragged, {58, 66, 42}, {92, 96, 60}, {134, 132, 88}},  // woodland
    {'a', Edge::Ragged, {96, 92, 86}, {142, 136, 124}, {188, 180, 162}},  // ash and bones
    {'n', Edge::Ragged, {150, 120, 78}, {194, 166, 114}, {226, 204, 156}},  // sand
    {'u', Edge::Ragged, {10, 13, 20}, {18, 22, 32}, {34, 40, 54}},  // the dark around a cave
    {'f', Edge::Ragged, {128, 118, 56}, {176, 164, 82}, {214, 202, 118}},  // field
    {'e', Edge::Ragged, {122, 108, 86}, {158, 142, 116}, {190, 176, 148}},  // trodden earth
    {'j', Edge::Ragged, {150, 178, 176}, {198, 216, 208}, {238, 244, 232}},  // jade
    {'d', Edge::Ragged, {140, 106, 66}, {188, 152, 102}, {220, 190, 140}},  // road
    {'i', Edge::Ragged, {176, 172, 160}, {216, 212, 198}, {246, 243, 232}},  // marble way
    {'b', Edge::Ragged, {98, 66, 42}, {146, 102, 66}, {186, 142, 98}},  // bridge
    {'k', Edge::High, {66, 72, 66}, {112, 116, 100}, {168, 168, 142}},  // rock
    {'w', Edge::Low, {30, 84, 112}, {66, 132, 154}, {140, 196, 200}},  // water
    {'c', Edge::Low, {168, 192, 218}, {214, 228, 240}, {248, 251, 253}},  // clouds
    {'s', Edge::Straight, {112, 106, 100}, {152, 146, 136}, {186, 180, 168}},  // street
    {'p', Edge::Straight, {156, 146, 128}, {196, 186, 166}, {224, 216, 198}},  // paving
    {'r', Edge::Straight, {142, 26, 34}, {186, 42, 46}, {214, 76, 66}},  // red carpet
};
constexpr size_t kKinds = std::size(kSoils);

// An unknown mark counts as the first kind, grass.
constexpr size_t kindOf(char mark) {
    for (size_t i = 0; i < kKinds; ++i)
        if (kSoils[i].mark == mark) return i;
    return 0;
}
// groundAt compares these as numbers: kinds before kField blend softly, and those from kWater on
// are taken for water or clouds. Moving a row of the table can change both.
constexpr size_t kField = kindOf('f'), kBridge = kindOf('b'), kRock = kindOf('k'), kWater = kindOf('w'), kClouds = kindOf('c'),
                 kStreet = kindOf('s');

// Mixes two whole numbers into one that looks random but is the same whenever the place is the
// same. The sums wrap around, which unsigned numbers may do.
uint32_t chance(int x, int y) {
    uint32_t h = static_cast<uint32_t>(x) * 374761393u + static_cast<uint32_t>(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return h ^ (h >> 16);
}

// Rises from 0 to 1 with a gentle start and end: 0.25 gives 0.156, 0.5 gives 0.5. Anything outside
// is held at the ends.
float smooth(float t) {
    t = std::clamp(t, 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

// A colour in floats, so that many faint mixes in a row are not rounded each time.
struct Tone {
    float r, g, b;
    Tone(Color c) : r(c.r), g(c.g), b(c.b) {}
    void to(const Tone& c, float t) {
        // Callers lean on this: a weight below 0 leaves the colour alone, so a term such as (fine
        // - 0.5) * 1.8 acts only above 0.5.
        t = std::clamp(t, 0.f, 1.f);
        r += (c.r - r) * t, g += (c.g - g) * t, b += (c.b - b) * t;
    }
    operator Color() const { return {static_cast<uint8_t>(r), static_cast<uint8_t>(g), static_cast<uint8_t>(b), 255}; }
};
constexpr Color kInk{22, 26, 34}, kFoam{236, 246, 244};

// How much of each kind of ground there is around a point: 0.5 is a border.
class Fields {
public:
    // Takes in four cells more on each side than the area itself: from cell 10 to cell 20 it
    // covers 6 to 24, which makes column_ 6 and wide_ 19. The looks to the north and south in low
    // and rock need that room.
    Fields(const std::vector<std::string>& ground, float left, float top, float right, float bottom)
        : column_(static_cast<int>(left) / kCell - 4),
          row_(static_cast<int>(top) / kCell - 4),
          wide_(static_cast<int>(right) / kCell - column_ + 5),
          high_(static_cast<int>(bottom) / kCell - row_ + 5),
          kinds_(static_cast<size_t>(wide_) * high_) {
        // Expects at least one row, and rows of equal length, as read leaves them. Cells beyond
        // the map repeat its edge.
        int last = static_cast<int>(ground.size()) - 1, end = static_cast<int>(ground[0].size()) - 1;
        for (int y = 0; y < high_; ++y)
            for (int x = 0; x < wide_; ++x) {
                size_t kind = kindOf(ground[std::clamp(row_ + y, 0, last)][std::clamp(column_ + x, 0, end)]);
                kinds_[static_cast<size_t>(y) * wide_ + x] = static_cast<uint8_t>(kind);
                // A field is made only for a kind that occurs here; an empty one means that the
                // kind is absent.
                if (fields_[kind].empty()) fields_[kind].resize(kinds_.size());
            }
        for (size_t kind = 0; kind < kKinds; ++kind) {
            if (fields_[kind].empty()) continue;
            // Filled in the order of kSoils, so groundAt lays later kinds over earlier ones.
            present_.push_back(kind);
            // The outermost ring is left at 0, since its cells lack neighbours to count.
            for (int y = 1; y < high_ - 1; ++y)
                for (int x = 1; x < wide_ - 1; ++x) {
                    int count = 0;
                    for (int j = -1; j <= 1; ++j)
                        for (int i = -1; i <= 1; ++i) count += kinds_[static_cast<size_t>(y + j) * wide_ + x + i] == kind;
                    // At a straight border the last cell of a kind has 0.6 + 0.4 * 6 / 9 = 0.87
                    // and the first one beyond has 0.4 * 3 / 9 = 0.13, so halfway between them
                    // lies 0.5. A single cell by itself still reaches 0.64.
                    fields_[kind][static_cast<size_t>(y) * wide_ + x] = 0.6f * (kinds_[static_cast<size_t>(y) * wide_ + x] == kind) +
                        0.4f * count / 9;
                }
        }
    }
    const std::vector<size_t>& present() const { return present_; }
    bool has(size_t kind) const { return !fields_[kind].empty(); }
    size_t kind(int column, int row) const {
        // Asks by the cell of the whole map; outside the window the nearest cell answers.
        return kinds_[static_cast<size_t>(std::clamp(row - row_, 0, high_ - 1)) * wide_ + std::clamp(column - column_, 0, wide_ - 1)];
    }
    float at(size_t kind, float x, float y) const {
        if (fields_[kind].empty()) return 0;
        // The values belong to the middles of the cells, hence the half. The upper limit leaves
        // room for the neighbour at i + 1 and j + 1.
        x = std::clamp(x / kCell - 0.5f - column_, 0.f, wide_ - 2.f), y = std::clamp(y / kCell - 0.5f - row_, 0.f, high_ - 2.f);
        int i = static_cast<int>(x), j = static_cast<int>(y);
        float u = x - i, v = y - j;
        const float* p = &fields_[kind][static_cast<size_t>(j) * wide_ + i];
        // Blends the four nearest middles, first across and then down.
        return (p[0] * (1 - u) + p[1] * u) * (1 - v) + (p[wide_] * (1 - u) + p[wide_ + 1] * u) * v;
    }

private:
    // The order matters: wide_ and high_ are worked out from column_ and row_, and kinds_ from
    // both of them.
    int column_, row_, wide_, high_;
    std::vector<uint8_t> kinds_;
    std::array<std::vector<float>, kKinds> fields_;
    std::vector<size_t> present_;
};

// One point of the ground.
struct Point {
    // Pixels of the whole ground, with v growing downwards from the top of the highest row.
    float u, v;
    float wide, fine, blade;  // chance, from broad to small
    explicit Point(float x, float y)
        : u(x),
          v(y),
          wide(art::cloud(x * 0.105f + y * 0.031f, y * 0.148f - x * 0.027f)),
          fine(art::cloud(x * 0.93f - y * 0.41f, y * 1.17f + x * 0.37f)),
          blade(art::cloud(x * 3.7f + y * 1.9f, y * 2.3f - x * 0.7f)) {}
};

Tone toneOf(size_t kind, const Point& p) {
    const Soil& soil = kSoils[kind];
    Tone c = soil.deep;
    // Broad patches: up to a wide of 0.16 the deep shade stays, from about 0.61 on the base has
    // replaced it. The next three lines scatter smaller light and dark spots over that.
    c.to(soil.base, p.wide * 2.2f - 0.35f);
    c.to(soil.bright, (p.fine - 0.5f) * 1.8f);
    c.to(soil.deep, (0.42f - p.blade) * 1.7f);
    c.to(soil.bright, (p.blade - 0.6f) * 1.6f);
    switch (soil.mark) {
        case 'f': {  // furrows
            // Furrows repeat every 15 pixels, dark in the first 4 and green after 8. The fine
            // chance makes them waver.
            float furrow = std::fmod(p.v + p.fine * 7 + 4096, 15.f);
            c.to(soil.deep, furrow < 4 ? 0.55f : 0);
            c.to(Color{120, 158, 66}, furrow > 8 ? (p.blade - 0.4f) * 2.2f : 0);
            break;
        }
        case 'j': {  // slabs laid like diamonds
            // Lines along both diagonals. A period of 84.8 in u + v sets them 84.8 / 1.414, about
            // 60 pixels, apart. u - v can be negative and fmod would keep the sign, so 65536 is
            // added first.
            float a = std::fmod(p.u + p.v + 65536, 84.8f), b = std::fmod(p.u - p.v + 65536, 84.8f);
            c.to(soil.deep, std::min(a, b) < 2 ? 0.5f : 0);
            break;
        }
        case 'b': {  // planks
            // A plank is 12 pixels wide: a dark joint of 1.6, then a light strip between 2 and 4.
            float plank = std::fmod(p.u + 65536, 12.f);
            c.to(kInk, plank < 1.6f ? 0.5f : 0);
            c.to(soil.bright, plank > 2 && plank < 4 ? 0.3f : 0);
            break;
        }
        default: break;
    }
    return c;
}

// Streets of rough stones, paving of large slabs; a kerb where they end.
Tone stones(size_t kind, const Point& p, const Fields& fields) {
    const Soil& soil = kSoils[kind];
    // The red carpet counts as paving too, for only the street is told apart.
    bool paving = kind != kStreet;
    float size = paving ? 60.f : 30.f, high = paving ? 60.f : 15.f;
    int row = static_cast<int>(p.v / high);
    // Odd rows are shifted by half a stone. On a street the point (40, 20) is in row 1, so x is
    // 55: the second stone, 25 pixels across and 5 down.
    float x = p.u + (row % 2) * size / 2, across = x - std::floor(x / size) * size, down = p.v - row * high;
    Tone c = soil.base;
    // One draw for the whole stone, from its column and row, so that all its pixels share the
    // shade.
    float luck = static_cast<float>(chance(static_cast<int>(x / size), row) & 255) / 255;
    c.to(luck < 0.5f ? soil.deep : soil.bright, std::abs(luck - 0.5f) * (paving ? 0.5f : 0.9f));
    c.to(soil.deep, (0.5f - p.fine) * 1.2f);
    c.to(soil.bright, (p.blade - 0.55f) * 1.2f);
    // The joint runs along the left and upper side of each stone, with a lit rim next to it.
    if (across < 1.6f || down < 1.6f) c.to(soil.deep, 0.8f);
    else if (across < 3.2f || down < 3.2f) c.to(soil.bright, 0.45f);
    // The kerb goes by the cells of the map, not by the stones.
    int column = static_cast<int>(p.u) / kCell, line = static_cast<int>(p.v) / kCell;
    float left = p.u - column * kCell, top = p.v - line * kCell;
    auto ends = [&](int dx, int dy) {
        // A neighbour of another kind ends the stones, but paving runs on to a bridge without a
        // kerb.
        return fields.kind(column + dx, line + dy) != kind && !(paving && fields.kind(column + dx, line + dy) == kBridge);
    };
    float edge = 99;
    // A neighbour is looked up only near its side. The smallest distance wins, so that a corner
    // gets the kerb of both sides.
    if (left < 7 && ends(-1, 0)) edge = std::min(edge, left);
    if (left > 23 && ends(1, 0)) edge = std::min(edge, kCell - left);
    if (top < 7 && ends(0, -1)) edge = std::min(edge, top);
    if (top > 23 && ends(0, 1)) edge = std::min(edge, kCell - top);
    // From the border inwards: 1.5 pixels of dark line, then a bright kerb up to 6.
    if (edge < 1.5f) c.to(kInk, 0.45f);
    else if (edge < 6) c.to(soil.bright, 0.55f);
    return c;
}

// inside is the share of rock at the point, already roughened by the caller; it fades the strokes
// and draws the outline.
Tone rock(const Point& p, const Fields& fields, float inside) {
    const Soil& soil = kSoils[kRock];
    float fold = art::cloud(p.u * 0.7f + p.v * 0.16f, p.v * 0.34f + 40), grain = art::cloud(p.u * 2.6f, p.v * 0.7f);
    Tone c = soil.base;
    c.to(Color{84, 108, 70}, (p.wide - 0.36f) * 2.4f);  // moss on the heights
    c.to(soil.bright, (fold - 0.5f) * 2.6f);
    c.to(soil.deep, (0.48f - fold) * 3);
    c.to(soil.deep, (0.4f - grain) * 1.6f);
    // Falls to 0 seven times while fold goes from 0 to 1, and each time a dark stroke appears. The
    // strokes fade out towards the border, where inside nears 0.5.
    float crease = std::abs(std::fmod(fold * 7, 1.f) - 0.5f);  // strokes along the folds
    c.to(kInk, (0.1f - crease) * 4 * smooth((inside - 0.5f) * 3));
    // The southern side falls off to the ground below.
    if (float face = smooth((0.66f - fields.at(kRock, p.u, p.v + 26 + grain * 18)) * 3.4f); face > 0) {
        // The share of rock 26 pixels and more to the south decides: from 0.66 up there is no
        // wall, and at 0.36 it covers fully.
        Tone wall = soil.deep;
        wall.to(soil.bright, (grain - 0.5f) * 2.4f);
        c.to(wall, face);
        c.to(kInk, 0.16f * face);
    }
    // An outline that begins below 0.56 and reaches 0.48 at the border of 0.5.
    c.to(kInk, (0.56f - inside) * 8);
    return c;
}

// Water and clouds lie lower: to the north one sees the bank.
Tone low(size_t kind, const Point& p, const Fields& fields, float inside) {
    const Soil& soil = kSoils[kind];
    bool water = kind == kWater;
    float ripple = water ? art::cloud(p.u * 0.5f + p.v * 0.1f, p.v * 1.7f)
                         : (art::cloud(p.u * 0.32f + p.fine * 6, p.v * 0.5f) + art::cloud(p.v * 0.083f + p.u * 0.021f, p.u * 0.057f)) / 2;
    Tone c = soil.base;
    c.to(soil.deep, (inside - 0.6f) * 2 + (0.5f - p.wide) * 0.8f);
    c.to(soil.bright, (ripple - 0.52f) * (water ? 3.2f : 4));
    if (!water) c.to(soil.deep, (0.44f - ripple) * 2.6f);
    // Walks north in steps of 12 pixels, 2 for water and 5 for clouds. The first step that is no
    // longer inside means that the bank hangs over this point.
    float below = inside;  // how far into it the point is, seen from ever farther north
    for (int k = 1, deep = water ? 2 : 5; k <= deep; ++k) {
        float further = fields.at(kind, p.u, p.v - k * 12.f) + (p.fine - 0.5f) * 0.16f;
        if (further > 0.5f) {
            below = further;
            continue;
        }
        // depth is 0 at the upper border and 1 at the farthest reach. The crossing of 0.5 is
        // placed between the last two looks: for water with 0.7 here and 0.3 one step north it is
        // half a step, and depth is 0.25.
        float strokes = art::cloud(p.u * 2.4f, p.v * 0.4f), depth = (k - 1 + (below - 0.5f) / std::max(below - further, 0.01f)) / deep;
        Tone bank = water ? Color{112, 98, 80} : Color{138, 140, 136};
        bank.to(kInk, (0.52f - strokes) * 2.6f + (water ? 0.25f : 0.1f));
        bank.to(Color{222, 220, 202}, (strokes - 0.56f) * 2);
        // The bank of clouds dissolves downwards: at a depth of 0.5 it still covers 0.825, at 1
        // nothing. Water keeps a firm edge.
        c.to(bank, water ? 0.95f : 1.1f - depth * depth * 1.1f);
        return c;
    }
    // A band of foam where inside lies between 0.53 and 0.63. It is reached only where no bank was
    // drawn.
    if (water) c.to(kFoam, (0.05f - std::abs(inside - 0.58f)) * 12 * (0.4f + ripple));
    return c;
}

// Picks the painter for one point. The order is the rule: straight kinds keep to their cells, then
// water and clouds, then rock, and only what is left blends softly.
Tone groundAt(const Point& p, const Fields& fields) {
    size_t here = fields.kind(static_cast<int>(p.u) / kCell, static_cast<int>(p.v) / kCell);
    if (kSoils[here].edge == Edge::Straight) return stones(here, p, fields);
    // Shifts the borders a little to and fro, so that they do not follow the grid.
    float ragged = (p.fine - 0.5f) * 0.34f + (p.blade - 0.5f) * 0.12f;
    for (size_t kind : {kWater, kClouds})
        if (float inside = fields.at(kind, p.u, p.v) + ragged * 0.3f; inside > 0.5f) return low(kind, p, fields, inside);
    if (float inside = fields.at(kRock, p.u, p.v) + ragged * 0.6f; inside > 0.5f) return rock(p, fields, inside);

    // Softer grounds blend into each other, above the one that there is most of.
    size_t most = kKinds;
    float share = 0.04f;
    for (size_t kind : fields.present())
        if (float field = kSoils[kind].edge == Edge::Ragged ? fields.at(kind, p.u, p.v) : 0; field > share) share = field, most = kind;
    // Only a cell of rock, water or clouds should get here: in a soft cell its own kind has at
    // least a quarter of 0.64, well above 0.04. The 0.6 stands in for a share that counts as
    // inside.
    if (most == kKinds)  // a corner between stones
        return here == kRock ? rock(p, fields, 0.6f) : here >= kWater ? low(here, p, fields, 0.6f) : toneOf(0, p);
    Tone c = toneOf(most, p);
    for (size_t kind : fields.present()) {
        if (kSoils[kind].edge != Edge::Ragged || kind == most) continue;
        // The same line from both sides: what lies higher reaches out where the other draws back. None where the kind is
        // not near, for that differs from tile to tile.
        const bool grown = std::max(kind, most) < kField;  // by themselves: they have no clear border
        // The sign turns with the order of the two kinds, which is what makes both sides draw one
        // line.
        const float field = fields.at(kind, p.u, p.v),
                    reach = (grown ? ragged * 2 + (p.wide - 0.5f) * 0.5f : ragged) * (kind < most ? -1 : 1);
        // Kinds with a clear border go from nothing at 0.42 to full cover at 0.56, a narrow seam
        // around 0.5. Grown ones spread the change from 0.08 to 0.91. The last factor lets the
        // cover fade out where the field falls below 0.125.
        const float cover = smooth((field + reach - (grown ? 0.08f : 0.42f)) * (grown ? 1.2f : 7)) * std::min(field * 8, 1.f);
        if (cover > 0.01f) c.to(toneOf(kind, p), cover);
    }
    if (float bridge = fields.at(kBridge, p.u, p.v);
        bridge > 0.3f && bridge < 0.62f && fields.at(kWater, p.u, p.v) + fields.at(kClouds, p.u, p.v) > 0.18f) {  // its railing
        // Dark wood over the whole band, with a lighter rail in its middle between 0.45 and 0.55.
        c.to(Color{78, 48, 32}, 0.9f);
        c.to(Color{206, 164, 112}, std::abs(bridge - 0.5f) < 0.05f ? 0.7f : 0);
    }
    // Soft ground darkens towards water and rock: not at all up to a share of 0.34, by 0.29 at
    // 0.5.
    float shore = fields.at(kWater, p.u, p.v) + fields.at(kRock, p.u, p.v);
    c.to(kInk, (shore - 0.34f) * 1.8f);
    return c;
}

}  // namespace

// Gives nothing when the sizes do not agree or a row cannot be read, so a picture that comes back
// has full rows throughout.
std::shared_ptr<const MapPicture> MapPicture::read(std::string_view text) {
    Value plan = Value::parseJson(text);
    std::shared_ptr<MapPicture> picture(new MapPicture);
    picture->pixelW_ = plan["pixelW"].toInt();
    picture->pixelH_ = plan["pixelH"].toInt();
    picture->width_ = (picture->pixelW_ + kCell - 1) / kCell;
    picture->height_ = static_cast<int>(plan["ground"].size());
    // The rows must be just as many as the height in pixels needs, rounded up to whole cells.
    if (picture->pixelW_ <= 0 || picture->height_ <= 0 || picture->height_ != (picture->pixelH_ + kCell - 1) / kCell) return nullptr;
    for (const Value& row : plan["ground"].items()) {
        std::string cells;
        const std::string& runs = row.text();
        for (const char *at = runs.data(), *end = at + runs.size(); at != end; ++at) {
            // Runs of a number and a mark: "3g2wd" becomes gggwwd. Without digits from_chars
            // leaves count as it is, so 1 has to be set anew for each run.
            unsigned count = 1;
            at = std::from_chars(at, end, count).ptr;
            // A number with no mark after it, or more cells than the map is wide.
            if (at == end || cells.size() + count > static_cast<size_t>(picture->width_)) return nullptr;
            cells.append(count, *at);
        }
        // A row that ends early is filled up with grass.
        cells.resize(picture->width_, 'g');
        // The plan starts with the lowest row, while ground_ starts with the highest.
        picture->ground_.insert(picture->ground_.begin(), std::move(cells));
    }
    for (const auto& [kind, places] : plan["things"].entries())
        for (const Value& place : places.items()) {
            Thing thing{kind, place.at(0).toInt(), place.at(1).toInt(), std::clamp(place.at(2).toInt(1), 1, 200),
                std::clamp(place.at(3).toInt(1), 1, 200)};
            // Long walls are laid in pieces.
            if (kind == "wall") {
                constexpr int kPiece = 6;
                if (thing.d > thing.w) thing.kind = "wall north";
                // A wall 14 wide gives pieces at x and x + 6, and the last 2 cells at x + 12 are
                // added after the loops like any other thing.
                for (; thing.w > kPiece; thing.x += kPiece, thing.w -= kPiece)
                    picture->things_.push_back({thing.kind, thing.x, thing.y, kPiece, thing.d});
                for (; thing.d > kPiece; thing.y += kPiece, thing.d -= kPiece)
                    picture->things_.push_back({thing.kind, thing.x, thing.y, thing.w, kPiece});
            }
            picture->things_.push_back(std::move(thing));
        }
    // A wall that runs northwards passes behind the towers on it.
    auto nearness = [](const Thing& thing) { return thing.y + (thing.kind == "wall north" ? thing.d : 0); };
    // The larger y lies farther north and is painted first, so nearer things cover it. A northward
    // wall from 4 with a depth of 6 counts as 10 and comes before a tower at 8. Equal ones keep
    // the order of the plan.
    std::stable_sort(
        picture->things_.begin(), picture->things_.end(), [&](const Thing& a, const Thing& b) { return nearness(a) > nearness(b); });
    return picture;
}

Bitmap MapPicture::tile(int column, int row) const {
    int left = column * kTile, top = row * kTile;
    // The last column and row may be narrower. Beyond the picture the size is not positive, and
    // paint returns an empty bitmap.
    return paint(left, top, std::min(kTile, pixelW_ - left), std::min(kTile, pixelH_ - top), 1);
}

Bitmap MapPicture::small(int width) const {
    // Map pixels for each pixel of the small picture: 3000 shown in 300 gives 10. The max avoids a
    // division by 0.
    float step = static_cast<float>(pixelW_) / std::max(width, 1);
    Bitmap picture = paint(0, 0, width, static_cast<int>(pixelH_ / step), step);
    for (Color& c : picture.pixels) c = art::mix(c, {236, 222, 188, 255}, 0.18f);  // on paper
    return picture;
}

Bitmap MapPicture::paint(int left, int top, int width, int height, float step) const {
    if (width <= 0 || height <= 0) return {};
    // The lowest row of cells begins at the lower edge of the picture, so the highest may be cut.
    float shift = static_cast<float>(height_ * kCell - pixelH_);
    // Ground coordinates need the shift in height only: if the rows reach 20 pixels above the
    // picture, its top pixel lies at 20. The things are placed from the lower edge and do without
    // it.
    Fields fields(ground_, static_cast<float>(left), top + shift, left + width * step, top + height * step + shift);
    Bitmap picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.at(x, y) = groundAt(Point(left + x * step, top + y * step + shift), fields);
    paintThings(picture, left, top, step);
    return picture;
}

void MapPicture::paintThings(Bitmap& picture, int left, int top, float step) const {
    // How far a painted thing may reach beyond its footprint, upwards and to the other sides. One
    // that reaches farther would be cut off at the border of a tile.
    constexpr int kHighest = 300, kWidest = 60;
    for (const Thing& thing : things_) {
        // Measured from the corner of the painted area in map pixels. thing.y counts up from the
        // lower edge, so it is turned round here.
        int x = thing.x * kCell - left, foot = pixelH_ - thing.y * kCell - top;  // of its footprint
        if (x - kWidest > picture.width * step || x + thing.w * kCell + kWidest < 0 || foot + kWidest < 0 ||
            foot - thing.d * kCell - kHighest > picture.height * step)
            continue;
        // The variant hangs on the thing's place, so each tile that shows a part of it picks the
        // same one.
        auto painted = paintMapThing(thing.kind, thing.w, thing.d, chance(thing.x, thing.y) % 4);
        const Bitmap& image = painted->picture;
        if (image.empty()) continue;
        // From here on in pixels of the picture. left and bottom are how far the image reaches
        // past the footprint on those sides.
        float fromX = (x - painted->left) / step, fromY = (foot + painted->bottom - image.height) / step;
        int endX = std::min(picture.width, static_cast<int>(fromX + image.width / step)),
            endY = std::min(picture.height, static_cast<int>(fromY + image.height / step));
        // When shrinking, a square of about step by step pixels is averaged; at full size it is a
        // single pixel.
        int block = std::max(1, static_cast<int>(step));
        for (int j = std::max(0, static_cast<int>(fromY)); j < endY; ++j)
            for (int i = std::max(0, static_cast<int>(fromX)); i < endX; ++i) {
                int u = static_cast<int>((i - fromX) * step), v = static_cast<int>((j - fromY) * step), r = 0, g = 0, b = 0, a = 0;
                for (int m = 0; m < block; ++m)
                    for (int n = 0; n < block; ++n) {
                        const Color& c = image.at(std::clamp(u + n, 0, image.width - 1), std::clamp(v + m, 0, image.height - 1));
                        // Weighted by alpha, so that the colour of clear pixels does not tint the
                        // edge.
                        r += c.r * c.a, g += c.g * c.a, b += c.b * c.a, a += c.a;
                    }
                if (!a) continue;
                int whole = 255 * block * block;
                Color& under = picture.at(i, j);
                // part already carries its alpha, so only the ground is weighted here. With a
                // block of 1 and an alpha of 51, a red of 200 over 100 gives (10200 + 100 * 204) /
                // 255 = 120.
                auto over = [&](int part, uint8_t below) { return static_cast<uint8_t>((part + below * (whole - a)) / whole); };
                under = {over(r, under.r), over(g, under.g), over(b, under.b), 255};
            }
    }
}
