/*
 * Replays the canvas's batches through SDL's copy calls, as the yardstick of the benchmarks. It
 * makes no pictures itself but reads the vertices, indices and batches that Stage::draw left, so a
 * frame must be drawn just before. Clearing and presenting belong to its cost.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include <SDL.h>

#include "engine/draw/Canvas.h"
#include "engine/node/Stage.h"

// The pictures of the last frame, each with a call of its own: what a program does that hands them to SDL one by one.
inline void drawDirectly() {
    const auto& vertices = Stage::canvas().vertices();
    const auto& indices = Stage::canvas().indices();
    SDL_Renderer* renderer = Stage::renderer();
    SDL_SetRenderDrawColor(renderer, 8, 12, 18, 255);
    SDL_RenderClear(renderer);
    for (const Canvas::Batch& batch : Stage::canvas().batches()) {
        int width = 0, height = 0;
        SDL_QueryTexture(batch.texture, nullptr, nullptr, &width, &height);
        SDL_SetTextureBlendMode(batch.texture, SDL_BLENDMODE_BLEND);
        // Six indices are two triangles, one picture. The first and third serve as opposite
        // corners: with 0, 1, 2 these are vertices 0 and 2.
        for (int i = 0; i < batch.indexCount; i += 6) {
            const SDL_Vertex &a = vertices[batch.firstVertex + indices[batch.firstIndex + i]],
                             &b = vertices[batch.firstVertex + indices[batch.firstIndex + i + 2]];
            const float u = std::min(a.tex_coord.x, b.tex_coord.x), v = std::min(a.tex_coord.y, b.tex_coord.y);
            // Texture coordinates are fractions: 0.25 to 0.5 of a width of 256 gives x 64 and w
            // 64. Rounding keeps 63.99 from becoming 63.
            const SDL_Rect from{static_cast<int>(std::lround(u * static_cast<float>(width))),
                static_cast<int>(std::lround(v * static_cast<float>(height))),
                static_cast<int>(std::lround(std::abs(a.tex_coord.x - b.tex_coord.x) * static_cast<float>(width))),
                static_cast<int>(std::lround(std::abs(a.tex_coord.y - b.tex_coord.y) * static_cast<float>(height)))};
            const SDL_FRect to{std::min(a.position.x, b.position.x), std::min(a.position.y, b.position.y),
                std::abs(a.position.x - b.position.x), std::abs(a.position.y - b.position.y)};
            // min and abs have dropped the direction, so only the order of the corners still tells
            // a mirrored picture.
            if (a.tex_coord.x > b.tex_coord.x) SDL_RenderCopyExF(renderer, batch.texture, &from, &to, 0, nullptr, SDL_FLIP_HORIZONTAL);
            else SDL_RenderCopyF(renderer, batch.texture, &from, &to);
        }
    }
    SDL_RenderPresent(renderer);
}
