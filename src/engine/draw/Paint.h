// A small painter for art made in code. Paths are filled with smooth edges and finished as a material: three tones
// from shadow to light, a bevel lit from above, an ink outline. Points run as in a bitmap: y downwards.
#pragma once

#include <string_view>
#include <vector>

#include "engine/draw/Bitmap.h"

namespace art {

// Where and how large a drawing goes: scaled, mirrored and turned about its own origin, then moved to `at`.
struct Place {
    Vec2 at;
    float scale = 1;
    float turn = 0;  // degrees, clockwise
    bool mirror = false;
    Vec2 operator()(Vec2 p) const;
};

// A set of closed outlines; overlapping ones unite. After hole() the next outline is cut out instead.
class Path {
public:
    Path& move(Vec2 p);
    Path& line(Vec2 p);
    Path& curve(Vec2 c1, Vec2 c2, Vec2 p);
    Path& bend(Vec2 c, Vec2 p);
    Path& close();  // the next outline does it, too
    Path& hole();

    Path& circle(Vec2 centre, float radius) { return ellipse(centre, radius, radius); }
    Path& ellipse(Vec2 centre, float rx, float ry, float turn = 0);
    Path& box(float x, float y, float w, float h, float radius = 0);
    Path& notched(float x, float y, float w, float h, float notch);  // a plate whose corners are cut in curves
    Path& polygon(const std::vector<Vec2>& points);
    Path& star(Vec2 centre, int points, float outer, float inner, float turn = 0);
    // A brush stroke through the points, smoothed, as wide as given at its start, middle and end.
    Path& brush(const std::vector<Vec2>& points, float start, float middle, float end);
    Path& ring(float x, float y, float w, float h, float radius, float thickness);
    Path& mirrored(float axis);  // adds the mirror image of all so far
    Path& add(const Path& other, const Place& place = {});

    const std::vector<std::vector<Vec2>>& outlines() const { return _outlines; }
    bool empty() const { return _outlines.empty(); }

private:
    void orient(std::vector<Vec2>& outline, bool hole) const;
    std::vector<std::vector<Vec2>> _outlines;
    std::vector<Vec2> _open;
    bool _hole = false;
};

// How a path is finished.
struct Finish {
    Color dark, base, light;
    float slope = 0.3f;  // lighter above, darker below; negative the other way
    float bevel = 0;  // width of the lit rim in pixels
    float relief = 0.6f;  // its strength
    Color edge = {0, 0, 0, 0};  // the outline drawn behind the path
    float edgeWidth = 0;
    float grain = 0;  // strength of a cloudy texture
    Finish with(float newBevel, float newEdge) const;
    Finish flat() const;  // without bevel and outline
    Finish faded(float alpha) const;
};

Color mix(Color a, Color b, float t);
Color fade(Color c, float alpha);  // alpha 0 to 1

// Three tones around a colour.
Finish material(Color base, float bevel = 1.5f, float edge = 1.2f);

// Smooth clouds in 0..1, repeating every 256 units in both directions.
float cloud(float x, float y);

struct Pixel {
    float r = 0, g = 0, b = 0, a = 0;  // premultiplied, 0 to 1
    void over(Color c, float coverage);
    void glow(Color c, float coverage);  // adds light
};

class Canvas {
public:
    Canvas(int width, int height) : _width(width), _height(height), _pixels(size_t(width) * height) {}
    int width() const { return _width; }
    int height() const { return _height; }
    Pixel& at(int x, int y) { return _pixels[size_t(y) * _width + x]; }

    void fill(const Path& path, const Finish& finish);
    void fill(const Path& path, Color color);
    void soft(const Path& path, float blur, Color color, Vec2 offset = {});  // shadow or haze
    void shine(const Path& path, float blur, Color color);  // light
    void erase(const Path& path);
    void clip(const Path& path);  // keeps only what lies inside
    void grey();
    void scaleAlpha(float factor);
    void draw(const Canvas& other, int x, int y);
    Bitmap bitmap() const;

private:
    int _width, _height;
    std::vector<Pixel> _pixels;
};

// Draws a sketch: words name a material and begin a layer, letters are strokes, and numbers are points in a box of
// 80 x 80. `tint` colours the material "tint"; "tint2" is its companion.
// If the sketch is dyed, it also colours the materials marked with "~". "-": no outline, a mark upon another shape.
//   M x y  L x y ..  C x1 y1 x2 y2 x y  Q x1 y1 x y     an outline
//   o x y r   e x y rx ry   r x y w h radius             circle, ellipse, box
//   s w x y x y ..   t w x y x y ..                      brush stroke of even width; tapered at both ends
//   p n x y outer inner                                  star with n points
//   h                                                    the next outline is a hole
//   m                                                    mirrors the layer so far at x = 40
void sketch(Canvas& canvas, std::string_view text, const Place& place, Color tint = {90, 150, 220}, bool dyed = false);

}  // namespace art
