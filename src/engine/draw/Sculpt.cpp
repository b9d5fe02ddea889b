/*
 * Builds small solids out of triangles and draws them as a lit, outlined bitmap, all on the CPU.
 * Each shape adds its vertices, already moved by the current `frame`, then its triangles, and ends
 * with finish(), which closes a part over the indices added since the part before. draw() changes
 * none of this: it projects the points, keeps the nearest triangle at each of several samples a
 * pixel, then lights and outlines the samples, averages them and cuts away the empty border.
 */
#include "engine/draw/Sculpt.h"

#include <algorithm>
#include <cstddef>

#include "engine/draw/Paint.h"

namespace art {

namespace {

constexpr float PI = 3.14159265f, RAD = PI / 180;

// A negative `bands` runs evenly between the two colours; a positive one gives that many waves
// from along = 0 to 1, bent a little by `around`. The clamp makes bands with soft edges: the share
// is 1 from a wave of 0.36 up and 0 from -0.04 down.
Color stripe(const Clay& clay, float along, float around) {
    if (clay.bands == 0) return clay.color;
    if (clay.bands < 0) return mix(clay.color, clay.other, along);
    float wave = std::sin((along * clay.bands + 0.12f * std::sin(around * 3 + along * 9)) * 2 * PI);
    return mix(clay.color, clay.other, std::clamp(wave * 2.5f + 0.1f, 0.f, 1.f));
}

// What is seen at a sample: a point of a triangle.
struct Sample {
    // u and v are the shares of the triangle's first two corners; the third has 1 - u - v. Larger
    // `near` is closer to the viewer, so the start value loses to what is drawn. `part` -1 means
    // that nothing is there.
    float near = -1e9f, u = 0, v = 0;
    int16_t part = -1;
    int32_t corner = 0;  // where its triangle begins among the indices
};

float smooth(float low, float high, float v) {
    v = std::clamp((v - low) / (high - low), 0.f, 1.f);
    return v * v * (3 - 2 * v);
}

}  // namespace

// Each turn works on axes that the one before has already moved, so the order counts. With up = 90
// alone, y becomes the old z and z the old y reversed; the origin stays.
Frame Frame::turned(float up, float right, float tilt) const {
    Frame f = *this;
    auto spin = [](Vec3& a, Vec3& b, float degrees) {  // a towards b
        if (degrees == 0) return;
        float c = std::cos(degrees * RAD), s = std::sin(degrees * RAD);
        Vec3 old = a;
        a = a * c + b * s;
        b = b * c - old * s;
    };
    spin(f.y, f.x, right);
    spin(f.y, f.z, up);
    spin(f.z, f.x, tilt);
    return f;
}

// The direction of z is kept exactly, that of `nearlyY` only as far as a right angle allows. When
// the two are parallel, x would have no length, so a fixed direction takes the place of `nearlyY`.
Frame Frame::along(Vec3 origin, Vec3 z, Vec3 nearlyY) {
    Frame f;
    f.origin = origin;
    f.z = z.unit();
    f.x = nearlyY.cross(f.z);
    if (f.x.length() < 1e-3f) f.x = Vec3{1, 0.01f, 0}.cross(f.z);
    f.x = f.x.unit();
    f.y = f.z.cross(f.x);
    return f;
}

int Sculpture::vertex(Vec3 at, Vec3 normal, Color color) {
    vertices_.push_back({frame(at), frame.direction(normal).unit(), color});
    return int(vertices_.size()) - 1;
}

void Sculpture::finish(const Clay& clay, bool facets, Side side) {
    parts_.push_back({indices_.size(), clay.shine, clay.glow, clay.lined, hiding_, facets, side});
}

// A net of columns and rows; both ends of each are there.
template <class Surface> void Sculpture::grid(int columns, int rows, const Surface& surface) {
    // `surface` must add exactly one vertex at each call, because the triangles count on (columns
    // + 1) * (rows + 1) of them, row after row: with 14 columns, the vertex after a in the next
    // row is a + 15.
    int first = int(vertices_.size());
    for (int r = 0; r <= rows; ++r)
        for (int c = 0; c <= columns; ++c) surface(float(c) / columns, float(r) / rows);
    for (int r = 0; r < rows; ++r)
        for (int c = 0; c < columns; ++c) {
            int a = first + r * (columns + 1) + c, b = a + columns + 1;
            triangle(a, a + 1, b);
            triangle(a + 1, b + 1, b);
        }
}

void Sculpture::ball(Vec3 centre, Vec3 radii, const Clay& clay) {
    grid(14, 9, [&](float u, float v) {
        float a = u * 2 * PI, b = (v - 0.5f) * PI;
        Vec3 n{std::sin(a) * std::cos(b), std::cos(a) * std::cos(b), std::sin(b)};
        vertex(
            centre + Vec3{n.x * radii.x, n.y * radii.y, n.z * radii.z}, {n.x / radii.x, n.y / radii.y, n.z / radii.z}, stripe(clay, v, a));
    });
    finish(clay);
}

void Sculpture::rock(Vec3 centre, Vec3 radii, const Clay& clay, uint32_t seed) {
    grid(8, 5, [&](float u, float v) {
        // Column 8 is column 0 again, so both get the same roughness and the seam closes. The
        // first and last row keep 1, as all their points meet at a pole; elsewhere it lies between
        // 0.82 and 1.16.
        int column = int(u * 8 + 0.5f) % 8, row = int(v * 5 + 0.5f);
        uint32_t h = (seed * 31 + column * 7 + row * 131 + 1) * 2654435761u;
        float rough = row == 0 || row == 5 ? 1 : 0.82f + float(h >> 20) / 4096 * 0.34f, a = u * 2 * PI, b = (v - 0.5f) * PI;
        Vec3 n{std::sin(a) * std::cos(b), std::cos(a) * std::cos(b), std::sin(b)};
        vertex(centre + Vec3{n.x * radii.x, n.y * radii.y, n.z * radii.z} * rough, n, clay.color);
    });
    finish(clay, true);
}

// Fewer than two points add nothing. `radii` needs at least one entry, and its last one serves for
// the points beyond it. The path passes through each point; at the ends, the end point also stands
// in for the neighbour it lacks.
void Sculpture::tube(const std::vector<Vec3>& points, const std::vector<float>& radii, const Clay& clay, const Shape& shape) {
    int count = int(points.size());
    if (count < 2) return;
    int steps = count == 2 ? 2 : 4, rows = (count - 1) * steps, sides = shape.sides ? shape.sides : 10;
    auto at = [&](int i) { return points[std::clamp(i, 0, count - 1)]; };
    auto width = [&](int i) { return radii[std::clamp(i, 0, int(radii.size()) - 1)]; };
    auto curve = [&](auto a, auto b, auto c, auto d, float t) {  // through b and c
        return b + ((c - a) * 0.5f) * t + (a - b * 2.5f + c * 2 - d * 0.5f) * (t * t) + ((b - c) * 1.5f + (d - a) * 0.5f) * (t * t * t);
    };
    auto place = [&](float s) {
        int i = std::min(int(s), count - 2);
        return curve(at(i - 1), at(i), at(i + 1), at(i + 2), s - i);
    };
    // Two more rings round the ends off.
    Vec3 across = shape.across;
    grid(sides, rows + 4, [&](float u, float v) {
        // `row` runs from -2 to rows + 2. The two rings beyond each end have 0.75 and 0.01 of the
        // radius there, and unless the tube has facets they are pushed outwards, so that the end
        // is round rather than flat.
        float row = v * (rows + 4) - 2, s = std::clamp(row / steps, 0.f, float(count - 1));
        int i = std::min(int(s), count - 2);
        float t = s - i, r = std::max(0.02f, width(i) + (width(i + 1) - width(i)) * (t * t * (3 - 2 * t)));
        Vec3 here = place(s), along = (place(std::min(s + 0.08f, float(count - 1))) - place(std::max(s - 0.08f, 0.f))).unit();
        float end = row < 0 ? row : row > rows ? row - rows : 0, round = end == 0 ? 1 : std::abs(end) < 1.5f ? 0.75f : 0.01f;
        if (!shape.facets)
            here = here +
                along * (end == 0 ? 0 : (std::abs(end) < 1.5f ? 0.6f : 0.95f) * r * std::min(shape.flat, 1.f) * (end > 0 ? 1 : -1));
        // `wide` is `across` made square to the path. Where both run nearly the same way hardly
        // anything is left of it, and a fixed direction is used instead.
        Vec3 wide = (across - along * across.dot(along));
        wide = wide.length() < 0.05f ? along.cross(Vec3{0.3f, 0.9f, 0.1f}).unit() : wide.unit();
        Vec3 thick = along.cross(wide);
        // The ring is turned by half a side, except with four sides, whose corners then lie right
        // on `wide` and `thick`.
        float a = (u + (shape.sides == 4 ? 0 : 0.5f / sides)) * 2 * PI, c = std::cos(a), k = std::sin(a);
        Vec3 normal = wide * (c * shape.flat) + thick * k;
        if (end != 0) normal = normal * round + along * ((end > 0 ? 1.f : -1.f) * (1.2f - round));
        vertex(here + (wide * c + thick * (k * shape.flat)) * (r * round), normal, stripe(clay, s / (count - 1), a));
    });
    finish(clay, shape.facets);
}

void Sculpture::skirt(const std::vector<Ring>& rings, const Clay& clay, int folds, float depth) {
    int count = int(rings.size());
    if (count < 2) return;
    int rows = (count - 1) * 3, columns = std::max(20, folds * 6);
    auto at = [&](int i) -> const Ring& { return rings[std::clamp(i, 0, count - 1)]; };
    auto ring = [&](float s) {
        int i = std::min(int(s), count - 2);
        float t = s - i;
        auto curve = [t](auto a, auto b, auto c, auto d) {
            return b + ((c - a) * 0.5f) * t + (a - b * 2.5f + c * 2 - d * 0.5f) * (t * t) + ((b - c) * 1.5f + (d - a) * 0.5f) * (t * t * t);
        };
        const Ring &a = at(i - 1), &b = at(i), &c = at(i + 1), &d = at(i + 2);
        return Ring{curve(a.centre, b.centre, c.centre, d.centre), curve(a.rx, b.rx, c.rx, d.rx), curve(a.ry, b.ry, c.ry, d.ry)};
    };
    auto point = [&](float u, float s) {
        Ring r = ring(std::clamp(s, 0.f, float(count - 1)));
        // The folds grow from nothing at the first ring to `depth` at the last: with 0.1, the
        // radius there swings between 0.9 and 1.1 times its size.
        float a = u * 2 * PI, wave = folds ? 1 + depth * (s / (count - 1)) * std::cos(a * folds) : 1;
        return r.centre + Vec3{std::sin(a) * r.rx * wave, std::cos(a) * r.ry * wave, 0};
    };
    grid(columns, rows, [&](float u, float v) {
        float s = v * (count - 1);
        Vec3 here = point(u, s), along = point(u, s + 0.05f) - point(u, s - 0.05f), around = point(u + 0.01f, s) - point(u - 0.01f, s);
        Vec3 normal = along.cross(around);
        // Which way the cross product points depends on how the rings run, so the normal is turned
        // away from the centre. draw() relies on this to tell the inside of a hollow part by its
        // normal.
        if (normal.dot(here - ring(s).centre) < 0) normal = normal * -1;
        vertex(here, normal, stripe(clay, v, u * 2 * PI));
    });
    finish(clay, false, Side::Hollow);
}

// Needs at least three points, the first three not in one line, since they give the normal; their
// order decides which way it points. The triangles fan out from the mean of the outline. Normals
// at the edge lean outwards, so the light falls as on a slightly rounded plate.
void Sculpture::plate(const std::vector<Vec3>& outline, const Clay& clay) {
    Vec3 middle;
    for (Vec3 p : outline) middle = middle + p * (1.f / outline.size());
    Vec3 normal = (outline[1] - outline[0]).cross(outline[2] - outline[0]).unit();
    int centre = vertex(middle, normal, clay.color);
    for (size_t i = 0; i < outline.size(); ++i)
        vertex(outline[i], normal + (outline[i] - middle).unit() * 0.35f, clay.bands > 0 ? clay.other : clay.color);
    for (int i = 0, n = int(outline.size()); i < n; ++i) triangle(centre, centre + 1 + i, centre + 1 + (i + 1) % n);
    finish(clay, false, Side::Thin);
}

namespace {
Vec3 onBall(float around, float up) {
    return {std::sin(around * RAD) * std::cos(up * RAD), std::cos(around * RAD) * std::cos(up * RAD), std::sin(up * RAD)};
}
}  // namespace

void Sculpture::cap(Vec3 centre, Vec3 radii, const std::function<float(float)>& line, const Clay& clay) {
    grid(30, 8, [&](float u, float v) {
        // Each column runs from its own lower edge to the pole: with a line of 0, v = 0.5 lies at
        // 45 degrees. -180 and 180 are the same direction, so `line` has to agree there for the
        // cap to close.
        float around = u * 360 - 180, low = line(around);
        Vec3 n = onBall(around, low + (90 - low) * v);
        vertex(centre + Vec3{n.x * radii.x, n.y * radii.y, n.z * radii.z}, {n.x / radii.x, n.y / radii.y, n.z / radii.z},
            stripe(clay, v, around * RAD));
    });
    finish(clay);
}

void Sculpture::mark(Vec3 centre, Vec3 radii, float around, float up, float width, float height, const Clay& clay, float turn) {
    constexpr int SIDES = 12;
    float c = std::cos(turn * RAD), s = std::sin(turn * RAD);
    auto put = [&](float x, float y) {
        // A degree of `around` gets shorter towards the poles, so the sideways part is stretched:
        // at up = 60 it doubles. The floor of 0.3 limits this close to a pole.
        Vec3 n = onBall(around + (x * c + y * s) / std::max(0.3f, std::cos(up * RAD)), up + y * c - x * s);
        return vertex(centre + Vec3{n.x * radii.x, n.y * radii.y, n.z * radii.z}, n, clay.color);
    };
    int middle = put(0, 0);
    for (int i = 0; i < SIDES; ++i) put(std::cos(i * 2 * PI / SIDES) * width / 2, std::sin(i * 2 * PI / SIDES) * height / 2);
    for (int i = 0; i < SIDES; ++i) triangle(middle, middle + 1 + i, middle + 1 + (i + 1) % SIDES);
    Clay flat = clay;
    flat.lined = false;
    finish(flat);
}

// `left` and `top` tell where the cut bitmap lies from the projected origin, in pixels with y
// downwards. When nothing can be shown, the result is a single point and both stay 0.
Bitmap Sculpture::draw(const View& view, int& left, int& top) const {
    left = top = 0;
    const int fine = view.scale > 2 ? 2 : 3;  // samples for a point, each way
    const float k = view.scale * fine, ca = std::cos(view.turn * RAD), sa = std::sin(view.turn * RAD), cp = std::cos(view.pitch * RAD),
                sp = std::sin(view.pitch * RAD);
    auto seen = [&](Vec3 p) {  // right, up, towards the viewer
        float right = -p.x * sa + p.y * ca, near = p.x * ca + p.y * sa;
        return Vec3{right, p.z * cp - near * sp, near * cp + p.z * sp};
    };
    std::vector<Vec3> points, normals;
    points.reserve(vertices_.size()), normals.reserve(vertices_.size());
    Vec3 low{1e9f, 1e9f, 0}, high{-1e9f, -1e9f, 0};
    for (const Vertex& v : vertices_) {
        Vec3 p = seen(v.at) * k;
        points.push_back(p), normals.push_back(seen(v.normal));
        low = {std::min(low.x, p.x), std::min(low.y, p.y), 0}, high = {std::max(high.x, p.x), std::max(high.y, p.y), 0};
    }
    if (points.empty()) return Bitmap(1, 1);
    const int reach = std::max(1, int(std::lround(fine * std::clamp(view.scale, 1.f, 2.2f) * 0.85f)));  // how wide the lines are
    // x0 and y0 are multiples of `fine`, so that each pixel gathers a whole square of samples. The
    // border leaves room for the outline: with fine 3 and reach 3 it is 4 pixels.
    const int border = 2 * reach / fine + 2, x0 = (int(std::floor(low.x / fine)) - border) * fine,
              y0 = (int(std::floor(-high.y / fine)) - border) * fine;
    const int w = (int(std::ceil(high.x / fine)) + border) * fine - x0, h = (int(std::ceil(-low.y / fine)) + border) * fine - y0;
    if (w <= 0 || h <= 0 || int64_t(w) * h > 40'000'000) return Bitmap(1, 1);
    std::vector<Sample> samples(size_t(w) * h);

    size_t index = 0;
    for (size_t part = 0; part < parts_.size(); ++part)
        for (; index < parts_[part].end; index += 3) {
            const int* at = &indices_[index];
            // Skipped only if all three corners look away, and only for outer sides: thin and
            // hollow parts show both faces.
            if (parts_[part].side == Side::Outer && normals[at[0]].z < -0.01f && normals[at[1]].z < -0.01f && normals[at[2]].z < -0.01f)
                continue;  // the far side
            Vec3 a = points[at[0]], b = points[at[1]], c = points[at[2]];
            a.x -= x0, b.x -= x0, c.x -= x0, a.y = -a.y - y0, b.y = -b.y - y0, c.y = -c.y - y0;
            // Twice the signed area. Dividing by it makes the shares positive inside, whichever
            // way round the corners run.
            float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
            if (std::abs(area) < 1e-4f) continue;
            // The shares of a, b and c grow evenly along a row.
            const float over = 1 / area, du = (b.y - c.y) * over, dv = (c.y - a.y) * over, dz = a.z * du + b.z * dv - c.z * (du + dv);
            const int upper = std::max(0, int(std::ceil(std::min({a.y, b.y, c.y}) - 0.5f))),
                      lower = std::min(h - 1, int(std::floor(std::max({a.y, b.y, c.y}) - 0.5f)));
            const float least = std::min({a.x, b.x, c.x}) - 0.5f, most = std::max({a.x, b.x, c.x}) - 0.5f;
            for (int y = upper; y <= lower; ++y) {
                const float py = y + 0.5f, u0 = (b.x * (c.y - py) - c.x * (b.y - py)) * over,
                            v0 = (c.x * (a.y - py) - a.x * (c.y - py)) * over;
                // Where on the row all three shares are positive.
                float from = least, to = most;
                // A share that grows along the row sets a left bound, one that falls a right
                // bound: start -2 and slope 0.5 give about 3.5, so x = 4 is the first. The small
                // tolerance closes cracks between neighbouring triangles.
                for (auto [start, slope] : {std::pair{u0, du}, {v0, dv}, {1 - u0 - v0, -du - dv}}) {
                    if (std::abs(slope) < 1e-9f) {
                        if (start < -1e-4f) from = 1e9f;
                        continue;
                    }
                    const float cross = (-1e-4f - start) / slope - 0.5f;
                    if (slope > 0) from = std::max(from, cross);
                    else to = std::min(to, cross);
                }
                const int left = std::max(0, int(std::ceil(std::min(from, 1e6f)))),
                          right = std::min(w - 1, int(std::floor(std::max(to, -1e6f))));
                if (left > right) continue;
                float u = u0 + du * (left + 0.5f), v = v0 + dv * (left + 0.5f), near = a.z * u + b.z * v + c.z * (1 - u - v);
                Sample* sample = &samples[size_t(y) * w + left];
                // At equal depth the earlier triangle stays. Hiding parts are entered as well, so
                // they cover what is behind them although they get no colour later.
                for (int x = left; x <= right; ++x, ++sample, u += du, v += dv, near += dz)
                    if (near > sample->near) *sample = {near, u, v, int16_t(part), int32_t(index)};
            }
        }

    // Light, and lines where something stands out before something else.
    const Vec3 light = Vec3{-0.42f, 0.72f, 0.55f}.unit(), half = (light + Vec3{0, 0, 1}).unit();
    const float step = 3.2f * k;
    Canvas out(w / fine, h / fine);
    const float weight = 1.f / (fine * fine);
    auto drawn = [&](const Sample& s) { return s.part >= 0 && !parts_[s.part].hides; };
    auto lined = [&](const Sample& s) { return drawn(s) && parts_[s.part].lined; };
    // About reach divided by the root of 2, so that the diagonal neighbours are roughly as far
    // away as the straight ones and the outline keeps its width.
    const int aside = std::max(1, reach * 7 / 10);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            const Sample& s = samples[size_t(y) * w + x];
            const bool inside = x >= reach && y >= reach && x < w - reach && y < h - reach;
            Pixel& to = out.at(x / fine, y / fine);
            if (s.part < 0) {  // the line around it all
                if (!inside) continue;
                const Sample* at = &s;
                const std::ptrdiff_t row = w;
                if (lined(at[-reach]) || lined(at[reach]) || lined(at[-reach * row]) || lined(at[reach * row]) ||
                    lined(at[-aside - aside * row]) || lined(at[aside - aside * row]) || lined(at[-aside + aside * row]) ||
                    lined(at[aside + aside * row]))
                    to.r += 0.09f * weight, to.g += 0.07f * weight, to.b += 0.12f * weight, to.a += weight * 0.9f;
                continue;
            }
            const Part& part = parts_[s.part];
            if (part.hides) continue;
            // The line falls on the farther of two parts, where a lined one at distance `reach` is
            // nearer by more than `step`. Parts that merely touch get none.
            float line = 0;
            if (part.lined && inside)
                for (std::ptrdiff_t d :
                    {std::ptrdiff_t(-reach), std::ptrdiff_t(reach), std::ptrdiff_t(-reach) * w, std::ptrdiff_t(reach) * w}) {
                    const Sample& q = *(&s + d);
                    if (q.part != s.part && q.near > s.near + step && lined(q)) line = 0.75f;
                }
            const int* at = &indices_[s.corner];
            const float share[3] = {s.u, s.v, 1 - s.u - s.v};
            Vec3 n;
            float r = 0, g = 0, b = 0;
            for (int i = 0; i < 3; ++i) {
                const Color c = vertices_[at[i]].color;
                r += c.r * share[i] * (1 / 255.f), g += c.g * share[i] * (1 / 255.f), b += c.b * share[i] * (1 / 255.f);
                n = n + normals[at[i]] * share[i];
            }
            if (part.facets) n = (points[at[1]] - points[at[0]]).cross(points[at[2]] - points[at[0]]);
            n = n.unit();
            // The normal is made to face the viewer. On a hollow part a reversed one means its
            // inside, which is darkened.
            if (n.z < 0) {
                n = n * -1;
                if (part.side == Side::Hollow) r *= 0.55f, g *= 0.55f, b *= 0.6f;
            }
            // Brings -1 to 1 into 0 to 1 and squeezes the change from shadow to light between 0.36
            // and 0.62. In shadow blue keeps 0.66 and green only 0.54, so shadows turn cooler;
            // with glow 1 the colour comes through unshaded.
            const float lit = n.dot(light) * 0.5f + 0.5f, tone = smooth(0.36f, 0.62f, lit), top = smooth(0.86f, 0.99f, lit);
            float glow = part.glow;
            auto shaded = [&](float c, float dark, float warm) {
                return c * (glow + (1 - glow) * (dark + (1 - dark) * tone)) + (1 - c) * top * 0.16f * warm * (1 - glow);
            };
            r = shaded(r, 0.56f, 1), g = shaded(g, 0.54f, 0.95f), b = shaded(b, 0.66f, 0.8f);
            if (part.shine > 0) {
                float x = std::max(0.f, n.dot(half)), x2 = x * x, x8 = x2 * x2 * x2 * x2, spot = x8 * x8 * x8 * x2 * part.shine;
                r += (1 - r) * spot, g += (1 - g) * spot, b += (1 - b) * spot;
            }
            float rim = smooth(0.62f, 1, 1 - n.z) * std::max(0.f, n.y * 0.6f + 0.2f) * 0.35f * (1 - glow);
            r += (1 - r) * rim, g += (1 - g) * rim, b += (1 - b) * rim;
            if (line > 0) r *= 1 - line * 0.72f, g *= 1 - line * 0.74f, b *= 1 - line * 0.62f;
            // After light and inner lines, so both take the tint; the outline around the whole was
            // added above without it.
            if (view.wash.a) {
                float t = view.wash.a / 255.f;
                r += (view.wash.r / 255.f - r) * t, g += (view.wash.g / 255.f - g) * t, b += (view.wash.b / 255.f - b) * t;
            }
            to.r += r * weight, to.g += g * weight, to.b += b * weight, to.a += weight;
        }
    // Parts that only hid others leave empty borders.
    const Bitmap whole = out.bitmap();
    // l and u become the first filled column and row, r and d one past the last. With nothing
    // filled, l stays at the width and r at 0.
    int l = whole.width, r = 0, u = whole.height, d = 0;
    for (int y = 0; y < whole.height; ++y)
        for (int x = 0; x < whole.width; ++x)
            if (whole.at(x, y).a) l = std::min(l, x), r = std::max(r, x + 1), u = std::min(u, y), d = y + 1;
    if (l >= r) return Bitmap(1, 1);
    Bitmap cut(r - l, d - u);
    for (int y = u; y < d; ++y) std::copy_n(&whole.at(l, y), cut.width, &cut.at(0, y - u));
    left = x0 / fine + l, top = y0 / fine + u;
    return cut;
}

}  // namespace art
