// What the engine asks of the machine: files, stored texts, archives, the web, connections, sound.
#include <filesystem>
#include <fstream>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/Steps.h"
#include "engine/host/UserDefault.h"

namespace {

// A folder of its own for every test, as the writable and the only searched one.
class Host : public testing::Test {
protected:
    std::string folder;
    std::vector<std::string> search = Files::searchPaths();
    std::vector<std::string> logged;

    void SetUp() override {
        std::string name = (std::filesystem::temp_directory_path() / "host-test-XXXXXX").string();
        folder = std::string(mkdtemp(name.data())) + "/";
        Files::setWritablePath(folder);
        Files::setSearchPaths({folder});
        UserDefault::reload();
        Logger::listen([this](Logger::Level, const std::string& line) { logged.push_back(line); });
    }
    void TearDown() override {
        Logger::listen({});
        Files::setSearchPaths(search);
        UserDefault::reload();
        Files::remove(folder);
        EXPECT_FALSE(std::filesystem::exists(folder));
    }
};

using FilesTest = Host;
using UserDefaultTest = Host;

}  // namespace

TEST_F(FilesTest, TheFirstFolderWithTheFileWinsAndNothingOutsideIsFound) {
    EXPECT_TRUE(Files::write(folder + "res/ui/a.txt", "shipped"));
    EXPECT_TRUE(Files::write(folder + "patch/ui/a.txt", std::string("new\0er", 6)));
    EXPECT_TRUE(Files::write(folder + "secret.txt", "x"));
    Files::setSearchPaths({folder + "res"});
    int version = Files::searchVersion();
    EXPECT_EQ(Files::read("ui/a.txt"), "shipped");
    Files::addSearchPath(folder + "patch", true);
    EXPECT_GT(Files::searchVersion(), version);
    EXPECT_EQ(Files::read("ui/a.txt"), std::string("new\0er", 6));
    EXPECT_EQ(Files::fullPath(folder + "secret.txt"), folder + "secret.txt");

    for (const char* path : {"../secret.txt", "ui/../../secret.txt", "ui\\..\\..\\secret.txt", "", "ui", "ui/b.txt", "c:/a", "\\a"}) {
        EXPECT_EQ(Files::fullPath(path), "") << path;
        EXPECT_FALSE(Files::read(path)) << path;
    }
    EXPECT_TRUE(Files::isInside("a..b/c.."));
}

TEST_F(FilesTest, AFailedWriteKeepsTheOldFile) {
    EXPECT_TRUE(Files::write(folder + "a", "old"));
    std::filesystem::create_directory(folder + "a.tmp");          // in the way
    EXPECT_FALSE(Files::write(folder + "a", "new"));
    EXPECT_EQ(Files::read("a"), "old");
    EXPECT_FALSE(Files::write(folder + "a/b", "below a file"));
}

TEST_F(FilesTest, DigestsAreTheCommonOnes) {
    EXPECT_EQ(md5Text(""), "d41d8cd98f00b204e9800998ecf8427e");
    std::string long_(200'000, 'a');
    Files::write(folder + "a", long_);
    EXPECT_EQ(Files::md5(folder + "a"), md5Text(long_));
    EXPECT_EQ(Files::md5(folder + "none"), "");
    EXPECT_EQ(Files::md5(folder), "");
}

TEST_F(UserDefaultTest, TextsOutliveTheRun) {
    EXPECT_EQ(UserDefault::get("Account", "none"), "none");
    UserDefault::set("Account", "悟空\"\n");
    UserDefault::set("RoleID", "");
    EXPECT_FALSE(Files::exists("UserDefault.json"));               // written once, at the end of the step
    Steps::run();
    UserDefault::reload();
    EXPECT_EQ(UserDefault::get("Account"), "悟空\"\n");
    EXPECT_EQ(UserDefault::get("RoleID", "none"), "");
}

TEST_F(UserDefaultTest, AnUnreadableFileIsPutAsideAndTheGameGoesOn) {
    for (const char* broken : {"{\"Account\":\"悟", "[1]", ""}) {
        Files::write(folder + "UserDefault.json", broken);
        UserDefault::reload();
        logged.clear();
        EXPECT_EQ(UserDefault::get("Account"), "");
        EXPECT_EQ(logged.size(), 1u);
        EXPECT_EQ(Files::read("UserDefault.json.bad"), broken);
        UserDefault::set("Account", "悟空");
        UserDefault::flush();
        UserDefault::reload();
        EXPECT_EQ(UserDefault::get("Account"), "悟空");
    }
}

TEST(Steps, WorkGoesOnUntilItIsDoneOrItsOwnerEnds) {
    std::string seen;
    auto brief = std::make_unique<Owner>();
    Owner owner;
    Steps::add(owner, [&, left = 2]() mutable { return seen += 'a', --left > 0; });
    Steps::add(*brief, [&] { return seen += 'b', true; });
    Steps::add(owner, [&] {
        brief.reset();
        Steps::add(owner, [&] { return seen += 'd', false; });
        return seen += 'c', false;
    });
    for (int i = 0; i < 4; ++i) Steps::run();
    EXPECT_EQ(seen, "abcad");
}
