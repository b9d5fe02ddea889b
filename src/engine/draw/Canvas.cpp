#include "engine/draw/Canvas.h"

#include <algorithm>

namespace {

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
    auto side = [&](const SDL_Vertex& v) { return (b.x - a.x) * (v.position.y - a.y) - (b.y - a.y) * (v.position.x - a.x); };
    Polygon inside;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const SDL_Vertex &p = polygon[i], &q = polygon[(i + 1) % polygon.size()];
        const float sp = side(p), sq = side(q);
        if (sp >= 0) inside.push_back(p);
        if (sp <= 0 && outside) outside->push_back(p);
        if ((sp > 0 && sq < 0) || (sp < 0 && sq > 0)) {
            const SDL_Vertex middle = between(p, q, sp / (sp - sq));
            inside.push_back(middle);
            if (outside) outside->push_back(middle);
        }
    }
    return inside;
}

}  // namespace

void Canvas::begin() {
    vertices_.clear();
    indices_.clear();
    batches_.clear();
    clips_.clear();
}

Canvas::Batch& Canvas::batch(SDL_Texture* texture, Blend blend) {
    const Rect clip = clips_.empty() ? screen : clips_.back().bounds;
    if (batches_.empty() || batches_.back().texture != texture || batches_.back().blend != blend || !(batches_.back().clip == clip))
        batches_.push_back({texture, blend, clip, static_cast<int>(indices_.size()), 0});
    return batches_.back();
}

void Canvas::add(SDL_Texture* texture, Blend blend, const SDL_Vertex* vertices, int vertexCount, const int* indices, int indexCount, int indexBase) {
    if (!clips_.empty() && !clips_.back().corners.empty()) return addClipped(texture, blend, vertices, indices, indexCount, indexBase);
    Batch& to = batch(texture, blend);
    const int base = static_cast<int>(vertices_.size()) - indexBase;
    vertices_.insert(vertices_.end(), vertices, vertices + vertexCount);
    const size_t at = indices_.size();
    indices_.resize(at + indexCount);
    for (int i = 0; i < indexCount; ++i) indices_[at + i] = indices[i] + base;
    to.indexCount += indexCount;
}

void Canvas::addClipped(SDL_Texture* texture, Blend blend, const SDL_Vertex* vertices, const int* indices, int indexCount, int indexBase) {
    const Clip& clip = clips_.back();
    Batch& to = batch(texture, blend);
    auto keep = [&](const Polygon& polygon) {
        if (polygon.size() < 3) return;
        const int first = static_cast<int>(vertices_.size());
        vertices_.insert(vertices_.end(), polygon.begin(), polygon.end());
        for (int i = 1; i + 1 < static_cast<int>(polygon.size()); ++i) indices_.insert(indices_.end(), {first, first + i, first + i + 1});
        to.indexCount += static_cast<int>(polygon.size() - 2) * 3;
    };
    for (int i = 0; i + 2 < indexCount; i += 3) {
        Polygon rest{vertices[indices[i] - indexBase], vertices[indices[i + 1] - indexBase], vertices[indices[i + 2] - indexBase]};
        for (size_t k = 0; k < clip.corners.size() && rest.size() >= 3; ++k) {
            Polygon outside;
            rest = cut(rest, clip.corners[k], clip.corners[(k + 1) % clip.corners.size()], clip.inverted ? &outside : nullptr);
            if (clip.inverted) keep(outside);
        }
        if (!clip.inverted) keep(rest);
    }
}

void Canvas::pushClip(const Rect& clip) {
    Clip next = clips_.empty() ? Clip{screen, {}, false} : clips_.back();
    next.bounds = meet(next.bounds, clip);
    clips_.push_back(std::move(next));
}

void Canvas::pushClip(std::vector<Vec2> corners, bool inverted) {
    // The cut keeps what lies left of each side: the corners must run against the clock.
    float area = 0;
    Rect box{1e9f, 1e9f, -1e9f, -1e9f};                 // width and height hold the far corner for now
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec2 p = corners[i], q = corners[(i + 1) % corners.size()];
        area += p.x * q.y - q.x * p.y;
        box = {std::min(box.x, p.x), std::min(box.y, p.y), std::max(box.width, p.x), std::max(box.height, p.y)};
    }
    if (area < 0) std::reverse(corners.begin(), corners.end());
    Clip next{clips_.empty() ? screen : clips_.back().bounds, std::move(corners), inverted};
    if (!inverted) next.bounds = meet(next.bounds, {box.x, box.y, box.width - box.x, box.height - box.y});
    clips_.push_back(std::move(next));
}

void Canvas::popClip() { clips_.pop_back(); }

void Canvas::flush(SDL_Renderer* renderer) const {
    for (const Batch& b : batches_) {
        if (!b.indexCount || b.clip.width <= 0 || b.clip.height <= 0) continue;
        if (b.clip == screen) {
            SDL_RenderSetClipRect(renderer, nullptr);
        } else {
            const int x = static_cast<int>(std::floor(b.clip.x)), y = static_cast<int>(std::floor(b.clip.y));
            const SDL_Rect clip{x, y, static_cast<int>(std::ceil(b.clip.x + b.clip.width)) - x, static_cast<int>(std::ceil(b.clip.y + b.clip.height)) - y};
            SDL_RenderSetClipRect(renderer, &clip);
        }
        SDL_SetTextureBlendMode(b.texture, b.blend == Blend::Add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
        const SDL_Vertex* v = vertices_.data();
        SDL_RenderGeometryRaw(renderer, b.texture, &v[0].position.x, sizeof(SDL_Vertex), &v[0].color, sizeof(SDL_Vertex), &v[0].tex_coord.x, sizeof(SDL_Vertex),
                              static_cast<int>(vertices_.size()), indices_.data() + b.firstIndex, b.indexCount, sizeof(int));
    }
    SDL_RenderSetClipRect(renderer, nullptr);
}
