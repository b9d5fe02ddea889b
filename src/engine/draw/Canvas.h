// Gathers a frame's triangles into batches and hands them to the renderer.
#pragma once

#include <optional>
#include <vector>

#include <SDL_render.h>

#include "engine/draw/Mesh.h"
#include "engine/draw/Transform.h"

class Canvas {
public:
    void begin();                                     // a new frame; keeps the memory of the last one
    void add(SDL_Texture* texture, Blend blend, const SDL_Vertex* vertices, int vertexCount, const int* indices, int indexCount, int indexBase);
    void flush(SDL_Renderer* renderer) const;         // may be repeated while nothing changes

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
        int firstVertex, firstIndex, indexCount;      // indices count from the first vertex
    };
    const std::vector<Batch>& batches() const { return batches_; }
    const std::vector<SDL_Vertex>& vertices() const { return vertices_; }
    const std::vector<int>& indices() const { return indices_; }

private:
    struct Clip {
        Rect bounds;
        std::vector<Vec2> corners;                    // empty: only the rectangle
        bool inverted = false;
    };
    Batch& batch(SDL_Texture* texture, Blend blend);
    void addClipped(SDL_Texture* texture, Blend blend, const SDL_Vertex* vertices, const int* indices, int indexCount, int indexBase);

    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;
    std::vector<Batch> batches_;
    std::vector<Clip> clips_;
};
