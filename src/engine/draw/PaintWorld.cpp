#include "engine/draw/PaintWorld.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/PaintFigures.h"
#include "engine/draw/PaintMotifs.h"

namespace art {

namespace {

// --- Effects

enum class Shape { Burst, Smoke, Border, Sparkle, Mark, Portal, Aura, Beam, Flame, Cloud };

struct Effect {
    uint32_t id;
    Shape shape;
    int w, h;
    Color color;
};

constexpr Color GOLDEN{255, 206, 96}, RED{255, 72, 56}, BLUE{96, 190, 255}, GREEN{130, 236, 130}, VIOLET{206, 120, 255}, ORANGE{255, 150, 60}, PALE{240, 240, 255};

constexpr Effect EFFECTS[] = {
    {3013, Shape::Burst, 120, 120, GREEN},   {3101, Shape::Smoke, 160, 160, PALE},    {3111, Shape::Smoke, 160, 160, PALE},   {4002, Shape::Mark, 200, 100, RED},
    {4008, Shape::Aura, 180, 180, GOLDEN},   {4101, Shape::Aura, 120, 120, GOLDEN},   {4104, Shape::Sparkle, 200, 24, GOLDEN}, {4105, Shape::Flame, 30, 40, ORANGE},
    {4111, Shape::Sparkle, 110, 110, GOLDEN}, {8199, Shape::Beam, 100, 200, GOLDEN},  {8200, Shape::Mark, 160, 80, GOLDEN},   {8207, Shape::Smoke, 120, 70, PALE},
    {8208, Shape::Smoke, 90, 60, PALE},      {8400, Shape::Portal, 130, 150, BLUE},   {8401, Shape::Mark, 70, 36, BLUE},      {8402, Shape::Mark, 110, 54, GREEN},
    {8403, Shape::Mark, 110, 54, RED},       {8404, Shape::Mark, 70, 36, RED},        {8601, Shape::Aura, 200, 200, GOLDEN},  {8602, Shape::Aura, 220, 260, GOLDEN},
    {8603, Shape::Mark, 220, 110, GOLDEN},   {9001, Shape::Sparkle, 90, 90, GOLDEN},  {9002, Shape::Border, 96, 96, GOLDEN},  {9013, Shape::Border, 100, 100, BLUE},
    {9020, Shape::Sparkle, 150, 70, GOLDEN}, {9030, Shape::Border, 96, 96, GOLDEN},   {9044, Shape::Border, 88, 88, ORANGE},  {9045, Shape::Border, 88, 88, RED},
    {9102, Shape::Aura, 140, 140, GOLDEN},   {9107, Shape::Sparkle, 260, 120, GOLDEN}, {9111, Shape::Aura, 200, 200, GOLDEN}, {9112, Shape::Beam, 60, 180, BLUE},
    {9121, Shape::Aura, 104, 114, VIOLET},   {9122, Shape::Aura, 104, 114, ORANGE},   {9123, Shape::Aura, 104, 114, RED},     {9128, Shape::Border, 92, 106, PALE},
    {9146, Shape::Sparkle, 150, 70, GOLDEN}, {9162, Shape::Aura, 400, 400, BLUE},     {9166, Shape::Flame, 60, 70, ORANGE},   {9170, Shape::Sparkle, 150, 70, GOLDEN},
    {9178, Shape::Aura, 240, 240, VIOLET},   {9179, Shape::Border, 96, 106, ORANGE},  {9196, Shape::Border, 92, 92, PALE},    {50001, Shape::Aura, 160, 180, GOLDEN},
    {50002, Shape::Aura, 160, 180, VIOLET},
};

void dissolve(Canvas& c, float keep) {
    if (keep < 1) c.scaleAlpha(std::max(0.f, keep));
}

Bitmap paintEffect(uint32_t id, float phase) {
    Effect effect{id, Shape::Burst, 180, 180, mix(tintOfNumber(id), {255, 250, 220, 255}, 0.4f)};
    for (const Effect& known : EFFECTS)
        if (known.id == id) effect = known;
    Canvas c(effect.w, effect.h);
    float w = float(effect.w), h = float(effect.h), r = std::min(w, h) / 2, turn = phase * 6.2832f, beat = 0.5f + 0.5f * std::sin(turn);
    Vec2 m{w / 2, h / 2};
    Color color = effect.color, white = mix(color, {255, 255, 255, 255}, 0.7f);
    auto around = [&](float angle, float rx, float ry) { return m + Vec2{std::cos(angle) * rx, std::sin(angle) * ry}; };
    auto spark = [&](Vec2 at, float size) {
        if (size < 0.8f) return;
        Path p;
        p.star(at, 4, size, size * 0.22f);
        c.shine(p, std::max(1.f, size * 0.2f), color);
        c.fill(p, white);
    };
    switch (effect.shape) {
        case Shape::Burst: {
            float out = std::sqrt(phase);
            Path core, ring;
            core.circle(m, r * (0.5f - 0.3f * phase));
            c.shine(core, r * 0.2f, fade(color, 0.9f));
            ring.circle(m, r * (0.25f + 0.6f * out)).hole().circle(m, r * (0.18f + 0.6f * out));
            c.shine(ring, r * 0.05f, color);
            for (int i = 0; i < 10; ++i) spark(around(i * 0.6283f + float(id % 7), r * (0.3f + 0.56f * out), r * (0.3f + 0.56f * out)), r * (0.2f - 0.12f * phase) * (i % 2 ? 1 : 0.6f));
            dissolve(c, (1 - phase) * 2.2f);
            break;
        }
        case Shape::Smoke:
            for (int i = 0; i < 9; ++i) {
                Path puff;
                float out = 0.25f + 0.6f * std::sqrt(phase);
                puff.circle(around(i * 0.698f, w / 2 * out * (i % 2 ? 1 : 0.6f), h / 2 * out * (i % 2 ? 0.8f : 0.5f)), r * (0.3f - 0.12f * phase));
                c.fill(puff, Finish{{176, 178, 196}, {226, 228, 238}, {255, 255, 255}, 0.6f, 3, 0.5f, {}, 0, 0.2f}.faded(0.8f));
            }
            dissolve(c, (1 - phase) * 1.8f);
            break;
        case Shape::Border: {
            Path line;
            line.ring(6, 6, w - 12, h - 12, 7, 2.4f);
            c.shine(line, 4, fade(color, 0.95f));
            c.fill(line, fade(white, 0.55f + 0.45f * beat));
            float way = 2 * (w + h - 24);
            for (int i = 0; i < 2; ++i) {                    // two lights run round the frame
                float d = std::fmod(phase + i * 0.5f, 1.f) * way, x = w - 14, y = h - 14;
                Vec2 p = d < x ? Vec2{7 + d, 7} : d < x + y ? Vec2{7 + x, 7 + d - x} : d < 2 * x + y ? Vec2{7 + 2 * x + y - d, 7 + y} : Vec2{7, 7 + std::max(0.f, way - d)};
                spark(p, 8);
            }
            break;
        }
        case Shape::Sparkle: {
            Path line;
            float round = std::min(h / 2 - 4, 16.f);
            line.ring(4, 4, w - 8, h - 8, round, 2);
            c.shine(line, 4, fade(color, 0.45f + 0.5f * beat));
            for (int i = 0; i < 5; ++i) {
                float own = std::fmod(phase + i * 0.21f, 1.f);
                spark(around(i * 2.4f + 0.5f, w * 0.44f, h * 0.4f), std::min(11.f, h * 0.2f) * std::sin(own * 3.1416f));
            }
            break;
        }
        case Shape::Mark: {
            float out = effect.w < 90 ? 0.4f + 0.5f * phase : 0.82f + 0.08f * beat;
            Path ring, inner;
            ring.ellipse(m, w / 2 * out, h / 2 * out).hole().ellipse(m, w / 2 * out - 4, h / 2 * out - 2.6f);
            inner.ellipse(m, w / 2 * out * 0.6f, h / 2 * out * 0.6f).hole().ellipse(m, w / 2 * out * 0.6f - 2.4f, h / 2 * out * 0.6f - 1.6f);
            c.shine(ring, 2, color);
            c.fill(ring, white);
            c.fill(inner, fade(color, 0.8f));
            for (int i = 0; i < 4; ++i) spark(around(i * 1.5708f + turn / 4, w / 2 * out * 0.82f, h / 2 * out * 0.82f), std::min(7.f, h * 0.12f));
            if (effect.w < 90) dissolve(c, (1 - phase) * 2.5f);
            break;
        }
        case Shape::Portal: {
            Path disc, arms;
            disc.ellipse({w / 2, h * 0.86f}, w * 0.46f, h * 0.12f);
            c.shine(disc, 5, fade(color, 0.8f));
            for (int i = 0; i < 3; ++i) {
                float a = turn + i * 2.0944f;
                std::vector<Vec2> way;
                for (int k = 0; k < 7; ++k) way.push_back({w / 2 + std::cos(a + k * 0.9f) * w * (0.4f - 0.035f * k), h * (0.86f - 0.115f * k) + std::sin(a + k * 0.9f) * h * 0.08f});
                arms.brush(way, 1, 5, 1);
            }
            c.shine(arms, 3, color);
            c.fill(arms, white);
            for (int i = 0; i < 5; ++i) spark({w * (0.2f + 0.15f * i), h * (0.85f - std::fmod(phase + i * 0.37f, 1.f) * 0.75f)}, 5);
            break;
        }
        case Shape::Aura: {
            Path rays, core;
            for (int i = 0; i < 12; ++i) rays.polygon({m, around(i * 0.5236f + turn / 12, w * 0.46f, h * 0.46f), around(i * 0.5236f + turn / 12 + 0.2f, w * 0.46f, h * 0.46f)});
            c.soft(rays, r * 0.05f, fade(white, 0.3f));
            core.ellipse(m, w * 0.24f, h * 0.24f);
            c.soft(core, r * 0.2f, fade(color, 0.4f + 0.2f * beat));
            for (int y = 0; y < effect.h; ++y)
                for (int x = 0; x < effect.w; ++x) {
                    float dx = (x - m.x) / m.x, dy = (y - m.y) / m.y, k = std::clamp((1 - std::sqrt(dx * dx + dy * dy)) * 1.7f, 0.f, 1.f);
                    Pixel& p = c.at(x, y);
                    p = {p.r * k, p.g * k, p.b * k, p.a * k};
                }
            break;
        }
        case Shape::Beam: {
            Path beam, core;
            beam.polygon({{w * 0.36f, 2}, {w * 0.64f, 2}, {w * 0.86f, h - 6}, {w * 0.14f, h - 6}});
            core.polygon({{w * 0.45f, 2}, {w * 0.55f, 2}, {w * 0.62f, h - 6}, {w * 0.38f, h - 6}});
            c.shine(beam, w * 0.08f, fade(color, 0.4f + 0.2f * beat));
            c.shine(core, w * 0.05f, fade(white, 0.5f));
            for (int i = 0; i < 5; ++i) spark({w * (0.3f + 0.1f * i), h * (0.95f - std::fmod(phase + i * 0.23f, 1.f) * 0.9f)}, w * 0.08f);
            break;
        }
        default: paintMotif(c, "flame", {m + Vec2{0, beat * 1.5f}, r / 44 * (0.94f + 0.08f * beat), std::sin(turn) * 3}, color); break;
    }
    return c.bitmap();
}

// --- Things that lie or stand about: chests, herbs, banners, lamps

Bitmap paintThing(uint32_t id, float phase) {
    static constexpr std::string_view THINGS[] = {"chest", "herb", "crystal", "lamp", "flag", "tripod", "lingzhi", "lotus", "jar", "drum", "bell", "scroll", "gem", "peach", "lantern", "token"};
    Canvas c(100, 130);
    Path light, ground;
    ground.ellipse({50, 112}, 34, 9);
    c.soft(ground, 3, {6, 8, 16, 110});
    light.circle({50, 78}, 26);
    c.soft(light, 9, fade(mix(tintOfNumber(id), {255, 248, 220, 255}, 0.5f), 0.25f + 0.12f * std::sin(phase * 6.2832f)));
    paintMotif(c, THINGS[id % std::size(THINGS)], {{50, 80 + std::sin(phase * 6.2832f) * 1.5f}, 0.85f}, tintOfNumber(id / 5));
    return c.bitmap();
}

// The frames of players and of all other figures follow two plans.
struct Movement {
    int first, last;
    Pose pose;
};
constexpr Movement PLAYER[] = {{1, 8, Pose::Stand}, {9, 16, Pose::Walk}, {17, 41, Pose::Strike}, {42, 53, Pose::Sit}, {54, 54, Pose::Hurt}, {55, 55, Pose::Fallen}, {56, 58, Pose::Strike}, {60, 76, Pose::Leap}, {77, 81, Pose::Strike}, {201, 208, Pose::Leap}};
constexpr Movement OTHERS[] = {{1, 6, Pose::Stand}, {7, 14, Pose::Walk}, {15, 15, Pose::Hurt}, {16, 16, Pose::Fallen}, {17, 40, Pose::Strike}};

}  // namespace

Bitmap paintFrame(std::string_view family, uint32_t id, int facing, int frame) {
    float loop = float((std::max(frame, 1) - 1) % 8) / 8;
    if (family == "effect" || family == "skill") return paintEffect(id, loop);
    if (family == "elem") return paintThing(id, loop);
    bool player = family == "player" || family == "weapon" || family == "auxiliary";
    Pose pose = Pose::Stand;
    float phase = loop;
    auto find = [&](const auto& plan) {
        for (const Movement& m : plan)
            if (frame >= m.first && frame <= m.last) {
                pose = m.pose;
                int length = pose == Pose::Strike ? 4 : m.last - m.first + 1;
                phase = float((frame - m.first) % length) / float(pose == Pose::Strike ? length - 1 : length);
            }
    };
    if (player || family == "mount" || family == "wing") find(PLAYER);
    else find(OTHERS);
    if (family == "mount") return paintMount(id, pose == Pose::Walk, facing, phase);
    if (family == "wing") return paintWings(id, facing, phase);
    if (player) {                                            // 100s, 300s, 500s: the first career; 200s, 400s, 600s: the second
        if (family == "auxiliary") return Bitmap(FIGURE_WIDTH, FIGURE_HEIGHT);
        bool second = id / 100 % 2 == 0;
        Look look = lookOfCareer(second ? 2 : 1);
        if (id % 100) look.robe = tintOfNumber(id / 3 + id);
        return paintFigure(look, pose, facing, phase, family == "weapon" ? Part::Weapon : Part::Body);
    }
    if (family == "npc") return paintFigure(lookOfPerson(id), pose, facing, phase, Part::Body);
    if (family == "sprite") return paintFigure({Race::Lady, tintOfNumber(id), id}, pose, facing, phase, Part::Body);
    return paintFigure(lookOfMonster(id), pose, facing, phase);
}

// --- Ground

namespace {

struct Soil {
    std::string_view maps;                                   // words in the names of maps that lie on it
    Color deep, base, bright;
    Color bank, bankLight;                                   // where one cannot walk: first a bank,
    Color flood, floodLight;                                 // then water, cloud, lava
    std::string_view growth;                                 // motifs on the bank
    bool paved;
};

constexpr Soil SOILS[] = {
    {"difu huangquan siwang", {34, 36, 52}, {66, 64, 88}, {112, 102, 128}, {40, 30, 44}, {104, 84, 110}, {22, 60, 52}, {74, 152, 112}, "deadtree rocks skull", false},
    {"donghai longgong hai shuilian", {24, 84, 98}, {56, 134, 142}, {132, 196, 186}, {30, 74, 96}, {96, 156, 160}, {10, 38, 78}, {34, 84, 136}, "coral rocks crystal", false},
    {"bing xue", {128, 158, 182}, {190, 214, 228}, {242, 248, 252}, {108, 132, 160}, {214, 230, 242}, {52, 108, 158}, {132, 190, 222}, "rocks crystal pine", false},
    {"sha huang guzhanchang", {128, 92, 54}, {184, 144, 92}, {226, 196, 138}, {104, 70, 44}, {176, 128, 82}, {84, 54, 38}, {134, 92, 58}, "rocks deadtree", false},
    {"huoyan yan mo shenyuan", {70, 38, 34}, {118, 64, 48}, {176, 104, 66}, {46, 26, 30}, {104, 60, 50}, {180, 44, 16}, {255, 176, 60}, "rocks deadtree flame", false},
    {"tian xian wangzhe lingxu dao", {146, 158, 178}, {206, 212, 222}, {248, 246, 238}, {120, 134, 160}, {226, 228, 232}, {150, 182, 214}, {238, 244, 250}, "pine rocks bush", true},
    {"cheng si gong jingji bangzhan fuben boss", {104, 98, 92}, {158, 148, 132}, {202, 192, 170}, {56, 84, 52}, {118, 148, 84}, {34, 92, 112}, {104, 172, 178}, "pine bamboo bush lantern", true},
    {"", {54, 90, 46}, {96, 136, 64}, {158, 182, 96}, {62, 66, 48}, {134, 130, 90}, {30, 88, 122}, {98, 174, 190}, "pine rocks bush bamboo", false},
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

uint32_t chance(int x, int y) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return h ^ (h >> 16);
}

struct Shade {
    float r, g, b;
    Shade(Color c) : r(c.r), g(c.g), b(c.b) {}
    void to(Color c, float t) {
        t = std::clamp(t, 0.f, 1.f);
        r += (c.r - r) * t, g += (c.g - g) * t, b += (c.b - b) * t;
    }
    operator Color() const { return {uint8_t(r), uint8_t(g), uint8_t(b), 255}; }
};

// How deep a point lies within blocked cells: 0 open ground, 0.5 the border, 1 far inside.
class Depth {
public:
    Depth(int w, int h, int left, int top, const Ground& ground) : _size(float(ground.cellSize)), _column(int(std::floor(left / _size)) - 3), _row(int(std::floor(top / _size)) - 3) {
        _wide = int(w / _size) + 9, _high = int(h / _size) + 9;
        std::vector<float> raw(size_t(_wide + 4) * (_high + 4));
        for (int y = 0; y < _high + 4; ++y)
            for (int x = 0; x < _wide + 4; ++x) raw[size_t(y) * (_wide + 4) + x] = ground.cell && ground.cell(_column + x - 2, _row + y - 2) == 1;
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
                _field[size_t(y) * _wide + x] = near ? 0.62f + 0.38f * sum / 25 : 0.38f * sum / 25;
            }
    }
    float at(float x, float y) const {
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
            float wide = cloud(u * 0.105f + v * 0.031f, v * 0.148f - u * 0.027f), fine = cloud(u * 0.93f - v * 0.41f, v * 1.17f + u * 0.37f), blade = cloud(u * 3.7f + v * 1.9f, v * 2.3f - u * 0.7f);
            Shade c = soil.deep;
            c.to(soil.base, wide * 2.4f - 0.5f);
            c.to(soil.bright, (fine - 0.5f) * 2.2f);
            c.to(soil.deep, (0.42f - blade) * 2.2f);
            c.to(soil.bright, (blade - 0.6f) * 2);
            if (soil.paved) {
                float row = std::floor(v / 60), along = std::fmod(u + std::fmod(std::abs(row), 2.f) * 60 + 120 * 4096, 120.f), across = v - row * 60;
                if (along < 2 || across < 2) c.to(soil.deep, 0.6f);
                else if (along < 4 || across < 4) c.to(soil.bright, 0.4f);
            }
            float d = depth.at(u + (fine - 0.5f) * 16, v + (wide - 0.5f) * 16) + (fine - 0.5f) * 0.12f;
            if (d > 0.36f) c.to({18, 22, 28}, (d - 0.36f) * 2.6f);                       // the bank's shadow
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
                c.to({250, 252, 250}, (0.022f - std::abs(d - 0.872f)) * 26);              // foam
            }
            tile.at(x, y) = c;
        }

    // Growth on the bank, a few flowers and stones on open ground; from back to front.
    Canvas things(w, h);
    bool any = false;
    int size = ground.cellSize;
    for (int row = top / size - 1; row <= (top + h) / size + 4; ++row)
        for (int column = left / size - 3; column <= (left + w) / size + 3; ++column) {
            uint32_t luck = chance(column, row);
            Vec2 at{column * size + size * 0.5f + float(luck >> 8 & 15) - 8 - left, row * size + size * 0.5f + float(luck >> 12 & 15) - 8 - top};
            float d = depth.at(at.x + left, at.y + top);
            if (d > 0.6f && d < 0.82f && luck % 100 < 42) {
                size_t count = size_t(std::count(soil.growth.begin(), soil.growth.end(), ' ')) + 1, wanted = (luck >> 16) % count, start = 0;
                while (wanted--) start = soil.growth.find(' ', start) + 1;
                std::string_view motif = soil.growth.substr(start, soil.growth.find(' ', start) - start);
                float scale = (0.7f + float(luck >> 20 & 15) / 22) * (motif == "skull" || motif == "flame" || motif == "crystal" || motif == "lantern" ? 0.55f : 1);
                Path shadow;
                shadow.ellipse(at + Vec2{4, -2}, 24 * scale, 8 * scale);
                things.soft(shadow, 3, {10, 14, 20, 120});
                paintMotif(things, motif, {at - Vec2{0, 36 * scale}, scale, 0, (luck >> 24) % 2 == 0}, mix(soil.bankLight, soil.bank, 0.3f));
                any = true;
            } else if (d < 0.2f && luck % 100 < 5 && !soil.paved) {
                Path mark;
                for (int i = 0; i < 3; ++i) mark.circle(at + Vec2{i * 6.f - 6, float(luck >> (16 + i * 3) & 7)}, 2 + float(luck >> i & 1));
                things.fill(mark, material(luck % 2 ? Color{240, 220, 150} : mix(soil.bright, {255, 255, 255, 255}, 0.4f), 1, 0.8f));
                any = true;
            }
        }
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
