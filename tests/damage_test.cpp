// Damaged files and false messages: each fault costs a line in the log, never the game.
#include <filesystem>

#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/role/RoleController.h"
#include "decoration.pb.h"
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "engine/ui/Layout.h"
#include "rechargeact.pb.h"
#include "tests/Tabs.h"

namespace {

// Every layout with its controls changed by `damage`.
void damageLayouts(const Game& game, const std::function<std::string(std::string)>& damage) {
    // The shipped layouts are read from here, and the damaged copies go into the game's own
    // folder, so the originals stay as they are.
    const std::string shipped = Files::searchPaths().back();
    for (const auto& file : std::filesystem::recursive_directory_iterator(shipped + "ui")) {
        const std::string path = std::filesystem::relative(file.path(), shipped).string();
        if (file.is_regular_file() && !path.ends_with("styles.json"))
            Files::write(game.folder + "/res/" + path, damage(*Files::read(path)));
    }
    // Layouts read earlier would otherwise hide the damaged ones.
    Layout::reload();
}

// Each window on each of its tabs, and a chat.
void openEverything(Game& game) {
    // Ids without a defined module have no window to open and are passed over.
    for (const auto& [id, module] : GetConfig("uiMap").entries())
        if (UIer::isDefined(module.text())) openTabs(game, Value(id).toInt());
    UIManager::showChatUI(true);
    // The same words once without a time and once with one, so the chat has to cope with both.
    for (const char* said : {"rid: 7 name: '八戒' msg { type: 1 msg: '你好' }", "rid: 7 name: '八戒' time: 3 msg { type: 1 msg: '你好' }"})
        game.push(fmt::format("s11010 {{ said {{ channel: 1 {} }} }}", said));
    game.run(0.5);
}

}  // namespace

TEST(Damage, AGameWithoutControlsGoesOn) {
    Game game;
    // The original text is ignored: each layout becomes one empty panel, and every search for a
    // control in it fails.
    damageLayouts(game, [](const std::string&) { return R"({"Panel": "Empty", "size": [400, 300]})"; });
    game.enter(300);
    openEverything(game);
    EXPECT_GT(game.logged("no control"), 100);
    game.logged("");
}

TEST(Damage, AControlOfAnotherKindIsNone) {
    Game game;
    damageLayouts(game, [](std::string layout) {
        // The colon limits the search to keys. The name and its two quotes are replaced, for
        // "Button" 6 + 2 = 8 characters, and the colon stays. The search goes on from the same
        // place, where the key no longer matches.
        for (const char* kind :
            {"Button", "Label", "RichText", "Image", "List", "Pages", "ProgressBar", "CheckBox", "Slider", "TextField", "Scroll"})
            for (size_t at = 0; (at = layout.find(fmt::format("\"{}\":", kind), at)) != std::string::npos;)
                layout.replace(at, std::string_view(kind).size() + 2, "\"Panel\"");
        return layout;
    });
    game.enter(300);
    openEverything(game);
    EXPECT_GT(game.logged("no control"), 100);
    game.logged("");
}

TEST(Damage, EmptyTablesEndNothing) {
    Game game;
    for (const char* table : {"soul", "misc"}) game.table(table, "{}");
    game.enter(360);
    Neter::send<msg::c13652>();
    // An empty message on each tab. Nothing is compared here; the test is that the game gets to
    // the end.
    openTabs(game, 552, [&game](int) { game.push("s13940 {}"); });
    game.logged("");
}

// Loops that counted up to such numbers held the game up for minutes.
TEST(Damage, FalseNumbersInMessagesHoldNothingUp) {
    Game game;
    game.enter(100);
    UIManager::loadUILayer(303, Tag{3});
    game.run(0.5);
    game.push("s12516 { is_buy: 1 day: 1000000000 all_day: 1000000000 }");
    EXPECT_LT(game.shown("Grid_Tian").children().size(), 1000u);
    msg::Decoration ornament;
    // A real id from the table, so that the ornament is found and its stage is the one false
    // number.
    ornament.set_bid(GetConfig("decoration")["decorationData"].entries().begin()->second["id"].toInt());
    ornament.set_stage(1'000'000'000);
    auto& ornaments = DecorationController::getInstance();
    ornaments.resolveDecoration(ornaments.itemOf(ornament));
    UIManager::closeAllRunningUILayer();
    game.push("s10201 { lev: 1000000000 career: 1 }");
    // The level is limited when it is taken over, so that later loops up to it stay short.
    EXPECT_LT(RoleController::getInstance().roleBaseVo.lev, 1'000'000);
}
