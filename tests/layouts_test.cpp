// Every layout that ships: it has no faults, its texts fit, and nothing stands on anything else.
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/ui/Layout.h"
#include "tools/LayoutCheck.h"

// Builds each layout under res/ui on a stage 1280 and then 1600 wide, lays it out centred and lets
// checkLayout search the result. What the logger reports at Warn or a lower level number while
// that happens counts as a fault as well. The list is cleared for each file, so a failure names
// the key of its own layout and the loop goes on to the next.
TEST(Layouts, AllFitTheScreen) {
    const std::string folder = SOURCE_DIR "/res/";
    Files::setSearchPaths({folder});
    std::vector<std::string> faults;
    Logger::listen([&](Logger::Level level, const std::string& line) {
        if (level <= Logger::Warn) faults.push_back(line);
    });
    for (int width : {1280, 1600}) {
        ASSERT_TRUE(Stage::open({width, 720}));
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder + "ui")) {
            std::string key = std::filesystem::relative(file.path(), folder + "ui").replace_extension().string();
            if (!file.is_regular_file() || key == "styles") continue;
            // Folders become dots in the key: shop/list, its extension already cut off, turns into
            // shop.list.
            std::replace(key.begin(), key.end(), '/', '.');
            faults.clear();
            Stage::setScene(std::make_unique<Node>());
            Stage::scene()->add(Layout::build(key))->center();
            Stage::layOut();
            for (std::string& fault : checkLayout(*Stage::scene())) faults.push_back(std::move(fault));
            Stage::endFrame();
            std::string all;
            for (const std::string& fault : faults) all += "\n  " + fault;
            EXPECT_TRUE(faults.empty()) << key << " on a screen " << width << " wide:" << all;
        }
        Layout::reload();
        Stage::close();
    }
    // The listener holds a reference to faults, which ends with this test.
    Logger::listen({});
}
