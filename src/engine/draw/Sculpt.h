// A small modeller for figures made in code: balls, tubes, skirts and shells in space, drawn as a picture from any side in
// the style of the other stand-ins: few tones, light from above, an ink outline.
// A figure stands at the origin and looks along y; x runs to its right hand, z upwards. All measures are its pixels.
#pragma once

#include <cmath>
#include <functional>
#include <initializer_list>
#include <vector>

#include "engine/draw/Bitmap.h"

namespace art {

struct Vec3 {
    float x = 0, y = 0, z = 0;
    Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    float dot(Vec3 o) const { return x * o.x + y * o.y + z * o.z; }
    Vec3 cross(Vec3 o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    float length() const { return std::sqrt(dot(*this)); }
    Vec3 unit() const {
        float l = length();
        return l > 1e-6f ? *this * (1 / l) : Vec3{0, 0, 1};
    }
};
inline Vec3 mix(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }

// A place with its own axes: a head, a hand, a saddle.
struct Frame {
    Vec3 origin, x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
    Vec3 operator()(Vec3 p) const { return origin + direction(p); }
    Vec3 direction(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
    Frame at(Vec3 p) const { return {(*this)(p), x, y, z}; }
    // Turned about its own axes, in degrees: up lifts what is in front, right turns it to the right hand, tilt leans
    // it towards the right hand.
    Frame turned(float up, float right = 0, float tilt = 0) const;
    Frame scaled(float k) const { return {origin, x * k, y * k, z * k}; }
    static Frame along(Vec3 origin, Vec3 z, Vec3 nearlyY);
};

// What a surface is made of.
struct Clay {
    Color color;
    float shine = 0;  // highlights: 0 cloth, 1 polished
    float glow = 0;  // its own light: 1 takes no shade at all
    Color other = {};  // of stripes
    float bands = 0;  // their number; -1: the colour turns into the other one instead
    bool lined = true;  // gets an ink line where it stands out
};

struct Shape {
    int sides = 0;  // of a cut through a tube; 0: round
    float flat = 1;  // how thick it is, seen against its width
    Vec3 across = {1, 0, 0};  // where its width runs
    bool facets = false;
};

class Sculpture {
public:
    // All that follows is given in these coordinates.
    Frame frame;

    void ball(Vec3 centre, Vec3 radii, const Clay& clay);
    void ball(Vec3 centre, float radius, const Clay& clay) { ball(centre, Vec3{radius, radius, radius}, clay); }
    void rock(Vec3 centre, Vec3 radii, const Clay& clay, uint32_t seed);  // a ball with rough facets
    // Through the points, smoothed, as wide as given at each of them.
    void tube(const std::vector<Vec3>& points, const std::vector<float>& radii, const Clay& clay, const Shape& shape = {});
    struct Ring {
        Vec3 centre;
        float rx, ry;
    };
    void skirt(const std::vector<Ring>& rings, const Clay& clay, int folds = 0, float depth = 0);
    void plate(const std::vector<Vec3>& outline, const Clay& clay);  // flat, seen from both sides; star-shaped
    // On a ball: what lies above a line. Angles in degrees: around from the front to the right hand, and up.
    void cap(Vec3 centre, Vec3 radii, const std::function<float(float around)>& line, const Clay& clay);
    void mark(Vec3 centre, Vec3 radii, float around, float up, float width, float height, const Clay& clay, float turn = 0);

    // From here on: only hides what lies behind it. For parts that are drawn apart from their wearer.
    void hideFrom() { hiding_ = true; }
    void showFrom() { hiding_ = false; }

    struct View {
        float turn = 0;  // degrees: 0 looks to the right, 90 at the viewer
        float pitch = 22;  // of the eye, from above
        float scale = 1;
        Color wash = {0, 0, 0, 0};  // laid over everything
    };
    // Cut to what is seen; `left` and `top` tell where it lies from the origin, in points of the picture.
    Bitmap draw(const View& view, int& left, int& top) const;

private:
    struct Vertex {
        Vec3 at, normal;
        Color color;
    };
    enum class Side { Outer, Hollow, Thin };  // what may be seen: the outer one, a dark inner one too, two like ones
    struct Part {
        size_t end;  // of its triangles
        float shine, glow;
        bool lined, hides, facets;
        Side side;
    };
    int vertex(Vec3 at, Vec3 normal, Color color);
    void triangle(int a, int b, int c) { indices_.push_back(a), indices_.push_back(b), indices_.push_back(c); }
    void finish(const Clay& clay, bool facets = false, Side side = Side::Outer);
    template <class Surface> void grid(int columns, int rows, const Surface& surface);

    std::vector<Vertex> vertices_;
    std::vector<int> indices_;
    std::vector<Part> parts_;
    bool hiding_ = false;
};

}  // namespace art
