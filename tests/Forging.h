// A role of level 300 with the forging window, for the tests of its pages.
#pragma once

#include "core/config/GameConfig.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

namespace EquipPos = GameConfig::EquipPos;

inline constexpr int kForge = 305;
inline constexpr int kHelmet = 11247, kRing = 15227;  // stage 8, pink; stage 5, orange

struct Forging : testing::Test, Game {
    Forging() { enter(300); }
    EquipController& forge = EquipController::getInstance();
    const BagItem& at(int pos) { return *RoleBagController::getInstance().getEquipByPos(pos); }
    // Puts a piece on the role, as if it had always worn it.
    void wear(int pos, int bid, int stars, int suit = 0) {
        msg::BagItem& piece = serverAt(pos);
        piece.set_bid(bid);
        makeLegendary(piece, stars);
        piece.set_taozhuang_id(suit);
        record().changed(piece, "eqm");
        run();
    }
    void washed(int pos, int lines, std::initializer_list<ItemAttr> attrs) {
        msg::BagItem& piece = serverAt(pos);
        piece.set_wash_hole(lines);
        piece.clear_wash_attrs();
        for (const ItemAttr& attr : attrs) {
            auto& washed = *piece.add_wash_attrs();
            washed.set_attr_code(attr.attr_code);
            washed.set_attr_value(attr.attr_value);
        }
        record().changed(piece, "eqm");
        run();
    }
    msg::BagItem& serverAt(int pos) { return *std::ranges::find(*record().store("eqm")->mutable_items(), pos, &msg::BagItem::pos); }
    void openPage(int tab, int page) { open(kForge, Tag{tab, page}); }
    void tapRow(size_t row) { shown<ListView>("ListViewQiangHuaLieBiao").items().at(row)->tap(); }
    void give(std::initializer_list<int> items) {
        for (int bid : items) record().addItem(bid, 40);
        run(6);  // red dots follow the bag after 5 seconds
    }
};
