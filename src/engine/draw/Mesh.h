// Textured triangles: the one way to draw. Positions are in the coordinates of the node that draws them.
#pragma once

#include <vector>

#include <SDL_render.h>

#include "engine/draw/Picture.h"

enum class Blend : uint8_t { Normal, Add };

class Mesh {
public:
    struct Part {
        SDL_Texture* texture;
        Blend blend;
        int firstVertex, firstIndex, indexCount;
    };

    void clear();
    bool empty() const { return parts.empty(); }
    Rect bounds() const;

    // `part` is what of the picture is shown, in fractions from its bottom left corner.
    void quad(const Picture& picture, Rect to, Color color = {}, Rect part = {0, 0, 1, 1}, Blend blend = Blend::Normal);
    // Borders keep their size, the middle stretches; borders too large for `to` shrink together.
    void nineSlice(const Picture& picture, Rect to, Insets borders, Color color = {});
    void area(Rect to, Color color);
    void area(Rect to, Color bottom, Color top);
    void line(Vec2 from, Vec2 to, float width, Color color);
    // The picture within a circle or ellipse that touches the sides of `to`; `from` and `sweep` in degrees,
    // clockwise from the top: a part of it (radial progress). `round` false: the sector of the whole rectangle.
    void sector(const Picture& picture, Rect to, float from, float sweep, bool round, Color color = {});
    // A fan of points around the first one; `uv` in fractions of the picture like `part` above.
    void fan(const Picture& picture, const Vec2* points, const Vec2* uv, int count, Color color, Blend blend = Blend::Normal);

    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
    std::vector<Part> parts;

private:
    void begin(SDL_Texture* texture, Blend blend, int newIndices);
    int vertex(const Picture& picture, Vec2 position, Vec2 uv, Color color);
};
