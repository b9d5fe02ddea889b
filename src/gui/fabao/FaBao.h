// Magic treasures, as their windows show them. Nothing in the game opens these windows yet: whoever does gives them a
// FaBaoState, and hears what the player wants. Without one they show the table's treasures as they begin.
//
//     UIManager::addTipLayer(UIer::create("fabao.FaBaoMain", Args(FaBaoState{.treasures = {{.bid = 50211, .lev = 20, .star = 2}}})));
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "controls/AttrLines.h"
#include "core/item/BagItem.h"
#include "core/pop/UIer.h"

struct FaBaoVo {
    int bid = 0, lev = 0, star = 0;
    int64_t score = 0;
    // An attached attribute; ratio in ten-thousandths.
    struct Soul {
        int code = 0;
        int64_t value = 0;
        int ratio = 0;
    };
    std::vector<Soul> souls = {};

    const Value& row() const;  // in the table "fabao"
    int material() const;  // the item that begins its kind
    Value attrs() const;  // of its level and star
    std::vector<AttrLines::Line> soulLines() const;
    void show(Node& panel) const;  // its model
};

struct FaBaoState {
    enum Wish { Strengthen = 1, StarUp, Attach, Decompose };
    std::vector<FaBaoVo> treasures = {};
    std::array<int64_t, 3> money = {};  // DaoQi, FaQi, XianQi
    std::vector<BagItem> stones = {};  // that can be decomposed
    std::function<void(Wish wish, int bid)> ask = {};  // bid: the treasure

    static FaBaoState of(const Args& args);
    void showMoney(UIer& window) const;
};
