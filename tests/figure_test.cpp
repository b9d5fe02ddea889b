/*
 * Plays animated figures on a real stage and judges them by the pixels of its snapshots, by what
 * their handlers are told and by the log. The fixture writes small picture sets and their config
 * into a temporary folder, and each picture's colour tells which set, view and frame is on the
 * screen. A test adds nodes to the scene, moves time on with run() and compares seen() with
 * code(). Some tests turn the search paths back to the game's own resources and reload the config,
 * to look at figures and icons painted by code. The stage, the search paths, the config and the
 * log listener are shared by the whole process, so TearDown() has to put them back.
 */
#include <chrono>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <thread>

#include <SDL_image.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controls/ParticleNode.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/FrameStandIns.h"
#include "core/figure/Models.h"
#include "core/role/RoleModelUtil.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"
#include "engine/base/Logger.h"
#include "engine/draw/StandIn.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"

using namespace GameConfig;

namespace {

// Frame sets with files of their own: plain squares whose left half tells set, view and frame, and whose right half is white.
struct Figures : testing::Test {
    const std::string folder = std::filesystem::temp_directory_path() / ("figures_test_" + std::to_string(::getpid()) + "/");
    std::vector<std::string> log;

    // The files must be there before the config is reloaded, and the temporary folder leads the
    // search paths so that its config wins over the game's. The log is listened to last, so it
    // holds only what the test itself causes.
    void SetUp() override {
        // An action is found by its index, null is one that the set lacks, and time is
        // milliseconds per frame. Four frames of 100 in set 4 thus last 0.4 seconds, and the
        // attack at index 9 of set 1 lasts 4 * 50, or 0.2. A set with "like" borrows the actions
        // of another.
        Files::write(folder + "config/frameNew.json", R"({
            "1": {"path": "one", "actions": [{"dir": 2, "loop": true, "time": 100, "frame": [1, 2, 3, 4]}, null, null, {"dir": 2, "time": 100, "frame": [1]}, null, null, null, null, null,
                                             {"dir": 2, "loop": true, "time": 50, "frame": [1, 1, 2, 2]}]},
            "2": {"path": "two", "actions": [{"dir": 2, "loop": true, "time": 100, "frame": [1, 2, 3, 4]}]},
            "3": {"path": "three", "actions": [{"dir": 2, "loop": true, "time": 200, "frame": [1, 2, 3, 4]}]},
            "4": {"path": "four", "actions": [{"dir": 2, "time": 100, "frame": [1, 2, 3, 4]}]},
            "21001": {"path": "two", "like": 2}, "21101": {"path": "three", "like": 3}})");
        // The mount names 21001 for the part behind. Its fore part is 21101, a hundred more, which
        // is painted like set 3.
        Files::write(folder + "config/mount.json", R"({"mountData": {"7": {"resId": 21001}}})");
        // Set 1 is 40 wide and the others 20, so a weapon over the body leaves the body visible 15
        // from the middle and covers it at 5. Missing views are left out on purpose, for the test
        // of mirroring.
        for (int view : {0, 1, 2, 6, 7}) paint("one", 1, view, 40);
        for (int view : {1, 7}) paint("two", 2, view, 20), paint("three", 3, view, 20), paint("four", 4, view, 20);
        Files::setSearchPaths({folder, SOURCE_DIR "/res/"});
        reloadConfig();
        ASSERT_TRUE(Stage::open({}));
        Stage::setScene(std::make_unique<Node>());
        Logger::listen([this](Logger::Level level, const std::string& line) {
            if (level <= Logger::Warn) log.push_back(line);
        });
    }
    void TearDown() override {
        // The listener holds this, so it must go before the fixture does. The config is reloaded
        // after the paths are back, or later tests would still find the sets of the removed
        // folder.
        Logger::listen({});
        Stage::close();
        std::filesystem::remove_all(folder);
        Files::setSearchPaths({SOURCE_DIR "/res/"});
        reloadConfig();
    }
    void paint(const std::string& path, int set, int view, int side) const {
        std::filesystem::create_directories(folder + path);
        for (int frame = 1; frame <= 4; ++frame) {
            Bitmap picture(side, side, {255, 255, 255, 255});
            for (int y = 0; y < side; ++y)
                for (int x = 0; x < side / 2; ++x) picture.at(x, y) = code(set, view, frame);
            // The surface borrows the bitmap's memory instead of copying it, so it has to be freed
            // while picture still lives.
            SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
                picture.pixels.data(), side, side, 32, side * 4, SDL_PIXELFORMAT_RGBA32);
            ASSERT_EQ(IMG_SavePNG(surface, fmt::format("{}{}/{}_{}.png", folder, path, view, frame).c_str()), 0);
            SDL_FreeSurface(surface);
        }
    }
    // Set 3, view 7 and frame 4 give (120, 140, 160). The values stay distinct up to set 6, view
    // 12 and frame 6; beyond that a byte would wrap round. None of them is the 255 of the white
    // half.
    static Color code(int set, int view, int frame) { return {uint8_t(set * 40), uint8_t(view * 20), uint8_t(frame * 40), 255}; }

    static Node& scene() { return *Stage::scene(); }
    static void run(double seconds) {
        // The tiny allowance keeps rounding from adding one more step: 0.1 seconds are 6 steps. A
        // negative time makes none, which the test of play lengths uses.
        for (double t = 0; t < seconds - 1e-9; t += 1.0 / 60) Stage::step(1.0 / 60), Stage::endFrame();
    }
    // What is seen this far from the middle of a node at (100, 100).
    static Color seen(int dx, int dy = 0) {
        // Bitmap rows count from the top and stage positions from the bottom, hence the turned y.
        const Bitmap screen = Stage::snapshot();
        return screen.at(100 + dx, screen.height - 1 - 100 - dy);
    }
};

// Notes each call as a word, so one comparison checks both order and number. onClose comes last,
// as it may remove the figure that is calling. The figure keeps a pointer to its listener, which
// must therefore outlive it.
struct Listener : FigureDelegate {
    void attackStart() override { told += "start "; }
    void attackClose() override {
        told += "close ";
        if (onClose) onClose();
    }
    void attackBroken() override { told += "broken "; }
    void hurtEnd() override { told += "hurt "; }
    std::string told;
    std::function<void()> onClose;
};

}  // namespace

TEST_F(Figures, PlaysEndAfterTheirTimeAndLoopsNever) {
    // 0: it never ends.
    struct Case {
        const char* name;
        int id;
        FramePlay play;
        double length;
    };
    // Speed is a percentage: 0.4 seconds at 200 take 0.2. loop in the play overrides the set, and
    // removeSelf makes even a looping set end after one round. An unknown set still ends, after
    // 0.02, so that whoever waits for its end is not left waiting.
    const Case cases[] = {
        {"a loop as the set says", 2, {}, 0},
        {"once as the set says", 4, {}, 0.4},
        {"a loop, but played once", 2, {.loop = 0}, 0.4},
        {"a loop that goes when it ends", 2, {.removeSelf = true}, 0.4},
        {"played over and over", 4, {.loop = 1}, 0},
        {"at twice the pace", 4, {.loop = 0, .speed = 200}, 0.2},
        {"a set that nobody knows", 99, {.loop = 0}, 0.02},
        {"and would go", 99, {.removeSelf = true}, 0.02},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        int done = 0;
        auto* effect = scene().add(FrameAnimator::create(c.id));
        const Weak<FrameAnimator> alive = effect;
        FramePlay play = c.play;
        if (c.length > 0) play.onComplete = [&] { ++done; };
        effect->play(play);
        // Looks shortly before the end and, 0.08 later, shortly after it: 0.37 and 0.45 for a
        // length of 0.4. The second that follows shows that the end is told only once. For endless
        // plays no handler is set, and only their staying alive is checked.
        run(c.length - 0.03);
        EXPECT_TRUE(alive && done == 0);
        run(0.08);
        EXPECT_EQ(done, c.length > 0);
        EXPECT_EQ(alive.get() == nullptr, play.removeSelf);
        run(1);
        EXPECT_EQ(done, c.length > 0);
        scene().removeChildren();
    }
}

TEST_F(Figures, HandlersMayRemoveWhatPlays) {
    for (int moment = 0; moment < 4; ++moment) {
        SCOPED_TRACE(moment);
        Weak<Node> node;
        // Takes node by reference, as it is still empty here and is filled before anything plays.
        // Each of the four moments removes the node from within its own call, so the caller must
        // not touch it afterwards.
        const auto remove = [&] { node->removeFromParent(); };
        Listener listener;
        if (moment < 3) {
            auto* effect = scene().add(FrameAnimator::create(4, moment == 0 ? std::function<void()>(remove) : nullptr));
            node = effect;
            FramePlay play;
            if (moment == 1) play.onStart = remove;
            if (moment == 2) play.onComplete = remove;
            effect->play(play);
        } else {
            auto* figure = scene().add(Figure::create());
            node = figure;
            listener.onClose = remove;
            figure->setDelegate(&listener);
            figure->setPlayerBody(1);
            figure->setFigureState({ActionType::FStateAttack1});
        }
        run(0.6);
        EXPECT_FALSE(node);
    }
}

TEST_F(Figures, DirectionsWithoutPicturesMirrorOthers) {
    struct Case {
        int id, direction, view;
        bool mirrored;
    };
    // A direction d without a picture shows view 4 - d, counted round 8, mirrored: 3 becomes 1, 4
    // becomes 0 and 5 becomes 7. With two views, direction 4 of set 2 leads to 0, whose nearest is
    // 1, still mirrored. Mirroring brings the coloured half to the right, so it is looked for at
    // +5.
    const Case cases[] = {{1, 0, 0, false}, {1, 1, 1, false}, {1, 2, 2, false}, {1, 3, 1, true}, {1, 4, 0, true}, {1, 5, 7, true},
        {1, 6, 6, false}, {1, 7, 7, false}, {2, 0, 1, false}, {2, 2, 1, false}, {2, 4, 1, true}, {2, 5, 7, true},
        {2, 6, 7, false}};  // of those with two views, the nearer one
    for (const Case& c : cases) {
        SCOPED_TRACE(fmt::format("set {} direction {}", c.id, c.direction));
        auto* animator = scene().add(FrameAnimator::create(c.id));
        animator->setPosition(100, 100);
        animator->play({.actionDir = c.direction});
        EXPECT_EQ(seen(c.mirrored ? 5 : -5), code(c.id, c.view, 1));
        EXPECT_EQ(seen(c.mirrored ? -5 : 5), (Color{255, 255, 255, 255}));
        scene().removeChildren();
    }
}

TEST_F(Figures, SwappedPartsKeepStepWithTheBody) {
    auto* figure = scene().add(Figure::create());
    figure->setPosition(100, 100);
    figure->setPlayerBody(1);
    figure->setWeapon(2);
    figure->setFigureState({ActionType::FStateStand, ActionDir::FDirRightAndDown});
    // At 100 per frame, 0.25 seconds are in the third frame. Set 3 with its 200 would only be in
    // its second, but a swapped part takes its frame from the body, so it shows 3 at once and 4
    // after 0.35.
    run(0.25);
    EXPECT_EQ(seen(-15), code(1, 1, 3));
    EXPECT_EQ(seen(-5), code(2, 1, 3));
    figure->setWeapon(3);  // twice as slow by itself
    EXPECT_EQ(seen(-5), code(3, 1, 3));
    run(0.1);
    EXPECT_EQ(seen(-15), code(1, 1, 4));
    EXPECT_EQ(seen(-5), code(3, 1, 4));
    figure->setCloth(4);  // worn over the body
    // Cloth takes the place of the body instead of lying on it: 15 from the middle, where only the
    // wider body reached, the bare ground is seen again.
    EXPECT_EQ(seen(-15), seen(-60));
    figure->setWeapon(0);
    EXPECT_EQ(seen(-5), code(4, 1, 4));
    EXPECT_EQ(figure->getBodySprite(FigureType::FWEAPON), nullptr);
}

TEST_F(Figures, AttacksReportTheirStartAndEnd) {
    struct Case {
        const char* name;
        std::function<void(Figure&)> acts;
        const char* told;
    };
    const FigureState attack{ActionType::FStateAttack1};
    // The attack of set 1 lasts 0.2 seconds: at 0.15 it has only started, and by 0.9 it has closed
    // once, though its set loops. Here 2000 is double speed, so it ends at 0.1, before the 0.12.
    // An attack cut short is told as broken and never as closed, and asking for the one that is
    // running starts nothing new.
    const Case cases[] = {
        {"an attack, though its set loops", [&](Figure& f) { f.setFigureState(attack), run(0.15); }, "start "},
        {"to its end", [&](Figure& f) { f.setFigureState(attack), run(0.9); }, "start close "},
        {"twice as fast",
            [&](Figure& f) {
                f.setFigureState({ActionType::FStateAttack1, -1, false, 2000}), run(0.12);
            },
            "start close "},
        {"one that the set lacks", [&](Figure& f) { f.setFigureState({ActionType::FStateAttack4}), run(0.9); }, "start close "},
        {"the same again while it runs", [&](Figure& f) { f.setFigureState(attack), run(0.1), f.setFigureState(attack), run(0.9); },
            "start close "},
        {"and after it", [&](Figure& f) { f.setFigureState(attack), run(0.9), f.setFigureState(attack); }, "start close start "},
        {"another attack before the end",
            [&](Figure& f) { f.setFigureState(attack), run(0.1), f.setFigureState({ActionType::FStateAttack2}); }, "start broken start "},
        {"walking away", [&](Figure& f) { f.setFigureState(attack), run(0.1), f.setFigureState({ActionType::FStateMove}), run(0.9); },
            "start broken "},
        {"a hit", [&](Figure& f) { f.setFigureState({ActionType::FStateHurt}), run(0.9); }, "hurt "},
        {"a turn only",
            [&](Figure& f) {
                // Action 0 keeps the current action and changes only the direction, so nothing is
                // told.
                f.setFigureState({0, 5}), run(0.9);
            },
            ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Listener listener;
        auto* figure = scene().add(Figure::create());
        figure->setDelegate(&listener);
        figure->setPlayerBody(1);
        c.acts(*figure);
        EXPECT_EQ(listener.told, c.told);
        scene().removeChildren();
    }
}

TEST_F(Figures, UnknownSetsShowNothingAndAreToldOnce) {
    auto* figure = scene().add(Figure::create());
    figure->setPosition(100, 100);
    const Color ground = seen(0);
    for (int id : {777, 778, 777}) figure->setPlayerBody(id);
    EXPECT_EQ(seen(0), ground);
    EXPECT_EQ(figure->getCurActionFrames(), nullptr);
    EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("777"), testing::HasSubstr("778")));
    // Only red is compared: it is 1 * 40 for set 1, whatever the view and frame.
    figure->setPlayerBody(1);
    EXPECT_EQ(seen(-5).r, 40);
}

TEST_F(Figures, TheForePartOfAMountFollowsAndEndsWithIt) {
    auto* layer = scene().make<Node>();
    // The fore part is put into the layer beside the mount, not under it, so that things can stand
    // between the two. Hiding and removing do not reach it through the tree, and the mount has to
    // pass them on, or the layer would not end up empty.
    auto* mount = layer->add(std::make_unique<MountModel>(7, *layer), -3);
    mount->setPosition(100, 100);
    mount->play({ActionType::FStateStand, 1});
    EXPECT_EQ(seen(-5), code(3, 1, 1));  // over the part behind
    mount->setVisible(false);
    const Color hidden = seen(-5);
    EXPECT_EQ(hidden, seen(-60));
    mount->setVisible(true);
    EXPECT_EQ(seen(-5), code(3, 1, 1));
    mount->removeFromParent();
    run(0.05);
    EXPECT_TRUE(layer->children().empty());
}

// Without files the figures are drawn by code: whatever changes about one must be seen.
TEST_F(Figures, DrawnFiguresShowWhatTheyWearAndDo) {
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    reloadConfig();
    const auto picture = [&](const std::function<void(Figure&)>& change) {
        auto* figure = scene().add(Figure::create());
        figure->setPosition(100, 100);
        figure->setFigure(1);
        figure->setWeapon(300);
        figure->setAuxiliary(500);
        figure->setFigureState({ActionType::FStateStand, 1});
        change(*figure);
        Bitmap screen = Stage::snapshot(), part(200, 200);
        // Copies the lowest 200 rows, which have the figure at (100, 100) in their middle. The
        // figure is then removed, so that the next picture does not show both.
        for (int y = 0; y < 200; ++y) std::copy_n(&screen.at(0, screen.height - 200 + y), 200, &part.at(0, y));
        scene().removeChildren();
        return part;
    };
    const std::pair<const char*, std::function<void(Figure&)>> changes[] = {
        {"nothing", [](Figure&) {}},
        {"career", [](Figure& f) { f.setFigure(2); }},
        {"cloth", [](Figure& f) { f.setPlayerBody(121); }},
        {"weapon", [](Figure& f) { f.setWeapon(321); }},
        {"off-hand", [](Figure& f) { f.setAuxiliary(521); }},
        {"direction",
            [](Figure& f) {
                f.setFigureState({0, 2});
            }},
        {"walking", [](Figure& f) { f.setFigureState({ActionType::FStateMove}); }},
        {"sitting", [](Figure& f) { f.setFigureState({ActionType::FStateSit}); }},
        {"riding", [](Figure& f) { f.setFigureState({ActionType::FStateHorseStand}); }},
        {"dead", [](Figure& f) { f.setFigureState({ActionType::FStateDeath}); }},
        {"grey", [](Figure& f) { f.setGrey(true); }},
        {"a monster", [](Figure& f) { f.setFigureType(ObjectType::MONSTER), f.setFigure(35005); }},
    };
    std::vector<Bitmap> pictures;
    for (const auto& [name, change] : changes) pictures.push_back(picture(change));
    for (size_t i = 0; i < pictures.size(); ++i)
        for (size_t k = 0; k < i; ++k) {
            int different = 0;
            for (size_t p = 0; p < pictures[i].pixels.size(); ++p) different += !(pictures[i].pixels[p] == pictures[k].pixels[p]);
            EXPECT_GT(different, 150) << changes[i].first << " looks like " << changes[k].first;
        }
}

TEST_F(Figures, ItemsShowWhatTheFigureWears) {
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    reloadConfig();
    for (const Value& fashion : GetConfig("fashion")["data"].items())
        EXPECT_EQ(ResPathManager::getItemImageByBid(fashion["actItem"].toInt()), ResPathManager::getFashionIcon(fashion["resId"].toInt()))
            << fashion["name"].toText();

    const auto colour = [](const Bitmap& picture) {
        std::array<double, 3> sum{};
        double all = 0;
        for (const Color c : picture.pixels)
            if (c.a > 200) sum[0] += c.r, sum[1] += c.g, sum[2] += c.b, ++all;
        for (double& part : sum) part /= all;
        return sum;
    };
    for (const char* family : {"weapon/3", "weapon/4", "auxiliary/5", "auxiliary/6", "player/1", "player/2"}) {
        // Against the mean of the three, which takes out faces and gold, each icon's colour is nearest to that of its own set.
        std::vector<std::array<double, 3>> icons, worn;
        for (int look = 21; look <= 23; ++look) {
            // The last digit of the family leads the id: "weapon/3" and look 21 give 321, the
            // number that also ends the path of the worn set.
            const int id = (family[std::strlen(family) - 1] - '0') * 100 + look;
            Rect at;
            icons.push_back(colour(paintStandIn(fmt::format("icon/item/{}.png", id)).bitmap));
            worn.push_back(
                colour(FrameStandIns::paint({.id = id, .path = fmt::format("liveThing/{}{}", family, look), .size = {80, 100}}, at)));
        }
        for (auto* looks : {&icons, &worn})
            for (int part = 0; part < 3; ++part) {
                // Reds of 100, 130 and 160 become -30, 0 and 30: what the three share is gone, and
                // only their difference is compared.
                const double mean = ((*looks)[0][part] + (*looks)[1][part] + (*looks)[2][part]) / 3;
                for (auto& look : *looks) look[part] -= mean;
            }
        const auto distance = [&](size_t icon, size_t set) {
            return std::hypot(icons[icon][0] - worn[set][0], icons[icon][1] - worn[set][1], icons[icon][2] - worn[set][2]);
        };
        for (size_t i = 0; i < 3; ++i)
            for (size_t k = 0; k < 3; ++k) EXPECT_LE(distance(i, i), distance(i, k)) << family << " " << 21 + i << " looks like " << 21 + k;
    }
}

TEST_F(Figures, PicturesOnTheirWayLeaveTheFormerOneOnTheScreen) {
    Stage::setLoadsInBackground(true);
    auto* figure = scene().add(Figure::create());
    figure->setPosition(100, 100);
    figure->setPlayerBody(1);
    const auto shows = [&](Color wanted) {
        for (int i = 0; i < 2000; ++i) {  // up to ten seconds of real time
            Pictures::step();
            // A step of no time shows newly loaded pictures without moving the animation on, so
            // the frame stays 1 however long loading takes.
            Stage::step(0);
            if (seen(-15) == wanted) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return false;
    };
    EXPECT_TRUE(shows(code(1, 2, 1)));
    figure->setFigureState({0, ActionDir::FDirUp});
    EXPECT_EQ(seen(-15), code(1, 2, 1));
    EXPECT_TRUE(shows(code(1, 6, 1)));
    figure->setFigureState({ActionType::FStateStand, ActionDir::FDirUp, true});
    auto* second = scene().add(Figure::create());  // asks for more, and is gone before it comes
    second->setPlayerBody(3);
    // The second figure is drawn once and removed before the frame ends, so its pictures may
    // arrive when nobody is left to show them. The first must not suffer from that.
    Stage::draw();
    second->removeFromParent();
    Stage::endFrame();
    EXPECT_TRUE(shows(code(1, 6, 1)));
}

TEST_F(Figures, LargeModelsWearTheUsualClothesWhereNothingElseIsWorn) {
    // With no cloth the usual one for 2 is taken, 250. A worn weapon gives its id plus 50, so 321
    // becomes 371, while no weapon stays 0.
    EXPECT_EQ(RoleModelUtil::bigModelId(2, Look::Cloth, 0), 250);
    EXPECT_EQ(RoleModelUtil::bigModelId(1, Look::Weapon, 321), 371);
    EXPECT_EQ(RoleModelUtil::bigModelId(5, Look::Weapon, 0), 0);
}

TEST_F(Figures, ParticlesEndByThemselvesAndStayWithinTheirNumber) {
    // At 600 a second, each living 0.2, about 120 would be alive at once, but "most" holds them to
    // 5. Emission ends at 0.5 and the last particle by 0.7, so the node is there at 0.4 and has
    // removed itself by 0.8. With circlePlay() it goes on.
    Files::write(folder + "particles/7.json", R"({"most": 5, "rate": 600, "life": 0.2, "seconds": 0.5, "colors": ["ff0000"]})");
    auto* once = scene().make<ParticleNode>();
    auto* always = scene().make<ParticleNode>();
    // once points to nothing valid after the node removes itself, so its end can be asked only
    // through the weak pointer.
    const Weak<Node> first = once, second = always;
    once->setParticleFile("particles/7.json");
    always->setParticleFile("7");
    once->play();
    always->circlePlay();
    run(0.4);
    EXPECT_EQ(once->count(), 5);
    run(0.4);
    EXPECT_FALSE(first);
    run(2);
    EXPECT_TRUE(second && always->count() == 5);
}
