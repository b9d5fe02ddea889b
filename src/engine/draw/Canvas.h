// Gathers a frame's triangles into batches and hands them to the renderer.
#pragma once

#include <optional>
#include <vector>

#include <SDL_render.h>

#include "engine/draw/Mesh.h"
#include "engine/draw/Transform.h"

// What the colours of a mesh are multiplied by.
struct Tint {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Tint&) const = default;
};

class Canvas {
public:
    void begin();  // a new frame; keeps the memory of the last one
    // `whole`: every corner on a whole pixel. `glow`: adds its light to what is there.
    void add(const Mesh& mesh, const Transform& place, const Tint& tint, bool whole = false, bool glow = false);
    void flush(SDL_Renderer* renderer) const;  // may be repeated while nothing changes

    // Rectangles in screen pixels; nested ones narrow each other.
    void pushClip(const Rect& clip);
    // A convex area, its corners in turn; `inverted`: what lies outside it.
    void pushClip(std::vector<Vec2> corners, bool inverted);
    void popClip();
    // False where nothing of the rectangle can be seen.
    bool isVisible(const Rect& area) const { return clips_.empty() ? area.meets(screen) : area.meets(clips_.back().bounds); }

    Rect screen;
    struct Batch {
        SDL_Texture* texture;
        Blend blend;
        Rect clip;
        int firstVertex, firstIndex, indexCount;  // indices count from the first vertex
    };
    const std::vector<Batch>& batches() const { return batches_; }
    const std::vector<SDL_Vertex>& vertices() const { return vertices_; }
    const std::vector<int>& indices() const { return indices_; }

private:
    struct Clip {
        Rect bounds;
        std::vector<Vec2> corners;  // empty: only the rectangle
        bool inverted = false;
    };
    Batch& batch(SDL_Texture* texture, Blend blend);
    void cutLast(size_t firstVertex, size_t firstIndex);  // by the clip's corners

    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;
    std::vector<Batch> batches_;
    std::vector<Clip> clips_;
};
