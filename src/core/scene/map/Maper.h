// The ground that the scene stands on, tile by tile: only what is in view exists. A tile is the picture
// map/mdata/<Image>/<column>_<row>.jpg (or .png), 256 pixels a side, counted from the upper left corner of the map. What is
// missing is painted beside the game: from the plan of the map (MapPicture), or from its walk grid.
#pragma once

#include <map>
#include <memory>
#include <utility>

#include "core/config/MapConfig.h"
#include "engine/node/Node.h"

class Image;
class MapPicture;

class Maper final : public Node {
public:
    explicit Maper(const MapData& map);
    void refresh(const Rect& view);  // what the screen shows, in map pixels

protected:
    void prepare() override;
    void build(Mesh& mesh) override;

private:
    void addTile(int column, int row);
    const MapData& map_;
    std::shared_ptr<const MapPicture> plan_;
    std::map<std::pair<int, int>, Image*> tiles_;  // by column and row
    Rect view_;
    bool changed_ = false;
};

// Shows the whole map in an image, so many pixels wide: map/smdata/<Image>.jpg, or painted. The image has its size at once.
void showSmallMap(Image& image, const MapData& map, int width);
