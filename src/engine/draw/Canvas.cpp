/*
 * Collects a frame's meshes as screen triangles and plays them back through SDL in the order they
 * came. A frame runs begin, then add with clips pushed and popped around it, then flush. add
 * copies each mesh part into the shared vertex and index lists and extends the last batch, or
 * opens a new one. A clip's rectangle is left to SDL at flush, while its corners are applied at
 * once in cutLast, by cutting the triangles themselves.
 */
#include "engine/draw/Canvas.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace {

// Rectangles that lie apart give a size of 0, not a negative one: x 0, width 10 against x 20,
// width 5 gives max(0, 10 - 20) = 0. flush skips a batch with such a clip.
Rect meet(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.0f, std::min(a.x + a.width, b.x + b.width) - x), std::max(0.0f, std::min(a.y + a.height, b.y + b.height) - y)};
}

SDL_Vertex between(const SDL_Vertex& a, const SDL_Vertex& b, float t) {
    auto mix = [t](float x, float y) { return x + (y - x) * t; };
    auto byte = [&](Uint8 x, Uint8 y) { return static_cast<Uint8>(mix(x, y)); };
    return {{mix(a.position.x, b.position.x), mix(a.position.y, b.position.y)},
        {byte(a.color.r, b.color.r), byte(a.color.g, b.color.g), byte(a.color.b, b.color.b), byte(a.color.a, b.color.a)},
        {mix(a.tex_coord.x, b.tex_coord.x), mix(a.tex_coord.y, b.tex_coord.y)}};
}

using Polygon = std::vector<SDL_Vertex>;

// What of the polygon lies left of the line from a to b; `outside` gets the rest.
Polygon cut(const Polygon& polygon, Vec2 a, Vec2 b, Polygon* outside) {
    // 0 on the line, above 0 to its left, below 0 to its right, and growing evenly with the
    // distance, so two values are enough to find the crossing point.
    auto side = [&](const SDL_Vertex& v) { return (b.x - a.x) * (v.position.y - a.y) - (b.y - a.y) * (v.position.x - a.x); };
    Polygon inside;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const SDL_Vertex &p = polygon[i], &q = polygon[(i + 1) % polygon.size()];
        const float sp = side(p), sq = side(q);
        // A corner exactly on the line goes to both parts, so that no gap opens between them.
        if (sp >= 0) inside.push_back(p);
        if (sp <= 0 && outside) outside->push_back(p);
        // Strict signs: sp - sq cannot be 0, and a corner on the line is not added a second time.
        // With sp = 3 and sq = -1 the crossing lies 3 / 4 of the way from p to q.
        if ((sp > 0 && sq < 0) || (sp < 0 && sq > 0)) {
            const SDL_Vertex middle = between(p, q, sp / (sp - sq));
            inside.push_back(middle);
            if (outside) outside->push_back(middle);
        }
    }
    return inside;
}

// SDL's own renderer counts in 32 bits: a triangle that is large on the screen and lies far out in its texture makes it
// fail. Such triangles are cut in halves.
class Halves {
public:
    Halves(SDL_Renderer* renderer, SDL_Texture* texture) : renderer_(renderer), texture_(texture) {
        // Where the query gives no size, both stay 0, side_ is 0 and needed() answers false.
        int w = 0, h = 0;
        SDL_QueryTexture(texture, nullptr, nullptr, &w, &h);
        side_ = static_cast<float>(std::max(w, h));
    }
    bool needed(const SDL_Vertex& a, const SDL_Vertex& b, const SDL_Vertex& c) const {
        const float twice = std::abs(
            (b.position.x - a.position.x) * (c.position.y - a.position.y) - (b.position.y - a.position.y) * (c.position.x - a.position.x));
        // Both products must reach the limit. Legs of 1000 and 2000 pixels make twice 2,000,000,
        // about 4.1e9 with a texture side of 2048. Reaching to 0.1 of the texture gives 4.1e8 and
        // stays whole; reaching to 0.5 gives 2e9 and is cut.
        if (twice * side_ < kMost) return false;
        const float far = std::max({a.tex_coord.x, a.tex_coord.y, b.tex_coord.x, b.tex_coord.y, c.tex_coord.x, c.tex_coord.y});
        return twice * side_ * far >= kMost;
    }
    void draw(SDL_Vertex a, SDL_Vertex b, SDL_Vertex c) const {
        const auto length = [](const SDL_Vertex& p, const SDL_Vertex& q) {
            return std::hypot(p.position.x - q.position.x, p.position.y - q.position.y);
        };
        if (!needed(a, b, c)) {
            const SDL_Vertex corners[3] = {a, b, c};
            SDL_RenderGeometry(renderer_, texture_, corners, 3, nullptr, 0);
            return;
        }
        while (length(a, b) < length(b, c) || length(a, b) < length(c, a)) std::tie(a, b, c) = std::make_tuple(b, c, a);
        // The loop has made a to b the longest side. Each half has half the area, so the calls
        // come to an end: 4.1e9 is below the limit after at most four halvings.
        const SDL_Vertex middle = between(a, b, .5f);
        draw(a, middle, c);
        draw(middle, b, c);
    }

private:
    static constexpr float kMost = 5e8f;
    SDL_Renderer* renderer_;
    SDL_Texture* texture_;
    float side_ = 0;
};

}  // namespace

void Canvas::begin() {
    vertices_.clear();
    indices_.clear();
    batches_.clear();
    clips_.clear();
}

// Compares with the last batch alone, since reaching back to an earlier one would change what
// covers what: textures A, B, A make three batches. The reference holds until the next batch is
// added.
Canvas::Batch& Canvas::batch(SDL_Texture* texture, Blend blend) {
    const Rect clip = clips_.empty() ? screen : clips_.back().bounds;
    if (batches_.empty() || batches_.back().texture != texture || batches_.back().blend != blend || !(batches_.back().clip == clip))
        batches_.push_back({texture, blend, clip, static_cast<int>(vertices_.size()), static_cast<int>(indices_.size()), 0});
    return batches_.back();
}

void Canvas::add(const Mesh& mesh, const Transform& t, const Tint& tint, bool whole, bool glow) {
    const bool plain = tint == Tint{};
    for (size_t i = 0; i < mesh.parts.size(); ++i) {
        const Mesh::Part& part = mesh.parts[i];
        // A part's vertices run up to the first vertex of the next part, so the parts must stand
        // in the order of their vertices.
        const size_t end = i + 1 < mesh.parts.size() ? static_cast<size_t>(mesh.parts[i + 1].firstVertex) : mesh.vertices.size();
        Batch& to = batch(part.texture, glow ? Blend::Add : part.blend);
        const size_t firstVertex = vertices_.size(), firstIndex = indices_.size();

        vertices_.resize(firstVertex + end - part.firstVertex);
        SDL_Vertex* out = vertices_.data() + firstVertex;
        for (const SDL_Vertex *from = mesh.vertices.data() + part.firstVertex, *last = mesh.vertices.data() + end; from != last;
             ++from, ++out) {
            const float x = from->position.x, y = from->position.y;
            out->position = {t.a * x + t.c * y + t.tx, t.b * x + t.d * y + t.ty};
            if (whole) out->position = {std::round(out->position.x), std::round(out->position.y)};
            out->tex_coord = from->tex_coord;
            out->color = from->color;
            if (!plain)
                out->color = {static_cast<Uint8>(from->color.r * tint.r), static_cast<Uint8>(from->color.g * tint.g),
                    static_cast<Uint8>(from->color.b * tint.b), static_cast<Uint8>(from->color.a * tint.a + .5f)};
        }
        indices_.resize(firstIndex + part.indexCount);
        // Turns the mesh's indices into ones that count from the batch's first vertex. Batch at
        // 100, copy at 140, part at 8: base is 32, and index 10 becomes 42, which is vertex 142,
        // the third one copied.
        const int base = static_cast<int>(firstVertex) - to.firstVertex - part.firstVertex;
        for (int k = 0; k < part.indexCount; ++k) indices_[firstIndex + k] = mesh.indices[part.firstIndex + k] + base;
        if (!clips_.empty() && !clips_.back().corners.empty()) cutLast(firstVertex, firstIndex);
        // Taken from the list's size, because cutLast may have left more or fewer indices than the
        // part had.
        to.indexCount = static_cast<int>(indices_.size()) - to.firstIndex;
    }
}

// Takes the triangles just added off the lists, cuts them and puts back what remains. They must be
// the last ones of the last batch. Cut pieces no longer share vertices.
void Canvas::cutLast(size_t firstVertex, size_t firstIndex) {
    const Clip& clip = clips_.back();
    const int base = batches_.back().firstVertex;
    const std::vector<SDL_Vertex> vertices(vertices_.begin() + static_cast<std::ptrdiff_t>(firstVertex), vertices_.end());
    const std::vector<int> indices(indices_.begin() + static_cast<std::ptrdiff_t>(firstIndex), indices_.end());
    vertices_.resize(firstVertex);
    indices_.resize(firstIndex);
    // A convex polygon becomes a fan around its first corner: five corners give the triangles 0 1
    // 2, 0 2 3 and 0 3 4.
    auto keep = [&](const Polygon& polygon) {
        if (polygon.size() < 3) return;
        const int first = static_cast<int>(vertices_.size()) - base;
        vertices_.insert(vertices_.end(), polygon.begin(), polygon.end());
        for (int i = 1; i + 1 < static_cast<int>(polygon.size()); ++i) indices_.insert(indices_.end(), {first, first + i, first + i + 1});
    };
    const auto corner = [&](size_t i) { return vertices[static_cast<size_t>(indices[i] + base) - firstVertex]; };
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        Polygon rest{corner(i), corner(i + 1), corner(i + 2)};
        for (size_t k = 0; k < clip.corners.size() && rest.size() >= 3; ++k) {
            Polygon outside;
            // For an inverted clip each side slices off a piece that is kept at once, and the next
            // side gets only the remainder, so the pieces do not overlap. What is left after the
            // last side lies inside the area and is dropped.
            rest = cut(rest, clip.corners[k], clip.corners[(k + 1) % clip.corners.size()], clip.inverted ? &outside : nullptr);
            if (clip.inverted) keep(outside);
        }
        if (!clip.inverted) keep(rest);
    }
}

void Canvas::pushClip(const Rect& clip) {
    // Starts from a copy of the clip below, so its corners go on cutting inside the new rectangle.
    Clip next = clips_.empty() ? Clip{screen, {}, false} : clips_.back();
    next.bounds = meet(next.bounds, clip);
    clips_.push_back(std::move(next));
}

void Canvas::pushClip(std::vector<Vec2> corners, bool inverted) {
    // The cut keeps what lies left of each side: the corners must run against the clock.
    float area = 0;
    Rect box{1e9f, 1e9f, -1e9f, -1e9f};  // width and height hold the far corner for now
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec2 p = corners[i], q = corners[(i + 1) % corners.size()];
        area += p.x * q.y - q.x * p.y;
        box = {std::min(box.x, p.x), std::min(box.y, p.y), std::max(box.width, p.x), std::max(box.height, p.y)};
    }
    if (area < 0) std::reverse(corners.begin(), corners.end());
    // Only the bounds of the clip below carry over; these corners take the place of any it had.
    Clip next{clips_.empty() ? screen : clips_.back().bounds, std::move(corners), inverted};
    // An inverted clip shows what is around the corners, so their box must not narrow it. Without
    // corners the box turns inside out and meet() makes the width 0: nothing shows.
    if (!inverted) next.bounds = meet(next.bounds, {box.x, box.y, box.width - box.x, box.height - box.y});
    clips_.push_back(std::move(next));
}

// Needs a clip on the stack: one pop for each push.
void Canvas::popClip() { clips_.pop_back(); }

void Canvas::flush(SDL_Renderer* renderer) const {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(renderer, &info);
    for (const Batch& b : batches_) {
        if (!b.indexCount || b.clip.width <= 0 || b.clip.height <= 0) continue;
        if (b.clip == screen) {
            SDL_RenderSetClipRect(renderer, nullptr);
        } else {
            // Rounded outwards, so that pixels touched in part stay: x 10.4 with width 5.2 becomes
            // 10 to 16.
            const int x = static_cast<int>(std::floor(b.clip.x)), y = static_cast<int>(std::floor(b.clip.y));
            const SDL_Rect clip{
                x, y, static_cast<int>(std::ceil(b.clip.x + b.clip.width)) - x, static_cast<int>(std::ceil(b.clip.y + b.clip.height)) - y};
            SDL_RenderSetClipRect(renderer, &clip);
        }
        SDL_SetTextureBlendMode(b.texture, b.blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
        const size_t next = static_cast<size_t>(&b - batches_.data()) + 1;
        const int end = next < batches_.size() ? batches_[next].firstVertex : static_cast<int>(vertices_.size());
        const SDL_Vertex* corners = vertices_.data() + b.firstVertex;
        const int* indices = indices_.data() + b.firstIndex;
        int from = 0;
        const auto draw = [&](int to) {
            if (to > from) SDL_RenderGeometry(renderer, b.texture, corners, end - b.firstVertex, indices + from, to - from);
        };
        if (info.flags & SDL_RENDERER_SOFTWARE) {
            const Halves halves(renderer, b.texture);
            for (int i = 0; i < b.indexCount; i += 3) {
                const SDL_Vertex &p = corners[indices[i]], &q = corners[indices[i + 1]], &r = corners[indices[i + 2]];
                if (!halves.needed(p, q, r)) continue;
                // What is waiting is drawn before the cut triangle, which keeps the order. At i =
                // 6 the indices 0 to 5 go out first, and the next run starts at 9.
                draw(i);
                halves.draw(p, q, r);
                from = i + 3;
            }
        }
        draw(b.indexCount);
    }
    // The clip is a state of the renderer and would otherwise hold for whatever is drawn next.
    SDL_RenderSetClipRect(renderer, nullptr);
}
