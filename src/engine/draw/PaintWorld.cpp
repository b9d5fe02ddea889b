/*
 * Paints one rectangular tile of a map's ground in map coordinates, so that tiles painted
 * separately fit together. paintGround picks a Soil by the map's name and builds a Depth from the
 * cells. For each pixel it then layers noise, paving, bank and flood by how deep the point lies in
 * blocked cells. Growth and flowers go on a Canvas that is laid over the tile at the end. Their
 * choice depends only on cell coordinates, so neighbouring tiles agree on a plant that crosses
 * their border.
 */
#include "engine/draw/PaintWorld.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/PaintMotifs.h"

namespace art {

namespace {

struct Soil {
    // Separated by single spaces; a double space would yield an empty word, which is found in any
    // name.
    std::string_view maps;  // words in the names of maps that lie on it
    Color deep, base, bright;
    Color bank, bankLight;  // where one cannot walk: first a bank,
    Color flood, floodLight;  // then water, cloud, lava
    std::string_view growth;  // motifs on the bank
    bool paved;
};

// Order matters, because the first row with a word anywhere inside the name wins: a name with both
// "sha" and "cheng" gets the sand. The last row serves names that match nothing.
constexpr Soil SOILS[] = {
    {"difu huangquan siwang", {34, 36, 52}, {66, 64, 88}, {112, 102, 128}, {40, 30, 44}, {104, 84, 110}, {22, 60, 52}, {74, 152, 112},
        "deadtree rocks skull", false},
    {"donghai longgong hai shuilian", {24, 84, 98}, {56, 134, 142}, {132, 196, 186}, {30, 74, 96}, {96, 156, 160}, {10, 38, 78},
        {34, 84, 136}, "coral rocks crystal", false},
    {"bing xue", {128, 158, 182}, {190, 214, 228}, {242, 248, 252}, {108, 132, 160}, {214, 230, 242}, {52, 108, 158}, {132, 190, 222},
        "rocks crystal pine", false},
    {"sha huang guzhanchang", {128, 92, 54}, {184, 144, 92}, {226, 196, 138}, {104, 70, 44}, {176, 128, 82}, {84, 54, 38}, {134, 92, 58},
        "rocks deadtree", false},
    {"huoyan yan mo shenyuan", {70, 38, 34}, {118, 64, 48}, {176, 104, 66}, {46, 26, 30}, {104, 60, 50}, {180, 44, 16}, {255, 176, 60},
        "rocks deadtree flame", false},
    {"tian xian wangzhe lingxu dao", {146, 158, 178}, {206, 212, 222}, {248, 246, 238}, {120, 134, 160}, {226, 228, 232}, {150, 182, 214},
        {238, 244, 250}, "pine rocks bush", true},
    {"cheng si gong jingji bangzhan fuben boss", {104, 98, 92}, {158, 148, 132}, {202, 192, 170}, {56, 84, 52}, {118, 148, 84},
        {34, 92, 112}, {104, 172, 178}, "pine bamboo bush lantern", true},
    {"", {54, 90, 46}, {96, 136, 64}, {158, 182, 96}, {62, 66, 48}, {134, 130, 90}, {30, 88, 122}, {98, 174, 190}, "pine rocks bush bamboo",
        false},
};

const Soil& soilOf(std::string_view map) {
    for (const Soil& soil : SOILS)
        for (size_t start = 0; start < soil.maps.size();) {
            size_t end = std::min(soil.maps.find(' ', start), soil.maps.size());
            if (map.find(soil.maps.substr(start, end - start)) != map.npos) return soil;
            start = end + 1;
        }
    return SOILS[std::size(SOILS) - 1];
}

// Hashes a cell to bits that look random but are the same on each call. Negative coordinates wrap
// around as unsigned numbers.
uint32_t chance(int x, int y) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return h ^ (h >> 16);
}

struct Shade {
    float r, g, b;
    Shade(Color c) : r(c.r), g(c.g), b(c.b) {}
    // Clamps t, so callers can pass raw ramps such as wide * 2.4 - 0.5, which is 0 up to 0.21 and
    // 1 from 0.625. It also keeps the channels between the two colours, so the conversion below
    // needs no clamp.
    void to(Color c, float t) {
        t = std::clamp(t, 0.f, 1.f);
        r += (c.r - r) * t, g += (c.g - g) * t, b += (c.b - b) * t;
    }
    operator Color() const { return {uint8_t(r), uint8_t(g), uint8_t(b), 255}; }
};

// How deep a point lies within blocked cells: 0 open ground, 0.5 the border, 1 far inside.
class Depth {
public:
    // The cell size must be above 0. _size has to stay declared first among the members, since the
    // others are computed from it.
    Depth(int w, int h, int left, int top, const Ground& ground)
        : _size(float(ground.cellSize)), _column(int(std::floor(left / _size)) - 3), _row(int(std::floor(top / _size)) - 3) {
        _wide = int(w / _size) + 9, _high = int(h / _size) + 9;
        // Two more cells on each side than the field, so that the 5 by 5 sum has neighbours at its
        // edges too. Without a cell function the ground counts as open.
        std::vector<float> raw(size_t(_wide + 4) * (_high + 4));
        for (int y = 0; y < _high + 4; ++y)
            for (int x = 0; x < _wide + 4; ++x)
                raw[size_t(y) * (_wide + 4) + x] = ground.cell && ground.cell(_column + x - 2, _row + y - 2) == 1;
        _field.resize(size_t(_wide) * _high);
        for (int y = 0; y < _high; ++y)
            for (int x = 0; x < _wide; ++x) {
                float sum = 0, near = 0;
                for (int j = 0; j < 5; ++j)
                    for (int i = 0; i < 5; ++i) {
                        float v = raw[size_t(y + j) * (_wide + 4) + x + i];
                        sum += v;
                        if (i == 2 && j == 2) near = v;
                    }
                // Open cells reach at most 0.365, blocked ones at least 0.635. At a long straight
                // border they are 0.152 and 0.848, whose middle is exactly 0.5, so the blend in
                // at() puts the border where the cells meet.
                _field[size_t(y) * _wide + x] = near ? 0.62f + 0.38f * sum / 25 : 0.38f * sum / 25;
            }
    }
    float at(float x, float y) const {
        // Takes map coordinates. The 0.5 puts a cell's value at its centre, and the limit of _wide
        // - 2 keeps the right and lower neighbours inside the field.
        x = std::clamp(x / _size - 0.5f - _column, 0.f, float(_wide - 2)), y = std::clamp(y / _size - 0.5f - _row, 0.f, float(_high - 2));
        int i = int(x), j = int(y);
        float u = x - i, v = y - j;
        const float* p = &_field[size_t(j) * _wide + i];
        return (p[0] * (1 - u) + p[1] * u) * (1 - v) + (p[_wide] * (1 - u) + p[_wide + 1] * u) * v;
    }

private:
    float _size;
    int _column, _row, _wide, _high;
    std::vector<float> _field;
};

}  // namespace

Bitmap paintGround(int w, int h, int left, int top, const Ground& ground) {
    const Soil& soil = soilOf(ground.map);
    Depth depth(w, h, left, top, ground);
    Bitmap tile(w, h);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            float u = float(left + x), v = float(top + y);
            // Turned against each other, the noises hide that they repeat.
            float wide = cloud(u * 0.105f + v * 0.031f, v * 0.148f - u * 0.027f),
                  fine = cloud(u * 0.93f - v * 0.41f, v * 1.17f + u * 0.37f), blade = cloud(u * 3.7f + v * 1.9f, v * 2.3f - u * 0.7f);
            Shade c = soil.deep;
            c.to(soil.base, wide * 2.4f - 0.5f);
            c.to(soil.bright, (fine - 0.5f) * 2.2f);
            c.to(soil.deep, (0.42f - blade) * 2.2f);
            c.to(soil.bright, (blade - 0.6f) * 2);
            if (soil.paved) {
                // Slabs of 120 by 60, every other row shifted by half a slab. The large multiple
                // of 120 keeps fmod's result positive for u left of zero without moving the
                // pattern.
                float row = std::floor(v / 60), along = std::fmod(u + std::fmod(std::abs(row), 2.f) * 60 + 120 * 4096, 120.f),
                      across = v - row * 60;
                if (along < 2 || across < 2) c.to(soil.deep, 0.6f);
                else if (along < 4 || across < 4) c.to(soil.bright, 0.4f);
            }
            // The noise shifts the sampled point by some pixels and the depth a little, so the
            // bank does not show the straight edges of the cells.
            float d = depth.at(u + (fine - 0.5f) * 16, v + (wide - 0.5f) * 16) + (fine - 0.5f) * 0.12f;
            if (d > 0.36f) c.to({18, 22, 28}, (d - 0.36f) * 2.6f);  // the bank's shadow
            // The ramps overlap on purpose: the bank is full from about 0.545, water starts at
            // 0.84 and is full near 0.88. A blocked strip one cell wide only reaches about 0.7, so
            // it stays bank without water.
            if (d > 0.5f) {
                Shade rock = soil.bank;
                rock.to(soil.bankLight, (fine - 0.32f) * 1.8f + (0.62f - d) * 2.6f);
                rock.to(soil.deep, (0.4f - blade) * 2);
                c.to(rock, (d - 0.5f) * 22);
            }
            if (d > 0.84f) {
                float ripple = cloud(u * 0.5f + v * 0.1f, v * 1.6f);
                Shade flood = soil.floodLight;
                flood.to(soil.flood, (d - 0.84f) * 9);
                flood.to(soil.floodLight, (ripple - 0.54f) * 2.6f);
                c.to(flood, (d - 0.84f) * 26);
                // A thin line between 0.85 and 0.894, strongest at 0.872 with 0.57 of the foam
                // colour.
                c.to({250, 252, 250}, (0.022f - std::abs(d - 0.872f)) * 26);  // foam
            }
            tile.at(x, y) = c;
        }

    // Growth on the bank, a few flowers and stones on open ground; from back to front.
    Canvas things(w, h);
    bool any = false;
    int size = ground.cellSize;
    // Goes beyond the tile because a plant rooted outside may reach into it, mostly from below,
    // hence 4 rows there. Rows run downwards, so nearer plants cover farther ones.
    for (int row = top / size - 1; row <= (top + h) / size + 4; ++row)
        for (int column = left / size - 3; column <= (left + w) / size + 3; ++column) {
            uint32_t luck = chance(column, row);
            // Shifts the plant by -8 to 7 pixels on each axis. Different bits of luck serve place,
            // motif, size and mirroring, so these vary independently.
            Vec2 at{column * size + size * 0.5f + float(luck >> 8 & 15) - 8 - left,
                row * size + size * 0.5f + float(luck >> 12 & 15) - 8 - top};
            float d = depth.at(at.x + left, at.y + top);
            // Between the border and the water, in 42 of 100 cells.
            if (d > 0.6f && d < 0.82f && luck % 100 < 42) {
                // Counts the words, then skips to the chosen one. In "pine rocks bush" with wanted
                // = 2, start goes 0, 5, 11; for the last word find returns npos, and substr stops
                // at the end.
                size_t count = size_t(std::count(soil.growth.begin(), soil.growth.end(), ' ')) + 1, wanted = (luck >> 16) % count, start = 0;
                while (wanted--) start = soil.growth.find(' ', start) + 1;
                std::string_view motif = soil.growth.substr(start, soil.growth.find(' ', start) - start);
                float scale = (0.7f + float(luck >> 20 & 15) / 22) *
                    (motif == "skull" || motif == "flame" || motif == "crystal" || motif == "lantern" ? 0.55f : 1);
                Path shadow;
                shadow.ellipse(at + Vec2{4, -2}, 24 * scale, 8 * scale);
                things.soft(shadow, 3, {10, 14, 20, 120});
                paintMotif(things, motif, {at - Vec2{0, 36 * scale}, scale, 0, (luck >> 24) % 2 == 0}, mix(soil.bankLight, soil.bank, 0.3f));
                any = true;
            } else if (d < 0.2f && luck % 100 < 5 && !soil.paved) {
                Path mark;
                for (int i = 0; i < 3; ++i) mark.circle(at + Vec2{i * 6.f - 6, float(luck >> (16 + i * 3) & 7)}, 2 + float(luck >> i & 1));
                // Only remainders 0 to 4 get here, so 1 and 3 give yellow marks and the even ones
                // pale marks.
                things.fill(mark, material(luck % 2 ? Color{240, 220, 150} : mix(soil.bright, {255, 255, 255, 255}, 0.4f), 1, 0.8f));
                any = true;
            }
        }
    // Tiles without growth skip this pass over all pixels.
    if (any)
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x)
                if (Pixel p = things.at(x, y); p.a > 0.003f) {
                    Color& c = tile.at(x, y);
                    auto over = [&](uint8_t under, float part) { return uint8_t(std::min(255.f, part * 255 + under * (1 - p.a))); };
                    c = {over(c.r, p.r), over(c.g, p.g), over(c.b, p.b), 255};
                }
    return tile;
}

}  // namespace art
