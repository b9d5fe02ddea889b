/*
 * Turns outlines into pixels with smooth edges and lays them on a canvas of premultiplied colour.
 * Path collects closed outlines whose winding tells solid from hole. cover() makes a Mask from
 * them by adding signed edges and summing along each row, and blurred() widens that mask for
 * outlines, bevels and haze. The Canvas methods mix colour in through the mask, and bitmap()
 * divides alpha out again at the end. sketch() sits on top: it reads a small text language,
 * gathers one Path per material word and paints it when the next word or the end of the text
 * comes.
 */
#include "engine/draw/Paint.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace art {

namespace {

constexpr float PI = 3.14159265f;

float clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
float byte(uint8_t v) { return v * (1 / 255.f); }

// How much of each pixel lies inside a path, over the part of the canvas that the path can touch.
struct Mask {
    // x and y are the canvas position of the first cell and may be negative, since the margin
    // reaches past the canvas. w includes two spare columns on the right, which addEdge() needs.
    int x = 0, y = 0, w = 0, h = 0;
    float top = 0, bottom = 0;  // of the whole path, also where it leaves the canvas
    std::vector<float> v;
    float* row(int j) { return v.data() + size_t(j) * w; }
};

// Adds an edge to the sums from which coverage is read off, row by row.
void addEdge(Mask& m, Vec2 a, Vec2 b) {
    // Level edges cross no row, and the slope below would divide by zero. The others are turned to
    // run downwards, with their former direction kept in sign: +1 raises the sum to the right of
    // the edge, -1 lowers it again, so a closed outline ends each row at 0.
    if (a.y == b.y) return;
    float sign = 1;
    if (a.y > b.y) std::swap(a, b), sign = -1;
    float slope = (b.x - a.x) / (b.y - a.y), x = a.x;
    // An edge that begins above the mask enters row 0 at the x it has there: from (4, -2) with
    // slope 0.5 that is 5.
    if (a.y < 0) x -= a.y * slope;
    // Edges beyond the sides are clamped, not dropped: one to the left of the mask still has to
    // count for the whole row. Stopping at w - 2 leaves room for the write one cell further on.
    float right = float(m.w - 2);
    for (int j = std::max(0, int(a.y)), end = std::min(m.h, int(std::ceil(b.y))); j < end; ++j) {
        float dy = std::min(float(j + 1), b.y) - std::max(float(j), a.y);
        float next = x + slope * dy, d = dy * sign;
        float x0 = std::clamp(std::min(x, next), 0.f, right), x1 = std::clamp(std::max(x, next), 0.f, right);
        float* sum = m.row(j) + int(x0);
        int cells = int(std::ceil(x1)) - int(x0);
        float f0 = x0 - std::floor(x0);
        if (cells <= 1) {
            // mid is the mean distance of the edge from the left side of its cell. An upright edge
            // at x = 3.25 over a full row adds 0.75 to cell 3 and 0.25 to cell 4, so the running
            // sum reads 0.75, then 1.
            float mid = (x0 + x1) / 2 - std::floor(x0);
            sum[0] += d * (1 - mid);
            sum[1] += d * mid;
        } else {
            // A flatter edge crosses several cells. s is the share of its height per full column,
            // first and last are the triangles at both ends. In each branch the shares add up to
            // d, or the rest of the row would be off. Going from x 0.5 to 2.5, the running sum
            // reads 0.0625, 0.5, 0.9375 and 1.
            float s = 1 / (x1 - x0), f1 = x1 - std::ceil(x1) + 1;
            float first = 0.5f * s * (1 - f0) * (1 - f0), last = 0.5f * s * f1 * f1;
            sum[0] += d * first;
            if (cells == 2) {
                sum[1] += d * (1 - first - last);
            } else {
                float second = s * (1.5f - f0);
                sum[1] += d * (second - first);
                for (int i = 2; i < cells - 1; ++i) sum[i] += d * s;
                sum[cells - 1] += d * (1 - second - (cells - 3) * s - last);
            }
            sum[cells] += d * last;
        }
        x = next;
    }
}

// `margin` leaves room for what a blur spreads around the path.
Mask cover(const Path& path, int width, int height, int margin) {
    // With these start values an empty path gets a negative width and returns the empty Mask, over
    // which the loops of the callers do nothing.
    float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
    for (auto& outline : path.outlines())
        for (Vec2 p : outline) {
            left = std::min(left, p.x), right = std::max(right, p.x);
            top = std::min(top, p.y), bottom = std::max(bottom, p.y);
        }
    Mask m;
    // The box is cut to the canvas plus margin, because a blur also carries in cover from just
    // outside the picture. The limit of a million keeps the casts to int in range when an outline
    // stretches far past both sides.
    m.x = std::max(-margin, int(std::floor(std::max(left, -1e6f))) - margin);
    m.y = std::max(-margin, int(std::floor(std::max(top, -1e6f))) - margin);
    m.w = std::min(width + margin, int(std::ceil(std::min(right, 1e6f))) + margin) - m.x + 2;
    m.h = std::min(height + margin, int(std::ceil(std::min(bottom, 1e6f))) + margin) - m.y;
    m.top = top, m.bottom = bottom;
    if (m.w <= 2 || m.h <= 0) return {};
    m.v.assign(size_t(m.w) * m.h, 0);
    Vec2 origin{float(m.x), float(m.y)};
    for (auto& outline : path.outlines())
        for (size_t i = 0, n = outline.size(); i < n; ++i) addEdge(m, outline[i] - origin, outline[(i + 1) % n] - origin);
    for (int j = 0; j < m.h; ++j) {
        float sum = 0, *row = m.row(j);
        // sum is the winding number at this cell. Two solid outlines give 2, which is cut to 1, so
        // they unite. A hole adds -1, and where nothing solid lies under it the clamp gives 0.
        for (int i = 0; i < m.w; ++i) {
            sum += row[i];
            row[i] = clamp01(sum);
        }
    }
    return m;
}

// A box blur over 2r + 1 cells, first along the rows, then down the columns. The running sum takes
// in the cell that enters the window and drops the one that leaves, so the cost does not grow with
// r. Cells beyond the mask count as 0. It reads from a copy, since values already blurred would
// otherwise feed back in.
void blurOnce(Mask& m, int r) {
    std::vector<float> old(m.v), sum(m.w);
    float k = 1.f / (2 * r + 1);
    for (int j = 0; j < m.h; ++j) {
        const float* from = old.data() + size_t(j) * m.w;
        float *to = m.row(j), s = 0;
        for (int i = 0; i < std::min(r, m.w); ++i) s += from[i];
        for (int i = 0; i < m.w; ++i) {
            if (i + r < m.w) s += from[i + r];
            if (i - r > 0) s -= from[i - r - 1];
            to[i] = s * k;
        }
    }
    old = m.v;
    // Going down, there is one running sum per column, and whole rows are added or taken away.
    // That walks through memory in order instead of jumping a row at each step.
    auto add = [&](int j, float sign) {
        const float* from = old.data() + size_t(j) * m.w;
        for (int i = 0; i < m.w; ++i) sum[i] += sign * from[i];
    };
    for (int j = 0; j < std::min(r, m.h); ++j) add(j, 1);
    for (int j = 0; j < m.h; ++j) {
        if (j + r < m.h) add(j + r, 1);
        if (j - r > 0) add(j - r - 1, -1);
        float* to = m.row(j);
        for (int i = 0; i < m.w; ++i) to[i] = sum[i] * k;
    }
}

// Two passes weight the neighbours like a tent and reach 2r cells out. Callers therefore need a
// margin of more than 2r, and the outline in Canvas::fill() is worked out from this very shape.
// With r = 0 the mask comes back unchanged.
Mask blurred(Mask m, int r) {
    if (r > 0 && !m.v.empty()) blurOnce(m, r), blurOnce(m, r);
    return m;
}

// Adds five layers of noise on grids of 4 to 64 cells, each half as strong as the one before.
// knot() gives every grid corner a fixed height; because x and y are taken modulo cells, the last
// corner equals the first and the field repeats without a seam.
std::array<float, 256 * 256> makeClouds() {
    std::array<float, 256 * 256> field{};
    float strength = 0.5f, total = 0;
    for (int cells = 4; cells <= 64; cells *= 2, strength /= 2) {
        auto knot = [&](int x, int y) {
            uint32_t h = uint32_t(x % cells) * 374761393u + uint32_t(y % cells) * 668265263u + uint32_t(cells) * 974634777u;
            h = (h ^ (h >> 13)) * 1274126177u;
            return float((h ^ (h >> 16)) & 0xffff) / 65535;
        };
        int step = 256 / cells;
        for (int cy = 0; cy < cells; ++cy)
            for (int cx = 0; cx < cells; ++cx) {
                float a = knot(cx, cy), b = knot(cx + 1, cy), c = knot(cx, cy + 1), d = knot(cx + 1, cy + 1);
                for (int j = 0; j < step; ++j)
                    for (int i = 0; i < step; ++i) {
                        float u = float(i) / step, v = float(j) / step;
                        // With this easing the slope is 0 at the knots, so no creases show along
                        // the grid.
                        u = u * u * (3 - 2 * u), v = v * v * (3 - 2 * v);
                        field[size_t(cy * step + j) * 256 + cx * step + i] += strength *
                            ((a * (1 - u) + b * u) * (1 - v) + (c * (1 - u) + d * u) * v);
                    }
            }
        total += strength;
    }
    for (float& f : field) f /= total;
    return field;
}

}  // namespace

float cloud(float x, float y) {
    static const auto field = makeClouds();
    // The shift makes the number positive, where a cast rounds down; it holds from -65536 up. For
    // x = -0.25 it gives i = -1 and u = 0.75, and the mask below wraps -1 to 255.
    int i = int(x + 65536) - 65536, j = int(y + 65536) - 65536;  // rounded down, faster than floor()
    float u = x - float(i), v = y - float(j);
    i &= 255, j &= 255;
    int i1 = (i + 1) & 255, j1 = (j + 1) & 255;
    float top = field[size_t(j) * 256 + i] * (1 - u) + field[size_t(j) * 256 + i1] * u;
    float low = field[size_t(j1) * 256 + i] * (1 - u) + field[size_t(j1) * 256 + i1] * u;
    return top * (1 - v) + low * v;
}

Vec2 Place::operator()(Vec2 p) const {
    // The mirror comes before the turn, so a mirrored place still turns clockwise. Whoever wants
    // the mirror image of a turn has to flip the sign of the angle as well.
    if (mirror) p.x = -p.x;
    p = p * scale;
    if (turn != 0) {
        float c = std::cos(turn * PI / 180), s = std::sin(turn * PI / 180);
        p = {p.x * c - p.y * s, p.x * s + p.y * c};
    }
    return p + at;
}

// --- Path

void Path::orient(std::vector<Vec2>& outline, bool hole) const {
    // The sum is twice the signed area. Solid outlines are stored with a negative one, holes with
    // a positive one, which makes the left side of a solid outline run down and count as +1 in
    // addEdge(). The square (0,0) (1,0) (1,1) (0,1) sums to 2 and is reversed unless it is a hole.
    float area = 0;
    for (size_t i = 0, n = outline.size(); i < n; ++i) {
        Vec2 a = outline[i], b = outline[(i + 1) % n];
        area += a.x * b.y - a.y * b.x;
    }
    if ((area < 0) == hole) std::reverse(outline.begin(), outline.end());
}

Path& Path::move(Vec2 p) {
    close();
    _open.push_back(p);
    return *this;
}

Path& Path::line(Vec2 p) {
    _open.push_back(p);
    return *this;
}

Path& Path::curve(Vec2 c1, Vec2 c2, Vec2 p) {
    // Without a starting point the curve begins at c1. Steps follow the length of the control
    // lines, one per 3 units between 4 and 40: 60 units give 20. They are counted in the path's
    // own units, so a Place that enlarges the path later enlarges its corners, too.
    Vec2 a = _open.empty() ? c1 : _open.back();
    int steps = std::clamp(int(((c1 - a).length() + (c2 - c1).length() + (p - c2).length()) / 3), 4, 40);
    for (int i = 1; i <= steps; ++i) {
        float t = float(i) / steps, s = 1 - t;
        _open.push_back(a * (s * s * s) + c1 * (3 * s * s * t) + c2 * (3 * s * t * t) + p * (t * t * t));
    }
    return *this;
}

Path& Path::bend(Vec2 c, Vec2 p) {
    Vec2 a = _open.empty() ? c : _open.back();
    // A quadratic curve equals the cubic one whose control points lie two thirds of the way to c.
    return curve(a + (c - a) * (2 / 3.f), p + (c - p) * (2 / 3.f), p);
}

Path& Path::close() {
    // Fewer than three points enclose nothing and are dropped. The hole mark is spent only on an
    // outline that is stored: the shape methods call close() before they begin, and that call must
    // not use up the mark set by hole().
    if (_open.size() > 2) {
        orient(_open, _hole);
        _outlines.push_back(std::move(_open));
        _hole = false;
    }
    _open.clear();
    return *this;
}

Path& Path::hole() {
    // Closing first keeps the outline in progress solid; the mark would otherwise fall on it.
    close();
    _hole = true;
    return *this;
}

Path& Path::ellipse(Vec2 centre, float rx, float ry, float turn) {
    close();
    // Corners grow with size: a circle of radius 20 gets 64, one of radius 3 the minimum of 12.
    int steps = std::clamp(int((rx + ry) * 1.6f), 12, 96);
    float c = std::cos(turn * PI / 180), s = std::sin(turn * PI / 180);
    for (int i = 0; i < steps; ++i) {
        float a = 2 * PI * i / steps, x = rx * std::cos(a), y = ry * std::sin(a);
        _open.push_back(centre + Vec2{x * c - y * s, x * s + y * c});
    }
    return close();
}

Path& Path::box(float x, float y, float w, float h, float radius) {
    close();
    // The radius is held to half the shorter side, so the rounded corners cannot overlap.
    float r = std::min({radius, w / 2, h / 2}), k = r * 0.4477f, x1 = x + w, y1 = y + h;
    if (r <= 0) return polygon({{x, y}, {x1, y}, {x1, y1}, {x, y1}});
    move({x + r, y}).line({x1 - r, y}).curve({x1 - k, y}, {x1, y + k}, {x1, y + r});
    line({x1, y1 - r}).curve({x1, y1 - k}, {x1 - k, y1}, {x1 - r, y1});
    line({x + r, y1}).curve({x + k, y1}, {x, y1 - k}, {x, y1 - r});
    return line({x, y + r}).curve({x, y + k}, {x + k, y}, {x + r, y}).close();
}

Path& Path::notched(float x, float y, float w, float h, float n) {
    close();
    float x1 = x + w, y1 = y + h, k = n * 0.45f;
    move({x + n, y}).line({x1 - n, y}).curve({x1 - n, y + k}, {x1 - k, y + n}, {x1, y + n});
    line({x1, y1 - n}).curve({x1 - k, y1 - n}, {x1 - n, y1 - k}, {x1 - n, y1});
    line({x + n, y1}).curve({x + n, y1 - k}, {x + k, y1 - n}, {x, y1 - n});
    return line({x, y + n}).curve({x + k, y + n}, {x + n, y + k}, {x + n, y}).close();
}

Path& Path::polygon(const std::vector<Vec2>& points) {
    close();
    _open = points;
    return close();
}

Path& Path::star(Vec2 centre, int points, float outer, float inner, float turn) {
    close();
    for (int i = 0; i < points * 2; ++i) {
        // Tips and notches alternate. As y runs downwards, the - 90 puts the first tip at the top.
        float a = PI * i / points + (turn - 90) * PI / 180, r = i % 2 ? inner : outer;
        _open.push_back(centre + Vec2{r * std::cos(a), r * std::sin(a)});
    }
    return close();
}

Path& Path::brush(const std::vector<Vec2>& p, float start, float middle, float end) {
    close();
    if (p.size() < 2) return *this;
    std::vector<Vec2> way;
    for (size_t i = 0; i + 1 < p.size(); ++i) {
        // A Catmull-Rom spline from b to c, with a and d setting the slopes; at the ends of the
        // stroke the end point is used twice. Each piece leaves out its last point, where the next
        // one begins, so p.back() is added after the loop.
        Vec2 a = p[i ? i - 1 : 0], b = p[i], c = p[i + 1], d = p[std::min(i + 2, p.size() - 1)];
        int steps = p.size() == 2 ? 6 : std::clamp(int((c - b).length() / 2), 4, 20);
        for (int k = 0; k < steps; ++k) {
            float t = float(k) / steps, t2 = t * t, t3 = t2 * t;
            way.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) * 0.5f);
        }
    }
    way.push_back(p.back());
    size_t n = way.size();
    std::vector<Vec2> left, right;
    auto half = [&](size_t i) {
        // Half the width, going from start to middle and on to end with some easing. Widths 8, 9
        // and 9 give 4.375 a quarter of the way. t counts points, not length.
        float t = float(i) / (n - 1), s = t < 0.5f ? t * 2 : 2 - t * 2;
        s = s * (2 - s);
        return ((t < 0.5f ? start : end) * (1 - s) + middle * s) / 2;
    };
    for (size_t i = 0; i < n; ++i) {
        Vec2 d = way[std::min(i + 1, n - 1)] - way[i ? i - 1 : 0];
        // Where neighbours coincide there is no direction; the lower bound avoids dividing by
        // zero.
        float l = std::max(d.length(), 1e-4f), r = half(i);
        Vec2 side{-d.y / l * r, d.x / l * r};
        left.push_back(way[i] + side);
        right.push_back(way[i] - side);
    }
    std::vector<Vec2> outline(left);
    outline.insert(outline.end(), right.rbegin(), right.rend());
    polygon(outline);
    // Wider ends get a round cap that unites with the body. The tapered strokes of sketch() end at
    // 0.6, stay without one and come to a point.
    if (start > 1.2f) circle(p.front(), start / 2);
    if (end > 1.2f) circle(p.back(), end / 2);
    return *this;
}

Path& Path::ring(float x, float y, float w, float h, float radius, float t) {
    box(x, y, w, h, radius);
    return hole().box(x + t, y + t, w - 2 * t, h - 2 * t, std::max(0.f, radius - t));
}

Path& Path::mirrored(float axis) {
    close();
    // n is read before the loop, or the copies would be mirrored in turn without end. Each copy is
    // reversed, because mirroring flips the winding and would swap solid and hole.
    for (size_t i = 0, n = _outlines.size(); i < n; ++i) {
        auto copy = _outlines[i];
        for (Vec2& p : copy) p.x = 2 * axis - p.x;
        std::reverse(copy.begin(), copy.end());
        _outlines.push_back(std::move(copy));
    }
    return *this;
}

Path& Path::add(const Path& other, const Place& place) {
    close();
    // `other` has to be a different path, as the loop would otherwise append to the vector it
    // walks through. Only its closed outlines are taken.
    for (auto outline : other._outlines) {
        for (Vec2& p : outline) p = place(p);
        if (place.mirror) std::reverse(outline.begin(), outline.end());
        _outlines.push_back(std::move(outline));
    }
    return *this;
}

// --- Finish

Finish Finish::with(float newBevel, float newEdge) const {
    Finish f = *this;
    f.bevel = newBevel, f.edgeWidth = newEdge;
    return f;
}

Finish Finish::flat() const { return with(0, 0); }

Finish Finish::faded(float alpha) const {
    Finish f = *this;
    f.dark = fade(dark, alpha), f.base = fade(base, alpha), f.light = fade(light, alpha), f.edge = fade(edge, alpha);
    return f;
}

Color mix(Color a, Color b, float t) {
    auto part = [t](uint8_t x, uint8_t y) { return uint8_t(x + (y - x) * t + 0.5f); };
    return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
}

Color fade(Color c, float alpha) {
    c.a = uint8_t(c.a * clamp01(alpha) + 0.5f);
    return c;
}

Finish material(Color c, float bevel, float edge) {
    // The colours mixed in carry c.a, so shadow, light and outline keep the alpha of the base.
    Color dark = mix(c, {18, 12, 34, c.a}, 0.55f), light = mix(c, {255, 250, 228, c.a}, 0.62f);
    return {dark, c, light, 0.3f, bevel, 0.7f, mix(c, {8, 6, 16, c.a}, 0.82f), edge, 0};
}

// --- Canvas

void Pixel::over(Color c, float coverage) {
    float k = byte(c.a) * coverage, rest = 1 - k;
    r = r * rest + byte(c.r) * k, g = g * rest + byte(c.g) * k, b = b * rest + byte(c.b) * k, a = a * rest + k;
}

// Light over a transparent ground needs some cover of its own to be seen.
void Pixel::glow(Color c, float coverage) {
    float k = byte(c.a) * coverage;
    r = std::min(1.f, r + byte(c.r) * k), g = std::min(1.f, g + byte(c.g) * k), b = std::min(1.f, b + byte(c.b) * k);
    // Premultiplied colour may not exceed alpha, so alpha rises at least to the brightest channel.
    a = std::max({a + (1 - a) * k, r, g, b});
}

void Canvas::fill(const Path& path, const Finish& f) {
    // The smallest radius whose window of 2r + 1 is at least twice the outline: width 1.5 takes 1,
    // width 3 takes 3.
    int edgeBlur = f.edgeWidth > 0 ? std::max(1, int(std::ceil((f.edgeWidth * 2 - 1) / 2))) : 0;
    int bevel = int(std::lround(f.bevel));
    int margin = std::max(2 * edgeBlur, 2 * bevel) + 2;
    Mask m = cover(path, _width, _height, margin);
    if (m.v.empty()) return;

    Mask rim = edgeBlur > 0 ? blurred(m, edgeBlur) : Mask();
    // Outside a straight side, the blurred cover at distance e is half the square of 1 - e /
    // reach. limit is that value at the outline's width, and steep the inverse of the slope there,
    // so the difference times steep is a distance in pixels. Width 1.5 gives reach 3, near 0.5,
    // limit 0.125 and steep 6.
    float reach = 2 * edgeBlur + 1, near = 1 - f.edgeWidth / reach;
    float limit = 0.5f * near * near, steep = near > 0.05f ? reach / near : 1;
    Mask relief = bevel > 0 ? blurred(m, bevel) : Mask();
    float span = std::max(1.f, m.bottom - m.top);
    // A wider window makes the blurred slope flatter; multiplying by its size evens that out.
    float lift = f.relief * (2 * bevel + 1) * 0.75f;
    std::array<Pixel, 128> tones;
    for (size_t i = 0; i < tones.size(); ++i) {
        float t = float(i) / (tones.size() - 1);
        tones[i].over(t < 0.5f ? mix(f.dark, f.base, t * 2) : mix(f.base, f.light, t * 2 - 1), 1);
    }

    // Leaves out the outermost cells, since the relief reads all four neighbours.
    for (int j = std::max(1, -m.y), jEnd = std::min(m.h - 1, _height - m.y); j < jEnd; ++j) {
        const float* in = m.row(j);
        const float* out = edgeBlur ? rim.row(j) : nullptr;
        const float* hill = bevel ? relief.row(j) : nullptr;
        // With slope 0.3 this goes from 0.65 at the top to 0.35 at the foot, measured over the
        // whole path even where the canvas cuts it off.
        float fall = 0.5f + f.slope * (0.5f - clamp01((m.y + j + 0.5f - m.top) / span));
        for (int i = std::max(1, -m.x), iEnd = std::min(m.w - 1, _width - m.x); i < iEnd; ++i) {
            Pixel& p = at(m.x + i, m.y + j);
            // The outline is laid down before the path and only where the path does not cover
            // fully, so a translucent fill shows none of it inside.
            if (out && in[i] < 0.999f && out[i] > 0) p.over(f.edge, clamp01((out[i] - limit) * steep + 0.5f));
            if (in[i] <= 0.002f) continue;
            float tone = fall;
            // Cover that rises to the right or downwards brightens the tone: left rims turn
            // lighter and upper ones twice as much, right and lower rims darker.
            if (hill) tone += lift * (0.45f * (hill[i + 1] - hill[i - 1]) + 0.9f * (hill[i + m.w] - hill[i - m.w]));
            if (f.grain > 0) tone += f.grain * (cloud(float(m.x + i) * 2, float(m.y + j) * 2) - 0.5f);
            const Pixel& t = tones[size_t(clamp01(tone) * (tones.size() - 1) + 0.5f)];
            float c = in[i], rest = 1 - t.a * c;
            p = {p.r * rest + t.r * c, p.g * rest + t.g * c, p.b * rest + t.b * c, p.a * rest + t.a * c};
        }
    }
}

void Canvas::fill(const Path& path, Color color) { soft(path, 0, color); }

void Canvas::soft(const Path& path, float blur, Color color, Vec2 offset) {
    int r = int(std::lround(blur));
    Path moved;
    if (offset != Vec2{}) moved.add(path, {offset});
    Mask m = blurred(cover(offset != Vec2{} ? moved : path, _width, _height, 2 * r + 1), r);
    for (int j = std::max(0, -m.y); j < std::min(m.h, _height - m.y); ++j)
        for (int i = std::max(0, -m.x); i < std::min(m.w, _width - m.x); ++i)
            if (float c = m.row(j)[i]; c > 0.002f) at(m.x + i, m.y + j).over(color, c);
}

void Canvas::shine(const Path& path, float blur, Color color) {
    int r = int(std::lround(blur));
    Mask m = blurred(cover(path, _width, _height, 2 * r + 1), r);
    for (int j = std::max(0, -m.y); j < std::min(m.h, _height - m.y); ++j)
        for (int i = std::max(0, -m.x); i < std::min(m.w, _width - m.x); ++i)
            if (float c = m.row(j)[i]; c > 0.002f) at(m.x + i, m.y + j).glow(color, c);
}

void Canvas::erase(const Path& path) {
    Mask m = cover(path, _width, _height, 1);
    for (int j = std::max(0, -m.y); j < std::min(m.h, _height - m.y); ++j)
        for (int i = std::max(0, -m.x); i < std::min(m.w, _width - m.x); ++i) {
            Pixel& p = at(m.x + i, m.y + j);
            float k = 1 - m.row(j)[i];
            p = {p.r * k, p.g * k, p.b * k, p.a * k};
        }
}

void Canvas::clip(const Path& path) {
    Path outside;
    // What gets erased is a box larger than the canvas with the path's outlines as holes.
    outside.box(-2, -2, float(_width + 4), float(_height + 4));
    for (auto& outline : path.outlines()) outside.hole().polygon(outline);
    erase(outside);
}

void Canvas::grey() {
    for (Pixel& p : _pixels) p.r = p.g = p.b = p.r * 0.3f + p.g * 0.55f + p.b * 0.15f;
}

void Canvas::scaleAlpha(float k) {
    for (Pixel& p : _pixels) p = {p.r * k, p.g * k, p.b * k, p.a * k};
}

void Canvas::draw(const Canvas& other, int x, int y) {
    for (int j = std::max(0, -y); j < std::min(other._height, _height - y); ++j)
        for (int i = std::max(0, -x); i < std::min(other._width, _width - x); ++i) {
            const Pixel& o = other._pixels[size_t(j) * other._width + i];
            Pixel& p = at(x + i, y + j);
            float rest = 1 - o.a;
            p = {p.r * rest + o.r, p.g * rest + o.g, p.b * rest + o.b, p.a * rest + o.a};
        }
}

Bitmap Canvas::bitmap() const {
    Bitmap result(_width, _height);
    for (size_t i = 0; i < _pixels.size(); ++i) {
        const Pixel& p = _pixels[i];
        if (p.a < 0.002f) continue;
        // Takes colour back out of alpha: r = 0.25 at alpha 0.5 gives 128.
        float k = 255 / p.a;
        result.pixels[i] = {uint8_t(std::min(255.f, p.r * k + 0.5f)), uint8_t(std::min(255.f, p.g * k + 0.5f)),
            uint8_t(std::min(255.f, p.b * k + 0.5f)), uint8_t(std::min(255.f, p.a * 255 + 0.5f))};
    }
    return result;
}

// --- Sketches

namespace {

struct Material {
    std::string_view name;
    Color color;
    float bevel, relief;
};

constexpr Material MATERIALS[] = {
    {"gold", {226, 166, 62}, 2, 0.95f},
    {"steel", {150, 170, 192}, 2, 0.95f},
    {"iron", {82, 92, 112}, 2, 0.8f},
    {"jade", {62, 160, 130}, 3, 0.8f},
    {"red", {204, 52, 44}, 2, 0.7f},
    {"wine", {132, 28, 44}, 2, 0.6f},
    {"wood", {140, 88, 48}, 2, 0.7f},
    {"bark", {92, 56, 34}, 2, 0.7f},
    {"paper", {238, 220, 178}, 1, 0.5f},
    {"white", {240, 240, 236}, 2, 0.5f},
    {"ink", {36, 38, 54}, 2, 0.6f},
    {"black", {16, 16, 24}, 1, 0.3f},
    {"leaf", {84, 156, 62}, 2, 0.7f},
    {"pink", {244, 142, 168}, 2, 0.6f},
    {"skin", {246, 206, 170}, 2, 0.4f},
    {"fire", {250, 128, 32}, 3, 0.8f},
    {"sun", {255, 216, 90}, 3, 0.7f},
    {"water", {74, 158, 226}, 3, 0.8f},
    {"violet", {152, 84, 214}, 3, 0.8f},
    {"bone", {226, 216, 190}, 2, 0.8f},
    {"sky", {150, 206, 240}, 3, 0.7f},
    {"brown", {112, 72, 46}, 2, 0.6f},
    {"grey", {138, 140, 148}, 2, 0.6f},
    {"lilac", {196, 164, 232}, 2, 0.6f},
};

Finish materialNamed(std::string_view name, Color tint, float scale, bool dyed) {
    auto scaled = [&](Finish f) {
        f.bevel = std::max(f.bevel > 0 ? 1.f : 0.f, f.bevel * scale);
        f.edgeWidth = std::clamp(f.edgeWidth * scale, 0.8f, 3.f);
        return f;
    };
    // Suffixes come off from the end, "-" first, so a name with both is written "red~-". A name
    // found nowhere below, "tint" among them, keeps the finish made from the tint.
    bool flat = name.ends_with('-');  // no outline: a mark upon another shape
    if (flat) name.remove_suffix(1);
    dyed &= name.ends_with('~');
    if (name.ends_with('~')) name.remove_suffix(1);
    Finish f = material(tint, 2.5f, 1.5f);
    if (name == "tint2") f = material(mix(tint, {40, 24, 60}, 0.45f), 2, 1.5f);
    if (name == "tint3") f = material(mix(tint, {255, 250, 235}, 0.55f), 2, 1.5f);
    for (const Material& m : MATERIALS)
        if (m.name == name) {
            // Steel has a spread of 42 between its channels and takes half the dye, jade with 98
            // takes 85 percent.
            const bool pale = std::max({m.color.r, m.color.g, m.color.b}) - std::min({m.color.r, m.color.g, m.color.b}) <
                70;  // steel and paper stay what they are
            f = material(dyed ? mix(m.color, tint, pale ? 0.5f : 0.85f) : m.color, m.bevel, 1.5f);
            f.relief = m.relief;
        }
    f = scaled(f);
    // This follows the scaling, whose lower limit of 0.8 would bring the outline back.
    if (flat) f.edgeWidth = 0;
    return f;
}

}  // namespace

void sketch(Canvas& canvas, std::string_view text, const Place& place, Color tint, bool dyed) {
    Path layer;
    std::string_view name;
    auto finish = [&] {
        layer.close();
        if (layer.empty()) return;
        Path placed;
        Place centred = place;
        // The middle of a sketch is (40, 40). Moving the origin to where (-40, -40) lands puts
        // that middle exactly on place.at, whatever the scale and turn.
        Vec2 middle = place({-40, -40});
        centred.at = middle;
        placed.add(layer, centred);
        if (name == "glow") canvas.shine(placed, 5 * place.scale, fade(tint, 0.8f));
        else if (name == "halo") canvas.shine(placed, 4 * place.scale, {255, 240, 190, 170});
        else if (name == "gleam") canvas.soft(placed, 1 * place.scale, {255, 255, 255, 190});
        else if (name == "shade") canvas.soft(placed, 2 * place.scale, {12, 8, 28, 130});
        else canvas.fill(placed, materialNamed(name, tint, place.scale, dyed));
        layer = {};
    };
    const char *c = text.data(), *end = c + text.size();
    std::vector<float> n;
    size_t count = 0;
    auto numbers = [&] {
        n.clear();
        for (;;) {
            while (c < end && (*c == ' ' || *c == '\n')) ++c;
            float value = 0;
            auto [next, error] = std::from_chars(c, end, value);
            if (error != std::errc()) break;
            n.push_back(value);
            c = next;
        }
        // count remembers how many numbers were really there, for points(). The list itself is
        // filled up to six with zeros, so the strokes may read n[0] to n[5] even when some are
        // left out.
        count = n.size();
        n.resize(std::max<size_t>(count, 6));
    };
    auto points = [&](size_t from) {
        std::vector<Vec2> result;
        for (size_t i = from; i + 1 < count; i += 2) result.push_back({n[i], n[i + 1]});
        return result;
    };
    while (c < end) {
        if (*c == ' ' || *c == '\n') {
            ++c;
            continue;
        }
        const char* word = c++;
        bool capital = *word >= 'A' && *word <= 'Z';  // its numbers may follow at once
        while (!capital && c < end && *c != ' ' && *c != '\n') ++c;
        std::string_view token(word, size_t(c - word));
        // A longer word names a material, a single character is a stroke. Names therefore begin in
        // lower case, and a stroke in lower case needs a blank before its numbers.
        if (token.size() > 1) {
            finish();
            name = token;
            continue;
        }
        numbers();
        switch (token[0]) {
            case 'M': layer.move({n[0], n[1]}); break;
            case 'L':
                for (Vec2 p : points(0)) layer.line(p);
                break;
            case 'C': layer.curve({n[0], n[1]}, {n[2], n[3]}, {n[4], n[5]}); break;
            case 'Q': layer.bend({n[0], n[1]}, {n[2], n[3]}); break;
            case 'o': layer.circle({n[0], n[1]}, n[2]); break;
            case 'e': layer.ellipse({n[0], n[1]}, n[2], n[3], n[4]); break;
            case 'r': layer.box(n[0], n[1], n[2], n[3], n[4]); break;
            case 'p': layer.star({n[1], n[2]}, std::max(2, int(n[0])), n[3], n[4], n[5]); break;
            case 's':
            case 't': {
                bool taper = token[0] == 't';
                layer.brush(points(1), taper ? 0.6f : n[0], n[0], taper ? 0.6f : n[0]);
                break;
            }
            case 'h': layer.hole(); break;
            case 'm': layer.mirrored(40); break;
            default: break;
        }
    }
    // No word follows the last layer, so it is painted here.
    finish();
}

}  // namespace art
