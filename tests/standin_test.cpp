// Stand-in pictures: the kind told from the name, looks that must differ, names that nobody expected.
#include <algorithm>
#include <cstdlib>
#include <string>

#include "engine/draw/PaintWorld.h"
#include "engine/draw/StandIn.h"

namespace {

StandIn ui(const std::string& name) { return paintStandIn("UIImages/" + name + ".png"); }

// Pixels are compared exactly, so this is for repeated painting of one name. For pictures that
// should merely look different there is difference().
bool same(const Bitmap& a, const Bitmap& b) { return a.width == b.width && a.height == b.height && a.pixels == b.pixels; }

// How far apart two pictures look: the mean difference of their pixels, all laid on the same ground.
double difference(const Bitmap& a, const Bitmap& b) {
    // Pictures of different size count as wholly different, with the highest value the scale has.
    if (a.width != b.width || a.height != b.height) return 255;
    double sum = 0;
    for (size_t i = 0; i < a.pixels.size(); ++i) {
        Color p = a.pixels[i], q = b.pixels[i];
        // Each colour is weighted with its alpha, so what lies under a transparent pixel makes no
        // difference. The products of two bytes reach 65025 and are formed as int.
        sum += std::abs(p.r * p.a - q.r * q.a) + std::abs(p.g * p.a - q.g * q.a) + std::abs(p.b * p.a - q.b * q.a);
    }
    // Dividing by 255 takes the alpha weight out again, by 3 the channels, then by the number of
    // pixels. An opaque white picture against an opaque black one gives 255.
    return sum / 255 / 3 / double(a.pixels.size());
}

// Averages from the fraction from up to, but not including, to: with 0.25 and 0.75 a picture 80
// pixels high gives rows 20 to 59. Pixels weigh by their alpha, and a part that is wholly
// transparent gives the colour with all zeros instead of a division by zero.
Color meanOf(const Bitmap& b, float from, float to) {  // over the middle part of the picture
    double r = 0, g = 0, blue = 0, n = 0;
    for (int y = int(b.height * from); y < int(b.height * to); ++y)
        for (int x = int(b.width * from); x < int(b.width * to); ++x) {
            Color c = b.at(x, y);
            r += c.r * c.a, g += c.g * c.a, blue += c.b * c.a, n += c.a;
        }
    return n > 0 ? Color{uint8_t(r / n), uint8_t(g / n), uint8_t(blue / n), uint8_t(255)} : Color{0, 0, 0, 0};
}

double brightness(Color c) { return 0.3 * c.r + 0.59 * c.g + 0.11 * c.b; }

TEST(StandIn, KindsHaveTheirSizeAndBordersThatFit) {
    struct {
        const char* path;
        int width, height;
        bool stretches;
    } kinds[] = {
        {"UIImages/common_fframe_bg.png", 480, 320, true},
        {"UIImages/common_diban_tu.png", 64, 64, true},
        {"UIImages/common_btn_huang.png", 140, 60, true},
        {"UIImages/common_btn_title_up.png", 150, 60, true},
        {"UIImages/common_btn_guan.png", 50, 48, false},
        {"UIImages/ditu_icon_hong.png", 26, 26, false},
        {"UIImages/common_ubox_zi.png", 80, 80, true},
        {"UIImages/main_skill_cd_cover.png", 74, 74, false},
        {"icon/item/10234.png", 80, 80, false},
        {"icon/head/player/fhead2.jpg", 100, 100, false},
        {"UIImages/custom/loading1.jpg", 1280, 720, false},
    };
    for (auto& k : kinds) {
        SCOPED_TRACE(k.path);
        StandIn art = paintStandIn(k.path);
        EXPECT_EQ(art.bitmap.width, k.width);
        EXPECT_EQ(art.bitmap.height, k.height);
        // Insets other than zero mark a picture that may be stretched. The two checks below demand
        // that left and right, like top and bottom, leave at least one pixel between them to be
        // stretched.
        EXPECT_EQ(art.insets != Insets{}, k.stretches);
        EXPECT_LT(art.insets.left + art.insets.right, art.bitmap.width);
        EXPECT_LT(art.insets.top + art.insets.bottom, art.bitmap.height);
        // The name alone must decide the picture, so a second painting has to match pixel by
        // pixel.
        EXPECT_TRUE(same(art.bitmap, paintStandIn(k.path).bitmap)) << "not the same twice";
    }
}

TEST(StandIn, LooksThatPlayersMustTellApartDiffer) {
    const std::pair<const char*, const char*> pairs[] = {
        {"UIImages/common_btn_huang.png", "UIImages/common_btn_huang_down.png"},
        {"UIImages/common_btn_title_up.png", "UIImages/common_btn_title_down.png"},
        {"UIImages/common_ubox_bai.png", "UIImages/common_ubox_lan.png"},
        {"UIImages/common_ubox_hong.png", "UIImages/common_ubox_fen.png"},
        {"UIImages/common_ubox_zi.png", "UIImages/common_ubox_cheng.png"},
        {"icon/head/player/fhead1.jpg", "icon/head/player/fhead2.jpg"},
        {"UIImages/chuangjianjuese_icon_lvdian.png", "UIImages/chuangjianjuese_icon_huidian.png"},
        {"UIImages/common_word_A.png", "UIImages/common_word_B.png"},
        {"icon/item/gem_1.png", "icon/item/gem_2.png"},
        {"icon/item/key_3.png", "icon/item/key_6.png"},
        {"icon/item/saber_2.png", "icon/item/saber_12.png"},
        {"icon/item/321.png", "icon/item/322.png"},
        {"icon/item/3001.png", "icon/item/3002.png"},
        {"UIImages/head/3002_1.png", "UIImages/head/3003_1.png"},
        {"UIImages/custom/loading1.jpg", "UIImages/custom/loading2.jpg"},
        {"UIImages/common_ranking_icon_1.png", "UIImages/common_ranking_icon_2.png"},
    };
    // The limit 4 is on a scale from 0 to 255 averaged over the whole picture, so a small but
    // strong mark is enough to pass.
    for (auto [a, b] : pairs) EXPECT_GT(difference(paintStandIn(a).bitmap, paintStandIn(b).bitmap), 4) << a << " and " << b;
}

TEST(StandIn, TextStandsOutOnPanels) {  // (240, 250, 255) and gold are the usual colours
    for (const char* name : {"common_fframe_bg", "common_diban_tu", "common_jiemian_erjidiban", "common_tips_diban", "common_btn_title_up",
             "common_titlename_bg", "common_list_bar_an"})
        EXPECT_LT(brightness(meanOf(ui(name).bitmap, 0.25f, 0.75f)), 90) << name;
}

// "hong" is red, and the same letters end "xuanzhong". A plain search for the word inside the name
// would paint the first picture red; the second one makes sure that the real word is still heard.
TEST(StandIn, ColourWordsAreNotHeardInsideOtherWords) {
    Color chosen = meanOf(ui("vip_xuanzhong").bitmap, 0.3f, 0.7f);
    EXPECT_GT(chosen.g, chosen.r / 2);  // "xuanzhong" is no red
    Color red = meanOf(ui("common_btn_hong").bitmap, 0.3f, 0.7f);
    EXPECT_LT(red.g, red.r / 2);
}

// Tiles are painted one by one, yet trees and shores run on from one to the next.
TEST(Ground, TilesMeetWithoutASeam) {
    // Marks blocks of three columns by two rows, one block in three: columns 0 to 2 of the first
    // two rows are set, columns 3 to 8 are not. Their edges give the painter something to carry
    // across the tile borders.
    art::Ground ground{"aolaicun", [](int column, int row) { return (column / 3 + row / 2) % 3 == 0; }};
    Bitmap whole = art::paintGround(512, 512, 300, 600, ground);
    for (int part = 0; part < 4; ++part) {
        // The parts go left to right, then down: part 3 has left = top = 256 and is painted from
        // 556, 856. Each tile is compared with the same area of the picture painted in one piece,
        // in green alone, with two steps of tolerance.
        int left = part % 2 * 256, top = part / 2 * 256, worst = 0;
        Bitmap tile = art::paintGround(256, 256, 300 + left, 600 + top, ground);
        for (int y = 0; y < 256; ++y)
            for (int x = 0; x < 256; ++x) worst = std::max(worst, std::abs(tile.at(x, y).g - whole.at(left + x, top + y).g));
        EXPECT_LE(worst, 2) << "tile " << part;
    }
}

TEST(StandIn, AnyNameGivesAPicture) {
    // The list holds empty, cut off, far too long and badly encoded names and numbers beyond the
    // range of an int. The last entry gives its length of 11, because a string made from the plain
    // literal would end at the zero byte in its middle.
    const std::string names[] = {"", "/", ".", "..", ".png", "UIImages/", "UIImages/.png", "a/b/c/d", "UIImages/未知图片.png",
        "icon/item/\xff\xfe%s\n.png", "icon/item/99999999999999999999.png", "UIImages/common_word_.png", "map/mdata/x/_.png",
        "map/smdata/-1.jpg", "map/", "expAnim", "liveThing/x.png", "liveThing/player/100/9_99999999999.png", "effect/1.png",
        std::string(100000, '*'), "UIImages/" + std::string(100000, 'a') + "_btn", std::string("UIImages/\0x", 11)};
    for (const std::string& name : names) {
        StandIn art = paintStandIn(name);
        EXPECT_GT(art.bitmap.width, 0) << name.substr(0, 40);
        // A number in a name must not blow up the picture: five million pixels are the limit,
        // while the largest kind above has 1280 x 720 = 921600. Messages show forty characters, as
        // some names have a hundred thousand.
        EXPECT_LE(art.bitmap.pixels.size(), 5'000'000u) << name.substr(0, 40);
        EXPECT_EQ(art.bitmap.pixels.size(), size_t(art.bitmap.width) * art.bitmap.height) << name.substr(0, 40);
    }
}

}  // namespace
