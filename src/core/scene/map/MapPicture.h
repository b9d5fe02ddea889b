// Paints a map whose pictures are missing, tile by tile and as a whole, from its plan: map/mdata/<Image>.json.
//
//     "pixelW", "pixelH"      as in the map's data file
//     "ground"                rows of cells as there, the lowest first; the marks are those of the table in the .cpp
//     "things"                by kind (MapThings.cpp): [[x, y, width, depth]], the cell of the lower left corner first;
//                             without a size: one cell
//
// tools/maps writes the plans.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Bitmap.h"

class MapPicture {
public:
    static constexpr int kTile = 256;  // pixels of a side

    static std::shared_ptr<const MapPicture> read(std::string_view plan);  // nothing for an unsound one

    // Both may be called from any thread.
    Bitmap tile(int column, int row) const;  // column 0, row 0: the upper left corner; smaller at the right and the lower edge
    Bitmap small(int width) const;  // the whole map, as the map window shows it

private:
    MapPicture() = default;
    struct Thing {
        std::string kind;
        int x, y, w, d;
    };
    // Every step-th pixel of an area whose upper left corner is given.
    Bitmap paint(int left, int top, int width, int height, float step) const;
    void paintThings(Bitmap& picture, int left, int top, float step) const;

    int pixelW_ = 0, pixelH_ = 0, width_ = 0, height_ = 0;
    std::vector<std::string> ground_;  // from the top
    std::vector<Thing> things_;  // the farthest first
};
