/*
 * Collects triangles in three lists that belong together: vertices, indices into them, and parts,
 * which are runs of indices with one texture and blend. Each shape calls begin first, to open or
 * extend a part, then adds its vertices and the indices it announced. Plain areas and lines go the
 * same way with a white picture, so they too are textured triangles. A new part starts only when
 * texture or blend differ from the last one, which keeps the order of drawing.
 */
#include "engine/draw/Mesh.h"

#include <algorithm>
#include <cmath>
#include <numbers>

void Mesh::clear() {
    vertices.clear();
    indices.clear();
    parts.clear();
}

Rect Mesh::bounds() const {
    // An empty mesh has no first vertex to start from. Otherwise every vertex counts, even a
    // wholly transparent one on the rim of a circle.
    if (vertices.empty()) return {};
    SDL_FPoint low = vertices[0].position, high = low;
    for (const SDL_Vertex& v : vertices) {
        low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
        high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Mesh::begin(SDL_Texture* texture, Blend blend, int newIndices) {
    // Only the last part can grow; joining an earlier one would change what lies over what. This
    // must run before the new vertices and indices are added, since the present sizes become the
    // part's start. Indices count from the start of all vertices, not from firstVertex.
    if (parts.empty() || parts.back().texture != texture || parts.back().blend != blend)
        parts.push_back({texture, blend, static_cast<int>(vertices.size()), static_cast<int>(indices.size()), 0});
    parts.back().indexCount += newIndices;
}

int Mesh::vertex(const Picture& picture, Vec2 position, Vec2 uv, Color color) {
    // Fractions of the picture become texture coordinates within its own region. The second is
    // turned over, as fractions count from the bottom: uv.y = 0 gives r.y + r.height.
    const Rect& r = picture.seen().uv;
    vertices.push_back(
        {{position.x, position.y}, {color.r, color.g, color.b, color.a}, {r.x + r.width * uv.x, r.y + r.height * (1 - uv.y)}});
    return static_cast<int>(vertices.size()) - 1;
}

void Mesh::quad(const Picture& picture, Rect to, Color color, Rect part, Blend blend) {
    begin(picture.seen().texture, blend, 6);
    // From the top left corner of the screen's view: only so does the software renderer copy it point by point.
    const int v = vertex(picture, {to.x, to.y + to.height}, {part.x, part.y + part.height}, color);
    vertex(picture, {to.x + to.width, to.y + to.height}, {part.x + part.width, part.y + part.height}, color);
    vertex(picture, {to.x + to.width, to.y}, {part.x + part.width, part.y}, color);
    vertex(picture, {to.x, to.y}, {part.x, part.y}, color);
    // Both triangles share the diagonal from the top left to the bottom right. The two-coloured
    // area relies on the order above, with the bottom corners last.
    indices.insert(indices.end(), {v, v + 1, v + 2, v, v + 2, v + 3});
}

void Mesh::nineSlice(const Picture& picture, Rect to, Insets in, Color color) {
    const float w = std::max(picture.size.width, 1.0f), h = std::max(picture.size.height, 1.0f);
    // Something must be left to stretch.
    const auto leaveMiddle = [](float& low, float& high, float length) {
        // Borders may take up all but one unit of the picture. With a width of 10 and borders of 6
        // and 6, k is 9 / 12, which leaves 4.5 each and 1 between. The max avoids dividing by zero
        // without borders.
        const float k = (length - 1) / std::max(low + high, 1.0f);
        if (k < 1) low *= k, high *= k;
    };
    leaveMiddle(in.left, in.right, w);
    leaveMiddle(in.bottom, in.top, h);
    const float kx = in.left + in.right > to.width ? to.width / (in.left + in.right) : 1;
    const float ky = in.bottom + in.top > to.height ? to.height / (in.bottom + in.top) : 1;
    // One factor for both directions, so that the corners keep their proportions when only one
    // side is too short.
    const float k = std::min(kx, ky);
    // Whole pixels, so that the nine parts meet without a seam.
    const float x[4] = {0, std::round(in.left * k), to.width - std::round(in.right * k), to.width};
    const float y[4] = {0, std::round(in.bottom * k), to.height - std::round(in.top * k), to.height};
    // Taken from the borders before k, so a shrunken border still shows its whole part of the
    // picture.
    const float u[4] = {0, in.left / w, 1 - in.right / w, 1};
    const float v[4] = {0, in.bottom / h, 1 - in.top / h, 1};
    // Announces no indices yet, because cells may be left out; the loop below counts those it
    // adds.
    begin(picture.seen().texture, Blend::Normal, 0);
    const int first = static_cast<int>(vertices.size());
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) vertex(picture, {to.x + x[column], to.y + y[row]}, {u[column], v[row]}, color);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            // Rounding can make the borders overlap: 7.5 and 7.5 in a width of 15 give x = 8 and
            // 7. Such a middle would be turned inside out, so it is skipped.
            if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
            // The cell's lower left vertex. Four vertices make a row, so a + 4 is the one above it
            // and a + 5 the one diagonally across.
            const int a = first + row * 4 + column;
            indices.insert(indices.end(), {a, a + 1, a + 5, a, a + 5, a + 4});
            parts.back().indexCount += 6;
        }
}

// The part has no size, so all four corners read the same point in the middle of the white picture
// and its edges can't show.
void Mesh::area(Rect to, Color color) { quad(*Pictures::white(), to, color, {0.5f, 0.5f, 0, 0}); }

void Mesh::area(Rect to, Color bottom, Color top) {
    quad(*Pictures::white(), to, top, {0.5f, 0.5f, 0, 0});
    // quad adds the bottom corners last, so the last two vertices are the ones to recolour.
    for (size_t i = vertices.size() - 2; i < vertices.size(); ++i) vertices[i].color = {bottom.r, bottom.g, bottom.b, bottom.a};
}

void Mesh::line(Vec2 from, Vec2 to, float width, Color color) {
    const Vec2 along = to - from;
    const float length = along.length();
    // Without a length there is no direction, and the division below would be by zero.
    if (length <= 0) return;
    const Vec2 side{-along.y / length * width / 2, along.x / length * width / 2};
    const Vec2 points[4] = {from + side, from - side, to - side, to + side};
    const Vec2 uv[4] = {{.5f, .5f}, {.5f, .5f}, {.5f, .5f}, {.5f, .5f}};
    fan(*Pictures::white(), points, uv, 4, color);
}

void Mesh::fan(const Picture& picture, const Vec2* points, const Vec2* uv, int count, Color color, Blend blend) {
    if (count < 3) return;
    begin(picture.seen().texture, blend, (count - 2) * 3);
    const int first = static_cast<int>(vertices.size());
    for (int i = 0; i < count; ++i) vertex(picture, points[i], uv[i], color);
    // Every triangle starts at the first point, so the others must go round it in order. Four
    // points give two triangles, matching the (count - 2) * 3 indices announced.
    for (int i = 1; i + 1 < count; ++i) indices.insert(indices.end(), {first, first + i, first + i + 1});
}

void Mesh::sector(const Picture& picture, Rect to, float from, float sweep, bool round, Color color) {
    sweep = std::clamp(sweep, -360.0f, 360.0f);
    if (sweep == 0) return;
    // One step for every 9 degrees begun: a quarter circle takes 10.
    const int steps = std::max(1, static_cast<int>(std::ceil(std::abs(sweep) / 9)));  // 40 for a whole circle
    std::vector<Vec2> edge{{0, 0}};
    for (int i = 0; i <= steps; ++i) {
        const float angle = (from + sweep * static_cast<float>(i) / static_cast<float>(steps)) * std::numbers::pi_v<float> / 180;
        const Vec2 out{std::sin(angle) / 2, std::cos(angle) / 2};
        // For the rectangle the point is pushed out until its larger coordinate is 0.5. At 45
        // degrees (0.354, 0.354) becomes the corner (0.5, 0.5).
        edge.push_back(round ? out : out * (0.5f / std::max(std::abs(out.x), std::abs(out.y))));
    }
    const auto add = [&](Vec2 e, Color c) {
        // Place and picture fraction come from the same point, so the picture is cut but not
        // distorted.
        return vertex(picture, {to.x + to.width * (.5f + e.x), to.y + to.height * (.5f + e.y)}, {.5f + e.x, .5f + e.y}, c);
    };
    // A circle fades out over its last pixel, so that no stairs run along it.
    const float solid = round ? std::max(0.0f, 1 - 2 / std::max(to.width, 1.0f)) : 1;
    // Three indices a step for the fan, and six more for the two triangles of the fading rim.
    begin(picture.seen().texture, Blend::Normal, steps * (round ? 9 : 3));
    // `rim` is set so that rim + i is the transparent twin of middle + i. The middle itself has
    // none, which is why the loop over the rim starts at 1.
    const int middle = static_cast<int>(vertices.size()), rim = middle + steps + 1;
    for (const Vec2& e : edge) add(e * solid, color);
    for (int i = 1; i <= steps; ++i) indices.insert(indices.end(), {middle, middle + i, middle + i + 1});
    if (!round) return;
    for (size_t i = 1; i < edge.size(); ++i) add(edge[i], {color.r, color.g, color.b, 0});
    for (int i = 1; i <= steps; ++i)
        indices.insert(indices.end(), {middle + i, rim + i, rim + i + 1, middle + i, rim + i + 1, middle + i + 1});
}
