// Writes a contact sheet of stand-in pictures, to look at what the painters make of names:
//   standin-sheet OUT.png               windows made of panels and buttons, as the game stretches them
//   standin-sheet OUT.png NAMES.txt     one picture a line, at its natural size or shrunk to a cell
//   standin-sheet OUT.png -- PATH...    the same for the given paths
#include <algorithm>
#include <chrono>
#include <cmath>
#include <fstream>
#include <iostream>
#include <string>
#include <vector>

#include <SDL_image.h>

#include "engine/draw/StandIn.h"

namespace {

// Integer blend of one colour onto a sheet pixel, which ends up opaque. White of alpha 128 on
// black gives 255 * 128 / 255 = 128.
void over(Color& under, Color c) {
    auto part = [&](uint8_t a, uint8_t b) { return uint8_t((a * c.a + b * (255 - c.a)) / 255); };
    under = {part(c.r, under.r), part(c.g, under.g), part(c.b, under.b), 255};
}

// Where a point of the stretched picture lies in the original.
float unstretch(float p, float out, float in, float first, float last) {
    if (first + last <= 0 || first + last >= in) return p * in / out;
    if (p < first) return p;
    if (p > out - last) return in - (out - p);
    // Only the middle is stretched. From 30 to 100 wide with borders of 10, point 50 lies at 10 +
    // 40 * 10 / 80 = 15 and point 95 at 25. The 1 avoids a division by zero when the borders fill
    // the output exactly.
    return first + (p - first) * (in - first - last) / std::max(1.f, out - first - last);
}

// A width or height of 0 means the natural one. The loops skip what falls off the sheet: with left
// = -20 they begin at x = 20.
void put(Bitmap& sheet, const StandIn& art, int left, int top, int w = 0, int h = 0) {
    const Bitmap& from = art.bitmap;
    w = w ? w : from.width, h = h ? h : from.height;
    for (int y = std::max(0, -top); y < std::min(h, sheet.height - top); ++y)
        for (int x = std::max(0, -left); x < std::min(w, sheet.width - left); ++x) {
            // Points are pixel centres, hence half a pixel is added before and taken off after. At
            // natural size u equals x, s is 0 and the pixel is taken as it is.
            float u = unstretch(x + 0.5f, float(w), float(from.width), art.insets.left, art.insets.right) - 0.5f;
            float v = unstretch(y + 0.5f, float(h), float(from.height), art.insets.top, art.insets.bottom) - 0.5f;
            int i = std::clamp(int(std::floor(u)), 0, from.width - 1), j = std::clamp(int(std::floor(v)), 0, from.height - 1);
            int i1 = std::min(i + 1, from.width - 1), j1 = std::min(j + 1, from.height - 1);
            float s = std::clamp(u - i, 0.f, 1.f), t = std::clamp(v - j, 0.f, 1.f);
            float r = 0, g = 0, b = 0, a = 0;
            // Colours are weighted by alpha and divided by the sum below, so transparent
            // neighbours do not darken an edge: half opaque red and half nothing gives full red at
            // alpha 127.
            auto add = [&](Color c, float k) { k *= c.a / 255.f, r += c.r * k, g += c.g * k, b += c.b * k, a += k; };
            add(from.at(i, j), (1 - s) * (1 - t)), add(from.at(i1, j), s * (1 - t)), add(from.at(i, j1), (1 - s) * t),
                add(from.at(i1, j1), s * t);
            // Up to this bound the alpha would be cut to 0 anyway, and the division needs an a
            // above 0.
            if (a > 0.002f) over(sheet.at(left + x, top + y), {uint8_t(r / a), uint8_t(g / a), uint8_t(b / a), uint8_t(a * 255)});
        }
}

Bitmap windows() {
    Bitmap sheet(1280, 1440);
    auto ui = [&](const char* name, int x, int y, int w = 0, int h = 0) {
        put(sheet, paintStandIn(std::string("UIImages/") + name + ".png"), x, y, w, h);
    };
    put(sheet, paintStandIn("UIImages/custom/san_bg.jpg"), 0, 0);
    put(sheet, paintStandIn("backdoor/bg.jpg"), 0, 720);
    // A tabbed window.
    ui("common_fframe_bg", 110, 60, 1060, 620);
    ui("common_titlename_bg", 510, 36);
    ui("common_btn_guan", 1130, 44, 56, 54);
    for (int i = 0; i < 5; ++i) ui(i == 1 ? "common_btn_title_down" : "common_btn_title_up", 160 + i * 146, 100, 140, 56);
    ui("common_diban_tu", 140, 158, 640, 440);
    const char* boxes[] = {"common_ubox_bai", "common_ubox_lan", "common_ubox_zi", "common_ubox_cheng", "common_ubox_hong",
        "common_ubox_fen", "common_box_bg"};
    const char* items[] = {"saber_1", "fan_2", "gourd_3", "helmet_4", "armour_1", "trousers_2", "boots_3", "bracer_4", "necklace_5",
        "ring_11", "belt_12", "robe_23", "gem_1", "ore_3", "pill_6", "herb", "scroll_2", "card_4", "gift_5", "chest_1", "key_7", "hay",
        "ingot", "rune_3", "321", "121", "3002"};
    for (int i = 0; i < 35; ++i) {
        int x = 160 + i % 7 * 86, y = 176 + i / 7 * 82;
        // 5 and 7 share no factor, so seven filled cells in a row show seven different boxes, and
        // i / 7 shifts each row by one. 27 is the number of items; the other cells stay empty.
        ui(i < 27 ? boxes[(i * 5 + i / 7) % 7] : "common_box_bg", x, y);
        if (i < 27) put(sheet, paintStandIn(std::string("icon/item/") + items[i] + ".png"), x, y);
    }
    ui("common_qianhui_bg", 800, 158, 340, 440);
    ui("common_tit_bantouming", 820, 170, 300, 44);
    ui("common_tubiao_shibian2", 850, 182);
    for (int i = 0; i < 3; ++i) ui(i ? "common_list_bar_an" : "common_list_bar_danlan", 812, 226 + i * 68, 316, 62);
    for (int i = 0; i < 3; ++i)
        put(sheet, paintStandIn("icon/head/monster/monster" + std::to_string(i * 3 + 4) + ".png"), 820, 230 + i * 68, 54, 54);
    ui("common_bar_under", 820, 448, 300, 20);
    ui("common_bar_golden", 822, 450, 190, 16);
    ui("common_btn_qing", 820, 500, 140, 60);
    ui("common_btn_huang", 976, 500, 140, 60);
    ui("common_btn_hongcheng", 150, 608, 160, 58);
    ui("common_btn_qianlan", 326, 608, 140, 58);
    ui("default_button_disable", 480, 608, 140, 58);
    ui("ditu_icon_hong", 450, 600);
    ui("common_fframe_btn_wenhao", 640, 614);
    // The start screen with a message box.
    put(sheet, paintStandIn("backdoor/logo.png"), 60, 760);
    ui("common_jiemian_erjidiban", 760, 900, 440, 300);
    ui("common_title_duan_bg", 860, 880, 240, 44);
    ui("common_btn_huang", 990, 1130, 160, 58);
    ui("common_btn_qing", 800, 1130, 160, 58);
    ui("common_btn_hongcheng", 530, 1340, 220, 74);
    ui("common_huise_bg", 490, 1276, 300, 50);
    ui("chuangjianjuese_icon_lvdian", 510, 1289);
    return sheet;
}

Bitmap catalogue(const std::vector<std::string>& names) {
    constexpr int CELL = 128, COLUMNS = 14;
    // Rounds the rows up: 15 names give (15 + 13) / 14 = 2. The caller makes sure that there is at
    // least one name.
    Bitmap sheet(COLUMNS * CELL, (int(names.size()) + COLUMNS - 1) / COLUMNS * CELL, {38, 52, 70, 255});
    double slowest = 0;
    std::string who;
    for (size_t i = 0; i < names.size(); ++i) {
        auto start = std::chrono::steady_clock::now();
        StandIn art = paintStandIn(names[i]);
        double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        // The first picture is left out of the timing, so for a single name the line tells 0 ms
        // and no name.
        if (i && ms > slowest) slowest = ms, who = names[i];
        float fit = std::min({1.f, 120.f / art.bitmap.width, 120.f / art.bitmap.height});
        // put would keep the borders at their natural size, too wide for a shrunk picture; without
        // insets it scales evenly.
        if (fit < 1) art.insets = {};
        // At least 1, because put takes 0 for the natural size: a picture of 1200 by 4 gets a
        // height of 1.
        int w = std::max(1, int(art.bitmap.width * fit)), h = std::max(1, int(art.bitmap.height * fit));
        put(sheet, art, int(i % COLUMNS) * CELL + (CELL - w) / 2, int(i / COLUMNS) * CELL + (CELL - h) / 2, w, h);
    }
    std::cout << names.size() << " pictures, the slowest " << slowest << " ms: " << who << "\n";
    return sheet;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "standin-sheet OUT.png [NAMES.txt | -- PATH...]\n";
        return 2;
    }
    std::vector<std::string> names;
    if (count > 3) names.assign(arguments + 3, arguments + count);
    else if (count == 3) {
        std::ifstream file(arguments[2]);
        for (std::string line; std::getline(file, line);) names.push_back(line);
    }
    // A list that cannot be opened or holds nothing also leads to the windows.
    Bitmap sheet = names.empty() ? windows() : catalogue(names);
    // The surface only borrows the pixels, so sheet must live until the picture is saved, and
    // freeing the surface leaves them alone.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        sheet.pixels.data(), sheet.width, sheet.height, 32, sheet.width * 4, SDL_PIXELFORMAT_RGBA32);
    int failed = IMG_SavePNG(surface, arguments[1]);
    SDL_FreeSurface(surface);
    return failed ? 1 : 0;
}
