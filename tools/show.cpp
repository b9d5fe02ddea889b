// Draws a layout, or a window as the game shows it, into a picture, and tells what does not fit in it; or the ground of a map.
#include <cstdio>
#include <cstdlib>

#include "core/item/ItemTips.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/scene/map/Maper.h"
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "practice/events/OpenDays.h"
#include "practice/guild/Guilds.h"
#include "practice/server/LocalGame.h"
#include "tools/LayoutCheck.h"

// The screen with the cell "x,y" in its middle, or with the whole map.
static void showMap(const MapData& map, const std::vector<std::string>& cell) {
    if (cell.size() < 2) {
        auto* image = Stage::scene()->make<Image>();
        image->setPosition(Stage::center().x, Stage::center().y);
        return showSmallMap(*image, map, std::min(1280, 720 * map.pixelW / map.pixelH));
    }
    Vec2 middle = MapPoint::getPixelPoint({static_cast<int>(parseWhole(cell[0], 0)), static_cast<int>(parseWhole(cell[1], 0))}),
         corner = middle - Stage::center();
    auto* ground = Stage::scene()->make<Maper>(map);
    ground->setPosition(-corner.x, -corner.y);
    ground->refresh({corner.x, corner.y, Stage::size().width, Stage::size().height});
}

static int save(const Node& checked, const std::string& file) {
    Stage::draw();
    for (const std::string& fault : checkLayout(checked)) std::puts(fault.c_str());
    if (Stage::savePicture(file)) return 0;
    return std::fprintf(stderr, "cannot write %s\n", file.c_str()), 1;
}

// A UI id, with its tab and that of its page if need be ("308/2", "305/1/4"), or a module, or the tips of a held item ("item/23200", as the window 311 opens them,
// or "item/23200/406"); for a role of level 300.
static int showWindow(const std::string& what, const std::string& file, int width) {
    LocalGame game(SOURCE_DIR "/res", width);
    game.practice.isChatQuiet = true;  // nobody's invitation lies over it
    game.enter(360);
    if (what != "490") Guilds::join(game.practice, *Guilds::find(game.practice, 1), seenAs(game.player()));  // 490: the way into a guild
    OpenDays::merge(game.player(), 3);  // its events run, too
    game.run();
    const std::vector<std::string> words = splitText(what, '/');
    const auto number = [&](size_t at, int absent) { return static_cast<int>(at < words.size() ? parseWhole(words[at], absent) : absent); };
    if (words[0] == "item")
        ItemTips{.bid = number(1, 0),
            .item = BagItem{.id = 1, .bid = number(1, 0), .quantity = 5},
            .uiId = number(2, 311),
            .custom = {.compare = true}}
            .show();
    else if (UIer::isDefined(what)) UIManager::addTipLayer(UIer::create(what));
    else if (!UIManager::loadUILayer(number(0, 0), Tag{number(1, 1), number(2, 1)})) return 1;
    game.run(1);
    return save(*GetMainUI()->children().back(), file);
}

int main(int count, char** words) {
    if (count < 2 || words[1][0] == '-')
        return std::puts(
                   "show LAYOUT [FILE] [WIDTH]      for example: show Demo.Widgets\nshow WINDOW [FILE] [WIDTH]      for example: show "
                   "308/2, show rolenew.RoleAttrDesc, show item/23200\nshow MAP [FILE] [CELL]          for example: show 10401 city.png "
                   "149,125"),
               2;
    const std::string key = words[1], file = count > 2 ? words[2] : splitText(key, '/')[0] + ".png";
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    const MapData* map = MapConfig::getMapGridDataById(static_cast<int>(parseWhole(key, 0)));
    if (!map && (std::isdigit(key[0]) || key.starts_with("item/") || UIer::isDefined(key)))
        return showWindow(key, file, count > 3 ? std::atoi(words[3]) : 1280);
    if (!Stage::open({count > 3 && !map ? std::atoi(words[3]) : 1280, 720})) return 1;
    Stage::setScene(std::make_unique<Node>());
    if (map) showMap(*map, splitText(count > 3 ? words[3] : "", ','));
    else Stage::scene()->add(Layout::build(key))->center();
    const int failed = save(*Stage::scene(), file);
    Stage::close();
    return failed;
}
