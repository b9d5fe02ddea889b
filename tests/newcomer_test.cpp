// A newcomer's way into the game, with the real program, without a display, against the practice server.
#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

TEST(Newcomer, EntersTheGame) {
    const std::string built = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    EXPECT_EQ(std::system((SOURCE_DIR "/tools/play " + built + " " SOURCE_DIR "/tests/newcomer.play").c_str()), 0);
}
