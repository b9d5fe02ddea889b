// What tips tell about a piece of equipment, section by section: its attributes, and what forging has made of them. Whatever shows
// a piece with its attributes takes its lines from here, also another player's piece or market goods.
//
//     for (const auto& line : EquipSections::baseAttr(tips).lines) ...
//
// A section without a title has nothing to tell. What the tables lack (a legend, a gem, a suit, an attribute) gives no line.
#pragma once

#include <string>
#include <vector>

#include "core/config/GameConfig.h"
#include "core/item/ItemTips.h"

struct TipsSection {
    struct Line {
        std::string text;
        Color color = GameConfig::WHITE;
    };
    std::string title = {};
    std::vector<Line> lines = {};
};

class EquipSections {
public:
    static TipsSection baseAttr(const ItemTips& tips);  // with what strengthening adds
    static TipsSection kingEquipAttr(const ItemTips& tips);  // it grows with the level; only the owner sees how far
    static TipsSection chuanqiAttr(const ItemTips& tips);
    static TipsSection chuanqiPreview(const ItemTips& tips);  // what a piece that nobody holds yet may have
    static TipsSection refineAttr(const ItemTips& tips);
    static TipsSection washAttr(const ItemTips& tips);
    static TipsSection castSoulAttr(const ItemTips& tips);
    static TipsSection suitAttr(const ItemTips& tips);

    // The gem holes, the best gems first. The VIP level is the owner's.
    struct Hole {
        int vip = 0;  // what it asks for; 0: nothing
        bool isClosed = false;  // its owner has less: a gem in it is lost
        int bid = 0, lev = 0;  // the gem in it; 0: none
        std::vector<TipsSection::Line> attrs = {};  // what the gem gives
    };
    static std::vector<Hole> holes(const ItemTips& tips);

    // The server's, the opener's, or worked out. While it is open which legends the piece has, nobody knows them.
    struct Scores {
        int64_t equip, total;
        bool isKnown;
    };
    static Scores scores(const ItemTips& tips);
};
