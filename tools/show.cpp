// Draws a layout into a picture, and tells what does not fit in it.
#include <cstdio>
#include <cstdlib>

#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Layout.h"
#include "tools/LayoutCheck.h"

int main(int count, char** words) {
    if (count < 2) return std::puts("show LAYOUT [FILE] [WIDTH]      for example: show Demo.Widgets"), 2;
    const std::string key = words[1], file = count > 2 ? words[2] : key + ".png";
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    if (!Stage::open({count > 3 ? std::atoi(words[3]) : 1280, 720})) return 1;
    Stage::setScene(std::make_unique<Node>());
    Stage::scene()->add(Layout::build(key))->center();
    Stage::draw();
    for (const std::string& fault : checkLayout(*Stage::scene())) std::puts(fault.c_str());
    return Stage::savePicture(file) ? 0 : 1;
}
