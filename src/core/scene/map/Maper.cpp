/*
 * Keeps ground tiles around the visible part of a map and fills them with pictures. refresh notes
 * the view; prepare, when a frame is drawn, drops tiles that are far away and adds the missing
 * ones near the view. addTile takes a stored picture if there is one, and otherwise has one
 * painted from the plan or, without a plan, from the walk grid. showSmallMap makes the same choice
 * for the whole map in one image. Tile rows count from the top but node positions from the bottom,
 * so heights are turned over on the way between them.
 */
#include "core/scene/map/Maper.h"

#include "core/patch/Backdoor.h"
#include "core/scene/map/MapPicture.h"
#include "core/system/GlobalManager.h"
#include "engine/draw/PaintWorld.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Image.h"

namespace {

constexpr int kTile = MapPicture::kTile;
constexpr float kOverlap = 0.75f;
// kBehind must stay the larger. The gap keeps tiles at the border from being dropped and made
// again when the view moves to and fro.
constexpr float kAhead = 160, kBehind = 420;  // how far out of view tiles are made, and kept

// Under review the branding may put another picture in the first map's place.
std::string pictureOf(const MapData& map) {
    const std::string other = GM::isCheckingVersion() && map.Image == "nantianmen" ? Backdoor::getFirstMapName() : "";
    return other.empty() ? "map/mdata/" + map.Image : "backdoor/" + other;
}

std::shared_ptr<const MapPicture> planOf(const MapData& map) {
    auto text = Files::read(pictureOf(map) + ".json");
    return text ? MapPicture::read(*text) : nullptr;
}

// From the walk grid alone.
Bitmap paintFromGrid(const MapData& map, int left, int top, int width, int height) {
    // The painter counts rows from the top, the grid from the bottom: in a grid 100 cells high,
    // row 0 reads grid row 99. Cells outside the grid count as 1.
    art::Ground ground{map.Image, [&map](int column, int row) {
                           int y = map.height - 1 - row;
                           return column < 0 || y < 0 || column >= map.width || y >= map.height
                               ? 1
                               : static_cast<int>(map.grids[static_cast<size_t>(y) * map.width + column]);
                       }};
    // Grid and picture meet at their lower edges. If the grid is 1000 pixels high and the picture
    // 980, the picture's top line lies 20 pixels down in the grid.
    return art::paintGround(width, height, left, top + map.height * MapPoint::kCell - map.pixelH, ground);
}

}  // namespace

// The data of a map stay for the whole run, so that painters may use them at any time.
Maper::Maper(const MapData& map) : Node({static_cast<float>(map.pixelW), static_cast<float>(map.pixelH)}), map_(map), plan_(planOf(map)) {}

void Maper::refresh(const Rect& view) {
    // Stays set until prepare has used it, so several moves between two frames cost one pass over
    // the tiles.
    changed_ = changed_ || !(view == view_);
    view_ = view;
}

// Only when a frame is drawn: a game without a screen paints nothing.
void Maper::prepare() {
    // The flag is cleared only if the stage is drawing; otherwise the change waits for the first
    // drawn frame.
    if (!Stage::isDrawing() || !std::exchange(changed_, false)) return;  // its tiles take long to paint
    auto grown = [this](float by) { return Rect{view_.x - by, view_.y - by, view_.width + 2 * by, view_.height + 2 * by}; };
    const Rect kept = grown(kBehind), wanted = grown(kAhead);
    std::erase_if(tiles_, [&](const auto& tile) {
        Vec2 at = tile.second->position();
        if (kept.meets({at.x, at.y, kTile, kTile})) return false;
        tile.second->removeFromParent();
        return true;
    });

    // The - 1 avoids an empty column where the size is a multiple of the tile: 1024 pixels with
    // tiles of 256 end at column 3, not 4.
    int left = std::max(0, static_cast<int>(wanted.x) / kTile),
        right = std::min((map_.pixelW - 1) / kTile, static_cast<int>(wanted.x + wanted.width) / kTile);
    // The view's upper edge gives the first row. With a map 1024 high and a wanted area from 100
    // to 600, the rows go from 424 / 256 = 1 to 924 / 256 = 3.
    int top = std::max(0, static_cast<int>(map_.pixelH - wanted.y - wanted.height) / kTile),
        bottom = std::min((map_.pixelH - 1) / kTile, static_cast<int>(map_.pixelH - wanted.y) / kTile);
    std::vector<std::pair<int, int>> missing;
    for (int row = top; row <= bottom; ++row)
        for (int column = left; column <= right; ++column)
            if (!tiles_.contains({column, row})) missing.push_back({column, row});
    // The middle of the screen first.
    auto distance = [&](std::pair<int, int> tile) {
        // Doubled, so that a middle between two tiles needs no fraction: in columns 0 to 3,
        // columns 1 and 2 both give 1.
        return std::abs(2 * tile.first - left - right) + std::abs(2 * tile.second - top - bottom);
    };
    std::stable_sort(missing.begin(), missing.end(), [&](auto a, auto b) { return distance(a) < distance(b); });
    for (auto [column, row] : missing) addTile(column, row);
}

void Maper::addTile(int column, int row) {
    int x = column * kTile, y = row * kTile, width = std::min(kTile, map_.pixelW - x), height = std::min(kTile, map_.pixelH - y);
    // The node owns the tile and tiles_ just points to it, so both must let go of it together, as
    // prepare does.
    Image* tile = tiles_[{column, row}] = make<Image>();
    tile->setAnchor(0, 0);
    tile->setSize({width + kOverlap, height + kOverlap});  // no gap shows where the map is drawn enlarged
    tile->setPosition(static_cast<float>(x), static_cast<float>(map_.pixelH - y - height));
    for (const char* ending : {"jpg", "png"})
        if (std::string path = fmt::format("{}/{}_{}.{}", pictureOf(map_), column, row, ending); Files::exists(path))
            return tile->setPicture(path);
    // Runs beside the game and may outlast this node, so it holds the shared plan and the map data
    // but not the Maper.
    auto painter = [plan = plan_, map = &map_, column, row, x, y, width, height] {
        return plan ? plan->tile(column, row) : paintFromGrid(*map, x, y, width, height);
    };
    Pictures::paint(*tile, false, painter, [tile](PictureRef picture) { tile->setPicture(std::move(picture)); });
}

// Where no tile is yet.
void Maper::build(Mesh& mesh) { mesh.area({0, 0, size().width, size().height}, {96, 116, 92, 255}); }

void showSmallMap(Image& image, const MapData& map, int width) {
    // Map pixels for one pixel of the image: a map of 4096 x 2048 shown 256 wide has a step of 16
    // and a height of 128.
    float step = static_cast<float>(map.pixelW) / std::max(width, 1);
    int height = static_cast<int>(map.pixelH / step);
    image.setSize({static_cast<float>(width), static_cast<float>(height)});
    if (std::string path = fmt::format("map/smdata/{}.jpg", map.Image); Files::exists(path)) return image.setPicture(path);
    auto painter = [plan = planOf(map), map = &map, width, height, step] {
        if (plan) return plan->small(width);
        Bitmap picture(width, height);
        for (int y = 0; y < height; ++y) {
            Bitmap line = paintFromGrid(*map, 0, static_cast<int>(y * step), map->pixelW, 1);
            for (int x = 0; x < width; ++x) picture.at(x, y) = line.at(std::min(static_cast<int>(x * step), line.width - 1), 0);
        }
        return picture;
    };
    Pictures::paint(image, false, painter, [&image](PictureRef picture) { image.setPicture(std::move(picture)); });
}
